import { bitmapOf } from '../characters/picture-layers.ts';
import { pixelStorageBytes } from '../renderer/images/bytes.ts';
import type { Direction } from '../renderer/directions.ts';
import { expansionItem } from './expansion-items.ts';
import type { KitRequest } from './kit/part-kit-build.ts';
import type { PartName } from './kit/part-kit.ts';
import { type RigTuning, tuningOf } from './kit/tuning.ts';
import { Easel, GRID } from './native/easel.ts';
import type { RigPaintMeta } from './native/meta.ts';
import type { RigPoseState, SkinId } from './policy.ts';
import type { RigFrame, RigFrames } from './rig-frames.ts';
import { type PaintedMoment, paintMoment, type PosableKit, STANDING } from './posing/paint-kit.ts';
import { CYCLE_MS, ROUND_MS } from './timing.ts';
import type { Choices } from './equipment-art.ts';

const WALK_STEP_MS = 40;
const ATTACK_STEP_MS = 20;
const BLENDS = 4;
const SITS = 12;
/** The hands of who eats or bandages themselves go round in so many steps. */
const SWAYS = 12;
/** Where a pose takes long to draw, people move in so many times fewer: they would glide about in one pose otherwise. */
const ROUGH = 4;

const stepped = (value: number, step: number): number => Math.floor(value / step) * step;

/** The nearest of the poses that are drawn: legs move in twenty steps, blows in thirty, or in `grain` times fewer. */
function drawnState(state: RigPoseState, grain = 1): RigPoseState {
  const { pose, sit, motionMs, attackMs, special, walkBlend = 1 } = state;
  if (sit > 0) return { pose: 'sit', sit: Math.ceil((sit * SITS) / grain) / (SITS / grain), motionMs: 0 };
  const blend = pose === 'idle' ? 0 : Math.round((walkBlend * BLENDS) / grain) / (BLENDS / grain);
  return {
    pose: blend ? pose : 'idle',
    sit: 0,
    motionMs: blend
      ? stepped(motionMs % (special ? ROUND_MS : CYCLE_MS), WALK_STEP_MS * grain)
      : special
        ? stepped(motionMs % ROUND_MS, (ROUND_MS / SWAYS) * grain)
        : 0,
    walkBlend: blend,
    ...(attackMs !== undefined && { attackMs: stepped(attackMs, ATTACK_STEP_MS * grain) }),
    ...(special && { special }),
  };
}

const easel = new Easel();
let kits = 0;

function frameOf({ drawn, meta }: PaintedMoment): RigFrame {
  const { footX, footY } = drawn;
  return { image: bitmapOf(drawn), footX, footY, meta };
}

const AT_REST = drawnState(STANDING);

interface Extras {
  /** The moment that was drawn with the kit. */
  standing?: PaintedMoment;
  previewPart?: RigKit['previewPart'];
}

/** One look seen from one side, ready to be drawn in any pose. Nothing of it changes once it is built, but by hand. */
export class RigKit {
  readonly storageBytes: number;
  readonly skinId: SkinId;
  readonly choices: Choices;
  readonly direction: Direction;
  /** Its figure is built: a kit whose figure fails never comes into being. */
  readonly registration = true;
  readonly registeredExpansion: boolean;
  /** The parts that can be moved by hand, in a kit that was made for it, and what was done to them. */
  readonly parts: RigTuning['parts'];
  readonly tune: RigTuning['tune'];
  readonly exportAdjustments: RigTuning['exportAdjustments'];
  /** Given for art that is looked through: a part as a picture's address. */
  readonly previewPart: ((part: PartName) => string) | undefined;
  private readonly kit: PosableKit;
  private readonly frames: RigFrames;
  private readonly number = ++kits;
  private readonly atRest = this.nameOf(AT_REST);
  /** Until somebody is drawn with this kit. */
  private standing: PaintedMoment | undefined;

  constructor(request: KitRequest, kit: PosableKit, frames: RigFrames, { standing, previewPart }: Extras = {}) {
    const { skinId, choices, direction } = request;
    const { parts, tune, exportAdjustments } = tuningOf(request, kit.tuned ? kit.parts : undefined);
    this.skinId = skinId;
    this.choices = { ...choices };
    this.direction = direction;
    this.registeredExpansion = Object.values(choices).some(expansionItem);
    this.kit = kit;
    this.frames = frames;
    this.parts = parts;
    this.tune = tune;
    this.exportAdjustments = exportAdjustments;
    this.previewPart = previewPart;
    this.standing = standing;
    this.storageBytes = pixelStorageBytes(kit);
  }

  private nameOf({ pose, sit, motionMs, walkBlend, attackMs, special }: RigPoseState): string {
    return `${this.number}:${pose},${sit},${motionMs},${walkBlend},${attackMs},${special}`;
  }

  private frame(state: RigPoseState, now: number, who: string): RigFrame {
    if (this.kit.tuned) return frameOf(paintMoment(easel, this.kit, state));
    const shown = drawnState(state, now && this.frames.isSlow ? ROUGH : 1);
    const { atRest } = this;
    if (this.standing) this.frames.keep(atRest, frameOf(this.standing), who);
    this.standing = undefined;
    return this.frames.take(this.nameOf(shown), now, who, () => frameOf(paintMoment(easel, this.kit, shown)), atRest);
  }

  /**
   * Draws the figure of `who` with its feet at (x, y), `height` pixels tall. Within the page's frame of the time `now` they
   * may still stand as before, when others have taken up the time that there is for new moments.
   */
  paint(
    ctx: CanvasRenderingContext2D,
    x: number,
    y: number,
    height: number,
    state: RigPoseState,
    now = 0,
    who = '',
  ): RigPaintMeta {
    const { image, footX, footY, meta } = this.frame(state, now, who);
    const size = (height / meta.sourceHeight) * GRID;
    const smoothing = ctx.imageSmoothingEnabled;
    if (smoothing) ctx.imageSmoothingEnabled = false;
    ctx.drawImage(image, x - footX * size, y - footY * size, image.width * size, image.height * size);
    if (smoothing) ctx.imageSmoothingEnabled = true;
    return meta;
  }
}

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
/** Number of poses per round of busy hands, while somebody eats or treats a wound. */
const SWAYS = 12;
/** On slow devices, animations have this many times fewer poses. People would otherwise glide around in one pose. */
const ROUGH = 4;

const stepped = (value: number, step: number): number => Math.floor(value / step) * step;

/** Rounds a state to one of the drawn poses: 20 per walk cycle, about 30 per attack, or `grain` times fewer. */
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
  /** The resting pose, if it was drawn together with the kit. */
  standing?: PaintedMoment;
  previewPart?: RigKit['previewPart'];
}

/** One look from one direction, ready to be drawn in any pose. It never changes, except by hand in the editor. */
export class RigKit {
  readonly storageBytes: number;
  readonly skinId: SkinId;
  readonly choices: Choices;
  readonly direction: Direction;
  /** Always true, as a kit isn't created if building its figure fails. */
  readonly registration = true;
  readonly registeredExpansion: boolean;
  /** In kits made for the editor: the parts that can be moved by hand, and their adjustments. */
  readonly parts: RigTuning['parts'];
  readonly tune: RigTuning['tune'];
  readonly exportAdjustments: RigTuning['exportAdjustments'];
  /** Only for reviewing art: a part's picture as a data URL. */
  readonly previewPart: ((part: PartName) => string) | undefined;
  private readonly kit: PosableKit;
  private readonly frames: RigFrames;
  private readonly number = ++kits;
  private readonly atRest = this.nameOf(AT_REST);
  /** The resting pose, until the kit is first drawn and `frames` takes it over. */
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
   * Draws the figure of `who` with its feet at (x, y), `height` pixels tall. `now` is the time of the page's frame: if
   * others have used up its time for new poses, the previous pose is drawn again. With 0, the new pose is always drawn.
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

import { Failures } from '../../kit/loading/failures.ts';
import { trimOldest } from '../../kit/loading/oldest.ts';
import { joinRunning } from '../../kit/loading/shared-tasks.ts';
import { type Direction } from '../../renderer/directions.ts';
import { breathe } from '../../renderer/pacing/slices.ts';
import type { CharacterView } from '../../renderer/surface.ts';
import { attackFramePhase } from '../weapon-attack-motion.ts';
import { drawWhole } from '../draw-frame.ts';
import { SAMURAI_ACTIONS } from './native-catalog.ts';
import { WORN_DIRECTIONS } from '../worn-cells.ts';

/**
 * Base of painters whose frames take long to compose. Each frame is made in the background, once for a look, movement
 * and direction. Until it is ready, the closest frame of the same look is shown.
 */

const MOST_FRAMES = 512;
const MOST_TURNS = 64;
const MOST_ACTORS = 128;

export interface PosedFrame {
  image: HTMLCanvasElement;
  bodyHeight: number;
  pivot: readonly [x: number, y: number];
}

export interface Moment {
  action: string;
  index: number;
}

/** A movement, and how many frames it has. */
export type Clip = readonly [action: string, length: number];

export abstract class MomentPainter<Loadout extends object, Frame extends PosedFrame = PosedFrame> {
  private readonly frames = new Map<string, { frame: Frame; turn: string }>();
  private readonly composing = new Map<string, Promise<Frame | undefined>>();
  private readonly preparing = new Map<string, Promise<boolean>>();
  /** Looks and directions of which all frames have been made. */
  private readonly prepared = new Set<string>();
  private readonly working = new Set<string>();
  private readonly failures = new Failures();
  /** The last frame shown of each player, and the newest one made for each look and direction. */
  private readonly lastShown = new Map<string, { signature: string; direction: string; frame: Frame }>();
  private readonly newest = new Map<string, Frame>();
  private readonly signatures = new WeakMap<Loadout, string>();

  /** Undefined if this painter can't draw the player. */
  protected abstract loadoutOf(entity: CharacterView): Loadout | undefined;
  /** A key that is equal for all who look alike. */
  protected abstract signatureOf(loadout: Loadout): string;
  protected abstract make(
    loadout: Loadout,
    action: string,
    direction: string,
    index: number,
  ): Promise<Frame | undefined>;

  protected momentOf(entity: CharacterView, _loadout: Loadout, _direction: string, time: number, now: number): Moment {
    return samuraiMoment(entity, time, now);
  }

  protected clipsOf(_loadout: Loadout, _direction: string): readonly Clip[] {
    return SAMURAI_CLIPS;
  }

  /** Whether to show movements only when all their frames are ready. */
  protected showsWhole(_loadout: Loadout): boolean {
    return false;
  }

  private signature(loadout: Loadout): string {
    let signature = this.signatures.get(loadout);
    if (signature === undefined) this.signatures.set(loadout, (signature = this.signatureOf(loadout)));
    return signature;
  }

  compose(loadout: Loadout, action: string, direction: string, index: number): Promise<Frame | undefined> {
    const turn = `${this.signature(loadout)}|${direction}`;
    const key = `${turn}|${action}/${index}`;
    const known = this.frames.get(key);
    if (known) return Promise.resolve(known.frame);
    return joinRunning(this.composing, key, async () => {
      const frame = await this.make(loadout, action, direction, index);
      if (frame) this.store(key, turn, frame);
      return frame;
    });
  }

  private store(key: string, turn: string, frame: Frame): void {
    if (this.frames.size >= MOST_FRAMES) {
      const [oldest, { turn: broken }] = this.frames.entries().next().value!;
      this.frames.delete(oldest);
      this.prepared.delete(broken);
    }
    this.frames.set(key, { frame, turn });
    this.newest.set(turn, frame);
    trimOldest(this.newest, MOST_TURNS);
  }

  /** Makes the standing frames of all directions and all movements in one; false if they can't be drawn. */
  async prepare(entity: CharacterView, direction: Direction = 'south'): Promise<boolean> {
    const loadout = this.loadoutOf(entity);
    if (!loadout) return false;
    const turn = `${this.signature(loadout)}|${direction}`;
    if (this.prepared.has(turn)) return true;
    return joinRunning(this.preparing, turn, async () => {
      const frames = [
        ...WORN_DIRECTIONS.map((side) => ['idle', side, 0] as const),
        ...this.clipsOf(loadout, direction).flatMap(([action, length]) =>
          Array.from({ length }, (_, index) => [action, direction, index] as const),
        ),
      ];
      for (const frame of frames) {
        await breathe();
        if (!(await this.compose(loadout, ...frame))) return false;
      }
      if (this.prepared.size >= MOST_TURNS) this.prepared.clear();
      this.prepared.add(turn);
      return true;
    });
  }

  paint(
    ctx: CanvasRenderingContext2D,
    entity: CharacterView,
    x: number,
    y: number,
    height: number,
    direction: Direction = 'south',
    time = 0,
    now = Date.now(),
  ): boolean {
    const loadout = this.loadoutOf(entity);
    if (!loadout) return false;
    const { action, index } = this.momentOf(entity, loadout, direction, time, now);
    const signature = this.signature(loadout);
    const turn = `${signature}|${direction}`;
    const whole = this.prepared.has(turn);
    const exact = whole || !this.showsWhole(loadout) ? this.frames.get(`${turn}|${action}/${index}`)?.frame : undefined;
    if (!whole) this.work(turn, () => this.prepare(entity, direction));
    if (!exact) this.work(`${turn}|${action}`, () => this.compose(loadout, action, direction, index));
    const frame = exact ?? this.standIn(entity, signature, direction);
    if (!frame) return false;
    if (entity.id) {
      this.lastShown.delete(entity.id);
      this.lastShown.set(entity.id, { signature, direction, frame });
      trimOldest(this.lastShown, MOST_ACTORS);
    }
    drawWhole(ctx, frame.image, frame.pivot, x, y, height / frame.bodyHeight);
    return true;
  }

  /** Runs a task in the background, once per name at a time. Without a result it isn't tried again for a while. */
  private work(name: string, task: () => Promise<unknown>): void {
    if (this.working.has(name) || this.failures.rests(name)) return;
    this.working.add(name);
    const end = (done: unknown): void => {
      this.working.delete(name);
      if (!done) this.failures.add(name);
    };
    task().then(end, () => end(false));
  }

  private standIn({ id }: CharacterView, signature: string, direction: string): Frame | undefined {
    const last = this.lastShown.get(id);
    const own = last?.signature === signature ? last : undefined;
    if (own?.direction === direction) return own.frame;
    const turn = `${signature}|${direction}`;
    return this.frames.get(`${turn}|idle/0`)?.frame ?? own?.frame ?? this.newest.get(turn);
  }
}

const STEP_MS = 130;
const STEPS = 8;
const SAMURAI_CLIPS: readonly Clip[] = [
  ['walk', SAMURAI_ACTIONS.walk],
  ['attack', SAMURAI_ACTIONS.attack],
];

/** The frame to show of a samurai, who has eight for walking and eight for an attack. */
export function samuraiMoment({ action, walking }: CharacterView, time: number, now: number): Moment {
  if (action?.type === 'attack' && action.at <= now && (action.until ?? 0) > now) {
    const progress = (now - action.at) / Math.max(1, action.until! - action.at);
    return { action: 'attack', index: Math.min(7, Math.floor(8 * attackFramePhase('sakuraKatana', progress))) };
  }
  if (walking) return { action: 'walk', index: Math.floor((Math.max(0, time) % (STEP_MS * STEPS)) / STEP_MS) };
  return { action: 'idle', index: 0 };
}

import type { Appearance } from '../../shared/types/appearance.ts';
import { Failures } from '../kit/loading/failures.ts';
import { trimOldest } from '../kit/loading/oldest.ts';
import type { Direction } from '../renderer/directions.ts';
import type { ResourceBudget } from '../renderer/images/resource-budget.ts';
import type { MadeKit } from './kit/make-kit.ts';
import type { KitRequest } from './kit/part-kit-build.ts';
import { KitQueue } from './kit-queue.ts';
import type { RigPlan } from './policy.ts';
import type { RigFrames } from './rig-frames.ts';
import { RigKit } from './rig-kit.ts';

type Budget = Pick<ResourceBudget, 'inactiveKitBytes' | 'inactiveKitEntries'>;

/** Makes the kit of a look for one direction. `isSeen`: somebody is visible from that side, so it is urgent. */
export type MakeKit = (request: KitRequest, isSeen?: boolean) => Promise<MadeKit>;

/** A kit with missing art is used meanwhile, and made again after this time. */
const MENDED_MS = 60_000;
const MOST_TORN = 256;

/** Copies the appearance, as the record may be edited while the build waits, and its colours must match the key. */
export const orderOf = (
  { skinId, choices, dyes }: Extract<RigPlan, { supported: true }>,
  direction: Direction,
  worn: Appearance | undefined,
): KitRequest => ({ skinId, choices, dyes, direction, appearance: { ...worn } });

/** Keeps all kits that the scene needs, and as many others as the device's memory allows. */
export class KitCache {
  /** Ordered from the least to the most recently requested. */
  readonly kits = new Map<string, RigKit>();
  readonly failures = new Failures();
  readonly queue = new KitQueue();
  private readonly make: MakeKit;
  private readonly frames: RigFrames;
  private readonly budget: Budget;
  /** Kits with missing art, by key, and when to make them again. */
  private readonly torn = new Map<string, number>();

  constructor(make: MakeKit, frames: RigFrames, budget: Budget) {
    this.make = make;
    this.frames = frames;
    this.budget = budget;
  }

  /** Sets the kits that the scene needs, with their rank: the lowest are built first. */
  pin(scene: ReadonlyMap<string, number>): void {
    this.queue.scene = scene;
    this.trim();
  }

  /** Whether nothing needs to be awaited. Looks whose art failed to load count too, as base sprites replace them. */
  isSettled = ({ key }: RigPlan): boolean => !key || this.kits.has(key) || this.failures.rests(key);

  ask(plan: RigPlan, direction: Direction, worn: Appearance | undefined, awaited: boolean): Promise<boolean> {
    if (!plan.supported) return Promise.resolve(false);
    const { key } = plan;
    const built = this.kits.get(key);
    if (built) {
      this.kits.delete(key);
      this.kits.set(key, built);
      if (!(this.torn.get(key)! < Date.now())) return Promise.resolve(true);
    }
    const running = this.queue.joined(key, awaited);
    if (running) return running;
    if (this.failures.rests(key) || this.queue.isFull) return Promise.resolve(false);
    const request = orderOf(plan, direction, worn);
    return this.queue.add(key, (isSeen) => this.build(key, request, isSeen), awaited);
  }

  private async build(key: string, request: KitRequest, isSeen: boolean): Promise<boolean> {
    try {
      const { kit, standing, missing } = await this.make(request, isSeen);
      // On fast devices, don't keep the drawn pose of sides that nobody sees yet: for a crowd they take several MB.
      const isKept = isSeen || this.frames.isSlow;
      this.kits.set(key, new RigKit(request, kit, this.frames, isKept ? { standing } : {}));
      if (missing.length) this.torn.set(key, Date.now() + MENDED_MS);
      else this.torn.delete(key);
      trimOldest(this.torn, MOST_TORN);
      this.trim();
      return true;
    } catch (error) {
      console.warn('Character rig:', error);
      this.failures.add(key);
      return false;
    }
  }

  private trim(): void {
    const { inactiveKitBytes, inactiveKitEntries } = this.budget;
    const idle = [...this.kits].filter(([key]) => !this.queue.scene.has(key));
    let bytes = idle.reduce((sum, [, { storageBytes }]) => sum + storageBytes, 0);
    let count = idle.length;
    for (const [key, { storageBytes }] of idle) {
      if (count <= inactiveKitEntries && bytes <= inactiveKitBytes) return;
      this.kits.delete(key);
      bytes -= storageBytes;
      count--;
    }
  }
}

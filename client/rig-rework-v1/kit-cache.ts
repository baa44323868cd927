import type { Appearance } from '../../shared/types/appearance.ts';
import { Failures } from '../kit/failures.ts';
import { trimOldest } from '../kit/oldest.ts';
import type { Direction } from '../renderer/directions.ts';
import type { ResourceBudget } from '../renderer/images/resource-budget.ts';
import type { MadeKit } from './kit/make-kit.ts';
import type { KitRequest } from './kit/part-kit-build.ts';
import { KitQueue } from './kit-queue.ts';
import type { RigPlan } from './policy.ts';
import type { RigFrames } from './rig-frames.ts';
import { RigKit } from './rig-kit.ts';

type Budget = Pick<ResourceBudget, 'inactiveKitBytes' | 'inactiveKitEntries'>;

/** Makes the kit of a look as it is seen from one side; `isSeen` when somebody shows it already. */
export type MakeKit = (request: KitRequest, isSeen?: boolean) => Promise<MadeKit>;

/** When a kit is made anew of which a thing was missing: its wearer has something on meanwhile. */
const MENDED_MS = 60_000;
const MOST_TORN = 256;

/** The record may be edited while the build waits; its colours belong to this key. */
export const orderOf = (
  { skinId, choices, dyes }: Extract<RigPlan, { supported: true }>,
  direction: Direction,
  worn: Appearance | undefined,
): KitRequest => ({ skinId, choices, dyes, direction, appearance: { ...worn } });

/** The kits of the scene, however many they are, and of the others as many as the device can hold. */
export class KitCache {
  /** From the least to the most recently asked for. */
  readonly kits = new Map<string, RigKit>();
  readonly failures = new Failures();
  readonly queue = new KitQueue();
  private readonly make: MakeKit;
  private readonly frames: RigFrames;
  private readonly budget: Budget;
  /** Kits of which something is missing, and when they are made anew. */
  private readonly torn = new Map<string, number>();

  constructor(make: MakeKit, frames: RigFrames, budget: Budget) {
    this.make = make;
    this.frames = frames;
    this.budget = budget;
  }

  /** The kits that the scene needs, and how urgently. */
  pin(scene: ReadonlyMap<string, number>): void {
    this.queue.scene = scene;
    this.trim();
  }

  /** A look whose art cannot be had counts as ready: its base sprite is what is drawn. */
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
      // A quick device draws the sides that nobody shows yet when they are seen: kept for a crowd, they weigh several MB.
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

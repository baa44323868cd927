import { assign } from '../../shared/kit/assign.ts';

/** Workers make two kits at a time. Two more are sent in advance, so that they needn't wait for the page to respond. */
const MOST_GIVEN_OUT = 4;
/** With more kits than this in the queue, the page responds slowly, so twice as many are sent in advance. */
const CROWD = 16;
const MOST_WAITING = 48;

/** Added to the rank of sides that aren't visible yet, so that they are built last. */
export const UNSEEN = 1000;
/** Added to the rank of people who have a kit for another side, so that everybody gets a first one before. */
export const TURNED = 100;

/** A kit that waits for its turn. */
interface Build {
  run(isSeen: boolean): Promise<boolean>;
  done(built: boolean): void;
  /** A caller waits for it, so it is built even if its wearer leaves the scene. */
  awaited: boolean;
  /** The canvas of a preview, if nobody else has asked for this kit. */
  preview?: HTMLCanvasElement;
}

/** Decides which kit is built next. Equal requests share one build, and builds that nobody needs are dropped. */
export class KitQueue {
  /** Ranks of the kits in the scene: tiles from the page's own player, plus `TURNED` or `UNSEEN`. Lowest first. */
  scene: ReadonlyMap<string, number> = new Map();
  private readonly tasks = new Map<string, Promise<boolean>>();
  private readonly waiting = new Map<string, Build>();
  private givenOut = 0;

  get isFull(): boolean {
    return this.waiting.size >= MOST_WAITING;
  }

  has(key: string): boolean {
    return this.tasks.has(key);
  }

  /** The build of a kit that was requested before, if any. */
  joined(key: string, awaited: boolean): Promise<boolean> | undefined {
    const build = this.waiting.get(key);
    if (build) assign(build, { awaited: build.awaited || awaited, preview: undefined });
    return this.tasks.get(key);
  }

  /** Unless `awaited`, the build is only for the scene, and dropped when the scene no longer needs it. */
  add(key: string, run: Build['run'], awaited: boolean): Promise<boolean> {
    const task = new Promise<boolean>((done) => this.waiting.set(key, { run, done, awaited }));
    this.tasks.set(key, task);
    this.drain();
    return task;
  }

  private get most(): number {
    return this.waiting.size > CROWD ? 2 * MOST_GIVEN_OUT : MOST_GIVEN_OUT;
  }

  private drain(): void {
    while (this.givenOut < this.most && this.waiting.size) {
      this.givenOut++;
      void this.next().finally(() => {
        this.givenOut--;
        this.drain();
      });
    }
  }

  /** Starts the next build. Portraits, which have no rank, come first, as the player is looking at their panel. */
  private async next(): Promise<void> {
    const place = (key: string): number => this.scene.get(key) ?? (this.waiting.get(key)!.awaited ? -1 : Infinity);
    const key = [...this.waiting.keys()].reduce((first, other) => (place(other) < place(first) ? other : first));
    const { run, done } = this.waiting.get(key)!;
    const isSeen = place(key) < UNSEEN;
    this.waiting.delete(key);
    const built = await run(isSeen);
    this.tasks.delete(key);
    done(built);
  }

  private drop(key: string, { done }: Build): void {
    this.waiting.delete(key);
    this.tasks.delete(key);
    done(false);
  }

  /** Drops builds that the scene doesn't need, and in a crowded queue those that can wait. They are requested again. */
  dropWhatLeft(): void {
    const crowded = this.waiting.size > MOST_WAITING / 2;
    for (const [key, build] of this.waiting) {
      const place = this.scene.get(key) ?? Infinity;
      const isUrgent = place < TURNED || place === UNSEEN;
      if (!build.awaited && (crowded ? !isUrgent : place === Infinity)) this.drop(key, build);
    }
  }

  /** Drops other builds for this canvas only: while the player drags across colours, just the last one matters. */
  reserve(key: string, canvas: HTMLCanvasElement): void {
    for (const [other, build] of this.waiting)
      if (build.preview === canvas && other !== key && !this.scene.has(other)) this.drop(other, build);
  }

  /** Marks a build that only this canvas waits for. */
  claim(key: string, canvas: HTMLCanvasElement): void {
    const build = this.waiting.get(key);
    if (build) build.preview = canvas;
  }
}

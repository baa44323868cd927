import { assign } from '../../shared/kit/assign.ts';

/** Two are made at once, and the next two lie ready for whoever has finished: an answer waits for the page's next turn. */
const MOST_GIVEN_OUT = 4;
/** With more than that in the queue the page is slow to turn, and twice as many are given out. */
const CROWD = 16;
const MOST_WAITING = 48;

/** Sides that nobody shows yet are built after all that are seen. */
export const UNSEEN = 1000;
/** Further sides of who is dressed already come after the first of everybody. */
export const TURNED = 100;

/** A kit that waits for its turn. */
interface Build {
  run(isSeen: boolean): Promise<boolean>;
  done(built: boolean): void;
  /** Somebody waits for it, wherever its wearer is by then. */
  awaited: boolean;
  /** Nobody but this preview has asked for it. */
  preview?: HTMLCanvasElement;
}

/** Who is dressed when. A kit that many ask for is built once, and none that nobody needs any more. */
export class KitQueue {
  /** The kits that the scene needs, and how far from the viewer's own player: the nearest are built first. */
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

  /** The build that somebody else has asked for already. */
  joined(key: string, awaited: boolean): Promise<boolean> | undefined {
    const build = this.waiting.get(key);
    if (build) assign(build, { awaited: build.awaited || awaited, preview: undefined });
    return this.tasks.get(key);
  }

  /** What is not `awaited` is for the scene alone, and dropped when the scene no longer needs it. */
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

  /** Portraits come first: they are no part of the scene, and somebody looks at the panel. */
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

  /** With many in the queue, sides that can wait make room for people who have nothing on; they are asked for again. */
  dropWhatLeft(): void {
    const crowded = this.waiting.size > MOST_WAITING / 2;
    for (const [key, build] of this.waiting) {
      const place = this.scene.get(key) ?? Infinity;
      const isUrgent = place < TURNED || place === UNSEEN;
      if (!build.awaited && (crowded ? !isUrgent : place === Infinity)) this.drop(key, build);
    }
  }

  /** What only this canvas waits for makes way for what it shows next: of colours that are drawn across, the last. */
  reserve(key: string, canvas: HTMLCanvasElement): void {
    for (const [other, build] of this.waiting)
      if (build.preview === canvas && other !== key && !this.scene.has(other)) this.drop(other, build);
  }

  /** Nobody but this canvas waits for that kit. */
  claim(key: string, canvas: HTMLCanvasElement): void {
    const build = this.waiting.get(key);
    if (build) build.preview = canvas;
  }
}

import { startPageWorker } from '../../start/page-worker.ts';
import type { Box } from '../art-formats.ts';
import { loadSheet } from './load-sheet.ts';
import type { CutterAnswer, CutterOrder } from './sheet-worker.ts';

/** A decoded sprite sheet, in the page or in a worker. */
export interface Sheet {
  readonly width: number;
  readonly height: number;
  close(): void;
}

export interface SheetCutter {
  /** Prepares for sheets that will follow soon. */
  expect(): void;
  /** Loads a sheet and cuts its first frames in the same step, which saves a round trip. */
  open(address: string, first: Box[], signal: AbortSignal): Promise<Sheet>;
  slice(sheet: Sheet, ...box: Box): Promise<ImageBitmap>;
}

const onPage: Omit<SheetCutter, 'expect'> = {
  open: (address, _first, signal) => loadSheet(address, signal),
  slice: (sheet, ...box) => createImageBitmap(sheet as ImageBitmap, ...box),
};

/** The worker ends after this time without sheets. */
const IDLE_MS = 5000;

interface Cut {
  box: Box;
  resolve(image: ImageBitmap): void;
  reject(error: unknown): void;
}

class SheetBeside implements Sheet {
  readonly width: number;
  readonly height: number;
  readonly close: () => void;
  private readonly cut: (boxes: Box[]) => Promise<ImageBitmap[]>;
  private readonly waiting: Cut[] = [];
  private readonly ready: Map<string, ImageBitmap>;

  constructor(
    { width = 0, height = 0, images = [] }: CutterAnswer,
    first: Box[],
    cut: SheetBeside['cut'],
    close: () => void,
  ) {
    this.width = width;
    this.height = height;
    this.ready = new Map(images.map((image, i) => [`${first[i]}`, image]));
    this.cut = cut;
    this.close = close;
  }

  /** Requests made in the same turn of the event loop are sent in one message. */
  slice(box: Box): Promise<ImageBitmap> {
    const ready = this.ready.get(`${box}`);
    if (this.ready.delete(`${box}`)) return Promise.resolve(ready!);
    if (!this.waiting.length) queueMicrotask(() => void this.send());
    return new Promise((resolve, reject) => this.waiting.push({ box, resolve, reject }));
  }

  private async send(): Promise<void> {
    const cuts = this.waiting.splice(0);
    try {
      const images = await this.cut(cuts.map(({ box }) => box));
      cuts.forEach(({ resolve }, i) => resolve(images[i]!));
    } catch (error) {
      for (const { reject } of cuts) reject(error);
    }
  }
}

/**
 * Loads, decodes and cuts sheets in a worker, since the page is busy while it starts and copying many pixels would block
 * it, or on the page if workers don't work.
 */
export function cutterBeside(start = () => startPageWorker('/sheet-worker.js')): SheetCutter {
  const asked = new Map<number, { resolve(answer: CutterAnswer): void; reject(error: unknown): void }>();
  const open = new Set<number>();
  let worker: Worker | undefined;
  let broken = typeof Worker === 'undefined';
  let count = 0;
  let idle: ReturnType<typeof setTimeout> | undefined;

  function sendHome(): void {
    worker?.terminate();
    worker = undefined;
  }

  /** Gives up on the worker: waiting requests load single files, and later sheets are cut on the page. */
  function giveUp(): void {
    broken = true;
    sendHome();
    for (const { reject } of asked.values()) reject(new Error('Sheet worker failed'));
    asked.clear();
  }

  function call(): Worker {
    const called = start();
    called.addEventListener('message', ({ data }: MessageEvent<CutterAnswer>) => {
      const order = asked.get(data.id);
      asked.delete(data.id);
      if (data.error === undefined) order?.resolve(data);
      else order?.reject(new Error(data.error));
    });
    for (const trouble of ['error', 'messageerror']) called.addEventListener(trouble, giveUp);
    return called;
  }

  function wake(): void {
    if (broken) return;
    clearTimeout(idle);
    idle = setTimeout(() => (open.size ? wake() : sendHome()), IDLE_MS);
    try {
      worker ??= call();
    } catch {
      giveUp();
    }
  }

  function ask(order: Omit<CutterOrder, 'id'>): Promise<CutterAnswer> {
    const id = ++count;
    return new Promise((resolve, reject) => {
      asked.set(id, { resolve, reject });
      if (worker) worker.postMessage({ ...order, id } satisfies CutterOrder);
      else giveUp();
    });
  }

  return {
    expect: wake,
    async open(address, first, signal) {
      wake();
      if (broken) return onPage.open(address, first, signal);
      const sheet = ++count;
      const close = (): void => {
        open.delete(sheet);
        worker?.postMessage({ id: 0, sheet, done: true } satisfies CutterOrder);
      };
      open.add(sheet);
      try {
        const cut = async (boxes: Box[]): Promise<ImageBitmap[]> => (await ask({ sheet, boxes })).images!;
        return new SheetBeside(await ask({ sheet, address, boxes: first }), first, cut, close);
      } catch (error) {
        close();
        throw error;
      }
    },
    slice: (sheet, ...box) => (sheet instanceof SheetBeside ? sheet.slice(box) : onPage.slice(sheet, ...box)),
  };
}

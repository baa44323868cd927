import type { Box } from '../art-formats.ts';
import { earlyOrder } from '../../start/page-worker.ts';
import { loadSheet } from './load-sheet.ts';

/** The worker that loads sprite sheets and cuts them into frames. */

export interface CutterOrder {
  id: number;
  sheet: number;
  /** A message: a new sheet, frames to cut from it, or both, or the sheet's end. */
  address?: string;
  boxes?: Box[];
  done?: true;
}

/** Sheets, and the frames of each, that the page will probably order soon. */
export type SheetsAhead = readonly (readonly [address: string, boxes: readonly Box[]])[];

export interface CutterAnswer {
  id: number;
  width?: number;
  height?: number;
  images?: ImageBitmap[];
  error?: string;
}

interface OpenSheet {
  address: string;
  /** Decoded once a frame is ordered that wasn't cut ahead. */
  whole?: Promise<ImageBitmap>;
}

interface CutAhead {
  width: number;
  height: number;
  images: Map<string, ImageBitmap>;
}

const sheets = new Map<number, OpenSheet>();
const ahead = new Map<string, Promise<CutAhead | undefined>>();

for (const [address, boxes] of earlyOrder<SheetsAhead>() ?? [])
  ahead.set(
    address,
    // The page will order the sheet itself, and hear then why it fails.
    cutAhead(address, boxes).catch(() => undefined),
  );

addEventListener('message', async ({ data: { id, ...order } }: MessageEvent<CutterOrder>) => {
  try {
    const answer = await follow(order);
    if (answer) postMessage({ ...answer, id } satisfies CutterAnswer, { transfer: answer.images ?? [] });
  } catch (error) {
    postMessage({ id, error: String(error) } satisfies CutterAnswer);
  }
});

async function cutAhead(address: string, boxes: readonly Box[]): Promise<CutAhead> {
  const sheet = await loadSheet(address);
  const { width, height } = sheet;
  const images = await Promise.all(
    boxes.map(async (box) => [`${box}`, await createImageBitmap(sheet, ...box)] as const),
  );
  sheet.close();
  return { width, height, images: new Map(images) };
}

async function follow({
  sheet,
  address,
  boxes,
}: Omit<CutterOrder, 'id'>): Promise<Omit<CutterAnswer, 'id'> | undefined> {
  if (address) sheets.set(sheet, { address });
  const opened = sheets.get(sheet);
  if (!opened) return undefined;
  if (!boxes) {
    sheets.delete(sheet);
    opened.whole?.then((whole) => whole.close()).catch(() => undefined);
    return undefined;
  }
  const cut = await ahead.get(opened.address);
  const images = await Promise.all(
    boxes.map(async (box) => {
      const ready = cut?.images.get(`${box}`);
      // A picture that was cut ahead can be handed over only once.
      if (ready && cut!.images.delete(`${box}`)) return ready;
      return createImageBitmap(await (opened.whole ??= loadSheet(opened.address)), ...box);
    }),
  );
  const { width, height } = cut ?? (await (opened.whole ??= loadSheet(opened.address)));
  return { width, height, images };
}

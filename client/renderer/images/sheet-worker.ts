import type { Box } from '../art-formats.ts';

/** The worker that decodes sprite sheets and cuts them into frames. */

export interface CutterOrder {
  id: number;
  sheet: number;
  /** A message: a new sheet, frames to cut from it, or both, or the sheet's end. */
  body?: Blob;
  boxes?: Box[];
  done?: true;
}

export interface CutterAnswer {
  id: number;
  width?: number;
  height?: number;
  images?: ImageBitmap[];
  error?: string;
}

const sheets = new Map<number, ImageBitmap>();

addEventListener('message', async ({ data: { id, ...order } }: MessageEvent<CutterOrder>) => {
  try {
    const answer = await follow(order);
    if (answer) postMessage({ ...answer, id } satisfies CutterAnswer, { transfer: answer.images ?? [] });
  } catch (error) {
    postMessage({ id, error: String(error) } satisfies CutterAnswer);
  }
});

async function follow({ sheet, body, boxes }: Omit<CutterOrder, 'id'>): Promise<Omit<CutterAnswer, 'id'> | undefined> {
  if (body) sheets.set(sheet, await createImageBitmap(body));
  const decoded = sheets.get(sheet);
  if (boxes) {
    const { width, height } = decoded!;
    return { width, height, images: await Promise.all(boxes.map((box) => createImageBitmap(decoded!, ...box))) };
  }
  decoded?.close();
  sheets.delete(sheet);
  return undefined;
}

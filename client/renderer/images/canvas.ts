/** Beside the page there are no elements, but canvases that paint the same. */
export function makeCanvas(width: number, height: number): HTMLCanvasElement {
  if (typeof document === 'undefined') return new OffscreenCanvas(width, height) as unknown as HTMLCanvasElement;
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  return canvas;
}

/** A canvas with its brush; smoothing is off, as everywhere in the world. */
export function makeDrawing(
  width: number,
  height: number,
): { canvas: HTMLCanvasElement; ctx: CanvasRenderingContext2D } {
  const canvas = makeCanvas(width, height);
  const ctx = canvas.getContext('2d')!;
  ctx.imageSmoothingEnabled = false;
  return { canvas, ctx };
}

/** The garbage collector comes late for canvases, a whole map's ground among them: who is done with one empties it. */
export function emptied(canvas: HTMLCanvasElement): void {
  canvas.width = canvas.height = 0;
}

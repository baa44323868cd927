/** Creates a canvas, which in workers is an OffscreenCanvas. */
export function makeCanvas(width: number, height: number): HTMLCanvasElement {
  if (typeof document === 'undefined') return new OffscreenCanvas(width, height) as unknown as HTMLCanvasElement;
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  return canvas;
}

/** A canvas with its context, with smoothing disabled. */
export function makeDrawing(
  width: number,
  height: number,
): { canvas: HTMLCanvasElement; ctx: CanvasRenderingContext2D } {
  const canvas = makeCanvas(width, height);
  const ctx = canvas.getContext('2d')!;
  ctx.imageSmoothingEnabled = false;
  return { canvas, ctx };
}

/** Frees a canvas's memory at once by making it empty, as garbage collection may take long. */
export function emptied(canvas: HTMLCanvasElement): void {
  canvas.width = canvas.height = 0;
}

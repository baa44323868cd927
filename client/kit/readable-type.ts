/** The one font of the interface, for text that is drawn on a canvas. */

export const UI_FONT = '"Vesperun Sarabun", Tahoma, sans-serif';

const SAMPLE = 'ผู้รอดชีวิต';

export const uiFont = (size = 14, weight = 400): string => `${weight} ${size}px ${UI_FONT}`;

/** Resolves when both fonts have loaded or failed, so that earlier text can be drawn again. */
export async function readyUIFont(): Promise<void> {
  if (typeof document === 'undefined' || !document.fonts?.load) return;
  await Promise.allSettled([
    document.fonts.load(uiFont(14, 400), SAMPLE),
    document.fonts.load(uiFont(14, 600), SAMPLE),
  ]);
}

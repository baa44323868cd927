/** The one font of the interface, for text that is drawn on a canvas. */

export const UI_FONT = '"Vesperun Sarabun", Tahoma, sans-serif';

const SAMPLE = 'ผู้รอดชีวิต';

export const uiFont = (size = 14, weight = 400): string => `${weight} ${size}px ${UI_FONT}`;

const FIRST_PAUSE = 2000;
const LONGEST_PAUSE = 60_000;

/** Resolves when both fonts have loaded, so that earlier text can be drawn again. */
export async function readyUIFont(): Promise<void> {
  if (typeof document === 'undefined' || !document.fonts?.load) return;
  for (let pause = FIRST_PAUSE; ; pause = Math.min(LONGEST_PAUSE, 2 * pause)) {
    await Promise.allSettled([
      document.fonts.load(uiFont(14, 400), SAMPLE),
      document.fonts.load(uiFont(14, 600), SAMPLE),
    ]);
    const failed = [...document.fonts].filter(({ status }) => status === 'error');
    if (!failed.length) return;
    await new Promise((resolve) => setTimeout(resolve, pause));
    askAgain(new Set(failed.map(({ weight }) => weight)));
  }
}

/** Browsers ask for a font once. Its rule, written anew, is another font to them. */
function askAgain(weights: ReadonlySet<string>): void {
  for (const sheet of document.styleSheets)
    for (const [at, rule] of [...sheet.cssRules].entries()) {
      if (!(rule instanceof CSSFontFaceRule)) continue;
      if (!weights.has(rule.style.getPropertyValue('font-weight') || 'normal')) continue;
      sheet.deleteRule(at);
      sheet.insertRule(rule.cssText, at);
    }
}

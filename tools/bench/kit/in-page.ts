import { pageScript } from '../../page-script.ts';
import { inCity } from './city.ts';

const PATIENCE_MS = 240_000;

/** Runs one of the client's measurements in a real browser, with the art from the last build. */
export async function inPage<T>(module: string, measure: string): Promise<T> {
  const content = await pageScript(`
    import { FEATURES } from './client/features.ts';
    import { addPainters } from './client/renderer/painters.ts';
    import { ${measure} } from './client/renderer/bench/${module}';
    addPainters(...FEATURES.painters);
    globalThis.measured = ${measure}();
  `);
  return inCity([1920, 1080], async ({ url, visitor }) => {
    const page = await visitor.newPage();
    /** Allows the script on an empty page of the site. Intercepting its request instead would switch off the cache. */
    await (await visitor.newCDPSession(page)).send('Page.setBypassCSP', { enabled: true });
    await page.goto(`${url}/bench`);
    await page.evaluate(`document.documentElement.innerHTML = '<body style="margin:0">'`);
    await page.addScriptTag({ type: 'module', content });
    const measured = await page.waitForFunction('globalThis.measured', undefined, { timeout: PATIENCE_MS });
    return (await measured.jsonValue()) as T;
  });
}

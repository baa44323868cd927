/*
 * Bundles the client's translation code in memory with the English tables filled in, then imports
 * it from a data URL without writing a file. The entry awaits `ensureEnglish`, so the function is
 * ready when callers get it.
 */
import { build } from 'esbuild';
import { englishTables } from './scripts.ts';

/** The page's own translation function, with the tables of the site. */
export async function loadTranslate(root: string, signed = false): Promise<(text: string, locale: string) => string> {
  const { outputFiles } = await build({
    stdin: {
      contents: `import { ensureEnglish, translate } from './client/language/i18n.ts';
        await ensureEnglish();
        export { translate };`,
      resolveDir: root,
    },
    bundle: true,
    format: 'esm',
    platform: 'node',
    write: false,
    plugins: [englishTables(root, signed)],
  });
  const script = Buffer.from(outputFiles[0]!.contents).toString('base64');
  // Node.js caches modules by URL, so an identical bundle gives the same instance again.
  return ((await import(`data:text/javascript;base64,${script}`)) as { translate: never }).translate;
}

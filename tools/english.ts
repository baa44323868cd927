/** Lists the Thai texts that a player who chose English would still read in Thai, as rows ready to be filled in. */
import { readFileSync, writeFileSync, mkdirSync } from 'node:fs';
import { resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { build } from 'esbuild';
import { FOLDERS, assembleAll } from './site/english.ts';
import { filesIn } from './site/files.ts';
import { englishTables } from './site/scripts.ts';
import { textsOf } from './site/texts.ts';

/** Thai that is read by rules, not by players. */
const NOT_SHOWN = new Set(['shared/people/profanity.ts', 'client/locales/en-patterns.ts']);
const THAI = /[\u0E00-\u0E3E\u0E40-\u0E7F]/;

const root = process.cwd();
const { core, content } = assembleAll(root);
for (const problem of [...core.problems, ...content.problems]) console.log(problem);

const translate = await loadTranslate();
const isThaiInEnglish = (text: string): boolean => THAI.test(translate(text.replace(/\{\d+\}/g, '7'), 'en'));

let missing = 0;
const seen = new Set<string>();
for (const file of FOLDERS.flatMap((folder) => filesIn(root, folder))) {
  if (!/(?<!\.test)\.(ts|html)$/.test(file) || NOT_SHOWN.has(file)) continue;
  const texts = textsOf(file, readFileSync(file, 'utf8')).filter((text) => !seen.has(text) && isThaiInEnglish(text));
  if (!texts.length) continue;
  for (const text of texts) seen.add(text);
  missing += texts.length;
  console.log(`\n# ${file}`);
  for (const text of texts) console.log(`${text.replaceAll('\n', '\\n')}|`);
}
console.log(`\n${missing} texts have no English; ${core.pairs.length + content.pairs.length} rows and \
${core.rules.length + content.rules.length} rules are there.`);

/** The page's own way to English, with the tables as the site carries them. */
async function loadTranslate(): Promise<(text: string, locale: string) => string> {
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
    plugins: [englishTables(root)],
  });
  const module = resolve('build/english/translate.mjs');
  mkdirSync('build/english', { recursive: true });
  writeFileSync(module, outputFiles[0]!.contents);
  return ((await import(pathToFileURL(module).href)) as { translate: never }).translate;
}

/** Lists the Thai texts that a player who chose English would still read in Thai, as rows ready to be filled in. */
import { readFileSync } from 'node:fs';
import { FOLDERS, assembleAll } from './site/english.ts';
import { filesIn } from './site/files.ts';
import { tableTexts } from './site/table-texts.ts';
import { textsOf } from './site/texts.ts';
import { loadTranslate } from './site/translate.ts';

/** Thai that is read by rules, not by players; and the language picker, which speaks both languages at once. */
const NOT_SHOWN = new Set([
  'shared/people/profanity.ts',
  'shared/crafting/crafting-source.ts',
  'client/locales/en-patterns.ts',
  'client/language/language-ui.ts',
]);
/** The diamond shop speaks Thai only, and so does the server behind it. */
const SHOP = /^(pages\/topup|origin\/payments|shared\/economy\/monthly-topup)\b/;
/** Recipes as the workbook writes them: "wood x2 + nails x4". */
const FORMULA = /\sx\d+( \+ |$)/;
const THAI = /[\u0E00-\u0E3E\u0E40-\u0E7F]/;

const root = process.cwd();
const { core, content } = assembleAll(root);
for (const problem of [...core.problems, ...content.problems]) console.log(problem);

const translate = await loadTranslate(root);
const isThaiInEnglish = (text: string): boolean => THAI.test(translate(text.replace(/\{\d+\}/g, '7'), 'en'));

const { shown, notes } = await tableTexts(root);
const within = (texts: Iterable<string>, text: string): boolean => [...texts].some((whole) => whole.includes(text));
const isNote = (text: string): boolean => FORMULA.test(text) || (within(notes, text) && !within(shown.keys(), text));

const missing = new Map<string, string>();
const miss = (text: string, file: string): void => {
  if (!missing.has(text) && isThaiInEnglish(text) && !isNote(text)) missing.set(text, file);
};
for (const file of FOLDERS.flatMap((folder) => filesIn(root, folder))) {
  if (!/(?<!\.test)\.(ts|html)$/.test(file) || NOT_SHOWN.has(file) || SHOP.test(file)) continue;
  for (const text of textsOf(file, readFileSync(file, 'utf8'))) miss(text, file);
}
for (const [text, file] of shown) miss(text, file);

for (const file of new Set(missing.values())) {
  console.log(`\n# ${file}`);
  for (const [text, place] of missing) if (place === file) console.log(`${text.replaceAll('\n', '\\n')}|`);
}
console.log(`\n${missing.size} texts have no English; ${core.pairs.length + content.pairs.length} rows and \
${core.rules.length + content.rules.length} rules are there.`);

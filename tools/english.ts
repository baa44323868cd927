/**
 * Lists Thai texts without an English row, or with one that was written for another text, as rows to be filled in, and
 * rows whose Thai has gone.
 */
import { readFileSync } from 'node:fs';
import { FOLDERS, SIGNS, assembleAll, frameOf, readRows, ruleOfSign } from './site/english.ts';
import { filesIn } from './site/files.ts';
import { staleRows } from './site/stale-english.ts';
import { tableTexts } from './site/table-texts.ts';
import { textsOf } from './site/texts.ts';
import { loadTranslate } from './site/translate.ts';

/** Thai for rules instead of players, and the language picker, which shows both languages. */
const NOT_SHOWN = new Set([
  'shared/people/profanity.ts',
  'shared/crafting/crafting-source.ts',
  'client/locales/en-patterns.ts',
  'client/language/language-ui.ts',
]);
/** The diamond shop and its part of the server are in Thai only. */
const SHOP = /^(pages\/topup|origin\/payments|shared\/economy\/monthly-topup)\b/;
/** Texts that a page puts together in a way of its own: a dish of another cook, a title from two lines. */
const PUT_TOGETHER = ['ข้าวผัดแม่อ้อย', 'ทุกเส้นทาง ทุกชิ้นส่วนก่อนก้าวออกจากเมือง'];
/** Recipes as the workbook writes them: "wood x2 + nails x4". */
const FORMULA = /\sx\d+( \+ |$)/;
const THAI = /[\u0E00-\u0E3E\u0E40-\u0E7F]/;

const root = process.cwd();
const { core, content } = assembleAll(root);
for (const problem of [...core.problems, ...content.problems]) console.log(problem);

const translate = await loadTranslate(root, true);
/** Translates a text with sample values: a name in place of words, a number in place of all others. */
const english = (text: string): string =>
  translate(
    text.replace(/(\{~\d+\})(\{\d+\})+/g, '$1').replace(/\{(~?)\d+\}/g, (_, word: string) => (word ? 'เชือก' : '7')),
    'en',
  );
const asRow = (text: string): string => text.replaceAll('{~', '{').replaceAll('\n', '\\n');
const isThaiInEnglish = (text: string): boolean => THAI.test(english(text));
const ruleRows = [...core.ruleRows, ...content.ruleRows];
const moduleOf = (file: string): string => file.replace(/\.(en\.txt:\d+|\w+)$/, '');

/** A text with all its values and numbers replaced by `{0}`. */
const formOf = (text: string): string =>
  frameOf(
    text
      .trim()
      .replace(/\{[#~]?\d+\}|\d[\d.,]*/g, '{0}')
      .replace(/[+−-]?\{0\}%?/g, '{0}'),
  );

/** The row of another module whose rule matches this text by accident. */
function borrowedRow(text: string, file: string): string | undefined {
  const own = new Set([text, ...text.split(/\s*(?:·|\n|→)\s*/)].map(formOf));
  const used = [...english(text).matchAll(SIGNS)].map(([sign]) => ruleRows[ruleOfSign(sign)]!);
  return used.find(({ thai, at }) => !own.has(formOf(thai)) && moduleOf(at) !== moduleOf(file))?.at;
}

const { shown, notes } = await tableTexts(root);
const within = (texts: Iterable<string>, text: string): boolean => [...texts].some((whole) => whole.includes(text));
const isNote = (text: string): boolean => FORMULA.test(text) || (within(notes, text) && !within(shown.keys(), text));

const texts = [...PUT_TOGETHER, ...shown.keys()];
const missing = new Map<string, string>();
const borrowed = new Map<string, string>();
const miss = (text: string, file: string): void => {
  if (!missing.has(text) && isThaiInEnglish(text) && !isNote(text)) missing.set(text, file);
};
for (const file of FOLDERS.flatMap((folder) => filesIn(root, folder))) {
  if (!/(?<!\.test)\.(ts|html)$/.test(file)) continue;
  const written = textsOf(file, readFileSync(file, 'utf8'));
  texts.push(...written);
  if (NOT_SHOWN.has(file) || SHOP.test(file)) continue;
  for (const text of written) {
    miss(text, file);
    const row = missing.has(text) || isNote(text) ? undefined : borrowedRow(text, file);
    if (row) borrowed.set(text, `${file}, which reads "${english(text).replace(SIGNS, '')}" by ${row}`);
  }
}
for (const [text, file] of shown) miss(text, file);

for (const file of new Set(missing.values())) {
  console.log(`\n# ${file}`);
  for (const [text, place] of missing) if (place === file) console.log(`${asRow(text)}|`);
}
for (const [text, place] of borrowed) console.log(`\n# ${place}\n${asRow(text)}|`);
// Rows leave out the joiners that keep some words whole.
const stale = staleRows(
  readRows(root),
  texts.map((text) => text.replaceAll('\u2060', '')),
);
if (stale.length) console.log('\n# The Thai of these rows stands nowhere any more');
for (const { at, thai } of stale) console.log(`${at}: ${asRow(thai)}`);
console.log(`\n${missing.size} texts have no English, ${borrowed.size} borrow that of another text, ${stale.length} rows have lost theirs; ${core.pairs.length + content.pairs.length} rows and \
${core.rules.length + content.rules.length} rules are there.`);

export const IS_TRANSLATED = !missing.size && !borrowed.size && !stale.length;

import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { filesIn } from './files.ts';

/** One translation: a line `ไทย|English` in the file beside the module that shows the text. */
export interface EnglishRow {
  thai: string;
  english: string;
  /** Position of the row, as `file:line`. */
  at: string;
}

/** A compiled rule for a text with values. */
export interface EnglishRule {
  regex: string;
  hint: string;
  parts: (string | number)[];
  prefix: string;
  suffix: string;
  localized: number[];
}

export interface EnglishTables {
  pairs: [thai: string, english: string][];
  rules: EnglishRule[];
  /** The row that each rule was made from. */
  ruleRows: EnglishRow[];
  problems: string[];
}

const THAI = /[\u0E00-\u0E7F]/;
const THAI_WORDS = /[\u0E00-\u0E3E\u0E40-\u0E7F]/;
/** A value. `{#0}` must be a number even if the words around it don't show it, `{~0}` is text even if they seem to. */
const SLOT = /\{[#~]?(\d+)\}/;

/** Folders with texts for players; the server's contain refusals. */
export const FOLDERS = ['client', 'pages', 'shared', 'origin'] as const;

/** Translations that every page loads are in `client/locales/`, all others beside their module. */
const CORE = 'client/locales/';

export function readRows(root: string): EnglishRow[] {
  const files = FOLDERS.flatMap((folder) => filesIn(root, folder));
  return files
    .filter((file) => file.endsWith('.en.txt'))
    .flatMap((file) =>
      readFileSync(join(root, file), 'utf8')
        .split(/\r?\n/)
        .map((line, i) => ({ line, at: `${file}:${i + 1}` }))
        .filter(({ line }) => line.trim())
        .map(({ line, at }) => {
          const [thai = '', ...english] = line.replaceAll('\\n', '\n').split('|');
          return { thai: thai.trim(), english: english.join('|').trim(), at };
        }),
    );
}

/** Makes pairs for fixed texts and rules for texts with values. If two rows have the same text, the first is used. */
export function assemble(rows: readonly EnglishRow[], taken: readonly EnglishRow[] = []): EnglishTables {
  const known = new Map(taken.map((row) => [frameOf(row.thai), row]));
  const pairs: EnglishRow[] = [];
  const rules: ({ row: EnglishRow } & Compiled)[] = [];
  const problems: string[] = [];
  for (const row of rows) {
    const problem = faultOf(row);
    if (problem) {
      problems.push(`${row.at}: ${problem}`);
      continue;
    }
    const frame = frameOf(row.thai);
    const first = known.get(frame);
    if (first) {
      problems.push(`${row.at}: never applies, ${first.at} says "${first.english}" for this text`);
      continue;
    }
    known.set(frame, row);
    if (SLOT.test(row.thai)) rules.push({ row, ...ruleOf(row) });
    else pairs.push(row);
  }
  // Longer rules are tried first, then those with more numbers, as shorter ones could match the same texts.
  rules.sort((a, b) => b.length - a.length || b.numbers - a.numbers);
  return {
    pairs: pairs.map(({ thai, english }) => [thai, english]),
    rules: rules.map(({ rule }) => rule),
    ruleRows: rules.map(({ row }) => row),
    problems,
  };
}

/** A text without the numbers of its values: rows with the same result match the same texts. */
export const frameOf = (thai: string): string => thai.replace(/~?\d+(?=\})/g, '').replace(/(\{\})+/g, '{}');

export function assembleAll(root: string): { core: EnglishTables; content: EnglishTables } {
  const rows = readRows(root);
  const reviewed = rows.filter(({ at }) => at.startsWith(CORE));
  const others = rows.filter(({ at }) => !at.startsWith(CORE));
  return { core: assemble(reviewed), content: assemble(others, reviewed) };
}

/** Source of `client/locales/en-core.ts`, the table that every page loads. */
export function coreModule(root: string): string {
  return `export const CORE_ENGLISH = new Map(${JSON.stringify(assembleAll(root).core.pairs)});`;
}

/** Rows with errors, or that no text can ever match. */
export function englishProblems(root: string): string[] {
  const { core, content } = assembleAll(root);
  return [...core.problems, ...content.problems];
}

/** Rules can add a sign to the texts they make, to find out which rule made one. */
const FIRST_SIGN = 0xf0000;
export const ruleOfSign = (sign: string): number => sign.codePointAt(0)! - FIRST_SIGN;
export const SIGNS = /[\u{f0000}-\u{ffffd}]/gu;

/**
 * Source of `client/locales/en-content.ts`, the large table for players who choose English. With `signed`, each rule
 * adds its sign to its texts; the core's rules come first.
 */
export function contentModule(root: string, signed = false): string {
  const { core, content } = assembleAll(root);
  if (signed) {
    const rules = [...core.rules, ...content.rules];
    rules.forEach((rule, i) => rule.parts.unshift(String.fromCodePoint(FIRST_SIGN + i)));
  }
  // Few rules get as far as their pattern, so each is compiled by the first text that does.
  return `const lazily = {
  get pattern() {
    const value = new RegExp(this.regex);
    Object.defineProperty(this, 'pattern', { value });
    return value;
  },
};
const compiled = (rule) => Object.setPrototypeOf(rule, lazily);
export const CONTENT_ENGLISH = new Map(${JSON.stringify(content.pairs)});
export const LATEST_PATTERNS = ${JSON.stringify(core.rules)}.map(compiled);
export const CONTENT_PATTERNS = ${JSON.stringify(content.rules)}.map(compiled);`;
}

function faultOf({ thai, english }: EnglishRow): string | undefined {
  if (!THAI.test(thai) && !SLOT.test(thai)) return 'the text before the bar is not Thai';
  if (!english) return 'there is no English after the bar';
  if (THAI_WORDS.test(english)) return 'the English holds Thai';
  const known = slotsOf(thai);
  const unknown = slotsOf(english).find((slot) => !known.includes(slot));
  return unknown === undefined ? undefined : `the Thai has no value {${unknown}}`;
}

const slotsOf = (text: string): string[] => text.split(SLOT).filter((_, i) => i % 2);

/** Words after a number, and signs before one. All other values may be any text. */
const COUNTS =
  /^(%| ?(\/|–|ก้อน|กอง|กก\.|ขวด|ขั้น|ครั้ง|คะแนน|คัน|คน|จังหวะ|จุด|ชนิด|ชม\.|ชั่วโมง|ชิ้น(?!ละ)|ช่อง|ช่วงทาง|ดอก|ดาเมจ|ตอน$|ตัว|ทอง|ทาง|นัด|นาที|บัญชี|ปี|ผู้รอดชีวิต|ผู้เล่น|ฝูง|พื้นที่|ย่าน|ร่องรอย|รอบ|รายการ|วัน|วิ|สมาชิก|สำเร็จ|สูตร|หน่วยเชื้อ|หลัง|เงิน|เซ็ต|เดือน|เท่า|เป้าหมาย|เพชร|เฟรม|เพื่อน|เหรียญ|แต้ม|แบบ|แผนที่|ใบ|ไฟล์|EXP|XP|HP|ms|◆|฿))/;
const COUNTED = /(Lv\. ?|[+−×#]|เลเวล |แชแนล )$/;
const NUMBER = String.raw`([+−-]?\d(?:[\d.,:–%]|, )*)`;
const ANYTHING = String.raw`([\s\S]*?)`;

/** The pattern of each value. In "3 / 5 ชิ้น" the word after the last number applies to both. */
function valuesOf(thai: string, segments: readonly string[]): string[] {
  const marks = [...thai.matchAll(/\{([#~]?)/g)].map(([, mark]) => mark);
  const values: string[] = [];
  for (let i = segments.length - 2; i >= 0; i--) {
    const after = segments[i + 1]!;
    const number = /^ ?[/–] ?$/.test(after) ? values[0] === NUMBER : COUNTS.test(after);
    const counted = marks[i] === '#' || (marks[i] !== '~' && (number || COUNTED.test(segments[i]!)));
    values.unshift(counted ? NUMBER : ANYTHING);
  }
  return values;
}

interface Compiled {
  rule: EnglishRule;
  length: number;
  numbers: number;
}

function ruleOf({ thai, english }: EnglishRow): Compiled {
  const segments = thai.split(SLOT).filter((_, i) => i % 2 === 0);
  const slots = slotsOf(thai);
  const stretches = segments.flatMap((segment) => segment.split(/\s+/));
  const values = valuesOf(thai, segments);
  const escaped = segments.map((segment) => segment.replace(/[.*+?^${}()|[\]\\]/g, '\\$&'));
  return {
    rule: {
      regex: `^${escaped.map((segment, i) => segment + (values[i] ?? '')).join('')}$`,
      hint: stretches.reduce((longest, stretch) => (stretch.length > longest.length ? stretch : longest)),
      parts: english.split(SLOT).map((part, i) => (i % 2 ? slots.indexOf(part) + 1 : part)),
      prefix: segments[0]!,
      suffix: segments.at(-1)!,
      localized: slots.map((_, i) => i + 1),
    },
    length: segments.join('').length,
    numbers: values.filter((value) => value === NUMBER).length,
  };
}

import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { filesIn } from './files.ts';

/** One authored translation: a line `ไทย|English` in a file beside the module that shows the text. */
export interface EnglishRow {
  thai: string;
  english: string;
  /** Where it stands, as `file:line`. */
  at: string;
}

/** A rule for a text with values in it, as the page compiles it. */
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
  problems: string[];
}

const THAI = /[\u0E00-\u0E7F]/;
const THAI_WORDS = /[\u0E00-\u0E3E\u0E40-\u0E7F]/;
const SLOT = /\{(\d+)\}/;

/** Where texts for players are written, the server's refusals among them. */
export const FOLDERS = ['client', 'pages', 'shared', 'origin'] as const;

/** Reviewed texts that every page carries live in `client/locales/`; all others stand beside their module. */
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

/** Pairs for whole texts and rules for those with values; of two rows for one text the first holds. */
export function assemble(rows: readonly EnglishRow[], taken: ReadonlySet<string> = new Set()): EnglishTables {
  const pairs = new Map<string, EnglishRow>();
  const rules = new Map<string, EnglishRule & { length: number }>();
  const problems: string[] = [];
  for (const row of rows) {
    const problem = faultOf(row);
    if (problem) {
      problems.push(`${row.at}: ${problem}`);
      continue;
    }
    if (taken.has(row.thai)) continue;
    if (SLOT.test(row.thai)) {
      const rule = ruleOf(row);
      if (!rules.has(rule.regex)) rules.set(rule.regex, rule);
      continue;
    }
    const known = pairs.get(row.thai);
    if (!known) pairs.set(row.thai, row);
    else if (known.english !== row.english)
      problems.push(`${row.at}: ${known.at} says "${known.english}" for this text`);
  }
  return {
    pairs: [...pairs.values()].map(({ thai, english }) => [thai, english]),
    // A longer frame is tried first: a shorter one could match its texts too.
    rules: [...rules.values()].sort((a, b) => b.length - a.length).map(({ length: _, ...rule }) => rule),
    problems,
  };
}

export function assembleAll(root: string): { core: EnglishTables; content: EnglishTables } {
  const rows = readRows(root);
  const core = assemble(rows.filter(({ at }) => at.startsWith(CORE)));
  const content = assemble(
    rows.filter(({ at }) => !at.startsWith(CORE)),
    new Set(core.pairs.map(([thai]) => thai)),
  );
  return { core, content };
}

/** The table that every page carries, as the source of `client/locales/en-core.ts`. */
export function coreModule(root: string): string {
  return `export const CORE_ENGLISH = new Map(${JSON.stringify(assembleAll(root).core.pairs)});`;
}

/** The large table that is fetched when English is chosen, as the source of `client/locales/en-content.ts`. */
export function contentModule(root: string): string {
  const { core, content } = assembleAll(root);
  return `const compiled = ({ regex, ...rule }) => ({ pattern: new RegExp(regex), ...rule });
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

function ruleOf({ thai, english }: EnglishRow): EnglishRule & { length: number } {
  const segments = thai.split(SLOT).filter((_, i) => i % 2 === 0);
  const slots = slotsOf(thai);
  const stretches = segments.flatMap((segment) => segment.split(/\s+/));
  return {
    regex: `^${segments.map((segment) => segment.replace(/[.*+?^${}()|[\]\\]/g, '\\$&')).join('([\\s\\S]*?)')}$`,
    hint: stretches.reduce((longest, stretch) => (stretch.length > longest.length ? stretch : longest)),
    parts: english.split(SLOT).map((part, i) => (i % 2 ? slots.indexOf(part) + 1 : part)),
    prefix: segments[0]!,
    suffix: segments.at(-1)!,
    localized: slots.map((_, i) => i + 1),
    length: segments.join('').length,
  };
}

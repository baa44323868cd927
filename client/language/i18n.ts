import { writePreference } from '../kit/local-preferences.ts';
import { showTextsBy } from '../kit/as-shown.ts';
import { ENGLISH, ENGLISH_PATTERNS } from '../locales/en.ts';
import type { ContentRule } from '../locales/rules.ts';
import { SITE_HOSTS } from '../kit/site.ts';
import { besidesWritten } from '../../shared/kit/as-written.ts';
import { isLanguage, type Language, resolveLanguage, wantedLanguage } from './resolve.ts';
import { counted, singular } from './singular.ts';

/**
 * Texts of the game are in Thai. English is looked up when a text is shown: as a whole, by rules, or by parts, but
 * never word by word.
 */
const THAI = /[\u0E00-\u0E7F]/;
/** Without the baht sign, which is used in English too. */
const THAI_WORDS = /[\u0E00-\u0E3E\u0E40-\u0E7F]/;
const COUNTED = /^(\d+[\s.·-]*|Space |[ECIMPJ] )([^]+)$/;
const VALUED = /^([^\r\n]+) ([+−-]?\d[\d,.%]*)$/;
const NEXT_EPISODE = /^ตอนถัดไป · (\d+) ([^]+)$/;
const WAY_TO = /^→ ([^]+) \(พิกัด ([\d.]+), ([\d.]+)\)$/;
const SEPARATORS = /(\s*(?:·|\r?\n|→)\s*)/;
const CACHE_LIMIT = 2048;
const DEPTH_LIMIT = 4;

let language: Language = 'th';
let requests = 0;
let content: ReadonlyMap<string, string> = new Map();
let contentRules: readonly ContentRule[] = [];
/** The rules that can match a text, by its first letter: one in five. */
const rulesByLetter = new Map<string, readonly ContentRule[]>();
let contentTask: Promise<void> | undefined;
let loadError: unknown;
const results = new Map<string, string>();

export const getLanguage = (): Language => language;
export const getLocale = (): string => (language === 'en' ? 'en-GB' : 'th-TH');
export const getLanguageLoadError = (): unknown => loadError;

/** Loads the large table of translations when English is first needed. */
export function ensureEnglish(): Promise<void> {
  contentTask ??= import('../locales/en-content.ts').then(
    (tables) => {
      content = tables.CONTENT_ENGLISH;
      contentRules = [...tables.LATEST_PATTERNS, ...tables.CONTENT_PATTERNS];
      rulesByLetter.clear();
      loadError = undefined;
    },
    (error: unknown) => {
      contentTask = undefined;
      loadError = error;
      throw error;
    },
  );
  return contentTask;
}

/** Resolves when the page's language is loaded. Wait for it before showing texts. */
export const ready: Promise<void> = start();

async function start(): Promise<void> {
  if (typeof document === 'undefined') return;
  if (wantedLanguage() === 'th') return;
  try {
    await ensureEnglish();
    language = 'en';
  } catch {
    // The page continues in Thai; the language menu shows the error and a retry button.
  }
}

export async function setLanguage(value: unknown): Promise<boolean> {
  if (!isLanguage(value)) return false;
  const request = ++requests;
  if (value === 'en') await ensureEnglish();
  if (request !== requests) return false;
  language = value;
  writePreference('language', value);
  if (typeof document !== 'undefined') {
    const address = new URL(location.href);
    address.searchParams.set('lang', value);
    history.replaceState(history.state, '', address);
    document.documentElement.lang = value;
    document.dispatchEvent(new CustomEvent('vsp-language-change', { detail: value }));
  }
  return true;
}

const entry = (text: string): string | undefined => ENGLISH.get(text) ?? content.get(text);

export function translate<T>(value: T, locale: string = language, depth = 0): T {
  if (typeof value !== 'string') return value;
  return besidesWritten(value, (text) => {
    if (locale !== 'en' || !THAI.test(text)) return text;
    const core = text.trim();
    const from = text.indexOf(core);
    // Some Thai words have a joiner, as browsers would break them in the middle.
    const english = englishOf(core.replaceAll('\u2060', ''), locale, depth);
    return english === undefined ? text : text.slice(0, from) + english + text.slice(from + core.length);
  }) as T & string;
}

export { resolveLanguage, translate as t };

showTextsBy((text) => translate(text));

function englishOf(core: string, locale: string, depth: number): string | undefined {
  const known = entry(core) ?? fixedForm(core, locale, depth) ?? results.get(core);
  if (known !== undefined) return known;
  const english = composed(core, locale, depth);
  // Don't cache results that the depth limit may have cut short.
  if (english !== undefined && depth === 0) remember(core, english);
  return english;
}

const thaiIn = (text: string): number => text.split(THAI_WORDS).length;
const isWhole = (english: string | undefined): boolean => english !== undefined && !THAI_WORDS.test(english);

/**
 * Translates by rule or by parts, whichever leaves less Thai: a rule for one part may match too much, and a wrong rule
 * leaves its value untranslated.
 */
function composed(core: string, locale: string, depth: number): string | undefined {
  const short = patterned(core);
  if (short !== undefined) return singular(short);
  const near = ruled(
    core,
    locale,
    depth,
    (english, values, { pattern }) => isWhole(english) && (pattern.source.includes('·') || values.every(isOnePiece)),
  );
  if (near !== undefined) return near;
  const label = labelled(core);
  if (label !== undefined) return label;
  const pieces = segmented(core, locale);
  if (isWhole(pieces)) return pieces;
  const far = ruled(core, locale, depth, isWhole) ?? ruled(core, locale, depth);
  if (far === undefined || pieces === undefined) return far ?? pieces;
  return thaiIn(pieces) < thaiIn(far) ? pieces : far;
}

/** Translates a known label with a number or key name beside it. */
function labelled(core: string): string | undefined {
  const [, count = '', thing = ''] = COUNTED.exec(core) ?? [];
  const behind = thing && entry(thing);
  if (behind) return counted(count, behind);
  const valued = VALUED.exec(core);
  const before = valued && entry(valued[1]!);
  return before ? singular(`${before} ${valued[2]}`) : undefined;
}

function fixedForm(core: string, locale: string, depth: number): string | undefined {
  const next = NEXT_EPISODE.exec(core);
  if (next) return `Next episode · ${next[1]} ${translate(next[2]!, locale, depth + 1)}`;
  const way = WAY_TO.exec(core);
  return way ? `→ ${translate(way[1]!, locale, depth + 1)} (coordinates ${way[2]}, ${way[3]})` : undefined;
}

function patterned(core: string): string | undefined {
  for (const [pattern, replacement] of ENGLISH_PATTERNS) {
    if (!pattern.test(core)) continue;
    return typeof replacement === 'string' ? core.replace(pattern, replacement) : core.replace(pattern, replacement);
  }
  return undefined;
}

const isOnePiece = (value: string | undefined): boolean => !value || !SEPARATORS.test(value);

function rulesFor(core: string): readonly ContentRule[] {
  const letter = core.charAt(0);
  let rules = rulesByLetter.get(letter);
  if (!rules) {
    rules = contentRules.filter(({ prefix }) => !prefix || prefix.startsWith(letter));
    rulesByLetter.set(letter, rules);
  }
  return rules;
}

/** The result of the first matching rule whose translation fits. */
function ruled(
  core: string,
  locale: string,
  depth: number,
  suits: (english: string, values: readonly string[], rule: ContentRule) => boolean = () => true,
): string | undefined {
  for (const rule of rulesFor(core)) {
    const groups = matches(rule, core);
    if (!groups) continue;
    const inner = depth < DEPTH_LIMIT;
    const english = rule.parts
      .map((part) => {
        if (typeof part === 'string') return part;
        const captured = groups[part] ?? '';
        return inner && rule.localized.includes(part) ? translate(captured, locale, depth + 1) : captured;
      })
      .join('');
    if (suits(english, groups.slice(1), rule)) return singular(english);
  }
  return undefined;
}

function matches(rule: ContentRule, core: string): RegExpExecArray | null {
  if (!core.startsWith(rule.prefix) || !core.endsWith(rule.suffix)) return null;
  if (rule.hint && !core.includes(rule.hint)) return null;
  return rule.pattern.exec(core);
}

function remember(core: string, english: string): void {
  if (results.size >= CACHE_LIMIT) results.delete(results.keys().next().value!);
  results.set(core, english);
}

/** Translates parts between separators. A known name that contains a separator counts as one part. */
function segmented(core: string, locale: string): string | undefined {
  const pieces = core.split(SEPARATORS);
  if (pieces.length < 2) return undefined;
  let english = '';
  for (let from = 0, to; from < pieces.length; from = to + 1) {
    for (to = pieces.length; to > from + 1 && !entry(pieces.slice(from, to).join('')); to -= 2);
    english += translate(pieces.slice(from, to).join(''), locale) + (pieces[to] ?? '');
  }
  return english;
}

/** Addresses without a language parameter: APIs, downloads and files. */
const WITHOUT_LANGUAGE = /^\/(api|pc|android|assets)(\/|$)/;
const FILE = /\/[^/]*\.([^./]+)$/;

/** Adds the language to an address of this site. Other addresses are returned unchanged. */
export function languageUrl(href: string, base: string = location.href): string {
  let target: URL;
  try {
    target = new URL(href, base);
  } catch {
    return href;
  }
  if (!/^https?:$/.test(target.protocol)) return href;
  if (target.origin !== new URL(base).origin && !SITE_HOSTS.includes(target.hostname)) return href;
  const extension = FILE.exec(target.pathname)?.[1];
  if ((extension && extension.toLowerCase() !== 'html') || WITHOUT_LANGUAGE.test(target.pathname)) return href;
  target.searchParams.set('lang', language);
  return target.href;
}

const searchable = (value: unknown): string =>
  String(value ?? '')
    .normalize('NFKC')
    .toLowerCase();

/** Whether a text matches a search, in Thai or in the shown language. */
export function matchesLocalizedText(query: unknown, ...values: unknown[]): boolean {
  const needle = searchable(query).trim();
  return (
    !needle ||
    values.some((value) => searchable(value).includes(needle) || searchable(translate(value)).includes(needle))
  );
}

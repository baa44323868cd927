import { parseSync } from 'vite';

/** A node of a parsed module, with the fields that are used here. */
interface Node {
  type: string;
  value?: unknown;
  name?: unknown;
  computed?: boolean;
  quasis?: { value: { cooked: string | null } }[];
  expressions?: Node[];
  [part: string]: unknown;
}

const THAI = /[\u0E00-\u0E3E\u0E40-\u0E7F]/;
const TAG = /<!--[^]*?-->|<(?:[^<>"]|"[^"]*")*>/;
/** Attributes without a tag around them: markup that is inserted into one. */
const ATTRIBUTE = /^\s*[\w-]+="[^"]*"/;
const SHOWN_ATTRIBUTE = /\s(?:title|placeholder|aria-label|alt|content|label)="([^"]*)"/g;

/** The Thai texts that a source file can show. Values are `{0}`, `{1}` …, and `{~0}` if they are words. */
export function textsOf(file: string, source: string): string[] {
  const texts = new Set<string>();
  const add = (text: string): void => {
    for (const piece of TAG.test(text) || ATTRIBUTE.test(text) ? textsOfMarkup(text) : [text])
      if (THAI.test(piece)) texts.add(piece.trim());
  };
  if (file.endsWith('.html')) add(source);
  else visit(parseSync(file, source).program as unknown as Node, add);
  return [...texts];
}

function visit(node: unknown, add: (text: string) => void): void {
  if (Array.isArray(node)) return node.forEach((each) => visit(each, add));
  if (typeof node !== 'object' || node === null) return;
  const { type, value } = node as Node;
  if (type === 'Literal' && typeof value === 'string') add(value);
  if (type === 'TemplateLiteral') add(joined(node as Node));
  for (const part of Object.values(node)) visit(part, add);
}

const joined = ({ quasis = [], expressions = [] }: Node): string =>
  quasis
    .map(({ value }, i) => (i ? `{${isWord(expressions[i - 1]!) ? '~' : ''}${i - 1}}` : '') + (value.cooked ?? ''))
    .join('');

/** Names of variables and fields that hold words, and of tables with such entries. */
const WORD = /(name|title|giver|keeper|place|(?<!percent|hunger)label)(of)?$/i;
const WORDS = /(NAMES|LABELS|TITLES|SKILLS|ROLES|KINDS)$/;

function isWord({ type, name, computed, object, property, callee, expression }: Node): boolean {
  if (type === 'Identifier') return WORD.test(String(name));
  if (type === 'CallExpression') return isWord(callee as Node);
  if (type === 'TSNonNullExpression') return isWord(expression as Node);
  if (type !== 'MemberExpression') return false;
  return computed ? WORDS.test(String((object as Node).name)) : isWord(property as Node);
}

const AS_IT_IS = /(<(\w+)[^<>]*\stranslate="no"[^<>]*>)[^<]*<\/\2>/g;

/** Texts and readable attributes of markup; the page translates each of them on its own. */
function textsOfMarkup(source: string): string[] {
  const markup = source.replace(AS_IT_IS, '$1');
  const attributes = [...` ${markup}`.matchAll(SHOWN_ATTRIBUTE)].map(([, text]) => text!);
  const nodes = markup.replace(ATTRIBUTE, '').split(TAG);
  return [...nodes, ...attributes].map(renumbered);
}

/** Numbers the values of a text from 0. */
function renumbered(text: string): string {
  let count = 0;
  return text.replace(/\{(~?)\d+\}/g, (_, word: string) => `{${word}${count++}}`);
}

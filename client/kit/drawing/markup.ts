/**
 * Panels write their markup as `markup\`<b>${name}</b>\``. Every value is escaped; only another piece of
 * markup goes in as it is, so a name from outside can never become an element.
 */
export class Markup {
  readonly text: string;
  constructor(text: string) {
    this.text = text;
  }
  toString(): string {
    return this.text;
  }
}

export type MarkupValue = Markup | string | number | boolean | null | undefined | readonly MarkupValue[];

const ESCAPES: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' };

export const escapeHtml = (value: unknown): string => String(value ?? '').replace(/[&<>"']/g, (sign) => ESCAPES[sign]!);

export function markup(texts: TemplateStringsArray, ...values: MarkupValue[]): Markup {
  let out = texts[0]!;
  for (let i = 0; i < values.length; i++) out += inserted(values[i]) + texts[i + 1]!;
  return new Markup(out);
}

/** `false`, `null` and `undefined` show nothing, so that `condition && markup…` reads well. */
function inserted(value: MarkupValue): string {
  if (value instanceof Markup) return value.text;
  if (Array.isArray(value)) return value.map(inserted).join('');
  if (value === false || value === true || value === null || value === undefined) return '';
  return escapeHtml(value);
}

export const NOTHING = new Markup('');

/** A boolean attribute: ` disabled` or nothing. */
export const flag = (name: string, on: unknown): Markup => (on ? new Markup(` ${name}`) : NOTHING);

/**
 * JSON texts for comparing. A record that a snapshot did not change is the same record as before,
 * so its text is written once and kept as long as the record lives.
 */
const texts = new WeakMap<object, string>();

export function jsonOf(value: unknown): string {
  if (typeof value !== 'object' || value === null) return JSON.stringify(value) ?? 'null';
  let text = texts.get(value);
  if (text === undefined) texts.set(value, (text = JSON.stringify(value)));
  return text;
}

/** One text of all values in order: equal exactly when every value is. */
export const signatureOf = (values: readonly unknown[]): string => `[${values.map(jsonOf).join()}]`;

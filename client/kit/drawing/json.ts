/**
 * JSON texts for comparing records. Unchanged records keep their identity between snapshots, so each is serialized only
 * once.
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

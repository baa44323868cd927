/** The table's own row of that key: `constructor` and its like name nothing, whatever text comes from outside. */
export function own<T>(table: Readonly<Record<string, T>>, key: unknown): T | undefined {
  return typeof key === 'string' && Object.hasOwn(table, key) ? table[key] : undefined;
}

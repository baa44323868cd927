/** One task for all who ask for the same thing while it runs. */
export function once<Value>(
  running: Map<string, Promise<Value>>,
  key: string,
  start: () => Promise<Value>,
): Promise<Value> {
  let task = running.get(key);
  if (!task) {
    task = start().finally(() => running.delete(key));
    running.set(key, task);
  }
  return task;
}

/** Puts an entry in. When there is no room for it, the one that came first goes. */
export function keep<Key, Value>(entries: Map<Key, Value>, key: Key, value: Value, most: number): void {
  if (!entries.has(key) && entries.size >= most) entries.delete(entries.keys().next().value!);
  entries.set(key, value);
}

/** Does a thing once for good: the finished task answers everybody who comes later. Only a failed one is forgotten. */
export function doneOnce<T>(tasks: Map<string, Promise<T>>, key: string, start: () => Promise<T>): Promise<T> {
  const known = tasks.get(key);
  if (known) return known;
  const task = start().catch((error: unknown) => {
    tasks.delete(key);
    throw error;
  });
  tasks.set(key, task);
  return task;
}

/** Whoever asks while a task runs shares it; once it has ended, the next one starts it anew. */
export function joinRunning<T>(running: Map<string, Promise<T>>, key: string, start: () => Promise<T>): Promise<T> {
  let task = running.get(key);
  if (!task) {
    task = start().finally(() => running.delete(key));
    running.set(key, task);
  }
  return task;
}

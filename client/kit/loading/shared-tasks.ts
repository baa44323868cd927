/** Runs a task once and gives its promise to all later callers. Failed tasks are forgotten and can be repeated. */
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

/** Shares a running task among callers; after its end the next call starts a new one. */
export function joinRunning<T>(running: Map<string, Promise<T>>, key: string, start: () => Promise<T>): Promise<T> {
  let task = running.get(key);
  if (!task) {
    task = start().finally(() => running.delete(key));
    running.set(key, task);
  }
  return task;
}

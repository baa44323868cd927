/** Runs a load once and shares it with all who ask for it; a failed one is forgotten, so that the next call tries again. */
export function once<T>(tasks: Map<string, Promise<T>>, key: string, load: () => Promise<T>): Promise<T> {
  const known = tasks.get(key);
  if (known) return known;
  const task = load().catch((error: unknown) => {
    tasks.delete(key);
    throw error;
  });
  tasks.set(key, task);
  return task;
}

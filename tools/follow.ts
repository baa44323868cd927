import { readdirSync, statSync, watch, type FSWatcher } from 'node:fs';
import { join } from 'node:path';

/** Tells of every change to a folder's files, however deep they lie. */
export function follow(folder: string, changed: (path: string) => void): void {
  if (process.platform !== 'linux') {
    watch(folder, { recursive: true }, (_, path) => path && changed(path));
    return;
  }
  // On Linux, Node.js 20 and 22 watch each file by itself, and lose it when an editor puts a new one in its place.
  const watchers = new Map<string, FSWatcher>();
  const open = (place: string): void => {
    watchers.get(place)?.close();
    const watcher = watch(place, (_, name) => {
      if (!name) return;
      const path = join(place, name);
      try {
        if (statSync(path).isDirectory()) open(path);
      } catch {
        // It is gone again.
      }
      changed(path);
    });
    watchers.set(place, watcher);
    for (const entry of readdirSync(place, { withFileTypes: true }))
      if (entry.isDirectory()) open(join(place, entry.name));
  };
  open(folder);
}

/*
 * Drops pictures from a painter's map once the unused ones exceed a limit in bytes or number.
 * While art loads, begin registers its list of entities. Then trim collects the art objects of
 * those lists and of the scene, gathers the paths inside them, and deletes other pictures from the
 * caller's own map. It remembers what it saw, so that a call without changes returns early.
 */
import type { Picture } from '../surface.ts';
import { imageBytes } from './bytes.ts';
import { resourceBudget } from './resource-budget.ts';
import type { ResourceBudget } from './resource-budget.ts';

/** Limits the memory of a painter's pictures. Those that the scene uses or waits for are never dropped. */
export class SceneImageRetention<Entity = unknown> {
  readonly maxBytes: number;
  readonly maxEntries: number;
  /** People whose art is being loaded, with the number of loads for each list. */
  readonly preparing = new Map<readonly Entity[], number>();
  /** All paths in use at the last `trim`. */
  paths = new Set<string>();
  refs: unknown[] = [];
  /**
   * No map has this size, so the first trim does the full work.
   */
  size = -1;
  inactiveBytes = 0;
  inactiveEntries = 0;

  constructor({ imageBytes, imageEntries }: Pick<ResourceBudget, 'imageBytes' | 'imageEntries'> = resourceBudget()) {
    this.maxBytes = imageBytes;
    this.maxEntries = imageEntries;
  }

  begin(entities: readonly Entity[]): () => void {
    this.preparing.set(entities, (this.preparing.get(entities) ?? 0) + 1);
    let running = true;
    return () => {
      // A repeated release does nothing, or it would end another load of the same list.
      if (!running) return;
      running = false;
      const left = this.preparing.get(entities)! - 1;
      if (left) this.preparing.set(entities, left);
      else this.preparing.delete(entities);
    };
  }

  /** Drops unused pictures, oldest first, and returns their number. */
  trim(
    images: Map<string, Picture>,
    entities: readonly Entity[],
    sources: (entity: Entity) => readonly unknown[],
  ): number {
    const refs = new Set([entities, ...this.preparing.keys()].flat().flatMap(sources));
    refs.delete(undefined);
    refs.delete(null);
    // Art is compared by identity and order, so a path added inside a known object isn't noticed
    // while the number of images stays the same.
    if (images.size === this.size && this.refs.length === refs.size && this.sameRefs(refs)) return 0;
    this.refs = [...refs];
    this.paths = pathsIn(this.refs);

    const inactive = [...images].filter(([path]) => !this.paths.has(path));
    this.inactiveEntries = inactive.length;
    this.inactiveBytes = inactive.reduce((sum, [, image]) => sum + imageBytes(image), 0);
    let released = 0;
    for (const [path, image] of inactive) {
      // Both limits must hold before it stops. With one entry allowed and three unused, two are
      // dropped even if their bytes would fit.
      if (this.inactiveEntries <= this.maxEntries && this.inactiveBytes <= this.maxBytes) break;
      images.delete(path);
      this.inactiveEntries--;
      this.inactiveBytes -= imageBytes(image);
      released++;
    }
    this.size = images.size;
    return released;
  }

  private sameRefs(refs: Set<unknown>): boolean {
    let i = 0;
    for (const ref of refs) if (ref !== this.refs[i++]) return false;
    return true;
  }
}

function pathsIn(refs: readonly unknown[]): Set<string> {
  const paths = new Set<string>();
  const seen = new Set<unknown>();
  // An explicit stack instead of recursion, so deeply nested art can't overflow the call stack.
  // The set of seen objects ends cycles.
  const open = [...refs];
  while (open.length) {
    const value = open.pop();
    if (typeof value !== 'object' || value === null || seen.has(value)) continue;
    seen.add(value);
    if (typeof (value as { path?: unknown }).path === 'string') paths.add((value as { path: string }).path);
    open.push(...Object.values(value));
  }
  return paths;
}

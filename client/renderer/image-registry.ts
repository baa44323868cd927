import type { Picture } from './surface.ts';

const revisions = new WeakMap<object, number>();

const raise = (images: object): void => void revisions.set(images, revisions.get(images)! + 1);

/** A table of pictures with a revision number, so that composed pictures can be updated after changes. */
export function createImageRegistry(initial: Record<string, Picture> = {}): Record<string, Picture> {
  const images: Record<string, Picture> = Object.assign(Object.create(null), initial);
  const registry = new Proxy(images, {
    set(target, key: string, image: Picture) {
      if (target[key] !== image) {
        target[key] = image;
        raise(registry);
      }
      return true;
    },
    deleteProperty(target, key: string) {
      if (key in target) raise(registry);
      return delete target[key];
    },
    defineProperty(target, key, descriptor) {
      raise(registry);
      return Reflect.defineProperty(target, key, descriptor);
    },
  });
  revisions.set(registry, 0);
  return registry;
}

export const imageRegistryRevision = (images: object): number | undefined => revisions.get(images);

const tokens = new WeakMap<object, object>();

/** A number that identifies a snapshot without keeping it in memory. */
export function renderSnapshotRevision(value: unknown): unknown {
  if (typeof value !== 'object' || value === null) return value;
  let token = tokens.get(value);
  if (!token) tokens.set(value, (token = {}));
  return token;
}

import { trimOldest } from './oldest.ts';

/** Time before something that failed is tried again; painters ask for it in every frame. */
export const RETRY_MS = 3000;
const MOST = 256;

/** Remembers what failed lately, so that it is tried only once in three seconds. */
export class Failures<Key = string> {
  private readonly nextTries = new Map<Key, number>();

  /** Whether the last try failed, however long ago. */
  has(key: Key): boolean {
    return this.nextTries.has(key);
  }

  /** Whether it failed too recently for another try. */
  rests(key: Key): boolean {
    const nextTry = this.nextTries.get(key);
    return nextTry !== undefined && Date.now() < nextTry;
  }

  add(key: Key): void {
    this.nextTries.set(key, Date.now() + RETRY_MS);
    trimOldest(this.nextTries, MOST);
  }

  attempt(key: Key, task: () => Promise<unknown>): void {
    if (this.rests(key)) return;
    task().then(
      () => this.nextTries.delete(key),
      () => this.add(key),
    );
  }
}

import { trimOldest } from './oldest.ts';

/** How long something that failed rests: what is painted asks for it many times a second. */
export const RETRY_MS = 3000;
const MOST = 256;

/** What could not be had lately. It costs one try in three seconds, however often it is asked for. */
export class Failures<Key = string> {
  private readonly nextTries = new Map<Key, number>();

  /** Whether the last try failed, however long ago. */
  has(key: Key): boolean {
    return this.nextTries.has(key);
  }

  /** Whether it is too early for another try. */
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

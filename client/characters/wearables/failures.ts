import { keep } from './once.ts';

const RETRY_MS = 3000;
const MOST = 64;

/** What could not be had lately. It costs one try in three seconds, however often it is painted. */
export class Failures {
  private readonly nextTries = new Map<string, number>();

  has(key: string): boolean {
    return this.nextTries.has(key);
  }

  attempt(key: string, task: () => Promise<unknown>): void {
    if (Date.now() < (this.nextTries.get(key) ?? 0)) return;
    task().then(
      () => this.nextTries.delete(key),
      () => keep(this.nextTries, key, Date.now() + RETRY_MS, MOST),
    );
  }
}

import { RETRY_MS } from '../kit/loading/failures.ts';

/** Art that is loaded on first use. After a failure it is tried again every three seconds at most. */
export class LateArt<Art> {
  value: Art | undefined;
  private readonly load: () => Promise<Art>;
  private task: Promise<Art | undefined> | undefined;
  private nextTry = 0;

  constructor(load: () => Promise<Art>) {
    this.load = load;
  }

  ask(): Promise<Art | undefined> {
    if (this.value || (!this.task && Date.now() < this.nextTry)) return Promise.resolve(this.value);
    if (!this.task) {
      this.nextTry = Date.now() + RETRY_MS;
      this.task = this.load()
        .then((art) => (this.value = art))
        .catch(() => undefined)
        .finally(() => (this.task = undefined));
    }
    return this.task;
  }
}

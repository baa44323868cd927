import { RETRY_MS } from '../kit/failures.ts';

/** Art that comes when it is first needed. While a load fails it costs one try in three seconds, however many ask. */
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

export type Stop = () => void;

/** One kind of news, and who wants to hear it. */
export class Signal<T = void> {
  private readonly listeners = new Set<(value: T) => void>();

  /** Gives back how to stop listening. */
  readonly listen = (listener: (value: T) => void): Stop => {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  };

  emit(value: T): void {
    for (const listener of [...this.listeners]) listener(value);
  }
}

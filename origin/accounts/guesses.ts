import { Refusal } from '../http/refusal.ts';

/** Wrong passwords that nobody has to wait for; after them each further try waits twice as long as the one before. */
const FREE_TRIES = 5;
const FIRST_WAIT_MS = 1000;
const LONGEST_WAIT_MS = 60_000;
const REMEMBERED_MS = 30 * 60_000;
const MOST_REMEMBERED = 10_000;

interface Tries {
  count: number;
  /** When the next try is allowed. */
  next: number;
}

/**
 * Slows down whoever guesses passwords. Their tries are counted for the account and their address together, so that
 * they don't lock out its owner, who sits elsewhere.
 */
export class Guesses {
  private readonly tries = new Map<string, Tries>();
  private readonly now: () => number;

  constructor(now: () => number = () => performance.now()) {
    this.now = now;
  }

  /**
   * Lets a try begin, or refuses it. It counts as wrong from now on, as many may come at once, until the returned
   * function is called.
   */
  begin(username: string, address: string): () => void {
    // All the world may have no address: its wrong passwords would lock the owner out.
    if (!address) return () => {};
    const now = this.now();
    const key = `${username.toLowerCase()} ${address}`;
    const { count, next } = this.tries.get(key) ?? { count: 0, next: now };
    if (next > now) {
      throw new Refusal(429, `ใส่รหัสผ่านผิดหลายครั้ง · ลองใหม่ได้ในอีก ${Math.ceil((next - now) / 1000)} วินาที`);
    }
    const wait = count + 1 < FREE_TRIES ? 0 : FIRST_WAIT_MS * 2 ** (count + 1 - FREE_TRIES);
    // Put last, so that the first are always the oldest.
    this.tries.delete(key);
    this.tries.set(key, { count: count + 1, next: now + Math.min(wait, LONGEST_WAIT_MS) });
    this.forget(now);
    return () => this.tries.delete(key);
  }

  private forget(now: number): void {
    for (const [key, { next }] of this.tries) {
      if (this.tries.size <= MOST_REMEMBERED && now - next < REMEMBERED_MS) return;
      this.tries.delete(key);
    }
  }
}

/** Choices of presentation that the player makes on this device. Storage that refuses never disturbs the game. */

const PREFIX = 'vesperun:ui:';

export function readPreference<T = unknown>(name: string, fallback?: T): T | undefined {
  try {
    const stored = localStorage.getItem(PREFIX + name);
    return stored === null ? fallback : ((JSON.parse(stored) as T | null) ?? fallback);
  } catch {
    return fallback;
  }
}

export function writePreference(name: string, value: unknown): void {
  try {
    localStorage.setItem(PREFIX + name, JSON.stringify(value));
  } catch {
    // A full or disabled storage only forgets the choice.
  }
}

export function removePreference(name: string): void {
  try {
    localStorage.removeItem(PREFIX + name);
  } catch {
    // As above.
  }
}

/** Settings stored on this device. Errors of the storage are ignored. */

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
    // If storage is full or disabled, the choice just isn't remembered.
  }
}

export function removePreference(name: string): void {
  try {
    localStorage.removeItem(PREFIX + name);
  } catch {
    // As above.
  }
}

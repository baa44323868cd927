import { existsSync, mkdirSync, readFileSync } from 'node:fs';
import { open, rename } from 'node:fs/promises';
import { dirname } from 'node:path';
import type { Account, Session } from './accounts/accounts.ts';
import type { CityRecords } from './records.ts';
import type { Player } from './simulation/game.ts';

/** Everything that is saved to disk. */
export interface SavedState {
  accounts: Record<string, Account>;
  sessions: Record<string, Session>;
  players: Record<string, Player>;
  /** Records of the whole city (market, groups, campaigns …), by name. */
  city: CityRecords;
  /** The city's time when this was saved. */
  time?: number;
}

/** The state file exists but can't be read. It is left untouched: its owner may have a copy. */
export class UnreadableState extends Error {
  constructor(path: string, cause: unknown) {
    super(
      `The city's state in ${path} is damaged (${(cause as Error).message}). ` +
        'Put a sound copy in its place, or move the file away to begin with an empty city.',
      { cause },
    );
  }
}

/** Keeps the state in one file. Each save replaces the whole file, so that a crash leaves the old or the new one. */
export class Store {
  readonly state: SavedState;
  private readonly path: string;
  private saved = '';
  private writing: Promise<void> = Promise.resolve();

  constructor(path: string) {
    this.path = path;
    mkdirSync(dirname(path), { recursive: true });
    this.state = { accounts: {}, sessions: {}, players: {}, city: {}, ...readState(path) };
  }

  /** Resolves when the current state is on disk; `anew` writes it even if it's there already. */
  save(anew = false): Promise<void> {
    this.writing = this.writing.catch(() => {}).then(() => this.write(anew));
    return this.writing;
  }

  /**
   * Makes a change that must last, and resolves when it is on disk. Where nothing can be written, as on a full disk,
   * this fails before anything has changed.
   */
  async keep<T>(change: () => T | Promise<T>): Promise<T> {
    await this.save(true);
    const result = await change();
    await this.save();
    return result;
  }

  private async write(anew: boolean): Promise<void> {
    const text = JSON.stringify(this.state);
    if (text === this.saved && !anew) return;
    const draft = `${this.path}.tmp`;
    const file = await open(draft, 'w', 0o600);
    try {
      await file.writeFile(text);
      await file.sync();
    } finally {
      await file.close();
    }
    await rename(draft, this.path);
    this.saved = text;
  }
}

function readState(path: string): Partial<SavedState> {
  if (!existsSync(path)) return {};
  try {
    return JSON.parse(readFileSync(path, 'utf8')) as Partial<SavedState>;
  } catch (error) {
    throw new UnreadableState(path, error);
  }
}

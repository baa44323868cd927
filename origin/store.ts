import { existsSync, mkdirSync, readFileSync } from 'node:fs';
import { open, rename } from 'node:fs/promises';
import { dirname } from 'node:path';
import type { Account, Session } from './accounts/accounts.ts';
import type { CityRecords } from './records.ts';
import type { Player } from './simulation/game.ts';

/** All that outlives the server. */
export interface SavedState {
  accounts: Record<string, Account>;
  sessions: Record<string, Session>;
  players: Record<string, Player>;
  /** Records of the whole city (market, groups, campaigns …), by the domain that keeps them. */
  city: CityRecords;
  /** The city's time when it closed, or a moment before it was stopped. */
  time?: number;
}

/** The state is there but can't be read. It is left as it is: only its owner knows whether there is a copy. */
export class UnreadableState extends Error {
  constructor(path: string, cause: unknown) {
    super(
      `The city's state in ${path} is damaged (${(cause as Error).message}). ` +
        'Put a sound copy in its place, or move the file away to begin with an empty city.',
      { cause },
    );
  }
}

/** Keeps the state in one file. Each save replaces it whole, so that a crash leaves the old or the new, never half. */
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

  /** Settles when everything that is true now is on disk. */
  save(): Promise<void> {
    this.writing = this.writing.catch(() => {}).then(() => this.write());
    return this.writing;
  }

  private async write(): Promise<void> {
    const text = JSON.stringify(this.state);
    if (text === this.saved) return;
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

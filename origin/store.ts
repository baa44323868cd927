import { existsSync, mkdirSync, readFileSync } from 'node:fs';
import { open, rename } from 'node:fs/promises';
import { dirname } from 'node:path';
import { setTimeout as pause } from 'node:timers/promises';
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

/** The city stands still while its state becomes text; then it goes on for at least this many times as long. */
const REST = 4;

/** Keeps the state in one file. Each save replaces the whole file, so that a crash leaves the old or the new one. */
export class Store {
  readonly state: SavedState;
  private readonly path: string;
  private saved = '';
  private writing: Promise<void> = Promise.resolve();
  /** The write that has yet to begin. */
  private waiting: Promise<void> | undefined;
  /** Whether somebody waits for the current state to be on disk. */
  private outdated = false;
  /** Whether somebody waits to know that there is room on the disk. */
  private doubted = false;
  private restsUntil = 0;
  private closed = false;

  constructor(path: string) {
    this.path = path;
    mkdirSync(dirname(path), { recursive: true });
    this.state = { accounts: {}, sessions: {}, players: {}, city: {}, ...readState(path) };
  }

  /** Resolves when the current state is on disk. */
  save(): Promise<void> {
    this.outdated = true;
    return this.next();
  }

  /** Saves for the last time, as another server may open the file after this one. */
  async close(): Promise<void> {
    if (this.closed) return;
    await this.save();
    this.closed = true;
  }

  /**
   * Makes a change that must last, and resolves when it is on disk. Where nothing can be written, as on a full disk,
   * this fails before anything has changed.
   */
  async keep<T>(change: () => T | Promise<T>): Promise<T> {
    this.doubted = true;
    await this.next();
    const result = await change();
    await this.save();
    return result;
  }

  /** The next write to begin, which all who ask until then share. */
  private next(): Promise<void> {
    this.waiting ??= this.writing = this.writing.catch(() => {}).then(() => this.write());
    return this.waiting;
  }

  private async write(): Promise<void> {
    // A change that waited for the last write is made first, and shares this one.
    await pause(this.outdated ? Math.max(0, this.restsUntil - performance.now()) : 0);
    this.waiting = undefined;
    if (this.closed) throw new Error('The state has been closed.');
    const { outdated, doubted } = this;
    this.outdated = this.doubted = false;
    const text = outdated || !this.saved ? this.asText() : this.saved;
    if (text === this.saved && !doubted) return;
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

  private asText(): string {
    const began = performance.now();
    const text = JSON.stringify(this.state);
    const now = performance.now();
    this.restsUntil = now + REST * (now - began);
    return text;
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

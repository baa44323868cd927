import { createHash } from 'node:crypto';
import { existsSync, linkSync, mkdirSync, readFileSync, renameSync, utimesSync, writeFileSync } from 'node:fs';
import { dirname, extname, join, posix } from 'node:path';
import { threadId } from 'node:worker_threads';
import { png } from './png.ts';
import type { Raster } from './raster.ts';

/** The module with the type of a picture's record. */
const FORMATS = 'client/renderer/art-formats.ts';

export interface Filed {
  path: string;
  sha256: string;
}

export const digestOf = (bytes: Uint8Array | string): string => createHash('sha256').update(bytes).digest('hex');

/** Replaces a file in one step, so that a server or another build never reads half of it. */
export function replace(path: string, bytes: Uint8Array | string): void {
  const draft = `${path}.${process.pid}-${threadId}`;
  mkdirSync(dirname(path), { recursive: true });
  writeFileSync(draft, bytes);
  renameSync(draft, path);
}

/**
 * Keeps a file under its digest before it is replaced, as open pages still request it. Releases delete such copies
 * after a while.
 */
export function keepReplaced(path: string, sha256: string, objects: string): void {
  if (path.endsWith('.json') || !existsSync(path)) return;
  const held = digestOf(readFileSync(path));
  if (held === sha256) return;
  const kept = join(objects, held + extname(path));
  mkdirSync(objects, { recursive: true });
  if (!existsSync(kept)) linkSync(path, kept);
  utimesSync(kept, new Date(), new Date());
}

/** Writes the files of a run below /assets/, and records their digests. */
export class Output {
  readonly folder: string;
  readonly root: string;
  readonly files: Filed[] = [];

  constructor(folder: string, root: string) {
    this.folder = folder;
    this.root = root;
  }

  file(path: string, bytes: Uint8Array | string): Filed {
    const to = join(this.folder, path);
    const filed = { path: `/assets/${path}`, sha256: digestOf(bytes) };
    keepReplaced(to, filed.sha256, join(dirname(this.folder), 'game/objects'));
    replace(to, bytes);
    this.files.push(filed);
    return filed;
  }

  picture(path: string, picture: Raster): Filed {
    return this.file(path, png(picture));
  }

  json(path: string, value: unknown): Filed {
    return this.file(path, JSON.stringify(value));
  }

  /** Writes a table as a module, for art that code imports instead of finding it in a catalogue. */
  module(path: string, name: string, table: object, type = 'Record<string, FrameRecord>'): void {
    const frames = type.includes('FrameRecord')
      ? `import type { FrameRecord } from '${posix.relative(posix.dirname(path), FORMATS)}';\n\n`
      : '';
    const text = `/* Written by the art build. */\n${frames}export const ${name}: ${type} = ${JSON.stringify(table, null, 2)};\n`;
    replace(join(this.root, path), text);
    this.files.push({ path, sha256: digestOf(text) });
  }
}

/**
 * A group of pictures or sounds. Its parts are drawn independently of each other, in any thread; `bind` then gets their
 * results and writes the catalogues.
 */
export interface Family<Part = unknown> {
  parts: readonly string[];
  draw(part: string, out: Output): Part;
  bind?(drawn: Record<string, Part>, out: Output): void;
}

export const family = <Part>(made: Family<Part>): Family<Part> => made;

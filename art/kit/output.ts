import { createHash } from 'node:crypto';
import { existsSync, linkSync, mkdirSync, readFileSync, renameSync, utimesSync, writeFileSync } from 'node:fs';
import { dirname, extname, join, posix } from 'node:path';
import { threadId } from 'node:worker_threads';
import { png } from './png.ts';
import type { Raster } from './raster.ts';

/** Where the page describes a frame of a picture. */
const FORMATS = 'client/renderer/art-formats.ts';

export interface Filed {
  path: string;
  sha256: string;
}

export const digestOf = (bytes: Uint8Array | string): string => createHash('sha256').update(bytes).digest('hex');

/** Whoever reads the file meanwhile, a server or another build, sees the old one or the new one and nothing between. */
export function replace(path: string, bytes: Uint8Array | string): void {
  const draft = `${path}.${process.pid}-${threadId}`;
  mkdirSync(dirname(path), { recursive: true });
  writeFileSync(draft, bytes);
  renameSync(draft, path);
}

/**
 * Open pages go on asking for the picture that their own catalogues name, so what is replaced stays on the site under
 * its digest. Each release clears away what has lain there for long enough.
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

/** Where the art of one run goes: every file lands under /assets/ and is known by its digest from then on. */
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

  /** A table that code reads: art that is named there and not in a catalogue. */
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
 * One family of art. Its parts are drawn apart, each on any thread; `bind` then gets what each part said of itself and
 * writes the catalogues.
 */
export interface Family<Part = unknown> {
  parts: readonly string[];
  draw(part: string, out: Output): Part;
  bind?(drawn: Record<string, Part>, out: Output): void;
}

export const family = <Part>(made: Family<Part>): Family<Part> => made;

import { createHash } from 'node:crypto';
import { mkdirSync, renameSync, writeFileSync } from 'node:fs';
import { dirname, join, posix } from 'node:path';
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
    replace(to, bytes);
    const filed = { path: `/assets/${path}`, sha256: digestOf(bytes) };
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

import { readFile, stat } from 'node:fs/promises';
import { join } from 'node:path';
import { isDigest, sha } from '../kit/digest.ts';
import { parseAddress } from '../settings/policy.ts';

/** The parts of a page that are needed to fill its cache. */
export interface SeededPage {
  readonly url: string;
  run<T>(script: string): Promise<T>;
  /** Both return a function that stops listening. */
  onNavigated(listener: () => void): () => void;
  onClosed(listener: () => void): () => void;
}

export interface SeedResult {
  seeded: number;
  total?: number;
  bytes?: number;
}

interface EngineObject {
  hash: string;
  mime: string;
  data: string;
}

const INDEX_BYTES = 512 * 1024;
const MAX_OBJECTS = 1024;
const OBJECT_BYTES = 2 * 1024 * 1024;
const TOTAL_BYTES = 8 * 1024 * 1024;
const CHUNK_OBJECTS = 32;
const CHUNK_LENGTH = 512 * 1024;
const CHUNK_MS = 15_000;

const MIME: ReadonlyMap<string, string> = new Map([
  ['.js', 'text/javascript'],
  ['.mjs', 'text/javascript'],
  ['.css', 'text/css'],
  ['.json', 'application/json'],
]);

/** The game's code from when this program was built. In the page's cache it saves downloading all but newer files. */
export class BundledEngine {
  objects: EngineObject[] = [];
  bytes = 0;
  identity = '';
  private readonly root: string;
  private readonly origin: string;
  private done: SeedResult | undefined;
  private running: Promise<SeedResult> | undefined;

  constructor({ root, origin }: { root: string; origin: string }) {
    this.root = root;
    this.origin = origin;
  }

  async init(): Promise<this> {
    const indexFile = join(this.root, 'index.json');
    if ((await stat(indexFile)).size > INDEX_BYTES) throw new Error('Engine index too large');
    const index = JSON.parse(await readFile(indexFile, 'utf8'));
    if (index.schema !== 1 || !Array.isArray(index.objects) || index.objects.length > MAX_OBJECTS) {
      throw new Error('Invalid engine index');
    }
    const objects = new Map<string, EngineObject>();
    let total = 0;
    for (const { file, sha256, bytes } of index.objects) {
      const mime = MIME.get(String(file).slice(64));
      const sound =
        isDigest(sha256) &&
        mime &&
        String(file).startsWith(sha256) &&
        Number.isSafeInteger(bytes) &&
        bytes >= 1 &&
        bytes <= OBJECT_BYTES &&
        !objects.has(sha256);
      if (!sound) throw new Error('Invalid engine object');
      total += bytes;
      if (total > TOTAL_BYTES) throw new Error('Engine bundle budget');
      const content = await readFile(join(this.root, 'objects', file));
      if (content.length !== bytes || sha(content) !== sha256) throw new Error('Engine object integrity');
      objects.set(sha256, { hash: sha256, mime, data: content.toString('base64') });
    }
    this.objects = [...objects.values()];
    this.bytes = total;
    this.identity = index.identity;
    return this;
  }

  /** Fills the page's cache, once in each run of the program. */
  async seed(page: SeededPage): Promise<SeedResult> {
    const url = parseAddress(page.url);
    if (url?.origin !== this.origin || !/^\/play\/?$/.test(url.pathname)) return { seeded: 0 };
    if (this.done) return { ...this.done, seeded: 0 };
    this.running ??= this.seedAll(page)
      .then((result) => (this.done = result))
      .finally(() => (this.running = undefined));
    return this.running;
  }

  private async seedAll(page: SeededPage): Promise<SeedResult> {
    let seeded = 0;
    for (const chunk of chunksOf(this.objects)) {
      const script = `(${putObjects})(${JSON.stringify(this.origin)}, ${JSON.stringify(chunk)})`;
      seeded += (await orLeft(page, page.run<{ seeded: number }>(script))).seeded;
    }
    return { seeded, total: this.objects.length, bytes: this.bytes };
  }
}

/** Splits the files into parts small enough not to block the page. */
function chunksOf(objects: readonly EngineObject[]): EngineObject[][] {
  const chunks: EngineObject[][] = [];
  let length = Infinity;
  for (const object of objects) {
    const full = length + object.data.length > CHUNK_LENGTH || chunks.at(-1)!.length >= CHUNK_OBJECTS;
    if (full) {
      chunks.push([]);
      length = 0;
    }
    chunks.at(-1)!.push(object);
    length += object.data.length;
  }
  return chunks;
}

/** The script's result; if the page is left first, no result would ever come. */
async function orLeft<T>(page: SeededPage, result: Promise<T>): Promise<T> {
  const stops: (() => void)[] = [];
  const left = new Promise<never>((_, reject) => {
    const fail = (reason: string) => () => reject(new Error(reason));
    const timer = setTimeout(fail('Engine seed timed out'), CHUNK_MS);
    stops.push(
      () => clearTimeout(timer),
      page.onNavigated(fail('Engine seed document changed')),
      page.onClosed(fail('Engine seed view closed')),
    );
  });
  try {
    return await Promise.race([result, left]);
  } finally {
    for (const stop of stops) stop();
  }
}

/** Runs in the page. */
async function putObjects(origin: string, objects: readonly EngineObject[]): Promise<{ seeded: number }> {
  if (location.origin !== origin) throw new Error('Engine cache origin changed');
  const cache = await caches.open('vsp-game-patch-objects-v1');
  let seeded = 0;
  for (const { hash, mime, data } of objects) {
    const key = `${origin}/__vsp_patch__/objects/${hash}`;
    const held = await cache.match(key);
    if (held) {
      const digest = new Uint8Array(await crypto.subtle.digest('SHA-256', await held.arrayBuffer()));
      if (Array.from(digest, (byte) => byte.toString(16).padStart(2, '0')).join('') === hash) continue;
    }
    const bytes = Uint8Array.from(atob(data), (letter) => letter.charCodeAt(0));
    const headers = { 'Content-Type': mime, 'X-Content-Type-Options': 'nosniff' };
    await cache.put(key, new Response(bytes, { headers }));
    seeded += 1;
  }
  return { seeded };
}

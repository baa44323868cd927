/*
 * Turns short paths into addresses and loads lists and pictures from them, with the address as the
 * key of every cache here. Lists are kept as promises, so callers who come during a download join
 * it. Pictures are looked up in the decoded cache, then among running loads, then in the packed
 * file of pictures, and are fetched one by one as a last resort. All downloads go through one
 * function, which adds the version and the time limit.
 */
import { own } from '../../shared/kit/own.ts';
import { layerOf } from '../characters/picture-layers.ts';
import { trimOldest } from '../kit/loading/oldest.ts';
import { resourceBudget } from '../renderer/images/resource-budget.ts';
import { SharedImageCache } from '../renderer/images/shared-image-cache.ts';
import { breathe } from '../renderer/pacing/slices.ts';
import { type ActiveEquipment, RIG_PICTURES, type RigPictures } from './equipment-art.ts';
import { ACTIVE_EQUIPMENT, EXPANSION_CATALOG, expansionRegistry } from './equipment-registry.ts';
import type { KitAssets } from './kit/part-kit-build.ts';
import { sakuraMaterial } from './kit/sakura-material.ts';
import type { Layer } from '../pixels/layer.ts';
import { readPng } from '../pixels/png.ts';
import { createRigBuildCache } from './rig-shared-build.ts';

const ROOT = '/assets/rig-rework-v1/';
const VERSION = 'v=mobile-channels-20261012-1';
const PATIENCE_MS = 15_000;
const MOST_MANIFESTS = 64;

/** Loads the rig's art, each file once, and caches as much as the device's memory allows. */
export class RigAssets implements KitAssets {
  readonly memoryBudget = resourceBudget();
  readonly sharedBuild = createRigBuildCache({
    limit: this.memoryBudget.buildEntries,
    maxBytes: this.memoryBudget.buildBytes,
  });
  readonly imageCache = new SharedImageCache<Layer>({
    maxStrongEntries: this.memoryBudget.imageEntries,
    maxBytes: this.memoryBudget.imageBytes,
  });
  /**
   * This runs while the object is still being set up: the budget and the two caches above exist,
   * but the maps below do not. The material may keep the reference, but can't load anything during
   * this call.
   */
  readonly material = sakuraMaterial(this);
  readonly images = this.imageCache.entries;
  readonly imageLoads = new Map<string, Promise<Layer>>();
  readonly jsons = new Map<string, Promise<unknown>>();

  path(path: string): string {
    return path.startsWith('/') ? path : ROOT + path;
  }

  json<T>(path: string): Promise<T> {
    const address = this.path(path);
    let task = this.jsons.get(address);
    if (!task) {
      task = request(address, 'manifest', (reply) => reply.json(), 'no-cache');
      // A failed list is forgotten, so the next call tries again. Callers still see the error, as
      // they get the task itself and not the promise that catch returns.
      task.catch(() => this.jsons.delete(address));
      this.jsons.set(address, task);
      trimOldest(this.jsons, MOST_MANIFESTS);
    }
    return task as Promise<T>;
  }

  /** Starts loading lists in parallel. Errors are ignored here, as `json` reports them to whoever reads the list. */
  askFor(...paths: readonly string[]): void {
    for (const path of paths) this.json(path).catch(() => {});
  }

  async image(path: string): Promise<Layer> {
    const address = this.path(path);
    // The decoded cache comes first. A picture is put there before its load is removed from the
    // map, so no caller falls between the two and starts a second load.
    const known = this.imageCache.get(address) ?? this.imageLoads.get(address);
    if (known) return known;
    const task = this.read(address).then((image) => this.imageCache.set(address, image));
    this.imageLoads.set(address, task);
    try {
      return await task;
    } finally {
      // The entry is removed only if it is still this task, so that a newer load of the same
      // address stays.
      if (this.imageLoads.get(address) === task) this.imageLoads.delete(address);
    }
  }

  /**
   * A figure consists of about 30 small pictures. They are packed into one file, as separate requests would take
   * several frames, and decoded only when needed.
   */
  private async read(address: string): Promise<Layer> {
    // Without the packed file, the empty object sends each picture to its own request, so a
    // failure here costs speed but not the picture.
    const packed = own(await this.json<RigPictures>(RIG_PICTURES).catch(() => ({})), address);
    // atob gives one character per byte, with codes from 0 to 255, so the codes are the bytes of
    // the file.
    return packed ? decoded(Uint8Array.from(atob(packed), (byte) => byte.charCodeAt(0))) : fetchPicture(address);
  }

  /** The pixels of a picture. Pauses if necessary, so that the page stays responsive during builds. */
  async sheet(path: string): Promise<Layer> {
    const image = await this.image(path);
    await breathe();
    return image;
  }

  async registry(): Promise<ActiveEquipment> {
    // Started before the active list is awaited, so that the two downloads overlap. A later read
    // of the catalog joins this promise.
    this.askFor(EXPANSION_CATALOG);
    return expansionRegistry(await this.json<ActiveEquipment>(ACTIVE_EQUIPMENT), this);
  }
}

async function request<T>(
  address: string,
  what: string,
  read: (reply: Response) => Promise<T>,
  cache?: RequestCache,
): Promise<T> {
  // The limit of 15 seconds covers the body too, not just the headers, because the timer is
  // cleared after reading.
  const patience = new AbortController();
  const timer = setTimeout(() => patience.abort(), PATIENCE_MS);
  try {
    const reply = await fetch(`${address}${address.includes('?') ? '&' : '?'}${VERSION}`, {
      cache,
      signal: patience.signal,
    });
    if (!reply.ok) throw new Error(`Rig ${what} ${reply.status}`);
    // The await matters: without it, the finally block would clear the timer while the body is
    // still on its way.
    return await read(reply);
  } finally {
    clearTimeout(timer);
  }
}

/**
 * Pictures may come from the browser's cache however old they are, since a new version changes the
 * address. Lists use 'no-cache' instead and are checked with the server.
 */
const fetchPicture = (address: string): Promise<Layer> =>
  request(address, 'image', async (reply) => decoded(new Uint8Array(await reply.arrayBuffer())), 'force-cache');

async function decoded(file: Uint8Array<ArrayBuffer>): Promise<Layer> {
  // If our own reader gives no result, the browser decodes the file.
  const known = await readPng(file);
  if (known) return known;
  const image = await createImageBitmap(new Blob([file]));
  return layerOf(image, image.width, image.height);
}

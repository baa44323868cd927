import { SAMURAI_STANDING } from '../characters/sakura/native-catalog.ts';
import { reusingFrames } from '../pixels/frames.ts';
import { RigAssets } from './assets.ts';
import { RIG_HAIR } from './body/hair-head.ts';
import { WARDROBE } from './body/wardrobe.ts';
import { RIG_PICTURES } from './equipment-art.ts';
import { ACTIVE_EQUIPMENT, EXPANSION_CATALOG } from './equipment-registry.ts';
import { RIG_WEAPONS } from './held/generated-weapon.ts';
import { PUNCH } from './held/grip-hands.ts';
import { buildKit, makeKit } from './kit/make-kit.ts';
import { BASES, type KitRequest } from './kit/part-kit-build.ts';
import { WORN_ART } from './kit/worn-art.ts';
import { earlyOrder } from '../start/page-worker.ts';

/** Makes players' kits in a worker, one after the other, and caches the art they are made of. */

export interface Order {
  /** Missing if the page hasn't asked yet: the kit is then made in advance and kept. */
  id?: number;
  request: KitRequest;
}

export type Answer = { id: number; made: Awaited<ReturnType<typeof makeKit>> } | { id: number; error: unknown };

/** Interval of messages while busy. The page considers a worker dead that has requests but stays silent. */
const SIGN_OF_LIFE_MS = 1000;

/** Older browsers can only decode pictures on the page's thread. When this worker fails, the page makes the kits. */
if (typeof DecompressionStream === 'undefined' && typeof OffscreenCanvas === 'undefined')
  throw new Error('Pictures cannot be read beside the page');

const assets = new RigAssets();
/** Art that every figure needs, loaded while the player signs in. */
assets.askFor(RIG_PICTURES, ACTIVE_EQUIPMENT, EXPANSION_CATALOG, BASES, WORN_ART, WARDROBE, RIG_HAIR, PUNCH);
assets.askFor(RIG_WEAPONS, SAMURAI_STANDING);

/** A kit that was made in advance, with its request as JSON. */
let early: { text: string; making: ReturnType<typeof makeKit> } | undefined;

let last: Promise<unknown> = Promise.resolve();
let orders = 0;

setInterval(() => orders && postMessage('busy'), SIGN_OF_LIFE_MS);
// Tell the page that this worker is ready.
postMessage('busy');

function take(order: Order): void {
  orders++;
  last = last.then(() => make(order)).finally(() => orders--);
}

addEventListener('message', ({ data }: MessageEvent<Order>) => take(data));
const lastFigure = earlyOrder<KitRequest>();
if (lastFigure) take({ request: lastFigure });

async function make({ id, request }: Order): Promise<void> {
  const text = JSON.stringify(request);
  const making =
    early?.text === text
      ? early.making
      : makeKit(request, assets, (...order) => reusingFrames(() => buildKit(...order)));
  early = id === undefined ? { text, making } : undefined;
  try {
    const made = await making;
    if (id !== undefined) postMessage({ id, made } satisfies Answer, { transfer: [...buffersOf(made)] });
  } catch (error) {
    early = undefined;
    if (id !== undefined) postMessage({ id, error: String(error) } satisfies Answer);
  }
}

/** The buffers of a result, which are transferred to the page instead of copied. */
function buffersOf(value: unknown, found = new Set<ArrayBuffer>()): Set<ArrayBuffer> {
  if (ArrayBuffer.isView(value)) found.add(value.buffer as ArrayBuffer);
  else if (typeof value === 'object' && value) for (const part of Object.values(value)) buffersOf(part, found);
  return found;
}

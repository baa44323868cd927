/*
 * Compares the figures made in a worker with those made directly on the page, for each set in the
 * registry and each direction. The workshop is given both ways, and its fallback on the page
 * counts its uses in `madeHere`. That count must stay zero while the workers live and rise once
 * they are terminated; a breach of either rule joins the differing requests in the returned list.
 */
import { DIRECTIONS } from '../client/renderer/directions.ts';
import { RigAssets } from '../client/rig-rework-v1/assets.ts';
import { makeKit, type MadeKit } from '../client/rig-rework-v1/kit/make-kit.ts';
import type { KitRequest } from '../client/rig-rework-v1/kit/part-kit-build.ts';
import { openWorkshop } from '../client/rig-rework-v1/workshop.ts';
import { startPageWorker } from '../client/start/page-worker.ts';

/** Runs in the page: makes every outfit both in a worker and on the page, and returns those that differ. */
export async function differingKits(): Promise<string[]> {
  const assets = new RigAssets();
  const { items, sets } = await assets.registry();
  const slots = new Map(items.map(({ id, slot }) => [id, slot]));
  // The skin alternates by set and direction: set 0 starts with female-01, set 1 with male-02. A
  // set with a weapon of its own replaces the crowbar.
  const requests = Object.values(sets).flatMap((set, i) =>
    DIRECTIONS.map((direction, side): KitRequest => ({
      skinId: (i + side) % 2 ? 'male-02' : 'female-01',
      direction,
      choices: { weapon: 'crowbar', ...Object.fromEntries(set.items.map((id) => [slots.get(id), id])) },
      appearance: { shirt: '#3c6fb8', hairColor: '#332211' },
    })),
  );

  const workers: Worker[] = [];
  let madeHere = 0;
  const here = (request: KitRequest): Promise<MadeKit> => makeKit(request, assets);
  const make = openWorkshop(
    () => {
      workers.push(startPageWorker('/figure-worker.js'));
      return workers.at(-1)!;
    },
    (request) => (madeHere++, here(request)),
  );
  const differing: string[] = [];
  const compare = async (request: KitRequest): Promise<void> => {
    const [one, other] = await Promise.all([make(request), here(request)]);
    if (textOf(one) !== textOf(other)) differing.push(JSON.stringify(request));
  };

  // Takes the last four requests out of the list, to be made only after the workers have been
  // terminated.
  const last = requests.splice(-4);
  for (const request of requests) await compare(request);
  if (madeHere) differing.push(`${madeHere} were made on the page`);
  for (const worker of workers) worker.terminate();
  await Promise.all(last.map(compare));
  if (!madeHere) differing.push('nothing was made on the page after the worker had died');
  return differing;
}

/**
 * Typed arrays are written as plain lists of numbers, not as objects with a key for each index.
 */
const textOf = (kit: MadeKit): string =>
  JSON.stringify(kit, (_, value: unknown) => (ArrayBuffer.isView(value) ? Array.from(value as Uint32Array) : value));

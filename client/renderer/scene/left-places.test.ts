/*
 * Walks a stage through three maps with a budget of 4 MiB and checks which art `LeftPlaces` drops,
 * and that the dropped map's load entry goes with it.
 */
import { afterEach, expect, test } from 'vitest';
import { getMap } from '../../../shared/world/world.ts';
import type { MapRecord } from '../../../shared/types/world.ts';
import { addPainters } from '../painters.ts';
import { LeftPlaces } from './left-places.ts';

const MIB = 1024 * 1024;
/**
 * One row of pixels at four bytes each, so the width alone sets the size.
 */
const picture = (bytes: number) => ({ width: bytes / 4, height: 1, getContext: () => null });
const on = (id: string) => (map: MapRecord) => map.id === id;

let restore = (): void => {};
afterEach(() => restore());

test('the art of places that were left goes with the oldest first once the device has no room for it', () => {
  const released: string[] = [];
  const load = async () => {};
  restore = addPainters({
    art: [
      { slot: 'barberArt', when: on('shelter'), load, release: () => released.push('shelter') },
      { slot: 'portNpcNative', when: on('port'), load, release: () => released.push('port') },
      { slot: 'trainingArt', when: on('shelter'), load, lasting: true },
    ],
  } as never);
  const stage = {
    barberArt: picture(2 * MIB),
    trainingArt: picture(9 * MIB),
    sceneLoads: new Map([['shelter'], ['port'], ['street']].map(([key]) => [key, undefined])),
  } as any;
  const places = new LeftPlaces({ imageBytes: 4 * MIB });
  const enter = (id: string) => places.enter(stage, getMap(id));

  expect(enter('shelter')).toBe(false);
  stage.portNpcNative = { images: new Map([['talk', picture(3 * MIB)]]) };
  // Only the shelter's 2 MiB count here, as the port's art is in use and lasting art is left out.
  expect(enter('port')).toBe(false);
  expect(released).toEqual([]);
  // Now 2 + 3 = 5 MiB are left behind. Dropping the shelter's art leaves 3, which fits, so the
  // port's stays.
  expect(enter('street')).toBe(true);
  expect(released).toEqual(['shelter']);
  expect(stage).toMatchObject({ barberArt: undefined, trainingArt: {}, portNpcNative: {} });
  expect([...stage.sceneLoads.keys()]).toEqual(['port', 'street']);
});

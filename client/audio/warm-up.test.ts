/*
 * Counts the fetches of a mixer to check that sounds loaded in advance are still in memory when
 * needed, and that loading them leaves connections free for other requests.
 */
import { expect, test } from 'vitest';
import { fakeMixer } from './audio.fixture.ts';
import { SFX } from './catalog.ts';
import { keepWeapon, warmUp } from './warm-up.ts';
import { WEAPON_AUDIO } from './weapon-attack-audio.ts';

const holding = (type: string) => ({ equipmentVisuals: { weapon: { type } } });

test('the first blow with a weapon is there in time, whatever else has been heard since it was drawn', async () => {
  const { mixer, loads } = fakeMixer();
  await mixer.unlock();
  await warmUp(mixer);
  const warmed = loads.length;
  for (const type of ['crowbar', 'kitchenKnife', 'nailedBat', 'restoredPistol'])
    for (const id of Object.values(WEAPON_AUDIO[type]!)) await mixer.buffer('sfx', id);
  expect(loads).toHaveLength(warmed);

  for (const [type, sounds] of Object.entries(WEAPON_AUDIO)) {
    for (const id of Object.keys(SFX).slice(0, 100)) {
      // Asked for again before each of the 100 other sounds, as at every snapshot, so that the
      // weapon stays among the recently used.
      keepWeapon(mixer, holding(type));
      await mixer.buffer('sfx', id);
    }
    loads.length = 0;
    for (const id of Object.values(sounds)) await mixer.buffer('sfx', id);
    expect(loads, type).toEqual([]);
  }
});

test('sounds that are fetched ahead leave connections for the game', async () => {
  let [open, most] = [0, 0];
  const fetcher = async () => {
    most = Math.max(most, (open += 1));
    // Holds each request open for a turn of the event loop; otherwise overlapping ones would not
    // be counted.
    await new Promise((resolve) => setTimeout(resolve));
    open -= 1;
    return new Response(new ArrayBuffer(8));
  };
  const { mixer, loads } = fakeMixer({ fetcher });
  await mixer.unlock();
  await warmUp(mixer);
  expect(loads.length).toBeGreaterThan(50);
  expect(most).toBeLessThan(4);
});

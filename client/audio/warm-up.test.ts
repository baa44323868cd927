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
      keepWeapon(mixer, holding(type));
      await mixer.buffer('sfx', id);
    }
    loads.length = 0;
    for (const id of Object.values(sounds)) await mixer.buffer('sfx', id);
    expect(loads, type).toEqual([]);
  }
});

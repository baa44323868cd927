import { own } from '../../shared/kit/own.ts';
import { COMBAT_SFX } from './catalog.ts';
import { type AudioMixer, KEPT } from './mixer.ts';
import { NEW_WEAPON_SFX, WEAPON_AUDIO } from './weapon-attack-audio.ts';
import { weaponOf } from './world-audio.ts';

/** Sounds that are there before they are first needed: one that has to be fetched comes too late for its blow. */

/** Heard by everybody, and often. */
const FIRST = [
  'enhanceStart',
  'enhance',
  'enhanceFail',
  'click',
  'open',
  'close',
  'error',
  'loot',
  'dialogue',
  'zombieNearby',
  'khomFaekSwing',
  'khomFaekHit',
  'sakuraKatanaSwing',
  'sakuraKatanaHit',
  ...COMBAT_SFX,
];

/** No more weapons than the mixer has room for: each further one would drive out an earlier one. */
const WEAPONS = NEW_WEAPON_SFX.slice(0, KEPT.sfx - FIRST.length);

/** A browser holds few connections: if sounds took them all, every command on a slow line would wait behind them. */
const AT_ONCE = 2;

export async function warmUp(mixer: AudioMixer): Promise<void> {
  const left = [...FIRST, ...WEAPONS].values();
  const fetchNext = async (): Promise<void> => {
    for (const id of left) await mixer.buffer('sfx', id);
  };
  await Promise.all(Array.from({ length: AT_ONCE }, fetchNext));
  // What is forgotten later on is rather a weapon that nobody here holds.
  for (const id of FIRST) void mixer.buffer('sfx', id);
}

/** Asked for at every snapshot, the sounds of the weapon in hand never become the oldest. */
export function keepWeapon(mixer: AudioMixer, holder: Parameters<typeof weaponOf>[0]): void {
  const sounds = mixer.ready && own(WEAPON_AUDIO, weaponOf(holder));
  if (sounds) for (const id of [sounds.swing, sounds.hit]) void mixer.buffer('sfx', id);
}

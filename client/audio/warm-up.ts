import { own } from '../../shared/kit/own.ts';
import { COMBAT_SFX } from './catalog.ts';
import { type AudioMixer, KEPT } from './mixer.ts';
import { NEW_WEAPON_SFX, WEAPON_AUDIO } from './weapon-attack-audio.ts';
import { weaponOf } from './world-audio.ts';

/** Loads common sounds in advance, as a sound that is loaded only for its event comes too late. */

/** Frequent sounds, loaded first. */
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

/** As many weapon sounds as fit into the mixer's memory. */
const WEAPONS = NEW_WEAPON_SFX.slice(0, KEPT.sfx - FIRST.length);

/** A browser holds few connections: if sounds took them all, every command on a slow line would wait behind them. */
const AT_ONCE = 2;

export async function warmUp(mixer: AudioMixer): Promise<void> {
  const left = [...FIRST, ...WEAPONS].values();
  const fetchNext = async (): Promise<void> => {
    for (const id of left) await mixer.buffer('sfx', id);
  };
  await Promise.all(Array.from({ length: AT_ONCE }, fetchNext));
  // Request these last, so that the mixer drops rare weapons first.
  for (const id of FIRST) void mixer.buffer('sfx', id);
}

/** Called at every snapshot, so that the sounds of the held weapon are never dropped. */
export function keepWeapon(mixer: AudioMixer, holder: Parameters<typeof weaponOf>[0]): void {
  const sounds = mixer.ready && own(WEAPON_AUDIO, weaponOf(holder));
  if (sounds) for (const id of [sounds.swing, sounds.hit]) void mixer.buffer('sfx', id);
}

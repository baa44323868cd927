import { EXPANSION_WEAPON_ACTIONS } from '../../shared/combat/expansion-weapon-actions.ts';
import { SAKURA_KATANA_TIMING } from '../../shared/combat/sakura-katana-timing.ts';
import { EXPANSION_RUNTIME_ENABLED } from '../../shared/districts/expansion-release.ts';
import { MEASURED_WEAPONS } from '../../shared/items/held-things.ts';
import { own } from '../../shared/kit/own.ts';
import type { ActorAction } from '../../shared/types/actors.ts';
import { WEAPON_MOTIONS } from '../characters/weapon-attack-motion.ts';
import { hitContactFraction } from '../rig-rework-v1/policy.ts';

/** Timing of weapon sounds, which are heard when the weapon is seen to hit, not when the server's event arrives. */

export interface WeaponSounds {
  swing: string;
  hit: string;
}

/** Weapons whose sounds have names in the catalogue, and folders of their own. */
const NAMED = new Set(['khomFaek', 'sakuraKatana']);

const cityWeapon = (type: string): WeaponSounds => ({
  swing: `expansion-${type}-swing`,
  hit: `expansion-${type}-hit`,
});

export const WEAPON_AUDIO = Object.freeze<Record<string, WeaponSounds>>({
  ...Object.fromEntries(
    Object.keys(MEASURED_WEAPONS).map((type) => [type, { swing: `${type}Swing`, hit: `${type}Hit` }]),
  ),
  ...(EXPANSION_RUNTIME_ENABLED &&
    Object.fromEntries(Object.keys(EXPANSION_WEAPON_ACTIONS).map((type) => [type, cityWeapon(type)]))),
});

export const NEW_WEAPON_SFX: readonly string[] = Object.freeze(
  Object.entries(WEAPON_AUDIO).flatMap(([type, { swing, hit }]) => (NAMED.has(type) ? [] : [swing, hit])),
);

export const EXPANSION_WEAPON_SFX_PATHS: Readonly<Record<string, string>> = Object.freeze(
  Object.fromEntries(
    Object.keys(EXPANSION_WEAPON_ACTIONS).flatMap((type) =>
      ['swing', 'hit'].map((phase) => [
        `expansion-${type}-${phase}`,
        `/assets/audio/expansion-weapons-v1/${type}-${phase}.wav`,
      ]),
    ),
  ),
);

/** The moment of the hit as a fraction of the attack's duration. */
function landing(type: string | undefined): number {
  if (type === 'sakuraKatana') return SAKURA_KATANA_TIMING.strikeFraction;
  return own(WEAPON_MOTIONS, type)?.impact ?? hitContactFraction(type);
}

/** Milliseconds until the shown attack hits; 0 for events of earlier attacks. */
export function weaponAudioDelay(
  type: string | undefined,
  action: ActorAction | null | undefined,
  time: number,
  eventAt?: number,
): number {
  if (action?.type !== 'attack') return 0;
  const { at, until, strikeAt } = action;
  if (!Number.isFinite(at) || !Number.isFinite(until)) return 0;
  if (eventAt !== undefined && (eventAt < at || eventAt >= until!)) return 0;
  return Math.max(0, (strikeAt ?? at + (until! - at) * landing(type)) - time);
}

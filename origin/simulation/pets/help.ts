import {
  activePetBuff,
  oniuBonus,
  PET_CATALOG,
  petAttackBoost,
  petDefense,
  petLevel,
  petValue,
  selectedPets,
  type PetOwner,
} from '../../../shared/companions/pets.ts';
import type { Player } from '../game.ts';

/** Bonuses that called pets give their owner. */

/** The player's record in the form that the pet rules take. */
export const ownerOf = ({ self, companions = [] }: Player, now?: number): PetOwner => ({
  ...self,
  ...(now !== undefined && { serverTime: now }),
  petEntities: companions.map(({ body }) => body),
});

const isAlone = ({ companions }: Player): boolean => !companions?.length;

/** What pets add to one of their owner's chances, as a share of 1. */
export function petShare(player: Player, share: 'materialBonus' | 'extraMaterialChance'): number {
  if (isAlone(player)) return 0;
  const owner = ownerOf(player);
  return selectedPets(owner)
    .filter((id) => activePetBuff(owner, id))
    .reduce((sum, id) => sum + petValue(PET_CATALOG[id]![share], petLevel(owner, id)), 0);
}

const NOBODY = { defense: 0, weight: 0, speed: 0 };

/** What pets add to their owner's figures. */
export function petFigures(player: Player, now: number): typeof NOBODY {
  if (isAlone(player)) return NOBODY;
  const owner = ownerOf(player, now);
  return { defense: petDefense(owner), ...oniuBonus(owner) };
}

export const petStrength = (player: Player, damage: number): number =>
  isAlone(player) ? 0 : petAttackBoost(ownerOf(player), damage, player.self.attackCooldown);

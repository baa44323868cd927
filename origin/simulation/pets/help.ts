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

/** What called pets do for their owner by being near. */

/** A player as the rules of pets read one. */
export const ownerOf = ({ self, companions = [] }: Player, now?: number): PetOwner => ({
  ...self,
  ...(now !== undefined && { serverTime: now }),
  petEntities: companions.map(({ body }) => body),
});

const isAlone = ({ companions }: Player): boolean => !companions?.length;

/** The share that pets beside their owner add to some luck of theirs. */
export function petShare(player: Player, share: 'materialBonus' | 'extraMaterialChance'): number {
  if (isAlone(player)) return 0;
  const owner = ownerOf(player);
  return selectedPets(owner)
    .filter((id) => activePetBuff(owner, id))
    .reduce((sum, id) => sum + petValue(PET_CATALOG[id]![share], petLevel(owner, id)), 0);
}

const NOBODY = { defense: 0, weight: 0, speed: 0 };

/** What follows from company for the owner's own figures. */
export function petFigures(player: Player, now: number): typeof NOBODY {
  if (isAlone(player)) return NOBODY;
  const owner = ownerOf(player, now);
  return { defense: petDefense(owner), ...oniuBonus(owner) };
}

export const petStrength = (player: Player, damage: number): number =>
  isAlone(player) ? 0 : petAttackBoost(ownerOf(player), damage, player.self.attackCooldown);

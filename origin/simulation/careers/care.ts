import { FRESH_WOUND_MS } from '../../../shared/careers/survivor-practice.ts';
import { heal } from '../bodies.ts';
import type { Game, Player } from '../game.ts';
import { achieve } from './achievements.ts';
import { careerOf } from './career.ts';
import { practise } from './practice.ts';

export const freshWound = (game: Game, patient: Player): boolean =>
  game.time - careerOf(patient).wound.at <= FRESH_WOUND_MS && careerOf(patient).wound.hp > 0;

/** Heals a player. Healing a friend's fresh wound gives role experience, as far as an enemy caused it. */
export function treat(game: Game, medic: Player, patient: Player, hp: number): number {
  const healed = heal(patient, hp);
  if (medic !== patient && freshWound(game, patient)) {
    const { wound } = careerOf(patient);
    const earned = Math.min(healed, wound.hp);
    wound.hp -= earned;
    practise(game, medic, { kind: 'heal', amount: earned });
    achieve(game, medic, 'assist', earned);
  }
  return healed;
}

import { FRESH_WOUND_MS } from '../../../shared/careers/survivor-practice.ts';
import { heal } from '../bodies.ts';
import type { Game, Player } from '../game.ts';
import { achieve } from './achievements.ts';
import { careerOf } from './career.ts';
import { practise } from './practice.ts';

export const freshWound = (game: Game, patient: Player): boolean =>
  game.time - careerOf(patient).wound.at <= FRESH_WOUND_MS && careerOf(patient).wound.hp > 0;

/** Heals a player. Whatever a friend regains counts for titles; their fresh wounds by enemies give role experience. */
export function treat(game: Game, medic: Player, patient: Player, hp: number): number {
  const healed = heal(patient, hp);
  if (medic !== patient && healed) achieve(game, medic, 'assist', healed);
  if (medic !== patient && freshWound(game, patient)) {
    const { wound } = careerOf(patient);
    const earned = Math.min(healed, wound.hp);
    wound.hp -= earned;
    practise(game, medic, { kind: 'heal', amount: earned });
  }
  return healed;
}

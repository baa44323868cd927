import { figure } from '../language/numbers.ts';

/** Figures of an actor as the HUD and the panels write them. */

interface Living {
  hp?: number;
  maxHp?: number;
}

/** Nobody alive reads 0, and nobody more than the maximum. */
export const shownHp = ({ hp = 0, maxHp = 0 }: Living): string => figure(Math.min(maxHp, Math.ceil(hp)));
export const shownMaxHp = ({ maxHp = 0 }: Living): string => figure(maxHp);
export const hpLine = (actor: Living): string => `${shownHp(actor)} / ${shownMaxHp(actor)}`;

export const hungerLabel = (hunger = 0): string => (hunger > 0 && hunger < 1 ? '<1%' : `${Math.round(hunger)}%`);

export const percent = (part: number, whole: number): string =>
  `${whole > 0 ? Math.max(0, Math.min(100, (part / whole) * 100)) : 0}%`;

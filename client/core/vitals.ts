import { figure } from '../language/numbers.ts';

/** Numbers of an actor as shown in the HUD and in panels. */

interface Living {
  hp?: number;
  maxHp?: number;
}

/** Rounded so that the living never show 0, nor more than the maximum. */
export const shownHp = ({ hp = 0, maxHp = 0 }: Living): string => figure(Math.min(maxHp, Math.ceil(hp)));
export const shownMaxHp = ({ maxHp = 0 }: Living): string => figure(maxHp);
export const hpLine = (actor: Living): string => `${shownHp(actor)} / ${shownMaxHp(actor)}`;

export const hungerLabel = (hunger = 0): string => (hunger > 0 && hunger < 1 ? '<1%' : `${Math.round(hunger)}%`);

export const percent = (part: number, whole: number): string =>
  `${whole > 0 ? Math.max(0, Math.min(100, (part / whole) * 100)) : 0}%`;

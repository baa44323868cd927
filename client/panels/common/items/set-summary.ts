/*
 * Turns the player's worn equipment sets into a heading with one fold per set, the title in its
 * summary and one line per bonus inside. If the list is missing or empty, the result is `NOTHING`,
 * so the heading never stands alone.
 */
import type { WornSet } from '../../../../shared/crafting/crafting.ts';
import type { SelfState } from '../../../../shared/types/self.ts';
import { type Markup, markup, NOTHING } from '../../../kit/drawing/markup.ts';

/** Bonuses of the equipment sets of which the player wears pieces. */
export function setSummary({ sets }: SelfState): Markup {
  const worn = (sets ?? []) as readonly WornSet[];
  return worn.length ? markup`<h4>โบนัสเซ็ตที่สวม</h4>${worn.map(setFold)}` : NOTHING;
}

/**
 * Needs at least one bonus, since `Math.max` of nothing is -Infinity. Thresholds of 2 and 4 pieces
 * show 4.
 */
export const setTitle = ({ name, count, bonuses }: WornSet): string =>
  `${name} · ${count} ชิ้น · โบนัสถึง ${Math.max(...bonuses.map(({ pieces }) => pieces))} ชิ้น`;

export const setBonuses = ({ bonuses }: WornSet): Markup =>
  markup`${bonuses.map(
    ({ pieces, label, active }) =>
      markup`<p class="${active ? 'set-active' : 'muted'}">${active ? '✓' : '○'} ${pieces} ชิ้น · ${label}</p>`,
  )}`;

const setFold = (set: WornSet): Markup => markup`
  <details><summary>${setTitle(set)}</summary>${setBonuses(set)}</details>`;

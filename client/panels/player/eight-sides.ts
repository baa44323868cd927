import { Markup, markup } from '../../kit/drawing/markup.ts';
import type { Direction } from '../../renderer/directions.ts';

/** Buttons for turning a figure to one of eight directions. */

const SIDES: readonly (readonly [Direction, arrow: string, label: string])[] = [
  ['south', '↓', 'หน้า'],
  ['south-east', '↘', 'หน้าเฉียงขวา'],
  ['east', '→', 'ขวา'],
  ['north-east', '↗', 'หลังเฉียงขวา'],
  ['north', '↑', 'หลัง'],
  ['north-west', '↖', 'หลังเฉียงซ้าย'],
  ['west', '←', 'ซ้าย'],
  ['south-west', '↙', 'หน้าเฉียงซ้าย'],
];

/** `attribute` carries the direction of each button. */
export const sideButtons = (attribute: string): Markup => markup`
  <div class="eight-sides">${SIDES.map(
    ([direction, arrow, label]) =>
      markup`<button type="button" class="button-quiet" ${new Markup(attribute)}="${direction}"
        aria-label="${label}" title="${label}" aria-pressed="${String(direction === 'south')}">${arrow}</button>`,
  )}</div>`;

/** Shows one button of a group as the pressed one. */
export function pressOnly(group: Element, selector: string, pressed: Element | undefined): void {
  for (const button of group.querySelectorAll(selector))
    button.setAttribute('aria-pressed', String(button === pressed));
}

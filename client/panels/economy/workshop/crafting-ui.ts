/*
 * Draws a workshop with its tabs and keeps it current without rebuilding it. `renderWorkshop`
 * first tries to refresh what is already in the element; only if that fails does it build the
 * frame, register an updater with `followPlayer` and let `show` fill the body. The open tab is
 * module state, so it outlives a redraw and carries over to the next workshop.
 */
import type { CounterProfile } from '../../../../shared/crafting/counter-profile.ts';
import { COSMIC_CRAFT_GRADES } from '../../../../shared/items/cosmic-progression.ts';
import { GRADE_ROLLS, RARITIES } from '../../../../shared/items/item-progression.ts';
import { type Markup, markup } from '../../../kit/drawing/markup.ts';
import { press, release } from '../../../kit/pressing/press.ts';
import type { Customer, Perform } from '../../common/counter.ts';
import { followPlayer, refreshWorkshop } from './craft-service-refresh.ts';
import { renderHunts } from './hunt-guide.ts';
import { type Bench, drawRecipes } from './recipe-list.ts';

type Tab = 'craft' | 'hunt';

/** The open tab, shared by all workshops. */
let tab: Tab = 'craft';

const TABS: readonly (readonly [Tab, string])[] = [
  ['craft', 'คราฟของ'],
  ['hunt', 'แหล่งวัตถุดิบ'],
];

/**
 * The workshop, with a tab for recipes and one that tells where to find materials. If it is drawn already, it is only
 * updated.
 */
export function renderWorkshop(
  el: HTMLElement,
  customer: Customer,
  perform: Perform,
  autoCraft: Bench['autoCraft'],
  profile?: CounterProfile,
): void {
  if (refreshWorkshop(el, customer)) return;
  const medical = profile?.medical;
  // A medical counter has only the crafting tab. If 'hunt' were still open from another workshop,
  // there would be no button to leave it.
  if (medical) tab = 'craft';
  el.innerHTML = markup`
    <div class="tabs" role="group" aria-label="โรงคราฟ">${(medical ? [['craft', 'ปรุงยา'] as const] : TABS).map(
      ([name, label]) => markup`<button type="button" data-workshop-tab="${name}">${label}</button>`,
    )}</div>
    <div class="workshop-body"></div>
    <p class="grade-legend">${legend(profile)}</p>`.text;
  const body = el.querySelector<HTMLElement>('.workshop-body')!;
  // The newest customer. Switching tabs draws from this, not from the customer of the first
  // drawing.
  let player = customer;
  let update: ((customer: Customer) => void) | undefined;

  function show(): void {
    for (const button of el.querySelectorAll<HTMLElement>('[data-workshop-tab]'))
      button.setAttribute('aria-pressed', String(button.dataset.workshopTab === tab));
    el.querySelector<HTMLElement>('.grade-legend')!.hidden = !!medical || tab === 'hunt';
    release(body);
    // The hunting guide has no updater, so while it is open new states are only remembered in
    // `player`.
    update = tab === 'craft' ? drawRecipes(body, player, { perform, autoCraft, profile }) : undefined;
    if (tab === 'hunt') renderHunts(body, player, profile);
  }

  press(el, '[data-workshop-tab]', (button) => {
    tab = button.dataset.workshopTab as Tab;
    show();
  });
  followPlayer(el, customer, (now) => {
    player = now;
    update?.(now);
  });
  show();
}

/**
 * A counter with a profile shows the cosmic grades, others the ordinary ones.
 */
const legend = (profile?: CounterProfile): Markup[] =>
  (profile ? COSMIC_CRAFT_GRADES : GRADE_ROLLS).map(
    ({ rarity }) =>
      markup`<span style="color: ${RARITIES[rarity].color}"><i aria-hidden="true">● </i><span>${RARITIES[rarity].name}</span></span>`,
  );

/*
 * Joins each crafting service to the function that draws it, in a table keyed by service. The
 * counters share `craftServiceSignature`, so their signature leaves out the worker's remaining
 * time. Workshop and pharmacy both end in `renderWorkshop`; only the pharmacy passes a profile.
 */
import { PHARMACY_CRAFT_PROFILE } from '../../../../shared/crafting/pharmacy-crafting.ts';
import { markup } from '../../../kit/drawing/markup.ts';
import { autoCraftWith } from './auto-craft.ts';
import { benchPage, type Counter, counterFrame, type Desk, plainCounter } from '../../common/counter.ts';
import { craftServiceSignature } from './craft-service-refresh.ts';
import { renderWorkshop } from './crafting-ui.ts';
import { renderRepairShop } from './enhancer-ui.ts';

/** The town's crafters behind their counters. */

const crafter = (offer: (offers: HTMLElement, desk: Desk) => void): Counter => ({
  ...plainCounter(offer),
  signature: craftServiceSignature,
});

/**
 * Written out instead of made with `crafter`, because it draws its own frame with portrait and
 * greeting and puts the workshop inside it.
 */
const pharmacist: Counter = {
  signature: craftServiceSignature,
  render(desk) {
    const { keeper, customer, perform, game } = desk;
    const frame = benchPage(
      markup`<img src="/assets/pharmacy-crafter-v1/kong/source.png" width="144" height="144" alt="เภสัชก้อง ผู้ปรุงยา" />`,
      markup`<h2>${keeper.label}</h2>`,
      'นำผ้าและแอลกอฮอล์ที่เก็บจากซอมบี้มาปรุงยาได้เลย',
    );
    renderWorkshop(counterFrame(desk, frame), customer, perform, autoCraftWith(game), PHARMACY_CRAFT_PROFILE);
  },
};

/**
 * The repair shop gets no handler for automatic crafting and no profile, so it lists broken pieces
 * that aren't city equipment.
 */
export const CRAFT_COUNTERS: Readonly<Record<string, Counter>> = {
  workshop: crafter((offers, { customer, perform, game }) =>
    renderWorkshop(offers, customer, perform, autoCraftWith(game)),
  ),
  enhancer: crafter((offers, { customer, perform }) => renderRepairShop(offers, customer, perform)),
  pharmacyCraft: pharmacist,
};

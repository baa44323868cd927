/*
 * Builds the workshop and the repair counter with one helper, which adds the same signature
 * function to a plain counter.
 */
import { type Counter, type Desk, plainCounter } from '../systems/counter.ts';
import { craftServiceSignature } from './craft-service-refresh.ts';
import { renderWorkshop } from './crafting-ui.ts';
import { renderRepairShop } from './enhancer-ui.ts';

/** The town's two crafters in their plain frames. */

const crafter = (offer: (offers: HTMLElement, desk: Desk) => void): Counter => ({
  ...plainCounter(offer),
  signature: craftServiceSignature,
});

/**
 * The toggle is passed without its object, so it has to work without `this`.
 */
export const WORKSHOP = crafter((offers, { customer, perform, game }) =>
  renderWorkshop(offers, customer, perform, game.autoCraft.toggle),
);

export const ENHANCER = crafter((offers, { customer, perform }) => renderRepairShop(offers, customer, perform));

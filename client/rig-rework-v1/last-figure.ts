import { readPreference, writePreference } from '../kit/local-preferences.ts';
import { sparingly } from '../renderer/pacing/sparingly.ts';
import { startEarly } from '../start/page-worker.ts';
import type { KitRequest } from './kit/part-kit-build.ts';

/** The player usually comes back as they left, so their figure is made while the page still loads the game. */

const LAST_FIGURE = 'last-figure';
const seldom = sparingly(5000);

export function rememberFigure(order: () => KitRequest): void {
  seldom(() => writePreference(LAST_FIGURE, order()));
}

export function beginLastFigure(): void {
  const request = readPreference<KitRequest>(LAST_FIGURE);
  if (request) startEarly('/figure-worker.js', request);
}

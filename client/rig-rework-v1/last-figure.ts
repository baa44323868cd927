import { readPreference, writePreference } from '../kit/local-preferences.ts';
import { sparingly } from '../renderer/pacing/sparingly.ts';
import { startEarly } from '../start/page-worker.ts';
import type { KitRequest } from './kit/part-kit-build.ts';

/** Players usually return with the same look. It is stored to make their figure while the page is loading. */

const LAST_FIGURE = 'last-figure';
const seldom = sparingly(5000);

export function rememberFigure(order: () => KitRequest): void {
  seldom(() => writePreference(LAST_FIGURE, order()));
}

export function beginLastFigure(): void {
  const request = readPreference<KitRequest>(LAST_FIGURE);
  if (request) startEarly('/figure-worker.js', request);
}

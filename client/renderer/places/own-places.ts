import type { Painter } from '../painters.ts';
import { CODING } from './dev-coding.ts';
import { HEADQUARTERS } from './headquarters.ts';
import { TOWN_GARAGE, TOWN_VAN } from './town.ts';

/** Painters that belong to the renderer itself. */
export const OWN_PLACES: readonly Painter[] = [HEADQUARTERS, TOWN_VAN, TOWN_GARAGE, CODING];

/*
 * Gathers the counters and panels of this folder into two tables. One maps keeper ids and kinds of
 * service to counters, for the service panel to choose from; the other holds panels that are
 * opened under their own names.
 */
import type { PanelTable } from '../../core/panels.ts';
import type { CounterTable } from './service-panel.ts';
import { BARBER } from './barber-ui.ts';
import { CANAL } from './canal77-ui.ts';
import { CITY_CONSTRUCTION } from './city-construction-ui.ts';
import { ELEVATOR } from './expansion-elevator-ui.ts';
import { HUB_COUNTERS } from './expansion-service-ui.ts';
import { type CampaignPanel, portStory, ROOF_WATCH } from './expansion-story-ui.ts';
import { FORTUNE } from './fortune-ui.ts';
import { PHARMACY } from './shops/pharmacy-ui.ts';
import { SALVAGE_MECHANIC } from './salvage-dialogue.ts';
import { SUPPLY } from './supply-delivery-ui.ts';
import { COACH_COUNTER } from './training-ui.ts';

/** Counters in the first town, at the port and in Bang Phlat. */
export function serviceCounters(campaign?: CampaignPanel): CounterTable {
  // Made once and used for both port keepers. The service panel compares counters by identity, so
  // going from one keeper to the other doesn't empty the element.
  const atPort = portStory(campaign);
  return {
    pharmacy: PHARMACY,
    salvage: SALVAGE_MECHANIC,
    barber: BARBER,
    fortune: FORTUNE,
    training: COACH_COUNTER,
    'expansion-guard': atPort,
    'expansion-crane': atPort,
    ...HUB_COUNTERS,
    'bangphlat-elevator': ELEVATOR,
    'bangphlat-routeBangkokNoi': ROOF_WATCH,
  };
}

export const SERVICE_PANELS: PanelTable = {
  canal77: CANAL,
  'login-rewards': SUPPLY,
  'city-construction': CITY_CONSTRUCTION,
};

import { type Markup, markup } from '../../client/kit/markup.ts';
import { getLocale } from '../../client/language/i18n.ts';
import {
  BATTERIES,
  BATTERY_EARLY_COLLECT_MS,
  BATTERY_FULL_CHARGE_MS,
  BATTERY_GRADES,
  batteryCycles,
  batteryRange,
  DIVINE_BATTERY_CYCLES,
  GARAGE_BATTERY_OFFERS,
  GARAGE_CHARGE_SLOTS,
  MINI_SCOOTER,
  MINI_SCOOTER_PARTS,
  PREMIUM_CAR,
  SCOOTER,
  SCOOTER_CARGO,
  SCOOTER_PARTS,
} from '../../shared/companions/vehicles.ts';
import { CRANE_CAMPAIGN } from '../../shared/districts/expansion-community.ts';
import { RECIPES } from '../../shared/items/customization.ts';
import { ITEMS } from '../../shared/items/rules.ts';
import { availableTaxiDestinations, MOTORBIKE_TAXIS, taxiFare } from '../../shared/town/motorbike-taxi.ts';
import { MAPS } from '../../shared/world/world.ts';
import { heading, itemLink, type Page, table } from './page.ts';

/** Getting about: taxis, vehicles, and the batteries that they live on. */

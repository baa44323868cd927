import { AIRFIELD } from './quarters/airfield.ts';
import { CAMPUS } from './quarters/campus.ts';
import { FREIGHT } from './quarters/freight.ts';
import { HAVEN } from './quarters/haven.ts';
import { INDUSTRY } from './quarters/industry.ts';
import { MARKET } from './quarters/market.ts';
import { PORT } from './quarters/port.ts';
import { TOWERS } from './quarters/towers.ts';
import { VILLAGE } from './quarters/village.ts';
import type { Quarter } from './quarters/quarter.ts';

/** Every house of the western districts that fills its plot, by its art name. */
export const QUARTERS: Readonly<Record<string, Quarter>> = {
  ...PORT,
  ...FREIGHT,
  ...CAMPUS,
  ...AIRFIELD,
  ...MARKET,
  ...INDUSTRY,
  ...TOWERS,
  ...VILLAGE,
  ...HAVEN,
};

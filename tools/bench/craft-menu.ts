/*
 * Times the check of all recipes for one crafter with large stocks and gives the result as a share
 * of `BUDGET_MS`, so 1 is exactly the budget and anything above gets bench.ts's '!' mark.
 */
import { craftPreviewBatch, type Crafter } from '../../shared/crafting/craft-check.ts';
import { RECIPES } from '../../shared/items/customization.ts';
import type { Bench } from '../bench.ts';
import { timeOf } from './kit/clock.ts';
import { hoard } from './stacks.ts';

const BUDGET_MS = 10;

export default {
  what: 'the workshop’s menu: every recipe judged, with a full bag and a full warehouse',
  unit: `× ${BUDGET_MS} ms`,
  budget: 1,
  measure() {
    const smith: Crafter = {
      mapId: 'shelter',
      inventory: hoard(500, 'carried'),
      equipment: {},
      coins: 1_000_000,
      skills: { combat: 25_000_000 },
      warehouse: { items: hoard(10_000, 'stored'), coins: 1_000_000, revision: 1 },
    };
    const bag = { capacity: 500, maxWeight: 9_000_000 };
    const menu = (): void => {
      // Made inside the timed function, so that preparing the batch counts as well as judging each
      // recipe.
      const preview = craftPreviewBatch(smith, bag);
      for (const recipe of Object.values(RECIPES)) preview(recipe);
    };
    return timeOf(menu, 50) / BUDGET_MS;
  },
} satisfies Bench;

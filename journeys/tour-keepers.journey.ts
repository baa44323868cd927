import { expect, test } from 'vitest';
import { OBJECTS } from '../shared/world/world.ts';
import { openCity, useBrowser } from './browser.ts';
import { PHONE, setOut, useTour } from './tour.ts';
import { enrich, packBag } from './tour-rich.ts';
import { visitPanel } from './tour-panels.ts';

const visitor = useBrowser();
const tour = useTour('keepers');

/** Doors lead to other maps, which are walked through elsewhere. */
const keepers = OBJECTS.filter(({ kind }) => kind !== 'portal').sort((a, b) => a.mapId.localeCompare(b.mapId));

/** Something is done there at once, and nobody talks. */
const SILENT = new Set(['supply', 'canal77-cache', 'courage-dummy']);

test('every keeper serves', async () => {
  const origin = await openCity();
  const walker = await setOut(tour, await visitor(PHONE), origin, 'Mook');
  enrich(origin, walker);
  const { page, player, go, ask } = walker;
  const { self } = player;
  /** The page may still stop the steps that it knew of before: then they set out again. */
  const walkUpTo = (id: string, silent: boolean): Promise<void> =>
    expect
      .poll(() => {
        if (self.interaction?.id !== id && !player.errand) ask('interact', { target: id });
        return silent || self.interaction?.id === id;
      })
      .toBe(true);
  for (const { id, kind, mapId, x, y } of keepers)
    await tour.at(page, `keeper ${id}`, async () => {
      packBag(origin, player);
      await go({ mapId, x, y: y + 1 });
      await walkUpTo(id, SILENT.has(kind));
      if (SILENT.has(kind)) return;
      await visitPanel(tour, page, `keeper ${id}`, async () => {
        packBag(origin, player);
        self.interaction = null;
        await walkUpTo(id, false);
      });
    });
  await tour.collect(page);
}, 900_000);

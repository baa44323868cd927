import { expect, test } from 'vitest';
import type { WorldObject } from '../shared/types/world.ts';
import { OBJECTS } from '../shared/world/world.ts';
import { openCity, useBrowser } from './browser.ts';
import { PHONE, setOut, useTour, type Walker } from './tour.ts';
import { enrich, packBag } from './tour-rich.ts';
import { type Pressed, SILENT, visitPanel } from './tour-panels.ts';

const visitor = useBrowser();
const tour = useTour('keepers');

/** Doors lead to other maps, which another tour covers. */
const byMap = new Map<string, WorldObject[]>();
for (const object of OBJECTS)
  if (object.kind !== 'portal') byMap.set(object.mapId, [...(byMap.get(object.mapId) ?? []), object]);

/** People with the same service have the same buttons: each is pressed only once. */
const pressed = new Map<string, Pressed>();
const pressedAt = ({ service, kind }: WorldObject): Pressed => {
  const work = service ?? kind;
  if (!pressed.has(work)) pressed.set(work, { tabs: [], buttons: [] });
  return pressed.get(work)!;
};

test('every keeper serves', async () => {
  const origin = await openCity();

  async function visit({ page, player, go, ask, approach }: Walker, keeper: WorldObject): Promise<void> {
    const { id, kind, mapId, x, y } = keeper;
    const comeClose = (): Promise<void> => go({ mapId, x, y: y + 1 });
    packBag(origin, player);
    await comeClose();
    if (SILENT.has(kind)) return expect(ask('interact', { target: id }).ok).toBe(true);
    const meet = async (): Promise<void> => {
      packBag(origin, player);
      // A lift, a taxi or a story may have moved the player.
      if (player.self.mapId !== mapId) await comeClose();
      await approach(id);
    };
    await visitPanel(tour, page, `keeper ${id}`, meet, pressedAt(keeper));
  }

  // Each visitor takes the next map when done; maps with most people come first.
  const maps = [...byMap.values()].sort((a, b) => b.length - a.length);
  const walk = async (name: string): Promise<void> => {
    const walker = await setOut(tour, await visitor(PHONE), origin, name);
    enrich(origin, walker.player);
    for (let keepers; (keepers = maps.shift());)
      for (const keeper of keepers) await tour.at(walker.page, `keeper ${keeper.id}`, () => visit(walker, keeper));
    await tour.collect(walker.page);
  };
  await Promise.all(['Mook', 'Fon', 'Kit'].map(walk));
}, 900_000);

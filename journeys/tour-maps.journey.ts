/*
 * Visits the maps and checks that the city is really drawn, then that a fresh load gives the same
 * picture. The first test leads one player through all maps and into a dungeon run, counting
 * colours on the canvas as proof of a drawing. The second shares the outdoor maps and one room
 * among four visitors, who take the next from a common list and compare the picture after
 * reloading.
 */
import { expect, test } from 'vitest';
import type { Page } from 'playwright-core';
import { LEVEL_XP } from '../shared/body/town.ts';
import { SAMURAI } from '../shared/dungeon/samurai-dungeon.ts';
import { mintMany, receive } from '../origin/simulation/goods/bag.ts';
import { MAPS, OBJECTS, objectsOn } from '../shared/world/world.ts';
import { openCity, useBrowser } from './browser.ts';
import { reloadAndCompare } from './picture.ts';
import { PHONE, setOut, shown, useTour } from './tour.ts';

const visitor = useBrowser();
const tour = useTour('maps');

/** Number of colours in the picture of the city, at a few hundred points. */
const coloursOf = (page: Page): Promise<number> =>
  page.locator('#world').evaluate((canvas: HTMLCanvasElement) => {
    const { width, height } = canvas;
    const { data } = canvas.getContext('2d')!.getImageData(0, 0, width, height);
    const colours = new Set<number>();
    // Looks at every 20th pixel in both directions, which is plenty to tell a drawn city from a
    // blank canvas with its single colour.
    for (let y = 0; y < height; y += 20)
      for (let x = 0; x < width; x += 20) {
        const at = 4 * (y * width + x);
        // Packs red, green and blue into one number, so that equal colours are equal in the set:
        // (1, 2, 3) becomes 66,051. Opacity is ignored.
        colours.add((data[at]! << 16) | (data[at + 1]! << 8) | data[at + 2]!);
      }
    return colours.size;
  });

test('every map opens and is drawn, and so is a run under the school', async () => {
  const origin = await openCity();
  const { page, player, go, ask } = await setOut(tour, await visitor(PHONE), origin, 'Mook');
  const drawn = async (): Promise<void> => expect.poll(() => coloursOf(page)).toBeGreaterThan(20);
  for (const { id, width, height } of Object.values(MAPS))
    await tour.at(page, `map ${id}`, async () => {
      const door = objectsOn(id)[0];
      // Goes just below the map's first object, or near the middle if it has none: on a map of 40
      // by 30 without objects, to (20, 16).
      await go({ mapId: id, x: door?.x ?? width / 2, y: (door?.y ?? height / 2) + 1 });
      await drawn();
      await tour.look(page, `map ${id}`, { figure: player });
    });

  await tour.at(page, 'a run under the school', async () => {
    const school = OBJECTS.find(({ id }) => id === 'sakura-keeper')!;
    await go({ mapId: SAMURAI.lobby, x: school.x, y: school.y + 1 });
    // The highest entry of the level table and a key are given before the run is asked for. The
    // requests below are repeated until they are accepted.
    player.self.skills.combat = LEVEL_XP.at(-1)!;
    receive(player.self, mintMany(origin.city.game, [SAMURAI.key]));
    // The player's new level reaches the school with the next tick.
    for (const action of ['create', 'start']) await expect.poll(() => ask('dungeon', { action }).ok).toBe(true);
    // The map is read only now, after the start, as the run takes place elsewhere than the lobby.
    await shown(page, player.self.mapId);
    await drawn();
    await tour.look(page, 'a run under the school');
    await tour.collect(page);
    await reloadAndCompare(page, player);
  });
  await tour.collect(page);
}, 600_000);

test('after the page was loaded anew, the streets and a room look as they did on arrival', async () => {
  const origin = await openCity();
  const places = Object.values(MAPS).filter(({ id, indoor }) => !indoor || id === 'inn-inside');
  const visit = async (name: string): Promise<void> => {
    const { page, player, go } = await setOut(tour, await visitor(PHONE), origin, name);
    // Taking a map off the shared list happens without a pause in between, so no two visitors get
    // the same one. A visitor stops when the list is empty.
    for (let place = places.pop(); place; place = places.pop()) {
      const { id, width, height } = place;
      await tour.at(page, `${id}, loaded anew`, async () => {
        await go({ mapId: id, x: width / 2, y: height / 2 });
        await reloadAndCompare(page, player);
      });
    }
  };
  await Promise.all(['Nok', 'Ploy', 'Fah', 'Som'].map(visit));
}, 600_000);

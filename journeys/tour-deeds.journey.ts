/*
 * Plays through a table of services to show that a player with the needed goods gets what they ask
 * for. One player does the deeds in turn: the bag is packed, the player walks to the place, the
 * controls are pressed in order, and the command is then looked for among those the tour has
 * recorded. The recorded commands are cleared before the first press, so a deed can't pass on what
 * an earlier one did. The player is shared, so what one deed changes in them is still there for
 * the next, apart from what packing the bag resets.
 */
import { expect, test } from 'vitest';
import { mint } from '../origin/simulation/goods/bag.ts';
import { OBJECTS } from '../shared/world/world.ts';
import { openCity, useBrowser } from './browser.ts';
import { PHONE, setOut, useTour } from './tour.ts';
import { enrich, packBag } from './tour-rich.ts';

const visitor = useBrowser();
const tour = useTour('deeds');

interface Deed {
  /** The person or object where it is done. */
  at: string;
  /** Controls that are pressed, in order. */
  press: readonly string[];
  /** The command that must have been carried out by then, and how often. */
  done: string;
  /**
   * Counts as 1 when left out. A higher number asks for repetition without further presses.
   */
  times?: number;
  /** Units in the bag in addition to the usual ones. */
  brings?: readonly [type: string, stamps?: object][];
}

const BENCH = 'workshop';
const GARAGE = 'vehicle-mechanic';

/**
 * The keys name the steps of the tour. Each selector gets a prefix and ":enabled" attached when it
 * is pressed, so a list with commas would escape the limit to the open panel.
 */
const DEEDS: Readonly<Record<string, Deed>> = {
  craft: { at: BENCH, press: ['[data-craft][data-eligible]'], done: 'service craft' },
  'craft on and on': { at: BENCH, press: ['[data-auto-craft][data-eligible]'], done: 'service craft', times: 2 },
  repair: {
    at: 'enhancer',
    brings: [['nailedBat', { broken: true }]],
    press: ['[data-repair]'],
    done: 'service repair',
  },
  enhance: { at: 'enhancer', press: ['[data-enhance][data-eligible]'], done: 'service enhance' },
  salvage: {
    at: 'salvage-mechanic',
    press: ['[data-menu-of-pim]', '[data-unit]', '[data-submit]', '[data-confirm]'],
    done: 'service salvage',
  },
  buy: { at: 'shop', press: ['[data-buy]'], done: 'service buy' },
  'cut hair': {
    at: 'barber',
    press: ['[data-swatch][aria-pressed="false"]', 'form [type="submit"]'],
    done: 'service style',
  },
  'read a fortune': { at: 'fortune-reader', press: ['[data-read]', '[data-card]'], done: 'service read' },
  cast: { at: 'fishing-spot', brings: [['fishingRod']], press: ['[data-fishing*="cast"]'], done: 'fishing cast' },
  charge: {
    at: GARAGE,
    brings: [['scooterBatteryCommon']],
    press: ['[data-view="charge"]', '[data-deed="charge"]'],
    done: 'vehicle charge',
  },
  ride: { at: GARAGE, press: ['[data-view="main"]', '[data-deed="mount"]'], done: 'vehicle mount' },
  'be driven': { at: 'motorbike-taxi', press: ['[data-route]', '[data-go]'], done: 'motorbikeTaxi' },
  claim: { at: 'supply-delivery', press: ['[data-open]', '[data-claim-day]'], done: 'dailyLoginReward' },
};

test('whoever has what it takes is served', async () => {
  const origin = await openCity();
  const { page, player, go, approach } = await setOut(tour, await visitor(PHONE), origin, 'Mook');
  enrich(origin, player);
  for (const [name, { at, brings = [], press, done, times = 1 }] of Object.entries(DEEDS))
    await tour.at(page, name, async () => {
      const extra = brings.map(([type, stamps]) => mint(origin.city.game, type, stamps));
      packBag(origin, player, extra);
      // An id that isn't in the world gives undefined here, and the step fails at once.
      const { mapId, x, y } = OBJECTS.find(({ id }) => id === at)!;
      await go({ mapId, x, y: y + 1 });
      await approach(at);
      // Empties the array in place, after the walk. Both crafting deeds wait for "service craft",
      // so the second would otherwise pass on the first one's command.
      tour.done.length = 0;
      for (const button of press) {
        // Looks only in the drawer or an open dialog, never at the page behind them. The locator
        // is resolved at the click, which waits until a matching control is there, visible and
        // enabled; that is how a later control may appear only after an earlier press.
        const next = page.locator(`:is(#drawer, dialog[open]) ${button}:enabled`).filter({ visible: true });
        await next.first().dispatchEvent('click');
      }
      // Polls, as the command may arrive after the last click. More than the wanted number is
      // fine, since automatic crafting may go on while this looks.
      await expect.poll(() => tour.done.filter((command) => command === done).length).toBeGreaterThanOrEqual(times);
    });
}, 600_000);

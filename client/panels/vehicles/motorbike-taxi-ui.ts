/*
 * Runs the conversation in which a player picks a taxi destination and pays for the ride. Each
 * render reads the current game state, finds the driver being talked to, works out the routes and
 * the fare, draws the dialogue and binds its buttons. The selection and the busy flag live in a
 * remembered ride object that outlasts a render, so handlers change that object first and then
 * render again. Going sends the chosen destination to the game.
 */
import { amount } from '../../language/numbers.ts';
import {
  availableTaxiDestinations,
  MOTORBIKE_TAXIS,
  taxiFare,
  type TaxiDestination,
  type TaxiDriver,
} from '../../../shared/town/motorbike-taxi.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import { MAPS } from '../../../shared/world/world.ts';
import type { Game } from '../../core/game.ts';
import type { Panel } from '../../core/panels.ts';
import { signatureOf } from '../../kit/drawing/json.ts';
import { flag, type Markup, markup, NOTHING } from '../../kit/drawing/markup.ts';
import { press } from '../../kit/pressing/press.ts';
import { revise } from '../../kit/drawing/redraw.ts';
import { conversationMemory } from '../common/counter.ts';

/** The taxi driver's destinations and fares. */

interface Ride {
  /**
   * Holds a route id, not the route, so it is looked up again among the available routes on each
   * render.
   */
  selected?: string;
  busy: boolean;
}

const rideOf = conversationMemory((): Ride => ({ busy: false }));

/**
 * Anything but a finite number becomes 0, so one missing balance can't turn the sum into NaN:
 * coins of 40 with no activity gold make 40.
 */
const counted = (value: unknown): number => (typeof value === 'number' && Number.isFinite(value) ? value : 0);
const purseOf = ({ coins, activityGold }: SelfState): number => counted(coins) + counted(activityGold);

export const MOTORBIKE_TAXI: Panel = {
  talk: { with: ['motorbike-taxi'] },
  casual: true,
  sheet: 'taxi-drawer',
  render: renderMotorbikeTaxi,
  // The selected route and the busy flag are not part of this, which is why the handlers redraw
  // the panel themselves.
  signature: ({ self }: StateSnapshot) =>
    signatureOf([self.interaction?.id, self.interaction?.revision, self.coins, self.activityGold]),
};

function renderMotorbikeTaxi(root: HTMLElement, game: Game): void {
  const { self } = game.state!;
  const driver = MOTORBIKE_TAXIS.find(({ id }) => id === self.interaction?.id);
  // Without a matching driver the panel is emptied and no buttons are bound.
  if (!driver) return void revise(root, NOTHING);
  const ride = rideOf(root, self);
  const routes = availableTaxiDestinations(driver, MAPS);
  // A remembered route that is no longer available gives undefined here, which leaves the fare
  // undefined and the ride impossible.
  const chosen = routes.find(({ id }) => id === ride.selected);
  const fare = chosen && taxiFare(driver, chosen);
  const poor = fare !== undefined && purseOf(self) < fare;

  revise(root, dialogue(driver, self, routes, ride, fare));
  // A reply can arrive after the panel was closed or replaced, so drawing again first checks that
  // this root is still in the page and the taxi panel is still open.
  const again = (): void => {
    if (root.isConnected && game.panel === 'motorbike-taxi') renderMotorbikeTaxi(root, game);
  };
  press(root, '[data-route]', ({ dataset }) => {
    ride.selected = dataset.route;
    again();
  });
  press(root, '[data-later]', () => game.openPanel('world'));
  press(root, '[data-go]', async () => {
    // The chosen route and the poor flag belong to the render that bound this handler, while busy
    // is read from the shared ride and so also stops a second press.
    if (!chosen || ride.busy || poor) return;
    // Set before drawing, so that the routes and the go button are disabled while the request
    // runs.
    ride.busy = true;
    again();
    try {
      await game.send('motorbikeTaxi', { destination: chosen.id });
    } finally {
      // Cleared on failure as well, or the buttons would stay disabled. The error itself still
      // passes on.
      ride.busy = false;
      again();
    }
  });
}

/**
 * The expansion flag is tested first, so the map decides only for the other drivers.
 */
function pickupOf({ expansion, mapId }: TaxiDriver): string {
  if (expansion) return 'จุดรับรถหน้าตึกเมืองใหม่ · Lv.11–20';
  return mapId === 'shelter' ? 'จุดรับรถในเมืองประเวศ' : 'จุดรับรถในค่ายคลองเตย';
}

function dialogue(
  driver: TaxiDriver,
  self: SelfState,
  routes: readonly TaxiDestination[],
  { selected, busy }: Ride,
  fare: number | undefined,
): Markup {
  const { name = 'ลุงวิน', label = 'ลุงวิน · วินมอเตอร์ไซค์', art } = driver;
  const portrait =
    art === 'city' ? '/assets/taxi-city-native-v1/city/idle/0.png' : '/assets/motorbike-taxi-v1/driver-bike.png';
  const purse = purseOf(self);
  // Same test as in the render function, and the two must agree or the button and its handler
  // would differ. Comparing with undefined lets a fare of 0 count as a chosen route.
  const poor = fare !== undefined && purse < fare;
  return markup`
    <section class="taxi" aria-label="คุยกับ${name}">
      <header><h2>${label}</h2><p class="muted">${pickupOf(driver)}</p></header>
      <div class="keeper taxi-driver"><img src="${portrait}" alt="${name}บนมอเตอร์ไซค์" />
        <div class="bubble"><strong>${name}</strong>
          <p>จะไปไหนล่ะน้อง? เลือกที่หมายมา เดี๋ยว${driver.name ? 'พี่' : 'ลุง'}ไปส่ง นั่งรถตามถนนผ่านแต่ละเขตจนถึงปลายทาง</p></div></div>
      <header class="offers-head"><h3>เลือกปลายทาง</h3><small>ตอนนี้มี ${routes.length} เส้นทาง</small></header>
      <div class="taxi-routes">${routes.map((route) => {
        const chosen = route.id === selected;
        return markup`
          <button type="button" class="taxi-route" data-route="${route.id}" aria-pressed="${String(chosen)}"${flag('disabled', busy)}>
            <img src="${route.image}" alt="ภาพ${route.label}" />
            <span><strong>${route.label}</strong><small>${route.arrival} · ${taxiFare(driver, route)} ทอง</small></span>
            <i aria-hidden="true">${chosen ? '✓' : '○'}</i></button>`;
      })}</div>
      <p class="taxi-fare"><span>ค่าโดยสาร <b>${fare === undefined ? 'เลือกปลายทาง' : `${fare} ทอง`}</b></span>
        <span>เงินของคุณ ${amount(purse)} ทอง</span></p>
      ${poor && markup`<p class="error-line" role="status">เงินไม่พอจ่ายค่าโดยสาร</p>`}
      <footer class="in-reach"><button type="button" class="button-quiet" data-later>ไว้ก่อน</button>
        <button type="button" class="button" data-go${flag('disabled', fare === undefined || poor || busy)}>ไป</button></footer>
    </section>`;
}

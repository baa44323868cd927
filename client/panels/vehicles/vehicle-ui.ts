/*
 * Draws the vehicle panel as one of five views and wires up its buttons. Each render looks up the
 * View kept for the root, builds an Owner from the current state, revises the markup, then binds
 * the buttons and updates the battery dialog. A press either changes the View and renders again,
 * or sends a command to the server. Moves of parts and cargo wait in queues of their own and read
 * the state only when their turn comes, so that quick presses don't act on outdated data.
 */
import { amount } from '../../language/numbers.ts';
import {
  GARAGE_CHARGE_SLOTS,
  MECHANIC,
  MINI_SCOOTER,
  ownsVehicle,
  SCOOTER,
  shownVehicle,
  vehicleDefinition,
} from '../../../shared/companions/vehicles.ts';
import { ITEMS } from '../../../shared/items/rules.ts';
import { own } from '../../../shared/kit/own.ts';
import type { VehicleState } from '../../../shared/types/actors.ts';
import type { CommandResult, Fields } from '../../../shared/types/commands.ts';
import type { ItemUnit } from '../../../shared/types/item.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import { connected } from '../../core/commands.ts';
import type { Game } from '../../core/game.ts';
import type { Panel } from '../../core/panels.ts';
import { type OpenDialog, openDialog } from '../../kit/dialog.ts';
import { signatureOf } from '../../kit/drawing/json.ts';
import { type Markup, markup, NOTHING } from '../../kit/drawing/markup.ts';
import { inTurn } from '../../kit/pressing/in-turn.ts';
import { RELEASE_MS } from '../../kit/pressing/aim.ts';
import { busy, press } from '../../kit/pressing/press.ts';
import { revise } from '../../kit/drawing/redraw.ts';
import { buyAloud } from '../common/counter.ts';
import { greet } from '../common/talk/greeting.ts';
import { chargingPercent, garageCharging, releaseCollectors, wantsUnfinished } from './charging.ts';
import { assemblyPanel, garageShop, PART_MOVES, type PartRule } from './garage-shop.ts';
import { batteryDetails, batteryPanel, cargoPanel, installedIn, nextCargo, selectedBattery } from './own-vehicle.ts';
import {
  choice,
  drawCard,
  miniCard,
  ownScooter,
  premiumCard,
  scooterOffer,
  type VehicleCard,
} from './vehicle-cards.ts';
import { type Owner, ownerOf } from './vehicle-state.ts';

/** The garage, and the panel of the player's vehicles, which opens anywhere. */

const GREETING =
  'สวัสดีครับ เลือกดูรถหรือแบตเตอรี่ได้เลย แบตใหม่ยังไม่มีประจุ ฝากชาร์จที่อู่ผมได้ทั้ง Scooter และ Premium แล้วใส่แบตในหน้ารถคันนั้นก่อนออกเดินทางครับ';
const PACE = { first: 100, stop: 210, space: 75, letter: 42 };

type ViewName = 'shop' | 'charge' | 'main' | 'catalog' | 'detail';

/** The state of the panel, which is reset for another character, visit or place. */
interface View {
  context: string;
  name: ViewName;
  /** The vehicle whose details are shown. */
  vehicle?: string;
  /**
   * Whether the assembly table is open in the shop. The shop leaves the table out anyway once
   * `vehicle.owned` is set.
   */
  assembling: boolean;
  /**
   * The id of the battery whose dialog is shown. Clearing it is what tells the dialog's callback
   * that the panel, not the player, closed it.
   */
  battery?: string;
  dialog?: OpenDialog;
  /** The item to put under the scooter's seat. */
  cargo?: ItemUnit;
  /** The element of the mechanic's greeting, which is moved into each newly drawn header so that it continues. */
  line: HTMLElement;
}

/**
 * Keyed weakly by the panel's root, so a View can be collected along with its element.
 */
const views = new WeakMap<HTMLElement, View>();

/**
 * Needs a loaded state, as does everything here that reads `game.state!`.
 */
const isGarage = ({ state }: Game): boolean => state!.self.interaction?.id === MECHANIC;

/**
 * Returns the remembered View while the context is the same, otherwise a fresh one that starts in
 * the shop at the mechanic's and with the player's own vehicle elsewhere.
 */
function viewOf(root: HTMLElement, game: Game): View {
  const { id, interaction } = game.state!.self;
  const inGarage = isGarage(game);
  // For example `7:true:3` for character 7 in the garage at revision 3, and `7:false:` without an
  // interaction, as `join` writes undefined as nothing.
  const context = [id, inGarage, interaction?.revision].join(':');
  const known = views.get(root);
  if (known?.context === context) return known;
  // The old View is about to be dropped, and with it the reference needed to close its dialog.
  known?.dialog?.close();
  const line = document.createElement('p');
  line.setAttribute('aria-hidden', 'true');
  line.dataset.i18nSkip = '';
  const view: View = { context, name: inGarage ? 'shop' : 'main', assembling: false, line };
  views.set(root, view);
  return view;
}

/**
 * `leave` closes the dialog but keeps the View, so the same root in the same context continues
 * where it was. Only the exit button deletes the View.
 */
export const VEHICLES: Panel = {
  talk: { with: [MECHANIC], stays: true },
  remembered: true,
  casual: true,
  render: renderVehicles,
  signature: vehiclesSignature,
  live: (root, { state }) => releaseCollectors(root, state!.time),
  leave(root) {
    const view = views.get(root);
    if (view) closeBattery(view);
  },
};

/**
 * Values that run with the clock enter only in the steps that matter for drawing, so that the
 * signature doesn't change at every tick. The mini's charging time counts in started minutes:
 * 90,000 ms left gives 2, and 60,000 ms gives 1. The end of dismounting is reduced to whether it
 * is still ahead.
 */
function vehiclesSignature({ self, time }: StateSnapshot): string {
  const { id, vehicle = {}, inventory, level, coins, activityGold, diamonds, paymentHold, mapId, interaction } = self;
  // What stays in `others` goes into the signature as it is, so a new vehicle field is covered by
  // itself. One that changes continuously has to be taken out here and rounded below.
  const { batteries, charging, dismountEndsAt = 0, miniRemaining = 0, miniChargeEndsAt, ...others } = vehicle;
  return signatureOf([
    id,
    others,
    Math.floor(miniRemaining),
    miniChargeEndsAt && Math.ceil((miniChargeEndsAt - time) / 60_000),
    dismountEndsAt > time,
    batteries?.map((unit) => [unit.id, unit.cyclesLeft, unit.chargeMs]),
    charging?.map((entry) => [entry.slot, entry.item?.id, Math.floor(chargingPercent(entry, time))]),
    inventory.map((unit) => unit.id),
    ...[level, coins, activityGold, diamonds, paymentHold, mapId, interaction?.id, interaction?.revision],
  ]);
}

function renderVehicles(root: HTMLElement, game: Game): void {
  const view = viewOf(root, game);
  const owner = ownerOf(game.state!.self);
  const inGarage = isGarage(game);
  // The shop and the charging station can be shown only at the mechanic's, whatever name the View
  // carries.
  if (!inGarage && (view.name === 'shop' || view.name === 'charge')) view.name = 'main';
  // Checked at each render, because the View may name a vehicle that the current state doesn't
  // list as owned.
  if (view.name === 'detail' && !ownsVehicle(owner.vehicle, view.vehicle)) view.name = 'main';

  revise(root, markup`${VIEWS[view.name](owner, view, inGarage)}${FOOT}`);
  // Has to follow `revise`, which draws the placeholder. Only the headers of the shop and the
  // charging station contain one, and the check of `isConnected` keeps the greeting from running
  // while its element isn't on the page.
  const line = root.querySelector('[data-garage-line]');
  if (line) line.replaceWith(view.line);
  if (view.line.isConnected) greet(view.line, { customer: game.state!.self, game }, { words: GREETING, pace: PACE });
  // Also after `revise`, as binding looks up the cargo list among the drawn elements.
  bind(root, game, view);
  showBattery(root, game, view, owner);
}

const FOOT = markup`
  <footer class="vehicles-foot">
    <a href="/wiki.html#vehicles" target="_blank" rel="noopener">คู่มือรถและแบตเตอรี่ ↗</a>
    <button type="button" class="button-quiet" data-exit>กลับสู่โลก →</button></footer>`;

// The views

const VIEWS: Record<ViewName, (owner: Owner, view: View, inGarage: boolean) => Markup> = {
  // The premium card's own actions are replaced by a note here, while the other two cards keep
  // theirs.
  shop: (owner, { assembling }, inGarage) => markup`
    <div class="counter"><div class="counter-keeper">${SHOP_HEAD}</div>
    <div class="counter-side">
    ${toolbar(
      owner,
      markup`
        ${entrance('main', '/assets/vehicle-90cc-v1/rotation/south.png', 'YOUR RIDE', 'รถของคุณ', 'เลือกใช้รถ · จัดการแบตเตอรี่')}
        ${entrance('charge', '/assets/ev-charging-v2/empty.png', 'EV STATION', 'ฝากชาร์จแบตเตอรี่', `ชาร์จฟรี · รองรับ ${GARAGE_CHARGE_SLOTS.max} ช่อง`)}`,
    )}
    <header class="offers-head"><div><small class="eyebrow" translate="no">THE GARAGE COLLECTION</small>
      <h3>เลือกคันที่ใช่ แล้วออกเดินทาง</h3></div><b>03 รุ่น</b></header>
    ${drawCard(miniCard(owner, inGarage))}
    ${drawCard(scooterOffer(owner, assembling))}
    ${drawCard({ ...premiumCard(owner), actions: markup`<p class="muted">ใช้ได้เมื่อมี Premium และแบตเตอรี่</p>` })}
    ${assembling && !owner.vehicle.owned && assemblyPanel(owner)}
    ${garageShop(owner)}</div></div>`,

  charge: (owner, _view, inGarage) => markup`
    ${CHARGE_HEAD}
    ${toolbar(owner, to('shop', '← กลับหน้าร้าน'))}
    ${drawCard(miniCard(owner, inGarage))}
    ${garageCharging(owner)}`,

  // Without a shown vehicle, NO_VEHICLE takes the card's place. It already has the button to the
  // catalog, so the toolbar leaves that out then.
  main(owner, { battery }, inGarage) {
    const id = shownVehicle(owner.vehicle);
    return markup`
      ${head(owner, 'รถที่เลือกใช้', 'รถคันนี้จะเป็นรถประจำปุ่มลัดข้าง Emote')}
      ${id ? withDetails(ownCard(owner, id, inGarage)) : NO_VEHICLE}
      ${toolbar(
        owner,
        markup`${id && ALL_VEHICLES}<button type="button" class="button-quiet" data-to-garage>ไปร้านช่างบอย</button>`,
      )}
      ${id && id !== MINI_SCOOTER.id && batteryPanel(owner, id, battery)}`;
  },

  // Each card's actions are replaced by those of `choice`, which depend on whether the vehicle is
  // owned and whether it is the one shown now. The scooter is drawn as not being assembled,
  // whatever the View says.
  catalog(owner, _view, inGarage) {
    const chosen = shownVehicle(owner.vehicle);
    const cards = [miniCard(owner, inGarage), scooterOffer(owner, false), premiumCard(owner)];
    return markup`
      ${head(owner, 'รถทั้งหมดในเกม', 'ดูรถทุกคันและเลือกคันที่ปลดล็อกแล้ว')}
      ${toolbar(owner, BACK)}
      ${cards.map((card) =>
        drawCard({ ...card, actions: choice(card, ownsVehicle(owner.vehicle, card.id), card.id === chosen) }),
      )}`;
  },

  detail(owner, { vehicle: id = SCOOTER.id, battery, cargo }, inGarage) {
    return markup`
      ${head(owner, vehicleDefinition(id).name, 'จัดการแบตเตอรี่และช่องเก็บของรถคันนี้')}
      ${toolbar(owner, BACK)}
      ${drawCard(ownCard(owner, id, inGarage))}
      ${id !== MINI_SCOOTER.id && batteryPanel(owner, id, battery)}
      ${
        id === SCOOTER.id &&
        markup`<section><small class="eyebrow">ใต้เบาะ Scooter</small><h3 data-i18n-sense="รถ">ช่องเก็บของ</h3>${cargoPanel(owner, cargo)}</section>`
      }`;
  },
};

/**
 * Any id other than the two scooters' gets the premium card.
 */
function ownCard(owner: Owner, id: string, inGarage: boolean): VehicleCard {
  if (id === MINI_SCOOTER.id) return miniCard(owner, inGarage);
  return id === SCOOTER.id ? ownScooter(owner) : premiumCard(owner);
}

/**
 * Adds its button after the card's own actions instead of replacing them. The id in `data-details`
 * becomes `view.vehicle` when it is pressed.
 */
const withDetails = (card: VehicleCard): Markup =>
  drawCard({
    ...card,
    actions: markup`${card.actions}
      <button type="button" class="button-quiet" data-details="${card.id}">ดูรถคันนี้ · แบตเตอรี่และช่องเก็บของ</button>`,
  });

/**
 * Taking a ViewName here is what justifies the cast of `dataset.view` when the button is pressed.
 */
const to = (view: ViewName, label: string): Markup =>
  markup`<button type="button" class="button-quiet" data-view="${view}">${label}</button>`;

/**
 * Must be defined before NO_VEHICLE, which embeds it as soon as the module is loaded.
 */
const ALL_VEHICLES = to('catalog', 'ดูรถทั้งหมด · เลือกใช้');
const BACK = to('main', '← กลับหน้ารถที่เลือก');

const NO_VEHICLE = markup`
  <section class="card"><h3>ยังไม่ได้เลือกรถ</h3>
    <p>เปิดรายการรถทั้งหมดเพื่อดูรถทุกคันและสถานะปลดล็อก</p>${ALL_VEHICLES}</section>`;

const entrance = (view: ViewName, art: string, kicker: string, title: string, line: string): Markup => markup`
  <button type="button" class="garage-entrance" data-view="${view}"><img src="${art}" alt="" />
    <span><small class="eyebrow" translate="no">${kicker}</small><strong>${title}</strong><small>${line}</small></span></button>`;

/**
 * The label follows the same field as the sum: `ownerOf` uses `goldAvailable` if there is one, and
 * otherwise only what the player can spend.
 */
const toolbar = ({ self, vehicle, gold: purse }: Owner, buttons: Markup): Markup => markup`
  <nav class="vehicles-bar">${buttons}
    <p class="wallet"><span>${vehicle.goldAvailable === undefined ? 'ทอง' : 'ทอง (ติดตัว+คลัง)'} <b>${amount(purse)}</b></span> <span>เพชร <b>${amount(self.diamonds ?? 0)} ◆</b></span></p></nav>`;

/**
 * Counts the flags that are set: with the mini and the scooter but no premium, the badge says 2 /
 * 3.
 */
function head({ vehicle }: Owner, title: string, line: string): Markup {
  const garage = [vehicle.miniOwned, vehicle.owned, vehicle.premiumAvailable];
  return markup`
    <header class="vehicles-head"><small class="eyebrow">ยานพาหนะของตัวละคร</small>
      <h2>${title}</h2><p>${line}</p>
      <b class="badge">${garage.filter(Boolean).length} / ${garage.length} คัน</b></header>`;
}

/** The greeting: complete for screen readers, and typed letter by letter for everybody else. */
const SPOKEN = markup`<p data-garage-line></p><p class="visually-hidden" aria-live="polite">${GREETING}</p>`;

const PORTRAIT = markup`
  <span class="mechanic"><img src="/assets/garage-refresh-v2/portrait-sheet.png" width="5120" height="112" alt="ช่างบอย" /></span>`;

/**
 * A header may contain SPOKEN only once, since rendering fills just the first placeholder it
 * finds.
 */
const SHOP_HEAD = markup`
  <header class="garage-front">
    <div><small class="eyebrow">BOY’S GARAGE · ประเวศ</small>
      <h2>อู่ช่างบอย</h2><p>รถคู่ใจ พร้อมลุยวันใหม่</p>
      <p><span class="badge">ประกอบรถ</span> <span class="badge">แบตเตอรี่</span> <span class="badge">สถานีชาร์จ EV</span></p></div>
    <figure><img src="/assets/garage-inward-v3/garage.png" alt="" />${PORTRAIT}<figcaption>ช่างบอย · ช่างรถ</figcaption></figure>
    <div class="bubble"><strong>แวะมาคุยกันก่อนครับ</strong>${SPOKEN}</div>
  </header>`;

const CHARGE_HEAD = markup`
  <header class="keeper garage-keeper">${PORTRAIT}
    <div><small class="eyebrow">BOY’S GARAGE · ประเวศ</small>
      <h2>อู่ช่างบอย</h2><p class="muted">ตรงข้ามร้านป้ามาลี · ประกอบรถ ซื้อและชาร์จแบตเตอรี่</p>
      <div class="bubble">${SPOKEN}<small>ช่างบอย · ช่างรถ</small></div></div>
  </header>`;

// What the buttons do

function bind(root: HTMLElement, game: Game, view: View): void {
  // Reads the state anew at each press, not the one that was current when the buttons were bound.
  const again = (): void => renderVehicles(root, game);
  const show = (name: ViewName): void => {
    view.name = name;
    again();
  };
  bindDeeds(root, game);
  press(root, '[data-view]', ({ dataset }) => show(dataset.view as ViewName));
  press(root, '[data-details]', ({ dataset }) => {
    view.vehicle = dataset.details;
    show('detail');
  });
  press(root, '[data-assembly]', () => {
    view.assembling = !view.assembling;
    again();
    // The table is in the markup only after rendering. If it was just closed, there is nothing to
    // scroll to.
    root.querySelector('[data-assembly-table]')?.scrollIntoView({ block: 'nearest' });
  });
  press(root, '[data-prefer]', async (button) => {
    const result = await busy(button, () =>
      game.send('vehicle', { action: 'setPreferred', vehicleId: button.dataset.prefer }),
    );
    // The player may have gone to another panel while the answer was on its way. If the server
    // refuses, the view stays as it is.
    if (result?.ok && game.panel === 'vehicles') show('main');
  });
  const cargo = root.querySelector<HTMLSelectElement>('[data-cargo-item]');
  const { inventory } = game.state!.self;
  // Keeps the whole unit and not just its id, so that `load` can look for an identical one after
  // this one has left the inventory.
  const pick = (): void => void (view.cargo = inventory.find(({ id }) => id === cargo!.value));
  // Assigning `onchange` replaces the handler of an earlier render, where adding a listener to a
  // reused element would pile them up.
  if (cargo)
    cargo.onchange = () => {
      pick();
      again();
    };
  press(root, '[data-store-cargo]', () => {
    // Picks again, because an option that was selected from the start has never caused a change
    // event.
    pick();
    load(game, view.cargo);
  });
  press(root, '[data-battery]', ({ dataset }) => {
    view.battery = dataset.battery;
    again();
  });
  // At the mechanic's this just switches the view. On another map it opens the map, and in the
  // shelter it returns to the world and asks to interact with the mechanic.
  press(root, '[data-to-garage]', () => {
    if (isGarage(game)) return show('shop');
    if (game.state!.self.mapId !== 'shelter') return game.openPanel('map');
    game.openPanel('world');
    void game.send('interact', { target: MECHANIC });
  });
  // The View is deleted last, since `leave` needs to find it to close its dialog.
  press(root, '[data-exit]', () => {
    game.openPanel('world');
    views.delete(root);
  });
}

/**
 * Serves both the panel and the battery dialog, whose buttons lie in separate elements.
 */
const bindDeeds = (region: HTMLElement, game: Game): void =>
  press(region, '[data-deed]', async (button) => {
    const { deed: action, fields } = button.dataset;
    const sent = { action, ...JSON.parse(fields!) };
    // Cargo and part moves return before `busy`, because their queues already take care of
    // repeated presses.
    if (action === 'takeCargo') return unload(game, sent.slot);
    const isOpen = own(PART_MOVES, action);
    if (isOpen) return movePart(game, sent, isOpen);
    // Collecting may first need the player's consent; without it, nothing is sent.
    if (action === 'collect' && !(await wantsUnfinished(button.closest('section')!, game.state!, sent.batteryId)))
      return;
    await busy(button, () => {
      const reply = game.send('vehicle', sent);
      return action === 'buyBattery' ? buyAloud(game, reply, ITEMS[sent.item]!.name) : reply;
    });
    // Its charger is above the list, often out of sight, and drawn only when the press is over.
    const charger = `.charger:has([data-fields*="${sent.batteryId}"])`;
    if (action === 'charge')
      setTimeout(() => region.querySelector(charger)?.scrollIntoView({ block: 'nearest' }), 2 * RELEASE_MS);
  });

/**
 * Separate from the queue for cargo, so that neither kind of move waits for the other.
 */
const partMoves = inTurn<CommandResult>();

/** Puts a part on the assembly table or takes it back, even if the previous one is still on its way. */
function movePart(game: Game, move: Fields<'vehicle'>, isOpen: PartRule): void {
  void partMoves(async () => {
    await connected(game);
    // Checked only now, when earlier moves have been answered. If the rule no longer allows the
    // move, nothing is sent.
    return isOpen(game.state!.self, move.item!) ? game.send('vehicle', move) : undefined;
  });
}

const cargoMoves = inTurn<CommandResult>();

/** Takes the next item out of a compartment, even if the previous one is still being taken. */
function unload(game: Game, slot: number): void {
  void cargoMoves(async () => {
    await connected(game);
    // Looked up when its turn comes, so a second press takes the unit that has moved up to the
    // front by then. An empty or absent compartment sends nothing.
    const first = game.state!.self.vehicle?.cargo?.[slot]?.[0];
    return first && game.send('vehicle', { action: 'takeCargo', slot, itemId: first.id });
  });
}

/** Stores an item or, if an earlier press has stored it meanwhile, the next identical one. */
function load(game: Game, picked: ItemUnit | undefined): void {
  void cargoMoves(async () => {
    await connected(game);
    const next = nextCargo(game.state!.self, picked);
    return next && game.send('vehicle', { action: 'storeCargo', itemId: next.id });
  });
}

// The dialog with the selected battery, which stays open when the panel is drawn again

function showBattery(root: HTMLElement, game: Game, view: View, owner: Owner): void {
  const { vehicle } = owner;
  // Only the main and detail views have a battery to show. In any other view the dialog is closed.
  const vehicleId = view.name === 'detail' ? view.vehicle : view.name === 'main' ? shownVehicle(vehicle) : undefined;
  // Also undefined if the battery can't be found any more, which closes the dialog too.
  const battery = vehicleId && view.battery ? selectedBattery(vehicle, vehicleId, view.battery) : undefined;
  if (!battery) return closeBattery(view);
  // Opened empty and only once; later renders keep it and revise its content below. The callback
  // must read `view.battery` before clearing it, as that is the button to focus.
  view.dialog ??= openDialog('battery-dialog', 'รายละเอียดแบตเตอรี่', NOTHING, () => {
    const shown = view.battery;
    view.battery = view.dialog = undefined;
    if (shown) markInstalled(root, installedIn(game.state!.self.vehicle ?? {}, vehicleId), shown);
  });
  const { element } = view.dialog;
  revise(element, batteryDetails(owner, vehicleId!, battery));
  bindDeeds(element, game);
}

function closeBattery(view: View): void {
  // Cleared before closing, so that the callback finds no battery and leaves the buttons and the
  // focus alone. When the player closes the dialog, the id is still set and the focus returns to
  // its button.
  view.battery = undefined;
  view.dialog?.close();
}

/** After closing the dialog: marks the installed battery and focuses the one that was viewed. */
function markInstalled(root: HTMLElement, installed: VehicleState['batteryId'], shown: string): void {
  for (const button of root.querySelectorAll<HTMLElement>('[data-battery]')) {
    // Without an installed battery, no id matches and every button becomes unpressed.
    button.setAttribute('aria-pressed', String(button.dataset.battery === installed));
    if (button.dataset.battery === shown) button.focus({ preventScroll: true });
  }
}

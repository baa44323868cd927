/*
 * Keeps one button on the page in step with the player's vehicle and sends its mount and dismount
 * requests. The update function reads the latest state and writes the picture, texts and disabled
 * state. The click handler reads the state afresh, then either sends an action or opens the
 * vehicle panel. Both share a pending flag that covers the time until the request settles.
 */
import { MINI_SCOOTER, PREMIUM_CAR, vehicleDefinition, batteryPercent } from '../../../shared/companions/vehicles.ts';
import type { VehicleState } from '../../../shared/types/actors.ts';
import type { ItemUnit } from '../../../shared/types/item.ts';
import type { Game } from '../../core/game.ts';
import type { Widget } from '../../core/widgets.ts';
import { write, writeAttribute } from '../../kit/drawing/write.ts';
import { hold } from '../../kit/pressing/press.ts';

/** The HUD's button for mounting and dismounting. If that isn't possible, it opens the vehicle panel. */

const PICTURES: Readonly<Record<string, string>> = {
  [MINI_SCOOTER.id]: '/assets/vehicle-standing-electric-v2/south-east.png',
  [PREMIUM_CAR.id]: '/assets/vehicle-premium-burger-v1/rotation/south.png',
};
/**
 * Used for the scooter, for an unknown id and when no vehicle is chosen.
 */
const SCOOTER_PICTURE = '/assets/vehicle-90cc-v1/rotation/south.png';

/**
 * Any id but the premium car's, even undefined, leads to the scooter's battery.
 */
const batteryFor = (
  { batteries, batteryId, premiumBatteryId }: VehicleState,
  id: string | undefined,
): ItemUnit | undefined =>
  batteries?.find((unit) => unit.id === (id === PREMIUM_CAR.id ? premiumBatteryId : batteryId));

/**
 * The mini scooter reports distance left, rounded down (12.9 shows as 12), as its energy is stored
 * on the vehicle. The others report their battery's percentage.
 */
function energyOf(vehicle: VehicleState, id: string | undefined): string {
  if (id === MINI_SCOOTER.id)
    return vehicle.miniChargeEndsAt
      ? 'กำลังชาร์จ'
      : `${Math.floor(vehicle.miniRemaining ?? 0)} / ${MINI_SCOOTER.range} ช่อง`;
  const battery = batteryFor(vehicle, id);
  if (!battery) return 'ไม่มีแบต';
  return `${batteryPercent(battery)}%`;
}

/**
 * Decides whether a click may mount at once. A preferred vehicle is required. The mini scooter
 * must be owned, have energy left and not be charging; the others need a battery with some charge.
 */
function isReady(vehicle: VehicleState): boolean {
  const { preferredId, miniOwned, miniRemaining = 0, miniChargeEndsAt } = vehicle;
  if (!preferredId) return false;
  if (preferredId === MINI_SCOOTER.id) return !!miniOwned && miniRemaining > 0 && !miniChargeEndsAt;
  return (batteryFor(vehicle, preferredId)?.chargeMs ?? 0) > 0;
}

export function mountVehicleShortcut(game: Pick<Game, 'state' | 'send' | 'openPanel'>): Widget {
  const button = document.querySelector<HTMLButtonElement>('#vehicle-shortcut');
  // A page without the button gets a widget that does nothing.
  if (!button) return {};
  // The order of the tags must match the names on the left.
  const [picture, label, detail] = ['img', 'b', 'small'].map((tag) => button.querySelector<HTMLElement>(tag)!);
  button.hidden = picture!.hidden = false;
  let pending = false;

  function update(): void {
    const self = game.state?.self;
    if (!self) return;
    // Deadlines are compared with the server's time where the state has it, and with the local
    // clock otherwise.
    const { vehicle = {}, deadUntil, serverTime: now = Date.now() } = self;
    const { taxi, activeId, preferredId, mountEndsAt = 0, dismountEndsAt = 0 } = vehicle;
    // Taxi passengers can't use their own vehicle.
    const active = vehicle.active && !taxi;
    // While riding, the button describes the active vehicle, otherwise the preferred one. Null
    // becomes undefined.
    const id = (active ? activeId : preferredId) ?? undefined;
    // A mounting deadline counts only while a vehicle is active, a dismounting one in either case.
    const busy = dismountEndsAt > now || (!!active && mountEndsAt > now);
    const said = busy ? (active ? 'กำลังขึ้น' : 'กำลังลง') : active ? 'ลงรถ' : id ? 'ขึ้นรถ' : 'เลือกรถ';
    const energy = energyOf(vehicle, id);
    write(label!, said);
    write(detail!, id ? energy : 'เมนูรถ');
    writeAttribute(picture!, 'src', PICTURES[id ?? ''] ?? SCOOTER_PICTURE);
    hold(button!, pending || busy || !!taxi || !!deadUntil);
    const title = `${said} · ${vehicleDefinition(id).name} · ${id ? energy : 'เมนูรถ'}`;
    for (const name of ['title', 'aria-label']) writeAttribute(button!, name, title);
  }

  button.addEventListener('click', async () => {
    const vehicle = game.state?.self.vehicle ?? {};
    if (!game.state || pending) return;
    if (!vehicle.active && !isReady(vehicle)) return game.openPanel('vehicles');
    // Set before the first await, so a second click during the request returns early. It is
    // cleared even if sending fails.
    pending = true;
    update();
    try {
      await game.send('vehicle', { action: vehicle.active ? 'dismount' : 'mount', vehicleId: vehicle.preferredId });
    } finally {
      pending = false;
      update();
    }
  });

  return { update };
}

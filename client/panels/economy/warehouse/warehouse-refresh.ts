/*
 * Puts the parts of a snapshot that matter to the warehouse panel into one text, so that two
 * snapshots can be compared without looking at the rest of the state.
 */
import type { StateSnapshot } from '../../../../shared/types/snapshot.ts';
import { signatureOf } from '../../../kit/drawing/json.ts';

/** A text of all that the warehouse shows, without countdowns, which change every second. */
export function warehouseSignature({ self, trade, warehouse }: StateSnapshot): string {
  const { id, mapId, inventory, equipment, coins, diamonds, activityGold, vehicle } = self;
  const { weight, maxWeight, capacity, level, paymentHold } = self;
  // A missing vehicle, trade or warehouse leaves undefined in its places, so the other values keep
  // their positions in the list.
  return signatureOf([
    ...[id, mapId, inventory, equipment, coins, diamonds, activityGold],
    ...[vehicle?.batteryId, vehicle?.premiumBatteryId, vehicle?.charging],
    ...[weight, maxWeight, capacity, level, paymentHold, trade?.phase],
    ...[warehouse?.revision, warehouse?.available, warehouse?.items, warehouse?.coins, warehouse?.diamonds],
    ...[warehouse?.capacity, warehouse?.weight, warehouse?.next, warehouse?.history],
  ]);
}

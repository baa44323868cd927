/*
 * Describes the barber as a frozen world object and works out what a haircut costs a player.
 */
import type { WorldObject } from '../types/world.ts';

export { RIG_HAIR_STYLES } from './rig-appearance.ts';

export const BARBER = Object.freeze<WorldObject>({
  id: 'barber',
  mapId: 'shelter',
  x: 9.5,
  y: 14.5,
  label: 'ช่างเจม · Barber',
  kind: 'service',
  service: 'barber',
  action: 'เปลี่ยนทรงผม / สีผม',
  npc: true,
  skinId: 'npc-25',
  facing: Math.PI / 4,
});

/** Price of a haircut in gold; the first is free. */
export const BARBER_PRICE = 100;

/**
 * Only an exact `true` means that the free cut is used; a missing field costs 0.
 */
export const barberPrice = (player: { barberFreeUsed?: unknown }): number =>
  player.barberFreeUsed === true ? BARBER_PRICE : 0;

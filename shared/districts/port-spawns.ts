import type { SpawnSlot } from '../types/world.ts';
import { EXPANSION_RUNTIME_ENABLED } from './expansion-release.ts';
import { assign } from '../kit/assign.ts';

/** Position on the rebuilt port by slot index, which is the enemy's saved identity. */
// prettier-ignore
export const PORT_SPAWN_LAYOUT: Readonly<Record<number, readonly [x: number, y: number]>> = Object.freeze({
  53: [12, 2.5], 54: [26, 2.5], 55: [3, 11.5], 56: [12, 11.5], 57: [21, 11.5], 58: [30, 11.5], 59: [39, 11.5],
  60: [12, 18.5], 61: [26, 18.5], 62: [40.5, 18.5], 71: [3, 25.5],
  88: [12, 25.5], 102: [21, 25.5], 107: [30, 25.5], 109: [39, 25.5],
  126: [40.5, 4], 127: [40.5, 33.5], 134: [12, 33.5], 135: [26, 33.5], 136: [1.5, 16.5], 137: [1.5, 33.5],
});

/** Two slots moved away from the road at the blockade. */
const WITH_EXPANSION: typeof PORT_SPAWN_LAYOUT = EXPANSION_RUNTIME_ENABLED ? { 71: [14, 23], 88: [17, 27] } : {};

export function redistributePortSpawns(spawns: readonly SpawnSlot[]): void {
  for (const [index, [x, y]] of Object.entries({ ...PORT_SPAWN_LAYOUT, ...WITH_EXPANSION })) {
    const slot = spawns[Number(index)];
    if (slot?.mapId !== 'port') throw new Error(`Port spawn identity changed: ${index}`);
    assign(slot, { x, y });
  }
}

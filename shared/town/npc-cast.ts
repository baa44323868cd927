import type { WorldObject } from '../types/world.ts';
import { assign } from '../kit/assign.ts';

/** Sprite of each service NPC, by the id of its object. */
export const NPC_SERVICE_SKINS: Readonly<Record<string, string>> = Object.freeze({
  medic: 'npc-28',
  inn: 'npc-41',
  restaurant: 'npc-32',
  shop: 'npc-31',
  pharmacy: 'npc-36',
  workshop: 'npc-23',
  warehouse: 'npc-27',
  training: 'npc-39',
});

/** The coach has his own pictures in the training yard's art. */
const CAST = Object.entries(NPC_SERVICE_SKINS).filter(([role]) => role !== 'training');

/** Sprites that the common NPC catalogue must contain. */
export const GAME_NPC_SKINS: readonly string[] = Object.freeze([
  ...CAST.map(([, skin]) => skin),
  'npc-43',
  'npc-13',
  'npc-22',
]);

export function assignGameNpcCast(objects: readonly WorldObject[]): void {
  for (const [role, skinId] of CAST) {
    const npc = objects.find(({ id }) => id === role);
    if (!npc) throw new Error(`Missing NPC role: ${role}`);
    assign(npc, { npc: true, skinId, facing: Math.PI / 4 });
  }
}

import { resolveEquipmentVisuals } from '../../../shared/combat/equipment-visuals.ts';
import { FASHIONS, visibleEquipment } from '../../../shared/items/customization.ts';
import { ITEMS } from '../../../shared/items/rules.ts';
import type { PlayerActor } from '../../../shared/types/actors.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import type { CharacterView } from '../../renderer/surface.ts';

const isOwnRecord = (player: PlayerActor | SelfState): player is SelfState =>
  'inventory' in player && 'equipment' in player;

/**
 * The player as a painter draws them, standing still. One's own record says what is worn by the ids of units in the bag;
 * others come with their looks, and stay the record that they are.
 */
export function equipmentPreviewEntity(player: PlayerActor | SelfState): CharacterView {
  if (!isOwnRecord(player)) return player;
  return {
    ...player,
    look: visibleEquipment(player, ITEMS),
    equipmentVisuals: resolveEquipmentVisuals(player, ITEMS, FASHIONS),
    walking: false,
    action: undefined,
    fishing: undefined,
  };
}

import { resolveEquipmentVisuals } from '../../../shared/combat/equipment-visuals.ts';
import { FASHIONS, visibleEquipment } from '../../../shared/items/customization.ts';
import { ITEMS } from '../../../shared/items/rules.ts';
import type { PlayerActor } from '../../../shared/types/actors.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import type { CharacterView } from '../../renderer/surface.ts';

const isOwnRecord = (player: PlayerActor | SelfState): player is SelfState =>
  'inventory' in player && 'equipment' in player;

/**
 * A standing figure of a player for painters. The own player's record lists worn items by their ids in the bag; records
 * of others contain their looks and are used unchanged.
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
    resting: undefined,
    training: undefined,
  };
}

import { FASHIONS } from '../../../shared/items/customization.ts';
import { entriesOf } from '../../../shared/kit/entries.ts';
import { own } from '../../../shared/kit/own.ts';
import type { EquipmentVisual, EquipmentVisuals } from '../../../shared/types/appearance.ts';
import type { EquipmentKind } from '../../../shared/types/item.ts';
import type { CharacterView } from '../../renderer/surface.ts';
import { firstThreeVisualEntity } from '../wearables/first-three-avatar.ts';

/** A worn item with art for some pose. */
export interface Fitted {
  slot: EquipmentKind;
  /** Drawing order; below 0 is behind the body. */
  z: number;
}

export type Chosen<Part extends Fitted> = Part & { id: string; color: string | undefined };

/** Possible names of an item's art. A samurai piece falls back to the garment whose cut it has. */
function namesOf({ materialId, variant, artId, type = '', cosmetic }: EquipmentVisual): unknown[] {
  /** Fashion has no art of its own here and uses that of gear with the same cut. */
  const fashion = cosmetic ? own(FASHIONS, type) : undefined;
  return [materialId, variant ?? fashion?.sprite ?? artId ?? type];
}

/** The worn items that have art, in drawing order. */
export function restSelections<Part extends Fitted>(
  entity: CharacterView,
  { parts }: { parts: Readonly<Record<string, Part>> },
): Chosen<Part>[] {
  const { equipmentVisuals, look, appearance } = entity;
  const worn: EquipmentVisuals = {
    ...((equipmentVisuals ?? look) as EquipmentVisuals | undefined),
    ...firstThreeVisualEntity(entity)?.equipmentVisuals,
  };
  const chosen: Chosen<Part>[] = [];
  const take = (slot: EquipmentKind, names: readonly unknown[], color: string | undefined): void => {
    const id = names.find((name) => own(parts, name)?.slot === slot) as string | undefined;
    if (id) chosen.push({ ...parts[id]!, id, color });
  };
  for (const [slot, item] of entriesOf(worn)) if (item) take(slot, namesOf(item), item.color);
  if (!chosen.some(({ slot }) => slot === 'pants')) take('pants', [appearance?.parts?.pants], appearance?.pants);
  return chosen.sort((a, b) => a.z - b.z);
}

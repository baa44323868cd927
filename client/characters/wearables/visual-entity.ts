/*
 * Turns a character into one that wears only pieces with art, renamed to the art that draws them.
 * Gear is looked up slot by slot, and what remains is joined with a body and a reduced look. That
 * part is cached by the gear record, while the action and the entity's other fields are taken anew
 * on each call. The check for complete art takes the same path and compares its outcome with the
 * gear.
 */
import { SAKURA_ITEMS } from '../../../shared/dungeon/samurai-dungeon.ts';
import { FASHIONS } from '../../../shared/items/customization.ts';
import { entriesOf, keysOf } from '../../../shared/kit/entries.ts';
import { own } from '../../../shared/kit/own.ts';
import type { Appearance, Avatar, EquipmentVisual, EquipmentVisuals } from '../../../shared/types/appearance.ts';
import type { EquipmentKind } from '../../../shared/types/item.ts';
import { SAKURA_FIT_TEMPLATES } from '../sakura/sakura-fit-templates.ts';
import type { Wearer } from './catalog.ts';
import { CARGO_PANTS, RELEASED_SLOTS } from './released-slots.ts';

/** A character with only those worn items that have art, under the names of that art. */
export type WearableVisual<Entity extends Wearer = Wearer> = Entity & {
  equipmentVisuals: EquipmentVisuals;
  appearance: Appearance;
  avatar: Avatar;
};

function drawnAs(slot: EquipmentKind, item: EquipmentVisual): EquipmentVisual | undefined {
  const { cosmetic, type = '' } = item;
  const fashion = cosmetic ? own(FASHIONS, type) : undefined;
  const art = fashion?.slot === slot ? fashion.sprite : (item.artId ?? type);
  const template = own(SAKURA_FIT_TEMPLATES, art);
  // The template gives the shape and `materialId` the cloth, so the item's own colour is dropped.
  if (template && own(SAKURA_ITEMS, art)?.kind === slot)
    return { ...item, artId: template, materialId: art, color: undefined };
  if (own(RELEASED_SLOTS, art) !== slot) return undefined;
  if (slot === 'pants') return { ...item, artId: CARGO_PANTS, variant: art };
  return slot === 'weapon' ? { ...item, artId: art, type: art } : { ...item, artId: art };
}

type Shown = Pick<WearableVisual, 'equipmentVisuals' | 'appearance' | 'avatar'>;

function shownOf(worn: EquipmentVisuals, appearance?: Appearance, avatar?: Avatar): Shown | undefined {
  const equipmentVisuals: EquipmentVisuals = {};
  for (const [slot, item] of entriesOf(worn)) {
    const drawn = item && drawnAs(slot, item);
    if (drawn) equipmentVisuals[slot] = drawn;
  }
  const cargo = appearance?.parts?.pants === CARGO_PANTS;
  if (!cargo && !Object.keys(equipmentVisuals).length) return undefined;
  const skin = appearance?.gender === 'female' ? 'female-01' : 'male-02';
  // Worn trousers with art replace the cargo trousers of the look. Its other parts are dropped
  // either way.
  const parts = cargo && !equipmentVisuals.pants ? { pants: CARGO_PANTS } : undefined;
  return {
    equipmentVisuals,
    avatar: { ...avatar, skin },
    appearance: { ...appearance, skinId: skin, hair: undefined, parts },
  };
}

const NOTHING: EquipmentVisuals = {};
/**
 * Characters without gear share the key `NOTHING`, which holds one entry, so two of them with
 * different looks keep replacing each other's result.
 */
const seen = new WeakMap<EquipmentVisuals, { appearance?: Appearance; avatar?: Avatar; shown: Shown | undefined }>();

/**
 * Undefined if nothing that is worn has art. Called in every frame, so the result is kept until gear or look is another
 * record.
 */
export function firstThreeVisualEntity<Entity extends Wearer>(entity: Entity): WearableVisual<Entity> | undefined {
  const { look, appearance, avatar, action } = entity;
  const worn = entity.equipmentVisuals ?? (look as EquipmentVisuals | undefined) ?? NOTHING;
  let known = seen.get(worn);
  // Records are compared by identity: gear or look edited in place keeps its old result.
  if (!known || known.appearance !== appearance || known.avatar !== avatar)
    seen.set(worn, (known = { appearance, avatar, shown: shownOf(worn, appearance, avatar) }));
  const { shown } = known;
  if (!shown) return undefined;
  // With a weapon other than the restored pistol, a reload is hidden and the character has no
  // action.
  const reloads = action?.type !== 'reload' || shown.equipmentVisuals.weapon?.artId === 'restoredPistol';
  return { ...entity, ...shown, action: reloads ? action : undefined };
}

/** Whether all worn items have art. If not, another painter is needed to show them all. */
export function isWhollyDrawn(entity: Wearer): boolean {
  const drawn = firstThreeVisualEntity(entity)?.equipmentVisuals;
  const worn = entity.equipmentVisuals ?? (entity.look as EquipmentVisuals | undefined) ?? NOTHING;
  // Empty slots do not count. Without a drawn piece or cargo trousers the answer is false, even if
  // nothing is worn.
  return !!drawn && keysOf(worn).every((slot) => !worn[slot] || drawn[slot]);
}

/*
 * Sorts a character's gear into samurai pieces, other clothes and a weapon, and decides whether
 * the mixture can be drawn at all. One unsuitable item refuses the whole character, so no loadout
 * silently leaves out something that is worn.
 */
import { SAKURA_ITEMS } from '../../../shared/dungeon/samurai-dungeon.ts';
import { own } from '../../../shared/kit/own.ts';
import type { EquipmentVisuals } from '../../../shared/types/appearance.ts';
import type { CharacterView } from '../../renderer/surface.ts';
import { blank, copyOf, lay, type Layer, mirrored } from '../../rig-rework-v1/pixels/layer.ts';
import { colorSignature } from '../appearance-colors.ts';
import { perLook } from '../per-look.ts';
import { canvasOf, layerOf } from '../picture-layers.ts';
import { type Clip, type Moment, MomentPainter, type PosedFrame, samuraiMoment } from '../samurai/moment-painter.ts';
import { SamuraiDressedPainter } from '../samurai/sakura-dressed-avatar.ts';
import type { SakuraLoadout } from '../samurai/sakura-loadout.ts';
import type { ComposedFrame, ResolvedLayer, WearableClip } from '../wearables/catalog.ts';
import type { FirstThreePainter } from '../wearables/first-three-avatar.ts';
import { rigPlayback, selectionsFor } from '../wearables/first-three-equipment.ts';
import { CARGO_PANTS } from '../wearables/released-slots.ts';
import { firstThreeVisualEntity, type WearableVisual } from '../wearables/visual-entity.ts';
import { paintShell } from './native-shell.ts';
import { SAKURA_FIT_TEMPLATES } from './sakura-fit-templates.ts';
import { KATANA_CLIPS, type SakuraKatanaPainter } from './sakura-katana-avatar.ts';
import { SakuraRigidOutfit } from './sakura-rigid-outfit.ts';

/**
 * Players in pieces of the samurai set, mixed with ordinary clothes as they like. With the katana they move as the samurai
 * does; with any other weapon the plates are put on the movements of that weapon.
 */

export const WEAPONS: readonly string[] = [
  'khomFaek',
  'crowbar',
  'reinforcedCrowbar',
  'nailedBat',
  'restoredBaton',
  'kitchenKnife',
  'surgicalKnife',
  'restoredPistol',
  'sakuraKatana',
];
const KATANA = 'sakuraKatana';
const UNARMED = 'unarmed';

export const sakuraWeaponLoadout = perLook((entity: CharacterView): SakuraLoadout | undefined => {
  const { equipmentVisuals, look, appearance = {}, avatar } = entity;
  const gear = (equipmentVisuals ?? look ?? {}) as EquipmentVisuals;
  const weapon = gear.weapon?.artId ?? gear.weapon?.type;
  // Empty hands pass, and so does a weapon with neither `artId` nor `type`; `weapon` is then
  // undefined in the result.
  if (weapon && !WEAPONS.includes(weapon)) return undefined;
  const selected: { slot: string; id: string }[] = [];
  const other: EquipmentVisuals = {};
  for (const [slot, item] of Object.entries(gear)) {
    if (!item || slot === 'weapon') continue;
    const id = item.artId ?? item.type ?? '';
    // The keys of the fit templates decide what belongs to the set.
    if (own(SAKURA_FIT_TEMPLATES, id)) {
      // Each template id needs an entry in `SAKURA_ITEMS`, or this line throws. A piece in a slot
      // other than its kind is refused.
      if (SAKURA_ITEMS[id]!.kind !== slot) return undefined;
      selected.push({ slot, id });
    } else {
      // Each item is tried by itself, in an entity that wears nothing else, so the answer concerns
      // this item and slot alone.
      if (!firstThreeVisualEntity({ equipmentVisuals: { [slot]: item } })?.equipmentVisuals[slot]) return undefined;
      other[slot] = item;
    }
  }
  // Without any piece of the set, a character still qualifies through a `sakura` body or the
  // katana. Somebody with a crowbar, ordinary clothes and another body gets undefined.
  if (!selected.length && avatar?.body !== 'sakura' && weapon !== KATANA) return undefined;
  const skin = appearance.gender === 'female' ? 'female-01' : 'male-02';
  return { skin, selected, other, appearance, weapon };
});

/*
 * Turns a player's gear into a loadout and draws it in one of two ways. With the katana, whole
 * frames come from `SamuraiDressedPainter`. With any other weapon, the wearables compose a clothed
 * frame, then `armour` lays plates or a shell over it and draws the held things once more on top.
 * For those weapons `momentOf`, `clipsOf` and `make` find their clips through `clipOf`, so that
 * action names and frame numbers agree.
 */
import { SAKURA_ITEMS } from '../../../shared/dungeon/samurai-dungeon.ts';
import { MEASURED_WEAPONS } from '../../../shared/items/held-things.ts';
import { entriesOf } from '../../../shared/kit/entries.ts';
import { own } from '../../../shared/kit/own.ts';
import type { EquipmentVisuals } from '../../../shared/types/appearance.ts';
import type { EquipmentKind } from '../../../shared/types/item.ts';
import type { CharacterView } from '../../renderer/surface.ts';
import { blank, lay, type Layer, mirrored } from '../../pixels/layer.ts';
import { colorSignature } from '../appearance-colors.ts';
import { perLook } from '../per-look.ts';
import { canvasOf, layerOf } from '../picture-layers.ts';
import { type Clip, type Moment, MomentPainter, type PosedFrame } from '../sakura/moment-painter.ts';
import { SamuraiDressedPainter } from './sakura-dressed-avatar.ts';
import type { SakuraLoadout } from './sakura-loadout.ts';
import type { ComposedFrame, ResolvedLayer, WearableClip } from '../wearables/catalog.ts';
import type { FirstThreePainter } from '../wearables/first-three-avatar.ts';
import { rigPlayback, selectionsFor } from '../wearables/first-three-equipment.ts';
import { CARGO_PANTS } from '../wearables/released-slots.ts';
import { firstThreeVisualEntity, type WearableVisual } from '../wearables/visual-entity.ts';
import { paintShell } from './native-shell.ts';
import { isPlated } from '../sakura/sakura-battle-outfit.ts';
import { SAKURA_FIT_TEMPLATES } from '../sakura/sakura-fit-templates.ts';
import type { SakuraKatanaPainter } from '../sakura/sakura-katana-avatar.ts';
import { SakuraRigidOutfit } from './sakura-rigid-outfit.ts';

/**
 * Draws players who combine pieces of the samurai set with ordinary clothes. With the katana they have the samurai's
 * poses; with any other weapon the plates are drawn on the poses for that weapon.
 */

export const WEAPONS: readonly string[] = Object.keys(MEASURED_WEAPONS);
const KATANA = 'sakuraKatana';
const UNARMED = 'unarmed';

/**
 * Undefined refuses the whole look: one unknown weapon or one item that doesn't fit is enough, and
 * no item is silently left out. Empty hands are accepted, and `weapon` then stays undefined.
 */
export const sakuraWeaponLoadout = perLook((entity: CharacterView): SakuraLoadout | undefined => {
  const { equipmentVisuals, look, appearance = {}, avatar } = entity;
  const gear = (equipmentVisuals ?? look ?? {}) as EquipmentVisuals;
  const weapon = gear.weapon?.artId ?? gear.weapon?.type;
  if (weapon && !WEAPONS.includes(weapon)) return undefined;
  const selected: { slot: EquipmentKind; id: string }[] = [];
  const other: EquipmentVisuals = {};
  for (const [slot, item] of entriesOf(gear)) {
    if (!item || slot === 'weapon') continue;
    const id = item.artId ?? item.type ?? '';
    if (own(SAKURA_FIT_TEMPLATES, id)) {
      // A samurai piece has to be in its own slot; a helmet worn as armour, for example, refuses
      // the look.
      if (SAKURA_ITEMS[id]!.kind !== slot) return undefined;
      selected.push({ slot, id });
    } else {
      // Each ordinary item is tried alone, and has to come back in its slot to count as drawable.
      if (!firstThreeVisualEntity({ equipmentVisuals: { [slot]: item } })?.equipmentVisuals[slot]) return undefined;
      other[slot] = item;
    }
  }
  // Wholly ordinary gear belongs here just for players with the `sakura` body or the katana.
  if (!selected.length && avatar?.body !== 'sakura' && weapon !== KATANA) return undefined;
  const skin = appearance.gender === 'female' ? 'female-01' : 'male-02';
  return { skin, selected, other, appearance, weapon };
});

/** Slots that `SakuraRigidOutfit` draws as stiff plates. Women's gloves are cloth. */
const PLATED: Readonly<Record<SakuraLoadout['skin'], readonly string[]>> = {
  'male-02': ['head', 'armor', 'bag', 'belt', 'arms', 'hands'],
  'female-01': ['head', 'armor', 'bag', 'belt', 'arms'],
};
/**
 * Layers with these roles are drawn again after the armour, which would otherwise cover them.
 */
const HELD = ['weapon', 'prop', 'fingers'];
/**
 * Worn on the hands, and brought back above the armour in the `shell` style alone.
 */
const ON_HANDS = ['scavengerGloves', 'nailBracers'];
/**
 * Where a frame is mirrored, the plates are chosen for the side that the art shows before
 * mirroring.
 */
const EAST: Readonly<Record<string, string>> = { west: 'east', 'north-west': 'north-east', 'south-west': 'south-east' };

/**
 * Either of the two flags leads to `shell`, even with no piece selected, so they have to be tested
 * first.
 */
const styleOf = ({ appearance, selected }: SakuraLoadout): 'plain' | 'plates' | 'shell' => {
  if (appearance.samuraiLoose || appearance.samuraiBattle) return 'shell';
  return selected.length ? 'plates' : 'plain';
};

export class SakuraWeaponLayerPainter extends MomentPainter<SakuraLoadout> {
  private readonly native: SakuraKatanaPainter;
  private readonly wearables: FirstThreePainter;
  private readonly katana: SamuraiDressedPainter;
  private readonly rigid: SakuraRigidOutfit;

  constructor(native: SakuraKatanaPainter, wearables: FirstThreePainter) {
    super();
    this.native = native;
    this.wearables = wearables;
    this.katana = new SamuraiDressedPainter(native, wearables, sakuraWeaponLoadout);
    this.rigid = new SakuraRigidOutfit(native.art);
  }

  /** Number of frames and duration (ms) of a movement, for callers that step through it. */
  clip(entity: CharacterView, action: string, direction: string): { length: number; duration: number } | undefined {
    const loadout = sakuraWeaponLoadout(entity);
    // Katana movements have a fixed length. Walking takes 1040 ms for 8 frames, which is 130 ms
    // each if they are spread evenly; an attack has no entry and gets 1000 ms.
    if (loadout?.weapon === KATANA)
      return { length: action === 'idle' ? 1 : 8, duration: { walk: 1040, idle: 1600 }[action] ?? 1000 };
    const clip = loadout && this.clipOf(loadout, action, direction);
    return clip && { length: clip.frames.length, duration: clip.duration };
  }

  private clipOf(
    { skin, weapon = UNARMED }: SakuraLoadout,
    action: string,
    direction: string,
  ): WearableClip | undefined {
    // Keys look like `unarmed/walk/south`; a loadout without a weapon uses the unarmed clips.
    return own(this.wearables.catalog.skins[skin]?.clips ?? {}, `${weapon}/${action}/${direction}`);
  }

  protected override loadoutOf(entity: CharacterView): SakuraLoadout | undefined {
    return sakuraWeaponLoadout(entity);
  }

  /**
   * Pieces and slots are sorted, so the order in which gear is listed makes no difference.
   * Whatever changes the drawing has to be part of this text, or two different looks would share a
   * signature.
   */
  protected override signatureOf({ skin, selected, other, weapon = '', appearance }: SakuraLoadout): string {
    const { parts = {}, samuraiLoose, samuraiBattle } = appearance;
    const pieces = selected.map(({ slot, id }) => `${slot}:${id}`).sort();
    const ordinary = Object.entries(other)
      .sort(([a], [b]) => (a < b ? -1 : 1))
      .map(([slot, item]) => [slot, item?.artId, item?.type, item?.color, item?.variant, !!item?.cosmetic]);
    const look = [colorSignature(appearance), JSON.stringify(parts), !!samuraiLoose, !!samuraiBattle];
    return [skin, pieces.join(), JSON.stringify(ordinary), weapon, ...look].join('|');
  }

  /** A katana attack would freeze halfway if some of its frames were missing. */
  protected override showsWhole({ weapon }: SakuraLoadout): boolean {
    return weapon === KATANA;
  }

  protected override momentOf(
    entity: CharacterView,
    loadout: SakuraLoadout,
    direction: string,
    time: number,
    now: number,
  ): Moment {
    if (loadout.weapon === KATANA) return super.momentOf(entity, loadout, direction, time, now);
    const { action: doing, walking } = entity;
    // The end is exclusive: an action from 1000 until 1600 still runs at 1599, but not at 1600.
    // Without `until` the end counts as 0, so the action doesn't run.
    const runs = doing && doing.at <= now && now < (doing.until ?? 0);
    const strikes = runs && (doing.type === 'attack' || doing.type === 'reload');
    // Actions other than attack and reload have no pose here and show as walking or standing.
    const action = strikes ? doing.type : walking ? 'walk' : 'idle';
    const clip = this.clipOf(loadout, action, direction);
    const fighter = { action: doing, equipmentVisuals: { weapon: { type: loadout.weapon ?? UNARMED } } };
    // Without a clip the index is 0, and `make` then returns no frame.
    return { action, index: clip ? rigPlayback(fighter, clip, time, now, direction) : 0 };
  }

  protected override clipsOf(loadout: SakuraLoadout, direction: string): readonly Clip[] {
    if (loadout.weapon === KATANA) return super.clipsOf(loadout, direction);
    // A missing clip counts as 0 frames.
    return ['walk', 'attack', 'reload'].map((action) => [
      action,
      this.clipOf(loadout, action, direction)?.frames.length ?? 0,
    ]);
  }

  protected override async make(
    loadout: SakuraLoadout,
    action: string,
    direction: string,
    index: number,
  ): Promise<PosedFrame | undefined> {
    if (loadout.weapon === KATANA) return this.katana.compose(loadout, action, direction, index);
    const visual = visualOf(loadout);
    // The wearables have to be prepared for this look before `compose` is called.
    if (!visual || !(await this.wearables.runtime?.prepare(visual))) return undefined;
    const length = this.clipOf(loadout, action, direction)?.frames.length;
    if (!length) return undefined;
    const style = styleOf(loadout);
    // Slots that the rigid outfit paints are taken out of the ordinary frame, or those pieces
    // would appear twice. Women's `hands` aren't listed, so their gloves stay in. Parts without a
    // `materialId` are kept in any case.
    const plates = style === 'plates' ? PLATED[loadout.skin] : [];
    const parts = Object.fromEntries(
      Object.entries(selectionsFor(visual)).filter(([slot, { materialId }]) => !materialId || !plates.includes(slot)),
    );
    const { skin, weapon: pose = UNARMED } = loadout;
    // An index beyond the clip holds its last frame: 9 becomes 7 in a clip of 8.
    const frame = Math.min(index, length - 1);
    const made = await this.wearables.compose({
      skin,
      pose,
      parts,
      appearance: visual.appearance,
      action,
      direction,
      frame,
    });
    if (!made.ready) return undefined;
    const { canvas, rig, source } = made;
    const stand = { bodyHeight: rig.bodyHeight, pivot: source.pivot };
    if (style === 'plain') return { image: canvas, ...stand };
    return { image: canvasOf(await this.armour(loadout, made, action, direction)), ...stand };
  }

  /** Adds the armour to a frame. Mirrored art is turned back for this, and mirrored again afterwards. */
  private async armour(
    loadout: SakuraLoadout,
    { canvas, source, layers }: ComposedFrame,
    action: string,
    direction: string,
  ): Promise<Layer> {
    // Turning twice restores the picture, so each way out of this method has to turn it once more.
    // The body is loaded from `source` and is not mirrored, so it needs no turning.
    const turned = (layer: Layer): Layer => (source.mirrorX ? mirrored(layer) : layer);
    const side = (source.mirrorX && EAST[direction]) || direction;
    const picture = turned(layerOf(canvas));
    const body = layerOf(await this.wearables.image(source.body));
    if (styleOf(loadout) === 'plates') {
      const trousers = source.parts[CARGO_PANTS];
      // The top of the trousers tells the rigid outfit where the waist is. Without them it assumes
      // 44 rows below the shoulders.
      const guide = trousers && (await this.flat(trousers.layers.map(({ path }) => path)));
      await this.rigid.paint(picture, loadout, side, body, guide);
      // Seen from behind, the weapon is in front of the plates only during an attack.
      if (side === 'north' && action !== 'attack') return turned(picture);
    } else {
      const { art } = this.native;
      const standing = art.at(loadout.skin, 'idle', side, 0);
      if (standing) await paintShell(art, picture, loadout, standing, body);
    }
    const isAbove = ({ role = '', partId }: ResolvedLayer): boolean =>
      HELD.includes(role) || (styleOf(loadout) === 'shell' && ON_HANDS.includes(partId));
    // `filter` keeps the order of the layers, so things in the hand cover each other as before.
    // The material is asked for by `side`, because the picture is still unmirrored.
    for (const layer of layers.filter(isAbove)) lay(picture, await this.material(layer, loadout, source.body, side));
    return turned(picture);
  }

  private async flat(paths: readonly string[]): Promise<Layer> {
    // Later paths are laid over earlier ones.
    const flat = blank();
    for (const path of paths) lay(flat, layerOf(await this.wearables.image(path)));
    return flat;
  }

  private async material(
    { path, materialId }: ResolvedLayer,
    { skin, appearance }: SakuraLoadout,
    body: string,
    direction: string,
  ): Promise<Layer> {
    const { sakuraBattle, sakuraFit } = this.wearables;
    const image = await this.wearables.image(path);
    // Without a material the image is used as it is. Plated pieces for battle are fitted to the
    // image of the body, the others by skin and direction.
    if (!materialId) return layerOf(image);
    return layerOf(
      appearance.samuraiBattle && isPlated(materialId)
        ? sakuraBattle.image(image, materialId, await this.wearables.image(body))
        : sakuraFit.image(image, materialId, skin, direction),
    );
  }
}

/**
 * The way back from a loadout to gear that the wearables understand. `sakuraWeaponLoadout` puts a
 * slot either in `other` or in `selected`, so the pieces don't overwrite ordinary items. Without a
 * weapon, the last spread adds nothing.
 */
function visualOf({ other, selected, weapon, appearance }: SakuraLoadout): WearableVisual | undefined {
  const pieces = selected.map(({ slot, id }) => [slot, { type: id, artId: id }]);
  return firstThreeVisualEntity({
    appearance,
    equipmentVisuals: {
      ...other,
      ...Object.fromEntries(pieces),
      ...(weapon && { weapon: { type: weapon, artId: weapon } }),
    },
  });
}

/*
 * Builds the figure of one look for one direction, and paints moments of it as pixels.
 * `buildNativeRig` loads the art, dresses an outfit, cuts the held weapon out of its sheet, and
 * has `assemble` join them into a rig with limbs at rest. `paintPose` then takes that rig with a
 * pose state, picks the pose, and draws on an easel that all calls share. The loading is
 * asynchronous and done once per rig, while painting is synchronous and needs nothing but the
 * finished rig and the state.
 */
import { EXPANSION_WEAPON_ACTIONS } from '../../shared/combat/expansion-weapon-actions.ts';
import { own } from '../../shared/kit/own.ts';
import type { Appearance } from '../../shared/types/appearance.ts';
import type { Direction } from '../renderer/directions.ts';
import { ART_PIXEL, type BodyPlan, type BodyPlans, RIG_DIRECTIONS, WEAPON_CELL } from './cells.ts';
import type { Vec2 } from './curve.ts';
import { pieceOf, type Sheet } from './dress.ts';
import type { Drawn, Piece } from './easel.ts';
import { Easel } from './easel.ts';
import type { ActiveEquipment, WeaponArt } from './equipment-art.ts';
import { expansionItem } from './expansion-items.ts';
import { FACINGS, type Side } from './facing.ts';
import type { LimbPose } from './limb.ts';
import { type NativeRig, paintNativePieces, paintSeatedNative, type RigPaintMeta } from './native-rig.ts';
import { dressOutfit, type Outfit, type SheetSource } from './outfit.ts';
import type { RigPoseState, SkinId } from './policy.ts';
import { specialPose } from './special-pose.ts';
import { generatedUnarmedPose, generatedWeaponPose, type HeldWeapon } from './weapon-pose.ts';

export interface KitRequest {
  skinId: SkinId;
  choices: Readonly<Record<string, string>>;
  direction: Direction;
  appearance?: Appearance;
}

export interface KitAssets extends SheetSource {
  json<T>(path: string): Promise<T>;
  registry(): Promise<ActiveEquipment>;
  sharedBuild<T>(key: string, build: () => Promise<T>): Promise<T>;
}

/** Two people of one look share one assembly; its eight sides are cut from it. */
export async function buildNativeRig(
  { skinId, choices, direction, appearance = {} }: KitRequest,
  assets: KitAssets,
): Promise<NativeRig> {
  const [registry, bodies] = await Promise.all([assets.registry(), assets.json<BodyPlans>('bodies.json')]);
  // The key leaves out `direction`, since `assemble` picks the side later. Anything else that
  // changes the outfit has to be in the key, or two looks would share one build.
  const outfit = await assets.sharedBuild(JSON.stringify([skinId, choices, appearance]), () =>
    dressOutfit(skinId, choices, appearance, registry, assets),
  );
  // Without art for the chosen weapon, `weapon` stays undefined, and `paintPose` falls back to the
  // unarmed pose.
  const art = own(registry.weapons, choices.weapon);
  const weapon = art && heldWeapon(choices.weapon!, art, direction, await assets.sheet(art.path));
  return assemble(outfit, bodies[skinId], direction, weapon);
}

/**
 * These are matched with the motion family, but `BOTH_HANDS` with the weapon's id; a match in
 * either makes it two-handed.
 */
const LONG_HOLD = new Set(['heavy', 'heavyBlade', 'spear', 'pole', 'glaive', 'rifle', 'crossbow', 'sword']);
const BOTH_HANDS = new Set(['restoredPistol', 'weapon-terminalCompact', 'weapon-civicServicePistol']);

function heldWeapon(id: string, art: WeaponArt, direction: Direction, sheet: Sheet): HeldWeapon & { piece: Piece } {
  const { width, height, gripX, gripY } = WEAPON_CELL;
  /** From the side a weapon is seen turned, so that hooks and edges show their depth. */
  const column = Math.abs(FACINGS[direction].forward) > 0.4 ? 1 : 0;
  const pixels = new Uint32Array(width * height);
  // The cells lie side by side in the sheet, so a cell has to be copied row by row: in column 1,
  // row 2 starts at 2 * sheet.width + width.
  for (let y = 0; y < height; y++)
    pixels.set(
      sheet.pixels.subarray(y * sheet.width + column * width, y * sheet.width + (column + 1) * width),
      y * width,
    );
  // Art points become offsets from the grip, scaled by `ART_PIXEL`, so the grip itself is [0, 0].
  const fromGrip = ([x, y]: Vec2): Vec2 => [(x - art.grip[0]) * ART_PIXEL, (y - art.grip[1]) * ART_PIXEL];
  // A listed `contact` wins, even if it is 0; otherwise expansion items get 0.5 and others 0.22.
  return {
    id,
    family: art.motionFamily,
    twoHand: LONG_HOLD.has(art.motionFamily) || BOTH_HANDS.has(id),
    expansion: expansionItem(id),
    contact: own(EXPANSION_WEAPON_ACTIONS, id)?.contact ?? (expansionItem(id) ? 0.5 : 0.22),
    tip: fromGrip(art.tip),
    ...(art.support && { support: fromGrip(art.support) }),
    piece: { width, height, jointX: gripX, jointY: gripY, pixels },
  };
}

/** Hands hang a little off the body. */
const HAND_OUT = 3;

function assemble(outfit: Outfit, plan: BodyPlan, direction: Direction, weapon: NativeRig['weapon']): NativeRig {
  // The same index is used for each piece, so the sheets' columns must follow the order of
  // `RIG_DIRECTIONS`.
  const column = RIG_DIRECTIONS.indexOf(direction);
  const { forward, depth, profile } = FACINGS[direction];
  const { neck, shoulder, hip } = plan.joints[direction];
  const hips: Vec2 = [96, 184 - plan.stand * ART_PIXEL];
  // Joints are measured from the hips in art pixels, and only here become frame positions.
  const at = ([x, y]: Vec2, dx = 0, dy = 0): Vec2 => [hips[0] + (x + dx) * ART_PIXEL, hips[1] + (y + dy) * ART_PIXEL];
  const hanging = (joint: Vec2, [upper, lower]: readonly [number, number], out = 0): LimbPose => ({
    S: at(joint),
    E: at(joint, out * 0.3, upper),
    H: at(joint, out, upper + lower),
  });
  const both = <T>(make: (side: Side) => T): Record<Side, T> => ({ l: make('l'), r: make('r') });
  // Divided by `ART_PIXEL` because `at` multiplies by it again: with a positive `depth` the left
  // hand ends 3 pixels to the left, and the elbow 0.9. A negative `depth` swaps the sides; in
  // profile both hands shift the same way.
  const out = (side: Side): number =>
    profile ? forward * 1.5 : (side === 'l' ? -1 : 1) * Math.sign(depth) * (HAND_OUT / ART_PIXEL);
  return {
    direction,
    trunk: pieceOf(outfit.trunk, 'trunk', column),
    head: pieceOf(outfit.head, 'head', column),
    ...(outfit.back && { back: pieceOf(outfit.back, 'back', column) }),
    arm: both((side) => pieceOf(outfit.arm[side], 'arm', column)),
    hand: both((side) => pieceOf(outfit.hand[side], 'hand', column)),
    leg: pieceOf(outfit.leg, 'leg', column),
    foot: pieceOf(outfit.foot, 'foot', column),
    hips,
    neck: at(neck),
    arms: both((side) => hanging(shoulder[side], plan.arm, out(side))),
    legs: both((side) => hanging(hip[side], plan.leg)),
    lengths: plan,
    weapon,
  };
}

/**
 * Shared by all figures. `paintPose` never awaits between painting and `finish`, so two figures
 * can't mix on it.
 */
const easel = new Easel();

/** One moment of a figure as pixels, with what it tells of itself. */
export function paintPose(rig: NativeRig, state: RigPoseState): { drawn: Drawn; meta: RigPaintMeta } {
  const { direction, arms, weapon } = rig;
  // Sitting takes precedence over a special pose. A special pose hides the weapon in a copy, as
  // the rig is used again for other moments.
  const meta =
    state.sit > 0
      ? paintSeatedNative(easel, rig, state)
      : paintNativePieces(
          easel,
          state.special ? { ...rig, weapon: undefined } : rig,
          state,
          state.special
            ? specialPose(rig, state)
            : weapon
              ? generatedWeaponPose(weapon, arms, direction, state)
              : generatedUnarmedPose(arms, direction, state),
        );
  return { drawn: easel.finish(), meta };
}

// Only while the generated body is switched off.
import type { Direction } from '../../renderer/directions.ts';
import type { Vec2 } from '../../pixels/curve.ts';
import { FACINGS, type Side, SIDES } from '../../renderer/facing.ts';
import { armPartOf } from '../native/arm-view.ts';
import { nativePieces } from '../native/native-pieces.ts';
import { ontoBone } from '../../pixels/affine.ts';
import {
  alphaOf,
  blank,
  blueOf,
  type Box,
  bounds,
  clearBox,
  copyOf,
  drawThrough,
  FRAME,
  greenOf,
  lay,
  type Layer,
  redOf,
  repaint,
  rowsOf,
  stretch,
} from '../../pixels/layer.ts';
import { SET_PIECE } from '../expansion-items.ts';
import { legAxis, type PartName, REST, type RigPartKit } from './part-kit.ts';
import { SAMURAI_CLOTH_IDS } from './samurai-clothes.ts';
import type { Choices } from '../equipment-art.ts';

/**
 * Puts clothes that exist only as separate parts together to a whole figure. It keeps track of the limbs, so that they
 * needn't be guessed when the figure is cut for posing.
 */

type Arms<T> = Record<'la' | 'ra', T>;
type Legs<T> = Record<'ll' | 'rl', T>;
/**
 * Ordered from the trunk outwards: upper arm, forearm, hand, or thigh, shin, foot.
 */
type Segments = readonly [Layer, Layer, Layer];

export interface RegisteredRig {
  /** The whole figure. */
  reference: Layer;
  /**
   * Trunk and head without the arms. In registeredOutfit, it also contains the top of the legs.
   */
  body: Layer;
  arms: Arms<Layer>;
  legs: Layer;
  profile: boolean;
  right: boolean;
  /**
   * The segments and leg parts are set by registeredOutfit alone; registeredExpansion knows limbs
   * just as whole pictures.
   */
  armParts?: Arms<Segments>;
  legParts?: Legs<Layer>;
  legSegments?: Legs<Segments>;
}

export const wearsSamuraiCloth = (choices: Choices): boolean =>
  Object.values(choices).some((id) => SAMURAI_CLOTH_IDS.has(id));

/**
 * The limbs of a figure whose clothes can't be told apart in a single picture. `baseline` is the figure without the
 * pieces of equipment sets.
 */
export function registeredRig(
  kit: RigPartKit,
  choices: Choices,
  direction: Direction,
  baseline: Layer,
  hint: Layer,
  sourceHeight: number,
): RegisteredRig | undefined {
  // Equipment sets come first, even if samurai clothes are worn too, since `baseline` already
  // shows those.
  if (Object.values(choices).some((id) => SET_PIECE.test(id)))
    return registeredExpansion(kit, baseline, hint, direction, sourceHeight);
  // A samurai helmet alone doesn't need tracked limbs. The result is then undefined, and cutFigure
  // puts the helmet on the picture.
  const { head, ...clothes } = choices;
  return wearsSamuraiCloth(clothes) ? registeredOutfit(kit, direction, { selected: choices }) : undefined;
}

/**
 * Brings the arms together in profile. The resting shoulders at columns 77 and 115 move to 83 and
 * 99 in the east, and to 93 and 109 in the west, so 38 columns between them become 16.
 */
const ARM_SHIFT: Partial<Record<Direction, Record<Side, number>>> = { east: { l: 6, r: -16 }, west: { l: 16, r: -6 } };
/**
 * Moves the resting ankles from columns 87 and 106 to 94 and 98, close to the frame's middle at
 * 96.
 */
const LEG_SHIFT: Record<Side, number> = { l: 7, r: -8 };
const LEG_TOP = 116;

/**
 * Light colours without a strong tint. Red 220, green 210, blue 190 passes; 240, 200, 170 doesn't,
 * because red and green are 40 apart. Empty pixels fail the first test and stay empty.
 */
function isPale(color: number): boolean {
  const red = redOf(color);
  const green = greenOf(color);
  const blue = blueOf(color);
  return red > 170 && green > 160 && blue > 130 && Math.abs(red - green) < 35 && Math.abs(green - blue) < 60;
}

/**
 * Works on a copy, because the kit keeps its own sleeve.
 */
const withoutShirt = (sleeve: Layer): Layer => repaint(copyOf(sleeve), (color) => (isPale(color) ? 0 : color));

/**
 * Later parts cover earlier ones. The result is a new layer, so the parts themselves stay
 * unchanged.
 */
const drawn = (parts: readonly Layer[]): Layer => parts.reduce((all, part) => lay(all, part), blank());

/** `selected` tells whether sleeves belong only to the undershirt, which is then removed from the arms. */
export function registeredOutfit(
  kit: RigPartKit,
  direction: Direction,
  { selected }: { selected?: Choices } = {},
): RegisteredRig {
  const { profile } = FACINGS[direction];
  // Without `selected`, as when buildParts makes the baseline, nothing is removed from the
  // sleeves. Samurai arm pieces protect the forearms, but the upper arms are still cleared if no
  // armour is worn.
  const bareArms = selected && !selected.armor;
  const bareForearms = bareArms && selected.arms !== 'sakuraArms';

  const arm = (side: Side): Segments => {
    const piece = (name: 'u' | 'f' | 'h', bare?: boolean): Layer => {
      const part = kit[`${side}${name}`];
      return lay(blank(), bare ? withoutShirt(part) : part, ARM_SHIFT[direction]?.[side] ?? 0);
    };
    return [piece('u', bareArms), piece('f', bareForearms), piece('h')];
  };
  const leg = (side: Side): Segments => {
    const shift = profile ? LEG_SHIFT[side] : 0;
    const piece = (name: 't' | 's' | 'p'): Layer => lay(blank(), kit[`${side}${name}`], shift);
    const foot = piece('p');
    const ankle = kit[`${side}p`].rigAnkleX;
    // The ankle's column has to move with the pixels: in profile, 87 on the left leg becomes 94.
    // The comparison with undefined keeps a column of 0 valid.
    if (ankle !== undefined) foot.rigAnkleX = ankle + shift;
    return reachingHips([piece('t'), piece('s'), foot]);
  };

  const armParts = { la: arm('l'), ra: arm('r') };
  const legSegments = { ll: leg('l'), rl: leg('r') };
  const arms = { la: drawn(armParts.la), ra: drawn(armParts.ra) };
  const legParts = { ll: drawn(legSegments.ll), rl: drawn(legSegments.rl) };
  const legs = drawn([legParts.ll, legParts.rl]);
  // The top of the legs lies beneath pelvis and torso, so it shows through where short clothes
  // leave the hips open.
  const body = drawn([rowsOf(legs, 0, 137), kit.pelvis, kit.torso, kit.head]);
  // In the east, the right arm is the far one and goes behind the body. In other directions, the
  // left arm is drawn first.
  const [behind, before] = direction === 'east' ? [arms.ra, arms.la] : [arms.la, arms.ra];
  return {
    reference: drawn([legs, behind, body, before]),
    body,
    arms,
    legs,
    profile,
    right: direction === 'east',
    armParts,
    legParts,
    legSegments,
  };
}

/** Below short armour, legs begin too low. Stretches their topmost rows up to the hips. */
function reachingHips([thigh, shin, foot]: Segments): Segments {
  // Searches rows 116 to 144 for the highest pixel of the leg. If there is none, the fallback
  // equals LEG_TOP and the leg is returned unchanged.
  const top = bounds(drawn([thigh, shin, foot]), [0, LEG_TOP, FRAME, 29])?.[1] ?? LEG_TOP;
  if (top === LEG_TOP) return [thigh, shin, foot];
  const whole = drawn([thigh, shin, foot]);
  // If the leg begins at row 122, rows 122 to 124 are stretched over rows 116 to 121. They are
  // read from `whole`, a separate layer, so drawing into the thigh can't disturb its source. The
  // foot is passed on as the same object and keeps its `rigAnkleX`.
  return [stretch(thigh, whole, [0, top, FRAME, 3], [0, LEG_TOP, FRAME, top - LEG_TOP]), shin, foot];
}

const HALVES: Record<Side, Box> = { l: [0, 170, 96, 22], r: [96, 170, 96, 22] };

/** Cuts a dressed figure into limbs, and places the pieces of an equipment set on them. */
export function registeredExpansion(
  kit: RigPartKit,
  baseline: Layer,
  hint: Layer,
  direction: Direction,
  sourceHeight: number,
): RegisteredRig {
  // Without registered limbs as an argument, the baseline is divided by means of the bare body.
  const { parts, armModels, armView, profile } = nativePieces(baseline, hint, direction, sourceHeight);
  /** Seen from behind, arms are on the other side of the picture. */
  const crossed = armPartOf(armView, 'l') === 'ra';
  const pieces = kit.expansionLayers ?? {};
  const body = copyOf(parts.body);
  // Rows 0 to 48 are the head's region in `split`. They are emptied first, so that nothing of the
  // old head shows around the new one.
  if (pieces.helmet) lay(clearBox(body, [0, 0, FRAME, 49]), kit.head);
  for (const name of ['torso', 'pelvis', 'belt']) if (pieces[name]) lay(body, pieces[name]);

  const legs = drawn([parts.ll, parts.rl]);
  for (const side of SIDES) {
    // In profile, both sides are measured on the same leg, so both pieces land on it: with a
    // middle of 96, the left piece moves by 9 and the right by -10. If no pixel is found, the
    // resting axis gives a shift of 0.
    const axis = legMiddle(profile ? parts.rl : parts[`${side}l`]) ?? legAxis(side);
    const shift = Math.round(axis - legAxis(side));
    for (const name of ['t', 's', 'p'] as const) {
      const piece = pieces[`${side}${name}`];
      if (!piece) continue;
      // Removes the old shoe, from the front just on this side's half. This also clears what the
      // shin piece laid from row 170 down, so the foot piece must cover those rows itself.
      if (name === 'p') clearBox(legs, profile ? [0, 170, FRAME, 22] : HALVES[side]);
      lay(legs, piece, shift);
    }
  }

  const arms = { la: copyOf(parts.la), ra: copyOf(parts.ra) };
  for (const side of SIDES) {
    const names = (['u', 'f', 'h'] as const).map((name): PartName => `${side}${name}`);
    if (!names.some((name) => pieces[name])) continue;
    // With `crossed`, the left side takes the model of `ra` and the right that of `la`; otherwise
    // each takes its own.
    const own = armModels[crossed === (side === 'l') ? 'ra' : 'la'];
    const larger = armModels.la.count > armModels.ra.count ? 'la' : 'ra';
    // In profile, or if this arm has a count of 0, the arm with the higher count lends its
    // position. On a tie, that is `ra`.
    const model = profile || !own.count ? armModels[larger] : own;
    const arm = own.count ? arms[`${side}a`] : copyOf(parts[larger]);
    sleeve(
      arm,
      side,
      names.map((name) => pieces[name]),
      model,
    );
    arms[`${side}a`] = arm;
    const shoulder: Box = [Math.round(model.S[0] - 6), Math.round(model.S[1] - 5), 12, 10];
    // Copies the shoulder from the arm onto the body at the same place and size. The body is drawn
    // over the left arm, and would otherwise hide the new sleeve's upper end.
    stretch(body, arm, shoulder, shoulder);
  }
  return {
    reference: drawn([legs, arms.la, body, arms.ra]),
    body,
    arms,
    legs,
    profile,
    right: direction === 'east',
  };
}

function sleeve(
  arm: Layer,
  side: Side,
  [upper, fore, hand]: readonly (Layer | undefined)[],
  { S, E, H }: { S: Vec2; E: Vec2; H: Vec2 },
): void {
  const rest = REST[side];
  // Clears the old hand before anything is drawn, from 4 rows above the hand's point. Done later,
  // it would cut off the end of the new forearm.
  if (hand) clearBox(arm, [0, Math.round(H[1] - 4), FRAME, FRAME]);
  if (upper) drawThrough(arm, upper, ontoBone(rest.shoulder, rest.elbow, S, E));
  if (fore) drawThrough(arm, fore, ontoBone(rest.elbow, rest.hand, E, H));
  // The hand is moved but not turned. With H at 80.4, 108.2 and the left hand resting at 75, 111,
  // it moves 5 columns right and 3 rows up.
  if (hand) lay(arm, hand, Math.round(H[0] - rest.hand[0]), Math.round(H[1] - rest.hand[1]));
}

/** The mean column of a leg just under the hips. */
function legMiddle({ pixels }: Layer): number | undefined {
  let [sum, count] = [0, 0];
  // Covers rows 136 to 143. Wide rows count for more, since each visible pixel adds its column
  // once.
  for (let i = 136 * FRAME; i < 144 * FRAME; i++)
    if (alphaOf(pixels[i]!)) {
      sum += i % FRAME;
      count++;
    }
  return count ? sum / count : undefined;
}

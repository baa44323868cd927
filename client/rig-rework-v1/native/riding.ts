/*
 * Paints a character on a scooter or board and returns the metadata of that drawing. Places
 * relative to the body are projected into frame points for the current direction, the trunk is
 * tilted about the hips, and both arms are solved towards the grips before anything is drawn.
 * Painting then runs from back to front, so the order of the calls decides what covers what. Only
 * the scooter bends the legs.
 */
import { armBend, FACINGS, rigProjection, type Side } from '../../renderer/facing.ts';
import type { CharacterView } from '../../renderer/surface.ts';
import type { LimbPose } from '../limb.ts';
import { drawExpansionShield } from '../equipment/expansion-drawing.ts';
import { mapped, pinned, rotated, STILL } from '../../pixels/affine.ts';
import { showsBehind, solveNativeArm } from './arm-pose.ts';
import { type Easel, PART, type PartId } from './easel.ts';
import { type RigPaintMeta, selectionsOf } from './meta.ts';
import type { NativeRig } from './model.ts';
import { paintNativeArm, posed } from './paint-limbs.ts';
import type { Piece } from './piece.ts';
import { paintBentLeg } from './seated.ts';

/**
 * Somebody in the saddle of a scooter, or upright on a board. Points are those of a body that faces the viewer, with how
 * far they lie ahead of it; vehicles are drawn to the same measure.
 */

/** The row that rests on a saddle. */
export const SADDLE = 122;

/**
 * The keys are also what `isRiding` tests, so a new vehicle needs an entry both here and in
 * `LEAN`.
 */
const GRIPS = { scooter: { beside: 17, y: SADDLE - 27, ahead: 51 }, board: { beside: 17, y: 106, ahead: 48 } };
const LEAN = { scooter: 0.1, board: 0.06 };
const KNEES = { beside: 9, y: 131, ahead: 27 };
const FEET = { beside: 6, y: SADDLE + 43, ahead: 21 };

type Riding = NonNullable<CharacterView['riding']>;

/**
 * Accepts own keys only, so an inherited name such as `toString` does not count as a vehicle.
 */
export const isRiding = (special: string | undefined): special is Riding =>
  special !== undefined && Object.hasOwn(GRIPS, special);

interface Place {
  beside: number;
  y: number;
  ahead: number;
}

export function paintRidingNative(easel: Easel, rig: NativeRig, riding: Riding): RigPaintMeta {
  const { direction, armModels, armView, legModels, footwearSelection, sourceHeight } = rig;
  const { forward, rear } = FACINGS[direction];
  const { near, far } = armView;
  const view = rigProjection(direction);
  // `beside` is mirrored for the left: 17 gives x 79 for `l` and 113 for `r`, before the
  // projection.
  const at = (side: Side, { beside, y, ahead }: Place) =>
    view.point([96 + (side === 'l' ? -beside : beside), y], ahead);
  const hips = [96, SADDLE] as const;
  const upper = pinned(hips, hips, rotated(LEAN[riding] * forward));

  const armOf = (side: Side): LimbPose =>
    solveNativeArm(posed(armModels[`${side}a`], upper), at(side, GRIPS[riding]), armBend(direction, side, true), 0.65);
  const arms = { l: armOf('l'), r: armOf('r') };

  const leg = (side: Side): void => {
    const model = legModels[`${side}l`];
    const part = side === near ? PART.nearLeg : PART.farLeg;
    const foot = at(side, FEET);
    const sits = { S: mapped(upper, model.S), E: at(side, KNEES), H: foot, turn: 0 };
    const stands = { S: model.S, E: model.E, H: model.H, turn: 0 };
    // On a board this stays undefined, which selects the resting joints below and the default
    // floor of `paintBentLeg`. On a scooter the boot's lowest pixel, not the ankle, lands on this
    // row.
    const ground = riding === 'scooter' ? foot[1] : undefined;
    paintBentLeg(easel, model, ground ? sits : stands, footwearSelection?.id, part, 1, ground);
  };
  const arm = (side: Side, section?: 'upper'): void =>
    paintNativeArm(easel, armModels[`${side}a`], arms[side], STILL, {
      part: side === near ? PART.nearArm : PART.farArm,
      section,
    });
  const worn = (picture: Piece | undefined, part: PartId): void => easel.draw(picture, upper, { part });

  worn(rig.bagRear, PART.bag);
  leg(far);
  if (rear || riding === 'board') leg(near);
  arm(far);
  if (rear) arm(near);
  worn(rig.socketBody, PART.body);
  // The trunk has just covered both arms, so upper arms that show from behind are painted again
  // over it.
  if (rear) for (const side of [far, near]) if (showsBehind(arms[side])) arm(side, 'upper');
  worn(rig.bagOverlay, PART.bag);
  worn(rig.attachments, PART.worn);
  if (!rear) worn(rig.expansionBagFront, PART.worn);
  else if (rig.expansionBag) worn(rig.bagRear, PART.bag);
  if (!rear) {
    if (riding === 'scooter') leg(near);
    // The first pass of the far arm lies under the trunk; this one brings it back in front.
    if (direction === 'south') arm(far);
    arm(near);
  }
  drawExpansionShield<Piece>({ draw: (part, picture, map) => easel.draw(picture, map, { part }) }, rig, arms.l);
  return { sourceHeight, groundContacts: [], ...selectionsOf(rig) };
}

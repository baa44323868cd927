import { armBend, FACINGS, type FacingView, rigProjection, type Side } from '../../renderer/facing.ts';
import { chain, mapped, moved, pinned, rotated, STILL } from '../../pixels/affine.ts';
import type { Affine } from '../../pixels/layer.ts';
import type { Vec2 } from '../../pixels/curve.ts';
import { drawExpansionShield } from '../equipment/expansion-drawing.ts';
import type { LimbPose } from '../limb.ts';
import { beyondWrist, showsBehind, solveNativeArm } from './arm-pose.ts';
import { type Easel, PART, type PartId } from './easel.ts';
import { type RigPaintMeta, selectionsOf } from './meta.ts';
import type { NativeRig } from './model.ts';
import { type ArmBrush, paintNativeArm, posed } from './paint-limbs.ts';
import type { Piece } from './piece.ts';
import { paintBentLeg } from './seated.ts';

/**
 * Draws somebody who stays in place with their hands on something: in a saddle, at a table, by the water. Positions are
 * those of a body that faces the viewer, with the distance in front of it. Vehicles and furniture use the same
 * measures.
 */

export interface Place {
  /** Distance from the body's middle, towards the limb's own side. */
  beside: number;
  y: number;
  ahead: number;
}

export const place = (beside: number, y: number, ahead: number): Place => ({ beside, y, ahead });

export interface Posture {
  lean: number;
  hands: Readonly<Record<Side, Place>>;
  /** Only for seated people. */
  legs?: { knees: Place; feet: Place };
  /** The picture of what is in the hands, in the frame's coordinates. */
  held?(hands: Readonly<Record<Side, Vec2>>, view: FacingView): Piece;
  /** The far end of what is held, if it is needed. */
  tip?: Place;
}

/** Distance between the body's middle and a shield on the back, where it is while both hands are busy. */
const BACK_DEPTH = 18;

/** The row of the frame that rests on a saddle or stool. */
export const SADDLE = 122;

export function paintSettled(easel: Easel, rig: NativeRig, posture: Posture): RigPaintMeta {
  const { direction, armModels, armView, legModels, footwearSelection, sourceHeight } = rig;
  const { forward, rear } = FACINGS[direction];
  const { near, far } = armView;
  const { lean, hands, legs: seat, held, tip } = posture;
  const view = rigProjection(direction);
  const at = (side: Side, { beside, y, ahead }: Place): Vec2 =>
    view.point([96 + (side === 'l' ? -beside : beside), y], ahead);
  const hips = [96, SADDLE] as const;
  const upper = pinned(hips, hips, rotated(lean * forward));

  const armOf = (side: Side): LimbPose =>
    solveNativeArm(posed(armModels[`${side}a`], upper), at(side, hands[side]), armBend(direction, side, true), 0.65);
  const arms = { l: armOf('l'), r: armOf('r') };

  const leg = (side: Side): void => {
    const model = legModels[`${side}l`];
    const part = side === near ? PART.nearLeg : PART.farLeg;
    if (!seat) return void paintBentLeg(easel, model, { ...model, turn: 0 }, footwearSelection?.id, part);
    const foot = at(side, seat.feet);
    const pose = { S: mapped(upper, model.S), E: at(side, seat.knees), H: foot, turn: 0 };
    paintBentLeg(easel, model, pose, footwearSelection?.id, part, 1, foot[1]);
  };
  const arm = (side: Side, section?: ArmBrush['section']): void =>
    paintNativeArm(easel, armModels[`${side}a`], arms[side], STILL, {
      part: side === near ? PART.nearArm : PART.farArm,
      section,
    });
  const worn = (picture: Piece | undefined, part: PartId): void => easel.draw(picture, upper, { part });
  const onBack = moved(-BACK_DEPTH * view.si, 0);
  const shield = (arm?: LimbPose): void => {
    const draw = (part: PartId, picture: Piece, map: Affine): void =>
      easel.draw(picture, arm ? map : chain(onBack, map), { part });
    drawExpansionShield<Piece>({ draw }, rig, arm, !arm);
  };

  if (held && !rear) shield();
  worn(rig.bagRear, PART.bag);
  leg(far);
  if (rear || !seat) leg(near);
  arm(far);
  if (rear) arm(near);
  worn(rig.socketBody, PART.body);
  if (rear) for (const side of [far, near]) if (showsBehind(arms[side])) arm(side, 'upper');
  worn(rig.bagOverlay, PART.bag);
  worn(rig.attachments, PART.worn);
  if (!rear) worn(rig.expansionBagFront, PART.worn);
  else if (rig.expansionBag) worn(rig.bagRear, PART.bag);
  if (!rear) {
    if (seat) leg(near);
    if (direction === 'south') arm(far);
    else if (held) arm(far, 'fore');
    arm(near);
    if (held) {
      easel.draw(held({ l: beyondWrist(arms.l), r: beyondWrist(arms.r) }, view), STILL, { part: PART.held });
      for (const side of [far, near]) arm(side, 'hand');
    }
  }
  if (!held) shield(arms.l);
  else if (rear) shield();
  return { sourceHeight, groundContacts: [], ...(tip && { heldTip: at('r', tip) }), ...selectionsOf(rig) };
}

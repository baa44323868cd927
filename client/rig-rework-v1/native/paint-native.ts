/*
 * Turns a rig and its state into draw calls from back to front, and returns measurements of the
 * result. A generated figure that sits is passed on; for others the phase and blend of the step
 * set the motion of the body, and a Figure then draws the legs followed by the rest. It has one
 * path for held things, one for a cut figure at rest and one for free arms. All of them share one
 * easel and the motion of the upper body. Painting a weapon also updates its record, which is read
 * for the measurements afterwards.
 */
import type { Vec2 } from '../../pixels/curve.ts';
import { drawExpansionShield } from '../equipment/expansion-drawing.ts';
import { FACINGS, type Side, SIDES } from '../../renderer/facing.ts';
import type { LimbPose } from '../limb.ts';
import { chain, linear, mapped, pinned, rotated, STILL } from '../../pixels/affine.ts';
import type { Affine } from '../../pixels/layer.ts';
import type { RigPoseState } from '../policy.ts';
import { ATTACK_MS, CYCLE_MS } from '../timing.ts';
import { armMotionSide, beyondWrist, showsBehind, walkingFreeArm } from './arm-pose.ts';
import { armPartOf } from './arm-view.ts';
import { bodyMotion, type BodyMotion, legModelOf } from './body-motion.ts';
import { type Easel, hiddenBy, PART, type PartId } from './easel.ts';
import { type HeldArms, holdArms, otherSide, type Stride } from './held-arms.ts';
import { type RigPaintMeta, selectionsOf, torsoBones } from './meta.ts';
import type { NativeArmModel, NativeRig } from './model.ts';
import { type ArmBrush, paintNativeArm, paintNativeLeg, posed } from './paint-limbs.ts';
import type { Piece } from './piece.ts';
import { paintSeatedNative } from './seated.ts';
import type { NativeWeaponPose } from './weapon-record.ts';

/** Draws a standing, walking or fighting figure. Its direction decides which part covers which. */

const SHOT_CONTACT = 0.22;
/**
 * How long the flash at the muzzle lasts from the moment of the shot.
 */
const MUZZLE_MS = 35;
/** Arms with fewer pixels count as hidden. */
const LEAST_ARM = 30;

export function paintNativePieces(
  easel: Easel,
  rig: NativeRig,
  state: RigPoseState,
  weapon?: NativeWeaponPose,
): RigPaintMeta {
  // Only generated rigs have a seated drawing. Others go on below even if `sit` is above 0.
  if (rig.generated && state.sit > 0) return paintSeatedNative(easel, rig, state);
  const walks = state.pose === 'walk' || state.pose === 'run';
  // One CYCLE_MS is a full turn. After a quarter of it the sine of the phase is 1, and the arms
  // are at the end of their swing.
  const phase = (state.motionMs / CYCLE_MS) * 2 * Math.PI;
  // Scales the step: 0 for whoever does not walk or run, and 1 for a walker whose state gives no
  // blend.
  const blend = walks ? (state.walkBlend ?? 1) : 0;
  // A weapon without a type leaves the arms free, but it still affects the motion of the body and
  // is still reported below.
  const held = weapon?.type ? holdArms(rig, state, weapon, { phase, blend }) : undefined;
  const motion = bodyMotion(rig, state, phase, blend, weapon);
  const figure = new Figure(easel, rig, motion);

  // Both lists stay empty for a cut figure that stands with nothing in its hands, since its parts
  // are drawn without solving any joints.
  let armPoses: RigPaintMeta['nativeArmPoses'] = [];
  let legPoses: RigPaintMeta['nativeLegPoses'] = [];
  if (held) {
    legPoses = figure.legs(walks);
    // This must come before weaponMeta, because it replaces `weapon.projection` with the one that
    // was drawn, including the place of the grip.
    figure.hold(weapon!, held, state);
    armPoses = [rig.armView.far, rig.armView.near].map((side) => ({ side, ...posed(held.arms[side], motion.upper) }));
  } else if (!walks && !rig.generated) figure.stand();
  else {
    legPoses = figure.legs(walks);
    armPoses = figure.swing({ phase, blend }, walks);
  }
  return {
    ...figureMeta(rig, motion, blend),
    nativeArmPoses: armPoses,
    nativeLegPoses: legPoses,
    sourceExact: !rig.generated && !walks && !held && !rig.feetNormalized,
    ...(weapon && weaponMeta(weapon, state, held, motion.upper)),
  };
}

/**
 * Depth instead of body side. `armView[which]` turns it into `l` or `r`, and an added `a` gives
 * the key of the arm model.
 */
type Mode = 'far' | 'near';

/**
 * Masks like this one let a part be drawn after the trunk and still lie behind it.
 */
const TRUNK = hiddenBy(PART.body);
/** In profile, both legs cover the free far hand. */
const LEGS = hiddenBy(PART.farLeg, PART.nearLeg);
/** Seen from behind, these parts cover hands that work in front of the body. */
const BACK = hiddenBy(PART.body, PART.farLeg, PART.nearLeg, PART.bag, PART.worn);

class Figure {
  private readonly easel: Easel;
  private readonly rig: NativeRig;
  private readonly motion: BodyMotion;
  private readonly rear: boolean;

  constructor(easel: Easel, rig: NativeRig, motion: BodyMotion) {
    this.easel = easel;
    this.rig = rig;
    this.motion = motion;
    this.rear = FACINGS[rig.direction].rear;
  }

  /**
   * Pieces follow the upper body unless another map is given. A rig without a certain piece passes
   * undefined on to the easel.
   */
  private picture(picture: Piece | undefined, part: PartId, map: Affine = this.motion.upper): void {
    this.easel.draw(picture, map, { part });
  }

  /** Draws the far leg first. A figure that was cut out of a picture keeps its original legs until it walks. */
  legs(walks: boolean): { side: Side; S: Vec2; E: Vec2; H: Vec2 }[] {
    const { rig, easel } = this;
    const { parts, generated, profile, separateLegs, explicit, armView } = rig;
    // STILL keeps these legs in place while the upper body moves.
    if (!walks && !generated) {
      this.picture(parts.ll, PART.farLeg, STILL);
      this.picture(parts.rl, PART.nearLeg, STILL);
      return [];
    }
    // The near leg is `l` in a profile without separate legs, and follows the near arm in an
    // explicit rig. Otherwise the part shown as the near arm decides: if armView.near is `l` and
    // armView.l is `ra`, the near leg is `r`.
    const near: Side =
      profile && !separateLegs ? 'l' : explicit ? armView.near : armView[armView.near] === 'ra' ? 'r' : 'l';
    return [otherSide(near), near].map((side) => {
      const brush = { part: side === near ? PART.nearLeg : PART.farLeg };
      return { side, ...paintNativeLeg(easel, legModelOf(rig, side), this.motion.feet[side], brush) };
    });
  }

  /**
   * Poses are given without the motion of the body, which is applied here. A pose that was already
   * mapped would be moved twice.
   */
  private arm(which: Mode, pose: LimbPose, brush: Omit<ArmBrush, 'part'> = {}): void {
    const part = which === 'near' ? PART.nearArm : PART.farArm;
    const model = this.rig.armModels[`${this.rig.armView[which]}a`];
    paintNativeArm(this.easel, model, pose, this.motion.upper, { part, ...brush });
  }

  /**
   * While things are held, the socket body is used, and at rest the body as it was cut. `swing`
   * needs the socket only during a walk, when the arms leave their place.
   */
  private body(socket: boolean): void {
    this.picture(socket ? this.rig.socketBody : this.rig.parts.body, PART.body);
  }

  /** Bags of the outer districts are drawn late if seen from behind, as they cover the back. */
  private rearBag(late = false): void {
    // It is called twice, early and late, and exactly one of the calls draws. An expansion bag
    // seen from behind waits for the late call, and any other bag is drawn by the early one.
    if (Boolean(this.rig.expansionBag && this.rear) === late) this.picture(this.rig.bagRear, PART.bag);
  }

  private straps(): void {
    if (!this.rear) this.picture(this.rig.expansionBagFront, PART.worn);
  }

  private overlays(): void {
    this.picture(this.rig.bagOverlay, PART.bag);
    this.rearBag(true);
  }

  private attachments(): void {
    this.picture(this.rig.attachments, PART.worn);
  }

  /**
   * `around` is applied after the map that the shield drawing supplies, so the shield moves along
   * with whatever carries it.
   */
  private shield(arm: { E: Vec2; H: Vec2 } | undefined, around: Affine, stowed = false): void {
    drawExpansionShield<Piece>(
      { draw: (part, picture, map) => this.easel.draw(picture, chain(around, map), { part }) },
      this.rig,
      arm,
      stowed,
    );
  }

  /** Draws a figure with something in its hands, or fighting with bare hands. */
  hold(weapon: NativeWeaponPose, { arms }: HeldArms, state: RigPoseState): void {
    const { rear, rig } = this;
    const { armView, generated, profile, direction } = rig;
    const { gripSide, twoHand, generatedPose, fistScale } = weapon;
    // Only generated poses take the other path. Other poses seen from behind continue here, with
    // the trunk drawn over weapon and near arm.
    if (rear && generatedPose) return this.holdAway(weapon, arms, state);
    const holds = (which: Mode): boolean => twoHand || armView[which] === gripSide;
    const frontal = generated && direction === 'south';
    const arm = (which: Mode, brush: Omit<ArmBrush, 'part'> = {}): void => {
      // Only the fist that grips the weapon is scaled. The other hand keeps its size.
      const scale = armView[which] === gripSide ? fistScale : 1;
      this.arm(which, arms[armView[which]], { relaxed: !holds(which), fistScale: scale, ...brush });
    };
    const prop = (): void => {
      this.picture(weapon.inHands, PART.held);
      this.prop(weapon, arms[gripSide], state);
    };

    this.rearBag();
    // In a generated pose outside profile, a far arm that holds something is split: its upper part
    // goes under the trunk now, and the forearm follows after the trunk. Facing south, the far arm
    // waits until then as a whole.
    if (!frontal && holds('far')) arm('far', generatedPose && !profile ? { section: 'upper' } : {});
    else if (!frontal) arm('far', { behind: profile ? LEGS : 0 });
    if (rear) {
      prop();
      arm('near');
    }
    this.body(true);
    // The trunk has just covered the near arm, so the upper part is drawn again if it shows from
    // behind.
    if (rear && showsBehind(arms[armView.near])) arm('near', { section: 'upper' });
    this.overlays();
    this.attachments();
    this.straps();
    if (!rear) {
      /** Visible weapons are drawn over the arms, which are as wide as most weapons, and then the fingers over them. */
      const inSight = Boolean(generatedPose && (weapon.image || weapon.inHands)) && (frontal || holds('near'));
      // A weapon held only by the far hand, other than facing south, is drawn before the near arm,
      // which may then cover it.
      if (!inSight) prop();
      if (frontal) arm('far');
      else if (generatedPose && holds('far'))
        arm('far', { section: profile ? 'hand' : 'fore', behind: weapon.worksInFront ? 0 : TRUNK });
      arm('near');
      if (inSight) {
        prop();
        // Repeats only the hands that hold something, so that the fingers close over the weapon
        // just drawn.
        for (const which of ['far', 'near'] as const) if (holds(which)) arm(which, { section: 'hand' });
      }
    }
    // With one hand at the weapon, the shield is on arm `l`. With both hands busy it is stowed,
    // and drawn only if seen from behind.
    if (!twoHand) this.shield(arms.l, this.motion.upper);
    else if (rear) this.shield(undefined, this.motion.upper, true);
  }

  /** The same from behind: busy hands are hidden by the body, while a free arm hangs in front of it. */
  private holdAway(weapon: NativeWeaponPose, arms: HeldArms['arms'], state: RigPoseState): void {
    const { armView, direction } = this.rig;
    const { gripSide, twoHand, guardArm, fistScale } = weapon;
    // A guarding arm counts as busy only during an attack. The test is against undefined because
    // an attack begins at 0 ms.
    const both = twoHand || (guardArm && state.attackMs !== undefined);
    const isBusy = (which: Mode): boolean => both || armView[which] === gripSide;
    const busy = (['far', 'near'] as const).filter(isBusy);
    const arm = (which: Mode, brush: Omit<ArmBrush, 'part'>): void => {
      const side = armView[which];
      this.arm(which, arms[side], { fistScale: side === gripSide ? fistScale : 1, ...brush });
    };
    this.rearBag();
    this.body(true);
    // Drawn without a mask, unlike the busy parts further down, so that these upper arms show in
    // front of the back.
    for (const which of busy) if (showsBehind(arms[armView[which]])) arm(which, { section: 'upper' });
    this.overlays();
    this.attachments();
    this.easel.draw(weapon.inHands, this.motion.upper, { part: PART.held, behind: BACK });
    /** Draw the near upper arm after the weapon. Below a gun's stock, only scraps of the sleeve would be visible. */
    for (const which of busy) arm(which, { section: which === 'near' ? 'fore' : 'whole', behind: BACK });
    this.prop(weapon, arms[gripSide], state, BACK);
    if (isBusy('near')) arm('near', { section: 'upper', behind: BACK });
    // The hands come after the weapon to close around it. The mask still hides whatever lies in
    // front of the body.
    for (const which of busy) arm(which, { section: 'hand', behind: BACK });
    // Seen straight from behind, the free far arm hangs in full view. At an angle, the trunk
    // covers part of it.
    if (!isBusy('far')) arm('far', { relaxed: true, behind: direction === 'north' ? 0 : TRUNK });
    if (!isBusy('near')) arm('near', { relaxed: true });
    this.shield(twoHand ? undefined : arms.l, this.motion.upper, twoHand);
  }

  /** Draws the parts as they were cut, which results in the original picture. */
  stand(): void {
    // Here the legs move with the upper body too, unlike in `legs`, so all parts shift as one and
    // no seam opens between them.
    const { parts } = this.rig;
    this.picture(parts.ll, PART.farLeg);
    this.picture(parts.rl, PART.nearLeg);
    this.rearBag();
    this.picture(parts.la, PART.farArm);
    this.body(false);
    this.overlays();
    this.picture(parts.ra, PART.nearArm);
    this.attachments();
    this.straps();
    this.shieldAtRest(0);
  }

  /** Draws a figure with free arms, which swing in opposition to the legs. */
  swing(stride: Stride, walks: boolean): (LimbPose & { side: string })[] {
    const { rig } = this;
    const { generated, direction } = rig;
    // Seen from straight ahead or behind, neither arm is behind the trunk, so both are drawn after
    // it.
    const straight = generated && (direction === 'south' || direction === 'north');
    const shown: (LimbPose & { side: string })[] = [];
    const arm = (which: Mode): void => {
      const pose = this.freeArm(which, stride);
      if (pose) shown.push(pose);
    };
    this.rearBag();
    if (!straight) arm('far');
    this.body(walks);
    this.overlays();
    if (generated) this.straps();
    if (straight) arm('far');
    /** In profile, the hand covers what is worn at the hip. */
    const before = generated && rig.profile;
    if (before) this.attachments();
    arm('near');
    if (!before) this.attachments();
    if (!generated) this.straps();
    // Uses the same sine as the arms, so the shield keeps time with the steps and hangs still at a
    // blend of 0.
    this.shieldAtRest(walks ? Math.sin(stride.phase) * stride.blend : 0);
    return shown;
  }

  private freeArm(which: Mode, { phase, blend }: Stride): (LimbPose & { side: string }) | undefined {
    const { rig, motion } = this;
    const { direction, armView, armModels, walkReference, legLabelsScreen, parts, pivots } = rig;
    const side = armView[which];
    const model = armModels[`${side}a`];
    // Without a reference, the arm piece is turned as a whole around its pivot. At the peak of a
    // full step with `forward` 1, the near arm turns 0.11 radians, about 6 degrees, and the far
    // one as much the other way. With `depth` 1 their lengths become 1.025 and 0.975. No joints
    // are solved, so no pose is returned.
    if (!walkReference) {
      const { forward, depth } = FACINGS[direction];
      const swing = Math.sin(phase) * blend * (which === 'near' ? 1 : -1);
      const key = armPartOf(armView, side);
      const turn = chain(rotated(swing * forward * 0.11), linear(1, 0, 0, 1 + depth * swing * 0.025));
      this.picture(
        parts[key],
        which === 'near' ? PART.nearArm : PART.farArm,
        chain(motion.upper, pinned(pivots[key], pivots[key], turn)),
      );
      return undefined;
    }
    const pose = walkingFreeArm(model, phase, armMotionSide(armView, side, legLabelsScreen), direction, blend);
    this.arm(which, pose, { relaxed: true });
    // A scrap of an arm is still drawn, but its pose is not reported.
    return model.count > LEAST_ARM ? { side: `${side}a`, ...posed(pose, motion.upper) } : undefined;
  }

  /** Draws the shield of somebody who holds no weapon. It swings slightly with the steps. */
  private shieldAtRest(step: number): void {
    const { armModels, profile, direction } = this.rig;
    const { la, ra } = armModels;
    // In profile the arm with more pixels carries the shield, as the other may be hidden.
    // Otherwise it is `la`.
    const arm: NativeArmModel = profile && ra.count > la.count ? ra : la;
    const swing = rotated(step * 0.045 * (direction === 'east' ? 1 : -1));
    this.shield(arm, pinned(arm.S, arm.S, swing));
  }

  /** Draws the weapon with its grip in the hand, and stores its position in `weapon.projection`. */
  private prop(weapon: NativeWeaponPose, hand: LimbPose, { attackMs }: RigPoseState, behind = 0): void {
    const {
      image,
      pivot,
      tip,
      angle,
      ranged,
      type,
      generatedPose,
      unarmed,
      projection,
      contact = SHOT_CONTACT,
    } = weapon;
    const { upper } = this.motion;
    // With nothing to place, `weapon.projection` stays as it was given.
    if (unarmed || !image || !pivot || !projection) return;
    const grip = generatedPose ? beyondWrist(hand) : hand.H;
    const { a, b, c = 0, d = 1 } = projection;
    // Outside generated poses, ranged weapons and the restored pistol ignore the projection and
    // are only turned by their angle.
    const seen = (ranged || type === 'restoredPistol') && !generatedPose ? STILL : linear(a, b, c, d);
    // From right to left: turn the picture, foreshorten it, put its pivot on the grip, and then
    // move it with the body.
    const map = chain(upper, pinned(pivot, grip, chain(seen, rotated(angle))));
    const brush = { part: PART.held, behind };
    this.easel.draw(image, map, brush);
    // The tip is in coordinates of the weapon's picture, so the flash takes the same map and stays
    // at the muzzle however the weapon is turned.
    if (ranged && generatedPose && tip && isFiring(attackMs, contact))
      for (const flash of muzzleFlash(tip)) this.easel.draw(flash, map, brush);
    const [ua, ub, uc, ud] = upper;
    // The shift of the body is set to zero here because the grip carries the position. The angle
    // is left out too, and weaponMeta reports it separately. The record is changed in place, so
    // each painting needs a fresh one.
    const [pa, pb, pc, pd] = chain([ua, ub, uc, ud, 0, 0], seen);
    weapon.projection = { a: pa, b: pb, c: pc, d: pd, grip: mapped(upper, grip) };
  }
}

/**
 * The first moment counts and the last does not. A contact of 0.22 starts the flash after 22
 * percent of the attack, and without an attack there is none.
 */
const isFiring = (attackMs: number | undefined, contact: number): boolean =>
  attackMs !== undefined && attackMs >= contact * ATTACK_MS && attackMs < contact * ATTACK_MS + MUZZLE_MS;

const lit = (x: number, y: number, width: number, height: number, color: number): Piece => ({
  box: [x, y, width, height],
  pixels: new Uint32Array(width * height).fill(color),
});

/**
 * Two crossing bars, the brighter one on top. For a tip at (96, 70) the first covers x 95 to 99
 * and y 69 to 70, the second x 97 to 98 and y 68 to 71.
 */
const muzzleFlash = ([x, y]: Vec2): Piece[] => [
  lit(Math.round(x) - 1, Math.round(y) - 1, 5, 2, 0xffa0e6ff),
  lit(Math.round(x) + 1, Math.round(y) - 2, 2, 4, 0xffdcf8ff),
];

/**
 * Arm and leg bindings are the joints at rest, while the torso bones are mapped to where the body
 * was drawn.
 */
function figureMeta(rig: NativeRig, { feet, shift, upper }: BodyMotion, blend: number): RigPaintMeta {
  const { armModels, legModels, armView, sourceHeight } = rig;
  return {
    nativeRegistration: true,
    sourceHeight,
    groundContacts: SIDES.map((side) => ({ side, planted: feet[side].planted, lift: feet[side].lift })),
    walkBlend: blend,
    nativeBodyShift: shift,
    nativeTorsoBones: torsoBones((point) => mapped(upper, point)),
    nativeArmBindings: [armModels.la, armModels.ra].map(({ S, E, H, count }) => ({ S, E, H, count })),
    nativeBindPose: { legs: [legModels.ll, legModels.rl].map(({ S, E, H, sole }) => ({ S, E, H, sole })) },
    armDepth: armView,
    ...selectionsOf(rig),
  };
}

function weaponMeta(
  weapon: NativeWeaponPose,
  { attackMs }: RigPoseState,
  held: HeldArms | undefined,
  upper: Affine,
): Partial<RigPaintMeta> {
  // `projection` is read after painting and so has the drawn grip. The support target is still
  // without the motion of the body, which is added below. A ranged weapon counts as a firearm
  // unless `firearm` is explicitly false.
  const { type, unarmed, ranged, firearm, contact, stage, angle, pivot, tip, image, gripSide, projection } = weapon;
  const { supportTarget, supportSide } = held ?? {};
  return {
    stage,
    propAngle: angle,
    propProjection: unarmed ? undefined : projection,
    weaponGrip: pivot,
    weaponTipSource: tip,
    pistolShot: Boolean(ranged && firearm !== false && isFiring(attackMs, contact ?? SHOT_CONTACT)),
    shotMs: ranged && firearm !== false ? (contact ?? SHOT_CONTACT) * ATTACK_MS : undefined,
    nativeWeaponRanged: ranged,
    nativeWeaponContact: contact,
    nativeWeaponImage: type ? image : undefined,
    nativeWeaponGrip: projection?.grip,
    nativeWeaponGripSide: gripSide,
    nativeWeaponSupportTarget: supportTarget && mapped(upper, supportTarget),
    nativeWeaponSupportSide: supportSide,
  };
}

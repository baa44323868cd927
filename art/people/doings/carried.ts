/*
 * Builds items in hands and on backs from tubes, balls and boxes. `drawHeld` first derives the
 * item's direction and a sideways axis from the arm and the view ahead. Each case then places its
 * pieces with `rod` and `box`, or directly on the stage where an item has to stay level or reach
 * the ground. `drawBack` works in the axes that its `at` gives it. Both hand their boxes to
 * `block`, which turns a centre and three half edges into a hull.
 */
import { of } from '../../kit/palette.ts';
import { glow, ramp, type Ramp } from '../../kit/color.ts';
import { add, cross, scale, unit, type Skin, type Stage, type Vec } from '../../kit/solid.ts';
import type { BackKind, HeldKind } from '../look.ts';

const HELD = 50;
const BACK = 60;
const WOOD = ramp(0x8a5d3b);
const STEEL = ramp(0xa9b4bd);
const DARK = ramp(0x343b4a);

/**
 * Draws an item in a hand. `grip` is the palm, `along` the forearm's direction, and `ahead` where the person faces.
 * Long items stand upright or lie along the arm, whichever shows their shape.
 */
export function drawHeld(stage: Stage, kind: HeldKind, tone: Ramp, grip: Vec, along: Vec, ahead: Vec, s: number): void {
  const skin = (of: Ramp): Skin => ({ ramp: of, part: HELD });
  const up: Vec = [0, 0, 1];
  /** The upper end of the item points up while the arm hangs, and along the forearm while it swings. */
  const rise = unit(add(scale(up, 1), add(scale(along, along[2] > -0.6 ? 1.6 : 0), scale(ahead, 0.55))));
  // `far` runs along the item from the palm, `out` towards the front and `high` straight up, all
  // in units that `s` scales. A negative `far` lies on the other side of the palm, so `rod(-3, 16,
  // …)` lets 3 of the handle stick out behind the hand.
  const at = (far: number, out = 0, high = 0): Vec =>
    add(grip, add(scale(rise, far * s), add(scale(ahead, out * s), [0, 0, high * s])));
  const rod = (from: number, to: number, thick: number, of: Ramp, end = thick): void =>
    stage.limb(at(from), at(to), thick * s, end * s, skin(of));
  // With a level `ahead` and an `along` of length 1, `rise` keeps an upward part: the arm counts
  // only above −0.6, which leaves more than 1 − 1.6 × 0.6 = 0.04 before `unit`. So the two are not
  // parallel, and their product has a direction.
  const side = unit(cross(rise, ahead));
  const box = (far: number, w: number, d: number, h: number, of: Ramp): void =>
    block(stage, at(far), scale(side, w * s), scale(ahead, d * s), scale(rise, h * s), skin(of));

  switch (kind) {
    case 'baton':
      rod(-3, 16, 1.5, tone);
      break;
    case 'pipe':
      rod(-5, 20, 1.5, tone);
      rod(18, 21, 2.3, tone);
      break;
    case 'wrench':
      rod(-3, 11, 1.4, tone);
      stage.limb(at(12), at(15, 2.6), 1.7 * s, 1.2 * s, skin(tone));
      stage.limb(at(12), at(15, -2.6), 1.7 * s, 1.2 * s, skin(tone));
      break;
    case 'hammer':
      rod(-4, 13, 1.2, WOOD);
      stage.limb(at(13, -3.4), at(13, 4), 2.6 * s, 2.6 * s, skin(tone));
      break;
    case 'axe':
      rod(-6, 17, 1.2, WOOD);
      box(14, 0.8, 4.4, 4, tone);
      break;
    case 'knife':
      rod(-2, 2, 1.4, WOOD);
      rod(3, 12, 1.5, tone, 0.7);
      break;
    case 'sword':
      rod(-4, 3, 1.3, DARK);
      rod(4, 27, 1.2, tone, 0.8);
      break;
    /** A sword longer than most people, drawn in line with the arm. */
    case 'odachi': {
      // Follows the forearm rather than `rise`, with a slight lift, so the blade goes where the
      // arm swings.
      const point = unit(add(scale(along, 1.6), scale(up, 0.35)));
      const edge = (from: number, to: number, thick: number, end: number, of: Ramp, part = HELD): void =>
        stage.limb(add(grip, scale(point, from * s)), add(grip, scale(point, to * s)), thick * s, end * s, {
          ramp: of,
          part,
        });
      edge(-9, 3, 1.6, 1.6, ramp(0xa8483c));
      edge(4, 5, 3.6, 3.6, ramp(0xe9ac3f), HELD + 1);
      edge(7, 40, 2.1, 1.9, tone, HELD + 2);
      edge(40, 47, 1.9, 0.5, tone, HELD + 2);
      break;
    }
    case 'spear':
      rod(-22, 24, 1.1, WOOD);
      rod(24, 32, 1.9, tone, 0.6);
      break;
    case 'hook':
      rod(-2, 9, 1.2, tone);
      stage.limb(at(10), at(12, 4), 1.2 * s, 1.2 * s, skin(tone));
      stage.limb(at(12, 4), at(8, 6), 1.2 * s, 0.7 * s, skin(tone));
      break;
    case 'staff':
      rod(-24, 22, 1.2, tone);
      break;
    case 'cane':
      // The lower end has a fixed height of `s` instead of one relative to the palm, so the cane
      // gets longer or shorter with the height of the hand and its tip stays down.
      stage.limb(grip, [grip[0] + ahead[0] * 3 * s, grip[1] + ahead[1] * 3 * s, s], 1.1 * s, 1 * s, skin(tone));
      break;
    case 'broom':
      // The stick goes from 24 above the palm to a fixed height of 8, whatever the hand does.
      // There the bristles take over and widen from 1.6 to 3.2 on their way down.
      stage.limb(
        add(grip, [0, 0, 24 * s]),
        [grip[0] + ahead[0] * 5 * s, grip[1] + ahead[1] * 5 * s, 8 * s],
        s,
        s,
        skin(WOOD),
      );
      stage.limb(
        [grip[0] + ahead[0] * 5 * s, grip[1] + ahead[1] * 5 * s, 8 * s],
        [grip[0] + ahead[0] * 7 * s, grip[1] + ahead[1] * 7 * s, s],
        1.6 * s,
        3.2 * s,
        skin(tone),
      );
      break;
    case 'pan':
      rod(-2, 6, 1.1, DARK);
      // Thin along `ahead` and round in the other two directions, so the pan turns its flat face
      // to the front.
      stage.ball(at(12), scale(side, 5.4 * s), scale(rise, 5.4 * s), scale(ahead, 1.6 * s), skin(tone));
      break;
    case 'ladle':
      rod(-2, 10, 0.9, STEEL);
      stage.ball(at(12, 0.6), scale(side, 2.6 * s), scale(rise, 2.6 * s), scale(ahead, 2 * s), skin(tone));
      break;
    case 'torch':
      rod(-2, 5, 1.4, DARK);
      rod(5, 7, 2, tone);
      stage.ball(at(8), [1.8 * s, 0, 0], [0, 1.8 * s, 0], [0, 0, 1.8 * s], skin(glow(0xffe9a6)));
      break;
    case 'bottle':
      rod(0, 4, 2.1, tone);
      rod(5, 7, 1, tone);
      break;
    case 'syringe':
      rod(-1, 6, 1.3, tone);
      rod(7, 11, 0.6, STEEL);
      break;
    case 'microphone':
      rod(-1, 5, 1.1, DARK);
      stage.ball(at(7), [2.2 * s, 0, 0], [0, 2.2 * s, 0], [0, 0, 2.2 * s], skin(tone));
      break;
    case 'radio':
      box(2, 2, 1.4, 4, tone);
      rod(6, 11, 0.6, DARK);
      break;
    case 'camera':
      box(2, 3.4, 2.4, 2.6, tone);
      stage.ball(at(2, 3), [1.8 * s, 0, 0], [0, 1.8 * s, 0], [0, 0, 1.8 * s], skin(glow(0x6fb7c9)));
      break;
    case 'clipboard':
      box(3, 4, 0.6, 5, tone);
      break;
    case 'book':
      box(1, 3.6, 1.3, 4.2, tone);
      break;
    case 'tray':
      // Uses the vertical instead of `rise`, so the tray stays level while the arm swings; `box`
      // would tilt it.
      block(
        stage,
        add(grip, add(scale(ahead, 5 * s), [0, 0, 2 * s])),
        scale(side, 7 * s),
        scale(ahead, 5 * s),
        [0, 0, 0.8 * s],
        skin(tone),
      );
      for (const x of [-3, 2])
        stage.ball(
          add(grip, add(scale(ahead, 5 * s), add(scale(side, x * s), [0, 0, 4 * s]))),
          [2 * s, 0, 0],
          [0, 2 * s, 0],
          [0, 0, 1.6 * s],
          skin(ramp(0xe8c46a)),
        );
      break;
    case 'box':
      block(
        stage,
        add(grip, add(scale(ahead, 4 * s), [0, 0, 3 * s])),
        scale(side, 6 * s),
        scale(ahead, 5 * s),
        [0, 0, 5 * s],
        skin(tone),
      );
      break;
    case 'bag':
      // Hangs from the hand: the centre is 7 below the palm and half the height is 4.4, so the top
      // is 2.6 below it.
      block(stage, add(grip, [0, 0, -7 * s]), scale(side, 2 * s), scale(ahead, 4.6 * s), [0, 0, 4.4 * s], skin(tone));
      break;
    case 'shield':
      block(
        stage,
        add(grip, add(scale(ahead, 3 * s), [0, 0, 5 * s])),
        scale(side, 8 * s),
        scale(ahead, 1 * s),
        [0, 0, 14 * s],
        skin(tone),
      );
      break;
    case 'roll':
      stage.ball(add(grip, [0, 0, 1.4 * s]), scale(side, 2.6 * s), scale(ahead, 2 * s), [0, 0, 2.4 * s], skin(tone));
      break;
    case 'bowl':
      // The paint leaves out what lies above 0.3 of the upward radius. That puts the rim at 1.6 +
      // 0.3 × 3.4 = 2.62, about the middle of the second ball, whose upper half shows as the
      // contents.
      stage.ball(
        add(grip, add(scale(ahead, 2.4 * s), [0, 0, 1.6 * s])),
        scale(side, 5 * s),
        scale(ahead, 4.6 * s),
        [0, 0, 3.4 * s],
        { ...skin(tone), paint: (_a, _b, c) => (c > 0.3 ? undefined : tone) },
      );
      stage.ball(
        add(grip, add(scale(ahead, 2.4 * s), [0, 0, 2.6 * s])),
        scale(side, 4 * s),
        scale(ahead, 3.8 * s),
        [0, 0, 1.8 * s],
        skin(glow(0xf2e6c4)),
      );
      break;
    case 'spoon':
      rod(-2, 7, 0.7, STEEL);
      stage.ball(at(8), [1.7 * s, 0, 0], [0, 1.7 * s, 0], [0, 0, 1.2 * s], skin(tone));
      break;
    case 'laptop':
      block(
        stage,
        add(grip, add(scale(ahead, 4 * s), [0, 0, -1.4 * s])),
        scale(side, 7 * s),
        scale(ahead, 4.4 * s),
        [0, 0, 0.7 * s],
        skin(DARK),
      );
      // The lid stands at the far edge of the base, which ends at 4 + 4.4 = 8.4. The lid's near
      // face is at 9 − 0.6, the same place, so the two have to move together.
      block(
        stage,
        add(grip, add(scale(ahead, 9 * s), [0, 0, 3.6 * s])),
        scale(side, 7 * s),
        scale(ahead, 0.6 * s),
        [0, 0, 4.6 * s],
        skin(tone),
      );
      break;
    case 'gun':
    case 'rifle': {
      const far = kind === 'gun' ? 8 : 18;
      stage.limb(at(-1.6), at(1), 1.5 * s, 1.5 * s, skin(DARK));
      // Points along `ahead`, not along the arm. The negative start puts the rifle's rear end 7
      // behind the grip, against 1 for the gun.
      stage.limb(at(1.4, kind === 'gun' ? -1 : -7), at(1.4, far), 1.5 * s, 1.1 * s, skin(tone));
      break;
    }
    case 'sign':
      rod(-4, 16, 1, WOOD);
      box(20, 7, 0.8, 4.6, tone);
      break;
  }
}

/** Draws an item on the back. `at` converts positions relative to the hips. */
export function drawBack(
  stage: Stage,
  kind: BackKind,
  tone: Ramp,
  at: (side: number, front: number, up: number) => Vec,
  s: number,
  load = tone,
): void {
  const skin = (ramp: Ramp): Skin => ({ ramp, part: BACK });
  const zero = at(0, 0, 0);
  // `at` gives points, but edges and radii need directions, so the position of the origin is
  // subtracted. Sizes made this way get their scale from `at`; the radii of `limb` are plain
  // numbers and have to be multiplied by `s`.
  const axis = (side: number, front: number, up: number): Vec => add(at(side, front, up), scale(zero, -1));
  const box = (front: number, up: number, w: number, d: number, h: number, of: Ramp, side = 0): void =>
    block(stage, at(side, front, up), axis(w, 0, 0), axis(0, d, 0), axis(0, 0, h), skin(of));
  switch (kind) {
    case 'pack':
      stage.ball(at(0, -10, 15), axis(8, 0, 0), axis(0, 5.4, 0), axis(0, 0, 11), skin(tone));
      stage.ball(at(0, -13.4, 11), axis(5, 0, 0), axis(0, 3, 0), axis(0, 0, 5), skin(tone));
      break;
    case 'box':
      box(-14, 17, 10, 7, 10, tone);
      break;
    case 'tank':
      for (const side of [-4, 4]) stage.limb(at(side, -10, 6), at(side, -10, 24), 3.9 * s, 3.9 * s, skin(tone));
      break;
    case 'frame':
      for (const side of [-7, 7]) stage.limb(at(side, -9, 2), at(side, -10, 28), 1.3 * s, 1.3 * s, skin(tone));
      stage.limb(at(-7, -9.6, 5), at(7, -9.6, 5), 1.2 * s, 1.2 * s, skin(tone));
      stage.limb(at(-6, -12, 13), at(6, -12, 13), 4.2 * s, 4.2 * s, skin(of.navy));
      // `load` colours this upper roll alone; without it the roll has the colour of the frame.
      stage.limb(at(-6, -12, 21.4), at(6, -12, 21.4), 3.6 * s, 3.6 * s, skin(load));
      break;
    case 'quiver':
      stage.limb(at(5, -9, 4), at(-3, -10, 27), 3 * s, 3 * s, skin(tone));
      break;
    case 'sack':
      stage.ball(at(0, -11, 16), axis(10, 0, 0), axis(0, 7.5, 0), axis(0, 0, 12), skin(tone));
      break;
    case 'radio':
      box(-10, 15, 6.4, 3.6, 8, tone);
      stage.limb(at(4, -11, 22), at(5, -12, 44), 0.8 * s, 0.6 * s, skin(DARK));
      break;
    case 'basket':
      stage.limb(at(0, -11, 6), at(0, -12, 20), 6 * s, 9 * s, skin(tone));
      break;
  }
}

/** Draws a box, given its centre and half of its three edges. */
export function block(stage: Stage, middle: Vec, a: Vec, b: Vec, c: Vec, skin: Skin): void {
  const corners: Vec[] = [];
  for (const i of [-1, 1])
    for (const j of [-1, 1])
      for (const k of [-1, 1]) corners.push(add(middle, add(scale(a, i), add(scale(b, j), scale(c, k)))));
  // Each edge gives two opposite faces, stored as a normal and the distance from the origin along
  // it. For a middle at 10 and a half edge of 3 these are 13 and −7, the second measured along the
  // reversed normal.
  const planes = [a, b, c].flatMap((edge) => {
    const normal = unit(edge);
    const middleAlong = middle[0] * normal[0] + middle[1] * normal[1] + middle[2] * normal[2];
    const half = Math.hypot(...edge);
    return [
      [normal, middleAlong + half],
      [scale(normal, -1), half - middleAlong],
    ] as [Vec, number][];
  });
  stage.hull(planes, corners, skin);
}

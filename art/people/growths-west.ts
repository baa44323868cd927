import { glow } from '../kit/color.ts';
import { light, of } from '../kit/palette.ts';
import { past, type Spot } from './clay.ts';
import { chain, ring, type Growth } from './growth.ts';

/** What marks the bosses of the districts beyond, and what it does in their great attacks. */

const PART = 90;
const DARK = glow(0x1c0f18);

/** The steel frame of a truck's load on the back, and the chain that sweeps the yard. */
export const freightFrame: Growth = ({ back, grips: [grip], floor, deed }) => {
  for (const side of [-17, 17])
    back.tube(
      [
        [[side, -11, -6], 2.3],
        [[side, -12, 56], 2.3],
      ],
      of.rust,
      PART,
    );
  for (const up of [8, 30, 55])
    back.tube(
      [
        [[-17, -12, up], 2],
        [[17, -12, up], 2],
      ],
      of.rust,
      PART,
    );
  back.box([-4, -18, 42], [11, 7, 10], of.teal, PART + 1, (side) =>
    Math.floor((side + 1) * 4) % 2 ? [of.teal, -1] : of.teal,
  );
  back.box([7, -17, 19], [8, 6, 8], of.ochre, PART + 2);
  if (deed < 0.05) {
    chain(
      grip,
      [
        [0, 1, -2],
        [5, 4, -18],
        [12, 7, -33],
      ],
      3,
      of.silver,
    );
    grip.tube(
      [
        [[13, 8, -33], 2.2],
        [[19, 9, -31], 2],
        [[19, 9, -24], 1.2],
      ],
      of.steel,
      PART + 4,
    );
    return;
  }
  /** It runs around him at the height of the hips, from behind the right to before the left. */
  const turn = -2.6 + deed * 4.4;
  const arc = (back: number): Spot => [Math.sin(turn - back) * -52, Math.cos(turn - back) * 52, 30];
  const start: Spot = [Math.sin(turn) * -16, Math.cos(turn) * 16, 38];
  chain(
    floor,
    [start, past(start, [Math.sin(turn - 0.1) * -18, Math.cos(turn - 0.1) * 18, -4]), arc(0.35)],
    3.2,
    of.silver,
  );
  floor.ball(arc(0.42), [5.4, 5.4, 5.4], of.rust, PART + 4);
};

/** Hands and feet that hold on to a beam from below, and a guard rail still across the back. */
export const climbers: Growth = ({ fists, back }) => {
  for (const fist of fists)
    for (const [out, front] of [
      [-3, 1],
      [0, 2.4],
      [3, 1],
    ] as const)
      fist.tube(
        [
          [[out * 0.5, front * 0.5, 0], 2.2],
          [[out * 1.6, front * 1.6, 7], 1.6],
          [[out * 1.8, front * 2.6, 13], 0.6],
        ],
        of.sickly,
        PART,
      );
  for (const up of [2, 9, 16, 23])
    back.tube(
      [
        [[0, -7, up], 2.6],
        [[0, -14, up + 3], 0.7],
      ],
      of.bone,
      PART + 1,
    );
  back.tube(
    [
      [[-22, -9, 22], 2.6],
      [[22, -9, 26], 2.6],
    ],
    of.silver,
    PART + 2,
    (share) => (Math.floor(share * 6) % 2 ? of.coral : of.silver),
  );
};

/** One arm has outgrown the rest of him; the medal of his last game hangs on it. */
export const championArm: Growth = ({ back, fists: [fist], elbows: [elbow] }) => {
  back.ball([17, 1, 27], [13, 12, 12], of.feverish, PART);
  back.ball([19, 3, 34], [7, 7, 6], of.brick, PART + 1);
  elbow.tube(
    [
      [[0, 0, -12], 8.6],
      [[0, 0, 0], 7.4],
      [[0, 0, 13], 9.6],
    ],
    of.feverish,
    PART,
  );
  fist.ball([0, 1, 3], [11, 10, 10], of.feverish, PART + 2);
  for (const out of [-7, -2.4, 2.4, 7]) fist.ball([out, 5, 10], [2.9, 3.6, 3.6], of.feverish, PART + 3);
  fist.tube(
    [
      [[-9, 0, -5], 2.4],
      [[9, 0, -5], 2.4],
    ],
    of.paper,
    PART + 4,
  );
  back.tube(
    [
      [[-7, 6, 28], 1.2],
      [[0, 13, 12], 1.2],
      [[7, 6, 28], 1.2],
    ],
    of.sky,
    PART + 5,
  );
  back.ball([0, 14, 9], [5, 1.6, 5], light.warm, PART + 6);
};

/** Two wings of an aircraft, riveted to the shoulders; she brings them down together. */
export const steelWings: Growth = ({ back, deed }) => {
  const rise = deed < 0.5 ? 0.42 + deed * 1.8 : 1.3 - (deed - 0.5) * 3.8;
  for (const side of [-1, 1]) {
    const at = (far: number, drop = 0): Spot => [
      side * (9 + Math.cos(rise) * far),
      -9 - far * 0.1 + deed * 8,
      28 + Math.sin(rise) * far - drop,
    ];
    /** Plates that overlap like feathers, each shorter than the one before. */
    for (let i = 0; i < 9; i++) {
      const high = 13 - i * 1.1;
      back.box(at(i * 5, high * 0.7), [3.1, 1.6, high], i % 2 ? of.silver : of.steel, PART + (i % 2), (_, __, up) =>
        i > 6 || up < -0.86 ? of.coral : up > 0.86 ? of.iron : i % 2 ? of.silver : of.steel,
      );
    }
    back.ball(at(20, 7), [5.6, 3, 5.6], of.navy, PART + 3);
    back.ball(at(20, 7), [3, 3.6, 3], light.paper, PART + 4);
    back.ball([side * 13, -1, 28], [7.4, 7, 6.6], of.steel, PART + 5);
  }
};

/** The jaw hangs to the belt, and the throat behind it is a bellows. */
export const howlingJaw: Growth = ({ neck, back, deed }) => {
  const open = 1 + deed * 0.45;
  back.ball([0, 5, 25], [12 + deed * 5, 9 + deed * 4, 9], of.bruised, PART);
  neck.ball([0, 8, 0], [8.4, 5, 12 * open], of.bruised, PART + 1);
  neck.ball([0, 11, 0.4], [6.2, 3.4, 10 * open], DARK, PART + 2);
  neck.ball([0, 13, -6 * open], [3.6, 2, 3.4], of.brick, PART + 3);
  for (const side of [-4.4, -1.5, 1.5, 4.4]) {
    neck.tube(
      [
        [[side, 13.6, 8.4 * open], 1.2],
        [[side, 14.2, 5 * open], 0.5],
      ],
      of.bone,
      PART + 4,
    );
    neck.tube(
      [
        [[side * 0.9, 13.4, -8.6 * open], 1.2],
        [[side * 0.9, 14.2, -5 * open], 0.5],
      ],
      of.bone,
      PART + 4,
    );
  }
  /** What he screams can be seen: rings that grow as they leave him. */
  if (deed > 0.5)
    for (const far of [0, 1, 2])
      if ((deed - 0.5) * 6 > far)
        ring(neck, [0, 19 + far * 11, 1], [11 + far * 6, 0, 0], [0, 0, 11 + far * 6], 1.1, (i) =>
          i % 4 ? light.cool : light.paper,
        );
};

/** An arm of escalator steps, and the signs of the shops that it tore off in passing. */
export const escalatorArm: Growth = ({ back, elbows: [, elbow], fists: [, fist], floor, deed }) => {
  for (let i = 0; i < 5; i++) {
    const step = elbow.from([0, 0, -15 + i * 8]);
    step.box([0, 0, 0], [10 + i * 0.6, 8.6, 3], of.steel, PART + (i % 2), (side) =>
      Math.floor((side + 1) * 5) % 2 ? of.iron : of.steel,
    );
    step.box([0, 0, 3.4], [10.6 + i * 0.6, 9, 0.9], of.lemon, PART + 2);
  }
  fist.box([0, 0, 8], [14, 12, 8], of.iron, PART + 3, (_, __, up) => (up > 0.6 ? of.lemon : of.iron));
  back.box([16, 1, 35], [12, 2, 7], light.coral, PART + 4, (side, _, up) =>
    Math.abs(up) < 0.3 && Math.abs(side) < 0.7 ? light.paper : light.coral,
  );
  back.box([12, -3, 46], [9, 2, 5], light.jade, PART + 5, (side, _, up) =>
    Math.abs(side + up * 0.4) < 0.3 ? light.paper : light.jade,
  );
  if (deed > 0.5)
    for (const side of [-26, -12, 6, 22])
      floor.tube(
        [
          [[side, 26, 0], 3],
          [[side * 1.3, 32, 16 - Math.abs(side) * 0.3], 1.2],
        ],
        of.concrete,
        PART + 6,
      );
};

/** She wears the canal: a hill of mud for a skirt, water plants, and a lifebuoy that saved nobody. */
export const mudSkirt: Growth = ({ floor, back, fists, deed }) => {
  for (const [up, wide] of [
    [3, 27],
    [9, 24],
    [16, 20],
    [24, 16],
    [31, 13],
  ] as const)
    floor.ball([0, 0, up], [wide, wide * 0.86, 6], up % 2 ? of.umber : of.wood, PART);
  for (const [side, front, up] of [
    [-20, 10, 8],
    [17, 13, 10],
    [4, 20, 8],
    [-11, 14, 20],
    [15, 4, 22],
  ] as const) {
    floor.ball([side, front, up], [5.4, 5, 2], of.leaf, PART + 1);
    floor.ball([side + 1, front + 1, up + 3], [2, 2, 2.4], light.violet, PART + 2);
  }
  ring(back, [0, 3, 14], [17, 0, 1], [0, 13, -1], 4.2, (i) => (i % 3 ? of.orange : of.paper));
  for (const fist of fists) {
    fist.ball([0, 0, 1], [8, 8, 8.4], of.umber, PART + 3);
    for (const out of [-4, 4])
      fist.tube(
        [
          [[out, 0, 4], 2.6],
          [[out * 1.5, 2, 13], 1.2],
        ],
        of.wood,
        PART + 3,
      );
  }
  /** The wave that she flings at the bank. */
  if (deed > 0.45)
    for (let i = -4; i <= 4; i++) {
      const high = (24 - Math.abs(i) * 3) * Math.min(1, (deed - 0.3) * 1.8);
      const out = 24 + deed * 14 - Math.abs(i) * 2.4;
      floor.tube(
        [
          [[i * 8, out, 0], 5.6],
          [[i * 8.6, out + 4, high], 3.4],
          [[i * 8.8, out + 10, high * 0.86], 1.6],
        ],
        i % 2 ? of.umber : of.wood,
        PART + 4,
      );
    }
};

/** A drum of poison on the back, whose hose has become an arm; the valve is stuck open. */
export const poisonDrum: Growth = ({ back, fists: [fist], deed }) => {
  const leaning = back.from([0, -20, 22]);
  leaning.tube(
    [
      [[0, 0, -18], 15],
      [[0, 0, 22], 15],
    ],
    of.jade,
    PART,
    (share) =>
      Math.abs(share - 0.22) < 0.05 || Math.abs(share - 0.78) < 0.05
        ? of.teal
        : share > 0.36 && share < 0.64
          ? of.amber
          : of.jade,
  );
  ring(leaning, [0, 0, 41], [8, 0, 0], [0, 8, 0], 1.6, () => of.coral);
  leaning.tube(
    [
      [[0, 0, 34], 2],
      [[0, 0, 42], 2],
    ],
    of.silver,
    PART + 1,
  );
  fist.tube(
    [
      [[0, -2, -14], 5],
      [[0, 0, 0], 6],
      [[0, 1, 8], 4.4],
      [[0, 1, 15], 7],
    ],
    of.iron,
    PART + 2,
  );
  back.tube(
    [
      [[10, -20, 40], 3.4],
      [[22, -10, 44], 3.4],
      [[24, 0, 30], 3.4],
      [[20, 4, 18], 3.4],
    ],
    of.coal,
    PART + 3,
    (share) => (Math.floor(share * 5) % 2 ? of.iron : of.coal),
  );
  fist.ball([0, 1, 17], [5, 5, 2], light.jade, PART + 4);
  const jet = Math.max(0, deed - 0.4) * 60;
  for (let i = 0; i * 7 < jet; i++) {
    const wide = 3.4 + i * 1.7;
    fist.ball(
      [Math.sin(i * 2.4) * wide * 0.6, 1 + Math.cos(i * 2) * wide * 0.3, 22 + i * 7],
      [wide, wide, wide],
      i % 2 ? light.jade : of.leaf,
      PART + 5 + i,
    );
  }
};

/** Three walls of shields, of which two close the way when he plants them. */
export const shieldWalls: Growth = ({ grips, back, deed }) => {
  const plate = (hand: (typeof grips)[0], turn: number, drop: number): void => {
    const wall = hand.from([0, 7, drop], turn);
    wall.box([0, 0, 4], [13, 1.7, 31], of.navy, PART, (side, _, up) => {
      if (Math.abs(side) > 0.84 || Math.abs(up) > 0.93) return of.silver;
      if (up > 0.4 && up < 0.66 && Math.abs(side) < 0.6) return of.sky;
      return Math.abs(side - up * 0.5 + 0.2) < 0.06 ? light.paper : of.navy;
    });
    wall.ball([0, 2, -3], [5, 2, 5], of.amber, PART + 1);
  };
  plate(grips[0], 0.5 - deed * 0.5, -deed * 3);
  plate(grips[1], -0.5 + deed * 0.5, -deed * 3);
  for (const side of [-1, 1])
    back
      .from([side * 15, -5, 34], side * -0.3)
      .box([0, 0, 4], [9, 2, 12], of.slate, PART + 2, (x, _, up) =>
        Math.abs(x) > 0.8 || Math.abs(up) > 0.86 ? of.silver : of.slate,
      );
};

/** Two rails with their sleepers, grown along the right arm; the last train's current is still in them. */
export const railArm: Growth = ({ elbows: [elbow], back, floor, deed }) => {
  for (const side of [-6, 6])
    elbow.tube(
      [
        [[side, 2, -12], 2.2],
        [[side, 2, 40], 2.2],
      ],
      of.silver,
      PART,
    );
  for (let i = 0; i < 6; i++) elbow.box([0, 3.4, -8 + i * 9], [10, 1.6, 2], of.umber, PART + 1);
  elbow.ball([0, 0, 4], [6, 6, 10], of.plum, PART + 2);
  back.ball([14, 0, 28], [8.4, 8, 7], of.iron, PART + 3);
  back.ball([14, 1, 33], [4, 4, 3], light.violet, PART + 4);
  if (deed < 0.45) return;
  /** It runs out over the ground along three tracks. */
  for (const side of [-22, 0, 22])
    for (let i = 0; i < 4; i++) {
      const from: Spot = [side + (i % 2 ? 3 : -3), 14 + i * 9, 2];
      floor.tube(
        [
          [from, 1.6],
          [[side + (i % 2 ? -3 : 3), 23 + i * 9, 3 + (i % 2) * 10], 1.2],
        ],
        i % 2 ? light.paper : light.violet,
        PART + 5,
      );
    }
};

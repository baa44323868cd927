import { glow } from '../../kit/color.ts';
import { light, of } from '../../kit/palette.ts';
import { past, type Clay, type Spot } from '../clay.ts';
import { chain, ring, type Growth } from './growth.ts';

/** Growths of the bosses in the outer districts, and how they move during special attacks. */

const PART = 90;
const DARK = glow(0x1c0f18);

/** A hoop around the head with crane hooks that point outwards. */
function hookCrown(neck: Clay): void {
  ring(neck, [0, 0, 17], [9.6, 0, 0], [0, 9.6, 0], 2.1, () => of.amber);
  for (let i = 0; i < 7; i++) {
    const turn = (i / 7) * Math.PI * 2;
    const at = (out: number, up: number): Spot => [Math.sin(turn) * out, Math.cos(turn) * out, up];
    neck.tube(
      [
        [at(9.6, 18), 1.9],
        [at(9.2, 27), 1.9],
        [at(12.6, 31), 1.8],
        [at(16, 28), 1.5],
        [at(15.6, 24.6), 0.8],
      ],
      of.amber,
      PART + 8 + (i % 2),
    );
  }
}

/** A truck's steel frame on the back, and a chain that is swung during the special attack. */
export const freightFrame: Growth = ({ back, neck, grips: [grip], floor, deed }) => {
  hookCrown(neck);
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
  /** The chain circles the body at hip height, from behind on the right to the front on the left. */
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

/** Hands as large as shovels, and a guard rail across the back. */
export const climbers: Growth = ({ fists, grips, back }) => {
  grips.forEach((grip, i) => {
    const fist = fists[i]!;
    /** Hands that carry the body lie flat on the ground; others are clawed. */
    const carries = fist.at([0, 0, 10])[2] < fist.at([0, 0, 0])[2] - 5;
    const palm = carries ? grip : fist;
    const finger = (out: number, far: number, high: number): Spot => (carries ? [out, far, high] : [out, high, far]);
    palm.ball(carries ? [0, 2, -0.4] : [0, 0, 2], carries ? [5.6, 6, 2.8] : [5.6, 2.8, 6], of.sickly, PART);
    for (const out of [-6, -2.4, 2, 6]) {
      palm.tube(
        [
          [finger(out * 0.7, 5, 0), 2.1],
          [finger(out * 1.3, 11, 1.4), 1.9],
          [finger(out * 1.5, 15, -1), 1.5],
        ],
        of.sickly,
        PART,
      );
      palm.tube(
        [
          [finger(out * 1.52, 16, -1), 1.1],
          [finger(out * 1.66, 20, -1.6), 0.5],
        ],
        of.bone,
        PART + 3,
      );
    }
  });
  for (const up of [2, 9, 16, 23])
    back.tube(
      [
        [[0, -7, up], 2.6],
        [[0, -14, up + 3], 0.7],
      ],
      of.bone,
      PART + 4,
    );
  back.tube(
    [
      [[-24, -10, 15], 3],
      [[24, -10, 15], 3],
    ],
    of.silver,
    PART + 5,
    (share) => (Math.floor(share * 6) % 2 ? of.coral : of.silver),
  );
};

/** A huge right arm, bandaged like a boxer's, and a medal around the neck. */
export const championArm: Growth = ({ back, fists: [fist], elbows: [elbow] }) => {
  back.ball([17, 1, 26], [12, 11, 11], of.feverish, PART);
  elbow.tube(
    [
      [[0, 0, -13], 8.4],
      [[0, 0, -1], 7.2],
    ],
    of.feverish,
    PART,
  );
  elbow.tube(
    [
      [[0, 0, 0], 7.4],
      [[0, 0, 14], 8.8],
    ],
    of.paper,
    PART + 1,
    (share) => (share < 0.12 ? of.feverish : (share * 4) % 1 < 0.24 ? of.silver : of.paper),
  );
  /** Four curled fingers, and the thumb across them. */
  fist.ball([0, -1, 7], [11.5, 8, 10], of.feverish, PART + 2);
  for (const [i, out] of [-8.4, -2.8, 2.8, 8.4].entries())
    fist.tube(
      [
        [[out, -3, 15.4 - Math.abs(out) * 0.16], 3.1],
        [[out, 6, 15 - Math.abs(out) * 0.16], 3.3],
        [[out * 0.96, 8.6, 7], 3],
      ],
      of.feverish,
      PART + 3 + i,
      (share, _, __, up) => (share > 0.3 && share < 0.7 && up > 0.2 ? of.paper : of.feverish),
    );
  fist.tube(
    [
      [[-12, 2, 0], 3.6],
      [[-9, 9.6, 1], 3.6],
      [[3, 11.4, 2.4], 3.1],
    ],
    of.feverish,
    PART + 8,
  );
  back.tube(
    [
      [[-7, 6, 28], 1.2],
      [[0, 13, 12], 1.2],
      [[7, 6, 28], 1.2],
    ],
    of.sky,
    PART + 9,
  );
  back.ball([0, 14, 9], [5, 1.6, 5], light.warm, PART + 10);
};

/** Two aircraft wings on the shoulders, which swing down together during the special attack. */
export const steelWings: Growth = ({ back, deed }) => {
  const rise = deed < 0.5 ? 0.42 + deed * 1.8 : 1.3 - (deed - 0.5) * 3.8;
  for (const side of [-1, 1]) {
    const at = (far: number, drop = 0): Spot => [
      side * (9 + Math.cos(rise) * far),
      -9 - far * 0.5 + deed * 18,
      28 + Math.sin(rise) * far - drop,
    ];
    /** Plates that overlap like feathers, each shorter than the one before. */
    for (let i = 0; i < 9; i++) {
      const high = 13 - i * 1.1;
      back.box(at(i * 5, high * 0.7), [3.1, 1.6, high], i % 2 ? of.silver : of.steel, PART + (i % 2), (_, __, up) =>
        i > 6 ? of.coral : up > 0.86 ? of.iron : i % 2 ? of.silver : of.steel,
      );
    }
    back.ball(at(20, 7), [5.6, 3, 5.6], of.navy, PART + 3);
    back.ball(at(20, 7), [3, 3.6, 3], light.paper, PART + 4);
    back.ball([side * 13, -1, 28], [7.4, 7, 6.6], of.steel, PART + 5);
  }
};

/** A jaw that hangs down to the belt, and a throat that swells. */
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
  /** The scream is drawn as rings that grow with their distance. */
  if (deed > 0.5)
    for (const far of [0, 1, 2])
      if ((deed - 0.5) * 6 > far)
        ring(neck, [0, 19 + far * 11, 1], [11 + far * 6, 0, 0], [0, 0, 11 + far * 6], 1.1, (i) =>
          i % 4 ? light.cool : light.paper,
        );
};

/** An arm of escalator steps between two rubber handrails, and a sale sign around the neck. */
export const escalatorArm: Growth = ({ back, elbows: [, elbow], floor, deed }) => {
  for (let i = 0; i < 7; i++) {
    const step = elbow.from([0, 0, -16 + i * 8]);
    step.box([0, 0, 0], [9.4, 7.6, 3.6], of.silver, PART + (i % 2), (side) =>
      Math.floor((side + 1) * 5) % 2 ? of.steel : of.silver,
    );
    step.box([0, 0.4, 3.4], [9.4, 8, 0.9], of.lemon, PART + 2);
  }
  elbow.box([0, 0, 36], [9.4, 7.6, 1.2], of.iron, PART + 2, (side) =>
    Math.floor((side + 1) * 5) % 2 ? of.iron : of.steel,
  );
  for (const side of [-12, 12]) {
    elbow.box([side, 0, 8], [1.2, 6, 25], of.sky, PART + 3);
    for (const front of [-8, 8])
      elbow.tube(
        [
          [[side, front, -18], 2.7],
          [[side, front, 34], 2.7],
        ],
        of.coal,
        PART + 4,
      );
    for (const end of [-18, 34])
      elbow.tube(
        [
          [[side, -8, end], 2.7],
          [[side, 0, end + Math.sign(end) * 4], 2.7],
          [[side, 8, end], 2.7],
        ],
        of.coal,
        PART + 4,
      );
  }
  for (const side of [-1, 1])
    back.tube(
      [
        [[side * 8, 6, 29], 0.9],
        [[side * 9, 13, 20], 0.9],
      ],
      of.coal,
      PART + 5,
    );
  back.box([0, 13.6, 13], [12, 1.2, 7], light.coral, PART + 6, (side, _, up) => {
    const [x, y] = [side * 1.7, up];
    const percent =
      Math.abs(x + y) < 0.24 || Math.hypot(x - 0.6, y - 0.46) < 0.3 || Math.hypot(x + 0.6, y + 0.46) < 0.3;
    return percent ? light.paper : light.coral;
  });
  if (deed > 0.5)
    for (const side of [-26, -12, 6, 22])
      floor.tube(
        [
          [[side, 26, 0], 3],
          [[side * 1.3, 32, 16 - Math.abs(side) * 0.3], 1.2],
        ],
        of.concrete,
        PART + 7,
      );
};

/** A skirt of mud with water plants, and a lifebuoy. */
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
  /** A wave of mud in front of the boss, in the second half of the special attack. */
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

/** A drum of poison on the back, with its hose as an arm and an open valve. */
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

/** The front of the civic hall: a colonnade as a shield on each arm, and the gable behind the head. */
export const shieldWalls: Growth = ({ grips, back, deed }) => {
  const colonnade = (hand: (typeof grips)[0], turn: number, drop: number): void => {
    const wall = hand.from([0, 7, drop], turn);
    wall.box([0, 0, 4], [13, 1.7, 31], of.plaster, PART, (side, _, up) => {
      if (Math.abs(up) > 0.84) return Math.abs(up) > 0.93 ? of.paper : of.khaki;
      return Math.abs(side) < 0.92 && Math.abs((((side + 1) * 1.5) % 1) - 0.5) > 0.27 ? of.slate : of.paper;
    });
    for (const side of [-8.7, 0, 8.7])
      for (const up of [-21, 29]) wall.box([side, 1, up], [3.6, 2, 1.6], of.paper, PART + 1);
  };
  colonnade(grips[0], 0.5 - deed * 0.5, -deed * 3);
  colonnade(grips[1], -0.5 + deed * 0.5, -deed * 3);
  for (const side of [-17, 17])
    back.tube(
      [
        [[side, -7, 14], 1.8],
        [[side, -17, 40], 1.8],
      ],
      of.paper,
      PART + 4,
    );
  const gable = back.from([0, -18, 47]);
  gable.box([0, 0, 0], [30, 2, 15], of.plaster, PART + 2, (side, _, up) => {
    const slope = (1 - up) / 2 - Math.abs(side);
    if (slope < 0) return undefined;
    return slope < 0.12 || up < -0.8 ? of.paper : of.brick;
  });
  gable.ball([0, 0, 0], [5, 3.4, 5], light.warm, PART + 3);
};

/** A piece of railway track in place of the right forearm, and a signal on the shoulder. */
export const railArm: Growth = ({ elbows: [elbow], back, floor, deed }) => {
  for (let i = 0; i < 5; i++) elbow.box([0, -1.6, 6 + i * 8.4], [12, 1.8, 2.6], of.umber, PART + 1);
  for (const side of [-6.4, 6.4]) {
    elbow.box([side, 1, 21], [2.2, 1.6, 23], of.silver, PART);
    elbow.ball([side, 1, 45], [2.6, 2.4, 3], light.violet, PART + 2);
  }
  elbow.box([0, 0, -1], [10, 6, 5], of.iron, PART + 3, (side, _, up) =>
    Math.hypot(Math.abs(side) - 0.6, up * 0.5) < 0.2 ? light.warm : of.iron,
  );
  /** Turned outwards, so that its lamps are visible from the front and from the side. */
  const signal = back.from([20, -3, 24], -0.75);
  signal.box([0, 0, 0], [5.2, 3.6, 9.6], of.coal, PART + 4);
  signal.box([0, 1, 10], [5.8, 5, 1], of.iron, PART + 5);
  signal.ball([0, 3.6, 4.4], [3.6, 1.8, 3.6], light.coral, PART + 6);
  signal.ball([0, 3.6, -4.4], [3.6, 1.8, 3.6], light.jade, PART + 6);
  if (deed < 0.45) return;
  /** Sparks that run over the ground in three lines. */
  for (const side of [-22, 0, 22])
    for (let i = 0; i < 4; i++) {
      const from: Spot = [side + (i % 2 ? 3 : -3), 14 + i * 9, 2];
      floor.tube(
        [
          [from, 1.6],
          [[side + (i % 2 ? -3 : 3), 23 + i * 9, 3 + (i % 2) * 10], 1.2],
        ],
        i % 2 ? light.paper : light.violet,
        PART + 7,
      );
    }
};

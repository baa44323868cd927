/*
 * Builds oversized props onto figures, each one a Growth function that adds shapes to the body
 * frames it is handed, such as the back, the neck, a grip or a fist. The functions return nothing;
 * their whole effect lies in the tube, ball, box and dab calls. Where a prop has a place and tilt
 * of its own, from derives a child frame first, and the numbers after it are measured from there.
 * Tones are either fixed or picked by a small callback from the position on the shape. The
 * functions share only the constants and do not call one another.
 */
import { glow } from '../kit/color.ts';
import { light, of } from '../kit/palette.ts';
import { chain, ring, type Growth } from './growth.ts';

/** What marks the bosses of the streets and the first districts. */

const PART = 70;
/**
 * Serves both as the window's base tone and as the callback's fallback, so the pane stays even
 * wherever no streak falls.
 */
const GLASS = glow(0x9fd0d8, 0x1a2433);
const EMBER = glow(0xff9a3c);
const FLAME = glow(0xa9e6ff);

/** The car's door has grown onto the arm, its window still in it; the bumper hangs round the neck. */
export const carDoor: Growth = ({ back, grips: [, grip] }) => {
  // The empty slot in the parameters skips the first grip, so the door hangs on the second. Body,
  // posts, window and handle all use this frame; moving or turning it carries the whole door
  // along, while the bumper stays with the back.
  const door = grip.from([-2, 5, 4], -0.2);
  door.box([0, 0, -2], [13, 1.8, 12], of.coral, PART, (_, __, up) => (up > -0.3 && up < -0.16 ? of.silver : of.coral));
  for (const side of [-12, 12]) door.box([side, 0, 17], [1.4, 1.6, 8], of.coral, PART);
  door.box([0, 0, 26], [13, 1.6, 1.6], of.coral, PART);
  // Two slanted streaks cross the glass. At up = 0 the first is centred on side 0 and the second
  // on -0.3; they lean opposite ways and meet near side -0.12, up -0.18.
  door.box([0, 0, 17], [11, 0.6, 8], GLASS, PART + 1, (side, _, up) =>
    Math.abs(side - up * 0.7) < 0.09 || Math.abs(side + up + 0.3) < 0.07 ? light.paper : GLASS,
  );
  door.box([8, 2, 6], [2.6, 0.8, 1], of.silver, PART + 2);
  back.tube(
    [
      [[-15, 1, 30], 2.4],
      [[-8, 9, 24], 2.4],
      [[8, 9, 24], 2.4],
      [[15, 1, 30], 2.4],
    ],
    of.silver,
    PART + 3,
  );
  back.box([0, 11.4, 23], [4.6, 0.8, 2], light.paper, PART + 4);
};

/** The hawker's pole, bent by two baskets as large as he is wide. */
export const shoulderPole: Growth = ({ back, deed: _ }) => {
  const pole = back.from([0, -2, 30], 0.5);
  pole.tube(
    [
      [[-35, 0, -4], 1.5],
      [[-16, 0, 1], 1.8],
      [[16, 0, 1], 1.8],
      [[35, 0, -4], 1.5],
    ],
    of.wood,
    PART,
  );
  // Each pass hangs one full basket a little inside the pole's end at 35. The three cords start at
  // the pole's height there, -4, and spread to 8 units out at -26, which is level with the rim.
  for (const side of [-34, 34]) {
    for (const [out, front] of [
      [-8, 0],
      [8, 0],
      [0, 8],
    ] as const)
      pole.tube(
        [
          [[side, 0, -4], 0.7],
          [[side + out, front, -26], 0.7],
        ],
        of.sand,
        PART + 1,
      );
    // Five stacked layers rise from -36 to -26.4 while their radius grows from 8.4 to 10.8, so the
    // basket widens upward and its rim lies outside the cords. The goods sit at -24, just above
    // the last layer.
    for (let i = 0; i < 5; i++)
      pole.ball([side, 0, -36 + i * 2.4], [8.4 + i * 0.6, 8.4 + i * 0.6, 2.4], i % 2 ? of.ochre : of.sand, PART + 2);
    for (const [out, front, tone] of [
      [-4, 2, of.orange],
      [4, 3, of.leaf],
      [0, -3, of.coral],
      [1, 5, of.lemon],
    ] as const)
      pole.ball([side + out, front, -24], [4, 4, 4], tone, PART + 3);
  }
};

/** His own front door, roped to the chest. */
export const frontDoor: Growth = ({ back }) => {
  // The edge is tested first and returns umber. Because x is an absolute value, one range covers
  // both halves, while up keeps its sign so that the upper and lower panels can differ in height.
  // Side -0.4 at up 0.5 lies in a panel; the same side at up 0.05 is the plain rail between two.
  back.box([0, 12, 6], [15, 1.6, 28], of.wood, PART, (side, _, up) => {
    const [x, y] = [Math.abs(side), Math.abs(up)];
    if (x > 0.86 || y > 0.93) return of.umber;
    const panel = x > 0.14 && x < 0.74 && ((up > 0.14 && up < 0.8) || (up < -0.08 && up > -0.8));
    return panel ? [of.wood, -1] : of.wood;
  });
  for (const up of [22, -4])
    back.tube(
      [
        [[-15, 13, up], 1.2],
        [[15, 13, up + 2], 1.2],
      ],
      of.sand,
      PART + 1,
    );
  back.ball([11, 14.6, 6], [1.8, 1.8, 1.8], light.warm, PART + 2);
  back.box([0, 14, 29], [4.4, 0.6, 2], of.sky, PART + 3);
};

/** Scalpels as long as a forearm, three to a hand, and a lamp that still burns on the brow. */
export const scalpels: Growth = ({ fists, neck }) => {
  fists.forEach((fist, i) => {
    for (const out of [-3.6, 0, 3.6]) {
      fist.tube(
        [
          [[out * 0.6, 0, 1], 1.1],
          [[out, 1, 8], 1.2],
        ],
        of.iron,
        PART,
      );
      // The blade starts exactly where the handle ends, at [out, 1, 8], so both must change
      // together. The factor 1.7 fans the outer tips to about 6.1 on either side, and the blades
      // of the second fist reach 24 instead of 22.
      fist.tube(
        [
          [[out, 1, 8], 1.9],
          [[out * 1.7, 2.4, 22 + (i ? 2 : 0)], 0.7],
        ],
        of.silver,
        PART + 1,
      );
    }
  });
  neck.tube(
    [
      [[-8, 4, 17], 1.1],
      [[0, 10, 18], 1.1],
      [[8, 4, 17], 1.1],
    ],
    of.coal,
    PART + 2,
  );
  neck.ball([0, 10.5, 18], [4.2, 2.4, 4.2], of.silver, PART + 3);
  // Set further forward than its housing: it reaches 12.4 + 1.4 = 13.8 against 10.5 + 2.4 = 12.9,
  // so the light shows in front of the silver.
  neck.ball([0, 12.4, 18], [3, 1.4, 3], light.lamp, PART + 4);
};

/** A grin that has split, with teeth as long as fingers. */
export const splitGrin: Growth = ({ neck }) => {
  neck.ball([0, 17, 9], [10, 2.6, 5], glow(0x31131c), PART);
  // The roots follow the curve of the mouth: the middle tooth starts at 19.4 forward and 12 up,
  // the outermost at 17.9 and 11.1. The tips all end at 8.8.
  for (const i of [-3, -2, -1, 0, 1, 2, 3]) {
    neck.tube(
      [
        [[i * 2.5, 19.4 - Math.abs(i) * 0.5, 12 - Math.abs(i) * 0.3], 1.3],
        [[i * 2.5, 19.6 - Math.abs(i) * 0.5, 8.8], 0.5],
      ],
      of.bone,
      PART + 1,
    );
    // In JavaScript -3 % 2 is -1, which is truthy, so the negative odd places count too and four
    // lower teeth grow. They stop at 8.4, just short of the upper tips.
    if (i % 2)
      neck.tube(
        [
          [[i * 2.5, 19, 6], 1.2],
          [[i * 2.5, 19.6, 8.4], 0.5],
        ],
        of.bone,
        PART + 1,
      );
  }
};

/** A bar with all the weights of the school's gym across his shoulders, and the stopwatch. */
export const barbell: Growth = ({ back, neck }) => {
  const bar = back.from([0, -7, 30], 0.25);
  bar.tube(
    [
      [[-38, 0, 0], 1.6],
      [[38, 0, 0], 1.6],
    ],
    of.silver,
    PART,
  );
  // Multiplying by side mirrors the load. Outward from the middle come the large plate at 25 to
  // 28, the smaller one at 30 to 33 and the collar at 34.5 to 36, which leaves the last 2 units of
  // the bar bare.
  for (const side of [-1, 1]) {
    bar.tube(
      [
        [[side * 25, 0, 0], 12.5],
        [[side * 28, 0, 0], 12.5],
      ],
      of.coal,
      PART + 1,
    );
    bar.tube(
      [
        [[side * 30, 0, 0], 9.5],
        [[side * 33, 0, 0], 9.5],
      ],
      of.coral,
      PART + 2,
    );
    bar.tube(
      [
        [[side * 34.5, 0, 0], 3],
        [[side * 36, 0, 0], 3],
      ],
      of.silver,
      PART + 3,
    );
  }
  back.tube(
    [
      [[-6, 6, 28], 0.9],
      [[0, 10, 16], 0.9],
      [[6, 6, 28], 0.9],
    ],
    light.warm,
    PART + 4,
  );
  back.ball([0, 11.4, 13], [5, 1.8, 5], of.amber, PART + 5);
  back.ball([0, 12.8, 13], [3.6, 0.9, 3.6], light.paper, PART + 6);
  neck.box([0, 11, 5], [2, 2.4, 1.4], light.warm, PART + 7);
};

/** The rake that turned the ashes: iron teeth wider than his shoulders, with coals still in them. */
export const ashRake: Growth = ({ grips: [grip], back }) => {
  grip.tube(
    [
      [[0, 0, -36], 1.5],
      [[2, 2, 42], 1.5],
    ],
    of.iron,
    PART,
  );
  // The origin lies one unit past the handle's end at [2, 2, 42], so the comb stays joined to it.
  // A change to that end has to be repeated here.
  const comb = grip.from([2, 2, 43], 0.4);
  comb.tube(
    [
      [[-17, 0, 0], 2],
      [[17, 0, 0], 2],
    ],
    of.iron,
    PART + 1,
  );
  for (const tooth of [-16, -9.6, -3.2, 3.2, 9.6, 16]) {
    comb.tube(
      [
        [[tooth, 0, 0], 1.4],
        [[tooth, 6, -11], 0.7],
      ],
      of.steel,
      PART + 1,
    );
    // Only the four inner teeth hold a coal; those at 16 on either side fail the test. The shift
    // of 2 moves each coal off its tooth into the gap, which is 6.4 wide.
    if (Math.abs(tooth) < 14) comb.ball([tooth + 2, 4, -3], [2.2, 2, 2], EMBER, PART + 2);
  }
  /** An urn on the back, alight. */
  back.tube(
    [
      [[0, -12, 4], 7],
      [[0, -13, 14], 10],
      [[0, -13, 22], 7],
    ],
    of.umber,
    PART + 3,
  );
  // The flames start at 23, just above the urn's mouth at 22, and end at 36, 41 and 34. The factor
  // 1.4 makes the outer two lean apart.
  for (const [side, high] of [
    [-4, 12],
    [0, 17],
    [4, 10],
  ] as const)
    back.tube(
      [
        [[side, -13, 23], 3.6],
        [[side * 1.4, -14, 24 + high], 0.7],
      ],
      EMBER,
      PART + 4,
    );
};

/** A drain cover has grown into the back like a shell. */
export const drainCover: Growth = ({ back, fists }) => {
  const cover = back.from([0, -13, 30]);
  // Radius of the rim, and also the basis for the length of the bars, so the grating follows when
  // it changes. The moss below has fixed places close inside this radius and would not follow.
  const wide = 29;
  ring(cover, [0, 0, 0], [wide, 0, 0], [0, 0, wide], 2.8, () => of.iron);
  for (const side of [-22, -14.7, -7.3, 0, 7.3, 14.7, 22]) {
    // Half the length of a chord, by Pythagoras, so each bar ends on the rim: 29 at the centre and
    // about 18.9 at side 22. A side beyond the radius would give NaN.
    const high = Math.sqrt(wide ** 2 - side ** 2);
    cover.tube(
      [
        [[side, 0, -high], 2],
        [[side, 0, high], 2],
      ],
      of.rust,
      PART + 1,
    );
  }
  cover.tube(
    [
      [[-wide, 0, 0], 2.4],
      [[wide, 0, 0], 2.4],
    ],
    of.iron,
    PART + 1,
  );
  for (const [side, up] of [
    [-24, -15],
    [12, -26],
    [27, 6],
  ] as const)
    cover.tube(
      [
        [[side, 1, up], 2.6],
        [[side + 1, 2, up - 13], 1],
      ],
      of.moss,
      PART + 2,
    );
  for (const fist of fists) fist.ball([0, 0, 2], [6, 6, 6.4], of.moss, PART + 3);
};

/** A shield as tall as a door, bent and clear, and pauldrons that have burst their straps. */
export const riotWall: Growth = ({ back, grips: [, grip] }) => {
  const wall = grip.from([0, 6, 6], -0.25);
  // Three flat panes stand in for a curve: the outer two sit 2 further back and turn in opposite
  // directions. Their centres are 9 apart with a width of 5 to either side, so neighbours overlap
  // and the bend shows no gap.
  for (const [side, front, turn] of [
    [-9, -2, 0.35],
    [0, 0, 0],
    [9, -2, -0.35],
  ] as const) {
    const pane = wall.from([side, front, 0], turn);
    // Order matters here: border and dark band return before the glare is worked out, so the
    // streak never crosses them. The glare is centred where x = up * 4 - 1.6, which is the middle
    // of the pane at up = 0.4.
    pane.box([0, 0, 0], [5, 1, 31], of.sky, PART, (x, _, up) => {
      if (Math.abs(up) > 0.95) return of.coal;
      if (up > -0.2 && up < 0.04) return of.coal;
      return Math.abs(x - up * 4 + 1.6) < 0.5 ? light.paper : of.sky;
    });
  }
  // These marks lie on the dark band of the panes, which covers about -6 to 1 in height, so they
  // have to move with the band's limits.
  for (const [side, up] of [
    [-6, -2],
    [-2, -2],
    [2, -2],
    [6, -2],
  ] as const)
    wall.dab([side, 2, up], light.paper, 2, 3, 4);
  for (const side of [-1, 1]) {
    back.ball([side * 16, 0, 28], [8.6, 8.6, 6.4], of.slate, PART + 1);
    back.ball([side * 17, 0, 32], [6.6, 6.6, 4], of.coal, PART + 2);
  }
};

/** The mask has swallowed the head, and the torch burns as long as an arm. */
export const weldingHead: Growth = ({ neck, fists: [fist], back }) => {
  neck.box([0, 6, 9], [13, 7, 16], of.slate, PART, (side, __, up) =>
    Math.abs(side) > 0.88 || Math.abs(up) > 0.92 ? of.amber : of.slate,
  );
  neck.box([0, 13.4, 13], [9.4, 0.9, 4.6], glow(0x16242c), PART + 1, (side, _, up) =>
    side < -0.2 && up > 0.1 ? light.jade : glow(0x16242c),
  );
  neck.box([0, 13.4, 0], [5, 0.9, 1.2], of.coal, PART + 2);
  fist.tube(
    [
      [[0, 0, 0], 2.4],
      [[0, 1, 9], 2],
    ],
    of.iron,
    PART + 3,
  );
  fist.tube(
    [
      [[0, 1, 10], 2.4],
      [[0, 3, 30], 0.6],
    ],
    FLAME,
    PART + 4,
  );
  // A thinner core inside the flame: it leaves the nozzle at the same point, but ends at 20 where
  // the flame goes on to 30.
  fist.tube(
    [
      [[0, 1, 10], 1.3],
      [[0, 2, 20], 0.6],
    ],
    light.paper,
    PART + 5,
  );
  for (const [side, tone] of [
    [-8, of.coral],
    [8, of.jade],
  ] as const) {
    back.tube(
      [
        [[side, -13, 2], 7],
        [[side, -13, 38], 7],
      ],
      tone,
      PART + 6,
    );
    back.tube(
      [
        [[side, -13, 44], 2.4],
        [[side, -13, 49], 2.4],
      ],
      of.amber,
      PART + 7,
    );
  }
};

/** The sign of the shop that never closed, torn off with its bracket, and still lit. */
export const shopSign: Growth = ({ back }) => {
  for (const side of [-8, 8])
    back.tube(
      [
        [[side, -9, 4], 1.5],
        [[side, -10, 58], 1.5],
      ],
      of.iron,
      PART,
    );
  const sign = back.from([0, -10, 64], 0.1);
  // The tests run from the top down, so each one may assume that those before it failed. What
  // remains, from -0.6 to 0.16, is the pale field for the digits.
  sign.box([0, 0, 0], [28, 3, 10], of.paper, PART + 1, (_, __, up) =>
    up > 0.5 ? of.orange : up > 0.16 ? of.coral : up < -0.6 ? of.jade : light.paper,
  );
  /** "24", as far as it still lights up. */
  const digits = ['11.1.1', '.1.1.1', '11.111', '1....1', '11...1'];
  // The strings read as a viewer sees them, while side runs the other way for someone facing the
  // figure, hence the minus: column 0 lands at 6 and column 5 at -6. Rows descend from 1.4 to -4.6
  // and so stay on the pale field; a sixth row would run into the green stripe.
  digits.forEach((row, y) =>
    [...row].forEach((bit, x) => bit === '1' && sign.dab([-(x - 2.5) * 2.4, 4, 1.4 - y * 1.5], of.brick, 2.2, 1.5, 6)),
  );
  sign.tube(
    [
      [[26, 1, -10], 0.8],
      [[30, 2, -24], 0.8],
    ],
    of.coal,
    PART + 2,
  );
  sign.ball([30, 2, -24], [2, 2, 2], light.lamp, PART + 3);
};

/** A mast along the spine, with a dish that listens over the left shoulder. */
export const mast: Growth = ({ back }) => {
  for (const side of [-3, 3])
    back.tube(
      [
        [[side, -9, 0], 1.4],
        [[side * 0.4, -11, 74], 0.9],
      ],
      of.steel,
      PART,
    );
  // Height and half-width of each crossbar, shortening towards the top. The lamps in the loop take
  // the same width and so stay on the tips.
  for (const [up, wide] of [
    [40, 15],
    [52, 12],
    [63, 8],
  ] as const) {
    back.tube(
      [
        [[-wide, -10, up], 1],
        [[wide, -10, up], 1],
      ],
      of.silver,
      PART + 1,
    );
    for (const side of [-wide, wide]) back.ball([side, -10, up], [1.8, 1.8, 1.8], light.coral, PART + 2);
  }
  back.ball([0, -11, 76], [2.4, 2.4, 2.4], light.coral, PART + 2);
  const dish = back.from([-21, -4, 34], 0.35);
  dish.tube(
    [
      [[14, -4, -8], 1.6],
      [[0, 0, 0], 1.6],
    ],
    of.steel,
    PART + 3,
  );
  // Paper tone goes only to the hollow that faces forward; the front test keeps the back silver,
  // and the 0.8 limit leaves a silver rim.
  dish.ball([0, 0, 0], [14, 3.4, 14], of.silver, PART + 4, (side, front, up) =>
    front > 0.1 && Math.hypot(side, up) < 0.8 ? of.paper : of.silver,
  );
  dish.tube(
    [
      [[0, 3, 0], 1],
      [[0, 11, 1], 1],
    ],
    of.iron,
    PART + 5,
  );
  dish.ball([0, 12, 1], [2.4, 2.4, 2.4], light.jade, PART + 5);
};

/** A crown of pipes, the chain of a ship over the shoulders, and its anchor. */
export const anchor: Growth = ({ neck, back, grips: [grip] }) => {
  // Nine pipes stand 40 degrees apart and lean outward by the factor 1.3. Their tops repeat 26,
  // 30, 34. As nine is odd, the first and the last pipe are neighbours of the same amber.
  for (let i = 0; i < 9; i++) {
    const turn = (i / 9) * Math.PI * 2;
    const [side, front] = [Math.sin(turn) * 8.4, Math.cos(turn) * 8.4];
    neck.tube(
      [
        [[side, front, 16], 1.9],
        [[side * 1.3, front * 1.3, 26 + (i % 3) * 4], 1.9],
      ],
      i % 2 ? of.rust : of.amber,
      PART,
    );
  }
  chain(
    back,
    [
      [-16, 2, 28],
      [-6, 13, 16],
      [12, 12, 6],
    ],
    3,
    of.steel,
  );
  // The same path with side negated. Each chain ends beyond the middle on the other side, so the
  // two cross on the chest; a change to one needs its mirror in the other.
  chain(
    back,
    [
      [16, 2, 28],
      [6, 13, 16],
      [-12, 12, 6],
    ],
    3,
    of.steel,
  );
  const hook = grip.from([0, 3, 0], 0.3);
  hook.tube(
    [
      [[0, 0, 14], 2.4],
      [[0, 0, -26], 2.8],
    ],
    of.iron,
    PART + 5,
  );
  hook.tube(
    [
      [[-8, 0, 9], 1.9],
      [[8, 0, 9], 1.9],
    ],
    of.iron,
    PART + 5,
  );
  for (const side of [-1, 1]) {
    hook.tube(
      [
        [[0, 0, -26], 3],
        [[side * 11, 0, -22], 2.8],
        [[side * 16, 0, -12], 1.8],
      ],
      of.iron,
      PART + 5,
    );
    hook.ball([side * 14.4, 0, -12], [4, 1.8, 3.4], of.rust, PART + 6);
  }
  // With its centre at 18 and a radius of 4, the ring's lowest point meets the top of the shank at
  // 14.
  ring(hook, [0, 0, 18], [4, 0, 0], [0, 0, 4], 1.2, () => of.steel);
};

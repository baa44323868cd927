/*
 * Draws wearable props and weapons for figures, each as a function that takes anchors from a
 * `Trunk` and puts boxes, balls, tubes and dabs on them. The anchor decides how a piece moves:
 * parts on `back` tilt with the body, parts on `neck` and `grips` stay upright, and parts on
 * `fists` follow the forearm. Larger pieces first derive their own origin with `from`, so the
 * positions after it are relative to the piece. No growth here lets `deed` change its shape, so a
 * special attack shows only through the moving anchors. Part numbers count up from 70, clear of
 * the 66 and 67 that `ring` and `chain` use by default.
 */
import { glow } from '../../kit/color.ts';
import { light, of } from '../../kit/palette.ts';
import { chain, ring, type Growth } from './growth.ts';

/** Growths of the bosses in the streets and the first districts. */

const PART = 70;
const GLASS = glow(0x9fd0d8, 0x1a2433);
const EMBER = glow(0xff9a3c);
const FLAME = glow(0xa9e6ff);

/** A car door with its window on the arm, and the bumper around the neck. */
export const carDoor: Growth = ({ back, grips: [, grip] }) => {
  // The upright grip of the left hand carries the door, so it doesn't tip with the forearm. Moving
  // this one origin moves the panel, window frame, glass and handle together.
  const door = grip.from([-2, 5, 4], -0.2);
  // Sizes are half extents, and the callback sees positions as shares of them from -1 to 1. The
  // silver strip from -0.3 to -0.16 therefore lies 3.6 to 1.9 below the middle of the panel.
  door.box([0, 0, -2], [13, 1.8, 12], of.coral, PART, (_, __, up) => (up > -0.3 && up < -0.16 ? of.silver : of.coral));
  for (const side of [-12, 12]) door.box([side, 0, 17], [1.4, 1.6, 8], of.coral, PART);
  door.box([0, 0, 26], [13, 1.6, 1.6], of.coral, PART);
  // Two streaks of reflection cross the glass in opposite slants. At half height, where `up` is 0,
  // the first covers sides from -0.09 to 0.09 and the second from -0.37 to -0.23.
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

/** A hawker's carrying pole, bent by two baskets as wide as the body. */
export const shoulderPole: Growth = ({ back, deed: _ }) => {
  const pole = back.from([0, -2, 30], 0.5);
  // The ends lie 5 lower than the middle and are thinner, which makes the pole look bent by its
  // load.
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
  for (const side of [-34, 34]) {
    // Three cords spread from one point near the pole's end to the left, right and front of the
    // basket. There is none at the rear.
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
    // Five flattened balls make the basket, from radius 8.4 at height -36 to radius 10.8 at -26.4.
    // Each reaches 2.4 up and down, the same as the step between them, so the layers overlap
    // without gaps.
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

/** A front door, roped to the chest. */
export const frontDoor: Growth = ({ back }) => {
  // Taking absolute values mirrors one half of the pattern, so a single test yields four panels:
  // two columns, above and below a middle rail. A point at side 0.5 and up 0.5 is in a panel,
  // while side 0.1 falls on the middle post and stays plain wood.
  back.box([0, 12, 6], [15, 1.6, 28], of.wood, PART, (side, _, up) => {
    const [x, y] = [Math.abs(side), Math.abs(up)];
    if (x > 0.86 || y > 0.93) return of.umber;
    const panel = x > 0.14 && x < 0.74 && ((up > 0.14 && up < 0.8) || (up < -0.08 && up > -0.8));
    return panel ? [of.wood, -1] : of.wood;
  });
  // The door's front face is at 13.6, so ropes centred at 13 with a radius of 1.2 stand out from
  // it by 0.8. One end is 2 higher, which keeps them from looking ruled.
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

/** Three scalpels on each hand, as long as a forearm, and a lit lamp on the forehead. */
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
      // The blade starts where the handle ends and fans out further: an `out` of 3.6 begins at 2.2
      // in the fist and ends at 6.1. Index 1 is the left hand, whose blades are 2 longer.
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
  neck.ball([0, 12.4, 18], [3, 1.4, 3], light.lamp, PART + 4);
};

/** A mouth that is split wide open, with teeth as long as fingers. */
export const splitGrin: Growth = ({ neck }) => {
  neck.ball([0, 17, 9], [10, 2.6, 5], glow(0x31131c), PART);
  // Outer teeth sit further back and a little lower, so the row follows the curve of the mouth.
  // Each tapers downwards from 1.3 to 0.5.
  for (const i of [-3, -2, -1, 0, 1, 2, 3]) {
    neck.tube(
      [
        [[i * 2.5, 19.4 - Math.abs(i) * 0.5, 12 - Math.abs(i) * 0.3], 1.3],
        [[i * 2.5, 19.6 - Math.abs(i) * 0.5, 8.8], 0.5],
      ],
      of.bone,
      PART + 1,
    );
    // The remainder is -1 for negative odd numbers, which also counts as true, so lower teeth
    // appear at -3, -1, 1 and 3 and point upwards between the upper ones.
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

/** A stopwatch as large as a tyre with a dial on both sides, and a whistle in the mouth. */
export const stopwatch: Growth = ({ grips: [grip], neck }) => {
  const watch = grip.from([0, 3, -22], -0.7);
  watch.ball([0, 0, 0], [16, 5, 16], of.silver, PART, (side, front, up) => {
    const far = Math.hypot(side, up);
    if (far > 0.84) return Math.abs(front) > 0.2 ? of.steel : of.silver;
    // With `side` as the first argument, the angle is zero at the top and grows towards positive
    // `side`, like a clock. A point at side 0.7 and up 0 gives 15, a whole number, so it lies on
    // an hour mark. Adding 12 only shifts the range to 6 to 18 and doesn't move the marks.
    const hour = (Math.atan2(side, up) / Math.PI) * 6 + 12;
    if (far > 0.6 && Math.abs(hour - Math.round(hour)) < 0.16) return of.coal;
    return light.paper;
  });
  // The hands start just outside the case, which is 5 deep to each side, and are drawn once for
  // each dial.
  for (const [side, up, thick] of [
    [-7.4, 6.4, 1.3],
    [0, 9, 0.9],
  ] as const)
    for (const face of [-1, 1])
      watch.tube(
        [
          [[0, face * 5.4, 0], thick],
          [[side, face * 4.4, up], thick],
        ],
        light.coral,
        PART + 1,
      );
  watch.tube(
    [
      [[0, 0, 15], 2.6],
      [[0, 0, 20], 2.6],
    ],
    of.steel,
    PART + 2,
  );
  watch.ball([0, 0, 21], [4, 4, 2.4], of.coral, PART + 3);
  for (const side of [-11.6, 11.6]) watch.ball([side, 0, 12.4], [2.8, 2.8, 2.8], of.coral, PART + 3);
  neck.box([0, 11.4, 3.6], [1.7, 2.4, 1.1], of.silver, PART + 4);
};

/** A furnace shovel with a heap of glowing ash. */
export const ashShovel: Growth = ({ grips: [grip] }) => {
  // The shaft passes within about 1 of the grip's origin, so it runs through the fist on its way
  // from the blade end behind to the pan in front.
  grip.tube(
    [
      [[0, -22, -20], 1.5],
      [[0, 14, 11], 1.5],
    ],
    of.wood,
    PART,
  );
  grip.tube(
    [
      [[-5, -23, -21], 1.6],
      [[5, -23, -21], 1.6],
    ],
    of.iron,
    PART + 1,
  );
  const pan = grip.from([0, 25, 14]);
  pan.box([0, 0, 0], [16, 13, 1.4], of.steel, PART + 2);
  for (const side of [-16, 16]) pan.box([side, -1, 2.4], [1.4, 12, 3], of.steel, PART + 2);
  pan.box([0, -13, 3], [16, 1.4, 3.6], of.iron, PART + 2);
  // The lower half of the ball gets no tone, which leaves only a dome of embers above the pan. Its
  // top, above 0.62, is the brightest.
  pan.ball([0, 0, 2], [14.6, 11.6, 12], EMBER, PART + 3, (_, __, up) =>
    up < 0 ? undefined : up > 0.62 ? light.lamp : EMBER,
  );
  for (const [side, front, up] of [
    [-11, 6, 4],
    [-3, 11, 4],
    [6, 10, 5],
    [12, 2, 5],
    [-7, 4, 10],
    [3, 5, 11],
    [9, -3, 10],
    [-11, -5, 6],
    [-2, -4, 13],
    [2, -10, 8],
  ] as const)
    pan.ball([side, front, up], [4.6, 4.4, 3.8], of.coal, PART + 4);
  // The base of each flame is fixed at 10, inside the heap, and `high` sets only the tip: 9, 14
  // and 8 give tips at 23, 28 and 22.
  for (const [side, front, high] of [
    [-8, 0, 9],
    [1, 2, 14],
    [8, 1, 8],
  ] as const)
    pan.tube(
      [
        [[side, front, 10], 3],
        [[side + 1.6, front, 14 + high], 0.6],
      ],
      EMBER,
      PART + 6,
    );
  for (const [side, front, up] of [
    [-7, 2, 28],
    [8, -2, 30],
    [13, 3, 23],
  ] as const)
    pan.ball([side, front, up], [1.5, 1.5, 1.5], EMBER, PART + 5);
};

/** A drain cover on the back, like a turtle's shell. */
export const drainCover: Growth = ({ back, fists }) => {
  const cover = back.from([0, -13, 30]);
  const wide = 29;
  ring(cover, [0, 0, 0], [wide, 0, 0], [0, 0, wide], 2.8, () => of.iron);
  for (const side of [-22, -14.7, -7.3, 0, 7.3, 14.7, 22]) {
    // Half the length of a chord, so that each bar ends on the rim: at side 22 it is about 18.9,
    // and at side 0 the full 29. A bar placed further out than `wide` would give NaN.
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

/** A curved, transparent shield as tall as a door, and shoulder armour with burst straps. */
export const riotWall: Growth = ({ back, grips: [, grip] }) => {
  const wall = grip.from([0, 6, 6], -0.25);
  // The outer panes are set back by 2 and turned in opposite directions, so three flat boxes read
  // as one curved shield.
  for (const [side, front, turn] of [
    [-9, -2, 0.35],
    [0, 0, 0],
    [9, -2, -0.35],
  ] as const) {
    const pane = wall.from([side, front, 0], turn);
    // The dark edges and the band are tested first, so the streak never crosses them. The streak
    // leans steeply: its centre runs from side -1 at up 0.15 to side 1 at up 0.65, in every pane
    // alike.
    pane.box([0, 0, 0], [5, 1, 31], of.sky, PART, (x, _, up) => {
      if (Math.abs(up) > 0.95) return of.coal;
      if (up > -0.2 && up < 0.04) return of.coal;
      return Math.abs(x - up * 4 + 1.6) < 0.5 ? light.paper : of.sky;
    });
  }
  // These marks sit at height -2, within the dark band, which spans about -6.2 to 1.2 on the
  // middle pane.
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

/** A welding mask over the whole head, and a torch with a flame as long as an arm. */
export const weldingHead: Growth = ({ neck, fists: [fist], back }) => {
  neck.box([0, 6, 9], [13, 7, 16], of.slate, PART, (side, __, up) =>
    Math.abs(side) > 0.88 || Math.abs(up) > 0.92 ? of.amber : of.slate,
  );
  // The mask's front face is at 13 and this plate reaches 14.3, so the visor stands proud of it.
  // One upper corner is tinted as a reflection.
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

/** The lit sign of a 24-hour shop on the back, with its bracket. */
export const shopSign: Growth = ({ back, neck }) => {
  for (const side of [-8, 8]) {
    // One pair of struts tilts with the back and the other stays upright with the neck, so the
    // bracket has a joint where the two meet.
    back.tube(
      [
        [[side, -9, 2], 1.5],
        [[side, -10, 30], 1.5],
      ],
      of.iron,
      PART,
    );
    neck.tube(
      [
        [[side, -10, 0], 1.5],
        [[side, -11, 30], 1.5],
      ],
      of.iron,
      PART,
    );
  }
  /** The sign stays upright however far the back is bent. */
  const sign = neck.from([0, -11, 36], 0.1);
  // The tests run from the top down, and their order sets the stripes. The pale field is what
  // remains between -0.6 and 0.16, or -6 to 1.6 in height, and the digits must fit into it.
  sign.box([0, 0, 0], [28, 3, 10], of.paper, PART + 1, (_, __, up) =>
    up > 0.5 ? of.orange : up > 0.16 ? of.coral : up < -0.6 ? of.jade : light.paper,
  );
  /** The number 24 with some segments missing. */
  const digits = ['11.1.1', '.1.1.1', '11.111', '1....1', '11...1'];
  // The minus sign puts the first column at side 6 and the last at -6, because positive `side` is
  // the body's right, which a viewer in front sees on the left. Rows run from height 1.4 down to
  // -4.6, and dots draw nothing.
  digits.forEach((row, y) =>
    [...row].forEach((bit, x) => bit === '1' && sign.dab([-(x - 2.5) * 2.4, 4, 1.4 - y * 1.5], of.brick, 2.2, 1.5, 6)),
  );
};

/** A radio mast along the spine, with a dish above the left shoulder. */
export const mast: Growth = ({ back }) => {
  // The two legs lean together, from 3 off the middle at the foot to 1.2 at the top.
  for (const side of [-3, 3])
    back.tube(
      [
        [[side, -9, 0], 1.4],
        [[side * 0.4, -11, 74], 0.9],
      ],
      of.steel,
      PART,
    );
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
  // Only the front of the flattened ball gets the pale face, and the outer fifth of its radius
  // stays silver as a rim.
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

/** A crown of pipes, a ship's chain over the shoulders, and its anchor. */
export const anchor: Growth = ({ neck, back, grips: [grip] }) => {
  // Nine pipes stand 40 degrees apart, starting at the front, and flare from radius 8.4 to 10.9.
  // Their tops repeat the heights 26, 30 and 34. As nine is odd, the last pipe and the first are
  // neighbours of the same tone.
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
  // Each leg gets its own number of links: the first is about 19.1 long, and divided by 3 * 1.7
  // this rounds to 4. No link is drawn on the last point of the path, so the chain stops a little
  // short of it.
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
  // With radius 4 around height 18, the bottom of the ring meets the top of the shank at 14.
  ring(hook, [0, 0, 18], [4, 0, 0], [0, 0, 4], 1.2, () => of.steel);
};

/** Lacquered armour plates with red lacing from shoulder to elbow. */
export const greatSleeves: Growth = ({ back }) => {
  // Plates step outwards by 1.6 and down by 4.4, and `side` mirrors both their place and their
  // turn. They hang from the back, so they tilt with the body and don't follow a raised arm.
  for (const side of [-1, 1])
    for (let i = 0; i < 4; i++)
      back
        .from([side * (14 + i * 1.6), 0, 28 - i * 4.4], side * -0.2)
        .box([0, 0, 0], [3, 7.4, 2.4], i % 2 ? of.navy : of.coal, PART + i, (_, __, up) =>
          up < -0.4 ? of.coral : i % 2 ? of.navy : of.coal,
        );
};

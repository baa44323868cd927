/*
 * Draws short clips of players resting, sitting, bandaging, fishing and working at a laptop, and
 * writes a JSON catalog beside the pictures of each activity. The default export offers the keys
 * of `PARTS` as parts and calls the function stored under the requested key, so a new entry there
 * becomes a part without further registration. A part turns a look and a pose into cells, which
 * are either filed singly or laid out by `sheet`, and the resulting records go into its catalog.
 * The order of `GENDERS` ties the rows of the shared sheets to the bodies, so the row arithmetic
 * depends on it.
 */
import { ART_PROVIDER } from '../../../client/renderer/art-formats.ts';
import { family, type Output } from '../../kit/output.ts';
import { light, of } from '../../kit/palette.ts';
import { blit, bounds, enlarge, put, raster, type Raster } from '../../kit/raster.ts';
import { SOURCE, filed } from '../../kit/record.ts';
import { dressed } from '../../people/worn/dress.ts';
import { FRAME, figure } from '../../people/figure.ts';
import { hairPatches } from '../../people/heads/hair-patches.ts';
import type { Look } from '../../people/look.ts';
import { bandage, code, fish, goToBed, sit } from '../../people/doings/pastimes.ts';
import { BODIES, PIVOT, SIZE, cutToBands, playerFrame } from '../../people/player.ts';
import type { Pose } from '../../people/pose.ts';
import { skeleton, type Direction } from '../../people/skeleton.ts';

/** Players who sleep, sit, fish and look after their wounds. */

const GENDERS = Object.values(BODIES);
/**
 * Height of a cell, and its usual width. `withRod` draws at half this size and doubles the result,
 * so the number has to stay even.
 */
const CELL = 192;

/** A sheet of player frames, row by row. */
function sheet(columns: number, rows: number, cell: (column: number, row: number) => Raster, width = CELL): Raster {
  const whole = raster(columns * width, rows * CELL);
  for (let row = 0; row < rows; row++)
    for (let column = 0; column < columns; column++) blit(whole, cell(column, row), column * width, row * CELL);
  return whole;
}

/**
 * Nothing ties this to the call of `sheet`: both must be given the same columns, rows and width,
 * or the catalog describes cells that are not where it says.
 */
const grid = (columns: number, rows: number, width = CELL): object => ({ columns, rows, frameSize: [width, CELL] });
const count = (length: number): number[] => Array.from({ length }, (_, i) => i);
/**
 * The keys are genders and not the ids of `BODIES`, so two bodies of one gender would leave only
 * the later one in the catalog.
 */
const bySkin = <T>(make: (look: Look, gender: string) => T): Record<string, T> =>
  Object.fromEntries(GENDERS.map(({ gender, look }) => [gender, make(look, gender)]));

/** Width of a cell with the fishing rod, which is longer than a person is tall. */
const WATERSIDE = 240;

const BAMBOO = { light: 0xe0b25c, dark: 0x9c6a34, node: 0x7a4d26 };

/**
 * A bamboo rod from behind the hands to `tip`, bent by `bow` pixels. Over the water it drops by at most two pixels a
 * column: the game takes anything lower for the line, and erases it.
 */
function withRod(look: Look, pose: Pose, tip: readonly [number, number], bow: number): Raster {
  const stage = figure(look, pose, 'south-east', SIZE);
  const half = raster(WATERSIDE / 2, CELL / 2);
  // Puts the foot point at (48, 92) of the half-size canvas, which becomes (96, 184) after
  // doubling. The canvas is 120 wide instead of 96, and the additional 24 columns lie on the
  // right, where the rod reaches out.
  const [ox, oy] = [48 - Math.round(FRAME.footX * SIZE), 92 - Math.round(FRAME.footY * SIZE)];
  blit(half, stage.develop(), ox, oy);
  // The hand is worked out from the same pose, direction and `SIZE` as the figure above. If one of
  // them were changed in a single place, the rod would no longer meet the hand.
  const hand = stage.project(skeleton(pose, look.build, 'south-east', SIZE * look.build.height).arms[0].hand);
  const butt = [Math.round(hand.x) + ox - 8, Math.round(hand.y) + oy + 5] as const;
  // The rod is drawn column by column to the right, so `tip` must lie to the right of the butt.
  // With both in one column, `share` would be 0 / 0.
  const long = tip[0] - butt[0];
  for (let i = 0; i <= long; i++) {
    const share = i / long;
    // `4 * share * (1 - share)` is 0 at both ends and 1 in the middle, so `bow` is the rise at the
    // middle in half-size pixels. A bow of 12 lifts the middle by 12 and leaves butt and tip in
    // place.
    const [x, y] = [butt[0] + i, Math.round(butt[1] + (tip[1] - butt[1]) * share - bow * 4 * share * (1 - share))];
    const grip = i < 12;
    // Nodes fall on multiples of 9, but 0 and 9 are hidden by the grip, so the first visible one
    // is at column 18.
    put(half, x, y, grip ? of.umber[2] : i % 9 === 0 ? BAMBOO.node : BAMBOO.light);
    // The dark underside stops at 94 % of the length, which leaves the tip one pixel thin.
    if (share < 0.94) put(half, x, y + 1, grip ? of.umber[1] : BAMBOO.dark);
    if (grip) put(half, x, y - 1, of.umber[3]);
  }
  const reel = [butt[0] + 11, butt[1] - 2] as const;
  for (const [x, y, tone] of [
    [0, 0, 3],
    [1, 0, 2],
    [2, 0, 1],
    [0, 1, 2],
    [1, 1, 0],
    [2, 1, 1],
    [0, 2, 1],
    [1, 2, 1],
    [2, 2, 0],
  ] as const)
    put(half, reel[0] + x, reel[1] + y, of.silver[tone]);
  return cutToBands(enlarge(half, 2), look);
}

const PYJAMAS: Record<string, Partial<Look>> = {
  male: { top: of.sky, bottom: of.sky },
  female: { top: of.rose, bottom: of.rose },
};

const PARTS: Record<string, (out: Output) => void> = {
  rest(out) {
    /** Drawn in the game's scale, with the hips over the middle of the bed. */
    const sleeper = (look: Look, i: number): Raster => {
      const canvas = raster(CELL, CELL);
      // The last argument stays at 0.22 up to frame 3 and then grows by 0.08 a frame, reaching
      // 0.54 in frame 7.
      const drawn = figure(look, goToBed(i), 'south-west', 1, 0.22 + Math.max(0, i - 3) * 0.08).develop();
      // Moves the foot point to (96, 124), the same point that the catalog gives as `anchor`;
      // change both together.
      blit(canvas, drawn, 96 - FRAME.footX, 124 - FRAME.footY);
      return canvas;
    };
    const lie = (look: Look, gender: string) => {
      // The pyjamas come after the look and so replace its clothes. Shoes in the colours of the
      // skin make the feet appear bare.
      const worn: Look = { ...look, ...PYJAMAS[gender], sleeves: 1, trousers: 1, shoes: look.skin };
      const clip = (other: Look): Raster[] => count(8).map((i) => sleeper(other, i));
      return {
        frames: clip(worn).map((picture, i) => filed(out, `rest-pajamas-v1/${gender}/${i}.png`, picture)),
        hair: hairPatches(worn, clip, 8, `rest-pajamas-v1/hair/${gender}`, out),
        scale: 1,
        anchor: [96, 124],
        offsetY: -26,
      };
    };
    out.json('rest-pajamas-v1/catalog.json', {
      provider: ART_PROVIDER,
      source: SOURCE,
      visualReview: true,
      scope: 'rest-only-body-frames',
      skins: bySkin(lie),
    });
  },

  sit(out) {
    const seated = (look: Look, gender: string) => {
      const pictures = count(8).map((i) => playerFrame(look, sit(i / 8), 'south-east'));
      // Measured in the first frame alone, so the catalog has one seated height for the whole
      // clip.
      const { top } = bounds(pictures[0]!);
      return {
        frames: pictures.map((picture, i) => filed(out, `sitting-rest-v1/${gender}/${i}.png`, picture)),
        frameMs: 240,
        standingHeight: 175,
        seatedHeight: PIVOT[1] - top,
        renderScale: 1,
        anchor: PIVOT,
      };
    };
    out.json('sitting-rest-v1/catalog.json', {
      provider: ART_PROVIDER,
      source: SOURCE,
      visualReview: true,
      skins: bySkin(seated),
    });
  },

  bandage(out) {
    const facings: readonly Direction[] = ['south', 'south-east', 'south-west'];
    // Six rows are two bodies with three facings each. Row 5 is the second body (5 / 3 rounded
    // down is 1) facing south-west (5 % 3 is 2), and `g * 3 + i` below must give the same row.
    const picture = sheet(9, 6, (column, row) =>
      playerFrame(
        { ...GENDERS[Math.floor(row / 3)]!.look, right: { kind: 'roll', ramp: of.paper } },
        bandage(column),
        facings[row % 3]!,
      ),
    );
    const skins = Object.fromEntries(
      GENDERS.map(({ gender }, g) => [
        gender,
        Object.fromEntries(facings.map((facing, i) => [facing, { row: g * 3 + i, frames: count(9) }])),
      ]),
    );
    out.json('player-bandage-v2/catalog.json', {
      provider: `${ART_PROVIDER} + Aseprite`,
      source: SOURCE,
      visualReview: true,
      sheet: { ...filed(out, 'player-bandage-v2/sheet.png', picture), ...grid(9, 6) },
      pivot: PIVOT,
      skins,
    });
  },

  fish(out) {
    const angler = (look: Look, i: number): Raster => {
      // Frames 0 to 29 are the wait: the sine runs through two full waves, so the tip sways
      // between rows 18 and 20 and comes back to its start.
      if (i < 30) return withRod(look, fish(i), [114, 19 + Math.round(Math.sin((i / 30) * Math.PI * 4))], 1);
      /** The fish pulls the tip of the rod down and towards the player. */
      const pull = (i - 30) / 9;
      // The jerk is switched off in frame 39, so the clip ends with the tip exactly at (88, 39).
      const jerk = i === 39 ? 0 : Math.round(Math.sin(i * 2) * 2);
      return withRod(look, fish(i), [Math.round(110 - pull * 22), Math.round(26 + pull * 13) + jerk], 5 + pull * 7);
    };
    // Each body takes five rows of eight, which hold its 40 frames. Row 6, column 2 is the second
    // body's frame 1 * 8 + 2 = 10.
    const picture = sheet(
      8,
      10,
      (column, row) => angler(GENDERS[Math.floor(row / 5)]!.look, (row % 5) * 8 + column),
      WATERSIDE,
    );
    out.json('player-fishing-v1/catalog.json', {
      provider: ART_PROVIDER,
      source: SOURCE,
      visualReview: true,
      sheet: { ...filed(out, 'player-fishing-v1/sheet.png', picture), ...grid(8, 10, WATERSIDE) },
      pivot: PIVOT,
      skins: bySkin((look, gender) => ({
        frames: count(40),
        hair: hairPatches(
          look,
          (other) => count(40).map((i) => angler(other, i)),
          8,
          `player-fishing-v1/hair/${gender}`,
          out,
        ),
      })),
    });
  },

  code(out) {
    const maker = dressed({
      skin: 'tan',
      hair: ['wave', 'black'],
      face: ['glasses'],
      hat: ['headset', 'coal'],
      top: 'violet',
      sleeves: 1,
      bottom: 'slate',
      shoes: 'paper',
    });
    const frames = count(8).map((i) =>
      filed(
        out,
        `dev-coding-v1/${i}.png`,
        playerFrame({ ...maker, left: { kind: 'laptop', ramp: light.cool } }, code(i / 8), 'south-east'),
      ),
    );
    out.json('dev-coding-v1/catalog.json', {
      provider: ART_PROVIDER,
      source: SOURCE,
      visualReview: true,
      frames,
      pivot: PIVOT,
      characterHeight: 175,
    });
  },
};

export default family<void>({ parts: Object.keys(PARTS), draw: (part, out) => PARTS[part]!(out) });

import { headgearBox, mouthPiece } from '../../../client/rig-rework-v1/body/generated-headgear.ts';
import { WORN_THINGS } from '../../../shared/items/worn-things.ts';
import type { CutOf } from '../../../shared/items/worn-things.ts';
import { own } from '../../../shared/kit/own.ts';
import type { Ramp } from '../../kit/color.ts';
import { of, type Tone } from '../../kit/palette.ts';
import { alphaAt, bounds, type Box, colorAt, crop, enlarge, mirror, put, type Raster } from '../../kit/raster.ts';
import { sub, type Paint, type Stage } from '../../kit/solid.ts';
import { run, stitched, type Thread } from '../../kit/stitches.ts';
import { drawHat, type Ball, type Frame } from '../heads/head.ts';
import type { HatKind } from '../look.ts';
import { SKULL, skullAxes, TRUNK } from './rig-body.ts';
import { WELDING_MASK } from '../heads/helmet-tables.ts';
import { HALF, HOLE, part, rows, scene, toeSink, turned, type RigView } from './rig-cells.ts';
import { onBody } from './rig-gear.ts';
import { banded, type Wear } from './rig-pieces.ts';
import { cell, VIEWS } from '../tables.ts';

/**
 * Clothes for the rig: one picture for each direction, with the proportions of the box into which the page draws it.
 * One pixel is two of the page's frame.
 */

/** The height of the belt above the crotch, and of the ankles below it. */
const BELT = 12.5;
const ANKLE = -25.5;

/** Hips and both legs. From the side one leg is drawn, which the page narrows for each. */
export const trousers = (view: RigView, { trunk = [], leg = [], bulk = 0.4 }: Wear): Raster => {
  const cloth = of[leg[0]?.[2] ?? 'slate'];
  const paint = banded(leg);
  const whole = part(view, (stage, at) => {
    const ahead = at(0, 1, 0);
    const on =
      (from: number): Paint =>
      (along, x, y) =>
        paint(from + along / 2, x * ahead[0] + y * ahead[1]) ?? HOLE;
    turned(
      stage,
      at,
      TRUNK.male.filter(([up]) => up <= BELT).map(([up, wide, deep]) => [up, wide + bulk * 0.4, deep + bulk * 0.4]),
      cloth,
      (up, side, front) => trunk.map((layer) => layer((up - 12) / 22, side, front)).findLast(Boolean) ?? cloth,
    );
    const apart = view === 'east' ? [0] : [-1, 1];
    const wide = view === 'east' ? 1.25 : 1;
    for (const side of apart) {
      const [hip, knee, ankle] = [at(side * 4.4, 0, 3), at(side * 5, 0, -11.5), at(side * 5, 0, ANKLE - 2)];
      const skin = { ramp: cloth, part: side > 0 ? 2 : 1 };
      stage.limb(hip, knee, (4.1 + bulk * 0.4) * wide, (3.5 + bulk * 0.4) * wide, { ...skin, paint: on(0) });
      stage.limb(knee, ankle, (3.5 + bulk * 0.4) * wide, (2.8 + bulk * 0.5) * wide, { ...skin, paint: on(0.5) });
    }
  });
  return rows(whole, 0, Math.min(whole.height, Math.round(BELT - ANKLE)));
};

/** Keeps highlights only near the left edge. The rest has the cloth's plain tone, which fits every direction. */
function evenly(picture: Raster, [, , cloth, lit]: Ramp): void {
  for (let y = 0; y < picture.height; y++)
    for (let x = Math.floor(0.12 * picture.width); x < picture.width; x++)
      if (colorAt(picture, x, y) === lit) put(picture, x, y, cloth);
}

/** The area from which the page takes the cloth for sleeves. */
const SWATCH = { left: 0.12, right: 0.3, top: 0.62, bottom: 0.8 } as const;

/**
 * Armour from the belt to the collar. An open coat shows a shirt, and above it the player's own neck. The side view is
 * drawn facing left.
 */
export function armour(view: RigView, wear: Wear): Raster {
  const drawn = onBody('male', view, [12, 33.5], wear, of.bone);
  const picture = view === 'east' ? mirror(drawn) : drawn;
  const { width, height } = picture;
  const cloth = of[wear.arm?.[0]?.[2] ?? 'coal'];
  evenly(picture, cloth);
  for (let y = Math.floor(SWATCH.top * height); y < SWATCH.bottom * height; y++)
    for (let x = Math.floor(SWATCH.left * width); x < SWATCH.right * width; x++) put(picture, x, y, cloth[2]);
  return picture;
}

/** Where a vest has the opening for the near arm when seen at an angle, as a fraction of its width. */
const ARMHOLE: Partial<Record<RigView, number>> = { 'south-east': 0.23, east: 0.48, 'north-east': 0.72 };

/** Extends a vest to its full width from the collar down, as the page cuts it to the body. */
function fillOut(vest: Raster): void {
  const { width, height } = vest;
  for (let y = Math.floor(0.14 * height); y < height; y++) {
    const row = Array.from({ length: width }, (_, x) => x).filter((x) => alphaAt(vest, x, y));
    const [first, last] = [row[0] ?? width, row.at(-1) ?? width];
    for (let x = 0; x < first; x++) put(vest, x, y, colorAt(vest, first, y));
    for (let x = last + 1; x < width; x++) put(vest, x, y, colorAt(vest, last, y));
  }
}

export const fieldVest = (view: RigView, wear: Wear): Raster => {
  const vest = onBody('male', view, [12, 33.5], wear);
  const { width, height, data } = vest;
  fillOut(vest);
  evenly(vest, of.olive);
  const across = ARMHOLE[view];
  if (across !== undefined)
    for (let y = 0; y < height; y++)
      for (let x = 0; x < width; x++)
        if (Math.hypot((x + 0.5 - across * width) / 2.2, (y - 0.38 * height) / 3.4) < 1)
          data.fill(0, (y * width + x) * 4, (y * width + x) * 4 + 4);
  /** Enlarged, as the page also reads pixels slightly beside the opening. */
  return enlarge(vest, 4);
};

type Draw = (stage: Stage, at: Frame, ball: Ball) => void;

/** A band around the head, at the height of the eyes or the mouth. */
const band =
  (up: number, high: number, ramp: Ramp, paint?: Paint): Draw =>
  (_stage, _at, ball) =>
    ball([0, 0.8, up], 8.8, 8.6, high, { ramp, part: 41, grain: [0, 0, 1], ...(paint && { paint }) });

const worn =
  (kind: HatKind, tone: Tone, trim: Tone = tone): Draw =>
  (stage, at, ball) =>
    drawHat(stage, kind, of[tone], of[trim], at, ball, SKULL);

const respirator: Draw = (stage, at, ball) => {
  band(8, 0.9, of.coal)(stage, at, ball);
  ball([0, 5.6, 5.6], 6.2, 5, 5, { ramp: of.iron, part: 42 });
  for (const side of [-1, 1]) ball([side * 5.4, 7.4, 3.6], 2.8, 2.8, 2.8, { ramp: of.steel, part: 43 });
};

const mask =
  (tone: Tone): Draw =>
  (_stage, _at, ball) => {
    ball([0, 2.6, 6], 7.4, 7, 4.6, {
      ramp: of[tone],
      part: 42,
      paint: (_, front) => (front > 0.1 ? of[tone] : undefined),
    });
  };

type OnFace = 'surgicalMask' | 'goggles';
type Modelled = Exclude<CutOf<'head'>, OnFace | 'weldingHood'>;

const HEADGEAR: Readonly<Record<Modelled, (...colours: Tone[]) => Draw>> = {
  cap: (main: Tone, brim: Tone) => worn('cap', main, brim),
  filterMask: () => (stage, at, ball) => {
    band(7, 1.3, of.teal)(stage, at, ball);
    mask('teal')(stage, at, ball);
    ball([0, 8.6, 4.8], 2, 1.8, 2, { ramp: of.silver, part: 43 });
  },
  respirator: () => respirator,
  kabuto: (main: Tone, crest: Tone) => worn('kabuto', main, crest),
};

/** Small items in front of a face, as text. Half-turned heads look to the right. */
const ON_FACES: Readonly<Record<OnFace, Readonly<Record<RigView, readonly string[]>>>> = {
  /** A surgeon's, held by loops around the ears. */
  surgicalMask: {
    south: [
      'c..wwwwwwwww..c',
      '.cwwwwwwwwwwwc.',
      '.wwwwwwwrrwwww.',
      '.gggggggrrrggg.',
      '.wwwwwwwwrrwww.',
      '..gwwwwwwwrwg..',
      '....ggggggg....',
    ],
    'south-east': [
      '......wwwwwww..',
      '..cc.wwwwwwwww.',
      '....wwwwwrrwwww',
      '....gggggrrrggg',
      '...cwwwwwwrrwww',
      '..c.gwwwwwwwrg.',
      '.....ggggggg...',
    ],
    east: [
      '........wwwwww.',
      '....cc.wwwwwwww',
      '......cwwwwrrww',
      '.......gggggrrg',
      '......cwwwwwrrw',
      '....cc.wwwwwwrg',
      '........gggggg.',
    ],
    'north-east': run(7, '...............'),
    north: run(7, '...............'),
  },
  goggles: {
    south: [
      '..kkkkkkk.kkkkkk..',
      '.ukvwvvvkukvwvvvku',
      '.ukwvvvvkkkwvvvvku',
      '.ukvvvvvkukvvvvvku',
      '..kkkkkkk.kkkkkkk.',
    ],
    'south-east': [
      '......kkkkkkkkkkk.',
      '.uuuuukvwvvkkvwvk.',
      '.uuuuukwvvvkkwvvk.',
      '......kvvvvkkvvvk.',
      '......kkkkkkkkkkk.',
    ],
    east: [
      '...........kkkkkk.',
      '....uuuuuuukvwvvk.',
      '....uuuuuuukwvvvk.',
      '...........kvvvvk.',
      '...........kkkkkk.',
    ],
    'north-east': ['', '...uuuuuuuuuuuu...', '...uuuuuuuuuuuu...', '', ''],
    north: ['', '..uuuuuuuuuuuuuu..', '..uuuuuuuuuuuuuu..', '', ''],
  },
};

/** The page draws masks for the whole head as wide as a head without its edges, so the edges are left out. */
const welding = (view: RigView): string[] => [
  ...cell(WELDING_MASK, VIEWS.indexOf(view)).map((row) => row.slice(1, 19)),
  '',
];

const FACE_THREAD: Thread = {
  w: of.paper[2],
  g: of.silver[2],
  c: of.silver[2],
  r: of.brick[2],
  k: of.coal[1],
  u: of.umber[2],
  v: of.sky[2],
  a: of.steel[1],
  b: of.steel[2],
  s: of.steel[3],
  h: of.moss[2],
  o: of.moss[1],
  d: of.moss[0],
  e: of.leaf[2],
};

/** Headgear, cut to the box into which the page draws it. */
export function headgear(id: string, view: RigView): Raster {
  const thing = WORN_THINGS[id]!;
  const drawn = thing.cut === 'weldingHood' ? welding(view) : own(ON_FACES, thing.cut)?.[view];
  if (drawn) return view.includes('-') ? mirror(stitched(drawn, FACE_THREAD)) : stitched(drawn, FACE_THREAD);
  const picture = scene(view, (stage, at) => {
    const on = skullAxes(at);
    const axis: Frame = (side, front, up) => sub(on(side, front, up), on(0, 0, 0));
    const ball: Ball = (centre, wide, deep, high, skin) =>
      stage.ball(on(...centre), axis(wide, 0, 0), axis(0, deep, 0), axis(0, 0, high), skin);
    ball([0, 0.8, 11.4], 8.8, 8.8, 9, { ramp: HOLE });
    ball([0, 2.2, 6.8], 6.5, 6.6, 5, { ramp: HOLE });
    HEADGEAR[thing.cut as Modelled](...thing.colours)(stage, on, ball);
  });
  const [left, top, width, height] = headgearBox(id, 'male', view);
  const [x, y] = [Math.round(HALF + left / 2), rowAt(top)];
  const box = { left: x, top: y, right: x + Math.round(width / 2), bottom: y + Math.round(height / 2) };
  const mouth = mouthPiece(id, { top, height }, view);
  const cut = withoutSpecks(mouth ? drawnOut(picture, box, mouth) : crop(picture, box));
  /** Half-turned heads look to the left in these pictures. */
  return view.includes('-') ? mirror(cut) : cut;
}

/** Separate groups of fewer pixels are removed. They belong to the far side behind the head and look like dirt. */
const LEAST = 6;

function withoutSpecks(picture: Raster): Raster {
  const { width, height, data } = picture;
  const seen = new Uint8Array(width * height);
  for (let start = 0; start < seen.length; start++) {
    if (seen[start] || !data[start * 4 + 3]) continue;
    const speck = [start];
    seen[start] = 1;
    for (const i of speck)
      for (const next of [i % width ? i - 1 : -1, (i + 1) % width ? i + 1 : -1, i - width, i + width]) {
        if (next < 0 || next >= seen.length || seen[next] || !data[next * 4 + 3]) continue;
        seen[next] = 1;
        speck.push(next);
      }
    if (speck.length < LEAST) for (const i of speck) data.fill(0, i * 4, i * 4 + 4);
  }
  return picture;
}

const NECK_ROW = 57;
/** Converts a row of the page's frame to a row of a scene. */
const rowAt = (row: number): number => Math.round(HALF + (row - NECK_ROW) / 2);

/** Stretches the part of a mask over the mouth by as much as the page compresses it. */
function drawnOut(picture: Raster, box: Box, { from, to }: NonNullable<ReturnType<typeof mouthPiece>>): Raster {
  const cut = crop(picture, box);
  const first = rowAt(from.top) - box.top;
  for (let y = first; y < cut.height; y++) {
    const row = rowAt(to.top) + Math.floor(((y - first + 0.5) / from.height) * to.height);
    for (let x = 0; x < cut.width; x++) {
      const at = (y * cut.width + x) * 4;
      const lender = (row * picture.width + box.left + x) * 4;
      cut.data.set(picture.data.subarray(lender, lender + 4), at);
    }
  }
  return cut;
}

/** How far a shoe reaches below the ankle. */
const SOLE = 4;

/** A shoe with a shaft that ends straight, `high` above the ankle. */
export function shoe(view: RigView, tone: Tone, trim: Tone, high: number): Raster {
  const picture = scene(view, (stage, at) => {
    const skin = { ramp: of[tone], part: 1 };
    const top = high + 4;
    stage.limb(at(0, 0, 0), at(0, 0, top), 2.7, 3.2, {
      ...skin,
      paint: (along) => (along * top > high - 1.6 ? of[trim] : of[tone]),
    });
    for (const side of [-0.7, 0.7]) {
      stage.limb(at(side, -0.6, -1.2), at(side, 5.2, -1.8 - toeSink(view)), 2.4, 2.1, skin);
      /** The heel, which makes the sole flat. */
      stage.limb(at(side, -1, -1), at(side, -1, -3), 2, 2, skin);
    }
  });
  const { left, right } = bounds(picture);
  return crop(picture, { left, right, top: HALF - high, bottom: HALF + SOLE });
}

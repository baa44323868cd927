/*
 * Draws the sword school with its hall and people, the boss's clips, the furnishings of the fight
 * ring, and the pictures of a guide. The work is divided into the parts of PARTS, which write
 * their own pictures and return records by name. The dresses and poses at the top are shared by
 * sprites, portraits and guide pictures, so a change to one shows in several places. At the end
 * bind sorts the records into three catalogues and turns the boss's parts, one for each direction,
 * into tables by clip.
 */
import { ART_PROVIDER, type FrameRecord } from '../../../client/renderer/art-formats.ts';
import { INK, glow, rgb } from '../../kit/color.ts';
import { family, type Output } from '../../kit/output.ts';
import { of } from '../../kit/palette.ts';
import { blit, bounds, crop, put, raster, type Raster } from '../../kit/raster.ts';
import { SOURCE, filed } from '../../kit/record.ts';
import { SWORD_MASTER } from '../../people/cast/cast-town.ts';
import { decay } from '../../people/cast/decay.ts';
import { dressed, type Dress } from '../../people/worn/dress.ts';
import { HEIGHT } from '../../people/figure.ts';
import { greatSleeves } from '../../people/cast/growths-east.ts';
import { everyWay, posed } from '../../people/cast/infected.ts';
import type { Look } from '../../people/look.ts';
import { GAITS, STAND, along, limb, type Pose } from '../../people/pose.ts';
import { DIRECTIONS, type Direction } from '../../people/skeleton.ts';
import { portrait } from '../../people/cast/townsfolk.ts';
import { belt, lapels, plate, stained } from '../../people/worn/wardrobe.ts';
import { BANNER_CORNERS, HALL, RING_FURNITURE, RING_PANELS, banners, hall, school } from '../../places/dojo.ts';
import { slanted } from '../../places/slant.ts';
import { MOODS, piece, street } from '../../places/vista.ts';
import { TERRAIN } from '../../places/ground.ts';

/** The sword school's hall and people, and the fight ring of the canal quarter. */

const EMBER = glow(0xff6a4a, 0x5a1420);
const AKUMA: Dress = {
  build: 'broad',
  skin: 'bruised',
  hair: ['long', 'white'],
  hat: ['kabuto', 'coal', 'amber'],
  top: 'coal',
  sleeves: 1,
  hem: [0.72, 1, 'navy'],
  bottom: 'coal',
  gloves: 'brick',
  shoes: 'coal',
  worn: [plate(of.navy, of.coral), belt(of.coral, of.amber)],
  right: ['odachi', 'silver'],
  grown: [greatSleeves],
};
const RONIN: Dress = {
  skin: 'ashen',
  hair: ['bun', 'black'],
  top: 'navy',
  sleeves: 0.6,
  hem: [0.8, 0.9, 'slate'],
  trousers: 0.4,
  shoes: 'wood',
  worn: [lapels(of.bone), belt(of.brick), stained(glow(0x7c2430), 2)],
  right: ['sword', 'steel'],
};
/**
 * Has no build, as the people part adds one for each of the two bodies it portrays.
 */
const ARMOUR: Dress = {
  skin: 'tan',
  hat: ['kabuto', 'navy', 'amber'],
  top: 'navy',
  sleeves: 1,
  hem: [0.6, 1, 'navy'],
  bottom: 'navy',
  gloves: 'rose',
  shoes: 'navy',
  worn: [plate(of.navy, of.rose), belt(of.rose, of.amber)],
  right: ['sword', 'silver'],
};

/**
 * Shared by the boss and the ronin, so both decay in the same way.
 */
const FALLEN = decay('sword-school');
const akuma = (): Look => dressed(AKUMA, EMBER, FALLEN);
const ronin = (): Look => dressed(RONIN, EMBER, FALLEN);

/**
 * The base of the fighting poses: whatever they do not replace, such as the legs in HIGH_GUARD,
 * comes from here.
 */
const READY: Pose = {
  ...STAND,
  lean: 0.1,
  twist: -0.2,
  legs: [limb(-0.3, 0.3, 0.12), limb(0.34, 0.3, 0.12)],
  arms: [limb(0.9, 0.9, 0), limb(0.8, 1, 0)],
};
/** The long blade upright beside the head. */
const HIGH_GUARD: Pose = { ...READY, twist: -0.1, arms: [limb(0.5, 1.9, 0.55), limb(1, 1.3, -0.2)] };
/**
 * The end of the wind-up in arc, and also the boss's pose in the guide's picture of that skill.
 */
const WOUND_UP: Pose = { ...READY, twist: -0.8, lean: 0.04, arms: [limb(2.4, 0.7, 0.5), limb(1.8, 1.1, -0.1)] };
/** After the strike: the blade has passed, and the face is still turned to the target. */
const SWEPT: Pose = {
  ...READY,
  twist: -0.3,
  lean: 0.34,
  nod: -0.1,
  legs: [limb(-0.6, 0.2, 0.2), limb(0.6, 0.6, 0.2)],
  arms: [limb(1.3, -0.6, 1.25), limb(1.5, 0.4, 0.7)],
};
/**
 * The pose held before the dash, with the body low and turned away from the strike.
 */
const CROUCHED: Pose = {
  ...READY,
  lean: 0.6,
  twist: -0.7,
  legs: [limb(1, 1.5, 0.16), limb(-0.2, 1, 0.16)],
  arms: [limb(-1.4, 0.1, 0.4), limb(0.9, 1.1, -0.2)],
};
/**
 * The twist changes sign from CROUCHED, from -0.7 to 0.4, so the body turns through as it shoots
 * forward.
 */
const LUNGED: Pose = {
  ...READY,
  lean: 0.72,
  twist: 0.4,
  legs: [limb(-0.9, 0.1, 0.1), limb(1.1, 0.7, 0.1)],
  arms: [limb(1.6, 0.02, 0.45), limb(-0.6, 0.5, 0.5)],
};

/** Index of the frame in which the blade strikes, out of ten. */
const STRIKE = 5;
/**
 * Poses by frame number, from 0 to 9. Naming a pose at two times holds it between them. Both
 * skills start and end in HIGH_GUARD, which is also the idle pose, so a clip joins the idle
 * picture without a jump.
 */
const SKILLS: Record<string, (i: number) => Pose> = {
  // Frame 4 lies between the two WOUND_UP keys and frame 5 is exactly SWEPT, so the blade passes
  // within a single frame.
  arc: (i) =>
    along(
      [
        [0, HIGH_GUARD],
        [3.6, WOUND_UP],
        [4.4, WOUND_UP],
        [STRIKE, SWEPT],
        [6.6, SWEPT],
        [9, HIGH_GUARD],
      ],
      i,
    ),
  // Frames 3 and 4 hold the crouch, and frames 5 to 7 hold the lunge.
  dash: (i) =>
    along(
      [
        [0, HIGH_GUARD],
        [3, CROUCHED],
        [4.4, CROUCHED],
        [STRIKE, LUNGED],
        [7.4, LUNGED],
        [9, HIGH_GUARD],
      ],
      i,
    ),
};

const person = (
  out: Output,
  path: string,
  look: Look,
  pose: Pose,
  direction: Direction,
): FrameRecord & { pivot: [number, number]; height: number } => {
  // The pivot is the stage's origin, so pictures of different sizes can be set down on the same
  // spot.
  const stage = posed(look, pose, direction, 1);
  return { ...filed(out, path, stage.develop()), pivot: [stage.originX, stage.originY], height: HEIGHT };
};

/** The colour of a mark on the hall's floor at a position in tiles, for the guide's pictures. */
type Mark = (x: number, y: number) => number | undefined;
/**
 * Pixels that one tile moves a point sideways; downwards it is half as many. Eighteen tiles along
 * one side cover HALL pixels across.
 */
const LIFT = HALL / 18;

/**
 * Paints the marks on the floor first and sets the people on top, so that nobody is tinted by a
 * mark.
 */
function lesson(mark: Mark, people: readonly (readonly [Look, Pose, Direction, x: number, y: number])[]): Raster {
  const { picture, at } = hall().finish();
  const [ox, oy] = at([0, 0, 0]);
  for (let py = 0; py < picture.height; py++)
    for (let px = 0; px < picture.width; px++) {
      // Undoes the projection used for the people below, where x - y goes sideways and x + y goes
      // down. A pixel with a = 2 and b = 4 belongs to x = 3, y = 1.
      const [a, b] = [(px - ox) / LIFT, (py - oy) / (LIFT / 2)];
      const [x, y] = [(a + b) / 2, (b - a) / 2];
      // Keeps marks off the walls and whatever else lies beyond the 18 by 18 tiles.
      if (x < 0 || y < 0 || x > 18 || y > 18) continue;
      const color = mark(x, y);
      if (color !== undefined) put(picture, px, py, color, 120);
    }
  // Sorted from back to front by x + y, so people nearer the viewer cover those behind: in waves
  // the hero at 17.4 is drawn before the friend at 19.2. The list is copied first because sort
  // changes it in place.
  for (const [look, pose, direction, x, y] of [...people].sort((p, q) => p[3] + p[4] - q[3] - q[4])) {
    // People in the guide are drawn at three quarters of their size in the game's sprites.
    const stage = posed(look, pose, direction, 0.75);
    blit(
      picture,
      stage.develop(),
      Math.round(ox + (x - y) * LIFT - stage.originX),
      Math.round(oy + ((x + y) * LIFT) / 2 - stage.originY),
    );
  }
  // Trims the margins, which makes the picture 260 pixels narrower and 80 lower.
  return crop(picture, { left: 130, top: 60, right: picture.width - 130, bottom: picture.height - 20 });
}

/**
 * Gets neither EMBER nor FALLEN, so the players in the guide stand out from the fallen.
 */
const hero = (): Look =>
  dressed({
    skin: 'tan',
    hair: ['crop', 'black'],
    top: 'amber',
    bottom: 'denim',
    worn: [belt(of.umber)],
    right: ['baton', 'wood'],
  });
const friend = (): Look =>
  dressed({
    build: 'woman',
    skin: 'fair',
    hair: ['ponytail', 'chestnut'],
    top: 'jade',
    bottom: 'slate',
    right: ['knife', 'silver'],
  });
/**
 * A filled disc in tiles. Outside it the answer is undefined, which leaves the floor as it is.
 */
const ring =
  (cx: number, cy: number, r: number, color: number): Mark =>
  (x, y) =>
    Math.hypot(x - cx, y - cy) < r ? color : undefined;
/**
 * The first mark with a colour wins, so order matters where marks overlap. Comparing with
 * undefined lets black, which is 0, count as a colour.
 */
const either =
  (...marks: Mark[]): Mark =>
  (x, y) =>
    marks.map((mark) => mark(x, y)).find((color) => color !== undefined);
/**
 * WARN fills the ground that a skill hits, SAFE the spot where the hero is well placed, and GOLD
 * the other places of interest.
 */
const [WARN, SAFE, GOLD] = [rgb(233, 68, 84), rgb(101, 185, 133), rgb(215, 183, 101)];
const lurch = GAITS.shamble.rest;

/**
 * Functions, so nothing is drawn until the guide part runs.
 */
const LESSONS: Record<string, () => Raster> = {
  // The disc lies in the middle of the 18 tiles, with the two players back to back on it and the
  // ronin coming from four sides.
  waves: () =>
    lesson(ring(9, 9, 2, GOLD), [
      [hero(), READY, 'east', 8.6, 8.8],
      [friend(), READY, 'west', 9.6, 9.6],
      [ronin(), lurch, 'south-east', 5, 8],
      [ronin(), GAITS.shamble.step(0.3), 'north-west', 13, 11],
      [ronin(), GAITS.shamble.step(0.6), 'south-west', 11, 4.6],
      [ronin(), lurch, 'north-east', 7, 13.4],
    ]),
  // The two discs mirror each other across the diagonal, with two ronin on each and the hero
  // between them.
  fork: () =>
    lesson(either(ring(13.4, 5, 2, GOLD), ring(5, 13.4, 2, GOLD)), [
      [hero(), STAND, 'south', 9, 9.4],
      [ronin(), lurch, 'south-west', 13, 4],
      [ronin(), lurch, 'west', 14.4, 6],
      [ronin(), lurch, 'north-east', 4, 13],
      [ronin(), lurch, 'north', 6, 14.6],
    ]),
  // The hero and the friend stand exactly at the centres of two discs, and the third is empty.
  seals: () =>
    lesson(either(ring(6, 7, 1.15, SAFE), ring(12, 7, 1.15, GOLD), ring(9, 12, 1.15, GOLD)), [
      [hero(), STAND, 'south', 6, 7],
      [friend(), STAND, 'south-west', 12, 7],
      [ronin(), lurch, 'west', 14, 10],
      [ronin(), lurch, 'north-east', 5, 11.6],
    ]),
  arc: () =>
    lesson(
      either(ring(4.6, 12.6, 0.5, SAFE), (x, y) => {
        // A sector around the boss, 5 tiles deep and 0.95 radians to either side of the angle 0.4.
        // The point (12, 10) is 4.47 away at 0.46 radians and is marked. The hero at (4.6, 12.6)
        // is 5.7 away and stays outside.
        const [dx, dy] = [x - 8, y - 8];
        return Math.hypot(dx, dy) < 5 && Math.abs(Math.atan2(dy, dx) - 0.4) < 0.95 ? WARN : undefined;
      }),
      [
        [akuma(), WOUND_UP, 'south-east', 8, 8],
        [hero(), READY, 'north-east', 4.6, 12.6],
      ],
    ),
  // The lane runs from the boss at x = 4 to x = 14 and is 1.6 tiles wide, from y = 7.2 to 8.8. The
  // hero at y = 12 is clear of it.
  dash: () =>
    lesson(
      either(ring(9, 12, 0.5, SAFE), (x, y) => (x > 4 && x < 14 && Math.abs(y - 8) < 0.8 ? WARN : undefined)),
      [
        [akuma(), CROUCHED, 'south-east', 4, 8],
        [hero(), READY, 'north', 9, 12],
      ],
    ),
};

/**
 * Only the wall and fence panels have anchors, the two ends by which they are lined up.
 */
type Anchored = FrameRecord & { anchors?: readonly (readonly [number, number])[] };

function ringArt(out: Output): Record<string, Anchored> {
  const images: Record<string, Anchored> = {};
  for (const [name, panel, wide] of [
    ['wall', 'wall', 180],
    ['fence', 'fence', 162],
  ] as const)
    for (const way of ['down', 'up'] as const) {
      // The ends differ in height by half the width, the slope of the floor's tiles. For the wall,
      // down runs from (14, 160) to (194, 250) and up from (14, 250) to (194, 160).
      const [a, b] = [
        [14, way === 'down' ? 160 : 250],
        [14 + wide, way === 'down' ? 160 + wide / 2 : 250 - wide / 2],
      ] as const;
      images[`${name}-${way}`] = {
        ...filed(out, `fight77-renovation-v1/${name}-${way}.png`, slanted(RING_PANELS[panel]!(wide + 6), a, b, 264)),
        anchors: [a, b],
      };
    }
  // Furniture shares the record with the panels, so a piece must not be called wall-down or the
  // like.
  for (const [name, build] of Object.entries(RING_FURNITURE))
    images[name] = filed(out, `fight77-renovation-v1/${name}.png`, build().finish().picture);
  return images;
}

function schoolArt(out: Output): Record<string, object> {
  const site = school();
  const whole = site.stage.develop(INK, 3);
  const box = bounds(whole);
  // The picture is as wide as the footprint's two sides together. That sum has to be even, or the
  // edges of the cut would fall on half pixels.
  const wide = site.footprint[0] + site.footprint[1];
  const middle = Math.round(site.stage.project([site.footprint[0] / 2, site.footprint[1] / 2, 0]).x);
  // Height comes from the pixels drawn, but width from the footprint, so the middle of the ground
  // lies in the middle of the picture even if the roof is lopsided.
  const cut = { ...box, left: middle - wide / 2, right: middle + wide / 2 };
  // From a corner in space to a pixel in the cut picture.
  const spot = (corner: (typeof BANNER_CORNERS)[number][number]): [number, number] => {
    const { x, y } = site.stage.project(corner);
    return [Math.round(x) - cut.left, Math.round(y) - cut.top];
  };
  const hung = BANNER_CORNERS.map((corners, i) => {
    const polygon = corners.map(spot);
    const [xs, ys] = [polygon.map(([x]) => x), polygon.map(([, y]) => y)];
    const [left, top] = [Math.min(...xs) - 2, Math.min(...ys) - 2];
    // Left, top, width and height, with a margin of 2 pixels. Corners from 10 to 30 give left 8
    // and width 25, which covers 8 to 32. The phase grows by 1.4 from banner to banner, so they do
    // not move in step.
    return { bounds: [left, top, Math.max(...xs) + 3 - left, Math.max(...ys) + 3 - top], polygon, phase: i * 1.4 };
  });
  const picture = crop(whole, cut);
  // Has to be developed and cut exactly like the building, or the flags would not hang where their
  // polygons say.
  const flags = crop(banners().stage.develop(INK, 3), cut);
  // Building and flags together in one still picture. It is written but not recorded, while the
  // catalogue lists the two layers separately.
  const complete = raster(picture.width, picture.height);
  blit(complete, picture, 0, 0);
  blit(complete, flags, 0, 0);
  out.picture('sakura-dojo-pixel-v4/building.png', complete);
  const { picture: room, at } = hall().finish();
  // The floor's far corner, from which the floor spreads HALL pixels to each side and HALL pixels
  // down.
  const [centerX, topY] = at([0, 0, 0]);
  return {
    building: { ...filed(out, 'sakura-dungeon-v1/building.png', picture), banners: hung },
    buildingFlags: filed(out, 'sakura-dungeon-v1/building-flags.png', flags),
    room: {
      ...filed(out, 'sakura-dungeon-v1/room.png', room),
      floor: { centerX, topY, width: HALL * 2, height: HALL },
    },
  };
}

/**
 * A part returns records by name for bind, and parts of the boss are named after their direction,
 * such as akuma south. Splitting by direction keeps each of them to 21 pictures: one idle and ten
 * frames for each of two skills.
 */
const PARTS: Record<string, (out: Output) => Record<string, object>> = {
  school: schoolArt,
  people(out) {
    // Each look is made once here and used for both the portrait and the sprite.
    const [boss, fallen, keeper] = [akuma(), ronin(), dressed(SWORD_MASTER)];
    out.picture('sakura-dungeon-v1/boss-dirty-v2.png', portrait(boss, HIGH_GUARD));
    out.picture('sakura-dungeon-v1/ronin-zombie-v2.png', portrait(fallen, lurch, 'south-east'));
    for (const [id, build] of [
      ['male-02', 'plain'],
      ['female-01', 'woman'],
    ] as const)
      out.picture(
        `sakura-reference-waist-v1/${id}/attack/south/0.png`,
        portrait(dressed({ ...ARMOUR, build }), READY, 'south-east'),
      );
    return {
      keeper: person(out, 'sakura-dungeon-v1/keeper.png', keeper, STAND, 'south'),
      boss: person(out, 'sakura-dungeon-v1/boss.png', boss, HIGH_GUARD, 'south'),
      ronin: person(out, 'sakura-dungeon-v1/ronin.png', fallen, lurch, 'south'),
    };
  },
  ring: ringArt,
  // The guide's files are not listed in a catalogue, so it returns no records. HEART and evening
  // stand further down, which works because this runs only after the module has loaded.
  guide(out) {
    for (const [name, draw] of Object.entries(LESSONS)) out.picture(`dungeon-wiki-v1/${name}.png`, draw());
    out.file('dungeon-wiki-v1/heart.svg', HEART);
    out.picture('sakura-dojo-promo-v1/background.png', evening());
    return {};
  },
  ...Object.fromEntries(
    DIRECTIONS.map((direction) => [
      `akuma ${direction}`,
      (out: Output) => ({
        idle: person(out, `akuma-skills-v1/idle/${direction}.png`, akuma(), HIGH_GUARD, direction),
        ...Object.fromEntries(
          Object.entries(SKILLS).map(([kind, pose]) => [
            kind,
            {
              impactFrame: STRIKE,
              frames: Array.from({ length: 10 }, (_, i) =>
                person(out, `akuma-skills-v1/${kind}/${direction}/${i}.png`, akuma(), pose(i), direction),
              ),
            },
          ]),
        ),
      }),
    ]),
  ),
};

const HEART =
  '<svg xmlns="http://www.w3.org/2000/svg" width="64" height="64" viewBox="0 0 16 16" shape-rendering="crispEdges"><path fill="#1a1020" d="M3 2h4v1h2V2h4v1h1v1h1v5h-1v1h-1v1h-1v1h-1v1h-1v1H9v1H7v-1H6v-1H5v-1H4v-1H3v-1H2V9H1V4h1V3h1z"/><path fill="#6e5c9e" d="M3 3h4v1h2V3h4v1h1v5h-1v1h-1v1h-1v1h-1v1H9v1H7v-1H6v-1H5v-1H4v-1H3V9H2V4h1z"/><path fill="#c97c92" d="M4 4h3v2H5v2H4zM8 7h2v2H9v2H8z"/></svg>';

/** The school on the evening that the story begins. */
function evening(): Raster {
  // Made once here, because ground is asked again for one position after another.
  const [road, walk, river] = [TERRAIN['port-road']!(), TERRAIN['nonthaburi-ground']!(), TERRAIN['water-river']!()];
  return street({
    width: 720,
    height: 400,
    origin: [330, 60],
    mood: MOODS.dusk,
    horizon: 110,
    seed: 'school',
    // The river is tested first, so it also cuts off the road: (10, 7) is water, (8, 7) road and
    // (8, 5) pavement.
    ground: (x, y) => (x > 9 ? river : y > 6 ? road : walk),
    pieces: [piece(school(), 0.6, 0)],
    lamps: [
      [4, 6, 5],
      [8, 3, 4],
    ],
  });
}

export default family<Record<string, object>>({
  parts: Object.keys(PARTS),
  draw: (part, out) => PARTS[part]!(out),
  bind(made, out) {
    const flags = { reviewed: true, provider: ART_PROVIDER, source: SOURCE };
    // School and people share one table of images, so their names must differ.
    out.json('sakura-dungeon-v1/catalog.json', { ...flags, images: { ...made['school'], ...made['people'] } });
    out.json('fight77-renovation-v1/catalog.json', { ...flags, images: made['ring'] });
    // Gathers one kind of record from the boss's parts into a table by direction. Inside bind this
    // name hides the palette function imported above.
    const of = (kind: string): Record<Direction, object> => everyWay((direction) => made[`akuma ${direction}`]![kind]!);
    out.json('akuma-skills-v1/catalog.json', {
      ...flags,
      complete: true,
      bodyHeight: HEIGHT,
      idles: of('idle'),
      clips: { arc: of('arc'), dash: of('dash') },
    });
  },
});

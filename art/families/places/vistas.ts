/*
 * Paints the large scenes: streets, landmark cards, skies, small sun and moon icons, and the
 * animated market. A table maps each output path to a function, and its keys are also the parts of
 * the family, so a picture is drawn only when its part is asked for. Most scenes hand `street` a
 * ground function, a list of pieces and a list of lamps, all in the same ground coordinates. The
 * evening market is the exception: it renders several moments of one scene and writes them as two
 * animated files.
 */
import { family } from '../../kit/output.ts';
import { of } from '../../kit/palette.ts';
import { movingPng } from '../../kit/png.ts';
import { crop, raster, type Raster } from '../../kit/raster.ts';
import type { Direction } from '../../people/skeleton.ts';
import { crate, palm, pot, tree } from '../../places/fittings.ts';
import { TERRAIN, boards } from '../../places/ground.ts';
import { QUARTERS } from '../../places/quarters.ts';
import { RAIN, rain, wet } from '../../places/rain.ts';
import { SPAN, skyTrain } from '../../places/sky-train.ts';
import { LAWN, RIVER, ROAD, WALK, at, person, small, streetLamp } from '../../places/street-pieces.ts';
import { TABLEAUX } from '../../places/tableaux.ts';
import { MOODS, piece, sky, skyline, street, type MoodName, type Piece } from '../../places/vista.ts';

/** The market street: shops on both sides, stalls and people under the lamps. */
function market(width: number, height: number, mood: MoodName, origin: readonly [number, number], phase = 0): Raster {
  // `phase` runs from 0 up to but not including 1, so a whole-number `pace` lets the loop close.
  // With pace 2 the values start at 0.25 and the step after the last would be 2.25, exactly two
  // cycles on. A pace of 0.5 would make the speaker jump at the restart.
  const talking = (id: string, x: number, y: number, way: Direction, pace: number): Piece =>
    person(id, x, y, way, true, 0.25 + phase * pace);
  // Made once here; the ground function below only chooses between them.
  const [road, walk, river] = [ROAD(), WALK(), RIVER()];
  const houses = [
    at('building.community-shop', -5, -5),
    at('building.town-inn', 0, -5),
    at('building.town-pharmacy', 5, -5),
    at('building.town-shop', 10, -5),
    at('building.food-house', 14.4, -5.4),
    at('building.canal-house', -6, 1.4),
    at('building.town-workshop', -5.4, 6),
    at('building.town-pet', -6.4, 10),
    at('building.community-shop', -6, 14),
  ];
  const stalls = [
    at('building.town-market', 3, 0.4),
    at('market.stall', 7.4, 0.4),
    at('building.fried-rice-stall', 11.6, 0.4),
    at('khlongtoei.market', 0.6, 6.2),
    at('market.stall', 0.8, 10.4),
  ];
  // Only the three talking people depend on `phase`. Everybody else, and everything else in the
  // street, is the same in each moment.
  const people = [
    talking('npc-32', 13, 3.4, 'south', 1),
    person('npc-13', 5.6, 3.8, 'south-west'),
    talking('npc-2', 6.4, 4.4, 'south-east', -1),
    person('npc-43', 9.6, 4.2, 'west'),
    person('npc-17', 4.2, 8.4, 'south-east'),
    person('npc-10', 4.2, 11.6, 'north-east'),
    talking('npc-28', 9, 7.4, 'south-west', 2),
    person('npc-19', 11.4, 6.2, 'south'),
    person('npc-35', 7, 9.8, 'east'),
    person('npc-27', 14.8, 4.6, 'south-west'),
  ];
  const things = [
    streetLamp(2, 3.6),
    streetLamp(9.6, 3.2),
    streetLamp(3.6, 9.4),
    streetLamp(15, 3),
    streetLamp(8, 12),
    small((site) => crate(site, 6, 6, 0, 18), 5.2, 12.4),
    small((site) => pot(site, 18, 18, 0, of.leaf, of.rose), 5.8, 2.8),
    at('car', 11, 8.6),
  ];
  // The seed contains the mood but not the phase, so whatever is scattered from it does not change
  // between the moments of the animation.
  return street({
    width,
    height,
    origin,
    mood: MOODS[mood],
    horizon: height * 0.3,
    seed: `market${mood}`,
    // The river is tested first and wins at the edges. The road is an L: (7, 12) and (12, 7) are
    // road, (12, 12) is pavement, and (18, 7) is already river.
    ground: (x, y) => (x > 17 || y > 18 ? river : x >= 5 && y >= 5 && (x < 9 || y < 9) ? road : walk),
    pieces: [...houses, ...stalls, ...people, ...things],
    lamps: [
      [2.8, 4, 3.4],
      [10.4, 3.8, 3.4],
      [4.4, 10, 3.4],
      [15.6, 3.4, 3.2],
      [8.8, 12.6, 3.4],
      [14, 2, 2.4],
      [2, 7, 2.4],
    ],
  });
}

/** After the last train: the street in the rain, a few lights on, and somebody on the way home. */
function lastTrain(): Raster {
  const [road, walk] = [ROAD(), WALK()];
  const horizon = 280;
  // One list serves the posts and their light, so a lamp that is moved here takes its glow along.
  const lamps = [
    [2, 3.6],
    [9.6, 3.2],
    [15.6, 3],
    [3.6, 9.4],
    [9.2, 10.4],
  ] as const;
  // Four train pieces in a row, `SPAN` apart from x = -3; only the first two get `true`.
  const pieces = [
    ...[true, true, false, false].map((carriage, i) => piece(skyTrain(carriage), -3 + i * SPAN, -7.6)),
    at('building.community-shop', -5, -5),
    at('building.town-inn', 0, -5),
    at('building.town-pharmacy', 5, -5),
    at('building.town-shop', 10, -5),
    at('building.food-house', 14.4, -5.4),
    at('building.canal-house', -6, 1.4),
    at('building.town-workshop', -5.4, 6),
    at('building.town-market', 2.4, 0.4),
    at('market.stall', 10.2, 0.4),
    at('building.fried-rice-stall', 13.4, 0.4),
    at('car', 11.4, 7.6),
    person('npc-13', 7.4, 4.6, 'north-east'),
    person('npc-43', 9.4, 2.4, 'south-west'),
    person('npc-27', 14.8, 4.6, 'south-west'),
    ...lamps.map(([x, y]) => streetLamp(x, y)),
  ];
  // All that the two renderings below share. `satisfies` checks it against the parameter of
  // `street` without `pieces`, and keeps `origin` a pair instead of a list of numbers.
  const bare = {
    width: 1440,
    height: 900,
    origin: [720, 350],
    mood: RAIN,
    horizon,
    seed: 'last train',
    // Two bands that cross: x from 6 to 9 and y from 5 to 8, each without its upper end.
    ground: (x: number, y: number) => ((x >= 6 && x < 9) || (y >= 5 && y < 8) ? road : walk),
    lamps: lamps.map(([x, y]) => [x + 0.8, y + 0.6, 3.6] as const),
  } satisfies Omit<Parameters<typeof street>[0], 'pieces'>;
  // `wet` gets the street twice, with and without its pieces. Size, seed and lamps must be equal
  // in both, so that the pieces are the only difference. Rain goes on last, over the wet street.
  return rain(wet(street({ ...bare, pieces }), street({ ...bare, pieces: [] }), horizon), horizon);
}

/** A safe house behind its wall, the light on. */
function safehouse(): Raster {
  const [walk, lawn] = [WALK(), LAWN()];
  return street({
    width: 688,
    height: 384,
    origin: [330, 150],
    mood: MOODS.night,
    horizon: 120,
    seed: 'safehouse',
    // Beyond -7 on either axis there is no ground at all. The paved yard excludes its limits: (4,
    // 3) is paved, (0, 3) is lawn.
    ground: (x, y) => (x < -7 || y < -7 ? undefined : x > 0 && x < 8 && y > 1 && y < 6 ? walk : lawn),
    pieces: [
      at('shelter', 0, -2),
      at('khlongtoei.tent', 6.6, -1.4),
      at('building.quarantine-post', -6, 0),
      small((site) => tree(site, 18, 18, 78), -1.6, 3.6),
      small((site) => palm(site, 18, 18, 92), 8.4, 2.4),
      person('npc-34', 4.8, 3, 'south-east', true),
      person('npc-24', 6, 3.4, 'west'),
      person('npc-13', 3.4, 4, 'south'),
      streetLamp(2.2, 3.4),
      streetLamp(7.4, 3.6),
    ],
    lamps: [
      [3, 2.2, 3.6],
      [3.2, 4.2, 3],
      [8.4, 4.4, 3],
      [7.6, 1, 2.4],
    ],
  });
}

/** The factory at night, where the second chapter begins. */
function factoryGate(): Raster {
  // The terrain table holds functions, hence the call after the lookup. A renamed key would fail
  // here at run time, since the `!` silences the compiler.
  const [road, yard] = [ROAD(), TERRAIN['pathumthani-ground']!()];
  return street({
    width: 688,
    height: 384,
    origin: [310, 176],
    mood: MOODS.night,
    horizon: 150,
    seed: 'factory',
    // Ignores y, so the road runs through the whole depth of the scene.
    ground: (x) => (x > 5 && x < 8 ? road : yard),
    pieces: [
      at('pathumthani-factory', -3, -4),
      at('pathumthani-industrial-office', 9, -3.4),
      at('container', -4, 3.4),
      at('container', 9.4, 4.4),
      at('car', 8.8, 7),
      streetLamp(4.6, 2),
      streetLamp(8.4, 5.4),
      person('npc-13', 6, 5.4, 'north'),
      person('npc-34', 7, 5.8, 'north-west'),
    ],
    lamps: [
      [5.4, 2.8, 3.6],
      [9, 6, 3.4],
      [6.4, 5.4, 3],
    ],
  });
}

/** The old man's pier in the evening. */
function pier(): Raster {
  const [planks, river] = [boards(128, 'pier', [0x6b4a33, 0x7c583d, 0x8e694a], 0x4a3324, 8), RIVER()];
  return street({
    width: 688,
    height: 256,
    origin: [330, 60],
    mood: MOODS.dusk,
    horizon: 84,
    seed: 'pier',
    // A walkway along the whole width for y between 2 and 5, joined to a platform for x below 3
    // that carries the stall. So (10, 3) and (0, 0) are planks and (10, 0) is water.
    ground: (x, y) => ((y > 2 && y < 5) || (x < 3 && y > -3 && y < 5) ? planks : river),
    pieces: [
      at('market.stall', -2, 0),
      person('fishing-keeper-v1', 3.4, 3.6, 'south-east', true, 0.3),
      person('npc-19', 6.4, 3.4, 'south-west'),
      streetLamp(4.6, 2.2),
      small((site) => crate(site, 6, 6, 0, 18), 5.4, 3.8),
      small((site) => pot(site, 18, 18, 0, of.leaf, of.rose), 1, 3.4),
    ],
    lamps: [
      [5.4, 3, 4],
      [0.4, 2, 3.4],
    ],
  });
}

/** A landmark with its surroundings, for cards of places. */
function card(
  name: string,
  mood: MoodName,
  ground: () => Raster,
  width: number,
  height: number,
  people: readonly string[] = [],
): Raster {
  // Made once, as the ground returns the same texture for each position.
  const texture = ground();
  const home = at(name, 0, 0);
  // Houses of the western districts stand on the far half of their plot.
  const front = (home.w + home.d) * (QUARTERS[name] ? 9 : 18);
  // The origin depends on the plot, so that houses of different sizes sit alike on their cards. A
  // plot of 4 by 3 on a card of 300 by 270 has `front` 126 and the origin (132, 128); with the
  // factor 9, `front` is 63 and the origin drops to (132, 191). People stand in a row just past
  // the near edge and face alternate ways.
  return street({
    width,
    height,
    origin: [Math.round(width / 2 - (home.w - home.d) * 18), Math.round(height * 0.94 - front)],
    mood: MOODS[mood],
    horizon: height * 0.5,
    seed: name,
    ground: () => texture,
    pieces: [
      home,
      ...people.map((id, i) => person(id, home.w * 0.3 + i * 1.4, home.d + 0.8, i % 2 ? 'south-west' : 'south-east')),
    ],
    lamps: [[home.w / 2, home.d + 0.6, home.w]],
  });
}

/** The sky and skyline behind the clock. */
function atmosphere(mood: MoodName): Raster {
  const picture = sky(320, 120, MOODS[mood], 118);
  // Paints into the sky picture itself, so it has to come after `sky`.
  skyline(picture, 120, MOODS[mood], 'clock', 0.5);
  return picture;
}

/**
 * A round icon with the sun or moon over a strip of dark ground. Each mood needs a colour and a
 * height in the two tables below.
 */
function orb(mood: MoodName): Raster {
  const size = 32;
  const picture = raster(size, size);
  // The sky's own moon is switched off, because the loop paints its own. Only the night has stars.
  const scene = sky(size, size, { ...MOODS[mood], moon: undefined, stars: mood === 'night' ? 9 : 0 }, size);
  const sun = { night: 0xf3ead0, dusk: 0xf2784f, dawn: 0xf7b070, morning: 0xffd76a, day: 0xffe68a }[mood];
  // The row of the disc's centre, so a smaller number is higher in the sky. At dusk the disc would
  // reach row 29, and the ground strip hides its lower part.
  const height = { night: 12, dusk: 22, dawn: 21, morning: 16, day: 11 }[mood];
  for (let y = 0; y < size; y++)
    for (let x = 0; x < size; x++) {
      // 15.5 is the middle of pixels 0 to 31. In column 0 the square alone is 240.25, above the
      // limit of 240, so one pixel stays free at each edge.
      const [a, b] = [x - 15.5, y - 15.5];
      if (a * a + b * b > 240) continue;
      const i = (y * size + x) * 4;
      const far = Math.hypot(x - 16, y - height);
      // A second circle, shifted right and up, is bitten out of the moon. Its pixels fall through
      // to the sky branch below.
      const crescent = mood === 'night' && Math.hypot(x - 19.5, y - height + 2) < 6.4;
      if (far < 7.4 && !crescent) picture.data.set([(sun >> 16) & 255, (sun >> 8) & 255, sun & 255, 255], i);
      else picture.data.set(scene.data.subarray(i, i + 4), i);
      // Comes last so that it covers both sky and disc from row 25 down.
      if (y > 24) picture.data.set([26, 30, 58, 255], i);
    }
  return picture;
}

const STAGES = Object.keys(MOODS) as MoodName[];

/**
 * Keys are output paths without `.png`. `waiting` and `UPRIGHT` are constants declared further
 * down, so they may only be used inside arrow functions here; naming `waiting` directly would
 * throw while the module loads. A key repeated after `TABLEAUX` replaces the earlier entry.
 */
const PICTURES: Record<string, () => Raster> = {
  ...TABLEAUX,
  'loading-bangkok-v1/city': () => waiting(),
  'loading-bangkok-v1/city-upright': () => crop(waiting(), UPRIGHT),
  'landing/safehouse': safehouse,
  'launcher-art/bangkok-rain': lastTrain,
  'quest-chapter-2-pixellab-v1/cover': factoryGate,
  'fishing-cover-v1/cover': pier,
  'motorbike-taxi-v1/khlongtoei-market': () => card('khlongtoei.market', 'dusk', WALK, 300, 270, ['npc-10']),
  'motorbike-taxi-v1/prawet-shelter': () => card('building.town-inn', 'dusk', WALK, 280, 280, ['npc-41', 'npc-13']),
  'taxi-city-native-v1/city/destination/0': () => card('bangphlat-haven-exterior', 'night', WALK, 420, 520, []),
  ...Object.fromEntries(
    STAGES.flatMap((stage) => [
      [`world-atmosphere-v1/${stage}`, () => atmosphere(stage)],
      [`world-atmosphere-v1/icon-${stage}`, () => orb(stage)],
    ]),
  ),
};

/** The market as animated background of the loading screen. */
const EVENING = 'loading-bangkok-v1/evening';
const MOMENTS = 8;
/** The area that upright phones show. Browsers keep all frames in memory, so phones get a smaller file. */
const UPRIGHT = { left: 437, top: 0, right: 843, bottom: 720 };

/**
 * The last moment is 7 / 8 and not 1, because phase 1 would show the first picture a second time.
 */
const waiting = (moment = 0): Raster => market(1280, 720, 'night', [520, 250], moment / MOMENTS);

export default family<void>({
  parts: [...Object.keys(PICTURES), EVENING],
  draw(path, out) {
    if (path !== EVENING) return out.picture(`${path}.png`, PICTURES[path]!());
    // Rendered once and used for both files; the upright version is only cropped from the same
    // pictures.
    const moments = Array.from({ length: MOMENTS }, (_, i) => waiting(i));
    out.file(`${path}.png`, movingPng(moments, 180));
    out.file(
      `${path}-upright.png`,
      movingPng(
        moments.map((moment) => crop(moment, UPRIGHT)),
        180,
      ),
    );
  },
});

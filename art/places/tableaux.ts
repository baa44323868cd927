/*
 * Draws whole scenes as rasters and hands them out through TABLEAUX as functions that draw when
 * called. A scene lists its pieces, lamps and ground in view coordinates, and crew and dead turn a
 * name, a pose and a place into a standing figure through actor. The lists then go to street: by
 * way of view for the shared defaults, cardView for a smaller format, or shining for rain. The
 * letter scene calls street itself, because it sets its own size, mood and horizon.
 */
import { glow } from '../kit/color.ts';
import { light, of } from '../kit/palette.ts';
import { enlarge, type Raster } from '../kit/raster.ts';
import { BOSSES, BOSSES_WEST, INFECTED, INFECTED_WEST } from '../people/cast/cast-infected.ts';
import { TOWNSPEOPLE } from '../people/cast/cast-town.ts';
import type { Spot } from '../people/clay.ts';
import { decay } from '../people/cast/decay.ts';
import { dressed, type Dress } from '../people/worn/dress.ts';
import type { Growth } from '../people/cast/growth.ts';
import { posed } from '../people/cast/infected.ts';
import type { Look } from '../people/look.ts';
import { GAITS, STAND, chat, limb, punch, swing, walk, type Pose } from '../people/pose.ts';
import type { Direction } from '../people/skeleton.ts';
import { belt, hiVis, pouches, strap, vest } from '../people/worn/wardrobe.ts';
import { school } from './dojo.ts';
import { crate, rubble, tree } from './fittings.ts';
import { RAIN, rain, wet } from './rain.ts';
import { LAWN, RIVER, ROAD, WALK, at, person, small, streetLamp } from './street-pieces.ts';
import { Site } from './site.ts';
import { MOODS, piece, standee, street, type Mood, type Piece, type Street } from './vista.ts';

/** Scenes of the game for covers and cards. */

const DEAD = { ...INFECTED, ...INFECTED_WEST, ...BOSSES, ...BOSSES_WEST };
const STARE = glow(0xf3f0a8);
const BOSS_STARE = glow(0xff9a5c);
/** Without a moon, as it would be behind the page's navigation. */
const NIGHT: Mood = { ...MOODS.night, moon: undefined, air: 0x2c3568, depth: 0.25 };

/** The trail of light behind a weapon that is swung. */
const swoosh: Growth = ({ grips: [grip] }) => {
  // A point on the curve of the swing, relative to the grip. Turning from 1.2 down to -0.24 moves
  // it from about [2.5, 32, 15] to [6.8, 2, 33].
  const arc = (turn: number): Spot => [Math.cos(turn) * 7, 8 + Math.sin(turn) * 26, 4 + Math.cos(turn) * 30];
  // Nine short tubes make the curve. Each begins at the turn where the one before ended (1.2 to
  // 1.04, then 1.04 to 0.88), so there are no gaps, and the thickness falls from 2.4 to 0.28. The
  // first four are the paler paper colour, the rest lamp.
  for (let i = 0; i < 9; i++)
    grip.tube(
      [
        [arc(1.2 - i * 0.16), 2.4 - i * 0.24],
        [arc(1.04 - i * 0.16), 2.2 - i * 0.24],
      ],
      i < 4 ? light.paper : light.lamp,
      99,
    );
};

/**
 * Light at the end of a gun, placed from the first grip. It has to be used with a pose that aims,
 * as crew is called with AIM wherever this growth is given.
 */
const flash: Growth = ({ grips: [grip] }) => {
  grip.ball([0, 21, 3], [3.4, 5, 3.4], light.lamp, 98);
  grip.ball([0, 24, 3], [1.6, 6, 1.6], light.paper, 99);
  // Four spikes start at the centre of the larger ball and spread sideways, up and down while they
  // run forward from 21 to 24, narrowing from 1.2 to 0.5.
  for (const [side, up] of [
    [5, 4],
    [-5, 4],
    [0, 9],
    [0, -3],
  ] as const)
    grip.tube(
      [
        [[0, 21, 3], 1.2],
        [[side, 24, up], 0.5],
      ],
      light.warm,
      99,
    );
};

/**
 * Because of satisfies, the keys stay exact while the values are checked as Dress, so crew accepts
 * only the four names listed here.
 */
const CREW = {
  axe: {
    build: 'broad',
    hair: ['undercut', 'black'],
    top: 'olive',
    sleeves: 0.3,
    bottom: 'slate',
    worn: [vest(of.umber, 0.16), belt(of.coal, of.amber)],
    back: ['pack', 'sand'],
    right: ['axe', 'silver'],
  },
  rifle: {
    build: 'woman',
    hair: ['ponytail', 'chestnut'],
    top: 'teal',
    sleeves: 1,
    bottom: 'khaki',
    worn: [pouches(of.umber), strap(of.coal)],
    right: ['rifle', 'iron'],
  },
  medic: {
    build: 'woman',
    hair: ['bob', 'black'],
    top: 'paper',
    bottom: 'navy',
    worn: [hiVis(of.coral)],
    back: ['box', 'coral'],
    right: ['baton', 'wood'],
  },
  boxer: {
    build: 'plain',
    skin: 'brown',
    hair: ['crop', 'black'],
    top: 'coral',
    sleeves: 0,
    bottom: 'navy',
    trousers: 0.5,
    gloves: 'amber',
  },
} satisfies Record<string, Dress>;

const AIM: Pose = {
  ...STAND,
  lean: 0.1,
  legs: [limb(-0.3, 0.2, 0.1), limb(0.34, 0.3, 0.1)],
  arms: [limb(1.3, 0.2, -0.1), limb(1.2, 0.5, -0.3)],
};

/**
 * The stage made by posed carries its own origin, which depends on the figure and is passed on to
 * standee so that the figure stands at x, y. The size goes into the posing, not into the finished
 * raster.
 */
function actor(look: Look, pose: Pose, way: Direction, x: number, y: number, size = 1): Piece {
  const stage = posed(look, pose, way, size);
  return standee(stage.develop(), stage.originX, stage.originY, x, y);
}

/**
 * The growths are added after dressing, on a new object, so a trail or flash belongs to this one
 * figure and CREW stays unchanged.
 */
const crew = (name: keyof typeof CREW, pose: Pose, way: Direction, x: number, y: number, grown?: Growth[]): Piece =>
  actor({ ...dressed(CREW[name]), growths: grown }, pose, way, x, y);

/**
 * An infected figure by id. Without a pose it takes a step of its own gait, and the prefix boss-
 * decides both the colour of the eyes and the size of 1.4. An unknown id throws on the next line.
 */
function dead(id: string, x: number, y: number, way: Direction, pose?: Pose): Piece {
  const [gait, dress] = DEAD[id]!;
  const boss = id.startsWith('boss-');
  const look = dressed(dress, boss ? BOSS_STARE : STARE, decay(id));
  // The phase of the step comes from the place, so neighbours are not in step and the scene still
  // looks the same on each drawing. At 6.6, 9.6 the sum is 2.442 + 2.016 = 4.458, which leaves a
  // phase of 0.458.
  return actor(look, pose ?? GAITS[gait].step((x * 0.37 + y * 0.21) % 1), way, x, y, boss ? 1.4 : 1);
}

/**
 * The seed varies the heap, so two heaps in one scene should be given different ones.
 */
const debris = (x: number, y: number, seed: number): Piece =>
  small((site) => rubble(site, 2, 2, 30, 30, 7, seed), x, y);

/**
 * The scene is spread last, so whatever it names replaces the default: firstSteps changes the mood
 * this way, and cardView the size and horizon.
 */
const view = (more: Partial<Street> & Pick<Street, 'pieces' | 'lamps' | 'ground' | 'seed' | 'origin'>): Raster =>
  street({ width: 800, height: 450, mood: NIGHT, horizon: 120, ...more });

/** A scene in the rain, with lights reflected on the street. */
function shining(scene: Parameters<typeof view>[0], horizon = 120): Raster {
  // Mood and horizon come after the scene and win over its own values. The horizon must be the
  // same number for the street, wet and rain, which is why it is a parameter here and not left to
  // the scene.
  const drenched = { ...scene, mood: RAIN, horizon };
  // The street is drawn twice, with its pieces and without them, and wet gets both pictures. The
  // two share seed, ground, lamps and origin, so they differ only by the pieces. Rain is laid on
  // last, over the wet street.
  return rain(wet(view(drenched), view({ ...drenched, pieces: [] }), horizon), horizon);
}

/** A market under street lamps, which is defended against the infected. */
function lastLights(): Raster {
  // Made once before the scene, so the ground function below returns ready rasters and does not
  // draw new ones for each spot it is asked about.
  const [road, pavement] = [ROAD(), WALK()];
  const blow = GAITS.shamble.blow;
  return shining({
    seed: 'lights',
    origin: [560, 76],
    // The road is a strip across the view between y 4 and 9, both ends excluded. The car at 5.4
    // and the defenders at 6.4 and 5.6 are on it.
    ground: (x, y) => (y > 4 && y < 9 ? road : pavement),
    pieces: [
      at('building.abandoned-apartment', -6.4, -1.6),
      at('building.food-house', -0.6, -4),
      at('building.town-shop', 4, -3.4),
      at('market.stall', 2, 1.4),
      at('building.fried-rice-stall', 5.4, 1),
      streetLamp(1, 3),
      streetLamp(7.2, 2.6),
      person('npc-32', 5, 3.4, 'south-west', true),
      person('npc-2', 3.4, 3.6, 'east'),
      crew('axe', swing(4), 'south-west', 5.4, 6.4, [swoosh]),
      crew('rifle', AIM, 'south-west', 8.2, 5.6, [flash]),
      dead('zombie-police', 4.2, 8, 'north-east', blow[3]),
      dead('zombie-nurse', 6.6, 9.6, 'north-east'),
      dead('zombie-patient', 2.2, 8.6, 'north-east'),
      dead('zombie-worker', 1.4, 6.8, 'east'),
      dead('zombie-driver', 4.4, 10.6, 'north-east'),
      dead('zombie-student', 8.6, 10, 'north'),
      at('car', -1.6, 5.4),
      debris(7.4, 7.8, 3),
    ],
    lamps: [
      [1.8, 3.6, 4],
      [8, 3.2, 4.4],
      [4.6, 2.6, 4],
      [5.6, 7, 5],
    ],
  });
}

/** A group that fights a boss. */
function together(): Raster {
  // The resting pose of the brute with another twist and other arms. Since it is handed to dead as
  // a pose, the boss does not take the step that its place would give it.
  const menace: Pose = { ...GAITS.brute.rest, twist: -0.3, arms: [limb(0.7, 0.4, 1.1), limb(0.9, 0.9, 0.5)] };
  const [road, pavement] = [ROAD(), WALK()];
  return shining({
    seed: 'together',
    origin: [600, 84],
    // The road starts beyond y 1 and has no far limit, so it runs towards the viewer between x 0
    // and 9.
    ground: (x, y) => (x > 0 && x < 9 && y > 1 ? road : pavement),
    pieces: [
      at('building.transit-depot', -1, -4.6),
      at('building.dock-warehouse', 5, -4),
      at('container', -2.6, 2.4),
      streetLamp(2.2, 1),
      streetLamp(9.4, 3.6),
      dead('boss-port', 5.4, 4.6, 'south-west', menace),
      dead('zombie-runner', 3, 3, 'south-west'),
      dead('zombie-hazmat', 8, 3.4, 'south-west'),
      crew('axe', swing(2), 'north-east', 3.8, 6.6),
      crew('boxer', punch(4), 'north-east', 5.6, 7.6),
      crew('rifle', AIM, 'north', 8, 8.4, [flash]),
      crew('medic', walk(0.25), 'north-east', 2.4, 8.4),
      debris(7.4, 5.6, 9),
      debris(1.4, 5, 4),
    ],
    lamps: [
      [3, 1.6, 3.6],
      [10, 4, 3.6],
      [5, 6.4, 5.4],
    ],
  });
}

/** A group leaves through the town's gate at dawn. */
function firstSteps(): Raster {
  const [road, pavement, lawn] = [ROAD(), WALK(), LAWN()];
  return view({
    seed: 'gate',
    mood: MOODS.dawn,
    origin: [590, 54],
    // The road is tested first and therefore cuts through both other grounds: 4, 7 is road, while
    // 0, 3 is pavement and 0, 7 is lawn.
    ground: (x, y) => (x > 2 && x < 6 ? road : y < 5 ? pavement : lawn),
    pieces: [
      at('building.quarantine-post', -1.4, 0),
      at('building.town-storage', 6.6, -1.4),
      at('khlongtoei.tent', 7, 4.4),
      small((site) => tree(site, 18, 18, 86), -0.4, 6.6),
      small((site) => crate(site, 6, 6, 0, 20), 6.4, 5),
      streetLamp(1.6, 4.4),
      streetLamp(6, 3.4),
      person('npc-34', 2.2, 5.4, 'east', true),
      crew('axe', walk(0.25), 'south-west', 3.2, 8.6),
      crew('rifle', walk(0.7), 'south-west', 4.8, 6.6),
      crew('medic', walk(0.45), 'south-west', 5.4, 8.4),
      dead('zombie-resident', 7.4, 11.6, 'north'),
      dead('zombie-walker', 9.2, 10.6, 'north-west'),
    ],
    lamps: [
      [2.4, 5, 3],
      [6.6, 4, 3],
    ],
  });
}

/** A smaller view for cards. */
const cardView = (more: Parameters<typeof view>[0]): Raster => view({ width: 400, height: 240, horizon: 74, ...more });

/**
 * The swing and the blow are chosen poses, so the two fighters meet in the middle of the action;
 * the clerk behind them walks by its place.
 */
const hunt = (): Raster => {
  const road = ROAD();
  return cardView({
    seed: 'hunt',
    origin: [176, 44],
    ground: () => road,
    pieces: [
      at('building.community-shop', -2.6, -1.4),
      at('car', 4.4, 1),
      crew('axe', swing(4), 'east', 3.2, 4.4, [swoosh]),
      dead('zombie-commuter', 5, 3.8, 'west', GAITS.shamble.blow[2]),
      dead('zombie-clerk', 6.2, 5, 'west'),
      debris(2, 5.6, 5),
    ],
    lamps: [[4, 4.4, 4]],
  });
};

const craft = (): Raster => {
  const pavement = WALK();
  return cardView({
    seed: 'craft',
    origin: [190, 50],
    ground: () => pavement,
    pieces: [
      at('building.town-workshop', -0.6, -1.4),
      at('workshop.lantern', 5.4, 3.4),
      small((site) => crate(site, 6, 6, 0, 20), 1.4, 4.8),
      person('npc-23', 4.4, 4.2, 'south-west', true),
      crew('medic', chat(0.2), 'north-east', 3.2, 5.6),
    ],
    lamps: [[4.2, 4.4, 4.4]],
  });
};

const supper = (): Raster => {
  const pavement = WALK();
  return cardView({
    seed: 'supper',
    origin: [190, 50],
    ground: () => pavement,
    pieces: [
      at('building.fried-rice-stall', 0.6, 0.4),
      at('building.town-food', -3.6, -2),
      at('table', 4.6, 3.6),
      person('npc-32', 3.6, 2.6, 'south', true),
      crew('boxer', chat(0.25), 'east', 3, 5),
      crew('rifle', chat(0.6), 'west', 5.8, 4.4),
      streetLamp(0.4, 3.4),
    ],
    lamps: [
      [4, 4, 4.6],
      [1.2, 4, 3],
    ],
  });
};

/**
 * A sheet of paper in the first grip, with a seal. It serves as a growth, so it follows the hand
 * through whatever pose and direction the figure has.
 */
const letter: Growth = ({ grips: [grip] }) => {
  const sheet = grip.from([-1, 4, 4], 0.3);
  // The colour function draws the folds of the envelope: sand where up is within 0.14 of 0.9 - 0.9
  // * |side|. That is 0.9 in the middle and 0.45 at a side of 0.5, so two lines slope away from
  // one point.
  sheet.box([0, 0, 0], [6.4, 0.7, 4.6], light.paper, 90, (side, _, up) =>
    Math.abs(up - 0.9 + Math.abs(side) * 0.9) < 0.14 ? of.sand : light.paper,
  );
  sheet.ball([0, 1, 0], [1.5, 0.9, 1.5], of.coral, 91);
};

/** The cover of the story about an undelivered letter: two people in the evening, and the school. */
function undelivered(): Raster {
  const [pavement, lawn, road, river] = [WALK(), LAWN(), ROAD(), RIVER()];
  const hold: Pose = { ...STAND, nod: 0.12, arms: [limb(0.9, 1, -0.2), limb(0.2, 0.3, 0.14)] };
  const listening: Pose = { ...STAND, nod: 0.1, arms: [limb(0.1, 0.2, 0.14), limb(0.5, 1.1, 0.06)] };
  // Setting left and right to undefined after the spread clears what this person otherwise
  // carries, so the hands are free for the letter.
  const nid = { ...dressed({ ...TOWNSPEOPLE['npc-28']!, left: undefined, right: undefined }), growths: [letter] };
  // Uses a site of its own and not small, whose third and fourth numbers are 90 and 20; here they
  // are 150 and 60, for trees with a high of up to 120.
  const cherry = (x: number, y: number, high: number): Piece => {
    const site = new Site(36, 36, 150, 60);
    tree(site, 18, 18, high, of.rose);
    return piece(site, x, y);
  };
  const picture = street({
    width: 768,
    height: 512,
    origin: [400, 170],
    mood: MOODS.dusk,
    horizon: 190,
    seed: 'letter',
    // The order of the tests matters. River wins beyond x 9, then the road between y 5 and 9
    // crosses everything else, so -1, 7 is road but -1, 3 is lawn. What is left, such as 3, 3, is
    // pavement.
    ground: (x, y) => (x > 9 ? river : y > 5 && y < 9 ? road : y > 8 || x < 0 ? lawn : pavement),
    pieces: [
      piece(school(), 0, -2),
      cherry(-1.6, 4, 120),
      cherry(8.4, 0.6, 104),
      cherry(-3.4, 1, 92),
      streetLamp(1.4, 5.4),
      streetLamp(7.6, 5),
      actor(nid, hold, 'south-east', 5.4, 9.2, 2),
      actor(dressed(CREW.axe), listening, 'south-west', 8, 7.6, 2),
    ],
    lamps: [
      [2, 6, 3.4],
      [8.4, 5.6, 3.4],
      [6.4, 8.4, 6.4],
    ],
  });
  // The street is drawn at 768 by 512 and enlarged by 2 only when finished, so the pixels of
  // figures, trees and ground grow alike.
  return enlarge(picture, 2);
}

/**
 * The values are functions, so loading the module draws no scene; a caller picks a key and calls
 * it.
 */
export const TABLEAUX: Record<string, () => Raster> = {
  'landing/city': lastLights,
  'landing/hunt': hunt,
  'landing/craft': craft,
  'landing/supper': supper,
  'landing/people': together,
  'landing/start': firstSteps,
  'quest-chapter-1-v1/cover-pixel': undelivered,
};

/*
 * Draws motorbikes, drivers and passengers on small stages and files the doubled pictures as
 * frames. A part named after a driver yields the waiting picture, the slaps and the rides with an
 * empty seat; a part such as city/male yields the clips of that passenger boarding, riding and
 * alighting. Both kinds use the same seat and kerb points, so a drawn passenger and the free seat
 * agree. bind then joins the parts of each driver into catalogues, and it needs all six of them.
 */
import { ART_PROVIDER, type FrameRecord, type SpriteSheetPage } from '../../../client/renderer/art-formats.ts';
import type { TaxiRide } from '../../../client/scenes/vehicles/taxi-own-passenger.ts';
import { CITY_TAXI } from '../../../shared/town/motorbike-taxi.ts';
import { family, type Output } from '../../kit/output.ts';
import { of } from '../../kit/palette.ts';
import { alphaAt, colorAt, enlarge, put, raster, type Raster } from '../../kit/raster.ts';
import { SOURCE } from '../../kit/record.ts';
import { Stage, add, between, type Vec } from '../../kit/solid.ts';
import { sheeted } from '../../kit/sprite-sheets.ts';
import { dressed, type Dress } from '../../people/worn/dress.ts';
import { VIEW, drawPerson } from '../../people/figure.ts';
import type { Look } from '../../people/look.ts';
import { STAND, along, limb, type Pose } from '../../people/pose.ts';
import { PILLION, RIDE } from '../../people/doings/riding.ts';
import { facing, type Direction } from '../../people/skeleton.ts';
import { hiVis, strap, vest } from '../../people/worn/wardrobe.ts';
import { cycleSockets, drawCycle, type Cycle } from '../../people/doings/wheels.ts';

/** Motorbike taxis: drivers at their rank, and rides. Frames are 256 pixels square, with the tyres on row 234. */
const CANVAS = 128;
/**
 * Doubled by shown, this point becomes the pivot [128, 234] written with the frames, so the two
 * must change together.
 */
const FOOT = [64, 117] as const;
/** The game shows frames of 256 pixels at 110; with this scale, drivers are as large as other people. */
const SIZE = 1.1;

interface Driver {
  look: Look;
  bike: Cycle;
}

const rider = (dress: Dress): Look => dressed(dress);
const DRIVERS: Record<string, Driver> = {
  original: {
    look: rider({
      skin: 'brown',
      hat: ['helmet', 'orange', 'paper'],
      top: 'sky',
      bottom: 'denim',
      worn: [vest(of.orange, 0.12)],
    }),
    bike: { kind: 'bike', body: of.coral, trim: of.silver },
  },
  city: {
    look: rider({
      build: 'broad',
      skin: 'tan',
      hat: ['helmet', 'jade', 'paper'],
      face: ['moustache'],
      top: 'slate',
      sleeves: 1,
      bottom: 'coal',
      worn: [hiVis(of.jade)],
    }),
    bike: { kind: 'scooter', body: of.jade, trim: of.silver },
  },
};

const PASSENGERS: Record<string, Look> = {
  male: dressed({ top: 'paper', bottom: 'slate', worn: [strap(of.umber)] }),
  female: dressed({
    build: 'woman',
    skin: 'fair',
    hair: ['long', 'black'],
    top: 'coral',
    bottom: 'denim',
    worn: [strap(of.umber)],
  }),
};

const canvas = (): Stage => new Stage(CANVAS, CANVAS, VIEW, FOOT[0], FOOT[1]);
const shown = (stage: Stage): Raster => enlarge(stage.develop(), 2);
const ORIGIN: Vec = [0, 0, 0];

function bikeWithDriver(stage: Stage, { look, bike }: Driver, way: Direction, roll = 0): void {
  const axes = facing(way);
  drawCycle(stage, bike, axes, ORIGIN, SIZE, roll);
  // The sockets of the cycle are unscaled, so each offset is multiplied by SIZE here, as in
  // saddleOf. The driver sits 13 units from the passenger along the bike: seat + 5 against seat -
  // 8.
  const { seat } = cycleSockets(bike.kind);
  drawPerson(stage, look, RIDE, way, SIZE, axes(0, (seat[1] + 5) * SIZE, (seat[2] + 4) * SIZE));
}

/** A slap from beside the bike: swing back, strike, let go. */
const SLAP: readonly (readonly [number, Pose])[] = [
  [0, STAND],
  [2, { ...STAND, twist: -0.5, arms: [limb(0.4, 0.6, 1.5), limb(0.2, 0.4, 0.2)] }],
  [
    4,
    {
      ...STAND,
      twist: 0.6,
      lean: 0.2,
      arms: [limb(1.5, 0.1, 0.2), limb(0.2, 0.4, 0.3)],
      legs: [limb(-0.3, 0.1, 0.1), limb(0.4, 0.3, 0.1)],
    },
  ],
  [7.9, STAND],
];

const SLAP_WAYS: Record<string, Direction> = { front: 'south', left: 'south-west', right: 'south-east' };
const VIEWS = ['south-east', 'south-west', 'north-east', 'north-west'] as const;
const PHASES = ['boarding', 'riding', 'alighting'] as const;
const MOMENTS = 6;

/** The passenger steps up from the kerb, sits behind the driver, or steps down again. */
function ride(driver: Driver, passenger: Look, phase: (typeof PHASES)[number], way: Direction, moment: number): Raster {
  const stage = canvas();
  const axes = facing(way);
  // Only a ride in progress changes the roll, by 0.5 a moment, from 0 to 2.5.
  bikeWithDriver(stage, driver, way, phase === 'riding' ? moment * 0.5 : 0);
  const saddle = saddleOf(driver, way);
  const done = moment / (MOMENTS - 1);
  // up is 0 on the kerb and 1 on the seat; alighting is boarding run backwards. With six moments
  // it moves in steps of 0.2.
  const up = phase === 'riding' ? 1 : phase === 'boarding' ? done : 1 - done;
  // Exactly 0.8 still climbs, so just the last moment of boarding and the first of alighting show
  // the seated pose.
  if (up > 0.8) drawPerson(stage, passenger, PILLION, way, SIZE, saddle);
  else {
    // A standing figure is placed by a point 41 units above the ground. KERB is scaled already, so
    // only the height is multiplied here.
    const kerb = add(axes(...KERB), [0, 0, 41 * SIZE]);
    const pose = along(
      [
        [0, STAND],
        [0.8, { ...PILLION, legs: [limb(0.3, 0.2, 0.2), limb(0.9, 0.9, 0.3)] }],
      ],
      up,
    );
    // Squaring makes the body lag behind the pose: when up is 0.8 the legs have reached the last
    // key, but the body has covered 0.64 of the way to the saddle.
    drawPerson(stage, passenger, pose, way, SIZE, between(kerb, saddle, up * up));
  }
  return shown(stage);
}

const saddleOf = ({ bike }: Driver, way: Direction): Vec => {
  const { seat } = cycleSockets(bike.kind);
  return facing(way)(0, (seat[1] - 8) * SIZE, (seat[2] + 4) * SIZE);
};

const KERB = [18 * SIZE, -10 * SIZE, 0] as const;

/** A ride with an empty seat behind the driver, for passengers who are drawn separately. */
function freeRide(out: Output, folder: string, driver: Driver, way: Direction): TaxiRide {
  const draw = (moment: number): Raster => {
    const stage = canvas();
    bikeWithDriver(stage, driver, way, moment * 0.5);
    return shown(stage);
  };
  // The bare bike serves twice: its stage turns points into pixels, and its picture is what the
  // driver's own layer is measured against.
  const stage = canvas();
  drawCycle(stage, driver.bike, facing(way), ORIGIN, SIZE);
  const at = (point: Vec): [number, number] => {
    const { x, y } = stage.project(point);
    // Doubled like the picture itself, so the points are pixels of the 256-pixel frame.
    return [Math.round(2 * x), Math.round(2 * y)];
  };
  const frames = Array.from({ length: MOMENTS }, (_, i) => frame(out, `${folder}/free/${way}/${i}.png`, draw(i)));
  const ride = { frames, saddle: at(saddleOf(driver, way)), kerb: at(facing(way)(...KERB)) };
  // Only the two southern views get a picture of the driver alone, which can be laid over a
  // passenger drawn separately.
  if (way.startsWith('north')) return ride;
  return { ...ride, driver: frame(out, `${folder}/free/${way}/driver.png`, changed(shown(stage), draw(0))) };
}

/** The pixels of the second picture that differ from the first. */
function changed(before: Raster, after: Raster): Raster {
  // Starts clear and copies a pixel when it has some alpha in the second picture and was clear or
  // of another colour in the first. Both pictures must be the same size, since the loop follows
  // the second.
  const more = raster(after.width, after.height);
  for (let y = 0; y < after.height; y++)
    for (let x = 0; x < after.width; x++) {
      const color = colorAt(after, x, y);
      if (alphaAt(after, x, y) && !(alphaAt(before, x, y) && colorAt(before, x, y) === color)) put(more, x, y, color);
    }
  return more;
}

const frame = (out: Output, path: string, picture: Raster): FrameRecord => ({
  ...out.picture(path, picture),
  pivot: [128, 234],
});

interface Rank {
  idle: FrameRecord;
  attacks: object;
}

interface Drawn {
  frames: Record<string, unknown>;
  rides?: Record<string, TaxiRide>;
  sheets: SpriteSheetPage[];
}

export default family<Drawn>({
  parts: [
    ...Object.keys(DRIVERS),
    ...Object.keys(DRIVERS).flatMap((id) => Object.keys(PASSENGERS).map((gender) => `${id}/${gender}`)),
  ],
  draw(part, output) {
    // What goes through out is noted for the sheet of this part, so sheets may be called only
    // after the last of those frames.
    const { noting: out, sheets } = sheeted(output);
    // A driver's part has no slash, so gender is undefined and the first branch runs.
    const [id, gender] = part.split('/') as [string, string?];
    const driver = DRIVERS[id]!;
    const folder = id === 'city' ? 'taxi-city-native-v1/rides' : 'taxi-diagonal-native-v2';
    if (!gender) {
      const home = id === 'original' ? 'taxi-city-native-v1/original' : `taxi-city-native-v1/${id}`;
      const waiting = canvas();
      bikeWithDriver(waiting, driver, 'south-east');
      const alone = canvas();
      drawCycle(alone, driver.bike, facing('south-east'), ORIGIN, SIZE);
      const bike = frame(out, `${home}/bike.png`, shown(alone));
      const slaps = Object.entries(SLAP_WAYS).map(([name, way]) => [
        name,
        {
          artReviewed: true,
          bike,
          frames: Array.from({ length: 8 }, (_, i) => {
            // SLAP is keyed by frame number: frame 2 is the full swing back, frame 4 the strike,
            // and frame 7 is still short of the closing stance at 7.9. The bike is not drawn here,
            // since all three slaps share one picture of it.
            const stage = canvas();
            drawPerson(stage, driver.look, along(SLAP, i), way, SIZE, [8, 10, 41 * SIZE]);
            return frame(out, `${home}/slap-${name}/${i}.png`, shown(stage));
          }),
        },
      ]);
      // Not on this sheet but on the map's: waiting drivers are always visible, while slaps are rare.
      const idle = frame(output, `${home}/idle/0.png`, shown(waiting));
      if (id === 'original') out.picture('motorbike-taxi-v1/driver-bike.png', shown(waiting));
      const rank: Rank = { idle, attacks: Object.fromEntries(slaps) };
      const rides = Object.fromEntries(VIEWS.map((way) => [way, freeRide(out, folder, driver, way)]));
      return { frames: { ...rank }, rides, sheets: sheets(`${home}/sheet`) };
    }
    // Three phases in four views give 12 clips of 6 frames, keyed like male/boarding/south-east.
    const clips = PHASES.flatMap((phase) =>
      VIEWS.map((way) => [
        `${gender}/${phase}/${way}`,
        {
          artReviewed: true,
          durationMs: 720,
          pivot: [128, 234],
          sourceHeight: 206,
          frames: Array.from({ length: MOMENTS }, (_, i) =>
            frame(
              out,
              `${folder}/${gender}/${phase}/${way}/${i}.png`,
              ride(driver, PASSENGERS[gender]!, phase, way, i),
            ),
          ),
        },
      ]),
    );
    return { frames: Object.fromEntries(clips), sheets: sheets(`${folder}/${gender}/sheet`) };
  },
  bind(made, out) {
    const flags = { reviewed: true, provider: ART_PROVIDER, source: SOURCE };
    // Keys begin with the gender, so the two spreads cannot overwrite each other.
    const rides = (id: string): Record<string, unknown> => ({
      ...made[`${id}/male`]!.frames,
      ...made[`${id}/female`]!.frames,
    });
    const sheetsOf = (...parts: string[]): SpriteSheetPage[] => parts.flatMap((part) => made[part]!.sheets);
    out.json('taxi-city-native-v1/catalog.json', {
      ...flags,
      identities: { original: made['original']!.frames, city: made['city']!.frames },
      sheets: sheetsOf('original', 'city'),
    });
    out.json('taxi-city-native-v1/passenger-catalog.json', {
      ...flags,
      driverId: CITY_TAXI.id,
      directionalPhaseClips: rides('city'),
      rides: made['city']!.rides,
      sheets: sheetsOf('city', 'city/male', 'city/female'),
    });
    const original = rides('original');
    // The clips facing south-east are listed a second time without their direction, so
    // male/riding/south-east is also found as male/riding.
    const undirected = Object.entries(original)
      .filter(([key]) => key.endsWith('/south-east'))
      .map(([key, clip]) => [key.replace('/south-east', ''), clip]);
    out.json('taxi-diagonal-native-v2/catalog.json', {
      ...flags,
      direction: 'south-east',
      pivot: [128, 234],
      clips: Object.fromEntries(undirected),
      directionalPhaseClips: original,
      rides: made['original']!.rides,
      sheets: sheetsOf('original', 'original/male', 'original/female'),
    });
  },
});

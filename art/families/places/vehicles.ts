/*
 * Renders the rideable vehicles, two cycles and a burger car, once per direction, and files each
 * frame with the numbers the game needs to place it. Drawing happens on a half-size stage; the
 * picture is then doubled, so pivots, bounds and rider points are all given in doubled pixels.
 * `draw` makes the standing, rolling and idle frames of one direction and then asks for their
 * sprite sheets. `bind` runs over the results of all directions, regroups them by vehicle and
 * clip, and writes one catalog per folder.
 */
import { ART_PROVIDER, type FrameRecord, type SpriteSheetPage } from '../../../client/renderer/art-formats.ts';
import { INK } from '../../kit/color.ts';
import { family, type Output } from '../../kit/output.ts';
import { of } from '../../kit/palette.ts';
import { bounds, enlarge, put, type Raster } from '../../kit/raster.ts';
import { SOURCE, filed } from '../../kit/record.ts';
import { Stage, type Vec } from '../../kit/solid.ts';
import { sheeted } from '../../kit/sprite-sheets.ts';
import { drawBurger } from '../../people/doings/burger.ts';
import { VIEW } from '../../people/figure.ts';
import { everyWay } from '../../people/cast/infected.ts';
import { DIRECTIONS, facing, type Direction } from '../../people/skeleton.ts';
import { cycleSockets, drawCycle, type Cycle } from '../../people/doings/wheels.ts';

/** Vehicles of players. The game draws the rider, so every frame has the positions of seat and grips. */

const HALF = 128;
/**
 * In half-size pixels. `framed` doubles it, so the pivot of a cycle is [128, 216] in the 256-pixel
 * picture.
 */
const FOOT: readonly [number, number] = [64, 108];
const ORIGIN: Vec = [0, 0, 0];

type Spot = [x: number, y: number];
interface Ridden extends FrameRecord {
  pivot: Spot;
  bounds: [number, number, number, number];
  rider?: object;
}

/**
 * Bounds are measured after doubling and the foot is doubled by hand, which keeps both in the same
 * units as the filed picture. `foot` must therefore be the point the stage was built with, in
 * half-size pixels.
 */
const framed = (out: Output, path: string, half: Raster, foot: readonly [number, number]): Ridden => {
  const picture = enlarge(half, 2);
  const { left, top, right, bottom } = bounds(picture);
  return { ...filed(out, path, picture), pivot: [foot[0] * 2, foot[1] * 2], bounds: [left, top, right, bottom] };
};

/** Scooters are drawn a little smaller than people, as their riders are. */
const SIZE = 0.86;

/**
 * The sockets pass through the same stage, axes and `SIZE` as the drawing. Changing one of these
 * for the picture alone would move the seat and grips away from the painted vehicle.
 */
function cycle(out: Output, path: string, bike: Cycle, way: Direction, roll = 0): Ridden {
  const stage = new Stage(HALF, HALF, VIEW, ...FOOT);
  const axes = facing(way);
  drawCycle(stage, bike, axes, ORIGIN, SIZE, roll);
  const { seat, grips, board } = cycleSockets(bike.kind);
  // Doubles before rounding, so a socket may land on an odd pixel: a projected x of 40.3 becomes
  // 81, where rounding first would give 80.
  const spot = ([side, front, up]: Vec): Spot => {
    const { x, y } = stage.project(axes(side * SIZE, front * SIZE, up * SIZE));
    return [Math.round(x * 2), Math.round(y * 2)];
  };
  // First component of the turned forward vector. Values within 0.3 of zero count as neither side,
  // except that south is then given side 1.
  const ahead = axes(0, 1, 0)[0];
  const side = ahead > 0.3 ? 1 : ahead < -0.3 ? -1 : way === 'south' ? 1 : 0;
  /** Sorted by depth: the hand nearer to the viewer comes last. */
  const hands = grips
    .map((grip): Vec => grip)
    .sort((a, b) => axes(...a)[1] - axes(...b)[1])
    .map(spot);
  // Only the x is kept. It goes into the record as `frontCut` when the vehicle has a side and does
  // not face south; south needs its own test because its side is never 0.
  const [cut] = spot([0, 15, 20]);
  const [barX, barY] = spot([0, 19, bike.kind === 'board' ? 44 : 43]);
  // Centred on the handlebar, since 24 is half of 48. A bar at (128, 100) gives [104, 94, 48, 70];
  // other directions get an empty list.
  const foreground = way === 'south' ? [[barX - 24, barY - 6, 48, 70]] : [];
  return {
    ...framed(out, path, stage.develop(), FOOT),
    rider: {
      direction: way,
      side,
      standing: bike.kind === 'board',
      seat: spot(seat),
      footboard: spot(board),
      grips: hands,
      ...(side && way !== 'south' ? { frontCut: cut } : {}),
      foreground,
    },
  };
}

/** The burger car's windows in pixels. The first four must match the positions at which the game draws the head. */
const PANES: Record<Direction, readonly Spot[]> = {
  west: [
    [86, 98],
    [108, 87],
    [156, 94],
    [163, 120],
    [145, 128],
    [88, 125],
  ],
  'north-east': [
    [130, 101],
    [153, 87],
    [185, 101],
    [185, 124],
    [165, 128],
    [131, 119],
  ],
  'north-west': [
    [70, 103],
    [94, 88],
    [123, 100],
    [124, 124],
    [105, 130],
    [70, 119],
  ],
  north: [
    [184, 99],
    [201, 84],
    [216, 98],
    [214, 125],
    [196, 130],
    [184, 117],
  ],
  east: [
    [98, 128],
    [100, 104],
    [110, 90],
    [124, 82],
    [146, 82],
    [160, 90],
    [170, 104],
    [172, 128],
  ],
  south: [
    [90, 128],
    [92, 104],
    [102, 88],
    [114, 82],
    [128, 82],
    [140, 88],
    [150, 104],
    [152, 128],
  ],
  'south-west': [
    [84, 128],
    [86, 104],
    [94, 90],
    [106, 82],
    [128, 82],
    [142, 90],
    [150, 104],
    [152, 128],
  ],
  'south-east': [
    [94, 128],
    [96, 104],
    [104, 90],
    [116, 82],
    [138, 82],
    [152, 90],
    [160, 104],
    [162, 128],
  ],
};

/** Foot point of the car in the half-size picture, chosen so that the window is on the bun. */
const CAR_FOOT: Record<Direction, Spot> = {
  west: [63, 98],
  'north-east': [72, 98],
  'north-west': [54, 98],
  north: [100, 98],
  east: [67, 98],
  south: [60, 98],
  'south-west': [62, 98],
  'south-east': [64, 98],
};

/**
 * From dark to bright. `burger` picks by index, so the order matters.
 */
const GLASS = [0x2f6f9c, 0x4f9cc4, 0x9fdcf0] as const;

/**
 * Even-odd test: counts the edges to the right of the point, and an odd count means inside. For
 * (135, 101) in the east pane, the left edge crosses that row at about 102 and is not counted, the
 * right edge at about 168 is, so the result is true. The modulo joins the last corner to the
 * first, so shapes need not repeat a point.
 */
function inside(shape: readonly Spot[], x: number, y: number): boolean {
  let odd = false;
  shape.forEach(([ax, ay], i) => {
    const [bx, by] = shape[(i + 1) % shape.length]!;
    // The first comparison is false for a horizontal edge, so the division by `by - ay` never
    // meets zero.
    if (ay > y !== by > y && x < ((bx - ax) * (y - ay)) / (by - ay) + ax) odd = !odd;
  });
  return odd;
}

/**
 * The window is painted over the finished car. `roll` and `bounce` reach only `drawBurger`, so the
 * pane has the same position in all frames of a direction.
 */
function burger(out: Output, path: string, way: Direction, roll = 0, bounce = 0): Ridden {
  const foot = CAR_FOOT[way];
  const stage = new Stage(HALF + 24, HALF, VIEW, foot[0], foot[1]);
  drawBurger(stage, facing(way), ORIGIN, roll, bounce);
  const picture = stage.develop();
  const pane = PANES[way];
  // Panes are in doubled pixels. Half-size pixel 50 covers 100 and 101 there, and 101 is the line
  // between the two, its middle.
  const within = (x: number, y: number): boolean => inside(pane, x * 2 + 1, y * 2 + 1);
  // Looks at the pixel itself and its four straight neighbours at distance `reach`; the diagonal
  // ones are left out, which cuts the corners of the frame.
  const beside = (x: number, y: number, reach: number): boolean =>
    [-reach, 0, reach].some((dx) => [-reach, 0, reach].some((dy) => (!dx || !dy) && within(x + dx, y + dy)));
  // The panes halved span about x 35 to 108 and y 41 to 65, and the frame adds 3 on each side.
  // Widen these limits if a pane moves past them.
  for (let y = 30; y < 80; y++)
    for (let x = 20; x < 130; x++) {
      // The order of the tests builds the layers: glass, two pixels of silver, then one of ink. In
      // the glass, x + y = 93 leaves 1 and gives the bright stripe, while 110 leaves 18 and gives
      // the middle tone above row 50 and the dark one below.
      if (within(x, y)) put(picture, x, y, GLASS[(x + y) % 23 < 3 ? 2 : (x + y) % 23 < 5 || y < 50 ? 1 : 0]!);
      else if (beside(x, y, 1) || beside(x, y, 2)) put(picture, x, y, of.silver[y < 52 ? 2 : 1]);
      else if (beside(x, y, 3)) put(picture, x, y, INK);
    }
  return framed(out, path, picture, foot);
}

/** A picture for cards and buttons: the whole vehicle, seen diagonally and as large as possible. */
function showcase(out: Output, path: string, bike: Cycle): void {
  // Has its own foot point and a scale of 1.66 instead of `SIZE`, and returns no record, because
  // nobody rides this picture.
  const stage = new Stage(HALF, HALF, VIEW, 62, 102);
  drawCycle(stage, bike, facing('south-east'), ORIGIN, 1.66);
  out.picture(path, enlarge(stage.develop(), 2));
}

const SCOOTER: Cycle = { kind: 'scooter', body: of.jade, trim: of.silver };
const MINI: Cycle = { kind: 'board', body: of.coral, trim: of.steel };
const FLAGS = { reviewed: true, provider: ART_PROVIDER, source: SOURCE };
const ROLLING = [0, 1, 2, 3];

interface Facing {
  frames: Record<string, Ridden | Ridden[]>;
  sheets: SpriteSheetPage[];
}

export default family<Facing>({
  parts: DIRECTIONS,
  draw(part, output) {
    const way = part as Direction;
    // Frames go through `out`, the wrapper; the showcase is written to `output` directly and so
    // bypasses it.
    const { noting: out, sheets } = sheeted(output);
    if (way === 'south') showcase(output, 'vehicle-90cc-v1/rotation/south.png', SCOOTER);
    const rolled = (frame: (i: number) => Ridden): Ridden[] => ROLLING.map(frame);
    const frames = {
      /** `south.png` is the picture for cards, so the frame from the front has another name. */
      scooter: cycle(out, `vehicle-90cc-v1/rotation/${way === 'south' ? 'front' : way}.png`, SCOOTER, way),
      scooterMotion: rolled((i) => cycle(out, `vehicle-90cc-v1/motion/${way}/${i}.png`, SCOOTER, way, i * 0.5)),
      scooterIdle: [cycle(out, `vehicle-90cc-v1/idle/${way}.png`, SCOOTER, way)],
      car: burger(out, `vehicle-premium-burger-v1/rotation/${way}.png`, way),
      carMotion: rolled((i) => burger(out, `vehicle-premium-burger-v1/motion/${way}/${i}.png`, way, i * 0.5, i % 2)),
      carIdle: [0, 1].map((i) => burger(out, `vehicle-premium-burger-v1/idle/${way}/${i}.png`, way, 0, i)),
      mini: cycle(out, `vehicle-standing-electric-v2/${way}.png`, MINI, way),
      miniMotion: rolled((i) => cycle(out, `vehicle-standing-electric-v2/motion/${way}/${i}.png`, MINI, way, i * 0.5)),
    };
    // Stays after the frames, which must have gone through `out` first.
    return { frames, sheets: sheets(`vehicle-90cc-v1/sheets/${way}`) };
  },
  bind(made, out) {
    // Turns the results from direction first into clip first. `name` is a plain string, so a
    // misspelt clip is not caught by the compiler.
    const frames = (name: string) => everyWay((way) => made[way]!.frames[name]!);
    const catalog = (path: string, name: string, more: object = {}): void =>
      void out.json(`${path}/catalog.json`, { ...FLAGS, frames: frames(name), ...more });
    /** The sheets contain the frames of all vehicles, which the game loads together. */
    const sheets = Object.values(made).flatMap((way) => way.sheets);
    catalog('vehicle-90cc-v1/rotation', 'scooter', { sheets });
    catalog('vehicle-90cc-v1/motion', 'scooterMotion', { frameMs: 90 });
    catalog('vehicle-90cc-v1/idle', 'scooterIdle');
    catalog('vehicle-premium-burger-v1/rotation', 'car');
    catalog('vehicle-premium-burger-v1/motion', 'carMotion', { frameMs: 90 });
    catalog('vehicle-premium-burger-v1/idle', 'carIdle', { frameMs: 420 });
    // The standing board keeps its rolling frames inside the same catalog under `motion`, where
    // the other vehicles use a folder for each clip.
    catalog('vehicle-standing-electric-v2', 'mini', {
      scale: 1,
      motion: { ...FLAGS, frames: frames('miniMotion'), frameMs: 90 },
    });
  },
});

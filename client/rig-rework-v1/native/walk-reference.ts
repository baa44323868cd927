/*
 * Turns the sprite pictures of one walking direction into numbers and reads offsets back out of
 * them. Feet and hands are found as groups of touching pixels that pass an opacity or colour test,
 * and the head by its bounds. The measurement is cached as a promise per asset source, skin and
 * direction. The sampling functions take a phase in milliseconds, interpolate between neighbouring
 * frames, subtract the idle marker and scale by `blend`. That subtraction goes by index, so a pair
 * has to keep the same order in the idle picture and in the frames.
 */
import type { Direction } from '../../renderer/directions.ts';
import { genderOf, type Gender } from '../body/anatomy.ts';
import { clamp, mix } from '../../pixels/curve.ts';
import type { Side } from '../../renderer/facing.ts';
import { alphaOf, type Box, bounds, greenOf, type Layer, blueOf, redOf } from '../../pixels/layer.ts';
import { isSolid } from '../../pixels/rows.ts';
import { CYCLE_MS } from '../timing.ts';

/**
 * Measures how the bare body of the sprites walks: the positions of feet, hands and head in every frame. The posed body
 * is compared with it.
 */

export interface FootMarker {
  x: number;
  y: number;
  /**
   * Only a column, averaged over the top rows of the foot's group. The row of the knee is not
   * measured.
   */
  knee: number;
  /** Brightness of its skin. In profile, the nearer one is brighter. */
  light?: number;
}

export interface ArmMarker {
  x: number;
  y: number;
  light?: number;
}

interface BodyMarker {
  x: number;
  y: number;
}

type Pair<T> = readonly [l: T, r: T];

export interface WalkReference {
  direction: Direction;
  profile: boolean;
  idle: Pair<FootMarker>;
  frames: readonly Pair<FootMarker>[];
  idleArms: Pair<ArmMarker>;
  arms: readonly Pair<ArmMarker>[];
  idleBody: BodyMarker;
  body: readonly BodyMarker[];
  /** Duration of the sprites' walk cycle in milliseconds. */
  duration: number;
}

interface BaseClips {
  idle: Record<Direction, { path: string }>;
  walk: Record<Direction, readonly { path: string }[]>;
  duration: Record<Direction, number>;
}

export interface ReferenceAssets {
  json<T>(path: string): Promise<T>;
  sheet(path: string): Promise<Layer>;
}

/**
 * Keyed weakly by the asset source itself, so two sources never share measurements, and those of a
 * dropped source can be collected with it.
 */
const references = new WeakMap<object, Map<string, Promise<WalkReference>>>();

/** Measures each body once per direction. A failed request is repeated with the next call. */
export function nativeWalkReference(
  assets: ReferenceAssets,
  skinId: string,
  direction: Direction,
): Promise<WalkReference> {
  const known = references.get(assets) ?? new Map<string, Promise<WalkReference>>();
  references.set(assets, known);
  const key = `${skinId}/${direction}`;
  let task = known.get(key);
  if (!task) {
    // Stored before it settles, so calls that arrive meanwhile share one measurement.
    known.set(key, (task = measured(assets, genderOf(skinId), direction)));
    // The caller still sees the failure, because `task` itself is returned and not the promise
    // that `catch` makes.
    task.catch(() => known.delete(key));
  }
  return task;
}

async function measured(assets: ReferenceAssets, gender: Gender, direction: Direction): Promise<WalkReference> {
  const { skins } = await assets.json<{ skins: Record<Gender, BaseClips> }>('/assets/player-bases-v1/catalog.json');
  const { idle, walk, duration } = skins[gender];
  // The idle picture is put first so that it can be split off again. `Promise.all` keeps the
  // order, which leaves the steps in walking order, and one failed sheet fails the whole
  // measurement.
  const [still, ...steps] = await Promise.all(
    [idle[direction], ...walk[direction]].map(({ path }) => assets.sheet(path)),
  );
  const profile = direction === 'east' || direction === 'west';
  const frames = steps.map((frame) => footMarkers(frame, profile));
  return {
    direction,
    profile,
    idle: footMarkers(still!, profile),
    frames: profile ? trackProfileFeet(frames) : frames,
    idleArms: armMarkers(still!, profile),
    arms: steps.map((frame) => armMarkers(frame, profile)),
    idleBody: bodyMarker(still!),
    body: steps.map(bodyMarker),
    duration: duration[direction],
  };
}

interface Spot {
  x: number;
  y: number;
  color: number;
}

/**
 * An empty group gives 0 instead of NaN, as the divisor is at least 1.
 */
const mean = (spots: readonly Spot[], of: (spot: Spot) => number): number =>
  spots.reduce((sum, spot) => sum + of(spot), 0) / Math.max(1, spots.length);

/** Groups of touching pixels for which `counts` holds, the largest first. */
function groupsIn(
  { width, pixels }: Layer,
  [left, top, w, h]: Box,
  counts: (color: number, x: number, y: number) => boolean,
): Spot[][] {
  const seen = new Set<number>();
  const groups: Spot[][] = [];
  const visit = (x: number, y: number, group: Spot[]): void => {
    const i = y * width + x;
    // Only accepted pixels enter `seen`, which is shared by all groups, so a pixel belongs to one
    // group at most.
    if (x < left || y < top || x >= left + w || y >= top + h || seen.has(i) || !counts(pixels[i]!, x, y)) return;
    seen.add(i);
    group.push({ x, y, color: pixels[i]! });
  };
  for (let y = top; y < top + h; y++)
    for (let x = left; x < left + w; x++) {
      // The scan goes row by row, so the first spot of a group lies in its topmost row.
      // `armMarkers` relies on this.
      const group: Spot[] = [];
      visit(x, y, group);
      // The group grows while it is walked, and `for...of` also reaches spots pushed on the way.
      // This makes it a flood fill over all eight neighbours without a separate queue.
      for (const spot of group)
        for (const dy of [-1, 0, 1]) for (const dx of [-1, 0, 1]) visit(spot.x + dx, spot.y + dy, group);
      if (group.length) groups.push(group);
    }
  return groups.sort((a, b) => b.length - a.length);
}

/** In profile the brighter and thus nearer one first, otherwise from left to right. */
const ordered = <T extends { x: number; light?: number }>([a, b]: Pair<T>, profile: boolean): Pair<T> =>
  (profile ? (b.light ?? 0) > (a.light ?? 0) : a.x > b.x) ? [b, a] : [a, b];

const NO_FEET: Pair<FootMarker> = [
  { x: 90, y: 184, knee: 90 },
  { x: 103, y: 184, knee: 103 },
];

export function footMarkers(image: Layer, profile: boolean): Pair<FootMarker> {
  // Covers columns 48 to 144 and rows 157 to 190. Groups of 8 pixels or fewer are dropped, so a
  // loose speck is not taken for a foot.
  const groups = groupsIn(image, [48, 157, 97, 34], (color) => alphaOf(color) >= 128).filter(
    ({ length }) => length > 8,
  );
  if (!groups.length) return NO_FEET;
  // Legs that touch form a single group, which is split at its middle column: columns 90 to 101
  // become 90 to 95 and 96 to 101.
  const [first, second] = groups.length > 1 ? groups : halves(groups[0]!);
  /** If both feet are in the same column, they get the same position. */
  return ordered([footOf(first!), footOf(second!.length ? second! : first!)], profile);
}

function halves(group: Spot[]): [Spot[], Spot[]] {
  const columns = group.map(({ x }) => x);
  const middle = (Math.min(...columns) + Math.max(...columns)) / 2;
  return [group.filter(({ x }) => x <= middle), group.filter(({ x }) => x > middle)];
}

function footOf(group: readonly Spot[]): FootMarker {
  const bottom = Math.max(...group.map(({ y }) => y));
  // With the bottom at row 184, these are rows 174 to 178. They give the foot's column, so the
  // shape of the foot below doesn't shift it; rows 182 to 184 are used only if these are empty.
  const ankle = group.filter(({ y }) => Math.abs(y - (bottom - 8)) <= 2);
  const sole = group.filter(({ y }) => y >= bottom - 2);
  // A raised foot has pixels here only if its group reaches up to row 161. Otherwise the whole
  // group gives the knee.
  const shin = group.filter(({ y }) => y <= 161);
  const skin = group.filter(({ color }) => redOf(color) > 100 && redOf(color) > 1.1 * greenOf(color));
  return {
    x: mean(ankle.length ? ankle : sole, ({ x }) => x),
    y: bottom,
    knee: mean(shin.length ? shin : group, ({ x }) => x),
    light: mean(skin, ({ color }) => redOf(color) + greenOf(color)),
  };
}

const NO_HANDS: Pair<ArmMarker> = [
  { x: 75, y: 111 },
  { x: 117, y: 111 },
];

function isArm(color: number, x: number, y: number): boolean {
  const red = redOf(color);
  const green = greenOf(color);
  const blue = blueOf(color);
  // Without this exception the face would pass the colour test below and could be taken for an
  // arm.
  const isFace = y <= 64 && x >= 88 && x <= 105;
  return !isFace && isSolid(color) && red > 85 && red > 1.12 * green && green > 1.04 * blue;
}

/** Arms begin at the shoulders, so patches of skin that are only further down are ignored. */
export function armMarkers(image: Layer, profile: boolean): Pair<ArmMarker> {
  const groups = groupsIn(image, [45, 58, 105, 69], isArm).filter((group) => group.length > 12 && group[0]!.y < 80);
  // With the bottom at row 114, rows 110 to 114 give the column, and the marker is put at row 111.
  const markers = groups.slice(0, 2).map((group) => {
    const bottom = Math.max(...group.map(({ y }) => y));
    const hand = group.filter(({ y }) => y > bottom - 5);
    return { x: mean(hand, ({ x }) => x), y: bottom - 3, light: mean(group, ({ color }) => redOf(color)) };
  });
  if (!markers.length) return NO_HANDS;
  // A single visible arm stands for both sides.
  return ordered([markers[0]!, markers[1] ?? markers[0]!], profile);
}

function bodyMarker(image: Layer): BodyMarker {
  const head = bounds(image, [55, 0, 83, 45], 128);
  // The middle column and top row of the head: a left edge of 80 and a width of 33 give 96. If the
  // head is missing in just one picture, the clamps in `referenceBody` limit the jump.
  return head ? { x: head[0] + (head[2] - 1) / 2, y: head[1] } : { x: 96, y: 192 };
}

/**
 * Added per swapped frame, in squared pixels. It equals the cost of one sideways jerk of 30
 * pixels, so small gains don't cause a swap.
 */
const SWAP_COST = 900;

/**
 * In profile, brightness doesn't always tell the near foot from the far one. Tries all ways to swap them in some
 * frames, and returns the one with the smoothest movement.
 */
export function trackProfileFeet(frames: readonly Pair<FootMarker>[]): readonly Pair<FootMarker>[] {
  const n = frames.length;
  if (n < 2) return frames;
  let [best, least]: [readonly Pair<FootMarker>[], number] = [frames, Infinity];
  // Each bit swaps one frame. The first is never swapped, as that would only mirror another
  // candidate, so eight frames give 128 candidates, and each further frame doubles the work.
  for (let swaps = 0; swaps < 2 ** (n - 1); swaps++) {
    const isSwapped = (i: number): boolean => i > 0 && Boolean(swaps & (1 << (i - 1)));
    const candidate = frames.map(([l, r], i): Pair<FootMarker> => (isSwapped(i) ? [r, l] : [l, r]));
    let score = frames.filter((_, i) => isSwapped(i)).length * SWAP_COST;
    for (let i = 0; i < n; i++)
      for (const side of [0, 1] as const) {
        // Indices wrap around, so the step from the last frame to the first must be smooth too.
        const [a, b, c] = [i + n - 1, i, i + 1].map((at) => candidate[at % n]![side]) as [
          FootMarker,
          FootMarker,
          FootMarker,
        ];
        // The first two terms punish changes of speed, with height counted twice; the last
        // slightly prefers short ways. Columns 90, 95, 100 cost 0 in the first term, but 90, 95,
        // 90 cost 100.
        score +=
          (c.x - 2 * b.x + a.x) ** 2 + 2 * (c.y - 2 * b.y + a.y) ** 2 + 0.1 * ((c.x - b.x) ** 2 + (c.y - b.y) ** 2);
      }
    // On a tie the earlier candidate stays, so unswapped frames win against an equal score.
    if (score < least) [best, least] = [candidate, score];
  }
  return best;
}

/** The progress within the current frame, from 0 to 1, and access to the frames around it. */
function framesAt<T>(frames: readonly T[], phaseMs: number): { t: number; at: (offset: number) => T } {
  const n = frames.length;
  // Negative phases count as 0, and later ones wrap at `CYCLE_MS`. With eight frames, 5/16 of a
  // cycle gives 2.5: frame 2 and a `t` of 0.5.
  const place = ((Math.max(0, phaseMs) % CYCLE_MS) / CYCLE_MS) * n;
  const i = Math.floor(place);
  return { t: place - i, at: (offset) => frames[(i + offset + n) % n]! };
}

export interface ReferenceFoot {
  dx: number;
  dy: number;
  lift: number;
  planted: boolean;
  bob: number;
  kneeDx: number;
}

/** Offset of a foot from its resting position, which `profileTemplate` derives from the near foot for both. */
export function referenceFoot(
  { frames, idle, direction }: WalkReference,
  phaseMs: number,
  side: Side,
  blend: number,
  profileTemplate = false,
): ReferenceFoot {
  const { t, at } = framesAt(frames, phaseMs);
  const ahead = direction === 'west' ? -1 : 1;
  const [near] = idle;
  // The second foot gets a made-up rest 3 columns ahead of the near one and 12 rows higher,
  // mirrored for west.
  const rest = profileTemplate
    ? ([near, { x: near.x + 3 * ahead, y: near.y - 12, knee: near.knee + 2 * ahead }] as const)
    : idle;
  const seen = (i: 0 | 1, of: 'x' | 'y' | 'knee'): number => mix(at(0)[i][of], at(1)[i][of], t) - rest[i][of];
  const i = side === 'l' ? 0 : 1;
  // Rows grow downwards, so the larger offset belongs to the lower foot. Offsets of 2 and -6 give
  // a floor of 2, and lifts of 0 and 8.
  const floor = Math.max(seen(0, 'y'), seen(1, 'y'));
  const lift = Math.max(0, floor - seen(i, 'y')) * blend;
  return {
    dx: seen(i, 'x') * blend,
    dy: floor * blend,
    lift,
    planted: lift < 0.5 || blend === 0,
    bob: 0,
    kneeDx: seen(i, 'knee') * blend,
  };
}

/** A smooth curve from `b` to `c` that never goes beyond them; `a` and `d` are their neighbours. */
function curveThrough([a, b, c, d]: readonly [number, number, number, number], t: number): number {
  // The harmonic mean of both steps: 2 and 6 give 3. It is 0 where the direction turns or a step
  // is 0, which prevents overshooting and a division by zero.
  const slope = (p: number, q: number): number => (p * q > 0 ? (2 * p * q) / (p + q) : 0);
  return (
    (2 * t ** 3 - 3 * t ** 2 + 1) * b +
    (t ** 3 - 2 * t ** 2 + t) * slope(b - a, c - b) +
    (3 * t ** 2 - 2 * t ** 3) * c +
    (t ** 3 - t ** 2) * slope(c - b, d - c)
  );
}

export function referenceArm(
  { arms, idleArms }: WalkReference,
  phaseMs: number,
  index: 0 | 1,
  blend: number,
): { dx: number; dy: number } {
  const { t, at } = framesAt(arms, phaseMs);
  const along = (of: 'x' | 'y'): number =>
    curveThrough([at(-1)[index][of], at(0)[index][of], at(1)[index][of], at(2)[index][of]], t);
  return { dx: (along('x') - idleArms[index].x) * blend, dy: (along('y') - idleArms[index].y) * blend };
}

export function referenceBody(
  { body, idleBody }: WalkReference,
  phaseMs: number,
  blend: number,
): { x: number; y: number } {
  // Offsets are clamped before scaling, so `blend` shrinks the limits of 5 columns and 3 rows as
  // well.
  const { t, at } = framesAt(body, phaseMs);
  return {
    x: clamp(mix(at(0).x, at(1).x, t) - idleBody.x, -5, 5) * blend,
    y: clamp(mix(at(0).y, at(1).y, t) - idleBody.y, -3, 3) * blend,
  };
}

/*
 * Tests what moves on wheels, from the layout of a vehicle's frame to the clips of taxi
 * passengers, and also the news of catches from fishing. Some cases feed plain numbers or times
 * into one function; others run a painter against stubs that note what was drawn. Browser parts
 * that the code asks for, such as matchMedia and OffscreenCanvas, are replaced in the tests that
 * need them.
 */
import { expect, test, vi } from 'vitest';
import type { WorldEvent } from '../../shared/types/events.ts';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import { everyWay, frame, notingCanvas, person, picture } from '../characters/art.fixture.ts';
import type { Figure, PlayerPainter } from '../renderer/painters.ts';
import type { Stage } from '../renderer/surface.ts';
import { FishingFeedback } from './town/fishing-feedback.ts';
import { taxiSlapDirection, taxiSlapFrame } from './vehicles/motorbike-taxi-scene.ts';
import { hasTaxiClips, TAXI_PASSENGERS, taxiDirection, taxiFrameIndex } from './vehicles/taxi-passenger-scene.ts';
import { rideMoment, VehiclePainter, VEHICLES_ON_THE_ROAD } from './vehicles/vehicle-scene.ts';
import { glassOf } from './vehicles/car-cabin.ts';
import { RiderFigures } from './vehicles/figures.ts';
import { drawVehicleFrame, vehicleFrameLayout } from './vehicles/vehicle-geometry.ts';

const PI = Math.PI;

test('a frame stands on its pivot and is cut to its bounds', () => {
  const art = { pivot: [100, 120], bounds: [20, 30, 180, 150] } as const;
  const layout = vehicleFrameLayout(art, 500, 400, 1);
  // The pivot lies 80 right of and 90 below the cut corner, so at 0.62 the picture starts at 500 -
  // 49.6 and 400 - 55.8.
  expect(layout).toEqual({ scale: 0.62, left: expect.closeTo(450.4), top: expect.closeTo(344.2) });
  let drawn: unknown[] = [];
  const ctx = { drawImage: (_: unknown, ...place: unknown[]) => (drawn = place) } as never;
  drawVehicleFrame(ctx, {} as never, art, layout.left, layout.top, layout.scale);
  expect(drawn).toEqual([20, 30, 160, 120, layout.left, layout.top, expect.closeTo(99.2), expect.closeTo(74.4)]);
});

const SCOOTER = 'electricScooter90';
const CAR = 'premiumBurgerCar';
const MINI = 'miniElectricScooter';

// Each row gives the server's times, the current time and the fields to check. The car at 2600 is
// at 1 - 1400 / 3000 ≈ 0.53, just under its limit of 0.55, and at 2700 just over. The mini at 3250
// is at 0.75, halfway between 0.6 and 0.9, hence 0.5. The last row has no start of dismounting, so
// exit stays 0.
test.each([
  [{ active: true, activeId: SCOOTER, mountEndsAt: 4000 }, 1000, { progress: 0, seated: 0, mounting: true }],
  [{ active: true, activeId: SCOOTER, mountEndsAt: 4000 }, 3400, { progress: 0.8, seated: 1 }],
  [{ active: true, activeId: CAR, mountEndsAt: 4000 }, 2600, { kind: 'car', seated: 0 }],
  [{ active: true, activeId: CAR, mountEndsAt: 4000 }, 2700, { seated: 1 }],
  [{ active: true, activeId: MINI, mountEndsAt: 4000 }, 3250, { kind: 'mini', seated: 0.5 }],
  [{ active: true, activeId: MINI, mountEndsAt: 4000 }, 4000, { progress: 1, seated: 1, mounting: false }],
  [{ dismountFromId: SCOOTER, dismountStartedAt: 1000, dismountEndsAt: 2800 }, 1900, { exit: 0.5, seated: 0 }],
  [{ dismountFromId: MINI, dismountStartedAt: 1000, dismountEndsAt: 2800 }, 1225, { exit: 0.125, seated: 0.5 }],
  [{ dismountFromId: SCOOTER, dismountEndsAt: 2800 }, 2000, { exit: 0, seated: 1 }],
])('%j at %i', (vehicle, now, moment) => {
  const seen = rideMoment(vehicle, now)!;
  for (const [key, value] of Object.entries(moment))
    expect(seen[key as 'kind'], key).toEqual(typeof value === 'number' ? expect.closeTo(value) : value);
});

test('people on foot are nobody’s riders', () => {
  // The second person's dismounting ends at 5 and is asked for at 5, which already counts as over.
  expect([rideMoment(undefined, 1), rideMoment({ owned: true, dismountEndsAt: 5 }, 5)]).toEqual([undefined, undefined]);
});

test.each([SCOOTER, CAR])('whoever gets on the %s or off again neither shrinks nor leaves the ground', (id) => {
  vi.stubGlobal('matchMedia', () => ({ matches: false }));
  // Still frames will do, because frameOf takes no others while somebody gets on or off.
  const still = { frames: everyWay(() => frame('still')) };
  const art = { catalog: still, premium: still } as unknown as ConstructorParameters<typeof VehiclePainter>[0];
  const painter = new VehiclePainter(art, new Map([['still', picture('still')]]));
  const onFoot = vi.fn<PlayerPainter['paint']>();
  const at = (now: number, vehicle: object): void => {
    const avatar = { paint: onFoot } as unknown as PlayerPainter;
    painter.paint(notingCanvas().ctx, avatar, person({ vehicle }), 200, 300, 90, 'east', 0, now, 1);
  };
  // These 16 moments come before the switch to the seated figure and the next 14 after the switch
  // back, which makes the 30 drawings expected below.
  for (let now = 0; now < 1600; now += 100) at(now, { active: true, activeId: id, mountEndsAt: 3000 });
  for (let now = 400; now < 1800; now += 100)
    at(now, { dismountFromId: id, dismountStartedAt: 0, dismountEndsAt: 1800 });
  expect(onFoot).toHaveBeenCalledTimes(30);
  for (const [, , x, y, height] of onFoot.mock.calls) {
    expect([x, height]).toEqual([expect.closeTo(200), 90]);
    expect(y).toBeGreaterThanOrEqual(300);
  }
});

test('whoever stands in for a driver whose clothes are still being made makes way for them', () => {
  class Canvas {
    readonly width = 1;
    readonly height = 1;
    readonly getContext = () => ({ getImageData: () => ({ data: [0, 0, 0, 255] }) });
  }
  vi.stubGlobal('OffscreenCanvas', Canvas);
  const kits = new Set<string>();
  const [paint, preparePortrait] = [vi.fn(), vi.fn()];
  const avatar = { paint, preparePortrait, kits, poses: () => true, key: () => ({ key: 'dressed' }) };
  const [figures, driver] = [new RiderFigures(), person({})];
  const figure = () => figures.of(avatar as unknown as PlayerPainter, driver, 'east', 0)!;
  const standIn = figure();
  expect(figure()).toBe(standIn);
  expect(preparePortrait).toHaveBeenCalled();
  kits.add('dressed');
  const dressed = figure();
  expect(dressed.key).not.toBe(standIn.key);
  // Once made, the dressed figure stays, even when its clothes are no longer in the kits.
  kits.clear();
  expect(figure()).toBe(dressed);
  expect(paint).toHaveBeenCalledTimes(2);
});

test('the driver’s window is the largest pane, if it is large enough', () => {
  const width = 40;
  const data = new Uint8ClampedArray(width * 20 * 4);
  const paint = (x: number, y: number, w: number, h: number): void => {
    for (let row = y; row < y + h; row++)
      for (let column = x; column < x + w; column++) data.set([50, 100, 150, 255], (row * width + column) * 4);
  };
  // A pane of 12 × 20 = 240 pixels is too small to count.
  paint(0, 0, 12, 20);
  expect(glassOf({ data, width, height: 20 })).toHaveLength(0);
  // Two empty columns keep this pane of 26 × 10 = 260 pixels apart from the first, and the result
  // has the size of this pane alone.
  paint(14, 0, 26, 10);
  expect(glassOf({ data, width, height: 20 })).toHaveLength(260);
});

// Odd multiples of π/4 lie on the border between two views, where rounding could tip either way;
// π/4 and -π/4 must both give south-east.
test.each([
  [0, 'right', 'south-east'],
  [PI / 4, 'front', 'south-east'],
  [PI / 2, 'left', 'south-west'],
  [(3 * PI) / 4, 'left', 'south-west'],
  [PI, 'left', 'north-west'],
  [-PI / 2, 'right', 'north-east'],
  [-PI / 4, 'right', 'south-east'],
])('facing %f a driver slaps to the %s, and a passenger is seen from the %s', (facing, slap, view) => {
  expect([taxiSlapDirection(facing), taxiDirection(facing)]).toEqual([slap, view]);
});

const frames = Array.from({ length: 8 }, (_, i) => frame(`/assets/ride/${i}.png`));
const clip = { artReviewed: true, durationMs: 1000, frames };

test('a clip fills the time of getting on, and goes round while riding', () => {
  const boarding = { phase: 'boarding', phaseStartedAt: 0, phaseEndsAt: 3000 };
  const at = (now: number, vehicle = boarding, reduced = false): number => taxiFrameIndex(clip, vehicle, now, reduced);
  // Half the time gives 8 × 0.5 = frame 4; at and after the end the last frame stays.
  expect([0, 1500, 3000, 9000].map((now) => at(now))).toEqual([0, 4, 7, 7]);
  const riding = { ...boarding, phase: 'riding' };
  expect([999, 1000, 1500].map((now) => at(now, riding))).toEqual([7, 0, 4]);
  expect([at(500, boarding, true), at(500, riding, true)]).toEqual([7, 0]);
  expect(taxiFrameIndex({ ...clip, frames: [] }, riding, 1)).toBe(-1);
  expect(taxiSlapFrame(clip, { type: 'attack', at: 0, until: 800 }, 799)).toBe(frames[7]);
});

test.each([
  ['boarding', ['driver'], [-40.5]],
  ['riding', [], []],
])(
  'until the pictures of a ride come, whoever is %s stands beside it, and sits on no scooter',
  (phase, seen, beside) => {
    const { ctx, drawn } = notingCanvas();
    const idle = frame('driver');
    const taxiRankArt = {
      catalog: { identities: { original: { idle } } },
      images: new Map([['driver', picture('driver')]]),
    };
    // This stub would claim to have drawn something if asked, so the false below shows that a
    // passenger doesn't get as far as this painter, even one who owns a vehicle.
    const vehiclePainter = { paint: vi.fn(() => true) };
    const waiting: number[] = [];
    const avatar = { paint: (_: unknown, __: unknown, x: number) => void waiting.push(x) };
    const stage = { ctx, zoom: 1, avatar, taxiRankArt, vehiclePainter } as unknown as Stage;
    const entity = person({ vehicle: { taxi: true, owned: true, phase } });
    const figure = { entity, point: { x: 0, y: 0 }, foot: 0, height: 90, now: 0 } as Figure;
    expect(VEHICLES_ON_THE_ROAD.pose!(stage, figure)).toBe(false);
    // Boarding puts the passenger 0.45 × 90 = 40.5 left of the driver; while riding, pose gives
    // false and nothing is drawn.
    expect(TAXI_PASSENGERS.pose!(stage, figure)).toBe(waiting.length > 0);
    expect([drawn, waiting]).toEqual([seen, beside]);
  },
);

test.each(['//elsewhere.example/a.png', '/assets/../secret.png', '/assets/a.svg', 'assets/a.png'])(
  '%s is no frame of ours',
  (path) => {
    // The path in question comes first among good frames, so one bad frame has to fail the whole
    // clip.
    const with_ = (first: string) => ({ ride: { ...clip, frames: [frame(first), ...frames] } });
    expect(hasTaxiClips(with_('/assets/taxi-v1/male/riding/0.png'), ['ride'])).toBe(true);
    expect(hasTaxiClips(with_(path), ['ride'])).toBe(false);
  },
);

test('a catch is shown once, and only as news', () => {
  const feedback = new FishingFeedback();
  const see = (time: number, caught: readonly Partial<WorldEvent>[], self: object = {}): unknown[] => {
    const events = caught.map((event) => ({ type: 'fishCatch', mapId: 'shelter', at: time, ...event }));
    feedback.update({ time, self: { id: 'me', mapId: 'shelter', ...self }, events } as unknown as StateSnapshot);
    return feedback.effects.map(({ id }) => id);
  };
  // The first update shows nothing; what it holds is taken as known already.
  expect(see(1000, [{ id: 'a' }])).toEqual([]);
  // Of four catches b is left: a was seen before, old is 1000 behind, and far is on another map.
  expect(see(1100, [{ id: 'a' }, { id: 'b' }, { id: 'old', at: 100 }, { id: 'far', mapId: 'street' }])).toEqual(['b']);
  // The effect of b begins at 1100 and is gone 1400 later.
  expect(see(2499, [{ id: 'b', at: 1100 }])).toEqual(['b']);
  expect(see(2500, [{ id: 'b', at: 1100 }])).toEqual([]);
  // After 2600 without an update, a catch is again taken as known and not shown.
  expect(see(5100, [{ id: 'c' }])).toEqual([]);
  expect(see(5200, [{ id: 'c', at: 5100 }])).toEqual([]);
  const many = Array.from({ length: 30 }, (_, i) => ({ id: `m${i}` }));
  // Of 30 catches at once, the last 24 are kept.
  expect(see(5300, many)).toEqual(many.slice(6).map(({ id }) => id));
  // Moving to another map clears the effects.
  expect(see(5400, [], { mapId: 'inn-inside' })).toEqual([]);
});

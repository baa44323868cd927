/*
 * Checks the scenes of several places by their numbers and by the drawing calls they make, without
 * a real canvas. `notingCanvas` supplies a context together with lists of what was drawn and
 * where, and pictures carry names, so a test can tell which one was used. Fences and story rooms
 * are taken from the real maps, so changes to the world data can affect those results.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { MapRecord } from '../../shared/types/world.ts';
import { MAPS } from '../../shared/world/world.ts';
import { answering, clip, everyWay, frame, notingCanvas, picture } from '../characters/art.fixture.ts';
import type { Stage } from '../renderer/surface.ts';
import { innView } from './rooms/inn-scene.ts';
import { drawCampFence } from './districts/khlongtoei-scene.ts';
import { drawPetSprite, loadPetSprites, type PetArt } from './rooms/pet-scene.ts';
import { clinicSurfaceWeight } from './rooms/pharmacy-scene.ts';
import { drawQuestPiece } from './rooms/quest-room-furniture.ts';
import { Sketch } from './rooms/quest-room-sketch.ts';
import { restaurantSmokeParticles } from './town/restaurant-smoke.ts';
import { workshopSurfaceWeights } from './rooms/workshop-scene.ts';

// Vitest moves this call above the imports, so the scenes already receive the replaced loader when
// they are first evaluated. `loadSprite` names each picture after its path, which is what the pet
// test later reads back.
vi.mock('../renderer/sprite-loader.ts', () => ({
  createSpriteLoader: () => async () => picture('late'),
  loadSprite: vi.fn(async (art: { path: string }) => picture(art.path)),
}));

afterEach(() => void vi.unstubAllGlobals());

test.each([
  [760, 900, 0.78],
  [1420, 1120, 0.82],
  [1000, 700, 0.6],
  [900, 60, 0.3],
])('the inn fits a view of %i by %i', (width, height, zoom) => {
  expect(innView({ world: { innRenovation: true } as MapRecord, width, height })).toBeCloseTo(zoom);
  // A world without the renovation has no view of its own, whatever the size.
  expect(innView({ world: {} as MapRecord, width, height })).toBeUndefined();
});

test('textures fade out around their stations, and the stronger one wins', () => {
  const stone = (x: number, y: number): number => workshopSurfaceWeights(x, y)['forge-stone'];
  // Going down from the first point, the weight is 0.82, then half of that at y 5.75, and nothing
  // at y 7.1. The fourth point is far to the left and has weight again.
  expect(
    [stone(7.8, 2.45), stone(7.8, 5.75), stone(7.8, 7.1), stone(2.75, 5)].map((weight) => weight.toFixed(2)),
  ).toEqual(['0.82', '0.41', '0.00', '0.64']);
  expect(clinicSurfaceWeight(6, 4.7)).toBeCloseTo(0.8);
});

test('fences stand in equal panels of at most two tiles', () => {
  vi.stubGlobal('document', { createElement: () => ({ getContext: () => notingCanvas().ctx }) });
  const fences = MAPS.khlongtoei!.buildings.filter(({ style }) => style === 'camp-fence');
  const panels = fences.map((fence) => {
    const { ctx, drawn } = notingCanvas();
    const project = (x: number, y: number) => ({ x: (x - y) * 36, y: (x + y) * 18 });
    drawCampFence(
      { ctx, zoom: 1, images: { 'khlongtoei.fence': picture('fence') }, project } as unknown as Stage,
      fence,
    );
    return drawn.length;
  });
  // One number per fence, in the order of the map's buildings. With panels of at most two tiles,
  // three of them span no more than six tiles.
  expect(panels).toEqual([3, 4, 4, 4, 8]);
});

test('the furniture of the story’s rooms ends at the floor', () => {
  vi.stubGlobal('document', { createElement: () => ({ getContext: () => notingCanvas().ctx }) });
  // Spying on the prototype catches every sketch, including those made inside the drawing code,
  // and still runs the real method.
  const front = vi.spyOn(Sketch.prototype, 'front');
  const project = () => ({ x: 0, y: 0 });
  for (const world of Object.values(MAPS))
    for (const piece of world.buildings.filter(({ style }) => style === 'quest-room')) {
      const { ctx } = notingCanvas();
      Object.assign(ctx, { canvas: { width: 100 } });
      drawQuestPiece({ ctx, zoom: 1, width: 100, project, world }, piece, '#fff');
      // The calls add up over all pieces, so this is the lowest start so far. Without a call it
      // would be Infinity and pass, which is why the test ends by checking that there was one.
      const lowest = Math.min(...front.mock.calls.map(([, , , from]) => from));
      expect(lowest, `${piece.kind} in ${world.id}`).toBeGreaterThanOrEqual(0);
    }
  expect(front).toHaveBeenCalled();
  front.mockRestore();
});

test('smoke rises from the wok, however the stall is drawn', () => {
  const stall = { x: 500, foot: 400, size: 184, height: 200, crop: [10, 5, 92, 100], time: 0 };
  const [first, ...others] = restaurantSmokeParticles(stall);
  expect(others).toHaveLength(7);
  // The stall's left edge is 500 - 184 / 2 = 408 and its top 400 - 200 = 200. Picture pixels are
  // doubled, which puts the first puff at x 552 and y 480.
  expect(first).toMatchObject({ x: 408 + (184 * 72) / 92, y: 200 + (200 * 140) / 100 });
  const still = (time: number) => restaurantSmokeParticles({ ...stall, time, reduced: true });
  // With reduced motion the time has no influence, so the smoke stands still.
  expect(still(999)).toEqual(still(0));
});

const PETS = '/assets/pets-v1/catalog.json';
const reviewed = (name: string, count: number) => clip(name, count).map((one) => ({ ...one, reviewed: true }));
const skin = (more: object = {}) => ({
  provider: 'PixelLab',
  sourceReviewed: true,
  idle: everyWay((way) => frame(`sit ${way}`)),
  walk: everyWay((way) => clip(`run ${way}`, 4)),
  height: 100,
  ...more,
});

test('a pet without whole art is refused, and the others come all the same', async () => {
  const skins = {
    dog: skin(),
    cat: skin({ walk: everyWay(() => clip('run', 3)) }),
    bird: skin({ idleAnimation: everyWay(() => reviewed('sing', 41)), idleFrameCount: 41 }),
    fish: skin({ idleAnimation: everyWay(() => reviewed('swim', 4)), idleFrameCount: 4 }),
  };
  vi.stubGlobal('fetch', answering({ [PETS]: { productionApproved: true, skins } }));
  const stage: { petArt?: PetArt } = {};
  const load = (...types: string[]) =>
    loadPetSprites(
      stage,
      types.map((type) => ({ type })),
    );
  // The dog is requested only here, together with the cat that fails. That it can be drawn below
  // shows that one refusal doesn't discard the rest.
  await expect(load('cat', 'dog')).rejects.toThrow('ภาพสัตว์ยังไม่ครบ cat');
  await expect(load('bird')).rejects.toThrow('ท่า Idle สัตว์ยังไม่ครบ bird');
  await expect(load('constructor')).rejects.toThrow('constructor');
  await load('fish');

  const { ctx, drawn, places } = notingCanvas();
  const draw = (type: string, walking: boolean, time: number, reduced = false): boolean =>
    drawPetSprite({ ctx, zoom: 2, reduced, petArt: stage.petArt }, { type, walking }, { x: 50, y: 90 }, 'west', time);
  expect([
    draw('dog', true, 290),
    draw('dog', false, 9999),
    draw('fish', false, 330),
    draw('fish', false, 330, true),
  ]).toEqual([true, true, true, true]);
  // The dog has no idle animation and sits still at any time. The fish is at frame 2 after 330 ms,
  // but stays at frame 0 when motion is reduced.
  expect(drawn).toEqual(['run west 2', 'sit west', 'swim 2', 'swim 0']);
  // The target rectangle is centred on x 50 and ends at y 90: 76 high from y 14, and 30.4 wide
  // from x 34.8.
  expect(places[0]!.slice(4)).toEqual([50 - 20 * 0.76, 90 - 100 * 0.76, 40 * 0.76, 100 * 0.76]);
  expect(draw('constructor', false, 0)).toBe(false);
});

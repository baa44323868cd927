import { expect, test } from 'vitest';
import { MAPS } from '../../../shared/world/world.ts';
import { notingCanvas, person, picture } from '../../characters/art.fixture.ts';
import type { Stage } from '../../renderer/surface.ts';
import { paintSakuraBuildingFlags } from './sakura-building-flags.ts';
import { sakuraBuildingDrawBox, sakuraBuildingOpacity } from './sakura-building-layout.ts';
import { drawSakuraObjectives, drawSakuraPerson } from './sakura-scene.ts';

/**
 * One tile along x moves 36 pixels right and 18 down; one along y moves 36 left and 18 down.
 */
const project = (x: number, y: number) => ({ x: (x - y) * 36, y: (x + y) * 18 });
const khlongtoei = MAPS.khlongtoei!;
const school = khlongtoei.buildings.find(({ service }) => service === 'sakura-entry')!;
const middle = project(school.x + school.w / 2, school.y + school.h / 2);
const box = sakuraBuildingDrawBox(school, { crop: [0, 0, 432, 315] }, picture('school'), middle);

test('the school is seen through only by whom it hides', () => {
  // The school's sides add up to 12 tiles: 12 * 36 is 432 and 12 * 8 is 96.
  expect(box).toMatchObject({ width: 432, height: 315, foot: middle.y + 96 });
  const opacity = (x: number, y: number, mapId = 'khlongtoei'): number => {
    const state = { self: { id: 'me', mapId, x, y } };
    const stage = { state, world: khlongtoei, zoom: 1, project, positions: new Map() };
    return sakuraBuildingOpacity(stage as unknown as Stage, school, box);
  };
  const { x, y, w, h } = school;
  // In turn: behind the upper corner, past the lower edge, past the right edge, and far to the
  // left of the picture.
  expect([opacity(x - 1, y - 1), opacity(x + 2, y + h + 0.2), opacity(x + w + 0.2, y), opacity(x - 20, y)]).toEqual([
    0.25, 1, 1, 1,
  ]);
  expect(opacity(x - 1, y - 1, 'street')).toBe(1);
});

test('banners hang from their upper edge, and hang still when motion is reduced', () => {
  const { ctx, places } = notingCanvas();
  const canvas = { getContext: () => ctx };
  // The banner's own canvas is made through the document, and its context is the same noting one.
  Object.assign(globalThis, { document: { createElement: () => canvas } });
  const banners = [{ bounds: [10, 20, 30, 50], polygon: [[10, 20]] }] as const;
  const paint = (time: number, reduced: boolean): number[][] => {
    places.length = 0;
    paintSakuraBuildingFlags(ctx, picture('flags'), banners, { ...box, x: 0, y: 0 }, time, reduced);
    // The first noted call copies the banner onto its own canvas; the rest are the strips on the
    // screen.
    return places.slice(1);
  };
  const [first, ...lower] = paint(700, false);
  expect(first!.slice(4, 6)).toEqual([10, 20]);
  // 50 rows in bands of 4 make 13 strips, the last one 2 rows high; one of them is already in
  // `first`.
  expect(lower).toHaveLength(12);
  expect(lower.at(-1)![4]).not.toBe(10);
  // A still banner is one piece, without the overlap of strips.
  expect(paint(700, true)).toEqual([[0, 0, 30, 50, 10, 20, 30, 50]]);
  Reflect.deleteProperty(globalThis, 'document');
});

const pictures = { boss: {}, ronin: {}, keeper: {} } as Record<string, object>;
for (const who of Object.keys(pictures)) pictures[who] = { pivot: [0, 0], height: 100 };
const sakuraArt = {
  catalog: { images: pictures },
  images: { boss: picture('boss'), ronin: picture('ronin'), keeper: picture('keeper') },
};

test('a dash carries the swordmaster along its line', () => {
  const feet: number[][] = [];
  const ctx = {
    save() {},
    restore() {},
    rotate() {},
    drawImage() {},
    translate: (...at: number[]) => void feet.push(at),
  };
  // Without `akumaSkills` the boss is drawn from its still picture, so `translate` receives the
  // position of its feet.
  const stage = { ctx, zoom: 1, project, world: { id: 'sakura-run-1' }, sakuraArt } as unknown as Stage;
  const dash = {
    type: 'sakuraSkill',
    kind: 'dash',
    resolved: true,
    x: 2,
    y: 9,
    facing: 0,
    length: 10,
    at: 0,
    strikeAt: 1000,
    until: 1800,
  };
  const boss = person({ dungeonBoss: true, kind: 'boss', action: dash });
  // The dash covers 10 tiles in 300 ms from 1000 on: x is 2, then 7, then 12 until the action
  // ends. At 1800 the given point counts again.
  for (const now of [1000, 1150, 1300, 1799, 1800]) drawSakuraPerson(stage, boss, { x: 7, y: 7 }, 100, now);
  const along = [2, 7, 12, 12].map((x) => project(x, 9)).map(({ x, y }) => [x, y + 2]);
  expect(feet).toEqual([...along, [7, 9]]);
  const others = [person({ id: 'sakura-keeper' }), person({ kind: 'walker' }), person({})];
  // The keeper is known by id and the walker by having a kind on a run's map; the last has
  // neither.
  expect(others.map((one) => drawSakuraPerson(stage, one, { x: 0, y: 0 }, 100, 0))).toEqual([true, true, false]);
});

test('a seal says how long it was stood on', () => {
  const texts: string[] = [];
  const { ctx } = notingCanvas();
  const placeLabels = { push: (draw: () => void) => draw() };
  const run = { phase: 'room', room: 'seals', seals: [5999, 6000, 9000] };
  const state = { self: { dungeon: { run } } };
  const text = (value: string): void => void texts.push(value);
  drawSakuraObjectives({ ctx, zoom: 1, project, placeLabels, text, state } as unknown as Stage);
  // Time is rounded down and capped: 5999 ms shows 5 seconds, and 9000 ms shows no more than 6.
  expect(texts).toEqual(['ผนึก 1 · 5/6', 'ผนึก 2 · 6/6', 'ผนึก 3 · 6/6']);
  // Without a run nothing may touch the canvas, which this stage lacks.
  drawSakuraObjectives({ state: { self: {} } } as unknown as Stage);
});

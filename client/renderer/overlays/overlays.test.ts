/*
 * Pins down, with small hand-made rectangles, how names, speech bubbles and other words share the
 * screen, and how dark the rear shadow may get. The layout tests go through `item` and `placed`,
 * which stand in for painted plates, so no canvas is needed. The expected numbers follow from a
 * plate height of 28 and fixed gaps, so changing either one moves many of them together.
 */
import { expect, test } from 'vitest';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import { placeBubble, recentBubbles } from './chat-bubbles.ts';
import { FreeLines } from './free-lines.ts';
import { layoutNameplates, nameplateTitle, playerNameLines } from './nameplate-layout.ts';
import type { NameplateItem, NameplatePlate } from './nameplate-layout.ts';
import { rearShadowWeight, shadowHeading, smoothShadowHeading } from './rear-shadow.ts';
import { smoothstep } from '../sight.ts';

/**
 * `x` and `y` are the anchor below the plate, not its corner: an anchor at y 300 gives a top of
 * 300 - 28 - 8 = 264.
 */
const item = (id: string, priority: number, x: number, y: number, width = 100): NameplateItem => ({
  id,
  priority,
  x,
  y,
  getPlate: () => ({ width, height: 28 }) as NameplatePlate,
});
const placed = (items: NameplateItem[], width = 1000, previous?: Set<string>): string =>
  layoutNameplates(items, width, 600, previous)
    .map(({ id }) => id)
    .join(' ');

test('no plate covers another: the important move up, the others give way', () => {
  // 'me' takes its natural place at 264. 'foe' would sit at 269 and overlap, so it climbs to 264 -
  // 28 - 6 = 230. 'other' gets no place.
  const plates = layoutNameplates(
    [item('other', 1, 505, 300), item('me', 4, 500, 300), item('foe', 3, 500, 305)],
    1000,
    600,
  );
  expect(plates.map(({ id, y }) => [id, y])).toEqual([
    ['me', 264],
    ['foe', 230],
  ]);
  // 'foe' has to pass two plates here: from 274 it clears 'van' at 270, then 'me' at 230, and ends
  // at 196.
  const stacked = [item('me', 4, 500, 266), item('van', 3.2, 500, 306), item('foe', 3, 500, 310)];
  expect(layoutNameplates(stacked, 1000, 600).map(({ y }) => y)).toEqual([230, 270, 196]);
  // At the upper edge there is no room above 4, so the second plate goes below, to 4 + 28 + 6 =
  // 38.
  const top = layoutNameplates([item('me', 4, 500, 40), item('foe', 3, 500, 40)], 1000, 600);
  expect(top.map(({ y }) => y)).toEqual([4, 38]);
});

test('nobody else is written over the own figure, nor under the HUD', () => {
  const figure = { x: 485, y: 308, width: 30, height: 82 };
  const covered = [{ x: 700, y: 100, width: 200, height: 200 }];
  // 'in front' and 'reporter' both fall on the figure, yet only the reporter, with the higher
  // priority, is moved above 'me'. 'beside' touches nothing and keeps 370 - 36 = 334.
  const items = [
    item('me', 4, 500, 300),
    item('in front', 2, 520, 370),
    item('reporter', 3.1, 500, 380),
    item('beside', 1, 640, 370),
    item('under a card', 3, 690, 250),
  ];
  const plates = layoutNameplates(items, 1000, 600, undefined, { figure, covered });
  expect(plates.map(({ id, y }) => [id, y])).toEqual([
    ['me', 264],
    ['reporter', 230],
    ['beside', 334],
  ]);
});

test('words beside places move to the nearest free room, or stay away', () => {
  const lines = new FreeLines([
    { x: 100, y: 100, width: 30, height: 80 },
    { x: 0, y: 300, width: 400, height: 200 },
  ]);
  // Each successful `take` also occupies its room. The second words move to x 132, two pixels
  // right of the first obstacle, so the third must also rise to y 130, two pixels clear of them.
  const words = (x: number, y: number) => lines.take({ x, y, width: 100, height: 18 });
  expect(words(300, 40)).toEqual({ x: 0, y: 0 });
  expect(words(110, 150)).toEqual({ x: 22, y: 0 });
  expect(words(120, 150)).toEqual({ x: 12, y: -20 });
  expect(words(100, 390)).toBeUndefined();
});

test('whoever had a plate keeps it against his equals, and each screen has its number', () => {
  const pair = [item('a', 1, 500, 300), item('b', 1, 510, 300)];
  expect([placed(pair), placed(pair, 1000, new Set(['b']))]).toEqual(['a', 'b']);
  // Columns and rows are 60 apart and the plates only 40 wide, so none collide. What cuts 60 down
  // to 12 or 20 is the limit for the screen width.
  const crowd = Array.from({ length: 60 }, (_, i) =>
    item(`p${i}`, 1, 30 + (i % 10) * 60, 40 + Math.floor(i / 10) * 60, 40),
  );
  expect([700, 1000].map((width) => placed(crowd, width).split(' ').length)).toEqual([12, 20]);
  expect(placed([item('gone', 4, 1200, 300)])).toBe('');
});

test('names break between whole Thai letters, titles end in an ellipsis', () => {
  // Thai vowel signs and tone marks above or below a letter add no width, so a line of 30 holds
  // three base letters plus their marks.
  const measure = (text: string): number => [...text.replace(/[\u0E31\u0E34-\u0E3A\u0E47-\u0E4E]/g, '')].length * 10;
  for (const line of playerNameLines('ผู้รอดชีวิตที่นี่', measure, 30)) {
    expect(measure(line)).toBeLessThanOrEqual(30);
    expect(line).not.toMatch(/^[\u0E31\u0E34-\u0E3A\u0E47-\u0E4E]/);
  }
  expect(playerNameLines('', measure, 30)).toEqual(['']);
  const guard = { name: 'somchai', groupName: 'the guards' };
  expect([300, 100, 50].map((width) => nameplateTitle(guard, measure, width))).toEqual([
    'somchai · the guards',
    'somchai',
    'somc…',
  ]);
});

test('everybody shows their last word for five seconds, where there is room', () => {
  const say = (id: string, at: number, text: string) => ({ sender: { id }, at, text });
  const chat = {
    server: [say('a', 100, 'old'), say('b', 4000, 'later')],
    map: [say('a', 3000, 'new'), say('b', 9000, 'not yet')],
  } as unknown as NonNullable<StateSnapshot['chat']>;
  const shown = (now: number) => [...recentBubbles(chat, now)].map(([id, { text }]) => `${id}: ${text}`);
  // At 5000 the word 'old' is only 4900 ms old, but the newer one from the other channel replaces
  // it. The end is exclusive: 'new' from 3000 is gone at exactly 8000.
  expect([shown(5000), shown(8000), shown(8999)]).toEqual([['a: new', 'b: later'], ['b: later'], ['b: later']]);

  const plate = { x: 100, y: 100, width: 80, height: 28 };
  const above = placeBubble(plate, 60, 400, 400, [plate])!;
  // The bubble is centred on the plate (140 - 30 = 110) and ends 7 pixels above it. A plate at y
  // 20 leaves no such room, so the bubble goes below at 55, which a screen 80 high can't hold.
  expect(above).toEqual({ x: 110, y: 65, width: 60, height: 28 });
  expect(placeBubble(plate, 60, 400, 400, [plate, above])!.y).toBe(31);
  expect(placeBubble({ ...plate, y: 20 }, 60, 400, 400, [plate])!.y).toBe(55);
  expect(placeBubble({ ...plate, y: 20 }, 60, 400, 80, [])).toBeUndefined();
});

test('shadow and fog together are never darker than the shadow is meant to be', () => {
  // Distance 14 with radius 15 is halfway through the two-unit fog edge, hence the 0.5.
  const fog = 0.68 * 0.5;
  const shadow = 0.6 * rearShadowWeight(14, 15);
  expect(1 - (1 - fog) * (1 - shadow)).toBeCloseTo(0.6 * smoothstep(12 / 13), 6);
  expect(rearShadowWeight(2, 15)).toBe(0);
  expect(shadowHeading(NaN)).toBeCloseTo(Math.PI / 4);
  // From 3 to -3 the short way leads up across π, not back through 0. The elapsed time counts as
  // 100 ms at most, so the result is about 3.12.
  expect(smoothShadowHeading(3, -3, 5000)).toBeGreaterThan(3);
});

/*
 * Checks the timing and placing of sleepers, and the swordmaster's skill with its fallback to a
 * standing picture. The fixtures give each picture a name, so a test can tell from the noted names
 * which frames were drawn and in what order.
 */
import { expect, test } from 'vitest';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import type { CharacterView, Stage } from '../renderer/surface.ts';
import { everyWay, frame, notingCanvas, person, picture } from './art.fixture.ts';
import { akumaFrame, AkumaSkillAvatar } from './akuma-skill-avatar.ts';
import { RestPajamas, restEntryIndex, restRiseIndex } from './rest-pajamas.ts';

test('lying down and getting up take eight frames each', () => {
  // 700 / 320 rounds down to frame 2, while 5000 would give 15 and is held at the last frame, 7.
  expect([700, 5000].map((now) => restEntryIndex(0, now, false))).toEqual([2, 7]);
  // Getting up counts down from 7. At 2559 ms seven frames have passed, which leaves 0; one
  // millisecond later the result is -1.
  expect([0, 700, 2559, 2560].map((now) => restRiseIndex(0, now, false))).toEqual([7, 5, 0, -1]);
  expect([restEntryIndex(0, 0, true), restRiseIndex(0, 0, true)]).toEqual([7, -1]);
});

test('sleepers are drawn on their beds and rise from them', () => {
  const skin = { frames: [], scale: 1, anchor: [96, 124] as [number, number], offsetY: -26 };
  const clip = Array.from({ length: 8 }, (_, i) => picture(`bed ${i}`));
  const pyjamas = new RestPajamas({ male: skin, female: skin }, { male: clip, female: clip });
  const resting = (cx: number) => ({ phase: 'sleeping', startedAt: 1000, bed: { cx, cy: 2 } });
  const at = (now: number, ...players: object[]): void => {
    // Ids follow the order of the arguments, and the first player becomes `self`, so p0 is the one
    // painted below.
    const people = players.map((one, i) => person({ id: `p${i}`, mapId: 'inn-inside', ...one }));
    pyjamas.update({ self: people[0], players: people.slice(1) } as unknown as StateSnapshot, now);
  };
  const { ctx, drawn, places } = notingCanvas();
  const stage = { ctx, zoom: 1, reduced: false, project: (x: number, y: number) => ({ x, y }) } as unknown as Stage;
  const paint = (more: object, now: number): boolean =>
    pyjamas.paint(stage, person({ id: 'p0', ...more }) as CharacterView, now);

  at(1000, { resting: resting(4) }, { resting: resting(9) });
  expect(paint({ resting: resting(4) }, 1700)).toBe(true);
  expect(places[0]!.slice(0, 2)).toEqual([4 - 96, 2 - 26 - 124]);
  // Both stop sleeping, but p1 is now on another map, so only p0 gets up.
  at(5000, {}, { mapId: 'shelter' });
  expect([...pyjamas.rising.keys()]).toEqual(['p0']);
  // 700 ms after the end at 5000, two frames have passed: 7 - 2 = 5.
  expect(paint({}, 5700)).toBe(true);
  expect(drawn).toEqual(['bed 2', 'bed 5']);
  // Walking cuts the rise short after 800 ms; otherwise it would last until 7560.
  at(5800, { walking: true });
  expect([pyjamas.rising.size, paint({}, 5900)]).toEqual([0, false]);
});

const clips = everyWay((way) => ({
  impactFrame: 5,
  frames: Array.from({ length: 10 }, (_, i) => frame(`${way} ${i}`)),
}));

// The limits matter here: the impact frame 5 appears exactly at strikeAt, and `until` itself is
// already outside.
test.each([
  [999, undefined],
  [1000, 0],
  [2799, 4],
  [2800, 5],
  [3499, 9],
  [3500, undefined],
])('the blade at %i', (now, index) => {
  const skill = { type: 'sakuraSkill', at: 1000, strikeAt: 2800, until: 3500 };
  expect(akumaFrame(skill, now, clips.south, false)).toBe(index);
});

test('the swordmaster stands while his skill is on its way, and for good when it cannot come', async () => {
  const idles = everyWay((way) => frame(`idle ${way}`));
  const catalog = {
    provider: 'PixelLab',
    reviewed: true,
    complete: true,
    bodyHeight: 100,
    idles,
    clips: { arc: clips, dash: clips },
  };
  const images = new Map(Object.entries(idles).map(([way, { path }]) => [way, picture(path)]));
  let asked = 0;
  const load = async (art: string | { path: string }) => {
    asked++;
    const { path } = art as { path: string };
    // Only the paths of the east clip begin this way; those of south-east and of the standing
    // pictures still load.
    if (path.startsWith('east')) throw new Error('gone');
    return picture(path);
  };
  const boss = new AkumaSkillAvatar(catalog, images, load);
  const { ctx, drawn } = notingCanvas();
  const paint = (facing: number): boolean =>
    boss.paint(
      { ctx, reduced: false },
      { facing: 0, action: { type: 'sakuraSkill', kind: 'arc', facing, at: 0, strikeAt: 100, until: 200 } },
      { x: 0, y: 0 },
      100,
      100,
    );
  // A timer fires after the pending promise callbacks, which gives the loads started by paint time
  // to settle.
  const soon = (): Promise<void> => new Promise((resolve) => setTimeout(resolve));
  expect(paint(0)).toBe(true);
  await soon();
  paint(0);
  // The first paint finds the clip still loading and stands; the second, at strikeAt, shows the
  // impact frame.
  expect(drawn).toEqual(['idle south-east', 'south-east 5']);
  paint(-Math.PI / 4);
  await soon();
  const before = asked;
  paint(-Math.PI / 4);
  // An unchanged count shows that the failed clip isn't requested again by the next paint.
  expect([drawn.at(-1), asked]).toEqual(['idle east', before]);
});

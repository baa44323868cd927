/*
 * Tests when looks are built, in which order, and what is drawn until they are ready. Kits are
 * replaced by stubs and the base painter by mocks, so the tests follow build calls and paint calls
 * instead of pixels. Many tests hold builds open by collecting their resolve functions in
 * `finish`, then complete them one at a time and let the queue move on.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import type { PlayerBasePainter } from '../characters/player-base-avatar.ts';
import { notingCanvas, person } from '../characters/art.fixture.ts';
import type { Direction } from '../renderer/directions.ts';
import { resourceBudget } from '../renderer/images/resource-budget.ts';
import type { CharacterView } from '../renderer/surface.ts';
import type { RigAssets } from './assets.ts';
import { RigAvatarPainter } from './avatar.ts';
import type { ActiveEquipment } from './equipment-art.ts';
import { RIG_DIRECTIONS } from '../renderer/facing.ts';
import type { MakeKit } from './kit-cache.ts';

// Each stub counts as one byte, so that the number of kits decides what is dropped, and not their
// size.
vi.mock('./rig-kit.ts', () => ({
  RigKit: class {
    storageBytes = 1;
    paint = (): object => ({ groundContacts: [], sourceHeight: 175 });
  },
}));
const kit = (missing: string[] = []) => ({ kit: {}, missing }) as unknown as Awaited<ReturnType<MakeKit>>;
const build = vi.fn<MakeKit>();
/**
 * setImmediate runs after all pending promise callbacks, so the queue has started its next builds
 * by then.
 */
const settle = (): Promise<void> => new Promise((resolve) => setImmediate(resolve));

const legacy = { prepare: vi.fn(async () => true), paint: vi.fn() };
/**
 * The limit of eight inactive kits equals one look in all eight directions, which the test about
 * dropped kits relies on.
 */
const painter = (): RigAvatarPainter =>
  new RigAvatarPainter(
    legacy as unknown as PlayerBasePainter,
    { memoryBudget: { ...resourceBudget(), inactiveKitEntries: 8 } } as RigAssets,
    { items: [], slots: {}, sets: {} } satisfies ActiveEquipment,
    build,
  );
const dressed = (id: string, shirt = '#102030'): CharacterView => person({ id, appearance: { gender: 'male', shirt } });

beforeEach(() => {
  // Only Date is faked. Real timers and setImmediate must keep running, or `settle` would never
  // resolve.
  vi.useFakeTimers({ toFake: ['Date'] });
  vi.clearAllMocks();
  build.mockImplementation(async () => kit());
  // Vitest calls the returned function after each test.
  return () => void vi.useRealTimers();
});

test('a look is built once for all who share it, and a few are given out while the others wait their turn', async () => {
  const finish: (() => void)[] = [];
  build.mockImplementation(() => new Promise((resolve) => finish.push(() => resolve(kit()))));
  const rig = painter();
  const [one, twin] = [dressed('a'), dressed('b')];
  const tasks = RIG_DIRECTIONS.map((direction) => rig.prepareDirection(one, direction));
  // The twin has another id but the same look, so the very same promise comes back.
  expect(rig.prepareDirection(twin, 'south')).toBe(tasks[0]);
  // Eight directions are requested and four builds may run at once: the count is 4 at first, and 8
  // when those four are done.
  for (let built = 4; built <= 8; built += 4) {
    expect(build).toHaveBeenCalledTimes(built);
    finish.splice(0).forEach((done) => done());
    await settle();
  }
  expect(await Promise.all(tasks)).toEqual(tasks.map(() => true));
  expect(rig.sceneReadyFor([one, twin])).toBe(true);
});

test('of a crowd the nearest are dressed first, as they stand; whoever left is not dressed at all', async () => {
  const finish: (() => void)[] = [];
  build.mockImplementation(() => new Promise((resolve) => finish.push(() => resolve(kit()))));
  const rig = painter();
  // The position is also written into the shirt colour, so that a build call tells whom it was
  // for: x = 9 gives '#102019', from which `built` reads 19 - 10 = 9.
  const at = (x: number): CharacterView => ({ ...dressed(`at ${x}`, `#1020${10 + x}`), x, y: 0, facing: 0 });
  const show = (...places: number[]): void =>
    rig.update({ time: 0, self: at(0), players: places.map(at) } as unknown as StateSnapshot);
  const built = (): unknown[] => build.mock.calls.map(([{ appearance }]) => Number(appearance!.shirt!.slice(5)) - 10);
  show(9, 40, 3, 30, 5);
  void rig.prepareEntities([0, 9, 40, 3, 30, 5].map(at));
  // The portrait is awaited by its caller, so it goes ahead of the people in the scene who are
  // still queued, although 77 is the farthest away.
  const portrait = rig.preparePortrait(at(77));
  const next = async (): Promise<void> => {
    finish.shift()!();
    await settle();
  };
  await next();
  // 30 leaves before their turn, and their request is dropped. 9 and 3 leave too, but their builds
  // have already begun.
  show(40, 5);
  while (finish.length) await next();
  // The first four start at once, in the order of the requests. Then come the portrait, the
  // nearest person without a kit, and another side of the player, whose visible side is already
  // there.
  expect(built().slice(0, 7)).toEqual([0, 9, 40, 3, 77, 5, 0]);
  expect(built()).not.toContain(30);
  expect(await portrait).toBe(true);
});

test('who puts something on is seen as before until it is sewn', async () => {
  const { ctx } = notingCanvas();
  const rig = painter();
  const paint = (shirt: string): unknown => rig.paint(ctx, dressed('a', shirt), 0, 0, 90, 'south', 0, 1);
  await rig.prepare(dressed('a', '#111111'));
  paint('#111111');
  const finish: (() => void)[] = [];
  build.mockImplementation(() => new Promise((resolve) => finish.push(() => resolve(kit()))));
  // Painted twice, because the first frame in the new look must not replace the remembered old
  // one.
  expect([paint('#222222'), paint('#222222')]).toEqual([true, true]);
  expect(legacy.paint).not.toHaveBeenCalled();
});

test('who puts something on does not turn round because a portrait wants their front first', async () => {
  const { ctx } = notingCanvas();
  const rig = painter();
  const [before, after] = [dressed('a', '#111111'), dressed('a', '#222222')];
  await rig.prepareDirection(before, 'west');
  rig.paint(ctx, before, 0, 0, 90, 'west', 0, 1);
  // Now the new look has a kit for the south and none for the west, while the old look has one for
  // the west.
  await rig.preparePortrait(after);
  const worn = vi.spyOn(rig.kits.get(rig.key(before, 'west').key)!, 'paint');
  rig.paint(ctx, after, 0, 0, 90, 'west', 0, 2);
  // The old look from the correct side is preferred to the new look from the wrong one.
  expect(worn).toHaveBeenCalledOnce();
});

test('legs walk as they always do while the hands are busy', async () => {
  const { ctx } = notingCanvas();
  const rig = painter();
  const somebody = dressed('a');
  await rig.prepareDirection(somebody, 'south');
  const kit = vi.spyOn(rig.kits.get(rig.key(somebody, 'south').key)!, 'paint');
  // Each run has its own id, so that neither continues the gait of the other.
  const gait = (id: string, action?: object): unknown[] => {
    kit.mockClear();
    for (let now = 1000; now < 3000; now += 50)
      rig.paint(ctx, { ...somebody, id, walking: true, action } as CharacterView, 0, 0, 90, 'south', now * 3, now);
    // Time is compared within a cycle of 800 ms, so whole cycles of difference don't count.
    return kit.mock.calls.map(([, , , , { pose, walkBlend, motionMs }]) => [pose, walkBlend, motionMs % 800]);
  };
  expect(gait('b', { type: 'heal', at: 0, until: 5000 })).toEqual(gait('c'));
});

test('whoever puts on what cannot be had is not seen in what they took off', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const { ctx } = notingCanvas();
  const rig = painter();
  await rig.prepare(dressed('a', '#111111'));
  rig.paint(ctx, dressed('a', '#111111'), 0, 0, 90, 'south', 0, 1);
  build.mockRejectedValue(new Error('no art'));
  const changed = dressed('a', '#222222');
  await rig.prepareDirection(changed, 'south');
  // Undefined means that no kit was drawn. The base sprite gets the changed character itself and
  // not the one in the old shirt.
  expect(rig.paint(ctx, changed, 0, 0, 90, 'south', 0, 1)).toBeUndefined();
  expect(legacy.paint.mock.calls[0]![1]).toBe(changed);
});

test('a kit in which a thing is missing is worn, and made anew after a minute', async () => {
  const rig = painter();
  const somebody = dressed('a');
  // Just the first build lacks something. The mock returns complete kits afterwards, so the second
  // kit is kept.
  build.mockResolvedValueOnce(kit(['head']));
  const ask = async (): Promise<number> => {
    expect(await rig.prepareDirection(somebody, 'south')).toBe(true);
    return build.mock.calls.length;
  };
  expect([await ask(), await ask()]).toEqual([1, 1]);
  // 61 seconds is just past the minute after which an incomplete kit is requested again.
  vi.setSystemTime(Date.now() + 61_000);
  expect([await ask(), await ask()]).toEqual([2, 2]);
});

test('of the colours that somebody draws across only the last is waited for', async () => {
  const finish: (() => void)[] = [];
  build.mockImplementation(() => new Promise((resolve) => finish.push(() => resolve(kit()))));
  const rig = painter();
  const { ctx } = notingCanvas();
  const canvas = { width: 90, height: 90, getContext: () => ctx } as unknown as HTMLCanvasElement;
  // All 60 previews use the same canvas, so each one makes those before it obsolete.
  const previews = Array.from({ length: 60 }, (_, i) => rig.preview(canvas, dressed('a', `#1020${10 + i}`)));
  while (finish.length) {
    finish.shift()!();
    await settle();
  }
  // Obsolete previews resolve as well, without an error, although their looks were never built.
  await Promise.all(previews);
  // Four builds start at once and can't be taken back. Of the 56 that had to wait, the last one
  // remains.
  expect(build.mock.calls.map(([{ appearance }]) => appearance!.shirt)).toEqual(
    [0, 1, 2, 3, 59].map((i) => `#1020${10 + i}`),
  );
});

test('a look that cannot be built rests for three seconds, and holds up nobody', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  build.mockRejectedValue(new Error('no art'));
  const rig = painter();
  const somebody = dressed('a');
  expect(await rig.prepareDirection(somebody, 'south')).toBe(false);
  vi.setSystemTime(Date.now() + 2000);
  expect(await rig.prepareDirection(somebody, 'south')).toBe(false);
  expect(build).toHaveBeenCalledTimes(1);
  // 2000 + 1001 ms is the first moment tested after the pause of three seconds, and the look is
  // tried again.
  vi.setSystemTime(Date.now() + 1001);
  await rig.prepareDirection(somebody, 'south');
  expect(build).toHaveBeenCalledTimes(2);
  for (const direction of RIG_DIRECTIONS) await rig.prepareDirection(somebody, direction);
  // A failed side counts as settled, otherwise one broken look would keep the map from being
  // shown.
  expect(rig.sceneReadyFor([somebody])).toBe(true);
});

test('kits of the scene stay, however many they are; of the others the oldest go', async () => {
  const rig = painter();
  const [here, gone] = [dressed('here', '#111111'), dressed('gone', '#222222')];
  await rig.prepareEntities([here]);
  await rig.prepare(gone);
  await rig.prepare(dressed('later', '#333333'));
  // 24 kits were built. The eight of the scene stay without counting towards the limit, and of the
  // other 16 the newer eight remain.
  expect(rig.kits.size).toBe(16);
  expect([rig.sceneReadyFor([here]), rig.sceneReadyFor([gone])]).toEqual([true, false]);
  rig.pinEntities([]);
  // With nobody in the scene, the limit applies to all kits.
  expect(rig.kits.size).toBe(8);
});

test('the base sprite stands in until the kit is there, and for those whom the rig does not draw', async () => {
  const { ctx } = notingCanvas();
  const rig = painter();
  const [somebody, trainee] = [dressed('a'), { ...dressed('b'), training: { active: true } } as CharacterView];
  // The last argument, `now`, is 0, which marks a still picture.
  const paint = (who: CharacterView, direction: Direction = 'south') => rig.paint(ctx, who, 0, 0, 90, direction, 0, 0);
  expect(paint(somebody)).toBeUndefined();
  await settle();
  // The west isn't built yet, so the southern kit is drawn for it, and that paint requests the
  // second build.
  expect([paint(somebody), paint(somebody, 'west'), build.mock.calls.length]).toEqual([true, true, 2]);
  expect([paint(trainee), paint({ ...somebody, dead: true })]).toEqual([undefined, undefined]);
  // One call is the first paint of somebody, and the other belongs to just one of the last two
  // characters: the other of them isn't drawn at all.
  expect(legacy.paint).toHaveBeenCalledTimes(2);
  /** Still portraits leave no footsteps and no weapon trails. */
  expect(rig.byActor.size).toBe(0);
});

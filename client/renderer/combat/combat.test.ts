import { expect, test, vi } from 'vitest';
import type { EnemyActor } from '../../../shared/types/actors.ts';
import type { WorldEvent } from '../../../shared/types/events.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import type { CharacterView, Stage } from '../surface.ts';
import { Blows, writeBlow } from './blows.ts';
import { drawBossSignature } from './boss-signature.ts';
import { StainGeometryCache, TargetHitIndex } from './hit-caches.ts';
import { survivorWorldMarkers } from './survivor-markers.ts';
import { drawTacticalTelegraph, tacticalTelegraphPoints } from './telegraph.ts';

const enemy = (rest: Partial<EnemyActor> = {}, action = {}): EnemyActor => ({
  id: 'z1',
  kind: 'walker',
  x: 5,
  y: 5,
  action: { type: 'attack', at: 1000, strikeAt: 2000, until: 3000, ...action },
  ...rest,
});

/** A brush that remembers the texts and colours it was given. */
function brush(target?: string) {
  const log: string[] = [];
  const ctx = new Proxy({} as Record<string, unknown>, {
    get: (known, key: string) =>
      known[key] ?? ((...args: unknown[]) => void (key === 'fillText' && log.push(String(args[0])))),
    set(known, key: string, value) {
      known[key] = value;
      if (key === 'fillStyle') log.push(String(value));
      return true;
    },
  });
  const project = (x: number, y: number) => ({ x, y });
  const stage = {
    ctx,
    zoom: 1,
    project,
    text: (value: string) => log.push(value),
    warnings: { push: (write: () => void) => write() },
    state: { self: { target } },
  } as unknown as Stage;
  return { stage, ctx: ctx as unknown as CanvasRenderingContext2D, project, log };
}

test.each([
  [{}, {}, 1.3],
  [{ attackRange: 2 }, {}, 2],
  [{}, { range: 5 }, 3],
  [{}, { range: 0.2 }, 0.8],
])('the cone of %o %o reaches %f tiles', (rest, action, radius) => {
  const { points, progress } = tacticalTelegraphPoints(enemy(rest, action), 1500)!;
  expect([points.length, progress]).toEqual([22, 0.5]);
  expect(Math.hypot(points[11]!.x - 5, points[11]!.y - 5)).toBeCloseTo(radius, 6);
});

test('no cone once the blow falls, nor for a boss with an attack of its own', () => {
  expect(tacticalTelegraphPoints(enemy(), 2000)).toBeUndefined();
  expect(tacticalTelegraphPoints(enemy({}, { special: {} }), 1500)).toBeUndefined();
  expect(tacticalTelegraphPoints(enemy({}, { strikeAt: undefined }), 1500)).toBeUndefined();
});

test.each<[string, EnemyActor, string[]]>([
  ['the target winds up', enemy(), ['rgba(238,176,64,.12)', 'กำลังง้าง · เดินหลบ']],
  ['a small boss winds up', enemy({ id: 'b', miniBoss: true }), ['rgba(225,88,59,.17)']],
  ['it missed', enemy({ roleEffects: [{ type: 'mark', until: 9999 }] }, { strikeAt: 1200, missed: true }), ['เสียหลัก']],
  [
    'it is marked and slowed',
    enemy({ action: null, roleEffects: ['mark', 'mark', 'slow', 'new'].map((type) => ({ type, until: 9999 })) }),
    ['จุดอ่อน · ชะลอ'],
  ],
])('one sees when %s', (_name, foe, shown) => {
  const { stage, log } = brush('z1');
  drawTacticalTelegraph(stage, foe, 1500);
  expect(log).toEqual(shown);
});

test('pulses of the rails flash one after the other, and stop at walls', () => {
  const special = { shape: 'rails', origin: { x: 0, y: 0 }, facing: 0, landing: { x: 1, y: 0 }, resolvedPulses: [0] };
  const boss = {
    id: 'b',
    bossId: 'boss-railConductor',
    x: 0,
    y: 0,
    hp: 5,
    action: { type: 'attack', at: 0, strikeAt: 1000, until: 4000, special },
  };
  const numbers = (now: number): string[] => {
    const { ctx, project, log } = brush();
    const isBlocked = vi.fn(() => false);
    drawBossSignature(ctx, project, boss as unknown as CharacterView, now, { isBlocked });
    expect(isBlocked).toHaveBeenCalled();
    return log.filter((text) => /^\d$/.test(text));
  };
  expect([numbers(1100), numbers(1400)]).toEqual([
    ['1', '2', '3'],
    ['2', '3'],
  ]);
  const { ctx, project } = brush();
  expect(drawBossSignature(ctx, project, { ...boss, hp: 0 } as unknown as CharacterView, 1100)).toBe(false);
  expect(drawBossSignature(ctx, project, boss as unknown as CharacterView, 1100, { enabled: false })).toBe(false);
});

test('markers tell what is left of people and devices', () => {
  const state = {
    time: 1000,
    radioActivity: {
      objectives: [{ id: 'o', name: 'วิทยุ', active: true }, { id: 'x' }],
      asset: { id: 'a', name: 'ผู้รอด', hp: 12.2, maxHp: 40 },
    },
    roleDecoys: [
      { id: 'd', type: 'unheard', until: 2200 },
      { id: 'e', type: 'trap', until: 1000 },
    ],
  } as unknown as StateSnapshot;
  expect(survivorWorldMarkers(state).map(({ label }) => label)).toEqual(['วิทยุ', 'ผู้รอด · HP 13/40', 'เครื่องล่อ · 2 วิ']);
});

test('the newest hit that shows is found, also after the list grew', () => {
  const index = new TargetHitIndex();
  const hits = [100, 200, 900].map((visualAt) => ({ target: 'a', visualAt }));
  expect(index.latest(hits, 'a', 300, 150)).toBe(hits[1]);
  expect(index.latest(hits, 'b', 300, 150)).toBeUndefined();
  hits.push({ target: 'b', visualAt: 250 });
  expect(index.latest(hits, 'b', 300, 150)).toBe(hits[3]);
  const stains = new StainGeometryCache();
  const stain = { seed: 0 };
  expect(stains.get(stain, 1)[0]).toEqual({ x: 0, y: 0, rx: 2, ry: 1.1 });
  expect(stains.get(stain, 1)).toBe(stains.get(stain, 1));
});

test.each([
  ['a dodge is not told before it is seen', { type: 'dodge' }, -150, []],
  ['then it rises', { type: 'dodge' }, 500, ['หลบ!', -75]],
  ['and is gone', { type: 'dodge' }, 950, []],
  ['a blow in tenths', { type: 'hit', damage: 12.34 }, 0, ['−12.3', -55]],
  ['one of unknown strength', { type: 'hit', damage: 'much' }, 0, ['−0', -55]],
  ['a critical one', { type: 'hit', damage: 7, critical: true }, 0, ['คริ! −7', -55]],
  ['nothing else has a text', { type: 'heal' }, 0, []],
])('%s', (_, event, age, told) => {
  const written: unknown[] = [];
  const stage = {
    project: () => ({ x: 0, y: 0 }),
    text: (text: string, _x: number, y: number) => written.push(text, y),
  };
  writeBlow(stage as unknown as Stage, event as WorldEvent, age, 'me');
  expect(written).toEqual(told);
});

test('the numbers of blows that fall at once stand one above the other, and stay there', () => {
  const blows = new Blows();
  const hit = (id: string, at: number, x = 0) =>
    ({ id, type: 'hit', target: 'me', damage: Number(id), at, x, y: 0 }) as WorldEvent;
  blows.follow({ time: 0, events: [hit('1', 0), hit('2', 0), hit('3', 100), hit('4', 0, 90)] }, undefined);
  const heights = (now: number): Record<string, number> => {
    const written: Record<string, number> = {};
    const text = (number: string, _x: number, y: number): number => (written[number] = Math.round(-55 - now / 25 - y));
    blows.writeOwn({ project: (x: number, y: number) => ({ x, y }), text } as unknown as Stage, now, 'me');
    return written;
  };
  expect(heights(200)).toEqual({ '−1': 0, '−2': 17, '−3': 34, '−4': 0 });
  expect(heights(1000)).toEqual({ '−3': 34 });
});

test('a blow costs health when it is seen to land, and whoever falls from it has theirs until then', () => {
  const blows = new Blows();
  const events = [{ id: '1', type: 'hit', target: 'z', damage: 30, at: 0 } as WorldEvent];
  blows.follow({ time: 0, events }, { landsAt: () => 400 });
  const struck = { id: 'z', hp: 70, maxHp: 100 };
  expect([399, 400].map((now) => blows.healthOf(struck, now))).toEqual([100, 70]);
  expect(blows.healthOf({ ...struck, id: 'y' }, 0)).toBe(70);
  expect(blows.healthOf({ ...struck, struckDown: { targeted: true } }, 0)).toBe(70);
});

import { expect, test } from 'vitest';
import { person } from '../characters/art.fixture.ts';
import type { CharacterView, Point } from '../renderer/surface.ts';
import { effectVisible } from '../renderer/combat/combat-render-work.ts';
import { drawExpansionEnemyEffect, expansionEnemyEffect } from './effects/expansion-enemy-effects.ts';
import { drawEnemyCharge, drawEnemyRange, drawGunRange, gunRange } from './effects/gun-range.ts';
import {
  attackDisplacement,
  attackFrameIndex,
  attackFramePhase,
  attackProgress,
  WEAPON_MOTIONS,
} from '../characters/weapon-attack-motion.ts';

/** Notes how often something is stroked, and every filled square. */
function strokes() {
  const squares: number[][] = [];
  const seen = { strokes: 0, squares };
  const notes: Record<string, unknown> = {
    stroke: () => void seen.strokes++,
    fillRect: (...square: number[]) => void squares.push(square),
  };
  const ctx = new Proxy(notes, { get: (own, name: string) => own[name] ?? (() => {}) });
  return { ctx: ctx as unknown as CanvasRenderingContext2D, seen };
}

const project = (x: number, y: number): Point => ({ x: (x - y) * 36, y: (x + y) * 18 });
const VIEW = { width: 800, height: 600 };

test('only who carries a firearm has a ring of its reach', () => {
  const armed = (type: string, cosmetic = false) => person({ equipmentVisuals: { weapon: { type, cosmetic } } });
  expect(gunRange(armed('restoredPistol'))).toBeGreaterThan(2);
  expect([armed('restoredPistol', true), armed('crowbar'), armed('constructor'), person({})].map(gunRange)).toEqual([
    0, 0, 0, 0,
  ]);
  const { ctx } = strokes();
  const ring = (at: Point): boolean => drawGunRange(ctx, project, armed('restoredPistol'), at, VIEW);
  // Who stands outside the view may still reach into it.
  expect([ring({ x: 4, y: 5 }), ring({ x: 40, y: -40 })]).toEqual([true, false]);
});

test.each([
  [{ attackRange: 2 }, false],
  [{ attackRange: 3 }, true],
  [{ attackRange: 3.5 }, false],
  [{ attackRange: 3, dead: true }, false],
  [{}, false],
])('a warning around %j: %s', (enemy, drawn) => {
  expect(drawEnemyRange(strokes().ctx, project, person(enemy), { x: 10, y: 5 }, VIEW)).toBe(drawn);
});

test('a charge is shown until it strikes', () => {
  const charge = { from: { x: 1, y: 1 }, to: { x: 4, y: 1 } };
  const bull = person({ action: { type: 'attack', skill: 'charge', charge, at: 100, strikeAt: 200 } });
  const at = (now: number): boolean => drawEnemyCharge(strokes().ctx, project, bull, now);
  expect([99, 100, 199, 200].map(at)).toEqual([false, true, true, false]);
});

test('without a size nothing is out of sight', () => {
  expect(effectVisible({ project }, 900, 900)).toBe(true);
  expect(effectVisible({ ...VIEW, project }, 900, 900)).toBe(false);
});

const boss = (skin: string, more: object = {}): CharacterView =>
  person({
    ...{ skinId: `boss-${skin}`, hp: 5, x: 10, y: 10, facing: 0, mapId: 'rangsit' },
    action: { type: 'attack', at: 0, strikeAt: 1000, until: 2000, range: 3 },
    ...more,
  });

test('a boss’s blow is seen from its strike to its end, and no farther than the next wall', () => {
  const alpha = (now: number) => expansionEnemyEffect(boss('mallTitan'), now)?.alpha;
  expect([999, 1000, 1500, 2000].map(alpha)).toEqual([undefined, 0.8, 0.4, undefined]);
  const nothing = [person({ ...boss('mallTitan'), skinId: 'zombie-mallCashier' }), boss('mallTitan', { hp: 0 })];
  expect(nothing.map((one) => expansionEnemyEffect(one, 1500))).toEqual([undefined, undefined]);

  const { lines, radius } = expansionEnemyEffect(boss('terminalHowler'), 1500, { isBlocked: (x) => x >= 11 })!;
  expect([lines.length, radius]).toEqual([3, 3]);
  for (const { points } of lines) for (const { x } of points) expect(x).toBeLessThan(11);
});

test('the layers behind and before a boss are the whole blow', () => {
  const { ctx, seen } = strokes();
  const draw = (layer: 'all' | 'back' | 'front', reduced = false): number => {
    seen.squares.length = 0;
    drawExpansionEnemyEffect(ctx, project, boss('mallTitan'), 1500, { layer, reduced });
    return seen.squares.length;
  };
  expect([draw('all'), draw('back') + draw('front'), draw('all', true)]).toEqual([16, 16, 8]);
  expect(drawExpansionEnemyEffect(ctx, project, boss('mallTitan'), 1500, { prepared: undefined })).toBe(false);
});

test('a swing never runs backwards, and ends where it began', () => {
  for (const type of Object.keys(WEAPON_MOTIONS)) {
    const phases = Array.from({ length: 101 }, (_, i) => attackFramePhase(type, i / 100));
    phases.forEach((phase, i) => expect(phase - (phases[i - 1] ?? 0)).toBeGreaterThanOrEqual(0));
    expect(Math.max(...phases)).toBeLessThan(1);
    for (const end of [0, 1]) expect(attackDisplacement(type, 'east', end)).toEqual({ x: 0, y: 0, lean: 0 });
  }
  expect(attackDisplacement('restoredPistol', 'east', 0.22).x).toBeCloseTo(-0.035);
  expect(attackDisplacement('nailedBat', 'south', 0.58).lean).toBeCloseTo(-0.0325);
});

test.each([
  ['surgicalKnife', 'north-east', 8, '0 0 2 2 2 6 7 7'],
  ['surgicalKnife', 'east', 8, '0 0 4 4 4 6 7 7'],
  ['restoredBaton', 'east', 8, '0 1 2 4 5 6 7 7'],
  ['crowbar', 'east', 8, '0 1 2 3 4 5 6 7'],
  ['surgicalKnife', 'east', 4, '0 1 2 3'],
])('frames of %s to the %s, of %i', (type, direction, count, expected) => {
  const shown = new Map<number, number>();
  for (let i = 0; i <= 1000; i++) {
    const plain = Math.min(count - 1, Math.floor(attackFramePhase(type, i / 1000) * count));
    shown.set(plain, attackFrameIndex(type, direction, i / 1000, count));
  }
  expect([...shown.values()].join(' ')).toBe(expected);
});

test('an attack is over when its time is', () => {
  const fighter = { action: { type: 'attack', at: 100, until: 300 } };
  expect([99, 100, 200, 300].map((now) => attackProgress(fighter, now))).toEqual([undefined, 0, 0.5, undefined]);
});

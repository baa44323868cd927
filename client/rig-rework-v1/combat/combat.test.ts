/*
 * Checks the effects of a fight without a real canvas or network. Snapshots are cut down to the
 * fields that the code reads and cast to the full type. The cases about dying feed several
 * snapshots to one object, so the order of their calls matters; the others call a single function
 * or a single update.
 */
import { expect, test, vi } from 'vitest';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import { bladePoints } from './blade.ts';
import { CombatDetails } from './combat-details.ts';
import { crowbarHeadMask } from './contour-aura.ts';
import { RigEffects } from './effects.ts';
import { impactFrame } from './impact-art.ts';
import { impactProfile } from './impact-shapes.ts';
import type { ConfirmedHit } from '../policy.ts';

// 329 and 330 ms pin the moment at which the picture ends. An age that isn't a number must give no
// frame either.
test.each([
  ['crowbar', 0, { row: 0, column: 0 }],
  ['sakuraKatana', 329, { row: 8, column: 5 }],
  ['sakuraKatana', 330, undefined],
  ['gear-factoryRifle', 60, { row: 6, column: 1 }],
  ['gear-canalCrossbow', 60, undefined],
  [undefined, 60, undefined],
  ['crowbar', NaN, undefined],
])('a blow of %s shows after %s ms: %o', (type, age, frame) => expect(impactFrame(type, age)).toEqual(frame));

test.each([
  ['gear-cargoHook', 'spark'],
  ['weapon-riverGlaive', 'slash'],
  ['gear-canalCrossbow', 'cut'],
  ['unarmed', undefined],
])('without its picture, a blow of %s is a %s', (type, shape) => expect(impactProfile(type)?.shape).toBe(shape));

test('an enemy topples every time it dies, though it comes back under its old name', () => {
  const details = new CombatDetails();
  const falls = (time: number, lives: boolean, ...deaths: number[]): number => {
    const events = deaths.map((at) => ({
      id: `death-${at}`,
      type: 'death',
      targetKind: 'enemy',
      target: 'z0',
      mapId: 'm',
      at,
    }));
    const enemies = lives ? [{ id: 'z0', x: 1, y: 1, hp: 9 }] : [];
    details.update(
      { time, self: { id: 'me', mapId: 'm', x: 0, y: 0 }, enemies, events } as unknown as StateSnapshot,
      [],
    );
    return details.falls.length;
  };
  expect(falls(1000, true)).toBe(0);
  // The same death comes twice. Its id is known the second time, so the count stays 1.
  expect([falls(1100, false, 1100), falls(1200, false, 1100)]).toEqual([1, 1]);
  // By 11,000 the first fall has run out. The next death has a new id, so the same enemy falls
  // again.
  expect([falls(11_000, true), falls(11_100, false, 11_100)]).toEqual([0, 1]);
});

test('who is killed stands where they were seen until the blow lands, leaves nothing before, and falls away from it', () => {
  const details = new CombatDetails();
  const self = { id: 'me', mapId: 'm', x: 0, y: 0 };
  // Only this earlier snapshot has a target, so `targeted` must be remembered from before the
  // death.
  const before = { time: 1000, self: { ...self, target: 'z0' }, enemies: [{ id: 'z0', x: 1, y: 1, hp: 9 }], drops: [] };
  const death = { id: 'd', type: 'death', targetKind: 'enemy', target: 'z0', mapId: 'm', at: 1100 };
  // The first lies 0.2 tiles from the enemy's last position and counts as its drop; the other is
  // more than 11 tiles away.
  const piles = [
    { id: 'loot', x: 1.2, y: 1 },
    { id: 'far', x: 9, y: 9 },
  ];
  const after = { time: 1100, self, enemies: [], events: [death], drops: piles };
  // The blow lands 600 ms after the death and points left, hence the side -1.
  const blow = { target: 'z0', visualAt: 1700, impactDirection: Math.PI } as ConfirmedHit;
  details.update(before as unknown as StateSnapshot, []);
  details.update(after as unknown as StateSnapshot, [blow], 950, new Map([['z0', { x: 0.9, y: 1, facing: 2 }]]));
  expect(details.doomed(1699)).toMatchObject([
    {
      entity: { id: 'z0', x: 0.9, facing: 2, hp: 9, struckDown: { targeted: true } },
      side: -1,
      drops: new Set(['loot']),
    },
  ]);
  expect(details.doomed(1700)).toEqual([]);
});

test('only the head of a crowbar glows', () => {
  // One column of pixels from y = 10 to 15. Those with (y - 12) * 3 >= 0 are cleared, which leaves
  // 10 and 11.
  const crowbar = { box: [10, 10, 1, 6] as const, pixels: new Uint32Array(6).fill(0xffffffff) };
  const head = crowbarHeadMask(crowbar, [10, 12], [10, 15]);
  expect(Array.from(head.pixels, Boolean)).toEqual([true, true, false, false, false, false]);
});

test('a blade lies where the held weapon is drawn', () => {
  // The quarter turn makes (0, -100) into (100, 0), and `a` halves it to 50. At scale 2 the tip
  // lies 100 pixels right of the feet and the base 0.24 of that, at 34.
  const held = {
    sourceHeight: 100,
    weaponGrip: [50, 150],
    weaponTipSource: [50, 50],
    propAngle: Math.PI / 2,
    propProjection: { grip: [96, 84], a: 0.5, b: 0 },
  } as const;
  const [base, tip] = bladePoints({ ...held, groundContacts: [] }, { x: 10, y: 300 }, 200)!;
  expect([base, tip].map(({ x, y }) => [Math.round(x), Math.round(y)])).toEqual([
    [34, 100],
    [110, 100],
  ]);
  expect(bladePoints({ groundContacts: [], sourceHeight: 100 }, { x: 0, y: 0 }, 200)).toBeUndefined();
});

test.each([
  ['enemies are in sight', { enemies: [{ id: 'z0' }] }, 1],
  ['players fight each other in the ring', { fight77: { status: 'countdown' } }, 1],
  ['nobody fights', {}, 0],
])('before the first blow its picture is there when %s', async (_when, place, times) => {
  // The answer never comes, as only the number of requests counts.
  const ask = vi.fn(() => new Promise(() => {}));
  vi.stubGlobal('fetch', ask);
  vi.stubGlobal('createImageBitmap', () => {});
  new RigEffects().update({ time: 1, self: { id: 'me', mapId: 'm' }, players: [], ...place } as never);
  // Lets pending promise callbacks run, so that a request started in one of them is counted.
  await new Promise((resolve) => setTimeout(resolve));
  vi.unstubAllGlobals();
  expect(ask).toHaveBeenCalledTimes(times);
});

/*
 * Checks how art lists are loaded, shared and merged. A stubbed fetch and small in-memory catalogs
 * take the place of the server, and counted calls show what callers have in common. Failures are
 * covered as well, since a failed request or build must leave nothing behind that blocks the next
 * attempt.
 */
import { expect, test, vi } from 'vitest';
import { RigAssets } from './assets.ts';
import type { ActiveEquipment, ExpansionCatalog } from './equipment-art.ts';
import { expansionItem, expansionRegistry } from './equipment-registry.ts';
import { createRigBuildCache } from './rig-shared-build.ts';

test('a manifest is fetched once by all who want it, and again after it failed', async () => {
  const replies = [
    { ok: false, status: 404 },
    { ok: true, json: async () => ({ items: [] }) },
  ];
  const fetched = vi.fn(async (_: string) => replies.shift());
  vi.stubGlobal('fetch', fetched);
  const assets = new RigAssets();
  // Both calls are made before the first reply arrives, so they share one promise, and the single
  // 404 rejects them both.
  const both = [assets.json('list.json'), assets.json('list.json')];
  expect(await Promise.allSettled(both)).toMatchObject(both.map(() => ({ reason: new Error('Rig manifest 404') })));
  expect(await assets.json('list.json')).toEqual({ items: [] });
  // The full address leads to the same entry as the short name, so this call adds no third fetch.
  await assets.json('/assets/rig-rework-v1/list.json');
  expect(fetched.mock.calls.map(([address]) => address)).toEqual([
    '/assets/rig-rework-v1/list.json?v=mobile-channels-20261012-1',
    '/assets/rig-rework-v1/list.json?v=mobile-channels-20261012-1',
  ]);
});

test('a shared build runs once, and everybody may change what they got of it', async () => {
  const shared = createRigBuildCache();
  const build = vi.fn(async () => ({ worn: ['cap'], picture: new Map() }));
  const [one, other] = await Promise.all([shared('look', build), shared('look', build)]);
  // Arrays are separate for each caller, while the Map is handed out as one object.
  one.worn.push('boots');
  expect([other.worn, (await shared('look', build)).worn]).toEqual([['cap'], ['cap']]);
  expect(one.picture).toBe(other.picture);
  expect(build).toHaveBeenCalledTimes(1);

  await expect(shared('torn', () => Promise.reject(new Error('torn')))).rejects.toThrow('torn');
  expect(await shared('torn', () => 'whole')).toBe('whole');
});

test('gear of the outer districts joins the list, and what is known keeps its place', async () => {
  const item = (id: string, more = {}) => ({ id, slot: 'weapon' as const, name: id, ...more });
  const active: ActiveEquipment = { items: [item('crowbar')], slots: {}, sets: {} };
  // The crowbar is in both lists and differs by its level, so the result shows which entry wins:
  // the active one, without level 12.
  const catalog = { complete: false, items: [item('crowbar', { level: 12 }), item('gear-mallHammer')] };
  const assets = { json: async <T>() => catalog as unknown as ExpansionCatalog as T };
  expect(await expansionRegistry(active, assets, { enabled: false })).toBe(active);
  await expect(expansionRegistry(active, assets)).rejects.toThrow('Expansion wearable art incomplete');
  const { items } = await expansionRegistry(active, assets, { allowDraft: true });
  expect(items).toEqual([item('crowbar'), item('gear-mallHammer', { attackCooldown: 1000 })]);
});

// A name with the dash matches as a prefix, but 'gear-civicShield' has to match in full: one more
// letter is enough to fail, and so is a capital C.
test.each([
  ['gear-civic-', true],
  ['gear-civicShield', true],
  ['gear-civicShields', false],
  ['gear-Civic-head', false],
  [undefined, false],
])('%s comes from the outer districts: %s', (id, expected) => {
  expect(expansionItem(id)).toBe(expected);
});

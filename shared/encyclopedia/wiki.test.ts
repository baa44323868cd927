/*
 * Tests the encyclopedia's computed tables against the real game data, so a change of balance or
 * stock can fail here without a change of code. The tests cover merged drops, the cap on the drop
 * bonus, gaps in the tables, sellers and search. The last one bundles the client to prove that
 * these tables stay out of the game.
 */
import { build } from 'esbuild';
import { expect, test } from 'vitest';
import * as wiki from './wiki.ts';

const { encounterById, encounterDrops, encounters, items, mapList, recipeList, searchWiki, sourcesByItem } = wiki;

test('an item that several tables drop is one row, with the chances and the counts of all of them', () => {
  // This boss gets the stone from two rolls, of 8% and 2%. The merged chance is that of at least
  // one success, 1 − 0.92 × 0.98 = 0.0984, and not the sum of 0.1.
  const stone = encounterById['boss:portBoss']!.drops.find(({ type }) => type === 'rareEnhanceStone')!;
  expect(stone).toMatchObject({ count: '1–2', source: 'บอส' });
  expect(stone.chance).toBeCloseTo(1 - 0.92 * 0.98);
  for (const { id, bossId, drops } of encounters) {
    // A set drops duplicates, so equal sizes mean that no type has two rows. The encounter's id is
    // passed along to name the culprit on failure.
    expect(new Set(drops.map(({ type }) => type)).size, id).toBe(drops.length);
    expect(
      drops.map(({ chance }) => chance),
      id,
    ).toEqual(drops.map(({ chance }) => chance).sort((a, b) => b - a));
    expect(
      drops.some(({ source }) => source === (bossId ? 'ตีบวก' : 'บอส')),
      id,
    ).toBe(false);
  }
});

test('a bonus raises the materials of ordinary enemies up to its cap, and those of bosses not at all', () => {
  const own = 'วัสดุพื้นที่ Lv.11–20';
  // Sorted by type because the bonus may change the order by chance, and the two calls are
  // compared index by index.
  const chances = ({ mapId, kind, level, bossId }: wiki.WikiEncounter, bonus: number) =>
    encounterDrops(mapId, kind, level, bossId, bonus)
      .filter(({ source }) => source === own)
      .sort((a, b) => a.type.localeCompare(b.type))
      .map(({ chance }) => chance);
  const inDistricts = encounters.filter(({ drops }) => drops.some(({ source }) => source === own));
  for (const [bosses, factor] of [
    [false, 1.5],
    [true, 1],
  ] as const) {
    const encounter = inDistricts.find(({ bossId }) => !!bossId === bosses)!;
    const plain = chances(encounter, 0);
    expect(plain.length).toBeGreaterThan(0);
    // The bonus of 0.8 lies above the cap, so ordinary enemies get a factor of 1.5 and not 1.8. A
    // chance also stops at 1: 0.2 becomes 0.3, but 0.8 becomes 1.
    chances(encounter, 0.8).forEach((chance, i) => expect(chance).toBeCloseTo(Math.min(1, plain[i]! * factor)));
  }
});

test('every map but the town can be reached, and every item can be had', () => {
  expect(mapList.filter(({ route }) => !route.length).map(({ id }) => id)).toEqual(['shelter']);
  expect(items.filter(({ sources }) => !sources.length).map(({ id }) => id)).toEqual([]);
  expect(recipeList.filter(({ minLevel, outputCount, duration }) => !(minLevel && outputCount && duration))).toEqual(
    [],
  );
  // The expected order is made from a copy, since `sort` would otherwise rearrange `kinds` itself
  // and the comparison would always hold.
  const kinds = sourcesByItem['food']!.map(({ kind }) => kind);
  expect(kinds).toEqual([...kinds].sort((a, b) => ORDER.indexOf(a) - ORDER.indexOf(b)));
});

/**
 * Declared below its use, which works because test callbacks run after the module has been
 * evaluated. A kind that isn't listed gets index -1 and would sort first.
 */
const ORDER = ['drop', 'craft', 'shop', 'other'];

test.each([
  ['enhanceWard', 'cashShop 25 diamonds', 'workshopSupply 1000', 'bangphlat-enhancement 1000'],
  ['rareEnhanceStone', 'workshopSupply 700', 'bangphlat-enhancement 700'],
  ['scooterBatteryRare', 'vehicleGarage 30000'],
  ['food', 'bangphlat-foodShop 72'],
])('whoever sells %s is named, whatever their counter', (type, ...sellers) => {
  // Gold offers have no currency, which joins as an empty string and leaves a trailing space for
  // `trim` to remove.
  const named = sourcesByItem[type]!.flatMap((source) =>
    source.kind === 'shop' ? [[source.service, source.price, source.currency].join(' ').trim()] : [],
  );
  expect(named.sort()).toEqual(sellers.sort());
});

test('a search finds what holds every word, in either order and in the language that is shown', () => {
  const found = (query: string, label?: (text: string) => string) =>
    searchWiki(query, label).map(({ type, id }) => `${type} ${id}`);
  // The trailing space is the empty id of a guide that has a page to itself.
  expect(found('Guild')).toEqual(['groups ']);
  expect(found('  ')).toEqual([]);
  expect(found('นิล ปลา')).toEqual(found('ปลา นิล'));
  expect(found('ปลา นิล')).toContain('item pondTilapia');
  const english = (text: string): string => (text === 'ปลานิลตัวเล็ก' ? 'Little tilapia' : text);
  expect(found('LITTLE tilapia', english)).toEqual(['item pondTilapia']);
});

test('the game carries none of it: only the encyclopedia pays for its tables', async () => {
  const { metafile } = await build({
    entryPoints: ['client/app.ts'],
    bundle: true,
    format: 'esm',
    metafile: true,
    write: false,
    outdir: 'build',
  });
  const files = Object.keys(metafile.inputs);
  // Guards the next check: if paths were reported in another form, the filter would find nothing
  // and pass for the wrong reason.
  expect(files).toContain('shared/world/world.ts');
  expect(files.filter((file) => file.startsWith('shared/encyclopedia/wiki'))).toEqual([]);
});

import { afterEach, expect, test, vi } from 'vitest';
import type { MapBuilding, MapRecord } from '../../../shared/types/world.ts';
import { MAPS } from '../../../shared/world/world.ts';
import { answering, picture } from '../../characters/art.fixture.ts';
import type { Gallery } from '../../renderer/surface.ts';
import { buildingSpriteKey, loadBuildingVariants } from './building-variants.ts';

vi.mock('../../renderer/sprite-loader.ts', () => ({
  loadSprite: vi.fn(async ({ path }: { path: string }) => {
    if (path === 'lost') throw new Error('lost');
    return picture(path);
  }),
}));

afterEach(() => void vi.unstubAllGlobals());

const house = (more: Partial<MapBuilding>): MapBuilding => ({
  x: 0,
  y: 0,
  w: 4,
  h: 3,
  style: 'ruin',
  label: '',
  ...more,
});
const all = new Proxy({}, { get: () => picture('any') }) as Gallery['images'];
const only = (...keys: string[]): Gallery['images'] => Object.fromEntries(keys.map((key) => [key, picture(key)]));

test.each<[string, string, Partial<MapBuilding>, Gallery['images'], string]>([
  ['the restaurant is a stall', 'shelter', { service: 'restaurant' }, all, 'building.kaprao-stall'],
  ['or a kitchen', 'shelter', { service: 'restaurant' }, only('building.town-food'), 'building.town-food'],
  ['the town knows its own houses', 'shelter', { service: 'inn-entry' }, all, 'building.town-inn'],
  [
    'the inn without the town set',
    'shelter',
    { service: 'inn-entry' },
    only('building.heritage-inn'),
    'building.heritage-inn',
  ],
  [
    'a stall sells, whatever its service',
    'shelter',
    { style: 'market-stall', service: 'shop-entry' },
    all,
    'building.town-market',
  ],
  ['a tent of the camp', 'khlongtoei', { sprite: 'khlongtoei.tent' }, all, 'khlongtoei.tent'],
  ['the house of its place', 'street', {}, all, 'building.abandoned-apartment'],
  ['a house of the canal', 'canal77', { sprite: 'canal.pier' }, all, 'canal.pier'],
  ['a clinic that nobody painted', 'street', { style: 'clinic' }, {}, 'hospital'],
  ['nothing is there yet', 'street', {}, {}, 'shelter'],
])('%s', (_, mapId, building, images, expected) => {
  const first = house(building);
  const map = { ...MAPS[mapId]!, buildings: [first] } as MapRecord;
  expect(buildingSpriteKey(map, first, images)).toBe(expected);
});

test('only the houses of a map are brought; lost, hidden and unseen ones cost only themselves', async () => {
  const frame = (path: string, reviewed = true) => ({ path, reviewed, crop: [0, 0, 1, 1] });
  const images = {
    'building.abandoned-apartment': frame('flats'),
    'building.community-shop': frame('lost'),
    'building.repair-workshop': frame('garage', false),
    'building.dock-warehouse': frame('elsewhere'),
  };
  vi.stubGlobal('fetch', answering({ '/assets/buildings-v3/catalog.json': { images } }));
  const gallery: Gallery = { images: {}, manifest: { images: {} } };
  await loadBuildingVariants(gallery, MAPS.street);
  expect(Object.keys(gallery.images)).toEqual(['building.abandoned-apartment']);
  expect(Object.keys(gallery.manifest.images)).toEqual(['building.abandoned-apartment']);
});

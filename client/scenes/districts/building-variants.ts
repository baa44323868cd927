import { own } from '../../../shared/kit/own.ts';
import type { MapBuilding, MapRecord } from '../../../shared/types/world.ts';
import type { FrameRecord } from '../../renderer/art-formats.ts';
import type { Painter } from '../../renderer/painters.ts';
import { loadSceneCatalog } from '../../renderer/scene-catalog.ts';
import { loadSprite } from '../../renderer/sprite-loader.ts';
import type { Gallery } from '../../renderer/surface.ts';

/** Pictures of a map's buildings. Their positions and what blocks the way belong to the map itself. */

const layouts = (names: string): readonly string[] => Object.freeze(names.split(' '));

/** The picture of each building, in the map's order. */
export const BUILDING_LAYOUTS: Readonly<Record<string, readonly string[]>> = Object.freeze({
  shelter: layouts('shelter clinic-annex canal-house food-house repair-workshop community-shop'),
  street: layouts(
    'abandoned-apartment community-shop ruin abandoned-apartment repair-workshop food-house transit-depot ruin',
  ),
  hospital: layouts('hospital hospital clinic-annex abandoned-apartment'),
  market: layouts(
    'canal-house community-shop market-hall dock-warehouse community-shop canal-house market-hall repair-workshop',
  ),
  quarantine: layouts('quarantine-post abandoned-apartment ruin clinic-annex dock-warehouse repair-workshop'),
  suanluang: layouts(
    'canal-house abandoned-apartment repair-workshop canal-house community-shop dock-warehouse food-house ruin market-hall',
  ),
  onnut: layouts(
    'market-hall abandoned-apartment dock-warehouse ruin food-house repair-workshop community-shop canal-house dock-warehouse',
  ),
  phrakhanong: layouts(
    'transit-depot abandoned-apartment repair-workshop ruin community-shop dock-warehouse food-house transit-depot quarantine-post',
  ),
  khlongtoei: layouts(
    'repair-workshop abandoned-apartment dock-warehouse ruin community-shop quarantine-post market-hall abandoned-apartment dock-warehouse',
  ),
  port: layouts(
    'transit-depot ruin dock-warehouse abandoned-apartment repair-workshop dock-warehouse community-shop quarantine-post dock-warehouse',
  ),
});

const TOWN = 'shelter';
const BASE_ART = new Set(['shelter', 'hospital', 'ruin']);

const TOWN_KINDS: Record<string, string> = {
  'inn-entry': 'inn',
  'petShop-entry': 'pet',
  'shop-entry': 'shop',
  'pharmacy-entry': 'pharmacy',
  'workshop-entry': 'workshop',
  'headquarters-entry': 'storage',
  restaurant: 'food',
};

const TOWN_HOUSES: Record<string, string> = {
  'inn-entry': 'building.heritage-inn',
  restaurant: 'building.kaprao-stall',
  'workshop-entry': 'building.repair-shop-renovated',
};

/** Pictures by key; only their presence matters here. */
type Images = Readonly<Record<string, object>>;

export function townBuildingSprite(map: MapRecord, { style, service }: MapBuilding): string | undefined {
  if (map.id !== TOWN) return undefined;
  const kind = style === 'market-stall' ? 'market' : own(TOWN_KINDS, service);
  return kind && `building.town-${kind}`;
}

export function assignedBuildingSprite(map: MapRecord, building: MapBuilding): string | undefined {
  if (map.indoor) return undefined;
  const house = map.id === TOWN ? own(TOWN_HOUSES, building.service) : undefined;
  if (house) return house;
  const layout = own(BUILDING_LAYOUTS, map.id)?.[map.buildings.indexOf(building)];
  return layout && (BASE_ART.has(layout) ? layout : `building.${layout}`);
}

/** The first loaded picture of a building. */
export function buildingSpriteKey(map: MapRecord, building: MapBuilding, images: Images): string {
  const { service, sprite, style } = building;
  const loaded = (key: string | undefined): key is string => !!key && !!images[key];
  if (map.id === TOWN && service === 'restaurant' && loaded('building.kaprao-stall')) return 'building.kaprao-stall';
  const town = townBuildingSprite(map, building);
  if (loaded(town)) return town;
  if (sprite?.startsWith('khlongtoei.') && loaded(sprite)) return sprite;
  const assigned = assignedBuildingSprite(map, building);
  if (loaded(assigned)) return assigned;
  if (map.canal77 && loaded(sprite)) return sprite;
  if (style === 'hospital' || style === 'clinic') return 'hospital';
  if (style === 'shelter' || style === 'shop') return 'shelter';
  return loaded('ruin') ? 'ruin' : 'shelter';
}

/** All pictures that a map's buildings may have. */
export const buildingSprites = (map: MapRecord): ReadonlySet<string> =>
  new Set(
    map.buildings.flatMap((building) =>
      [
        assignedBuildingSprite(map, building),
        townBuildingSprite(map, building),
        map.canal77 ? building.sprite : undefined,
      ].filter((key) => key !== undefined),
    ),
  );

type Houses = Record<string, FrameRecord>;

/** Later lists have priority. All but the first belong to the town. */
const CATALOGS: readonly { path: string; houses(catalog: any): Houses }[] = [
  { path: '/assets/buildings-v3/catalog.json', houses: ({ images }) => images },
  { path: '/assets/repair-shop-v1/catalog.json', houses: ({ images }) => images },
  { path: '/assets/restaurant-stall-v1/catalog.json', houses: ({ images }) => images },
  {
    path: '/assets/kaprao-picnic-v1/catalog.json',
    houses: ({ reviewed, images }): Houses =>
      reviewed ? { 'building.kaprao-stall': { ...images.stall, reviewed: true } } : {},
  },
  {
    path: '/assets/inn-renovation-v1/catalog.json',
    houses: ({ images }) => ({ 'building.heritage-inn': images.exterior }),
  },
  { path: '/assets/town-buildings-service-v1/catalog.json', houses: ({ images }) => images },
];

/** Loads the pictures of a map's buildings. A failure affects only its own building. */
export async function loadBuildingVariants({ images, manifest }: Gallery, map?: MapRecord): Promise<void> {
  const sources = !map || map.id === TOWN ? CATALOGS : CATALOGS.slice(0, 1);
  const found = await Promise.allSettled(sources.map(async ({ path, houses }) => houses(await loadSceneCatalog(path))));
  if (found[0]!.status === 'rejected') return;
  const all: Houses = Object.assign({}, ...found.map((result) => (result.status === 'fulfilled' ? result.value : {})));
  const wanted = map && buildingSprites(map);
  await Promise.allSettled(
    Object.entries(all)
      .filter(([key, frame]) => frame?.path && frame.reviewed && (!wanted || wanted.has(key)))
      .map(async ([key, frame]) => {
        const image = await loadSprite(frame);
        manifest.images[key] = frame;
        images[key] = image;
      }),
  );
}

export const BUILDING_VARIANTS: Painter = {
  art: [{ when: (map) => !map.indoor && !map.expansion, load: loadBuildingVariants }],
  buildingSprite: buildingSpriteKey,
};

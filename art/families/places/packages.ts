/*
 * Gathers what a map needs into one JSON file, and the pictures for players' figures into another.
 * For a map, draw collects the scenery, picks the catalogues by the rules in NEEDS, adds people
 * and enemies, and packs the pictures into sprite sheets. It works from files in the output
 * folder, so the other families must have written theirs before. Lookups leave out what they can't
 * find, so a picture that is absent from a catalogue is absent from the package without an error.
 */
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { FrameRecord, ScenePackage, SkinRecord, SpriteSheetPage } from '../../../client/renderer/art-formats.ts';
import { MAP_SCENE_PACKAGES } from '../../../client/renderer/scene-catalog.ts';
import { RIG_PICTURES, type RigPictures } from '../../../client/rig-rework-v1/equipment-art.ts';
import { buildingSpriteKey, buildingSprites } from '../../../client/scenes/districts/building-variants.ts';
import { houseKey, sceneArt } from '../../../client/scenes/districts/expansion-scene-art.ts';
import { groundFrame, groundLook } from '../../../client/scenes/ground/look.ts';
import { furnishingsOf } from '../../../client/scenes/rooms/furnishing-plan.ts';
import { BOSSES, ZOMBIES } from '../../tables.ts';
import type { MapRecord } from '../../../shared/types/world.ts';
import { MAPS, SPAWNS, objectsOn } from '../../../shared/world/world.ts';
import { family, type Output } from '../../kit/output.ts';
import { readPng } from '../../kit/png.ts';
import type { Raster } from '../../kit/raster.ts';
import { packSheets, type SheetFrame } from '../../kit/sprite-sheets.ts';

/**
 * One file for each map with all that it needs: sprite sheets of its scenery, the people and enemies on it, and the
 * catalogues that its painters read. It is made from the files of the other families.
 */

/** Catalogues, and the maps whose painters read them. */
const NEEDS: readonly (readonly [wants: (map: MapRecord) => unknown, ...paths: string[]])[] = [
  [(map) => !map.indoor && !map.expansion, 'buildings-v3'],
  [
    (map) => map.id === 'shelter',
    'repair-shop-v1',
    'restaurant-stall-v1',
    'kaprao-picnic-v1',
    'inn-renovation-v1',
    'town-buildings-service-v1',
    'player-market-v1',
    'town-reporter-v1',
    'garage-refresh-v2',
    'courage-yard-v1',
    'fishing-v1',
    'fishing-pond-v2',
    'supply-delivery-v1',
    'training-yard',
    'medic-nid-v1',
    'mali-cooking-v1',
  ],
  [(map) => map.innRenovation || map.shopRenovation, 'inn-renovation-v1'],
  [(map) => map.shopRenovation, 'pet-shop-v1'],
  [(map) => map.workshopRenovation, 'workshop-renovation-v1', 'workshop-supplier-v1', 'salvage-mechanic-v1'],
  [(map) => map.pharmacyRenovation, 'pharmacy-clinic-v1', 'pharmacy-may-v1', 'pharmacy-crafter-v1'],
  [(map) => map.id === 'shop-inside', 'shop-keeper-v1'],
  [(map) => !map.indoor || furnishingsOf(map.id).length, 'furnishings-v1'],
  [(map) => map.headquarters, 'headquarters-refresh-v1', 'duke-merchant-v1'],
  [(map) => map.id === 'khlongtoei', 'khlongtoei-camp-v1', 'camp-guards-v1'],
  [(map) => map.canal77, 'canal77-cast-v2'],
  [(map) => map.id === 'port', 'port-npc-native-v1', 'crane-native-v2'],
  [(map) => objectsOn(map.id).some(({ kind }) => kind === 'motorbike-taxi'), 'taxi-city-native-v1'],
];

type Images = Record<string, FrameRecord>;
type Skins = Record<string, SkinRecord>;
/** Some catalogues bring sheets of their own. */
type Catalogs = Record<string, { sheets?: SpriteSheetPage[] }>;

/** Reads the catalogues of the other families. */
class Library {
  private readonly folder: string;
  /**
   * Parsed files by path. A file that does not exist is stored as undefined.
   */
  private readonly known = new Map<string, unknown>();

  constructor(folder: string) {
    this.folder = folder;
  }

  read<T>(path: string): T | undefined {
    // Asks has() and not get(), so that a file known to be absent is not looked for again.
    if (!this.known.has(path)) {
      const file = join(this.folder, path);
      this.known.set(path, existsSync(file) ? JSON.parse(readFileSync(file, 'utf8')) : undefined);
    }
    return this.known.get(path) as T | undefined;
  }

  images = (path: string): Images => this.read<{ images: Images }>(path)?.images ?? {};
  skins = (path: string): Skins => this.read<{ skins: Skins }>(path)?.skins ?? {};
  /**
   * Records hold web paths. '/assets/crane-native-v2/0.png' becomes 'crane-native-v2/0.png' inside
   * the output folder.
   */
  picture = ({ path }: FrameRecord): Raster => readPng(readFileSync(join(this.folder, path.slice('/assets/'.length))));
}

/**
 * The base manifest is part of the result for any map. Expansion maps add frames from the
 * generated tables; other maps add the houses that stand on them.
 */
function scenery(map: MapRecord, library: Library): Images {
  const base = library.images('manifest.json');
  if (map.expansion) {
    // A map with a floor has that one texture, so floor 'B1' gives 'expansion.floor-b1'. Other
    // expansion maps have one for the ground and one for the road. The keys must match those that
    // the expansion family writes.
    const floor = map.floor
      ? [`expansion.floor-${map.floor.toLowerCase()}`]
      : ['ground', 'road'].map((kind) => `expansion.terrain.${map.id}-${kind}`);
    const keys = [
      ...floor,
      ...(map.water ? ['expansion.terrain.water-river'] : []),
      ...map.buildings.map(houseKey),
      ...map.props.map(({ artKey }) => `building.${artKey ?? ''}`),
      groundLook(map.id)?.key ?? '',
    ];
    return { ...base, ...framesOf(keys, (key) => sceneArt(key) ?? groundFrame(key)) };
  }
  // Merged from left to right, so a later catalogue replaces a house of the same name in an
  // earlier one.
  const houses: Images = Object.assign(
    {},
    ...['buildings-v3', 'repair-shop-v1', 'restaurant-stall-v1', 'town-buildings-service-v1', 'khlongtoei-camp-v1'].map(
      (folder) => library.images(`${folder}/catalog.json`),
    ),
  );
  // The sprite's key is chosen with both tables in view, but pick searches the houses alone. A key
  // from the base manifest is lost there without harm, as the whole base is in the result already.
  const known = { ...base, ...houses };
  return {
    ...base,
    ...pick(
      houses,
      map.buildings.map((building) => buildingSpriteKey(map, building, known)),
    ),
  };
}

/**
 * Looks up each key once and drops those without a frame. The exclamation mark only satisfies the
 * type checker; the filter after it removes the undefined values.
 */
const framesOf = (keys: readonly string[], find: (key: string) => FrameRecord | undefined): Images =>
  Object.fromEntries([...new Set(keys)].map((key) => [key, find(key)!] as const).filter(([, frame]) => frame));

const pick = (images: Images, keys: readonly string[]): Images => framesOf(keys, (key) => images[key]);

/**
 * Skins of the people on the map. Several objects may share a skin, and objects without a skin
 * give an empty id, which the filter removes unless the cast has such an entry.
 */
function people(map: MapRecord, library: Library): Skins {
  const cast = library.skins('full-skins-v4/npc-catalog.json');
  const ids = objectsOn(map.id).map(({ skinId }) => skinId ?? '');
  return Object.fromEntries([...new Set(ids)].filter((id) => cast[id]).map((id) => [id, cast[id]!]));
}

function enemies(map: MapRecord, library: Library): ScenePackage['enemies'] {
  // If two catalogues have the same id, the later one counts.
  const skins = {
    ...library.skins('zombies-v5/catalog.json'),
    ...library.skins('zombie-gigi-v1/catalog.json'),
    ...library.skins('expansion-enemy-clips-v1/catalog.json'),
  };
  const specials =
    library.read<{ specials: Record<string, unknown> }>('expansion-boss-specials-v1/native-catalog.json')?.specials ??
    {};
  // A kind without a skin of its own in ZOMBIES falls back to its name, so 'runner' would become
  // 'zombie-runner'. The set joins spawns of the same kind.
  const ids = new Set([
    ...SPAWNS.filter(({ mapId }) => mapId === map.id).map(({ kind }) => ZOMBIES[kind]?.skinId ?? `zombie-${kind}`),
    ...Object.values(BOSSES)
      .filter(({ mapId }) => mapId === map.id)
      .map(({ skinId }) => skinId),
  ]);
  // An enemy without a skin is left out together with its special moves, since both tables below
  // are built from this list.
  const here = [...ids].filter((id) => skins[id]);
  return {
    skins: Object.fromEntries(here.map((id) => [id, skins[id]!])),
    specials: Object.fromEntries(here.filter((id) => specials[id]).map((id) => [id, specials[id]])),
  };
}

/** Pictures that a map needs late or never: houses beyond its edges, a moving garage door, the inn's rooms. */
const LATER = /\/(buildings-v3\/|garage-refresh-v2\/frames\/[1-9]|inn-renovation-v1\/(?!exterior))/;

/**
 * Sheets with the map's scenery and the pictures in its catalogues. What is needed later has separate sheets, so that
 * the map opens sooner.
 */
function sheets(map: MapRecord, images: Images, catalogs: Catalogs, library: Library, out: Output): SpriteSheetPage[] {
  const scenery = Object.values(images);
  // Old houses that can appear on this map. They match LATER by their folder, but are needed as
  // soon as the map opens.
  const houses = pick(library.images('buildings-v3/catalog.json'), [...buildingSprites(map)]);
  const shown = new Set([...scenery, ...Object.values(houses)].map(({ path }) => path));
  // Pictures that a catalogue already has on its own sheets, and those sheets themselves. Packing
  // them here would store them twice.
  const elsewhere = new Set(
    Object.values(catalogs).flatMap(({ sheets = [] }) =>
      sheets.flatMap(({ sheet, frames }) => [sheet.path, ...Object.keys(frames)]),
    ),
  );
  // Keyed by path, so a picture that is in both the manifest and a catalogue is packed once.
  const frames = new Map([...scenery, ...framesIn(catalogs)].map((frame) => [frame.path, frame]));
  const drawn = [...frames.values()]
    .filter((frame): frame is SheetFrame['frame'] & FrameRecord => !!frame.sha256 && !frame.skipAtlas)
    .filter(({ path }) => !elsewhere.has(path))
    .map((frame) => ({ frame, picture: library.picture(frame) }));
  // All three conditions must hold: the map is outdoors, the path matches LATER and the map
  // doesn't show the picture. So frame 3 of the garage door waits, while frame 0 and the inn's
  // exterior are in the first sheets. Indoor maps have no later pictures.
  const isLater = ({ frame: { path } }: SheetFrame): boolean => !map.indoor && LATER.test(path) && !shown.has(path);
  const name = `map-scene-v1/sheets/${map.id}`;
  return [
    ...packSheets(
      name,
      drawn.filter((picture) => !isLater(picture)),
      out,
    ),
    ...packSheets(`${name}-later`, drawn.filter(isLater), out),
  ];
}

/**
 * Searches a catalogue of any shape for picture records. A value with a hash and a path ending in
 * '.png' counts as one, and the search does not go further into it; lists and other objects are
 * searched through their values.
 */
function framesIn(value: unknown): FrameRecord[] {
  if (typeof value !== 'object' || value === null) return [];
  const { path, sha256 } = value as Partial<FrameRecord>;
  if (sha256 && path?.endsWith('.png')) return [value as FrameRecord];
  return Object.values(value).flatMap(framesIn);
}

/** Folders of the pictures for drawing players' figures, which load in one file. Some are only needed in part. */
const RIG_FOLDERS: readonly (readonly [folder: string, only?: RegExp])[] = [
  ['rig-body-generated-v2'],
  ['rig-hair-v1'],
  ['rig-punch-v30'],
  ['rig-rework-v1'],
  ['rig-vest-v28'],
  ['rig-wardrobe-v24'],
  ['rig-weapons-v26'],
  ['expansion-equipment-rework-v2'],
  ['gold-pouches-v1'],
  ['worn-standing-v1'],
  ['player-pants-v1'],
  ['player-bases-v1', /\/idle\/[^/]+\/0\.png$/],
  ['sakura-native-layers-v3', /\/idle\/[^/]+\/0-(source|pieces)\.png$/],
  ['sakura-full-armour-v1'],
];

/**
 * Stores the pictures as base64 text under their web paths, so that one request brings them all. A
 * folder from the list that does not exist makes readdirSync throw, unlike the lookups in Library.
 */
function rigPictures(out: Output): void {
  const files = RIG_FOLDERS.flatMap(([folder, only = /\.png$/]) =>
    readdirSync(join(out.folder, folder), { recursive: true, encoding: 'utf8' })
      .map((file) => `${folder}/${file}`)
      .filter((file) => only.test(file)),
  );
  // Sorted so that the file comes out the same in whatever order the disk lists the folders.
  const pictures: RigPictures = Object.fromEntries(
    files.sort().map((file) => [`/assets/${file}`, readFileSync(join(out.folder, file), 'base64')]),
  );
  out.json(RIG_PICTURES.slice('/assets/'.length), pictures);
}

const RIG = 'rig';

/**
 * A package whose id is not in MAPS is skipped, as there is no map to gather for.
 */
export default family<void>({
  parts: [RIG, ...Object.keys(MAP_SCENE_PACKAGES).filter((id) => MAPS[id])],
  draw(id, out) {
    if (id === RIG) return rigPictures(out);
    const map = MAPS[id]!;
    // A new library for each map, so parsed catalogues are shared within one package and not
    // between packages.
    const library = new Library(out.folder);
    const images = scenery(map, library);
    const paths = NEEDS.flatMap(([wants, ...folders]) => (wants(map) ? folders : [])).map(
      (folder) => `${folder}/catalog.json`,
    );
    // Two rules can ask for the same folder, as with 'inn-renovation-v1', so paths are made
    // unique. Catalogues that don't exist are dropped here, which is why the exclamation mark is
    // harmless.
    const catalogs: Catalogs = Object.fromEntries(
      [...new Set(paths)]
        .map((path) => [`/assets/${path}`, library.read<Catalogs[string]>(path)!] as const)
        .filter(([, content]) => content),
    );
    // The sheets are written to their own files while this object is built; the package holds just
    // the pages that describe them.
    const scene: ScenePackage = {
      version: 1,
      mapId: id,
      reviewed: true,
      manifest: { images },
      npcs: { skins: people(map, library) },
      enemies: enemies(map, library),
      atlases: sheets(map, images, catalogs, library, out),
      catalogs,
    };
    out.json(MAP_SCENE_PACKAGES[id]!.slice('/assets/'.length), scene);
  },
});

/*
 * Draws the pictures of the expansion districts and writes them out with the tables that list
 * them. ART maps a key to a function that draws one picture, files it as a PNG and returns its
 * record; square, sprite, grounded and placed build such functions and differ in canvas and in
 * what they add to the record. Nothing is drawn until draw is called with a key. The crane is the
 * one part that gives a list of records, so bind takes it out first for its own catalogue and
 * splits the rest over two generated modules.
 */
import { ART_PROVIDER, type FrameRecord } from '../../../client/renderer/art-formats.ts';
import { family, type Output } from '../../kit/output.ts';
import { of } from '../../kit/palette.ts';
import { blit, bounds, crop, enlarge, raster, type Box, type Raster } from '../../kit/raster.ts';
import { SOURCE, filed } from '../../kit/record.ts';
import { NAMED } from '../../people/cast/cast-town.ts';
import { dressed } from '../../people/worn/dress.ts';
import { figure } from '../../people/figure.ts';
import type { Look } from '../../people/look.ts';
import { STAND, type Pose } from '../../people/pose.ts';
import { DISTRICT_PROPS } from '../../places/districts.ts';
import { FLOORS, sunlit, TERRAIN } from '../../places/ground.ts';
import { HUB, blockade, freeRoad, stairsDown } from '../../places/hub.ts';
import { QUARTERS } from '../../places/quarters.ts';
import { drawQuarter, skyline } from '../../places/quarters/quarter.ts';
import { type Site, TILE } from '../../places/site.ts';
import { STORY_HOUSES } from '../../places/story-houses.ts';

/** All scenery of the districts of level 11 to 20, and the generated table of it. */

const DRAFT = 'expansion-11-20-buildings-draft';
const PROPS = 'expansion-11-20-props-draft';
const PORT = 'expansion-port-rework-draft';
const BANGPHLAT = 'expansion-bangphlat-draft';

/** Files whose name carries a revision. */
const REVISED: Record<string, string> = {
  'donmueang-hangar': '-r2',
  'rangsit-mall': '-r2',
  'bangkhen-dorm': '-r2',
  'pathumthani-industrial-office': '-clean',
  'nonthaburi-metro-station': '-r5',
  'nonthaburi-court': '-r2',
  'latkrabang-overpass-pier': '-r2',
  'nonthaburi-metro-skywalk': '-clean',
  'port-crane-control': '-r2',
  'bangphlat-service-generator': '-clean',
  'bangphlat-service-route': '-clean',
  'bangphlat-service-ammoShop': '-r2',
  'bangphlat-service-crafting': '-r2',
  'bangphlat-service-salvage': '-r2',
  'bangphlat-service-clinic': '-r2',
  'bangphlat-service-inn': '-r2',
  'bangkoknoi-shophouses': '-r1',
};

/**
 * Names that go to the props folder instead of the buildings folder. The set is asked last in
 * buildingPath, so it has no effect on names with one of the prefixes tested there.
 */
const LOOSE = new Set([
  'latkrabang-cargo-stack',
  'latkrabang-overpass-pier',
  'bangkhen-stadium-bleachers',
  'bangkhen-campus-board',
  'donmueang-runway-beacon',
  'donmueang-baggage-cart',
  'rangsit-canal-footbridge',
  'rangsit-bus-shelter',
  'pathumthani-levee-pump',
  'pathumthani-chemical-tank',
  'nonthaburi-metro-skywalk',
  'nonthaburi-civic-fountain',
]);

/**
 * Derives the file from the name's prefix and its revision: 'donmueang-hangar' is in neither a
 * prefixed group nor LOOSE, so it becomes
 * 'expansion-11-20-buildings-draft/donmueang-hangar-r2.png'.
 */
function buildingPath(name: string): string {
  const file = `${name}${REVISED[name] ?? ''}.png`;
  // This folder's files go without the prefix, so 'bangkoknoi-shophouses' ends in
  // 'shophouses-r1.png'. The revision is looked up by the full name before the cut.
  if (name.startsWith('bangkoknoi-')) return `expansion-bangkoknoi-draft/${file.slice('bangkoknoi-'.length)}`;
  // Must come before the test for 'bangphlat-', which matches these names too and would send them
  // to the buildings folder.
  if (name.startsWith('bangphlat-service-')) return `${BANGPHLAT}/services/${file}`;
  if (name.startsWith('bangphlat-')) return `${BANGPHLAT}/buildings/${file}`;
  if (name.startsWith('port-')) return `${PORT}/${file}`;
  return `${LOOSE.has(name) ? PROPS : DRAFT}/${file}`;
}

/**
 * A part of a canvas in pixels, counted from the upper left corner. The lower edge is top +
 * height, which is where fitted puts a picture's foot.
 */
type Crop = [left: number, top: number, width: number, height: number];

/** Houses that keep their position on the canvas, as story doors are placed on the drawn ones. */
const FIXED: Record<string, Crop> = {
  'latkrabang-cargo-office': [40, 6, 180, 239],
  'bangkhen-canteen': [26, 36, 202, 187],
  'donmueang-ground-ops': [27, 25, 199, 203],
  'rangsit-canal-shophouse': [37, 4, 181, 247],
  'pathumthani-industrial-office': [35, 13, 215, 227],
};

/**
 * The part of a 192 by 192 canvas that a standing person fills. An id must also be a key of NAMED,
 * since the person's look is taken from there.
 */
const STILLS: Record<string, Crop> = {
  'npc-bangphlat-nida': [70, 8, 53, 176],
  'npc-bangphlat-tee': [67, 19, 57, 165],
  'npc-bangphlat-fon': [66, 14, 60, 170],
  'npc-bangphlat-kit': [67, 16, 58, 168],
  'npc-bangphlat-maeoy': [64, 12, 64, 171],
  'npc-bangphlat-pat': [67, 14, 59, 170],
  'npc-bangphlat-mook': [66, 9, 60, 175],
  'npc-bangphlat-doctor': [65, 14, 61, 170],
  'npc-bangphlat-watch': [62, 16, 68, 168],
  'npc-bangphlat-bank': [67, 14, 58, 169],
  'npc-bangphlat-market': [61, 12, 70, 171],
  'npc-bangphlat-salvage': [38, 13, 136, 171],
  'npc-port-prou': [67, 15, 58, 169],
  'npc-port-guard': [66, 13, 60, 171],
};

const SERVICE_STILLS: Record<string, string> = {
  'npc-bangphlat-maeoy': 'food',
  'npc-bangphlat-bank': 'bank',
  'npc-bangphlat-market': 'market',
  'npc-bangphlat-salvage': 'salvage',
};

/**
 * Picks the folder by id: port people first, then those with an entry in SERVICE_STILLS, then the
 * rest. So 'npc-bangphlat-bank' gives 'bangphlat-services-v1/bank.png'.
 */
function stillPath(id: string): string {
  if (id.startsWith('npc-port-')) return `expansion-route-draft/npc/${id}/aligned.png`;
  return SERVICE_STILLS[id] ? `bangphlat-services-v1/${SERVICE_STILLS[id]}.png` : `${BANGPHLAT}/npcs/${id}/aligned.png`;
}

/** Fits a picture into a fixed part of its canvas, its foot on the part's lower edge. */
function fitted(picture: Raster, [left, top, width, height]: Crop, canvasWidth: number, canvasHeight: number): Raster {
  // Empty margins are cut off first; otherwise they would count as part of the picture and lift
  // its foot off the lower edge.
  const box: Box = bounds(picture);
  const shown = crop(picture, box);
  const canvas = raster(canvasWidth, canvasHeight);
  // With the part [66, 13, 60, 171] and a drawn picture of 50 by 170, the picture goes to x = 66 +
  // 5 = 71 and y = 13 + 171 - 170 = 14. Nothing is scaled here, so a picture larger than its part
  // sticks out at the top and at the sides.
  blit(canvas, shown, left + Math.round((width - shown.width) / 2), top + height - shown.height);
  return canvas;
}

/** Draws a person as tall as the frame. If it is too narrow, shoulders and limbs become slimmer. */
function still(look: Look, [, , width, height]: Crop): Raster {
  // Draws at half size and doubles the pixels. Heights and widths are measured after that, so they
  // compare directly with the frame.
  const tall = (build: Look['build'], size: number): Raster => {
    const picture = figure({ ...look, build }, AT_EASE, 'south', size).develop();
    return enlarge(crop(picture, bounds(picture)), 2);
  };
  // A local copy of the build. The loop replaces it with a new object instead of changing it, so
  // the look that was passed in stays as it is.
  let { build } = look;
  let size = 0.9;
  // Height is settled before width, because a change of size alters both. A round corrects one of
  // the two and draws again; the limit of twelve rounds ends the search if the two corrections
  // keep undoing each other.
  for (let tries = 0; tries < 12; tries++) {
    const picture = tall(build, size);
    // Two pixels of difference are accepted, as the doubled picture can't hit each height exactly.
    // If 176 is wanted and 160 was drawn, size goes from 0.9 to 0.9 * 176 / 160 = 0.99.
    if (Math.abs(picture.height - height) > 2) size *= height / picture.height;
    else if (picture.width > width) build = { ...build, shoulders: build.shoulders * 0.95, limbs: build.limbs * 0.98 };
    else return picture;
  }
  // Reached when no round fitted. The last values are drawn without another check, so the result
  // may still miss the frame a little.
  return tall(build, size);
}

/**
 * The standing pose with slightly bent arms that differ a little in swing. It is declared below
 * still, which works because still doesn't run before the module has loaded.
 */
const AT_EASE: Pose = {
  ...STAND,
  arms: [
    { swing: 0.1, bend: 0.2, spread: -0.04 },
    { swing: 0.04, bend: 0.2, spread: -0.04 },
  ],
};

const house = (site: Site): Raster => site.finish().picture;

/**
 * One entry of ART: draws its picture, files it through the output and returns the record.
 */
type Draw = (out: Output) => FrameRecord;
/**
 * For ground textures. The record is marked as square, in contrast to pictures of a site, which
 * are drawn in the game's view already.
 */
const square =
  (path: string, picture: () => Raster): Draw =>
  (out) =>
    filed(out, path, picture(), { projection: 'square' });
/**
 * Files a site's picture at its own size, with nothing added to the record.
 */
const sprite =
  (path: string, site: () => Site): Draw =>
  (out) =>
    filed(out, path, house(site()));
/** Size of the solid part of things on whose footprint people can stand as well, such as under a roof. */
const SOLID: Record<string, readonly [w: number, d: number]> = {
  'latkrabang-cargo-stack': [76, 74],
  'latkrabang-overpass-pier': [86, 50],
  'bangkhen-campus-board': [64, 21],
  'rangsit-bus-shelter': [94, 14],
  'bangkoknoi-quay': [76, 20],
};

/** Draws an obstacle; its record has the ground that it covers, in tiles from the point at which it is drawn. */
const grounded =
  (name: string, site: () => Site): Draw =>
  (out) => {
    // The site is kept in a variable because both its footprint and its finished picture are
    // needed from the same build.
    const built = site();
    const { footprint } = built;
    const { picture, at } = built.finish();
    const [w, d] = footprint;
    // Distance from the picture's bottom edge up to the middle of the footprint, in tiles.
    const up = (picture.height - at([w / 2, d / 2, 0])[1]) / TILE;
    // Gives four numbers: start and end along the first axis, then start and end along the second.
    // With a footprint 4 tiles long and up at 1.5, an axis runs from -1.5 - 2 = -3.5 to 0.5.
    const ground = footprint.flatMap((long, way) => {
      const from = -up - long / 2 / TILE;
      // A size in SOLID moves the end and leaves the start where it is. If 1 of those 4 tiles is
      // solid, the range becomes -3.5 to -2.5.
      return [from, from + (SOLID[name]?.[way] ?? long) / TILE];
    });
    return filed(out, buildingPath(name), picture, { ground: ground.map((tiles) => Math.round(tiles * 100) / 100) });
  };
/**
 * Puts a picture in a fixed area of a canvas, 256 by 256 unless told otherwise. The file keeps the
 * whole canvas and the record names the area as its crop, so both must come from the same numbers.
 */
const placed =
  (path: string, picture: () => Raster, area: Crop, size: readonly [number, number] = [256, 256]): Draw =>
  (out) =>
    filed(out, path, fitted(picture(), area, ...size), { crop: area });

/** A house with several looks has a picture for each; the first one goes by its plain name. */
const eachLook = (name: string, looks: number, draw: (path: string, look: number) => Draw): [string, Draw][] =>
  Array.from({ length: looks }, (_, look) => {
    // Look 0 is the falsy case below and keeps the plain key and file name. Look 1 gets the key
    // 'building.<name>~1' and a file ending in '-look1.png'.
    const path = buildingPath(name);
    return look
      ? [`building.${name}~${look}`, draw(path.replace('.png', `-look${look}.png`), look)]
      : [`building.${name}`, draw(path, look)];
  });
/**
 * Relies on the tilde that eachLook puts into a key, so no other key in ART may contain one.
 */
const isLook = (key: string): boolean => key.includes('~');

/**
 * Entries for ART from four tables. A new story house needs an area in FIXED as well, because
 * fitted can't work without one. 'lift-wall' and 'stairs-up' are left out here since ART draws
 * them under 'expansion.' keys on fixed areas.
 */
const buildings = [
  ...Object.entries(QUARTERS).flatMap(([name, quarter]) =>
    eachLook(name, quarter.looks ?? 1, (path, look) => (out) => {
      // The picture is drawn first because the skyline in its record is measured from the finished
      // picture.
      const picture = drawQuarter(quarter, look);
      return filed(out, path, picture, { skyline: skyline(picture) });
    }),
  ),
  ...Object.entries(STORY_HOUSES).flatMap(([name, { looks, build }]) =>
    eachLook(name, looks, (path, look) => placed(path, () => house(build(look)), FIXED[name]!)),
  ),
  ...Object.entries(DISTRICT_PROPS).map(([name, site]): [string, Draw] => [`building.${name}`, grounded(name, site)]),
  ...Object.entries(HUB)
    .filter(([name]) => name !== 'lift-wall' && name !== 'stairs-up')
    .map(([name, site]): [string, Draw] => [`building.${name}`, sprite(buildingPath(name), site)]),
];

/**
 * Later entries replace earlier ones with the same key, so keys must be unique across the tables.
 * Terrain is passed through sunlit and indoor floors are not. Floor keys keep the id as it is,
 * while the file name has capitals for two of them: 'expansion.floor-b1' is stored as
 * 'floor-B1-clean.png'.
 */
const ART: Record<string, Draw> = {
  ...Object.fromEntries(buildings),
  'building.port-latkrabang-blockade-closed': placed(
    'expansion-route-draft/port-latkrabang-blockade-closed-r5.png',
    () => house(blockade(0, 0.5)),
    [29, 6, 176, 184],
  ),
  'building.port-latkrabang-blockade-open': placed(
    'expansion-route-draft/port-latkrabang-blockade-open-r5.png',
    () => house(freeRoad()),
    [0, 32, 256, 135],
  ),
  ...Object.fromEntries(
    Object.entries(TERRAIN).map(([name, ground]) => [
      `expansion.terrain.${name}`,
      square(
        `expansion-surface-textures-v1/aseprite/${name}${name.startsWith('bangkoknoi') || name === 'water-river' ? '-r2' : ''}.png`,
        () => sunlit(ground()),
      ),
    ]),
  ),
  ...Object.fromEntries(
    Object.entries(FLOORS).map(([id, floor]) => [
      `expansion.floor-${id}`,
      square(`${BANGPHLAT}/floors/floor-${id === 'b1' ? 'B1' : id === 'g' ? 'G' : id}-clean.png`, floor),
    ]),
  ),
  ...Object.fromEntries(
    Object.entries(STILLS).map(([id, area]) => [
      `expansion.npc.${id}`,
      placed(stillPath(id), () => still(dressed(NAMED[id]!), area), area, [192, 192]),
    ]),
  ),
  'expansion.lift-wall': placed(
    `${BANGPHLAT}/elevator/wall-entrance.png`,
    () => house(HUB['lift-wall']!()),
    [61, 9, 146, 207],
  ),
  'expansion.stairs-up': placed(`${BANGPHLAT}/stairs/up-r1.png`, () => house(HUB['stairs-up']!()), [38, 28, 180, 200]),
  'expansion.stairs-down': placed(
    'bangphlat-interior-v2/stairs-down.png',
    () => enlarge(house(stairsDown(of.concrete, of.teal)), 5),
    [0, 85, 1222, 1169],
    [1254, 1254],
  ),
  'expansion.stairs-down-floor': placed(
    'bangphlat-interior-v3/stairs-down-floor.png',
    () => enlarge(house(stairsDown(of.wood, of.amber)), 5),
    [0, 23, 1203, 1213],
    [1254, 1254],
  ),
};

const CRANE_STEPS = 16;

/**
 * The crane is not in ART, so its key is added to the parts by hand and draw handles it apart.
 */
export default family<FrameRecord | FrameRecord[]>({
  parts: [...Object.keys(ART), 'crane'],
  draw(key, out) {
    if (key !== 'crane') return ART[key]!(out);
    return Array.from({ length: CRANE_STEPS }, (_, i) => {
      // Dividing by 15 and not 16 makes the movement run from exactly 0 in the first frame to
      // exactly 1 in the last.
      const { picture, at } = blockade(i / (CRANE_STEPS - 1)).finish();
      const canvas = raster(498, 400);
      // Holds the same point of the site at column 249, the middle of the canvas, and the
      // picture's foot on the lower edge. The frames may differ in size, and without this the
      // crane would jump as it moves.
      const [x] = at([125, 125, 0]);
      blit(canvas, picture, 249 - x, 400 - picture.height);
      return filed(out, `crane-native-v2/${i}.png`, canvas);
    });
  },
  bind(drawn, out) {
    // Takes the crane's list away from the single records, which would otherwise end up in
    // SCENE_ART.
    const { crane, ...art } = drawn;
    out.json('crane-native-v2/catalog.json', { reviewed: true, provider: ART_PROVIDER, source: SOURCE, frames: crane });
    const rows = (wanted: (key: string) => boolean): object =>
      Object.fromEntries(Object.entries(art).filter(([key]) => wanted(key)));
    out.module(
      'client/scenes/districts/expansion-scene-art.gen.ts',
      'SCENE_ART',
      rows((key) => !isLook(key)),
    );
    // The further looks have a module of their own; the first look is in SCENE_ART under the plain
    // key.
    out.module('client/scenes/districts/house-looks.gen.ts', 'HOUSE_LOOKS', rows(isLook));
  },
});

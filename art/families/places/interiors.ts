/*
 * Draws rooms, their furniture and their floors, and writes a catalogue for each of three
 * renovation folders. A part is named 'folder/name', which is also its file path without the
 * ending, and draw uses the two halves to find what to draw. The inn's room also returns the
 * positions of its corners, which bind puts into the catalogue next to the pictures. The
 * headquarters has no folder in its part name and so appears in no catalogue.
 */
import { ART_PROVIDER, type FrameRecord } from '../../../client/renderer/art-formats.ts';
import { family, type Output } from '../../kit/output.ts';
import { blit, raster, type Raster } from '../../kit/raster.ts';
import { SOURCE, filed } from '../../kit/record.ts';
import { CLINIC_TILE, boards, cracks, paving, mark } from '../../places/ground.ts';
import { HOUSES } from '../../places/houses.ts';
import { PROPS } from '../../places/props.ts';
import {
  CLINIC_FURNITURE,
  INN,
  INN_FURNITURE,
  WORKSHOP_FURNITURE,
  bed,
  headquartersRoom,
  innRoom,
  rug,
  stool,
} from '../../places/rooms.ts';
import type { Site } from '../../places/site.ts';

/** Rooms and what stands in them. Folder, then name, then how it is drawn. */
const SITES: Record<string, Record<string, () => Site>> = {
  'inn-renovation-v1': { ...INN_FURNITURE, exterior: HOUSES['building.heritage-inn']! },
  'workshop-renovation-v1': { ...WORKSHOP_FURNITURE, lantern: PROPS['workshop.lantern']! },
  'pharmacy-clinic-v1': CLINIC_FURNITURE,
};

/** Position in the bed's picture at which the game draws a lantern. */
const LANTERN = [40, 176] as const;

/**
 * The rug is built as a site, so it comes out in the game's view and, unlike the other floors, is
 * not recorded as square.
 */
const inlay = (): Raster => rug().finish().picture;

/**
 * Floors by folder and name, in the same shape as SITES, so that one loop can list the parts of
 * both tables.
 */
const FLOORS: Record<string, Record<string, () => Raster>> = {
  'workshop-renovation-v1': {
    'forge-stone': () =>
      cracks(paving(128, 'forge', [0x42434b, 0x50515a, 0x60616a], 0x2f3037, 32, 16), 'fs', 6, 0x2a2b32),
    'repair-wood': () => boards(128, 'repair', [0x6b4a33, 0x7c583d, 0x8e694a], 0x4a3324, 8),
    'salvage-metal': () =>
      mark(paving(128, 'salvage', [0x4f5a60, 0x5d686f, 0x6c777e], 0x3a4349, 32, 32, false), 6, 6, 4, 4, 0x8b969c, 0),
    'floor-inlay': inlay,
  },
  'pharmacy-clinic-v1': {
    'care-lino': () => paving(128, 'lino', [0x8fb3a4, 0x9dc0b0, 0xabcdbd], 0x86a99a, 64, 64, false),
    'clinic-tile': CLINIC_TILE,
  },
};

type Points = Record<string, readonly [number, number]>;
interface Made {
  record: FrameRecord;
  points?: Points;
}

const key = (folder: string, name: string): string => `${folder}/${name}`;

export default family<Made>({
  parts: [
    ...[SITES, FLOORS].flatMap((table) =>
      Object.entries(table).flatMap(([folder, names]) => Object.keys(names).map((name) => key(folder, name))),
    ),
    'inn-renovation-v1/room',
    'inn-renovation-v1/bed',
    'headquarters',
  ],
  draw(part, out) {
    const [folder, name] = part.split('/') as [string, string];
    // Must come before the tests on name: this part has no slash, so its name is undefined.
    if (part === 'headquarters') return headquarters(out);
    if (name === 'room') {
      const { picture, at } = innRoom().finish();
      const { w, d, h } = INN;
      // Corners in pixels of the room's picture, for the catalogue's roomGeometry. They come from
      // the same finish() as the picture; points from another build would not be sure to match it.
      const points: Points = {
        back: at([0, 0, 0]),
        right: at([w, 0, 0]),
        bottom: at([w, d, 0]),
        left: at([0, d, 0]),
        top: at([0, 0, h]),
        upperLeft: at([0, d, h]),
        upperRight: at([w, 0, h]),
      };
      return { record: filed(out, `${part}.png`, picture), points };
    }
    // Floors are looked up before furniture, so a floor wins over a site with the same folder and
    // name. The inn folder has no floors, hence the optional access.
    const floor = FLOORS[folder]?.[name];
    if (floor)
      return { record: filed(out, `${part}.png`, floor(), name === 'floor-inlay' ? {} : { projection: 'square' }) };
    if (name === 'bed') {
      /** One picture serves the inn and the rest rooms of the hub. */
      const { picture } = bed().finish();
      const canvas = raster(256, 256);
      // Centres the bed in the 224 pixels from column 16 and puts its foot on row 238, the lower
      // edge of the crop recorded below (18 + 220). A bed of 200 by 180 goes to (28, 58).
      blit(canvas, picture, 16 + Math.round((224 - picture.width) / 2), 238 - picture.height);
      const table = stool().finish();
      // The point on the stool that has to lie under the lantern. Subtracting it from LANTERN puts
      // exactly that point at (40, 176).
      const [x, y] = table.at([12, 12, 16]);
      blit(canvas, table.picture, LANTERN[0] - x, LANTERN[1] - y);
      // The crop is the area in which the bed was centred, so a change to one needs the same
      // change to the other.
      return { record: filed(out, `${part}.png`, canvas, { crop: [16, 18, 224, 220] }) };
    }
    return { record: filed(out, `${part}.png`, SITES[folder]![name]!().finish().picture) };
  },
  bind(made, out) {
    const flags = { reviewed: true, productionApproved: true, provider: ART_PROVIDER, source: SOURCE };
    // Selects the parts of a folder and cuts the folder off, so 'inn-renovation-v1/bed' is listed
    // as 'bed'.
    const images = (folder: string): Record<string, FrameRecord> =>
      Object.fromEntries(
        Object.entries(made)
          .filter(([part]) => part.startsWith(`${folder}/`))
          .map(([part, { record }]) => [part.slice(folder.length + 1), record]),
      );
    // Written apart from the other two folders because it alone carries the room's geometry.
    out.json('inn-renovation-v1/catalog.json', {
      ...flags,
      images: images('inn-renovation-v1'),
      roomGeometry: made['inn-renovation-v1/room']!.points,
    });
    for (const folder of ['workshop-renovation-v1', 'pharmacy-clinic-v1'])
      out.json(`${folder}/catalog.json`, { ...flags, images: images(folder) });
    // The same record goes into the inn's catalogue and this module, so both point to one file.
    const restBed = made['inn-renovation-v1/bed']!.record;
    out.module('client/scenes/rooms/rest-bed-art.gen.ts', 'REST_BED_ART', { 'expansion.rest-bed': restBed });
  },
});

/** The game puts the pixel at (256, 230) on the map's corner, so the corner of the floor is drawn there. */
function headquarters(out: Output): Made {
  const { picture, at } = headquartersRoom().finish();
  const canvas = raster(512, 512);
  const [x, y] = at([0, 0, 0]);
  // If the floor's corner is at (200, 90) in the room's picture, the picture goes to (56, 140),
  // which brings the corner to (256, 230).
  blit(canvas, picture, 256 - x, 230 - y);
  return { record: filed(out, 'warehouse-hq/room.png', canvas) };
}

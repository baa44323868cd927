import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { COMMON_WEAPONS } from '../../../shared/items/held-things.ts';
import { COMMON_THINGS } from '../../../shared/items/worn-things.ts';
import { family, type Filed, type Output } from '../../kit/output.ts';
import { filed } from '../../kit/record.ts';
import { alphaAt, colorAt, type Raster } from '../../kit/raster.ts';
import { draw } from '../../icons/draw.ts';
import {
  ADVANCED_ENHANCEMENT,
  BATTERIES,
  BLOSSOM,
  DRINKS,
  ENHANCEMENT,
  FISH,
  HOME,
  OTHERS,
  OUTER_ARMS,
  OUTER_EXTRAS,
  OUTER_FINDS,
  REDRAWN,
  REPAIRED,
  SETS,
  TICKETS,
  TROPHIES,
  type Make,
} from '../../icons/items.ts';
import { POUCHES, pouch } from '../../icons/pouches.ts';
import { DIRECTIONS } from '../../people/skeleton.ts';
import { ITEM_IDS } from '../../tables.ts';

/** Addresses of pictures by item. */
type Icons = Record<string, string>;

/** File names stay the same when their content changes, so the address contains a digest. */
const tagged = ({ path, sha256 }: Filed): string => `${path}?v=${sha256.slice(0, 12)}`;
const digested = ({ path, sha256 }: Filed): string => `${path}?sha256=${sha256}`;
const plain = ({ path }: Filed): string => path;

function all(
  out: Output,
  makes: Record<string, Make>,
  place: (id: string) => string,
  address: (file: Filed) => string,
): Icons {
  return Object.fromEntries(
    Object.entries(makes).map(([id, make]) => [id, address(out.picture(`${place(id)}.png`, draw(make)))]),
  );
}

/** The same picture as a vector image: runs of equal pixels become rectangles. */
function vector(picture: Raster): string {
  const runs: string[] = [];
  for (let y = 0; y < picture.height; y += 2)
    for (let x = 0; x < picture.width;) {
      const [from, color, seen] = [x, colorAt(picture, x, y), alphaAt(picture, x, y)];
      while (x < picture.width && colorAt(picture, x, y) === color && alphaAt(picture, x, y) === seen) x += 2;
      if (seen)
        runs.push(`<path fill="#${color.toString(16).padStart(6, '0')}" d="M${from} ${y}h${x - from}v2H${from}z"/>`);
    }
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${picture.width}" height="${picture.height}" viewBox="0 0 ${picture.width} ${picture.height}" shape-rendering="crispEdges">${runs.join('')}</svg>`;
}

const REWORKED = 'expansion-equipment-rework-v2';
/** Weapons whose pictures have a later revision in their path than the others. */
const THIRD = new Set(['weapon-campusKnuckle', 'weapon-campusPole']);
const SECOND = new Set(
  'weapon-campusKnuckle weapon-canalSickle weapon-hangarLance weapon-riverGlaive weapon-railHalberd mat-forkliftOperator-common mat-baggageHandler-rare mat-mallCashier-common'.split(
    ' ',
  ),
);
const PART_FILES: Record<string, string> = {
  head: 'helmet',
  armor: 'torso',
  hands: 'lh',
  arms: 'lf',
  belt: 'belt',
  feet: 'lp',
  bag: 'bag',
};

const SETS_MADE: Record<string, Make> = Object.fromEntries(
  Object.entries(SETS).flatMap(([set, pieces]) =>
    Object.entries(pieces).map(([slot, make]) => [`gear-${set}-${slot}`, make] as const),
  ),
);

function setFile(id: string): string {
  const [, set, slot] = id.split('-') as [string, string, string];
  return slot === 'pants' ? `${REWORKED}/icons/${id}` : `${REWORKED}/parts/${set}/male-02/south/${PART_FILES[slot]}`;
}

/** Rows of things to wear or hold, which contain their icons. */
const GEAR: Readonly<Record<string, { slot?: string; icon: Make }>> = { ...COMMON_THINGS, ...COMMON_WEAPONS };
const gearIcons = (passes: (id: string) => boolean): Record<string, Make> =>
  Object.fromEntries(
    Object.entries(GEAR)
      .filter(([id]) => passes(id))
      .map(([id, { icon }]) => [id, icon]),
  );

const isTrousers = (id: string): boolean => GEAR[id]!.slot === 'pants';
const REDRAWN_ARMS = ['nailedBat', 'restoredBaton', 'reinforcedCrowbar'];
const CLUB = 'khomFaek';
const isOrdinary = (id: string): boolean => !isTrousers(id) && !REDRAWN_ARMS.includes(id) && id !== CLUB;

const PARTS: Record<string, (out: Output) => Icons> = {
  home: (out) => ({
    ...all(out, { ...HOME, ...gearIcons(isOrdinary) }, (id) => `item-icons-v1/${id}`, tagged),
    ...all(
      out,
      { ...REDRAWN, ...gearIcons((id) => REDRAWN_ARMS.includes(id)) },
      (id) => `item-icons-v1/revisions/${id}-r${id === 'reinforcedCrowbar' ? 3 : 2}`,
      tagged,
    ),
    ...all(out, TROPHIES, (id) => `zombies-v5/items/${id}`, tagged),
    ...all(out, ENHANCEMENT, (id) => `enhancement-v1/${id}`, tagged),
    ...all(out, ADVANCED_ENHANCEMENT, (id) => `enhancement-v2/${id}`, tagged),
    ...all(out, TICKETS, (id) => `duke-shop-v1/${id}`, tagged),
    ...all(out, { horsePill: OTHERS.horsePill }, () => 'pharmacy-may-v1/horse-pill', plain),
  }),

  outer(out) {
    const folder = (id: string): string => {
      const place = REPAIRED.has(id)
        ? 'expansion-item-repairs-v1'
        : id.startsWith('weapon-')
          ? 'expansion-11-20-weapons-draft'
          : 'expansion-items-v1';
      return `${place}/${id}${SECOND.has(id) ? '-r2' : ''}`;
    };
    all(out, { ...SETS_MADE, ...OUTER_ARMS, ...OUTER_EXTRAS }, folder, tagged);
    return {
      ...all(out, OUTER_FINDS, folder, tagged),
      ...all(out, OUTER_ARMS, (id) => `${REWORKED}/weapons/${id}/prop-r${THIRD.has(id) ? 3 : 2}/original`, plain),
      ...all(out, OUTER_EXTRAS, (id) => `${REWORKED}/extras/${id}/prop-r1/original`, plain),
      ...Object.fromEntries(
        Object.entries(SETS_MADE).flatMap(([id, make]) =>
          Object.entries(all(out, { [id]: make }, setFile, id.endsWith('pants') ? plain : tagged)),
        ),
      ),
    };
  },

  rest(out) {
    const pouches = Object.fromEntries(
      Object.keys(POUCHES).map((id) => [
        id,
        Object.fromEntries(
          DIRECTIONS.map((direction) => [
            direction,
            {
              ...filed(out, `gold-pouches-v1/${id}/${direction}.png`, pouch(id, direction)),
              pivot: [32, 32],
              size: [64, 64],
            },
          ]),
        ),
      ]),
    );
    out.json('gold-pouches-v1/catalog.json', {
      items: Object.fromEntries(Object.entries(pouches).map(([id, rotations]) => [id, { rotations }])),
    });
    out.picture('mastery-potion-pixellab-v1/buff.png', draw(['vial', 'violet', 'amber']));
    return {
      ...Object.fromEntries(
        Object.entries(BLOSSOM).map(([id, [folder, ...make]]) => [
          id,
          digested(out.picture(`${folder}/${id}.png`, draw(make))),
        ]),
      ),
      ...all(out, gearIcons(isTrousers), (id) => `player-pants-v1/icons/${id}`, plain),
      ...all(out, BATTERIES, (id) => `vehicle-90cc-v1/batteries/${id}`, plain),
      ...all(out, DRINKS, (id) => `energy-drinks-v2/${id}-equal`, plain),
      ...all(out, FISH, (id) => `fishing-fish-v3/${id}`, plain),
      fishingRod: plain(out.file('fishing-v1/fishingRod.svg', vector(draw(OTHERS.fishingRod)))),
      fishingBait: plain(out.file('fishing-v1/fishingBait.svg', vector(draw(OTHERS.fishingBait)))),
      [CLUB]: plain(out.picture('courage-yard-v1/weapon.png', draw(GEAR[CLUB]!.icon))),
      masteryPotionBasic: plain(out.picture('mastery-potion-pixellab-v1/item.png', draw(OTHERS.masteryPotionBasic))),
      ...Object.fromEntries(Object.keys(POUCHES).map((id) => [id, `/assets/gold-pouches-v1/${id}/south-east.png`])),
    };
  },
};

/** Writes the lists for the review page: the digests of the current pictures, and of those that were reviewed. */
function listForReview(out: Output, icons: Icons): void {
  const images = Object.fromEntries(
    Object.entries(icons).map(([id, address]) => {
      const path = address.split('?')[0]!;
      const bytes = readFileSync(join(out.folder, path.replace('/assets/', '')));
      return [id, { path, sha256: createHash('sha256').update(bytes).digest('hex') }];
    }),
  );
  out.json('item-icons-v1/catalog.json', { images });
  out.json('item-icons-v1/reviews.json', images);
}

export default family<Icons>({
  parts: Object.keys(PARTS),
  draw: (part, out) => PARTS[part]!(out),
  bind(made, out) {
    const icons: Icons = Object.assign({}, ...Object.values(made));
    const missing = ITEM_IDS.filter((id) => !icons[id]);
    if (missing.length) throw new Error(`No icon in art/icons/items.ts: ${missing.join(', ')}`);
    listForReview(out, icons);
    out.module('client/icons/item-icon-catalog.gen.ts', 'ITEM_ICON_PATHS', icons, 'Record<string, string>');
  },
});

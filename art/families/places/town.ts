/*
 * Draws walls, vehicles, stalls and furniture of the town and the people who work there, one part
 * at a time, and then writes catalogues that group the results by folder. draw chooses its route
 * by the table that holds the part's name: KEEPERS leads to a skin, PICTURES to a picture on a
 * fixed canvas, SITES to a picture with a pivot, and the remaining names have branches of their
 * own. bind finds results by the same names, so a renamed key must be changed in both places.
 * Portraits and talking pictures of keepers are written to their paths without coming back in the
 * result.
 */
import { ART_PROVIDER, type Box, type FrameRecord, type SkinRecord } from '../../../client/renderer/art-formats.ts';
import { NEWS_VAN } from '../../../shared/town/town-news.ts';
import { family, type Filed, type Output } from '../../kit/output.ts';
import { light, of } from '../../kit/palette.ts';
import { blit, bounds, raster, type Raster } from '../../kit/raster.ts';
import { SOURCE, filed } from '../../kit/record.ts';
import type { Stage } from '../../kit/solid.ts';
import { NAMED, TOWNSPEOPLE } from '../../people/cast/cast-town.ts';
import { dressed, type Dress } from '../../people/worn/dress.ts';
import { FRAME, figure } from '../../people/figure.ts';
import { chat, work, type Pose } from '../../people/pose.ts';
import { Reel } from '../../people/doings/reel.ts';
import { tiedMan } from '../../people/cast/tied-man.ts';
import { personSkin, portrait, talking, type Extras } from '../../people/cast/townsfolk.ts';
import { corrugated } from '../../places/facade.ts';
import { HOUSES } from '../../places/houses.ts';
import { Panel } from '../../places/panel.ts';
import { slanted } from '../../places/slant.ts';
import { HQ_FURNITURE_ART, PET_FURNITURE, rug } from '../../places/rooms.ts';
import { Site } from '../../places/site.ts';
import { WOK, kapraoStall } from '../../places/stalls.ts';
import { SUPPLY_TRUCK, newsVan } from '../../places/vehicles.ts';

/** Walls, camp and vehicles of the town, with some points at fixed positions that the game relies on. */

/** Places a picture so that one of its points falls on a given pixel of the canvas. */
function pinned(
  site: Site,
  point: readonly [number, number, number],
  to: readonly [number, number],
  width: number,
  height: number,
): Raster {
  const { picture, at } = site.finish();
  const [x, y] = at(point);
  const canvas = raster(width, height);
  // Shifts the whole picture: if the point lies at pixel (60, 200) and must be at (82, 145), the
  // picture moves by 22 and -55.
  blit(canvas, picture, to[0] - x, to[1] - y);
  return canvas;
}

function townWall(width: number): Panel {
  const wall = corrugated(width, 112, of.denim, 0.7, width);
  // Heights count up from the ground, so rows 0 to 21 are the concrete foot and 104 to 111 the top
  // edge.
  wall.rect(0, 0, width, 22, of.concrete).shade(0, 21, width, 1, 1);
  // Posts stand every 40 columns from 6, so a wall of 212 has six and one of 204 has five. The
  // rail comes later and crosses in front.
  for (let u = 6; u < width; u += 40) wall.rect(u, 0, 5, 112, of.iron).rect(u, 0, 1, 112, of.iron, 1);
  wall.rect(0, 104, width, 8, of.umber).rect(0, 60, width, 3, of.iron);
  // The sign spans columns 70 to 115 and covers the post at 86, so it has to come after the posts.
  wall
    .rect(70, 70, 46, 22, of.amber, 0)
    .frame(70, 70, 46, 22, of.umber)
    .rect(78, 78, 30, 2, of.umber)
    .rect(78, 83, 22, 2, of.umber);
  return wall;
}

/** The wall beside the pond: bars on a low foot. */
function barredWall(width: number): Panel {
  const wall = new Panel(width, 112, of.iron);
  // Clears seven of every nine columns above the foot, which leaves bars two wide. Rails and posts
  // must come afterwards, or this would cut through them.
  for (let u = 0; u < width; u++) if (u % 9 > 1) wall.rect(u, 22, 1, 90, undefined);
  wall.rect(0, 0, width, 22, of.concrete).shade(0, 21, width, 1, 1);
  wall.rect(0, 62, width, 3, of.iron, -1).rect(0, 102, width, 4, of.umber);
  for (let u = 6; u < width; u += 40) wall.rect(u, 0, 5, 112, of.iron).rect(u, 0, 1, 112, of.iron, 1);
  return wall;
}

function campFence(width: number): Panel {
  const fence = corrugated(width, 96, of.wood, 0, 2);
  for (let u = 0; u < width; u++) {
    const board = Math.floor(u / 12);
    // Cuts the tops to uneven heights from 74 to 86: boards 0, 1, 2 and 3 end at 74, 81, 75 and
    // 82. Clearing 40 rows reaches past the top of the panel at 96 even for the lowest cut.
    fence.rect(u, 74 + ((board * 7) % 13), 1, 40, undefined);
    // The last column of each board becomes a gap over the full height; the two rails are painted
    // afterwards so that they bridge the gaps.
    if (u % 12 === 11) fence.rect(u, 0, 1, 96, undefined);
  }
  fence.rect(0, 24, width, 6, of.umber).rect(0, 60, width, 6, of.umber);
  return fence;
}

/** The point of the van that the game places in the middle of its collision area. */
const VAN_AT = [81, 128, 0] as const;

/**
 * Each key is the name of a part and also its path without .png, and bind looks results up by the
 * same text.
 */
const PICTURES: Record<string, () => Raster> = {
  'player-market-v1/wall-west': () => slanted(townWall(212), [28, 113], [228, 225]),
  'player-market-v1/wall-north': () => slanted(townWall(204), [34, 220], [225, 112]),
  'player-market-v1/wall-west-bars': () => slanted(barredWall(212), [28, 113], [228, 225], 256, 0),
  'player-market-v1/wall-north-bars': () => slanted(barredWall(204), [34, 220], [225, 112], 256, 0),
  'khlongtoei-camp-v1/fence': () => slanted(campFence(200), [29, 240], [225, 139]),
  'town-news-van-v1/van': () => pinned(newsVan(), VAN_AT, [157, 259], NEWS_VAN.width, NEWS_VAN.width),
  'kaprao-picnic-v1/stall': () => pinned(kapraoStall(), WOK, [82, 145], 192, 208),
  'garage-inward-v3/garage': () => square(HOUSES['building.town-garage']!()),
};

/** Makes a picture square, with the thing at its lower edge, or in the middle if it lies flat. */
function square(site: Site, flat = false): Raster {
  const { picture } = site.finish();
  const size = Math.max(picture.width, picture.height);
  const canvas = raster(size, size);
  // A picture of 100 by 60 gets 40 clear rows above it, or 20 above and 20 below when flat.
  blit(canvas, picture, Math.round((size - picture.width) / 2), Math.round((size - picture.height) / (flat ? 2 : 1)));
  return canvas;
}

const TRUCK = 'supply-delivery-v1/truck';
const KAPRAO = 'kaprao-picnic-v1/stall';

/**
 * Prefixes names with their folder, so a site's key can serve as its output path and be found by
 * folder in bind.
 */
const within = (folder: string, table: Record<string, () => Site>): Record<string, () => Site> =>
  Object.fromEntries(Object.entries(table).map(([name, site]) => [`${folder}/${name}`, site]));

const SITES: Record<string, () => Site> = {
  ...within('pet-shop-v1', PET_FURNITURE),
  ...within('headquarters-refresh-v1', { ...HQ_FURNITURE_ART, rug }),
  'player-market-v1/stall': HOUSES['market.stall']!,
  'khlongtoei-camp-v1/market': HOUSES['khlongtoei.market']!,
  'khlongtoei-camp-v1/tent': HOUSES['khlongtoei.tent']!,
};

/** Writes a thing's picture; its pivot is the middle of the footprint. */
function standing(out: Output, part: string, site: Site): FrameRecord {
  // The rug lies flat and is filed without a pivot or size from here; the test relies on the key
  // that SITES gives it.
  if (part.endsWith('/rug')) return filed(out, `${part}.png`, square(site, true));
  const { picture, at } = site.finish();
  const { width, height } = picture;
  return filed(out, `${part}.png`, picture, {
    pivot: at([site.footprint[0] / 2, site.footprint[1] / 2, 0]),
    width,
    height,
  });
}

interface Keeper {
  /** Clips besides idle and walk. The loaders check their number of frames. */
  gesture: Extras['gesture'];
  /** Folder of the still and talking pictures of conversations, and how many frames those have. */
  portraits: string;
  talk?: readonly [folder: string, count: number];
}

const se = (count: number, pose = chat): Extras['gesture'] => ({ 'south-east': [count, pose] });

/**
 * The key serves as skin id and file name, while portraits names the folder: npc-27 is written to
 * headquarters-refresh-v1/sergeant/npc-27.png. No two keepers may share a portraits folder,
 * because each writes its own source.png there.
 */
const KEEPERS: Record<string, Keeper> = {
  'merchant-market-v1': { gesture: { south: [5, chat], 'south-east': [5, chat] }, portraits: 'player-market-v1' },
  'supply-delivery-v1': { gesture: se(40), portraits: 'supply-delivery-v1' },
  'salvage-mechanic-v1': { gesture: se(40, work), portraits: 'salvage-mechanic-v1', talk: ['motion', 40] },
  'workshop-supplier-v1': { gesture: se(8), portraits: 'workshop-supplier-v1' },
  'pharmacy-may-v1': { gesture: se(8), portraits: 'pharmacy-may-v1', talk: ['talk', 8] },
  'pharmacy-crafter-v1': { gesture: { work: [10, work] }, portraits: 'pharmacy-crafter-v1/kong' },
  'fishing-keeper-v1': { gesture: se(40), portraits: 'fishing-v1' },
  'courage-uncle-v1': { gesture: se(40), portraits: 'courage-yard-v1', talk: ['uncle-motion', 40] },
  'town-reporter-v1': { gesture: { south: [8, chat], 'south-east': [8, chat] }, portraits: 'town-reporter-v1' },
  'duke-merchant-v1': { gesture: { south: [8, chat], 'south-east': [8, chat] }, portraits: 'duke-merchant-v1' },
  'city-builder-v1': { gesture: { work: [10, work] }, portraits: 'city-construction-v1' },
  'pet-shop-keeper-v1': { gesture: { work: [10, work] }, portraits: 'pet-shop-v1' },
  /** Townspeople who need further clips at their workplace. */
  'npc-28': { gesture: { work: [10, work], south: [8, chat] }, portraits: 'medic-nid-v1', talk: ['talk', 10] },
  'npc-27': { gesture: { south: [40, chat] }, portraits: 'headquarters-refresh-v1/sergeant' },
};

type Made = FrameRecord | SkinRecord | FrameRecord[];

export default family<Made>({
  parts: [
    ...Object.keys(KEEPERS),
    ...Object.keys(PICTURES),
    ...Object.keys(SITES),
    TRUCK,
    'mechanic',
    'tied-man',
    'cook',
    'shop-keeper',
  ],
  draw(part, out) {
    if (part in KEEPERS) {
      const { gesture, portraits, talk } = KEEPERS[part]!;
      const dress = NAMED[part] ?? TOWNSPEOPLE[part]!;
      out.picture(`${portraits}/source.png`, portrait(dressed(dress)));
      // Still and talking pictures are written just for their paths; the result of this part is
      // the skin alone.
      if (talk) talking(out, `${portraits}/${talk[0]}`, dressed(dress), talk[1]);
      return personSkin(out, `${portraits}/${part}.png`, part, dress, { gesture });
    }
    if (part in PICTURES) {
      const shown = PICTURES[part]!();
      const box = bounds(shown);
      // Turns edges into position and size: left 20 and right 180 become x 20 and width 160. Only
      // the kaprao stall's record gets the crop.
      const crop: Box = [box.left, box.top, box.right - box.left, box.bottom - box.top];
      return filed(out, `${part}.png`, shown, part === KAPRAO ? { crop } : {});
    }
    if (part in SITES) return standing(out, part, SITES[part]!());
    if (part === TRUCK) {
      const { picture, at } = SUPPLY_TRUCK().finish();
      return filed(out, `${part}.png`, picture, {
        bounds: [0, 0, picture.width, picture.height],
        // Near its front corner, so that it stands within the ground that it blocks.
        pivot: at([55, 150, 0]),
      });
    }
    if (part === 'mechanic')
      return footed(talking(out, 'garage-refresh-v2/frames', dressed(NAMED['garage-boy-v1']!), 40, work));
    if (part === 'cook') {
      // Three sets of files come from the same person, but only the clip at the stove is returned
      // for the catalogue.
      out.picture('mali-cooking-v1/source.png', portrait(dressed(TOWNSPEOPLE['npc-32']!)));
      talking(out, 'mali-cooking-v1/motion', dressed(TOWNSPEOPLE['npc-32']!), 40, work);
      return clip(out, 'mali-cooking-v1/cooking.png', TOWNSPEOPLE['npc-32']!, 40, work, stove);
    }
    if (part === 'shop-keeper') return clip(out, 'shop-keeper-v1/keeper.png', TOWNSPEOPLE['npc-31']!, 8, chat);
    // Of the listed parts, only tied-man gets this far. A new part without a branch above would
    // silently yield his frames.
    return tiedFrames(out);
  },
  bind(made, out) {
    const picture = (part: string): FrameRecord => made[part] as FrameRecord;
    const person = (id: string): SkinRecord => made[id] as SkinRecord;
    const flags = { reviewed: true, productionApproved: true, provider: ART_PROVIDER, source: SOURCE };
    const catalogue = (folder: string, content: object): void =>
      void out.json(`${folder}/catalog.json`, { ...flags, ...content });

    catalogue('khlongtoei-camp-v1', {
      images: {
        'khlongtoei.fence': picture('khlongtoei-camp-v1/fence'),
        'khlongtoei.market': picture('khlongtoei-camp-v1/market'),
        'khlongtoei.tent': picture('khlongtoei-camp-v1/tent'),
      },
    });
    catalogue('player-market-v1', {
      images: {
        'market.wall-west': picture('player-market-v1/wall-west'),
        'market.wall-north': picture('player-market-v1/wall-north'),
        'market.wall-west-bars': picture('player-market-v1/wall-west-bars'),
        'market.wall-north-bars': picture('player-market-v1/wall-north-bars'),
        'market.stall': picture('player-market-v1/stall'),
      },
      merchant: person('merchant-market-v1'),
    });
    catalogue('kaprao-picnic-v1', { images: { stall: picture(KAPRAO) } });
    catalogue('supply-delivery-v1', { driver: person('supply-delivery-v1'), truck: picture(TRUCK) });
    catalogue('salvage-mechanic-v1', { mechanic: person('salvage-mechanic-v1') });
    catalogue('workshop-supplier-v1', { merchant: person('workshop-supplier-v1') });
    catalogue('pharmacy-may-v1', { merchant: person('pharmacy-may-v1') });
    catalogue('pharmacy-crafter-v1', { skin: person('pharmacy-crafter-v1') });
    // These paths are spelled out because a keeper's talking pictures are not in its result. The
    // count must stay equal to the 10 in the talk entry of npc-28.
    catalogue('medic-nid-v1', {
      skin: person('npc-28'),
      frameMs: 160,
      frames: Array.from({ length: 10 }, (_, i) => ({ path: `/assets/medic-nid-v1/talk/${i}.png` })),
      source: '/assets/medic-nid-v1/source.png',
    });
    catalogue('fishing-v1', { skin: person('fishing-keeper-v1') });
    catalogue('town-reporter-v1', { skin: person('town-reporter-v1') });
    catalogue('duke-merchant-v1', { merchant: person('duke-merchant-v1') });
    catalogue('courage-yard-v1', { skin: person('courage-uncle-v1'), frames: made['tied-man'], height: 106 });
    // The slash keeps the match to whole folder names, and cutting it off with the folder turns
    // headquarters-refresh-v1/rug into rug.
    const images = (folder: string): Record<string, FrameRecord> =>
      Object.fromEntries(
        Object.keys(SITES)
          .filter((part) => part.startsWith(`${folder}/`))
          .map((part) => [part.slice(folder.length + 1), picture(part)]),
      );
    catalogue('pet-shop-v1', { skin: person('pet-shop-keeper-v1'), images: images('pet-shop-v1') });
    catalogue('headquarters-refresh-v1', { sergeant: person('npc-27'), furniture: images('headquarters-refresh-v1') });
    catalogue('shop-keeper-v1', { skinId: 'npc-31', frames: made['shop-keeper'] });
    catalogue('mali-cooking-v1', { frames: made['cook'] });
    catalogue('garage-refresh-v2', { frames: made['mechanic'] });
  },
});

/** Draws a single clip, for people whose skin is part of another family. */
function clip(
  out: Output,
  path: string,
  dress: Dress,
  count: number,
  pose: (phase: number) => Pose,
  beside: (stage: Stage, phase: number) => void = () => {},
): FrameRecord[] {
  const reel = new Reel();
  // At most ten moments are drawn, however many frames are asked for: 40 frames show each moment
  // four times, and 8 show each once.
  const moments = Math.min(count, 10);
  // Phases run from 0 up to but not including 1, so a repeating pose does not show its first
  // moment twice when the clip starts again.
  const drawn = Array.from({ length: moments }, (_, i) => {
    const stage = figure(dressed(dress), pose(i / moments), 'south-east');
    beside(stage, i / moments);
    return reel.add(stage.develop(), FRAME.footX, FRAME.footY);
  });
  reel.file(out, path);
  // Frame 7 of 40 takes moment 1, as 7 / 40 * 10 is 1.75. The spread gives each frame a record of
  // its own, even where moments repeat.
  return Array.from({ length: count }, (_, i) => ({ ...drawn[Math.floor((i / count) * moments)]! }));
}

/** A gas ring with a wok in front of the cook, and food that jumps in it. The game draws the stand below. */
function stove(stage: Stage, phase: number): void {
  // Two jumps in a clip, with the negative half of the sine held at rest. Over ten moments the
  // heights are about 0, 2.9, 1.8, 0, 0, and then the same again.
  const hop = Math.max(0, Math.sin(phase * Math.PI * 4)) * 3;
  stage.limb([6, 10, 33], [18, 10, 33], 4, 4, { ramp: of.iron, part: 700 });
  stage.ball([12, 10, 36.5], [4, 0, 0], [0, 4, 0], [0, 0, 2], { ramp: light.warm, part: 701 });
  stage.ball([12, 10, 41], [10, 0, 0], [0, 10, 0], [0, 0, 4], { ramp: of.coal, part: 702 });
  stage.ball([12, 10, 44 + hop], [6.5, 0, 0], [0, 6.5, 0], [0, 0, 1.6], { ramp: of.leaf, part: 703 });
}

/**
 * The size and foot point are fixed values, not measured, so the files must be frames of 192 by
 * 192 with the feet at (96, 184).
 */
const footed = (files: Filed[]): FrameRecord[] =>
  files.map((file) => ({ ...file, width: 192, height: 192, footX: 96, footY: 184, pivot: [96, 184] }));

/** The man at the post of the courage yard; each picture is used for two frames. */
function tiedFrames(out: Output): FrameRecord[] {
  const moments = Array.from({ length: 20 }, (_, i) => ({
    ...out.picture(`courage-yard-v1/tied/${i}.png`, tiedMan(i / 20).develop()),
    ...FRAME,
  }));
  // Frames 0 and 1 take moment 0, and frames 38 and 39 take moment 19.
  return Array.from({ length: 40 }, (_, i) => ({ ...moments[i >> 1]! }));
}

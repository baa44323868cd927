/*
 * Loads and draws a fenced camp on one map and gives its guards their skins. The fence pictures
 * must be loaded for the fence to appear, while the guards' skins are optional and need the
 * stage's `npcAvatar`. Both catalogs are refused unless they are marked as reviewed.
 */
import { own } from '../../../shared/kit/own.ts';
import { CAMP, CAMP_GUARDS } from '../../../shared/town/khlongtoei-camp.ts';
import type { MapBuilding } from '../../../shared/types/world.ts';
import type { NpcSkin } from '../../characters/npc-avatar.ts';
import type { FrameRecord } from '../../renderer/art-formats.ts';
import type { Painter } from '../../renderer/painters.ts';
import { readSceneResource } from '../../renderer/scene-catalog.ts';
import type { Stage } from '../../renderer/surface.ts';
import { drawAlong, type GroundLine } from '../ground-line.ts';
import { hangPictures } from '../pictures.ts';

/** The fenced camp at Khlong Toei and its two guards. */

interface CampCatalog {
  reviewed: boolean;
  images: Record<string, FrameRecord>;
}

declare module '../../renderer/surface.ts' {
  interface ArtSlots {
    khlongtoeiArt?: CampCatalog;
  }
}

const FENCE = 'khlongtoei.fence';
/**
 * Two points in the fence picture, which `drawAlong` receives with the ground positions of a
 * panel's two ends.
 */
const POSTS: GroundLine = [
  [29, 240],
  [225, 139],
];
const LONGEST = 2;

export async function loadKhlongtoei(stage: Stage): Promise<CampCatalog> {
  const path = '/assets/khlongtoei-camp-v1/catalog.json';
  const catalog = await readSceneResource<CampCatalog>(path, 'โหลดภาพตลาดคลองเตยไม่สำเร็จ');
  // Compared with `true` itself, so a catalog without the flag is refused too, before any picture
  // is hung.
  if (catalog.reviewed !== true) throw new Error('ภาพคลองเตยยังไม่ผ่านตรวจ');
  await hangPictures(stage, catalog.images);
  return catalog;
}

export async function dressCampGuards({ npcAvatar }: Stage): Promise<void> {
  const { reviewed, skins } = await readSceneResource<{ reviewed: boolean; skins: Record<string, NpcSkin> }>(
    '/assets/camp-guards-v1/catalog.json',
    'โหลดภาพยามไม่สำเร็จ',
  );
  if (reviewed !== true) throw new Error('ท่าโจมตียามยังไม่ผ่านตรวจ');
  // Skins enter the shared catalog one at a time, and `prepare` runs after the last, since it
  // needs them there. A missing or unreviewed skin stops the loop before that.
  for (const { skinId } of CAMP_GUARDS) {
    const skin = own(skins, skinId);
    if (!skin?.sourceReviewed) throw new Error('ภาพยามยังไม่ผ่านตรวจ');
    npcAvatar!.catalog.skins[skinId!] = skin;
  }
  await npcAvatar!.prepare(CAMP_GUARDS);
}

/** Draws the fence in equal panels of at most two tiles. */
export function drawCampFence({ ctx, zoom, images, project }: Stage, { x, y, w, h }: MapBuilding): void {
  const image = images[FENCE];
  if (!image) return;
  const length = Math.max(w, h);
  // Rounding up keeps panels within the limit: a length of 5 gives 3 panels of about 1.67 tiles. A
  // length of 0 draws none.
  const count = Math.ceil(length / LONGEST);
  const post = (i: number) => {
    const along = (i * length) / count;
    // The fence runs along its longer side; the thickness is ignored.
    return w > h ? project(x + along, y) : project(x, y + along);
  };
  // Neighbouring panels share a post position, so no gap opens between them.
  for (let i = 0; i < count; i++) drawAlong(ctx, image, POSTS, post(i), post(i + 1), 0.65 * zoom);
}

export function drawCampLabel(stage: Stage): void {
  if (stage.world.id !== CAMP.mapId) return;
  const { x, y } = stage.project(48, 26);
  stage.queuePlaceLabel(CAMP, () => stage.text('ค่ายชุมชน · SAFE ZONE', x, y, '#b5edb1', 14));
}

const isCampMap = ({ id }: { id: string }): boolean => id === CAMP.mapId;

export const KHLONGTOEI_CAMP: Painter = {
  art: [
    { slot: 'khlongtoeiArt', when: isCampMap, load: loadKhlongtoei },
    { when: (map, { npcAvatar }) => isCampMap(map) && npcAvatar, load: dressCampGuards, optional: true },
  ],
  building(stage, building) {
    // Other styles are left to other painters.
    if (building.style !== 'camp-fence') return false;
    drawCampFence(stage, building);
    return true;
  },
  underfoot: drawCampLabel,
};

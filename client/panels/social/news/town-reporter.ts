/*
 * Loads the reporter's skin for the shelter scene and places the sign for unread news above him.
 * The loader registers the skin with the NPC avatars, and the painter's beside step then runs for
 * the reporter, asks for fresh news and records where the sign belongs. It draws nothing itself;
 * it only sets a position on the stage.
 */
import type { NpcSkin } from '../../../characters/npc-avatar.ts';
import type { Painter } from '../../../renderer/painters.ts';
import { readSceneResource } from '../../../renderer/scene-catalog.ts';
import type { Stage } from '../../../renderer/surface.ts';
import { newsAlertActive, refreshTownNewsAlert } from './town-news-alert.ts';

/** Draws the town's reporter, with a sign above his head when there are news. */

interface ReporterCatalog {
  reviewed: boolean;
  skin: NpcSkin;
}

declare module '../../../renderer/surface.ts' {
  interface ArtSlots {
    townReporter?: ReporterCatalog;
  }
}

const SKIN = 'town-reporter-v1';
const HEAD = 155;

export async function loadTownReporter({ npcAvatar }: Stage): Promise<ReporterCatalog> {
  const catalog = await readSceneResource<ReporterCatalog>(`/assets/${SKIN}/catalog.json`, 'โหลดคนข่าวไม่สำเร็จ');
  if (catalog.reviewed !== true || catalog.skin?.sourceReviewed !== true) throw new Error('ภาพคนข่าวยังไม่ผ่านตรวจ');
  // The skin has to be in the catalog before prepare is called, which is given only its id.
  npcAvatar!.catalog.skins[SKIN] = catalog.skin;
  await npcAvatar!.prepare([{ skinId: SKIN }]);
  return catalog;
}

export const TOWN_REPORTER: Painter = {
  art: [
    { slot: 'townReporter', when: ({ id }, { npcAvatar }) => id === 'shelter' && npcAvatar, load: loadTownReporter },
  ],
  beside(stage, { id }, { x, y }) {
    if (id !== 'town-news') return;
    void refreshTownNewsAlert();
    // HEAD is scaled with the zoom: at zoom 2 the sign sits 310 above the reporter's y.
    if (newsAlertActive()) stage.newsAlertPosition = { x, y: y - HEAD * stage.zoom };
  },
};

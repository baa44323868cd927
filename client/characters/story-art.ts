/*
 * Lets a catalog of quest people through unchanged or throws at the first defect. Each validator
 * checks the catalog as a whole, then looks up every expected person and tests review marks,
 * provider and frames in turn. The order matters, since later steps read fields whose presence
 * earlier ones have established.
 */
import { FACTORY_STORY_NPCS } from '../../shared/story/factory-story-npcs.ts';
import { own } from '../../shared/kit/own.ts';
import { ART_PROVIDER, type FrameRecord } from '../renderer/art-formats.ts';
import type { NpcSkin } from './npc-avatar.ts';

/** Checks the art of people who give quests, for the world and for conversations. */

export const STORY_CATALOG_URL = '/assets/dojo-story-npcs-v4/catalog.json';
export const FACTORY_CATALOG_URL = '/assets/factory-story-npcs-pixellab-v2/catalog.json';

export interface StorySkin extends NpcSkin {
  gestureFrameCount?: number;
  storyAttackFrameCount?: number;
}

export interface StoryCatalog {
  reviewed: boolean;
  provider: string;
  skins: Record<string, StorySkin>;
}

/** This skin has another `provider` than the rest. */
const LEADER = 'dojo-survivor-v1';
const GIVERS = 'courier seamstress orderly survivor scout quartermaster archivist apprentice lantern'
  .split(' ')
  .map((id) => `dojo-${id}-v1`);

function demand(fits: unknown, message: string): asserts fits {
  if (!fits) throw new Error(message);
}

const isNumbers = (value: unknown, count: number): value is number[] =>
  Array.isArray(value) && value.length === count && value.every(Number.isFinite);

/**
 * Bounds are edges, not a size: 4, 0, 4, 9 is refused because right must exceed left.
 */
function isWhole(frame: FrameRecord | undefined): boolean {
  if (!frame?.path || !frame.sha256 || !isNumbers(frame.bounds, 4) || !isNumbers(frame.pivot, 2)) return false;
  const [left, top, right, bottom] = frame.bounds;
  return right > left && bottom > top;
}

const isReviewed = (skin: StorySkin | undefined, provider: string): skin is StorySkin =>
  !!skin?.sourceReviewed && !!skin.motionReviewed && skin.provider === provider;

/** The givers of chapter one. */
export function validateStoryCatalog(catalog: StoryCatalog): StoryCatalog {
  const { reviewed, provider, skins = {} } = catalog;
  // Equal counts, together with the lookup of each giver below, leave no room for a stranger in
  // the catalog. The empty default makes absent skins fail here.
  demand(reviewed && provider === 'Mixed' && Object.keys(skins).length === GIVERS.length, 'ภาพผู้ให้ภารกิจไม่ครบ');
  for (const id of GIVERS) {
    const skin = own(skins, id);
    const gesture = skin?.gesture?.south;
    demand(
      isReviewed(skin, id === LEADER ? 'OpenAI ImageGen' : ART_PROVIDER) && skin.source?.path && gesture?.length,
      `ภาพผู้ให้ภารกิจยังไม่พร้อม: ${id}`,
    );
    demand([skin.source, ...gesture].every(isWhole), `ข้อมูลเฟรมผู้ให้ภารกิจไม่ครบ: ${id}`);
  }
  return catalog;
}

/** The people of chapter two. Only those outdoors may have attack frames. */
export function validateFactoryCatalog(catalog: StoryCatalog): StoryCatalog {
  const { reviewed, provider, skins = {} } = catalog;
  demand(
    reviewed && provider === ART_PROVIDER && Object.keys(skins).length === FACTORY_STORY_NPCS.length,
    'ภาพ NPC บทที่ 2 ไม่ครบ',
  );
  // Source paths seen so far. Two people with the same path are refused, even if all else is
  // complete.
  const faces = new Set<string | undefined>();
  for (const { id, skinId, outdoor } of FACTORY_STORY_NPCS) {
    const skin = own(skins, skinId);
    demand(
      isReviewed(skin, ART_PROVIDER) && gestures(skin) && (outdoor ? fights(skin) : !skin.storyAttack?.length),
      `ท่า NPC บทที่ 2 ไม่พร้อม: ${id}`,
    );
    const { source, gesture, storyAttack = [] } = skin;
    demand(!faces.has(source?.path), 'ภาพ NPC บทที่ 2 ซ้ำตัวตน');
    faces.add(source?.path);
    demand([source, ...gesture!.south!, ...storyAttack].every(isWhole), `ข้อมูลเฟรม NPC ไม่ครบ: ${id}`);
  }
  return catalog;
}

/**
 * The stated count must match the frames, so 4 and 4 pass while 5 and 4 or 3 and 3 do not.
 */
const gestures = ({ gesture, gestureFrameCount: count }: StorySkin): boolean =>
  Number.isInteger(count) && count! >= 4 && gesture?.south?.length === count;

/**
 * Attack frames are optional: with neither frames nor count, undefined equals undefined and the
 * skin passes. 6 and 6 pass, 3 and 3 fail on the minimum, and frames without a count fail.
 */
const fights = ({ storyAttack, storyAttackFrameCount: count }: StorySkin): boolean =>
  storyAttack?.length === count && !(typeof count === 'number' && count < 4);

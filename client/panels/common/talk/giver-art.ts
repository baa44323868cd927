/*
 * Finds the portrait and talking frames for a quest giver and hands them out only after every
 * picture has been decoded. The giver's key selects the medic's catalog, a story chapter's catalog
 * or a fixed still picture. Chapter catalogs and finished results are kept as shared promises, so
 * several conversations can ask at once without loading twice.
 */
import { own } from '../../../../shared/kit/own.ts';
import { dojoStoryNpc } from '../../../../shared/story/dojo-story-npcs.ts';
import type { StoryNpc } from '../../../../shared/story/story-room.ts';
import {
  FACTORY_CATALOG_URL,
  STORY_CATALOG_URL,
  type StoryCatalog,
  validateFactoryCatalog,
  validateStoryCatalog,
} from '../../../characters/story-art.ts';
import { ART_PROVIDER } from '../../../renderer/art-formats.ts';
import { readSceneResource } from '../../../renderer/scene-catalog.ts';

/** Portraits of quest givers. All pictures are decoded before the conversation begins. */

export interface ConversationArt {
  portrait: string;
  /** Frames of the talking animation, in order. */
  frames: string[];
  frameMs: number;
}

interface MedicCatalog {
  reviewed?: boolean;
  provider?: string;
  source: string;
  frames?: { path: string }[];
  frameMs: number;
}

const KEEPER: ConversationArt = { portrait: '/assets/full-skins-v4/npc-27/source.png', frames: [], frameMs: 125 };

/** Shares one load among all callers. A failed one is forgotten and can be repeated. */
function shared<Key, T>(load: (key: Key) => Promise<T>): (key: Key) => Promise<T> {
  // Holds promises rather than results, so a call made during a load joins it instead of starting
  // another.
  const tasks = new Map<Key, Promise<T>>();
  return (key) => {
    let task = tasks.get(key);
    if (!task) {
      tasks.set(key, (task = load(key)));
      // This handler only clears the entry. Callers receive the original promise and still see the
      // failure; without the removal, each later call would get the same rejection.
      task.catch(() => tasks.delete(key));
    }
    return task;
  };
}

const chapterCatalog = shared(async (chapter: 1 | 2): Promise<StoryCatalog> =>
  chapter === 2
    ? validateFactoryCatalog(await readSceneResource(FACTORY_CATALOG_URL, 'โหลดภาพ NPC บทที่ 2 ไม่สำเร็จ'))
    : validateStoryCatalog(await readSceneResource(STORY_CATALOG_URL, 'โหลดภาพผู้ให้ภารกิจไม่สำเร็จ')),
);

async function medicArt(): Promise<ConversationArt> {
  const catalog = await readSceneResource<MedicCatalog>('/assets/medic-nid-v1/catalog.json', 'Medic art unavailable');
  const { reviewed, provider, source, frames, frameMs } = catalog;
  // An unsuitable catalog rejects the whole load; the medic gets no still picture in its place.
  if (reviewed !== true || provider !== ART_PROVIDER || !frames?.length) throw new Error('Medic art needs review');
  return { portrait: source, frames: frames.map(({ path }) => path), frameMs };
}

async function storyArt({ id, skinId, storyChapter }: StoryNpc): Promise<ConversationArt> {
  // A character without a chapter counts as chapter 1. A missing source picture is an error, but
  // missing gestures merely give an empty list of frames.
  const skin = own((await chapterCatalog(storyChapter ?? 1)).skins, skinId);
  if (!skin?.source) throw new Error(`No conversation art: ${id}`);
  const frames = skin.gesture?.south ?? [];
  return { portrait: skin.source.path, frames: frames.map(({ path }) => path), frameMs: skin.storyFrameMs ?? 0 };
}

export const loadDojoConversationArt = shared(async (giver: string): Promise<ConversationArt> => {
  const npc = dojoStoryNpc(giver);
  // The medic is tested first, so her own catalog wins over any story entry. A giver that is
  // neither gets the keeper's picture.
  const art = giver === 'medic' ? await medicArt() : npc ? await storyArt(npc) : KEEPER;
  // Only paths are returned, but one picture that fails to decode makes the load fail, and
  // `shared` then lets it be repeated.
  await decodedPictures([art.portrait, ...art.frames]);
  return art;
});

/** Loads and decodes pictures, in the given order. */
export async function decodedPictures(paths: readonly string[]): Promise<HTMLImageElement[]> {
  // Each distinct path gets one element: for a, b, a two pictures are loaded, and the first and
  // third results are the same element.
  const pictures = new Map([...new Set(paths)].map((path) => [path, pictureOf(path)]));
  await Promise.all([...pictures.values()].map((picture) => picture.decode()));
  return paths.map((path) => pictures.get(path)!);
}

/**
 * Returns at once, while the picture is still loading; `decodedPictures` does the waiting.
 */
export function pictureOf(path: string): HTMLImageElement {
  const picture = new Image();
  picture.src = path;
  return picture;
}

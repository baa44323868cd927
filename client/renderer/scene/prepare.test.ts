/*
 * Checks what gets prepared for a map and when, with a renderer reduced to the fields that the
 * code reads. `prepared` runs the real `prepareSceneAssets` and returns the painter's calls as
 * text, while the last test looks at the pictures that were stored. The catalogues can't be
 * fetched here, so the manifest holds only what a test passes in.
 */
import { expect, test, vi } from 'vitest';
import type { SelfState } from '../../../shared/types/self.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import { getMap } from '../../../shared/world/world.ts';
import type { PlayerPainter } from '../painters.ts';
import type { Renderer } from '../renderer.ts';
import { prepareLastLook, rememberLook } from './last-look.ts';
import { prepareSceneAssets } from './prepare.ts';

const here = getMap('bangkoknoi-roof');
/**
 * The player and `a` have no appearance and so look the same; `b` differs.
 */
const state = {
  time: 1,
  self: { id: 'me', mapId: here.id },
  players: [{ id: 'a' }, { id: 'b', appearance: { gender: 'female' } }],
} as unknown as StateSnapshot;

async function prepared(sceneReady: boolean, images: object = {}, pictures: object = {}): Promise<string[]> {
  // Every request answers 404, which leads to the fallback for missing catalogues; the warnings
  // about that are silenced.
  vi.stubGlobal('fetch', async () => new Response('', { status: 404 }));
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const asked: string[] = [];
  const note =
    (what: string) =>
    async (who: { id: string } | { id: string }[]): Promise<true> => {
      // A painter method may get one person or a list, so both are flattened to ids.
      asked.push(`${what}: ${[who].flat().map(({ id }) => id)}`);
      return true;
    };
  const avatar: Partial<PlayerPainter> = {
    prepare: note('all sides'),
    prepareEntities: note('all sides'),
    prepareAsSeen: note('as they stand'),
  };
  await prepareSceneAssets(
    {
      avatar,
      sceneReady,
      world: here,
      terrain: {},
      images,
      manifest: { images: pictures },
      sceneLoads: new Map(),
      localPlayerMotion: { prepare: async () => true },
    } as unknown as Renderer,
    state,
  );
  return asked;
}

test('a map opens with everybody as they stand; all their sides are made once it is shown', async () => {
  expect(await prepared(false)).toEqual(['as they stand: me,a,b']);
  // The scene is ready and the map unchanged, so equal looks are made once: `me` stands for `a`
  // too.
  expect(await prepared(true)).toEqual(['all sides: me,b']);
});

test('whoever comes back as they left is dressed before the server has said who they are', async () => {
  const stored = new Map<string, string>();
  const setItem = (name: string, value: string): void => void stored.set(name, value);
  vi.stubGlobal('localStorage', { setItem, getItem: (name: string) => stored.get(name) ?? null });
  const worn = { id: 'me', appearance: { gender: 'female' }, equipmentVisuals: { head: { type: 'cap' } } };
  // `hp` isn't part of a look and must not come back from storage.
  rememberLook({ ...worn, facing: Math.PI / 4, hp: 3 } as unknown as SelfState);
  const preparePortrait = vi.fn();
  await prepareLastLook({ avatar: { poses: () => true, preparePortrait } } as unknown as Renderer);
  // A facing of π/4 has to become the side 'south'.
  expect(preparePortrait.mock.calls).toEqual([[{ ...worn, facing: Math.PI / 4 }, 'south']]);
});

test('what lies about after a fight is there before anybody falls', async () => {
  vi.stubGlobal(
    'Image',
    class {
      decode = async (): Promise<void> => {};
    },
  );
  const pictures = ['corpse', 'zombie', 'discard'].map((kind) => `drop.${kind}`);
  const images: Record<string, unknown> = {};
  // None of the other base pictures is in this manifest, so they are skipped and exactly these
  // three load, in this order.
  await prepared(true, images, Object.fromEntries(pictures.map((key) => [key, { path: `/${key}.png` }])));
  expect(Object.keys(images)).toEqual(pictures);
});

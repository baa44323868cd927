/*
 * Exercises catalogue loading from single files held in memory up to whole map packages, with
 * `fetch` or the request function replaced by mocks that count calls. Installed catalogues and the
 * page-wide loader are module state that outlives a test, so the tests use different paths. Only
 * the stubbed global is undone between them.
 */
import { afterEach, expect, test, vi } from 'vitest';
import {
  createSceneCatalogLoader,
  fetchSceneResource,
  installSceneCatalogs,
  loadMapScene,
  MAP_SCENE_PACKAGES,
} from './scene-catalog.ts';

afterEach(() => void vi.unstubAllGlobals());

const json = (content: unknown, status = 200) => ({ ok: status < 300, status, json: async () => content });

test('a packaged catalogue answers from memory, with a copy for each reader', async () => {
  const network = vi.fn(async () => json('network'));
  vi.stubGlobal('fetch', network);
  installSceneCatalogs({ '/assets/a/catalog.json': { frames: [1] } });
  const answer = await fetchSceneResource('/assets/a/catalog.json?v=2');
  const [one, two] = [await answer.json(), await answer.json()];
  expect(one).toEqual({ frames: [1] });
  expect(one).not.toBe(two);
  expect(network).not.toHaveBeenCalled();
  await fetchSceneResource('/assets/a/catalog.json', { method: 'POST' });
  expect(network).toHaveBeenCalledTimes(1);
  // An aborted signal rejects even though the answer would come from memory, as `fetch` would.
  await expect(fetchSceneResource('/assets/a/catalog.json', { signal: AbortSignal.abort() })).rejects.toThrow(
    'Aborted',
  );
  expect(() => installSceneCatalogs({ '/assets/a/notes.txt': {} })).toThrow('Invalid scene catalogue');
});

test('a catalogue is asked for again only after a failure', async () => {
  // The running call is already counted, so the first gets status 500 and later ones 200.
  const request = vi.fn(async () => json({}, request.mock.calls.length === 1 ? 500 : 200));
  const load = createSceneCatalogLoader({ request });
  await expect(load('/assets/x.json')).rejects.toThrow('โหลดรายการภาพไม่สำเร็จ: /assets/x.json');
  expect(await load('/assets/x.json')).toBe(await load('/assets/x.json'));
  expect(request).toHaveBeenCalledTimes(2);
  // This request never settles, so only the timeout of 1 ms can end the wait.
  const slow = createSceneCatalogLoader({ request: () => new Promise(() => {}), timeoutMs: 1 });
  await expect(slow('/assets/y.json')).rejects.toThrow('โหลดรายการภาพหมดเวลา: /assets/y.json');
});

test('an unreviewed package is refused, and read anew when the player tries again', async () => {
  const good = {
    version: 1,
    mapId: 'street',
    reviewed: true,
    manifest: { images: {} },
    npcs: { skins: {} },
    enemies: { skins: {} },
    atlases: [],
    catalogs: {},
  };
  // The string 'true' fails the strict comparison and the second answer names another map, so both
  // attempts throw and forget the path. The third stays cached: four loads, three requests.
  const answers = [{ ...good, reviewed: 'true' }, { ...good, mapId: 'market' }, good];
  const network = vi.fn(async () => json(answers.shift()));
  vi.stubGlobal('fetch', network);
  for (let i = 0; i < 2; i++) await expect(loadMapScene('street')).rejects.toThrow('ชุดภาพแผนที่ยังไม่ผ่านตรวจ');
  expect(await loadMapScene('street')).toEqual(good);
  expect(await loadMapScene('street')).toEqual(good);
  expect(network).toHaveBeenCalledTimes(3);
  // `constructor` is inherited by plain objects, so a simple property lookup would find a function
  // instead of nothing.
  expect([await loadMapScene('sakura-run-1'), await loadMapScene('constructor')]).toEqual([undefined, undefined]);
  expect(Object.keys(MAP_SCENE_PACKAGES)).toHaveLength(44);
});

import { own } from '../../shared/kit/own.ts';
import type { ScenePackage } from './art-formats.ts';
import { within } from './images/lanes.ts';
import { spriteAtlas } from './sprite-atlas.ts';

/** Part of every package's address. It never changes; browsers ask the server whether their copy is still valid. */
const PACKAGE_TAG = '0000000000000001';

const MAPS_WITH_PACKAGE = `
  shelter street hospital market quarantine suanluang onnut phrakhanong khlongtoei port
  petShop-inside inn-inside restaurant-inside shop-inside pharmacy-inside workshop-inside garage-inside
  headquarters-inside sakura-dojo latkrabang bangkhen donmueang rangsit pathumthani nonthaburi
  bangphlat-B1-inside bangphlat-G-inside bangphlat-2-inside bangphlat-3-inside bangphlat-4-inside
  bangphlat-roof-inside bangkoknoi canal77 flowerGarden fight77
  dojo-courier-room dojo-seamstress-room dojo-orderly-room dojo-survivor-room dojo-scout-room
  dojo-quartermaster-room dojo-archivist-room dojo-apprentice-room dojo-lantern-room`
  .trim()
  .split(/\s+/);

/** Map id → the one file that describes the art of the map. */
export const MAP_SCENE_PACKAGES: Readonly<Record<string, string>> = Object.freeze(
  Object.fromEntries(MAPS_WITH_PACKAGE.map((id) => [id, `/assets/map-scene-v1/maps/${id}-${PACKAGE_TAG}.json`])),
);

const CATALOG_PATH = /^\/assets\/[A-Za-z0-9_/.-]+\.json$/;

/** The part of a response that catalogue loaders use. */
export type SceneResource = Pick<Response, 'ok' | 'status' | 'json'>;
type SceneRequest = (path: string, options?: RequestInit) => Promise<SceneResource>;

/** Catalogues contained in the map's package, by path. */
const packaged = new Map<string, unknown>();

export function installSceneCatalogs(catalogs: Record<string, unknown>): void {
  for (const [path, content] of Object.entries(catalogs)) {
    if (!CATALOG_PATH.test(path)) throw new Error('Invalid scene catalogue');
    packaged.set(path, content);
  }
}

/** Loads a catalogue. Those from a package are answered from memory with a new copy each time. */
export async function fetchSceneResource(path: string, options?: RequestInit): Promise<SceneResource> {
  const key = typeof path === 'string' ? path.split('?')[0]! : '';
  if (!packaged.has(key) || (options?.method ?? 'GET') !== 'GET') return fetch(path, options);
  if (options?.signal?.aborted) throw new DOMException('Aborted', 'AbortError');
  return { ok: true, status: 200, json: async () => structuredClone(packaged.get(key)) };
}

/** Loads a catalogue used by a single painter; `missing` is the error's text. */
export async function readSceneResource<T>(path: string, missing: string): Promise<T> {
  const reply = await fetchSceneResource(path);
  if (!reply.ok) throw new Error(missing);
  return (await reply.json()) as T;
}

/** The server doesn't have the file, so there is no point in trying again. */
export class MissingCatalog extends Error {}

export interface SceneCatalogLoader {
  <T = unknown>(path: string): Promise<T>;
  /** Forgets a catalogue that turned out to be invalid, so that the next call loads it again. */
  forget(path: string): void;
}

export function createSceneCatalogLoader({
  request = fetchSceneResource,
  timeoutMs = 15_000,
}: { request?: SceneRequest; timeoutMs?: number } = {}): SceneCatalogLoader {
  const tasks = new Map<string, Promise<unknown>>();

  async function read(path: string): Promise<unknown> {
    const abort = new AbortController();
    const task = request(path, { signal: abort.signal }).then((response) => {
      if (response.ok) return response.json() as Promise<unknown>;
      throw new (response.status === 404 ? MissingCatalog : Error)(`โหลดรายการภาพไม่สำเร็จ: ${path}`);
    });
    return within(timeoutMs, `โหลดรายการภาพหมดเวลา: ${path}`, task).catch((error: unknown) => {
      abort.abort();
      throw error;
    });
  }

  const load = <T>(path: string): Promise<T> => {
    const known = tasks.get(path);
    if (known) return known as Promise<T>;
    const task = read(path);
    tasks.set(path, task);
    task.catch(() => tasks.get(path) === task && tasks.delete(path));
    return task as Promise<T>;
  };
  return Object.assign(load, { forget: (path: string) => void tasks.delete(path) });
}

/** Loads catalogues for the whole page; all callers share the parsed object. */
export const loadSceneCatalog = createSceneCatalogLoader();

const isReviewed = (scene: Partial<ScenePackage> | null, mapId: string): scene is ScenePackage =>
  scene?.version === 1 &&
  scene.mapId === mapId &&
  scene.reviewed === true &&
  Boolean(scene.npcs?.skins && scene.enemies?.skins && scene.manifest?.images);

/** Loads a map's package and registers its sheets and catalogues. Resolves to nothing if the map has none. */
export async function loadMapScene(mapId: string): Promise<ScenePackage | undefined> {
  const path = own(MAP_SCENE_PACKAGES, mapId);
  if (!path) return undefined;
  const scene = await loadSceneCatalog<Partial<ScenePackage> | null>(path);
  try {
    if (!isReviewed(scene, mapId)) throw new Error('ชุดภาพแผนที่ยังไม่ผ่านตรวจ');
    spriteAtlas.install(scene.atlases);
    installSceneCatalogs(scene.catalogs);
    return scene;
  } catch (error) {
    loadSceneCatalog.forget(path);
    throw error;
  }
}

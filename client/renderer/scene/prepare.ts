/*
 * Loads the art for a map and merges it into the renderer, where the painters find it. Catalogues
 * come first, because pictures are looked up in them; then places, ground and people load side by
 * side. `prepareSceneAssets` works from a snapshot, `preparePlace` from a map id alone, and both
 * share the loaders below. Work under way or done is remembered on the renderer, so the two can
 * overlap or repeat. Failures in required scenery reject the whole task, while those of optional
 * art and people are mostly logged and leave the rest usable.
 */
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import type { MapRecord } from '../../../shared/types/world.ts';
import { GAME_NPC_SKINS } from '../../../shared/town/npc-cast.ts';
import { getMap, objectsInSnapshot, objectsOn } from '../../../shared/world/world.ts';
import { loadingProgress } from '../../start/loading-progress.ts';
import type { FrameRecord, ScenePackage } from '../art-formats.ts';
import { characterLoaders, rowsOf } from '../painters.ts';
import type { PlaceArt, Skinned } from '../painters.ts';
import type { Renderer } from '../renderer.ts';
import { loadMapScene, loadSceneCatalog, MissingCatalog } from '../scene-catalog.ts';
import { loadSprite } from '../sprite-loader.ts';
import type { CharacterView } from '../surface.ts';
import { loadActivities } from './activities.ts';
import { DROP_PICTURES } from './drops.ts';
import { loadGroundArt, prepareGround } from './ground.ts';
import { prepareLastLook } from './last-look.ts';

/** Prepares everything that a snapshot's map shows: scenery, places, people and ground. */
export async function prepareSceneAssets(renderer: Renderer, state: StateSnapshot): Promise<void> {
  const map = getMap(state.self.mapId);
  const tell = (stage: string): void => {
    // The player may have gone to another map while this one loads; its messages must not replace
    // those of the new map.
    if (renderer.latestState?.self.mapId === map.id) loadingProgress.stage(stage, map.label);
  };
  loadingProgress.stage('กำลังอ่านและตรวจรายการภาพแผนที่…', map.label);
  const inCatalogues = async (): Promise<void> => {
    await readCatalogues(renderer, map);
    tell('กำลังโหลดและถอดรหัสภาพฉาก…');
    // The ground waits for the places, as loading them fills the renderer with art.
    const ground = loadPlaces(renderer, map).then(() => prepareGround(renderer, state));
    await Promise.all([ground, loadDogs(renderer, state), preparePeople(renderer, state)]);
  };
  // Players take longest but are made in a worker, so the ground is painted meanwhile.
  await Promise.all([preparePlayers(renderer, state), loadGroundArt(renderer, map), inCatalogues()]);

  tell('กำลังเตรียมเฟรมตัวละครและการเคลื่อนไหว…');
  // Comes after the players' own preparation, with the same painter.
  if (renderer.avatar) await renderer.localPlayerMotion.prepare(renderer.avatar, state.self);
  await Promise.all(loadActivities(renderer, state));
}

/** Loads a map's art before the server has sent a state, since most players continue where they left. */
export async function preparePlace(renderer: Renderer, mapId: string): Promise<void> {
  const map = getMap(mapId);
  const inCatalogues = async (): Promise<void> => {
    await readCatalogues(renderer, map);
    await Promise.all([loadPlaces(renderer, map), prepareResidents(renderer, objectsOn(mapId))]);
  };
  await Promise.all([loadGroundArt(renderer, map), inCatalogues(), prepareLastLook(renderer)]);
}

type Catalogues = Pick<ScenePackage, 'manifest' | 'npcs' | 'enemies'>;

/** Loads the map's package, or the general catalogues if it has none. */
async function readCatalogues(renderer: Renderer, map: MapRecord): Promise<void> {
  const scene = await loadMapScene(map.id).catch(orMissing);
  if (scene) return merge(renderer, scene);
  // All maps without a package share one request. The callback clears it after a failure, so the
  // next such map asks again instead of getting the old result.
  renderer.fallbackCatalogTask ??= pageCatalogues(() => (renderer.fallbackCatalogTask = undefined));
  merge(renderer, await renderer.fallbackCatalogTask);
}

/**
 * Only a missing catalogue turns into undefined; any other error goes on to the caller.
 */
function orMissing(error: unknown): undefined {
  if (!(error instanceof MissingCatalog)) throw error;
  console.warn(error.message);
}

/**
 * The scenery's catalogue is required. Without those of people, plain figures are drawn, and the next map tries again.
 */
async function pageCatalogues(askAgain: () => void): Promise<Catalogues> {
  const orPlain = (error: unknown): undefined => {
    askAgain();
    report(error);
  };
  // A kind of people without a registered loader gives undefined, and ends up with the same empty
  // catalogue as a failed one.
  const [manifest, npc, enemy] = await Promise.all([
    loadSceneCatalog<Catalogues['manifest']>('/assets/manifest.json').catch((error: unknown) => {
      askAgain();
      return orMissing(error);
    }),
    characterLoaders
      .npc?.({ lazy: true, skinIds: GAME_NPC_SKINS, url: '/assets/full-skins-v4/game-npcs.json' })
      .catch(orPlain),
    characterLoaders.enemy?.({ lazy: true }).catch(orPlain),
  ]);
  return {
    manifest: manifest ?? { images: {} },
    npcs: npc?.catalog ?? { skins: {} },
    enemies: enemy?.catalog ?? { skins: {} },
  };
}

/**
 * Entries are added to the existing objects, so those of earlier maps stay; for an equal key the
 * newer one wins.
 */
function merge({ manifest, npcAvatar, zombieAvatar }: Renderer, scene: Catalogues): void {
  Object.assign(manifest.images, scene.manifest.images);
  if (npcAvatar) Object.assign(npcAvatar.catalog.skins, scene.npcs.skins);
  if (!zombieAvatar) return;
  Object.assign(zombieAvatar.catalog.skins, scene.enemies.skins);
  zombieAvatar.catalog.specials = { ...zombieAvatar.catalog.specials, ...scene.enemies.specials };
  zombieAvatar.deferredCatalog = true;
}

/** Loads the art of places, once per page. After a failure the rest is kept, and the map can be tried again. */
function loadPlaces(renderer: Renderer, map: MapRecord): Promise<unknown> {
  const { sceneLoads } = renderer;
  let task = sceneLoads.get(map.id);
  if (!task) {
    // A task that ended incomplete is forgotten but still resolves, so this map opens without the
    // optional art and a later visit tries again. A required failure is forgotten too, but
    // rejects.
    task = placeLoads(renderer, map).then(
      (complete) => complete || sceneLoads.delete(map.id),
      (error: unknown) => {
        sceneLoads.delete(map.id);
        throw error;
      },
    );
    // Stored before it ends, so that a second call for the same map waits for the same task.
    sceneLoads.set(map.id, task);
  }
  return task;
}

/** Returns whether everything was loaded, including optional art. */
async function placeLoads(renderer: Renderer, map: MapRecord): Promise<boolean> {
  // A row whose slot is already filled on the renderer isn't loaded again, even for another map.
  const wanted = rowsOf('art').filter(
    ({ slot, when }) => !(slot && renderer[slot as keyof Renderer]) && when(map, renderer),
  );
  // Early art is complete before any other art starts, so later loaders can rely on it.
  await Promise.all(wanted.filter(({ early }) => early).map((art) => loadPlace(renderer, map, art)));
  const outcomes = await Promise.all([
    ...wanted.filter(({ early }) => !early).map((art) => loadPlace(renderer, map, art)),
    ...loadBases(renderer, baseKeys(map)),
    ...loadBases(renderer, DROP_PICTURES).map((load) => load.catch(missing)),
  ]);
  // One false from optional art is enough to make the whole result incomplete.
  return outcomes.every(Boolean);
}

function missing(error: unknown): false {
  console.error('Optional art failed', error);
  return false;
}

async function loadPlace(renderer: Renderer, map: MapRecord, { load, slot, optional }: PlaceArt): Promise<boolean> {
  try {
    const art = await load(renderer, map);
    // A loader that returns undefined leaves its slot empty, and so is asked again for the next
    // map.
    if (slot && art !== undefined) Object.assign(renderer, { [slot]: art });
    return true;
  } catch (error) {
    if (!optional) throw error;
    console.error('Optional art failed', slot, error);
    return false;
  }
}

const BASE_KEYS = ['asphalt', 'pavement', 'crate', 'shelter', 'hospital', 'ruin'];

/**
 * Buildings without a sprite add nothing, and the car is needed only where there are props.
 */
const baseKeys = ({ buildings, props }: MapRecord): string[] => [
  ...BASE_KEYS,
  ...buildings.flatMap(({ sprite }) => sprite ?? []),
  ...(props.length ? ['car'] : []),
];

/**
 * The keys are read from the manifest at the time of the call, so the catalogues must have been
 * merged by then.
 */
const loadDogs = (renderer: Renderer, { pets }: StateSnapshot): Promise<unknown> =>
  Promise.all(
    pets?.length
      ? loadBases(
          renderer,
          Object.keys(renderer.manifest.images).filter((key) => key.startsWith('mod.dog.')),
        )
      : [],
  );

function loadBases({ images, manifest }: Renderer, keys: readonly string[]): Promise<boolean>[] {
  // Keys that the manifest doesn't know are left out silently, and repeated or loaded ones aren't
  // fetched again: with only 'crate' known, ['crate', 'crate', 'ruin'] gives ['crate'].
  const missing = [...new Set(keys)].filter((key) => manifest.images[key] && !images[key]);
  return missing.map(async (key) => {
    images[key] = await loadSprite(manifest.images[key] as FrameRecord);
    return true;
  });
}

async function prepareResidents({ npcAvatar }: Renderer, objects: readonly Skinned[]): Promise<void> {
  // Objects without a skin have nothing to prepare.
  const people = objects.filter(({ skinId }) => skinId);
  if (npcAvatar) await forEachAlone(people, (some) => npcAvatar.prepare(some));
}

/** People whose art fails are drawn plainly; nobody else waits for them. */
async function preparePeople(renderer: Renderer, state: StateSnapshot): Promise<void> {
  const { zombieAvatar } = renderer;
  // The first registered row, if there is one, decides which enemies need art; otherwise the
  // snapshot's own list counts.
  const enemies = rowsOf('enemyArt')[0]?.(state) ?? state.enemies ?? [];
  await Promise.all([
    prepareResidents(renderer, objectsInSnapshot(state) as readonly Skinned[]),
    zombieAvatar && forEachAlone(enemies, (kinds) => zombieAvatar.prepareEntities(kinds, { full: true })),
    ...rowsOf('prepare').map((prepare) => prepare(renderer, state).catch(report)),
  ]);
}

/**
 * Preparing all directions of a crowd takes seconds, so the map opens with the directions that are visible, and the
 * rest follows while it is shown.
 */
async function preparePlayers(renderer: Renderer, { self, players = [] }: StateSnapshot): Promise<void> {
  const { avatar } = renderer;
  if (!avatar) return;
  const everybody: CharacterView[] = [self, ...players];
  // True on the first map and on each change of map, as the renderer's world is still the old one
  // then.
  const entering = !renderer.sceneReady || renderer.world.id !== self.mapId;
  // Everybody is passed, even with equal looks, because they may face different ways. The other
  // branch makes all sides, so there one person per look is enough.
  if (entering && avatar.prepareAsSeen) await avatar.prepareAsSeen(everybody);
  else
    await forEachAlone(distinctLooks(everybody), (people) =>
      avatar.prepareEntities ? avatar.prepareEntities(people) : Promise.all(people.map((one) => avatar.prepare(one))),
    );
}

const report = (error: unknown): void => console.error('Art of somebody failed', error);

/** Prepares all people together or, if that fails, one by one, so that only the faulty one is missing. */
async function forEachAlone<T>(people: readonly T[], prepare: (people: T[]) => Promise<unknown>): Promise<void> {
  if (!people.length) return;
  try {
    // A copy, so that `prepare` may change its list without affecting the second try.
    await prepare([...people]);
  } catch (error) {
    // Somebody who was alone has already failed alone; trying again would only repeat the error.
    if (people.length === 1) return report(error);
    await Promise.all(people.map((one) => prepare([one]).catch(report)));
  }
}

function distinctLooks(people: readonly CharacterView[]): CharacterView[] {
  const looks = new Map<string, CharacterView>();
  for (const person of people) {
    const { appearance, equipmentVisuals, look } = person;
    // Missing fields become null in the JSON, so all people without any of the three share one
    // look, and the first stands for them.
    const key = JSON.stringify([appearance, equipmentVisuals, look]);
    if (!looks.has(key)) looks.set(key, person);
  }
  return [...looks.values()];
}

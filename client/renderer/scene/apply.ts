/*
 * Moves the renderer from its previous snapshot to a new one. `applyState` first updates the
 * avatar art and starts loading, then enters the map if it changed, and only afterwards replaces
 * `stage.state`, because the steps before compare old and new. Picking and motion are fed next,
 * and finally art that is no longer needed is released.
 */
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import type { WorldObject } from '../../../shared/types/world.ts';
import { getMap, objectsOn } from '../../../shared/world/world.ts';
import { resetAutoPresentation } from '../motion/local-motion.ts';
import { rowsOf } from '../painters.ts';
import type { Renderer } from '../renderer.ts';
import { reducedDecorations } from '../render-settings.ts';
import { loadActivities } from './activities.ts';
import { rememberLook } from './last-look.ts';

/** Signs of shops are drawn above everything; shopkeepers like other people. */
const isShopSign = ({ kind, npc }: WorldObject): boolean => kind === 'service' && !npc;

/**
 * With a snapshot at 10000, a cursor at 9900 gives 9900, but one at 7000 is too far behind and
 * gives 10000.
 */
const PAUSE_MS = 2000;

/** The server time of the picture, slightly behind the snapshots. After a pause it jumps to them. */
const drawnTime = ({ motion: { cursor } }: Renderer, time: number): number =>
  cursor !== undefined && time - cursor < PAUSE_MS ? Math.min(time, cursor) : time;

/** Applies a snapshot, from which the next frames are drawn. */
export function applyState(stage: Renderer, state: StateSnapshot, objects: readonly WorldObject[]): void {
  const { avatar } = stage;
  const now = performance.now();
  if (avatar) {
    avatar.reduced = reducedDecorations(stage.renderSettings, stage.prefersReducedMotion);
    avatar.decorationsReduced = stage.reduced;
    avatar.update?.(state, drawnTime(stage, state.time), stage.positions);
    stage.localPlayerMotion
      .prepare(avatar, state.self)
      .catch((error: unknown) => console.error('Own motion art failed', error));
  }
  void loadActivities(stage, state);
  for (const follow of rowsOf('follow')) follow(stage, state);
  // The first snapshot enters its map even if the ids already match, since there is no state yet.
  // This has to come before the terrain check, as entering a map drops the old terrain.
  if (!stage.state || stage.world.id !== state.self.mapId) enterMap(stage, state);
  if (stage.state?.era !== state.era) stage.blows.clear();
  stage.blows.follow(state, avatar);
  if (!stage.terrain) stage.buildTerrain();

  // Needs the previous snapshot, so it must run before `stage.state` is replaced.
  if (resetAutoPresentation(stage.state, state, stage.localMotion.autoCancelSeq)) stage.localMotion.model = undefined;
  stage.sceneObjects = objects as WorldObject[];
  stage.standingObjects = objects.filter((object) => !isShopSign(object));
  stage.state = state;
  const players = state.players ?? [];
  // The own player is added only if the list lacks them, so they don't appear twice.
  stage.everybody = players.some(({ id }) => id === state.self.id) ? players : [...players, state.self];
  stage.receivedAt = now;
  stage.playerPickIndex.update(stage.shownPlayers);
  stage.motion.push(state, now);
  stage.localMotion.push(state, now, state.networkRtt ?? stage.commandRtt ?? 0);
  // Reads `sceneObjects`, so it must follow their assignment above.
  releaseArt(stage, state);
  rememberLook(state.self);
}

function enterMap(stage: Renderer, { self }: StateSnapshot): void {
  const { camera, canvas } = stage;
  const world = getMap(self.mapId);
  stage.world = world;
  stage.shopSigns = objectsOn(world.id).filter(isShopSign);
  stage.blows.clear();
  stage.nameplates.clear();
  stage.positions.clear();
  stage.hitAreas.length = 0;
  stage.nameplateAreas = [];
  // The camera starts at the player instead of travelling there from its place on the former map.
  camera.x = self.x;
  camera.y = self.y;
  stage.dropTerrain();
  if (stage.leftPlaces.enter(stage, world)) stage.entry.keepOnlyCurrent();
  canvas.dataset.scene = world.headquarters ? 'headquarters' : world.trainingYard ? 'training-yard' : world.id;
}

/** Drops art that this map doesn't need. Other scenes must then be prepared again. */
function releaseArt({ npcAvatar, zombieAvatar, sceneObjects, entry }: Renderer, state: StateSnapshot): void {
  const people = npcAvatar?.retainEntities?.(sceneObjects);
  // The first `enemyArt` row may name the enemies whose art is kept; if it gives nothing, the
  // snapshot's list is used, and without that an empty one.
  const enemies = zombieAvatar?.retainEntities?.(rowsOf('enemyArt')[0]?.(state) ?? state.enemies ?? []);
  if (people || enemies) entry.keepOnlyCurrent();
}

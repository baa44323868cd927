import type { Point } from '../../shared/types/world.ts';
import { worldCycle } from '../../shared/world/day-night.ts';
import { levelBrush } from './brush.ts';
import { CHARACTER_HEIGHT } from './character-size.ts';
import { drawSurvivorSurvey } from './combat/survivor-markers.ts';
import { frameDue } from './motion/frame-clock.ts';
import { drawChatBubbles } from './overlays/chat-bubbles.ts';
import { drawVisibilityFog } from './overlays/fog.ts';
import { FreeLines } from './overlays/free-lines.ts';
import { type Box, moveFree, overlap } from './overlays/nameplate-layout.ts';
import { drawRearVisionShadow } from './overlays/rear-shadow.ts';
import { rowsOf } from './painters.ts';
import { characterHitArea } from './picking.ts';
import { reducedDecorations } from './render-settings.ts';
import type { Renderer } from './renderer.ts';
import { shownTime } from './server-time.ts';
import { layBareGround } from './scene/bare-ground.ts';
import { visibleTownDraws } from './scene/culling.ts';
import { orderSceneDraws } from './scene/draw-order.ts';
import { CLICKABLE, drawSceneRecords } from './scene/paint-records.ts';
import { drawRoomWalls } from './scene/room-walls.ts';
import type { BodyArea, DrawRecord, HitArea, Picture, Presented } from './surface.ts';

const LONGEST_STEP = 0.1;
const CAMERA_PACE = 8;
const NIGHT = '#101c18';

/** Paints one frame when one is due. */
export function animate(stage: Renderer, timestamp?: number): void {
  const now = performance.now();
  if (!isDue(stage, timestamp ?? now, now)) return;
  const dt = Math.min(LONGEST_STEP, (now - stage.last) / 1000);
  stage.last = now;
  frameRoom(stage);
  if (!stage.sceneReady || !stage.state || isCovered()) return;
  stage.frameTime = now;
  stage.framePositions = stage.positionsOfFrame;
  stage.framePositions.clear();
  try {
    paint(stage, stage.state, now, dt);
  } finally {
    stage.frameTime = stage.framePositions = stage.frameFaceOffset = undefined;
  }
  stage.frameMs = performance.now() - now;
  stage.quietFrameBudget.recordFrame(stage.frameMs, now);
}

/** Whether the sign-in screen covers the world, so that drawing is unnecessary. */
const isCovered = (): boolean => document.getElementById('welcome')?.classList.contains('hidden') === false;

function isDue(stage: Renderer, timestamp: number, now: number): boolean {
  const saving = stage.combatPowerBudget.active(stage, now);
  if (saving !== stage.combatPowerActive) {
    stage.combatPowerActive = saving;
    stage.resize();
    stage.nextFrame = undefined;
  }
  stage.reduced = saving || reducedDecorations(stage.renderSettings, stage.prefersReducedMotion);
  const fps = stage.quietFrameBudget.fps(stage, now);
  if (fps !== stage.presentationFps) {
    stage.presentationFps = fps;
    stage.nextFrame = undefined;
  }
  return frameDue(stage, timestamp, 1000 / fps);
}

/** Sets the zoom when the player enters a room, and restores it afterwards. */
function frameRoom(stage: Renderer): void {
  if (stage.framedRoom === stage.world.id) return;
  stage.framedRoom = stage.world.id;
  if (stage.outsideZoom !== undefined) stage.zoom = stage.outsideZoom;
  stage.outsideZoom = undefined;
  for (const framing of rowsOf('framing')) {
    const zoom = framing(stage);
    if (zoom === undefined) continue;
    stage.outsideZoom = stage.zoom;
    stage.zoom = zoom;
    return;
  }
}

type State = NonNullable<Renderer['state']>;

function paint(stage: Renderer, state: State, now: number, dt: number): void {
  const live = (state.time ?? Date.now()) + Math.max(0, now - stage.receivedAt);
  const sight = worldCycle(live).playerSight;
  measure(stage, now);
  clear(stage);
  const self = stage.entityPosition(state.self);
  follow(stage, self, dt);
  stage.frameFaceOffset = stage.zoomFaceOffset();

  paintGround(stage, now);
  paintRoute(stage, state);
  for (const draw of rowsOf('underfoot')) draw(stage);
  const { avatar, ctx, width, height, dpr } = stage;
  const shown = shownTime(stage);
  avatar?.paintGroundEffects?.(ctx, stage, shown);
  paintScene(stage, self, now, dt, sight);
  for (const draw of rowsOf('windows')) draw(stage);
  for (const object of stage.shopSigns) stage.drawObject(object, now, dt);

  avatar?.paintEffects?.(ctx, stage, shown);
  for (const draw of rowsOf('effects')) draw(stage, shown, live);
  stage.blows.write(stage, shown, state.self.id);
  paintWeather(stage, now);

  const feet = stage.project(self.x, self.y);
  paintShadow(stage, state.self.id, self, feet, now, sight);
  const { covered } = stage;
  const figure = standingAt(feet, stage.zoom);
  const plates = stage.nameplates.place(stage.characterLabels, width, height, { figure, covered });
  stage.nameplates.draw(stage, plates);
  const bar = stage.targetBar ? [stage.targetBar] : [];
  const { taken } = writeBeside(stage, stage.warnings, [...covered, ...bar]);
  const figures = stage.hitAreas.filter(isFigure).map(withLevel);
  writeBeside(stage, stage.placeLabels, [figure, ...plates, ...taken, ...figures]);
  stage.blows.writeOwn(stage, shown, state.self.id);
  writeNewsAlert(stage, [figure, ...plates]);
  stage.nameplateAreas = plates.filter(({ opacity = 1 }) => opacity >= CLICKABLE);
  drawChatBubbles(ctx, state.chat, plates, width, height, live, state.self.id);
  for (const draw of rowsOf('feedback')) draw(stage, now);
  drawVisibilityFog(ctx, { ...sightCircle(stage, feet, sight), width, height, dpr });
}

function measure(stage: Renderer, now: number): void {
  stage.frameCount++;
  const elapsed = now - stage.fpsAt;
  if (elapsed < 1000) return;
  const { dataset } = stage.canvas;
  dataset.fps = String(Math.round((stage.frameCount * 1000) / elapsed));
  dataset.renderScale = String(stage.dpr);
  stage.frameCount = 0;
  stage.fpsAt = now;
}

function clear(stage: Renderer): void {
  const { ctx, width, height } = stage;
  levelBrush(stage);
  ctx.fillStyle = NIGHT;
  ctx.fillRect(0, 0, width, height);
  stage.hitAreas.length = stage.placeLabels.length = stage.characterLabels.length = stage.warnings.length = 0;
  stage.dropLabelAnchors.length = 0;
  stage.newsAlertPosition = stage.targetBar = undefined;
}

function follow({ camera, prefersReducedMotion }: Renderer, focus: Point, dt: number): void {
  const share = prefersReducedMotion ? 1 : 1 - Math.exp(-CAMERA_PACE * dt);
  camera.x += (focus.x - camera.x) * share;
  camera.y += (focus.y - camera.y) * share;
}

function paintGround(stage: Renderer, now: number): void {
  const { world } = stage;
  for (const draw of rowsOf('beyond')) draw(stage);
  const room = rowsOf('room').find(({ when }) => when(world, stage));
  if (room) room.draw(stage, now);
  else paintTerrain(stage);
  for (const draw of rowsOf('inlay')) draw(stage, now);
  if (world.indoor && (!room || room.plainWalls)) drawRoomWalls(stage);
  for (const draw of rowsOf('ground')) draw(stage, now);
  drawSurvivorSurvey(stage);
}

function paintTerrain(stage: Renderer): void {
  const { terrain, terrainOrigin } = stage;
  if (!terrain?.width) return;
  if (stage.terrainInPart) layBareGround(stage);
  layGround(stage, terrain, terrainOrigin);
  for (const { canvas, origin } of stage.terrainPanes) layGround(stage, canvas, origin);
}

function layGround(stage: Renderer, painted: Picture, origin: Point): void {
  const { ctx, zoom } = stage;
  const at = stage.project(0, 0);
  const [x, y, w, h] = [at.x - origin.x * zoom, at.y - origin.y * zoom, painted.width * zoom, painted.height * zoom];
  if (x < stage.width && y < stage.height && x + w > 0 && y + h > 0) ctx.drawImage(painted, x, y, w, h);
}

/** Draws the player's route, starting where the character is drawn. */
function paintRoute(stage: Renderer, { self }: State): void {
  const { ctx, localMotion, world } = stage;
  const predicted = localMotion.model?.mapId === world.id;
  const route = predicted ? localMotion.route() : (self.path ?? []);
  const end = route.at(-1);
  if (!end) return;
  ctx.save();
  ctx.beginPath();
  for (const point of [predicted ? (localMotion.display ?? self) : self, ...route]) {
    const p = stage.project(point.x, point.y);
    ctx.lineTo(p.x, p.y);
  }
  ctx.setLineDash([3, 6]);
  ctx.strokeStyle = '#d1c79555';
  ctx.lineWidth = 1;
  ctx.stroke();
  ctx.restore();
  const p = stage.project(end.x, end.y);
  stage.ring(p.x, p.y, 10, '#cfbb85');
}

function paintScene(stage: Renderer, self: Presented, now: number, dt: number, sight: number): void {
  const { directionalVisibility, world, canvas, recordAlphas } = stage;
  const all = stage.drawList.assemble(dt);
  const near = visibleTownDraws(stage, all);
  directionalVisibility.begin(self, world.id, now, sight);
  recordAlphas.clear();
  const seen = stage.seenRecords;
  seen.length = 0;
  const arriving: DrawRecord[] = [];
  for (const record of near) {
    const { position, visionSelf } = record;
    if (record.isDressing) continue;
    const alpha = position && !visionSelf ? directionalVisibility.alpha(visionKey(record, position), position) : 1;
    if (alpha <= 0) continue;
    if (alpha < 1) recordAlphas.set(record, alpha);
    if (record.arrives && record.visible?.()) arriving.push(record);
    else seen.push(record);
  }
  if (arriving.length) seen.push(...stage.newcomers.admit(arriving, self, stage.frameMs));
  note(canvas, 'sceneDraws', near.length);
  note(canvas, 'sceneCulled', all.length - near.length);
  note(canvas, 'directionalCulled', near.length - seen.length);
  drawSceneRecords(stage, orderSceneDraws(seen, stage));
}

/** Writes an attribute for diagnostics, only if it has changed. */
function note({ dataset }: HTMLCanvasElement, name: string, value: number): void {
  const text = String(value);
  if (dataset[name] !== text) dataset[name] = text;
}

const visionKey = ({ visionKey: key }: DrawRecord, { id, x, y }: NonNullable<DrawRecord['position']>): string =>
  key ?? id ?? `${x}:${y}`;

function paintWeather({ ctx, width, height, world, reduced }: Renderer, now: number): void {
  ctx.fillStyle = world.palette.ambient;
  ctx.fillRect(0, 0, width, height);
  if (reduced || world.indoor) return;
  ctx.beginPath();
  for (let i = 0; i < 75; i++) {
    const x = (i * 173.4 + now * 0.07) % width;
    const y = (i * 97.2 + now * 0.32) % height;
    ctx.moveTo(x, y);
    ctx.lineTo(x - 3, y + 9);
  }
  ctx.strokeStyle = '#bbc6b118';
  ctx.lineWidth = 1;
  ctx.stroke();
}

const sightCircle = ({ zoom, world, reduced }: Renderer, { x, y }: Point, radius: number) => ({
  x,
  y,
  zoom,
  tileWidth: world.tileWidth,
  tileHeight: world.tileHeight,
  radius,
  reduced,
});

function paintShadow(stage: Renderer, id: string, self: Presented, feet: Point, time: number, radius: number): void {
  const { ctx, zoom, hitAreas, width, height } = stage;
  const body = hitAreas.find((area): area is BodyArea => area.id === id && area.shape === 'body');
  drawRearVisionShadow(ctx, {
    ...sightCircle(stage, feet, radius),
    facing: self.facing,
    time,
    width,
    height,
    exclude: body ?? characterHitArea('target', id, feet.x, feet.y, CHARACTER_HEIGHT, zoom),
  });
}

/** The area of a standing figure without the top of the head, above which its name hangs. */
const standingAt = ({ x, y }: Point, zoom: number): Box => ({
  x: x - 16 * zoom,
  y: y - (CHARACTER_HEIGHT - 12) * zoom,
  width: 32 * zoom,
  height: (CHARACTER_HEIGHT - 12) * zoom,
});

/** Players and enemies, which texts must not cover. */
const isFigure = (area: HitArea): area is BodyArea => area.type === 'target' && area.shape === 'body';

const LEVEL = 22;

/** The area of a figure including an enemy's level, but without the extra margin for touches. */
const withLevel = ({ x, top, bottom, halfWidth }: BodyArea): Box => ({
  x: x - halfWidth / 2,
  y: top - LEVEL,
  width: halfWidth,
  height: bottom - top + LEVEL,
});

/** Writes texts where they cover nothing that is taken, nor each other. */
function writeBeside(stage: Renderer, texts: readonly (() => void)[], taken: readonly Box[]): FreeLines {
  const { width, height } = stage;
  const beyond = [-width, width].map((x) => ({ x, y: 0, width, height }));
  const lines = new FreeLines([...taken, ...beyond]);
  stage.freeLines = lines;
  try {
    for (const write of texts) write();
  } finally {
    stage.freeLines = undefined;
  }
  return lines;
}

/** Draws the news sign above the reporter's head and above anything that would cover it. It answers as he does. */
function writeNewsAlert(stage: Renderer, taken: readonly Box[]): void {
  const { ctx, newsAlertPosition: at, covered } = stage;
  if (!at) return;
  const box = { x: at.x - 48, y: at.y - 14, width: 96, height: 29 };
  moveFree(box, taken);
  if (covered.some((widget) => overlap(box, widget))) return;
  ctx.fillStyle = '#17312df0';
  ctx.fillRect(box.x, box.y, box.width, box.height);
  ctx.strokeStyle = '#e6c976';
  ctx.lineWidth = 2;
  ctx.strokeRect(box.x, box.y, box.width, box.height);
  stage.text('มีข่าวใหม่!', at.x, box.y + 19, '#fff0bd', 14);
  const area = { x: at.x, top: box.y, bottom: box.y + box.height, halfWidth: box.width / 2 };
  stage.hitAreas.push({ type: 'object', id: 'town-news', shape: 'body', ...area });
}

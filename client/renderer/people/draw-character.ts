import type { Point } from '../../../shared/types/world.ts';
import { blocked } from '../../../shared/world/world.ts';
import { t } from '../../language/i18n.ts';
import { CHARACTER_HEIGHT, characterHeight } from '../character-size.ts';
import { drawBossSignature } from '../combat/boss-signature.ts';
import { drawLegacyEnemyAttack } from '../combat/legacy-enemy.ts';
import { drawTacticalTelegraph } from '../combat/telegraph.ts';
import { screenDirection } from '../directions.ts';
import { rowsOf } from '../painters.ts';
import type { Figure } from '../painters.ts';
import { characterHitArea } from '../picking.ts';
import { reducedDecorations } from '../render-settings.ts';
import type { Renderer } from '../renderer.ts';
import { scenePointVisible } from '../scene/culling.ts';
import { serverTime, shownTime } from '../server-time.ts';
import type { CharacterView } from '../surface.ts';
import { drawAfkSleep } from './afk-sleep.ts';
import { showMoment, viewOf } from './actor-views.ts';
import type { ActorView } from './actor-views.ts';
import { drawPlainFigure } from './plain-figure.ts';

const OFF_SCREEN = 100;

const TAXI_TEXTS: Readonly<Record<string, string>> = {
  boarding: 'กำลังขึ้นวิน',
  riding: 'กำลังนั่งวิน',
  alighting: 'กำลังลงวิน',
};

/** Draws one character with all that belongs to it: shadow, ring, warnings, body, bar, name and the area to click. */
export function drawCharacter(stage: Renderer, entity: CharacterView, time: number, npc: boolean): void {
  const view = viewOf(entity, npc);
  const figure = figureOf(stage, view, entity, time, npc);
  if (takes('bed', stage, figure) || entity.dead || isOffScreen(stage, entity, figure.point)) return;

  const { ctx, zoom } = stage;
  const { point, enemy, self, selected } = figure;
  if (enemy) {
    for (const draw of rowsOf('under')) draw(stage, figure);
    drawBossSignature(ctx, stage.project, figure.entity, figure.now, {
      isBlocked: blocked,
      // Of others' fights it would show who hides behind a house.
      write: selected ? (name, x, y) => stage.warnings.push(() => stage.text(name, x, y, '#ffe9cf', 13)) : undefined,
    });
  }
  drawShadow(stage, point);
  if (selected) stage.ring(point.x, point.y, 21 * zoom, enemy ? '#d19b62' : '#b7c181', 2);
  else if (self) stage.ring(point.x, point.y, 17 * zoom, '#9cb28655', 1);
  if (enemy) drawTacticalTelegraph(stage, figure.entity, figure.strikeNow);
  for (const draw of rowsOf('behind')) draw(stage, figure);
  if (!takes('body', stage, figure)) drawBody(stage, figure);
  if (entity.vehicle?.taxi)
    stage.text(TAXI_TEXTS[entity.vehicle.phase ?? ''] ?? 'นั่งวิน', point.x, point.y + 24 * zoom, '#ffd18d', 10);
  const front = rowsOf('front');
  for (let i = front.length - 1; i >= 0; i--) front[i]!(stage, figure);
  if (!npc && !enemy && entity.warpProtected) drawWarpProtection(stage, point);
  label(stage, figure, view);
}

function takes(hook: 'bed' | 'body' | 'pose', stage: Renderer, figure: Figure): boolean {
  for (const paint of rowsOf(hook)) if (paint(stage, figure)) return true;
  return false;
}

function figureOf(stage: Renderer, view: ActorView, entity: CharacterView, time: number, npc: boolean): Figure {
  const { figure, state, zoom, receivedAt } = stage;
  const pose = stage.entityPosition(entity);
  showMoment(view, entity, pose);
  const shown = view.shown;
  figure.entity = shown;
  stage.project(pose.x, pose.y, figure.point);
  figure.foot = figure.point.y + 2;
  figure.worldHeight = characterHeight(entity, stage.world);
  figure.height = figure.worldHeight * zoom;
  figure.direction = screenDirection(pose.facing);
  figure.time = shown.mapNpcStill ? 0 : time;
  figure.now = pose.presentationTime ?? (state?.time ?? 0) + Math.max(0, figure.time - receivedAt);
  figure.strikeNow = pose.presentationTime ?? serverTime(stage, figure.time);
  figure.npc = npc;
  figure.enemy = !npc && Boolean(entity.kind) && entity.kind !== 'medic';
  figure.self = entity.id === state?.self.id;
  figure.selected = entity.id === state?.self.target || Boolean(entity.struckDown?.targeted);
  return figure;
}

function isOffScreen(stage: Renderer, entity: CharacterView, { x, y }: Point): boolean {
  if (stage.world.id === 'shelter') return !scenePointVisible(stage, stage.entityPosition(entity));
  return x < -OFF_SCREEN || y < -OFF_SCREEN || x > stage.width + OFF_SCREEN || y > stage.height + OFF_SCREEN;
}

function drawShadow({ ctx, zoom }: Renderer, { x, y }: Point): void {
  ctx.fillStyle = '#00000050';
  ctx.beginPath();
  ctx.ellipse(x, y + 2, 15 * zoom, 7 * zoom, 0, 0, Math.PI * 2);
  ctx.fill();
}

function drawBody(stage: Renderer, figure: Figure): void {
  if (figure.npc) drawNpc(stage, figure);
  else if (figure.enemy) drawEnemy(stage, figure);
  else drawPlayer(stage, figure);
}

/** Whether the skin is loaded, since `paint` throws otherwise. */
const hasSkin = ({ npcAvatar }: Renderer, { skinId }: CharacterView): boolean =>
  Boolean(npcAvatar && skinId && Object.hasOwn(npcAvatar.catalog.skins, skinId));

function drawNpc(stage: Renderer, { entity, point, foot, height, direction, time }: Figure): void {
  const { ctx, npcAvatar, reduced } = stage;
  if (!hasSkin(stage, entity)) return drawPlainFigure(ctx, { ...entity, npc: true }, point.x, foot, height, direction);
  npcAvatar!.paint(ctx, entity, point.x, foot, height, direction, reduced ? 0 : time);
}

function drawPlayer(stage: Renderer, figure: Figure): void {
  const { ctx, zoom, reduced, avatar } = stage;
  const { entity, point, now, direction } = figure;
  if (!avatar) return;
  stage.drawAura(entity, point, figure.time);
  avatar.reduced = reducedDecorations(stage.renderSettings, stage.prefersReducedMotion);
  avatar.decorationsReduced = reduced;
  avatar.onFootContact = stage.onRigFootContact;
  const pose = avatar.receivedPose?.(entity, now, zoom);
  const thrown = pose && (pose.x || pose.y || pose.angle) ? pose : undefined;
  if (thrown) {
    ctx.save();
    ctx.translate(point.x + thrown.x, point.y + thrown.y);
    ctx.rotate(thrown.angle);
    ctx.translate(-point.x, -point.y);
  }
  if (!takes('pose', stage, figure)) {
    entity.fishingLineTarget = entity.fishing?.auto ? rowsOf('fishingLine')[0]?.(stage) : undefined;
    avatar.paint(ctx, entity, point.x, figure.foot, figure.height, direction, figure.time, now);
  }
  if (thrown) ctx.restore();
}

const STEADY = [0, 0] as const;

/** Milliseconds by which an enemy's legs are ahead of the clock, as a crowd would march in step otherwise. */
function strideOf(id: string): number {
  let ahead = 0;
  for (let i = 0; i < id.length; i++) ahead = ((ahead + id.charCodeAt(i)) * 767) % 1240;
  return ahead;
}

function drawEnemy(
  stage: Renderer,
  { entity, point, foot, height, worldHeight, direction, time, strikeNow }: Figure,
): void {
  const { ctx, zoom, avatar, zombieAvatar } = stage;
  const knock = avatar?.hitOffset?.(entity, strikeNow, zoom) ?? STEADY;
  const angle = avatar?.hurtAngle?.(entity, strikeNow) ?? 0;
  const steps = time + strideOf(entity.id);
  const x = point.x + knock[0];
  const y = foot + knock[1];
  if (angle) {
    ctx.save();
    ctx.translate(point.x, point.y);
    ctx.rotate(angle);
    ctx.translate(-point.x, -point.y);
  }
  if (!zombieAvatar?.paintReady(ctx, entity, x, y, height, direction, steps, strikeNow))
    drawLegacyEnemyAttack(stage, x, y + 1, worldHeight, entity, direction, steps, strikeNow);
  avatar?.paintHitFlash?.(ctx, stage, entity, x, y, height, direction, steps, strikeNow);
  if (angle) ctx.restore();
}

function drawWarpProtection({ ctx, zoom }: Renderer, { x, y }: Point): void {
  ctx.save();
  ctx.strokeStyle = ctx.shadowColor = '#39ff4d';
  ctx.shadowBlur = 18 * zoom;
  ctx.lineWidth = 3;
  ctx.beginPath();
  ctx.ellipse(x, y, 20 * zoom, 10 * zoom, 0, 0, Math.PI * 2);
  ctx.stroke();
  ctx.restore();
}

/** Adds name plate, labels and clickable area. */
function label(stage: Renderer, figure: Figure, view: ActorView): void {
  const { ctx, zoom, hitAreas } = stage;
  const { entity, point, npc, enemy, self } = figure;
  const visible = visibleHeight(stage, figure);
  const line = point.y - (heightBy('poseHeight', stage, figure) ?? visible) * zoom;
  if (enemy) stage.text(`Lv.${entity.level ?? 1}`, point.x, line - 8, undefined, 11);
  if (!npc && !enemy) drawAfkSleep(ctx, entity, point.x, figure.foot, visible, zoom, figure.time, stage.reduced);
  requestPlate(stage, figure, view, line);

  const guarded = entity.kind === 'camp-guard' || entity.npcDefender;
  if (enemy || (!npc && !self) || guarded) drawHealth(stage, figure);
  if (entity.vehicle?.taxi || (entity.warpProtected && !npc && !self)) return;
  hitAreas.push(characterHitArea(npc ? 'object' : 'target', entity.id, point.x, point.y, visible, zoom));
}

function heightBy(hook: 'bodyHeight' | 'poseHeight', stage: Renderer, figure: Figure): number | undefined {
  for (const height of rowsOf(hook)) {
    const tall = height(stage, figure);
    if (tall !== undefined) return tall;
  }
  return undefined;
}

function visibleHeight(stage: Renderer, figure: Figure): number {
  const { entity, npc, worldHeight } = figure;
  if (!npc) return heightBy('bodyHeight', stage, figure) ?? worldHeight;
  if (entity.trainingRole || !hasSkin(stage, entity)) return worldHeight;
  return stage.npcAvatar!.height(entity, CHARACTER_HEIGHT * (stage.world.headquarters ? 1.3 : 1));
}

const PLATE_RADIUS = 4;
const NOTICE_RADIUS = 6;
/** Plate priorities of important NPCs; the first two are visible from farther away. */
const PRIORITIES: Readonly<Record<string, number>> = { 'city-builder': 2.5, 'town-news': 3.1, 'supply-delivery': 3.2 };

function requestPlate(stage: Renderer, figure: Figure, view: ActorView, line: number): void {
  const { point, npc, enemy, self, selected } = figure;
  const { entity } = figure;
  if ((enemy && !selected) || entity.id === 'fishing-keeper') return;
  if (!self && !selected && !isNear(stage, entity, npc)) return;
  const { plate } = view;
  const { options } = plate;
  options.self = self;
  options.selected = selected;
  options.npc = npc;
  options.viewportWidth = stage.width;
  options.dpr = stage.dpr;
  options.detail = detailOf(stage, figure);
  const priority = self ? 4 : selected ? 3 : npc ? (PRIORITIES[entity.id] ?? 2) : 1;
  stage.characterLabels.push(plate.place(stage.nameplates, point.x, line - (enemy ? 18 : 0), priority));
}

function isNear(stage: Renderer, entity: CharacterView, npc: boolean): boolean {
  const self = stage.state && stage.entityPosition(stage.state.self);
  const at = stage.entityPosition(entity);
  const radius = npc && (entity.id === 'city-builder' || entity.id === 'town-news') ? NOTICE_RADIUS : PLATE_RADIUS;
  return Boolean(self && Math.hypot(at.x - self.x, at.y - self.y) <= radius);
}

function detailOf({ state }: Renderer, { entity, self, selected }: Figure): string {
  const { action, survivorTitle } = entity;
  const busy = (self || selected) && action && action.type !== 'train' && (action.until ?? 0) > (state?.time ?? 0);
  return (busy && action.label && t(action.label)) || survivorTitle?.name || '';
}

function drawHealth(stage: Renderer, { entity, point, enemy, selected }: Figure): void {
  const { ctx, blows } = stage;
  const width = selected ? 44 : 30;
  const x = point.x - width / 2;
  const y = point.y + 12;
  if (selected) stage.targetBar = { x, y, width, height: 4 };
  const share = Math.min(1, Math.max(0, blows.healthOf(entity, shownTime(stage)) / (entity.maxHp || 1)));
  ctx.fillStyle = '#0b100eaa';
  ctx.fillRect(x, y, width, 4);
  ctx.fillStyle = enemy ? '#935444' : '#77936d';
  ctx.fillRect(x, y, width * share, 3);
}

import type { EnemyActor } from '../../../shared/types/actors.ts';
import type { Point } from '../../../shared/types/world.ts';
import type { Brush, Camera, CharacterView, Stage, Surface } from '../surface.ts';

type Enemy = CharacterView | EnemyActor;

const ARC_POINTS = 20;
const HALF_ANGLE = Math.acos(0.45);

/** Pixels below the feet at which words clear the bar of the health. */
export const BELOW_BAR = 35;

const EFFECTS: Readonly<Record<string, string>> = { mark: 'จุดอ่อน', exposed: 'เปิดแนวป้องกัน', slow: 'ชะลอ' };

/** The outline of the area that an ordinary attack will hit, in tiles: the enemy's position, then an arc. */
export function tacticalTelegraphPoints(
  enemy: Enemy,
  now: number,
): { points: Point[]; progress: number; danger: boolean } | undefined {
  const { action } = enemy;
  if (action?.type !== 'attack' || action.special || !Number.isFinite(action.strikeAt)) return undefined;
  const { at, strikeAt = 0 } = action;
  if (!(now >= at && now < strikeAt)) return undefined;
  const radius = Math.min(3, Math.max(0.8, action.range ?? enemy.attackRange ?? 1.3));
  const facing = action.facing ?? enemy.facing ?? 0;
  const points: Point[] = [{ x: enemy.x, y: enemy.y }];
  for (let i = 0; i <= ARC_POINTS; i++) {
    const angle = facing - HALF_ANGLE + (2 * HALF_ANGLE * i) / ARC_POINTS;
    points.push({ x: enemy.x + Math.cos(angle) * radius, y: enemy.y + Math.sin(angle) * radius });
  }
  const progress = Math.min(1, Math.max(0, (now - at) / Math.max(1, strikeAt - at)));
  return { points, progress, danger: Boolean(enemy.bossId || enemy.miniBoss) };
}

/** Draws the warning of an attack, or the enemy's condition as a word. */
export function drawTacticalTelegraph(
  stage: Surface & Camera & Brush & Pick<Stage, 'state' | 'warnings'>,
  enemy: Enemy,
  now: number,
): void {
  const cone = tacticalTelegraphPoints(enemy, now);
  if (cone) drawCone(stage, cone);
  const isTarget = stage.state?.self.target === enemy.id;
  const word = cone ? (isTarget ? 'กำลังง้าง · เดินหลบ' : '') : conditionOf(enemy, now);
  if (!word) return;
  const p = stage.project(enemy.x, enemy.y);
  const y = p.y + Math.max(23 * stage.zoom, BELOW_BAR);
  // Over everything, words about others would betray who hides behind a house.
  if (!isTarget) return stage.text(word, p.x, y, undefined, 11);
  stage.warnings.push(() => stage.text(word, p.x, Math.min(y, stage.height - 4), undefined, 11));
}

function drawCone(
  { ctx, zoom, project }: Surface & Camera,
  { points, progress, danger }: NonNullable<ReturnType<typeof tacticalTelegraphPoints>>,
): void {
  ctx.save();
  tracePolygon(ctx, project, points);
  ctx.fillStyle = danger ? 'rgba(225,88,59,.17)' : 'rgba(238,176,64,.12)';
  ctx.fill();
  ctx.globalAlpha *= 0.5 + 0.5 * progress;
  ctx.strokeStyle = danger ? '#ef7658' : '#edbb63';
  ctx.lineWidth = Math.max(1, 1.5 * zoom);
  ctx.stroke();
  ctx.restore();
}

/** The word below an enemy. "Missed" has priority, as both would be at the same place. */
function conditionOf(enemy: Enemy, now: number): string {
  const missed = enemy.action?.missed && (enemy.action.until ?? 0) > now;
  if (missed || (enemy.tacticalStaggerUntil ?? 0) > now) return 'เสียหลัก';
  if (!enemy.roleEffects?.length) return '';
  const words = enemy.roleEffects
    .filter(({ until }) => until > now)
    .map(({ type }) => EFFECTS[String(type)])
    .filter(Boolean);
  return [...new Set(words)].join(' · ');
}

export function tracePolygon(
  ctx: CanvasRenderingContext2D,
  project: Camera['project'],
  points: readonly Point[],
): void {
  ctx.beginPath();
  for (const { x, y } of points) {
    const p = project(x, y);
    ctx.lineTo(p.x, p.y);
  }
  ctx.closePath();
}

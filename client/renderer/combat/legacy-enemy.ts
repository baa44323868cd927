import { CHARACTER_HEIGHT } from '../character-size.ts';
import type { Direction } from '../directions.ts';
import { drawEnemyAttackCue, enemyAttackPose } from '../enemy-attack.ts';
import { drawPlainFigure } from '../people/plain-figure.ts';
import type { CharacterView, Stage } from '../surface.ts';

const WIDTH = 96;
const STEP_MS = 300;

/** Draws enemies without art of their own: a sprite of the map's catalogue, or a plain figure. */
export function drawLegacyEnemyAttack(
  stage: Stage,
  x: number,
  y: number,
  worldHeight: number,
  entity: CharacterView,
  direction: Direction,
  time: number,
  now: number,
): void {
  const { ctx, zoom, manifest } = stage;
  const pose = enemyAttackPose(entity.action, now, direction);
  const key = spriteKey(stage, entity, direction, time);
  const record = manifest.images[key];
  ctx.save();
  if (pose) {
    drawEnemyAttackCue(ctx, x, y, zoom, pose);
    ctx.translate(x + pose.x * zoom, y + pose.y * zoom);
    ctx.rotate(pose.tilt);
  } else ctx.translate(x, y);
  if (record) {
    const width = (WIDTH * zoom * worldHeight) / CHARACTER_HEIGHT;
    const margin =
      record.footY === undefined ? 0 : ((record.height ?? 0) - record.footY) * (width / (record.width || 1));
    stage.sprite(key, 0, margin, width);
  } else drawPlainFigure(ctx, entity, 0, 0, worldHeight * zoom, direction, time);
  ctx.restore();
}

function spriteKey({ manifest }: Stage, { walking }: CharacterView, direction: Direction, time: number): string {
  const steps = walking ? manifest.animations?.['zombie']?.[direction] : undefined;
  return steps?.length ? steps[Math.floor(time / STEP_MS) % steps.length]! : `zombie.${direction}`;
}

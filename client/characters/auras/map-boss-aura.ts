/*
 * Draws puffs of one shared picture that rise and fade while they circle a living map boss. The
 * caller draws twice, without and with `front`, around the body; both calls need the same time, or
 * a puff could be drawn twice or not at all.
 */
import { makeDrawing } from '../../renderer/images/canvas.ts';
import type { CharacterView } from '../../renderer/surface.ts';

/** Red smoke that circles the boss of a map, half of it behind the body and half in front. */

const { PI, sin, cos } = Math;

/**
 * A missing `hp` counts as 0, so such a character gets no smoke.
 */
export const hasMapBossAura = ({ bossId, dungeonBoss, dead, hp }: Partial<CharacterView>): boolean =>
  Boolean(bossId && !dungeonBoss && !dead && (hp ?? 0) > 0);

export interface BossSmoke {
  x: number;
  y: number;
  height: number;
  time?: number;
  reduced?: boolean;
  front?: boolean;
}

export function drawMapBossAura(
  ctx: CanvasRenderingContext2D,
  boss: Partial<CharacterView>,
  { x, y, height, time = 0, reduced = false, front = false }: BossSmoke,
): void {
  if (!hasMapBossAura(boss)) return;
  const count = reduced ? 6 : 16;
  ctx.save();
  ctx.imageSmoothingEnabled = true;
  // Kept as a factor, so that smoke fades along with whatever the caller is fading.
  const alpha = ctx.globalAlpha;
  for (let i = 0; i < count; i++) {
    const angle = 2.399963 * i + (reduced ? 0 : time / 6500);
    // A positive sine lies lower on the screen and so nearer; a sine of exactly 0 counts as
    // behind.
    if (sin(angle) > 0 !== front) continue;
    // The half step keeps still puffs off phases 0 and 1, where they would be invisible: six of
    // them run from 1/12 to 11/12.
    const phase = reduced ? (i + 0.5) / count : (time / 2600 + i / count) % 1;
    const radius = height * (0.32 + 0.1 * phase);
    const size = height * (0.1 + 0.12 * phase);
    const left = x + cos(angle) * radius + 0.025 * height * sin(7 * phase + i) - size;
    const top = y + 0.075 * height * sin(angle) - 0.88 * height * phase - size;
    ctx.globalAlpha = alpha * sin(PI * phase) * (front ? 0.3 : 0.65);
    ctx.drawImage(puff(), left, top, 2 * size, 2 * size);
  }
  ctx.restore();
}

const PUFF = 48;
let painted: HTMLCanvasElement | undefined;

/** One picture for all puffs, as a gradient for each would be computed anew in every frame. */
function puff(): HTMLCanvasElement {
  if (painted) return painted;
  const { canvas, ctx } = makeDrawing(2 * PUFF, 2 * PUFF);
  const smoke = ctx.createRadialGradient(PUFF, PUFF, 0, PUFF, PUFF, PUFF);
  smoke.addColorStop(0, 'rgb(235 32 45)');
  smoke.addColorStop(0.5, 'rgb(174 14 29 / 0.65)');
  smoke.addColorStop(1, 'rgb(92 8 20 / 0)');
  ctx.fillStyle = smoke;
  ctx.beginPath();
  ctx.ellipse(PUFF, PUFF, PUFF, 0.8 * PUFF, 0, 0, 2 * PI);
  ctx.fill();
  return (painted = canvas);
}

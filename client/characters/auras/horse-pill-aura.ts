/*
 * Picks one of six frames by the time and lays it over the player, mostly above the given point.
 * Kinds other than the two listed draw nothing.
 */
import { auraSprite } from './aura-sprites.ts';

/** The spirit over players who took a horse pill: one for its benefit, another for the side effects afterwards. */

export const HORSE_PILL_AURA_FRAME_MS = 160;
export const HORSE_PILL_AURA_FRAME_COUNT = 6;

const SIZE = 110;
const KINDS: readonly unknown[] = ['buff', 'debuff'];

/**
 * Negative times count as 0, since a negative remainder would be no valid index.
 */
export const horsePillAuraFrame = (time: number, reduced = false): number =>
  reduced ? 0 : Math.floor(Math.max(0, time) / HORSE_PILL_AURA_FRAME_MS) % HORSE_PILL_AURA_FRAME_COUNT;

export interface HorsePillAura {
  kind?: unknown;
  x: number;
  y: number;
  scale?: number;
  time?: number;
  reduced?: boolean;
}

export function drawHorsePillAura(
  ctx: CanvasRenderingContext2D,
  { kind, x, y, scale = 1, time = 0, reduced = false }: HorsePillAura,
): void {
  if (!KINDS.includes(kind)) return;
  const frames = Array.from({ length: HORSE_PILL_AURA_FRAME_COUNT }, (_, i) =>
    auraSprite(`/assets/horse-pill-effects-v1/${kind}/${i}.png`),
  );
  // Falls back to the first frame while the current one is not there.
  const image = frames[horsePillAuraFrame(time, reduced)] ?? frames[0];
  if (!image) return;
  const size = SIZE * scale;
  ctx.save();
  ctx.imageSmoothingEnabled = false;
  if (kind === 'buff') ctx.globalCompositeOperation = 'screen';
  ctx.globalAlpha = (kind === 'buff' ? 0.34 : 0.28) + (reduced ? 0 : 0.018 * Math.sin(time / 950));
  // At scale 1 the picture reaches from 102.3 above the point to 7.7 below it.
  ctx.drawImage(image, x - size / 2, y - 0.93 * size, size, size);
  ctx.restore();
}

const TURN_MS = 2400;

/** The bright front of the light and two fainter arcs behind it: angles in radians, opacity and line width. */
const ARCS = [
  [0.8, 0.45, 0.2, 2],
  [0.4, 0.65, 0.5, 2],
  [0, 0.65, 1, 2.5],
] as const;
const ARC = [[0, 0.65, 1, 2]] as const;

/** Draws a light that circles a portal. */
export function drawPortalRing(
  ctx: CanvasRenderingContext2D,
  x: number,
  y: number,
  radius: number,
  time: number,
  { reduced = false, still = false }: { reduced?: boolean; still?: boolean } = {},
): void {
  const angle = still ? 0 : ((time % TURN_MS) / TURN_MS) * 2 * Math.PI;
  ctx.save();
  ctx.lineCap = 'round';
  for (const [behind, length, alpha, width] of reduced ? ARC : ARCS) {
    ctx.beginPath();
    ctx.ellipse(x, y, radius, radius / 2, 0, angle - behind - length, angle - behind);
    ctx.strokeStyle = `rgba(192, 245, 255, ${alpha})`;
    ctx.lineWidth = width;
    ctx.stroke();
  }
  ctx.restore();
}

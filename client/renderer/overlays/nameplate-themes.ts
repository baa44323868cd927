/*
 * Paints the background of a themed name plate directly onto the canvas, in layers: base colour,
 * picture, shading, moving glint and finally two outlines, which therefore stay visible. The
 * origin is moved to the plate's corner, so the helpers all count from (0, 0). The caller's styles
 * and transform are restored at the end.
 */
import type { NameplatePlate, PlateTheme } from './nameplate-layout.ts';

export interface ThemeArt {
  /** Missing until it is loaded. */
  image?: HTMLImageElement;
  /** Missing if the player prefers reduced motion. */
  now?: number;
}

interface ThemeColours {
  base: string;
  missing: string;
  glint: string;
  outer: string;
  inner: string;
}

const COLOURS: Readonly<Record<PlateTheme, ThemeColours>> = {
  diamond: { base: '#0b1b32', missing: '#70d8f3', glint: '#b5f5ff38', outer: '#a5dce9', inner: '#477a90' },
  creator: { base: '#081b24', missing: '#d4b56c', glint: '#f1d18125', outer: '#d7bd7b', inner: '#746243' },
};

const GLINT_MS = 2400;
const GLINT_WIDTH = 20;

/** Draws the animated frame of creators and supporters behind their plate. */
export function drawThemedFrame(
  ctx: CanvasRenderingContext2D,
  { frameWidth: width, height }: NameplatePlate,
  theme: PlateTheme,
  x: number,
  y: number,
  { image, now }: ThemeArt,
): void {
  const colours = COLOURS[theme];
  const trace = (inset: number, radius: number): void => {
    ctx.beginPath();
    ctx.roundRect(inset, inset, width - 2 * inset, height - 2 * inset, radius);
  };
  // An inset of half a pixel lets a line one unit wide fill whole units instead of straddling two.
  const outline = (inset: number, radius: number, colour: string): void => {
    trace(inset, radius);
    ctx.strokeStyle = colour;
    ctx.stroke();
  };
  ctx.save();
  ctx.imageSmoothingEnabled = true;
  ctx.translate(x, y);
  ctx.lineWidth = 1;
  trace(0, 5);
  ctx.fillStyle = colours.base;
  ctx.fill();
  if (image) ctx.drawImage(image, 0, 0, width, height);
  else outline(0.5, 5, colours.missing);
  if (theme === 'diamond') shade(ctx, width, height);
  if (now !== undefined) {
    // A clip can only be undone by restoring, and the outlines after it must not be cut.
    ctx.save();
    trace(2, 3);
    ctx.clip();
    // At 6000 ms the remainder is 1200, so the glint is halfway across.
    glint(ctx, width, height, colours.glint, (now % GLINT_MS) / GLINT_MS);
    ctx.restore();
  }
  outline(0.5, 5, colours.outer);
  outline(2.5, 3, colours.inner);
  ctx.restore();
}

/** Darkens the middle behind the name. */
function shade(ctx: CanvasRenderingContext2D, width: number, height: number): void {
  const band = ctx.createLinearGradient(12, 0, width - 12, 0);
  for (const [stop, colour] of [
    [0, '#07162900'],
    [0.25, '#07162977'],
    [0.75, '#07162977'],
    [1, '#07162900'],
  ] as const)
    band.addColorStop(stop, colour);
  ctx.fillStyle = band;
  ctx.fillRect(12, 0, width - 24, height);
}

function glint(ctx: CanvasRenderingContext2D, width: number, height: number, colour: string, progress: number): void {
  // The middle runs from 13 pixels before the plate to 13 behind it. The glint reaches only 10 to
  // each side, so its jump back to the start stays hidden by the clip.
  const middle = -13 + (width + 26) * progress;
  const light = ctx.createLinearGradient(middle - GLINT_WIDTH / 2, 0, middle + GLINT_WIDTH / 2, 0);
  // Keeps '#rrggbb' and sets the alpha to zero, so glint colours must be written with eight
  // digits.
  light.addColorStop(0, `${colour.slice(0, 7)}00`);
  light.addColorStop(0.5, colour);
  light.addColorStop(1, `${colour.slice(0, 7)}00`);
  ctx.fillStyle = light;
  ctx.fillRect(middle - GLINT_WIDTH / 2, 0, GLINT_WIDTH, height);
}

import type { SelfState } from '../../../shared/types/self.ts';
import type { PlayerPainter } from '../../renderer/painters.ts';
import type { CharacterView } from '../../renderer/surface.ts';

/** Where the figure is painted first, to see where it is: small, as its pixels are read back. */
const WIDTH = 256;
const HEIGHT = 320;
const FEET = { x: 128, y: 275 };
const DRAWN_HEIGHT = 200;
const HEAD_AND_SHOULDERS = 0.36;
const ROOM_ABOVE = 2;

/** The first and last rows that aren't empty: top inclusive, bottom exclusive. */
export function paintedRows(pixels: Uint8ClampedArray, width: number): { top: number; bottom: number } | undefined {
  const row = width * 4;
  const holds = (y: number): boolean => {
    for (let i = y * row + 3; i < (y + 1) * row; i += 4) if (pixels[i]) return true;
    return false;
  };
  const height = pixels.length / row;
  let top = 0;
  while (top < height && !holds(top)) top++;
  if (top === height) return undefined;
  let bottom = height;
  while (!holds(bottom - 1)) bottom--;
  return { top, bottom };
}

/** The player standing still, whatever they are doing. */
export const atEase = (character: SelfState): CharacterView => ({
  ...character,
  walking: false,
  action: undefined,
  resting: undefined,
  fishing: undefined,
  training: undefined,
});

/**
 * Paints the player's head and shoulders. They are located by looking at the painted pixels, as painters place figures
 * differently.
 */
export function paintHudPortrait(painter: PlayerPainter, canvas: HTMLCanvasElement, character: SelfState): boolean {
  const scratch = document.createElement('canvas');
  scratch.width = WIDTH;
  scratch.height = HEIGHT;
  const still = atEase(character);
  const paint = (ctx: CanvasRenderingContext2D, x: number, y: number, height: number): void => {
    ctx.imageSmoothingEnabled = false;
    painter.paint(ctx, still, x, y, height, 'south', 0, 0);
  };
  const ctx = scratch.getContext('2d', { willReadFrequently: true })!;
  paint(ctx, FEET.x, FEET.y, DRAWN_HEIGHT);

  const rows = paintedRows(ctx.getImageData(0, 0, WIDTH, HEIGHT).data, WIDTH);
  if (!rows) return false;
  const figure = rows.bottom - rows.top;
  const scale = canvas.height / Math.min(figure, Math.ceil(HEAD_AND_SHOULDERS * figure));
  const target = canvas.getContext('2d')!;
  target.clearRect(0, 0, canvas.width, canvas.height);
  paint(target, canvas.width / 2, (FEET.y - rows.top + ROOM_ABOVE) * scale, DRAWN_HEIGHT * scale);
  return true;
}

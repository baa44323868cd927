import type { Direction } from '../directions.ts';
import type { PlayerPainter } from '../painters.ts';
import type { CharacterView } from '../surface.ts';

const OUTLINE = '#141a26';
const INFECTED = { skin: '#8ea37c', hair: '#3c4437', shirt: '#6b5a4c', pants: '#454a52' };

/** Draws characters without art as simple figures in the right colours. */
export function drawPlainFigure(
  ctx: CanvasRenderingContext2D,
  { appearance, kind, walking, npc }: CharacterView,
  x: number,
  y: number,
  height: number,
  direction: Direction = 'south',
  time = 0,
): void {
  const look =
    kind && !npc ? INFECTED : { skin: '#c78c62', hair: appearance?.hairColor ?? '#414853', ...worn(appearance) };
  const unit = height / 16;
  const step = walking ? Math.sin(time / 120) * unit : 0;
  const block = (colour: string, left: number, top: number, width: number, tall: number): void => {
    ctx.fillStyle = OUTLINE;
    ctx.fillRect(x + (left - 0.3) * unit, y - (top + 0.3) * unit, (width + 0.6) * unit, (tall + 0.6) * unit);
    ctx.fillStyle = colour;
    ctx.fillRect(x + left * unit, y - top * unit, width * unit, tall * unit);
  };
  block(look.pants, -1.8, 6 + Math.max(0, step / unit), 1.5, 6);
  block(look.pants, 0.3, 6 + Math.max(0, -step / unit), 1.5, 6);
  block(look.shirt, -2.2, 11.5, 4.4, 5.6);
  block(look.skin, -1.7, 15.4, 3.4, 3.6);
  ctx.fillStyle = look.hair;
  ctx.fillRect(x - 1.7 * unit, y - 15.4 * unit, 3.4 * unit, (direction.startsWith('north') ? 2.8 : 1.2) * unit);
}

const worn = (appearance: CharacterView['appearance']): { shirt: string; pants: string } => ({
  shirt: appearance?.shirt ?? '#e3d8ba',
  pants: appearance?.pants ?? '#414853',
});

/** The painter used if the page loads none for players. */
export const PLAIN_PLAYERS: PlayerPainter = {
  paint: drawPlainFigure,
  prepare: async () => true,
  async preview(canvas, entity, direction) {
    const ctx = canvas.getContext('2d')!;
    ctx.clearRect(0, 0, canvas.width, canvas.height);
    const still = { ...entity, walking: false };
    drawPlainFigure(ctx, still, canvas.width / 2, canvas.height * 0.9, canvas.height * 0.78, direction);
  },
};

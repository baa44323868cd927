import type { Point } from '../../../shared/types/world.ts';
import { preloadAura } from '../../characters/auras/auras.ts';
import { linkStyles } from '../../kit/loading/link-styles.ts';
import { type Preview, startPreviewFrames } from '../../renderer/pacing/preview-frames.ts';
import { type PlayerPainter, rowsOf } from '../../renderer/painters.ts';
import type { CharacterView, Surface } from '../../renderer/surface.ts';

/** Draws a standing figure with its aura on a panel's canvas. */

/** Loads the styles of all panels about appearance, which few players open in a session. */
export const studioStyle = (): void => linkStyles('/character-studio.css', 'characterStudioStyle');

export const prefersStillness = (): boolean => matchMedia('(prefers-reduced-motion: reduce)').matches;

/** Draws the aura as in the game world. */
export function drawAura(surface: Surface, wearer: CharacterView, feet: Point, time: number): void {
  for (const draw of rowsOf('aura')) draw(surface, wearer, feet, time);
}

interface Scene {
  feet: Point;
  height: number;
  /** Scale of the aura for a figure of that height. */
  scale: number;
  shadow?: { y: number; width: number; height: number };
  /** The figure to draw. Call `invalidate` after a change. */
  wearer(): CharacterView;
}

/** The player's own figure, facing the viewer in a still pose, while the aura around it moves. */
export function standingPreview(canvas: HTMLCanvasElement, painter: PlayerPainter | undefined, scene: Scene): Preview {
  const ctx = canvas.getContext('2d')!;
  const reduced = prefersStillness();
  const { feet, height, scale, shadow, wearer } = scene;
  /** The last look whose pictures are ready. */
  let figure: CharacterView | undefined;
  let latest: CharacterView | undefined;
  const frames = startPreviewFrames(
    canvas,
    (time) => {
      ctx.clearRect(0, 0, canvas.width, canvas.height);
      ctx.imageSmoothingEnabled = false;
      if (shadow) {
        ctx.fillStyle = '#08140f99';
        ctx.beginPath();
        ctx.ellipse(feet.x, shadow.y, shadow.width, shadow.height, 0, 0, 2 * Math.PI);
        ctx.fill();
      }
      drawAura({ ctx, zoom: scale, reduced }, wearer(), feet, time);
      if (figure) painter!.paint(ctx, figure, feet.x, feet.y, height, 'south', 0, 0);
    },
    { animated: !reduced },
  );
  const invalidate = (): void => {
    frames.invalidate();
    void preloadAura(wearer()).then(frames.invalidate);
    const next: CharacterView = { ...wearer(), walking: false, action: undefined, resting: undefined };
    latest = next;
    void painter?.prepare(next).then(
      () => {
        if (latest !== next) return;
        figure = next;
        frames.invalidate();
      },
      // Without the figure's art only the aura is drawn.
      () => undefined,
    );
  };
  invalidate();
  return { stop: frames.stop, invalidate };
}

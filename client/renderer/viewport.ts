/*
 * Fits the renderer to its surroundings: where the camera's point sits, how fine the canvas is and
 * whether decorations are reduced. The two `follow` functions apply the present state once and
 * then listen for changes, while `fitViewport` does the measuring and writes the size to the
 * renderer and canvas.
 */
import type { MapRecord } from '../../shared/types/world.ts';
import { reducedDecorations, renderPixelRatio } from './render-settings.ts';
import type { Renderer } from './renderer.ts';

const NARROW = 760;
const LOW = 620;
const SAVING_EDGE = 720;

/** The vertical position of the camera's point as a fraction of the view's height. */
export function anchorShare({ headquarters }: Pick<MapRecord, 'headquarters'>, width: number, height: number): number {
  if (!headquarters) return width <= NARROW ? 0.53 : 0.55;
  // With headquarters, a view of 1200 pixels gives 0.64; at 700 wide, a height of 600 gives 0.57
  // and one of 800 gives 0.53.
  if (width > NARROW) return 0.64;
  return height <= LOW ? 0.57 : 0.53;
}

export const sceneAnchorY = ({
  world,
  width,
  height,
}: {
  world: Pick<MapRecord, 'headquarters'>;
  width: number;
  height: number;
}): number => height * anchorShare(world, width, height);

export function followPreferences(renderer: Renderer): void {
  const motion = matchMedia('(prefers-reduced-motion: reduce)');
  const follow = (): void => {
    renderer.prefersReducedMotion = motion.matches;
    renderer.reduced = reducedDecorations(renderer.renderSettings, motion.matches);
  };
  follow();
  motion.addEventListener('change', follow);
}

export function followViewport(renderer: Renderer): void {
  const { canvas } = renderer;
  const renew = (): void => {
    renderer.resize();
    renderer.nextFrame = undefined;
  };
  renderer.resize();
  window.addEventListener('resize', () => renderer.resize());
  document.addEventListener('fullscreenchange', renew);
  visualViewport?.addEventListener('resize', renew);
  if (typeof ResizeObserver === 'undefined') return;
  renderer.viewportObserver = new ResizeObserver(renew);
  renderer.viewportObserver.observe(canvas);
}

/** Adapts the canvas's resolution to its size, only after changes, as that clears it. */
export function fitViewport(renderer: Renderer): void {
  const { canvas, ctx } = renderer;
  const { clientWidth: width, clientHeight: height } = canvas;
  // A canvas that isn't laid out measures zero; the last usable size is kept.
  if (!width || !height) return;
  renderer.width = width;
  renderer.height = height;
  let dpr = renderPixelRatio(renderer.renderSettings, devicePixelRatio, width, height);
  // Limits the longer edge to 720 canvas pixels: a view of 1440 by 900 gets at most 0.5 and so 720
  // by 450.
  if (renderer.combatPowerActive) dpr = Math.min(dpr, 1, SAVING_EDGE / Math.max(width, height));
  renderer.dpr = dpr;
  const [w, h] = [Math.max(1, Math.floor(width * dpr)), Math.max(1, Math.floor(height * dpr))];
  if (canvas.width !== w) canvas.width = w;
  if (canvas.height !== h) canvas.height = h;
  // Must come last, as setting the canvas's width or height resets the context and turns smoothing
  // on again.
  ctx.imageSmoothingEnabled = false;
}

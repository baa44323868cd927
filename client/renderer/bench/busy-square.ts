/*
 * Compares the script time of a rendered frame with the time needed merely to repeat its image
 * calls. A Crowd supplies a new state every sixth frame, and each measured pass draws twice: once
 * against the clock, and once through a recording drawImage. The recorded calls are then repeated
 * against the clock, and the medians of both series are divided.
 */
import { Renderer } from '../renderer.ts';
import { Crowd } from './crowd.ts';

/** The script time of a frame relative to drawing only its pictures, and of slow frames relative to the median. */
export interface FrameCost {
  frame: number;
  tail: number;
}

const FRAMES = 400;

/** Measures frames with forty players and forty zombies among the townspeople. */
export async function measureBusySquare(): Promise<FrameCost> {
  const canvas = document.createElement('canvas');
  canvas.style.cssText = 'display:block;width:1920px;height:1080px';
  document.body.append(canvas);
  const renderer = new Renderer(canvas, document.createElement('canvas'));
  await renderer.load();
  renderer.stopFrames?.();
  const crowd = new Crowd();
  let now = 0;
  const walk = (): void => renderer.setState(crowd.at((now += 100)));
  walk();
  while (!renderer.sceneReady) await nextFrame();
  const draw = (): void => {
    renderer.nextFrame = undefined;
    renderer.animate();
  };

  const frames: number[] = [];
  const bare: number[] = [];
  // The hundred frames with a negative index are drawn like the others but not counted, so that
  // start-up costs stay out of the result.
  for (let i = -100; i < FRAMES; i++) {
    if (i % 6 === 0) walk();
    await nextFrame();
    const time = timeOf(draw);
    if (i < 0) continue;
    frames.push(time);
    // Recording needs its own draw after the timed one, or its overhead would count as frame time.
    const pictures = picturesOf(renderer.ctx, draw);
    await nextFrame();
    // Neighbouring maps may have been painted again meanwhile, which empties their old canvases.
    const held = pictures.filter(([picture]) => (picture as HTMLCanvasElement).width);
    bare.push(timeOf(() => held.forEach((picture) => renderer.ctx.drawImage(...picture))));
  }
  // With 400 sorted times, the median is at index 200 and the slow frame at index 380.
  return { frame: share(frames, 0.5) / share(bare, 0.5), tail: share(frames, 0.95) / share(frames, 0.5) };
}

const nextFrame = (): Promise<number> => new Promise((resolve) => requestAnimationFrame(resolve));

function timeOf(work: () => void): number {
  const began = performance.now();
  work();
  return performance.now() - began;
}

const share = (times: readonly number[], part: number): number =>
  times.toSorted((a, b) => a - b)[Math.floor(times.length * part)]!;

type DrawImage = Parameters<CanvasRenderingContext2D['drawImage']>;

function picturesOf(ctx: CanvasRenderingContext2D, draw: () => void): DrawImage[] {
  const pictures: DrawImage[] = [];
  const drawImage = ctx.drawImage.bind(ctx) as (...picture: DrawImage) => void;
  ctx.drawImage = (...picture: unknown[]) => {
    pictures.push(picture as DrawImage);
    drawImage(...(picture as DrawImage));
  };
  try {
    draw();
  } finally {
    // The recorder is an own property that hides the prototype's method, so deleting it restores
    // the original, even if drawing throws.
    Reflect.deleteProperty(ctx, 'drawImage');
  }
  return pictures;
}

import type { Box, FrameRecord } from '../renderer/art-formats.ts';
import { loadSprite } from '../renderer/sprite-loader.ts';
import type { Gallery, Picture } from '../renderer/surface.ts';

/** Loads a place's pictures and adds them to those of the map, with the place's prefix. */
export async function hangPictures(
  { images, manifest }: Gallery,
  pictures: Readonly<Record<string, FrameRecord>>,
  prefix = '',
): Promise<void> {
  await Promise.all(
    Object.entries(pictures).map(async ([name, frame]) => {
      const image = await loadSprite(frame);
      manifest.images[prefix + name] = frame;
      images[prefix + name] = image;
    }),
  );
}

/** Loads pictures that only one place uses, by name. */
export async function loadPictures<Name extends string>(
  pictures: Readonly<Record<Name, FrameRecord>>,
): Promise<Record<Name, Picture>> {
  const entries = Object.entries<FrameRecord>(pictures);
  const images = await Promise.all(entries.map(([, frame]) => loadSprite(frame)));
  return Object.fromEntries(entries.map(([name], i) => [name, images[i]])) as Record<Name, Picture>;
}

/** Draws a picture's visible part with the middle of its lower edge at the point. */
export function drawStanding(
  ctx: CanvasRenderingContext2D,
  image: Picture,
  [left, top, w, h]: Box,
  x: number,
  foot: number,
  width: number,
): void {
  const height = (width * h) / w;
  ctx.drawImage(image, left, top, w, h, x - width / 2, foot - height, width, height);
}

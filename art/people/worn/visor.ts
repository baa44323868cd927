import { INK } from '../../kit/color.ts';
import { of } from '../../kit/palette.ts';
import { Stage } from '../../kit/solid.ts';
import { bounds, outline, put, raster, type Raster } from '../../kit/raster.ts';
import { drawSkull } from '../figure.ts';
import type { Direction } from '../skeleton.ts';
import { type Mannequin, onFrame } from './worn-gear.ts';

/** The welding mask over the face, and the head by which the page places it. */

/** Rows from the top of the head to the mouth; the page adds the chin. */
const MEASURED = 14;

/** An alpha that the page detects, but nobody sees. */
const UNSEEN = 1;

export function skullLayer({ look, pose, bones, s, whole }: Mannequin): Raster {
  const stage = new Stage(whole.width, whole.height, whole.view, whole.originX, whole.originY);
  drawSkull(stage, { ...look, skin: of.fair, hair: { ...look.hair, style: 'none' } }, bones, pose, s);
  const head = onFrame(stage.develop());
  const { top } = bounds(head);
  const layer = raster(head.width, head.height);
  for (let y = top; y < top + MEASURED; y++)
    for (let x = 0; x < head.width; x++) if (head.data[(y * head.width + x) * 4 + 3]) put(layer, x, y, INK, UNSEEN);
  return layer;
}

const [LINE, DARK, PLATE, RIM] = of.asphalt;
const GLASS = 0x4e9a6a;
const SHINE = 0x9fd0a8;

type Span = readonly [from: number, to: number];

/** The parts of the head's width that the plate and its window cover. */
const VIEWS: Partial<Record<Direction, { plate: Span; glass: Span }>> = {
  south: { plate: [0, 1], glass: [0.18, 0.82] },
  'south-east': { plate: [0.2, 1], glass: [0.44, 0.94] },
  'south-west': { plate: [0, 0.8], glass: [0.06, 0.56] },
  // The page mirrors both side views.
  east: { plate: [0, 0.44], glass: [0.02, 0.2] },
  west: { plate: [0.56, 1], glass: [0.8, 0.98] },
};

const within = (at: number, [from, to]: Span): boolean => at >= from && at <= to;

/** The mask's colour at a point. It is round at the top and narrower at the chin. */
function shade(across: number, down: number, direction: Direction): number | undefined {
  const view = VIEWS[direction];
  const strap = within(down, [0.3, 0.42]) ? DARK : undefined;
  if (!view || !within(across, view.plate)) return strap;
  const [from, to] = view.plate;
  const out = Math.abs(across - (from + to) / 2) / ((to - from) / 2);
  const room = down < 0.2 ? Math.sqrt(1 - (1 - down / 0.2) ** 2 * 0.7) : down > 0.7 ? 1 - (down - 0.7) * 1.5 : 1;
  if (out > room) return strap;
  if (within(across, view.glass) && within(down, [0.3, 0.5])) return down < 0.36 ? SHINE : GLASS;
  if (within(down, [0.22, 0.56]) && within(across, [view.glass[0] - 0.1, view.glass[1] + 0.1])) return LINE;
  return across < from + 0.16 ? RIM : across > to - 0.2 ? DARK : PLATE;
}

export function visorLayer(body: Mannequin, direction: Direction): Raster {
  const skull = skullLayer(body);
  const { left, right, top } = bounds(skull);
  const layer = raster(skull.width, skull.height);
  const [width, height] = [right - left, MEASURED + 4];
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++) {
      const color = shade(x / (width - 1), y / (height - 1), direction);
      if (color !== undefined) put(layer, left + x, top + y, color);
    }
  return VIEWS[direction] ? outline(layer) : layer;
}

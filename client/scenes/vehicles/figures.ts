import { signatureOf } from '../../kit/drawing/json.ts';
import type { Direction } from '../../renderer/directions.ts';
import { makeDrawing } from '../../renderer/images/canvas.ts';
import { PixelCache } from '../../renderer/images/pixel-cache.ts';
import type { PlayerPainter } from '../../renderer/painters.ts';
import type { CharacterView } from '../../renderer/surface.ts';

/** A rider's figure, standing still without a weapon, to be cut into parts and seated. */
export interface RiderFigure {
  key: string;
  canvas: HTMLCanvasElement;
  /** Bounds of the opaque pixels; right and bottom are exclusive. */
  bounds: readonly [left: number, top: number, right: number, bottom: number];
}

const SIZE = 160;
const HEIGHT = 100;
const FEET = [80, 145] as const;
const FAINT = 8;

export function alphaBounds(canvas: HTMLCanvasElement): RiderFigure['bounds'] | undefined {
  const { width, height } = canvas;
  const { data } = canvas.getContext('2d')!.getImageData(0, 0, width, height);
  let [left, top, right, bottom] = [width, height, 0, 0];
  for (let y = 0, i = 3; y < height; y++)
    for (let x = 0; x < width; x++, i += 4) {
      if (data[i]! <= FAINT) continue;
      left = Math.min(left, x);
      right = Math.max(right, x + 1);
      top = Math.min(top, y);
      bottom = y + 1;
    }
  return right > left ? [left, top, right, bottom] : undefined;
}

const unarmed = <Gear extends object | null | undefined>(gear: Gear): Gear => gear && { ...gear, weapon: undefined };

/** Whether the figure without a weapon is ready. Its look isn't prepared with the scene, so it must be requested. */
function isMade(avatar: PlayerPainter, still: CharacterView, direction: Direction): boolean {
  const look = avatar.poses?.(still) && avatar.key?.(still, direction);
  if (!look || avatar.kits?.has(look.key)) return true;
  void avatar.preparePortrait?.(still, direction);
  return false;
}

/** Cached figures of riders. */
export class RiderFigures {
  private readonly figures = new PixelCache<RiderFigure>({ maxEntries: 128 });

  /** Returns nothing while the figure isn't ready; ask again in the next frame. */
  of(avatar: PlayerPainter, entity: CharacterView, direction: Direction, now: number): RiderFigure | undefined {
    const { id, appearance, look, equipmentVisuals, wornEquipment, equipment } = entity;
    const dressed = signatureOf([id, direction, appearance, look, equipmentVisuals, wornEquipment]);
    const known = this.figures.get(dressed);
    if (known) return known;
    const still: CharacterView = {
      ...entity,
      action: undefined,
      walking: false,
      fishing: undefined,
      look: unarmed(look),
      equipmentVisuals: unarmed(equipmentVisuals),
      equipment: unarmed(equipment),
      rigPortrait: true,
    };
    const key = isMade(avatar, still, direction) ? dressed : `${dressed} for now`;
    const standIn = this.figures.get(key);
    if (standIn) return standIn;
    const { canvas, ctx } = makeDrawing(SIZE, SIZE);
    avatar.paint(ctx, still, ...FEET, HEIGHT, direction, 0, now);
    const bounds = alphaBounds(canvas);
    if (!bounds) return undefined;
    const figure = { key, canvas, bounds };
    this.figures.set(key, figure);
    return figure;
  }
}

import { signatureOf } from '../../kit/json.ts';
import type { Direction } from '../../renderer/directions.ts';
import { makeDrawing } from '../../renderer/images/canvas.ts';
import { PixelCache } from '../../renderer/images/pixel-cache.ts';
import type { PlayerPainter } from '../../renderer/painters.ts';
import type { CharacterView } from '../../renderer/surface.ts';

/** The dressed figure of a rider, standing still and with empty hands, ready to be cut up and seated. */
export interface RiderFigure {
  key: string;
  canvas: HTMLCanvasElement;
  /** Of its opaque pixels; right and bottom are exclusive. */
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

/** Without their weapon people have a kit of their own. It is no part of the scene, so it has to be asked for. */
function isMade(avatar: PlayerPainter, still: CharacterView, direction: Direction): boolean {
  const look = avatar.poses?.(still) && avatar.key?.(still, direction);
  if (!look || avatar.kits?.has(look.key)) return true;
  void avatar.preparePortrait?.(still, direction);
  return false;
}

/** The figures of those who ride or have ridden. */
export class RiderFigures {
  private readonly figures = new PixelCache<RiderFigure>({ maxEntries: 128 });

  /** Nothing while the painter has not drawn anybody yet: it is asked again with the next frame. */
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

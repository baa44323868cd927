import { joinRunning } from '../../kit/loading/shared-tasks.ts';
import { loadSprite } from '../../renderer/sprite-loader.ts';
import type { Picture } from '../../renderer/surface.ts';
import { alphaOf, blank, blueOf, colorOf, greenOf, type Layer, redOf } from '../../pixels/layer.ts';
import { canvasOf, layerOf } from '../picture-layers.ts';
import { PLATES, PLATE_SHEET } from './native-catalog.ts';
import { groupsOf, isBareSkin } from './samurai-pixels.ts';

/** The set in battle: garments keep their shape and are filled with a texture of lacquered plates. */

const PLATED = ['sakuraArmor', 'sakuraPants', 'sakuraHands', 'sakuraArms', 'sakuraFeet'];
/** Other pieces look the same in battle. */
export const isPlated = (id: string): boolean => PLATED.includes(id);
const PLATE = 8;
const SMALLEST = 20;

const EDGE = colorOf(17, 17, 22);
const CLOTH = colorOf(40, 39, 42);
const PLEAT = colorOf(65, 39, 42);
/** Below these rows trousers are cloth, with a pleat every few columns. */
const SKIRT = 22;
const PLEATS = 7;

const isNear = (a: number, b: number): boolean =>
  [redOf, greenOf, blueOf].every((part) => Math.abs(part(a) - part(b)) <= 8);

/** Bare fingers keep their colour, and so does skin that shows through the armour. */
function keepsSkin(id: string, color: number, under: number | undefined): boolean {
  if (!isBareSkin(color)) return false;
  if (id === 'sakuraHands') return under === undefined;
  return id === 'sakuraArmor' && under !== undefined && alphaOf(under) > 0 && isNear(color, under);
}

export function plated(garment: Layer, id: string, plates: Layer, body?: Layer): Layer {
  const { width, height, pixels } = garment;
  const result = blank(width, height);
  const isEdge = (i: number, x: number, y: number): boolean =>
    x === 0 ||
    y === 0 ||
    x === width - 1 ||
    y === height - 1 ||
    ![i - 1, i + 1, i - width, i + width].every((beside) => alphaOf(pixels[beside]!));
  for (const group of groupsOf(garment)) {
    const left = Math.min(...group.map((i) => i % width));
    const top = Math.floor(group[0]! / width);
    for (const i of group) {
      const [x, y] = [i % width, Math.floor(i / width)];
      const [across, down] = [x - left, y - top];
      const shift = PLATE * (Math.floor(down / PLATE) % 2);
      if (group.length < SMALLEST || keepsSkin(id, pixels[i]!, body?.pixels[i])) result.pixels[i] = pixels[i]!;
      else if (isEdge(i, x, y)) result.pixels[i] = EDGE;
      else if (id === 'sakuraPants' && down > SKIRT) result.pixels[i] = across % PLEATS ? CLOTH : PLEAT;
      else
        result.pixels[i] =
          plates.pixels[(down % PLATE_SHEET.height) * plates.width + ((across + shift) % PLATE_SHEET.width)]!;
    }
  }
  return result;
}

export class SakuraBattleOutfit {
  private plates: Layer | undefined;
  private readonly loads = new Map<string, Promise<void>>();
  /** The last result for each garment, and the body that it was made for. */
  private readonly made = new WeakMap<Picture, Map<string, { body: Picture | undefined; canvas: HTMLCanvasElement }>>();

  async prepare(): Promise<void> {
    if (this.plates) return;
    await joinRunning(this.loads, PLATES, async () => {
      this.plates = layerOf(await loadSprite(PLATES), PLATE_SHEET.width, PLATE_SHEET.height);
    });
  }

  image(garment: Picture, id: string, body?: Picture): Picture {
    const { plates } = this;
    if (!plates || !isPlated(id)) return garment;
    const known = this.made.get(garment) ?? new Map();
    const last = known.get(id);
    if (last && last.body === body) return last.canvas;
    const canvas = canvasOf(plated(layerOf(garment), id, plates, body && layerOf(body)));
    known.set(id, { body, canvas });
    this.made.set(garment, known);
    return canvas;
  }

  /** The same for layers, without a cache. */
  layer(garment: Layer, id: string): Layer {
    return this.plates && isPlated(id) ? plated(garment, id, this.plates) : garment;
  }
}

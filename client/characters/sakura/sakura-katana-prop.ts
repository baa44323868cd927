/*
 * Cuts the sword out of one picture of its bearer and keeps it as a layer. `prepare` gets the
 * picture from the object passed to the constructor, runs `cutKatana` and stores the result; until
 * that succeeds, `image` is undefined.
 */
import { joinRunning } from '../../kit/loading/shared-tasks.ts';
import type { Picture } from '../../renderer/surface.ts';
import { blank, type Layer, stretch } from '../../pixels/layer.ts';
import { layerOf } from '../picture-layers.ts';
import { KATANA_BOX, KATANA_SOURCE, KATANA_ZONES } from './native-catalog.ts';
import { groupsOf, largestOf } from './samurai-pixels.ts';

/** The katana as a picture of its own, cut out of the samurai who holds it. */

const FEWEST_PIXELS = 80;

export class SakuraKatanaProp {
  image: Layer | undefined;
  pixelCount = 0;
  /** Where it is held, and the direction from there to its tip. */
  readonly grip = [4, 62] as const;
  /**
   * Rows grow downwards, so minus a quarter turn points straight up from the grip.
   */
  readonly angle = -Math.PI / 2;
  private readonly pictures: { image(path: string): Promise<Picture> };
  private readonly tasks = new Map<string, Promise<this>>();

  constructor(pictures: { image(path: string): Promise<Picture> }) {
    this.pictures = pictures;
  }

  async prepare(): Promise<this> {
    if (this.image) return this;
    return joinRunning(this.tasks, KATANA_SOURCE, async () => {
      const katana = cutKatana(layerOf(await this.pictures.image(KATANA_SOURCE)));
      const count = katana.pixels.filter(Boolean).length;
      // Thrown before anything is stored, so `image` stays undefined: 79 pixels fail, 80 pass.
      if (count < FEWEST_PIXELS) throw new Error('Incomplete native katana prop');
      this.pixelCount = count;
      this.image = katana;
      return this;
    });
  }
}

export function cutKatana(bearer: Layer): Layer {
  const [left, top, width, height] = KATANA_BOX;
  const zones = blank(width, height);
  // Zones are relative to the box: with a box starting at column 40, a zone at column 3 reads
  // column 43.
  for (const [x, y, w, h] of KATANA_ZONES) stretch(zones, bearer, [left + x, top + y, w, h], [x, y, w, h]);
  const katana = blank(width, height);
  // Smaller groups are dropped. Without any group the layer stays blank, and `prepare` throws.
  for (const i of largestOf(groupsOf(zones)) ?? []) katana.pixels[i] = zones.pixels[i]!;
  return katana;
}

import { own } from '../../shared/kit/own.ts';
import type { FrameRecord } from '../renderer/art-formats.ts';
import { PixelCache } from '../renderer/images/pixel-cache.ts';
import { loadSprite } from '../renderer/sprite-loader.ts';
import type { CharacterView, Picture } from '../renderer/surface.ts';
import type { Layer } from '../pixels/layer.ts';
import { LateArt } from './late-art.ts';
import { canvasOf, layerOf } from './picture-layers.ts';

/** Hair styles for player sprites, which are drawn with one style: patches replace the pixels that differ. */

export interface HairSheets {
  /** The area of a frame in which styles differ. */
  box: readonly [left: number, top: number, width: number, height: number];
  columns: number;
  styles: Record<string, FrameRecord>;
}

/** Marks pixels of a patch that become transparent, where the sprite's own hair covers more than the new style. */
export const BARE = 0xffff00ff;

const MOST_FRAMES = 160;

export class HairPatches {
  private readonly sheets: HairSheets | undefined;
  private readonly art = new Map<string, LateArt<Layer>>();
  private readonly frames = new PixelCache<HTMLCanvasElement>({ maxEntries: MOST_FRAMES });

  constructor(sheets: HairSheets | undefined) {
    this.sheets = sheets;
  }

  /** Loads the player's hair style, unless it is the sprite's own. */
  async prepare({ appearance }: CharacterView): Promise<void> {
    const style = appearance?.rigHairId;
    const sheet = style && this.sheets && own(this.sheets.styles, style);
    if (!sheet) return;
    let art = this.art.get(style);
    if (!art) {
      art = new LateArt(async () => {
        const picture = await loadSprite(sheet);
        return layerOf(picture, picture.width, picture.height);
      });
      this.art.set(style, art);
    }
    await art.ask();
  }

  /** The player's style if it has loaded and isn't the sprite's own. */
  styleOf(entity: CharacterView): string | undefined {
    void this.prepare(entity);
    const style = entity.appearance?.rigHairId;
    return style && this.art.get(style)?.value && style;
  }

  /** Replaces the hair of frame `index`. */
  wear(frame: Layer, index: number, style: string): void {
    const patch = this.art.get(style)!.value!;
    const { box, columns } = this.sheets!;
    const [left, top, width, height] = box;
    const [x0, y0] = [(index % columns) * width, Math.floor(index / columns) * height];
    for (let y = 0; y < height; y++)
      for (let x = 0; x < width; x++) {
        const color = patch.pixels[(y0 + y) * patch.width + x0 + x]!;
        if (color) frame.pixels[(top + y) * frame.width + left + x] = color === BARE ? 0 : color;
      }
  }

  /** A frame with the player's hair style. */
  image<Source extends Picture>(source: Source, index: number, entity: CharacterView): Source | HTMLCanvasElement {
    const style = this.styleOf(entity);
    if (!style) return source;
    const name = `${index} ${style}`;
    let image = this.frames.get(name);
    if (!image) {
      const frame = layerOf(source, source.width, source.height);
      this.wear(frame, index, style);
      this.frames.set(name, (image = canvasOf(frame)));
    }
    return image;
  }
}

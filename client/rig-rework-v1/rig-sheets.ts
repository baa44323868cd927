/*
 * Serves a figure's pictures as layers cut from shared sprite sheets. The constructor only notes
 * which sheet and rectangle each path has; a sheet is loaded when `fetchAll` or `picture` first
 * needs it, and a picture is cut on its first request. Loads and cuts are kept by path, so later
 * requests reuse them.
 */
import { layerOf } from '../characters/picture-layers.ts';
import type { SpriteSheetPage } from '../renderer/art-formats.ts';
import type { Picture } from '../renderer/surface.ts';
import { lasting } from '../pixels/frames.ts';
import { blank, type Box, type Layer, stretch } from '../pixels/layer.ts';

interface Place {
  sheet: SpriteSheetPage['sheet'];
  box: Box;
}

/**
 * A figure is put together from some thirty small pictures. Each would take a few frames to come; on shared sheets they
 * are all there with the first.
 */
export class RigSheets {
  private readonly places = new Map<string, Place>();
  private readonly sheets = new Map<string, Promise<Layer>>();
  private readonly cut = new Map<string, Layer>();
  private readonly load: (path: string) => Promise<Picture>;

  constructor(pages: readonly SpriteSheetPage[], load: (path: string) => Promise<Picture>) {
    for (const { sheet, frames } of pages)
      for (const [path, { rect }] of Object.entries(frames)) this.places.set(path, { sheet, box: rect });
    this.load = load;
  }

  fetchAll(): void {
    for (const { sheet } of this.places.values()) this.sheet(sheet).catch(() => {});
  }

  /** Nothing for a picture that stands alone. */
  async picture(path: string): Promise<Layer | undefined> {
    const place = this.places.get(path);
    if (!place) return undefined;
    const sheet = await this.sheet(place.sheet);
    // Looked up after the wait: callers waiting for the same sheet resume one by one, so the first
    // cuts the picture and the others get that same layer.
    let picture = this.cut.get(path);
    if (!picture) {
      const [, , width, height] = place.box;
      picture = lasting(stretch(blank(width, height), sheet, place.box, [0, 0, width, height]));
      this.cut.set(path, picture);
    }
    return picture;
  }

  private sheet({ path, sha256, width, height }: SpriteSheetPage['sheet']): Promise<Layer> {
    let sheet = this.sheets.get(path);
    if (!sheet) {
      sheet = this.load(`${path}?sha256=${sha256}`).then((image) => layerOf(image, width, height));
      // A failed load is forgotten, so the next request tries again, while those already waiting
      // get the error.
      sheet.catch(() => this.sheets.delete(path));
      this.sheets.set(path, sheet);
    }
    return sheet;
  }
}

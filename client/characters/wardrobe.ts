import type { Direction } from '../renderer/directions.ts';
import type { CharacterView, Picture } from '../renderer/surface.ts';
import { LateArt } from './late-art.ts';
import { FirstThreePainter } from './wearables/first-three-avatar.ts';
import { isWhollyDrawn } from './wearables/visual-entity.ts';
import { WornGear } from './worn-gear.ts';

/** Somebody in a gesture, as each of the two kinds of worn art shows them. */
interface Dressing {
  bare(): Picture | undefined;
  /** The moment on the sheets of single things. */
  cell: number;
  /** The whole outfit, from art that was made for every frame; nothing when some of it was not. */
  whole?: (wearables: FirstThreePainter) => Picture | undefined;
}

/**
 * What players wear. Outfits that were drawn frame by frame come first; gear that is not among them lies on sheets of
 * its own, so that nobody loses a piece.
 */
export class Wardrobe {
  readonly wearables = new LateArt(() => FirstThreePainter.load());
  readonly gear = new LateArt(() => WornGear.load());

  async prepare(entity: CharacterView): Promise<void> {
    const wearables = isWhollyDrawn(entity) ? await this.wearables.ask() : undefined;
    if (wearables) await wearables.prepare(entity);
    else await (await this.gear.ask())?.prepare(entity);
  }

  async preparePreview(entity: CharacterView, direction: Direction): Promise<void> {
    if (isWhollyDrawn(entity)) await this.wearables.value?.preparePreview(entity, direction).catch(() => false);
  }

  /** True when the whole figure was drawn in its clothes; the bare sprites serve for everybody else. */
  paint(...[ctx, entity, ...where]: Parameters<FirstThreePainter['paint']>): boolean {
    if (!isWhollyDrawn(entity)) return false;
    void this.wearables.ask();
    return !!this.wearables.value?.paint(ctx, entity, ...where);
  }

  /** A bare sprite with single things on it. */
  over(body: Picture, entity: CharacterView, cell: number): Picture {
    void this.gear.ask();
    return this.gear.value?.dress(body, entity, cell) ?? body;
  }

  showsWeapon(entity: CharacterView): boolean {
    return !!this.gear.value?.showsWeapon(entity);
  }

  /** Nobody while what they wear is on its way. */
  dressed(entity: CharacterView, { bare, cell, whole }: Dressing): Picture | undefined {
    if (whole && isWhollyDrawn(entity)) {
      const { value } = this.wearables;
      return value ? whole(value) : void this.wearables.ask();
    }
    const { value } = this.gear;
    const body = bare();
    if (!value) void this.gear.ask();
    if (!value || !body) return undefined;
    return value.dress(body, entity, cell, false) ?? (value.wears(entity, false) ? undefined : body);
  }
}

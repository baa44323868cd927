import type { Direction } from '../renderer/directions.ts';
import type { CharacterView, Picture } from '../renderer/surface.ts';
import { LateArt } from './late-art.ts';
import { FirstThreePainter } from './wearables/first-three-avatar.ts';
import { isWhollyDrawn } from './wearables/visual-entity.ts';
import { WornGear } from './worn-gear.ts';

/** The two ways to dress a player during a gesture. */
interface Dressing {
  bare(): Picture | undefined;
  /** The cell on the sheets of single items, see `worn-cells`. */
  cell: number;
  /** The figure in its whole outfit, from art made for every frame; undefined if some of it is missing. */
  whole?: (wearables: FirstThreePainter) => Picture | undefined;
}

/**
 * Dresses players. Outfits that were drawn for every frame are preferred; any other gear is drawn over the bare sprite
 * from sheets of single items.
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

  /** Draws the whole figure in an outfit made for every frame. Returns false if the bare sprites are needed. */
  paint(...[ctx, entity, ...where]: Parameters<FirstThreePainter['paint']>): boolean {
    if (!isWhollyDrawn(entity)) return false;
    void this.wearables.ask();
    return !!this.wearables.value?.paint(ctx, entity, ...where);
  }

  /** The bare sprite with single items drawn over it. */
  over(body: Picture, entity: CharacterView, cell: number): Picture {
    void this.gear.ask();
    return this.gear.value?.dress(body, entity, cell) ?? body;
  }

  showsWeapon(entity: CharacterView): boolean {
    return !!this.gear.value?.showsWeapon(entity);
  }

  /** The dressed figure, or undefined while its gear is loading. */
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

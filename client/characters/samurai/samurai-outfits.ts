import type { Direction } from '../../renderer/directions.ts';
import type { CharacterView } from '../../renderer/surface.ts';
import { LateArt } from '../late-art.ts';
import type { FirstThreePainter } from '../wearables/first-three-avatar.ts';
import { katanaLoadout, SakuraKatanaPainter } from '../sakura/sakura-katana-avatar.ts';
import { SakuraWeaponLayerPainter, sakuraWeaponLoadout } from './sakura-weapon-layer.ts';

/** Chooses the painter for players with samurai pieces: one that also shows ordinary items, or the katana's own. */

type Outfits = LateArt<SakuraWeaponLayerPainter> | LateArt<SakuraKatanaPainter>;

async function released<Art>(art: Promise<Art | undefined>): Promise<Art> {
  const found = await art;
  if (!found) throw new Error('The samurai set lacks art that its painters need');
  return found;
}

/** The set has art for walking and fighting only. Other painters draw players who eat, heal or fish. */
const movesAsSamurai = ({ action, fishing }: CharacterView, now: number): boolean =>
  !fishing?.auto && (!action || (action.until ?? 0) <= now || action.type === 'attack' || action.type === 'reload');

export class SamuraiOutfits {
  readonly katana = new LateArt(() => released(SakuraKatanaPainter.load()));
  readonly mixed: LateArt<SakuraWeaponLayerPainter>;

  constructor(wearables: LateArt<FirstThreePainter | undefined>) {
    this.mixed = new LateArt(
      async () => new SakuraWeaponLayerPainter(await released(this.katana.ask()), await released(wearables.ask())),
    );
  }

  private artFor(entity: CharacterView): Outfits | undefined {
    if (sakuraWeaponLoadout(entity)) return this.mixed;
    return katanaLoadout(entity) && this.katana;
  }

  async prepare(entity: CharacterView, direction?: Direction): Promise<void> {
    await (await this.artFor(entity)?.ask())?.prepare(entity, direction);
  }

  /** Returns false if other painters have to draw the player. */
  paint(...[ctx, entity, x, y, height, direction, time, now]: Parameters<SakuraKatanaPainter['paint']>): boolean {
    const art = movesAsSamurai(entity, now!) ? this.artFor(entity) : undefined;
    if (art && !art.value) void art.ask();
    return !!art?.value?.paint(ctx, entity, x, y, height, direction, time, now);
  }
}

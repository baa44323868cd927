import type { Direction } from '../../renderer/directions.ts';
import type { CharacterView } from '../../renderer/surface.ts';
import { LateArt } from '../late-art.ts';
import type { FirstThreePainter } from '../wearables/first-three-avatar.ts';
import { katanaLoadout, SakuraKatanaPainter } from '../sakura/sakura-katana-avatar.ts';
import { SakuraWeaponLayerPainter, sakuraWeaponLoadout } from './sakura-weapon-layer.ts';

/** Everybody in pieces of the samurai set: whoever can be drawn with ordinary things beside them, and the others. */

type Outfits = LateArt<SakuraWeaponLayerPainter> | LateArt<SakuraKatanaPainter>;

async function released<Art>(art: Promise<Art | undefined>): Promise<Art> {
  const found = await art;
  if (!found) throw new Error('The samurai set lacks art that its painters need');
  return found;
}

/** The set has movements for walking and fighting; whoever eats, heals or fishes is drawn by others. */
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

  /** False leaves somebody to the other painters. */
  paint(...[ctx, entity, x, y, height, direction, time, now]: Parameters<SakuraKatanaPainter['paint']>): boolean {
    const art = movesAsSamurai(entity, now!) ? this.artFor(entity) : undefined;
    if (art && !art.value) void art.ask();
    return !!art?.value?.paint(ctx, entity, x, y, height, direction, time, now);
  }
}

/*
 * Turns a character who holds the katana into a finished picture with a body height and foot
 * position. `loadoutOf` reads the gear, `signatureOf` reduces it to a string, and `make` looks up
 * the matching moment in the samurai art and has `composeNative` build its pixels. The art and the
 * two tailors are set once in the constructor and shared by all frames that a painter composes.
 */
import { entriesOf } from '../../../shared/kit/entries.ts';
import type { EquipmentVisuals } from '../../../shared/types/appearance.ts';
import type { CharacterView } from '../../renderer/surface.ts';
import type { Layer } from '../../pixels/layer.ts';
import { colorSignature } from '../appearance-colors.ts';
import { perLook } from '../per-look.ts';
import { canvasOf } from '../picture-layers.ts';
import { MomentPainter, type PosedFrame } from './moment-painter.ts';
import { composeNative } from './compose-native.ts';
import type { SakuraNativeFrame } from './native-catalog.ts';
import { SakuraBattleOutfit } from './sakura-battle-outfit.ts';
import { SakuraUndress } from './sakura-undress.ts';
import { type KatanaLoadout, SamuraiArt, samuraiArt, type SamuraiMoment } from './samurai-art.ts';

/** Draws players with the katana who wear no other gear than pieces of the samurai set. */

const SAMURAI = { bodyHeight: 176, pivot: [96, 184] as const };

/**
 * Worn items aren't filtered by set here. A foreign item stays in `selected`, and
 * `SamuraiArt.moment` later refuses the frame because it has no such part.
 */
export const katanaLoadout = perLook((entity: CharacterView): KatanaLoadout | undefined => {
  const { equipmentVisuals, look, appearance = {} } = entity;
  const { weapon, ...worn } = (equipmentVisuals ?? look ?? {}) as EquipmentVisuals;
  if ((weapon?.artId ?? weapon?.type) !== 'sakuraKatana') return undefined;
  return {
    skin: appearance.gender === 'female' ? 'female-01' : 'male-02',
    selected: entriesOf(worn).flatMap(([slot, item]) => (item ? [{ slot, id: item.artId ?? item.type ?? '' }] : [])),
    appearance,
  };
});

/** Height of the samurai's body in a frame, and the position of the feet. */
export const standOf = ({ bodyHeight, pivot }: SakuraNativeFrame): Omit<PosedFrame, 'image'> => ({
  bodyHeight: bodyHeight ?? SAMURAI.bodyHeight,
  pivot: pivot ?? SAMURAI.pivot,
});

export class SakuraKatanaPainter extends MomentPainter<KatanaLoadout> {
  readonly art: SamuraiArt;
  /**
   * The battle tailor starts without its plate texture and hands garments back unchanged until its
   * `prepare` has finished.
   */
  private readonly tailors: { battle: SakuraBattleOutfit; undress: SakuraUndress | undefined };

  constructor(art: SamuraiArt, undress?: SakuraUndress) {
    super();
    this.art = art;
    this.tailors = { battle: new SakuraBattleOutfit(), undress };
  }

  static async load({ draft = false } = {}): Promise<SakuraKatanaPainter | undefined> {
    const art = await (draft ? SamuraiArt.load({ draft }) : samuraiArt.ask());
    // `SamuraiArt.load` lets incomplete drafts through, so completeness is tested again here. A
    // failure to load the trousers rejects instead of giving undefined.
    return art?.catalog.complete ? new SakuraKatanaPainter(art, await SakuraUndress.load()) : undefined;
  }

  /** The composed frame as pixels, for painters that add more clothes. */
  body(loadout: KatanaLoadout, moment: SamuraiMoment): Promise<Layer> {
    return composeNative(this.art, this.tailors, loadout, moment);
  }

  protected override loadoutOf(entity: CharacterView): KatanaLoadout | undefined {
    return katanaLoadout(entity);
  }

  protected override signatureOf({ skin, selected, appearance }: KatanaLoadout): string {
    // Sorted, so that the same pieces listed in another order give the same signature.
    const worn = selected.map(({ slot, id }) => `${slot}:${id}`).sort();
    return `${skin}|${worn.join()}|${colorSignature(appearance)}|battle:${!!appearance.samuraiBattle}`;
  }

  protected override async make(
    loadout: KatanaLoadout,
    action: string,
    direction: string,
    index: number,
  ): Promise<PosedFrame | undefined> {
    // Undefined as well when a worn piece is in the wrong slot or was cut from a different source
    // frame.
    const moment = this.art.moment(loadout, action, direction, index);
    if (!moment) return undefined;
    return { image: canvasOf(await this.body(loadout, moment)), ...standOf(moment.frame) };
  }
}

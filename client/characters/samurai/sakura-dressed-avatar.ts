/*
 * Composes frames in the samurai's poses. `make` gathers the measurements, the bare body and a
 * copy of the dressed body in one `Dressing`, which then passes through the steps of
 * `dress-frame.ts`; they share this record and paint into its picture, so their order decides what
 * covers what. Measurements and weapon props outlive a frame in two maps.
 */
import { trimOldest } from '../../kit/loading/oldest.ts';
import type { CharacterView } from '../../renderer/surface.ts';
import { copyOf } from '../../pixels/layer.ts';
import { canvasOf, layerOf } from '../picture-layers.ts';
import { type SakuraKatanaPainter, standOf } from '../sakura/sakura-katana-avatar.ts';
import { SakuraKatanaProp } from '../sakura/sakura-katana-prop.ts';
import type { SamuraiMoment } from '../sakura/samurai-art.ts';
import type { FirstThreePainter } from '../wearables/first-three-avatar.ts';
import { unladen } from './attachments.ts';
import {
  carriesStill,
  carry,
  cleanUp,
  closeShirt,
  drawBlade,
  type Dressing,
  drawHiddenBlade,
  dressOrdinary,
  hideBladeBehind,
  KATANA,
  putOnHead,
  putOnHelmet,
  takeUp,
  wearPlain,
  withoutHelmet,
} from './dress-frame.ts';
import { DressingRoom } from './dressing-room.ts';
import { anatomyOf, type Dot, type FrameAnatomy } from './frame-anatomy.ts';
import { type WeaponProp, weaponProp } from './garment-fitting.ts';
import { MomentPainter, type PosedFrame } from '../sakura/moment-painter.ts';
import type { SakuraLoadout } from './sakura-loadout.ts';

/** Draws players in the samurai's poses, with their own clothes and their own head. */

const MOST_PROPS = 96;

export interface DressedFrame extends PosedFrame {
  /** Where the head is attached. */
  neck: Dot;
}

export class SamuraiDressedPainter extends MomentPainter<SakuraLoadout, DressedFrame> {
  readonly room: DressingRoom;
  private readonly loadout: (entity: CharacterView) => SakuraLoadout | undefined;
  private readonly anatomies = new Map<string, Promise<FrameAnatomy>>();
  private readonly props = new Map<string, WeaponProp>();
  private readonly katana: SakuraKatanaProp;

  constructor(
    native: SakuraKatanaPainter,
    wearables: FirstThreePainter,
    loadout: (entity: CharacterView) => SakuraLoadout | undefined,
  ) {
    super();
    this.room = new DressingRoom(native, wearables);
    this.loadout = loadout;
    this.katana = new SakuraKatanaProp(wearables);
  }

  protected override loadoutOf(entity: CharacterView): SakuraLoadout | undefined {
    return this.loadout(entity);
  }

  protected override signatureOf({ skin, selected, other, weapon, appearance }: SakuraLoadout): string {
    // The order of `selected` counts here: the same pieces in another order give another
    // signature.
    return JSON.stringify([skin, selected, other, weapon, appearance]);
  }

  protected override async make(
    loadout: SakuraLoadout,
    action: string,
    direction: string,
    index: number,
  ): Promise<DressedFrame | undefined> {
    const { room } = this;
    const { art } = room;
    const moment = art.moment(loadout, action, direction, index);
    if (!moment) return undefined;
    const anatomy = await this.anatomy(loadout, moment);
    const bare = await room.bareBody(loadout, moment);
    const worn = withoutHelmet(loadout);
    // With no pieces left after `withoutHelmet`, the bare body serves as the base, and no second
    // body is asked for.
    const base = worn.selected.length ? await room.body(worn, moment) : bare;
    // The steps paint into this copy, so `base` stays unpainted beside it in the same record.
    const picture = copyOf(base);
    const source = await art.source(moment);
    const work: Dressing = { room, loadout, moment, anatomy, source, bare, base, picture, neck: anatomy.neck };

    // Undefined for idle frames, which also keeps the request for an idle frame below from asking
    // for yet another one.
    const standing = action === 'idle' ? undefined : art.at(loadout.skin, 'idle', direction, 0);
    if (standing) {
      const [at, body] = [await this.anatomy(loadout, standing), await room.bareBody(loadout, standing)];
      await wearPlain(work, { room, moment: standing, anatomy: at, bare: body });
    }
    if (standing && carriesStill(work)) {
      const idle = await this.compose(unladen(loadout), 'idle', direction, 0);
      if (idle) carry(work, { picture: layerOf(idle.image), neck: idle.neck }, standing);
    }
    await dressOrdinary(work);
    await putOnHead(work);
    // An ordinary weapon is taken up before the helmet goes on, but the katana's blade is drawn
    // after it.
    if (loadout.weapon !== KATANA) takeUp(work, await this.prop(loadout, direction));
    await putOnHelmet(work);
    if (loadout.weapon === KATANA) {
      await drawBlade(work);
      await drawHiddenBlade(work, this.katana);
    }
    await closeShirt(work);
    hideBladeBehind(work);
    cleanUp(work);
    // The neck is read from `work` rather than from `anatomy`, so a step that sets it there has
    // the last word.
    return { image: canvasOf(picture), neck: work.neck, ...standOf(moment.frame) };
  }

  /** The measurements of a frame are the same for all players. */
  private anatomy(loadout: SakuraLoadout, moment: SamuraiMoment): Promise<FrameAnatomy> {
    let anatomy = this.anatomies.get(moment.key);
    if (!anatomy) {
      // The promise itself is stored, so requests that overlap share one measurement. A failed one
      // is removed again, or that moment could never be drawn later.
      anatomy = anatomyOf(this.room, loadout, moment);
      anatomy.catch(() => this.anatomies.delete(moment.key));
      this.anatomies.set(moment.key, anatomy);
    }
    return anatomy;
  }

  private async prop(loadout: SakuraLoadout, direction: string): Promise<WeaponProp | undefined> {
    const key = `${loadout.skin}/${loadout.weapon}/${direction}`;
    const prop = this.props.get(key) ?? (loadout.weapon ? await weaponProp(this.room, loadout, direction) : undefined);
    // A missing prop isn't stored, so the next frame asks for it again.
    if (prop) {
      this.props.set(key, prop);
      trimOldest(this.props, MOST_PROPS);
    }
    return prop;
  }
}

import { own } from '../../../shared/kit/own.ts';
import type { Appearance, EquipmentVisuals } from '../../../shared/types/appearance.ts';
import { trimOldest } from '../../kit/loading/oldest.ts';
import { blank, copyOf, FRAME, lay, type Layer } from '../../pixels/layer.ts';
import { colorSignature, recolorPixels } from '../appearance-colors.ts';
import { layerOf, rgbaOf } from '../picture-layers.ts';
import type { SakuraKatanaPainter } from '../sakura/sakura-katana-avatar.ts';
import type { SamuraiArt, SamuraiMoment } from '../sakura/samurai-art.ts';
import type { WearableFrame, WearablePart, WearableSkin } from '../wearables/catalog.ts';
import { dyed } from '../wearables/cloth-dye.ts';
import type { FirstThreePainter } from '../wearables/first-three-avatar.ts';
import { firstThreeVisualEntity, type WearableVisual } from '../wearables/visual-entity.ts';
import type { SakuraLoadout } from './sakura-loadout.ts';

const MOST_SHARED = 128;

/** Provides the art of ordinary clothes and of the samurai's poses as pixels. */
export class DressingRoom {
  readonly native: SakuraKatanaPainter;
  private readonly wearables: FirstThreePainter;
  private readonly known = new Map<string, Promise<unknown>>();

  constructor(native: SakuraKatanaPainter, wearables: FirstThreePainter) {
    this.native = native;
    this.wearables = wearables;
  }

  get art(): SamuraiArt {
    return this.native.art;
  }

  /** Makes something once for all frames that share it. The result is shared, so don't draw on it. */
  shared<Value>(key: string, make: () => Promise<Value>): Promise<Value> {
    const known = this.known.get(key) as Promise<Value> | undefined;
    if (known) return known;
    const task = make();
    task.catch(() => this.known.delete(key));
    this.known.set(key, task);
    trimOldest(this.known, MOST_SHARED);
    return task;
  }

  /** The samurai's frame with the worn pieces of the set. */
  body(loadout: SakuraLoadout, moment: SamuraiMoment): Promise<Layer> {
    return this.native.body(loadout, moment);
  }

  bareBody({ skin, appearance }: SakuraLoadout, moment: SamuraiMoment): Promise<Layer> {
    return this.shared(`${moment.key} ${colorSignature(appearance)}`, () =>
      this.native.body({ skin, appearance, selected: [] }, moment),
    );
  }

  async picture(path: string): Promise<Layer> {
    return layerOf(await this.wearables.image(path));
  }

  image = (path: string): ReturnType<FirstThreePainter['image']> => this.wearables.image(path);

  skin(id: string): WearableSkin | undefined {
    return own(this.wearables.catalog.skins, id);
  }

  /** An ordinary person who stands and wears only these items; undefined if there is no art for it. */
  async standing(
    { skin, appearance }: SakuraLoadout,
    direction: string,
    equipmentVisuals: EquipmentVisuals = {},
    pose = 'unarmed',
  ): Promise<{ frame: WearableFrame; visual: WearableVisual } | undefined> {
    const naked = {
      equipmentVisuals,
      appearance: { ...appearance, hair: undefined, parts: undefined },
      avatar: { skin },
    };
    const visual = Object.keys(equipmentVisuals).length ? firstThreeVisualEntity(naked) : naked;
    if (!visual) return undefined;
    if (!(await this.wearables.runtime?.prepare(visual))) return undefined;
    const frame = this.skin(skin)?.clips[`${pose}/idle/${direction}`]?.frames[0];
    return frame && { frame, visual };
  }

  /** The bare body of an ordinary frame in the colours of the look. */
  async person({ body }: WearableFrame, appearance: Appearance): Promise<Layer> {
    const person = copyOf(await this.picture(body));
    recolorPixels(rgbaOf(person), person.width, person.height, appearance);
    return person;
  }

  /** An item without the layers behind its wearer, in the chosen colour. */
  async item({ layers, baseColor }: WearablePart, color?: string): Promise<Layer> {
    const item = blank();
    for (const { path, z, dyeMask } of layers) {
      if (z < 0) continue;
      const mask = dyeMask ? await this.wearables.image(dyeMask) : undefined;
      lay(item, layerOf(dyed(await this.wearables.image(path), mask, { color, baseColor }, [FRAME, FRAME])));
    }
    return item;
  }
}

import { own } from '../../../shared/kit/own.ts';
import type { Appearance } from '../../../shared/types/appearance.ts';
import type { EquipmentKind } from '../../../shared/types/item.ts';
import { joinRunning } from '../../kit/loading/shared-tasks.ts';
import { PixelCache } from '../../renderer/images/pixel-cache.ts';
import { breathe } from '../../renderer/pacing/slices.ts';
import { fetchSceneResource } from '../../renderer/scene-catalog.ts';
import { spriteAtlas } from '../../renderer/sprite-atlas.ts';
import { loadSprite } from '../../renderer/sprite-loader.ts';
import { blank, type Layer, stretch } from '../../pixels/layer.ts';
import { LateArt } from '../late-art.ts';
import { layerOf } from '../picture-layers.ts';
import {
  type DressingGeometry,
  GEOMETRY,
  GEOMETRY_SCOPE,
  NATIVE_CATALOG,
  nativeKey,
  type SakuraNativeCatalog,
  type SakuraNativeFrame,
  type SamuraiGeometry,
  type SamuraiSkin,
} from './native-catalog.ts';

/** Loads the samurai's frames as pixels and keeps the most recently used ones. */

const MOST_PICTURES = { maxEntries: 512, maxBytes: 24 * 1024 * 1024 };

/** Which pieces of the set somebody wears. */
export interface KatanaLoadout {
  skin: SamuraiSkin;
  selected: readonly { slot: EquipmentKind; id: string }[];
  appearance: Appearance;
}

/** One frame, and the positions of body parts in it. */
export interface SamuraiMoment {
  key: string;
  skin: SamuraiSkin;
  action: string;
  direction: string;
  index: number;
  frame: SakuraNativeFrame;
  geometry: SamuraiGeometry;
}

export class SamuraiArt {
  readonly catalog: SakuraNativeCatalog;
  readonly geometry: DressingGeometry;
  private readonly pictures = new PixelCache<Layer>(MOST_PICTURES);
  private readonly loads = new Map<string, Promise<Layer>>();

  constructor(catalog: SakuraNativeCatalog, geometry: DressingGeometry) {
    this.catalog = catalog;
    this.geometry = geometry;
  }

  /** Undefined if the art hasn't been released. `draft` is for reviewing art before that. */
  static async load({ draft = false } = {}): Promise<SamuraiArt | undefined> {
    const path = draft ? NATIVE_CATALOG.replace('reviewed', 'draft') : NATIVE_CATALOG;
    const replies = await Promise.all([fetchSceneResource(path), fetchSceneResource(GEOMETRY)]);
    if (!replies.every(({ ok }) => ok)) return undefined;
    const [catalog, geometry] = (await Promise.all(replies.map((reply) => reply.json()))) as [
      SakuraNativeCatalog,
      DressingGeometry,
    ];
    const released = catalog.complete === true && catalog.productionApproved === true;
    if (catalog.scope !== 'sakura-native-frame-parts' || !(draft || released)) return undefined;
    if (geometry.scope !== GEOMETRY_SCOPE) return undefined;
    spriteAtlas.install(catalog.sheets ?? []);
    return new SamuraiArt(catalog, geometry);
  }

  at(skin: SamuraiSkin, action: string, direction: string, index: number): SamuraiMoment | undefined {
    const key = nativeKey(skin, action, direction, index);
    const frame = own(this.catalog.frames, key);
    const geometry = own(this.geometry.frames, key);
    return frame && geometry && { key, skin, action, direction, index, frame, geometry };
  }

  /** Undefined if the frame lacks one of the worn pieces, or has it in another slot. */
  moment(
    { skin, selected }: KatanaLoadout,
    action: string,
    direction: string,
    index: number,
  ): SamuraiMoment | undefined {
    const moment = this.at(skin, action, direction, index);
    const fits = selected.every(({ slot, id }) => {
      const part = own(moment?.frame.parts ?? {}, id);
      return part?.slot === slot && part.sourceFrameSha256 === moment?.frame.sourceFrameSha256;
    });
    return fits ? moment : undefined;
  }

  /**
   * The result is shared, so don't draw on it. Composing a figure takes many pictures in a row, and the pause before
   * each lets the page do other work.
   */
  async picture(path: string, sha256?: string): Promise<Layer> {
    await breathe();
    const known = this.pictures.get(path);
    if (known) return known;
    return joinRunning(this.loads, path, async () => {
      const image = await loadSprite({ path, sha256 });
      const layer = layerOf(image, image.width, image.height);
      this.pictures.set(path, layer);
      return layer;
    });
  }

  source = ({ frame }: SamuraiMoment): Promise<Layer> => this.picture(frame.source, frame.sourceFrameSha256);

  bareBody = ({ frame }: SamuraiMoment): Promise<Layer> => this.picture(frame.body, frame.bodySha256);

  atlas({ frame }: SamuraiMoment): Promise<Layer> {
    if (!frame.atlas) throw new Error(`The pieces of ${frame.source} lie on no common picture`);
    return this.picture(frame.atlas.path, frame.atlas.sha256);
  }

  async piece(moment: SamuraiMoment, id: string, what?: PieceBox): Promise<Layer> {
    return pieceOf(moment.frame, await this.atlas(moment), id, what);
  }
}

type PieceBox = 'atlasImage' | 'atlasMask';

/** One piece by itself, or the area of the body that it replaces. */
export function pieceOf(
  { source, parts }: SakuraNativeFrame,
  atlas: Layer,
  id: string,
  what: PieceBox = 'atlasImage',
): Layer {
  const alone = blank();
  const part = parts[id];
  if (!part) throw new Error(`${source} has no ${id}`);
  for (const { x = 0, y = 0, ...boxes } of part.layers) {
    const box = boxes[what];
    if (box) stretch(alone, atlas, box, [x, y, box[2], box[3]]);
  }
  return alone;
}

/** Shared by all painters of the page. */
export const samuraiArt = new LateArt(async () => {
  const art = await SamuraiArt.load();
  if (!art) throw new Error('The samurai set has no released art');
  return art;
});

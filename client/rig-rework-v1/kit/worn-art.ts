import { own } from '../../../shared/kit/own.ts';
import type { EquipmentKind } from '../../../shared/types/item.ts';
import { SAKURA_FIT_TEMPLATES } from '../../characters/sakura/sakura-fit-templates.ts';
import type {
  BaseChunk,
  PartChunk,
  RuntimeManifest,
  RuntimePose,
  StandingParts,
} from '../../characters/wearables/avatar-runtime.ts';
import type { WearableLayer, WearablePart } from '../../characters/wearables/catalog.ts';
import { readCell, standingRow, WORN_SCALE } from '../../characters/worn-cells.ts';
import { clothe, pantsArtPath } from '../../characters/wearables/pants-visuals.ts';
import { CARGO_PANTS } from '../../characters/wearables/released-slots.ts';
import type { Direction } from '../../renderer/directions.ts';
import type { RigItem } from '../equipment-art.ts';
import { blank, type Box, copyOf, FRAME, lay, type Layer, stretch } from '../../pixels/layer.ts';
import { peel, withoutLine } from '../../pixels/outline.ts';
import type { SkinId } from '../policy.ts';

/** The art of worn items, drawn on a body that stands with its arms hanging down. */

export interface RigSource {
  json<T>(path: string): Promise<T>;
  sheet(path: string): Promise<Layer>;
}

export interface WornLayer extends WearableLayer {
  image: Layer;
  maskImage?: Layer;
}

/** The pose whose art is used to dress people. */
const DRESSING = 'crowbar';
export const WORN_ART = '/assets/avatar-runtime-v1/catalog.json';

/** Gives trousers another cloth. All pairs are cut like the cargo trousers. */
export function clad(trousers: Layer, cloth: Layer): Layer {
  const clothed = copyOf(trousers);
  const bytes = (layer: Layer): Uint8ClampedArray => new Uint8ClampedArray(layer.pixels.buffer as ArrayBuffer);
  clothe(bytes(clothed), bytes(trousers), bytes(cloth), FRAME, FRAME);
  return clothed;
}

/** The art for one body during one build. Every file is requested once. */
export class WornArt {
  readonly skin: SkinId;
  readonly items: ReadonlyMap<string, RigItem>;
  private readonly source: RigSource;
  private readonly dressing: RuntimePose;
  /** All items but weapons, which have separate files. */
  private readonly standing: StandingParts;
  private readonly chunks = new Map<string, Promise<unknown>>();

  private constructor(
    source: RigSource,
    skin: SkinId,
    items: ReadonlyMap<string, RigItem>,
    dressing: RuntimePose,
    standing: StandingParts,
  ) {
    this.source = source;
    this.skin = skin;
    this.items = items;
    this.dressing = dressing;
    this.standing = standing;
  }

  static async open(source: RigSource, skin: SkinId, items: ReadonlyMap<string, RigItem>): Promise<WornArt> {
    const { skins } = await source.json<RuntimeManifest>(WORN_ART);
    const { poses, standing } = own(skins, skin) ?? {};
    const dressing = poses?.[DRESSING];
    if (!dressing) throw new Error(`Missing worn art ${skin}`);
    // Without that file, each item is loaded separately.
    const parts = standing && (await source.json<StandingParts>(standing).catch(() => undefined));
    return new WornArt(source, skin, items, dressing, parts || {});
  }

  private chunk<T>(path: string): Promise<T> {
    let task = this.chunks.get(path);
    if (!task) this.chunks.set(path, (task = this.source.json(path)));
    return task as Promise<T>;
  }

  /** The name under which an item's art is stored. */
  private keyOf(id: string, slot: EquipmentKind): string {
    const item = this.items.get(id);
    return (
      own(SAKURA_FIT_TEMPLATES, id) ?? (slot === 'pants' ? CARGO_PANTS : item?.cosmetic ? (item.sprite ?? id) : id)
    );
  }

  /** An item as it is worn on the body, or undefined if there is no art. */
  async part(id: string, slot: EquipmentKind, direction: Direction): Promise<WearablePart | undefined> {
    const { parts, base } = this.dressing;
    const key = this.keyOf(id, slot);
    const standing = own(this.standing, key)?.[direction];
    if (standing) return standing;
    const file = own(parts, key);
    if (!file) return undefined;
    const [{ clips }, { frames }] = await Promise.all([
      this.chunk<BaseChunk>(base.path),
      this.chunk<PartChunk>(file.path),
    ]);
    const frame = own(clips, `${DRESSING}/idle/${direction}`)?.frames[0];
    const part = frame && own(frames, frame.id);
    if (!part) throw new Error(`missing part ${id}`);
    return part;
  }

  /** Many pictures are cells of a large sheet, of which only the row with standing people is loaded. */
  private async picture(address: string): Promise<Layer> {
    const { path, cut } = readCell(address);
    if (!cut) return withoutLine(await this.source.sheet(path));
    const [x, , width, height, left, top] = cut;
    const row = await this.source.sheet(standingRow(path));
    const place: Box = [left * WORN_SCALE, top * WORN_SCALE, width * WORN_SCALE, height * WORN_SCALE];
    return peel(stretch(blank(), row, [x, 0, width, height], place));
  }

  loadLayers(layers: readonly WearableLayer[]): Promise<WornLayer[]> {
    return Promise.all(
      layers.map(async (layer) => {
        const { path, mask } = layer;
        const [image, maskImage] = await Promise.all([this.picture(path), mask ? this.picture(mask) : undefined]);
        return { ...layer, image, maskImage };
      }),
    );
  }

  /** The cloth of a pair of trousers from one direction, if it has its own. */
  cloth(id: string, direction: Direction): Promise<Layer> | undefined {
    const path = pantsArtPath(this.skin, id, direction);
    return path ? this.source.sheet(path) : undefined;
  }
}

/** Draws layers on a figure, the lowest first. Some of them erase what is below. */
export function wear(figure: Layer, layers: readonly WornLayer[]): Layer {
  for (const { mode, image, maskImage } of layers) {
    if (mode === 'replace' && maskImage) lay(figure, maskImage, 0, 0, 'erase');
    lay(figure, image);
  }
  return figure;
}

export const piledUp = (layers: readonly WornLayer[]): WornLayer[] => layers.toSorted((a, b) => a.z - b.z);

/** Joins layers without the body below them. */
export const together = (layers: readonly WornLayer[]): Layer =>
  layers.reduce((all, { image }) => lay(all, image), blank());

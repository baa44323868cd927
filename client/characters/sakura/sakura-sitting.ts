/*
 * Paints and measures resting players from frames that already contain the full outfit. `load`
 * checks the catalog and fetches every picture before an instance exists, so painting needs no
 * waiting. `paint` and `height` both go through `record`, and thus agree on who qualifies; for
 * anybody else they return false or undefined.
 */
import { own } from '../../../shared/kit/own.ts';
import type { EquipmentVisuals } from '../../../shared/types/appearance.ts';
import type { FrameRecord } from '../../renderer/art-formats.ts';
import { loadSprite } from '../../renderer/sprite-loader.ts';
import type { CharacterView, Picture, Point, Surface } from '../../renderer/surface.ts';
import { drawWhole } from '../draw-frame.ts';
import { baseGender } from '../player-base-avatar.ts';
import type { RestPose } from '../seated/rest-pose.ts';

/** Draws players who rest in the complete samurai set, from frames that show the whole outfit. */

type Gender = 'male' | 'female';
/**
 * `paint` anchors the picture at the pivot, and `height` measures from the bounds, so neither may
 * be absent.
 */
type Frame = FrameRecord & Required<Pick<FrameRecord, 'pivot' | 'bounds'>>;

export interface SakuraSittingCatalog {
  version: number;
  direction: string;
  scope: string;
  visualReview: boolean;
  /** The pieces of the complete set, each with its slot. */
  items: Record<string, string>;
  skins: Record<Gender, { idle: Frame[]; down: Frame[]; bodyHeight: number }>;
}

/**
 * Frames per clip. `record` indexes the clips without a range check, so a pose may count up to 7
 * for `idle` and 3 for `down`.
 */
const SIZES = { idle: 8, down: 4 } as const;

export function sakuraSittingFullSet(
  { equipmentVisuals, look }: CharacterView,
  { items }: Pick<SakuraSittingCatalog, 'items'>,
): boolean {
  const gear = (equipmentVisuals ?? look ?? {}) as EquipmentVisuals;
  // Every catalog item must be in its own slot. Gear in slots that the catalog doesn't name is
  // ignored and doesn't disqualify anybody.
  return Object.entries(items).every(([id, slot]) => {
    const worn = own(gear, slot);
    return (worn?.artId ?? worn?.type) === id;
  });
}

export class SakuraSitting {
  private readonly catalog: SakuraSittingCatalog;
  private readonly images: ReadonlyMap<string, Picture>;

  constructor(catalog: SakuraSittingCatalog, images: ReadonlyMap<string, Picture>) {
    this.catalog = catalog;
    this.images = images;
  }

  /** Undefined if there is no seated art for the set. */
  static async load(): Promise<SakuraSitting | undefined> {
    const reply = await fetch('/assets/sakura-sitting-v1/catalog.json');
    // A failed reply means that there is no art, while a catalog that arrives with unexpected
    // contents throws below.
    if (!reply.ok) return undefined;
    const catalog = (await reply.json()) as SakuraSittingCatalog;
    const { version, direction, scope, visualReview, skins } = catalog;
    if (version !== 1 || direction !== 'south-east' || scope !== 'sakura-full-set-sitting' || visualReview !== true)
      throw new Error('ท่านั่งซากุระยังไม่ผ่านการตรวจ');
    const clips = [skins.male, skins.female];
    // A missing list counts as a wrong length too, which makes the spreading below possible.
    if (clips.some(({ idle, down }) => idle?.length !== SIZES.idle || down?.length !== SIZES.down))
      throw new Error('ท่านั่งซากุระไม่ครบ');
    const frames = clips.flatMap(({ idle, down }) => [...idle, ...down]);
    if (!frames.every(({ reviewed, sha256 }) => reviewed && sha256)) throw new Error('เฟรมซากุระยังไม่ผ่านการตรวจ');
    // Keyed by path, which is how `paint` finds them. One picture that fails to load rejects the
    // whole load.
    const images = await Promise.all(frames.map(async (frame) => [frame.path, await loadSprite(frame)] as const));
    return new SakuraSitting(catalog, new Map(images));
  }

  record(
    entity: CharacterView,
    pose: RestPose | undefined,
  ): { skin: SakuraSittingCatalog['skins'][Gender]; frame: Frame } | undefined {
    if (!pose || !sakuraSittingFullSet(entity, this.catalog)) return undefined;
    const skin = this.catalog.skins[baseGender(entity)];
    return { skin, frame: skin[pose.action][pose.frame]! };
  }

  paint(
    { ctx, zoom }: Pick<Surface, 'ctx' | 'zoom'>,
    entity: CharacterView,
    { x, y }: Point,
    pose: RestPose,
    worldHeight: number,
  ): boolean {
    const record = this.record(entity, pose);
    if (!record) return false;
    const { path, pivot } = record.frame;
    // The anchor is two units below the given point. A `worldHeight` of 88 with a `bodyHeight` of
    // 176 at zoom 2 gives a scale of 1.
    drawWhole(ctx, this.images.get(path)!, pivot, x, y + 2, (worldHeight / record.skin.bodyHeight) * zoom);
    return true;
  }

  height(entity: CharacterView, pose: RestPose | undefined, worldHeight: number): number | undefined {
    const record = this.record(entity, pose);
    if (!record) return undefined;
    const { pivot, bounds } = record.frame;
    // The seated height, not the standing one: pivot row 150, top row 70, `bodyHeight` 160 and
    // `worldHeight` 80 give 80 / 160 * 80 = 40.
    return ((pivot[1] - bounds[1]) / record.skin.bodyHeight) * worldHeight;
  }
}

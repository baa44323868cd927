/*
 * Draws resting players by stacking clothes on a body that sits down, breathes or gets up.
 * `restPose` picks the frame, `outfitOf` finds what is worn in each frame and which pictures are
 * still to be loaded, and `compose` colours and layers them into one canvas. A complete samurai
 * set can take over before that with its own pictures. Three stores save work: outfits by gear
 * object, canvases by content, and the last picture shown by player id, which bridges loading.
 * `load` checks the catalogue first, as the frame lookups rely on its counts.
 */
import { trimOldest } from '../../kit/loading/oldest.ts';
import type { FrameRecord } from '../../renderer/art-formats.ts';
import { PixelCache } from '../../renderer/images/pixel-cache.ts';
import { spriteAtlas } from '../../renderer/sprite-atlas.ts';
import { loadSprite } from '../../renderer/sprite-loader.ts';
import type { CharacterView, Picture, Point, Surface } from '../../renderer/surface.ts';
import { copyOf, lay } from '../../pixels/layer.ts';
import { colorSignature } from '../appearance-colors.ts';
import { drawWhole } from '../draw-frame.ts';
import { LateArt } from '../late-art.ts';
import { canvasOf, layerOf } from '../picture-layers.ts';
import { baseGender } from '../player-base-avatar.ts';
import { REGIONS } from '../body-regions.ts';
import { SakuraSitting } from '../sakura/sakura-sitting.ts';
import { colourBody, composeSeated, foregroundArms } from './compose-seated.ts';
import { restPose } from './rest-pose.ts';
import { type Chosen, restSelections } from './rest-selections.ts';
import {
  checkSeatedCatalog,
  framesOf,
  type SeatedCatalog,
  type SeatedFrame,
  type SeatedPart,
  type SeatedSkin,
} from './seated-catalog.ts';

/** Draws players who rest on the ground, in their own clothes. */

const MOST_COMPOSED = 128;
const MOST_ACTORS = 128;

type Pictures = ReadonlyMap<string, Picture>;

type WornPart = Chosen<SeatedPart> & { masks: string[] };

/** The items worn in each frame, and the pictures that have to be loaded for them. */
interface Outfit {
  /**
   * Kept to notice a new appearance while the gear object stays the same.
   */
  appearance: CharacterView['appearance'];
  parts: ReadonlyMap<SeatedFrame, WornPart[]>;
  art: LateArt<Pictures>;
}

/**
 * Image and pivot stay together because the picture shown may belong to an earlier frame than the
 * one asked for.
 */
interface Shown {
  gender: 'male' | 'female';
  image: Picture;
  pivot: SeatedFrame['pivot'];
}

const BARE = {};

const picturesOf = (part: SeatedPart): FrameRecord[] => {
  const { path, sha256, mask, maskSha256, motionPath, motionSha256 } = part;
  return [
    { path, sha256 },
    ...(mask ? [{ path: mask, sha256: maskSha256 }] : []),
    ...(motionPath ? [{ path: motionPath, sha256: motionSha256 }] : []),
  ];
};

/**
 * Keyed by path, so a picture listed twice ends up as one entry. A single failure rejects the
 * whole set.
 */
const fetchAll = async (frames: readonly FrameRecord[]): Promise<Pictures> =>
  new Map(await Promise.all(frames.map(async (frame) => [frame.path, await loadSprite(frame)] as const)));

export class SittingRealtime {
  private readonly skins: SeatedCatalog['skins'];
  /** Loaded at the start: bodies, masks of their colours, and all clothes without `materialFit`. */
  private readonly images: Pictures;
  private readonly sakura: SakuraSitting | undefined;
  /**
   * Weak keys let an outfit go together with the gear object it was made for.
   */
  private readonly outfits = new WeakMap<object, Outfit>();
  private readonly composed = new PixelCache<HTMLCanvasElement>({ maxEntries: MOST_COMPOSED });
  private readonly lastShown = new Map<string, Shown>();

  constructor(skins: SeatedCatalog['skins'], images: Pictures, sakura?: SakuraSitting) {
    this.skins = skins;
    this.images = images;
    this.sakura = sakura;
  }

  static async load(catalog: SeatedCatalog): Promise<SittingRealtime> {
    checkSeatedCatalog(catalog);
    // Comes before `fetchAll`, so that the packed sheets are known when the single pictures are
    // requested.
    spriteAtlas.install(catalog.sheets ?? []);
    const pictures = Object.values(catalog.skins)
      .flatMap(framesOf)
      .flatMap(({ path, sha256, appearanceMasks, maskHashes, parts }) => [
        { path, sha256 },
        ...REGIONS.flatMap((name) => {
          const mask = appearanceMasks[name];
          return mask ? [{ path: mask, sha256: maskHashes[name] }] : [];
        }),
        ...Object.values(parts).flatMap((part) => (part.materialFit ? [] : picturesOf(part))),
      ]);
    return new SittingRealtime(catalog.skins, await fetchAll(pictures), await SakuraSitting.load());
  }

  paint(surface: Surface, entity: CharacterView, { x, y }: Point, now: number, worldHeight: number): boolean {
    const { ctx, zoom, reduced } = surface;
    const pose = restPose(entity, now, reduced);
    if (!pose) return false;
    // A set painted as one picture goes first; if it draws nothing, body and clothes are composed
    // below.
    if (this.sakura?.paint(surface, entity, { x, y }, pose, worldHeight)) return true;
    const skin = this.skins[baseGender(entity)];
    // The frame number is below 8 for `idle` and 4 for `down`, and the catalogue check has made
    // sure of that many frames, so the lookup finds one.
    const { image, pivot } = this.shown(entity, skin[pose.action][pose.frame]!);
    // With a world height of 48, a body of 96 art pixels and a zoom of 2, the scale is 1.
    drawWhole(ctx, image, pivot, x, y + 2, (worldHeight / skin.bodyHeight) * zoom);
    return true;
  }

  /** How tall somebody is in this pose, in world pixels. */
  height(entity: CharacterView, worldHeight: number, now: number, reduced = false): number {
    const pose = restPose(entity, now, reduced);
    if (!pose) return worldHeight;
    const whole = this.sakura?.height(entity, pose, worldHeight);
    if (whole !== undefined) return whole;
    const skin = this.skins[baseGender(entity)];
    const { pivot, bounds } = skin[pose.action][pose.frame]!;
    // The height runs from the pivot up to the top of the figure. With pivot y 180, top 60, body
    // height 160 and world height 48, it is 120 / 160 × 48 = 36.
    return ((pivot[1] - bounds[1]) / skin.bodyHeight) * worldHeight;
  }

  /** The frame in the player's clothes. While new ones are loading, they keep on the old ones. */
  private shown(entity: CharacterView, frame: SeatedFrame): Shown {
    const { id } = entity;
    const gender = baseGender(entity);
    const outfit = this.outfitOf(entity);
    const art = outfit.art.value;
    if (!art) {
      void outfit.art.ask();
      const last = this.lastShown.get(id);
      // Until the art arrives the last picture stays, held at its frame, provided the gender is
      // the same. Otherwise the body frame without clothes is shown, which `images` has from the
      // start.
      return last?.gender === gender ? last : { gender, image: this.images.get(frame.path)!, pivot: frame.pivot };
    }
    const shown = { gender, image: this.compose(entity, frame, outfit.parts.get(frame)!, art), pivot: frame.pivot };
    this.lastShown.set(id, shown);
    // Keeps the pictures of players who have long gone from piling up.
    trimOldest(this.lastShown, MOST_ACTORS);
    return shown;
  }

  private outfitOf(entity: CharacterView): Outfit {
    const { equipmentVisuals, look, appearance } = entity;
    // The object itself is the key, not its content. Visuals replaced by a new object lead to a
    // new outfit, but a change made inside the old object would go unnoticed.
    const gear = equipmentVisuals ?? look ?? appearance ?? BARE;
    const known = this.outfits.get(gear);
    if (known && known.appearance === appearance) return known;
    const skin = this.skins[baseGender(entity)];
    // Worked out for all 12 frames at once, so that clothes needn't be requested anew at each
    // change of frame.
    const parts = new Map(framesOf(skin).map((frame) => [frame, wornIn(entity, skin, frame)]));
    const missing = [...parts.values()]
      .flat()
      .flatMap(picturesOf)
      .filter(({ path }) => !this.images.has(path));
    // The error is logged and thrown again, so that `LateArt` sees a failure rather than an empty
    // set of pictures.
    const art = new LateArt(() =>
      fetchAll(missing).catch((error) => {
        console.error('โหลดชุดท่านั่งไม่สำเร็จ', error);
        throw error;
      }),
    );
    const outfit = { appearance, parts, art };
    this.outfits.set(gear, outfit);
    return outfit;
  }

  private compose(
    { appearance }: CharacterView,
    frame: SeatedFrame,
    parts: readonly WornPart[],
    art: Pictures,
  ): HTMLCanvasElement {
    const worn = parts.map(({ id, color = '' }) => [id, color]);
    // The frame's path belongs in the key because the same item can have different art in each
    // frame.
    const key = JSON.stringify([frame.path, colorSignature(appearance), worn]);
    const known = this.composed.get(key);
    if (known) return known;
    // Pictures loaded at the start are tried first; `art` holds those that `missing` listed for
    // this outfit.
    const layer = (path: string): ReturnType<typeof layerOf> => layerOf((this.images.get(path) ?? art.get(path))!);
    const masks = Object.fromEntries(
      Object.entries(frame.appearanceMasks).map(([region, path]) => [region, layer(path)]),
    );
    const plain = layer(frame.path);
    const body = colourBody(plain, masks, appearance);
    // The arms are found by means of the shirt mask, so a frame without that mask has none. The
    // copy leaves `body` whole for the composing below.
    const arms = masks.shirt && lay(copyOf(body), foregroundArms(plain, masks.shirt), 0, 0, 'keep');
    const canvas = canvasOf(
      composeSeated(
        body,
        arms,
        parts.map((part) => ({
          part,
          image: layer(part.path),
          erases: part.masks.map(layer),
          motion: part.motionPath ? layer(part.motionPath) : undefined,
        })),
      ),
    );
    this.composed.set(key, canvas);
    return canvas;
  }
}

/** The items worn in a frame. Feet don't move with the breath, so these frames share the boots of the first. */
function wornIn(entity: CharacterView, { idle }: SeatedSkin, frame: SeatedFrame): WornPart[] {
  // Empty for the frames of sitting down, so boots keep their own art there.
  const first = idle.includes(frame) ? idle[0]!.parts : {};
  return restSelections(entity, frame).map((part) => {
    const still = part.slot === 'feet' ? first[part.id] : undefined;
    // Boots erase by two masks, their own and that of the first frame. In the first frame both are
    // the same path, which the Set keeps once.
    const masks = new Set([part.mask, still?.mask].filter((mask) => mask !== undefined));
    // The order of spreading matters: `still` overrides path and mask, so idle frame 5 draws the
    // boots of idle frame 0.
    return { ...part, ...still, masks: [...masks] };
  });
}

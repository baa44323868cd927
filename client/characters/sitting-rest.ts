/*
 * Hooks resting on the ground into the painters and adds the healing signs. `SITTING` loads a
 * painter when somebody needs sprites, keeps it in the stage and passes drawings and questions of
 * height on to it. Loading yields `SittingRealtime` wrapped by `healing`, or `SittingRest` with
 * ready-made frames if the dressed catalogue can't be had. Both draw the body first and then call
 * `drawSittingHeal` for seated players, so the signs lie on top.
 */
import { ART_PROVIDER, type FrameRecord } from '../renderer/art-formats.ts';
import type { Painter } from '../renderer/painters.ts';
import { fetchSceneResource, readSceneResource } from '../renderer/scene-catalog.ts';
import type { CharacterView, Picture, Point, Stage, Surface } from '../renderer/surface.ts';
import { AppearanceColors } from './appearance-colors.ts';
import { baseGender } from './player-base-avatar.ts';
import { hairOnly, loadRestingFrames, RESTING_FRAMES } from './resting-frames.ts';
import { restPose, sittingVisualActive } from './seated/rest-pose.ts';
import { SEATED_CATALOG } from './seated/seated-catalog.ts';
import { SittingRealtime } from './seated/sitting-realtime.ts';

/** Draws players who sit on the ground to rest, with signs that they heal. */

interface Sitter {
  frames: FrameRecord[];
  frameMs: number;
  /** Heights of the same person standing and seated, in pixels of the art. */
  standingHeight: number;
  seatedHeight: number;
  renderScale: number;
  anchor: [x: number, y: number];
}

interface SittingCatalog {
  provider: string;
  visualReview: boolean;
  skins: Record<'male' | 'female', Sitter>;
}

declare module '../renderer/surface.ts' {
  interface ArtSlots {
    sittingRest?: SittingPainter;
  }
}

/**
 * Both kinds of art fit this, so `SITTING` needn't know which was loaded. `paint` returns false if
 * it drew nothing.
 */
export interface SittingPainter {
  paint(surface: Surface, entity: CharacterView, point: Point, now: number, worldHeight: number): boolean;
  /** How tall somebody looks, in world pixels. */
  height(entity: CharacterView, worldHeight: number, now: number, reduced?: boolean): number;
}

const isSitting = ({ resting }: CharacterView): boolean => resting?.phase === 'sitting';

export class SittingRest {
  private readonly colors = new AppearanceColors();
  private readonly skins: SittingCatalog['skins'];
  private readonly images: Record<'male' | 'female', readonly Picture[]>;

  constructor(skins: SittingCatalog['skins'], images: Record<'male' | 'female', readonly Picture[]>) {
    this.skins = skins;
    this.images = images;
  }

  /** Prefers art with the player's own clothes. Without it everybody sits in the clothes of the base sprites. */
  static async load(): Promise<SittingPainter> {
    const dressed = await fetchSceneResource(SEATED_CATALOG);
    // Only a reply that isn't ok leads to the plain sprites. A catalogue that arrives but fails
    // its check throws instead, and the error ends up in `missing`.
    return dressed.ok ? healing(await SittingRealtime.load(await dressed.json())) : SittingRest.loadPlain();
  }

  private static async loadPlain(): Promise<SittingRest> {
    const { provider, visualReview, skins } = await readSceneResource<SittingCatalog>(
      '/assets/sitting-rest-v1/catalog.json',
      'โหลดท่านั่งพักไม่สำเร็จ',
    );
    if (provider !== ART_PROVIDER || !visualReview) throw new Error('ท่านั่งพักยังไม่ผ่านการตรวจ');
    return new SittingRest(skins, await loadRestingFrames(skins, 'ท่านั่งพักไม่ครบ'));
  }

  paint(surface: Surface, entity: CharacterView, { x, y }: Point, now: number, worldHeight: number): boolean {
    // There is no clip for getting up here, so a rising player is left to others.
    if (!isSitting(entity)) return false;
    const { ctx, zoom, reduced } = surface;
    const gender = baseGender(entity);
    const { frameMs, standingHeight, renderScale, anchor } = this.skins[gender];
    // A start later than `now` counts as zero; a negative time would give a negative frame index.
    const since = Math.max(0, now - entity.resting!.startedAt);
    const frame = this.images[gender][reduced ? 0 : Math.floor(since / frameMs) % RESTING_FRAMES]!;
    const image = this.colors.image(frame, hairOnly(entity.appearance));
    const scale = (worldHeight / standingHeight) * renderScale * zoom;
    // The anchor is the point of the art that lands on the player's position. With x 100, anchor x
    // 48 and scale 0.5, the left edge is at 76.
    const [left, top] = [x - anchor[0] * scale, y + 2 - anchor[1] * scale];
    ctx.drawImage(image, left, top, image.width * scale, image.height * scale);
    drawSittingHeal(surface, { x, y }, since, this.height(entity, worldHeight));
    return true;
  }

  /** How tall somebody is on the ground, in world pixels. */
  height(entity: CharacterView, worldHeight: number): number {
    const { seatedHeight, standingHeight, renderScale } = this.skins[baseGender(entity)];
    // A sitter 60 high against 120 standing, with render scale 1 and world height 48, comes out 24
    // high.
    return (seatedHeight / standingHeight) * renderScale * worldHeight;
  }
}

const healing = (dressed: SittingRealtime): SittingPainter => ({
  paint(surface, entity, point, now, worldHeight) {
    if (!dressed.paint(surface, entity, point, now, worldHeight)) return false;
    const { startedAt = now } = entity.resting ?? {};
    const height = dressed.height(entity, worldHeight, now, surface.reduced);
    // Somebody getting up is still drawn above, but no longer heals, so the signs stop at once.
    if (isSitting(entity)) drawSittingHeal(surface, point, Math.max(0, now - startedAt), height);
    return true;
  },
  height: (...asked) => dressed.height(...asked),
});

const SIGNS = 5;
const CLIMB_MS = 4200;

/** Green plus signs that rise beside a player who heals. */
export function drawSittingHeal({ ctx, zoom, reduced }: Surface, { x, y }: Point, since: number, height: number): void {
  // The signs multiply this value instead of replacing it, so they fade along with a canvas that
  // is already translucent. It is put back at the end.
  const alpha = ctx.globalAlpha;
  ctx.fillStyle = '#83dba0';
  for (let i = 0; i < SIGNS; i++) {
    // Signs are a fifth of the climb apart and start again at the bottom after 4200 ms. At 2100 ms
    // sign 1 is at 0.5 + 0.2 = 0.7, while sign 4 reaches 1.3 and wraps to 0.3.
    const rise = reduced ? 0.45 : (since / CLIMB_MS + i / SIGNS) % 1;
    const sway = reduced ? 0 : 3 * Math.sin(since / 1600 + 1.7 * i);
    // The columns stand at -20, -10, 0, 10 and 20 world pixels, and each sways by up to 3 in its
    // own phase.
    const left = x + ((i - 2) * 10 + sway) * zoom;
    // With a height of 40, a sign halfway up is 8 + 0.5 × 40 × 0.85 = 25 world pixels above the
    // ground point.
    const top = y - (8 + rise * height * 0.85) * zoom;
    const [length, thickness] = [(i % 2 ? 4 : 5) * zoom, 1.5 * zoom];
    // The sine is 0 at both ends of the climb, so the jump from top to bottom isn't seen.
    ctx.globalAlpha = alpha * (reduced ? 0.35 : 0.65 * Math.sin(Math.PI * rise));
    ctx.fillRect(left - length / 2, top - thickness / 2, length, thickness);
    ctx.fillRect(left - thickness / 2, top - length / 2, thickness, length);
  }
  ctx.globalAlpha = alpha;
}

/** The sprites aren't needed for players whom the player painter can pose by itself. */
const needsSprites = ({ avatar }: Pick<Stage, 'avatar'>, entity: CharacterView, now: number): boolean =>
  sittingVisualActive(entity, now) && !avatar?.poses?.(entity);

/** The message names the picture for the log; the cause tells what went wrong. */
function missing(cause: unknown): never {
  throw new Error('โหลดภาพท่านั่งพักไม่สำเร็จ', { cause });
}

export const SITTING: Painter = {
  order: 2,
  activities: [
    {
      key: 'sitting-rest',
      wants: (person, { time }, stage) => needsSprites(stage, person, time),
      // `missing` throws, so nothing is stored in the stage when loading fails.
      load: async (stage) => (stage.sittingRest ??= await SittingRest.load().catch(missing)),
    },
  ],
  pose: (stage, { entity, point, now, worldHeight }) =>
    stage.sittingRest?.paint(stage, entity, point, now, worldHeight) ?? false,
  // Gives undefined, not a height, when the player isn't resting or no painter has loaded yet.
  poseHeight: ({ sittingRest, reduced }, { entity, now, worldHeight }) =>
    restPose(entity, now, reduced) && sittingRest?.height(entity, worldHeight, now, reduced),
};

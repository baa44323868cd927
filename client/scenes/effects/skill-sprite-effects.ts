/*
 * Loads animations of eight frames from a catalogue and paints single frames of them on a canvas.
 * SkillSpriteArt.load checks the catalogue and the frame list of each family before it fetches
 * that family's pictures, and one failure rejects the whole load. The caller keeps the resulting
 * instance and calls paint with a place and a progress, from which skillSpriteFrame picks the
 * picture. For an unknown family or unusable numbers, paint returns false instead of throwing.
 */
import { own } from '../../../shared/kit/own.ts';
import { ART_PROVIDER, type FrameRecord } from '../../renderer/art-formats.ts';
import { loadSceneCatalog } from '../../renderer/scene-catalog.ts';
import { loadSprite } from '../../renderer/sprite-loader.ts';
import type { Picture } from '../../renderer/surface.ts';

/** Short animations for career skills and weapon techniques. */

declare module '../../renderer/surface.ts' {
  interface ArtSlots {
    skillSpriteArt?: SkillSpriteArt;
  }
}

export const SKILL_SPRITE_CATALOG = '/assets/skill-vfx-v1/catalog.json';

const REQUIRED = ['hunter', 'medic', 'engineer', 'runner', 'scavenger', 'impact'];
/**
 * These families may be missing from the catalogue, while a missing required one makes the load
 * fail.
 */
const AURAS = ['recoveryaura', 'guardaura'];
const FRAMES = 8;
const STILL = 2;
/**
 * Allows frame numbers 0 to 7 only, so a change of FRAMES needs a change here too.
 */
const PATH = /^\/assets\/skill-vfx-v1\/[a-z]+\/motion\/[0-7]\.png$/;
const DIGEST = /^[0-9a-f]{64}$/;

/**
 * Progress 0.5 gives frame 4, and 1 would give 8 but is capped to the last frame, 7. Progress that
 * isn't finite counts as 0.
 */
export const skillSpriteFrame = (progress: number, reduced = false): number =>
  reduced ? STILL : Math.min(FRAMES - 1, Math.max(0, Math.floor(FRAMES * (Number.isFinite(progress) ? progress : 0))));

interface Clip {
  family: string;
  /** Centre on screen. */
  x: number;
  y: number;
  zoom?: number;
  /** Progress of the animation, from 0 to 1. */
  progress?: number;
  reduced?: boolean;
  alpha?: number;
  /** Radians. */
  angle?: number;
  /** Width in world pixels. */
  size?: number;
  stretchX?: number;
}

const areFrames = (frames: unknown): frames is FrameRecord[] =>
  Array.isArray(frames) &&
  frames.length === FRAMES &&
  frames.every(({ path, sha256 }) => PATH.test(path) && DIGEST.test(sha256));

export class SkillSpriteArt {
  readonly hasAuras: boolean;
  private readonly clips: Readonly<Record<string, readonly Picture[]>>;

  constructor(clips: Readonly<Record<string, readonly Picture[]>>) {
    this.clips = clips;
    // True only with both auras, so callers never have to deal with just one of them.
    this.hasAuras = AURAS.every((family) => own(clips, family));
  }

  static async load(): Promise<SkillSpriteArt> {
    const { provider, reviewed, clips } = await loadSceneCatalog<{
      provider: string;
      reviewed: boolean;
      clips: Record<string, { frames: unknown }>;
    }>(SKILL_SPRITE_CATALOG);
    if (provider !== ART_PROVIDER || reviewed !== true) throw new Error('Skill effect art not reviewed');
    const families = [...REQUIRED, ...AURAS.filter((family) => own(clips, family))];
    const loaded = await Promise.all(
      families.map(async (family) => {
        const frames = own(clips, family)?.frames;
        if (!areFrames(frames)) throw new Error('Invalid skill effect frames');
        return [family, await Promise.all(frames.map(loadSprite))] as const;
      }),
    );
    return new SkillSpriteArt(Object.fromEntries(loaded));
  }

  /** Returns whether anything was drawn. */
  paint(ctx: CanvasRenderingContext2D, clip: Clip): boolean {
    const {
      family,
      x,
      y,
      zoom = 1,
      progress = 0,
      reduced = false,
      alpha = 1,
      angle = 0,
      size = 88,
      stretchX = 1,
    } = clip;
    const frames = own(this.clips, family);
    const sound = [x, y, zoom, alpha, angle, size, stretchX].every(Number.isFinite);
    if (!frames || !sound || zoom <= 0 || alpha <= 0 || stretchX <= 0) return false;
    // Growth stops at zoom 4: a size of 88 is at most 352 pixels wide before stretching.
    const width = size * Math.min(4, zoom);
    ctx.save();
    try {
      // Full until two thirds of the animation, then fading: at progress 0.9 the factor is 0.3.
      // The reduced still frame doesn't fade.
      ctx.globalAlpha *= Math.min(1, alpha) * (reduced ? 0.65 : Math.min(1, 3 * (1 - progress)));
      ctx.globalCompositeOperation = 'source-over';
      ctx.imageSmoothingEnabled = false;
      ctx.translate(x, y);
      ctx.rotate(angle);
      // Centred on the moved origin, so the rotation turns the picture about its middle.
      ctx.drawImage(
        frames[skillSpriteFrame(progress, reduced)]!,
        (-width * stretchX) / 2,
        -width / 2,
        width * stretchX,
        width,
      );
    } finally {
      ctx.restore();
    }
    return true;
  }
}

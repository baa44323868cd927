import { chance } from '../kit/chance.ts';
import { mix, type Ramp } from '../kit/color.ts';
import { letters } from '../kit/font.ts';
import { of } from '../kit/palette.ts';
import { Site } from '../places/site.ts';
import { decal, type GroundMark } from './mark.ts';

/** Things that lie flat enough to walk over. */

/** Words painted on the ground, to be read along x. */
export function stencil(text: string, size: number, color: number, alpha = 150): () => GroundMark {
  return () => {
    const { width, height, cover } = letters(text, size);
    const random = chance(text);
    const worn = Array.from({ length: Math.ceil(width) * Math.ceil(height) }, () => random() > 0.16);
    return decal(width, height, (u, v) => {
      const i = Math.floor(v) * width + Math.floor(u);
      return cover[i]! > 0.45 && worn[i] ? [color, alpha] : undefined;
    });
  };
}

/** A low thing that covers no tile of its own. */
export const low = (w: number, d: number, h: number, build: (site: Site) => void) => (): GroundMark => {
  const site = new Site(w, d, h);
  build(site);
  const { picture, at } = site.finish();
  return { picture, pivot: at([w / 2, d / 2, 0]), size: [0, 0] };
};

/** A sheet with folds, as it slid off a stall; what was sold on it lies about. */
export const tarp =
  (a: Ramp, b: Ramp, wares: readonly number[] = [], w = 62, d = 46) =>
  (seed: string): GroundMark => {
    const random = chance(seed);
    const [foldA, foldB] = [14 + random() * 20, 30 + random() * 20];
    const heap = Array.from(
      { length: wares.length ? 22 : 0 },
      () => [8 + random() * (w - 18), 6 + random() * (d - 14), random()] as const,
    );
    return decal(w, d, (u, v) => {
      const rim = Math.sin(u / 7) * 1.6 + Math.sin(v / 5) * 1.4;
      if (u < 2 + rim || v < 2 - rim || u > w - 3 + rim || v > d - 3 - rim) return undefined;
      for (const [x, y, pick] of heap) {
        const away = Math.hypot(u - x, v - y);
        const tone = mix(wares[Math.floor(pick * wares.length)]!, 0x3a2d2c, 0.35);
        if (away < 2.6) return [away < 1.4 ? mix(tone, 0xffffff, 0.12) : tone, 255];
        if (away < 3.6) return [0x171a26, 150];
      }
      const tone = Math.floor(u / 9) % 2 ? a : b;
      const fold = Math.abs(u + v * 0.4 - foldA) < 1.2 || Math.abs(u - v * 0.3 - foldB) < 1;
      return [fold ? tone[0] : mix(mix(tone[2], tone[1], 0.7), 0x4a3d38, 0.3), 225];
    });
  };

/** A parasol that fell over, seen from above. */
export const canopy =
  (a: Ramp, b: Ramp, size = 60) =>
  (seed: string): GroundMark => {
    const random = chance(seed);
    const torn = random() * 6;
    return decal(size, size, (u, v) => {
      const [x, y] = [u - size / 2, v - size / 2];
      const away = Math.hypot(x, y) / (size / 2);
      const turn = ((Math.atan2(y, x) + Math.PI) / (Math.PI * 2)) * 8;
      if (away > 0.95 - (Math.floor(turn) % 2 ? 0.05 : 0) || Math.abs(turn - torn) < 0.5) return undefined;
      const tone = Math.floor(turn) % 2 ? a : b;
      const worn = mix(tone[2], tone[1], x + y < 0 ? 0.55 : 0.85);
      return [turn % 1 < 0.08 ? tone[0] : mix(worn, 0x4a3d38, 0.25), 240];
    });
  };

export const suitcase = (tone: Ramp, cloth: Ramp) =>
  low(34, 24, 12, (site) => {
    site.box(2, 2, 0, 15, 20, 4, { left: tone, right: tone, top: of.coal });
    site.box(18, 3, 0, 14, 19, 2.5, tone);
    site.ball([9, 10, 4], 6, cloth, 2.5);
    site.ball([13, 18, 3], 4, of.paper, 2);
  });

/** What is left of a slab that fell from above, with its steel. */
export const fallenSlab = (seed: number, w = 70, d = 44) =>
  low(w, d, 14, (site) => {
    const random = chance(seed);
    for (let i = 0; i < 5; i++) {
      const [a, b] = [14 + random() * 18, 12 + random() * 12];
      site.box(random() * (w - a), random() * (d - b), 0, a, b, 2.5 + random() * 3, of.concrete);
    }
    for (let i = 0; i < 3; i++) {
      const y = 6 + random() * (d - 12);
      site.pole([w * 0.7, y, 3], [w - 2, y + random() * 6 - 3, 4], 0.6, of.rust);
    }
  });

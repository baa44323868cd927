import { chance } from '../kit/chance.ts';
import { mix, ramp, type Ramp } from '../kit/color.ts';
import { letters } from '../kit/font.ts';
import { of } from '../kit/palette.ts';
import { Panel } from '../places/panel.ts';
import { Site } from '../places/site.ts';
import { field } from '../places/ground.ts';
import { decal, type GroundMark, type Way } from './mark.ts';

/** Things that lie flat enough to walk over. */

/** Centred lines of text in worn paint. */
function lettering(text: string, size: number) {
  const rows = text.split('\n').map((line) => letters(line, size));
  // Thai vowels need room above and below the letters.
  const step = Math.round(size * 1.16);
  const width = Math.max(...rows.map((row) => row.width));
  const height = rows[0]!.height + (rows.length - 1) * step;
  // The paint is missing in patches.
  const wear = field(Math.ceil(width), 17, text);
  const painted = (u: number, v: number): boolean =>
    rows.some((row, i) => {
      const [x, y] = [Math.floor(u - (width - row.width) / 2), Math.floor(v - i * step)];
      return x >= 0 && y >= 0 && x < row.width && y < row.height && row.cover[y * row.width + x]! > 0.45;
    }) && wear(u, v) < 0.74;
  return { width, height, painted };
}

/** Words painted on a road, along its lanes. */
export const stencil =
  (text: string, size: number, color: number, alpha = 150, way: Way = 'x') =>
  (): GroundMark => {
    const { width, height, painted } = lettering(text, size);
    return way === 'x'
      ? decal(width, height, (u, v) => (painted(u, v) ? [color, alpha] : undefined))
      : decal(height, width, (u, v) => (painted(width - v, u) ? [color, alpha] : undefined));
  };

/** A low thing that people can walk over, and so covers no tiles. */
export const low = (w: number, d: number, h: number, build: (site: Site) => void) => (): GroundMark => {
  const site = new Site(w, d, h);
  build(site);
  const { picture, at } = site.finish();
  return { picture, pivot: at([w / 2, d / 2, 0]), size: [0, 0] };
};

/** A folded sheet from a stall, with the goods that fell on it. */
export const tarp =
  (a: Ramp, b: Ramp, wares: readonly number[] = [], w = 62, d = 46) =>
  (seed: string): GroundMark => {
    const random = chance(seed);
    const [foldA, foldB] = [14 + random() * 20, 30 + random() * 20];
    const heap = Array.from(
      { length: wares.length ? 11 : 0 },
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
      return [fold ? mix(tone[1], 0x2a2430, 0.5) : mix(mix(tone[2], tone[1], 0.8), 0x4a3d38, 0.45), 215];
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

/** A suitcase on its back, with its handle drawn out and clothes beside it. */
export const suitcase = (tone: Ramp, cloth: Ramp, turned = false) =>
  low(46, 46, 18, (site) => {
    const at = (x: number, y: number): [number, number] => (turned ? [y, x] : [x, y]);
    const lid = new Panel(...at(26, 18), tone);
    for (const x of [5, 10, 15, 20]) lid.rect(...at(x, 2), ...at(1, 14), tone, -1);
    site.box(...at(16, 12), 1, ...at(26, 18), 8, { left: tone, right: tone, top: lid });
    site.box(...at(16, 12), 5, ...at(26.5, 18.5), 0.8, of.coal);
    for (const y of [16, 26]) site.pole([...at(3, y), 6], [...at(16, y), 6], 0.7, of.silver);
    site.pole([...at(3, 15), 6], [...at(3, 27), 6], 1.3, of.coal);
    for (const y of [14, 28]) site.ball([...at(43, y), 3], 2.2, of.coal);
    site.ball([...at(30, 33), 1], 6, cloth, 2);
    site.ball([...at(22, 36), 1], 4, of.paper, 1.6);
  });

const DUSTY = ramp(0x6d6c69);

/** Pieces of a fallen concrete slab with their steel bars. */
export const fallenSlab = (seed: number, w = 70, d = 44) =>
  low(w, d, 14, (site) => {
    const random = chance(seed);
    for (let i = 0; i < 5; i++) {
      const [a, b] = [14 + random() * 18, 12 + random() * 12];
      site.box(random() * (w - a), random() * (d - b), 0, a, b, 2.5 + random() * 3, DUSTY);
    }
    for (let i = 0; i < 3; i++) {
      const y = 6 + random() * (d - 12);
      site.pole([w * 0.7, y, 3], [w - 2, y + random() * 6 - 3, 4], 0.6, of.rust);
    }
  });

/** A length of an elevated road on the ground: asphalt with its lane still on it, broken off at both ends. */
export const fallenRoad = (seed: number) =>
  low(128, 84, 14, (site) => {
    const random = chance(`road${seed}`);
    const lane = new Panel(128, 84, ASPHALT);
    lane.rect(0, 4, 128, 2, of.khaki, -1).rect(0, 78, 128, 2, of.khaki, -1);
    for (let u = 6; u < 128; u += 26) lane.rect(u, 40, 14, 3, of.concrete, -1);
    for (let i = 0; i < 5; i++) {
      let [u, v] = [random() * 128, random() * 84];
      for (let k = 0; k < 26; k++) lane.dot((u += random() * 2), (v += random() * 2 - 0.8), of.coal);
    }
    // Strips of unequal length make the broken edge.
    for (let y = 0; y < 84; y += 7) {
      const [from, to] = [random() * 14, 126 - random() * 16];
      const top = new Panel(to - from, 7, ASPHALT);
      for (let u = 0; u < to - from; u++)
        for (let v = 0; v < 7; v++) {
          const cell = lane.at(u + from, y + v);
          if (cell) top.dot(u, v, cell[0], cell[1]);
        }
      site.box(from, y, 0, to - from, 7, 5, { left: DUSTY, right: DUSTY, top }, { part: 450 });
      if (random() > 0.6) site.pole([to, y + 3, 3], [to + 5, y + 4, 4], 0.6, of.rust);
    }
  });
const ASPHALT = ramp(0x50535b);

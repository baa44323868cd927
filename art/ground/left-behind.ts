/*
 * Draws flat remains as ground marks: three of them hand decal a colour for a point, and the
 * fourth lays bars on a site through low(). The colour functions return at the first test that
 * matches, so the order of the tests decides what covers what. Random values are drawn beforehand,
 * which keeps a shape the same for the whole picture.
 */
import { chance } from '../kit/chance.ts';
import { mix } from '../kit/color.ts';
import { of } from '../kit/palette.ts';
import { decal, type GroundMark } from './mark.ts';
import { low } from './lying.ts';

/** Flat things that people left behind where they lived or worked. */

const FRONTS = [
  [64, 128, 21],
  [112, 64, 16],
  [96, 96, 24],
] as const;

/** A piece of a tower's glass front, fallen in one piece. */
export const facade = (seed: string): GroundMark => {
  const random = chance(seed);
  // The seed has to end in a digit: 1 gives the 112 by 64 front, 2 the square one, and 3 wraps
  // round to the first entry.
  const [w, h, pane] = FRONTS[Number(seed.at(-1)) % FRONTS.length]!;
  const panes = Array.from({ length: 100 }, () => random());
  // Panes near this corner are missing, as it hit the ground first.
  const [hitU, hitV] = [random() > 0.5 ? 0 : w, random() > 0.5 ? 0 : h];
  return decal(w, h, (u, v) => {
    const [column, row] = [Math.floor(u / pane), Math.floor(v / pane)];
    // Scales a pane's random value down near the corner. With the corner at 0, 0 and panes of 21,
    // column 2 of the first row gets 42 / 70 = 0.6, so that pane survives only with a value of
    // about 0.5 or more.
    const whole = Math.min(1, Math.hypot(column * pane - hitU, row * pane - hitV) / 70);
    const kind = panes[column + row * 10]! * whole;
    // Bars outlast the glass: they need more than 0.12 where a pane needs 0.3.
    if (u % pane < 2 || v % pane < 2) return kind > 0.12 ? [0x8d98a4, 225] : undefined;
    if (kind < 0.3) return undefined;
    const shine = (u + v) % 34 < 7;
    const broken = kind > 0.7 && Math.abs((u % pane) - (v % pane) * kind) < 1;
    return [broken ? 0xa9bcc4 : shine ? 0x5d8796 : kind > 0.6 ? 0x3f6577 : 0x48707f, 205];
  });
};

/** A blue plastic sheet with sleeping mats. */
export const bedding = (seed: string): GroundMark => {
  const random = chance(seed);
  const [w, h] = [96, 74];
  const mats = [0x8d7444, 0x7c4a4c, 0x4f7358].map((tone, i) => ({ tone, x: 8 + i * 28, y: 8 + random() * 10 }));
  return decal(w, h, (u, v) => {
    const rim = Math.sin(u / 8) * 1.5 + Math.sin(v / 6) * 1.5;
    // Opposite edges move in the same direction, so the sheet waves but hardly changes its size.
    if (u < 2 + rim || v < 2 - rim || u > w - 3 + rim || v > h - 3 - rim) return undefined;
    for (const { tone, x, y } of mats) {
      const [a, b] = [u - x, v - y];
      if (a < 0 || b < 0 || a > 22 || b > 48) continue;
      if (b < 11 && b > 2 && a > 3 && a < 19) return [0x9d9a8c, 240];
      return [a < 1 || b < 1 ? 0x1d2a3c : mix(tone, 0x2a2a30, Math.floor(b / 4) % 2 ? 0.1 : 0.32), 240];
    }
    return [Math.abs((u + v * 0.6) % 37) < 1.4 ? 0x21405f : 0x2f5b82, 225];
  });
};

/** A hospital mattress, partly below a green curtain. */
export const mattress = (seed: string): GroundMark => {
  const random = chance(seed);
  const [w, h] = [76, 50];
  const [stain, drawn] = [26 + random() * 20, 44 + random() * 12];
  return decal(w, h, (u, v) => {
    const hem = drawn + Math.sin(v / 4) * 4;
    // The curtain is tested before the mattress bounds, so it covers the foot end and hangs over
    // the sides.
    if (u > hem && u < w - 3 + Math.sin(v / 5) * 2)
      return [Math.floor((v + Math.sin(u / 6) * 2) / 4) % 2 ? 0x3d7260 : 0x325f52, 235];
    if (v < 9 || v > 40 || u < 2 || u > 66) return undefined;
    if (v > 38 || u < 3) return [0x3b4440, 230];
    if (u < 15 && v > 13 && v < 36) return [0xb5b6a6, 240];
    if (Math.hypot(u - stain, (v - 25) * 1.3) < 8) return [0x7d7059, 235];
    return [Math.floor(u / 8) % 2 ? 0x8f9a90 : 0x9ba59a, 235];
  });
};

/** A shopping trolley on its side; the second variant lies the other way. */
export const trolley = (seed: string): GroundMark => {
  const turned = seed.endsWith('2');
  // Swaps x and y for the second variant; the size passed to low() is swapped to match.
  const at = (x: number, y: number, z: number): [number, number, number] => (turned ? [y, x, z] : [x, y, z]);
  return low(turned ? 28 : 40, turned ? 40 : 28, 18, (site) => {
    const [near, far] = [2, 15];
    for (let i = 0; i <= 5; i++) {
      site.pole(at(4 + i * 5, 4, near), at(4 + i * 5, 22, near), 0.6, of.steel);
      site.pole(at(4 + i * 5, 22, near), at(4 + i * 5, 20, far), 0.6, of.steel);
    }
    for (const z of [near, 6, 10, far]) site.pole(at(4, 22, z), at(29, 22, z), 0.6, of.silver);
    const grip = turned ? of.teal : of.coral;
    site.pole(at(30, 4, near), at(36, 4, near), 1.1, grip);
    site.pole(at(36, 4, near), at(36, 20, near), 1.3, grip);
    for (const x of [8, 24]) site.ball(at(x, 3, 3), 2.6, of.coal);
  })();
};

import { INK, mix, type Ramp } from '../kit/color.ts';
import { enlarge, fill, put, raster, type Raster } from '../kit/raster.ts';

const [WIDE, HIGH] = [120, 28];

/** A frame behind special people's names. `shine` is the position of the gleam, from 0 to 1; −1 draws none. */
export function plaque(metal: Ramp, ground: number, jewel: Ramp, shine = -1): Raster {
  const to = raster(WIDE, HIGH);
  const [, dark, main, high] = metal;
  const rim = (inset: number, color: number, corner: number): void => {
    for (let y = inset; y < HIGH - inset; y++) {
      const cut = Math.max(0, corner - Math.min(y - inset, HIGH - 1 - inset - y));
      fill(to, inset + cut, y, WIDE - 2 * (inset + cut), 1, color);
    }
  };
  rim(0, INK, 3);
  rim(1, main, 3);
  rim(3, dark, 2);
  rim(4, ground, 2);
  fill(to, 4, 1, WIDE - 8, 1, high);
  for (let y = 5; y < HIGH - 5; y++)
    fill(to, 5, y, WIDE - 10, 1, mix(ground, dark, 0.28 * Math.abs(1 - (2 * y) / HIGH)));

  // Corners like folded leaves, and a stone in the middle of both short sides.
  for (const [left, top] of [
    [1, 1],
    [0, 1],
    [1, 0],
    [0, 0],
  ] as const)
    for (let i = 0; i < 7; i++)
      for (let k = 0; k < 7 - i; k++)
        if ((i + k) % 3 !== 2)
          put(to, left ? 4 + i : WIDE - 5 - i, top ? 4 + k : HIGH - 5 - k, i + k < 2 ? high : main);
  for (const x of [4, WIDE - 5])
    for (let i = -4; i <= 4; i++)
      for (let k = -(4 - Math.abs(i)); k <= 4 - Math.abs(i); k++) {
        const edge = Math.abs(i) + Math.abs(k) === 4;
        put(to, x + k, HIGH / 2 + i, edge ? INK : k + i < -1 ? jewel[3] : k + i > 1 ? jewel[1] : jewel[2]);
      }

  // A gleam that runs along the rim.
  if (shine >= 0)
    for (let x = 4; x < WIDE - 4; x++) {
      const near = Math.abs(x - shine * WIDE);
      if (near < 9) for (const y of [1, 2, HIGH - 3, HIGH - 2]) put(to, x, y, near < 4 ? 0xffffff : high);
    }
  return enlarge(to, 3);
}

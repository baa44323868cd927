import { FRAME, isSkin, type Layer } from '../../pixels/layer.ts';

const [FIRST, LAST] = [25, 49];

/** Marks the face of a bare body with its outline: 1 for every pixel that a helmet leaves free. */
export function expansionFaceCoverage(hint: Layer, shift = 0): Uint8Array {
  const face = new Uint8Array(FRAME * FRAME);
  for (let y = FIRST; y <= LAST; y++) {
    const row = hint.pixels.subarray(y * FRAME, (y + 1) * FRAME);
    const left = row.findIndex(isSkin);
    if (left < 0) continue;
    const right = row.findLastIndex(isSkin);
    const at = (x: number): number => y * FRAME + Math.max(0, Math.min(FRAME, x + shift));
    face.fill(1, at(left - 1), at(right + 2));
  }
  return face;
}

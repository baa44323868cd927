import { blank, bounds, type Layer } from '../../pixels/layer.ts';
import { rowsWith } from '../sakura/samurai-pixels.ts';
import { nearest, nearestRow } from '../wearables/pixels.ts';

/**
 * Fits a pair, such as trousers or gloves, to the outline that it has in another frame. Each row takes its colours from
 * one row of the material, stretched separately for the left and the right.
 */
export function fitLegMaterial(material: Layer, outline: Layer): Layer {
  const fitted = blank();
  const [from, to] = [bounds(material), bounds(outline)];
  if (!from || !to) return fitted;
  const halves = (columns: readonly number[], [left, , width]: readonly number[]): [number[], number[]] => {
    const middle = left! + (width! - 1) / 2;
    return [columns.filter((x) => x <= middle), columns.filter((x) => x > middle)];
  };
  const lending = rowsWith(material);
  const wanted = rowsWith(outline);
  for (const y of wanted.filled) {
    const down = (y - to[1]) / Math.max(1, to[3] - 1);
    const row = nearestRow(lending.filled, from[1] + down * (from[3] - 1));
    const lenders = halves(lending.rows[row]!, from);
    halves(wanted.rows[y]!, to).forEach((columns, side) => {
      const donors = lenders[side]!.length ? lenders[side]! : lending.rows[row]!;
      columns.forEach((x, n) => {
        const donor = donors[nearest((n / Math.max(1, columns.length - 1)) * (donors.length - 1))]!;
        fitted.pixels[y * fitted.width + x] = material.pixels[row * material.width + donor]!;
      });
    });
  }
  return fitted;
}

import { blank, bounds, type Layer } from '../../rig-rework-v1/pixels/layer.ts';
import { columnsOf } from '../sakura/samurai-pixels.ts';
import { nearest, nearestRow } from '../wearables/pixels.ts';

/**
 * Lays the material of a pair, trousers or gloves, into the outline that the pair has in another frame. Every row takes
 * one row of the material, stretched for the left and for the right by itself.
 */
export function fitLegMaterial(material: Layer, outline: Layer): Layer {
  const fitted = blank();
  const [from, to] = [bounds(material), bounds(outline)];
  if (!from || !to) return fitted;
  const middleOf = ([left, , width]: readonly number[]): number => left! + (width! - 1) / 2;
  const halves = (columns: readonly number[], middle: number): [number[], number[]] => [
    columns.filter((x) => x <= middle),
    columns.filter((x) => x > middle),
  ];
  const rows = Array.from({ length: material.height }, (_, y) => columnsOf(material, y));
  const filled = rows.flatMap(({ length }, y) => (length ? [y] : []));
  const [, top, , height] = to;
  for (let y = top; y < top + height; y++) {
    const down = (y - top) / Math.max(1, height - 1);
    const row = nearestRow(filled, from[1] + down * (from[3] - 1));
    const lenders = halves(rows[row]!, middleOf(from));
    halves(columnsOf(outline, y), middleOf(to)).forEach((columns, side) => {
      const donors = lenders[side]!.length ? lenders[side]! : rows[row]!;
      columns.forEach((x, n) => {
        const donor = donors[nearest((n / Math.max(1, columns.length - 1)) * (donors.length - 1))]!;
        fitted.pixels[y * fitted.width + x] = material.pixels[row * material.width + donor]!;
      });
    });
  }
  return fitted;
}

// Only while the generated body is switched off.
import type { Direction } from '../../renderer/directions.ts';
import { FACINGS } from '../../renderer/facing.ts';
import { nativeArmRows } from '../native/arm-model.ts';
import { alphaOf, copyOf, FRAME, isSkin, type Layer } from '../../pixels/layer.ts';

const ROWS = [53, 110] as const;
const COLUMNS = [60, 132] as const;
/** Above this row, all visible skin counts as arm; below it, only what hangs beside the body. */
const SLEEVE_END = 83;
/** How far cloth is searched for in each direction, and its largest squared distance. */
const REACH = { up: 14, down: 18, aside: 14, farthest: 324 } as const;
const CLOTH_COLUMNS = [55, 137] as const;

const isArmSkin = (color: number): boolean => alphaOf(color) > 128 && isSkin(color);

/** Replaces skin that is visible through a sleeve by the nearest cloth. `hint` is the bare body. */
export function registerSleeveShoulders(
  figure: Layer,
  hint: Layer,
  enabled: boolean,
  direction: Direction = 'south',
): Layer {
  if (!enabled) return figure;
  const sleeved = copyOf(figure);
  const rows = nativeArmRows(hint, FACINGS[direction].profile);
  const isCloth = (i: number): boolean => {
    const worn = figure.pixels[i]!;
    const bare = hint.pixels[i]!;
    return alphaOf(worn) >= 200 && !isSkin(worn) && (worn & 0xffffff) !== (bare & 0xffffff);
  };
  for (let y = ROWS[0]; y <= ROWS[1]; y++)
    for (let x = COLUMNS[0]; x <= COLUMNS[1]; x++) {
      const i = y * FRAME + x;
      const worn = figure.pixels[i]!;
      const bare = hint.pixels[i]!;
      if (alphaOf(bare) < 128 || !(isSkin(worn) || alphaOf(worn) < 128)) continue;
      const spans = rows.get(y) ?? {};
      const onArm =
        (y < SLEEVE_END && isArmSkin(bare) && isArmSkin(worn)) ||
        [spans.la, spans.ra].some((span) => span && x >= span[0] && x <= span[1]);
      const donor = onArm ? nearestCloth(x, y, isCloth) : undefined;
      if (donor !== undefined) sleeved.pixels[i] = figure.pixels[donor]!;
    }
  return sleeved;
}

function nearestCloth(x: number, y: number, isCloth: (i: number) => boolean): number | undefined {
  let [nearest, donor]: [number, number | undefined] = [REACH.farthest + 1, undefined];
  for (let row = Math.max(ROWS[0], y - REACH.up); row <= Math.min(ROWS[1], y + REACH.down); row++)
    for (
      let column = Math.max(CLOTH_COLUMNS[0], x - REACH.aside);
      column <= Math.min(CLOTH_COLUMNS[1], x + REACH.aside);
      column++
    ) {
      const far = (row - y) ** 2 + (column - x) ** 2;
      const i = row * FRAME + column;
      if (far < nearest && isCloth(i)) [nearest, donor] = [far, i];
    }
  return donor;
}

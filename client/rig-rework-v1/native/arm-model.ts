import type { ArmKey, Segments } from '../body/anatomy.ts';
import type { Vec2 } from '../../pixels/curve.ts';
import { alphaOf, FRAME, isSkin, type Layer, rowsOf } from '../../pixels/layer.ts';
import { countSeen, isSeen, meanColumn } from '../../pixels/rows.ts';
import type { NativeArmModel } from './model.ts';

/** Rows of elbow and wrist, for arms without known joints. */
export const ELBOW_ROW = 83;
export const WRIST_ROW = 111;

/** The first and last column of each bare arm, by row. */
export type ArmRows = ReadonlyMap<number, Partial<Record<ArmKey, readonly [left: number, right: number]>>>;

export const ARM_ROWS = [53, 122] as const;

/** Finds the bare arms of a body by their skin, row by row. Gaps of a few rows, such as sleeves, are interpolated. */
export function nativeArmRows(base: Layer, profile: boolean): ArmRows {
  const rows = new Map<number, Partial<Record<ArmKey, readonly [number, number]>>>();
  for (let y = ARM_ROWS[0]; y <= ARM_ROWS[1]; y++) {
    const found: Partial<Record<ArmKey, [number, number]>> = {};
    for (let x = 55; x <= 137; x++) {
      const color = base.pixels[y * FRAME + x]!;
      if (alphaOf(color) < 128 || !isSkin(color)) continue;
      if (x >= 88 && x <= 105 && y < (profile ? 58 : 65)) continue;
      const key: ArmKey = profile || x >= 96 ? 'ra' : 'la';
      found[key] = [found[key]?.[0] ?? x - 1, x + 1];
    }
    rows.set(y, found);
  }
  for (const [y, row] of rows)
    for (const key of ['la', 'ra'] as const)
      for (let d = 1; d <= 4 && !row[key]; d++) {
        const [above, below] = [rows.get(y - d)?.[key], rows.get(y + d)?.[key]];
        if (above && below) row[key] = [Math.round((above[0] + below[0]) / 2), Math.round((above[1] + below[1]) / 2)];
      }
  return rows;
}

/** Cuts an arm into upper arm, forearm and hand, which overlap a little, and measures its joints. */
export function prepareNativeArm(piece: Layer, pivot: Vec2, segments?: Segments): NativeArmModel<Layer> {
  const elbow = meanColumn(piece, ELBOW_ROW - 2, ELBOW_ROW + 3, isSeen) ?? pivot[0];
  const wrist = meanColumn(piece, WRIST_ROW - 2, WRIST_ROW + 3, isSeen) ?? elbow;
  return {
    S: pivot,
    E: [elbow, ELBOW_ROW],
    H: [wrist, WRIST_ROW],
    count: countSeen(piece),
    layers: segments ?? [
      rowsOf(piece, 0, ELBOW_ROW + 2),
      rowsOf(piece, ELBOW_ROW - 2, WRIST_ROW + 2),
      rowsOf(piece, WRIST_ROW - 2, FRAME),
    ],
    continuous: false,
    generated: false,
  };
}

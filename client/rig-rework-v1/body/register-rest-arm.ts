import { clamp } from '../../pixels/curve.ts';
import { type Layer, rowsOf } from '../../pixels/layer.ts';
import { meanColumn, redrawRows } from '../../pixels/rows.ts';
import type { Segments } from './anatomy.ts';

/** Where an arm hangs: the columns of shoulder and wrist, and the rows of its joints. */
export interface ArmRest {
  x: number;
  wristX: number;
  shoulderY: number;
  elbowY: number;
  wristY: number;
  /** The first row below the fingertips. */
  bottom: number;
}

/** Hands begin a little above the wrist, where the arm covers them. */
const HAND_ABOVE_WRIST = 6;

/** Aligns an arm with its bones, row by row, and cuts it at the joints. The hand keeps its shape. */
export function registerRestArm(source: Layer, rest: ArmRest): { layers: Segments; handTop: number } {
  const { x, wristX, shoulderY, elbowY, wristY, bottom } = rest;
  const handTop = wristY - HAND_ABOVE_WRIST;
  const middle = (y: number): number => meanColumn(source, y, y + 1) ?? x;
  const shaft = (middle(handTop) + middle(handTop + 1) + middle(handTop + 2)) / 3;
  const arm = redrawRows(source, shoulderY, bottom, (y) => {
    const bone = x + (wristX - x) * clamp((y - elbowY) / (wristY - elbowY));
    return [Math.round(y >= handTop ? wristX - shaft : bone - middle(y)), 1];
  });
  return {
    layers: [rowsOf(arm, shoulderY, elbowY + 4), rowsOf(arm, elbowY - 3, wristY + 3), rowsOf(arm, handTop, bottom)],
    handTop,
  };
}

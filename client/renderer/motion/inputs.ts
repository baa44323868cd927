import type { Point } from '../../../shared/types/world.ts';

/** One input that was sent to the server. */
export interface MotionInput {
  type: string;
  data: { x?: number; y?: number; target?: string; enabled?: boolean };
  /** Local time. */
  at: number;
  seq: number;
  /** The thing that an "interact" walks to. */
  approach?: Point;
}

export const isKeys = (input: MotionInput | undefined): input is MotionInput & { type: 'keys' } =>
  input?.type === 'keys';

export const isHeld = (keys: Partial<Point> | null | undefined): keys is Point => Boolean(keys && (keys.x || keys.y));

export const sameDirection = (a: Partial<Point>, b: Partial<Point>): boolean => a.x === b.x && a.y === b.y;

export const cancelsAuto = ({ type, data }: MotionInput): boolean =>
  type === 'move' ||
  type === 'interact' ||
  type === 'target' ||
  (type === 'keys' && isHeld(data)) ||
  (type === 'autoAttack' && data.enabled === false);

/** The target of a click; nothing for keys and attacks. */
export function goalOf({ type, data, approach }: MotionInput): Point | undefined {
  if (type === 'interact') return approach;
  return type === 'move' && data.x !== undefined && data.y !== undefined ? { x: data.x, y: data.y } : undefined;
}

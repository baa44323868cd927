/** The movement of the hands while walking: how far a held item bobs, and how far each arm swings forwards. */
export interface UpperMotion {
  carry: number;
  left: number;
  right: number;
}

const STILL: UpperMotion = { carry: 0, left: 0, right: 0 };

export function walkUpperMotion(
  phase: number,
  walking: boolean,
  attacking: boolean,
  seated: boolean,
  special: boolean,
): UpperMotion {
  if (!walking || attacking || seated || special) return STILL;
  const swing = Math.sin(phase);
  return { carry: 2.2 * swing, left: -5.5 * swing, right: 5.5 * swing };
}

import { distance } from '../kit/distance.ts';
import type { Point } from '../types/world.ts';

/** Size of a body, and its resistance to blows and shots. */
interface BodyProfile {
  hitRadius?: number;
  meleeDamageMultiplier?: number;
  rangedDamageMultiplier?: number;
}

export interface AttackTarget extends BodyProfile {
  combat?: BodyProfile | null;
}

const clamped = (value: number | undefined, low: number, high: number, otherwise: number): number =>
  Number.isFinite(value) ? Math.min(high, Math.max(low, value!)) : otherwise;

/** Tiles from an attacker to the edge of the target's body: large enemies can be hit from farther away. */
export function attackDistance(attacker: Point, target: Point & AttackTarget): number {
  const radius = clamped(target.combat?.hitRadius ?? target.hitRadius, 0, 0.6, 0);
  return Math.max(0, distance(attacker, target) - radius);
}

/** Factor for damage by the target's armour; weapons without ammunition count as melee. */
export function damageAgainstArmor(target: AttackTarget, ammoType?: string | null): number {
  const profile = target.combat ?? target;
  return clamped(ammoType ? profile.rangedDamageMultiplier : profile.meleeDamageMultiplier, 0.25, 2, 1);
}

import type { Point } from '../types/world.ts';

export interface BossSkill {
  name: string;
  /** Tiles in front of the boss, and across. */
  length: number;
  width: number;
  damage: number;
  windup: number;
  recovery: number;
}

export const SAKURA_BOSS_SKILLS = Object.freeze<Record<'arc' | 'dash', BossSkill>>({
  arc: { name: 'จันทร์ดับคุ้งซากุระ', length: 4, width: 4, damage: 130, windup: 1800, recovery: 700 },
  dash: { name: 'สิบก้าวสัตย์สังหาร', length: 10, width: 2, damage: 160, windup: 2200, recovery: 800 },
});

/** A skill's area in the world: it starts at the boss and extends along `facing`. */
export interface BossSkillShape extends Point {
  kind: string;
  facing: number;
  length: number;
  width: number;
  name?: string;
  resolved?: boolean;
}

/** Tolerance, so that points on the drawn outline count as hits despite rounding. */
const EDGE = 1e-9;

export function bossSkillContains(skill: BossSkillShape, point: Point): boolean {
  const dx = point.x - skill.x;
  const dy = point.y - skill.y;
  const c = Math.cos(skill.facing);
  const s = Math.sin(skill.facing);
  const forward = dx * c + dy * s;
  const side = -dx * s + dy * c;
  if (forward < 0 || forward > skill.length) return false;
  const half = skill.width / 2;
  if (skill.kind === 'arc') return (forward / skill.length) ** 2 + (side / half) ** 2 <= 1 + EDGE;
  return Math.abs(side) <= half + EDGE;
}

const ARC_STEPS = 32;

/** Points around the shape; an arc runs from one side of the boss over its tip to the other. */
export function bossSkillOutline(skill: BossSkillShape): Point[] {
  const c = Math.cos(skill.facing);
  const s = Math.sin(skill.facing);
  return localOutline(skill).map(([forward, side]) => ({
    x: skill.x + forward * c - side * s,
    y: skill.y + forward * s + side * c,
  }));
}

function localOutline({ kind, length, width }: BossSkillShape): [forward: number, side: number][] {
  const half = width / 2;
  if (kind !== 'arc')
    return [
      [0, -half],
      [length, -half],
      [length, half],
      [0, half],
    ];
  return Array.from({ length: ARC_STEPS + 1 }, (_, i) => {
    const angle = -Math.PI / 2 + (i * Math.PI) / ARC_STEPS;
    return [Math.cos(angle) * length, Math.sin(angle) * half];
  });
}

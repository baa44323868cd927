/**
 * Turns a weapon's enhancement into the colour, line width and alpha of its glow.
 */
export interface AttackAura {
  level: number;
  colour: string;
  width: number;
  alpha: number;
}

const COLOURS: readonly [from: number, colour: string][] = [
  [10, '#ff525c'],
  [7, '#c48aff'],
  [5, '#64cfff'],
  [3, '#76ed97'],
  [0, '#ffd681'],
];

/** How an enhanced weapon glows. */
export function attackAura(enhancement: number): AttackAura {
  const level = Number.isInteger(enhancement) && enhancement >= 0 && enhancement <= 20 ? enhancement : 0;
  const colour = COLOURS.find(([from]) => level >= from)![1];
  // Level 0 gives width and alpha 0; level 20 gives width 9 and alpha 0.72.
  return { level, colour, width: level && 2 + 0.35 * level, alpha: level && 0.22 + 0.025 * level };
}

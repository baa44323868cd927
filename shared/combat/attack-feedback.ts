import type { CommandResult } from '../types/commands.ts';

/** Whether an attack was refused only because the weapon wasn't ready. Older servers say so only in the text. */
export const isAttackCooldown = (type: string, result: CommandResult | null | undefined): boolean =>
  type === 'attack' && result?.ok === false && (result.code === 'ATTACK_COOLDOWN' || result.error === 'กำลังเตรียมโจมตี');

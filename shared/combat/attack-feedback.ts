import type { CommandResult } from '../types/commands.ts';

/** Whether an attack merely came before the weapon was ready; older servers say so in words alone. */
export const isAttackCooldown = (type: string, result: CommandResult | null | undefined): boolean =>
  type === 'attack' && result?.ok === false && (result.code === 'ATTACK_COOLDOWN' || result.error === 'กำลังเตรียมโจมตี');

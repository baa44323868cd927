import { refuse, type Game } from '../simulation/game.ts';
import type { CommandResult } from '../../shared/types/commands.ts';

/** Time to reach a safe place; pages count the last seconds aloud. */
const NOTICE_MS = 60_000;

/** Everybody is told; the server closes, saves and opens anew when the time has come. */
export function scheduleRestart(game: Game): CommandResult | undefined {
  if (game.restart) return refuse('มีการรีสตาร์ตรออยู่แล้ว');
  game.restart = { restartAt: game.clock() + NOTICE_MS, reason: 'admin' };
  return undefined;
}

export function cancelRestart(game: Game): CommandResult | undefined {
  if (!game.restart || restartIsDue(game)) return refuse('ไม่มีการรีสตาร์ตที่ยกเลิกได้');
  game.restart = null;
  return undefined;
}

export const restartIsDue = ({ restart, clock }: Game): boolean => !!restart && restart.restartAt <= clock();

import { refuse, type Game } from '../simulation/game.ts';
import type { CommandResult } from '../../shared/types/commands.ts';

/** Time for players to reach a safe place; pages count the last seconds aloud. */
const NOTICE_MS = 60_000;

/** Announces a restart to everybody; when the time has come the server saves, closes and opens anew. */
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

/** The city can't be saved: players go on, and the restart is tried anew with the same notice. */
export function postponeRestart(game: Game): void {
  game.restart = { ...game.restart, restartAt: game.clock() + NOTICE_MS, postponed: true };
}

export const restartIsDue = ({ restart, clock }: Game): boolean => !!restart && restart.restartAt <= clock();

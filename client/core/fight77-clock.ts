import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import { wholeSeconds } from './server-clock.ts';

export interface Fighter {
  name: string;
  online?: boolean;
  hp: number;
  maxHp: number;
}

/** A match in the ring of warehouse 77. */
export interface Fight77 {
  id?: string;
  status?: string;
  fighters?: Fighter[];
  fightAt?: number;
  winner?: string;
  reason?: string;
}

/** The match that a snapshot tells of, if any. */
export const fightOf = ({ fight77 }: StateSnapshot): Fight77 | undefined => fight77 as Fight77 | undefined;

/** Whole seconds until the fight starts; undefined when no start is being counted down. */
export function fightCountdown({ status, fightAt }: Fight77, serverTime: number): number | undefined {
  return status === 'countdown' && Number.isFinite(fightAt) ? wholeSeconds(fightAt! - serverTime) : undefined;
}

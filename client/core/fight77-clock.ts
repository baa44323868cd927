import type { Fight77 } from '../../shared/types/snapshot.ts';
import { wholeSeconds } from './server-clock.ts';

/** Whole seconds until the fight starts; undefined when no start is being counted down. */
export function fightCountdown({ status, fightAt }: Fight77, serverTime: number): number | undefined {
  return status === 'countdown' && Number.isFinite(fightAt) ? wholeSeconds(fightAt! - serverTime) : undefined;
}

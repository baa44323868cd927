import { CRANE_CAMPAIGN } from '../../../shared/districts/expansion-community.ts';

export interface CranePose {
  /** 0: the containers block the road; 1: they hang above it. */
  position: number;
  moving: boolean;
  remainingMs: number;
}

export interface CraneTimes {
  phase?: string;
  liftStartedAt?: number | null;
  closeStartedAt?: number | null;
  closesAt?: number | null;
}

/** The crane's position at a server time, which is the same for all players. */
export function cranePose(view: CraneTimes | undefined | null, now: number): CranePose {
  const phase = view?.phase;
  if (phase === 'open') return { position: 1, moving: false, remainingMs: Math.max(0, (view!.closesAt ?? now) - now) };
  const lifting = phase === 'lifting';
  if (!lifting && phase !== 'closing') return { position: 0, moving: false, remainingMs: 0 };
  const duration = lifting ? CRANE_CAMPAIGN.liftMs : CRANE_CAMPAIGN.closeMs;
  const passed = now - ((lifting ? view!.liftStartedAt : view!.closeStartedAt) ?? 0);
  const t = Math.max(0, Math.min(1, passed / duration));
  const eased = t * t * (3 - 2 * t);
  return { position: lifting ? eased : 1 - eased, moving: true, remainingMs: Math.max(0, duration - passed) };
}

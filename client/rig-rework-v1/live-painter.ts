import type { PlayerBasePainter } from '../characters/player-base-avatar.ts';
import { RigAvatarPainter } from './avatar.ts';
import { RIG_REWORK_ENABLED } from './feature.ts';

/** The painter that draws players with what they wear, or only base sprites if its art fails to load. */
export async function livePainter(
  loading: PlayerBasePainter | Promise<PlayerBasePainter>,
): Promise<PlayerBasePainter | RigAvatarPainter> {
  if (!RIG_REWORK_ENABLED) return loading;
  const [base, rig] = await Promise.allSettled([loading, RigAvatarPainter.load(loading)]);
  if (base.status === 'rejected') throw base.reason;
  if (rig.status === 'fulfilled') return rig.value;
  console.error('Rig unavailable; using original character painter', rig.reason);
  return base.value;
}

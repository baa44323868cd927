import type { PlayerBasePainter } from '../characters/player-base-avatar.ts';
import { RigAvatarPainter } from './avatar.ts';
import { RIG_REWORK_ENABLED } from './feature.ts';

/** Players are drawn from what they wear; should that art fail, they still have their base sprites. */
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

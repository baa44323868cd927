import type { PlayerBasePainter } from '../characters/player-base-avatar.ts';
import { RigAvatarPainter } from './avatar.ts';
import { RIG_REWORK_ENABLED } from './feature.ts';

/** Players are drawn from what they wear; should that art fail, they still have their base sprites. */
export async function livePainter(base: PlayerBasePainter): Promise<PlayerBasePainter | RigAvatarPainter> {
  if (!RIG_REWORK_ENABLED) return base;
  try {
    return await RigAvatarPainter.load(base);
  } catch (error) {
    console.error('Rig unavailable; using original character painter', error);
    return base;
  }
}

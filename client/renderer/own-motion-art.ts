import { RETRY_MS } from '../kit/loading/failures.ts';
import { TURNS } from './directions.ts';
import type { PlayerPainter } from './painters.ts';
import type { CharacterView } from './surface.ts';

/**
 * The Sakura blade is a separate layer, composed for one direction at a time. For the player's own character all
 * directions are prepared, so that none appears late.
 */
export class LocalPlayerMotionPreparation {
  private avatar: PlayerPainter | undefined;
  private key: string | undefined;
  private task: Promise<boolean> | undefined;
  private retryAt = 0;

  prepare(avatar: PlayerPainter, entity: CharacterView): Promise<boolean> {
    const gear = entity.equipmentVisuals ?? entity.look ?? {};
    const weapon = gear['weapon'] as { artId?: string; type?: string } | null | undefined;
    if ((weapon?.artId ?? weapon?.type) !== 'sakuraKatana') return Promise.resolve(true);
    // The animated figure has all directions already and doesn't need the layer.
    if (avatar.poses?.(entity)) return Promise.resolve(true);
    const key = JSON.stringify([entity.appearance, gear, entity.avatar]);
    const known = this.task && avatar === this.avatar && key === this.key;
    if (known && (!this.retryAt || Date.now() < this.retryAt)) return this.task!;

    this.avatar = avatar;
    this.key = key;
    this.retryAt = 0;
    const task = composeAllTurns(avatar, entity).catch(() => false);
    this.task = task;
    void task.then((done) => {
      if (task === this.task) this.retryAt = done ? 0 : Date.now() + RETRY_MS;
    });
    return task;
  }
}

async function composeAllTurns(avatar: PlayerPainter, entity: CharacterView): Promise<boolean> {
  const layer = await avatar.ensureSakuraWeapon?.();
  if (!layer) return false;
  for (const direction of TURNS) if (!(await layer.prepare(entity, direction))) return false;
  return true;
}

import { ZOMBIES } from '../../shared/enemies/zombies.ts';

/** From crown to feet, in world pixels: art of any size is scaled to it. */
export const CHARACTER_HEIGHT = 94;

const HEADQUARTERS_SCALE = 1.3;
const BOSS_SCALE = 1.6;

interface Sized {
  kind?: string;
  bossId?: string;
  miniBoss?: boolean;
  renderScale?: number;
}

/** In the headquarters everybody is drawn larger. */
export function characterHeight(entity: Sized = {}, { headquarters = false }: { headquarters?: boolean } = {}): number {
  return CHARACTER_HEIGHT * (headquarters ? HEADQUARTERS_SCALE : 1) * bodyScale(entity);
}

function bodyScale({ kind, bossId, miniBoss, renderScale }: Sized): number {
  if (kind === 'dog' || kind === 'rat') return ZOMBIES[kind]?.renderScale ?? 1;
  const boss = Boolean(bossId) || kind === 'boss';
  if ((boss || miniBoss) && Number.isFinite(renderScale)) return Math.min(2, Math.max(0.7, renderScale!));
  return boss ? BOSS_SCALE : 1;
}

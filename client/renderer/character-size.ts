import { ZOMBIES } from '../../shared/enemies/zombies.ts';

/** Height of a character in world pixels, to which all art is scaled. */
export const CHARACTER_HEIGHT = 94;

const HEADQUARTERS_SCALE = 1.3;
const BOSS_SCALE = 1.6;

interface Sized {
  kind?: string;
  bossId?: string;
  miniBoss?: boolean;
  renderScale?: number;
}

/** The height of a character, which is larger in the headquarters. */
export function characterHeight(entity: Sized = {}, { headquarters = false }: { headquarters?: boolean } = {}): number {
  return CHARACTER_HEIGHT * (headquarters ? HEADQUARTERS_SCALE : 1) * bodyScale(entity);
}

function bodyScale({ kind, bossId, miniBoss, renderScale }: Sized): number {
  if (kind === 'dog' || kind === 'rat') return ZOMBIES[kind]?.renderScale ?? 1;
  const boss = Boolean(bossId) || kind === 'boss';
  if ((boss || miniBoss) && Number.isFinite(renderScale)) return Math.min(2, Math.max(0.7, renderScale!));
  return boss ? BOSS_SCALE : 1;
}

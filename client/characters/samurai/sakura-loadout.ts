import type { EquipmentVisuals } from '../../../shared/types/appearance.ts';
import type { KatanaLoadout } from '../sakura/samurai-art.ts';

/** Pieces of the samurai set combined with ordinary clothes. */
export interface SakuraLoadout extends KatanaLoadout {
  /** Ordinary items, by slot. */
  other: EquipmentVisuals;
  weapon: string | undefined;
}

export const wearsPiece = ({ selected }: KatanaLoadout, ...ids: string[]): boolean =>
  selected.some(({ id }) => ids.includes(id));

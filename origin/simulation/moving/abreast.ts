import type { Position } from '../../../shared/types/world.ts';
import { blocked, distance, sameMap } from '../../../shared/world/world.ts';
import type { Game, Player } from '../game.ts';

/** So far apart two figures are told from one. */
const APART = 0.9;
const STEPS = [0, 1, -1, 2, -2, 3, -3];

/** Several who come for one spot stand in a row, along its x or its y: the nearest place there that nobody has. */
export function abreast(game: Game, player: Player, spot: Position, along: 'x' | 'y' = 'x'): Position {
  const others = [...game.players.values()].filter((other) => other !== player && sameMap(other.self, spot));
  const row = STEPS.map((step) => ({ ...spot, [along]: spot[along] + step * APART }));
  const isFree = (at: Position): boolean =>
    !blocked(at.x, at.y, at.mapId) && !others.some(({ self }) => distance(self, at) < APART / 2);
  return row.find(isFree) ?? spot;
}

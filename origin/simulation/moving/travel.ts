import type { MessageKind } from '../../../shared/types/self.ts';
import { visitExpansionJourney } from '../../../shared/districts/expansion-journey.ts';
import type { Position, WorldObject } from '../../../shared/types/world.ts';
import { nearestOpen } from '../../../shared/world/world.ts';
import { explore } from '../careers/achievements.ts';
import type { Game, Player } from '../game.ts';
import { abreast } from './abreast.ts';
import { awaitPage } from './arrival.ts';
import { inspectBlockade, mayPassBlockade } from './road.ts';
import { tell } from '../tell.ts';
import { assign } from '../../../shared/kit/assign.ts';

/** Moves a player to another place at once; `lastWarp` tells the page not to draw it as walking. */
export function warp(game: Game, player: Player, { mapId, x, y }: Position): void {
  const { self } = player;
  const open = nearestOpen({ mapId, x, y }) ?? { x, y };
  player.errand = null;
  assign(self, { mapId, x: open.x, y: open.y, lastWarp: game.time, path: [], interaction: null, target: null });
  assign(self.movement, { keys: null, approachTarget: null });
  awaitPage(player, game.clock());
  const journal = {
    now: game.clock,
    tell: (_: unknown, text: string, kind: MessageKind) => tell(game, player, text, kind),
  };
  visitExpansionJourney(journal, self, mapId);
  explore(game, player, mapId);
}

export function pass(game: Game, player: Player, { destination, expansionEntry }: WorldObject): void {
  if (expansionEntry && !mayPassBlockade(game, player)) return inspectBlockade(game, player);
  if (destination) warp(game, player, abreast(game, player, destination));
}

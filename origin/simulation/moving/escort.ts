import { RULES } from '../../../shared/items/rules.ts';
import { COURAGE_UNCLE } from '../../../shared/story/courage-yard.ts';
import type { Point } from '../../../shared/types/world.ts';
import { distance } from '../../../shared/world/world.ts';
import { standUp } from '../town/activities.ts';
import { abreast } from './abreast.ts';
import { goTo, talkTo } from './errands.ts';
import type { Game, Player } from '../game.ts';
import { warp } from './travel.ts';

/** Newcomers are led to the uncle, wherever they are, and stay with him until they accept his quest. */

const TO_UNCLE = { to: 'use', target: COURAGE_UNCLE.id } as const;

function escort(game: Game, player: Player): void {
  if (player.self.mapId !== COURAGE_UNCLE.mapId) warp(game, player, COURAGE_UNCLE);
  standUp(game, player);
  goTo(player, TO_UNCLE, COURAGE_UNCLE);
  const { path } = player.self;
  const end = path.pop();
  if (end) path.push(besideFriends(game, player, end));
}

/** Friends who begin together all start from one spot: without places of their own they would look like one. */
function besideFriends(game: Game, player: Player, end: Point): Point {
  const reaches = (at: Point): boolean => distance(at, COURAGE_UNCLE) <= RULES.interactionRange;
  const { x, y } = abreast(game, player, { mapId: COURAGE_UNCLE.mapId, ...end }, { reaches });
  return { x, y };
}

export const holdByUncle = (player: Player): void => talkTo(player, { id: COURAGE_UNCLE.id, kind: 'courage' });

/** Pages don't let newcomers steer: whatever stops one on the way, the server sends them on. */
export function liveNewcomers(game: Game): void {
  for (const player of game.players.values()) {
    const { self, errand } = player;
    const onTheWay = errand?.to === TO_UNCLE.to && errand.target === TO_UNCLE.target;
    if (self.introEscort && !onTheWay) escort(game, player);
    if (self.introQuestLock && !self.interaction) holdByUncle(player);
  }
}

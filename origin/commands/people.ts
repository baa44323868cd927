import { COURAGE_UNCLE } from '../../shared/story/courage-yard.ts';
import { citizenDefinition } from '../../shared/town/citizens.ts';
import { talkTo } from '../simulation/errands.ts';
import { refuse, type Game, type Handler, type Player } from '../simulation/game.ts';
import { closeLoot } from '../simulation/piles.ts';
import { routeWithin } from '../simulation/steps.ts';
import { warp } from '../simulation/travel.ts';

/** Conversations, and the way of a newcomer from the first call to the first quest. */
export const people: Record<string, Handler> = {
  talk: (_game, { self }, { target, topic }) => {
    const asked = citizenDefinition(target)?.topics.find(({ id }) => id === topic);
    if (!asked || self.interaction?.id !== target) return refuse('คุยเรื่องนี้ไม่ได้แล้ว');
    self.interaction = { ...self.interaction!, text: asked.reply, topic: asked.id };
  },

  closeInteraction: (_game, { self }) => {
    closeLoot(self);
    if (!self.introQuestLock) self.interaction = null;
  },

  introComplete: (game, player) => {
    const { self } = player;
    if (!self.introPending) return;
    Object.assign(self, { introPending: false, introEscort: true });
    escort(game, player);
  },

  /** The page had lost us on the way: go on from where things stand. */
  introRecover: (game, player) => {
    const { self } = player;
    if (self.introEscort) escort(game, player);
    else if (self.introQuestLock) talkTo(player, { id: COURAGE_UNCLE.id, kind: 'courage' });
  },
};

/** Walks a newcomer to the uncle, wherever they are by now. */
function escort(game: Game, player: Player): void {
  const { self } = player;
  if (self.mapId !== COURAGE_UNCLE.mapId) warp(game, player, COURAGE_UNCLE);
  self.path = routeWithin(self, COURAGE_UNCLE);
  player.errand = { to: 'use', target: COURAGE_UNCLE.id };
}

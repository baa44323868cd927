import { citizenDefinition } from '../../shared/town/citizens.ts';
import { holdByUncle } from '../simulation/moving/escort.ts';
import { refuse, type Handlers } from '../simulation/game.ts';
import { closeLoot } from '../simulation/goods/piles.ts';
import { assign } from '../../shared/kit/assign.ts';

/** Conversations, and a newcomer's introduction up to the first quest. */
export const people = {
  talk: (_game, { self }, { target, topic }) => {
    const asked = citizenDefinition(target)?.topics.find(({ id }) => id === topic);
    if (!asked || self.interaction?.id !== target) return refuse('คุยเรื่องนี้ไม่ได้แล้ว');
    self.interaction = { ...self.interaction!, text: asked.reply, topic: asked.id };
  },

  closeInteraction: (_game, { self }) => {
    closeLoot(self);
    if (!self.introQuestLock) self.interaction = null;
  },

  introComplete: (_game, { self }) => {
    if (self.introPending) assign(self, { introPending: false, introEscort: true });
  },

  /** The page lost its connection during the uncle's introduction: it starts again. */
  introRecover: (_game, player) => {
    if (player.self.introQuestLock) holdByUncle(player);
  },
} satisfies Partial<Handlers>;

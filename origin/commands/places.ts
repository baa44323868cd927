import { CHANNEL_COOLDOWN_MS, validChannel } from '../../shared/world/channels.ts';
import { standUp } from '../simulation/activities.ts';
import { refuse, type Handler } from '../simulation/game.ts';

/** Where in the city a player is, and how they rest there. */
export const places: Record<string, Handler> = {
  channel: (game, player, { channel }) => {
    const { self } = player;
    if (!validChannel(channel)) return refuse('ไม่มีแชแนลนี้');
    if (channel === self.channel) return;
    const wait = player.channelChangedAt + CHANNEL_COOLDOWN_MS - game.clock();
    if (wait > 0) return refuse(`เปลี่ยนแชแนลได้ในอีก ${Math.ceil(wait / 1000)} วินาที`, { retryAfterMs: wait });
    self.channel = channel;
    self.target = null;
    player.channelChangedAt = game.clock();
  },

  sitRest: (game, player) => {
    const { self } = player;
    if (self.dead || self.resting || self.training || self.restaurantMeal) return refuse('ตอนนี้นั่งพักไม่ได้');
    player.errand = null;
    player.auto.enabled = false;
    Object.assign(self.movement, { keys: null, approachTarget: null });
    Object.assign(self, { path: [], resting: { phase: 'sitting', startedAt: game.clock() } });
  },
  cancelRest: standUp,
  stopTraining: standUp,
  cancelRestaurantMeal: standUp,
};

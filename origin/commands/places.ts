import { CHANNEL_COOLDOWN_MS, validChannel } from '../../shared/world/channels.ts';
import type { Emote } from '../../shared/types/actors.ts';
import type { CommandResult } from '../../shared/types/commands.ts';
import { isBusy, standUp } from '../simulation/town/activities.ts';
import { refuse, type Game, type Handlers, type Player } from '../simulation/game.ts';
import { assign } from '../../shared/kit/assign.ts';

/** Where in the city a player is, and how they rest there. */
export const places = {
  /** The page shows the place. There is nothing more to do: any command ends the player's protection. */
  arrived: () => undefined,

  channel: (game, player, { channel }) => {
    const { self } = player;
    if (!validChannel(channel)) return refuse('ไม่มีแชแนลนี้');
    if (channel === self.channel) return;
    const wait = player.channelChangedAt + CHANNEL_COOLDOWN_MS - game.clock();
    if (wait > 0) return refuse(`เปลี่ยนแชแนลได้ในอีก ${Math.ceil(wait / 1000)} วินาที`, { retryAfterMs: wait });
    self.channel = channel;
    self.target = null;
    // The page has given up its trip by map, so nobody is led on through the next gate.
    if (!isBusy(player)) {
      player.errand = null;
      self.path = [];
    }
    player.channelChangedAt = game.clock();
  },

  sitRest: (game, player) => sitDown(game, player),
  /** Sits down in the developers' coding pose; somebody who already sits only changes the pose. */
  devCoding: (game, player) => {
    const { self } = player;
    if (!self.developer) return refuse('ท่านี้สำหรับทีมพัฒนา');
    if (self.resting?.phase !== 'sitting') return sitDown(game, player, 'devCoding');
    self.resting = { ...self.resting, emote: 'devCoding' };
  },
  cancelRest: standUp,
  stopTraining: standUp,
  cancelRestaurantMeal: standUp,
} satisfies Partial<Handlers>;

function sitDown(game: Game, player: Player, emote?: Emote): CommandResult | undefined {
  const { self } = player;
  if (self.dead || isBusy(player)) return refuse('ตอนนี้นั่งพักไม่ได้');
  player.errand = null;
  player.auto.enabled = false;
  assign(self.movement, { keys: null, approachTarget: null });
  assign(self, { path: [], resting: { phase: 'sitting', startedAt: game.clock(), ...(emote && { emote }) } });
  return undefined;
}

import {
  RADIO_BOARDS,
  RADIO_REASONS,
  RADIO_RESCUE,
  RADIO_TIERS,
  type RadioMission,
  type RadioTier,
} from '../../../../shared/careers/radio-rescue.ts';
import { distance } from '../../../../shared/world/world.ts';
import type { Game, Player } from '../../game.ts';
import { placeOf } from '../../places.ts';
import { radioOf } from './finish.ts';
import { roundOf } from './membership.ts';
import type { Round } from './record.ts';
import { isBeside } from '../../moving/steps.ts';

/** Who may start or join a round. Pages know each reason by its code. */

const CODES = {
  notHere: 1,
  noTier: 3,
  tooLow: 5,
  toTheBoard: 6,
  protected: 7,
  busy: 8,
  resting: 9,
  unclaimed: 10,
  basic: 11,
  held: 12,
  toTheHospital: 15,
  playing: 16,
  taken: 17,
} as const;

const because = (why: keyof typeof CODES): string => RADIO_REASONS[CODES[why]]!;

/** Why this player can't take part in any round now. */
export function whyNotNow(game: Game, player: Player): string | undefined {
  const { self } = player;
  const { readyAt, pending } = radioOf(player);
  if (self.dead) return because('notHere');
  if (self.paymentHold) return because('held');
  if (roundOf(game, player.id)) return because('playing');
  if (pending) return because('unclaimed');
  if (self.warpProtected) return because('protected');
  if (self.vehicle?.active || self.resting || self.training || self.restaurantMeal || self.pendingConsumable)
    return because('busy');
  return readyAt > game.time ? because('resting') : undefined;
}

const isTooWeak = ({ level }: Player['self'], mission: RadioMission, tier: RadioTier): boolean =>
  level < Math.max(mission.minLevel, tier.minLevel);

/** Why this player can't join this round. */
export const whyNotWith = ({ self }: Player, { mission, tier }: Round): string | undefined =>
  isTooWeak(self, mission, tier) ? because('tooLow') : undefined;

/** Why this mission can't be started, apart from the reasons that hold for all. */
export function whyNotMission(
  game: Game,
  { self }: Player,
  mission: RadioMission,
  tier?: RadioTier,
): string | undefined {
  if (!tier) return because('noTier');
  if (mission.legacy && tier !== RADIO_TIERS.scout) return because('basic');
  if (isTooWeak(self, mission, tier)) return because('tooLow');
  const board = RADIO_BOARDS[mission.mapId]!;
  if (self.mapId !== board.mapId) return mission.legacy ? because('toTheHospital') : because('toTheBoard');
  if (!isBeside(self, board)) return because('toTheBoard');
  return placeOf(game, self).radio ? because('taken') : undefined;
}

/** A running round that the player could join where they stand. */
export function roundNearby(game: Game, { self }: Player): Round | undefined {
  const round = placeOf(game, self).radio;
  if (!round || round.members.length >= RADIO_RESCUE.maxPlayers) return undefined;
  return distance(self, RADIO_BOARDS[round.mission.mapId]!) <= RADIO_RESCUE.radius ? round : undefined;
}

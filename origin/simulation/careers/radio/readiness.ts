import {
  RADIO_BOARDS,
  RADIO_REASONS,
  RADIO_RESCUE,
  RADIO_TIERS,
  type RadioMission,
  type RadioTier,
} from '../../../../shared/careers/radio-rescue.ts';
import { RULES } from '../../../../shared/items/rules.ts';
import { distance } from '../../../../shared/world/world.ts';
import type { Game, Player } from '../../game.ts';
import { placeOf } from '../../places.ts';
import { radioOf } from './finish.ts';
import { roundOf } from './membership.ts';
import type { Round } from './record.ts';

/** Who may start or join a round; every reason has its place in the table that pages know. */

const [
  ,
  NOT_HERE,
  ,
  NO_TIER,
  ,
  TOO_LOW,
  TO_THE_BOARD,
  PROTECTED,
  BUSY,
  RESTING,
  UNCLAIMED,
  BASIC,
  HELD,
  ,
  ,
  TO_THE_HOSPITAL,
  PLAYING,
  TAKEN,
] = RADIO_REASONS as readonly string[];

/** Why this player can't take part in anything now. */
export function whyNotNow(game: Game, player: Player): string | undefined {
  const { self } = player;
  const { readyAt, pending } = radioOf(player);
  if (self.dead) return NOT_HERE;
  if (self.paymentHold) return HELD;
  if (roundOf(game, player.id)) return PLAYING;
  if (pending) return UNCLAIMED;
  if (self.warpProtected) return PROTECTED;
  if (self.vehicle?.active || self.resting || self.training || self.restaurantMeal || self.pendingConsumable)
    return BUSY;
  return readyAt > game.time ? RESTING : undefined;
}

/** Why a mission can't be started, leaving aside what holds for all of them. */
export function whyNotMission(
  game: Game,
  { self }: Player,
  mission: RadioMission,
  tier?: RadioTier,
): string | undefined {
  if (!tier) return NO_TIER;
  if (mission.legacy && tier !== RADIO_TIERS.scout) return BASIC;
  if (self.level < Math.max(mission.minLevel, tier.minLevel)) return TOO_LOW;
  const board = RADIO_BOARDS[mission.mapId]!;
  if (self.mapId !== board.mapId) return mission.legacy ? TO_THE_HOSPITAL : TO_THE_BOARD;
  if (distance(self, board) > RULES.interactionRange + 1) return TO_THE_BOARD;
  return placeOf(game, self).radio ? TAKEN : undefined;
}

/** A round that somebody could still join where they stand. */
export function roundNearby(game: Game, { self }: Player): Round | undefined {
  const round = placeOf(game, self).radio;
  if (!round || round.members.length >= RADIO_RESCUE.maxPlayers) return undefined;
  return distance(self, RADIO_BOARDS[round.mission.mapId]!) <= RADIO_RESCUE.radius ? round : undefined;
}

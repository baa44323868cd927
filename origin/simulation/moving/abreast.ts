import type { Point, Position } from '../../../shared/types/world.ts';
import { blocked, distance, isSafePosition, objectsOn, sameMap } from '../../../shared/world/world.ts';
import type { Game, Player } from '../game.ts';
import { inSight } from './steps.ts';

/** So far apart two figures are told from one. */
const APART = 0.9;
/** To the one side and the other, ever further away. */
const STEPS = Array.from({ length: 17 }, (_, i) => (i % 2 ? 1 : -1) * Math.ceil(i / 2));
const ROWS = STEPS.slice(0, 5);

interface Row {
  /** The way that the row runs. */
  along?: 'x' | 'y';
  apart?: number;
  /** Where it ends, for those who need more than ground to stand on. */
  reaches?: (at: Point) => boolean;
}

/** Whether nobody else stands there, or is on the way there, in the player's channel. */
export function isFree(game: Game, player: Player, at: Position, apart = APART): boolean {
  const here = { mapId: at.mapId, channel: player.self.channel };
  const isNear = (other: Point): boolean => distance(other, at) < apart * 0.8;
  const others = [...game.players.values()].filter((other) => other !== player && sameMap(other.self, here));
  return !others.some(({ self }) => isNear(self.path.at(-1) ?? self));
}

/**
 * Several who come for one spot stand in a row, and in further rows once that is full: the nearest place that nobody
 * has, with no wall between, and as safe.
 */
export function abreast(game: Game, player: Player, spot: Position, row: Row = {}): Position {
  const { along = 'x', apart = APART, reaches = () => true } = row;
  const across = along === 'x' ? 'y' : 'x';
  const people = objectsOn(spot.mapId).filter((object) => object.npc && distance(object, spot) > apart / 2);
  const places = ROWS.flatMap((back) =>
    STEPS.map((step) => ({ ...spot, [along]: spot[along] + step * apart, [across]: spot[across] + back * apart })),
  );
  const safe = isSafePosition(spot);
  const isOpen = (at: Position): boolean =>
    !blocked(at.x, at.y, at.mapId) && reaches(at) && isSafePosition(at) === safe && inSight(at.mapId, spot, at);
  const suits = (at: Position): boolean =>
    isOpen(at) && !people.some((person) => distance(person, at) < apart * 0.8) && isFree(game, player, at, apart);
  return places.find(suits) ?? spot;
}

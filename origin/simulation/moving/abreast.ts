import type { Point, Position } from '../../../shared/types/world.ts';
import { blocked, distance, isSafePosition, objectsOn, sameMap } from '../../../shared/world/world.ts';
import type { Game, Player } from '../game.ts';
import { inSight } from './steps.ts';

/** Tiles between two figures that can be told apart. */
const APART = 0.9;
/** Steps to both sides of the spot in turn, further away each time, along the row and to further rows. */
const STEPS = Array.from({ length: 17 }, (_, i) => (i % 2 ? 1 : -1) * Math.ceil(i / 2));

interface Row {
  /** Direction of the row. */
  along?: 'x' | 'y';
  apart?: number;
  /** Whether a place in the row will do, for spots that need more than free ground. */
  reaches?: (at: Point) => boolean;
}

/** How long somebody whose page is gone keeps their place: most are back by then, as after a restart. */
const RETURN_MS = 60_000;

const keepsPlace = ({ players, time }: Game, { id, awaySince = -Infinity }: Player): boolean =>
  players.has(id) || time - awaySince < RETURN_MS;

/** Whether no other player of this channel stands there, or is on the way there. */
export function isFree(game: Game, player: Player, at: Position, apart = APART): boolean {
  const here = { mapId: at.mapId, channel: player.self.channel };
  const isNear = (other: Point): boolean => distance(other, at) < apart * 0.8;
  const others = Object.values(game.everybody).filter(
    (other) => other !== player && sameMap(other.self, here) && keepsPlace(game, other),
  );
  return !others.some(({ self }) => isNear(self.path.at(-1) ?? self));
}

/**
 * Spreads players who come to the same spot over a row, and over further rows once it is full: finds the nearest free
 * place that no wall separates from the spot and that is equally safe.
 */
export function abreast(game: Game, player: Player, spot: Position, row: Row = {}): Position {
  const { along = 'x', apart = APART, reaches = () => true } = row;
  const across = along === 'x' ? 'y' : 'x';
  const people = objectsOn(spot.mapId).filter((object) => object.npc && distance(object, spot) > apart / 2);
  const places = STEPS.flatMap((back) =>
    STEPS.map((step) => ({ ...spot, [along]: spot[along] + step * apart, [across]: spot[across] + back * apart })),
  );
  const safe = isSafePosition(spot);
  const isOpen = (at: Position): boolean =>
    !blocked(at.x, at.y, at.mapId) && reaches(at) && isSafePosition(at) === safe && inSight(at.mapId, spot, at);
  const suits = (at: Position): boolean =>
    isOpen(at) && !people.some((person) => distance(person, at) < apart * 0.8) && isFree(game, player, at, apart);
  return places.find(suits) ?? spot;
}

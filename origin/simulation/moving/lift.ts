import { BANGPHLAT_CITY, type HubFloor } from '../../../shared/districts/expansion-bangphlat-layout.ts';
import type { CommandResult } from '../../../shared/types/commands.ts';
import { refuse, type Game, type Player } from '../game.ts';
import { objectHere } from '../places.ts';
import { arriveAt } from './travel.ts';
import { isBeside } from './steps.ts';

/** Time from the doors' closing to their opening on the other floor. */
const RIDE_MS = 2400;

const roomOf = (floorId: string): string => `bangphlat-${floorId}-inside`;
const floorOf = (id: unknown): HubFloor | undefined => BANGPHLAT_CITY.floors.find((floor) => floor.id === id);

export function callLift(game: Game, { self }: Player, wanted: unknown): CommandResult | undefined {
  const here = BANGPHLAT_CITY.floors.find(({ id }) => self.mapId === roomOf(id));
  const there = floorOf(wanted);
  if (!there || !here?.elevator.includes(there.id)) return refuse('ลิฟต์ไม่จอดชั้นนี้');
  if (self.liftTravel) return refuse('ลิฟต์กำลังเคลื่อนที่');
  self.liftTravel = { from: here.id, to: there.id, until: game.clock() + RIDE_MS };
  return undefined;
}

/** A player who steps out while the doors close stays on their floor. */
export function liveLifts(game: Game): void {
  for (const player of game.players.values()) {
    const ride = player.self.liftTravel;
    if (!ride) continue;
    const lift = objectHere(player, player.self.interaction?.id);
    const inside = lift?.service === 'bangphlat-elevator' && isBeside(player.self, lift);
    if (inside && game.time < ride.until) continue;
    player.self.liftTravel = undefined;
    const { id, spawns } = floorOf(ride.to)!;
    if (inside) arriveAt(game, player, { mapId: roomOf(id), ...spawns });
  }
}

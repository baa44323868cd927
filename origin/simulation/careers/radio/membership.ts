import type { PracticeReceipt } from '../../../../shared/careers/survivor-practice.ts';
import type { Game, Place, Player } from '../../game.ts';
import { patternOf, type Member, type Round } from './record.ts';

/** Who takes part in which round. */

export const memberOf = (round: Round | undefined, id: string): Member | undefined =>
  round?.members.find((member) => member.id === id);

/** The round that a player takes part in, wherever they are. */
export function roundOf(game: Game, id: string): { place: Place; round: Round; member: Member } | undefined {
  for (const place of game.places.values()) {
    const member = memberOf(place.radio, id);
    if (member) return { place, round: place.radio!, member };
  }
  return undefined;
}

const COUNTED: Readonly<Record<string, 'damage' | 'heal' | 'interrupt'>> = {
  attack: 'damage',
  heal: 'heal',
  control: 'interrupt',
};

/** Counts a member as active as long as they stay with the team. */
export function keepUp({ members }: Round, member: Member, now: number): void {
  for (const other of members) if (other === member || (other.active && other.actions)) other.lastAt = now;
}

/** Credits a member for what they do against enemies or for friends during a round. */
export function contribute(game: Game, { id }: Player, { kind, amount = 1 }: PracticeReceipt): void {
  const deed = COUNTED[kind];
  const taken = deed && roundOf(game, id);
  if (!taken?.member.active) return;
  const { round, member } = taken;
  member.deeds[deed!] += amount;
  if (deed === 'interrupt') beat(round, member);
  keepUp(round, member, game.time);
}

/** In stages about enemies each defeated one is progress. */
function beat(round: Round, member: Member): void {
  if (patternOf(round) !== 'disrupt') return;
  member.deeds.work += 1;
  member.actions += 1;
  member.fought = round.tasks[0]!.id;
}

/** Credits a member for an enemy that they fought and that has died. */
export function creditThreat(game: Game, { id }: Player, enemyId: string): void {
  const taken = roundOf(game, id);
  if (taken?.round.threats.ids.includes(enemyId)) beat(taken.round, taken.member);
}

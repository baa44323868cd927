import type { PracticeReceipt } from '../../../../shared/careers/survivor-practice.ts';
import type { Game, Place, Player } from '../../game.ts';
import type { Member, Round } from './record.ts';

/** Who takes part in which round. */

export const memberOf = (round: Round | undefined, id: string): Member | undefined =>
  round?.members.find((member) => member.id === id);

/** The round that a player belongs to, wherever they are. */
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

/** Whatever a member does to enemies or for friends during a round counts for it. */
export function contribute(game: Game, { id }: Player, { kind, amount = 1 }: PracticeReceipt): void {
  const deed = COUNTED[kind];
  const member = deed && roundOf(game, id)?.member;
  if (!member?.active) return;
  member.deeds[deed!] += amount;
  member.lastAt = game.time;
}

import { RADIO_RESCUE, type RadioPattern } from '../../../../shared/careers/radio-rescue.ts';
import { distance } from '../../../../shared/world/world.ts';
import type { Game, Place, Player } from '../../game.ts';
import { roleOf } from '../career.ts';
import { practise } from '../practice.ts';
import { keepUp, roundOf } from './membership.ts';
import type { Member, PaidPractice, Round } from './record.ts';
import { piecesOf } from './stages.ts';

/** What each member has contributed, and what they earn for it. */

export const MINIMUM_ACTIONS = 1;
const NEARBY = 4;

export interface Scene {
  game: Game;
  place: Place;
  round: Round;
  ms: number;
}

const WORK_WEIGHT = 3;

/** A member's score: deeds weighted by the effort that they take. */
export const scoreOf = ({ deeds }: Member): number =>
  Math.floor(deeds.work * WORK_WEIGHT + deeds.interrupt * 2 + deeds.damage / 40 + deeds.heal / 20);

/** The score needed for a reward. Where there is little work, it is enough to take one's turn in every stage. */
export function minimumScoreOf({ stages, team }: Round): number {
  const turns = stages.reduce((sum, stage) => sum + Math.floor(piecesOf(stage) / team), 0);
  const share = Math.max(1, turns);
  return Math.min(RADIO_RESCUE.minimumScore, share * WORK_WEIGHT);
}

/** Why a member would get no reward now, if so; a short absence or death doesn't matter. */
export function whyUnpaid(round: Round, member: Member, now: number): string | undefined {
  if (scoreOf(member) < minimumScoreOf(round) || member.actions < MINIMUM_ACTIONS) return 'ผลงานยังไม่ถึงเกณฑ์รับรางวัล';
  const { activeCreditMs } = RADIO_RESCUE;
  if (now - member.lastAt <= activeCreditMs) return undefined;
  return `คุณไม่ได้รางวัล เพราะไม่อยู่กับทีมเกิน ${activeCreditMs / 1000} วินาทีก่อนจบงาน`;
}

export function pay(paid: PaidPractice, player: Player, kind: 'taskXp' | 'completionXp', xp: number): void {
  const role = roleOf(player);
  paid.byRole = { ...paid.byRole, [role]: (paid.byRole[role] ?? 0) + xp };
  paid[kind] += xp;
}

/** Credits a finished piece of work. */
export function creditWork(game: Game, member: Member, pattern: RadioPattern, task: string): void {
  if (!game.players.has(member.id)) return;
  member.deeds.work += 1;
  member.actions += 1;
  keepUp(roundOf(game, member.id)!.round, member, game.time);
  train(game, member, pattern, task);
}

/** Pays role experience for work, once for each task. */
export function train(game: Game, member: Member, pattern: RadioPattern, task: string): void {
  const player = game.players.get(member.id);
  if (!player || member.credited.includes(task)) return;
  member.credited.push(task);
  pay(member.paid, player, 'taskXp', practise(game, player, { kind: 'work', pattern }));
}

export const membersNear = ({ game, round }: Scene, at: { x: number; y: number }, reach = NEARBY): Member[] =>
  round.members.filter(({ id, active }) => active && distance(game.players.get(id)!.self, at) <= reach);

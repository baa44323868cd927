import { radioTierReward, RADIO_RESCUE } from '../../../../shared/careers/radio-rescue.ts';
import type { Game, Place, Player } from '../../game.ts';
import { rankDeed } from '../../social/rankings.ts';
import { tell } from '../../tell.ts';
import { achieve } from '../achievements.ts';
import { careerOf } from '../career.ts';
import { practise } from '../practice.ts';
import { roundOf } from './membership.ts';
import { nothingPaid, type Member, type PaidPractice, type RadioRecord, type Round } from './record.ts';
import { fitToTeam } from './stages.ts';
import { pay, whyUnpaid } from './team.ts';

/** Ends a round for the whole team, or for one member. */

export const radioOf = (player: Player): RadioRecord => (careerOf(player).radio ??= { readyAt: 0 });

const RESULTS = { complete: 'กู้วิทยุสำเร็จ', failed: 'กิจกรรมไม่สำเร็จ', left: 'ออกจากกิจกรรมแล้ว' } as const;
type Status = keyof typeof RESULTS;

export function finishRound(game: Game, place: Place, status: 'complete' | 'failed', reason?: string): void {
  const round = place.radio!;
  close(game, place);
  for (const member of round.members) {
    const player = game.everybody[member.id];
    if (!player) continue;
    const why = status === 'complete' ? whyUnpaid(round, member, game.time) : reason;
    if (status === 'complete' && !why) reward(game, player, member, round);
    settle(game, player, member, status, why);
  }
}

export function leaveRound(game: Game, place: Place, player: Player): void {
  const round = place.radio!;
  const member = round.members.find(({ id }) => id === player.id)!;
  round.members = round.members.filter((other) => other !== member);
  settle(game, player, member, 'left');
  if (round.members.length) fitToTeam(round);
  else close(game, place);
}

/** The enemies of all stages leave with the round. */
function close({ time }: Game, place: Place): void {
  const { id } = place.radio!;
  place.radio = undefined;
  for (const foe of place.enemies) if (foe.body.radioRescueRun === id) foe.leavesAt = time;
}

/** Rounds don't outlive the server. Players who were in one are told, and may start another at once. */
export function settleLostRounds(game: Game): void {
  for (const player of game.players.values()) {
    const member = player.career?.radio?.member;
    if (!member || roundOf(game, player.id)) continue;
    settle(game, player, member, 'failed', 'เซิร์ฟเวอร์เปิดใหม่ เริ่มรอบใหม่ได้ทันที');
    radioOf(player).readyAt = game.time;
  }
}

function settle(game: Game, player: Player, { paid }: Member, status: Status, reason?: string): void {
  const record = radioOf(player);
  record.member = undefined;
  record.readyAt = game.time + RADIO_RESCUE.cooldownMs;
  record.lastResult = { status, reason, practice: paid };
  tell(
    game,
    player,
    reason ? `${RESULTS[status]} · ${reason}` : RESULTS[status],
    status === 'complete' ? 'good' : 'info',
  );
}

const sum = (a: PaidPractice, b: PaidPractice): PaidPractice => {
  const byRole = { ...a.byRole };
  for (const [role, xp] of Object.entries(b.byRole) as [keyof typeof byRole, number][])
    byRole[role] = (byRole[role] ?? 0) + xp;
  return { byRole, taskXp: a.taskXp + b.taskXp, completionXp: a.completionXp + b.completionXp };
};

/** Role experience is paid at once; gold, supplies and combat experience wait until the player fetches them. */
function reward(game: Game, player: Player, { paid }: Member, { tier }: Round): void {
  pay(paid, player, 'completionXp', practise(game, player, { kind: 'radio', tier: tier.id }));
  achieve(game, player, 'radioMissions');
  rankDeed(game, player, 'rescue');
  const { coins, combatXp, items } = radioTierReward(tier.id)!;
  const record = radioOf(player);
  const before = record.pending ?? { count: 0, coins: 0, combatXp: 0, items: [], practice: nothingPaid() };
  record.pending = {
    count: before.count + 1,
    coins: before.coins + coins,
    combatXp: before.combatXp + combatXp,
    items: [...before.items, ...items],
    practice: sum(before.practice, paid),
  };
}

/*
 * Answers the actions a page can ask for in a radio rescue, each looked up by name in one table.
 * Starting and joining check that the player is ready, then put a new member record into the
 * round, which is kept on the place. Later actions find that round again by the player's id and
 * change it or the member. What a round has earned waits in the player's own radio record, so it
 * can be claimed when the round is long over.
 */
import { HAND_OVER_RANGE, RADIO_STATION, radioMission, radioTier } from '../../../shared/careers/radio-rescue.ts';
import { awardSkillXp } from '../../../shared/economy/skill-xp.ts';
import { RULES } from '../../../shared/items/rules.ts';
import { asWritten } from '../../../shared/kit/as-written.ts';
import { own } from '../../../shared/kit/own.ts';
import type { ActionOf, CommandResult, Fields } from '../../../shared/types/commands.ts';
import { mayHandOver } from '../../../shared/items/parting.ts';
import { distance, isSafePosition } from '../../../shared/world/world.ts';
import { hasRoom, mintMany, receive, unitOf } from '../../simulation/goods/bag.ts';
import { roleOf } from '../../simulation/careers/career.ts';
import { leaveRound, radioOf } from '../../simulation/careers/radio/finish.ts';
import { openTask, workMs } from '../../simulation/careers/radio/live.ts';
import { memberOf, roundOf } from '../../simulation/careers/radio/membership.ts';
import { roundNearby, whyNotMission, whyNotNow, whyNotWith } from '../../simulation/careers/radio/readiness.ts';
import {
  nothingPaid,
  patternOf,
  stageOf,
  type Member,
  type Round,
  type Task,
} from '../../simulation/careers/radio/record.ts';
import { fitToTeam, noteDeed, openRound } from '../../simulation/careers/radio/stages.ts';
import { BAG_FULL, HELD, refuse, type Game, type Handler, type Player } from '../../simulation/game.ts';
import { placeOf } from '../../simulation/places.ts';
import { rankDeed } from '../../simulation/social/rankings.ts';
import { inSight } from '../../simulation/moving/steps.ts';
import { nameOf, tellPickup } from '../../simulation/tell.ts';

/** Radio rescues: calling a team together, working for it, and fetching what it has earned. */

type Deed = (game: Game, player: Player, fields: Fields<'radioRescue'>) => Partial<CommandResult> | void;

const NOBODY = 'ยังไม่ได้เข้าร่วมภารกิจ';

/**
 * The same object is kept in the player's radio record and, by the callers, in the round, so a
 * change made through one shows in the other. It replaces the member record the player had before,
 * which is why both callers make it after their last check.
 */
const newMember = (game: Game, player: Player): Member =>
  (radioOf(player).member = {
    id: player.id,
    name: player.self.name,
    active: true,
    deeds: { damage: 0, heal: 0, interrupt: 0, work: 0 },
    actions: 0,
    lastAt: game.time,
    paid: nothingPaid(),
    credited: [],
  });

/** Older pages name no mission: they mean the one at the hospital. */
const start: Deed = (game, player, { missionId = 'hospitalRelay', tier: tierId = 'scout' }) => {
  const mission = radioMission(missionId);
  const tier = radioTier(tierId);
  if (!mission) return refuse('ไม่มีภารกิจนี้');
  // An unknown tier isn't caught here but passed on. The assertion two steps below relies on
  // whyNotMission giving a reason for it.
  const reason = whyNotNow(game, player) ?? whyNotMission(game, player, mission, tier);
  if (reason) return refuse(reason);
  const place = placeOf(game, player.self);
  place.radio = openRound(game, place, mission, tier!, newMember(game, player));
  return { message: `เริ่มภารกิจ · ${mission.name}` };
};

const join: Deed = (game, player) => {
  const round = roundNearby(game, player);
  // The order decides what the player reads: first what stands in their own way, then what the
  // round has against them, and the lack of a round last.
  const reason = whyNotNow(game, player) ?? (round && whyNotWith(player, round));
  if (reason) return refuse(reason);
  if (!round) return refuse('ไม่มีทีมที่ยังรับคนอยู่ใกล้ตัว');
  round.members.push(newMember(game, player));
  // Comes after the push, because the goals must be worked out with the newcomer counted.
  fitToTeam(round);
  noteDeed(game, round, player.self, 'เข้าร่วมทีม');
  return { message: `เข้าร่วมภารกิจ · ${round.mission.name}` };
};

const leave: Deed = (game, player) => {
  const taken = roundOf(game, player.id);
  if (!taken) return refuse(NOBODY);
  leaveRound(game, taken.place, player);
};

/** The name by which pages ask for the radio of the mission with a single station. */
const STATION = RADIO_STATION.id;

/** Where enemies are to be beaten, there is nothing else to do. */
const taskOf = (round: Round, id: unknown): Task | undefined =>
  patternOf(round) === 'disrupt' ? undefined : openTask(round, id === STATION ? round.tasks[0]?.id : id);

/** Starts work at a point; `ms` is how long it takes if a skill speeds it up. */
export function beginWork(
  game: Game,
  player: Player,
  { objective, itemId }: Pick<Fields<'radioRescue'>, 'objective' | 'itemId'>,
  ms?: number,
): Partial<CommandResult> {
  const { self } = player;
  const taken = roundOf(game, player.id);
  // A player who has moved to another place still has a round, but is refused like somebody
  // without one.
  if (!taken || taken.place !== placeOf(game, self)) return refuse(NOBODY);
  const { round, member } = taken;
  const task = taskOf(round, objective);
  if (!task) return refuse('จุดนี้ยังไม่มีงาน');
  if (member.work) return refuse('กำลังทำงานอยู่');
  if (self.dead || distance(self, task) > RULES.interactionRange) return refuse('เดินเข้าใกล้จุดงานก่อน');
  // Without any cargo the owner is undefined, which matches nobody, so the delivery is refused to
  // all.
  if (patternOf(round) === 'delivery' && round.cargo?.owner !== player.id) return refuse('ผู้ถือรหัสต้องนำของมาที่จุดนี้');
  const { requiredItem } = stageOf(round);
  const unit = requiredItem ? unitOf(self, itemId) : undefined;
  // The unit named by the page must be of the required type and one the player may part with. It
  // isn't taken from the bag here: the work just remembers its id.
  if (requiredItem && (unit?.type !== requiredItem || !mayHandOver(self, unit)))
    return refuse(`ขาด${nameOf(requiredItem)}`);
  // A time given by the caller wins, even 0. Otherwise it follows from the kind of stage and the
  // player's role.
  const until = game.clock() + (ms ?? workMs(patternOf(round), roleOf(player)));
  // Notes the player's health at the start and the place of the task, not the spot where the
  // player stands.
  member.work = { task: task.id, until, itemId: unit?.id, hp: self.hp, x: task.x, y: task.y };
  self.action = { type: 'interact', label: 'กำลังทำงาน', at: game.clock(), until };
  return { message: 'เริ่มงานแล้ว · อยู่ใกล้จุดนี้จนเสร็จ' };
}

const handOff: Deed = (game, player, { target }) => {
  const taken = roundOf(game, player.id);
  const cargo = taken?.round.cargo;
  if (!taken || cargo?.owner !== player.id) return refuse('คุณไม่ได้ถือรหัส / สัมภาระ');
  const member = memberOf(taken.round, String(target));
  const friend = game.players.get(String(target));
  // False for a target who isn't an active member, isn't in the game or stands too far off. The
  // line of sight is tested last, when a friend is sure to exist.
  const near = member?.active && friend && distance(friend.self, player.self) <= HAND_OVER_RANGE;
  if (!near || friend === player || !inSight(player.self.mapId, player.self, friend.self))
    return refuse('ผู้รับต้องอยู่ในทีมและอยู่ใกล้ตัว');
  cargo.owner = member.id;
  noteDeed(game, taken.round, player.self, `ส่งต่อให้ ${asWritten(member.name)}`);
};

const claim: Deed = (game, player) => {
  const { self } = player;
  const record = radioOf(player);
  const { pending } = record;
  if (!pending) return refuse('ไม่มีรางวัลรอรับ');
  if (self.paymentHold) return refuse(HELD);
  if (!isSafePosition(self)) return refuse('กลับเขตปลอดภัยเพื่อรับรางวัล');
  // Made before the bag is checked, since the room is judged by the units themselves. If they
  // don't fit, the reward stays pending and can be fetched later.
  const units = mintMany(game, pending.items);
  if (!hasRoom(self, units)) return refuse(BAG_FULL);
  // Cleared ahead of the payment, so that a second claim finds nothing.
  record.pending = undefined;
  receive(self, units);
  self.coins += pending.coins;
  rankDeed(game, player, 'gold', pending.coins);
  awardSkillXp(self, 'combat', pending.combatXp, game.clock());
  tellPickup(game, player, units, pending.coins);
};

/**
 * The type asks for an entry for each action, so a new action without one doesn't compile. Work is
 * wrapped so that no time is passed on, and a page's request takes the usual time.
 */
const DEEDS: Readonly<Record<ActionOf<'radioRescue'>, Deed>> = {
  start,
  join,
  leave,
  work: (game, player, fields) => beginWork(game, player, fields),
  handoff: handOff,
  claim,
};

export const radioRescue: Handler<'radioRescue'> = (game, player, fields) => {
  // The action was sent by a page and may match no entry, whatever its type says.
  const deed = own(DEEDS, fields.action);
  return deed ? deed(game, player, fields) : refuse('ไม่รู้จักคำสั่งนี้');
};

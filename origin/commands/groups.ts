import { isAmount } from '../../shared/economy/amount.ts';
import { BANNERS } from '../../shared/items/customization.ts';
import { ticketsOf } from '../../shared/items/tickets.ts';
import { asWritten } from '../../shared/kit/as-written.ts';
import { own } from '../../shared/kit/own.ts';
import { flagColor, GROUP_EMBLEMS, GROUP_LOOK_TICKET } from '../../shared/people/group-appearance.ts';
import {
  GROUP_COSTS,
  GROUP_PASSIVES,
  GROUP_RULES,
  groupProgression,
  passiveRank,
} from '../../shared/people/group-progression.ts';
import { asRead } from '../../shared/people/name-change.ts';
import { maskProfanity } from '../../shared/people/profanity.ts';
import type { Banner } from '../../shared/types/appearance.ts';
import type { ActionOf, CommandResult, Fields } from '../../shared/types/commands.ts';
import { pay, remove } from '../simulation/goods/bag.ts';
import { HELD, NO_GOLD, newId, refuse, type Game, type Handlers, type Player } from '../simulation/game.ts';
import { dropPicture, hangPicture } from '../simulation/social/group-pictures.ts';
import {
  found,
  type Group,
  groupNamed,
  groupOf,
  groupsOf,
  isFull,
  join,
  lead,
  leave,
  normalizedGroupName,
  record,
  sayInGroup,
} from '../simulation/social/groups.ts';
import { playerNamed } from '../simulation/social/people.ts';
import { outOfBreath, speak, wordsIn } from '../simulation/social/talk.ts';
import { tell } from '../simulation/tell.ts';
import { groupStorage } from './group-storage.ts';

const DESCRIPTION = 300;

const HAS_GROUP = 'คุณมีกลุ่มอยู่แล้ว';
const NO_GROUP = 'คุณยังไม่มีกลุ่ม';
const NOT_LEADER = 'เฉพาะหัวหน้ากลุ่มเท่านั้น';
const GONE = 'รายการนี้หมดอายุหรือถูกยกเลิกแล้ว';
const FULL = 'กลุ่มเต็มแล้ว';
const UNKNOWN = 'กลุ่มไม่มีรายการแบบนี้';

type Sent = Fields<'group'>;
type Answer = CommandResult | undefined | void;
type Deed = (game: Game, player: Player, fields: Sent) => Answer;

interface Visit {
  game: Game;
  player: Player;
  group: Group;
  fields: Sent;
}
type GroupDeed = (visit: Visit) => Answer;

export const groups = {
  group: (game, player, fields) => {
    const { action } = fields;
    const outside = own(FOR_ANYBODY, action);
    if (outside) return outside(game, player, fields);
    const forLeaders = own(FOR_LEADERS, action);
    const deed = forLeaders ?? own(FOR_MEMBERS, action);
    if (!deed) return refuse(UNKNOWN);
    return withGroup(game, player, (group) => deed({ game, player, group, fields }), !!forLeaders);
  },

  /** The group's flag: changing it takes a ticket, sending the same one again costs nothing. */
  banner: (game, player, { pattern, emblem, color }) =>
    withGroup(
      game,
      player,
      (group) => {
        const known = own(BANNERS, pattern) && GROUP_EMBLEMS.includes(emblem as string) && flagColor(color) === color;
        if (!known) return refuse('รูปแบบธงไม่ถูกต้อง');
        const look = { pattern, emblem, color } as Banner;
        const { banner } = group;
        if (banner.pattern === pattern && banner.emblem === emblem && banner.color === color) return undefined;
        return payWithTicket(player) ?? void (group.banner = { ...banner, ...look });
      },
      true,
    ),

  groupStorage,
} satisfies Partial<Handlers>;

/** Whoever asks or invites again and again is heard once a minute. */
function tellOnce(game: Game, player: Player, words: string): void {
  const since = game.clock() - 60_000;
  if (!player.self.messages.some(({ text, at }) => text === words && at > since)) tell(game, player, words);
}

function withGroup(game: Game, player: Player, work: (group: Group) => Answer, leading: boolean): Answer {
  const group = groupOf(game, player.id);
  if (!group) return refuse(NO_GROUP);
  return leading && group.leader !== player.id ? refuse(NOT_LEADER) : work(group);
}

function payWithTicket({ self }: Player): Answer {
  if (self.paymentHold) return refuse(HELD);
  const [ticket] = ticketsOf(self, GROUP_LOOK_TICKET);
  if (!ticket) return refuse('ไม่มีบัตรเปลี่ยนรูปลักษณ์กลุ่ม');
  remove(self, [ticket.id]);
}

type ForMembers = 'chat' | 'donate' | 'leave';
type ForLeaders =
  | 'invite'
  | 'transfer'
  | 'kick'
  | 'approveApplication'
  | 'rejectApplication'
  | 'upgrade'
  | 'privacy'
  | 'profile'
  | 'profileImage';

const FOR_ANYBODY: Readonly<Record<Exclude<ActionOf<'group'>, ForMembers | ForLeaders>, Deed>> = {
  create: (game, player, fields) => {
    const name = normalizedGroupName(fields.name);
    if (groupOf(game, player.id)) return refuse(HAS_GROUP);
    if (!name) return refuse(`ชื่อกลุ่มต้องยาว 1–${GROUP_RULES.nameLength} ตัวอักษร และทุกตัวต้องมองเห็นได้`);
    const wanted = asRead(name).toLowerCase();
    const taken = Object.values(groupsOf(game).all).some((group) => asRead(group.name).toLowerCase() === wanted);
    if (taken) return refuse('ชื่อกลุ่มนี้มีผู้ใช้แล้ว');
    if (!pay(player.self, GROUP_RULES.founding)) return refuse(NO_GOLD);
    found(game, newId(game), name, player);
  },

  accept: (game, player, { groupId }) => {
    const group = groupNamed(game, groupId);
    const invited = groupsOf(game).invitations.some(
      (one) => one.groupId === groupId && one.playerId === player.id && one.until > game.clock(),
    );
    if (!group || !invited) return refuse(GONE);
    if (groupOf(game, player.id)) return refuse(HAS_GROUP);
    if (isFull(group)) return refuse(FULL);
    join(game, group, player.id);
  },

  decline: (game, player, { groupId }) => {
    const groups = groupsOf(game);
    groups.invitations = groups.invitations.filter((one) => one.groupId !== groupId || one.playerId !== player.id);
  },

  apply: (game, player, { groupId }) => {
    const group = groupNamed(game, groupId);
    const groups = groupsOf(game);
    const mine = groups.applications.filter(({ playerId }) => playerId === player.id);
    if (!group) return refuse('ไม่พบกลุ่มนี้แล้ว');
    if (groupOf(game, player.id)) return refuse(HAS_GROUP);
    if (isFull(group)) return refuse(FULL);
    if (mine.some((one) => one.groupId === group.id)) return refuse('ส่งคำขอไปแล้ว');
    if (mine.length >= GROUP_RULES.applications) return refuse(`สมัครพร้อมกันได้ ${GROUP_RULES.applications} กลุ่ม`);
    groups.applications = [...groups.applications, { id: newId(game), groupId: group.id, playerId: player.id }];
    const leader = game.everybody[group.leader];
    if (leader) tellOnce(game, leader, `${asWritten(player.self.name)} ขอเข้ากลุ่มของคุณ · ตอบได้ที่เมนูกลุ่ม หน้าสมาชิก`);
  },

  cancelApplication: (game, player, { groupId }) => {
    const groups = groupsOf(game);
    groups.applications = groups.applications.filter((one) => one.groupId !== groupId || one.playerId !== player.id);
  },
};

const FOR_MEMBERS: Readonly<Record<ForMembers, GroupDeed>> = {
  chat: ({ game, player, group, fields }) => {
    const early = outOfBreath(game, player);
    if (early) return early;
    const { groupId, text } = fields;
    if (groupId !== undefined && groupId !== group.id) return refuse('คุณไม่ได้อยู่ในกลุ่มนี้แล้ว');
    const words = wordsIn(text);
    if (!words) return refuse('ข้อความว่างหรือยาวเกินไป');
    sayInGroup(group, speak(game, player, words));
  },

  donate: ({ game, player, group, fields: { amount } }) => {
    const { self, id } = player;
    if (self.paymentHold) return refuse(HELD);
    if (!isAmount(amount) || amount < 1 || !isAmount(group.treasury + amount)) return refuse('จำนวนไม่ถูกต้อง');
    if (amount > self.coins) return refuse(NO_GOLD);
    self.coins -= amount;
    group.treasury += amount;
    group.members = group.members.map((member) =>
      member.id === id ? { ...member, donated: member.donated + amount } : member,
    );
    record(group, { name: self.name, type: 'donate', amount, at: game.clock() });
  },

  leave: ({ game, player, group }) => {
    // Leaving ends the group and its store, so the last member has to empty it first.
    if (group.members.length === 1 && group.store.items.length) return refuse('หยิบของออกจากคลังกลุ่มให้หมดก่อนยุบกลุ่ม');
    leave(game, group, player.id);
  },
};

const FOR_LEADERS: Readonly<Record<ForLeaders, GroupDeed>> = {
  invite: ({ game, player, group, fields }) => {
    const guest = playerNamed(game, fields.name);
    if (!guest) return refuse('ไม่พบผู้เล่นชื่อนี้');
    if (groupOf(game, guest.id)) return refuse('ผู้เล่นนี้มีกลุ่มอยู่แล้ว');
    if (isFull(group)) return refuse(FULL);
    const groups = groupsOf(game);
    const now = game.clock();
    const others = groups.invitations.filter(
      (one) => one.until > now && (one.groupId !== group.id || one.playerId !== guest.id),
    );
    groups.invitations = [...others, { groupId: group.id, playerId: guest.id, until: now + GROUP_RULES.invitationMs }];
    const words = `กลุ่ม ${asWritten(group.name)} ชวนคุณเข้าร่วม · เปิดเมนูกลุ่มเพื่อตอบ`;
    if (game.players.has(guest.id)) tellOnce(game, guest, words);
    tell(game, player, `ส่งคำเชิญถึง ${asWritten(guest.self.name)} แล้ว`, 'good');
  },

  transfer: ({ game, group, fields: { playerId } }) => {
    const next = group.members.find(({ id }) => id === playerId);
    if (!next) return refuse('ผู้เล่นนี้ไม่ได้อยู่ในกลุ่มแล้ว');
    lead(game, group, next.id);
  },

  kick: ({ game, player, group, fields: { playerId } }) => {
    const member = group.members.find(({ id }) => id === playerId);
    if (!member || member.id === player.id) return refuse('ผู้เล่นนี้ไม่ได้อยู่ในกลุ่มแล้ว');
    leave(game, group, member.id);
    const gone = game.everybody[member.id];
    if (gone) tell(game, gone, `หัวหน้ากลุ่ม ${asWritten(group.name)} นำคุณออกจากกลุ่มแล้ว`, 'danger');
  },

  approveApplication: (visit) => answerApplication(visit, true),
  rejectApplication: (visit) => answerApplication(visit, false),

  upgrade: ({ game, player, group, fields: { passive, expectedRank } }) => {
    const id = String(passive);
    if (!own(GROUP_PASSIVES, id)) return refuse(UNKNOWN);
    const rank = passiveRank(group, id);
    const cost = GROUP_COSTS[rank];
    if (rank !== expectedRank) return refuse('ขั้นของ Passive เปลี่ยนไปแล้ว กรุณาตรวจสอบอีกครั้ง');
    if (cost === undefined || rank >= groupProgression(group.xp).level) return refuse('กลุ่มต้องเลเวลสูงกว่านี้ก่อน');
    if (group.treasury < cost) return refuse('ทองในคลังไม่พอ');
    group.treasury -= cost;
    group.passives = { ...group.passives, [id]: rank + 1 };
    const at = game.clock();
    record(group, { name: player.self.name, type: 'upgrade', amount: cost, passive: id, rank: rank + 1, at });
  },

  privacy: ({ group, fields: { hidden } }) => void (group.detailsHidden = hidden === true),

  profile: ({ group, fields: { description } }) => {
    if (typeof description !== 'string' || description.length > DESCRIPTION)
      return refuse(`คำแนะนำกลุ่มยาวได้ ${DESCRIPTION} ตัวอักษร`);
    group.description = maskProfanity(description.trim());
  },

  profileImage: ({ game, player, group, fields: { image } }) => {
    if (image === null) {
      if (!group.banner.image) return undefined;
      return payWithTicket(player) ?? dropPicture(game, group);
    }
    return hangPicture(game, group, image, () => payWithTicket(player));
  },
};

function answerApplication({ game, group, fields }: Visit, welcome: boolean): Answer {
  const groups = groupsOf(game);
  const { requestId, playerId, groupId } = fields;
  const application = groups.applications.find(
    (one) => one.id === requestId && one.playerId === playerId && one.groupId === group.id && groupId === group.id,
  );
  if (!application) return refuse(GONE);
  if (welcome && isFull(group)) return refuse(FULL);
  groups.applications = groups.applications.filter((one) => one !== application);
  if (!welcome) return undefined;
  join(game, group, application.playerId);
  const newcomer = game.everybody[application.playerId];
  if (newcomer) tell(game, newcomer, `กลุ่ม ${asWritten(group.name)} รับคุณเข้ากลุ่มแล้ว`, 'good');
}

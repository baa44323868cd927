import { own } from '../../shared/kit/own.ts';
import type { ActionOf, CommandResult } from '../../shared/types/commands.ts';
import { refuse, type Game, type Handlers, type Player } from '../simulation/game.ts';
import { ask, befriend, part, settle, tiesOf } from '../simulation/social/friends.ts';
import { groupOf } from '../simulation/social/groups.ts';
import { exchange, markRead } from '../simulation/social/letters.ts';
import { playerNamed } from '../simulation/social/people.ts';
import { outOfBreath, speak, wordsIn } from '../simulation/social/talk.ts';

const MOST_FRIENDS = 100;
const MOST_ASKED = 100;

const GONE = 'คำขอนี้ไม่มีแล้ว';

type Answer = CommandResult | undefined;

/** Friend requests, and messages between two players. */
export const friends = {
  friend: (game, player, { action, name, playerId }) => {
    const answer = own(ANSWERS, action);
    if (action === 'add') return add(game, player, playerNamed(game, name));
    return answer ? answer(game, player.id, String(playerId)) : refuse(GONE);
  },

  friendChat: (game, player, { action, playerId, text, throughId }) => {
    const peerId = String(playerId);
    if (action === 'read') return markRead(game, player.id, peerId, throughId);
    const early = outOfBreath(game, player);
    if (early) return early;
    if (!mayWrite(game, player.id, peerId)) return refuse('คุยส่วนตัวได้เฉพาะเพื่อนและสมาชิกกลุ่มเดียวกัน');
    const words = wordsIn(text);
    if (!words) return refuse('ข้อความว่างหรือยาวเกินไป');
    exchange(game, speak(game, player, words), peerId);
  },
} satisfies Partial<Handlers>;

const isFull = (game: Game, id: string): boolean => tiesOf(game, id).friends.length >= MOST_FRIENDS;

function add(game: Game, { id }: Player, other: Player | undefined): Answer {
  if (!other) return refuse('ไม่พบผู้เล่นชื่อนี้');
  if (other.id === id) return refuse('นี่คือชื่อของคุณเอง');
  const { friends: known, sent, requests } = tiesOf(game, id);
  if (known.includes(other.id)) return refuse('เป็นเพื่อนกันอยู่แล้ว');
  if (requests.includes(other.id)) return accept(game, id, other.id);
  if (sent.includes(other.id)) return refuse('ส่งคำขอไปแล้ว รออีกฝ่ายตอบรับ');
  if (isFull(game, id)) return refuse(`มีเพื่อนครบ ${MOST_FRIENDS} คนแล้ว`);
  if (sent.length >= MOST_ASKED || tiesOf(game, other.id).requests.length >= MOST_ASKED)
    return refuse('มีคำขอค้างอยู่มากเกินไป');
  ask(game, id, other.id);
  return undefined;
}

function accept(game: Game, id: string, from: string): Answer {
  if (!tiesOf(game, id).requests.includes(from)) return refuse(GONE);
  if (isFull(game, id) || isFull(game, from)) return refuse(`ฝ่ายใดฝ่ายหนึ่งมีเพื่อนครบ ${MOST_FRIENDS} คนแล้ว`);
  befriend(game, id, from);
  return undefined;
}

const ANSWERS: Readonly<
  Record<Exclude<ActionOf<'friend'>, 'add'>, (game: Game, id: string, other: string) => Answer | void>
> = {
  accept,
  decline: (game, id, from) => settle(game, from, id),
  cancel: (game, id, to) => settle(game, id, to),
  remove: part,
};

/** Friends may write to each other, and so may members of one group. */
function mayWrite(game: Game, from: string, to: string): boolean {
  if (from === to) return false;
  const group = groupOf(game, from);
  return tiesOf(game, from).friends.includes(to) || (!!group && group === groupOf(game, to));
}

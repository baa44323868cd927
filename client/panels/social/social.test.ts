/*
 * Tests the social panels without a server: the chat's news, sending and window size, the offers
 * for auras and the markup of a leaderboard. Small builders make messages and snapshots with only
 * the fields a test needs, and the sending function is a stub whose answers each test chooses.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { CommandResult } from '../../../shared/types/commands.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import type { ChatMessage, StateSnapshot } from '../../../shared/types/snapshot.ts';
import { standingOf } from './creators/aura-chooser.ts';
import { post, type } from './chat/chat-sending.ts';
import { fitSize, type Room } from './chat/chat-size.ts';
import { follow, newChat } from './chat/chat-state.ts';
import { leaderboardMarkup } from './rankings/leaderboard-view.ts';

const said = (id: string, by: string): ChatMessage => ({ id, at: 0, text: id, sender: { id: by, name: by } });
/**
 * The snapshot is far from complete, hence the cast; code under test that reads another field will
 * find it undefined.
 */
const seen = (self: Partial<SelfState>, server: ChatMessage[] = []): StateSnapshot =>
  ({ self: { id: 'me', mapId: 'shelter', ...self }, chat: { server } }) as unknown as StateSnapshot;

/**
 * Follows one snapshot first, so that the chat already knows whose it is when a test begins to
 * type.
 */
function startChat(self: Partial<SelfState> = {}) {
  const chat = newChat('server');
  chat.online = true;
  follow(chat, seen(self));
  return chat;
}

test('only what others say while one is there is news', () => {
  const chat = newChat('server');
  const group = { id: 'g', chat: [said('old', 'ann')] };
  const talk = [said('a', 'ann')];
  // Messages present at the first look are history, not news.
  expect(follow(chat, seen({}, talk))).toEqual([]);
  talk.push(said('b', 'me'), said('c', 'ann'));
  const news = follow(chat, seen({}, [...talk]));
  // Two messages were added, but "b" is the player's own, so only "c" counts.
  expect(news.map(({ channel, fresh }) => [channel, fresh.map(({ id }) => id)])).toEqual([['server', ['c']]]);
  // Joining a group brings its older talk along, which isn't news either.
  expect(follow(chat, seen({ group } as never, [...talk]))).toEqual([]);
  // After a change of player the first snapshot counts as history again, even with the unseen "d"
  // in it.
  expect(follow(chat, seen({ id: 'other' }, [...talk, said('d', 'ann')]))).toEqual([]);
});

afterEach(() => void vi.useRealTimers());

test('one message keeps its id through a lost answer and the wait that the server asks for', async () => {
  vi.useFakeTimers();
  const chat = startChat();
  // The first answer is lost, the second asks for a wait of 900 ms and the third accepts, so one
  // post makes three attempts.
  const answers = [{ ok: false, unanswered: true }, { ok: false, retryAfterMs: 900 }, { ok: true }];
  const ids: unknown[] = [];
  type(chat, 'สวัสดี');
  const sent = post(
    chat,
    async (_type, fields) => {
      ids.push((fields as { id?: string }).id);
      return answers[ids.length - 1] as CommandResult;
    },
    () => undefined,
  );
  // A second post is refused while the first is still under way.
  expect(await post(chat, vi.fn(), () => undefined)).toBe(false);
  // 1000 ms is enough for the 900 ms the server asked for.
  await vi.advanceTimersByTimeAsync(1000);
  // Three attempts but one distinct id, by which a repeated message can be recognised.
  expect([await sent, ids.length, new Set(ids).size]).toEqual([true, 3, 1]);
});

test.each<[string, (chat: ReturnType<typeof startChat>) => void, string]>([
  ['come back when nothing else was written', () => undefined, 'แรก'],
  ['give way to newer ones', (chat) => type(chat, 'ใหม่'), 'ใหม่'],
  ['stay away from an emptied field', (chat) => (type(chat, 'ใหม่'), type(chat, '')), ''],
  ['never reach another player', (chat) => void follow(chat, seen({ id: 'other' })), ''],
])('refused words %s', async (_name, meanwhile, left) => {
  const chat = startChat();
  type(chat, 'แรก');
  const send = async () => {
    // Runs while the message is on its way, before the refusal arrives, so each case decides what
    // the draft holds by then.
    meanwhile(chat);
    return { ok: false, error: 'ไม่ได้' };
  };
  expect(await post(chat, send, () => undefined)).toBe(false);
  expect(chat.channels.server.draft.text).toBe(left);
});

const DESK: Room = {
  pageWidth: 1280,
  windowHeight: 800,
  visibleHeight: 800,
  left: 12,
  below: 12,
  portrait: false,
  narrow: false,
};
// Each case changes a few values of `DESK`. On the phone, 336 is the page width of 360 less 12 on
// either side, and 288 is the visible height of 300 less 12.
test.each<[string, Partial<Room>, [number, number], [number, number]]>([
  ['as asked', {}, [400, 300], [400, 300]],
  ['no larger than is good', {}, [2000, 2000], [640, 560]],
  ['no smaller than can be read', {}, [10, 10], [280, 230]],
  ['under the display in a low window', { windowHeight: 400 }, [400, 560], [400, 306]],
  ['above the keyboard of a phone', { pageWidth: 360, visibleHeight: 300, portrait: true }, [400, 500], [336, 288]],
])('the chat window is %s', (_name, room, [width, height], fitted) => {
  // The comparison relies on the result listing width before height.
  expect(Object.values(fitSize({ width, height }, { ...DESK, ...room }))).toEqual(fitted);
});

const owned = { ownedAuras: ['violet'], diamonds: 300 };
// An owned aura is requested without `purchase`. One not owned is offered at exactly 300 diamonds
// but not at 299, nor while payments are on hold.
test.each<[string, Partial<SelfState>, string | undefined, unknown]>([
  ['violet', owned, 'aura', { aura: 'violet' }],
  ['violet', { diamonds: 300 }, 'aura', { aura: 'violet', purchase: true }],
  ['violet', { diamonds: 299 }, undefined, undefined],
  ['violet', { diamonds: 300, paymentHold: true }, undefined, undefined],
  ['violet', { ...owned, aura: 'violet' }, undefined, undefined],
  ['violet', { ...owned, aura: 'violet', creator: { auraEquipped: true } as never }, 'aura', { aura: 'violet' }],
  ['none', {}, 'aura', { aura: 'none' }],
])('the aura %s, for somebody with %j, is asked for as %s', (id, self, command, fields) => {
  const standing = standingOf(id, self as SelfState);
  // A disabled choice has no command to compare, so it is matched against a pair of undefined
  // values.
  expect(standing.disabled ? [undefined, undefined] : standing.command).toEqual([command, fields]);
});

test('a board shows hidden players without a way to their profile', () => {
  const rows = [
    { rank: 1, name: 'ก้อง', value: 5, profileId: 'p1' },
    { rank: 2, name: '• • •', value: 4, profileId: 'p2', anonymous: true },
    { rank: 3, name: '<b>x</b>', value: 3 },
  ];
  // The hidden player's row still carries a `profileId`, so the test shows that `anonymous` alone
  // keeps it out of the markup. The third name checks that markup in names is escaped.
  const { text } = leaderboardMarkup({ exp: rows } as never, 'exp');
  expect(text.match(/data-profile="\w+"/g)).toEqual(['data-profile="p1"']);
  expect(text).toContain('&lt;b&gt;x');
});

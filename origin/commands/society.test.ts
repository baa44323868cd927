/*
 * Checks how players deal with each other: chat, friends, channels, groups and their store,
 * approved clips, rankings and news. Each test starts a trial of its own, adds further players
 * with join, sends commands with ask and lets game time go by with pass. Results are read through
 * the views that players get, or straight from the game's objects. Many steps depend on the ones
 * before them, such as a second identical command that must now be refused, so their order within
 * a test matters.
 */
import { expect, test } from 'vitest';
import { GROUP_COSTS, GROUP_XP } from '../../shared/people/group-progression.ts';
import type { ActionOf } from '../../shared/types/commands.ts';
import { carry, mintMany } from '../simulation/goods/bag.ts';
import type { Player } from '../simulation/game.ts';
import { reviewClip } from '../simulation/social/clips.ts';
import { befriend } from '../simulation/social/friends.ts';
import { storeView } from '../simulation/social/group-store.ts';
import { earn, groupBonus, groupOf } from '../simulation/social/groups.ts';
import { societyOf } from '../simulation/social/live.ts';
import { claimNews, newsView, publishNews, withdrawNews } from '../simulation/social/news.ts';
import { playerNamed } from '../simulation/social/people.ts';
import { hideName, leaderboards, publicProfile, rankDeed } from '../simulation/social/rankings.ts';
import { chatView } from '../simulation/social/talk.ts';
import { startTrial, type Trial } from '../trial.ts';

/**
 * A pause in milliseconds, put in so that what follows doesn't hang on the wait between messages.
 */
const BREATH = 10_000;

test('a message that came too early is said once when it comes again, and lists without news stay the same', () => {
  const { game, player, ask, pass, join } = startTrial();
  const other = join('ก้อง');
  const say = (id: string, text: string) => ask('chat', { id, channel: 'server', text });
  expect(say('a', 'สวัสดี').ok).toBe(true);
  // The same id again is answered with ok although no time has passed; the list further down shows
  // it only once.
  expect(say('a', 'สวัสดี').ok).toBe(true);
  const early = say('b', 'ใครอยู่บ้าง');
  expect([early.ok, early.retryAfterMs! > 0]).toEqual([false, true]);
  const before = chatView(game, other);
  pass(early.retryAfterMs!);
  expect(chatView(game, other)).toEqual(before);
  // toEqual above compares contents; toBe asks for the very same array, so the list must not be
  // rebuilt when nothing was said.
  expect(chatView(game, other).server).toBe(before.server);
  expect(say('b', 'ใครอยู่บ้าง').ok).toBe(true);
  expect(say('b', 'ใครอยู่บ้าง').ok).toBe(true);
  expect(chatView(game, other).server!.map(({ sender, text }) => [sender.id, text])).toEqual([
    [player.id, 'สวัสดี'],
    [player.id, 'ใครอยู่บ้าง'],
  ]);
});

// Each text has a length above zero, so a mere check for an empty string would let it through.
test.each(['\u200b\u200b', '\u202e ', '\u3164', '\u0e49\u0e49'])('nobody says nothing: %j', (text) => {
  expect(startTrial().ask('chat', { channel: 'server', text }).ok).toBe(false);
});

// The first three names look like the taken one but differ as strings: two have an unseen
// character at the end, and the third writes its first vowel sign as two characters. The last
// differs visibly, and its joined emoji must not count against it.
test.each([
  ['แสงเหนือ\u2800', false],
  ['แสงเหนือ\ufe0f', false],
  ['เเสงเหนือ', false],
  ['แสงเหนือ ❤️👨‍👩‍👧', true],
])('beside the group แสงเหนือ, one may be founded as %j: %s', (name, may) => {
  const { player, ask, join } = startTrial();
  const other = join('ก้อง');
  // Both can pay, so that a refusal comes from the name and not from the price.
  for (const { self } of [player, other]) self.coins = 100_000;
  ask('group', { action: 'create', name: 'แสงเหนือ' });
  expect(ask('group', { action: 'create', name }, other).ok).toBe(may);
});

test('a whisper is heard by two, and an advertised item shows whether its seller still has it', () => {
  const { game, player, ask, pass, join } = startTrial();
  const [friend, stranger] = [join('ก้อง'), join('ฟ้า')];
  const call = { id: 'call', channel: 'whisper', playerId: friend.id, text: 'ทางนี้' };
  // Taking somebody out of game.players makes them absent; the object itself stays and can be put
  // back.
  game.players.delete(friend.id);
  expect(ask('chat', call).ok).toBe(false);
  // The page sends it again, as the same message, once the friend is back.
  game.players.set(friend.id, friend);
  // The refused attempt must not count as sent, or this one would be taken for a repeat and reach
  // nobody.
  expect(ask('chat', call).ok).toBe(true);
  expect([player, friend, stranger].map((one) => chatView(game, one).whisper!.length)).toEqual([1, 1, 0]);

  pass(BREATH);
  const [club] = mintMany(game, ['nailedBat']);
  carry(player.self, [club!]);
  // A price of 0 is refused, and the refusal must not start a wait, since the next line asks again
  // at once.
  expect(ask('chat', { channel: 'sales', itemId: club!.id, price: 0, currency: 'coins' }).ok).toBe(false);
  expect(ask('chat', { channel: 'sales', itemId: club!.id, price: 50, currency: 'coins' }).ok).toBe(true);
  const messageId = chatView(game, friend).sales![0]!.id;
  expect(ask('chatDetail', { messageId }, friend)).toMatchObject({
    price: 50,
    available: true,
    item: { id: club!.id },
  });
  // carry replaces the whole bag, so the club is gone. The advertisement can still be opened, but
  // available turns false.
  carry(player.self, []);
  expect(ask('chatDetail', { messageId }, friend)).toMatchObject({ available: false });
});

test('friends find each other, write, and read; whoever parts can’t write any more', () => {
  const { game, player, ask, pass, join } = startTrial();
  const friend = join('ก้อง');
  const write = (text: string) => ask('friendChat', { action: 'send', playerId: friend.id, text });
  expect(write('ยังไม่รู้จักกัน').ok).toBe(false);
  expect(ask('friend', { action: 'add', name: 'ก้อง' }).ok).toBe(true);
  expect(societyOf(game, friend).friendRequests).toEqual([{ id: player.id, name: player.self.name }]);
  // Both have asked each other, so they are friends without a further answer.
  expect(ask('friend', { action: 'add', name: player.self.name }, friend).ok).toBe(true);
  expect(write('ถึงบ้านหรือยัง').ok).toBe(true);

  const [letter] = societyOf(game, friend).friendMessages!;
  expect(societyOf(game, friend)).toMatchObject({ friendChatUnread: 1, friendRequests: [] });
  ask('friendChat', { action: 'read', playerId: player.id, throughId: letter!.id }, friend);
  expect(societyOf(game, friend).friendChatUnread).toBe(0);

  ask('friend', { action: 'remove', playerId: player.id }, friend);
  pass(BREATH);
  expect(write('เดี๋ยวก่อน').ok).toBe(false);
});

test('capitals count only between names that differ by them alone', () => {
  const { game, join } = startTrial();
  const somchai = join('Somchai');
  expect(playerNamed(game, ' somchai ')).toBe(somchai);
  const other = join('SomChai');
  // With two players that fit, a spelling that matches neither exactly finds nobody, rather than
  // one of them by chance.
  expect(['somchai', 'Somchai', 'SomChai'].map((name) => playerNamed(game, name))).toEqual([undefined, somchai, other]);
});

test('whoever wants to walk to a friend reads on which channel they are', () => {
  const { game, player, ask, join } = startTrial();
  const friend = join('ก้อง');
  befriend(game, player.id, friend.id);
  const place = () => societyOf(game, player).friends![0]!.location!;
  expect(place().label).not.toContain('CH');
  friend.self.mapId = 'street';
  expect(place()).toMatchObject({ channel: 1, label: expect.stringMatching(/ · CH 1$/) });
  expect(ask('channel', { channel: 2 }, friend).ok).toBe(true);
  expect(place()).toMatchObject({ channel: 2, label: expect.stringMatching(/ · CH 2$/) });
});

test('whoever changes the channel on the way to a gate stays on this side of it', () => {
  const { player, ask, pass } = startTrial();
  // Runs up to 60 seconds of game time and tells whether the player left the shelter in that time.
  const leaves = (): boolean => pass(60_000, () => player.self.mapId !== 'shelter');
  ask('interact', { target: 'gate-street' });
  // Long enough to set out, too short to arrive.
  pass(300);
  expect(ask('channel', { channel: 2 }).ok).toBe(true);
  expect(leaves()).toBe(false);
  ask('interact', { target: 'gate-street' });
  // The same gate works when asked again, so it was the change of channel that ended the first
  // walk.
  expect(leaves()).toBe(true);
});

function foundGroup(trial: Trial) {
  const { game, player, ask } = trial;
  // Creating a group costs 10,000 of this: the next test finds 190,000 left.
  player.self.coins = 200_000;
  expect(ask('group', { action: 'create', name: ' แสงเหนือ ' }).ok).toBe(true);
  return {
    group: groupOf(game, player.id)!,
    act: (action: ActionOf<'group'>, fields = {}, who?: Player) => ask('group', { action, ...fields }, who),
  };
}

test('a group takes people in, grows on their gold and their kills, and shares what it has earned', () => {
  const trial = startTrial();
  const { game, player, join, pass } = trial;
  const { group, act } = foundGroup(trial);
  const newcomer = join('ก้อง');
  expect([player.self.coins, act('create', { name: 'แสงเหนือ' }, newcomer).ok]).toEqual([190_000, false]);
  expect(act('apply', { groupId: group.id }, newcomer).ok).toBe(true);
  const { requestId } = societyOf(game, player).groupApplications![0]!;
  const answer = { requestId, playerId: newcomer.id, groupId: group.id };
  expect(act('approveApplication', answer, newcomer).ok).toBe(false);
  // A player who is away reads it when they return.
  game.players.delete(newcomer.id);
  // One answer uses the request up, so the second approval of it fails.
  expect([act('approveApplication', answer).ok, act('approveApplication', answer).ok]).toEqual([true, false]);
  expect(newcomer.self.messages.at(-1)?.text).toContain('รับคุณเข้ากลุ่มแล้ว');
  game.players.set(newcomer.id, newcomer);

  expect(act('donate', { amount: 200_000 }).ok).toBe(false);
  // Gives exactly what the first rank costs, which is why the treasury is back at 0 after the
  // upgrade.
  expect(act('donate', { amount: GROUP_COSTS[0] }).ok).toBe(true);
  // expectedRank states the rank that the caller believes to be current; after the first raise it
  // is out of date, and the treasury is empty as well.
  const raise = (who?: Player) => act('upgrade', { passive: 'hunter', expectedRank: 0 }, who);
  expect([raise(newcomer).ok, raise().ok, raise().ok]).toEqual([false, true, false]);
  pass(100);
  expect([groupBonus(newcomer, 'hunter'), group.treasury]).toEqual([0.01, 0]);

  earn(game, group, newcomer.id, GROUP_XP[1]!);
  // Newest first: the gained level stands before the upgrade and the gift.
  expect(societyOf(game, player).group!.history!.map(({ type }) => type)).toEqual(['level', 'upgrade', 'donate']);
  // The leader leaves, so the lead passes to the one who stays, and the bonus ends for the leaver.
  act('leave');
  pass(100);
  expect([group.leader, groupBonus(player, 'hunter')]).toEqual([newcomer.id, 0]);
  expect(newcomer.self.messages.at(-1)?.text).toContain('คุณเป็นหัวหน้ากลุ่ม');
});

test('a leader hears again of somebody who asks again, but not of every press', () => {
  const trial = startTrial();
  const { player, join, pass } = trial;
  const { group, act } = foundGroup(trial);
  const guest = join('ก้อง');
  // Applies and withdraws at once, then counts all such letters that the leader has so far.
  const ask = (): number => {
    for (const action of ['apply', 'cancelApplication'] as const) act(action, { groupId: group.id }, guest);
    return player.self.messages.filter(({ text }) => text.includes('ขอเข้ากลุ่ม')).length;
  };
  // The entries are evaluated in order: the second round adds no letter, pass returns false as it
  // has no condition to meet, and after a minute the third round brings the second letter.
  expect([ask(), ask(), pass(60_000), ask()]).toEqual([1, 1, false, 2]);
});

test('whoever is put out of a group while away reads of it', () => {
  const trial = startTrial();
  const { game, join } = trial;
  const { group, act } = foundGroup(trial);
  const guest = join('ก้อง');
  expect([act('invite', { name: 'ก้อง' }).ok, act('accept', { groupId: group.id }, guest).ok]).toEqual([true, true]);
  game.players.delete(guest.id);
  expect(act('kick', { playerId: guest.id }).ok).toBe(true);
  expect([groupOf(game, guest.id), guest.self.messages.at(-1)?.text]).toEqual([
    undefined,
    expect.stringContaining('นำคุณออกจากกลุ่มแล้ว'),
  ]);
});

test('the group’s store moves things once, and the last member can’t shut it on them', () => {
  const trial = startTrial();
  const { game, player, ask } = trial;
  const { group, act } = foundGroup(trial);
  const goods = mintMany(game, Array<string>(31).fill('scrap'));
  carry(player.self, goods);
  Object.assign(player.self, { coins: 0, capacity: 31, diamonds: 100 });
  const ids = goods.map(({ id }) => id);
  // The default is worked out on each call, so a move without a revision uses the newest one.
  const move = (action: ActionOf<'groupStorage'>, itemIds?: string[], revision = group.store.revision) =>
    ask('groupStorage', { action, groupId: group.id, revision, itemIds });
  expect(move('deposit', ids).error).toBe('คลังกลุ่มเต็ม');
  expect([move('upgradePaid').ok, move('upgradePaid').ok]).toEqual([true, false]);
  // A friend may have moved other things meanwhile.
  const before = group.store.revision - 1;
  // An old revision is accepted for a deposit; at the repeat the units have already left the bag.
  expect([move('deposit', ids, before).ok, move('deposit', ids, before).ok]).toEqual([true, false]);
  // used counts places, not units: the 31 pieces take up 4.
  expect(storeView(group, player)).toMatchObject({ used: 4, capacity: 4 });
  // The refusal to leave hangs on the goods alone: once they are withdrawn, the same command
  // works.
  expect([player.self.inventory.length, act('leave').ok]).toEqual([0, false]);
  expect([move('withdraw', ids).ok, act('leave').ok]).toEqual([true, true]);
  expect([player.self.inventory.length, groupOf(game, player.id)]).toEqual([31, undefined]);
});

test('a clip that is approved brings a letter, and the letter a title to wear', () => {
  const { game, player, ask, pass, join } = startTrial();
  const creator = (action: ActionOf<'creator'>, fields = {}, who?: Player) =>
    ask('creator', { action, ...fields }, who);
  const clip = { title: 'วันแรกในประเวศ', url: 'https://youtu.be/abcdefghijk' };
  expect(creator('submit', { ...clip, url: 'javascript:alert(1)' }).ok).toBe(false);
  expect([creator('submit', clip).ok, creator('submit', clip, join('ก้อง')).ok]).toEqual([true, false]);
  const { id } = societyOf(game, player).creator!.submissions[0]!;
  // A rejection needs a note that isn't just blanks; an approval does without one.
  expect(reviewClip(game, 'admin', { id, decision: 'rejected', note: ' ' })?.ok).toBe(false);
  // Called directly, reviewClip gives undefined for success and a result for a refusal, unlike a
  // command sent by ask.
  expect(reviewClip(game, 'admin', { id, decision: 'approved' })).toBeUndefined();
  expect(reviewClip(game, 'admin', { id, decision: 'approved' })?.ok).toBe(false);

  const mailId = societyOf(game, player).creator!.mail[0]!.id;
  expect([creator('claim', { mailId }).ok, creator('claim', { mailId }).ok]).toEqual([true, false]);
  creator('rewardNotice', { noticeId: societyOf(game, player).creator!.notice!.id, equip: true });
  pass(100);
  expect(player.self).toMatchObject({ creatorTitle: 'Content Creator', creatorAura: true });
  // The creator may not learn who reviewed the clip, so the whole view is searched as text.
  expect(JSON.stringify(societyOf(game, player))).not.toContain('reviewerId');
});

test('rankings count what was done, keep a hidden name to themselves, and open no profile behind it', () => {
  const { game, player, join, pass } = startTrial();
  const rival = join('ก้อง');
  rankDeed(game, player, 'rescue', 2);
  rankDeed(game, rival, 'rescue', 3);
  pass(1000);
  expect(leaderboards(game, player).onlineStartedAt, 'counting began before the first look').toBeLessThan(game.clock());
  const board = (who: Player) =>
    (leaderboards(game, who).weekly as Record<string, { name: string; value: number }[]>).rescue!;
  expect(board(player).map(({ name, value }) => [name, value])).toEqual([
    ['ก้อง', 3],
    [player.self.name, 2],
  ]);
  expect(publicProfile(game, player, 'rescue', rival.id, 'weekly')).toBeDefined();
  // toString exists on every plain object by inheritance, so a careless lookup would take it for a
  // ranking.
  expect([hideName(rival, 'rescue', true), hideName(rival, 'toString', true)]).toEqual([true, false]);
  expect(JSON.stringify(board(player))).not.toContain('ก้อง');
  expect(publicProfile(game, player, 'rescue', rival.id, 'weekly')).toBeUndefined();
});

test('each reader has a post’s present once, and nobody has that of a post taken back', () => {
  const { game, player, join } = startTrial();
  const post = { title: 'ข่าวเช้า', content: 'ฝนตก', rewardType: 'cash', rewardCount: 20 };
  expect(publishNews(game, { ...post, rewardCount: 2_000_000 })?.ok).toBe(false);
  // The same post again is refused, so a repeated press doesn't publish a second present.
  expect([publishNews(game, post), publishNews(game, post)?.ok]).toEqual([undefined, false]);
  const { id } = newsView(game, player)[0]!;
  const before = player.self.coins;
  expect([claimNews(game, player, id), claimNews(game, player, id)?.ok]).toEqual([undefined, false]);
  // Measured over both claims: 20 and not 40.
  expect(player.self.coins - before).toBe(20);
  withdrawNews(game, id);
  // This reader has never claimed, so the refusal can't come from having had the present already.
  expect(claimNews(game, join('ก้อง'), id)?.ok).toBe(false);
  expect(newsView(game, player).some((one) => one.id === id)).toBe(false);
});

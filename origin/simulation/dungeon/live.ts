import { SAKURA_RUN } from '../../../shared/dungeon/sakura-run.ts';
import { SAKURA_HEART, SAKURA_REWARDS, SAMURAI } from '../../../shared/dungeon/samurai-dungeon.ts';
import { getMap } from '../../../shared/world/world.ts';
import type { ItemUnit } from '../../../shared/types/item.ts';
import { RULES } from '../../../shared/items/rules.ts';
import { isAlive } from '../fighting/fight.ts';
import { mintMany } from '../goods/bag.ts';
import { isAwake, stoodStill, type Game, type Player } from '../game.ts';
import { give, pilesOf } from '../goods/piles.ts';
import { placeOf } from '../places.ts';
import { postpone } from '../postpone.ts';
import { creditQuests } from '../town/quest-progress.ts';
import { shuffled } from '../shuffle.ts';
import { rankDeed } from '../social/rankings.ts';
import { tell } from '../tell.ts';
import { abreast } from '../moving/abreast.ts';
import { loadingTime } from '../moving/arrival.ts';
import { warp } from '../moving/travel.ts';
import { depart, dissolve, gatherParties, partiesOf, partyOf, type Party, showDungeon } from './party.ts';
import { isIdle, playOn, roomsOf, type Run, RUN_MOMENTS, tookPart } from './run.ts';
import { assign } from '../../../shared/kit/assign.ts';

/** A page whose line has just broken still counts as there. */
const UNNOTICED_MS = 5000;

/** Where players arrive in the school. */
export const SCHOOL = { mapId: SAMURAI.lobby, x: 9, y: 13 };

const NO_SHARE = 'รอบนี้จบโดยไม่ได้รางวัล กลับสำนักแล้วเริ่มใหม่ได้ทันทีด้วยกุญแจดอกใหม่';

export const backToSchool = (game: Game, player: Player): void => warp(game, player, abreast(game, player, SCHOOL));

export function liveDungeons(game: Game, ms: number): void {
  for (const party of partiesOf(game)) if (party.awaited && !party.run) awaitLeader(game, party, party.awaited);
  gatherParties(game);
  for (const party of partiesOf(game)) if (party.run) follow(game, party, party.run, ms);
  for (const player of game.players.values()) {
    if (isBelow(player.self) && !player.self.dead && !partyOf(game, player)?.run) comeUp(game, player);
    if (player.usedKey && !partiesOf(game).some(({ run }) => run?.party.includes(player.id))) returnKey(game, player);
    showDungeon(game, player);
  }
  closeRooms(game);
}

const isBelow = ({ mapId }: { mapId: string }): boolean => mapId.startsWith(roomsOf());

/** Back to the school: the run has ended with the server. The dead stay until they wake in town. */
function comeUp(game: Game, player: Player): void {
  if (!player.usedKey) tell(game, player, 'เซิร์ฟเวอร์เปิดใหม่ระหว่างรอบ กุญแจกลับไปหาเจ้าของแล้ว');
  backToSchool(game, player);
}

/** The server has closed in the middle of a run: whoever gave the key for it has it back. */
function returnKey(game: Game, player: Player): void {
  tell(game, player, 'เซิร์ฟเวอร์เปิดใหม่ระหว่างรอบ กุญแจของคุณกลับมาแล้ว', 'good');
  give(game, player, [player.usedKey!]);
  player.usedKey = undefined;
}

/** A run that ends has used up its key. Whoever gave it may have left and begun another run, whose key still counts. */
function forgetKey(game: Game, { party: [giver] }: Run): void {
  const player = game.everybody[giver!];
  if (player && !partiesOf(game).some(({ run }) => run?.party[0] === giver)) player.usedKey = undefined;
}

/** Deletes the rooms of finished runs: each run has its own. What friends left lying there is found up in the school. */
function closeRooms(game: Game): void {
  const { places, parties = [], players } = game;
  const used = new Set([
    ...parties.map(({ run }) => run?.mapId),
    ...[...players.values()].map(({ self }) => self.mapId),
  ]);
  const isClosed = (at: { mapId: string }): boolean => isBelow(at) && !used.has(at.mapId);
  for (const [key, place] of places) if (isClosed(place)) places.delete(key);
  for (const pile of pilesOf(game)) if (isClosed(pile)) assign(pile, SCHOOL);
}

function follow(game: Game, party: Party, run: Run, ms: number): void {
  for (const id of party.members) watch(game, party, run, id);
  const left = party.members.filter((id) => !run.fallen.has(id));
  const standing = left.flatMap((id) => game.players.get(id) ?? []);
  if (!left.length || game.time >= run.startedAt + SAMURAI.maxMs) return end(game, party, run, []);
  miss(game, run, left, ms);
  const leader = game.everybody[party.members[0]!]!;
  const keepsWaiting = run.rooms[run.index] === 'fork' && !run.route && isIdle(game, run, leader);
  if (keepsWaiting || missedFor(game, run, leader.id) >= SAKURA_RUN.leadMs) passLead(game, party, run);
  if (isSeen(game, run, standing, ms)) playOn(game, run, standing, ms);
  else postpone([run], ms, RUN_MOMENTS);
  const won = run.boss && !isAlive(run.boss.enemy) && game.time >= run.startedAt + SAKURA_RUN.successAfterMs;
  // Whoever is only away has earned their share as well.
  if (won) end(game, party, run, left);
}

/** Whether a page shows the run to this member. */
function isThere({ players }: Game, id: string): boolean {
  const player = players.get(id);
  return !!player && isAwake(player);
}

/** Counts for how long members are away. Nobody misses them while nobody is there: the run waits for them all. */
function miss(game: Game, run: Run, left: readonly string[], ms: number): void {
  const goesOn = left.some((id) => isThere(game, id));
  if (!goesOn) run.waited += ms;
  for (const id of left) {
    if (isThere(game, id)) run.away.delete(id);
    else if (goesOn) run.away.set(id, (run.away.get(id) ?? 0) + ms);
  }
}

/** For how long a member who has left the city has been missed. Once the run has waited for long, all absence counts. */
function missedFor(game: Game, { away, waited }: Run, id: string): number {
  if (game.players.has(id)) return 0;
  const missed = waited < RULES.awaitedMs ? (away.get(id) ?? 0) : game.time - (game.everybody[id]?.awaySince ?? 0);
  return missed - loadingTime(game, id);
}

/** Whether a page shows the fight; otherwise it waits. The first tick afterwards only corrects the enemies' moments. */
const isSeen = (game: Game, { mapId }: Run, standing: readonly Player[], ms: number): boolean =>
  standing.some(isAwake) && !stoodStill(game, placeOf(game, { mapId, x: 0, y: 0 }), ms);

/** Dead members stay listed, without a share, until they wake; those who leave or are away for long are removed. */
function watch(game: Game, party: Party, run: Run, id: string): void {
  const player = game.everybody[id];
  if (missedFor(game, run, id) >= SAKURA_RUN.disconnectMs) {
    dropOut(game, party, run, id);
    if (player) giveUp(game, player, run);
  } else if (player?.self.dead && !run.fallen.has(id)) {
    run.fallen.add(id);
    carryOut(game, player, run);
    if (party.members[0] === id) passLead(game, party, run);
  } else if (player?.self.mapId !== run.mapId) dropOut(game, party, run, id);
}

/** Brings somebody who was away for too long up to the school, where they read why when they are back. */
function giveUp(game: Game, player: Player, { away }: Run): void {
  const { disconnectMs } = SAKURA_RUN;
  const most = (away.get(player.id) ?? 0) < disconnectMs ? RULES.awaitedMs : disconnectMs;
  tell(game, player, `คุณหายไปเกิน ${most / 60_000} นาที จึงออกจากรอบนั้นแล้วโดยไม่ได้รางวัล`, 'danger');
  if (!player.self.dead) backToSchool(game, player);
}

/** Takes somebody out of a run that goes on without them. */
export function dropOut(game: Game, party: Party, run: Run, id: string): void {
  run.fallen.add(id);
  if (party.members[0] === id) passLead(game, party, run);
  depart(game, party, id);
}

/** Gives the lead to the first of those who are left, if possible to somebody who is there. */
function passLead(game: Game, party: Party, run: Run): void {
  const left = party.members.filter((id) => !run.fallen.has(id));
  const there = left.filter((id) => isThere(game, id));
  const next = there.find((id) => !isIdle(game, run, game.players.get(id)!)) ?? there[0] ?? left[0];
  if (next) party.members = [next, ...party.members.filter((id) => id !== next)];
}

/**
 * Up in the school a party ends when its leader leaves the city. One who was already away as the run ended hands the
 * lead on instead, unless they come back in time.
 */
function awaitLeader(game: Game, party: Party, { leader, since }: NonNullable<Party['awaited']>): void {
  const isGone = (id: string): boolean => !game.players.has(id);
  if (!isGone(leader) && (!isThere(game, leader) || game.time < since + UNNOTICED_MS)) return;
  party.awaited = undefined;
  if (isGone(leader)) party.members = [...party.members].sort((a, b) => Number(isGone(a)) - Number(isGone(b)));
}

/** Brings what a dead player dropped up to the school, as nobody can return to the rooms below. */
function carryOut(game: Game, player: Player, { mapId }: Run): void {
  const { id, self } = player;
  const dropped = pilesOf(game).filter((pile) => pile.mapId === mapId && pile.owner === id);
  for (const pile of dropped) assign(pile, SCHOOL);
  if (dropped.length) tell(game, player, `ของของคุณถูกนำขึ้นไปไว้ที่ ${getMap(SCHOOL.mapId).label}`, 'danger');
  if (self.deathPosition) self.deathPosition = { ...self.deathPosition, ...SCHOOL };
}

function end(game: Game, party: Party, run: Run, won: readonly string[]): void {
  const winners = won.flatMap((id) => game.everybody[id] ?? []);
  party.run = undefined;
  party.members = party.members.filter((id) => !run.fallen.has(id));
  if (!party.members.length) dissolve(game, party);
  const [leader] = party.members;
  party.awaited = leader ? { leader, since: game.time } : undefined;
  if (winners.length) share(game, run, winners);
  forgetKey(game, run);
  for (const id of run.party) {
    const player = game.everybody[id];
    if (player?.self.mapId !== run.mapId) continue;
    if (!player.self.dead) backToSchool(game, player);
    if (!winners.includes(player)) tell(game, player, NO_SHARE, 'danger');
  }
}

/** Shares the spoils out: the winners take turns, in a random order. */
function share(game: Game, run: Run, winners: readonly Player[]): void {
  const hands = shuffled(winners, game.random);
  spoils(game).forEach((unit, i) => {
    const player = hands[i % hands.length]!;
    player.spoils = [...(player.spoils ?? []), unit];
  });
  for (const player of winners) {
    creditQuests(game, player, { did: 'dungeon' });
    if (tookPart(run, player)) rankDeed(game, player, 'dungeon');
    tell(game, player, 'อาคุมะได้พักแล้ว · รับรางวัลที่หน้าปาร์ตี้', 'good');
  }
}

function spoils(game: Game): ItemUnit[] {
  const { pieces, enhanceWard, rareEnhanceStone, enhanceStone, heartChance } = SAKURA_RUN.loot;
  const [least, most] = enhanceStone as [number, number];
  const roll = (count: number): number => Math.floor(game.random() * count);
  const several = (type: string, count: number): string[] => Array<string>(count).fill(type);
  return mintMany(game, [
    ...Array.from({ length: pieces }, () => SAKURA_REWARDS[roll(SAKURA_REWARDS.length)]!),
    ...several('enhanceWard', enhanceWard),
    ...several('rareEnhanceStone', rareEnhanceStone),
    ...several('enhanceStone', least + roll(most - least + 1)),
    ...(game.random() < heartChance ? [SAKURA_HEART] : []),
  ]);
}

import { ARENA_MAP, inFightRing, RING_ROUND } from '../../../shared/districts/canal77.ts';
import { asWritten } from '../../../shared/kit/as-written.ts';
import type { CommandResult } from '../../../shared/types/commands.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import { blowInRing, inReach, load } from './blow.ts';
import { readyToStrike, swing } from './fight.ts';
import { newId, refuse, type Game, type Player } from '../game.ts';
import { abreast } from '../moving/abreast.ts';
import { loadingTime } from '../moving/arrival.ts';
import { headingTo, routeWithin } from '../moving/steps.ts';
import { happen, tell } from '../tell.ts';
import { warp } from '../moving/travel.ts';
import { assign } from '../../../shared/kit/assign.ts';

/** A match in the ring of warehouse 77; there is one at a time. Nobody dies or loses anything in it. */
export interface Match {
  id: string;
  status: 'waiting' | 'countdown' | 'active' | 'finished';
  /** Ids of the fighters, the red corner first. */
  fighters: string[];
  fightAt?: number;
  /** When the match ends, or when its result is no longer shown. */
  until?: number;
  /** Milliseconds that each fighter has been away in total. */
  away: Record<string, number>;
  winner?: string;
  reason?: string;
}

const { countdownMs: COUNTDOWN_MS, lengthMs: ROUND_MS, awayMs: AWAY_MS } = RING_ROUND;
const APPLAUSE_MS = 8000;

const CORNERS = [
  { mapId: ARENA_MAP, x: 7, y: 9.5 },
  { mapId: ARENA_MAP, x: 13, y: 9.5 },
];
const BENCHES = [
  { mapId: ARENA_MAP, x: 9, y: 16 },
  { mapId: ARENA_MAP, x: 11, y: 16 },
];
/** The host, at whom players join. */
export const RING_HOST = 'fight77-sing';

const hasPlace = ({ match }: Game): boolean => !!match && match.status !== 'finished';

/** Whether the fighter's page shows the ring. Otherwise nobody can strike them, and after a while they lose. */
const isThere = (fighter: Player | undefined): fighter is Player => !!fighter && !fighter.self.opening;

export const isFighter = (game: Game, { id }: Player): boolean => hasPlace(game) && game.match!.fighters.includes(id);

/** Fighters may talk to the host from inside the fence. */
export const hearsFighter = (game: Game, player: Player, id: string): boolean =>
  id === RING_HOST && isFighter(game, player);

export function join(game: Game, player: Player): CommandResult | undefined {
  if (isFighter(game, player)) return refuse('คุณมีที่ในลานแล้ว');
  if (hasPlace(game) && game.match!.fighters.length > 1) return refuse('ลานเต็ม รอคู่นี้จบก่อน');
  if (!hasPlace(game)) game.match = { id: newId(game), status: 'waiting', fighters: [], away: {} };
  const match = game.match!;
  const { interaction } = player.self;
  warp(game, player, CORNERS[match.fighters.length]!);
  player.self.interaction = interaction;
  match.fighters.push(player.id);
  faceOff(game, match.fighters);
  if (match.fighters.length > 1) assign(match, { status: 'countdown', fightAt: game.clock() + COUNTDOWN_MS, away: {} });
  return undefined;
}

/** Puts both into their corners, facing each other. */
function faceOff({ everybody, time }: Game, fighters: readonly string[]): void {
  fighters.forEach((id, corner) => {
    const { self } = everybody[id]!;
    const { x, y } = CORNERS[corner]!;
    const facing = headingTo({ x, y }, CORNERS[1 - corner]!);
    assign(self, { x, y, facing, path: [], lastWarp: time });
    self.movement.keys = null;
  });
}

export function surrender(game: Game, player: Player): CommandResult | undefined {
  if (!isFighter(game, player)) return refuse('คุณไม่ได้อยู่ในลาน');
  finish(game, player.id, 'ยอมแพ้');
  return undefined;
}

/** Ends the match: all go to the benches and are healed, also those who are away, who are told when they return. */
function finish(game: Game, loser: string | undefined, reason: string): void {
  const match = game.match!;
  const absent = match.fighters.flatMap((id) => (isThere(game.players.get(id)) ? [] : (game.everybody[id] ?? [])));
  match.fighters.forEach((id, corner) => {
    const fighter = game.everybody[id];
    if (!fighter) return;
    if (match.fighters.length > 1) fighter.self.hp = fighter.self.maxHp;
    if (fighter.self.mapId === ARENA_MAP) warp(game, fighter, abreast(game, fighter, BENCHES[corner]!));
  });
  const winner = loser && match.fighters.find((id) => id !== loser);
  if (winner) match.winner = game.everybody[winner]?.self.name;
  const outcome = winner ? `${asWritten(match.winner)} ชนะ · ${reason}` : reason;
  for (const fighter of absent) tell(game, fighter, outcome);
  if (match.fighters.length < 2) game.match = undefined;
  else assign(match, { status: 'finished', until: game.time + APPLAUSE_MS, reason });
}

export function liveRing(game: Game, ms: number): void {
  endLostMatch(game);
  clearRing(game);
  const { match } = game;
  if (!match) return;
  if (match.status === 'finished') {
    if (game.time >= match.until!) game.match = undefined;
    return;
  }
  for (const id of match.fighters) {
    const fighter = game.players.get(id);
    if (fighter && !inFightRing(fighter.self)) return finish(game, id, 'ออกจากลาน');
    // Nobody strikes at whoever still waits for a rival, so their page may load as long as it needs.
    if (isThere(fighter) || (fighter && match.status === 'waiting')) continue;
    match.away[id] = (match.away[id] ?? 0) + ms;
    if (match.away[id] < AWAY_MS + loadingTime(game, id)) continue;
    // If both are away, as when one line serves both, nobody loses.
    const isBeaten = match.fighters.some((one) => isThere(game.players.get(one)));
    return finish(game, isBeaten ? id : undefined, `หลุดเกมเกิน ${AWAY_MS / 1000} วินาที`);
  }
  if (match.status === 'countdown' && game.time >= match.fightAt!) {
    assign(match, { status: 'active', until: game.time + ROUND_MS, away: {} });
    // The host's counter would cover the fight.
    for (const id of match.fighters) game.everybody[id]!.self.interaction = null;
  }
  if (match.status === 'active' && game.time >= match.until!) finish(game, behind(game, match), 'หมดเวลา');
}

/** Ends a match that a restart has interrupted; nobody loses. */
function endLostMatch(game: Game): void {
  const { match } = game.city;
  if (match && match.status !== 'finished' && !match.id.startsWith(game.run)) {
    game.match = match;
    finish(game, undefined, 'เซิร์ฟเวอร์เปิดใหม่ การต่อสู้ในลานจบโดยไม่มีใครแพ้');
  }
  game.city.match = game.match;
}

/** Lets players out who are inside without a match, as after a restart: the fence has no gate. */
function clearRing(game: Game): void {
  const stranded = [...game.players.values()].filter(({ self }) => inFightRing(self));
  for (const player of stranded) if (!isFighter(game, player)) warp(game, player, abreast(game, player, BENCHES[0]!));
}

/** The fighter with the smaller share of health left; undefined on a draw. */
function behind(game: Game, { fighters }: Match): string | undefined {
  const [red, blue] = fighters.map((id) => {
    const fighter = game.players.get(id);
    return isThere(fighter) ? fighter.self.hp / fighter.self.maxHp : 0;
  }) as [number, number];
  if (red === blue) return undefined;
  return fighters[red < blue ? 0 : 1];
}

/** The player's opponent, once the fight has begun. */
export function rivalOf(game: Game, player: Player): Player | undefined {
  if (game.match?.status !== 'active' || !isFighter(game, player)) return undefined;
  return game.everybody[game.match.fighters.find((id) => id !== player.id)!];
}

/** Strikes the opponent, or walks up to them first. This gives no experience. */
export function spar(game: Game, player: Player, rival: Player): CommandResult | undefined {
  const { self } = player;
  if (!isThere(game.players.get(rival.id))) return refuse('อีกฝ่ายกำลังกลับเข้าลาน รอสักครู่');
  if (!inReach(self, rival.self)) {
    self.path = routeWithin(self, rival.self, Math.max(0.5, self.attackRange - 0.15));
    return undefined;
  }
  const unready = readyToStrike(game, player) ?? load(self);
  if (unready) return unready;
  const weaponType = swing(game, player, rival.self);
  const { damage, critical } = blowInRing(game, player, rival.self);
  rival.self.hp = Math.max(0, rival.self.hp - damage);
  const more = {
    source: 'player',
    actor: player.id,
    target: rival.id,
    targetKind: 'player',
    damage,
    weaponType,
    critical,
  };
  happen(game, 'hit', rival.self, more);
  if (!rival.self.hp) finish(game, rival.id, 'น็อกเอาต์');
  return undefined;
}

/** The match, for everybody in the hall. */
export function matchView(game: Game, mapId: string): StateSnapshot['fight77'] {
  const { match } = game;
  if (mapId !== ARENA_MAP || !match) return undefined;
  const { id, status, fighters, fightAt, winner, reason } = match;
  const rows = fighters.map((fighter) => {
    const { name, hp, maxHp } = game.everybody[fighter]!.self;
    return { id: fighter, name, hp, maxHp, online: isThere(game.players.get(fighter)) };
  });
  return {
    id,
    status,
    fighters: rows,
    ...(fightAt && { fightAt }),
    ...(winner && { winner }),
    ...(reason && { reason }),
  };
}

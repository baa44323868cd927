import type { RoomKind, RunView } from '../../../shared/dungeon/dungeon-view.ts';
import { SAKURA_RUN } from '../../../shared/dungeon/sakura-run.ts';
import { SAKURA_BALANCE, SAKURA_ROOMS, SAMURAI } from '../../../shared/dungeon/samurai-dungeon.ts';
import type { AutoTarget } from '../../../shared/types/snapshot.ts';
import type { Point } from '../../../shared/types/world.ts';
import { distance } from '../../../shared/world/world.ts';
import { isAlive } from '../fighting/fight.ts';
import { type Enemy, type Game, isAwake, newId, type Place, type Player } from '../game.ts';
import { placeOf } from '../places.ts';
import { enemy } from '../fighting/population.ts';
import { shuffled } from '../shuffle.ts';
import { aimed, AKUMA, awaken, type Duelist, fightOn } from './akuma.ts';
import { assign } from '../../../shared/kit/assign.ts';

/** One run of a party: three rooms in random order, then the swordmaster. */
export interface Run {
  id: string;
  mapId: string;
  startedAt: number;
  rooms: readonly RoomKind[];
  /** Number of finished rooms. */
  index: number;
  enteredAt: number;
  /** Waves that have come in this room, and when the next one does; undefined until the room's task allows it. */
  waves: number;
  nextWaveAt?: number;
  /** Milliseconds for which all have stood together. */
  rally: number;
  seals: number[];
  route?: 'left' | 'right';
  boss?: Duelist;
  /** All enemies that have come, and how long each player has stood on an open seal. */
  foes: Enemy[];
  sealing: Map<string, number>;
  /** All players who began the run, and those who have fallen. */
  party: readonly string[];
  fallen: Set<string>;
  /** Milliseconds for which each absent player has been away while others went on. */
  away: Map<string, number>;
  /** Milliseconds for which it has waited in total because nobody was there. */
  waited: number;
}

/** Moments in the record of a run. */
export const RUN_MOMENTS = ['startedAt', 'enteredAt', 'nextWaveAt'];

const { roomMinMs, waves, fork, seals } = SAKURA_RUN;

const COUNTS: Readonly<Record<RoomKind, readonly number[]>> = {
  waves: waves.counts,
  fork: Array<number>(fork.waves).fill(SAKURA_BALANCE.forkCount),
  seals: seals.counts,
};

/** The id of a run's rooms, or its beginning: a run's own id begins with that of the server's start. */
export const roomsOf = (id = ''): string => `sakura-run-${id}`;

export function beginRun(game: Game, party: readonly string[]): Run {
  const id = newId(game);
  const rooms = shuffled(Object.keys(SAKURA_ROOMS) as RoomKind[], game.random);
  const run: Run = {
    id,
    mapId: roomsOf(id),
    startedAt: game.time,
    rooms,
    index: -1,
    enteredAt: 0,
    waves: 0,
    rally: 0,
    seals: [],
    foes: [],
    sealing: new Map(),
    party,
    fallen: new Set(),
    away: new Map(),
    waited: 0,
  };
  enter(game, run);
  return run;
}

/** Brings the party into the next room, or before the swordmaster. */
function enter(game: Game, run: Run): void {
  const index = run.index + 1;
  const room = run.rooms[index];
  const first = room === 'seals' ? game.time : undefined;
  assign(run, {
    index,
    enteredAt: game.time,
    waves: 0,
    nextWaveAt: first,
    rally: 0,
    seals: seals.circles.map(() => 0),
  });
  if (room) return;
  run.boss = awaken(game, placeOf(game, { mapId: run.mapId, x: 0, y: 0 }), run.id);
  run.foes.push(run.boss.enemy);
}

export function chooseRoute(game: Game, run: Run, route: 'left' | 'right'): boolean {
  if (run.rooms[run.index] !== 'fork' || run.route) return false;
  assign(run, { route, nextWaveAt: game.time });
  return true;
}

/** Continues a run for so many milliseconds with the players who are alive. */
export function playOn(game: Game, run: Run, standing: readonly Player[], ms: number): void {
  const room = run.rooms[run.index];
  if (!room) {
    if (isAlive(run.boss!.enemy)) fightOn(game, run.boss!, standing);
    return;
  }
  const place = placeOf(game, { mapId: run.mapId, x: 0, y: 0 });
  if (room === 'waves') rally(game, run, standing, ms);
  if (room === 'seals') seal(run, standing, ms);
  if (run.nextWaveAt !== undefined && game.time >= run.nextWaveAt) sendWave(game, run, place, room);
  const done = taskDone(run, room) && run.waves >= COUNTS[room].length && !place.enemies.some(isAlive);
  if (done && game.time >= run.enteredAt + roomMinMs) enter(game, run);
}

const IDLE_MS = 60_000;

/** Whether nobody has touched this member's page for a minute of this room: the others go on without them. */
export const isIdle = ({ time }: Game, { enteredAt }: Run, { actedAt = 0 }: Player): boolean =>
  time >= Math.max(enteredAt, actedAt) + IDLE_MS;

const inCircle =
  (centre: Point, radius: number) =>
  (player: Player): boolean =>
    distance(player.self, centre) <= radius;

function rally(game: Game, run: Run, standing: readonly Player[], ms: number): void {
  if (run.nextWaveAt !== undefined || run.waves) return;
  const inside = standing.filter(inCircle(waves.circle, waves.radius));
  const gathered = inside.length > 0 && standing.every((one) => inside.includes(one) || isIdle(game, run, one));
  run.rally = gathered ? run.rally + ms : 0;
  if (run.rally >= waves.holdMs) run.nextWaveAt = game.time;
}

function seal(run: Run, standing: readonly Player[], ms: number): void {
  seals.circles.forEach((circle, i) => {
    const holding = run.seals[i]! < seals.holdMs ? standing.filter(isAwake).filter(inCircle(circle, seals.radius)) : [];
    if (holding.length) run.seals[i] = Math.min(seals.holdMs, run.seals[i]! + ms);
    for (const { id } of holding) run.sealing.set(id, (run.sealing.get(id) ?? 0) + ms);
  });
}

/** Whether a player has fought or closed seals: only standing by earns nothing. */
export function tookPart({ foes, sealing }: Run, { id }: Player): boolean {
  const all = foes.flatMap(({ wounds }) => [...wounds]);
  const sum = (rows: typeof all): number => rows.reduce((total, [, damage]) => total + damage, 0);
  const share = sum(all.filter(([by]) => by === id)) / Math.max(1, sum(all));
  return share >= SAKURA_RUN.fairShare || (sealing.get(id) ?? 0) >= seals.holdMs;
}

const taskDone = ({ rally, route, seals: stood }: Run, room: RoomKind): boolean =>
  ({
    waves: () => rally >= waves.holdMs,
    fork: () => !!route,
    seals: () => stood.every((ms) => ms >= seals.holdMs),
  })[room]();

const RONIN = {
  name: 'ลูกศิษย์ไร้สัตย์',
  skinId: '',
  level: 9,
  baseLevel: 9,
  hp: SAKURA_BALANCE.mobHp,
  damage: SAKURA_BALANCE.mobDamage,
  speed: 1,
  chance: 0.04,
  infection: 2,
};

/** All kinds of enemies of a run, for the list of Auto's targets. */
export const RUN_TARGETS: readonly AutoTarget[] = [
  { key: 'walker', boss: false, ...RONIN },
  { key: 'boss', boss: true, ...AKUMA },
].map(({ key, boss, name, skinId, level }) => ({
  key,
  boss,
  name,
  skinId,
  minLevel: level,
  maxLevel: level,
  alive: 0,
}));

/** Distance from the middle at which enemies appear, all around. */
const WALLS = 6.2;

function sendWave(game: Game, run: Run, place: Place, room: RoomKind): void {
  const count = COUNTS[room][run.waves]!;
  run.waves += 1;
  const { everyMs } = SAKURA_RUN[room];
  run.nextWaveAt = run.waves < COUNTS[room].length ? game.time + everyMs : undefined;
  const turn = game.random() * 2 * Math.PI;
  for (let i = 0; i < count; i += 1) {
    const angle = turn + (i / count) * 2 * Math.PI;
    const at = { x: 9 + WALLS * Math.cos(angle), y: 9 + WALLS * Math.sin(angle) };
    const name = run.route && room === 'fork' ? 'โรนินคลั่ง' : RONIN.name;
    const made = enemy(newId(game), { ...RONIN, name }, 'walker', place, at, { dungeonRun: run.id });
    run.foes.push(assign(made, { respawnMs: Infinity, barren: true }));
    place.enemies.push(made);
  }
}

const wholeSeconds = (ms: number): number => ms - (ms % 1000);

export function runView({
  startedAt,
  rooms,
  index,
  rally: gathered,
  seals: stood,
  route,
  boss,
}: Run): Omit<RunView, 'members' | 'leader'> {
  const endsAt = startedAt + SAMURAI.maxMs;
  const room = rooms[index];
  if (!room) {
    const skill = boss && aimed(boss);
    return {
      roomName: 'ห้องผนึกอาคุมะ',
      hint: 'ดูพื้นที่เตือนแล้วก้าวออกให้ทัน ปลดขุนดาบจากคำสัตย์ให้ได้ แล้วรอดจนผนึกคลาย',
      index,
      endsAt,
      phase: 'boss',
      bossKilled: !!boss && !isAlive(boss.enemy),
      ...(skill && { slash: skill }),
    };
  }
  const { name: roomName, hint } = SAKURA_ROOMS[room];
  return {
    roomName,
    hint,
    index,
    endsAt,
    phase: 'room',
    room,
    ...(room === 'waves' && { progress: wholeSeconds(gathered) }),
    ...(room === 'seals' && { seals: stood.map(wholeSeconds) }),
    ...(room === 'fork' && route && { route, risk: true }),
  };
}

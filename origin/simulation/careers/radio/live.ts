import { RADIO_SUPPLIES } from '../../../../shared/careers/radio/missions.ts';
import { type RadioPattern, RADIO_RESCUE } from '../../../../shared/careers/radio-rescue.ts';
import { enemyPacing } from '../../../../shared/enemies/combat-pacing.ts';
import { zombieStats } from '../../../../shared/enemies/zombies.ts';
import { RULES } from '../../../../shared/items/rules.ts';
import type { Point } from '../../../../shared/types/world.ts';
import { distance, nearestOpen, pathfind } from '../../../../shared/world/world.ts';
import { remove, unitOf } from '../../goods/bag.ts';
import { notice } from '../../fighting/enemies.ts';
import { isAlive } from '../../fighting/fight.ts';
import { isAwake, newId, type Enemy, type Game, type Place, type Player } from '../../game.ts';
import { enemy } from '../../fighting/population.ts';
import { postpone } from '../../postpone.ts';
import { follow } from '../../moving/steps.ts';
import { nameOf, tell } from '../../tell.ts';
import { roleOf } from '../career.ts';
import { ordinary } from '../effects.ts';
import { finishRound, settleLostRounds } from './finish.ts';
import { patternOf, stageOf, type Asset, type Member, type Round, type Task } from './record.ts';
import { beginStage, IN_ORDER, note, noteDeed, pointsOf, TENDED_MS } from './stages.ts';
import { creditWork, membersNear, train, type Scene } from './team.ts';
import { assign } from '../../../../shared/kit/assign.ts';

/** Moves the rounds on: work is done, survivors are led, enemies come. */

const THREAT_MS = 5000;
const AT_HAND = 1.4;
const BLOW_MS = 1500;
const WALK = { usual: 1.5, runner: 2.1 };

export function liveRadio(game: Game, ms: number): void {
  settleLostRounds(game);
  for (const place of game.places.values()) {
    const { radio: round } = place;
    if (!round) continue;
    if (isAwaited(game, round)) standStill(place, round, ms);
    else live({ game, place, round, ms });
  }
}

/** Whether the round waits because no member's page is open; it does so only for a while. */
function isAwaited({ players }: Game, { members, waited }: Round): boolean {
  const team = members.flatMap(({ id }) => players.get(id) ?? []);
  return waited < RULES.awaitedMs && !team.some(isAwake);
}

/** Fields with a moment in the records of a round, its members and its enemies. */
const MOMENTS = ['endsAt', 'tendedUntil', 'litAt', 'expiresAt', 'nextAt', 'hitsAt', 'lastAt', 'until', 'leavesAt'];

function standStill({ enemies }: Place, round: Round, ms: number): void {
  const { members, cargo, threats } = round;
  round.waited += ms;
  const sent = enemies.filter(({ body }) => threats.ids.includes(body.id));
  postpone([round, cargo, threats, ...members, ...members.map(({ work }) => work), ...sent], ms, MOMENTS);
}

function live(scene: Scene): void {
  const { game, place, round } = scene;
  for (const member of round.members)
    member.active = place.players.some(({ id, self }) => id === member.id && !self.dead);
  passCargoOn(scene);
  for (const member of round.members) if (member.work) carryOn(scene, member, member.work);
  sendThreats(scene);
  GOES_ON[patternOf(round)]?.(scene);
  if (round.asset && round.asset.hp <= 0) return finishRound(game, place, 'failed', `${round.asset.name}ล้มลงแล้ว`);
  if ((round.cargo?.expiresAt ?? Infinity) <= game.time) return finishRound(game, place, 'failed', 'ส่งของไม่ทันเวลา');
  if (round.endsAt <= game.time) return finishRound(game, place, 'failed', 'หมดเวลาภารกิจ');
  if (round.progress < round.goal) return;
  if (patternOf(round) === 'delivery') round.cargo = undefined;
  round.stage += 1;
  if (stageOf(round)) beginStage(game, place, round);
  else finishRound(game, place, 'complete');
}

/** If the carrier is gone, the cargo passes to the next member. */
function passCargoOn({ game, round }: Scene): void {
  const { cargo, members } = round;
  if (!cargo || members.find(({ id }) => id === cargo.owner)?.active) return;
  const next = members.find(({ active }) => active);
  if (next?.id === cargo.owner) return;
  cargo.owner = next?.id;
  if (next) noteDeed(game, round, next, 'ถือรหัส / สัมภาระแทน');
}

// Work at a point

/** The part of a task that is to be done next. */
export function openTask(round: Round, id: unknown): Task | undefined {
  const open = round.tasks.filter(({ progress, goal }) => progress < goal);
  const task = open.find((row) => row.id === id);
  return IN_ORDER.has(patternOf(round)) && task !== open[0] ? undefined : task;
}

function carryOn({ game, place, round }: Scene, member: Member, work: NonNullable<Member['work']>): void {
  const player = game.players.get(member.id);
  const stays = player && member.active && distance(player.self, work) <= RULES.interactionRange;
  const task = openTask(round, work.task);
  if (!stays || !task || player.self.hp < work.hp) {
    member.work = undefined;
    if (player) tell(game, player, 'งานถูกยกเลิก · ของยังอยู่กับคุณ');
    return;
  }
  if (game.time < work.until) return;
  member.work = undefined;
  const { requiredItem } = stageOf(round);
  if (requiredItem) {
    if (unitOf(player.self, work.itemId)?.type !== requiredItem)
      return tell(game, player, `ขาด${nameOf(requiredItem)}`);
    remove(player.self, [work.itemId!]);
  }
  DONE[patternOf(round)]?.({ game, place, round, ms: 0 }, member, task);
  creditWork(game, member, patternOf(round), task.id);
}

function advance({ game, round }: Scene, member: Member, task: Task, by = 1): void {
  task.progress = Math.min(task.goal, task.progress + by);
  round.progress = Math.min(
    round.goal,
    round.tasks.reduce((sum, { progress }) => sum + progress, 0),
  );
  noteDeed(game, round, member, `· ${stageOf(round).name}`);
}

type Done = (scene: Scene, member: Member, task: Task) => void;

const DONE: Readonly<Partial<Record<RadioPattern, Done>>> = {
  collect(scene, member, task) {
    const { round } = scene;
    if (stageOf(round).cargo) round.cargo ??= { owner: member.id };
    advance(scene, member, task);
  },
  repair: advance,
  /** A medic treats two wounds at once, everybody else one. */
  medicine(scene, member, task) {
    advance(scene, member, task, roleOf(scene.game.players.get(member.id)!) === 'medic' ? 2 : 1);
  },
  supply(scene, member, task) {
    scene.round.shield = Math.min(RADIO_SUPPLIES.most, scene.round.shield + RADIO_SUPPLIES.shield);
    advance(scene, member, task);
  },
  signal(scene, member, task) {
    scene.round.litAt ??= scene.game.time;
    advance(scene, member, task);
  },
  patrol: advance,
  delivery: advance,
  defend({ game, round }, member) {
    round.tendedUntil = game.time + TENDED_MS;
    noteDeed(game, round, member, `ตรวจ${round.asset!.name}`);
  },
};

// What happens without a button being pressed

/** The enemies of the stage that nobody has killed or interrupted yet. */
export const targetsOf = ({ enemies }: Place, { threats }: Round): Enemy[] =>
  enemies.filter((foe) => threats.ids.includes(foe.body.id) && isAlive(foe) && !foe.body.tacticalStaggerUntil);

const GOES_ON: Readonly<Partial<Record<RadioPattern, (scene: Scene) => void>>> = {
  signal({ game, round }) {
    const { windowMs } = stageOf(round);
    if (!windowMs || round.litAt === undefined || game.time - round.litAt <= windowMs) return;
    for (const task of round.tasks) task.progress = 0;
    assign(round, { progress: 0, litAt: undefined });
    note(game, round, 'สัญญาณดับก่อนครบทุกจุด เริ่มใหม่จากจุดแรก');
  },
  escort: lead,
  defend(scene) {
    const { game, round, ms } = scene;
    if (round.tendedUntil <= game.time || !membersNear(scene, round.asset!).length) return;
    round.progress = Math.min(round.goal, round.progress + ms / 1000);
    round.tasks[0]!.progress = round.progress;
  },
  disrupt({ game, place, round }) {
    round.progress = round.threats.ids.length - targetsOf(place, round).length;
    const task = round.tasks[0]!;
    task.progress = round.progress;
    for (const member of round.members) if (member.fought === task.id) train(game, member, 'disrupt', task.id);
  },
};

/** How long a guide may stand still and still count as leading: survivors walk more slowly than players. */
const PAUSE_MS = 10_000;

const isUnderWay = ({ time }: Game, { self, exertedAt }: Player): boolean =>
  !!self.walking || time - exertedAt < PAUSE_MS;

/** Moves the survivor on while a member who walks along is near. */
function lead(scene: Scene): void {
  const { game, round, ms } = scene;
  const asset = round.asset!;
  const guides = membersNear(scene, asset, 3).filter(({ id }) => isUnderWay(game, game.players.get(id)!));
  if (!guides.length) return;
  const to = pointsOf(round)[asset.leg]!;
  if (!asset.route.length) asset.route = pathfind(asset, to, { smooth: true });
  const runner = guides.some(({ id }) => roleOf(game.players.get(id)!) === 'runner');
  asset.route = follow(asset, asset.route, ((runner ? WALK.runner : WALK.usual) * ms) / 1000);
  if (distance(asset, to) > 0.5) return;
  asset.leg += 1;
  asset.route = [];
  round.progress += 1;
  // A member who only stands beside the way gets no credit.
  for (const member of membersNear(scene, asset).filter(({ id }) => isUnderWay(game, game.players.get(id)!)))
    creditWork(game, member, 'escort', `${round.id}-leg-${round.stage}-${asset.leg}`);
  note(game, round, `${asset.name}ถึงจุดที่ ${round.progress}`);
}

// Enemies

function sendThreats(scene: Scene): void {
  const { game, place, round } = scene;
  const { threats, tier } = round;
  // No enemies come, and none strike, where no player is.
  if (!place.players.length) return;
  if (threats.left > 0 && game.time >= threats.nextAt) {
    const foe = threat(game, place, round, round.asset ?? pointsOf(round)[0]!);
    place.enemies.push(foe);
    threats.ids.push(foe.body.id);
    threats.left -= 1;
    threats.nextAt = game.time + THREAT_MS / tier.pressure;
  }
  if (round.asset) assail(scene, round.asset);
}

/** Spawns one of the map's ordinary enemies, a little way off. */
function threat(game: Game, place: Place, round: Round, at: Point): Enemy {
  const { kind, level } = place.enemies.find(ordinary)?.body ?? { kind: 'walker', level: round.mission.minLevel };
  const angle = 2 * Math.PI * game.random();
  const from = { x: at.x + 6 * Math.cos(angle), y: at.y + 6 * Math.sin(angle) };
  const marks = { radioRescueRun: round.id };
  const numbers = zombieStats(kind, level);
  const hp = Math.round((numbers.hp / enemyPacing({ kind }).hp) * enemyPacing(marks).hp);
  const spot = nearestOpen({ mapId: place.mapId, ...from }) ?? at;
  const made = enemy(newId(game), { ...numbers, hp }, kind, place, spot, marks);
  return assign(made, { respawnMs: Infinity, leavesAt: round.endsAt, barren: true });
}

/** Enemies that see no player attack what is protected. */
function assail({ game, place, round }: Scene, asset: Asset): void {
  const { threats } = round;
  const foes = place.enemies.filter((foe) => threats.ids.includes(foe.body.id) && isAlive(foe));
  for (const foe of foes) if ((foe.body.zombieMemory?.id ?? asset.id) === asset.id) notice(foe, asset, game.time);
  const striking = foes.filter(({ body }) => body.zombieMemory?.id === asset.id && distance(body, asset) <= AT_HAND);
  if (!striking.length || game.time < threats.hitsAt) return;
  threats.hitsAt = game.time + BLOW_MS;
  const blow = striking.reduce((sum, { kind }) => sum + kind.damage, 0);
  const taken = Math.min(round.shield, blow);
  round.shield -= taken;
  asset.hp = Math.max(0, asset.hp - (blow - taken));
}

/** Duration of a piece of work: first for the role that is good at it, then for the others. */
const WORK_MS: Readonly<Partial<Record<RadioPattern, number>>> = { repair: RADIO_RESCUE.repairWorkMs };
const HANDY: Readonly<Partial<Record<RadioPattern, string>>> = {
  collect: 'scavenger',
  repair: 'engineer',
  supply: 'scavenger',
  signal: 'runner',
};
const HANDY_SHARE = 0.7;

export function workMs(pattern: RadioPattern, role: string): number {
  const usual = WORK_MS[pattern] ?? RADIO_RESCUE.workMs;
  return Math.round(usual * (HANDY[pattern] === role ? HANDY_SHARE : 1));
}

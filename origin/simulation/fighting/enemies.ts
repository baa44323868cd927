import {
  bossSpecialContains,
  makeBossSpecial,
  type SpecialAction,
} from '../../../shared/enemies/expansion-boss-specials.ts';
import { enemyAttackTiming } from '../../../shared/enemies/enemy-attack-timing.ts';
import {
  ordinaryZombie,
  ordinaryZombieSpeed,
  restoreZombieMemory,
  ZOMBIE_PERCEPTION_MS,
  ZOMBIE_SIGHT_TILES,
} from '../../../shared/enemies/zombie-behavior.ts';
import type { BossSpecial } from '../../../shared/types/enemies.ts';
import type { ActorAction } from '../../../shared/types/actors.ts';
import type { Point } from '../../../shared/types/world.ts';
import { GUARD_COMBAT } from '../../../shared/town/khlongtoei-camp.ts';
import { instanceKey, selectedChannel } from '../../../shared/world/channels.ts';
import { worldCycle } from '../../../shared/world/day-night.ts';
import { blocked, distance, pathfind } from '../../../shared/world/world.ts';
import { enemyPace } from '../careers/effects.ts';
import { dodged } from '../careers/guard.ts';
import { isAwake, livelyPlaces, stoodStill, type Enemy, type Game, type Place, type Player } from '../game.ts';
import { canBeHurt, dodgeSkill, hit, hurt } from './harm.ts';
import { closedToEnemies, follow, headingTo, inSight, turn } from '../moving/steps.ts';
import { postpone } from '../postpone.ts';
import { choosePrey, type Prey } from './prey.ts';
import { assign } from '../../../shared/kit/assign.ts';

/** Cosine of half the angle that a strike covers; pages draw the same cone. */
const CONE = 0.45;
/** Whoever stands so near, in tiles, is struck on every side. */
const TOUCHING = 0.2;
const ROAM = 3.5;
/** Tiles that an enemy keeps from others between two blows. */
const ROOM = 0.5;
/** Where several head for: so many tiles from their prey, each at another angle around it. */
const BESIDE = { tiles: 0.85, angles: [-0.7, 0.7, 0, -0.35, 0.35] };
const REROUTE_MS = 800;
const SEARCHES_PER_TICK = 3;
/** Tiles from its home within which a field boss attacks anybody, and those who have hurt it. */
const BOSS_GROUND = { own: 5, hunting: 12 };
/** By day no more ordinary zombies than this hunt a player up to this level, unless they are struck or come near. */
const NEWCOMERS = { level: 3, hunters: 2, near: 2 };
/** How long an enemy waits for a player whose page is gone, unless it sees somebody else. */
const AWAITED_MS = 60_000;
/** How long an enemy takes to give up and walk home. */
const HOMEWARD_MS = 30_000;

export function liveEnemies(game: Game, ms: number): void {
  const sight = worldCycle(game.time).zombieSight;
  for (const place of livelyPlaces(game)) {
    place.enemies = place.enemies.filter(
      ({ returnsAt, leavesAt = Infinity }) => returnsAt < Infinity && leavesAt > game.time,
    );
    const stood = stoodStill(game, place, ms);
    if (stood) for (const enemy of place.enemies) goOn(game, place, enemy, stood);
    place.livedAt = game.time;
    const searches = { left: SEARCHES_PER_TICK };
    for (const enemy of place.enemies) live({ game, place, ms, sight, searches }, enemy);
  }
}

/**
 * Moves an enemy's moments on by the time for which nobody watched, so that a blow on its way isn't overdue. After a
 * longer time it is at home, unless whom it hunts is still there.
 */
function goOn(game: Game, place: Place, enemy: Enemy, ms: number): void {
  const { body, home } = enemy;
  if (ms > HOMEWARD_MS && !hasPreyHere(game, place, enemy)) {
    assign(body, { ...home, action: null, walking: false });
    enemy.route = [];
    forget(enemy);
  }
  postpone([enemy, enemy.distraction, body.action, body.zombieMemory, ...(body.roleEffects ?? [])], ms);
}

/** Whether what the enemy hunts has been in this place ever since it stood still. Only players come and go. */
function hasPreyHere({ everybody }: Game, place: Place, { body: { zombieMemory: prey } }: Enemy): boolean {
  const player = prey && everybody[prey.id];
  if (!player) return !!prey;
  const { self, channelChangedAt } = player;
  const cameAt = Math.max(self.lastWarp ?? 0, place.channel && channelChangedAt);
  return instanceKey(self) === place.key && cameAt <= place.livedAt!;
}

interface Moment {
  game: Game;
  place: Place;
  ms: number;
  /** Tiles that ordinary zombies see at this hour. */
  sight: number;
  /** Searches for a way around walls that this tick still allows, as they are costly. */
  searches: { left: number };
}

function live(moment: Moment, enemy: Enemy): void {
  const { game, place } = moment;
  if (enemy.returnsAt) {
    if (game.time >= enemy.returnsAt) comeBack(enemy);
    return;
  }
  holdBack(moment, enemy);
  carryOn(moment, enemy);
  const { action } = enemy.body;
  if (action && game.time < action.until!) return resolve(game, place, enemy, action);
  if (action) {
    resolve(game, place, enemy, action);
    enemy.body.action = null;
  }
  if (game.time >= enemy.looksAt) look(moment, enemy);
  const prey = preyOf(place, enemy)?.self;
  const target = prey ?? guardBy(place, enemy);
  const stepsAside = prey && game.time < enemy.strikesAt && isCrowded(place, enemy);
  if (target && !stepsAside && attack(moment, enemy, target)) return;
  walk(moment, enemy);
}

function comeBack(enemy: Enemy): void {
  const { body, home } = enemy;
  assign(body, { ...home, hp: body.maxHp, action: null, walking: false });
  assign(enemy, { returnsAt: 0, route: [] });
  enemy.wounds.clear();
  forget(enemy);
}

/** Makes an enemy hunt somebody or something. */
export function notice({ body }: Enemy, { id, x, y }: Prey, now: number): void {
  const { mapId } = body;
  body.zombieMemory = { mapId, channel: selectedChannel(body), id, x, y, seenAt: now };
}

export const forget = ({ body }: Enemy): void => void delete body.zombieMemory;

/** Lures an enemy to something for a while; without a lure it forgets whom it hunted. */
export function distract(enemy: Enemy, until: number, lure?: Prey): void {
  enemy.distraction = { until, lure };
  enemy.looksAt = 0;
  if (!lure) forget(enemy);
}

/** Looks for prey; one that has been out of sight for long is forgotten. */
function look(moment: Moment, enemy: Enemy): void {
  const { game } = moment;
  enemy.looksAt = game.time + ZOMBIE_PERCEPTION_MS;
  if (enemy.distraction && enemy.distraction.until <= game.time) enemy.distraction = undefined;
  const prey = preyInSight(moment, enemy);
  if (prey) notice(enemy, prey, game.time);
  else if (!awaits(game, enemy)) restoreZombieMemory(enemy.body, game.time);
}

function preyInSight(moment: Moment, enemy: Enemy): Prey | undefined {
  const { place, sight } = moment;
  const { body } = enemy;
  const senses = {
    x: body.x,
    y: body.y,
    range: ordinaryZombie(body) ? sight : ZOMBIE_SIGHT_TILES,
    sees: (at: Point) => inSight(place.mapId, body, at),
    distraction: enemy.distraction,
  };
  const isPrey = (player: Player): boolean =>
    canBeHurt(player) && minds(enemy, player) && !spares(moment, enemy, player);
  const people = place.players.filter(isPrey).map(({ self }) => self);
  return choosePrey(senses, people);
}

const minds = ({ body, home, wounds }: Enemy, { id, self }: Player): boolean =>
  !body.bossId || distance(home, self) <= (wounds.has(id) ? BOSS_GROUND.hunting : BOSS_GROUND.own);

/** Whether it leaves a newcomer to those who hunt them already. */
function spares({ game, place }: Moment, enemy: Enemy, { id, self }: Player): boolean {
  const { body, wounds } = enemy;
  if (self.level > NEWCOMERS.level || !ordinaryZombie(body) || body.radioRescueRun) return false;
  if (wounds.has(id) || distance(body, self) <= NEWCOMERS.near || worldCycle(game.time).night) return false;
  const hunters = place.enemies.filter((one) => one.body.zombieMemory?.id === id && ordinaryZombie(one.body));
  return hunters.length >= NEWCOMERS.hunters && !hunters.includes(enemy);
}

/** The player that the enemy hunts, while they are in sight. */
function preyOf({ players }: Place, { body: { zombieMemory: prey } }: Enemy): Player | undefined {
  const player = prey && !prey.unseenSince ? players.find(({ id }) => id === prey.id) : undefined;
  return player && canBeHurt(player) ? player : undefined;
}

/** Whether the enemy waits for its prey, whose page is gone or still opening. */
function awaits({ everybody, time }: Game, { body: { mapId, zombieMemory: prey } }: Enemy): boolean {
  const self = prey && everybody[prey.id]?.self;
  return !!self?.opening && self.mapId === mapId && time - prey!.seenAt < AWAITED_MS;
}

/**
 * The guard to strike, for enemies that hunt nobody. Those with longer arms leave alone whoever can't strike back, or
 * they would stand there for ever. Bosses and guards ignore each other.
 */
function guardBy({ guards }: Place, { body }: Enemy): Point | undefined {
  const reach = Math.min(enemyAttackTiming(body).range, GUARD_COMBAT.range);
  return body.bossId ? undefined : guards.find((guard) => distance(guard, body) <= reach);
}

/**
 * Sets a blow aside while the page of the player at whom it is aimed is gone: nobody escapes it by loading anew. A
 * skill strikes whoever stands there, so it goes on if the enemy sees somebody else.
 */
function holdBack(moment: Moment, enemy: Enemy): void {
  const { game } = moment;
  const { body, strikesAt } = enemy;
  const id = body.zombieMemory?.id;
  if (!id || enemy.held?.id === id || !awaits(game, enemy)) return;
  const action = body.action && !hasStruck(body.action) ? body.action : undefined;
  if (action && isSkill(action) && preyInSight(moment, enemy)) return;
  enemy.held = { id, heldSince: game.everybody[id]!.awaySince ?? game.time, strikesAt, action };
  if (action) body.action = null;
}

/** Whether it strikes an area of the floor, not only the player at whom it is aimed. */
const isSkill = ({ special, type }: ActorAction): boolean => !!special || type === 'sakuraSkill';

const hasStruck = ({ resolved, special }: ActorAction): boolean =>
  !!resolved || !!(special as SpecialAction | undefined)?.resolvedPulses.length;

/** Goes on with a blow that was set aside, unless the enemy has turned to somebody else meanwhile. */
function carryOn({ game: { time }, place: { players }, ms }: Moment, enemy: Enemy): void {
  const { held, body } = enemy;
  if (!held || !players.some((player) => player.id === held.id && isAwake(player))) return;
  enemy.held = undefined;
  const { id, heldSince, strikesAt, action } = held;
  if (body.zombieMemory?.id === id && !body.action) {
    const away = time - ms - heldSince;
    enemy.strikesAt = strikesAt + away;
    postpone([action], away);
    body.action = action ?? null;
  } else if (action && isSkill(action)) enemy.specialAt = time;
}

function attack({ game, place }: Moment, enemy: Enemy, target: Point): boolean {
  const { body, special } = enemy;
  const away = distance(body, target);
  if (special && game.time >= enemy.specialAt && away <= special.range) {
    beginSpecial(game, place, enemy, special, target);
    return true;
  }
  const { range, windup, recovery, cooldown } = enemyAttackTiming(body);
  body.attackRange = range;
  if (away > range) return false;
  body.walking = false;
  body.facing = headingTo(body, target);
  if (game.time < enemy.strikesAt) return true;
  const strikeAt = game.time + windup;
  enemy.strikesAt = game.time + cooldown;
  body.action = { type: 'attack', at: game.time, strikeAt, until: strikeAt + recovery, range, facing: body.facing };
  return true;
}

function beginSpecial(game: Game, place: Place, enemy: Enemy, special: BossSpecial, target: Point): void {
  const { body } = enemy;
  const { windup, recovery, cooldown, range, pulseOffsets } = special;
  const strikeAt = game.time + windup;
  const until = strikeAt + (pulseOffsets?.at(-1) ?? 0) + recovery;
  enemy.specialAt = game.time + cooldown;
  body.walking = false;
  body.facing = headingTo(body, target);
  body.action = {
    type: 'attack',
    at: game.time,
    strikeAt,
    until,
    range,
    special: makeBossSpecial(special, body, target),
  };
  const isThreatened = ({ self }: Player): boolean =>
    (pulseOffsets ?? [0]).some((_, pulse) => bossSpecialContains(body.action, self, pulse));
  enemy.threatened = new Set(place.players.filter(isThreatened).map(({ id }) => id));
}

/** Lets the blow fall when its time has come; it misses players who have stepped aside. */
function resolve(game: Game, place: Place, enemy: Enemy, action: ActorAction): void {
  if (action.special) return resolveSpecial(game, place, enemy, action);
  // The swordmaster's skills are struck by his run.
  if (isSkill(action) || action.resolved || game.time < action.strikeAt!) return;
  action.resolved = true;
  const prey = place.players.find(({ id }) => id === enemy.body.zombieMemory?.id);
  const { id } = enemy.body;
  const open = prey && canBeHurt(prey);
  if (open && inCone(enemy, prey.self, action)) return hit(game, prey, enemy, `${id}:${action.at}`);
  const guard = !open && place.guards.find((one) => inCone(enemy, one, action));
  if (guard) return void (guard.hp = Math.max(0, guard.hp! - enemy.kind.damage));
  action.missed = true;
  if (open) dodged(game, prey, enemy.kind.damage, id);
}

function inCone({ body }: Enemy, at: Point, { range = 1.3, facing = 0 }: ActorAction): boolean {
  const away = distance(body, at);
  return away <= range && (away < TOUCHING || Math.cos(headingTo(body, at) - facing) >= CONE);
}

function resolveSpecial(game: Game, place: Place, enemy: Enemy, action: ActorAction): void {
  const { body, special } = enemy;
  const { resolvedPulses, landing, route } = action.special as SpecialAction;
  const pulses = special!.pulseOffsets ?? [0];
  for (const [pulse, offset] of pulses.entries()) {
    if (resolvedPulses.includes(pulse) || game.time < action.strikeAt! + offset) continue;
    resolvedPulses.push(pulse);
    const end = special!.shape === 'landing' ? landing : route?.at(-1);
    if (end && !blocked(end.x, end.y, place.mapId)) assign(body, { x: end.x, y: end.y });
    for (const player of [...place.players]) {
      if (!canBeHurt(player) || !bossSpecialContains(action, player.self, pulse)) continue;
      enemy.threatened?.delete(player.id);
      const skill = body.bossId;
      const more = { attackId: `${body.id}:${action.at}:${pulse}`, skill };
      const isHurt = hurt(game, player, enemy, special!.damage, more);
      if (isHurt && !player.self.dead) afflict(game, player, special!);
    }
    if (resolvedPulses.length === pulses.length) dodgeSkill(game, place.players, enemy, special!.damage);
  }
}

/** Puts the lasting effect of a boss skill on the player. */
function afflict(game: Game, { self }: Player, { debuff }: BossSpecial): void {
  if (!debuff) return;
  const { kind, name } = debuff;
  const lasts = 'ticks' in debuff ? debuff.ticks * debuff.interval : debuff.duration;
  const wounds = 'ticks' in debuff && { damage: debuff.damage, interval: debuff.interval, remaining: debuff.ticks };
  const weakness = 'amount' in debuff && { amount: -debuff.amount };
  const effect = {
    source: 'expansionBossSpecial',
    kind,
    name,
    mapId: self.mapId,
    duration: lasts,
    until: game.time + lasts,
  };
  self.buffs = [...self.buffs.filter((other) => other.kind !== kind), { ...effect, ...wounds, ...weakness }];
}

/** Whether another one stands in the same spot. Bosses give way to nobody. */
const isCrowded = ({ enemies }: Place, { body }: Enemy): boolean =>
  !body.bossId &&
  enemies.some((one) => one.body !== body && !one.returnsAt && !one.body.walking && distance(one.body, body) < ROOM);

/** Those who hunt together come from the left and the right: they would end in one spot, and look like one. */
function spotBeside({ mapId, enemies }: Place, enemy: Enemy, { id, self }: Player): Point {
  const hunters = enemies.filter(({ body }) => body.zombieMemory?.id === id);
  if (hunters.length < 2) return self;
  const { tiles, angles } = BESIDE;
  const angle = headingTo(self, enemy.body) + angles[hunters.indexOf(enemy) % angles.length]!;
  const spot = { x: self.x + tiles * Math.cos(angle), y: self.y + tiles * Math.sin(angle) };
  const isOpen = !closedToEnemies(mapId)(spot.x, spot.y) && [enemy.body, self].every((at) => inSight(mapId, spot, at));
  return isOpen ? spot : self;
}

/** Walks after the prey, to where it was last seen, or about the enemy's home. */
function walk(moment: Moment, enemy: Enemy): void {
  const { game, place, ms } = moment;
  const { body } = enemy;
  if (awaits(game, enemy)) return void (body.walking = false);
  const hunts = preyOf(place, enemy);
  const goal = hunts?.self ?? body.zombieMemory;
  if (goal) head(moment, enemy, hunts ? spotBeside(place, enemy, hunts) : goal);
  else if (!enemy.route.length && game.time >= enemy.routedAt) roam(game, enemy);
  const speed = (goal ? huntingSpeed(enemy) : enemy.kind.speed) * enemyPace(enemy, game.time);
  const from = { x: body.x, y: body.y };
  const stopsAt = hunts ? Math.max(0, distance(body, hunts.self) - 0.6) : Infinity;
  if (enemy.route.length)
    enemy.route = follow(body, enemy.route, Math.min(stopsAt, (speed * ms) / 1000), closedToEnemies(place.mapId));
  body.speed = speed;
  turn(body, from);
}

const huntingSpeed = ({ body, kind }: Enemy): number =>
  body.bossId || body.kind === 'boss' || body.miniBoss ? Math.max(kind.speed, 1) * 1.4 : ordinaryZombieSpeed(body);

function head({ game, place, searches }: Moment, enemy: Enemy, goal: Point): void {
  const { body } = enemy;
  if (inSight(place.mapId, body, goal)) {
    enemy.route = [{ x: goal.x, y: goal.y }];
  } else if (game.time >= enemy.routedAt && searches.left > 0) {
    searches.left -= 1;
    enemy.routedAt = game.time + REROUTE_MS;
    enemy.route = pathfind(body, goal, { smooth: true });
  }
}

function roam(game: Game, enemy: Enemy): void {
  const { body, home } = enemy;
  const angle = game.random() * 2 * Math.PI;
  const far = ROAM * Math.sqrt(game.random());
  const goal = { x: home.x + far * Math.cos(angle), y: home.y + far * Math.sin(angle) };
  enemy.routedAt = game.time + 2000 + 6000 * game.random();
  if (inSight(body.mapId, body, goal)) enemy.route = [goal];
  else if (distance(body, home) > ROAM) enemy.route = pathfind(body, home, { smooth: true });
}

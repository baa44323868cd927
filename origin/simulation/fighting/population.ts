/*
 * Turns the spawn tables into the living enemies of one map and channel. Ordinary enemies, field
 * bosses and turned players all go through `enemy`, which finds open ground and sets every timer
 * to 0; the latter two then override some of its fields. When bosses return and who has turned is
 * kept in `game.city`, so that it outlasts the enemies built here.
 */
import { BOSSES, BOSS_SPAWNS } from '../../../shared/enemies/bosses.ts';
import { zombieStats } from '../../../shared/enemies/zombies.ts';
import { GUARD_COMBAT } from '../../../shared/town/khlongtoei-camp.ts';
import type { EnemyCombat, EnemyKind } from '../../../shared/types/enemies.ts';
import type { Point, SpawnSlot } from '../../../shared/types/world.ts';
import { LIVE_SPAWNS, OBJECTS, SPAWNS, nearestOpen } from '../../../shared/world/world.ts';
import { RULES } from '../../../shared/items/rules.ts';
import type { Enemy, Foe, Game, Place, Turned } from '../game.ts';

type Slot = SpawnSlot & { id: string };

/** An enemy's id comes from its place in the table, which therefore must never change. */
const SLOTS: readonly Slot[] = LIVE_SPAWNS.map((slot) => ({ ...slot, id: `z${SPAWNS.indexOf(slot)}` }));

type Standing = Pick<Place, 'mapId' | 'channel'>;

/** All enemies of a map: those of its slots, and its bosses. */
export function enemiesOf(game: Game, mapId: string, channel: number): Enemy[] {
  const place = { mapId, channel };
  const ordinary = SLOTS.filter((slot) => slot.mapId === mapId).map((slot) =>
    enemy(slot.id, zombieStats(slot.kind, slot.level), slot.kind, place, slot),
  );
  const bosses = BOSS_SPAWNS.filter((slot) => slot.mapId === mapId).map((slot) => fieldBoss(game, slot, place));
  // An entry without a channel belongs to channel 0.
  const turned = turnedOf(game).filter((one) => one.mapId === mapId && (one.channel ?? 0) === channel);
  return [...ordinary, ...bosses, ...turned.map((one) => monster(one, place))];
}

export function enemy(
  id: string,
  numbers: EnemyKind & { level: number },
  kind: string,
  { mapId, channel }: Standing,
  at: Point,
  marks: Partial<Foe> = {},
): Enemy {
  const { name, skinId, level, hp, combat } = numbers;
  // The open spot also becomes the enemy's home. If there is none, it stands where the table says.
  const { x, y } = nearestOpen({ mapId, x: at.x, y: at.y }) ?? at;
  // Channel 0 is left out of the body, so readers must take a missing channel as 0. The marks come
  // last and win: a boss's own `combat` replaces the one from the numbers.
  const body: Foe = {
    id,
    kind,
    name,
    skinId,
    level,
    hp,
    maxHp: hp,
    mapId,
    ...(channel && { channel }),
    x,
    y,
    facing: Math.PI / 4,
    walking: false,
    speed: numbers.speed,
    renderScale: numbers.renderScale ?? combat?.renderScale,
    ...(combat && { combat, miniBoss: combat.miniBoss }),
    ...marks,
  };
  return {
    body,
    kind: numbers,
    home: { x, y },
    respawnMs: RULES.zombieRespawnDelay,
    returnsAt: 0,
    looksAt: 0,
    route: [],
    routedAt: 0,
    strikesAt: 0,
    specialAt: 0,
    wounds: new Map(),
  };
}

function fieldBoss(game: Game, slot: (typeof BOSS_SPAWNS)[number], place: Standing): Enemy {
  const { bossId, kind, level } = slot;
  const boss = BOSSES[bossId]!;
  const { respawnMs, specialSkill: special } = boss;
  // The boss table gives health and looks, but these two come from an ordinary enemy of the same
  // kind and level.
  const { chance, infection } = zombieStats(kind, level);
  const numbers = { ...boss, chance, infection, baseLevel: level, speed: boss.speed ?? RULES.bossSpeed };
  const marks = { bossId, combat: boss.combat as EnemyCombat | undefined };
  const made = { ...enemy(bossId, numbers, kind, place, slot, marks), respawnMs, special };
  // A boss that was beaten before its map was built again keeps its saved time of return;
  // otherwise this is 0.
  return { ...made, returnsAt: bossReturns(game)[bossKey(made)] ?? 0 };
}

/** When defeated bosses return; saved, so that a restart doesn't bring them back early. */
export const bossReturns = (game: Game): Record<string, number> => (game.city.bossReturns ??= {});

/**
 * Each channel has its own entry: `sewerBoss` in channel 0 gives `sewerBoss/0`.
 */
export const bossKey = ({ body }: Enemy): string => `${body.id}/${body.channel ?? 0}`;

/**
 * Callers get the city's own list, not a copy, so whatever they add to it stays there.
 */
export const turnedOf = (game: Game): Turned[] => (game.city.turned ??= []);

const MONSTER = { hp: 320, damage: 14, perLevel: 0.25 };

/** The monster that an infected player has become. It doesn't return once killed. */
export function monster(turned: Turned, place: Standing): Enemy {
  const { id, name, level } = turned;
  // Level 1 gives 320 health and 14 damage; level 5 gives a factor of 2, thus 640 and 28.
  const growth = 1 + MONSTER.perLevel * (level - 1);
  const numbers = {
    name,
    skinId: '',
    level,
    baseLevel: level,
    hp: Math.round(MONSTER.hp * growth),
    damage: Math.round(MONSTER.damage * growth),
    speed: RULES.bossSpeed,
    chance: 0.2,
    infection: 2,
  };
  // The undefined `skinId` is there on purpose: it overrides the empty one in the numbers.
  const marks = { skinId: undefined, playerTransformation: true };
  return { ...enemy(id, numbers, 'boss', place, turned, marks), respawnMs: Infinity, leavesAt: turned.until, turned };
}

/** The guards of a map. */
export const guardsOf = (mapId: string): Place['guards'] =>
  OBJECTS.filter(
    (object) => object.mapId === mapId && (object.kind === 'camp-guard' || object.portDefender || object.npcDefender),
  ).map(({ id, x, y, facing = 0 }) => ({ id, mapId, x, y, facing, hp: GUARD_COMBAT.maxHp, maxHp: GUARD_COMBAT.maxHp }));

import { RULES, ITEMS } from '../../../shared/items/rules.ts';
import { assign } from '../../../shared/kit/assign.ts';
import { own } from '../../../shared/kit/own.ts';
import type { ItemUnit } from '../../../shared/types/item.ts';
import type { Position } from '../../../shared/types/world.ts';
import { areaAt, getMap, SAFE_SPAWN, zoneAt } from '../../../shared/world/world.ts';
import { remove, wear } from '../goods/bag.ts';
import { newId, type Game, type Player, type Turned } from '../game.ts';
import { drop } from '../goods/piles.ts';
import { placeOf } from '../places.ts';
import { monster, turnedOf } from './population.ts';
import { abreast } from '../moving/abreast.ts';
import { isBeyondBlockade, mayPassBlockade } from '../moving/road.ts';
import { happen, tell } from '../tell.ts';
import { warp } from '../moving/travel.ts';

interface Lost {
  items: ItemUnit[];
  coins: number;
}

/** Takes what a death costs: the carried gold and some worn gear. Things in the bag are kept. */
function lose(game: Game, { self }: Player): Lost {
  const { coins, inventory, equipment } = self;
  self.coins = 0;
  const worn = Object.values(equipment);
  const loose = inventory.filter(
    (unit) => worn.includes(unit.id) && !unit.bound && !unit.boundTo && !unit.soulbound && !unit.questOwner,
  );
  const ordinary = inventory.filter(({ type }) => own(ITEMS, type)?.kind !== 'quest');
  const count = ordinary.length <= RULES.poor ? 0 : loose.length > RULES.manyWorn ? 2 : 1;
  const items: ItemUnit[] = [];
  while (items.length < count && loose.length) items.push(...loose.splice(Math.floor(game.random() * loose.length), 1));
  return { items, coins };
}

function fallDown(game: Game, player: Player, transformed: boolean): Lost {
  const { self } = player;
  const { mapId, x, y, channel } = self;
  const lost = lose(game, player);
  const gone = new Set(lost.items.map(({ id }) => id));
  remove(self, gone);
  wear(player, Object.fromEntries(Object.entries(self.equipment).filter(([, id]) => !gone.has(id!))));
  happen(game, 'death', self, { target: player.id, targetKind: 'player' });
  player.errand = null;
  player.auto.enabled = false;
  player.heldHealth = 0;
  player.fellAt = game.clock();
  assign(self, {
    hp: 0,
    dead: true,
    deadUntil: game.clock() + RULES.respawnDelay,
    deathPosition: {
      mapId,
      x,
      y,
      channel,
      transformed,
      bagRetained: true,
      lostCoins: lost.coins,
      lostEquipment: gone.size,
    },
    path: [],
    walking: false,
    target: null,
    action: null,
    resting: null,
    training: null,
    restaurantMeal: null,
    pendingConsumable: null,
    lootWindow: null,
    interaction: null,
    buffs: self.buffs.filter(({ source }) => source !== 'expansionBossSpecial'),
  });
  assign(self.movement, { keys: null, approachTarget: null });
  return lost;
}

/** Leaves the lost things on the ground for their owner, far longer than ordinary loot. */
function leaveCorpse(game: Game, at: Position, owner: string | null, label: string, { items, coins }: Lost): void {
  const locked = RULES.corpseLock[zoneAt(at.mapId)];
  drop(game, at, { kind: 'corpse', label, owner, items, coins, locked, life: RULES.corpseLife });
}

export function die(game: Game, player: Player): void {
  const lost = fallDown(game, player, false);
  leaveCorpse(game, player.self, player.id, player.self.name, lost);
}

/** Turns a fully infected player into a monster that carries what they lost. In places without fights they only die. */
export function transform(game: Game, player: Player): void {
  const { self } = player;
  self.infection = 0;
  if (getMap(self.mapId).dungeon) return die(game, player);
  const lost = fallDown(game, player, true);
  const { mapId, x, y, name, level } = self;
  const place = placeOf(game, self);
  const until = game.clock() + RULES.bossLife;
  const id = `turned-${newId(game)}`;
  const turned = { id, victim: player.id, mapId, channel: place.channel, x, y, name, level, ...lost, until };
  game.city.turned = [...turnedOf(game).filter((other) => other.until > game.time), turned];
  place.enemies.push(monster(turned, place));
}

/** When the monster is killed, the victim's things lie there as if they had died on the spot. */
export function giveBack(game: Game, at: Position, turned: Turned): void {
  const { victim, name, items, coins } = turned;
  leaveCorpse(game, at, victim ?? null, name, turned);
  const player = own(game.everybody, victim);
  if (!player || (!items.length && !coins)) return;
  const { deathPosition } = player.self;
  if (deathPosition?.transformed)
    player.self.deathPosition = { ...deathPosition, x: at.x, y: at.y, transformed: false };
  tell(game, player, 'ร่างที่คุณกลายเป็นล้มแล้ว ของของคุณตกอยู่ที่ศพ');
}

/** Dead players wake up at their save point. */
export function wakeTheDead(game: Game): void {
  for (const player of game.players.values()) {
    const { self } = player;
    if (!self.dead || (self.deadUntil ?? 0) > game.time) continue;
    assign(self, { dead: false, deadUntil: 0, hp: self.maxHp });
    warp(game, player, abreast(game, player, mayWakeAtSave(game, player) ? self.spawn! : SAFE_SPAWN));
  }
}

/** Tells a player of a death that happened while their connection was broken. */
export function recallFall(game: Game, player: Player): void {
  const { fellAt = 0, heardAt = Infinity, self } = player;
  const { mapId, lostCoins, lostEquipment } = self.deathPosition ?? {};
  if (fellAt > heardAt && mapId && (lostCoins || lostEquipment))
    tell(game, player, `คุณตายที่ ${areaAt(mapId).label} และเสียของไว้ที่นั่น`, 'danger');
}

/** While the port's road is closed, whoever died on this side can't wake at a save point beyond it. */
function mayWakeAtSave(game: Game, player: Player): boolean {
  const { spawn, mapId } = player.self;
  if (!spawn) return false;
  return !isBeyondBlockade(spawn.mapId) || isBeyondBlockade(mapId) || mayPassBlockade(game, player);
}

import { CONJURED } from '../../shared/people/admin-rules.ts';
import { isAmount } from '../../shared/economy/amount.ts';
import { bindAdminGift } from '../../shared/economy/item-binding.ts';
import { storageCapacity } from '../../shared/economy/skill-xp.ts';
import { zombieStats, ZOMBIES } from '../../shared/enemies/zombies.ts';
import { ITEMS } from '../../shared/items/rules.ts';
import { own } from '../../shared/kit/own.ts';
import type { CommandResult } from '../../shared/types/commands.ts';
import type { ItemUnit } from '../../shared/types/item.ts';
import { placeBeside } from '../../shared/world/beside.ts';
import { isSafePosition, SAFE_SPAWN } from '../../shared/world/world.ts';
import { audit, auditOf } from '../administration/audit.ts';
import { hasRoom, mint, receive, weightOf } from '../simulation/goods/bag.ts';
import { BAG_FULL, newId, refuse, type Game, type Player } from '../simulation/game.ts';
import { placeOf } from '../simulation/places.ts';
import { enemy } from '../simulation/fighting/population.ts';
import { holderOf, keep, noteChange } from '../simulation/goods/storage.ts';
import { tell, tellPickup } from '../simulation/tell.ts';
import { warp } from '../simulation/moving/travel.ts';

const WRONG = 'ข้อมูลไม่ถูกต้อง';
const MOST_MONEY = 100_000_000;
const MOST_ROWS = 20;
const MINUTE = 60_000;
const LONGEST_NOTICE = { text: 200, minutes: 24 * 60 };

const isCount = (value: unknown, most: number): value is number => isAmount(value) && value >= 1 && value <= most;

/** Makes the units that an administrator's form lists, bound to their receiver; undefined when a row is wrong. */
function gifts(game: Game, player: Player, rows: unknown): ItemUnit[] | undefined {
  const listed = Array.isArray(rows) ? (rows as { type?: unknown; quantity?: unknown }[]) : [];
  const sound = listed.every((row) => own(ITEMS, row?.type) && isCount(row.quantity, CONJURED.units));
  const types = sound ? listed.flatMap((row) => Array<string>(row.quantity as number).fill(row.type as string)) : [];
  if (!types.length || listed.length > MOST_ROWS || types.length > CONJURED.units) return undefined;
  return types.map((type) => bindAdminGift(mint(game, type), player));
}

type Deed = (
  game: Game,
  player: Player,
  fields: Readonly<Record<string, unknown>>,
) => (Partial<CommandResult> & { godMode?: boolean }) | void;

/** What an administrator may do, to try the game out and to help players. */
const DEEDS: Readonly<Record<string, Deed>> = {
  warp: (game, player, { target }) => {
    const other = game.players.get(String(target));
    if (!other) return refuse('ผู้เล่นออฟไลน์แล้ว');
    player.self.channel = other.self.channel;
    warp(game, player, { mapId: other.self.mapId, ...placeBeside(other.self) });
  },

  godMode: (_game, player, { enabled }) => {
    player.immortal = enabled === true;
    if (player.immortal) player.self.hp = player.self.maxHp;
  },

  items: (game, player, { items }) => {
    const units = gifts(game, player, items);
    if (!units) return refuse(WRONG);
    if (!hasRoom(player.self, units)) return refuse(BAG_FULL);
    receive(player.self, units);
    tellPickup(game, player, units);
  },

  currency: (_game, { self }, { type, quantity }) => {
    if ((type !== 'coins' && type !== 'diamonds') || !isCount(quantity, MOST_MONEY)) return refuse(WRONG);
    if (!isAmount(self[type] + quantity)) return refuse(WRONG);
    self[type] += quantity;
  },

  zombie: (game, player, { type, quantity, level }) => {
    const { self } = player;
    if (!own(ZOMBIES, type) || !isCount(quantity, 10) || !isCount(level, 10)) return refuse(WRONG);
    if (isSafePosition(self)) return refuse('เสกซอมบี้ได้เฉพาะพื้นที่ต่อสู้');
    const place = placeOf(game, self);
    for (let i = 0; i < quantity; i += 1) {
      const at = { x: self.x + 2 * Math.cos(i), y: self.y + 2 * Math.sin(i) };
      const marks = { adminSpawn: true, adminOwner: player.id };
      const made = enemy(`test-${newId(game)}`, zombieStats(type as string, level), type as string, place, at, marks);
      place.enemies.push({ ...made, respawnMs: Infinity, leavesAt: game.time + CONJURED.zombieMs });
    }
  },

  clearZombies: (game) => {
    for (const place of game.places.values()) place.enemies = place.enemies.filter(({ body }) => !body.adminSpawn);
  },

  /** Puts things into the home town's warehouse, where they also reach a player who is away or carries too much. */
  warehouse: (game, _player, { target, items }) => {
    const owner = own(game.everybody, target);
    const units = owner && gifts(game, owner, items);
    if (!units) return refuse(WRONG);
    const { warehouse } = owner;
    const stored = [...warehouse.items, ...units];
    const atHome = { ...holderOf(owner), mapId: SAFE_SPAWN.mapId };
    if (weightOf(stored) > storageCapacity(atHome, game.clock())) return refuse('คลังของผู้เล่นรับน้ำหนักไม่ไหว');
    keep(warehouse, stored);
    noteChange(warehouse, 'gift', game.clock(), { itemIds: units.map(({ id }) => id) });
    tell(game, owner, 'แอดมินส่งของเข้าคลังเมืองประเวศให้คุณแล้ว', 'good');
  },

  broadcast: (game, _player, { text, minutes }) => {
    const words = typeof text === 'string' ? text.trim() : '';
    if (!words || words.length > LONGEST_NOTICE.text || !isCount(minutes, LONGEST_NOTICE.minutes)) return refuse(WRONG);
    game.city.broadcast = { text: words, expiresAt: game.clock() + minutes * MINUTE };
  },

  silence: ({ city }) => {
    city.broadcast = null;
  },
};

export const admin: Deed = (game, player, fields) => {
  const { action, id: _, ...detail } = fields;
  const deed = own(DEEDS, action);
  const result = deed ? deed(game, player, fields) : refuse(WRONG);
  if (result?.ok !== false) audit(game, player, String(action), detail);
  return { godMode: !!player.immortal, ...result };
};

const choices = (table: Readonly<Record<string, { name: string }>>): { id: string; name: string }[] =>
  Object.entries(table).map(([id, { name }]) => ({ id, name }));

/** What the administrator's tools in the game show and offer. */
export function dashboard(game: Game, player: Player, usernameOf: (player: Player) => string): Record<string, unknown> {
  const online = [...game.players.values()];
  return {
    players: online.map(({ id, self: { name, mapId } }) => ({ id, name, mapId })),
    items: choices(ITEMS),
    zombies: choices(ZOMBIES),
    godMode: !!player.immortal,
    onlinePlayers: online.map((one) => ({ name: one.self.name, username: usernameOf(one), mapId: one.self.mapId })),
    username: usernameOf(player),
    audit: auditOf(game),
    selfMapId: player.self.mapId,
  };
}

import { isAmount } from '../../shared/economy/amount.ts';
import { bindAdminGift } from '../../shared/economy/item-binding.ts';
import { zombieStats, ZOMBIES } from '../../shared/enemies/zombies.ts';
import { ITEMS } from '../../shared/items/rules.ts';
import { own } from '../../shared/kit/own.ts';
import { isSafePosition } from '../../shared/world/world.ts';
import { hasRoom, mint, receive } from '../simulation/bag.ts';
import { newId, refuse, type Game, type Handler, type Player } from '../simulation/game.ts';
import { placeOf } from '../simulation/places.ts';
import { enemy } from '../simulation/population.ts';
import { tellPickup } from '../simulation/tell.ts';
import { warp } from '../simulation/travel.ts';

const WRONG = 'ข้อมูลไม่ถูกต้อง';
const MOST_MONEY = 100_000_000;
const MOST_ROWS = 20;
const MOST_UNITS = 100;
const SPAWN_MS = 15 * 60_000;
const AUDITED = 50;

interface AuditEntry {
  at: number;
  action: string;
  detail: unknown;
}

const auditOf = ({ city }: Game): AuditEntry[] => (city.audit ??= []) as AuditEntry[];

const isCount = (value: unknown, most: number): value is number => isAmount(value) && value >= 1 && value <= most;

/** What an administrator may do to try the game out. */
const DEEDS: Readonly<Record<string, Handler>> = {
  warp: (game, player, { target }) => {
    const other = game.players.get(String(target));
    if (!other) return refuse('ผู้เล่นออฟไลน์แล้ว');
    player.self.channel = other.self.channel;
    warp(game, player, other.self);
  },

  godMode: (_game, player, { enabled }) => {
    player.immortal = enabled === true;
    if (player.immortal) player.self.hp = player.self.maxHp;
  },

  items: (game, player, { items }) => {
    const rows = Array.isArray(items) ? (items as { type?: unknown; quantity?: unknown }[]) : [];
    const sound = rows.every((row) => own(ITEMS, row?.type) && isCount(row.quantity, MOST_UNITS));
    const types = sound ? rows.flatMap((row) => Array<string>(row.quantity as number).fill(row.type as string)) : [];
    if (!types.length || rows.length > MOST_ROWS || types.length > MOST_UNITS) return refuse(WRONG);
    const units = types.map((type) => bindAdminGift(mint(game, type), player));
    if (!hasRoom(player.self, units)) return refuse('สัมภาระเต็มหรือหนักเกินไป');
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
      place.enemies.push({ ...made, respawnMs: Infinity, leavesAt: game.time + SPAWN_MS });
    }
  },

  clearZombies: (game) => {
    for (const place of game.places.values()) place.enemies = place.enemies.filter(({ body }) => !body.adminSpawn);
  },
};

export const admin: Handler = (game, player, fields) => {
  const { action, id: _, ...detail } = fields;
  const deed = own(DEEDS, action);
  const result = deed ? deed(game, player, fields) : refuse(WRONG);
  if (result?.ok !== false)
    game.city.audit = [{ at: game.clock(), action, detail }, ...auditOf(game)].slice(0, AUDITED);
  return { godMode: !!player.immortal, ...result };
};

const choices = (table: Readonly<Record<string, { name: string }>>): { id: string; name: string }[] =>
  Object.entries(table).map(([id, { name }]) => ({ id, name }));

/** What the tools of an administrator offer and show. */
export function dashboard(game: Game, player: Player, usernameOf: (player: Player) => string): Record<string, unknown> {
  const online = [...game.players.values()];
  return {
    players: online.map(({ id, self: { name, mapId } }) => ({ id, name, mapId })),
    items: choices(ITEMS),
    zombies: choices(ZOMBIES),
    godMode: !!player.immortal,
    onlinePlayers: online.map((one) => ({ name: one.self.name, username: usernameOf(one), mapId: one.self.mapId })),
    banPlayers: [],
    username: usernameOf(player),
    audit: auditOf(game),
    selfMapId: player.self.mapId,
  };
}

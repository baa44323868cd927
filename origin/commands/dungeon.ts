/*
 * Carries out what players ask around a dungeon party, from founding it to claiming the share, and
 * swaps goods for keys and wards. The first id in a party's member list is its leader, and
 * party.run tells a party that is still gathering from one inside. Starting and exchanging check
 * everything before they spend, so a refusal costs nothing. After each command, refused or not,
 * all players' views are refreshed, since one player's step can change what others see.
 */
import { craftingService } from '../../shared/crafting/craft-goals.ts';
import { SAKURA_EXCHANGE, sakuraExchangeAllowance, sakuraExchangeItem } from '../../shared/dungeon/sakura-exchange.ts';
import { SAMURAI } from '../../shared/dungeon/samurai-dungeon.ts';
import { RECIPES } from '../../shared/items/customization.ts';
import { planPickup } from '../../shared/items/inventory.ts';
import { maySpend } from '../../shared/items/parting.ts';
import { ITEMS } from '../../shared/items/rules.ts';
import { own } from '../../shared/kit/own.ts';
import type { ItemUnit } from '../../shared/types/item.ts';
import type { ActionOf, Fields } from '../../shared/types/commands.ts';
import { OBJECTS } from '../../shared/world/world.ts';
import { hasRoom, mint, receive, remove } from '../simulation/goods/bag.ts';
import { backToSchool, dropOut } from '../simulation/dungeon/live.ts';
import {
  depart,
  found,
  inSchool,
  invitationOf,
  invite,
  isReady,
  partyOf,
  showDungeon,
} from '../simulation/dungeon/party.ts';
import { beginRun, chooseRoute } from '../simulation/dungeon/run.ts';
import { BAG_FULL, refuse, type Game, type Handler, type Handlers, type Player } from '../simulation/game.ts';
import { listUnits, tell, tellPickup } from '../simulation/tell.ts';
import { abreast } from '../simulation/moving/abreast.ts';
import { warp } from '../simulation/moving/travel.ts';

/** Commands of dungeon parties, and the exchange at the keeper of the school. */

type Action = (game: Game, player: Player, fields: Fields<'dungeon'>) => ReturnType<Handler>;

const NOT_READY = `ต้องอยู่ในสำนัก มีชีวิต ลงจากรถ และมีเลเวลต่อสู้ Lv.${SAMURAI.minLevel} ขึ้นไป`;
const AWAITED = 'สมาชิกบางคนกำลังกลับเข้าสำนัก รอสักครู่';
const NO_PARTY = 'คุณไม่ได้เป็นหัวหน้าปาร์ตี้';

/**
 * Looked up once, on loading: the world object whose service crafts the key. Its label goes into
 * the refusal below, so loading fails if no object offers that recipe.
 */
const keyMaker = OBJECTS.find(({ service }) => service === craftingService(RECIPES[SAMURAI.key]!))!;
const NO_KEY = `หัวหน้าต้องมี${ITEMS[SAMURAI.key]!.name}ที่ไม่ล็อก 1 ดอก · ${keyMaker.label}คราฟให้ได้`;

const ACTIONS: Readonly<Record<ActionOf<'dungeon'>, Action>> = {
  create(game, player) {
    if (!isReady(player)) return refuse(NOT_READY);
    if (partyOf(game, player)) return refuse('คุณอยู่ในปาร์ตี้แล้ว');
    found(game, player);
  },

  invite(game, player, { target }) {
    const party = partyOf(game, player);
    // Without a party the left side is undefined and never equals the id, so one test covers both
    // having no party and not leading it.
    if (party?.members[0] !== player.id || party.run) return refuse(NO_PARTY);
    const guest = game.players.get(String(target));
    if (!guest || !isReady(guest) || partyOf(game, guest)) return refuse('ผู้เล่นคนนี้ยังไม่พร้อม');
    if (party.members.length >= SAMURAI.maxPlayers) return refuse('ปาร์ตี้เต็มแล้ว');
    invite(game, party, guest);
  },

  accept(game, player) {
    const party = invitationOf(game, player);
    // Time has passed since the invitation, so everything is checked again: the party may have set
    // off or filled up, and the guest may have joined another.
    if (!party || party.run) return refuse('คำเชิญหมดเวลาแล้ว');
    if (!isReady(player)) return refuse(NOT_READY);
    if (partyOf(game, player)) return refuse('คุณอยู่ในปาร์ตี้แล้ว');
    if (party.members.length >= SAMURAI.maxPlayers) return refuse('ปาร์ตี้เต็มแล้ว');
    party.invited.delete(player.id);
    // Added at the end, because the first place belongs to the leader.
    party.members.push(player.id);
  },

  decline(game, player) {
    invitationOf(game, player)?.invited.delete(player.id);
  },

  start(game, player) {
    const party = partyOf(game, player);
    if (party?.members[0] !== player.id || party.run) return refuse(NO_PARTY);
    // Members who are not connected drop out of this list, so a shorter list gives them away:
    // three ids with one offline give two players, and the start is refused.
    const members = party.members.flatMap((id) => game.players.get(id) ?? []);
    if (members.length < party.members.length || !members.every(isReady))
      return refuse(`สมาชิกยังไม่พร้อมทุกคน · ${NOT_READY}`);
    if (members.some(({ self }) => self.opening)) return refuse(AWAITED);
    const { self } = player;
    const key = self.inventory.find((unit) => unit.type === SAMURAI.key && maySpend(self, unit));
    if (!key) return refuse(NO_KEY);
    remove(self, [key.id]);
    // Remembers the spent key on the leader, since it has already left the bag.
    player.usedKey = key;
    party.invited.clear();
    // The run gets its own copy of the member list, so later changes to the party's list do not
    // reach it.
    party.run = beginRun(game, [...party.members]);
    // Each place is worked out after the member before has been moved, so that abreast can take
    // them into account and nobody lands on the same spot.
    for (const member of members) warp(game, member, abreast(game, member, { mapId: party.run.mapId, x: 9, y: 14 }));
  },

  leave(game, player) {
    const party = partyOf(game, player);
    if (!party) return refuse('คุณไม่ได้อยู่ในปาร์ตี้');
    if (!party.run) {
      // Clears the record, or the player would be told of a lost party that they left on purpose.
      player.self.dungeon = undefined;
      return depart(game, party, player.id);
    }
    dropOut(game, party, party.run, player.id);
    // The dead are not moved; they lie where they fell until they wake.
    if (!player.self.dead) backToSchool(game, player);
  },

  route(game, player, { route }) {
    const party = partyOf(game, player);
    if (party?.members[0] !== player.id || !party.run) return refuse(NO_PARTY);
    if (route !== 'left' && route !== 'right') return refuse('ไม่มีทางนี้');
    if (!chooseRoute(game, party.run, route)) return refuse('เลือกทางไปแล้ว');
  },

  /** Puts as much as fits into the bag; the rest waits. */
  claim(game, player) {
    const { self, spoils = [] } = player;
    const { capacity, maxWeight, coins, equipment } = self;
    const { taken, remaining } = planPickup(self.inventory, spoils, capacity, maxWeight, coins, equipment);
    if (!taken.length) return refuse(spoils.length ? BAG_FULL : 'ไม่มีรางวัลที่รอรับ');
    receive(self, taken);
    // What did not fit replaces the old list, so a later claim takes up exactly the rest.
    player.spoils = remaining;
    tellReceived(game, player, taken);
  },

  exchange(game, player, { offer, itemIds }) {
    const { self } = player;
    if (!inSchool(player)) return refuse('แลกของกับครูเคนในสำนักเท่านั้น');
    const wanted = offer === 'ward' ? SAKURA_EXCHANGE.gearPerWard : SAKURA_EXCHANGE.heartPerKey;
    const units = given(self.inventory, itemIds).filter((unit) => sakuraExchangeItem(self, unit, String(offer)));
    // Units that have left the bag or no longer qualify are filtered out first, so the count falls
    // short and nothing is taken.
    if (units.length !== wanted) return refuse('ของที่เลือกเปลี่ยนไป กรุณาเลือกใหม่');
    const { day, used, remaining } = sakuraExchangeAllowance(self, game.clock());
    // The daily allowance limits wards only; keys can be exchanged without it.
    if (offer === 'ward' && !remaining) return refuse('วันนี้แลกใบกันแตกครบแล้ว');
    const gone = units.map(({ id }) => id);
    const made = [mint(game, offer === 'ward' ? 'enhanceWard' : SAMURAI.key)];
    // Room is measured as if the offered units were already gone, so a full bag can still make the
    // exchange.
    const left = self.inventory.filter(({ id }) => !gone.includes(id));
    if (!hasRoom({ ...self, inventory: left }, made)) return refuse(BAG_FULL);
    remove(self, gone);
    receive(self, made);
    // The day is stored beside the count, so the count can be told apart from another day's.
    if (offer === 'ward') self.sakuraExchangeDaily = { day, used: used + 1 };
    tellReceived(game, player, made);
  },
};

function tellReceived(game: Game, player: Player, units: readonly ItemUnit[]): void {
  tellPickup(game, player, units);
  // On a phone the party's window covers what rises over the player's head.
  tell(game, player, `ได้รับ ${listUnits(units).join(' · ')}`, 'good');
}

/**
 * Filters the bag rather than the ids, so an id sent twice yields one unit and cannot pay for two.
 * Anything but a list yields none.
 */
function given(inventory: readonly ItemUnit[], ids: unknown): ItemUnit[] {
  const wanted = new Set(Array.isArray(ids) ? ids : []);
  return inventory.filter(({ id }) => wanted.has(id));
}

export const dungeon = {
  dungeon(game, player, fields) {
    const action = own(ACTIONS, fields.action);
    const refused = action ? action(game, player, fields) : refuse('ไม่รู้จักคำสั่งนี้');
    for (const each of game.players.values()) showDungeon(game, each);
    return refused;
  },
} satisfies Partial<Handlers>;

/*
 * Changes players directly in the server's memory, so that many screens have something to show.
 * `packBag` prepares what one player carries and wears, and is used again before each panel;
 * `enrich` starts with it and adds skills, pets, vehicles and stock. `befriend` brings in two more
 * players and mostly sends commands, as players would. It comes after `enrich`, because it uses
 * the first pet given there.
 */
import { onTestFinished } from 'vitest';
import { PET_CATALOG } from '../shared/companions/pets.ts';
import { MINI_SCOOTER } from '../shared/companions/vehicles.ts';
import { LEVEL_XP } from '../shared/body/town.ts';
import { DEFAULT_LOOK } from '../shared/items/customization.ts';
import { ITEMS } from '../shared/items/rules.ts';
import type { Origin } from '../origin/server.ts';
import { standUp } from '../origin/simulation/town/activities.ts';
import { carry, mint, mintMany, wear } from '../origin/simulation/goods/bag.ts';
import type { Player } from '../origin/simulation/game.ts';
import { garageOf } from '../origin/simulation/garage/record.ts';
import { enter, newcomer } from '../origin/simulation/town/newcomer.ts';
import { keep } from '../origin/simulation/goods/storage.ts';
import { publishNews } from '../origin/simulation/social/news.ts';
import { titlesOf } from '../origin/simulation/social/titles.ts';
import type { ItemUnit } from '../shared/types/item.ts';
import type { Walker } from './tour.ts';

/** Another player of the same account, who stays in the city during the journey without a page. */
function bring({ city }: Origin, { accountId }: Player, name: string): Player {
  const someone = newcomer(accountId, name, { ...DEFAULT_LOOK, gender: 'female' }, city.game.clock());
  someone.self.introPending = false;
  (city.game.everybody as Record<string, Player>)[someone.id] = someone;
  // Renewed once before entering and then every five seconds, in place of a page. `onTestFinished`
  // stops the timer, so this can be called only while a test is running.
  const stay = (): unknown => city.renew(`page of ${name}`, someone);
  stay();
  enter(city.game, someone);
  const staying = setInterval(stay, 5000);
  onTestFinished(() => clearInterval(staying));
  return someone;
}

const typesOf = (...kinds: string[]): string[] =>
  Object.keys(ITEMS).filter((type) => kinds.includes(ITEMS[type]!.kind));

/** Units that are always in the bag, some for every counter. */
const AT_HAND = ['nailedBat', 'bandage', 'food', 'serum', 'energyDrink', 'scrap', 'scrap', 'sakuraKey', 'cash'];

/** Prepares a player for a counter: on foot, with room in the bag, and wearing something. */
export function packBag({ city: { game } }: Origin, player: Player, extra: readonly ItemUnit[] = []): void {
  const { self } = player;
  standUp(game, player);
  player.taxi = undefined;
  garageOf(player).ride = undefined;
  // Takes the first type of each kind in `ITEMS`, so every kind named here needs at least one
  // type.
  const gear = ['weapon', 'armor', 'pants', 'head', 'feet', 'bag'].map((kind) => mint(game, typesOf(kind)[0]!));
  // Names in `AT_HAND` that `ITEMS` doesn't have are skipped, and one listed twice, such as scrap,
  // gives two units.
  carry(self, [
    ...gear,
    ...extra,
    ...mintMany(
      game,
      AT_HAND.filter((type) => ITEMS[type]),
    ),
  ]);
  // `slice(1)` leaves out the weapon, which is carried but not worn. The rest become pairs of kind
  // and unit id, such as `armor` with the id of the armor minted above.
  wear(player, Object.fromEntries(gear.slice(1).map(({ id, type }) => [ITEMS[type]!.kind, id])));
  Object.assign(self, { coins: 10_000, diamonds: 9000, hunger: 60, fatigue: 30, hp: 70 });
}

/** A player of the highest skill with pets, vehicles and a full warehouse. */
export function enrich(origin: Origin, player: Player): void {
  const { game } = origin.city;
  const { self } = player;
  packBag(origin, player);
  // The value stored is the last entry of `LEVEL_XP`, not the number of a level. The cast is only
  // for the type checker; all six skills are set.
  for (const skill of ['combat', 'medical', 'fitness', 'toughness', 'crafting', 'fishing'])
    self.skills[skill as 'combat'] = LEVEL_XP.at(-1)!;
  self.pets = Object.keys(PET_CATALOG);
  Object.assign(garageOf(player), { owned: true, miniOwned: true, miniTiles: 800, preferredId: MINI_SCOOTER.id });
  // Two materials and three other types would give 2 × 12 + 3 = 27 entries.
  const stock = Object.keys(ITEMS).flatMap((type) =>
    Array<string>(ITEMS[type]!.kind === 'material' ? 12 : 1).fill(type),
  );
  // The capacity is raised before the stock is put in, as that holds every type there is.
  Object.assign(player.warehouse, { coins: 50_000, diamonds: 500, capacity: 1e9 });
  keep(player.warehouse, mintMany(game, stock));
}

/** Surrounds the player with people: a friend who has written, a friend request, a group, and news. */
export function befriend(origin: Origin, { player, ask }: Walker): { friend: Player } {
  const { self } = player;
  const [friend, stranger] = [bring(origin, player, 'Nok'), bring(origin, player, 'Tan')];
  packBag(origin, friend);
  // A refused command throws at once and names its step, rather than leaving a screen without its
  // people.
  const must = (what: string, { ok, error }: ReturnType<Walker['ask']>): void => {
    if (!ok) throw new Error(`${what}: ${error}`);
  };
  must('pet', ask('pet', { pet: self.pets![0], slot: 'auto' }));
  must('friend', ask('friend', { action: 'add', name: 'Nok' }));
  // The friend adds the player in return, which makes the two friends before the letter is sent.
  must('friendship', ask('friend', { action: 'add', name: self.name }, friend));
  must('letter', ask('friendChat', { action: 'send', playerId: player.id, text: 'Are you home?' }, friend));
  // Nobody answers this one, so it stays a request.
  must('request', ask('friend', { action: 'add', name: self.name }, stranger));
  must('group', ask('group', { action: 'create', name: 'Night Watch' }));
  must('chat', ask('chat', { channel: 'server', text: 'Anybody there?' }));
  titlesOf(player).creatorMail = [{ id: 'clip', subject: 'Your clip', body: 'We liked it.', sentAt: Date.now() }];
  publishNews(origin.city.game, { title: 'The bridge is open', content: 'Walk on the left.' });
  return { friend };
}

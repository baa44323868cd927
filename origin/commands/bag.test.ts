import { expect, onTestFinished, test } from 'vitest';
import { ITEMS } from '../../shared/items/rules.ts';
import { BARBER, BARBER_PRICE } from '../../shared/town/barber.ts';
import type { ItemUnit } from '../../shared/types/item.ts';
import type { Fields } from '../../shared/types/commands.ts';
import { OBJECTS } from '../../shared/world/world.ts';
import { carry, mint, mintMany, roomForGold } from '../simulation/goods/bag.ts';
import { BAG_FULL } from '../simulation/game.ts';
import { drop, lootView, pilesOf, take } from '../simulation/goods/piles.ts';
import { warp } from '../simulation/moving/travel.ts';
import { startTrial } from '../trial.ts';
import { takeApart } from './workshop.ts';

const unit = (type: string, marks: Partial<ItemUnit> = {}): ItemUnit => ({ id: type, type, ...marks });

test.each([
  ['a rope lies on the ground', unit('rope'), true, 1],
  ["the doctor's supplies go for good", unit('supplies', { questOwner: 'medic' }), true, 0],
  ['what a quest needs stays', unit('rope', { questOwner: 'medic' }), false, 0],
  ['what is bound stays', unit('rope', { boundTo: 'x' }), false, 0],
  ['what is locked stays', unit('supplies', { locked: true }), false, 0],
])('thrown away: %s', (_, thrown, ok, piles) => {
  const { game, player, ask } = startTrial();
  carry(player.self, [thrown]);
  expect(ask('drop', { itemId: thrown.id }).ok).toBe(ok);
  expect(player.self.inventory).toEqual(ok ? [] : [thrown]);
  expect(pilesOf(game)).toHaveLength(piles);
});

test('medicine teaches whoever is on their feet, not whoever rests', () => {
  const { game, player, ask, pass } = startTrial();
  const { self } = player;
  const learned = (): number => {
    const [before, [bandage]] = [self.skills.medical ?? 0, mintMany(game, ['bandage'])];
    self.hp = 10;
    carry(self, [bandage!]);
    expect(ask('use', { itemId: bandage!.id }).ok).toBe(true);
    expect(pass(10_000, () => !self.inventory.length)).toBe(true);
    return (self.skills.medical ?? 0) - before;
  };
  expect(learned()).toBeGreaterThan(30);
  expect(ask('sitRest').ok).toBe(true);
  expect(learned()).toBe(0);
});

test('a medicine that heals and lowers infection helps against either, by the button for medicine', () => {
  const { game, player, ask, pass } = startTrial();
  const { self } = player;
  onTestFinished(() => void delete ITEMS.herbs);
  ITEMS.herbs = { name: 'สมุนไพร', kind: 'consume', heal: 55, infection: 5, weight: 50 };
  const taken = (hp: number, infection: number): boolean => {
    const [herbs] = mintMany(game, ['herbs']);
    Object.assign(self, { hp, infection });
    carry(self, [herbs!]);
    return ask('use', { itemId: herbs!.id }).ok && pass(10_000, () => !self.inventory.length);
  };
  const { maxHp } = self;
  expect([taken(maxHp, 0), taken(maxHp, 30), taken(10, 0)]).toEqual([false, true, true]);
  const [spare] = mintMany(game, ['herbs']);
  carry(self, [spare!]);
  ask('quickMedicine', { itemId: spare!.id });
  expect(self.quickMedicineTypes).toEqual({ medicine: 'herbs' });
});

test.each([
  [1000, 2, [true, false], 1],
  [1700, 2, [true, true], 0],
  [1700, 1, [true, false], 0],
])('of a second bandage %d ms after the first, with %d in the bag', (after, count, answers, left) => {
  const { game, player, ask, pass } = startTrial();
  const { self } = player;
  const bandages = mintMany(game, Array<string>(count).fill('bandage'));
  self.hp = 10;
  carry(self, bandages);
  const press = (): boolean => ask('use', { itemId: bandages[0]!.id }).ok;
  const first = press();
  pass(after);
  expect([first, press()]).toEqual(answers);
  pass(5000);
  expect(self.inventory).toHaveLength(left);
});

test('the medicine that is asked for a little early is the one that was pressed', () => {
  const { game, player, ask, pass } = startTrial();
  const { self } = player;
  const [first, kept, second] = mintMany(game, ['bandage', 'bandage', 'bandage']);
  self.hp = 10;
  carry(self, [first!, { ...kept!, locked: true }, second!]);
  ask('use', { itemId: first!.id });
  pass(1700);
  ask('use', { itemId: second!.id });
  pass(5000);
  expect(self.inventory.map(({ id }) => id)).toEqual([kept!.id]);
});

test('a look that stays the same costs no credit', () => {
  const { player, ask } = startTrial();
  const look = { ...player.self.appearance, shirt: '#b65a47' };
  player.self.appearanceCredits = 2;
  // Everybody nearby is sent a look, so it holds nothing else.
  const padded = { ...look, skinId: 'x'.repeat(60_000) };
  expect([look, padded].map((appearance) => ask('appearance', { appearance }).ok)).toEqual([true, false]);
  expect(player.self.appearanceCredits).toBe(1);
});

test('nobody pays the barber for the hair that they have', () => {
  const { player, ask, game } = startTrial();
  const { mapId, x, y } = BARBER;
  warp(game, player, { mapId, x, y: y + 1 });
  Object.assign(player.self, { coins: 500, appearance: { ...player.self.appearance, gender: 'male' } });
  const cut = (hairColor: string): boolean =>
    ask('service', { target: BARBER.id, action: 'style', rigHairId: 'wave', hairColor }).ok;
  expect(['#E4BD62', '#e4bd62', '#a53735', '#a53735'].map(cut)).toEqual([true, false, true, false]);
  expect(player.self.coins).toBe(500 - BARBER_PRICE);
});

test("a new name takes one's own whole ticket, and nothing while payments are being looked at", () => {
  const { player, ask } = startTrial();
  const tickets = [{ broken: true }, { boundTo: 'somebody' }, {}].map((marks, i) =>
    unit('nameChangeTicket', { id: `t${i}`, ...marks }),
  );
  carry(player.self, tickets);
  const rename = (name: string): boolean => ask('changeName', { name, currency: 'ticket' }).ok;
  player.self.paymentHold = true;
  expect(rename('ดาว')).toBe(false);
  player.self.paymentHold = false;
  expect([rename('ดาว'), rename('เดือน'), player.self.name]).toEqual([true, false, 'ดาว']);
  expect(player.self.inventory).toEqual(tickets.slice(0, 2));
});

test('what a full bag leaves on the ground is not called received', () => {
  const { game, player } = startTrial();
  const { self } = player;
  const bat = mint(game, 'nailedBat');
  carry(self, [bat, ...mintMany(game, Array(self.capacity + 9).fill('crowbar'))]);
  expect(takeApart(game, player, [bat.id])).toBeUndefined();
  expect(pilesOf(game)).toHaveLength(1);
  expect(self.messages.map(({ text }) => text)).toEqual([expect.stringContaining('วางไว้ที่เท้าคุณ')]);
});

test('a box that holds more than one can carry gives the rarest things first, and shows every kind', () => {
  const { game, player } = startTrial();
  const loot = { kind: 'loot', label: '', owner: player.id, locked: 1000, life: 1000 } as const;
  for (const type of ['scrap', 'rareEnhanceStone'])
    drop(game, player.self, { ...loot, items: mintMany(game, Array(200).fill(type)) });
  const shown = lootView(pilesOf(game)[0]!).items;
  expect(shown.map(({ type }) => type)).toEqual([...Array(50).fill('rareEnhanceStone'), ...Array(50).fill('scrap')]);
});

test('whoever lost their backpack with their life gets it back, however full the bag is without it', () => {
  const { game, player } = startTrial();
  const { self } = player;
  carry(self, mintMany(game, Array(self.capacity + 9).fill('crowbar')));
  const items = mintMany(game, ['backpack', 'crowbar']);
  drop(game, self, { kind: 'corpse', label: '', owner: player.id, items, locked: 1000, life: 1000 });
  expect(take(game, player, pilesOf(game)[0]!, items, true)).toBe(true);
  expect(pilesOf(game)[0]!.items).toEqual([items[1]]);
});

test.each<[string, Fields<'service'>, boolean]>([
  ['shop', { action: 'buy', item: 'energySmall', quantity: 3 }, true],
  ['shop', { action: 'buy', item: 'scrap' }, false],
  ['workshopSupply', { action: 'buyWard' }, true],
  ['cashShop', { action: 'buyWard' }, false],
])('a purse as heavy as can be, at the %s: %j', (service, deed, ok) => {
  const { game, player, ask } = startTrial();
  const { self } = player;
  const keeper = OBJECTS.find((object) => object.service === service)!;
  warp(game, player, keeper);
  self.diamonds = 100;
  self.coins = roomForGold({ ...self, coins: 0 });
  const answer = ask('service', { target: keeper.id, ...deed });
  expect(answer).toMatchObject(ok ? { ok } : { ok, error: BAG_FULL });
});

test('Auto is over where nobody comes to be fought', () => {
  const { player, ask, pass } = startTrial();
  ask('autoAttack', { enabled: true });
  pass(500);
  expect(player.auto.enabled).toBe(false);
});

/*
 * Plays through the life of a pet in a simulated game: adopting it, calling it out, its collecting
 * and fighting, and the traces it takes to get one. The tests start a fresh trial, set the
 * player's state directly, send commands through `ask` and let game time run with `pass`. What
 * they check is the player's state and the piles on the ground, besides the answers to the
 * commands.
 */
import { expect, test } from 'vitest';
import { LEVEL_XP } from '../../shared/body/town.ts';
import { objectsOn } from '../../shared/world/world.ts';
import { mint } from '../simulation/goods/bag.ts';
import { creditPets } from '../simulation/pets/credit.ts';
import { drop, pilesOf } from '../simulation/goods/piles.ts';
import { placeOf } from '../simulation/places.ts';
import { warp } from '../simulation/moving/travel.ts';
import { dice, startTrial, type Trial } from '../trial.ts';

/**
 * Calls a pet out, or with null sends one back. The slot matters just for sending back: anything
 * but '2' means the first pet, or the second if the first slot is empty.
 */
const call = ({ ask }: Trial, pet: string | null, slot = 'auto') => ask('pet', { pet, slot }).ok;

function withPets(...pets: string[]): Trial {
  const trial = startTrial();
  trial.player.self.pets = pets;
  trial.player.self.skills.combat = LEVEL_XP[9]!;
  return trial;
}

test('Kaew hands over a pet for what it takes, all of it', () => {
  const trial = startTrial();
  const { player, ask } = trial;
  const { self } = player;
  const shop = objectsOn('petShop-inside').find(({ service }) => service === 'petShop')!;
  // One diamond short of 300, and standing right beside the shop.
  Object.assign(self, { mapId: 'petShop-inside', x: shop.x, y: shop.y + 1, coins: 15_000, diamonds: 299 });
  const adopt = (pet: string, payment?: string) =>
    ask('service', { target: shop.id, action: 'adopt', pet, payment }).ok;
  expect(adopt('dog')).toBe(true);
  // These refusals must leave nothing behind: the pets listed at the end of the test are still
  // just the first one and the one bought later.
  expect([
    adopt('dog'),
    adopt('bangkaew'),
    adopt('oniu'),
    adopt('premiumZombie'),
    adopt('whiteMedic', 'diamonds'),
  ]).toEqual([false, false, false, false, false]);
  // Coins and traces are set to exactly the price in gold, so both must end at 0. The first try
  // fails because this pet has several prices and no payment was named.
  Object.assign(self, { coins: 12_000, petTraces: { whiteMedic: 150 } });
  expect(adopt('whiteMedic')).toBe(false);
  expect(adopt('whiteMedic', 'gold')).toBe(true);
  expect(self).toMatchObject({ coins: 0, pets: ['dog', 'whiteMedic'], petTraces: { whiteMedic: 0 } });
});

test('the third pet takes the place of the first, and teams change only where it is safe', () => {
  const trial = withPets('dog', 'cat', 'rat');
  const { self } = trial.player;
  const slots = (): unknown[] => [self.pet, self.petSupport];
  // The first two calls fill 'pet' and 'petSupport'. The third finds both taken and replaces
  // 'pet', which gives rat and cat.
  for (const pet of ['dog', 'cat', 'rat']) expect(call(trial, pet)).toBe(true);
  expect(slots()).toEqual(['rat', 'cat']);
  trial.pass(300);
  expect(trial.player.companions!.map(({ body }) => body.type)).toEqual(['rat', 'cat']);
  // They stand to the left or right of the player's body, which would hide them.
  for (const { body } of trial.player.companions!)
    expect(Math.abs(body.x - body.y - (self.x - self.y))).toBeGreaterThan(1);
  // The first call sends back the rat. The second finds the first slot empty and falls through to
  // the cat, so asking twice for slot 1 clears both.
  call(trial, null, '1');
  call(trial, null, '1');
  expect(slots()).toEqual([null, null]);
  // The Premium zombie is not in the pets this player was given; a running Premium time is what
  // lets them call it.
  self.premiumUntil = trial.game.time + 60_000;
  for (const pet of ['dog', 'premiumZombie']) call(trial, pet);
  for (const slot of ['1', '2']) call(trial, null, slot);
  expect(slots()).toEqual([null, null]);
  // The dog is owned and was called before, so the place alone is the reason for this refusal.
  self.mapId = 'street';
  expect(call(trial, 'dog')).toBe(false);
});

test('a collector brings what its owner asked for, and nothing that is not theirs', () => {
  const trial = withPets('rat');
  const { game, player, ask, pass } = trial;
  const { self } = player;
  const filter = { collectGold: false, itemTypes: ['rope'], itemFilterEnabled: true, itemFilterMode: 'exclude' };
  expect(ask('pet', { action: 'filter', pet: 'rat', category: 'nonsense', ...filter }).ok).toBe(false);
  // A null list is a valid setting and differs from an empty one: it says that no types were
  // picked yet.
  expect(ask('pet', { action: 'filter', pet: 'rat', itemTypes: null }), 'nothing was ever picked').toMatchObject({
    ok: true,
  });
  expect(ask('pet', { action: 'filter', pet: 'rat', ...filter }).ok).toBe(true);
  call(trial, 'rat');
  const items = (...types: string[]) => types.map((type) => mint(game, type));
  const lying = { kind: 'loot' as const, label: 'กอง', locked: 1e6, life: 1e6 };
  // Of this pile the rope is excluded and the 9 coins are not to be collected, so four of the five
  // items should reach the bag.
  drop(game, self, { ...lying, owner: player.id, items: items('scrap', 'rope', 'cloth', 'scrap', 'scrap'), coins: 9 });
  // Half a tile away and so well within reach, but owned by somebody else.
  drop(game, { ...self, x: self.x + 0.5 }, { ...lying, owner: 'somebody', items: items('scrap') });
  const { coins } = self;
  pass(12_000);
  // Skips the two things the bag held before the pet brought anything.
  expect(self.inventory.slice(2).map(({ type }) => type)).toEqual(['scrap', 'cloth', 'scrap', 'scrap']);
  expect(self.coins).toBe(coins);
  expect(pilesOf(game).map((pile) => pile.items.map(({ type }) => type))).toEqual([['rope'], ['scrap']]);
});

test('pets fight beside their owner, learn from it, and heal them', () => {
  const trial = withPets('armoredDog', 'medicDog');
  const { game, player, ask, pass } = trial;
  const { self } = player;
  call(trial, 'armoredDog');
  call(trial, 'medicDog');
  warp(game, player, { mapId: 'street', x: 12, y: 12 });
  player.immortal = true;
  // A low start, so that any value above 20 later on shows that the player was healed.
  self.hp = 20;
  const enemy = placeOf(game, self).enemies[0]!;
  const strikes = new Set<unknown>();
  // The target has to come first: choosing one switches Auto off, and Auto is what keeps the fight
  // going.
  ask('target', { target: enemy.body.id });
  ask('autoAttack', { enabled: true });
  // The callback gathers the pets' strikes while time runs, and ends the wait early once a pet has
  // made a kill and the owner has gained health.
  pass(120_000, () => {
    for (const { id, source } of game.events) if (source === 'pet') strikes.add(id);
    return !!player.career?.deeds.petKills && self.hp > 20;
  });
  expect(strikes.size).toBeGreaterThan(0);
  expect(player.career!.deeds.petKills).toBe(1);
  expect(self.petRecords!.medicDog!.xp).toBeGreaterThan(0);
});

test('traces come from the kinds that leave them, until there are enough', () => {
  const trial = startTrial(dice(7));
  const { game, player } = trial;
  const { self } = player;
  const { enemies } = placeOf(game, { mapId: 'street', x: 0, y: 0 });
  Object.assign(self, { mapId: 'street' });
  // Credits the fall of a made-up enemy without a fight: a copy of the first one in the street,
  // with another kind and boss, lying where the player stands.
  const fall = (kind: string, bossId?: string, times = 1): void => {
    const enemy = { ...enemies[0]!, body: { ...enemies[0]!.body, kind, bossId, x: self.x, y: self.y } };
    for (let i = 0; i < times; i += 1) creditPets(game, player, enemy, 10);
  };
  // Whether a fall leaves a trace is a matter of chance, so 500 of them are checked against a
  // range, 4 to 19. The empty rest shows that this kind leaves traces of no other pet.
  fall('walker', undefined, 500);
  const { bangkaew = 0, ...others } = self.petTraces!;
  expect([bangkaew > 3 && bangkaew < 20, others]).toEqual([true, {}]);
  fall('police', 'riotBoss');
  expect([self.petTraces!.raven, self.petBossKills!.riotBoss]).toEqual([expect.any(Number), 1]);
  // Ten times as many falls as before, yet the count ends at exactly 40 and does not go on
  // growing.
  fall('walker', undefined, 5000);
  expect(self.petTraces!.bangkaew).toBe(40);
});

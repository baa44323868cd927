import { expect, test } from 'vitest';
import {
  activePetBuff,
  gainPetXp,
  initPets,
  oniuBonus,
  petAttackBoost,
  petDefense,
  petLevel,
  petProgress,
  petValue,
  selectedPets,
  type PetOwner,
} from './pets.ts';
import { whiteMedicCooldown } from './white-medic-pet.ts';

const NOW = 1_000_000;
/** Combat experience of the levels 3 and 10. */
const [LEVEL_3, LEVEL_10] = [2000, 551_500];

const owner = (extra: Partial<PetOwner>, combat = LEVEL_10): PetOwner => ({
  mapId: 'street',
  x: 5,
  y: 5,
  serverTime: NOW,
  skills: { combat },
  pets: ['dog', 'cat', 'monitor', 'oniu', 'bangkaew', 'whiteMedic'],
  ...extra,
});
const beside = (type: string, x = 5): { type: string; mapId: string; x: number; y: number } => ({
  type,
  mapId: 'street',
  x,
  y: 5,
});

test('a pet waits one level above its owner', () => {
  const p = owner({ pet: 'dog', petRecords: { dog: { xp: 840 } } }, LEVEL_3);
  gainPetXp(p, 500);
  expect(p.petRecords?.dog?.xp).toBe(850);
  p.petRecords = { dog: { xp: 5000 } };
  gainPetXp(p, 500);
  expect(p.petRecords.dog?.xp).toBe(5000);
  expect(petProgress(p, 'dog')).toEqual({ level: 3, xp: 500, nextXp: 500, capped: true });
});

test('the infection pet stops at level 5; one-level pets learn nothing', () => {
  const p = owner({ pet: 'whiteMedic', petSupport: 'oniu' });
  gainPetXp(p, 99_999);
  expect([p.petRecords?.whiteMedic?.xp, petLevel(p, 'whiteMedic')]).toEqual([1750, 5]);
  expect(p.petRecords?.oniu?.xp).toBe(0);
  expect(petProgress(p, 'oniu')).toEqual({ level: 1, xp: 0, nextXp: 0, capped: true });
  expect(petLevel(p, 'constructor')).toBe(1);
});

test.each<[Partial<PetOwner>, string[]]>([
  [{ pet: 'dog', petSupport: 'dog' }, ['dog']],
  [{ pet: 'raven', petSupport: 'cat' }, ['cat']],
  [{ pet: 'toString', petSupport: 'cat' }, ['cat']],
  [{ pet: 'premiumZombie', premiumUntil: NOW + 1 }, ['premiumZombie']],
  [{ pet: 'premiumZombie', premiumUntil: NOW + 1, paymentHold: true }, []],
])('%o calls %o', (slots, called) => {
  expect(selectedPets(owner(slots))).toEqual(called);
});

test('the premium pet moves from its old slot to the first free one', () => {
  const slots = (record: Partial<PetOwner>) => {
    const p = owner(record);
    initPets(p);
    return [p.pet, p.petSupport, p.petPremium];
  };
  expect(slots({ petPremium: 'premiumZombie' })).toEqual(['premiumZombie', null, null]);
  expect(slots({ pet: 'dog', petSupport: 'premiumZombie' })).toEqual(['dog', 'premiumZombie', null]);
  expect(slots({ pet: 'dog', petSupport: 'cat', petPremium: 'premiumZombie' })).toEqual(['dog', 'cat', null]);
});

test('pets help only from close by, and only the living', () => {
  const near = owner({ pet: 'monitor', petEntities: [beside('monitor', 9)] });
  expect(petDefense(near)).toBeCloseTo(0.02);
  expect(activePetBuff({ ...near, petEntities: [beside('monitor', 9.01)] }, 'monitor')).toBe(false);
  expect(activePetBuff({ ...near, mapId: 'market' }, 'monitor')).toBe(false);
  expect(petDefense({ ...near, deadUntil: NOW + 9 })).toBe(0);
  expect(oniuBonus(owner({ pet: 'oniu', companion: beside('oniu') }))).toEqual({ weight: 50_000, speed: 0.05 });
});

test('an attack gains at least 1, and no more than the pet can deal in that time', () => {
  const cat = owner({ pet: 'cat', petEntities: { cat: beside('cat') }, petRecords: { cat: { xp: 0 } } });
  expect(petAttackBoost(cat, 100, 1000)).toBe(1);
  expect(petAttackBoost(cat, 1, 100)).toBe(1);
  cat.petRecords = { cat: { xp: 21_950 } };
  expect(petAttackBoost(cat, 500, 500)).toBe(2);
  const both = owner({ pet: 'cat', petSupport: 'bangkaew', petEntities: [beside('cat'), beside('bangkaew')] });
  expect(petAttackBoost(both, 10, 1000)).toBe(3);
  expect(petValue([5, 14], 5)).toBe(9);
});

test.each([
  [0, 60_000],
  ['x', 60_000],
  [1, 60_000],
  [3.9, 57_000],
  [7, 54_000],
])('a medic pet of level %s rests %s ms', (level, ms) => {
  expect(whiteMedicCooldown(level)).toBe(ms);
});

import { playerProgression, type CombatRecord } from '../body/town.ts';
import { PREMIUM_PET_REACH } from '../economy/premium.ts';
import { premiumActive, type Membership } from '../economy/trade.ts';
import { own } from '../kit/own.ts';
import { ONIU_PET } from './oniu-offer.ts';
import type { PetDefinition, PetRange } from './pet-definition.ts';
import { WHITE_MEDIC_PET, WHITE_MEDIC_PET_ID } from './white-medic-pet.ts';

export const PREMIUM_PET_ID = 'premiumZombie';

/** What a kill gives to pets, and to the search for new ones. */
export const PET_CREDIT = Object.freeze({
  /** Only pets within this many tiles of the enemy get experience. */
  near: 8,
  /** Share of its owner's damage that a pet gets as experience. */
  xpShare: 0.5,
  traceChance: 0.02,
  bossTraces: { least: 2, most: 4 },
});

/** Level from which the owner can filter what a gathering pet picks up. */
export const PET_FILTER_LEVEL = 5;

type Extras = Partial<PetDefinition>;

const pet = (name: string, role: string, price: Extras, values: Extras): PetDefinition => ({
  name,
  role,
  gold: 0,
  traces: 0,
  kinds: [],
  speed: 3.2,
  range: 1.5,
  cooldown: 2000,
  ...price,
  ...values,
});

const gold = (amount: number, traces = 0, ...kinds: string[]): Extras => ({ gold: amount, traces, kinds });
const diamonds = (amount: number): Extras => ({ diamonds: amount });
const collector = (range: PetRange, ms: number, collectCount: number): Extras => ({
  collectRange: range,
  collectMs: [ms, ms],
  collectCount,
});

export const PET_CATALOG = Object.freeze<Record<string, PetDefinition>>({
  [WHITE_MEDIC_PET_ID]: WHITE_MEDIC_PET,
  dog: pet('น้องกล้า · สุนัขกู้ภัย', 'attack', gold(6000), { damage: [5, 14] }),
  cat: pet('แมวจร', 'attackBuff', gold(4000), { attackBonus: [0.01, 0.05], bonusDpsCap: [1.6, 4.8] }),
  bangkaew: pet('บางแก้ว', 'attackBuff', gold(10_000, 40, 'walker', 'resident', 'housekeeper'), {
    attackBonus: [0.02, 0.1],
    minimumAttackBoost: 2,
  }),
  medicDog: pet('สุนัขพยาบาล', 'heal', gold(14_000, 70, 'nurse', 'hazmat'), { heal: [0.01, 0.03], cooldown: 15_000 }),
  monitor: pet('ตะกวด', 'defense', gold(12_500, 70, 'slime', 'brute', 'drowned'), { defense: [0.02, 0.08] }),
  luckyCat: pet('แมวกวักจร', 'materialChance', gold(15_000, 100, 'vendor', 'commuter', 'clerk'), {
    materialBonus: [0.05, 0.15],
  }),
  raven: pet('อีกา', 'materialExtra', gold(16_000, 100, 'police', 'signaler', 'porter'), {
    extraMaterialChance: [0.02, 0.08],
  }),
  rat: pet('หนูแกมเบีย', 'collector', gold(12_500, 70, 'worker', 'porter', 'driver'), collector([1, 2], 2500, 3)),
  armoredDog: pet('สุนัขกู้ภัยเกราะ', 'attack', gold(17_500, 100, 'police', 'hazmat'), {
    damage: [10, 28],
    cooldown: 3000,
    bosses: ['riotBoss', 'surgeonBoss', 'portBoss'],
  }),
  corgi: pet('คอร์กี้ส่งเสบียง', 'collector', diamonds(299), collector([2, 4], 1875, 3)),
  packCat: pet('แมวสะพายกระเป๋า', 'collector', diamonds(299), collector([2, 4], 1875, 3)),
  robotDog: pet('สุนัขหุ่นยนต์', 'collector', diamonds(399), collector([2, 4], 1250, 4)),
  oniu: ONIU_PET,
  [PREMIUM_PET_ID]: pet(
    'ซอมบี้สูทเก่า',
    'collector',
    { premiumOnly: true, oneLevel: true },
    collector([PREMIUM_PET_REACH, PREMIUM_PET_REACH], 2500, 2),
  ),
});

export const PET_ROLES: Readonly<Record<string, string>> = Object.freeze({
  carryBuff: `เพิ่มน้ำหนักเจ้าของ ${ONIU_PET.carryWeight! / 1000} กก. · เดินเร็วขึ้น ${100 * ONIU_PET.ownerSpeedPercent!}%`,
  infectionCare: 'ลดการติดเชื้อ',
  attack: 'ช่วยโจมตี',
  attackBuff: 'เพิ่มพลังโจมตีเจ้าของ · ไม่โจมตีเอง',
  heal: `ฮีลทุก ${PET_CATALOG.medicDog!.cooldown / 1000} วินาที`,
  defense: 'เพิ่มค่าป้องกัน',
  materialChance: 'เพิ่มโอกาสดรอปวัสดุคราฟ',
  materialExtra: 'ลุ้นวัสดุคราฟเพิ่ม 1 ชิ้น',
  collector: 'ช่วยเก็บของ',
});

/** Total experience of levels 1 to 10. */
export const PET_XP: readonly number[] = Object.freeze([0, 100, 350, 850, 1750, 3250, 5650, 9250, 14_450, 21_950]);

const EXTRA_COLLECTORS = ['corgi', 'packCat', 'robotDog'];
/** Tiles from its owner within which a pet's bonuses apply. */
const BUFF_RANGE = 4;

interface PetEntity {
  type?: string;
  mapId?: string;
  x: number;
  y: number;
}

export interface PetOwner extends Membership, CombatRecord {
  pets?: string[] | null;
  petRecords?: Record<string, { xp?: number }> | null;
  petTraces?: Record<string, number> | null;
  petBossKills?: Record<string, number> | null;
  petFilters?: Record<string, unknown> | null;
  pet?: string | null;
  petSupport?: string | null;
  petPremium?: string | null;
  petEntities?: readonly (PetEntity | null)[] | Readonly<Record<string, PetEntity | null>> | null;
  companion?: PetEntity | null;
  collector?: PetEntity | null;
  premiumCollector?: PetEntity | null;

  mapId?: string;
  x?: number;
  y?: number;
  deadUntil?: number | null;
  serverTime?: number;
}

const clockOf = (p: PetOwner): number => p.serverTime ?? Date.now();
const ownerLevel = (p: PetOwner): number => playerProgression(p).level;
const petXp = (p: PetOwner, id: string): number => Math.max(0, own(p.petRecords ?? {}, id)?.xp || 0);
const topLevel = (id: string): number => own(PET_CATALOG, id)?.maxLevel ?? PET_XP.length;
const threshold = (level: number): number => PET_XP[level - 1] ?? Infinity;

export function petValue(range: PetRange | undefined, level: number): number {
  if (!range) return 0;
  const [first, last] = range;
  return first + ((last - first) * (Math.min(10, Math.max(1, level)) - 1)) / 9;
}

export const petOwned = (p: PetOwner, id: string, now = clockOf(p)): boolean =>
  id === PREMIUM_PET_ID ? premiumActive(p, now) : (p.pets?.includes(id) ?? false);

export function petLevel(p: PetOwner, id: string): number {
  if (own(PET_CATALOG, id)?.oneLevel) return 1;
  const reached = PET_XP.filter((xp) => petXp(p, id) >= xp).length;
  return Math.min(reached, topLevel(id), ownerLevel(p));
}

export function petProgress(p: PetOwner, id: string): { level: number; xp: number; nextXp: number; capped: boolean } {
  const level = petLevel(p, id);
  if (own(PET_CATALOG, id)?.oneLevel || level >= topLevel(id)) return { level, xp: 0, nextXp: 0, capped: true };
  const nextXp = threshold(level + 1) - threshold(level);
  const xp = Math.min(nextXp, Math.max(0, petXp(p, id) - threshold(level)));
  return { level, xp, nextXp, capped: level >= ownerLevel(p) };
}

/** The pets called out, the first slot's first. */
export function selectedPets(p: PetOwner, now = clockOf(p)): string[] {
  const called = [p.pet, p.petSupport === p.pet ? null : p.petSupport];
  return called.filter((id): id is string => !!id && !!own(PET_CATALOG, id) && petOwned(p, id, now));
}

export const isExtraCollector = (id: string): boolean => EXTRA_COLLECTORS.includes(id);

/** Completes a pet record; older ones kept the premium pet in a slot of its own. */
export function initPets(p: PetOwner): void {
  p.pets ??= [];
  p.petRecords ??= {};
  p.petTraces ??= {};
  p.petBossKills ??= {};
  p.petFilters ??= {};
  p.petSupport ??= null;
  p.petPremium ??= null;
  if (p.petSupport === PREMIUM_PET_ID) {
    p.petPremium = PREMIUM_PET_ID;
    p.petSupport = null;
  }
  if (p.petPremium === PREMIUM_PET_ID) {
    if (!p.pet) p.pet = PREMIUM_PET_ID;
    else if (!p.petSupport) p.petSupport = PREMIUM_PET_ID;
    p.petPremium = null;
  }
  for (const id of [...p.pets, PREMIUM_PET_ID])
    if (own(PET_CATALOG, id) && !own(p.petRecords, id)) p.petRecords[id] = { xp: 0 };
}

/** Adds experience; a pet can be at most one level above its owner. */
export function gainPetXp(p: PetOwner, amount: number, eligible?: readonly string[] | null, now = clockOf(p)): void {
  initPets(p);
  const cap = Math.min(PET_XP.length, ownerLevel(p));
  for (const id of selectedPets(p, now)) {
    const record = own(p.petRecords ?? {}, id);
    if (!record || own(PET_CATALOG, id)?.oneLevel || (eligible && !eligible.includes(id))) continue;
    const limit = threshold(cap >= topLevel(id) ? topLevel(id) : cap + 1);
    const xp = petXp(p, id);
    if (xp < limit) record.xp = Math.min(limit, xp + Math.max(0, amount));
  }
}

/** Whether this pet is called and its owner is alive and near. */
export function activePetBuff(p: PetOwner, id: string): boolean {
  if (p.deadUntil) return false;
  const out = [...Object.values(p.petEntities ?? {}), p.companion, p.collector, p.premiumCollector];
  return out.some(
    (pet) =>
      pet?.type === id && pet.mapId === p.mapId && Math.hypot(pet.x - (p.x ?? NaN), pet.y - (p.y ?? NaN)) <= BUFF_RANGE,
  );
}

const helpers = (p: PetOwner): PetHelper[] =>
  selectedPets(p)
    .filter((id) => activePetBuff(p, id))
    .flatMap((id) => {
      const definition = own(PET_CATALOG, id);
      return definition ? [{ definition, level: petLevel(p, id) }] : [];
    });

interface PetHelper {
  definition: PetDefinition;
  level: number;
}

export const petAttackBonus = (p: PetOwner): number =>
  helpers(p).reduce((sum, { definition, level }) => sum + petValue(definition.attackBonus, level), 0);

export const petDefense = (p: PetOwner): number =>
  helpers(p).reduce((sum, { definition, level }) => sum + petValue(definition.defense, level), 0);

/** Damage that pets add to one attack: at least 1 each, limited by their damage per second. */
export function petAttackBoost(p: PetOwner, baseDamage: number, cooldown: number): number {
  return helpers(p).reduce((sum, { definition, level }) => {
    const { attackBonus, bonusDpsCap, minimumAttackBoost = 1 } = definition;
    if (!attackBonus) return sum;
    const cap = bonusDpsCap ? Math.floor((petValue(bonusDpsCap, level) * cooldown) / 1000) : Infinity;
    const boost = Math.min(Math.round(baseDamage * petValue(attackBonus, level)), cap);
    return sum + Math.max(minimumAttackBoost, boost);
  }, 0);
}

export function oniuBonus(p: PetOwner): { weight: number; speed: number } {
  const carrier = helpers(p).find(({ definition }) => definition === ONIU_PET)?.definition;
  return { weight: carrier?.carryWeight ?? 0, speed: carrier?.ownerSpeedPercent ?? 0 };
}

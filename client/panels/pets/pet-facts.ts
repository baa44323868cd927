/*
 * Turns pet definitions from the shared catalogue into Thai texts and small pieces of markup for
 * the pet panels. An ability text starts in talentOf, which reduces a pet to one talent; that
 * talent is the key into one of three tables, for the shop, the collection or a single level. The
 * catalogue holds shares of 1 and milliseconds, and the helpers here turn them into percent and
 * seconds at the last moment. No state is kept, but TRACES and CADENCES are worked out once, on
 * import, so the catalogue must be ready by then.
 */
import { amount } from '../../language/numbers.ts';
import type { PetDefinition, PetRange } from '../../../shared/companions/pet-definition.ts';
import {
  PET_CATALOG,
  PET_CREDIT,
  PET_FILTER_LEVEL,
  PET_ROLES,
  PET_XP,
  petValue,
} from '../../../shared/companions/pets.ts';
import { WHITE_MEDIC_PET_ID, whiteMedicCooldown } from '../../../shared/companions/white-medic-pet.ts';
import { materialDropChances } from '../../../shared/crafting/crafting.ts';
import { BOSSES } from '../../../shared/enemies/bosses.ts';
import { ZOMBIES } from '../../../shared/enemies/zombies.ts';
import { MAPS, SPAWNS } from '../../../shared/world/world.ts';
import { type Markup, markup } from '../../kit/drawing/markup.ts';

/** Facts about pets for shop, collection and encyclopedia, all from the catalogue. */

export const PETS: readonly (readonly [id: string, pet: PetDefinition])[] = Object.entries(PET_CATALOG);

/**
 * Pets can share a drawing through artId. An id without an entry is used as the folder name
 * itself, so this does not throw on an unknown pet, while traceIcon does.
 */
export function petPicture(id: string, size: number, alt = ''): Markup {
  const art = PET_CATALOG[id]?.artId ?? id;
  return markup`<img class="pet-picture" src="/assets/pets-v1/${art}/front.png" width="${size}" height="${size}" alt="${alt}" loading="lazy" />`;
}

export const traceIcon = (id: string): Markup =>
  markup`<img class="pet-trace" src="/assets/pet-traces-v1/${id}.png" width="48" height="48" alt="เศษร่องรอย ${PET_CATALOG[id]!.name}" />`;

/** The price of the pet that can be bought in two ways. */
export function dualCost(): string {
  // Reads one fixed entry, whichever pet costOf was asked about, so the text fits as long as this
  // is the one pet with adoptionOptions.
  const { diamonds, gold, traces } = PET_CATALOG[WHITE_MEDIC_PET_ID]!;
  return `${diamonds} เพชร หรือ ${amount(gold)} ทอง + ${traces} ร่องรอย`;
}

/**
 * Diamonds win when both prices are set; zero or missing diamonds fall through to gold.
 */
export const singleCost = ({ diamonds, gold }: PetDefinition): string =>
  diamonds ? `${diamonds} เพชร` : `${amount(gold)} ทอง`;

/**
 * adoptionOptions is tested first because singleCost would show the diamond price alone and drop
 * the gold and traces.
 */
export const costOf = (pet: PetDefinition): string => (pet.adoptionOptions ? dualCost() : singleCost(pet));

/** Joins names as separate elements, so that each is translated on its own. */
export const listed = (names: readonly string[], signs: readonly string[] = []): Markup =>
  markup`${names.map((name, i) => markup`${i > 0 && ' / '}${signs[i]}<span>${name}</span>`)}`;

export const tracedKinds = ({ kinds }: PetDefinition): Markup => listed(kinds.map((kind) => ZOMBIES[kind]!.name));

/**
 * Keeps the order of the ids. bossesDone depends on that, as it builds its signs from the same
 * list and listed pairs name and sign by index. An id missing from BOSSES throws.
 */
const namesOf = (bosses: readonly string[]): string[] => bosses.map((id) => BOSSES[id]!.name);

export const bossNames = ({ bosses = [] }: PetDefinition): Markup => listed(namesOf(bosses));

/** The bosses that must be defeated for a pet, and whether they were. */
export const bossesDone = ({ bosses = [] }: PetDefinition, kills: Readonly<Record<string, number>> = {}): Markup =>
  listed(
    namesOf(bosses),
    bosses.map((id) => (kills[id] ? '✓ ' : '○ ')),
  );

/**
 * Not rounded, so 2500 ms reads 2.5.
 */
const seconds = (ms: number): number => ms / 1000;
/**
 * Takes the first level's pause; a pet without collectMs gives 0.
 */
const collectSeconds = ({ collectMs = [0, 0] }: PetDefinition): number => seconds(collectMs[0]);
/**
 * Share to whole percent. Rounding also hides floating-point dust: 0.07 * 100 is 7.000000000000001
 * in JavaScript and becomes 7.
 */
const whole = (value: number): number => Math.round(value * 100);

/** Abilities of pets; each has its own texts. */
type Talent =
  | 'infectionCare'
  | 'carryBuff'
  | 'oneLevel'
  | 'damage'
  | 'attackBonus'
  | 'heal'
  | 'defense'
  | 'materialBonus'
  | 'extraMaterialChance'
  | 'collect';

/**
 * The order of the tests decides the text. A role with its own wording comes first, so a carryBuff
 * pet that also has oneLevel is described by what it carries, not as a collector. What matches
 * nothing counts as a collector.
 */
function talentOf(pet: PetDefinition): Talent {
  if (pet.role === 'infectionCare' || pet.role === 'carryBuff') return pet.role;
  if (pet.oneLevel) return 'oneLevel';
  const talents = ['damage', 'attackBonus', 'heal', 'defense', 'materialBonus', 'extraMaterialChance'] as const;
  // The first field present wins, so a pet with both damage and heal is described by damage alone.
  // A range is an array and therefore counts as present even when it is 0 to 0.
  return talents.find((talent) => pet[talent]) ?? 'collect';
}

/** Where pets find materials: those of the outer districts and along the canal are only their own zombies'. */
function materialGrounds(): string {
  // Maps without spawns are left out below, since there is nothing to hunt there.
  const hunted = new Set(SPAWNS.map(({ mapId }) => mapId));
  // A map is rich when materialDropChances returns at least one entry at the upper end of its
  // level range. A map without a range counts as 0 to 0.
  const grounds = Object.values(MAPS).flatMap(({ id, label, levelRange: [from, to] = [0, 0] }) =>
    hunted.has(id) ? { label, from, to, rich: Object.keys(materialDropChances(id, to, '')).length > 0 } : [],
  );
  // The highest level reached by a rich map. The 0 for poor maps keeps them from raising it.
  const top = Math.max(...grounds.map(({ rich, to }) => (rich ? to : 0)));
  // Names the poor maps that start within the limit. With rich maps ending at 20 and 40 the top is
  // 40: a poor map for 30 to 35 is listed as an exception, one starting at 45 is not, because the
  // limit already rules it out.
  const poor = grounds.filter(({ rich, from }) => !rich && from <= top);
  return `เฉพาะพื้นที่ถึง Lv.${top} ยกเว้น ${poor.map(({ label }) => label).join(' / ')}`;
}

/**
 * traceChance is a share of 1, so 0.05 would be shown as 5%.
 */
const { traceChance, bossTraces } = PET_CREDIT;
/** Chances of pet traces from ordinary enemies and from bosses. */
export const TRACES = { chance: `${traceChance * 100}%`, ofBosses: `${bossTraces.least}–${bossTraces.most}` };

/**
 * Being a Record over Talent, it makes the compiler ask for a text in each table when a talent is
 * added.
 */
type Told = Readonly<Record<Talent, (pet: PetDefinition) => string>>;

/** A range of values from the first level to the last, as "1–3". */
const between = (range: PetRange = [0, 0]): string => range.map(whole).join('–');
/** What a chance of 20% becomes with the last level's bonus. */
const raised = (bonus: PetRange = [0, 0]): number => Math.round(20 * (1 + bonus[1]));
/**
 * The number of entries in PET_XP is taken as the highest level.
 */
const TOP_LEVEL = PET_XP.length;

/**
 * Used by both tables. The weight is divided by 1000 for kilograms, so 5000 reads 5.
 * ownerSpeedPercent is a share in spite of its name: 0.1 reads 10%.
 */
const carrying = ({ carryWeight = 0, ownerSpeedPercent = 0 }: PetDefinition): string =>
  `เพิ่มน้ำหนักในตัวเจ้าของ ${carryWeight / 1000} กก. · เดินเร็วขึ้น ${whole(ownerSpeedPercent)}% เมื่อเรียกออกเดินทาง · Lv.1 เท่านั้น`;

/** Seconds between two treatments at the first and the last level. */
export const treatments = ({ maxLevel }: PetDefinition): number[] =>
  [1, maxLevel].map((level) => seconds(whiteMedicCooldown(level)));

/**
 * Equal ends give one number: 2000 and 2000 read as every 2 seconds. With 3000 and 1500 the text
 * names 3 seconds at the first level and 1.5 at the last.
 */
const interval = ({ collectMs = [0, 0] }: PetDefinition): string => {
  const [first, last] = collectMs.map(seconds);
  return first === last ? `ทุก ${first} วินาที` : `${first} วินาทีที่ Lv.1 ลดเหลือ ${last} วินาทีที่ Lv.${PET_XP.length}`;
};

/** Texts for the shop. */
const IN_SHOP: Told = {
  // A pet with this role must have cooldownReduction, because spreading undefined into Math.max
  // throws.
  infectionCare: (pet) =>
    `ลดเชื้อเฉพาะเจ้าของที่เรียกใช้ครั้งละ ${pet.infectionReduction}% ทุก ${treatments(pet).join('–')} วินาที · Lv.1–${pet.maxLevel} · ลดช่วงรอสูงสุด ${whole(Math.max(...pet.cooldownReduction!))}% · ไม่ฮีล HP`,
  carryBuff: carrying,
  oneLevel: (pet) =>
    `เก็บของดรอปของเจ้าของในระยะ ${pet.collectRange![0]} ช่อง ทุก ${collectSeconds(pet)} วินาที · สูงสุด ${pet.collectCount} ชิ้น/ครั้ง · Lv.1 เท่านั้น ไม่มี EXP · ตั้งตัวกรองประเภท/เกรดและการเก็บทองได้`,
  // Damage is in points, not a share, so it is not multiplied by 100.
  damage: ({ damage = [0, 0], cooldown }) =>
    `โจมตีศัตรูเอง ${damage[0]}–${damage[1]} หน่วยต่อครั้ง · ทุก ${seconds(cooldown)} วินาที`,
  attackBonus: ({ attackBonus, minimumAttackBoost = 1 }) =>
    `เพิ่มดาเมจที่เจ้าของทำ ${between(attackBonus)}% อย่างน้อย ${minimumAttackBoost} หน่วย · ไม่โจมตีเอง`,
  // The example applies the shares to 1,000 HP: 0.01 and 0.03 read 1–3% and then 10–30.
  heal: ({ heal = [0, 0], cooldown }) =>
    `ฟื้น HP เจ้าของ ${between(heal)}% ของ HP สูงสุด ทุก ${seconds(cooldown)} วินาที เช่น HP สูงสุด 1,000 จะฟื้น ${heal.map((share) => share * 1000).join('–')}`,
  // With 0.05 and 0.2 the example turns a defense of 100 into 105–120.
  defense: ({ defense = [0, 0] }) =>
    `เพิ่มค่าป้องกันเจ้าของ ${between(defense)}% เช่น ค่าป้องกันเดิม 100 จะเป็น ${defense.map((share) => 100 + whole(share)).join('–')}`,
  // The bonus multiplies the existing chance instead of being added to it: a last value of 0.5
  // turns 20% into 30%, not 70%.
  materialBonus: ({ materialBonus }) =>
    `เพิ่มโอกาสดรอปวัสดุคราฟ ${between(materialBonus)}% ของโอกาสเดิม · เช่น 20% เป็น ${raised(materialBonus)}% ที่ Lv.${TOP_LEVEL}`,
  extraMaterialChance: ({ extraMaterialChance }) =>
    `โอกาส ${between(extraMaterialChance)}% ได้วัสดุคราฟเพิ่ม 1 ชิ้น · สุ่มตามแผนที่ เลเวล และความหายากเดิม · ไม่รวมของบอสหรือของพิเศษ · ${materialGrounds()}`,
  collect: (pet) =>
    `เดินไปเก็บของในระยะ ${pet.collectRange![0]}–${pet.collectRange![1]} ช่อง · เว้นช่วงเก็บ ${interval(pet)} · สูงสุด ${pet.collectCount} ชิ้น/ครั้ง`,
};

/**
 * Puts the sign on both ends, as in 5%–20%, so callers must not add another; between leaves it to
 * them.
 */
const percents = (range: PetRange = [0, 0]): string => range.map((value) => `${whole(value)}%`).join('–');

/** Texts for the player's collection. */
const IN_COLLECTION: Told = {
  infectionCare(pet) {
    const [first, last] = treatments(pet);
    return `ลดเชื้อเฉพาะเจ้าของที่เรียกใช้ครั้งละ ${pet.infectionReduction}% · ทุก ${first} วินาทีที่ Lv.1 เหลือ ${last} วินาทีที่ Lv.${pet.maxLevel} · ไม่ฮีล HP`;
  },
  carryBuff: carrying,
  oneLevel: (pet) =>
    `เก็บของดรอปของเจ้าของในระยะ ${pet.collectRange![0]} ช่อง ทุก ${collectSeconds(pet)} วินาที · สูงสุด ${pet.collectCount} ชิ้น/ครั้ง · มีเลเวลเดียว`,
  damage: ({ damage = [0, 0], cooldown }) => `ช่วยโจมตี ${damage.join('–')} หน่วย ทุก ${seconds(cooldown)} วินาที`,
  attackBonus: ({ attackBonus, minimumAttackBoost = 1 }) =>
    `เพิ่มดาเมจเจ้าของ ${percents(attackBonus)} อย่างน้อย ${minimumAttackBoost} หน่วย · ไม่โจมตีเอง`,
  heal: ({ heal, cooldown }) => `ฟื้นฟู ${percents(heal)} ของ HP สูงสุด ทุก ${seconds(cooldown)} วินาที`,
  defense: ({ defense }) => `เพิ่มค่าป้องกัน ${percents(defense)}`,
  materialBonus: ({ materialBonus }) =>
    `เพิ่มโอกาสวัสดุคราฟ ${percents(materialBonus)} ของโอกาสเดิม · 20% เป็น ${raised(materialBonus)}% ที่ Lv.${TOP_LEVEL}`,
  extraMaterialChance: ({ extraMaterialChance }) =>
    `โอกาส ${percents(extraMaterialChance)} ได้วัสดุคราฟเพิ่ม 1 ชิ้น · ความหายากเดิม · ไม่รวมของบอสหรือของพิเศษ · ${materialGrounds()}`,
  // The Set merges equal pauses, so 2000 and 2000 read 2 while 3000 and 1500 read 3–1.5.
  collect({ collectRange = [0, 0], collectMs = [0, 0], collectCount }) {
    const pause = [...new Set(collectMs.map(seconds))].join('–');
    return `เก็บของระยะ ${collectRange.join('–')} ช่อง ทุก ${pause} วินาที · สูงสุด ${collectCount} ชิ้น/ครั้ง · ตั้งค่าเก็บทองได้ทันที · Lv.${PET_FILTER_LEVEL} ปลดล็อกตัวกรองอื่น`;
  },
};

export const petAbility = (pet: PetDefinition): string => IN_SHOP[talentOf(pet)](pet);
export const ownPetAbility = (pet: PetDefinition): string => IN_COLLECTION[talentOf(pet)](pet);

/**
 * Keeps at most two decimals. Going back through Number drops trailing zeros, so 2.50 reads 2.5
 * and 3.00 reads 3.
 */
const figure = (value: number): string => amount(Number(value.toFixed(2)));
/**
 * Finer than whole, because the levels in between often differ by less than one percent: 0.0125
 * reads 1.25 here, where whole would give 1.
 */
const percentAt = (range: PetRange | undefined, level: number): string => figure(petValue(range, level) * 100);

/**
 * Serves collectors with and without levels; the count does not depend on the level.
 */
const collectAt = ({ collectRange, collectMs, collectCount }: PetDefinition, level: number): string =>
  `เก็บของระยะ ${figure(petValue(collectRange, level))} ช่อง · เว้นช่วง ${figure(seconds(petValue(collectMs, level)))} วินาที · สูงสุด ${collectCount} ชิ้น/ครั้ง`;

/** Values at one level, for the encyclopedia's tables. */
const AT_LEVEL: Readonly<Record<Talent, (pet: PetDefinition, level: number) => string>> = {
  // Has no value that changes with the level, so the role's description stands in for one.
  carryBuff: () => PET_ROLES.carryBuff!,
  infectionCare: ({ infectionReduction }, level) =>
    `ลดเชื้อเฉพาะเจ้าของที่เรียกใช้ครั้งละ ${infectionReduction}% ทุก ${seconds(whiteMedicCooldown(level))} วินาที`,
  oneLevel: collectAt,
  // Rounded to whole points, unlike the percentages below.
  damage: ({ damage, cooldown }, level) =>
    `ช่วยตี ${Math.round(petValue(damage, level))} หน่วย/ครั้ง · ทุก ${seconds(cooldown)} วินาที`,
  attackBonus: ({ attackBonus }, level) => `เพิ่มดาเมจเจ้าของ ${percentAt(attackBonus, level)}% · ไม่ตีเอง`,
  heal: ({ heal, cooldown }, level) => `ฮีล ${percentAt(heal, level)}% ของ HP สูงสุด · ทุก ${seconds(cooldown)} วินาที`,
  defense: ({ defense }, level) => `เพิ่มค่าป้องกันเจ้าของ ${percentAt(defense, level)}%`,
  materialBonus: ({ materialBonus }, level) => `เพิ่มโอกาสวัสดุคราฟ ${percentAt(materialBonus, level)}% ของโอกาสเดิม`,
  extraMaterialChance: ({ extraMaterialChance }, level) =>
    `โอกาส ${percentAt(extraMaterialChance, level)}% ได้วัสดุคราฟเพิ่ม 1 ชิ้น`,
  collect: collectAt,
};

export const petAbilityAt = (pet: PetDefinition, level: number): string => AT_LEVEL[talentOf(pet)](pet, level);

/** How often a pet picks things up, and how many at a time. */
export const cadenceOf = (id: string): { every: number; most: number } => {
  // The id must be in the catalogue. A pet without collectCount reports 0 pieces instead of
  // undefined.
  const pet = PET_CATALOG[id]!;
  return { every: collectSeconds(pet), most: pet.collectCount ?? 0 };
};

/**
 * The corgi row speaks for two pets but its pace is looked up under corgi alone, so the two must
 * keep the same pace and count.
 */
const CADENCES: readonly (readonly [id: string, label: string])[] = [
  ['rat', 'หนูแกมเบีย (ทอง)'],
  ['premiumZombie', 'ซอมบี้ Premium'],
  ['corgi', `คอร์กี้ / แมวสะพายกระเป๋า (${PET_CATALOG.corgi!.diamonds} เพชร)`],
  ['robotDog', `สุนัขหุ่นยนต์ (${PET_CATALOG.robotDog!.diamonds} เพชร)`],
];

/**
 * The closing text says that the pace is the same at all levels. cadenceOf reads the first level
 * only, so this holds while the listed pets have equal ends in collectMs.
 */
export const collectorCadenceSummary = (): Markup => markup`
  <b>สัตว์เก็บของเก็บได้เร็วแค่ไหน?</b><br />
  ${CADENCES.map(([id, label]) => {
    const { every, most } = cadenceOf(id);
    return markup`${`${label}: ทุก ${every} วินาที · สูงสุด ${most} ชิ้น/ครั้ง`}<br />`;
  })}
  หยิบจากกองที่เดินไปถึง โดยกองทองนับเป็น 1 รายการ ความถี่นี้คงที่ทุกเลเวล; ถ้าของอยู่ไกล ไม่มีสิทธิ์เก็บ หรือกระเป๋าเต็ม จะไม่เก็บตามเวลาที่ระบุ`;

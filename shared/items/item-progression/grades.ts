import { craftingProgression } from '../../crafting/crafting-mastery.ts';
import { own } from '../../kit/own.ts';
import type { Grade, GradeRoll } from '../../types/item.ts';

export interface Rarity {
  name: string;
  color: string;
  /** Factor of the enhancement fee. */
  cost: number;
  /** Factor for a piece's stats, 1 if missing. */
  quality?: number;
}

export const RARITIES = Object.freeze<Record<Grade, Rarity>>({
  Common: { name: 'ธรรมดา', color: '#bbc3c6', cost: 1, quality: 1 },
  Uncommon: { name: 'ไม่ธรรมดา', color: '#76d89b', cost: 1.2, quality: 1.05 },
  Rare: { name: 'หายาก', color: '#75baff', cost: 1.5 },
  Epic: { name: 'มหากาพย์', color: '#c19aff', cost: 1.5, quality: 1.15 },
  Legendary: { name: 'ตำนาน', color: '#f3c565', cost: 2, quality: 1.25 },
  Divine: { name: 'พระเจ้า', color: '#ff91c8', cost: 3, quality: 1.4 },
  Cosmic: { name: 'Cosmic', color: '#00e5ff', cost: 4, quality: 1.6 },
});

const TICKETS = 100_000;

/** Chances of each rarity for new equipment. Rare isn't among them any more, but older pieces still have it. */
export const GRADE_ROLLS = Object.freeze<readonly Readonly<GradeRoll>[]>([
  { rarity: 'Common', tickets: 79_990 },
  { rarity: 'Uncommon', tickets: 18_900 },
  { rarity: 'Epic', tickets: 1000 },
  { rarity: 'Legendary', tickets: 100 },
  { rarity: 'Divine', tickets: 10 },
]);

/** Chance of a row in percent. */
export const gradeChance = ({ tickets }: GradeRoll): number => (100 * tickets) / TICKETS;

/** Tickets of a level-10 crafter; they keep growing at the same rate with higher levels. */
const MASTER_TICKETS: Readonly<Record<string, number>> = { Uncommon: 25_000, Epic: 2000, Legendary: 200, Divine: 50 };

type Graded = { rarity?: Grade | null } | null | undefined;

const gradeKey = (thing: Graded): Grade | undefined => (own(RARITIES, thing?.rarity) ? thing!.rarity! : undefined);

export const rarityOf = (def: Graded): Grade => gradeKey(def) ?? 'Common';

export const itemRarity = (item: Graded, def?: Graded): Grade => gradeKey(item) ?? rarityOf(def);

export function rollRarity(random: () => number = Math.random, rows: readonly GradeRoll[] = GRADE_ROLLS): Grade {
  let ticket = Math.floor(Math.min(0.999999999999, Math.max(0, random())) * TICKETS);
  for (const { rarity, tickets } of rows) {
    ticket -= tickets;
    if (ticket < 0) return rarity;
  }
  return 'Common';
}

/** Chances of each rarity for a crafter with this experience: mastery turns Common tickets into better ones. */
export function craftingGradeRolls(xp?: number | null): GradeRoll[] {
  const { level } = craftingProgression(xp);
  const better = GRADE_ROLLS.slice(1).map(({ rarity, tickets }) => ({
    rarity,
    tickets: tickets + Math.floor(((level - 1) * (MASTER_TICKETS[rarity]! - tickets)) / 9),
  }));
  const common = TICKETS - better.reduce((sum, { tickets }) => sum + tickets, 0);
  return [{ rarity: 'Common', tickets: common }, ...better];
}

export const rollCraftRarity = (xp?: number | null, random?: () => number): Grade =>
  rollRarity(random, craftingGradeRolls(xp));

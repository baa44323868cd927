import { own } from '../kit/own.ts';
import { fishingProgression } from './fishing-mastery.ts';
import type { Grade } from '../types/item.ts';

export type FishGroup = 'easy' | 'medium' | 'rare';

export interface Fish {
  id: string;
  name: string;
  group: FishGroup;
  /** Coins that the keeper pays. */
  price: number;
  /** Size of the fish in grams, for display; in the bag it weighs nothing. */
  weight: number;
}

/** Share by which Premium raises the chance of rare fish. */
export const PREMIUM_RARE_BONUS = 0.1;

/** `chance` is the group's share of a baited catch, in percent. */
export const FISH_GROUPS: Readonly<Record<FishGroup, { label: string; chance: number; rarity: Grade }>> = Object.freeze(
  {
    easy: { label: 'หาง่าย', chance: 70, rarity: 'Common' },
    medium: { label: 'กลาง', chance: 25, rarity: 'Uncommon' },
    rare: { label: 'หายาก', chance: 5, rarity: 'Rare' },
  },
);

const SPECIES: [id: string, name: string, group: FishGroup, price: number, weight: number][] = [
  ['pondMinnow', 'ปลาซิวตัวจิ๋ว', 'easy', 5, 80],
  ['pondTilapia', 'ปลานิลตัวเล็ก', 'easy', 8, 200],
  ['pondGoby', 'ปลาบู่ผอม', 'easy', 6, 120],
  ['pondSilverBarb', 'ปลาตะเพียนขาว', 'easy', 6, 180],
  ['pondClimbingPerch', 'ปลาหมอไทย', 'easy', 7, 180],
  ['pondGourami', 'ปลากระดี่', 'easy', 6, 150],
  ['pondGuppy', 'ปลาหางนกยูง', 'easy', 5, 40],
  ['pondRicefish', 'ปลาเมดากะ', 'easy', 5, 50],
  ['pondGlassfish', 'ปลาแป้นแก้ว', 'easy', 7, 90],
  ['pondWhiteMinnow', 'ปลาสร้อยขาว', 'easy', 8, 160],
  ['pondSnakehead', 'ปลาช่อน', 'medium', 12, 600],
  ['pondCatfish', 'ปลาดุก', 'medium', 13, 500],
  ['pondStripedCatfish', 'ปลาสวาย', 'medium', 15, 800],
  ['pondFeatherback', 'ปลากราย', 'medium', 18, 700],
  ['pondEel', 'ปลาไหลนา', 'medium', 14, 400],
  ['pondGiantGourami', 'ปลาแรด', 'medium', 17, 900],
  ['pondRedTilapia', 'ปลาทับทิม', 'medium', 12, 450],
  ['pondSiameseCarp', 'ปลายี่สก', 'medium', 16, 750],
  ['pondRohu', 'ปลานวลจันทร์', 'medium', 15, 650],
  ['pondKoi', 'ปลาคาร์ปสีส้ม', 'medium', 18, 500],
  ['pondSilverArowana', 'ปลามังกรเงิน', 'rare', 35, 1200],
  ['pondGoldenArowana', 'ปลามังกรทอง', 'rare', 45, 1300],
  ['pondGiantCatfish', 'ปลาบึก', 'rare', 50, 2200],
  ['pondRedtailCatfish', 'ปลาดุกหางแดง', 'rare', 38, 1500],
  ['pondPeacockBass', 'ปลาพีค็อกแบส', 'rare', 36, 1000],
  ['pondArapaima', 'ปลาอะราไพม่า', 'rare', 60, 2000],
  ['pondTigerFish', 'ปลาเสือตอ', 'rare', 42, 900],
  ['pondAlbinoSnakehead', 'ปลาช่อนเผือก', 'rare', 34, 850],
  ['pondPlatinumKoi', 'ปลาคาร์ปแพลทินัม', 'rare', 40, 900],
  ['pondRoyalBetta', 'ปลากัดราชัน', 'rare', 32, 60],
];

/** All species. The order matters: catches are drawn by it, and lists show it. */
export const FISH_CATALOG: Readonly<Record<string, Fish>> = Object.freeze(
  Object.fromEntries(
    SPECIES.map(([id, name, group, price, weight]) => [id, Object.freeze({ id, name, group, price, weight })]),
  ),
);

export const FISH_TYPES: readonly string[] = Object.freeze(Object.keys(FISH_CATALOG));

const FISH: readonly Fish[] = Object.values(FISH_CATALOG);
const EASY = FISH.filter(({ group }) => group === 'easy');
const heaviest = (fish: readonly Fish[]): string =>
  fish.reduce((most, next) => (next.weight > most.weight ? next : most)).id;

export const FISH_MAX_WEIGHT_TYPE = heaviest(FISH);
export const FISH_EASY_MAX_WEIGHT_TYPE = heaviest(EASY);

/** Percent chance of each common species without bait. */
export const CHANCE_WITHOUT_BAIT = 100 / EASY.length;

export interface FishingOptions {
  useBait?: boolean;
  fishingXp?: number;
  premium?: boolean;
}

/** Percent chance of a single species in each group; mastery raises the rare ones at the cost of the others. */
function speciesChances(options?: FishingOptions | null): Record<FishGroup, number> {
  const { useBait, fishingXp, premium } = options ?? {};
  if (!(useBait ?? true)) return { easy: CHANCE_WITHOUT_BAIT, medium: 0, rare: 0 };
  const { easy, medium, rare } = FISH_GROUPS;
  const bitten = rare.chance * (1 + fishingProgression(fishingXp).rareBonus + (premium ? PREMIUM_RARE_BONUS : 0));
  const scale = (100 - bitten) / (100 - rare.chance);
  return { easy: (easy.chance * scale) / 10, medium: (medium.chance * scale) / 10, rare: bitten / 10 };
}

/** Percent chance that a landed fish is of this species. */
export function fishChance(id: string, options?: FishingOptions | null): number {
  const fish = own(FISH_CATALOG, id);
  return fish ? speciesChances(options)[fish.group] : 0;
}

export function rollFishType(random: number, options?: FishingOptions | null): string {
  const roll = typeof random === 'number' && !Number.isNaN(random) ? random : 0;
  const chances = speciesChances(options);
  const ticket = Math.min(1 - Number.EPSILON, Math.max(0, roll)) * 100;
  let sum = 0;
  for (const { id, group } of FISH) {
    sum += chances[group];
    if (sum > ticket) return id;
  }
  return FISH_TYPES.at(-1)!;
}

/** Average sale price of a catch, without and with bait. */
export const FISH_EXPECTED_FREE_SALE = EASY.reduce((sum, { price }) => sum + price, 0) / EASY.length;
export const FISH_EXPECTED_SALE = FISH.reduce((sum, { id, price }) => sum + price * fishChance(id), 0) / 100;

/*
 * Turns a player's stored reading into the card in force, the state of the daily offer, and the
 * factors for damage and XP. Two limits run side by side: `until` decides whether the card still
 * works, `day` whether another can be bought. The multipliers go through `fortuneValue` to
 * `fortuneCard`, so an expired or unknown card leaves them at 1. Nothing here changes the player
 * or reads the clock; callers pass `now` in milliseconds.
 */
import { nextThaiMidnight, thaiDay } from '../economy/thai-day.ts';
import { own } from '../kit/own.ts';
import type { ItemDefinition, ItemUnit } from '../types/item.ts';
import type { WorldObject } from '../types/world.ts';
import { FORTUNE_CARDS } from './fortune-deck.ts';
import type { FortuneCard } from './fortune-deck.ts';

export { FORTUNE_CARDS };
export type { FortuneCard };

export const FORTUNE_RULES = Object.freeze({
  priceGold: 50,
  readingsPerCalendarDay: 1,
  timezone: 'Asia/Bangkok',
  durationHours: 24,
  resetTime: '00:00',
  newReadingReplacesPrevious: true,
  buffProbability: 0.75,
  warningProbability: 0.25,
  warningChangesGameplay: false,
  separateFromExistingBuffSlots: true,
});

export const FORTUNE_NPC = Object.freeze<WorldObject>({
  id: 'fortune-reader',
  mapId: 'shelter',
  x: 31.0,
  y: 4.3,
  kind: 'service',
  service: 'fortune',
  npc: true,
  skinId: 'npc-42',
  facing: Math.PI / 2,
  label: 'ป้าจันทร์ · ไพ่ชะตา',
  action: 'ดูดวง',
  dialogue: 'ไพ่เป็นเรื่องเล่าของผู้รอดชีวิต บางใบมอบกำลังใจ บางใบเตือนให้รอบคอบ',
});

/** Record of the player's last visit. */
export interface FortuneReading {
  cardId: string;
  day: number;
  /**
   * Exclusive end in milliseconds: at exactly this moment the card no longer works.
   */
  until: number;
}

export interface FortuneView {
  reading?: FortuneReading;
  activeCard?: string;
  /** Whether the player can buy another reading today. */
  available: boolean;
  nextResetAt: number;
}

export interface FortuneSeeker {
  fortune?: FortuneReading | null;
}

/**
 * Stored days must come from this function too, because `fortuneView` compares them for equality.
 */
export const fortuneDay = thaiDay;

/**
 * An end that isn't a finite number counts as expired, so a damaged record can't grant a card for
 * ever.
 */
export function fortuneCard({ fortune }: FortuneSeeker, now: number): Readonly<FortuneCard> | undefined {
  if (!fortune || !Number.isFinite(fortune.until) || fortune.until <= now) return undefined;
  return FORTUNE_CARDS.find(({ id }) => id === fortune.cardId);
}

/**
 * Gives 0 unless the card's single effect is for this very stat, so callers can add several values
 * to 1. With `strength`, a blow gets 1 + 0 + 0.03 = 1.03, a shot stays at 1.
 */
export function fortuneValue(p: FortuneSeeker, stat: string, now: number): number {
  const effect = fortuneCard(p, now)?.proposedEffect;
  return effect?.stat === stat ? effect.amount : 0;
}

/**
 * Without a reading the day is undefined, which equals no day number, so one is available.
 */
export const fortuneView = (p: FortuneSeeker, now: number): FortuneView => ({
  reading: p.fortune ?? undefined,
  activeCard: fortuneCard(p, now)?.id,
  available: p.fortune?.day !== fortuneDay(now),
  nextResetAt: nextThaiMidnight(now),
});

interface Foe {
  kind?: string;
  bossId?: unknown;
  dungeonBoss?: unknown;
}

/**
 * Any one sign is enough: a `brute` with a `bossId` earns boss XP.
 */
export const fortuneBoss = (e: Foe | null | undefined): boolean =>
  Boolean(e && (e.kind === 'boss' || e.bossId || e.dungeonBoss));

/** Factor for damage to zombies; the caller decides what counts as one. */
export const fortuneDamageMultiplier = (p: FortuneSeeker, _enemy: unknown, ranged: boolean, now: number): number =>
  1 +
  fortuneValue(p, 'zombieDamagePercent', now) +
  fortuneValue(p, ranged ? 'zombieRangedDamagePercent' : 'zombieMeleeDamagePercent', now);

export const fortuneXpMultiplier = (p: FortuneSeeker, e: Foe | null | undefined, now: number): number =>
  1 + fortuneValue(p, fortuneBoss(e) ? 'bossExpPercent' : 'normalZombieExpPercent', now);

/** Whether the Wheel of Fortune card may double this drop. */
export function fortuneMaterialEligible(
  item: Pick<ItemUnit, 'type' | 'rarity' | 'boundTo' | 'activityBound'>,
  definitions: Readonly<Record<string, ItemDefinition>>,
): boolean {
  const definition = own(definitions, item.type);
  // The item's own rarity goes before its definition's, so a Rare piece of scrap isn't eligible
  // even though plain scrap is.
  const rarity = item.rarity ?? definition?.rarity ?? 'Common';
  return (
    definition?.kind === 'material' && ['Common', 'Uncommon'].includes(rarity) && !item.boundTo && !item.activityBound
  );
}

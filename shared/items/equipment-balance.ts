/*
 * Holds stats for named gear and a check that main stats do not fall as level rises. The check
 * takes the catalog entries whose kind has main stats, pairs them with higher ones of the same
 * kind and lists the stats that drop. CORE_UPGRADES is not merged in here, so the result speaks
 * only for the catalog passed in.
 */
import { own } from '../kit/own.ts';
import type { ItemDefinition } from '../types/item.ts';

export const EQUIPMENT_BALANCE_VERSION = 4;

/** Raised stats of crafted gear, so that no piece is weaker than a lower one of its slot. */
export const CORE_UPGRADES = Object.freeze<Record<string, Readonly<Partial<ItemDefinition>>>>({
  patchedPack: { capacity: 10, carryWeight: 18_000 },
  medicalBag: { capacity: 12, carryWeight: 21_000 },
  explorerPack2: { capacity: 16, carryWeight: 25_000 },
  silentBag: { capacity: 18, carryWeight: 28_000 },
  batteryHarness: { capacity: 22, carryWeight: 34_000 },
  hunterJacket: { defense: 7 },
  darkHood: { defense: 8 },
  tapedRaincoat: { defense: 10 },
  restoredArmor: { defense: 11 },
  rubberSneakers: { defense: 1 },
  rubbleBoots: { defense: 2, speedPercent: 0.04 },
  dustGoggles: { defense: 2 },
  bloodMask: { defense: 3, infectionResist: 0.06 },
  filterMask: { defense: 3 },
  oldRespirator: { defense: 4 },
  weldingMask: { defense: 5, infectionResist: 0.08 },
});

type CoreStat = 'capacity' | 'carryWeight' | 'defense';

/**
 * Keyed by the definition's kind; gear of a kind without a row is neither checked nor counted.
 */
export const CORE_STATS = Object.freeze<Record<string, readonly CoreStat[]>>({
  bag: ['capacity', 'carryWeight'],
  armor: ['defense'],
  head: ['defense'],
  feet: ['defense'],
});

/**
 * One falling stat of one pair, so two bags can yield two failures. The value before belongs to
 * the lower piece, the one after to the higher.
 */
export interface BalanceFailure {
  low: string;
  high: string;
  key: CoreStat;
  before: number;
  after: number;
}

/** Finds pieces with a higher level but a lower main stat than another of their slot. */
export function auditEquipment(catalog: Readonly<Record<string, ItemDefinition>>): {
  version: number;
  checked: number;
  failures: BalanceFailure[];
} {
  const gear = Object.entries(catalog).filter(([, def]) => own(CORE_STATS, def.kind));
  const level = (def: ItemDefinition) => def.minLevel ?? 1;
  // Equal levels are not compared, and a missing stat counts as 0. Capacity 10 at level 3 against
  // 8 at level 5 is a failure; equal capacities are not.
  const failures = gear.flatMap(([low, lowDef]) =>
    gear
      .filter(([, highDef]) => highDef.kind === lowDef.kind && level(highDef) > level(lowDef))
      .flatMap(([high, highDef]) =>
        CORE_STATS[lowDef.kind]!.map((key) => ({ low, high, key, before: lowDef[key] ?? 0, after: highDef[key] ?? 0 })),
      )
      .filter(({ before, after }) => after < before),
  );
  return { version: EQUIPMENT_BALANCE_VERSION, checked: gear.length, failures };
}

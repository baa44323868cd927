/*
 * Holds the combat numbers of the weapons and derives from them base stats, swing timing and
 * balanced item catalogues. While the module loads, the rows are joined with the rules of their
 * archetype into frozen budgets, which the functions then read by type. Only the katana grows:
 * weaponBaseStats works out its damage for a level, and attunedWeaponCatalog puts the result into
 * a copy of the catalogue, cached per catalogue and level. In contrast, applyWeaponBalance writes
 * into the catalogue it is given and resets the katana there to its table values.
 */
import { own } from '../kit/own.ts';
import type { ItemDefinition } from '../types/item.ts';

export const WEAPON_BALANCE_VERSION = 1;

export type Archetype =
  'fists' | 'blade' | 'sword' | 'blunt' | 'breach' | 'reach' | 'hook' | 'pistol' | 'rifle' | 'crossbow';

export type SourceTier = 'starter' | 'dungeon' | 'ordinaryCraft' | 'bossCraft' | 'shop';

interface ArchetypeRule {
  /** Shortest time between two blows, whatever speeds the player up. */
  minCooldownMs: number;
  /** Share of a zombie's damage that the held weapon blocks. */
  guardPercent: number;
}

export interface WeaponBudget extends ArchetypeRule {
  type: string;
  archetype: Archetype;
  family: Archetype;
  sourceTier: SourceTier;
  /** The combat level that the weapon is meant for. */
  authoredLevel: number;
  damage: number;
  attackCooldown: number;
  attackRange: number;
  /**
   * Full length of the motion at normal speed. A short cooldown can shorten it, but a long one
   * never stretches it.
   */
  durationMs: number;
  /** Share of the motion after which the blow lands. */
  contactFraction: number;
}

export interface SwingTiming extends ArchetypeRule {
  /**
   * Unknown stands for a type that has no row, unarmed for no type or a broken weapon.
   */
  archetype: Archetype | 'unknown' | 'unarmed';
  family: Archetype | 'unknown' | 'unarmed';
  attackCooldown: number;
  durationMs: number;
  contactMs: number;
  contactFraction: number;
}

export type ItemCatalog = Record<string, ItemDefinition>;

const rule = (minCooldownMs: number, guardPercent: number): ArchetypeRule =>
  Object.freeze({ minCooldownMs, guardPercent });

export const WEAPON_ARCHETYPES = Object.freeze<Record<Archetype, ArchetypeRule>>({
  fists: rule(450, 0),
  blade: rule(480, 0),
  sword: rule(300, 0),
  blunt: rule(1050, 0.06),
  breach: rule(1200, 0.08),
  reach: rule(1000, 0.03),
  hook: rule(800, 0),
  pistol: rule(1000, 0),
  rifle: rule(1200, 0),
  crossbow: rule(1400, 0),
});

/**
 * Order matters: budget takes the first five fields one by one and the last four together as the
 * swing.
 */
type Row = [
  type: string,
  archetype: Archetype,
  sourceTier: SourceTier,
  authoredLevel: number,
  damage: number,
  attackCooldown: number,
  attackRange: number,
  durationMs: number,
  contactFraction: number,
];

// prettier-ignore
const ROWS: Row[] = [
  // type                       archetype   source           level dmg  cooldown range swing contact
  ['khomFaek',                  'blunt',    'starter',       1,    5,   900,     1.65, 450,  0.4],
  ['sakuraKatana',              'sword',    'dungeon',       10,   21,  450,     1.65, 450,  0.41],
  ['nailedBat',                 'blunt',    'ordinaryCraft', 1,    23,  1450,    1.65, 450,  2 / 3],
  ['restoredBaton',             'blunt',    'ordinaryCraft', 6,    46,  1450,    1.65, 450,  2 / 3],
  ['kitchenKnife',              'blade',    'bossCraft',     2,    11,  646,     1.2,  450,  4 / 15],
  ['surgicalKnife',             'blade',    'bossCraft',     4,    16,  638,     1.2,  450,  4 / 15],
  ['restoredPistol',            'pistol',   'ordinaryCraft', 8,    46,  1400,    6,    450,  0.33],
  ['gear-freightMace',          'blunt',    'ordinaryCraft', 11,   69,  1450,    1.65, 650,  0.62],
  ['gear-cargoHook',            'hook',     'ordinaryCraft', 12,   55,  1100,    1.6,  700,  0.53],
  ['gear-campusBlade',          'blade',    'bossCraft',     13,   34,  602,     1.2,  520,  0.43],
  ['gear-sportsBaton',          'blunt',    'bossCraft',     14,   94,  1450,    1.65, 600,  0.48],
  ['gear-runwaySpear',          'reach',    'bossCraft',     15,   92,  1350,    1.9,  720,  0.55],
  ['gear-aircraftAxe',          'breach',   'ordinaryCraft', 16,   99,  1550,    1.65, 780,  0.67],
  ['gear-terminalPistol',       'pistol',   'ordinaryCraft', 16,   70,  1400,    6,    450,  0.33],
  ['gear-mallHammer',           'breach',   'bossCraft',     17,   117, 1550,    1.65, 840,  0.7],
  ['gear-canalCrossbow',        'crossbow', 'bossCraft',     18,   111, 1900,    5,    700,  0.45],
  ['gear-factoryRifle',         'rifle',    'bossCraft',     19,   105, 1700,    6.5,  600,  0.38],
  ['gear-railCutter',           'breach',   'bossCraft',     20,   134, 1550,    1.65, 760,  0.6],
  ['weapon-freightCutter',      'blade',    'ordinaryCraft', 11,   26,  610,     1.2,  460,  0.39],
  ['weapon-campusKnuckle',      'fists',    'ordinaryCraft', 13,   27,  560,     1.1,  440,  0.36],
  ['weapon-runwayKnife',        'blade',    'ordinaryCraft', 15,   33,  594,     1.2,  430,  0.4],
  ['weapon-canalSickle',        'blade',    'ordinaryCraft', 17,   36,  586,     1.2,  480,  0.45],
  ['weapon-civicShortBlade',    'blade',    'ordinaryCraft', 19,   39,  578,     1.2,  420,  0.41],
  ['weapon-cargoPike',          'reach',    'ordinaryCraft', 12,   68,  1350,    1.9,  760,  0.58],
  ['weapon-campusPole',         'reach',    'ordinaryCraft', 14,   77,  1350,    1.9,  740,  0.61],
  ['weapon-hangarLance',        'reach',    'ordinaryCraft', 16,   86,  1350,    1.9,  720,  0.57],
  ['weapon-riverGlaive',        'reach',    'ordinaryCraft', 18,   94,  1350,    1.9,  770,  0.65],
  ['weapon-railHalberd',        'reach',    'ordinaryCraft', 20,   103, 1350,    1.9,  790,  0.64],
  ['weapon-terminalCompact',    'pistol',   'ordinaryCraft', 15,   65,  1400,    6,    390,  0.29],
  ['weapon-civicServicePistol', 'pistol',   'ordinaryCraft', 20,   92,  1400,    6,    470,  0.35],
  ['reinforcedCrowbar',         'blunt',    'ordinaryCraft', 1,    23,  1450,    1.65, 450,  2 / 3],
  ['crowbar',                   'blunt',    'shop',          1,    20,  1450,    1.65, 450,  2 / 3],
];

/** The starter club is faster than other weapons of its kind. */
const MIN_COOLDOWN: Record<string, number> = { khomFaek: 800 };

/**
 * Must stay below MIN_COOLDOWN and WEAPON_ARCHETYPES: budget is hoisted, but the constants that it
 * reads can't be used before their lines have run.
 */
export const WEAPON_BALANCE: Readonly<Record<string, WeaponBudget>> = Object.freeze(
  Object.fromEntries(ROWS.map((row) => [row[0], budget(row)])),
);

/**
 * Joins a row with the rule of its archetype. An exception by type wins over the archetype's
 * minimum cooldown: khomFaek gets 800 ms, the crowbar the 1050 ms of blunt weapons.
 */
function budget([type, archetype, sourceTier, authoredLevel, damage, ...swing]: Row): WeaponBudget {
  const [attackCooldown, attackRange, durationMs, contactFraction] = swing;
  const { minCooldownMs, guardPercent } = WEAPON_ARCHETYPES[archetype];
  return Object.freeze({
    type,
    archetype,
    family: archetype,
    sourceTier,
    authoredLevel,
    damage,
    attackCooldown,
    attackRange,
    durationMs,
    contactFraction,
    minCooldownMs: MIN_COOLDOWN[type] ?? minCooldownMs,
    guardPercent,
  });
}

/**
 * Turns what it gets into a whole level from 1 to 20: 7.9 gives 7, 25 gives 20, and null, NaN or
 * text gives 1. Infinity also gives 1, not 20, because the finite check comes first.
 */
const combatLevelOf = (level: unknown): number =>
  typeof level === 'number' && Number.isFinite(level) ? Math.min(20, Math.max(1, Math.trunc(level))) : 1;

export interface AttunedBudget extends WeaponBudget {
  effectiveLevel: number;
  attuned: boolean;
}

/** A weapon's base values; on maps with enemies the katana's rise with the player's level. */
export function weaponBaseStats(
  type: string,
  { combatLevel = 1, pve = false }: { combatLevel?: number | null; pve?: boolean } = {},
): AttunedBudget | undefined {
  // Looks at own keys only, so a type such as constructor finds nothing instead of an inherited
  // function.
  const row = own(WEAPON_BALANCE, type);
  if (!row) return undefined;
  const grows = type === 'sakuraKatana' && pve;
  // A player below the weapon's level still gets its authored values: for the katana, level 7
  // counts as 10.
  const effectiveLevel = grows ? Math.max(row.authoredLevel, combatLevelOf(combatLevel)) : row.authoredLevel;
  const attuned = effectiveLevel > row.authoredLevel;
  // At level 15 this is (16 + 48) × 1.2 × 450 / 1000 − 5 = 29.56, rounded to 30. At level 10 the
  // formula would give 20.92, which rounds to the 21 of the table, so damage rises from there
  // without a jump. Changing the katana's damage or cooldown in its row breaks that match unless
  // the factors change too.
  const damage = attuned ? Math.round(((16 + effectiveLevel * 3.2) * 1.2 * row.attackCooldown) / 1000 - 5) : row.damage;
  return { ...row, effectiveLevel, attuned, damage };
}

/** How fast a weapon strikes and how much it blocks. A broken one counts as bare hands. */
export function weaponTiming(
  type?: string | null,
  { broken = false, attackCooldown }: { broken?: boolean; attackCooldown?: number | null } = {},
): SwingTiming {
  const row = broken ? undefined : own(WEAPON_BALANCE, type);
  // A broken crowbar is unarmed, while an unbroken item without a row is unknown; the two differ
  // in their minimum cooldown.
  if (!row) return bareTiming(type && !broken ? 'unknown' : 'unarmed');
  const { archetype, family, minCooldownMs, contactFraction, guardPercent } = row;
  // The contact time below is taken from this result, so blow and motion shrink together: a katana
  // swing of 350 ms lands at 143.5, rounded to 144.
  const durationMs = swingDuration(row, attackCooldown);
  return {
    archetype,
    family,
    minCooldownMs,
    attackCooldown: row.attackCooldown,
    durationMs,
    contactMs: Math.round(durationMs * contactFraction),
    contactFraction,
    guardPercent,
  };
}

function swingDuration({ durationMs, minCooldownMs }: WeaponBudget, cooldown: number | null | undefined): number {
  // Without a usable cooldown, which includes zero and negative numbers, the motion keeps its full
  // length.
  if (typeof cooldown !== 'number' || !Number.isFinite(cooldown) || cooldown <= 0) return durationMs;
  // The cap by the full motion must come last. For a crowbar with cooldown 500 the floor gives
  // 1050, and its 450 ms motion still wins; a katana with cooldown 200 gets its floor of 300.
  return Math.min(durationMs, Math.max(minCooldownMs, Math.round(cooldown)));
}

/**
 * The contact time is written out as 0.4 of 450 ms, so duration, fraction and contact must be
 * changed together.
 */
const bareTiming = (archetype: 'unknown' | 'unarmed'): SwingTiming => ({
  archetype,
  family: archetype,
  minCooldownMs: archetype === 'unknown' ? 800 : 1000,
  attackCooldown: 1000,
  durationMs: 450,
  contactMs: 180,
  contactFraction: 0.4,
  guardPercent: 0,
});

/** Writes the weapons' combat values into a catalogue; returns the changed types. */
export function applyWeaponBalance(catalog: ItemCatalog): string[] {
  const changed: string[] = [];
  for (const { type, damage, attackCooldown, attackRange } of Object.values(WEAPON_BALANCE)) {
    const definition = catalog[type];
    // A row whose item is absent from the catalogue, or isn't a weapon there, is skipped and not
    // reported as changed.
    if (definition?.kind !== 'weapon') continue;
    // A new object replaces the entry, so a definition shared with another catalogue isn't
    // altered. The spread keeps name, colour and the other fields.
    catalog[type] = { ...definition, damage, attackCooldown, attackRange };
    changed.push(type);
  }
  return changed;
}

interface Overlays {
  /**
   * The definition that the overlays were made from, compared by identity to tell when they are
   * stale.
   */
  katana: ItemDefinition;
  byLevel: Map<number, ItemCatalog>;
}

/**
 * Weak keys let a catalogue that is no longer used be collected together with its overlays.
 */
const overlays = new WeakMap<ItemCatalog, Overlays>();

/** The catalogue with weapon values for a player of this combat level; the same object if nothing differs. */
export function attunedWeaponCatalog<Catalog extends ItemCatalog>(
  catalog: Catalog,
  level: number | null = 1,
  pve = false,
): Catalog {
  const katana = pve ? catalog.sakuraKatana : undefined;
  if (katana?.kind !== 'weapon') return catalog;
  const stats = weaponBaseStats('sakuraKatana', { combatLevel: level, pve });
  // Up to level 10 nothing differs, so the caller gets its own object back and can compare by
  // identity.
  if (!stats?.attuned) return catalog;

  const { effectiveLevel, damage, authoredLevel } = stats;
  const attunement = katana.weaponAttunement as { effectiveLevel?: number } | undefined;
  // Catches an overlay that is passed in again at the same level; without this, it would be copied
  // once more and get a cache of its own.
  if (attunement?.effectiveLevel === effectiveLevel && katana.damage === damage) return catalog;

  let cached = overlays.get(catalog);
  // A replaced katana drops the overlays of all levels at once, not just the one asked for.
  if (cached?.katana !== katana) overlays.set(catalog, (cached = { katana, byLevel: new Map() }));
  let overlay = cached.byLevel.get(effectiveLevel);
  if (!overlay) {
    const weaponAttunement = Object.freeze({ authoredLevel, effectiveLevel });
    // The copy is shallow: the other items remain the very objects of the source catalogue.
    overlay = { ...catalog, sakuraKatana: { ...katana, damage, weaponAttunement } };
    cached.byLevel.set(effectiveLevel, overlay);
  }
  return overlay as Catalog;
}

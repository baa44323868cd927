/*
 * Turns ingredient names and formulas of the workbook into item types and gathers the materials'
 * definitions in one shared registry. Reading a formula registers each new material, lowers its
 * first level where needed and widens its list of maps. Parts that no formula mentioned are added
 * afterwards, and a last step narrows the maps and chooses the enemies. That step has to follow
 * all registration, because it filters by the final lowest level, and a later mention would add
 * maps that nobody filters.
 */
import { preferredHunters } from '../../enemies/zombies.ts';
import { own } from '../../kit/own.ts';
import type { Grade, ItemDefinition } from '../../types/item.ts';
import { MAPS, SPAWNS } from '../../world/world.ts';
import { CRAFT_SOURCE, type WorkbookRow } from '../crafting-source.ts';
import { materialId } from './material-id.ts';

/** The first map for materials of each level. */
export const LEVEL_MAP: readonly string[] = Object.freeze([
  '',
  'street',
  'street',
  'market',
  'hospital',
  'quarantine',
  'suanluang',
  'onnut',
  'phrakhanong',
  'khlongtoei',
  'port',
]);

/**
 * Starts empty and is filled by material. Entries are changed in place afterwards, so code that
 * holds one sees its later level, maps and description.
 */
export const MATERIAL_ITEMS: Record<string, ItemDefinition> = {};

/** A cell by its column's letter; an empty one is an empty text. */
export const text = ({ values }: WorkbookRow, column: string): string =>
  String(values[column.charCodeAt(0) - 'A'.charCodeAt(0)] ?? '');

/** Different spellings of a component in the workbook. */
const ALIASES: Readonly<Record<string, string>> = {
  ผ้า: 'ผ้าเก่า',
  เศษโลหะ: 'เศษเหล็ก',
  สายไฟ: 'สายไฟขาด',
  แบตเตอรี่: 'แบตเตอรี่เสีย',
  ฟิวส์: 'ฟิวส์รถยนต์',
  ดินปืน: 'ดินปืนเก่า',
  ไม้: 'ไม้หน้าสาม',
  ตะกรุดแตก: 'ตะกรุดแตกร้าว',
  'Signal Core': 'Signal Core แตก',
};

/** Components that existed as items before the workbook. */
const OLDER_ITEMS: Readonly<Record<string, string>> = {
  ผ้าเก่า: 'cloth',
  เชือก: 'rope',
  แอลกอฮอล์: 'alcohol',
  ผ้าพันแผล: 'bandage',
};

/**
 * A spelling without an alias passes unchanged. The lookup is done once and not repeated on its
 * result, so an alias must point straight to the final name.
 */
const canonicalName = (name: string): string => own(ALIASES, name) ?? name;

/**
 * The words are searched anywhere in a place text, and several may match: a text with ตลาด and วัด
 * gives market, onnut and suanluang, in the order of this table.
 */
const PLACES: [word: string, maps: string[]][] = [
  ['ถนน', ['street']],
  ['หมู่บ้าน', ['street', 'suanluang']],
  ['ตลาด', ['market', 'onnut']],
  ['ห้าง', ['market', 'onnut']],
  ['โรงเรียน', ['market', 'phrakhanong']],
  ['โรงพยาบาล', ['hospital']],
  ['โกดัง', ['quarantine', 'khlongtoei']],
  ['ตำรวจ', ['quarantine', 'phrakhanong']],
  ['บึง', ['suanluang', 'port']],
  ['คลอง', ['suanluang', 'port']],
  ['ท่อ', ['port']],
  ['วัด', ['suanluang']],
  ['เสาสื่อสาร', ['phrakhanong', 'port']],
  ['เสาสัญญาณ', ['port']],
];

/**
 * Duplicates stay in, as when ตลาด and ห้าง both match; material removes them. A text without a
 * known word gives an empty list, so that mention adds only the map of its level.
 */
const gatheringMaps = (places: string): string[] =>
  PLACES.filter(([word]) => places.includes(word)).flatMap(([, maps]) => maps);

/**
 * Keyed by column A of a part. newMaterial takes 80 for a category that isn't listed and for a
 * name that isn't a part.
 */
const WEIGHTS: Readonly<Record<string, number>> = {
  โลหะ: 150,
  ไฟฟ้า: 120,
  'ผ้า/หนัง': 80,
  ยา: 40,
  'น้ำ/พิษ': 150,
  'ไม้/ฐาน': 250,
  เครื่องมือ: 200,
};
const PRICES: Readonly<Record<string, number>> = { Common: 8, Uncommon: 14, Rare: 28, Epic: 50 };

/**
 * If two rows have the same name, the later one wins.
 */
const PARTS = new Map(CRAFT_SOURCE.parts.map((row) => [text(row, 'B'), row]));

/** The item type of a workbook ingredient. It also makes the material drop on the map of this level. */
export function material(written: string, places: string, level: number, special = false): string {
  const name = canonicalName(written);
  // Older items keep their existing type and get no entry here, so neither the level nor the
  // places of this mention have an effect on them.
  const older = own(OLDER_ITEMS, name);
  if (older) return older;

  const id = materialId(name);
  const known = MATERIAL_ITEMS[id];
  // Two names with the same id would otherwise share one entry and merge their levels and maps
  // unnoticed.
  if (known && known.name !== name) throw new Error('Material ID collision');
  const levelMap = LEVEL_MAP[level];
  // Levels 1 to 10 have a map; level 11 finds none and throws before anything is registered.
  if (!levelMap) throw new Error(`Material level out of range: ${name}`);

  const part = PARTS.get(name);
  // The part's own places in column D win. The caller's text serves only names that aren't parts
  // or whose cell is empty.
  const found = (part && text(part, 'D')) || places;
  // The first mention alone decides rarity, weight, price and source; a later call with special
  // set leaves them as they are.
  const entry = known ?? (MATERIAL_ITEMS[id] = newMaterial(name, found, level, special, part));
  // A material seen at level 7 and then at level 3 ends with level 3, and has both onnut and
  // market among its maps.
  entry.minLevel = Math.min(entry.minLevel!, level);
  entry.maps = [...new Set([...entry.maps!, ...gatheringMaps(found), levelMap])];
  return id;
}

function newMaterial(
  name: string,
  places: string,
  level: number,
  special: boolean,
  part?: WorkbookRow,
): ItemDefinition {
  // A grade in column C wins over special. Without one, special gives Rare with price 28, and
  // anything else is Common with price 8.
  const rarity = ((part && text(part, 'C')) || (special ? 'Rare' : 'Common')) as Grade;
  return {
    name,
    kind: 'material',
    icon: 'scrap',
    rarity,
    weight: (part && own(WEIGHTS, text(part, 'A'))) ?? 80,
    price: own(PRICES, rarity) ?? PRICES.Common,
    minLevel: level,
    maps: [],
    sourceLocation: places,
    description: 'วัสดุคราฟ',
    ...(part && { source: { sheet: part.sheet, row: part.row } }),
  };
}

/**
 * The amount must close the term, so a name may contain spaces or an x of its own: "Signal Core
 * x2" gives "Signal Core" and 2.
 */
const TERM = /^(.+?)\s+x([0-9]+)$/;

/** Reads "name x2 + name x1"; amounts of the same item are added up. */
function ingredients(formula: string, idOf: (name: string) => string, unreadable: string): Record<string, number> {
  const counts: Record<string, number> = {};
  // The separator includes its spaces; a plus sign without them stays within the term.
  for (const term of formula.split(' + ')) {
    const [, name, count] = TERM.exec(term) ?? [];
    // An empty formula ends here as well, since split still returns one empty term.
    if (!name) throw new Error(`${unreadable}: ${term}`);
    const id = idOf(name.trim());
    // Amounts are added by id and not by spelling: "ผ้า x2 + ผ้าเก่า x1" gives 3 of cloth.
    counts[id] = (counts[id] ?? 0) + Number(count);
  }
  return counts;
}

/**
 * Reading has a side effect: each material named is registered at this level, or has its level and
 * maps extended.
 */
export const parseFormula = (formula: string, places: string, level: number): Record<string, number> =>
  ingredients(formula, (name) => material(name, places, level), 'Unparsed workbook ingredient');

/** Reads a formula whose materials already exist, without changing where they drop. */
export const existingMaterials = (formula: string): Record<string, number> =>
  ingredients(formula, existingMaterial, 'Unknown trouser material');

function existingMaterial(written: string): string {
  const name = canonicalName(written);
  const id = own(OLDER_ITEMS, name) ?? materialId(name);
  // Older items never enter the registry and are let through. For the others the name is compared
  // too, so an id that belongs to a different material is refused.
  if (!own(OLDER_ITEMS, name) && MATERIAL_ITEMS[id]?.name !== name)
    throw new Error(`Unknown trouser material: ${name}`);
  return id;
}

/**
 * Any other grade starts at level 2, so an Epic part gets port as its level map and an Uncommon
 * one gets street.
 */
const PART_LEVELS: Readonly<Record<string, number>> = { Epic: 10, Rare: 7 };

/** Adds parts that no recipe uses, so that they drop, too. */
export function addRemainingParts(): void {
  for (const part of CRAFT_SOURCE.parts) {
    const name = text(part, 'B');
    // Call this after all formulas are read. A Common part registered here first would have level
    // 2, and a recipe of level 5 could no longer raise it.
    if (own(OLDER_ITEMS, name) || MATERIAL_ITEMS[materialId(name)]) continue;
    material(name, text(part, 'D'), own(PART_LEVELS, text(part, 'C')) ?? 2);
  }
}

/** Decides where each material drops and from which enemies, once all recipes are known. */
export function placeMaterials(): void {
  for (const entry of Object.values(MATERIAL_ITEMS)) {
    const level = entry.minLevel!;
    const places = entry.maps!.map((id) => {
      const map = own(MAPS, id);
      if (!map) throw new Error(`Material on an unknown map: ${id}`);
      return map;
    });
    // A map stays if its upper level reaches the material's: at level 6, a map of levels 4 to 7
    // stays and one of 3 to 5 goes. Maps without a level range go, too.
    const maps = places.filter(({ levelRange }) => levelRange && levelRange[1] >= level);
    entry.maps = maps.map(({ id }) => id);

    // Relies on the maps narrowed just above, so enemies on a removed map don't count. A slot must
    // also have at least the material's level.
    const present = new Set(
      SPAWNS.filter((slot) => entry.maps!.includes(slot.mapId) && slot.level >= level).map(({ kind }) => kind),
    );
    const preferred = preferredHunters(entry.name).filter((kind) => present.has(kind));
    // Preferred enemies count only if they spawn at a fitting place; when none does, each kind
    // found there drops the material. Without any fitting slot the list is empty.
    entry.hunters = preferred.length ? preferred : [...present];
    // Replaces the whole description, so notes such as those of addRecovery must be appended
    // later.
    entry.description = `วัสดุคราฟ · ซอมบี้ Lv.${level}+ · พบที่ ${maps.map(({ label }) => label).join(' / ')}`;
  }
}

/*
 * Flattens guides, items, maps, enemies and recipes into one list of rows and searches it by plain
 * text. The index is built once at load, each row holding a label to show and a longer text to
 * match. A search lowers both sides, then keeps the rows that contain every word. Results aren't
 * ranked: they come in the order of the index.
 */
import { PET_CATALOG, PET_ROLES } from '../../companions/pets.ts';
import { EXPANSION_RUNTIME_ENABLED } from '../../districts/expansion-release.ts';
import { BOSSES } from '../../enemies/bosses.ts';
import { ZOMBIES } from '../../enemies/zombies.ts';
import { itemText } from '../../items/item-text.ts';
import type { GuideDocument, GuideSection } from '../../types/guide.ts';
import { MAPS } from '../../world/world.ts';
import { DUNGEON_WIKI } from '../dungeon-wiki.ts';
import { FISHING_GUIDE } from '../fishing-guide.ts';
import { GROUP_GUIDE } from '../group-guide.ts';
import { MARKET_GUIDE } from '../market-guide.ts';
import { MASTERY_GUIDE } from '../mastery-guide.ts';
import { MEDICAL_GUIDE } from '../medical-guide.ts';
import { itemNamed } from './items.ts';
import { recipeList } from './recipes.ts';
import { items, mapList } from './tables.ts';

export interface WikiSearchRow {
  /** Kind of page that the result opens. */
  type: string;
  /**
   * Empty when the result opens a page as a whole, as guides and pets do.
   */
  id: string;
  label: string;
  group: string;
  /** Text in which the search looks. */
  text: string;
}

type Pieces = readonly (string | readonly string[] | undefined)[];

/**
 * Optional parts may be passed as they are: `'a', ['b', 'c'], undefined` becomes "a b c". Only one
 * level of arrays is flattened, so deeper ones must be flattened by the caller.
 */
const row = (type: string, id: string, label: string, group: string, ...pieces: Pieces): WikiSearchRow => ({
  type,
  id,
  label,
  group,
  text: pieces
    .flat()
    .filter((piece) => piece !== undefined)
    .join(' '),
});

type SectionTexts = (section: GuideSection) => Pieces;

/**
 * `words` adds terms that readers may type though the guide's own text lacks them, such as English
 * names. `texts` chooses which parts of a section are searchable, while titles and the intro are
 * included for every guide.
 */
const guide = (type: string, group: string, document: GuideDocument, words: string, texts: SectionTexts) =>
  row(type, '', document.title, group, document.title, document.intro, words, ...sectionTexts(document, texts));

const sectionTexts = ({ sections }: GuideDocument, texts: SectionTexts): Pieces =>
  sections.flatMap((section) => [section.title, ...texts(section)]);

/**
 * Tables are left out here; the dungeon rows add their cells themselves.
 */
const everything: SectionTexts = ({ paragraphs, steps, bullets, after }) => [paragraphs, steps, bullets, after];

/**
 * A guide with its own selector is found only by the fields it names. Text moved to another field
 * of its sections, say from paragraphs to bullets in the medical guide, drops out of the search
 * until the selector names that field too.
 */
export const searchIndex: readonly WikiSearchRow[] = [
  ...(EXPANSION_RUNTIME_ENABLED
    ? [row('expansion', '', 'พื้นที่และวัสดุ Lv.11–20', 'คู่มือพื้นที่', 'เมือง พื้นที่ใหม่ วัสดุ ดรอป เลเวล 11 20')]
    : []),
  row('dungeon', '', 'ดันเจี้ยนทั้งหมด', 'ดันเจี้ยน', 'ดันเจี้ยนทั้งหมด dungeon'),
  ...DUNGEON_WIKI.map(({ id, name, guide: document }) =>
    row(
      'dungeon',
      id,
      name,
      'ดันเจี้ยน',
      id,
      name,
      document.title,
      document.intro,
      'dungeon dojo',
      ...sectionTexts(document, (section) => [...everything(section), section.table?.rows.flat()]),
    ),
  ),
  guide('groups', 'ระบบกลุ่ม', GROUP_GUIDE, 'group guild กลุ่ม passive บริจาค คลังทอง เลเวล', ({ steps, bullets, after }) => [
    steps,
    bullets,
    after,
  ]),
  guide('fishing', 'ระบบตกปลา', FISHING_GUIDE, 'fishing เบ็ด เหยื่อ ลุงชื่น space สายขาด', everything),
  ...Object.entries(PET_CATALOG).map(([id, { name, role, kinds }]) =>
    row(
      'pets',
      '',
      name,
      'สัตว์เลี้ยง',
      id,
      name,
      PET_ROLES[role],
      'ร่องรอย รับเลี้ยง พี่แก้ว',
      kinds.map((kind) => ZOMBIES[kind]!.name),
    ),
  ),
  guide('medical', 'ความชำนาญ', MEDICAL_GUIDE, 'medical heal ฮีล รักษา', ({ paragraphs }) => [paragraphs]),
  guide(
    'mastery',
    'ความชำนาญ',
    MASTERY_GUIDE,
    'toughness combat ranking donate HP ป้องกัน ความถึก',
    ({ paragraphs, bullets, after }) => [paragraphs, bullets, after],
  ),
  guide('market', 'ระบบตลาด', MARKET_GUIDE, 'market premium เทรด ภาษี ฝากขาย ถอนสินค้า รับเงิน', everything),
  ...items.map((item) =>
    row('item', item.id, item.name, 'ไอเทม', item.id, item.name, item.category, itemText(item.id)),
  ),
  ...mapList.map(({ id, label, description }) => row('map', id, label, 'แผนที่', id, label, description)),
  ...Object.entries(ZOMBIES).map(([kind, { name }]) => row('monster', kind, name, 'มอนสเตอร์', kind, name)),
  ...Object.values(BOSSES).map(({ id, name, mapId }) =>
    row('encounter', `boss:${id}`, name, 'บอส', id, name, MAPS[mapId]!.label),
  ),
  ...recipeList.map(({ id, name, output, materials }) =>
    row(
      'recipe',
      id,
      name,
      'สูตรคราฟ',
      id,
      name,
      itemNamed(output).name,
      Object.keys(materials).map((type) => itemNamed(type).name),
    ),
  ),
];

/**
 * Used for the query and the rows alike, since a match needs both lowered in the same way.
 */
const lowered = (text: string): string => text.toLocaleLowerCase('th');

/** Rows that contain every word of the query. `displayLabel` translates labels, so that the shown text can be found. */
export function searchWiki(query: unknown, displayLabel = (label: string): string => label): WikiSearchRow[] {
  // A missing query counts as empty, and runs of spaces separate words without adding empty ones.
  const words = lowered(String(query ?? '').trim())
    .split(/\s+/)
    .filter(Boolean);
  // Without this, `every` would hold for an empty list and a blank query would return the whole
  // index.
  if (!words.length) return [];
  return searchIndex.filter(({ text, label }) => {
    // Joined at search time because the translation depends on the caller. The original text stays
    // in, so a row can be found in either language.
    const haystack = lowered(`${text} ${displayLabel(label)}`);
    // Words match as substrings, in any order: "fish" finds "fishing", and two Thai words typed
    // with a space match a name that writes them together.
    return words.every((word) => haystack.includes(word));
  });
}

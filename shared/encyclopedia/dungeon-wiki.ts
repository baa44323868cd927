/*
 * Builds the list of dungeon entries that pages and the Markdown export read, currently holding
 * one dungeon. Its figures are taken from the rules for the run, the boss, crafting and items when
 * the module loads, and are written into Thai captions. The guide's text comes from a separate
 * document, and the illustrations are tied to it purely by section index. Lookups by id go through
 * the same list.
 */
import { sakuraFragmentChance } from '../crafting/crafting.ts';
import { SAKURA_BOSS_SKILLS } from '../dungeon/sakura-boss-skills.ts';
import { SAKURA_RUN } from '../dungeon/sakura-run.ts';
import { SAKURA_BALANCE, SAKURA_HEART, SAKURA_REWARDS, SAMURAI } from '../dungeon/samurai-dungeon.ts';
import { RECIPES } from '../items/customization.ts';
import { ITEMS } from '../items/rules.ts';
import { grouped } from '../kit/numbers.ts';
import type { GuideDocument } from '../types/guide.ts';
import { DUNGEON_GUIDE, SAKURA_GUIDE_HP } from './dungeon-guide.ts';

interface Person {
  src: string;
  name: string;
  note: string;
}

/**
 * The `kind` decides which other fields exist, so code must check it before reading them. In
 * `items`, a note belongs to the id at the same position, and an id beyond the end of `notes` has
 * none.
 */
export type GuideIllustration =
  | { kind: 'image'; src: string; alt: string; caption: string }
  | { kind: 'people'; entries: readonly Person[]; caption?: string }
  | { kind: 'items'; ids: readonly string[]; notes?: readonly string[]; caption?: string }
  /** Diagrams that the reader draws by their name. */
  | { kind: 'party' | 'timeline' | 'outcomes' | 'checklist' };

/**
 * Joins the facts shown on an overview with the full guide and its illustrations. The keys of
 * `illustrations` are zero-based positions in `guide.sections`, so the two have to be changed
 * together.
 */
export interface DungeonWikiEntry {
  /** Also used for routes and anchors. */
  id: string;
  name: string;
  region: string;
  minLevel: number;
  /**
   * Both ends are player counts that are still allowed.
   */
  party: readonly [min: number, max: number];
  /** Minutes that a run may take. */
  duration: number;
  /**
   * Decides whether the contents list calls the dungeon open or still in development.
   */
  releaseReady: boolean;
  cover: string;
  description: string;
  guide: GuideDocument;
  /** Illustrations by the index of their section. */
  illustrations: Readonly<Record<number, readonly GuideIllustration[]>>;
}

const image = (src: string, alt: string, caption: string): GuideIllustration => ({ kind: 'image', src, alt, caption });

/**
 * Used twice: as the entry's cover and as the illustration of the first section.
 */
const SCHOOL = '/assets/sakura-dojo-pixel-v4/building.png';
const FIGURES = '/assets/sakura-reference-waist-v1';

const { waves, seals, loot } = SAKURA_RUN;
/**
 * Only the first reward's recipe is read. The caption in section 12 speaks of what each piece
 * needs, so it relies on the other rewards costing the same.
 */
const { materials, fee } = RECIPES[SAKURA_REWARDS[0]!]!;

/** Materials shown as pictures; the caption lists the others. */
const PICTURED = [SAKURA_HEART, 'rareEnhanceStone', 'enhanceStone', 'rareEnhanceFragment', 'rope'];
/**
 * Lists the remaining materials as "name count" pairs separated by spaces, ready to be placed
 * inside a caption. Each of their ids needs an entry in ITEMS, otherwise loading this module
 * throws.
 */
const unpictured = Object.entries(materials)
  .filter(([id]) => !PICTURED.includes(id))
  .map(([id, count]) => `${ITEMS[id]!.name} ${count}`)
  .join(' ');

/**
 * Keys are section positions in DUNGEON_GUIDE, so inserting or moving a section there means
 * renumbering here. Within an `items` entry, ids and notes are paired by position: adding an id to
 * PICTURED shifts the notes of section 12 unless a note is added at the same place. Chances are
 * stored as fractions and multiplied by 100 for the text, while times are stored in milliseconds
 * and divided by 1000 for seconds.
 */
const illustrations: DungeonWikiEntry['illustrations'] = {
  0: [image(SCHOOL, 'อาคารสำนักดาบคุ้งซากุระ', 'สำนักดาบคุ้งซากุระที่คลองเตย ภาพเดียวกับที่เห็นในเกม')],
  1: [
    {
      kind: 'people',
      entries: [
        {
          src: '/assets/sakura-dungeon-v1/keeper.png',
          name: 'ครูเคน · ผู้รักษาผนึก',
          note: 'คุยกับเขาในสำนักเพื่อเปิดหน้าปาร์ตี้',
        },
      ],
    },
  ],
  2: [
    {
      kind: 'items',
      ids: ['sakuraKeyFragment', 'sakuraKey'],
      notes: [
        `เศษกุญแจสีฟ้า · ดรอป ${sakuraFragmentChance('khlongtoei') * 100}% ในคลองเตย`,
        'กุญแจสีม่วง · หัวหน้าใช้ 1 ดอกต่อทีม',
      ],
    },
  ],
  3: [{ kind: 'party' }],
  4: [
    image(
      '/assets/dungeon-wiki-v1/waves.png',
      'วงรวมพลกลางห้องและซอมบี้ที่ล้อมเข้ามา',
      `ตัวอย่างบนฉากจริง: ทุกคนอยู่ในวงให้ครบ ${waves.holdMs / 1000} วินาที แล้วหันหน้าออกรับเวฟ`,
    ),
  ],
  5: [
    image(
      '/assets/dungeon-wiki-v1/fork.png',
      'ห้องทางแยกก่อนปรับสมดุล',
      `ภาพจากก่อนปรับสมดุล ตอนนี้ทั้งสองทางเจอเวฟละ ${SAKURA_BALANCE.forkCount} ตัวและยากเท่ากัน`,
    ),
  ],
  6: [
    image(
      '/assets/dungeon-wiki-v1/seals.png',
      'ตำแหน่งวงผนึกทั้งสามจุดในห้อง',
      `วงผนึก ${seals.circles.length} จุดอยู่ตรงนี้จริง ทำทีละวงคนเดียวหรือแบ่งกันก็ได้ ทั้งสามห้องใช้ฉากสำนักเดียวกัน`,
    ),
  ],
  7: [{ kind: 'timeline' }],
  8: [
    {
      kind: 'people',
      entries: [
        {
          src: '/assets/sakura-dungeon-v1/boss-dirty-v2.png',
          name: 'ขุนดาบอาคุมะ',
          note: `บอสสุดท้าย · HP ${SAKURA_GUIDE_HP.boss} เท่ากันทุกขนาดปาร์ตี้`,
        },
        {
          src: '/assets/sakura-dungeon-v1/ronin-zombie-v2.png',
          name: 'ลูกศิษย์ไร้สัตย์ / โรนินคลั่ง',
          note: 'ศัตรูในห้องผนึก',
        },
      ],
    },
    image('/assets/dungeon-wiki-v1/arc.png', 'พื้นที่เตือนของท่าโค้งหน้าบอส', 'รูปร่างเดียวกับที่โดนจริง จุดสีเขียวคือที่ยืนที่ปลอดภัย'),
    image(
      '/assets/dungeon-wiki-v1/dash.png',
      'แนวเตือนของท่าพุ่ง',
      `แนวพุ่งยาวได้ถึง ${SAKURA_BOSS_SKILLS.dash.length} ช่อง ก้าวออกด้านข้างก่อนหมดเวลาเตือน`,
    ),
  ],
  9: [{ kind: 'outcomes' }],
  10: [
    {
      kind: 'items',
      ids: ['sakuraKatana', 'sakuraArmor', 'enhanceWard', 'rareEnhanceStone', 'enhanceStone', SAKURA_HEART],
      notes: [
        'ตัวอย่างอุปกรณ์สุ่มชิ้นที่ 1',
        'ตัวอย่างอุปกรณ์สุ่มชิ้นที่ 2',
        `กันแตก ×${loot.enhanceWard}`,
        `หินขั้นกลาง ×${loot.rareEnhanceStone}`,
        `หินขั้นต้น ×${loot.enhanceStone.join('–')}`,
        `หัวใจ · สุ่ม ${loot.heartChance * 100}%`,
      ],
      caption: 'สองชิ้นแรกเป็นตัวอย่างชนิด ไม่ได้รับประกันว่าจะได้คาตานะหรือเกราะ ส่วนรูปหัวใจเป็นสัญลักษณ์',
    },
  ],
  11: [
    { kind: 'items', ids: SAKURA_REWARDS },
    {
      kind: 'people',
      entries: [
        { src: `${FIGURES}/male-02/attack/south/0.png`, name: 'ตัวอย่างชุดเต็ม · ชาย', note: 'ภาพอ้างอิงการออกแบบ' },
        { src: `${FIGURES}/female-01/attack/south/0.png`, name: 'ตัวอย่างชุดเต็ม · หญิง', note: 'ภาพอ้างอิงการออกแบบ' },
      ],
      caption: 'ภาพตัวอย่างงานศิลป์ ชุดที่สวมได้และท่าทางยังทำไม่เสร็จ ของจริงในเกมอาจต่างจากนี้',
    },
  ],
  12: [
    {
      kind: 'items',
      ids: PICTURED,
      notes: [
        `หัวใจ ×${materials[SAKURA_HEART]}`,
        `หินกลาง ×${materials.rareEnhanceStone}`,
        `หินต้น ×${materials.enhanceStone}`,
        `เศษหินหายาก ×${materials.rareEnhanceFragment}`,
        `เชือก ×${materials.rope}`,
      ],
      caption: `แต่ละชิ้นยังต้องใช้${unpictured} และทอง ${grouped(fee)} ตามตารางสูตรด้านล่าง`,
    },
  ],
  13: [{ kind: 'checklist' }],
};

/** In the order in which hubs and indexes show them. */
export const DUNGEON_WIKI: readonly DungeonWikiEntry[] = [
  {
    id: SAMURAI.id,
    name: SAMURAI.name,
    region: 'คลองเตย',
    minLevel: SAMURAI.minLevel,
    party: [SAMURAI.minPlayers, SAMURAI.maxPlayers],
    duration: SAMURAI.maxMs / 60_000,
    releaseReady: SAMURAI.releaseReady,
    cover: SCHOOL,
    description: 'ลงคนเดียวหรือพาเพื่อนฝ่าสามห้องผนึก ปลดปล่อยขุนดาบอาคุมะ แล้วลุ้นอุปกรณ์ชุดเงาซากุระ',
    guide: DUNGEON_GUIDE,
    illustrations,
  },
];

/**
 * Accepts a missing id, for instance from an optional route parameter: undefined, null and unknown
 * ids match no entry and give undefined.
 */
export const dungeonWikiById = (id?: string | null): DungeonWikiEntry | undefined =>
  DUNGEON_WIKI.find((entry) => entry.id === id);

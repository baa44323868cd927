/*
 * Builds the Thai descriptions of items whose texts quote numbers from recipes, drop tables, shops
 * and bosses. itemDescriptions takes the catalogue and merges several groups of texts into one
 * record keyed by item type. Small helpers turn a recipe, a range or a drop into a phrase. Most
 * lookups are asserted to exist, so a recipe or item that is renamed in its table must be renamed
 * here too, or building the texts can throw.
 */
import { MASTERY_POTION_BONUS, MASTERY_POTION_DURATION } from '../body/mastery-potion.ts';
import { HORSE_PILL } from '../body/pharmacy.ts';
import { SAKURA_KEY_FRAGMENT, sakuraFragmentChance, SETS } from '../crafting/crafting.ts';
import { WORKSHOP_STONES } from '../crafting/workshop-supplier.ts';
import { SAKURA_RUN } from '../dungeon/sakura-run.ts';
import { SAKURA_CRAFT_GRADE_ROLLS, SAKURA_HEART, SAKURA_REWARDS } from '../dungeon/sakura-set.ts';
import { CASH_WARD } from '../economy/cash-shop.ts';
import { PREMIUM } from '../economy/skill-xp.ts';
import { BOSSES } from '../enemies/bosses.ts';
import { ZOMBIES } from '../enemies/zombies.ts';
import { grouped, percent } from '../kit/numbers.ts';
import { own } from '../kit/own.ts';
import { NAME_CHANGE } from '../people/name-change.ts';
import type { ItemDefinition } from '../types/item.ts';
import { MAPS } from '../world/world.ts';
import { RECIPES } from './customization.ts';
import { enhancementDropTable, gradeChance, stepsWith, stoneRange } from './item-progression.ts';

type Catalog = Readonly<Record<string, ItemDefinition>>;

/**
 * Descriptions with facts from other tables (places, recipes, prices, chances). They are generated after these tables,
 * so that texts and rules can't differ.
 */
export function itemDescriptions(items: Catalog): Record<string, string> {
  // Items without ammunition add an empty list and vanish; weapons that share a type leave it in
  // the set once, so each cartridge gets one text.
  const cartridges = new Set(Object.values(items).flatMap(({ ammoType }) => ammoType ?? []));
  // Only items that heal or lower infection and have no description of their own get the generic
  // text.
  const medicines = Object.entries(items).filter(
    ([, { heal, infection, description }]) => (heal || infection) && !description,
  );
  // Later entries replace earlier ones with the same key. The order therefore matters: a bandage
  // that is also among the medicines ends up with the text written for it here, not with the
  // generic one.
  return {
    ...Object.fromEntries(medicines.map(([type, item]) => [type, medicine(item)])),
    bandage: `ฟื้นพลังชีวิต ${items.bandage!.heal}`,
    horsePill: `สุ่มผล ${HORSE_PILL.durationMs / 60_000} นาที: เดินเร็วขึ้น ${percent(HORSE_PILL.speed)} หรือพลังโจมตีลดลง ${percent(-HORSE_PILL.attack)} · ใช้ซ้ำได้เมื่อฤทธิ์เดิมหมด`,
    masteryPotionBasic: `EXP ความชำนาญ +${percent(MASTERY_POTION_BONUS)} นาน ${MASTERY_POTION_DURATION / 3_600_000} ชั่วโมง · ใช้เพิ่มต่อเวลาได้ · รวมกับ Premium เป็น +${percent(MASTERY_POTION_BONUS + PREMIUM.skillXpPercent)}`,
    ...enhancementTexts(items),
    ...sakuraTexts(items),
    ...Object.fromEntries(SAKURA_REWARDS.map((type) => [type, sakuraPiece(items[type]!)])),
    ...Object.fromEntries([...cartridges].map((type) => [type, cartridge(type, items)])),
    ...Object.fromEntries(
      Object.entries(items).flatMap(([type, item]) => (item.mapId && item.hunters ? [[type, spoil(item)]] : [])),
    ),
  };
}

/**
 * A missing or zero effect is falsy and drops out, so an item that only heals shows no separator
 * and no second part.
 */
const medicine = ({ heal, infection }: ItemDefinition): string =>
  [heal && `ฟื้น HP ${heal}`, infection && `ลดเชื้อ ${infection} จุดเปอร์เซ็นต์`].filter(Boolean).join(' · ');

/**
 * The set merges equal ends: 1, 2, 3 become "1–3", while 4, 4 become just "4". The list mustn't be
 * empty, as the minimum and maximum would then be infinite.
 */
const span = (values: readonly number[]): string => [...new Set([Math.min(...values), Math.max(...values)])].join('–');

/**
 * An unknown recipe throws here, but a material that the recipe doesn't use gives undefined, which
 * would end up in the text as that word.
 */
export const needed = (recipe: string, material: string): number => RECIPES[recipe]!.materials[material]!;

/** The materials and gold of a recipe, as text. */
function cost(recipe: string, items: Catalog): string {
  // Each material of the recipe must be in the catalogue, because its name is read without a
  // fallback. Materials appear in the order of the recipe, and the fee comes last.
  const { materials, fee } = RECIPES[recipe]!;
  const parts = Object.entries(materials).map(([type, count]) => `${items[type]!.name} ${count}`);
  return [...parts, `ทอง ${grouped(fee)}`].join(' · ');
}

/** The enemy of the outer districts that drops a material, as text. */
function spoil({ mapId = '', hunters: [hunter] = [], minLevel }: ItemDefinition): string {
  // Only the first hunter is named, and it is looked up among the zombies before the bosses. A key
  // in neither table throws on the next line.
  const carrier = own(ZOMBIES, hunter) ?? own(BOSSES, hunter);
  return `วัสดุคราฟ · ${carrier!.name} Lv.${minLevel} · ${MAPS[mapId]!.label}`;
}

function cartridge(type: string, items: Catalog): string {
  // Every item that fires this ammunition is listed, in catalogue order, so a new weapon appears
  // in the text by itself.
  const weapons = Object.values(items).filter(({ ammoType }) => ammoType === type);
  // A recipe that leaves these fields out counts as certain to succeed and as yielding a single
  // round.
  const { outputCount = 1, successChance = 1 } = RECIPES[type]!;
  return `กระสุนสำหรับ${weapons.map(({ name }) => name).join(' · ')} · ใช้ 1 นัดต่อการยิง · คราฟสำเร็จ ${percent(successChance)} ได้ ${outputCount} นัดต่อครั้ง`;
}

function sakuraPiece({ kind, attackCooldown = 0 }: ItemDefinition): string {
  // Reads the odds from the grade table of Sakura crafting, not the one for ordinary equipment; a
  // Divine row has to exist there.
  const divine = gradeChance(SAKURA_CRAFT_GRADE_ROLLS.find(({ rarity }) => rarity === 'Divine')!);
  const steps = SETS.sakura!.bonuses.map(({ pieces }) => pieces).join(', ');
  return [
    'เซ็ตเจ็ดสัตย์เงาซากุระ',
    `ดรอปจากขุนดาบอาคุมะ หรือคราฟกับช่างเอกด้วยหัวใจบอส ${needed('sakuraKatana', SAKURA_HEART)} ดวง วัสดุประกอบ และทอง ${grouped(RECIPES.sakuraKatana!.fee)}`,
    `คราฟได้เกรดเขียวขึ้นไป · โอกาส Divine ${divine}% · โบนัสเซ็ตที่ ${steps} ชิ้น`,
    ...(kind === 'weapon' ? [`ท่าและรอบโจมตี ${attackCooldown / 1000} วินาทีก่อนโบนัสลดเวลารอ`] : []),
  ].join(' · ');
}

/**
 * The amounts come from the same recipes that cost and needed read, so changing a recipe changes
 * both the key's text and the fragment's.
 */
const sakuraTexts = (items: Catalog): Record<string, string> => ({
  sakuraKey: `คราฟกับช่างเอกที่ Lv.${RECIPES.sakuraKey!.minLevel} · ${cost('sakuraKey', items)} · สำเร็จทุกครั้ง · หัวหน้าใช้กุญแจม่วง 1 ดอกต่อปาร์ตี้ต่อรอบ`,
  [SAKURA_KEY_FRAGMENT]: `เศษกุญแจสีฟ้า · คลองเตยเท่านั้น · ซอมบี้ทุกชนิดรวมกีกี้ ${percent(sakuraFragmentChance('khlongtoei'))} · ครั้งละ 1 ชิ้น · ใช้ ${needed('sakuraKey', SAKURA_KEY_FRAGMENT)} ชิ้นคราฟกุญแจที่ช่างเอก`,
  [SAKURA_HEART]: `จากขุนดาบอาคุมะ · โอกาส ${percent(SAKURA_RUN.loot.heartChance)} ต่อปาร์ตี้ ครั้งละ 1 ดวง · ${needed('sakuraKatana', SAKURA_HEART)} ดวงคราฟชุดซากุระได้ 1 ชิ้นตามต้องการ · ไม่มีขายในร้าน`,
});

/** Enhancements that use a stone, and how many of it each takes. */
const use = (stone: string): { targets: string; counts: string } => ({
  targets: stoneRange(stone),
  counts: span(stepsWith(stone).map(({ materials }) => materials[stone]!)),
});

/** Levels of the ordinary enemies that drop a fragment, and the chance. */
export function fragmentDrop(fragment: string): { levels: string; chance: string } {
  // Tries levels 1 to 20 and keeps those whose drop table contains the fragment: enhanceFragment
  // is found at 4 to 7, which span shows as "4–7".
  const drops = Array.from({ length: 20 }, (_, i) => ({
    level: i + 1,
    drop: enhancementDropTable(i + 1).find(({ type }) => type === fragment),
  })).filter(({ drop }) => drop);
  // The chance of the lowest level stands for all, which holds while the drop table gives a
  // fragment one chance over its whole range. A fragment that no level drops throws here.
  return { levels: span(drops.map(({ level }) => level)), chance: percent(drops[0]!.drop!.chance) };
}

function enhancementTexts(items: Catalog): Record<string, string> {
  // The names follow the order of the list. The counts are those of Common gear: the basic stone
  // takes 1–2 for +1–5, the middle one 2–4 for +6–10. That is why the texts below add the extra
  // stone for Divine separately.
  const [basic, middle, advanced] = ['enhanceStone', 'rareEnhanceStone', 'advancedEnhanceStone'].map(use);
  const [low, high] = ['enhanceFragment', 'rareEnhanceFragment'].map(fragmentDrop);
  const { buyEnhanceStone, buyRareEnhanceStone } = WORKSHOP_STONES;
  // Used in the text of the fragment and in that of the stone, so both quote the same amount.
  const fragments = needed('enhanceStone', 'enhanceFragment');
  const rareFragments = needed('rareEnhanceStone', 'rareEnhanceFragment');
  const exchanged = needed('exchangeEnhanceStone', 'enhanceStone');
  const { gold, diamonds, monthlyLimit } = NAME_CHANGE;
  // Shared by both tickets, so their price and monthly limit read the same in either text.
  const ticketTerms = `ซื้อที่พ่อค้าเดอะดูก ${grouped(gold)} ทอง หรือ ${diamonds} เพชร · ซื้อรวมเดือนละ ${monthlyLimit} ใบ รีเซ็ตต้นเดือนเวลาไทย · ส่งต่อได้`;
  return {
    enhanceFragment: `ซอมบี้ทั่วไป Lv.${low!.levels} ทุกชนิดดรอป ${low!.chance} · ใช้ ${fragments} ชิ้นคราฟหินตีบวกขั้นต้น`,
    rareEnhanceFragment: `ซอมบี้ทั่วไป Lv.${high!.levels} ทุกชนิดดรอป ${high!.chance} · ใช้ ${rareFragments} ชิ้นคราฟหินตีบวกขั้นกลาง`,
    enhanceStone: `คราฟจากเศษหินตีบวก ${fragments} ชิ้น พร้อม ${RECIPES.enhanceStone!.fee} ทอง หรือซื้อจากช่างนนท์ ${buyEnhanceStone.gold} ทอง จำกัด ${buyEnhanceStone.dailyLimit} ชิ้นต่อวัน · ใช้ ${basic!.counts} ชิ้นสำหรับเป้าหมาย ${basic!.targets} (พระเจ้าเพิ่ม 1 ชิ้น) พร้อมเงิน`,
    rareEnhanceStone: `คราฟจากเศษหินตีบวกหายาก ${rareFragments} ชิ้น พร้อม ${RECIPES.rareEnhanceStone!.fee} ทอง แลกจากหินขั้นต้น ${exchanged} ชิ้น หรือซื้อจากช่างนนท์ ${buyRareEnhanceStone.gold} ทอง จำกัด ${buyRareEnhanceStone.dailyLimit} ชิ้นต่อวัน · ใช้ ${middle!.counts} ชิ้นสำหรับเป้าหมาย ${middle!.targets} (พระเจ้าเพิ่ม 1 ชิ้น) พร้อมเงิน`,
    advancedEnhanceStone: `คราฟที่ช่างภัทร เมืองบางพลัด · ${cost('advancedEnhanceStone', items)} · ขั้นสูงคราฟต์เท่านั้น ไม่ขายคืน NPC · ใช้ ${advanced!.counts} ชิ้นกับอุปกรณ์ Lv.11–20 เป้าหมาย ${advanced!.targets}`,
    advancedEnhanceWard: `คราฟที่ช่างภัทร เมืองบางพลัด · ${cost('advancedEnhanceWard', items)} · ขั้นสูงคราฟต์เท่านั้น ไม่ขายคืน NPC · ใช้ 1 ใบต่อครั้งกับอุปกรณ์ Lv.11–20 เป้าหมาย ${advanced!.targets} ทั้งสำเร็จและพลาด ไม่เพิ่มโอกาสสำเร็จ`,
    enhanceWard: `เลือกใช้ก่อนตีบวก ใช้ 1 ชิ้นทุกครั้งทั้งสำเร็จและพลาด · เมื่อพลาดไม่พังและระดับเดิมไม่ลด · ไม่เพิ่มโอกาสสำเร็จ · ซื้อที่พ่อค้าเดอะดูก ศูนย์บัญชาการ ใบละ ${CASH_WARD.diamonds} เพชร จำกัด ${CASH_WARD.dailyLimit} ใบต่อวัน รีเซ็ตเที่ยงคืนไทย`,
    groupAppearanceTicket: `หัวหน้ากลุ่มใช้เปลี่ยนรูปแบบ สี และสัญลักษณ์ธงกลุ่ม 1 ครั้ง · ${ticketTerms}`,
    nameChangeTicket: `ใช้เปลี่ยนชื่อตัวละครในหน้าต่างตัวละครแทน ${diamonds} เพชร · ${ticketTerms}`,
  };
}

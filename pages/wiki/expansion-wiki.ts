/*
 * Renders the long guide to levels 11–20: routes, the shared crane mission, experience tables,
 * bosses, zombies, gear, crafting and material drops. The page function calls one builder per
 * topic, and each builder maps shared game tables to rows through small text helpers. Where the
 * running game has its own value, such as a boss's HP or a recipe, that value wins over the one in
 * the expansion tables. Many helpers and tables are constants declared below the page function, so
 * it may be called only once the module has finished loading. After rendering, the start hook
 * wires the jump links.
 */
import { DAY_MS } from '../../shared/economy/thai-day.ts';
import { type Markup, markup } from '../../client/kit/drawing/markup.ts';
import { LEVEL_XP } from '../../shared/body/town.ts';
import { WEAPON_BALANCE } from '../../shared/combat/weapon-balance.ts';
import {
  EXPANSION_ALL_EQUIPMENT,
  EXPANSION_AREAS,
  EXPANSION_BOSSES,
  EXPANSION_COUNTS,
  EXPANSION_SETS,
  EXPANSION_XP_STEPS,
  EXPANSION_ZOMBIES,
} from '../../shared/districts/expansion-11-20.ts';
import { CRANE_CAMPAIGN } from '../../shared/districts/expansion-community.ts';
import { EXPANSION_ENTRY } from '../../shared/districts/expansion-route-gate.ts';
import {
  EXPANSION_MATERIAL_DEFINITIONS,
  EXPANSION_NEW_DROP_TABLE,
  EXPANSION_RECIPES,
  EXPANSION_SET_BONUSES,
  type MaterialDropRow,
  type SetBonusRow,
} from '../../shared/districts/expansion-content.ts';
import { EXPANSION_RUNTIME_ENABLED } from '../../shared/districts/expansion-release.ts';
import { BOSSES } from '../../shared/enemies/bosses.ts';
import { enemyAttackTiming } from '../../shared/enemies/enemy-attack-timing.ts';
import { EXPANSION_BOSS_SPECIALS } from '../../shared/enemies/expansion-boss-specials.ts';
import { ZOMBIES } from '../../shared/enemies/zombies.ts';
import {
  CITY_ENHANCE_RATES,
  CITY_ENHANCE_RECIPES,
  cityEnhancementWard,
  COSMIC_CRAFT_GRADES,
} from '../../shared/items/cosmic-progression.ts';
import { RECIPES, SLOT_NAMES } from '../../shared/items/customization.ts';
import { FISHING_XP } from '../../shared/items/fishing-mastery.ts';
import { ENHANCE_RATES, enhancementRecipe, RARITIES } from '../../shared/items/item-progression.ts';
import { ITEMS } from '../../shared/items/rules.ts';
import { own } from '../../shared/kit/own.ts';
import type { BossSpecial, EnemyCombat } from '../../shared/types/enemies.ts';
import type { CraftRecipe, ItemDefinition } from '../../shared/types/item.ts';
import { heading, joined, number, type Page, pct, table, url } from './page.ts';

/** The guide to the outer districts. */
export const expansionWikiPage = (): Page => ({
  content: markup`
    ${heading('คู่มือพื้นที่ใหม่ Lv.11–20', 'ระบบ แผนที่ บอส อุปกรณ์ และการเปิดเส้นทางร่วมกัน')}
    <p class="note">${
      EXPANSION_RUNTIME_ENABLED
        ? 'ข้อมูลจากรุ่นเกมที่เปิดระบบพื้นที่ใหม่'
        : 'ฉบับเตรียมอัปเดต — ระบบพื้นที่ใหม่ยังไม่เปิดใช้งานจริง ตัวเลขด้านล่างอ้างอิงชุดข้อมูลที่กำลังตรวจเตรียมเผยแพร่'
    }</p>
    <p class="roads">${ANCHORS.map(
      ([id, label]) =>
        markup`<a class="button-quiet" href="${url('expansion')}" data-expansion-anchor="${id}">${label}</a>`,
    )}</p>
    ${areas()}${crane()}${mastery()}${bosses()}${zombies()}${gear()}${crafting()}${materials()}
    <p class="note">เปอร์เซ็นต์ดรอปเป็นค่าพื้นฐานก่อนโบนัส และไม่รับประกันจำนวนครั้งนอกจากรายการที่บอกไว้ หน้านี้มีไว้เตรียมตัว ไม่ได้เปิดประตูหรือเปลี่ยนบัญชีของใคร</p>`,
  start: mountExpansionWiki,
});

/**
 * Each id must equal the id of an h2 in one of the sections below. A link without a matching
 * heading does nothing when clicked. Sections without an entry here, such as the zombies, are
 * reached by scrolling only.
 */
const ANCHORS = [
  ['expansion-maps', 'แผนที่'],
  ['expansion-crane', 'เครน'],
  ['expansion-bosses', 'บอส'],
  ['expansion-gear', 'อุปกรณ์'],
  ['expansion-craft', 'คราฟ / ตีบวก'],
] as const;

/** Binds the guide's internal links, which don't change the address. */
export function mountExpansionWiki(root: HTMLElement): void {
  // Finds only links that are already inside root, so the content has to be inserted first.
  for (const anchor of root.querySelectorAll<HTMLElement>('[data-expansion-anchor]'))
    anchor.addEventListener('click', (event) => {
      // The href points to this same page; without this line a click would follow it instead of
      // scrolling.
      event.preventDefault();
      // Searches within root, not the whole document, and tolerates a missing heading.
      root.querySelector(`#${anchor.dataset.expansionAnchor}`)?.scrollIntoView({ block: 'start' });
    });
}

/**
 * The default of 0 serves optional times, such as a recipe without a duration. Fractions stay:
 * 1,500 ms reads as 1.5.
 */
const seconds = (ms = 0): string => `${ms / 1000} วินาที`;
/**
 * Not rounded, so 90,000 ms gives 1.5.
 */
const minutes = (ms: number): string => `${ms / 60_000} นาที`;
const days = (ms: number): string => `${ms / DAY_MS} วัน`;

/**
 * An unknown id is printed as it is, which keeps the row readable and the page from failing.
 */
const areaName = (id: string): string => EXPANSION_AREAS.find((area) => area.id === id)?.name ?? id;
const itemText = (id: string): string => own(ITEMS, id)?.name ?? id;

/** A list of materials; each name is a separate element, so that it is translated on its own. */
const bill = (materials: Readonly<Record<string, number>>): Markup =>
  joined(
    Object.entries(materials).map(([id, count]) => markup`<span>${itemText(id)}</span> ×${number(count)}`),
    ' · ',
  );

/**
 * Levels and sizes are lists of numbers joined for display: levels of 11 and 12 become 11–12. Only
 * the table follows EXPANSION_AREAS; the route and the city floors are described in fixed prose
 * that has to be edited by hand when the world changes.
 */
const areas = (): Markup => markup`
  <section><h2 id="expansion-maps">เส้นทางและเมืองใหม่</h2>
    <p>จากท่าเรือไปทางตะวันตกเข้าลานคลองสาน แล้วขึ้นเหนือผ่านหอพักธนบุรี อู่ธนบุรี ตลาดบางกอกน้อย และโรงงานบางพลัด ก่อนเลี้ยวตะวันตกไปตึกบางพลัด เมืองใหม่อยู่ในตัวตึก ส่วนชุมชนบางพลัดเข้าได้ทางตึกและทางหนีบนดาดฟ้า</p>
    ${table(
      ['พื้นที่', 'ระดับ', 'ขนาด / ช่อง', 'ธีม', 'ประชากรเป้าหมาย'],
      EXPANSION_AREAS.map(({ name, levels, size, theme, population }) => [
        name,
        levels.join('–'),
        size.join(' × '),
        theme,
        number(population),
      ]),
    )}
    <p>จุดเซฟที่ชั้น G ของเมืองใหม่ยังอยู่แม้เซิร์ฟเวอร์เริ่มใหม่ ตายในพื้นที่เก่าแล้วกลับมาเกิดที่นี่ได้เฉพาะตอนเส้นทางเปิด คนที่อยู่ข้างในแล้วเกิดที่นี่ได้เสมอและยังมีทางกลับ</p>
    <p>เมืองมีชั้น B1, G, 2, 3, 4 และดาดฟ้า ขึ้นลงด้วยลิฟต์ริมผนัง แต่ละชั้นมีบริการต่างกัน คลังของที่นี่แยกของ ทอง เพชร ความจุ และประวัติจากเมืองแรก ช่างคราฟและช่างตีบวกอยู่ชั้น 3</p></section>`;

/**
 * Covers two ways to open the road. The table and the paragraph after it describe the mission
 * shared by a whole server, while the last paragraph describes the personal road on servers
 * without that mission.
 */
function crane(): Markup {
  const c = CRANE_CAMPAIGN;
  // Holds its own minimum level, separate from minimumEntryLevel of the campaign, so the two
  // paragraphs can name different levels.
  const road = EXPANSION_ENTRY;
  return markup`
    <section><h2 id="expansion-crane">ร่วมกันซ่อมเครนเปิดเส้นทาง</h2>
      <p>${`ยามที่ท่าเรือเล่าว่าตู้คอนเทนเนอร์ล้มขวางทาง และผู้ติดเชื้อทำเครนพัง ทั้งเซิร์ฟเวอร์ช่วยกันเคลียร์พื้นที่ ส่งวัสดุ ซ่อม และกันเครนไว้ เป้าหมายคือราว ${c.targetDays} วันตามจำนวนคนช่วย ไม่ใช่เวลาที่บังคับให้รอ`}</p>
      ${table(
        ['ขั้นตอน', 'เป้าหมาย'],
        [
          ['เคลียร์พื้นที่', `${number(c.securePoints)} คะแนน`],
          ['ส่งวัสดุ', bill(c.materials)],
          ['ซ่อมเครน', `${number(c.workUnits)} หน่วย · ${c.workMs / 1000} วินาที/หน่วย · สูงสุด ${c.maxWorkers} คน`],
          ['ป้องกัน', `${c.waveCount} ระลอก จำนวน ${c.waveSize} ตัว · กำจัดให้หมด`],
          ['ยกตู้', minutes(c.liftMs)],
          ['เปิดทาง', days(c.openMs)],
          ['ปิดทาง', seconds(c.closeMs)],
        ],
      )}
      <p>${`เข้าได้เมื่อยกตู้เสร็จและเลเวลต่อสู้ถึง ${c.minimumEntryLevel} ทุกคนเห็นภาพและประกาศเดียวกัน ปิดทางแล้วคนข้างในยังออกมาได้`}</p>
      <p>${`เซิร์ฟเวอร์ที่ไม่มีภารกิจนี้ให้แต่ละคนเปิดทางเอง ถึงต่อสู้ Lv.${road.minimumLevel} แล้วคุยกับยามเดช กำจัดซอมบี้ท่าเรือ ${road.requiredThreats} ตัว และไปหาช่างพราว`}</p></section>`;
}

/**
 * Serves as the level of the first row in the experience table and as the minimum level of the
 * sample gear used for the enhancement table.
 */
const FIRST_LEVEL = 11;

/** The longest attack range among these enemies. */
const reach = (enemies: readonly { combat: EnemyCombat }[]): number =>
  Math.max(...enemies.map(({ combat }) => combat.attackRange ?? 0));

/**
 * The number of rows comes from EXPANSION_XP_STEPS, not from LEVEL_XP. The two can differ in
 * length, so levels past the end of LEVEL_XP show a dash instead of failing.
 */
function mastery(): Markup {
  // LEVEL_XP holds running totals with level 1 at index 0, so level 11 reads index 10.
  const xpOf = (level: number): string => (LEVEL_XP[level - 1] === undefined ? '—' : number(LEVEL_XP[level - 1]!));
  // Difference between two running totals: with 4,200 XP for level 10 and 5,000 for level 11, the
  // row for level 11 shows 800. It needs an entry for the level before, which holds for rows
  // starting at 11.
  const gained = (level: number): string =>
    LEVEL_XP[level - 1] === undefined ? '—' : number(LEVEL_XP[level - 1]! - LEVEL_XP[level - 2]!);
  // One entry per level, so the length is also the highest level and its total sits at top - 1.
  const top = FISHING_XP.length;
  return markup`
    <section><h2>ความชำนาญและการต่อสู้</h2>
      <p>${`ต่อสู้ Lv.1–10 ใช้เกณฑ์เดิม Lv.11–20 ใช้เกณฑ์สะสมใหม่ ถึง Lv.${LEVEL_XP.length} เมื่อมี ${number(LEVEL_XP.at(-1)!)} XP ของเดิมและ EXP ชดเชยยังอยู่ครบ อัตรา XP ไม่เปลี่ยน ตกปลามีเกณฑ์แยกจากคราฟ ทักษะอื่นเหมือนเดิม`}</p>
      <p>${`มีซอมบี้ทั่วไป ${EXPANSION_COUNTS.zombies} ชนิดและบอส ${EXPANSION_COUNTS.bosses} ตัว ซอมบี้ร่างใหญ่บางตัวตีได้ไกล ${reach(EXPANSION_ZOMBIES)} ช่องและรับดาเมจประชิดกับปืนไม่เท่ากัน บอสตีได้ไกลถึง ${reach(EXPANSION_BOSSES)} ช่อง และมีออร่าเมื่อเกิน 2 ช่อง อุปกรณ์มีโอกาสคริติคอลตามชนิด`}</p>
      ${table(
        ['เพิ่มเป็นระดับ', 'XP ต่อสู้สะสม', 'XP ต่อสู้ที่เพิ่ม', 'XP รักษาที่เพิ่ม'],
        EXPANSION_XP_STEPS.damage.map((step, i) => [
          i + FIRST_LEVEL,
          xpOf(i + FIRST_LEVEL),
          gained(i + FIRST_LEVEL),
          number(step),
        ]),
      )}</section>
    <section><h2>ความชำนาญตกปลา</h2>
      <p>${`Lv.1–10 ใช้เกณฑ์เดิม หลังจากนั้นแยกจากคราฟ EXP เดิมอยู่ครบ ถึง Lv.${top} เมื่อมี ${number(FISHING_XP[top - 1]!)} XP`}</p>
      ${table(
        ['ระดับ', 'XP ตกปลาสะสม'],
        FISHING_XP.map((xp, i) => [i + 1, number(xp)]),
      )}</section>`;
}

/**
 * Every boss in EXPANSION_BOSSES needs an entry in EXPANSION_BOSS_SPECIALS, since a missing one
 * throws while its row is built. HP comes from BOSSES when the boss is listed there and from the
 * expansion table otherwise. Wind-up and cooldown share one unit: 1,500 and 12,000 ms read as 1.5
 * / 12 seconds.
 */
function bosses(): Markup {
  return markup`
    <section><h2 id="expansion-bosses">${`ท่าพิเศษบอสใหม่ครบ ${EXPANSION_COUNTS.bosses} ตัว`}</h2>
      <p>${`ดาเมจในตารางคิดก่อนค่าป้องกัน เกราะลดดาเมจจากบอสใหม่ได้ไม่เกิน ${pct(ARMOUR_CAP)} ก่อนส่วนลดอื่น ที่โดนจริงขึ้นกับตัวคุณและสภาพตอนนั้น ออกจากพื้นที่เตือนให้ทันก่อนท่าลง`}</p>
      ${table(
        ['บอส / พื้นที่', 'Lv. / HP', 'ท่าพิเศษ', 'ดาเมจ', 'เตรียม / คูลดาวน์', 'ดีบัพ'],
        EXPANSION_BOSSES.map(({ id, name, mapId, level, hp }) => {
          const special = EXPANSION_BOSS_SPECIALS[id]!;
          const { windup, cooldown } = special;
          return [
            `${name} · ${areaName(mapId)}`,
            `${level} / ${number(own(BOSSES, id)?.hp ?? hp)}`,
            special.name,
            damageOf(special),
            `${windup / 1000} / ${seconds(cooldown)}`,
            debuffOf(special),
          ];
        }),
      )}</section>`;
}

/**
 * Largest cap among the entries of BOSSES, worked out once at load. Entries without a cap count as
 * 0, because a single undefined would turn the result of Math.max into NaN.
 */
const ARMOUR_CAP = Math.max(...Object.values(BOSSES).map(({ combat }) => combat?.armorMitigationCap ?? 0));

/**
 * A special with pulseOffsets strikes once per offset, so damage is the amount for one strike.
 * With damage 40, three offsets and a total of 120 the text gives 40 per hit, ×3, 120 in total.
 * The total is read from the data, not multiplied here, so the data must keep both in step.
 */
const damageOf = ({ damage, pulseOffsets, totalDamage }: BossSpecial): string =>
  pulseOffsets ? `${number(damage)} ต่อครั้ง ×${pulseOffsets.length} (รวม ${totalDamage})` : number(damage);

/**
 * Debuffs come in two shapes, told apart by the ticks property: repeated damage, shown as damage
 * times ticks, and a lasting effect, shown as a percentage with its duration. A third shape would
 * need its own branch, since anything without ticks is read as the second.
 */
function debuffOf({ debuff }: BossSpecial): string {
  if (!debuff) return '—';
  return 'ticks' in debuff
    ? `${debuff.name} · ${debuff.damage} ×${debuff.ticks} ครั้ง`
    : `${debuff.name} · ${pct(debuff.amount)} / ${seconds(debuff.duration)}`;
}

/**
 * Shared by enemies and weapons so that both tables read alike; the cooldown is in milliseconds.
 */
const rhythm = (range: number, cooldown: number): string => `${range} ช่อง / ${seconds(cooldown)}`;

/** As enemies really strike: at the pace of their level and kind. */
function paceOf(kind: string): string {
  // The kind is added after the spread, so it wins over a property of the same name and is passed
  // even if ZOMBIES has no such entry.
  const { range, cooldown } = enemyAttackTiming({ ...ZOMBIES[kind], kind });
  // Rounds to a tenth of a second: 1,234 ms becomes 1,200 and reads as 1.2.
  return rhythm(range, 100 * Math.round(cooldown / 100));
}

/**
 * Range and pace come from paceOf, not from the row's own combat values, so they include the
 * timing rules. The melee and gun multipliers are shown just for rows marked miniBoss.
 */
const zombies = (): Markup => markup`
  <section><h2>${`ซอมบี้ธรรมดาครบ ${EXPANSION_COUNTS.zombies} ชนิด`}</h2>
    ${table(
      ['ชื่อ', 'พื้นที่', 'Lv.', 'ระยะ / จังหวะ', 'รูปแบบ'],
      EXPANSION_ZOMBIES.map(({ id, name, mapId, level, combat }) => [
        name,
        areaName(mapId),
        level,
        paceOf(id),
        combat.miniBoss
          ? `ร่างใหญ่ · ประชิด ×${combat.meleeDamageMultiplier} / ปืน ×${combat.rangedDamageMultiplier}`
          : 'ทั่วไป',
      ]),
    )}</section>`;

/**
 * Gear without an entry in WEAPON_BALANCE has no range or pace and shows a dash. In the second
 * table every set needs an entry in EXPANSION_SET_BONUSES, even if its list is empty, because a
 * missing one throws.
 */
const gear = (): Markup => markup`
  <section><h2 id="expansion-gear"><span>${`อุปกรณ์ ${EXPANSION_COUNTS.originalEquipment} ชิ้น`}</span> + <span>${`อาวุธเพิ่ม ${EXPANSION_COUNTS.addedWeapons} แบบ`}</span></h2>
    ${table(
      ['อุปกรณ์', 'Lv.', 'ช่อง', 'ระยะ / จังหวะ'],
      EXPANSION_ALL_EQUIPMENT.map(({ id, name, level, slot }) => {
        const swing = own(WEAPON_BALANCE, id);
        return [name, level, SLOT_NAMES[slot], swing ? rhythm(swing.attackRange, swing.attackCooldown) : '—'];
      }),
    )}</section>
  <section><h2>${`เซ็ต ${EXPANSION_COUNTS.sets} ชุด`}</h2>
    ${table(
      ['เซ็ต', 'ระดับ', 'โบนัสตามจำนวนชิ้น'],
      EXPANSION_SETS.map(({ id, name, level }) => [
        name,
        level,
        joined(
          EXPANSION_SET_BONUSES[id]!.map((bonus) => markup`<span>${bonusText(bonus)}</span>`),
          ' · ',
        ),
      ]),
    )}</section>`;

/**
 * Labels for the keys of a set bonus. A key without a label still appears, under its raw name, so
 * a new effect should get an entry here.
 */
const EFFECTS: Readonly<Record<string, string>> = {
  carryWeight: 'น้ำหนักบรรทุก (กรัม)',
  fatigueDrainPercent: 'การเสียความเหนื่อย',
  craftingXpPercent: 'EXP คราฟ',
  extraLootChance: 'โอกาสดรอปเพิ่ม',
  aggroRangePercent: 'ระยะถูกตรวจพบ',
  speedPercent: 'ความเร็ว',
  attackCooldownPercent: 'คูลดาวน์โจมตี',
  infectionResist: 'ต้านเชื้อ',
  serumEffectPercent: 'ผลเซรุ่ม',
  defense: 'ป้องกัน',
  healPercent: 'ผลรักษา',
  hp: 'HP',
  criticalHealPercent: 'รักษาเมื่อ HP ต่ำ',
  bossDamagePercent: 'ดาเมจบอส',
  attackFatigue: 'เหนื่อยต่อโจมตี',
};

/**
 * Decides by name whether a value is a share or a plain amount. The two names listed are shares
 * without the usual suffix; another such effect has to be added here or it would be printed as a
 * bare number.
 */
const isShare = (effect: string): boolean =>
  effect.endsWith('Percent') || effect === 'infectionResist' || effect === 'extraLootChance';

/**
 * Takes pieces out and treats whatever is left in the row as an effect, so { pieces: 2, hp: 20 }
 * gives two pieces: HP 20. A new property that is not an effect must be taken out here as well, or
 * readers will see it in the list.
 */
function bonusText({ pieces, ...effects }: SetBonusRow): string {
  const told = Object.entries(effects).map(
    ([effect, value]) => `${EFFECTS[effect] ?? effect} ${isShare(effect) ? pct(value) : number(value)}`,
  );
  return `${pieces} ชิ้น: ${told.join(', ')}`;
}

/**
 * Sample item passed to the recipe and ward rules so that they answer for craft-only armour of
 * level 11. It is never displayed.
 */
const CITY_GEAR: ItemDefinition = { name: '', kind: 'armor', minLevel: FIRST_LEVEL, craftOnly: true };
const STONES: Readonly<Record<string, string>> = {
  enhanceStone: 'ขั้นต้น',
  rareEnhanceStone: 'ขั้นกลาง',
  advancedEnhanceStone: 'ขั้นสูง',
};

/**
 * Expects the level before the attempt: index 0 of CITY_ENHANCE_RATES is the row for +1 and asks
 * for the needs of an item at +0.
 */
function enhancementNeeds(enhancement: number): string {
  // Uses the first key of the materials alone, so the recipe has to list its stone first, and that
  // stone needs a label in STONES.
  const [stone] = Object.keys(enhancementRecipe({ enhancement }, CITY_GEAR)!.materials);
  // Any other answer is described as the older ward.
  const advanced = cityEnhancementWard({ enhancement }, CITY_GEAR) === 'advancedEnhanceWard';
  return `${STONES[stone!]} / ${advanced ? 'กันแตกขั้นสูง' : 'กันแตกเดิม'}`;
}

/** The current recipe, or the planned one if the districts are closed. */
const liveRecipe = ([id, drawnUp]: [string, CraftRecipe]): CraftRecipe => own(RECIPES, id) ?? drawnUp;

/**
 * Both recipe tables pass through liveRecipe, so they show what the game uses where it has the
 * recipe. Grade tickets count out of 100,000: 2,500 tickets are a share of 0.025. A recipe without
 * successChance counts as certain, and its materials are renamed to needs because materials is
 * also a function in this module.
 */
function crafting(): Markup {
  const { quality, cost } = RARITIES.Cosmic;
  return markup`
    <section><h2 id="expansion-craft">${`คราฟ Cosmic และตีบวกถึง +${CITY_ENHANCE_RATES.length}`}</h2>
      <p>อุปกรณ์ Lv.11–20 คราฟได้กับช่างของเมืองใหม่เท่านั้น ไม่มีเกรดธรรมดาหรือหายาก พระเจ้าและ Cosmic เป็นผลของการคราฟสำเร็จ ไม่ใช่ของดรอป</p>
      ${table(
        ['เกรด', 'โอกาส'],
        COSMIC_CRAFT_GRADES.map(({ rarity, tickets }) => [rarity, pct(tickets / 100_000)]),
      )}
      <p>ช่างตีบวกของเมืองใหม่รับตีและซ่อมเฉพาะอุปกรณ์ Lv.11–20 ของเก่ายังตีได้ถึง +${ENHANCE_RATES.length} กับช่างมุกในเมืองแรก และใช้กติกาสแต็กเดียวกัน</p>
      ${table(
        ['เป้าหมาย', 'โอกาสพื้นฐาน', 'หิน / กันแตกเมื่อเลือกใช้'],
        CITY_ENHANCE_RATES.map((rate, i) => [`+${i + 1}`, pct(rate), enhancementNeeds(i)]),
      )}
      <p>${`กันแตกใช้ครั้งละ 1 ใบทั้งสำเร็จและพลาด และไม่เพิ่มโอกาส ไม่ใช้ก็ได้ แต่พลาดแล้วของพัง โจมตีและป้องกันเพิ่มขั้นละเท่ากันจากค่าฐานของเกรดนั้น Cosmic ได้ค่าสถานะ ×${quality} และค่าตีบวก ×${cost}`}</p>
      ${table(
        ['วัสดุขั้นสูง', 'วัตถุดิบ', 'ค่าคราฟ'],
        Object.entries(CITY_ENHANCE_RECIPES)
          .map(liveRecipe)
          .map((recipe) => [recipe.name, bill(recipe.materials), `${number(recipe.fee)} ทอง`]),
      )}</section>
    <section><h2>สูตรคราฟใหม่ทั้งหมด</h2>
      ${table(
        ['สูตร', 'ผลลัพธ์', 'วัสดุ', 'ทอง / เวลา', 'โอกาสสำเร็จ'],
        Object.entries(EXPANSION_RECIPES)
          .map(liveRecipe)
          .map(({ name, output, materials: needs, fee, duration, successChance = 1 }) => [
            name,
            itemText(output),
            bill(needs),
            `${number(fee)} / ${seconds(duration)}`,
            pct(successChance),
          ]),
      )}</section>`;
}

/**
 * Starts from the materials, one row each, and follows source to the enemy that drops it. The
 * chance is then found in that enemy's drop list by item id, so a material missing from the list
 * keeps its row and shows a dash.
 */
function materials(): Markup {
  // Zombies and bosses share one lookup from id to name. If both used the same id, the boss would
  // win because it comes later.
  const enemies = new Map([...EXPANSION_ZOMBIES, ...EXPANSION_BOSSES].map(({ id, name }) => [id, name]));
  return markup`
    <section><h2>${`วัสดุใหม่และจุดดรอปครบ ${EXPANSION_COUNTS.materials} ชิ้น`}</h2>
      ${table(
        ['วัสดุ', 'เกรด', 'มอนสเตอร์', 'โอกาสพื้นฐาน'],
        Object.values(EXPANSION_MATERIAL_DEFINITIONS).map(({ id, name, rarity, source }) => [
          name,
          rarity,
          enemies.get(source) ?? source,
          dropText(own(EXPANSION_NEW_DROP_TABLE, source)?.find(({ itemId }) => itemId === id)),
        ]),
      )}</section>`;
}

/**
 * The guarantee is mentioned only if the row has a kill count above zero; otherwise the bare
 * chance is shown.
 */
function dropText(drop: MaterialDropRow | undefined): string {
  if (!drop) return '—';
  const { chance, guaranteedAfterCreditedKills: kills } = drop;
  return kills ? `${pct(chance)} · รับประกันหลังได้สิทธิ์ ${kills} ครั้ง` : pct(chance);
}

/*
 * Turns a player's practice experience into cards, each with a progress bar and a fold holding the
 * table of its levels. A builder per skill asks the shared progression rules for the current level
 * and returns one plain record; a common renderer lays that record out, so the cards differ in
 * data and not in markup. The combined section draws the records as they come, while the separate
 * fishing section overrides parts of the fishing record before drawing it. The only state shared
 * between calls is a cache of level tables, which relies on record ids being different wherever
 * the tables differ.
 */
import { FITNESS_XP, fitnessProgression } from '../../../../shared/body/fitness.ts';
import { MEDICAL_XP, medicalProgression } from '../../../../shared/body/medical.ts';
import { TOUGHNESS_XP, toughnessProgression } from '../../../../shared/body/toughness.ts';
import { MASTERY_POTION_BONUS, MASTERY_POTION_DURATION } from '../../../../shared/body/mastery-potion.ts';
import { combatDamagePercent, LEVEL_XP, playerProgression } from '../../../../shared/body/town.ts';
import { CRAFTING_XP, craftingProgression } from '../../../../shared/crafting/crafting-mastery.ts';
import type { LevelProgress } from '../../../../shared/crafting/expansion-mastery.ts';
import { EXPANSION_RUNTIME_ENABLED } from '../../../../shared/districts/expansion-release.ts';
import { DODGE_XP, dodgeProgression } from '../../../../shared/dungeon/dodge-mastery.ts';
import { PREMIUM } from '../../../../shared/economy/skill-xp.ts';
import { fishChance, FISHING_XP, fishingProgression, PREMIUM_RARE_BONUS } from '../../../../shared/items/fishing.ts';
import { craftingGradeRolls, gradeChance, RARITIES } from '../../../../shared/items/item-progression.ts';
import { RULES } from '../../../../shared/items/rules.ts';
import type { SelfState, SkillName } from '../../../../shared/types/self.ts';
import { type Markup, markup } from '../../../kit/drawing/markup.ts';
import { getLocale } from '../../../language/i18n.ts';
import { figure as format, percent } from '../../../language/numbers.ts';
import { note, progressBar } from './journal-markup.ts';

/** One card per skill that improves by practice. */

type Player = Partial<Pick<SelfState, 'skills' | 'combatXpOffset' | 'premiumUntil' | 'serverTime'>>;

/**
 * An optional third column of the level table.
 */
interface Column {
  heading: string;
  /**
   * Gets the total experience at which the row's level begins, not the level number, so it can
   * pass the value straight to a progression function.
   */
  cell(xp: number): string | Markup;
}

/**
 * What a skill hands to the renderer. Texts arrive already formatted; only progress, total and
 * table are still numbers.
 */
interface Mastery {
  id: string;
  title: string;
  symbol: string;
  /** Experience at which each level begins. */
  table: readonly number[];
  /**
   * The total is left out because the record carries its own, which some builders work out
   * themselves instead of taking it from the progression.
   */
  progress: Omit<LevelProgress, 'total'>;
  total: number;
  bonus: string;
  hint: string | Markup;
  /** What the next level improves. */
  next?: string;
  column?: Column;
  /** For a second card of the same skill. */
  again?: { barLabel: string; headings: readonly [level: string, xp: string] };
}

/**
 * A formatted text, not a number: sums with other bonuses have to start from
 * PREMIUM.skillXpPercent.
 */
const PREMIUM_BONUS = percent(PREMIUM.skillXpPercent);

const figure = (value: number): string => format(value, 2);
/**
 * Takes a fraction of 1 and rounds to a whole percent: 0.125 becomes 12.5 and is shown as 13%.
 */
const wholePercent = (share: number): string => `${Math.round(share * 100)}%`;
/**
 * The experience at which the last level begins. The table must not be empty, since the assertion
 * hides an undefined result from the type checker.
 */
const top = (table: readonly number[]): number => table.at(-1)!;

/**
 * A falsy nextXp marks the highest level. The bar is then full, and the texts report completion
 * instead of the distance to another level.
 */
function card(mastery: Mastery): Markup {
  const { id, title, symbol, table, progress, total, bonus, hint, next, again } = mastery;
  // The table has one entry per level, level 1 included, so its length is also the highest level.
  const levels = table.length;
  const { level, xp, nextXp } = progress;
  // With 30 of 120 XP the share is 25, on a scale of 0 to 100 that fits the bar's maximum. Testing
  // nextXp first avoids dividing by zero at the last level, and the cap keeps surplus experience
  // from going past 100.
  const share = nextXp ? Math.min(100, (xp / nextXp) * 100) : 100;
  // With 30 of 120 XP this names the missing 90 and the following level. The preview of the next
  // improvement is added only here, so builders may fill it in at the last level too without it
  // being shown.
  const ahead = nextXp
    ? `อีก ${figure(nextXp - xp)} XP ถึงระดับ ${level + 1}${next ? ` · ${next}` : ''}`
    : `ฝึกครบทั้ง ${levels} ระดับ`;
  return markup`
    <article class="mastery card">
      <header><span class="mastery-symbol" aria-hidden="true">${symbol}</span>
        <div><small class="eyebrow">ความชำนาญ</small><h4>${title}</h4></div>
        <strong>Lv. ${level}</strong> <small>/ ${levels}</small></header>
      <p class="mastery-bonus">${bonus}</p>
      ${note(hint)}
      <p class="mastery-progress"><span>${nextXp ? `${figure(xp)} / ${figure(nextXp)} XP` : 'ระดับสูงสุดแล้ว'}</span> <b>${figure(share)}%</b></p>
      ${progressBar(again?.barLabel ?? `ความคืบหน้า${title}`, share, 100)}
      ${note(`${ahead} · XP สะสม ${figure(total)}`)}
      <details id="su-mastery-${id}"><summary>เส้นทางทั้ง ${levels} ระดับ</summary>${levelTable(mastery)}</details>
    </article>`;
}

/** Tables by level and language, as nothing else changes them. */
const tables = new Map<string, Markup>();

/**
 * Draws a table once and returns the same markup afterwards. Entries are never removed; their
 * number is bounded by ids, levels and languages.
 */
function levelTable({ id, table, progress: { level }, column, again }: Mastery): Markup {
  // Everything that alters the table must be in this key or be fixed for the id. Experience gained
  // within a level changes no row, so the level is enough. A card with another column or other
  // headings needs an id of its own, or it would get the table of whichever card was drawn first.
  const key = [id, level, getLocale()].join();
  let shown = tables.get(key);
  if (shown) return shown;
  const [levelHeading, xpHeading] = again?.headings ?? ['ระดับ', 'XP สะสมที่ต้องการ'];
  // Row i stands for level i + 1, as the thresholds start with level 1. Cards with their own
  // headings leave out the written mark for the current level but keep the highlighted row.
  shown = markup`
    <table><thead><tr><th>${levelHeading}</th><th>${xpHeading}</th>${column && markup`<th>${column.heading}</th>`}</tr></thead>
      <tbody>${table.map((xp, i) => {
        const current = i + 1 === level;
        return markup`<tr${current && CURRENT}><th>${i + 1}${current && !again && ' · ตอนนี้'}</th><td>${figure(xp)}</td>${
          column && markup`<td>${column.cell(xp)}</td>`
        }</tr>`;
      })}</tbody></table>`;
  tables.set(key, shown);
  return shown;
}

/**
 * Read only while a table is being drawn, by which time the module has finished loading, so it can
 * stand below the function that uses it.
 */
const CURRENT = markup` class="current" aria-current="true"`;

/**
 * One line per grade roll at the given experience. The value from gradeChance is printed as a
 * percentage without scaling, and three decimals keep small chances from showing as zero.
 */
function gradeOdds(xp: number): Markup {
  return markup`${craftingGradeRolls(xp).map(
    (roll) => markup`<div>${RARITIES[roll.rarity].name} ${gradeChance(roll).toFixed(3)}%</div>`,
  )}`;
}

/**
 * Built once, since it depends on the threshold table and not on the player. It is markup and not
 * a string because of the line break in it.
 */
const DODGING = markup`เดินจริงบนเท้าเท่านั้น · XP เป็นมิลลิวินาทีการเดิน<br />สูงสุด ${percent(dodgeProgression(top(DODGE_XP)).chance)} ที่ Lv.${DODGE_XP.length}`;

/**
 * The damage bonus at a bare amount of combat experience. The made-up player has no offset, so
 * table rows and hint show the plain thresholds whoever is looking.
 */
const combatBonus = (xp: number): string => percent(combatDamagePercent({ skills: { combat: xp } }));

/**
 * Here the total is the argument itself, and without a column the level table shows thresholds
 * alone.
 */
function dodging(xp: number): Mastery {
  const progress = dodgeProgression(xp);
  return {
    id: 'dodge',
    title: 'การหลบหลีก',
    symbol: '↝',
    table: DODGE_XP,
    progress,
    total: xp,
    bonus: `หลบซอมบี้ +${percent(progress.chance)}`,
    hint: DODGING,
  };
}

/**
 * Takes the whole player because combat experience has an offset besides the skill value. The
 * total adds both and stops at 0: 500 with an offset of -200 shows 300, while 100 with the same
 * offset shows 0. The hint quotes the bonus at level 2 as the gain per level, which holds as long
 * as the bonus grows evenly from nothing at level 1.
 */
function fighting(player: Player): Mastery {
  const { skills, combatXpOffset } = player;
  const progress = playerProgression(player);
  return {
    id: 'combat',
    title: 'การต่อสู้',
    symbol: '⚔',
    table: LEVEL_XP,
    progress,
    total: Math.max(0, (skills?.combat ?? 0) + (combatXpOffset ?? 0)),
    bonus: `ระดับการต่อสู้ ${progress.level} / ${LEVEL_XP.length} · ดาเมจ +${percent(combatDamagePercent(player))}`,
    hint: `ได้ XP จากดาเมจที่ทำกับศัตรูและรางวัลภารกิจ · ดาเมจเพิ่ม ${combatBonus(LEVEL_XP[1]!)} ต่อระดับหลัง Lv.1 สูงสุด ${combatBonus(top(LEVEL_XP))} · ระดับนี้คือระดับตัวละครที่ใช้กับเงื่อนไขอุปกรณ์ การคราฟ และบริการในเมือง`,
    column: {
      heading: 'ดาเมจเพิ่ม',
      cell: (xp) => `+${combatBonus(xp)}`,
    },
  };
}

function toughness(xp: number): Mastery {
  const progress = toughnessProgression(xp);
  // Levels count from 1 and the table from 0, so the level used as an index finds the start of the
  // next one: at level 3, entry 3 is where level 4 begins. At the last level that entry doesn't
  // exist and the top threshold stands in.
  const ahead = toughnessProgression(TOUGHNESS_XP[progress.level] ?? top(TOUGHNESS_XP));
  return {
    id: 'toughness',
    title: 'ความถึก',
    symbol: '◇',
    table: TOUGHNESS_XP,
    progress,
    total: progress.total,
    bonus: `ลดดาเมจ ${wholePercent(progress.damageReduction)} · HP สูงสุด +${progress.hp}`,
    hint: 'HP ที่เสียจริงจากการโจมตีของซอมบี้หรือบอส 1 แต้ม = 1 XP · นับหลังหักป้องกัน และไม่เกิน HP ที่เหลืออยู่',
    next: `ลดดาเมจ ${wholePercent(ahead.damageReduction)} / HP +${ahead.hp}`,
    column: {
      heading: 'ลดดาเมจ / HP',
      cell(at) {
        const { damageReduction, hp } = toughnessProgression(at);
        return `${wholePercent(damageReduction)} / +${hp}`;
      },
    },
  };
}

function fitness(xp: number): Mastery {
  const progress = fitnessProgression(xp);
  const levels = FITNESS_XP.length;
  const most = fitnessProgression(top(FITNESS_XP));
  // Entry 1 is the start of level 2, the first level gained by training. Its health bonus is
  // quoted as the gain per level.
  const first = fitnessProgression(FITNESS_XP[1]);
  // The gain from one level is the difference between levels 2 and 1, so a reduction already
  // present at level 1 isn't counted into it.
  const tiring = wholePercent(first.fatigueReduction - fitnessProgression(0).fatigueReduction);
  return {
    id: 'fitness',
    title: 'การออกกำลังกาย',
    symbol: '♥',
    table: FITNESS_XP,
    progress,
    total: progress.total,
    bonus: `HP สูงสุดถาวร +${percent(progress.hpPercent)} · เหนื่อยช้าลง ${wholePercent(progress.fatigueReduction)} (Lv.${levels} สูงสุด ${wholePercent(most.fatigueReduction)})`,
    hint: `ออกกำลังกับเทรนเนอร์ครบ ${RULES.trainingDuration / 1000} วินาที = 1 XP · HP สูงสุดเพิ่ม ${percent(first.hpPercent)} ต่อระดับ สูงสุด ${percent(most.hpPercent)} · โบนัสนี้อยู่ต่อแม้บัฟหมดเวลา · ความเหนื่อยที่ได้รับจากเดิน โจมตี ฝึก และตกปลาลดลง ${tiring} ต่อระดับ`,
    column: { heading: 'HP สูงสุดถาวร', cell: (at) => `+${percent(fitnessProgression(at).hpPercent)}` },
  };
}

function healing(xp: number): Mastery {
  const progress = medicalProgression(xp);
  // Used for the hint, which names the bonus at level 2 and at the last level; the card's main
  // line uses the player's own progress instead.
  const bonus = (at: number): string => percent(medicalProgression(at).healPercent);
  return {
    id: 'medical',
    title: 'การรักษา',
    symbol: '✚',
    table: MEDICAL_XP,
    progress,
    total: progress.total,
    bonus: `ฟื้น HP จากไอเท็ม +${percent(progress.healPercent)}`,
    hint: `HP ที่รักษาตัวเองด้วยไอเท็มได้จริง 1 แต้ม = 1 XP ใช้ระหว่างพักไม่นับ · พลังรักษาเพิ่ม ${bonus(MEDICAL_XP[1]!)} ต่อระดับ สูงสุด ${bonus(top(MEDICAL_XP))} · ใช้ตาราง XP เดียวกับความถึก`,
  };
}

function crafting(xp: number): Mastery {
  const progress = craftingProgression(xp);
  // Tickets are thousandths of a percent here: 500 of them give 0.500%. The divineChance used
  // elsewhere in this function is a fraction of 1, so it is multiplied by 100 or goes through
  // percent.
  const most = craftingProgression(top(CRAFTING_XP)).divineTickets / 1000;
  return {
    id: 'crafting',
    title: 'การคราฟ',
    symbol: '⚒',
    table: CRAFTING_XP,
    progress,
    total: progress.total,
    bonus: `โอกาสคราฟเกรดพระเจ้า ${(progress.divineChance * 100).toFixed(3)}%`,
    hint: `คราฟสำเร็จ 1 สูตร = 1 XP ไม่ว่าจะได้กี่ชิ้น · ระดับสูงขึ้นมีโอกาสได้เกรดดีขึ้น · อุปกรณ์ที่คราฟสำเร็จแต่ละชิ้นมีโอกาสเป็นเกรดพระเจ้า ${percent(craftingProgression(0).divineChance)} ถึง ${most.toFixed(3)}% ที่ Lv.${CRAFTING_XP.length} · ใช้ระดับก่อนได้ XP ของรอบนั้น`,
    column: { heading: 'โอกาสเกรด', cell: gradeOdds },
  };
}

/**
 * Also the base of the separate fishing card, which spreads this record and replaces some of its
 * parts. A change to the table or progress here reaches both cards.
 */
function fishing(xp: number): Mastery {
  const progress = fishingProgression(xp);
  return {
    id: 'fishing',
    title: 'การตกปลา',
    symbol: '♧',
    table: FISHING_XP,
    progress,
    total: xp,
    bonus: `โบนัสปลาหายาก +${figure(progress.rareBonus * 100)}% ของโอกาสพื้นฐาน`,
    hint: 'เก็บปลาสำเร็จ 1 ตัว = 1 XP · ปลาหลุดหรือเก็บไม่ได้ไม่ให้ XP · ต้องใส่เหยื่อจึงมีโบนัสปลาหายาก',
  };
}

const heading = (name: string, line: string): Markup => markup`
  <header class="mastery-heading"><small class="eyebrow" translate="no">SURVIVOR MASTERY</small><h3>${name}</h3><p>${line}</p></header>`;

export function masteryMarkup(player: Player): Markup {
  // A skill never practised has no entry and counts as 0, so its card is still drawn.
  const xp = (skill: SkillName): number => player.skills?.[skill] ?? 0;
  // The order here is the order on the page. The fishing card joins only while the expansion is
  // enabled.
  const masteries = [
    dodging(xp('dodge')),
    fighting(player),
    toughness(xp('toughness')),
    fitness(xp('fitness')),
    healing(xp('medical')),
    crafting(xp('crafting')),
    ...(EXPANSION_RUNTIME_ENABLED ? [fishing(xp('fishing'))] : []),
  ];
  // The card function is passed to map directly, so a second parameter added to it would receive
  // the index. In the closing note the premium and potion bonuses are added, not multiplied: 0.5
  // and 0.2 would read as 70%. The potion's duration is turned from milliseconds into hours.
  return markup`
    <section class="masteries">
      ${heading('ยิ่งผ่านศึก ยิ่งแข็งแกร่ง', 'ความชำนาญคงอยู่หลังเสียชีวิต · ระดับหลังใช้ XP มากขึ้น')}
      <div class="su-cards">${masteries.map(card)}</div>
      ${note(
        `ความถึกเพิ่ม HP สูงสุดแต่ไม่เติมเลือดตอนเลื่อนระดับ · ลดดาเมจเป็นเปอร์เซ็นต์หลังหักป้องกันอุปกรณ์ แต่โดนตีเสียอย่างน้อย 1 HP เสมอ · Premium เพิ่ม XP ${PREMIUM_BONUS} ระหว่างใช้งาน ยกเว้นการหลบหลีก · ยาความชำนาญพื้นฐานเพิ่ม XP ทุกความชำนาญ ${percent(MASTERY_POTION_BONUS)} รวมการหลบหลีก ขวดละ ${MASTERY_POTION_DURATION / 3_600_000} ชั่วโมง ใช้หลายขวดต่อเวลาได้ · ใช้คู่กับ Premium เป็น +${percent(PREMIUM.skillXpPercent + MASTERY_POTION_BONUS)} ในความชำนาญที่ Premium มีผล`,
      )}
    </section>`;
}

/** Stands for all rare fish, which have the same chance. */
const RARE = 'pondSilverArowana';

/**
 * The chance comes as a percentage already. Rounding to three decimals and converting back to a
 * number drops trailing zeros, so 1.5 reads 1.5% and not 1.500%.
 */
const rareChance = (fishingXp: number, premium = false): string =>
  `${Number(fishChance(RARE, { fishingXp, premium }).toFixed(3))}%`;

export function fishingMasteryMarkup({ skills, premiumUntil = 0, serverTime }: Player): Markup {
  const xp = skills?.fishing ?? 0;
  // The end of premium is a moment of server time, so it is compared with server time; the
  // device's clock serves only when that is missing. Without an end date the default 0 means no
  // premium.
  const premium = premiumUntil > (serverTime ?? Date.now());
  const progress = fishingProgression(xp);
  // The overrides must follow the spread to take effect. The separate id gives this card its own
  // cached table and its own fold, as its column and headings differ. Column cells leave premium
  // out because the cache key doesn't contain it; only the bonus line reflects it. Entry 9 of the
  // thresholds is the start of level 10.
  return markup`
    <section class="masteries">
      ${heading('ความชำนาญการตกปลา', `ตกสำเร็จและเก็บปลาได้ 1 ตัว = 1 XP · Premium เพิ่ม XP ${PREMIUM_BONUS}`)}
      ${card({
        ...fishing(xp),
        id: 'rare-fish',
        symbol: '🎣',
        total: progress.total,
        bonus: `ปลาหายากแต่ละชนิด ${rareChance(progress.total, premium)}${premium ? ' · รวม Premium' : ''}`,
        hint: `Lv.10 เพิ่มโอกาสของปลาหายากแต่ละชนิด ${percent(fishingProgression(FISHING_XP[9]).rareBonus)} จากโอกาสพื้นฐาน · Premium เพิ่มอีก ${percent(PREMIUM_RARE_BONUS)} แบบบวก เฉพาะการตกสำเร็จที่ใส่เหยื่อ`,
        column: { heading: 'ปลาหายากต่อชนิด', cell: (at) => rareChance(at) },
        again: { barLabel: 'ความคืบหน้าความชำนาญการตกปลา', headings: ['ระดับ', 'XP สะสม'] },
      })}
    </section>`;
}

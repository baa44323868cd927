/*
 * Builds the Thai guide to the Sakura dungeon once, while the module loads. Values from the game's
 * own rules become seconds, minutes, item names and grouped numbers, which are then set into the
 * texts and tables of DUNGEON_GUIDE. A changed rule therefore reaches the guide by itself, but
 * numbers and conditions written out in the Thai text have to be edited by hand. The helpers and
 * derived constants must stand above the guide, because its strings are evaluated at once. For the
 * same reason a missing item or recipe throws on import, not when a page is opened.
 */
import { sakuraFragmentChance } from '../crafting/crafting.ts';
import { SAKURA_BOSS_SKILLS } from '../dungeon/sakura-boss-skills.ts';
import { SAKURA_RUN } from '../dungeon/sakura-run.ts';
import {
  SAKURA_BALANCE,
  SAKURA_CRAFT_GRADE_ROLLS,
  SAKURA_ITEMS,
  SAKURA_REWARDS,
  SAKURA_SET,
  SAKURA_STORY,
  SAMURAI,
} from '../dungeon/samurai-dungeon.ts';
import { RECIPES } from '../items/customization.ts';
import { GRADE_ROLLS, gradeChance } from '../items/item-progression.ts';
import { ITEMS, RULES } from '../items/rules.ts';
import { grouped } from '../kit/numbers.ts';
import type { GuideDocument } from '../types/guide.ts';
import type { CraftRecipe, Grade, GradeRoll } from '../types/item.ts';

/**
 * Nothing is rounded, so 2500 ms reads 2.5 in the text. Rule values should divide into short
 * decimals.
 */
const seconds = (ms: number): number => ms / 1000;
/**
 * Unrounded as well: 90,000 ms would read 1.5.
 */
const minutes = (ms: number): number => ms / 60_000;
/**
 * The starting 0 lets an empty list give 0 instead of throwing. It sums enemies over waves and
 * also the speed changes of the equipment set, which may be negative.
 */
const total = (counts: readonly number[]): number => counts.reduce((sum, count) => sum + count, 0);
/**
 * The exclamation mark only satisfies the type checker: an id that ITEMS lacks throws here. Recipe
 * materials and the rows of the reward table go through this lookup, so renaming an item id has to
 * be done in the recipes and in the ids written out below.
 */
const itemName = (id: string): string => ITEMS[id]!.name;

/**
 * The result is printed directly before a percent sign. Each grade named in the guide must have a
 * roll in the list passed in: GRADE_ROLLS for pieces won in the dungeon, SAKURA_CRAFT_GRADE_ROLLS
 * for crafted ones.
 */
const odds = (rolls: readonly GradeRoll[], rarity: Grade): number =>
  gradeChance(rolls.find((roll) => roll.rarity === rarity)!);

/** Rows with a recipe's materials, then its gold. */
const bill = ({ materials, fee }: CraftRecipe): string[][] => [
  ...Object.entries(materials).map(([id, count]) => [itemName(id), String(count)]),
  ['ทอง', grouped(fee)],
];

/**
 * maxMs stays in milliseconds because the guide needs it twice: in minutes through limit, and in
 * seconds in the example of section 8.
 */
const { minLevel, maxMs } = SAMURAI;
/**
 * The rooms describe their waves differently. waves and seals have a list with the enemies of each
 * wave, summed by total, while fork has only a number of waves and takes its enemies per wave from
 * SAKURA_BALANCE. The seals text gives the first count as the size of every wave, so it holds as
 * long as all entries of seals.counts are equal.
 */
const { waves, fork, seals, boss, loot } = SAKURA_RUN;

/**
 * A minimum of 2 and a maximum of 5 would read 2–5. The texts add the word for people themselves.
 */
const party = `${SAMURAI.minPlayers}–${SAMURAI.maxPlayers}`;
/**
 * Covers the whole run, the three rooms and the boss together, not one room.
 */
const limit = minutes(maxMs);
/**
 * All three rooms share this minimum stay, which is why section 8 gives three times this value as
 * the earliest second at which the boss can be reached. A room with a minimum of its own would
 * need that sum rewritten.
 */
const roomSeconds = seconds(SAKURA_RUN.roomMinMs);
/**
 * The earliest second at which a run can be won, even if the boss falls sooner. The example in
 * section 8 has a team reach the boss at 210 and beat it at 230, both written out in the text. It
 * makes sense only while three room minimums come to 210 or less and this value is above 230.
 */
const successSeconds = seconds(SAKURA_RUN.successAfterMs);
/**
 * The same moment as successSeconds, taken from the same field, so the two can't disagree where
 * section 8 prints them side by side.
 */
const successMinute = minutes(SAKURA_RUN.successAfterMs);

/**
 * These are formatted texts, not numbers: for calculations take the values from SAKURA_BALANCE.
 * One figure serves every party size, in line with the guide's statement that health doesn't grow
 * with the number of members.
 */
export const SAKURA_GUIDE_HP = { mob: grouped(SAKURA_BALANCE.mobHp), boss: grouped(SAKURA_BALANCE.bossHp) };

/**
 * Gives the level, craft time, materials and gold for the key in section 3. The recipe needs a
 * duration, or the text would show NaN.
 */
const keyRecipe = RECIPES.sakuraKey!;
/**
 * The first reward stands for all of them: section 13 gives its level, time and materials as the
 * price of whichever piece the player chooses. This is right only while the recipes of all
 * SAKURA_REWARDS agree in these values; a piece with a different price would need its own table.
 */
const pieceRecipe = RECIPES[SAKURA_REWARDS[0]!]!;
/**
 * Besides the weapon's damage, cooldown and range, section 12 takes the level for wearing any
 * piece from here, so the whole set has to share one minLevel. The cooldown is in milliseconds and
 * has to be present.
 */
const katana = SAKURA_ITEMS.sakuraKatana!;
/**
 * Used in the reward text, the heading of the equipment table and the crafting text. The table's
 * rows come from the same list, so a new reward changes them all together.
 */
const kinds = SAKURA_REWARDS.length;

/**
 * The last bonus must be the one that needs the most pieces, since the guide says that wearing
 * more than this adds nothing. An empty list of bonuses throws here.
 */
const fullSet = SAKURA_SET.bonuses.at(-1)!.pieces;
/**
 * Despite the name, speedPercent is treated as a fraction, negative when it slows the player:
 * steps of -0.01 and -0.02 sum to -0.03, shown as 3. Summing treats each step as an addition to
 * the ones before, whereas the labels shown in section 12 give totals. Rounding removes
 * floating-point residue but would also hide half a percent.
 */
const slowerWalk = Math.round(-100 * total(SAKURA_SET.bonuses.map(({ speedPercent }) => speedPercent)));

/**
 * Thai slot names by item kind, for the second column of the table in section 12. A reward of a
 * new kind needs an entry here: the lookup there is asserted, so the type checker wouldn't report
 * the gap and the cell would be undefined.
 */
const SLOTS: Readonly<Record<string, string>> = {
  weapon: 'อาวุธ',
  armor: 'เกราะ',
  pants: 'กางเกง',
  head: 'ศีรษะ',
  feet: 'รองเท้า',
  bag: 'กระเป๋า',
  hands: 'มือ',
  arms: 'แขน',
  belt: 'เข็มขัด',
  tool: 'เครื่องมือ',
  accessory: 'เครื่องประดับ',
  charm: 'เครื่องราง',
  book: 'หนังสือ',
};

/**
 * Section numbers are part of the titles, so inserting a section means renumbering those after it.
 * Sections 5 to 7 describe the three rooms in a fixed order, although each run shuffles them.
 * releaseReady is read once, on import, to choose the opening paragraph. In section 9 the skill
 * kind arc gets the wording for a curve and any other kind that for a dash, so a third kind of
 * skill needs a case of its own.
 */
export const DUNGEON_GUIDE: GuideDocument = {
  title: 'ระบบดันเจี้ยน · เงาซากุระ',
  intro: 'คู่มือลงสำนักดาบแห่งคลองเตย ตั้งแต่เตรียมปาร์ตี้ ผ่านสามห้องผนึกและขุนดาบอาคุมะ ไปจนถึงแบ่งรางวัลและคราฟชุด',
  sections: [
    {
      title: '1. สถานะและเรื่องราว',
      paragraphs: [
        SAMURAI.releaseReady
          ? 'ดันเจี้ยนเปิดให้ลงแล้ว เริ่มรอบได้ทุกเวลาเมื่อครบเงื่อนไขด้านล่าง'
          : 'ดันเจี้ยนยังอยู่ระหว่างพัฒนา ตอนนี้ยังเริ่มรอบไม่ได้ และภาพชุดสวมใส่ยังทำไม่เสร็จ',
        SAKURA_STORY,
      ],
    },
    {
      title: '2. ไปที่ไหน และต้องเตรียมอะไร',
      steps: [
        'ไปคลองเตย แล้วเปิดแผนที่ที่แท็บดันเจี้ยน หรือเดินเข้าประตูสำนักดาบคุ้งซากุระ',
        'คุยกับ “ครูเคน · ผู้รักษาผนึก” เพื่อเปิดหน้าปาร์ตี้',
        'พกยา อาหาร และอาวุธที่ไม่พัง แล้วเว้นช่องกระเป๋าไว้รับรางวัล',
      ],
      bullets: [
        `สมาชิกทุกคนต้องมีเลเวลต่อสู้ Lv.${minLevel} ขึ้นไป ยังมีชีวิต อยู่ในสำนัก ออนไลน์ และลงจากรถแล้ว`,
        `ปาร์ตี้มี ${party} คนและต้องพร้อมทุกคน โดยไม่มีใครค้างหน้าแลกเปลี่ยนหรือรอตรวจการชำระเงิน`,
        'ปาร์ตี้ดันเจี้ยนไม่เกี่ยวกับกลุ่ม อยู่คนละกลุ่มก็ลงด้วยกันได้',
        'กุญแจต้องอยู่ในกระเป๋าของหัวหน้า ไม่ล็อก และไม่ได้สวมอยู่',
      ],
    },
    {
      title: '3. เศษกุญแจและกุญแจเข้าดัน',
      paragraphs: [
        `เศษกุญแจเป็นวัสดุเกรด Rare ซอมบี้ทุกตัวในคลองเตยมีโอกาสดรอป ${sakuraFragmentChance('khlongtoei') * 100}% ต่อการกำจัด ครั้งละ 1 ชิ้น โบนัสของดรอปไม่เพิ่มโอกาสนี้`,
        `กุญแจเป็นเกรด Epic คราฟกับช่างเอกที่โรงคราฟเมื่อเลเวลต่อสู้ถึง Lv.${keyRecipe.minLevel} ใช้เวลา ${seconds(keyRecipe.duration!)} วินาที และสำเร็จทุกครั้ง`,
      ],
      table: { heads: ['รายการ', 'จำนวนต่อกุญแจ 1 ดอก'], rows: bill(keyRecipe) },
      after: [
        'หนึ่งรอบใช้กุญแจของหัวหน้าเพียงดอกเดียวทั้งปาร์ตี้ กุญแจหายไปเมื่อทุกคนยืนยันว่าพร้อมแล้วเท่านั้น และไม่คืนให้เมื่อรอบเริ่มไปแล้ว เว้นแต่เซิร์ฟเวอร์เปิดใหม่ระหว่างรอบ',
      ],
    },
    {
      title: '4. ตั้งทีม เชิญเพื่อน และเริ่มรอบ',
      steps: [
        'หัวหน้ากดสร้างปาร์ตี้ในหน้าของครูเคน',
        `ลงคนเดียวได้เลย หรือเชิญผู้เล่นที่พร้อมอยู่ในสำนัก เพื่อนมีเวลาตอบรับ ${seconds(SAKURA_RUN.inviteMs)} วินาที`,
        `ตรวจรายชื่อสมาชิก (${party} คน) กับกุญแจของหัวหน้า แล้วกดเริ่มดัน`,
        'ทุกคนย้ายเข้าห้องส่วนตัวของปาร์ตี้พร้อมกัน แล้วเวลาก็เริ่มเดิน',
      ],
      bullets: [
        'ก่อนเริ่ม ถ้าหัวหน้าออกจากสำนักหรือออฟไลน์ ปาร์ตี้จะยุบ ส่วนสมาชิกที่ออกไปจะหลุดจากทีม',
        'ทุกรอบมีห้องครบทั้งสามแบบ แต่สลับลำดับใหม่ทุกครั้ง',
        `เวลา ${limit} นาทีนับรวมทุกห้องและบอส และหยุดเดินเฉพาะตอนที่ทุกคนหลุด`,
      ],
    },
    {
      title: '5. ห้องที่หนึ่งแบบสุ่ม: ลานสัตย์รวมใจ',
      steps: [
        `ผู้รอดทุกคนเข้าไปยืนในวงกลางห้อง รัศมี ${waves.radius} ช่อง ให้ครบ ${seconds(waves.holdMs)} วินาทีติดต่อกัน ใครก้าวออกก็เริ่มนับใหม่`,
        `จากนั้นรับซอมบี้ ${waves.counts.length} เวฟ เวฟละ ${waves.counts.join(', ')} ตัวตามลำดับ รวม ${total(waves.counts)} ตัว`,
        `เวฟใหม่มาทุก ${seconds(waves.everyMs)} วินาทีไม่ว่าเวฟเก่าจะหมดหรือยัง`,
      ],
      after: [`ผ่านห้องเมื่อรวมพลสำเร็จ เวฟมาครบ ไม่เหลือศัตรู และอยู่ในห้องมาแล้วอย่างน้อย ${roomSeconds} วินาที`],
    },
    {
      title: '6. ห้องที่สองแบบสุ่ม: ตรอกสองชะตา',
      steps: [
        'หัวหน้าเลือกทางซ้ายหรือขวาได้ครั้งเดียว ทั้งสองทางยากเท่ากัน',
        `รับซอมบี้ ${fork.waves} เวฟ เวฟละ ${SAKURA_BALANCE.forkCount} ตัว รวม ${fork.waves * SAKURA_BALANCE.forkCount} ตัว แต่ละตัวมี HP ${SAKURA_GUIDE_HP.mob} และความเสียหายฐาน ${SAKURA_BALANCE.mobDamage} เท่ากับห้องอื่น`,
        `เวฟแรกมาทันทีที่เลือกทาง เวฟต่อไปมาทุก ${seconds(fork.everyMs)} วินาที`,
      ],
      after: [
        `ผ่านห้องเมื่อเลือกทางแล้ว เวฟมาครบ ไม่เหลือศัตรู และอยู่ในห้องมาแล้วอย่างน้อย ${roomSeconds} วินาที ยืนลังเลนานเท่าไร เวลาของทั้งรอบก็หายไปเท่านั้น`,
      ],
    },
    {
      title: '7. ห้องที่สามแบบสุ่ม: ศาลสามผนึก',
      steps: [
        `ยืนบนวงผนึก ${seals.circles.length} จุด จุดละ ${seconds(seals.holdMs)} วินาทีรวมกัน โดยห่างจากกลางวงไม่เกิน ${seals.radius} ช่อง`,
        'ยืนวงเดียวกันหลายคนไม่เร็วขึ้น แต่ก้าวออกไปแล้วเวลาที่ยืนไว้ก็ไม่หาย',
        `ระหว่างนั้นรับซอมบี้ ${seals.counts.length} เวฟ เวฟละ ${seals.counts[0]} ตัว รวม ${total(seals.counts)} ตัว เวฟแรกมาตอนเข้าห้อง เวฟต่อไปมาทุก ${seconds(seals.everyMs)} วินาที`,
      ],
      after: [`ผ่านห้องเมื่อผนึกครบทุกจุด เวฟมาครบ ไม่เหลือศัตรู และอยู่ในห้องมาแล้วอย่างน้อย ${roomSeconds} วินาที`],
    },
    {
      title: '8. เวลาและความยากที่ต้องเข้าใจ',
      paragraphs: [
        `แต่ละห้องใช้เวลาอย่างน้อย ${roomSeconds} วินาที จึงถึงบอสได้เร็วที่สุดที่วินาที ${3 * roomSeconds} รอบจะสำเร็จได้ตั้งแต่นาทีที่ ${successMinute} (${successSeconds} วินาที) และต้องก่อนครบ ${limit} นาที ทีมที่ล้มบอสเร็วกว่านั้นต้องรอให้ผนึกคลาย`,
        `ความยากคงที่สำหรับ ${party} คน เหมาะที่สุดกับ 2–3 คน HP ของซอมบี้และบอสไม่เพิ่มตามจำนวนสมาชิก`,
      ],
      table: {
        heads: ['สมาชิก', 'HP มอนทั่วไป', 'HP บอส'],
        rows: [[`${party} คน (แนะนำ 2–3 คน)`, SAKURA_GUIDE_HP.mob, SAKURA_GUIDE_HP.boss]],
      },
      after: [
        `ตัวอย่าง: ทีมที่ถึงบอสวินาทีที่ 210 และล้มได้วินาทีที่ 230 ต้องรอจนถึงวินาทีที่ ${successSeconds} ส่วนทีมที่เวลาเดินถึง ${seconds(maxMs)} วินาทีถือว่าแพ้`,
      ],
    },
    {
      title: '9. ขุนดาบอาคุมะและวิธีหลบ',
      paragraphs: [
        `อาคุมะฟันธรรมดาในระยะ ${boss.attackRange} ช่อง ความเสียหายฐาน ${SAKURA_BALANCE.bossDamage} และใช้ท่าพิเศษสองท่าสลับกัน ท่าแรกเริ่มเตือนราว ${seconds(boss.firstSkillMs)} วินาทีหลังเข้าห้องบอส แล้วมาอีกทุก ${seconds(boss.skillEveryMs)} วินาที โดยเล็งผู้เล่นออนไลน์ที่อยู่ใกล้ที่สุด`,
      ],
      table: {
        heads: ['ท่า', 'พื้นที่โจมตี', 'เวลาเตือน', 'ความเสียหายฐาน'],
        rows: Object.entries(SAKURA_BOSS_SKILLS).map(([kind, { name, length, width, windup, damage }]) => [
          name,
          kind === 'arc'
            ? `โค้งด้านหน้า ยาว ${length} × กว้าง ${width} ช่อง`
            : `แนวพุ่ง ยาวสูงสุด ${length} × กว้าง ${width} ช่อง`,
          `${seconds(windup)} วินาที`,
          String(damage),
        ]),
      },
      bullets: [
        'ทิศของท่าล็อกตั้งแต่พื้นเริ่มเตือน เขาไม่หันตาม ขยับออกได้ทันที',
        'เจอท่าโค้งให้อ้อมไปข้างหรือหลังเขา เจอท่าพุ่งให้ก้าวออกด้านข้าง ท่าพุ่งอาจจบก่อนถ้าชนสิ่งกีดขวาง',
        'ค่าป้องกันและความทนทานช่วยลดความเสียหาย โอกาสหลบก็มีผล แต่อย่าฝากชีวิตไว้กับมัน',
        'ถ้าตายกันหมด รอบนั้นแพ้ แม้บอสจะล้มไปก่อนแล้วก็ตาม',
      ],
    },
    {
      title: '10. ตาย ออกจากดัน หลุด และคูลดาวน์',
      table: {
        heads: ['เหตุการณ์', 'ผล'],
        rows: [
          ['ชนะและมีสิทธิ์รับรางวัล', 'กลับสำนัก ไม่มีคูลดาวน์'],
          ['ตาย ออกจากรอบหรือแผนที่ หรือทั้งปาร์ตี้แพ้', 'ไม่ได้ส่วนแบ่ง ไม่มีคูลดาวน์'],
          [
            `หลุดครบ ${minutes(SAKURA_RUN.disconnectMs)} นาที`,
            `ถ้าเพื่อนยังเล่นอยู่ จะถูกนำออกจากรอบและไม่ได้รางวัล ถ้าทุกคนหลุด รอบจะหยุดรอรวมไม่เกิน ${minutes(RULES.awaitedMs)} นาที`,
          ],
          [`ครบ ${limit} นาที หรือไม่เหลือผู้รอด`, 'รอบนั้นแพ้'],
          ['เซิร์ฟเวอร์เริ่มใหม่', 'รอบไม่ไปต่อ กลับสำนัก ไม่ได้รางวัล ไม่มีคูลดาวน์'],
        ],
      },
      after: [
        `มีกุญแจดอกใหม่ก็เริ่มรอบใหม่ได้ทันที ถ้าหัวหน้าตาย ออกจากรอบ หรือหลุดครบ ${seconds(SAKURA_RUN.leadMs)} วินาที ผู้รอดคนแรกในรายชื่อที่ยังเล่นอยู่จะนำแทน คนที่ตายหรือออกไปแล้วกลับเข้ารอบไม่ได้และไม่ได้ส่วนแบ่ง`,
      ],
    },
    {
      title: '11. รางวัลรวมต่อปาร์ตี้ และการรับของ',
      table: {
        heads: ['รางวัล', 'จำนวนรวมต่อรอบที่ชนะ'],
        rows: [
          ['อุปกรณ์ในเซ็ต', `${loot.pieces} ชิ้น สุ่มชนิดและเกรด`],
          [itemName('enhanceWard'), String(loot.enhanceWard)],
          [itemName('rareEnhanceStone'), String(loot.rareEnhanceStone)],
          [itemName('enhanceStone'), `สุ่ม ${loot.enhanceStone.join('–')}`],
          [itemName('sakuraBossHeart'), `โอกาส ${loot.heartChance * 100}% ได้ 1`],
          ['เงิน', 'ไม่มี'],
        ],
      },
      paragraphs: [
        `ตัวเลขนี้เป็นของทั้งปาร์ตี้ อุปกรณ์แต่ละชิ้นสุ่มจาก ${kinds} ชนิดด้วยโอกาสเกรดปกติ (Divine ${odds(GRADE_ROLLS, 'Divine')}% ต่อชิ้น) และออกซ้ำกันได้`,
        'ระบบสลับลำดับผู้รอดแล้วแจกวนไปทีละชิ้น เฉพาะคนที่ยังมีชีวิตและยังอยู่ในรอบตอนสำเร็จเท่านั้นที่ได้ส่วนแบ่ง ถึงตอนนั้นจะหลุดอยู่ก็ยังได้ ส่วนศัตรูในดันไม่ดรอปอะไร',
      ],
      steps: [
        'เปิดหน้าดันเจี้ยนหลังจบรอบ แล้วกดรับรางวัลที่รอ',
        'ถ้าช่องหรือน้ำหนักเหลือไม่พอ จะรับได้เท่าที่ใส่ไหวก่อน',
        'ของที่เหลือยังรออยู่ เคลียร์กระเป๋าแล้วกลับมากดรับต่อ',
      ],
      after: ['รางวัลสุ่มครั้งเดียวตอนจบรอบ รับช้าหรือรับเร็วก็ได้ของชุดเดิม'],
    },
    {
      title: '12. อุปกรณ์ที่สุ่มได้และโบนัสเซ็ต',
      table: {
        heads: [`อุปกรณ์ ${kinds} ชนิด`, 'ช่อง'],
        rows: SAKURA_REWARDS.map((id) => [SAKURA_ITEMS[id]!.name, SLOTS[SAKURA_ITEMS[id]!.kind]!]),
      },
      paragraphs: [
        `ทุกชิ้นสวมได้ที่เลเวลต่อสู้ Lv.${katana.minLevel} คาตานะเพิ่มพลังโจมตี +${katana.damage} รอบโจมตี ${seconds(katana.attackCooldown!)} วินาที ระยะ ${katana.attackRange} ช่อง`,
      ],
      bullets: SAKURA_SET.bonuses.map(({ pieces, label }) => `${pieces} ชิ้น: ${label.replace('รวม: ', '')}`),
      after: [
        `ตัวเลขแต่ละขั้นคือยอดรวมแล้ว ไม่ต้องบวกกัน ใส่เกิน ${fullSet} ชิ้นไม่เพิ่มอีก และเซ็ตทำให้เดินช้าลงไม่เกิน ${slowerWalk}% โบนัสไม่โตตามเกรดหรือการตีบวก ชิ้นที่พังไม่นับ และโบนัสประชิดไม่ช่วยอาวุธยิง`,
      ],
    },
    {
      title: '13. คราฟชิ้นที่ต้องการด้วยหัวใจบอส',
      paragraphs: [
        `หัวใจบอสหาได้จากดันเจี้ยนนี้เท่านั้น ไม่นับเป็นชิ้นส่วนเซ็ตและไม่มีขาย ช่างเอกที่โรงคราฟใช้มันทำชิ้นใดก็ได้ใน ${kinds} ชนิด ต้องมีเลเวลต่อสู้ Lv.${pieceRecipe.minLevel} ใช้เวลา ${seconds(pieceRecipe.duration!)} วินาทีและสำเร็จทุกครั้ง ได้เกรดเขียว ${odds(SAKURA_CRAFT_GRADE_ROLLS, 'Uncommon')}% ม่วง ${odds(SAKURA_CRAFT_GRADE_ROLLS, 'Epic')}% ทอง ${odds(SAKURA_CRAFT_GRADE_ROLLS, 'Legendary')}% และ Divine ${odds(SAKURA_CRAFT_GRADE_ROLLS, 'Divine')}% เท่ากันทุกระดับความชำนาญคราฟ`,
      ],
      table: { heads: ['วัสดุ/ค่าใช้จ่าย', 'ต่ออุปกรณ์ 1 ชิ้น'], rows: bill(pieceRecipe) },
      after: ['ค่าคราฟและวัสดุหักจากที่ถืออยู่ก่อน ขาดเท่าไรหักจากคลังเมือง ชิ้นที่ได้ไม่ผูกกับตัวละคร จะใช้เองหรือขายต่อก็ได้'],
    },
    {
      title: '14. เช็กลิสต์ก่อนเริ่ม',
      bullets: [
        'ทุกคนอยู่ในสำนัก และหัวหน้ามีกุญแจที่ไม่ล็อก',
        'ลงคนเดียวให้ทำผนึกทีละวง ลงเป็นทีมให้แบ่งกันรวมพล ยืนผนึก และคุ้มกัน',
        'มียาและช่องว่างในกระเป๋า หลบทุกครั้งที่พื้นเตือน และอยู่รอดให้ถึงตอนจบ',
        `จำไว้: ทั้งรอบ ${limit} นาที ห้องละอย่างน้อย ${roomSeconds} วินาที สำเร็จได้ตั้งแต่นาทีที่ ${successMinute} และรางวัลเป็นยอดรวมของทั้งปาร์ตี้`,
      ],
    },
  ],
};

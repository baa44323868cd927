/*
 * Builds the guide to masteries and rankings by running the game's own progression functions over
 * their experience thresholds, so tables and sentences show what those functions return. Each
 * section has a function that returns plain data, and the exported document calls them in reading
 * order while the module loads. Most tables go through one helper that adds the level number. The
 * switch for the district expansion selects between two wordings in several places, and is
 * likewise read just once.
 */
import { RANKING_CATEGORIES, RANKING_PLACES } from '../progress/ranking-categories.ts';
import { fatigueHpMultiplier, HEAVY_FROM, WALK_FATIGUE, walkingFatigueCost } from '../body/fatigue.ts';
import { FITNESS_XP, fitnessProgression } from '../body/fitness.ts';
import { medicalProgression } from '../body/medical.ts';
import { incomingDamage, TOUGHNESS_XP, toughnessProgression } from '../body/toughness.ts';
import { combatDamagePercent, LEVEL_XP } from '../body/town.ts';
import { CRAFTING_XP } from '../crafting/crafting-mastery.ts';
import { SETS } from '../crafting/crafting.ts';
import { EXPANSION_RUNTIME_ENABLED } from '../districts/expansion-release.ts';
import { DODGE_XP, dodgeProgression, MOST_DODGES } from '../dungeon/dodge-mastery.ts';
import { PREMIUM } from '../economy/skill-xp.ts';
import { BOSSES } from '../enemies/bosses.ts';
import { COMBAT_PACING, type EncounterMarks, pacedEnemyDamage } from '../enemies/combat-pacing.ts';
import { zombieStats } from '../enemies/zombies.ts';
import { type Fish, FISH_CATALOG, fishChance, FISHING_XP, fishingProgression } from '../items/fishing.ts';
import { craftingGradeRolls, gradeChance, RARITIES } from '../items/item-progression.ts';
import { RULES } from '../items/rules.ts';
import { trainingReward } from '../town/training.ts';
import type { GradeRoll } from '../types/item.ts';
import type { GuideDocument, GuideSection } from '../types/guide.ts';
import { grouped, percent } from '../kit/numbers.ts';

/**
 * Gives the threshold of the highest level for the experience tables. The list must not be empty,
 * since the assertion would hide an undefined result.
 */
const last = (table: readonly number[]): number => table.at(-1)!;
/**
 * Dodging is measured in milliseconds walked rather than points, so its thresholds need this
 * conversion before they are shown.
 */
const hours = (ms: number): number => ms / 3_600_000;
/**
 * Premium's extra experience as finished text, shared by the sections that mention it.
 */
const premium = percent(PREMIUM.skillXpPercent);

/** Table rows by level: its number and what it needs. */
const levelTable = (
  heads: string[],
  thresholds: readonly number[],
  cells: (xp: number, index: number) => string[],
) => ({
  heads: ['ระดับ', ...heads],
  rows: thresholds.map((xp, i) => [String(i + 1), ...cells(xp, i)]),
});

/**
 * Without the expansion the section is text alone and describes ten levels. With it, the text
 * splits the way at Lv.10 and a table with the walking hours and the chance follows.
 */
const dodge = (): GuideSection => {
  // Index 9 is the threshold of Lv.10, because the lists start with Lv.1 at index 0.
  const first = hours(DODGE_XP[9]!);
  const total = hours(last(DODGE_XP));
  const chance = (xp: number): number => dodgeProgression(xp).chance;
  // Shared ending of both wordings. It states the cap on the chance to dodge once equipment is
  // added, taken from MOST_DODGES.
  const how = `ระบบสุ่มเฉพาะตอนซอมบี้จะตีโดน หลบได้ก็ไม่เสีย HP ไม่ติดเชื้อ และไม่ได้ XP ความถึก ใช้กับผู้เล่นด้วยกันไม่ได้ โบนัสอุปกรณ์บวกเพิ่มได้ แต่รวมแล้วไม่เกิน ${percent(MOST_DODGES)}`;
  // This wording names the last threshold as Lv.10, so it fits only a list of ten levels.
  if (!EXPANSION_RUNTIME_ENABLED)
    return {
      title: 'การหลบหลีก — เดินฝึกจนชำนาญ',
      paragraphs: [
        `นับเฉพาะเวลาที่เดินด้วยขาตัวเอง นั่งรถ ยืนเฉย เดินดันกำแพง หรือวาร์ปไม่นับ เดินครบ ${grouped(first)} ชั่วโมงจึงถึง Lv.10 และ Premium หรือบัฟความเร็วไม่ช่วยให้เร็วขึ้น`,
        `โอกาสหลบไล่จาก 0% ที่ Lv.1 ถึง ${percent(chance(last(DODGE_XP)))} ที่ Lv.10 ${how}`,
      ],
    };
  // Both totals are cumulative, so the hours for Lv.11–20 are their difference. The table shows
  // chances with two decimals, as in 1.11% at Lv.2, where a rounder figure would hide the small
  // steps.
  return {
    title: 'การหลบหลีก — เดินฝึกจนชำนาญ',
    paragraphs: [
      `นับเฉพาะเวลาที่เดินด้วยขาตัวเอง นั่งรถ ยืนเฉย เดินดันกำแพง หรือวาร์ปไม่นับ Lv.1–10 ใช้ ${grouped(first)} ชั่วโมง Lv.11–20 อีก ${grouped(total - first)} รวมเป็น ${grouped(total)} ชั่วโมง Premium กับบัฟความเร็วไม่ช่วยให้เร็วขึ้น`,
      `โอกาสหลบถึง ${percent(chance(DODGE_XP[9]!))} ที่ Lv.10 แล้วเพิ่มระดับละครึ่งเปอร์เซ็นต์จนถึง ${percent(chance(last(DODGE_XP)))} ที่ Lv.${DODGE_XP.length} ${how}`,
    ],
    table: levelTable(['ชั่วโมงเดินสะสม', 'โอกาสหลบซอมบี้'], DODGE_XP, (xp) => [
      grouped(hours(xp)),
      `${(chance(xp) * 100).toFixed(2)}%`,
    ]),
  };
};

/**
 * Takes the gain per level from the second threshold, since Lv.1 gives no extra health. The
 * reduction of fatigue already applies at Lv.1, so its step is read at zero experience: 1% there
 * and 20% at Lv.20.
 */
const exercise = (): GuideSection => {
  const most = fitnessProgression(last(FITNESS_XP));
  // The multiplier is what remains of maximum health at full fatigue. Subtracting it from 1 gives
  // the loss that the text quotes.
  const worst = percent(1 - fatigueHpMultiplier(100));
  // Fatigue runs to 100, so dividing 100 by the cost of one tile at Lv.10 gives the distance to
  // exhaustion. The result is rounded, and the text calls it approximate.
  const tiles = Math.round(100 / walkingFatigueCost(1, FITNESS_XP[9]));
  return {
    title: 'การออกกำลังกาย — เพิ่ม HP และเหนื่อยช้าลง',
    paragraphs: [
      `ฝึกจบหนึ่งรอบ ${RULES.trainingDuration / 1000} วินาทีได้ 1 XP มี Premium บวกอีก ${premium} หลัง Lv.1 แต่ละระดับเพิ่ม HP สูงสุดถาวร ${percent(fitnessProgression(FITNESS_XP[1]).hpPercent)} จนถึง ${percent(most.hpPercent)} ที่ Lv.${most.level} โดยรวมกับบัฟ HP บนเลือดพื้นฐาน ก่อนคิดผลของความหิว`,
      `เดินตัวเปล่าที่ Lv.1 เหนื่อยช่องละ ${WALK_FATIGUE.perTile}% หมดแรงเมื่อครบ ${WALK_FATIGUE.tilesToExhaust} ช่อง พอถึง Lv.10 ไปได้ราว ${tiles} ช่อง เหนื่อยเกิน ${HEAVY_FROM}% เมื่อไรจะเริ่มเดินช้าและ HP สูงสุดลด หนักสุด ${worst} ตอนเหนื่อยเต็ม ความเหนื่อยจากโจมตี ฝึก และตกปลาลดลงระดับละ ${percent(fitnessProgression(0).fatigueReduction)} สูงสุด ${percent(most.fatigueReduction)} ที่ Lv.${most.level} ส่วนบัฟจากการฝึกหนึ่งรอบยังอยู่ ${trainingReward(0).duration / 60_000} นาทีเหมือนเดิม`,
    ],
    table: levelTable(['XP สะสม', 'HP สูงสุดถาวร', 'เหนื่อยช้าลง'], FITNESS_XP, (xp) => {
      const { hpPercent, fatigueReduction } = fitnessProgression(xp);
      return [grouped(xp), `+${percent(hpPercent)}`, `-${percent(fatigueReduction)}`];
    }),
  };
};

/**
 * The healing bonus as a fraction, 0.95 at Lv.20. Callers either format it as a percentage or add
 * it to 1 as a multiplier.
 */
const healPercent = (xp: number): number => medicalProgression(xp).healPercent;

/**
 * Healing is listed against TOUGHNESS_XP because both masteries use the same thresholds. If they
 * ever part, this table, the healing section and its examples need a list of their own.
 */
const healingPath = (): GuideSection => ({
  title: 'เส้นทางความชำนาญการรักษา',
  table: levelTable(['XP รักษาสะสม', 'พลังฮีลเพิ่ม'], TOUGHNESS_XP, (xp) => [grouped(xp), `+${percent(healPercent(xp))}`]),
});

const combat = (): GuideSection => {
  // combatDamagePercent expects a character, so the experience is wrapped in the smallest shape
  // that it reads here.
  const bonus = (xp: number): string => percent(combatDamagePercent({ skills: { combat: xp } }));
  // The gain per level is the bonus at the second threshold, as Lv.1 has none. Nineteen steps of
  // 2% lead to the 38% of Lv.20.
  return {
    title: 'การต่อสู้ — พัฒนาจากการโจมตี',
    paragraphs: [
      `XP ต่อสู้มาจากดาเมจที่ทำได้จริง และจากภารกิจที่บอกรางวัลเป็น XP ระดับต่อสู้คือระดับของตัวละคร อุปกรณ์ สูตรคราฟ และบริการในเมืองดูระดับนี้`,
      `หลัง Lv.1 ดาเมจเพิ่มระดับละ ${bonus(LEVEL_XP[1]!)} จนถึง ${bonus(last(LEVEL_XP))} ที่ Lv.${LEVEL_XP.length} คูณกับดาเมจรวมอุปกรณ์และบัฟก่อนปัดเศษ ได้ผลทั้งประชิดและปืน แต่ไม่ช่วยสัตว์เลี้ยงกัด เกณฑ์และความคืบหน้าเดิมยังใช้ได้ ใครเคยถูกปรับเส้น XP จะเห็นตัวเลขตามความคืบหน้าที่เก็บไว้ให้`,
    ],
    table: levelTable(['XP ต่อสู้สะสม', 'ดาเมจเพิ่ม'], LEVEL_XP, (xp) => [grouped(xp), `+${bonus(xp)}`]),
  };
};

/**
 * Lv.1 neither reduces damage nor adds health, so the values of Lv.2 are also the step from one
 * level to the next.
 */
const second = toughnessProgression(TOUGHNESS_XP[1]);
/**
 * The values of the highest level, 19% less damage and 38 more health. The comparison with
 * monsters uses them too.
 */
const toughest = toughnessProgression(last(TOUGHNESS_XP));

/**
 * The opening paragraphs explain which damage counts and are fixed text. Only the line with the
 * step and the maximum follows the rules.
 */
const toughness = (): GuideSection => ({
  title: 'ความถึก — รับดาเมจเพื่อเพิ่มป้องกันและเลือด',
  paragraphs: [
    'เสีย HP ให้ซอมบี้หรือบอสไปเท่าไร ได้ XP เท่านั้น คิดหลังเกราะและไม่เกิน HP ที่มีก่อนโดน เหลือ 7 แล้วโดนไป 40 ก็ได้ 7 XP',
    'ศัตรูตีไม่ถึง ตีพลาด ตีตอนเราเป็นอมตะ หรือดาเมจที่ถูกนับซ้ำจากการตีครั้งเดียว ไม่ได้ XP เลือดสูงสุดที่หายไปเพราะหิวหรือเปลี่ยนอุปกรณ์ก็ไม่นับ',
    `Lv.1 ยังไม่ลดดาเมจและไม่เพิ่ม HP จากนั้นแต่ละระดับลดดาเมจอีก ${percent(second.damageReduction)} และเพิ่ม HP สูงสุด ${second.hp} จนถึง ${percent(toughest.damageReduction)} / HP +${toughest.hp}`,
    'ส่วนลดคิดเป็นเปอร์เซ็นต์หลังเกราะ HP ที่เพิ่มรวมกับเลือดพื้นฐานก่อนบัฟและความหิว เลื่อนระดับแล้วเลือดไม่เต็มเอง แต่ตายกี่ครั้งระดับกับ XP ก็ยังอยู่',
  ],
});

/**
 * The worked examples are calculated here with the bonus from the rules, so they change along with
 * it. The formula in the text is prose and must be kept in step with the code that heals.
 */
const healing = (): GuideSection => {
  const item = 30;
  // Indexes 0, 4 and 9 are Lv.1, 5 and 10. A bonus of 45% at Lv.10 turns 30 into 43.5, which is
  // then rounded to whole health as the text describes.
  const [first, fifth, tenth] = [0, 4, 9].map((i) => Math.round(item * (1 + healPercent(TOUGHNESS_XP[i]!))));
  // Equipment multiplies first: 20 health with 15% makes 23, and Premium is then applied to that
  // 23.
  const practised = grouped(20 * 1.15 * (1 + PREMIUM.skillXpPercent));
  return {
    title: 'การรักษา — ยิ่งรักษาตัวเอง ยิ่งฟื้น HP แรง',
    paragraphs: [
      'ไอเท็มที่คุณใช้เองฟื้น HP ได้จริงเท่าไร ได้ XP เท่านั้น ส่วนที่ล้นไม่นับ เลือดเต็มอยู่แล้ว ลดเชื้ออย่างเดียว นอนพัก ใช้ยาระหว่างพัก หรือเลือดฟื้นเอง ไม่ได้ XP',
      `ใช้เกณฑ์เดียวกับความถึก หลัง Lv.1 ไอเท็มฮีลแรงขึ้นระดับละ ${percent(healPercent(TOUGHNESS_XP[1]!))} รวม ${percent(healPercent(last(TOUGHNESS_XP)))} ที่ Lv.${TOUGHNESS_XP.length} และ XP ไม่มีวันรีเซ็ต`,
      'HP ที่ฟื้น = ค่าฮีลของไอเท็ม × (1 + โบนัสความชำนาญ + โบนัสอุปกรณ์ + โบนัสตอนเลือดน้อย) ปัดเป็นจำนวนเต็มและไม่เกิน HP สูงสุด ใช้ระดับก่อนกดไอเท็ม และไม่เกี่ยวกับการลดเชื้อหรือการนอน',
      `ไอเท็มฮีล ${item} ฟื้น ${first} ที่ Lv.1, ${fifth} ที่ Lv.5 และ ${tenth} ที่ Lv.10 ถ้าเลือดขาดแค่ 7 ก็ฟื้น 7 ได้ 7 XP`,
      `โบนัส XP รักษาจากอุปกรณ์คูณก่อน แล้ว Premium บวกอีก ${premium} ฟื้น 20 HP ด้วยโบนัสอุปกรณ์ 15% และ Premium จึงได้ ${practised} XP เลื่อนระดับแล้วมีผลตั้งแต่ฮีลครั้งถัดไป`,
    ],
  };
};

const commonTable = (): GuideSection => {
  // Thresholds are cumulative, so the cost of one level is the difference to the one before. Index
  // 7 minus index 6 is the way from Lv.7 to Lv.8.
  const [eighth, ninth, tenth] = [7, 8, 9].map((i) => grouped(TOUGHNESS_XP[i]! - TOUGHNESS_XP[i - 1]!));
  return {
    title: `ตารางความชำนาญ ${TOUGHNESS_XP.length} ระดับ`,
    paragraphs: [
      `ตัวเลขเป็นยอดสะสม ไม่ใช่ยอดต่อระดับ ช่วงท้ายเป็นเรื่องของเดือน ไม่ใช่ของคืนเดียว จาก Lv.7 ขึ้น 8, 9 และ 10 ใช้ ${eighth}, ${ninth} และ ${tenth} XP`,
    ],
    table: levelTable(['XP ต่อสู้สะสม', 'XP ความถึกสะสม', 'ลดดาเมจหลังเกราะ', 'HP สูงสุดเพิ่ม'], TOUGHNESS_XP, (xp, i) => {
      const { damageReduction, hp } = toughnessProgression(xp);
      return [grouped(LEVEL_XP[i]!), grouped(xp), percent(damageReduction), `+${hp}`];
    }),
  };
};

/**
 * Carries the marks that the pacing reads beside the shown figures, so a whole enemy can be handed
 * on to pacedEnemyDamage.
 */
type Attacker = EncounterMarks & { name: string; level: number; damage: number };

/** Damage of one hit, and how many such hits a player with this health survives. */
function hits(enemy: Attacker, toughnessDamageReduction: number, hp: number): string {
  // The reduction from toughness comes first, then the pacing, and the minimum of 1 last. The
  // minimum also keeps the division below from running into zero.
  const damage = Math.max(1, pacedEnemyDamage(incomingDamage(enemy.damage, { toughnessDamageReduction }), enemy));
  // Rounded up to count the hit that uses up the last health. A walker's 7 becomes 4.2, and 100 /
  // 4.2 is 23.8, which gives 24 hits.
  return `${grouped(damage)} / ${Math.ceil(hp / damage)} ครั้ง`;
}

/**
 * Each enemy is measured twice, against a player with the base health and no reduction, and
 * against one with the highest toughness. Both go through `hits`, so the columns differ only in
 * reduction and health.
 */
const examples = (): GuideSection => {
  const health = 100;
  // The levels of the ordinary enemies are chosen here, while the boss brings its own. The boss is
  // copied with its `bossId` added, leaving the shared BOSSES entry untouched.
  const enemies: Attacker[] = [
    zombieStats('walker', 1),
    zombieStats('brute', 5),
    zombieStats('hazmat', 10),
    { ...BOSSES.portBoss!, bossId: 'portBoss' },
  ];
  const { level, hp, damageReduction } = toughest;
  // More health and less damage multiply each other: 138 / 100 / 0.81 is about 1.704, so a player
  // lasts some 70.4% longer. The minimum of 1 damage is not part of this, which is why the text
  // limits the statement.
  const gain = ((health + hp) / health / (1 - damageReduction) - 1) * 100;
  return {
    title: 'ตัวอย่างเทียบกับมอนสเตอร์ในเกม',
    paragraphs: ['คิดจากเลือดเต็ม ไม่มีอุปกรณ์ บัฟ ความหิว หรือการรักษา ทุกครั้งโดนเต็ม ๆ และไม่นับเชื้อ ใช้เทียบกันได้ แต่อย่าเอาไปพนันกับใคร'],
    table: {
      heads: ['ศัตรู', 'โจมตี', 'Lv.1: ดาเมจ / ครั้งที่ HP หมด', `Lv.${level}: ดาเมจ / ครั้งที่ HP หมด`],
      rows: enemies.map((enemy) => [
        `${enemy.name} Lv.${enemy.level}`,
        String(enemy.damage),
        hits(enemy, 0, health),
        hits(enemy, damageReduction, health + hp),
      ]),
    },
    after: [
      `ซอมบี้และบอสสนามทำดาเมจ ${percent(COMBAT_PACING.ordinary.damage)} ของส่วนที่เหลือหลังเกราะกับความถึก ในดันเงาซากุระ ${percent(COMBAT_PACING.dungeon.damage)} ก่อนคิดโล่และการกัน แต่ไม่ต่ำกว่า 1 ที่ Lv.${level} จาก HP พื้นฐาน ${health} ความถึกทำให้ทนดาเมจต่อเนื่องได้มากขึ้นราว ${gain.toFixed(1)}% ตราบที่ดาเมจหลังเกราะยังไม่ลงถึงขั้นต่ำ 1 บอสกับเชื้อยังอันตรายเท่าเดิม`,
    ],
  };
};

/**
 * gradeChance gives a percentage already. Three decimals are needed because the rarest grade stays
 * below 0.1% even at Lv.20.
 */
const odds = (roll: GradeRoll): string => `${gradeChance(roll).toFixed(3)}%`;
const gradeName = ({ rarity }: GradeRoll): string => RARITIES[rarity].name;

/**
 * Compares the grades at the first and the last level in a sentence and lists them for each level
 * in the table. The column heads come from the rolls at zero experience, so the rolls at other
 * levels must have the same grades in the same order.
 */
const crafting = (): GuideSection => {
  // The rolls are ordered from the common grade upwards. Splitting off the first lets the sentence
  // name the better grades before it.
  const [common, ...better] = craftingGradeRolls(last(CRAFTING_XP)) as [GradeRoll, ...GradeRoll[]];
  // The last roll is the highest grade, read at zero experience for the chance at Lv.1.
  const divine = gradeChance(craftingGradeRolls(0).at(-1)!);
  // The first bonus of the set supplies both the number of pieces and the extra crafting
  // experience in the text.
  const scavenger = SETS.scavenger!.bonuses[0]!;
  return {
    title: 'การคราฟ — โอกาสเกรดพระเจ้า',
    paragraphs: [
      `คราฟสำเร็จหนึ่งสูตรได้ 1 XP ไม่ว่าจะได้ของกี่ชิ้น คราฟพลาด ตีบวก ซ่อม หรือซื้อของไม่ได้ XP มี Premium บวกอีก ${premium} ใส่ชุด${SETS.scavenger!.name} ${scavenger.pieces} ชิ้นบวกอีก ${percent(scavenger.craftingXpPercent as number)} ส่วนความชำนาญการสำรวจที่เลิกใช้ไปแล้วไม่ถูกแปลงมาให้`,
      `เกรดของอุปกรณ์สุ่มด้วยระดับก่อนได้ XP ของครั้งนั้น เกรดพระเจ้าเริ่มที่ ${divine}% ที่ Lv.1 พอถึง Lv.${CRAFTING_XP.length} จะเป็น ${better.map((roll) => `${gradeName(roll)} ${odds(roll)}`).join(' · ')} และ${gradeName(common)} ${odds(common)} ต่ออุปกรณ์หนึ่งชิ้น ของที่ซื้อหรือดรอปได้โอกาสเดิม และโอกาสคราฟสำเร็จไม่เพิ่มตาม`,
      ...(EXPANSION_RUNTIME_ENABLED
        ? [`Lv.11–20 ต้องคราฟสำเร็จเพิ่มอีก ${grouped(last(CRAFTING_XP) - CRAFTING_XP[9]!)} ครั้ง โอกาสจริงของทุกระดับอยู่ในตาราง`]
        : []),
    ],
    table: levelTable(['XP คราฟสะสม', ...craftingGradeRolls(0).map(gradeName)], CRAFTING_XP, (xp) => [
      grouped(xp),
      ...craftingGradeRolls(xp).map(odds),
    ]),
  };
};

/**
 * Explains the bonus with one rare fish as the example and applies the same calculation in the
 * sentence and in the table.
 */
const fishing = (): GuideSection => {
  // The whole easy group is kept for its size, but only the first rare fish is taken. Its base
  // chance is the example, and the relative bonus is what the text applies to each rare kind.
  const [easy, [rare]] = (['easy', 'rare'] as const).map((group) =>
    Object.values(FISH_CATALOG).filter((fish) => fish.group === group),
  ) as [Fish[], [Fish]];
  // The chance without mastery or Premium, already in percent. The quotients and the table build
  // on it, so it must not be zero.
  const base = fishChance(rare.id);
  // Asks the game's own function for mastery and Premium together instead of adding them up here.
  // At zero experience, dividing by the base and subtracting 1 leaves Premium's share alone.
  const chanceWithPremium = (fishingXp: number): number => fishChance(rare.id, { fishingXp, premium: true });
  const bonus = (xp: number): number => fishingProgression(xp).rareBonus;
  const most = bonus(last(FISHING_XP));
  // The bonus is relative to the base and is not added as percentage points: 0.5% with a bonus of
  // 21.11% becomes 0.606%.
  const bite = (share: number): string => `${(base * (1 + share)).toFixed(3)}%`;
  return {
    title: 'การตกปลา — โอกาสปลาหายาก',
    paragraphs: [
      `ปลาหนึ่งตัวที่เก็บเข้ากระเป๋าได้คือ 1 XP มี Premium บวกอีก ${premium} ปลาหลุด เลิกกลางคัน หรือกระเป๋าเต็มไม่ได้ XP Lv.1–10 ใช้เกณฑ์เดียวกับการคราฟ ส่วน Lv.11–20 เป็นเส้นของการตกปลาเองตามตาราง`,
      `ใส่เหยื่อแล้ว ความชำนาญเพิ่มโอกาสของปลาหายากแต่ละชนิดได้ถึง ${(most * 100).toFixed(2)}% ของฐานที่ Lv.${FISHING_XP.length} และ Premium บวกอีก ${percent(chanceWithPremium(0) / base - 1)} ของฐาน ปลาที่มีโอกาส ${base}% จึงขึ้นเป็น ${bite(most)} หรือ ${chanceWithPremium(last(FISHING_XP)).toFixed(3)}% เมื่อมี Premium โดยใช้ระดับก่อนได้ XP ของตัวนั้น`,
      `โอกาสของปลาหาง่ายและปลากลางหดลงเพื่อให้รวมกันยังเป็น 100% ถ้าไม่ใส่เหยื่อจะเจอแต่ปลาหาง่าย ${easy.length} ชนิด ชนิดละ ${fishChance(easy[0]!.id, { useBait: false })}% และไม่มีโบนัสปลาหายาก`,
    ],
    table: levelTable(['XP ตกปลาสะสม', 'โบนัสปลาหายากต่อชนิด', `โอกาสจากฐาน ${base}%`], FISHING_XP, (xp) => [
      grouped(xp),
      `+${(bonus(xp) * 100).toFixed(2)}%`,
      bite(bonus(xp)),
    ]),
  };
};

/**
 * The toughness example multiplies 18 lost health by Premium's factor and keeps the fraction, as
 * the text says that fractions are stored.
 */
const premiumSection = (): GuideSection => ({
  title: 'Premium และความชำนาญอื่น',
  bullets: [
    `Premium ที่ยังใช้งานได้เพิ่ม XP ความชำนาญทั่วไป ${premium} และเก็บเศษไว้ด้วย เสีย 18 HP ได้ความถึก ${grouped(18 * (1 + PREMIUM.skillXpPercent))} XP ยกเว้นการหลบหลีก เพราะข้อนั้นนับเวลาที่เดินจริง`,
    'XP ออกกำลังกายและบัฟ HP ได้จากการฝึกกับครูฝึกที่ลานฝึก',
    `XP คราฟได้จากการคราฟสำเร็จเท่านั้น ไต่ได้ ${CRAFTING_XP.length} ระดับตามตารางการคราฟ`,
  ],
});

/**
 * The mastery boards in the order of RANKING_CATEGORIES. Their titles are listed in the text, so a
 * new board in this group appears there by itself.
 */
const skillBoards = RANKING_CATEGORIES.filter(({ group }) => group === 'skills');

/**
 * The number of boards and the places shown come from the ranking rules. The wording about gold
 * depends on the expansion, because with it the treasuries of two cities are named.
 */
const rankings = (): GuideSection => ({
  title: `จัดอันดับ — ${RANKING_CATEGORIES.length} แผง`,
  bullets: [
    'เปิดแท็บจัดอันดับในเมนูเกม มีทั้งคนออนไลน์และออฟไลน์ กดรีเฟรชเมื่ออยากเห็นตัวเลขล่าสุด',
    `ทุกแผงมีสองด้าน ผลงานสะสมทั้งหมดแสดง ${RANKING_PLACES.all} อันดับแรก ผลงานของสัปดาห์นี้แสดง ${RANKING_PLACES.weekly} อันดับแรกและเริ่มใหม่ทุกวันจันทร์ตามเวลาไทย`,
    `แผงความชำนาญแบบสะสมเรียงตามระดับก่อน เท่ากันแล้วดู XP สะสม: ${skillBoards.map(({ title }) => title).join(' · ')}`,
    'แผงกำจัดซอมบี้นับสะสมตั้งแต่เปิดระบบ ซอมบี้หนึ่งตัวเป็นแต้มของคนที่ทำดาเมจมากที่สุดคนเดียว บอสสนามก็นับ แต่ซอมบี้ทดสอบของผู้ดูแลและผู้เล่นที่กลายร่างไม่นับ และไม่มีการเติมย้อนหลัง',
    EXPANSION_RUNTIME_ENABLED
      ? 'แผงทองแบบสะสมนับทองที่ถืออยู่รวมกับทองในคลังทุกเมือง ทั้งประเวศและบางพลัด ไม่นับเพชรและเงินขายที่ยังไม่ได้รับ ส่วนแบบสัปดาห์นับทองที่ได้จากการเล่น'
      : 'แผงทองแบบสะสมนับทองที่ถืออยู่รวมกับทองในคลังเมือง ไม่นับเพชรและเงินขายที่ยังไม่ได้รับ ส่วนแบบสัปดาห์นับทองที่ได้จากการเล่น',
    'กดที่ชื่อบนแผงเพื่อดูตัวละคร ของที่สวม และสัตว์เลี้ยงของเขา ถ้าไม่อยากให้ใครเห็นชื่อคุณ กด “ปกปิดชื่อ” ในแผงนั้น',
  ],
});

/**
 * The calls run while the module loads, and the section functions read constants such as
 * `toughest` and `skillBoards`. Those must therefore stay above this point, or the import would
 * fail with a ReferenceError. The order of the calls is the order in which readers see the
 * sections.
 */
export const MASTERY_GUIDE: GuideDocument = {
  title: 'ระบบความชำนาญและจัดอันดับ',
  intro: EXPANSION_RUNTIME_ENABLED
    ? `ความชำนาญทั้งเจ็ดโตจากสิ่งที่คุณทำจริง และเปิดให้ไต่ถึง Lv.${LEVEL_XP.length} แล้ว โดย XP และเกณฑ์ของ Lv.1–10 ยังเหมือนเดิม ตายกี่ครั้งก็ไม่หาย`
    : 'ความชำนาญโตจากสิ่งที่คุณทำจริง ดูระดับ XP ที่ยังขาด โบนัส และเส้นทางทั้งสิบระดับได้ในเมนูสถานะ ตายกี่ครั้งก็ไม่หาย',
  sections: [
    dodge(),
    exercise(),
    healingPath(),
    combat(),
    toughness(),
    healing(),
    commonTable(),
    examples(),
    crafting(),
    fishing(),
    premiumSection(),
    rankings(),
  ],
};

/*
 * Assembles the fishing guide as plain data, with its prices, chances, limits and experience
 * figures drawn from the fishing, inventory and economy rules. The constants at the top are worked
 * out first and then inserted into the Thai text as the document is built. That happens once, when
 * the module loads, so a rule changed later in the running program does not reach the text.
 */
import { SURVIVOR_PROGRESS_RULES } from '../careers/survivor-progress.ts';
import { PREMIUM } from '../economy/skill-xp.ts';
import {
  FISH_CATALOG,
  FISH_EXPECTED_FREE_SALE,
  FISH_EXPECTED_SALE,
  FISH_GROUPS,
  FISHING_ITEMS,
  FISHING_KEEPER,
  FISHING_RULES,
  FISHING_SPOTS,
  FISHING_XP,
  fishingProgression,
  fishingSpeed,
} from '../items/fishing.ts';
import { stackLimit } from '../items/inventory.ts';
import type { GuideDocument } from '../types/guide.ts';
import { grouped, percent } from '../kit/numbers.ts';

/**
 * The rod and the bait are asserted to exist. If either id were removed from FISHING_ITEMS,
 * reading its name or price below would throw on import.
 */
const rod = FISHING_ITEMS.fishingRod!;
const bait = FISHING_ITEMS.fishingBait!;
/**
 * The whole catalogue as a list. It gives the number of kinds, is split by group for the price
 * table, and its first fish stands for the rest when the stack limit is looked up.
 */
const fish = Object.values(FISH_CATALOG);
/**
 * The experience at which the highest level begins, used to read the largest bonus for rare fish.
 */
const top = FISHING_XP.at(-1);
const { fishOrderDailyLimit, fishOrderBonusGold } = SURVIVOR_PROGRESS_RULES;

/**
 * Units differ between the rules. `rareBonus` is a fraction, so it is multiplied by 100 and
 * rounded to a whole number, and 0.2111 reads as 21%. The `chance` of a group is already a
 * percentage and is printed as it stands.
 */
export const FISHING_GUIDE: GuideDocument = {
  title: 'คู่มือตกปลา · ท่าน้ำลุงชื่น',
  intro: `ในเมืองที่ทุกอย่างไล่กัดคุณ ยังมีบ่อหนึ่งที่คุณเป็นฝ่ายรอให้มันมากัด ปลา ${fish.length} ชนิด เบ็ดหนึ่งคัน กับลุงที่ไม่เคยรีบ`,
  sections: [
    {
      title: 'เริ่มตกปลา',
      steps: [
        `ไปหาลุงชื่นที่ท่าน้ำในเมืองประเวศ พิกัด (${FISHING_KEEPER.x}, ${FISHING_KEEPER.y}) ซื้อ${rod.name} ${rod.price} เหรียญ ซื้อครั้งเดียวใช้ไปได้ตลอด และไม่ต้องสวม`,
        `อยากได้ปลาดีให้ซื้อ${bait.name} ชิ้นละ ${bait.price} เหรียญติดไปด้วย`,
        `ไปยืนที่จุดตกปลาจุดไหนก็ได้ใน ${FISHING_SPOTS.length} จุดรอบบ่อ แล้วเลือกตกแบบใช้เหยื่อหรือไม่ใช้`,
        'ตัวละครจะโยนเบ็ด รอ ดึง แล้วเริ่มใหม่ให้เอง จนกว่าจะกดเก็บเบ็ด เดินออกจากจุด เหยื่อหมด หรือกระเป๋าเต็ม',
      ],
    },
    {
      title: 'เหยื่อหนึ่งตัวเปลี่ยนอะไร',
      paragraphs: [
        'ไม่ใส่เหยื่อจะได้แต่ปลาหาง่าย ชนิดละเท่า ๆ กัน ใส่เหยื่อเมื่อไร ปลาทั้งบ่อถึงจะสนใจ',
        `เหยื่อหมดไปรอบละหนึ่งตัว ปลาหลุดหรือสายขาดก็ไม่คืน แต่คุ้มอยู่ดี ปลาเฉลี่ยตัวละ ${grouped(FISH_EXPECTED_FREE_SALE)} เหรียญจะกลายเป็น ${grouped(FISH_EXPECTED_SALE)} เหรียญ`,
      ],
      table: {
        heads: ['กลุ่ม', 'จำนวนชนิด', 'โอกาสรวมเมื่อใส่เหยื่อ', 'ราคาขาย'],
        rows: Object.entries(FISH_GROUPS).map(([id, { label, chance }]) => {
          // Group ids are the keys of FISH_GROUPS and must match the `group` of the fish exactly.
          const kinds = fish.filter(({ group }) => group === id);
          const prices = kinds.map(({ price }) => price);
          // The price range runs from the cheapest to the dearest fish of the group. A group needs
          // at least one fish, since `Math.min` and `Math.max` of nothing give Infinity and
          // -Infinity.
          return [label, String(kinds.length), `${chance}%`, `${Math.min(...prices)}–${Math.max(...prices)} เหรียญ`];
        }),
      },
    },
    {
      title: 'ความชำนาญตกปลา',
      bullets: [
        `ปลาหนึ่งตัวที่เก็บเข้ากระเป๋าได้คือ 1 XP มี Premium บวกอีก ${percent(PREMIUM.skillXpPercent)}`,
        `ระดับสูงขึ้นทั้งตกเร็วขึ้นและเจอปลาหายากบ่อยขึ้น จนถึง +${(100 * fishingProgression(top).rareBonus).toFixed()}% ที่ Lv.${FISHING_XP.length}`,
        `Premium ตกเร็วเป็น ${fishingSpeed(0, true)} เท่า`,
      ],
      after: ['ตาราง XP กับโอกาสของทุกระดับอยู่ในคู่มือความชำนาญ'],
    },
    {
      title: 'ขายปลาและเก็บปลา',
      bullets: [
        'ลุงชื่นรับซื้อปลาทุกชนิด กดขายปลาทั้งหมดทีเดียวได้ และจ่ายเป็นเหรียญปกติ',
        `ปลาไม่มีน้ำหนักและซ้อนกันได้ช่องละ ${stackLimit({ type: fish[0]!.id })} ตัว ตกทั้งวันก็ยังวิ่งหนีซอมบี้ไหว`,
        `อย่าเพิ่งขายหมดถัง ลุงชื่นมีคำสั่งซื้อพิเศษวันละ ${fishOrderDailyLimit} รอบ บวกให้อีกรอบละ ${fishOrderBonusGold} ทอง ดูได้ที่สมุดปลาในสมุดบันทึกผู้รอดชีวิต`,
      ],
    },
    {
      title: 'เรื่องที่ควรรู้',
      bullets: [
        `โยนเบ็ดหนึ่งครั้งหิวขึ้น ${FISHING_RULES.hungerPerCast} และเหนื่อยขึ้น ${FISHING_RULES.fatiguePerCast} นั่งนิ่งแต่ใช้แรง ใครเคยตกปลาจะเข้าใจ`,
        'ตกได้ไม่จำกัดเวลาและจำนวนครั้ง บ่ออยู่ในเขตปลอดภัย วางมือแล้วฟังเสียงน้ำได้เลย',
      ],
    },
  ],
};

/*
 * Expands two tables, one of ordinary enemies by district and one of bosses, into full enemy
 * records with combat values and drop materials. Ids in the tables are bare; the builders add
 * `zombie-`, `boss-` or `mat-`, and other modules look enemies and materials up by the prefixed
 * form. Ordinary enemies get one of two combat profiles, depending on whether their bare id is in
 * the set of mini-bosses, while each boss row brings its own health, damage, reach and attack
 * style. Everything is computed while the module loads, so the sets and profiles must be defined
 * above the lists that use them.
 */
import type { EnemyCombat, EnemyMaterial } from '../../types/enemies.ts';
import type { DistrictId } from './areas.ts';

/** Health, damage and speed aren't listed here: the enemy catalogue derives them from the level. */
export interface ExpansionZombie {
  /**
   * `zombie-` and the roster id. Materials name this full id as their source, so renaming a roster
   * entry also means changing the regional sources that mention it.
   */
  id: string;
  /**
   * Equal to `id` for every enemy built here.
   */
  skinId: string;
  name: string;
  mapId: DistrictId;
  /**
   * Also becomes the `minLevel` of the materials this enemy drops.
   */
  level: number;
  /** Sex, age and clothes, for the artists; the enemy's voice is chosen by these words, too. */
  art: string;
  combat: EnemyCombat;
  /**
   * Both ids are built from the bare roster id: 'freightDriver' gives 'mat-freightDriver-common'
   * and 'mat-freightDriver-rare'.
   */
  materials: readonly [common: EnemyMaterial, rare: EnemyMaterial];
}

/**
 * Unlike an ordinary enemy, a boss states its health and damage outright, has a respawn time and
 * carries one material instead of a pair.
 */
export interface ExpansionBoss {
  /**
   * `boss-` and the row's id. The prefix matters beyond naming: `isBoss` recognises a boss by it,
   * and through that its drop chance and guaranteed drop.
   */
  id: string;
  skinId: string;
  name: string;
  mapId: DistrictId;
  /**
   * May exceed the level range of the boss's district.
   */
  level: number;
  /**
   * The final figure from the row; boss combat values hold no `hpMultiplier` or
   * `damageMultiplier`.
   */
  hp: number;
  damage: number;
  art: string;
  respawnMs: number;
  combat: EnemyCombat;
  /**
   * Epic in every case, with an id that has no rarity suffix, such as 'mat-freightKing'.
   */
  material: EnemyMaterial;
}

/** Id, name, level, looks, common and rare material. The order decides each enemy's slots and voice. */
// prettier-ignore
const ROSTER: Record<DistrictId, readonly (readonly [string, string, number, string, string, string])[]> = {
  latkrabang: [
    ['freightDriver', 'คนขับรถบรรทุกติดเชื้อ', 11, 'ชายวัยกลางคน เสื้อขนส่งสีเทา หมวกแก๊ปหัก', 'ป้ายรถบรรทุกบิ่น', 'สายรัดกระบะขาด'],
    ['warehousePicker', 'คนหยิบของคลังติดเชื้อ', 11, 'หญิงผมมัด เสื้อกั๊กส้มซีด ถุงมือดำ', 'ถุงมือหยิบลัง', 'สแกนเนอร์คลังแตก'],
    ['forkliftOperator', 'คนขับโฟล์คลิฟต์ติดเชื้อ', 12, 'ชายร่างใหญ่ เสื้อช่างเขียว หมวกนิรภัยเหลืองหม่น', 'กุญแจโฟล์คลิฟต์', 'สายไฮดรอลิกเก่า'],
    ['runwayCourier', 'พนักงานส่งของสนามบินติดเชื้อ', 12, 'หญิงรูปร่างผอม เสื้อแจ็กเก็ตน้ำเงิน กระเป๋าสะพาย', 'สายสะพายพัสดุ', 'ตราส่งสินค้าเปียก'],
    ['canalMechanic', 'ช่างคลองติดเชื้อ', 12, 'ชายผิวคล้ำ ชุดเอี๊ยมเปื้อนตะไคร่', 'ใบพัดปั๊มคลอง', 'ปะเก็นช่างคลอง'],
    ['tollCollector', 'พนักงานด่านติดเชื้อ', 13, 'หญิงสูงวัย เสื้อยูนิฟอร์มกรมท่า แถบสะท้อนแสง', 'แถบด่านสะท้อน', 'เหรียญด่านเก่า'],
    ['containerHauler', 'คนลากตู้ติดเชื้อ', 13, 'ชายไหล่กว้าง เสื้อยืดแดงซีด สายลากหนัก', 'ตะขอเกี่ยวตู้', 'ลวดสลิงตู้'],
  ],
  bangkhen: [
    ['campusGuard', 'ยามมหาวิทยาลัยติดเชื้อ', 12, 'ชายมีหนวด เครื่องแบบยามเขียวหม่น', 'นกหวีดยามแตก', 'สายวิทยุยาม'],
    ['labAssistant', 'ผู้ช่วยแล็บติดเชื้อ', 13, 'หญิงแว่นร้าว เสื้อกาวน์สั้นเปื้อนฝุ่น', 'หลอดตัวอย่างแล็บ', 'แผ่นกรองแล็บ'],
    ['dormCaretaker', 'ผู้ดูแลหอติดเชื้อ', 13, 'หญิงสูงวัย ผมหงอก เสื้อม่วงหม่น พวงกุญแจ', 'กุญแจหอพัก', 'ลูกบิดประตูหอ'],
    ['stadiumRunner', 'นักวิ่งสนามติดเชื้อ', 14, 'ชายหนุ่มชุดกีฬาแดงดำ รองเท้าวิ่งขาด', 'ยางพื้นรองเท้าวิ่ง', 'สายรัดน่องกีฬา'],
    ['canteenCook', 'แม่ครัวโรงอาหารติดเชื้อ', 14, 'หญิงอ้วน ผ้ากันเปื้อนน้ำตาล เสื้อเขียว', 'ตะแกรงครัวบิด', 'ผ้ากันเปื้อนหนา'],
    ['libraryClerk', 'บรรณารักษ์ติดเชื้อ', 15, 'ชายผอม แว่นกลม เสื้อเชิ้ตครีม', 'บัตรห้องสมุดเก่า', 'ปกหนังสือแข็ง'],
    ['campusElectrician', 'ช่างไฟมหาวิทยาลัยติดเชื้อ', 15, 'หญิงผมสั้น ชุดช่างน้ำเงิน สายเครื่องมือ', 'ขั้วไฟมหาวิทยาลัย', 'ปลอกสายทนไฟ'],
  ],
  donmueang: [
    ['groundCrew', 'เจ้าหน้าที่ภาคพื้นติดเชื้อ', 14, 'ชายเสื้อกั๊กสะท้อนแสงเหลืองหม่น', 'คันโยกภาคพื้น', 'ผ้าสะท้อนสนามบิน'],
    ['baggageHandler', 'คนขนกระเป๋าติดเชื้อ', 15, 'หญิงไหล่กว้าง เสื้อฟ้าน้ำเงิน', 'ล้อกระเป๋าเหล็ก', 'หูหิ้วกระเป๋าหนา'],
    ['aircraftMechanic', 'ช่างอากาศยานติดเชื้อ', 15, 'ชายผมขาว ชุดช่างเทาเข้ม', 'หมุดเครื่องบิน', 'แผ่นอะลูมิเนียมอากาศยาน'],
    ['terminalCleaner', 'แม่บ้านอาคารผู้โดยสารติดเชื้อ', 16, 'หญิงผมหางม้า ชุดทำความสะอาดม่วงเทา', 'แปรงขัดอาคาร', 'ถังน้ำยาเก่า'],
    ['securityScreener', 'เจ้าหน้าที่ตรวจสัมภาระติดเชื้อ', 16, 'ชายผอม เครื่องแบบดำ แว่นป้องกัน', 'แผ่นสแกนแตก', 'ถุงมือกันคม'],
    ['hangarWelder', 'ช่างเชื่อมโรงเก็บติดเชื้อ', 17, 'หญิงสูง หมวกเชื่อมเปิด ชุดน้ำเงินเปื้อนเขม่า', 'หน้ากากเชื่อมโรงเก็บ', 'ลวดเชื่อมทนร้อน'],
    ['fuelTechnician', 'ช่างเชื้อเพลิงติดเชื้อ', 17, 'ชายร่างหนา ชุดกันสารสีเขียวซีด', 'วาล์วถังเชื้อเพลิง', 'ซีลท่อเชื้อเพลิง'],
  ],
  rangsit: [
    ['mallEscalatorTech', 'ช่างบันไดเลื่อนติดเชื้อ', 16, 'ชายสูงวัย ชุดช่างเทา กระเป๋าเครื่องมือ', 'เฟืองบันไดเลื่อน', 'รางมือจับยาง'],
    ['mallCashier', 'แคชเชียร์ห้างติดเชื้อ', 16, 'หญิงผมบ๊อบ เสื้อแดงเลือดหมู', 'ลิ้นชักแคชเชียร์', 'บัตรพนักงานห้าง'],
    ['bridgeVendor', 'พ่อค้าสะพานติดเชื้อ', 17, 'ชายหน้าผอม เสื้อสีน้ำตาล ผ้ากันเปื้อน', 'ข้อต่อแผงลอย', 'ผ้าใบสะพาน'],
    ['canalBoatman', 'คนขับเรือคลองติดเชื้อ', 17, 'ชายผิวกร้าน เสื้อแขนยาวฟ้าซีด', 'เชือกเรือคลอง', 'ใบพัดเรือบิด'],
    ['busDispatcher', 'นายท่ารถติดเชื้อ', 18, 'หญิงวัยกลางคน เสื้อเชิ้ตขาวหม่น เสื้อกั๊กดำ', 'ป้ายคิวรถ', 'สายคล้องวิทยุรถ'],
    ['floodVolunteer', 'อาสาน้ำท่วมติดเชื้อ', 18, 'ชายวัยรุ่น เสื้อชูชีพส้มซีด', 'หัวเข็มขัดชูชีพ', 'ผ้ากันน้ำหนา'],
    ['parkingMarshal', 'ยามลานจอดติดเชื้อ', 18, 'หญิงผมสั้น เสื้อสะท้อนแสงส้มดำ', 'ไฟฉายลานจอด', 'แถบยางกั้นรถ'],
  ],
  pathumthani: [
    ['factoryAssembler', 'คนประกอบโรงงานติดเชื้อ', 18, 'หญิงชุดช่างเทาอมเขียว หมวกคลุมผม', 'แขนกลชำรุด', 'แผ่นแม่พิมพ์'],
    ['riverDockhand', 'คนงานท่าน้ำติดเชื้อ', 18, 'ชายกำยำ เสื้อยืดดำซีด รองเท้าบูต', 'ตะขอท่าน้ำ', 'เชือกผูกเรือหนา'],
    ['chemicalInspector', 'ผู้ตรวจสารเคมีติดเชื้อ', 19, 'หญิงหน้ากากร้าว ชุดป้องกันเหลืองหม่น', 'ไส้กรองสารเคมี', 'ขวดทดสอบปิดผนึก'],
    ['leveePatrol', 'ยามคันน้ำติดเชื้อ', 19, 'ชายสูง ผ้าคลุมฝนเขียว ป้ายแขน', 'คลิปล็อกคันน้ำ', 'ผ้าใบกันน้ำทหาร'],
    ['machineSupervisor', 'หัวหน้าเครื่องจักรติดเชื้อ', 19, 'ชายสูงวัย ชุดหัวหน้างานน้ำเงิน', 'แผงควบคุมเครื่อง', 'ลูกปืนเครื่องหนัก'],
    ['coldStoreWorker', 'คนงานห้องเย็นติดเชื้อ', 19, 'หญิงเสื้อกันหนาวเทา กระโปรงกางเกง', 'ฉนวนห้องเย็น', 'กลอนตู้แช่หนา'],
  ],
  nonthaburi: [
    ['civicOfficer', 'เจ้าหน้าที่ศูนย์ราชการติดเชื้อ', 19, 'ชายเสื้อเชิ้ตสีกรม ป้ายคล้องคอ', 'บัตรผ่านอาคาร', 'ปลอกเอกสารกันน้ำ'],
    ['railTechnician', 'ช่างสถานีรถไฟฟ้าติดเชื้อ', 19, 'หญิงชุดช่างฟ้าเข้ม หมวกขาว', 'หน้าสัมผัสราง', 'สายไฟสถานีแรงสูง'],
    ['courtGuard', 'ยามศาลติดเชื้อ', 20, 'ชายไหล่กว้าง เครื่องแบบน้ำตาลเข้ม', 'แผ่นเสื้อยามศาล', 'หัวเข็มขัดยาม'],
    ['skywalkCleaner', 'คนทำความสะอาดทางลอยติดเชื้อ', 20, 'หญิงผอม เสื้อเขียวเทา บูตยาง', 'แผ่นกระจกทางลอย', 'ด้ามอุปกรณ์ยาว'],
    ['metroCommuter', 'ผู้โดยสารรถไฟฟ้าติดเชื้อ', 20, 'ชายหนุ่มสูทเทา กระเป๋าทำงาน', 'สายกระเป๋าหนัง', 'ชิพตั๋วเก่า'],
    ['emergencyOperator', 'เจ้าหน้าที่ฉุกเฉินติดเชื้อ', 20, 'หญิงผมสั้น ชุดแดงเข้ม วิทยุติดไหล่', 'ไมค์วิทยุฉุกเฉิน', 'แบตเตอรี่สำรองสถานี'],
  ],
};

/**
 * Bare roster ids, without `zombie-`. An id that matches no roster entry raises no error; the
 * enemy meant by it just keeps the ordinary profile. Districts needn't have exactly one: bangkhen
 * has none and pathumthani has two.
 */
const MINI_BOSS_IDS = new Set([
  'containerHauler',
  'hangarWelder',
  'mallEscalatorTech',
  'riverDockhand',
  'machineSupervisor',
  'courtGuard',
]);

/** Mini-bosses that take more damage from shots than from blows. */
const MINI_RANGED_FAVORED = new Set(['containerHauler', 'riverDockhand', 'courtGuard']);

/**
 * Spread into a new object for each enemy, so that changing the combat values of one can't alter
 * the others.
 */
const ORDINARY: EnemyCombat = { attackRange: 1.3, attackCooldown: 2100, attackWindup: 650 };

/**
 * Takes the bare id, as the set of ranged-favoured ones does. The two damage factors are always
 * opposed: 'containerHauler' takes 0.7 of melee damage and 1.1 of ranged, while 'hangarWelder',
 * which isn't in that set, takes 1.1 and 0.7. Health and damage are multipliers here, because the
 * roster gives a level but no absolute figures.
 */
const miniBoss = (id: string): EnemyCombat => ({
  miniBoss: true,
  renderScale: 1.25,
  attackRange: 2,
  attackCooldown: 2450,
  attackWindup: 800,
  hpMultiplier: 2.5,
  damageMultiplier: 1.35,
  hitRadius: 0.35,
  meleeDamageMultiplier: MINI_RANGED_FAVORED.has(id) ? 0.7 : 1.1,
  rangedDamageMultiplier: MINI_RANGED_FAVORED.has(id) ? 1.1 : 0.7,
});

/**
 * Follows the roster: districts in the order of its keys, then the entries of each, which gives 40
 * enemies. String keys like these keep their insertion order, so moving a district or an entry in
 * the roster moves enemies in this list as well. `as const` keeps the materials a pair rather than
 * an array of any length, as the type requires.
 */
export const EXPANSION_ZOMBIES: readonly ExpansionZombie[] = Object.freeze(
  (Object.keys(ROSTER) as DistrictId[]).flatMap((mapId) =>
    ROSTER[mapId].map(([id, name, level, art, common, rare]) => ({
      id: `zombie-${id}`,
      skinId: `zombie-${id}`,
      name,
      mapId,
      level,
      art,
      combat: MINI_BOSS_IDS.has(id) ? miniBoss(id) : { ...ORDINARY },
      materials: [
        { id: `mat-${id}-common`, name: common, rarity: 'Common' },
        { id: `mat-${id}-rare`, name: rare, rarity: 'Rare' },
      ] as const,
    })),
  ),
);

/** Id, name, district, level, hp, damage, respawn minutes, reach, style, melee and ranged factor, looks, material. */
// prettier-ignore
const BOSS_ROWS: readonly (readonly [
  string, string, DistrictId, number, number, number, number, number, string, number, number, string, string,
])[] = [
  ['freightKing', 'ราชาคลังขนส่ง', 'latkrabang', 13, 6700, 76, 30, 2, 'chain', 0.7, 1.1, 'ชายร่างยักษ์ เสื้อคลุมโกดัง มีโครงเหล็กขนส่งที่หลัง', 'หัวใจมอเตอร์คลัง'],
  ['overpassCrawler', 'ผู้คลานทางยกระดับ', 'latkrabang', 14, 7600, 82, 40, 2.4, 'leap', 1.1, 0.7, 'หญิงร่างยาว ขาแข็งแรง เสื้อสะท้อนแสงขาด', 'กระดูกขาทางยกระดับ'],
  ['campusChampion', 'แชมป์สนามร้าง', 'bangkhen', 15, 8500, 88, 50, 1.8, 'rush', 0.7, 1.1, 'นักกีฬาชายกลายพันธุ์ ชุดมหาวิทยาลัยแดงหม่น', 'เหรียญสนามร้าง'],
  ['hangarWarden', 'ผู้คุมโรงเก็บบิน', 'donmueang', 17, 11200, 104, 60, 2.8, 'scrap-throw', 1.1, 0.7, 'ช่างหญิงตัวสูง เกราะเศษเครื่องบิน หมวกช่างแตก', 'แกนเครื่องบินร้าง'],
  ['terminalHowler', 'เสียงครวญอาคารผู้โดยสาร', 'donmueang', 17, 10400, 108, 65, 3, 'sonic-wave', 0.7, 1.1, 'ชายผอมสูง ชุดพนักงานสนามบิน ปากผิดรูปไม่สยอง', 'กล่องเสียงผู้โดยสาร'],
  ['mallTitan', 'ยักษ์ห้างตลาดบางกอกน้อย', 'rangsit', 18, 13800, 121, 70, 2.2, 'debris-sweep', 1.1, 0.7, 'คนงานห้างร่างใหญ่ เกราะป้ายร้านและเหล็กบันไดเลื่อน', 'แกนบันไดเลื่อน'],
  ['canalMatriarch', 'เจ้าแม่คลองตลาดบางกอกน้อย', 'rangsit', 18, 13000, 119, 75, 3, 'mud-wave', 0.7, 1.1, 'หญิงสูงวัยร่างใหญ่ เสื้อชูชีพเก่า คราบโคลนคลอง', 'ตราคลองโบราณ'],
  ['chemicalForeman', 'หัวหน้าโรงงานสาร', 'pathumthani', 19, 17000, 137, 80, 3, 'chemical-spray', 1.1, 0.7, 'ชายชุดป้องกันสารขาด ถังหลังและแขนกลท่อ', 'แกนกรองโรงงาน'],
  ['civicBulwark', 'ป้อมศูนย์ราชการ', 'nonthaburi', 20, 22000, 150, 85, 1.9, 'shield-bash', 0.7, 1.1, 'ชายร่างหนา เกราะโล่รักษาความปลอดภัยแตก', 'แผ่นโล่ศูนย์ราชการ'],
  ['railConductor', 'นายสถานีคนสุดท้าย', 'nonthaburi', 20, 24000, 156, 90, 3, 'rail-pulse', 1.1, 0.7, 'หญิงวัยกลางคน ชุดนายสถานีม่วงเทา แขนเกราะราง', 'หัวใจรางไฟฟ้า'],
];

/**
 * Keyed by the row's bare id: look up 'freightKing', not 'boss-freightKing'. The holes in the
 * pattern skip name, district, level, health and damage, so a column added before the minutes
 * would shift what is read here without changing the number of names.
 */
export const EXPANSION_BOSS_RESPAWN_MINUTES: Readonly<Record<string, number>> = Object.freeze(
  Object.fromEntries(BOSS_ROWS.map(([id, , , , , , minutes]) => [id, minutes])),
);

/**
 * Rows are unpacked by position, so the names must follow the column order; several neighbouring
 * columns are plain numbers, and the compiler wouldn't notice two of them swapped. Minutes become
 * milliseconds: 30 gives 1,800,000. Scale, cooldown, windup, hit radius and armor cap are the same
 * for all bosses. `rangeAura` follows from reach and needs more than 2, so 'freightKing' with
 * exactly 2 has none and 'mallTitan' with 2.2 does. In each row one of the two damage factors is
 * 1.1 and the other 0.7.
 */
export const EXPANSION_BOSSES: readonly ExpansionBoss[] = Object.freeze(
  BOSS_ROWS.map(
    ([
      id,
      name,
      mapId,
      level,
      hp,
      damage,
      minutes,
      attackRange,
      attackStyle,
      melee,
      ranged,
      art,
      material,
    ]): ExpansionBoss => ({
      id: `boss-${id}`,
      skinId: `boss-${id}`,
      name,
      mapId,
      level,
      hp,
      damage,
      art,
      respawnMs: minutes * 60_000,
      combat: {
        renderScale: 1.45,
        armorMitigationCap: 0.85,
        attackRange,
        attackStyle,
        attackCooldown: 3000,
        attackWindup: 1000,
        hitRadius: 0.45,
        meleeDamageMultiplier: melee,
        rangedDamageMultiplier: ranged,
        rangeAura: attackRange > 2,
      },
      material: { id: `mat-${id}`, name: material, rarity: 'Epic' },
    }),
  ),
);

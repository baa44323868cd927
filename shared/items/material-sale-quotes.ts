import { materialId } from '../crafting/workbook/material-id.ts';

/** Goods of the first shops, enhancement stones and the field bosses' own parts. */
const QUOTES: Readonly<Record<string, number>> = {
  alcohol: 10,
  cloth: 10,
  rope: 10,
  scrap: 10,
  enhanceStone: 6,
  rareEnhanceStone: 59,
  enhanceFragment: 83,
  rareEnhanceFragment: 62,
  sakuraKeyFragment: 298,
  coachWhistle: 67,
  crashSteel: 22,
  drainSample: 71,
  houseMasterKey: 26,
  mascotFabric: 73,
  nightKey: 65,
  portSample: 172,
  riotPlate: 80,
  sewerCore: 170,
  signalCode: 86,
  surgeryCase: 44,
  templeAsh: 62,
  vendorClasp: 63,
  weldingMotor: 134,
};

/**
 * Materials by the workbook's names. Those that the workshop sells for 32 (all Common ones up to Lv.2) must stay at 18
 * or less: a bonus multiplies them by 1.7, and buying to sell again must never pay.
 */
// prettier-ignore
const WORKBOOK_QUOTES: Readonly<Record<string, number>> = {
  // Common, Lv.1
  เศษเหล็ก: 10, เทปกาว: 10, ตะปู: 10, ไม้หน้าสาม: 11,
  // Common, Lv.2
  กระเป๋าขาด: 15, เข็มเย็บผ้า: 15, ท่อนเหล็ก: 15, รองเท้า: 15, มีดครัวชำรุด: 14, น้ำปนเปื้อน: 15,
  ข้าวสารเก่า: 15,
  // Common, Lv.3
  แว่นแตก: 17, พลาสติกใส: 18, ยางรัด: 19, แจ็กเก็ตหนา: 18, แผ่นเหล็ก: 18, ผ้าพันแขน: 19,
  กระเป๋าเล็ก: 18, ผ้าสะอาด: 19, กล่องยา: 17, สมุนไพร: 19,
  // Common, Lv.4
  กุญแจเก่า: 23, 'Badge ห้าง': 21, สายคล้อง: 22, รองเท้าบูท: 23, ถุงมือยาง: 23, แป้ง: 22,
  เสื้อฮู้ด: 22, ผ้าดำ: 23, ใบมีดผ่าตัด: 22,
  // Common, Lv.5
  ตัวล็อกโลหะ: 27, หน้ากาก: 27, สายยาง: 28, กล่องพลาสติก: 26, เข็มขัด: 28, ถุงผ้า: 27,
  สายรัด: 29, ถ่านกรอง: 28,
  // Common, Lv.6
  หนังสือแพทย์: 31, เวชระเบียน: 33, ปกพลาสติก: 34, สายไฟขาด: 34, กระเป๋า: 33, ฟองน้ำ: 31,
  แผ่นกรอง: 32, เสื้อกันฝน: 31, พลาสติก: 33, สายสิญจน์: 33, ผ้าขาว: 32, กระบอง: 33,
  // Common, Lv.7
  หน้ากากเชื่อม: 37, เลนส์ดำ: 39, แผนที่ฉีก: 40, ปากกา: 38, ขวดน้ำ: 38, เสื้อเกราะเสียหาย: 37,
  // Common, Lv.8
  เทียน: 45, ปืนพัง: 48, น็อตและสกรู: 45, เครื่องมือช่าง: 48,
  // Common, Lv.9
  โทรโข่งเสีย: 51, กระป๋อง: 53,
  // Common, Lv.10
  วิทยุเสีย: 63, หลอดทดลอง: 62,
  // Uncommon, Lv.2
  ผ้าหนา: 28, ยางรถ: 28, เฟืองเก่า: 27, ฟิวส์รถยนต์: 28, เมือกติดเชื้อ: 28, 'Blueprint ฉีกขาด': 28,
  ธงสัญญาณขาด: 27,
  // Uncommon, Lv.3
  แผ่นเหล็กบาง: 37,
  // Uncommon, Lv.5
  สายหนัง: 50, เข็มฉีดยา: 47, ประแจ: 45,
  // Uncommon, Lv.8
  แบตเตอรี่เสีย: 69, ปลอกกระสุน: 67,
  // Rare, Lv.1
  แผ่นยางถนน: 64,
  // Rare, Lv.2
  หัวเข็มเย็บสนาม: 83, ปลายชะแลงคม: 81, พื้นยางนิ่ม: 78,
  // Rare, Lv.3
  เลนส์ขุ่น: 105, สายรัดหนัง: 107, ซิปกันน้ำ: 107, สมุนไพรแห้ง: 101,
  // Rare, Lv.4
  กุญแจหลังร้าน: 133, พื้นรองเท้าหนา: 128, ถุงมือหนา: 132, ผ้าดำหนา: 133,
  // Rare, Lv.5
  ตัวล็อกปืนเก่า: 152, 'แผ่น Face Shield': 155, 'เข็ม Sterile': 149, หัวเข็มขัดโลหะ: 164,
  // Rare, Lv.6
  หน้าคู่มือหายาก: 182, ฉนวนเก่า: 197, โฟมซับเสียง: 187, แผ่นกรองหนองบอน: 191, ผ้ากันน้ำขาด: 196, ตะกรุดแตกร้าว: 194,
  เถ้าปริศนา: 192,
  // Rare, Lv.7
  เลนส์เชื่อม: 234, แผนที่ซอยหนองบอน: 229, แกนกรองเก่า: 217, 'Serum Sample': 217, เกล็ดกลายพันธุ์: 221, ไม้โลงไหม้: 229,
  เครื่องเชื่อมเสีย: 217, รหัสสัญญาณ: 221, เครื่องเทศหายาก: 217, ป้ายเขตปลอดภัย: 234, กล่องเสบียงยึดพื้นที่: 221,
  // Rare, Lv.8
  หัวต่อแบตเตอรี่: 251, ดินปืนเก่า: 274,
  // Rare, Lv.9
  นกหวีดครูพละ: 310,
  // Rare, Lv.10
  แผงวงจร: 338,
  // Epic, Lv.10
  'Signal Core แตก': 666, 'Mutation Vial': 648, มอเตอร์แรงสูง: 674, 'Token ผู้รอดชีวิต': 660,
};

/** Common and rare material of every ordinary Lv.11–20 enemy. */
// prettier-ignore
const ENEMY_QUOTES: Readonly<Record<string, readonly [common: number, rare: number]>> = {
  aircraftMechanic: [98, 608], chemicalInspector: [114, 712], freightDriver: [74, 466], mallEscalatorTech: [72, 410],
  baggageHandler: [98, 608], civicOfficer: [116, 726], fuelTechnician: [108, 670], metroCommuter: [118, 730],
  bridgeVendor: [108, 670], coldStoreWorker: [114, 712], groundCrew: [68, 514], parkingMarshal: [110, 692],
  busDispatcher: [110, 692], containerHauler: [76, 366], hangarWelder: [70, 418], railTechnician: [86, 650],
  campusElectrician: [94, 584], courtGuard: [114, 526], labAssistant: [78, 500], riverDockhand: [108, 498],
  campusGuard: [86, 542], dormCaretaker: [94, 582], leveePatrol: [88, 642], runwayCourier: [88, 486],
  canalBoatman: [76, 582], emergencyOperator: [118, 730], libraryClerk: [96, 600], securityScreener: [104, 650],
  canalMechanic: [84, 520], factoryAssembler: [112, 694], machineSupervisor: [110, 518], skywalkCleaner: [118, 736],
  canteenCook: [88, 550], floodVolunteer: [110, 692], mallCashier: [104, 650], stadiumRunner: [78, 518],
  tollCollector: [92, 568], forkliftOperator: [80, 504], terminalCleaner: [106, 658], warehousePicker: [84, 522],
};

const BOSS_QUOTES: Readonly<Record<string, number>> = {
  campusChampion: 508,
  canalMatriarch: 580,
  chemicalForeman: 604,
  civicBulwark: 628,
  freightKing: 458,
  hangarWarden: 556,
  mallTitan: 580,
  overpassCrawler: 482,
  railConductor: 628,
  terminalHowler: 556,
};

/** Regional materials of Lv.11–20, in the order of the regions. */
const REGION_QUOTES = [162, 164, 178, 176, 180, 194, 190, 202, 724, 748];

/** Sale price of one unit of each material. Commands never contain a price. */
export const MATERIAL_SALE_QUOTES: Readonly<Record<string, number>> = Object.freeze({
  ...QUOTES,
  ...Object.fromEntries(Object.entries(WORKBOOK_QUOTES).map(([name, quote]) => [materialId(name), quote])),
  ...Object.fromEntries(
    Object.entries(ENEMY_QUOTES).flatMap(([kind, [common, rare]]) => [
      [`mat-${kind}-common`, common],
      [`mat-${kind}-rare`, rare],
    ]),
  ),
  ...Object.fromEntries(Object.entries(BOSS_QUOTES).map(([boss, quote]) => [`mat-${boss}`, quote])),
  ...Object.fromEntries(REGION_QUOTES.map((quote, i) => [`mat-region-${i + 1}`, quote])),
});

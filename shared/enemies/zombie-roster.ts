/**
 * Enemies added to the first ten levels. `art` is the artists' brief. Voices are chosen from it, too: sex and age as in
 * "Male 46", a heavy build by words such as "hulking".
 */
export interface ZombieRosterRow {
  /**
   * Also the source of `skinId`, so renaming a kind renames its skin. Boss rows may refer to it,
   * as crashBoss does with `driver`.
   */
  kind: string;
  /**
   * Text for display. Nothing here looks a row up by it.
   */
  name: string;
  /** The base kind from which its values are scaled. */
  profile: string;
  /**
   * From 2 to 9 in the rows below. A boss of the same kind has a level of its own: the vendor
   * starts at 3, while marketBoss, also a vendor, is level 7.
   */
  baseLevel: number;
  /** Row on the workbook's sheet of exploration points. */
  sourceRow: number;
  /** Where it belongs. It appears only where it has a slot among `SPAWNS`. */
  maps: readonly string[];
  /**
   * Rewording this can change the voice as well as the picture. The dog, the rat and the slime
   * give no sex or age, and `Hulking` in the slime's brief is one of the words that mark a heavy
   * build.
   */
  art: string;
  /**
   * Derived from the kind and not passed in: `driver` gives `zombie-driver`.
   */
  skinId: string;
}

/**
 * Builds one frozen row from values given by position. Level and source row are neighbouring
 * numbers, so swapping them would still compile. The maps are written as one string with single
 * spaces between them: `street onnut` becomes two entries, `hospital` one, and a double space
 * would add an empty map name.
 */
const zombie = (
  kind: string,
  name: string,
  profile: string,
  baseLevel: number,
  sourceRow: number,
  maps: string,
  art: string,
): ZombieRosterRow =>
  Object.freeze({ kind, name, profile, baseLevel, sourceRow, maps: maps.split(' '), art, skinId: `zombie-${kind}` });

// prettier-ignore
export const EXTRA_ZOMBIE_ROSTER = Object.freeze<readonly ZombieRosterRow[]>([
  zombie('driver', 'คนขับรถติดเชื้อ', 'walker', 2, 5, 'street',
    'Male 46, thinning hair, sweat-stained blue driver shirt, a snapped seat belt still across the chest'),
  zombie('courier', 'พนักงานส่งของติดเชื้อ', 'runner', 2, 5, 'street onnut',
    'Male 23, lean, open green rider jacket, cracked half helmet, torn running shoes'),
  zombie('vendor', 'แม่ค้าติดเชื้อ', 'walker', 3, 6, 'market onnut',
    'Female 57, hair in a bun, floral blouse under a stained apron, coin purse at the waist'),
  zombie('porter', 'คนเข็นของติดเชื้อ', 'brute', 3, 6, 'market khlongtoei',
    'Male 38, heavy shoulders, faded red vest, towel round the neck, rope-burned hands'),
  zombie('resident', 'เจ้าของบ้านติดเชื้อ', 'walker', 2, 7, 'street suanluang',
    'Male 64, grey hair, white undershirt and checked sarong, one slipper missing'),
  zombie('housekeeper', 'แม่บ้านติดเชื้อ', 'walker', 3, 7, 'market suanluang',
    'Female 42, tied hair, pale teal uniform, one yellow rubber glove, wet hem'),
  zombie('student', 'นักเรียนติดเชื้อ', 'runner', 3, 10, 'market phrakhanong',
    'Male 17, short school crop, white shirt hanging out, khaki shorts, one strap of a school bag'),
  zombie('dog', 'สุนัขติดเชื้อ', 'runner', 2, 7, 'street suanluang',
    'Stray dog, patchy tan coat over visible ribs, torn ear, clouded eyes, low head'),
  zombie('rat', 'หนูติดเชื้อ', 'runner', 3, 6, 'market port',
    'Large sewer rat, wet charcoal fur, bald scarred tail, swollen jaw, red eyes'),
  zombie('patient', 'ผู้ป่วยติดเชื้อ', 'walker', 3, 8, 'hospital',
    'Male 71, gaunt, pale green hospital gown, bandaged forearm, a drip line trailing from the wrist'),
  zombie('surgeon', 'หมอติดเชื้อ', 'nurse', 4, 8, 'hospital quarantine',
    'Female 35, dark teal scrubs, surgical cap, mask pulled under the chin, stained gloves'),
  zombie('clerk', 'พนักงานร้านติดเชื้อ', 'commuter', 3, 9, 'market onnut',
    'Female 26, orange shop polo, cracked name badge, straight dark hair over one eye'),
  zombie('guard', 'ยามติดเชื้อ', 'police', 4, 9, 'quarantine phrakhanong onnut',
    'Male 52, moustache, navy guard uniform, white lanyard, empty torch holster'),
  zombie('teacher', 'ครูติดเชื้อ', 'commuter', 6, 10, 'suanluang phrakhanong',
    'Female 61, silver hair, round glasses with one lens, cream blouse and long brown skirt'),
  zombie('caretaker', 'ภารโรงติดเชื้อ', 'worker', 6, 10, 'suanluang phrakhanong',
    'Male 58, grey work shirt with rolled sleeves, ring of keys, dusty rubber boots'),
  zombie('drowned', 'ผู้ติดเชื้อจมน้ำ', 'hazmat', 6, 12, 'suanluang port',
    'Female 40, bloated blue-grey skin, dripping dark dress, canal weed in the hair'),
  zombie('prisoner', 'นักโทษติดเชื้อ', 'brute', 5, 13, 'quarantine phrakhanong',
    'Male 33, muscular, shaved head, torn brown prison shirt, broken cuff on one wrist'),
  zombie('signaler', 'ช่างสื่อสารติดเชื้อ', 'worker', 8, 18, 'phrakhanong khlongtoei port',
    'Female 44, headset with a cut cable, olive field jacket, coiled wire on the belt'),
  zombie('monk', 'พระติดเชื้อ', 'walker', 6, 11, 'suanluang',
    'Male 76, shaven head, faded saffron robe over one shoulder, bare feet, still hands'),
  zombie('slime', 'ร่างติดเชื้อเมือก', 'hazmat', 9, 16, 'port',
    'Hulking sewage-slime mutant, dripping green-black mass with a half-sunken face and two thick arms'),
]);

/**
 * Unlike an ordinary row, this one states its hit points, damage and return time outright and
 * belongs to a single map.
 */
export interface FieldBossRow {
  /**
   * Every id below ends in `Boss`, and that ending is cut off for the skin.
   */
  id: string;
  name: string;
  /**
   * One of the kinds above, such as `driver`, or a base kind, such as `police`. It doesn't
   * identify a boss: mascotBoss and nightBoss are both `clerk`.
   */
  kind: string;
  /**
   * From 2 to 10. The rows aren't sorted by it, so don't rely on their order.
   */
  level: number;
  /**
   * One map for each boss, though a map may hold several: crashBoss and doorBoss share `street`.
   */
  mapId: string;
  /** Row on the workbook's sheet of bosses. */
  sourceRow?: number;
  /**
   * Set by hand for each boss and not worked out from the level: at level 2, crashBoss has 380 and
   * doorBoss 680.
   */
  hp: number;
  /**
   * Set by hand as well, from 12 for crashBoss to 40 for portBoss.
   */
  damage: number;
  /**
   * In milliseconds, although the rows below are written in minutes.
   */
  respawnMs: number;
  art: string;
  /**
   * Takes the prefix `boss-` where ordinary enemies have `zombie-`, so the two groups can't clash.
   */
  skinId: string;
}

/**
 * The four numbers of a boss in the order in which the rows write them. The first may be undefined
 * but can't be left out, since a tuple doesn't allow an optional element before required ones.
 * portBoss, which has no source row, therefore writes `undefined` to keep the other three in
 * place.
 */
type BossNumbers = [sourceRow: number | undefined, hp: number, damage: number, respawnMinutes: number];

/**
 * Builds one frozen boss row and converts minutes to milliseconds: the 8 of crashBoss becomes
 * 480,000. The skin drops only a `Boss` at the very end of the id, so `crashBoss` gives
 * `boss-crash`, while an id without that ending would be kept whole. Two ids that differ only by
 * this ending would share a skin.
 */
const boss = (
  id: string,
  name: string,
  kind: string,
  level: number,
  mapId: string,
  [sourceRow, hp, damage, minutes]: BossNumbers,
  art: string,
): FieldBossRow =>
  Object.freeze({
    id,
    name,
    kind,
    level,
    mapId,
    sourceRow,
    hp,
    damage,
    respawnMs: minutes * 60_000,
    art,
    skinId: `boss-${id.replace(/Boss$/, '')}`,
  });

// prettier-ignore
export const FIELD_BOSS_ROSTER = Object.freeze<readonly FieldBossRow[]>([
  boss('crashBoss', 'ซอมบี้รถชน', 'driver', 2, 'street', [4, 380, 12, 8],
    'Male 49, bent car door and windscreen glass driven into the left side, scorched blue shirt'),
  boss('marketBoss', 'พ่อค้าหาบเร่คลั่ง', 'vendor', 7, 'market', [5, 1300, 28, 10],
    'Male 62, straw hat, shoulder pole with two smashed baskets, oil-black apron'),
  boss('doorBoss', 'เจ้าของบ้านเกราะประตู', 'resident', 2, 'street', [6, 680, 17, 12],
    'Male 55, a wooden house door roped to the chest as armour, torn pyjama trousers'),
  boss('surgeonBoss', 'หมอผ่าตัดคลั่ง', 'surgeon', 4, 'hospital', [7, 760, 18, 12],
    'Male 47, blood-dark surgical gown, head lamp still lit, a scalpel taped to each hand'),
  boss('mascotBoss', 'มาสคอตห้างติดเชื้อ', 'clerk', 7, 'onnut', [8, 1150, 23, 18],
    'Adult in a filthy pink rabbit mascot suit, one ear torn off, teeth showing through the split grin'),
  boss('coachBoss', 'ครูพละคลั่ง', 'teacher', 7, 'phrakhanong', [9, 1050, 23, 16],
    'Male 59, red tracksuit, whistle clenched in the teeth, stopwatch swinging from the neck'),
  boss('crematorBoss', 'ผู้เฝ้าเมรุติดเชื้อ', 'caretaker', 6, 'suanluang', [10, 980, 22, 16],
    'Male 70, ash-grey skin, white funeral shirt burnt at the cuffs, long iron ash rake'),
  boss('drainBoss', 'คนงานระบายน้ำกลายพันธุ์', 'drowned', 6, 'suanluang', [11, 1400, 25, 20],
    'Male 45, orange chest waders filled with mud, drain grating grown into the back'),
  boss('riotBoss', 'ตำรวจปราบจลาจลกลายพันธุ์', 'police', 7, 'phrakhanong', [12, 1500, 27, 20],
    'Male 39, black riot armour burst at the seams, cracked visor, bent clear shield'),
  boss('welderBoss', 'ช่างเชื่อมคลั่ง', 'worker', 9, 'khlongtoei', [13, 2200, 34, 25],
    'Female 53, welding mask fused to the face, leather apron, sparks from a torch in the right fist'),
  boss('nightBoss', 'พนักงานกะดึกติดเชื้อ', 'clerk', 7, 'onnut', [14, 1050, 24, 18],
    'Male 28, night-shift shop vest, flickering name badge, black rings under white eyes'),
  boss('sewerBoss', 'บอสเมือกใต้เมือง', 'slime', 10, 'port', [15, 3100, 39, 30],
    'Massive sewage mutant, a heap of toxic slime with pipes and bones for ribs and one glowing core'),
  boss('signalBoss', 'ผู้ส่งสัญญาณติดเชื้อ', 'signaler', 8, 'phrakhanong', [17, 1700, 29, 22],
    'Male 66, bent antenna mast strapped to the spine, humming receivers on both arms'),
  boss('portBoss', 'ราชาเชื้อท่าเรือ', 'hazmat', 10, 'port', [undefined, 3400, 40, 30],
    'Male 60, hulking body in a burst yellow hazard suit, ship chain over the shoulders, barnacled crown of pipes'),
]);

/** Designed, but not in the game. */
export const DEFERRED_BOSS_ROWS = Object.freeze([
  Object.freeze({
    sheet: 'ซอมบี้และบอส',
    row: 16,
    name: 'ซอมบี้ตามรอย',
    reason: 'กิจกรรม Safe House ยังไม่เปิด; เมืองปลอดภัยไม่มีศัตรู',
  }),
]);

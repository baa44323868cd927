/*
 * Joins hand-written strike descriptions with the combat values of each expansion enemy into one
 * frozen record, keyed by enemy id. The prefix of an id decides which of two tables supplies the
 * wording, and ordinary rows are padded to the shape of boss rows so that one function can build
 * both. Range and timing are read from the enemy itself and aren't repeated in the tables. All of
 * this runs while the module loads: an enemy without a row, or a boss whose attack style disagrees
 * with its combat values, makes the import fail.
 */
import { EXPANSION_BOSSES, EXPANSION_ZOMBIES } from '../districts/expansion-11-20.ts';
import { own } from '../kit/own.ts';
import type { EnemyCombat } from '../types/enemies.ts';

/** The animation of an enemy's strike, tied to its reach and timing. */
export interface EnemyMotionDesign {
  /**
   * The full id with its prefix, such as `zombie-freightDriver`. The tables below use the part
   * after the prefix.
   */
  id: string;
  name: string;
  label: string;
  /** Brief for the animator: the motion, and what must not change. */
  gesture: string;
  /**
   * `contact` for ordinary enemies; each boss row names its own, such as `mud` for canalMatriarch.
   */
  effect: string;
  /**
   * `infected-contact` for ordinary enemies. For a boss it equals `combat.attackStyle`, or the
   * build would have thrown.
   */
  attackStyle: string;
  /**
   * Range, windup and cooldown are copied from `combat` unchanged, so a balance change there
   * reaches this record without an edit here.
   */
  range: number;
  windup: number;
  cooldown: number;
  /**
   * A plain true or false: a flag that is absent from `combat` becomes false.
   */
  miniBoss: boolean;
  sourceArt: string;
  /**
   * The same for all enemies, bosses included: one strike counts as one damage event.
   */
  damageEvents: number;
  revision: string;
  provider: string;
}

/**
 * Read by position, so the order matters. A row of `GESTURES` holds only the middle two values;
 * `authored` adds the outer ones.
 */
type BossGesture = readonly [attackStyle: string, label: string, gesture: string, effect: string];

// prettier-ignore
const GESTURES: Readonly<Record<string, readonly [label: string, gesture: string]>> = {
  freightDriver:     ['เซถลาตะปบลง', 'Staggers one step forward and claws down with the right hand. The bent cap stays on and the left arm hangs loose.'],
  warehousePicker:   ['คว้ารั้งเข้ากัด', 'Reaches with both gloved hands, pulls inward and snaps with the jaw. The vest and the tied hair keep their shape.'],
  forkliftOperator:  ['ทุบด้วยท่อนแขน', 'Lifts a bent arm beside the helmet and drops the whole forearm. The feet stay planted and the helmet stays on.'],
  runwayCourier:     ['ก้มพุ่งกัด', 'Ducks low, drives forward from the rear foot and bites at chest height. The shoulder bag swings but is never lost.'],
  canalMechanic:     ['ก้มเกี่ยวแล้วลากตะปบ', 'Bends at the waist, hooks with the left hand and drags it back while the right one rakes. The overall straps stay closed.'],
  tollCollector:     ['เซข่วนเฉียง', 'Sways to one side and scratches diagonally from shoulder to hip. The reflective band stays in one piece.'],
  containerHauler:   ['คว้าลากเป็นวงกว้าง', 'Opens the right arm wide, sweeps it round at waist height and hauls back with the shoulders. The hauling strap stays across the chest.'],
  campusGuard:       ['ไหล่ชนแล้วตะปบ', 'Leads with the left shoulder and follows with one short claw. The uniform cap does not move and no baton appears.'],
  labAssistant:      ['กระตุกเข้าข่วนคอ', 'Twitches twice, then scratches at throat height with crooked fingers. The cracked glasses and the short coat stay on.'],
  dormCaretaker:     ['คว้าข่วนสองมือ', 'Raises both hands to the chin and pulls them down together. The key ring swings at the waist and stays there.'],
  stadiumRunner:     ['ย่อตัวพุ่งกัด', 'Crouches as at a starting line, springs and bites at full stretch. Both shoes stay on and the arms trail behind.'],
  canteenCook:       ['เหวี่ยงแขนตะปบหนัก', 'Swings a heavy arm from behind the hip into a flat slap with claws. The apron follows a moment later and stays tied.'],
  libraryClerk:      ['โน้มข่วนใบหน้า', 'Leans in with a stiff back and scratches at face height. The round glasses stay on the nose and the shirt stays buttoned.'],
  campusElectrician: ['เกี่ยวมือซ้ายฉีกมือขวา', 'Hooks with the left hand, holds, then tears across with the right. The tool strap stays closed and gives no sparks.'],
  groundCrew:        ['บิดเอวตะปบจากบน', 'Twists at the waist and brings the far hand over the head and down. The reflective vest turns with the body.'],
  baggageHandler:    ['คว้าไหล่เข้ากัด', 'Seizes at shoulder height with both hands and pulls into a bite. Her own shoulders stay level, as under a load.'],
  aircraftMechanic:  ['แขนแข็งเกี่ยวตะปบ', 'Keeps the elbow locked and hooks with the whole arm from the side. The white hair and the closed overall stay still.'],
  terminalCleaner:   ['ก้มกวาดข่วนต่ำ', 'Bends low and sweeps one hand across shin height, as if wiping a floor. The ponytail swings and no broom appears.'],
  securityScreener:  ['คว้าคอจากด้านบน', 'Rises on the toes and closes both hands downward at neck height. The goggles stay over the eyes.'],
  hangarWelder:      ['กระแทกแขนหุ้มเกราะ', 'Draws the padded arm back to the ribs and rams it forward with the hip behind it. The raised welding mask stays up and unlit.'],
  fuelTechnician:    ['งอตัวคว้าด้วยถุงมือ', 'Curls forward and grabs with two thick gloves at belly height. The suit stays sealed and nothing leaks.'],
  mallEscalatorTech: ['ยกแขนฟาดลงกว้าง', 'Raises both arms above the head, pauses and brings them down in a wide arc. The tool bag stays at the hip.'],
  mallCashier:       ['สะดุ้งข่วนด้านข้าง', 'Starts as if called, then scratches sideways without turning the head. The bob cut and the name badge stay tidy.'],
  bridgeVendor:      ['งอหลังฉีกกัด', 'Arches the back, tears down with both hands and bites on the way up. The apron stays tied behind the waist.'],
  canalBoatman:      ['สาวมือเข้าตะปบ', 'Pulls hand over hand on an unseen rope, then claws with the leading hand. The long sleeves stay down to the wrists.'],
  busDispatcher:     ['เกี่ยวลงจากไหล่', 'Lifts one hand beside the ear and hooks it down past the other shoulder. The black vest stays closed.'],
  floodVolunteer:    ['โน้มเสื้อชูชีพคว้าต่ำ', 'Tips forward on the bulk of the life jacket and grabs at knee height. All buckles stay fastened.'],
  parkingMarshal:    ['เซเกี่ยวมือเดียว', 'Stumbles half a step and hooks with a single hand at elbow height. The other hand stays on the reflective vest.'],
  factoryAssembler:  ['คว้าบิดข้อมือ', 'Grabs in front of the chest and turns both wrists as if fitting a part. The hair cover and the sleeves stay in place.'],
  riverDockhand:     ['กางแขนลากตะปบ', 'Spreads both arms, closes them and drags backwards with bent knees. The boots keep their grip and no hook appears.'],
  chemicalInspector: ['ข่วนงัดจากล่าง', 'Drops one hand to the thigh and scratches up to the chin. The cracked mask stays on and the suit stays closed.'],
  leveePatrol:       ['พุ่งไหล่เกี่ยวใต้ผ้าคลุม', 'Lunges with a covered shoulder and hooks out from under the rain cape. The cape opens for the strike and falls shut again.'],
  machineSupervisor: ['ทิ้งน้ำหนักฟาดแขนเฉียง', 'Shifts all weight onto the front foot and strikes with a straight arm from high right to low left. The uniform stays buttoned.'],
  coldStoreWorker:   ['คอแข็งโน้มกัด', 'Tilts forward from the hips with a frozen neck and bites once. The arms stay folded against the thick jacket.'],
  civicOfficer:      ['คอเอียงข่วนลงมือซ้าย', 'Keeps the head on the right shoulder and scratches down with the left hand. The lanyard swings and stays round the neck.'],
  railTechnician:    ['ก้มหมวกคว้าฉีก', 'Lowers the white helmet, grabs with both hands and tears them apart. The helmet never touches the target.'],
  courtGuard:        ['ไหล่หนักคว้ากระชาก', 'Sinks one heavy shoulder, grabs at belt height and jerks upward with the back. The uniform plates stay on the chest.'],
  skywalkCleaner:    ['ข่วนยาวจากนอกเข้าบน', 'Reaches far out to the side and scratches inward and up in one long pull. The rubber boots stay flat on the floor.'],
  metroCommuter:     ['เสียหลักสะพายกระเป๋าตะปบ', 'Loses balance as on a braking train and claws to catch it. The briefcase strap stays over the shoulder.'],
  emergencyOperator: ['แขนกระตุกโน้มกัด', 'Jerks one arm up towards the shoulder radio, then leans in to bite. The radio stays clipped and silent.'],
};

// prettier-ignore
const BOSS_GESTURES: Readonly<Record<string, BossGesture>> = {
  freightKing:     ['chain', 'เหวี่ยงโซ่จากโครงขนส่ง', 'Turns the steel frame on the back and lets its chain follow in one flat swing. Frame and body stay joined, and the chain returns to its hook.', 'chain'],
  overpassCrawler: ['leap', 'ย่อกระโจนตะปบ', 'Folds the long legs until the hands touch the floor, leaps and lands claws first. The torn vest trails behind in the air.', 'leap'],
  campusChampion:  ['rush', 'ถลาไหล่ชนฉีก', 'Breaks into three uneven strides, rams with a shoulder and tears with the far hand. He never takes up a boxing stance.', 'rush'],
  hangarWarden:    ['scrap-throw', 'ปาเศษเกราะเครื่องบิน', 'Pulls a loose plate from the hip, winds up behind the head and throws it underarm. The armour on the chest stays complete.', 'scrap'],
  terminalHowler:  ['sonic-wave', 'โก่งคอปล่อยคลื่นเสียง', 'Bends the neck far back, fills the chest and throws the head forward with an open mouth. The arms hang still all the while.', 'sonic'],
  mallTitan:       ['debris-sweep', 'กวาดเศษซากด้วยแขนหนัก', 'Drags the heavier arm along the floor and sweeps rubble ahead of it. Shop signs and stair steel stay fixed to the body.', 'debris'],
  canalMatriarch:  ['mud-wave', 'โกยโคลนเหวี่ยงเป็นคลื่น', 'Scoops with both arms from the ground and flings them forward at waist height. The old life jacket stays buckled.', 'mud'],
  chemicalForeman: ['chemical-spray', 'ดึงท่อถังพ่นสาร', 'Draws the hose over the shoulder with one hand and sprays from the hip with the other. Tank and hose stay connected.', 'chemical'],
  civicBulwark:    ['shield-bash', 'ยกโล่กระแทก', 'Lifts the broken shield to the chin, steps in and slams it forward. The shield never leaves the arm.', 'shield'],
  railConductor:   ['rail-pulse', 'กระแทกเกราะแขนปล่อยแรงราง', 'Raises the rail-plated arm and drives its fist into the floor. The uniform coat stays closed and the other hand stays behind the back.', 'rail'],
};

/**
 * The part of an entry that is read here. Entries of both the zombie list and the boss list must
 * fit it.
 */
interface Enemy {
  id: string;
  name: string;
  art: string;
  /**
   * Supplies the numbers of the design and, for a boss, the attack style that its table row must
   * repeat.
   */
  combat: EnemyCombat;
}

/**
 * Finds the wording for an id and returns it in the four-part boss shape, or undefined if no row
 * exists. It leaves the error to `design`, its only caller.
 */
function authored(id: string): BossGesture | undefined {
  // `boss-freightKing` splits into `boss` and `freightKing`; the full match in front is skipped.
  // For an id with neither prefix `exec` gives null, and the empty array lets the destructuring go
  // on with both names undefined.
  const [, kind, shortId] = /^(zombie|boss)-(.*)$/.exec(id) ?? [];
  // A boss is looked up in its own table only. It must not fall through to the ordinary one, where
  // it would get `infected-contact` instead of a style of its own.
  if (kind === 'boss') return own(BOSS_GESTURES, shortId);
  const row = own(GESTURES, shortId);
  // Turns [label, gesture] into [`infected-contact`, label, gesture, `contact`]. The test of `row`
  // comes first because spreading undefined into an array throws a TypeError, which would hide the
  // clearer message in `design`.
  return row && ['infected-contact', ...row, 'contact'];
}

/** Throws for an enemy without a motion, or whose attack values don't match it. */
function design({ id, name, art, combat }: Enemy): EnemyMotionDesign {
  const row = authored(id);
  // Stops here with the id in the message, since the destructuring below would fail on undefined
  // without saying which enemy lacks a row.
  if (!row) throw new Error(`Missing zombie motion design ${id}`);
  const [attackStyle, label, gesture, effect] = row;
  // Only bosses are compared, because ordinary enemies get a fixed style from `authored`. The row
  // of freightKing says `chain`, so its combat values must say `chain` too: whoever changes one
  // has to change the other.
  if (id.startsWith('boss-') && attackStyle !== combat.attackStyle)
    throw new Error(`Motion/game attackStyle mismatch ${id}`);
  // The fields are plain strings, numbers and a boolean, so a shallow freeze covers the whole
  // design. The `!` marks only satisfy the compiler and check nothing at run time: each listed
  // enemy must have its range, windup and cooldown set.
  return Object.freeze({
    id,
    name,
    label,
    gesture,
    effect,
    attackStyle,
    range: combat.attackRange!,
    windup: combat.attackWindup!,
    cooldown: combat.attackCooldown!,
    miniBoss: Boolean(combat.miniBoss),
    sourceArt: art,
    damageEvents: 1,
    revision: 'zombie-r2',
    provider: 'PixelLab',
  });
}

/**
 * The check runs from enemy to row, so a new enemy needs its row in the same change, while a row
 * that no enemy uses goes unnoticed. Should an id occur twice, the last entry would win, which
 * means a boss over a zombie.
 */
export const EXPANSION_ENEMY_MOTION_DESIGNS: Readonly<Record<string, EnemyMotionDesign>> = Object.freeze(
  Object.fromEntries([...EXPANSION_ZOMBIES, ...EXPANSION_BOSSES].map((enemy) => [enemy.id, design(enemy)])),
);

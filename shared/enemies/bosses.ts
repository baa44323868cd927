/*
 * Assembles the bosses of the game and decides what they drop. Roster rows are merged with
 * positions, joined by the expansion bosses when those are enabled and by the garden boss, and
 * their health is paced once for the final table. Spawn points and signature materials are derived
 * from that table while the module loads, so it has to be built before them. Drop tables are made
 * on request from the boss's level and signature, and a drop is then drawn row by row.
 */
import { EXPANSION_RUNTIME_ENABLED } from '../districts/expansion-release.ts';
import { own } from '../kit/own.ts';
import type { BossDefinition } from '../types/enemies.ts';
import type { ItemDefinition } from '../types/item.ts';
import { FIELD_BOSS_POSITIONS } from '../world/zombie-spawns.ts';
import { pacedEnemyHealth } from './combat-pacing.ts';
import { EXPANSION_BOSS_DEFINITIONS } from './expansion-enemies.ts';
import { boostedDropChance } from './loot.ts';
import type { DropChance } from './loot.ts';
import { FIELD_BOSS_ROSTER } from './zombie-roster.ts';

/** Kinds of the four oldest bosses, which saved encounters refer to. */
const OLDEST_KINDS: Record<string, string> = {
  marketBoss: 'brute',
  riotBoss: 'police',
  welderBoss: 'worker',
  portBoss: 'hazmat',
};

/**
 * Later spreads win: the position record overrides the roster row, and the kind is set after both
 * so that the four oldest bosses keep the kind found in saved encounters.
 */
const fieldBosses = FIELD_BOSS_ROSTER.map((row): BossDefinition => {
  const { id, sourceRow } = row;
  return {
    ...row,
    ...FIELD_BOSS_POSITIONS[id]!,
    kind: OLDEST_KINDS[id] ?? row.kind,
    description: 'บอสประจำพื้นที่ · ชิ้นส่วนเฉพาะสำหรับคราฟ',
    source: sourceRow === undefined ? undefined : { sheet: 'ซอมบี้และบอส', row: sourceRow },
  };
});

/**
 * Health here is the value before pacing. With the boss factor of 1.25, the 1300 becomes 1625 in
 * the final table.
 */
const gardenBoss: BossDefinition = {
  id: 'gardenBoss',
  name: 'คนดูแลสวนคลั่ง',
  kind: 'worker',
  level: 7,
  mapId: 'flowerGarden',
  x: 20,
  y: 18.5,
  hp: 1300,
  damage: 27,
  respawnMs: 15 * 60_000,
  skinId: 'boss-drain',
  description: 'ผู้ดูแลแปลงดอกไม้ที่ติดเชื้อหนัก · เฝ้าแนวเรือนเพาะชำ',
};

/**
 * The id is passed as bossId because that mark selects the boss pacing; without it, a plain row
 * would be paced as an ordinary enemy. Health in this table is already paced, so pacing it again
 * would multiply it twice.
 */
export const BOSSES: Readonly<Record<string, Readonly<BossDefinition>>> = Object.fromEntries(
  [...fieldBosses, ...(EXPANSION_RUNTIME_ENABLED ? Object.values(EXPANSION_BOSS_DEFINITIONS) : []), gardenBoss].map(
    (boss) => [boss.id, { ...boss, hp: pacedEnemyHealth(boss.hp, { ...boss, bossId: boss.id }) }],
  ),
);

export const BOSS_SPAWNS = Object.values(BOSSES).map(({ id, kind, level, mapId, x, y }) => ({
  bossId: id,
  kind,
  level,
  mapId,
  x,
  y,
}));

/**
 * The part that ties a boss to crafting. Two bosses may serve the same recipe with different
 * parts, as the sewer and port bosses do for sampleKit.
 */
export interface BossSignature {
  type: string;
  name: string;
  /** Chance before the general boost of the drop table. */
  chance: number;
  /** The recipe that needs this part. */
  recipe: string;
}

const part = (type: string, name: string, chance: number, recipe: string): BossSignature =>
  Object.freeze({ type, name, chance, recipe });

// prettier-ignore
export const BOSS_SIGNATURES = Object.freeze<Record<string, BossSignature>>({
  crashBoss:    part('crashSteel',     'เศษเหล็กหนาจากรถชน',        0.12, 'kitchenKnife'),
  marketBoss:   part('vendorClasp',    'สายรัดแผงพ่อค้าคลั่ง',          0.12, 'dustGoggles'),
  doorBoss:     part('houseMasterKey', 'กุญแจบ้านพิเศษ',             0.1,  'oldShopKeys'),
  surgeonBoss:  part('surgeryCase',    'กล่องผ่าตัดปลอดเชื้อ',         0.1,  'surgicalKnife'),
  mascotBoss:   part('mascotFabric',   'ผ้าหนามาสคอตพิเศษ',         0.08, 'restoredArmor'),
  coachBoss:    part('coachWhistle',   'นกหวีดครูพละ',              0.1,  'noiseLure'),
  crematorBoss: part('templeAsh',      'เถ้าปริศนาผู้เฝ้าเมรุ',          0.1,  'panicAmulet'),
  drainBoss:    part('drainSample',    'ตัวอย่างเชื้อหนองบอน',        0.08, 'filterFlask'),
  riotBoss:     part('riotPlate',      'แผ่นโล่ปราบจลาจล',           0.08, 'restoredArmor'),
  welderBoss:   part('weldingMotor',   'มอเตอร์แรงสูงช่างเชื่อม',       0.06, 'trapRemote'),
  nightBoss:    part('nightKey',       'กุญแจคลังร้านกะดึก',          0.1,  'shortcutMap'),
  sewerBoss:    part('sewerCore',      'Core เชื้อใต้เมือง',           0.05, 'sampleKit'),
  signalBoss:   part('signalCode',     'แผงวงจรสื่อสารหายาก',        0.08, 'batteryHarness'),
  portBoss:     part('portSample',     'ตัวอย่างเชื้อราชาท่าเรือ',       0.05, 'sampleKit'),
});

/**
 * Item definitions of the signature parts, keyed by part type and not by boss id. Two bosses with
 * the same part type would leave only the later definition.
 */
export const BOSS_MATERIALS: Readonly<Record<string, ItemDefinition>> = Object.fromEntries(
  Object.entries(BOSS_SIGNATURES).map(([bossId, { type, name, chance }]) => {
    // Each signature needs a boss with the same id; a missing one would throw on reading its level
    // while the module loads.
    const boss = BOSSES[bossId]!;
    const material: ItemDefinition = {
      name,
      kind: 'material',
      rarity: boss.level >= 9 ? 'Epic' : 'Rare',
      weight: 50,
      icon: 'scrap',
      minLevel: boss.level,
      bossId,
      description: `${boss.name} · ดรอป ${boostedDropChance(chance) * 100}% · ใช้คราฟอุปกรณ์เฉพาะ`,
    };
    return [type, material];
  }),
);

export interface BossDrop extends DropChance {
  count: number;
}

/** Drops of a boss, its own part last. */
export function bossDropTable(bossId: string): BossDrop[] {
  // Only the table's own keys count, so an unknown id or a name such as "constructor" yields an
  // empty list.
  const boss = own(BOSSES, bossId);
  if (!boss) return [];
  const written: [type: string, chance: number][] = [
    ['enhanceFragment', 1],
    ['enhanceStone', 0.2],
  ];
  // Chances in these rows are written before the boost, which happens once at the end: 0.06
  // becomes 0.12.
  if (boss.level >= 7) written.push(['rareEnhanceFragment', 0.06], ['rareEnhanceStone', 0.04]);
  // This is a second row for the same stone, drawn separately from the first, so one kill can give
  // two of them.
  if (bossId === 'portBoss') written.push(['rareEnhanceStone', 0.01]);
  const signature = own(BOSS_SIGNATURES, bossId);
  if (signature) written.push([signature.type, signature.chance]);
  return written.map(([type, chance]) => ({ type, chance: boostedDropChance(chance), count: 1 }));
}

/**
 * Takes one draw per row, in table order, so a seeded random source gives the same drops only
 * while the row order stays. The comparison is strict: a chance of 1 succeeds for every draw from
 * 0 up to but not including 1.
 */
export const bossDrops = (bossId: string, random: () => number): string[] =>
  bossDropTable(bossId).flatMap(({ type, chance, count }) =>
    random() < chance ? Array<string>(count).fill(type) : [],
  );

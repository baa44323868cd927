/*
 * Defines the roles that a player can choose and decides which one is in force. SURVIVOR_ROLES is
 * the source for the rest: the list of ids comes from its keys, and validSurvivorRole checks ids
 * against it. selectedSurvivorRole relies on that check, so callers get a known role whatever the
 * record holds.
 */
import { SURVIVOR_ROLE_RULES } from './builds/rules.ts';
import { own } from '../kit/own.ts';
import type { SurvivorRoleId, SurvivorRoleRecord } from '../types/careers.ts';

export interface SurvivorRoleDefinition {
  id: SurvivorRoleId;
  name: string;
  icon: string;
  /** The single ability that roles had before skills; older snapshots still show it. */
  ability: string;
  label: string;
  cooldownMs: number;
  description: string;
}

const role = (
  id: SurvivorRoleId,
  name: string,
  icon: string,
  ability: string,
  label: string,
  cooldownMs: number,
  description: string,
): SurvivorRoleDefinition => Object.freeze({ id, name, icon, ability, label, cooldownMs, description });

/**
 * Quoted in the descriptions below, so that the texts follow the rules. Math.round hides
 * floating-point remainders: a multiplier of 1.15 would otherwise not give exactly 15%.
 */
const { decoyMaxEnemies, decoyLifeMs, escapeSpeedMultiplier, escapeMs } = SURVIVOR_ROLE_RULES;

/** The roles, in the order that lists and tables by role keep. */
// prettier-ignore
export const SURVIVOR_ROLES = Object.freeze<Record<SurvivorRoleId, SurvivorRoleDefinition>>({
  hunter: role('hunter', 'นักล่าซอมบี้', 'weapon', 'interrupt', 'ขัดจังหวะ', 16_000, 'ขัดท่าง้างของซอมบี้ทั่วไปในระยะประชิด เปิดจังหวะสวน · ใช้กับบอสไม่ได้'),
  medic: role('medic', 'หมอสนาม', 'medkit', 'heal', 'ปฐมพยาบาลเพื่อน', 10_000, 'ใช้ผ้าพันแผล 1 ชิ้นรักษา HP ที่ขาดจริงของเพื่อนใกล้ตัว หรือรักษาตัวเอง'),
  engineer: role('engineer', 'ช่างหนองบอน', 'scrap', 'decoy', 'วางเครื่องล่อ', 24_000, `ใช้เศษวัสดุ 1 ชิ้นล่อซอมบี้ทั่วไปได้ไม่เกิน ${decoyMaxEnemies} ตัว นาน ${decoyLifeMs / 1000} วินาที · ไม่ขัดท่าที่ง้างแล้ว`),
  runner: role('runner', 'นักวิ่งเงียบ', 'boots', 'escape', 'ถอนตัวเร็ว', 25_000, `เดินเร็วขึ้น ${Math.round((escapeSpeedMultiplier - 1) * 100)}% นาน ${escapeMs / 1000} วินาทีเพื่อเปิดระยะ · ยังคงรับดาเมจได้ตามปกติ`),
  scavenger: role('scavenger', 'นักคุ้ยซากเมือง', 'scrap', 'salvage', 'ค้นอะไหล่เร็ว', 12_000, 'ค้นจุดอะไหล่ในกิจกรรมกู้วิทยุได้เร็วขึ้น · ต้องอยู่ที่จุดงานและอยู่ต่อจนทำเสร็จ'),
});

/**
 * Object.keys keeps the order in which the roles are written. Tables with one column per role, as
 * in survivor-practice.ts, depend on it, so a new role belongs at the end.
 */
export const SURVIVOR_ROLE_IDS: readonly SurvivorRoleId[] = Object.freeze(
  Object.keys(SURVIVOR_ROLES) as SurvivorRoleId[],
);

/**
 * Narrows the type as well, so a checked id can index tables by role.
 */
export const validSurvivorRole = (id: unknown): id is SurvivorRoleId => own(SURVIVOR_ROLES, id) !== undefined;

/** The player's current role; players without a choice have the default one. */
export function selectedSurvivorRole(player?: { survivorRole?: SurvivorRoleRecord | null } | null): SurvivorRoleId {
  // An unknown id in the record falls back to the default too, and the record itself is left
  // unchanged.
  const selected = player?.survivorRole?.selected;
  return validSurvivorRole(selected) ? selected : 'hunter';
}

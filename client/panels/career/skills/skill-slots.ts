import { attackDistance } from '../../../../shared/combat/combat-reach.ts';
import { RULES } from '../../../../shared/items/rules.ts';
import type { SkillAlly, SkillbookRow } from '../../../../shared/types/careers.ts';
import type { RadioObjective } from '../../../../shared/types/radio.ts';
import type { SelfState } from '../../../../shared/types/self.ts';
import type { StateSnapshot } from '../../../../shared/types/snapshot.ts';
import { distance, sameMap } from '../../../../shared/world/world.ts';
import { listOf, remaining, type Rows } from '../journal/journal-markup.ts';
import type { JournalView } from '../journal/journal-view.ts';
import { mostHurt, STATION } from './survivor-ability.ts';

/** The three skills of the build: whether each can be used now, why not, and its command. */

/** A skill from the server; older servers use other names for some fields. */
export type SkillRecord = Partial<SkillbookRow> & { skillId?: string; target?: string; focusCost?: number };

export interface SkillUseBody {
  action: 'useSkill';
  skillId: string;
  target?: string;
  itemId?: string;
  itemIds?: string[];
  materialType?: string;
  objective?: string;
}

export interface SkillSlotState extends SkillRecord {
  seconds: number;
  usable: boolean;
  reason?: string;
  body?: SkillUseBody;
  needsGroundTarget?: boolean;
}

const MOST_ITEMS = 3;
export const SLOTS = [0, 1, 2] as const;

export const isSalvage = (id = ''): boolean => id.endsWith('Salvage');
export const isCache = (id = ''): boolean => id.endsWith('Resourcecache');
export const itemLimit = ({ itemLimit: limit }: SkillRecord): number => limit ?? MOST_ITEMS;

const idOf = ({ skillId, id }: SkillRecord): string | undefined => skillId || id;

export const skillOf = ({ survivorRoles }: SelfState, skillId: unknown): SkillRecord | undefined =>
  listOf<SkillRecord>(survivorRoles?.skillbook).find((row) => idOf(row) === skillId);

function skillInSlot(self: SelfState, index: number): SkillRecord | undefined {
  const entry = listOf(self.survivorRoles?.slots as Rows<string | SkillRecord>)[index];
  return typeof entry === 'string' ? skillOf(self, entry) : entry;
}

/** Seconds until a skill is ready: its cooldown, or the pause that follows every skill. */
export const secondsLeft = ({ time, self }: StateSnapshot, { readyAt }: SkillRecord): number =>
  Math.max(remaining(readyAt, time), remaining(self.survivorRoles?.sharedReadyAt, time));

export function roleSkillState(state: StateSnapshot, index: number, view: JournalView): SkillSlotState {
  const { self } = state;
  const skill = skillInSlot(self, index);
  const id = skill && idOf(skill);
  if (!skill || !id) return { seconds: 0, usable: false, reason: 'เลือกสกิลสำหรับช่องนี้ในหน้าบิลด์' };
  const seconds = secondsLeft(state, skill);
  const kind = skill.targetKind ?? skill.target;
  const held = whyHeld(self, skill, seconds);
  const aim = held ? { reason: held } : takeAim({ state, skill, id, kind, view });
  const reason = 'reason' in aim ? aim.reason : undefined;
  const body: SkillUseBody = { action: 'useSkill', skillId: id, ...(!reason && (aim as Aim)) };
  return {
    ...skill,
    id,
    skillId: id,
    seconds,
    usable: !reason,
    reason,
    body,
    channelMs: body.objective ? skill.durationMs : skill.channelMs,
    needsGroundTarget: kind === 'ground',
  };
}

function whyHeld({ dead, paymentHold }: SelfState, skill: SkillRecord, seconds: number): string | undefined {
  if (seconds) return `พร้อมอีก ${seconds} วินาที`;
  if (skill.unlocked === false) return 'ความชำนาญยังไม่ถึงระดับปลดล็อก';
  if (skill.usable === false) return skill.reason || 'ยังใช้สกิลนี้ไม่ได้';
  if (dead) return 'ตัวละครเสียชีวิต';
  return paymentHold ? 'บัญชีอยู่ระหว่างตรวจสอบ' : undefined;
}

interface Use {
  state: StateSnapshot;
  skill: SkillRecord;
  id: string;
  kind?: string;
  view: JournalView;
}

/** The target fields of the command, or the reason why there is no target. */
type Aim = Omit<SkillUseBody, 'action' | 'skillId'>;
type Aimed = Aim | { reason: string };

function takeAim(use: Use): Aimed {
  const { id, kind } = use;
  if (isSalvage(id) || isCache(id)) return chosenItems(use);
  if (kind === 'enemy') return enemyAimedAt(use);
  if (kind === 'ally') return friendAimedAt(use);
  return kind === 'item' ? itemAimedAt(use) : {};
}

function enemyAimedAt({ state: { self, enemies }, skill, id }: Use): Aimed {
  // The server tells whose attack can be interrupted.
  const wanted = (id === 'hunterInterrupt' && skill.targetId) || self.target;
  const enemy = enemies.find((one) => one.id === wanted && (one.hp ?? 0) > 0 && sameMap(one, self));
  if (!enemy) return { reason: 'เลือกศัตรูเป็นเป้าหมายก่อน' };
  return isBeyond(attackDistance(self, enemy), skill)
    ? { reason: `เป้าหมายอยู่นอกระยะ ${skill.range} ช่อง` }
    : { target: enemy.id };
}

const isBeyond = (away: number, { range }: SkillRecord): boolean => Number.isFinite(range) && away > range!;

function friendAimedAt({ state: { self }, skill, view: { allyId } }: Use): Aimed {
  const allies = listOf(self.survivorRoles?.allies);
  const find = (wanted?: string | null): SkillAlly | undefined => allies.find(({ id }) => id === wanted);
  if (allyId && !find(allyId)) return { reason: 'ผู้รับที่เลือกอยู่นอกระยะ · เลือกผู้รับใหม่' };
  const friend = find(allyId) ?? find(self.target) ?? find(skill.targetId) ?? mostHurt(allies) ?? find(self.id);
  if (!friend) return { reason: 'ไม่มีผู้รับสกิลอยู่ใกล้ตัว' };
  const elsewhere = friend.mapId && !sameMap(friend, self);
  const far = Number.isFinite(friend.x) && isBeyond(distance(friend, self), skill);
  return elsewhere || far ? { reason: 'ผู้รับสกิลอยู่นอกระยะ' } : { target: friend.id };
}

function itemAimedAt({ state: { self }, view: { quickItemId } }: Use): Aimed {
  const unit = self.inventory.find(({ id }) => id === quickItemId);
  return unit ? { itemId: unit.id } : { reason: 'เลือกอุปกรณ์ในตั้งค่าสกิลก่อน' };
}

/** For skills that use up items: the items to use. At a search point of a radio mission salvaging needs none. */
function chosenItems({ state: { self }, skill, id, view }: Use): Aimed {
  const wanted = isSalvage(id) ? view.salvageItemIds : view.cacheItemIds;
  const itemIds = wanted.filter((chosen) => self.inventory.some((unit) => unit.id === chosen));
  const limit = itemLimit(skill);
  const search = isSalvage(id) ? searchPoint(self) : undefined;
  if (!itemIds.length) return search ? { objective: search.id } : { reason: `เลือกของที่ต้องการใช้ในตั้งค่าสกิล 1–${limit} ชิ้น` };
  if (itemIds.length > limit) return { reason: `เลือกของได้ไม่เกิน ${limit} ชิ้น` };
  const { materialType } = view;
  const allowed = materialsOf(skill);
  if (!isSalvage(id) || !materialType || !allowed.length) return { itemIds };
  return allowed.includes(materialType)
    ? { itemIds, materialType }
    : { reason: 'เลือกวัสดุ Common ที่สายสำรวจและของที่เลือกใช้ได้' };
}

/** Materials that a skill accepts; the server sends types or records. */
export const materialsOf = ({ allowedMaterials }: SkillRecord): string[] =>
  listOf(allowedMaterials as Rows<string | { type?: string; id?: string }>).map((entry) =>
    typeof entry === 'string' ? entry : (entry.type ?? entry.id ?? ''),
  );

function searchPoint(self: SelfState): RadioObjective | undefined {
  const { run, objectives } = self.radioRescue ?? {};
  if (run?.phase !== 'salvage') return undefined;
  const isSearch = ({ kind }: RadioObjective): boolean => (run.stage ? kind === 'collect' : !kind || kind === 'supply');
  return listOf(objectives).find(
    (point) =>
      point.id !== STATION &&
      isSearch(point) &&
      point.active !== false &&
      point.usable !== false &&
      point.remaining !== 0 &&
      sameMap(point, self) &&
      distance(point, self) <= RULES.interactionRange,
  );
}

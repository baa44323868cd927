import { RADIO_STATION } from '../../../../shared/careers/radio-rescue.ts';
import { attackDistance } from '../../../../shared/combat/combat-reach.ts';
import { fatigueDebuff } from '../../../../shared/body/fatigue.ts';
import { RULES } from '../../../../shared/items/rules.ts';
import type { EnemyActor } from '../../../../shared/types/actors.ts';
import type { RoleRow, SkillAlly } from '../../../../shared/types/careers.ts';
import type { RadioObjective } from '../../../../shared/types/radio.ts';
import type { SelfState } from '../../../../shared/types/self.ts';
import type { StateSnapshot } from '../../../../shared/types/snapshot.ts';
import { distance, isSafePosition, sameMap } from '../../../../shared/world/world.ts';
import { flag, type Markup, markup, NOTHING } from '../../../kit/drawing/markup.ts';
import { figure } from '../../../language/numbers.ts';
import { button, clock, empty, listOf, note, number, remaining, title } from '../journal/journal-markup.ts';
import type { JournalView } from '../journal/journal-view.ts';
import { survivorArt } from './survivor-art.ts';

/** The one ability that a role has on servers without skill builds. */

const HUNGRY = 20;
const TIRED = 70;
const INTERRUPT_RANGE = 2.2;
export const STATION = RADIO_STATION.id;

export const selectedRole = ({ survivorRoles }: SelfState): RoleRow | undefined =>
  listOf(survivorRoles?.available).find(({ id }) => id === survivorRoles!.selected);

export interface SurvivorHud {
  visible: boolean;
  role: string;
  ability: string;
  /** Seconds until the ability is ready, and seconds left for a counterattack after dodging. */
  wait: number;
  openingSeconds: number;
  warning: string;
  disabled: boolean;
}

export function survivorHudView(state: StateSnapshot | undefined, now = state?.time): SurvivorHud {
  const self = state?.self;
  const role = self && selectedRole(self);
  const wait = remaining(self?.survivorRoles?.readyAt, now);
  const { dead, paymentHold, introPending } = self ?? {};
  return {
    visible: !!self,
    role: role?.name ?? 'บิลด์ผู้รอดชีวิต',
    ability: role?.label || role?.ability || 'เปิดเลือกบิลด์',
    wait,
    openingSeconds: remaining(self?.combatTactics?.opening?.until, now),
    warning: self ? warningOf(self) : '',
    disabled: !self?.survivorRoles || !!(dead || paymentHold || introPending) || wait > 0,
  };
}

function warningOf({ hunger = 100, fatigue = 0 }: SelfState): string {
  const debuff = fatigueDebuff(fatigue);
  if (hunger <= 0) return 'หิวโซ · กินอาหารเพื่อฟื้นพลัง';
  if (debuff) return `${debuff.name} · พักก่อนออกล่า`;
  if (hunger <= HUNGRY) return 'อาหารใกล้หมด · เตรียมเสบียง';
  return fatigue >= TIRED ? 'ใกล้เหนื่อยมาก · หาจุดพัก' : '';
}

export interface AbilityCommand {
  type: 'survivorRole';
  body: { action: 'use'; target?: string; objective?: string };
}

type Aim = Pick<JournalView, 'allyId' | 'objectiveId'>;

/** The command for the ability, if it can be used now. */
export function survivorAbilityCommand(state: StateSnapshot | undefined, aim: Aim): AbilityCommand | undefined {
  const self = state?.self;
  const roles = self?.survivorRoles;
  if (!state || !self || !roles) return undefined;
  const busy = self.vehicle?.active || self.training || self.resting || self.pendingConsumable;
  if (self.dead || self.paymentHold || busy || remaining(roles.readyAt, state.time)) return undefined;
  if (roles.selected !== 'medic' && (isSafePosition(self) || self.warpProtected)) return undefined;
  const found = AIMS[roles.selected]?.(state, aim);
  return found && { type: 'survivorRole', body: { action: 'use', ...found } };
}

const carries = ({ inventory }: SelfState, type: string): boolean =>
  inventory.some((unit) => unit.type === type && !unit.locked);

/** The target fields for each role's ability, or nothing if there is no target yet. */
const AIMS: Readonly<
  Record<string, (state: StateSnapshot, aim: Aim) => { target?: string; objective?: string } | undefined>
> = {
  hunter(state) {
    const { self, enemies } = state;
    const enemy = enemies.find(({ id, hp = 0 }) => id === self.target && hp > 0);
    const reach = Math.min(INTERRUPT_RANGE, self.attackRange ?? RULES.attackRange);
    const near = enemy && !isBoss(enemy) && sameMap(enemy, self) && attackDistance(self, enemy) <= reach;
    return near && !self.ammoType && windsUp(enemy, state.time) ? { target: enemy.id } : undefined;
  },
  medic({ self }, { allyId }) {
    const ally = recipient(listOf(self.survivorRoles!.allies), allyId);
    return ally && isHurt(ally) && carries(self, 'bandage') ? { target: ally.id } : undefined;
  },
  scavenger({ self }, { objectiveId }) {
    const { run, objectives } = self.radioRescue ?? {};
    const points = listOf(objectives).filter(({ id }) => id !== STATION);
    const inReach = (point: RadioObjective): boolean =>
      point.remaining !== 0 && sameMap(point, self) && distance(point, self) <= RULES.interactionRange;
    const point = points.find(({ id }) => id === objectiveId) ?? points.find(inReach);
    const searching = run?.phase === 'salvage' && !run.work;
    return searching && point && inReach(point) ? { objective: point.id } : undefined;
  },
  engineer: ({ self }) => (carries(self, 'scrap') ? {} : undefined),
  runner: () => ({}),
};

const isBoss = ({ kind, bossId, dungeonBoss, miniBoss }: EnemyActor): boolean =>
  kind === 'boss' || !!(bossId || dungeonBoss || miniBoss);

const windsUp = ({ action }: EnemyActor, now: number): boolean =>
  action?.type === 'attack' && !action.resolved && Number.isFinite(action.strikeAt) && action.strikeAt! > now;

const isHurt = ({ hp, maxHp }: SkillAlly): boolean => hp < maxHp;

export const mostHurt = (allies: readonly SkillAlly[]): SkillAlly | undefined =>
  allies.filter(isHurt).reduce<SkillAlly | undefined>((worst, ally) => {
    return worst && worst.hp / worst.maxHp <= ally.hp / ally.maxHp ? worst : ally;
  }, undefined);

const recipient = (allies: readonly SkillAlly[], chosen: string): SkillAlly | undefined =>
  allies.find(({ id }) => id === chosen) ?? mostHurt(allies);

const NEEDS: Readonly<Record<string, string>> = {
  hunter: 'เลือกซอมบี้ทั่วไป เข้าใกล้ แล้วขัดตอนเป้าหมายง้าง',
  medic: 'ต้องมีผ้าพันแผล และผู้รับการรักษาที่เลือดขาดในระยะ',
  engineer: 'ต้องมีเศษวัสดุที่ไม่ล็อก 1 ชิ้น',
  scavenger: 'เข้าร่วมวิทยุกู้ภัย แล้วเข้าใกล้จุดค้นหา',
};

export function abilityMarkup(state: StateSnapshot, view: JournalView): Markup {
  const { self } = state;
  const role = selectedRole(self);
  if (!role) return empty('กำลังรับข้อมูลบิลด์จากเซิร์ฟเวอร์');
  const name = role.label || role.ability;
  const wait = remaining(self.survivorRoles!.readyAt, state.time);
  const ready = !!survivorAbilityCommand(state, view);
  const reason = (): string => {
    if (wait) return `พร้อมอีก ${clock(wait)}`;
    if (ready) return 'พร้อมใช้งาน';
    if (role.id !== 'medic' && isSafePosition(self)) return 'ความสามารถนี้ใช้ในพื้นที่ต่อสู้';
    return NEEDS[role.id] ?? 'พร้อมใช้งาน';
  };
  return markup`
    <article class="su-ability card">
      ${survivorArt('roles', role.id)}
      <div><small class="eyebrow">ความสามารถที่เลือก</small><h3>${name}</h3><p>${role.description}</p></div>
      ${targetField(self, role.id, view)}
      ${button('ability', wait ? `รอ ${clock(wait)}` : `ใช้ ${name}`, { primary: true, disabled: !ready })}
      <p class="muted" data-ability-state>${reason()}</p>
    </article>`;
}

function targetField(
  { survivorRoles, radioRescue }: SelfState,
  role: string,
  { allyId, objectiveId }: JournalView,
): Markup {
  if (role === 'medic')
    return markup`<label class="field">ผู้รับการรักษา<select data-up-field="allyId">
      <option value="">เลือกคนที่เลือดขาดมากที่สุด</option>
      ${listOf(survivorRoles!.allies).map(
        ({ id, name, hp, maxHp }) =>
          markup`<option value="${id}" data-i18n-name="${name}"${flag('selected', id === allyId)}>${name} · HP ${number(hp)}/${number(maxHp)}</option>`,
      )}</select></label>`;
  if (role === 'scavenger')
    return markup`<label class="field">จุดค้นหา<select data-up-field="objectiveId">
      <option value="">จุดใกล้ตัว</option>
      ${listOf(radioRescue?.objectives)
        .filter(({ id }) => id !== STATION)
        .map(
          ({ id, name, remaining: left }) =>
            markup`<option value="${id}"${flag('selected', id === objectiveId)}>${name}${left === 0 && ' · ค้นครบแล้ว'}</option>`,
        )}</select></label>`;
  return NOTHING;
}

export function plainRolesMarkup(state: StateSnapshot, view: JournalView): Markup {
  const { self } = state;
  const { weapon } = self.combatTactics ?? {};
  return markup`
    ${title('จัดบิลด์ แล้วออกไปด้วยกัน', 'ความสามารถหาได้จากการเล่น · เปลี่ยนบิลด์ในพื้นที่ปลอดภัย')}
    ${abilityMarkup(state, view)}
    <div class="su-role-grid">${listOf(self.survivorRoles?.available).map((role) => roleCard(self, role))}</div>
    ${weapon && markup`<article class="card"><h3>หน้าที่อาวุธที่ถือ</h3><strong>${weapon.name}</strong><p>${weapon.description}</p></article>`}
    ${note('การเดินหลบให้ศัตรูตีพลาด เปิดจังหวะสวนได้ · สายช่วยได้รับเครดิตในกิจกรรมจากงานที่ทำจริง')}`;
}

function roleCard(self: SelfState, role: RoleRow): Markup {
  const { id, name, label, ability, description, setPieces, synergy, cooldownMs } = role;
  const selected = id === self.survivorRoles!.selected;
  const held = selected || !!self.dead || !!self.paymentHold || !isSafePosition(self);
  const bonus = `${number(setPieces)} ชิ้นที่เข้ากัน${synergy ? ' · ได้โบนัสชุด' : ''}`;
  return markup`
    <article class="su-role card${selected && ' selected'}">
      ${survivorArt('roles', id)}<h4>${name}</h4><strong>${label || ability}</strong><p>${description}</p>
      ${note(`${bonus} · คูลดาวน์ ${figure(cooldownMs / 1000)} วินาที`)}
      ${button('selectRole', selected ? 'กำลังใช้' : 'เลือกบิลด์นี้', { disabled: held, data: { role: id } })}
    </article>`;
}

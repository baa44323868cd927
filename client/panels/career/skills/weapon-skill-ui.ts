/*
 * Works out from a snapshot whether the skill of the weapon in hand can be used, and draws its
 * button for the skill bar. The state merges the skill table with what the snapshot says, and from
 * it come a status for styling and a label for tooltip and screen reader. The refusal text steers
 * both: without a reason the skill is usable, and the wording of a reason tells a shortage from
 * other refusals. Nothing is stored here, so a countdown moves on when a later snapshot is drawn.
 */
import { attackDistance } from '../../../../shared/combat/combat-reach.ts';
import { figure } from '../../../language/numbers.ts';
import { WEAPON_SKILLS } from '../../../../shared/combat/weapon-skills.ts';
import { ITEMS } from '../../../../shared/items/rules.ts';
import { own } from '../../../../shared/kit/own.ts';
import type { TechniqueCost, TechniqueRecord } from '../../../../shared/types/careers.ts';
import type { StateSnapshot } from '../../../../shared/types/snapshot.ts';
import { sameMap } from '../../../../shared/world/world.ts';
import { flag, type Markup, markup, NOTHING } from '../../../kit/drawing/markup.ts';
import { DEFAULT_SHORTCUTS, shortcutLabel, type Shortcuts } from '../../../core/game-shortcuts.ts';
import { wholeSeconds } from '../../../core/server-clock.ts';

/** The skill of the weapon in hand: whether it can be used now, why not, and its button. */

export interface WeaponSkillState extends TechniqueRecord {
  name: string;
  weaponName: string;
  cost: TechniqueCost;
  windupMs: number;
  seconds: number;
  usable: boolean;
  /** The fields of the command that uses it. */
  body: { action: 'use'; skillId: string; targetId?: string };
}

export const weaponArtSource = (id: unknown): string | undefined =>
  own(WEAPON_SKILLS, id) && `/assets/weapon-techniques-v1/${id as string}.png`;

/**
 * Gives undefined when there is no skill or its id is not in `WEAPON_SKILLS`; the button is then
 * not drawn at all.
 */
export function weaponSkillState({ self, enemies, time }: StateSnapshot): WeaponSkillState | undefined {
  const { skill, weapon } = self.weaponSkills ?? {};
  const known = own(WEAPON_SKILLS, skill?.id);
  if (!skill || !known) return undefined;
  const seconds = wholeSeconds((skill.readyAt ?? 0) - time);
  const reason = reasonOf(skill, seconds);
  const aim = skill.targetId ?? self.target;
  // The aim counts while that enemy has health, shares the player's map and is within reach. A
  // missing `hp` is read as 0 and rules the enemy out, while a missing or infinite `range` skips
  // the distance test. With a range of 3, an enemy at distance 4 is passed over and the command
  // carries no `targetId`.
  const target = enemies.find(
    (enemy) =>
      enemy.id === aim &&
      (enemy.hp ?? 0) > 0 &&
      sameMap(enemy, self) &&
      (!Number.isFinite(skill.range) || attackDistance(self, enemy) <= skill.range!),
  );
  // Later entries win: the snapshot over the table, and the derived fields over both. `cost` is
  // named again because an explicit undefined in the snapshot would otherwise wipe out the table's
  // cost.
  return {
    ...known,
    ...skill,
    cost: skill.cost ?? known.cost,
    weaponName: weapon?.name ?? known.profileName,
    seconds,
    reason,
    usable: !reason,
    body: { action: 'use', skillId: skill.id, ...(target && { targetId: target.id }) },
  };
}

/**
 * The order decides which refusal is told: the cooldown hides a missing level, and both hide the
 * general reason. `usable` must be exactly true, so a missing flag refuses as well.
 */
function reasonOf({ unlocked, usable, reason }: TechniqueRecord, seconds: number): string | undefined {
  if (seconds) return `พร้อมอีก ${seconds} วินาที`;
  if (unlocked === false) return reason || 'ระดับต่อสู้ยังไม่ถึง';
  return usable === true ? undefined : reason || 'ยังใช้วิชาอาวุธไม่ได้';
}

type Status = 'cooldown' | 'locked' | 'ready' | 'resource' | 'blocked';

/** Matches refusals because of something that has run out. */
const SHORTAGE = /สมาธิ|ขาด|เหนื่อย|กระสุน/;

/**
 * This reads the derived `usable`, not the snapshot's. The last step goes by the words of the
 * refusal, so rewording one can move it between 'resource' and 'blocked'.
 */
function statusOf({ seconds, unlocked, usable, reason = '' }: WeaponSkillState): Status {
  if (seconds) return 'cooldown';
  if (unlocked === false) return 'locked';
  if (usable) return 'ready';
  return SHORTAGE.test(reason) ? 'resource' : 'blocked';
}

function labelOf({ name, weaponName, cost, reason }: WeaponSkillState, key: string): string {
  const ammo = cost.ammoType && `${own(ITEMS, cost.ammoType)?.name ?? 'กระสุน'} ${figure(cost.ammoCount)} ชิ้น`;
  return [
    `วิชาอาวุธ: ${name}`,
    weaponName,
    `ปุ่ม ${key}`,
    `สมาธิ ${figure(cost.focus)}`,
    `เหนื่อย +${figure(cost.fatigue)}`,
    ammo,
    reason ?? 'พร้อมใช้',
  ]
    .filter(Boolean)
    .join(' · ');
}

/** Its button in the skill bar, which stays clickable when unusable, so that the bar can tell why. */
export function weaponSkillMarkup(state: StateSnapshot, bindings?: Partial<Shortcuts>): Markup {
  const skill = weaponSkillState(state);
  if (!skill) return NOTHING;
  const key = shortcutLabel(bindings?.weaponSkill ?? DEFAULT_SHORTCUTS.weaponSkill);
  const status = statusOf(skill);
  const label = labelOf(skill, key);
  return markup`<button type="button" id="survivor-weapon-skill" class="su-quick-skill su-icon-skill su-weapon-icon"
    data-up-action="useWeaponSkill" data-state="${status}"${flag('aria-disabled="true"', !skill.usable)}
    aria-label="${label}" title="${label}"><span class="su-skill-icon"><img class="su-generated-art su-weapon-art"
    src="${weaponArtSource(skill.id)}" alt="${skill.name}" draggable="false" /></span>${
      status === 'cooldown' && markup`<b class="su-skill-cooldown">${skill.seconds}</b>`
    }${
      (status === 'blocked' || status === 'locked' || status === 'resource') &&
      markup`<span class="su-skill-state-mark" aria-hidden="true">!</span>`
    }<kbd class="shortcut-hint">${key}</kbd></button>`;
}

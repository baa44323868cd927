/*
 * Draws what a player needs while using skills: the quick bar with its focus meter, the choice of
 * recipients and items, running effects and survey finds, and the confirmation before items are
 * given up. The bar, the settings and the live line take slot state from roleSkillState, so they
 * judge a slot alike. The cost and modifier chips at the end also serve the career editor, where
 * the values may come from an unsaved draft. The functions return markup and leave the snapshot
 * unchanged.
 */
import { ROLE_SKILLS } from '../../../../shared/careers/survivor-builds.ts';
import { salvageEligible } from '../../../../shared/crafting/salvage.ts';
import { mayHandOver, maySpend } from '../../../../shared/items/parting.ts';
import { enhancementLevel, itemRarity, RARITIES } from '../../../../shared/items/item-progression.ts';
import { ITEMS } from '../../../../shared/items/rules.ts';
import { own } from '../../../../shared/kit/own.ts';
import type { SkillAlly, SkillEffect, SurveyRow } from '../../../../shared/types/careers.ts';
import type { ItemUnit } from '../../../../shared/types/item.ts';
import type { SelfState } from '../../../../shared/types/self.ts';
import type { StateSnapshot } from '../../../../shared/types/snapshot.ts';
import { DEFAULT_SHORTCUTS, shortcutLabel, type Shortcuts } from '../../../core/game-shortcuts.ts';
import { weaponSkillMarkup } from './weapon-skill-ui.ts';
import { itemIcon } from '../../../icons/item-icons.ts';
import { flag, type Markup, markup, NOTHING } from '../../../kit/drawing/markup.ts';
import { figure } from '../../../language/numbers.ts';
import { hasSkillSlots } from '../../common/has-skill-slots.ts';
import { button, itemName, listOf, nativeIcon, note, remaining } from '../journal/journal-markup.ts';
import type { JournalView } from '../journal/journal-view.ts';
import {
  isCache,
  isSalvage,
  itemLimit,
  materialsOf,
  roleSkillState,
  secondsLeft,
  skillOf,
  SLOTS,
  type SkillRecord,
  type SkillSlotState,
} from './skill-slots.ts';
import { survivorArt } from './survivor-art.ts';

/** The skills in use: the HUD's bar, the settings of their targets, and current effects. */

const FULL_FOCUS = 100;
/**
 * Matched against the reason shown to the player, by the Thai words for focus, lacking and tired.
 * The wording is therefore part of the logic: a shortage phrased without them is drawn as blocked.
 */
const SHORTAGE = /สมาธิ|ขาด|เหนื่อย/;

/**
 * A focusCost on the skill wins even when it is 0; the cost table is consulted only if it is
 * absent.
 */
const focusCost = ({ focusCost: focus, cost }: SkillRecord): number => focus ?? cost?.focus ?? 0;

// The bar

export function deepRoleQuickbarMarkup(state: StateSnapshot, view: JournalView, bindings?: Partial<Shortcuts>): Markup {
  const { self } = state;
  // This check must come first: the lines below, and focusMeter, read survivorRoles with a
  // non-null assertion.
  if (!hasSkillSlots(self)) return NOTHING;
  const { survey, pendingSupplies } = self.survivorRoles!;
  // Rendered before the row because its text decides whether the row is laid out for four buttons
  // or three.
  const technique = weaponSkillMarkup(state, bindings);
  return markup`
    <div class="su-bar-head">
      ${focusMeter(self, listOf(survey).length)}<div class="su-hud-tools" data-survivor-hud-tools></div>
    </div>
    <div class="su-skill-row${!!technique.text && ' four'}">
      ${SLOTS.map((slot) => skillButton(roleSkillState(state, slot, view), slot, bindings))}${technique}</div>
    ${recoverButton(pendingSupplies?.count, `รับของฝากคืน ${figure(pendingSupplies?.count)} ชิ้น`)}
    <p class="su-bar-feedback" role="status" data-role-feedback></p>`;
}

/**
 * An absent count becomes 0 and hides the button. The label is built by the caller beforehand,
 * even when it is not used.
 */
const recoverButton = (count = 0, label: string): Markup =>
  count > 0 ? button('recoverRoleSupplies', label) : NOTHING;

function focusMeter({ survivorRoles }: SelfState, finds: number): Markup {
  const { value, max } = survivorRoles!.focus ?? {};
  // A missing, infinite or non-positive maximum becomes 100, which also keeps the width below from
  // dividing by zero.
  const most = Number.isFinite(max) && max! > 0 ? max! : FULL_FOCUS;
  // Limited to the range of the bar: 130 of 100 is drawn as 100, a negative value or one that is
  // not a number as 0.
  const left = Number.isFinite(value) ? Math.min(most, Math.max(0, value!)) : 0;
  const text = `${figure(left)}/${figure(most)}`;
  // The width is a share with one decimal, so 45 of 120 gives 37.5%. The number of survey finds is
  // added to the tooltip when there are any.
  return markup`
    <div class="su-focus" role="progressbar" aria-label="สมาธิ" aria-valuemin="0" aria-valuemax="${most}"
      aria-valuenow="${left}" aria-valuetext="${text}" title="สมาธิคงเหลือ${finds > 0 && ` · พบ ${figure(finds)} จุด`}">
      <span style="width: ${((left / most) * 100).toFixed(1)}%"></span><b>${text}</b></div>`;
}

/**
 * The order of the tests sets the priority: a running cooldown hides every other state. A slot
 * counts as locked only on an explicit false, so an undefined value goes on to the later tests.
 */
function statusOf({ seconds, unlocked, usable, reason = '' }: SkillSlotState): string {
  if (seconds) return 'cooldown';
  if (unlocked === false) return 'locked';
  if (usable) return 'ready';
  return SHORTAGE.test(reason) ? 'resource' : 'blocked';
}

/** A skill button; it stays clickable when unusable, and the bar then shows the reason. */
function skillButton(skill: SkillSlotState, slot: number, bindings: Partial<Shortcuts> = {}): Markup {
  // The slot must be 0, 1 or 2, as the assertion hides the undefined that another index would
  // give.
  const action = (['skill1', 'skill2', 'skill3'] as const)[slot]!;
  // A binding of the player's own wins; an action without one uses the default key, so partial
  // bindings are enough.
  const key = shortcutLabel(bindings[action] ?? DEFAULT_SHORTCUTS[action]);
  const status = statusOf(skill);
  const name = skill.name || skill.label || 'ยังไม่เลือก';
  const label = `${name} · ปุ่ม ${key} · สมาธิ ${figure(focusCost(skill))} · ${skill.reason ?? 'พร้อมใช้'}`;
  // Uses aria-disabled in place of disabled, which would swallow the click. A cooldown shows its
  // seconds, the blocked, locked and resource states an exclamation mark, and ready nothing. The
  // mark is hidden from screen readers because the label already contains the reason.
  return markup`<button type="button" id="survivor-skill-${slot}" class="su-quick-skill su-icon-skill"
    data-up-action="useSkillSlot" data-slot="${slot}" data-state="${status}"${flag('aria-disabled="true"', !skill.usable)}
    aria-label="${label}" title="${label}"><span class="su-skill-icon">${survivorArt('skills', skill.id)}</span>${
      status === 'cooldown' && markup`<b class="su-skill-cooldown">${skill.seconds}</b>`
    }${
      ['blocked', 'locked', 'resource'].includes(status) &&
      markup`<span class="su-skill-state-mark" aria-hidden="true">!</span>`
    }<kbd class="shortcut-hint">${key}</kbd></button>`;
}

// Targets

const CACHED = ['food', 'bandage', 'serum1', 'serum2'];

/**
 * A rarity that is not in the table gives an empty name, and the enhancement level beside it is
 * still shown.
 */
const gradeName = (unit: ItemUnit): string => own(RARITIES, itemRarity(unit, own(ITEMS, unit.type)))?.name ?? '';

export function roleSkillSettingsMarkup(state: StateSnapshot, view: JournalView): Markup {
  const { self } = state;
  if (!hasSkillSlots(self)) return NOTHING;
  // All slots are resolved once, then searched for the three kinds of skill that need a choice.
  // For salvage and cache the first matching slot supplies the limits and allowed types.
  const slots = SLOTS.map((slot) => roleSkillState(state, slot, view));
  const ally = slots.some(({ targetKind, target }) => (targetKind ?? target) === 'ally');
  const salvage = slots.find(({ id }) => isSalvage(id));
  const cache = slots.find(({ id }) => isCache(id));
  // With none of these skills equipped a note explains that there is nothing to set, so the panel
  // is not blank.
  if (!ally && !salvage && !cache) return note('สกิลที่ใส่อยู่ใช้เป้าหมายที่เลือกหรือจุดบนพื้น ไม่ต้องตั้งค่าผู้รับเพิ่มเติม');
  return markup`${ally && allyField(self, view)}${salvage && salvageFields(self, salvage, view)}${
    cache && cacheField(self, cache, view)
  }`;
}

function allyField(self: SelfState, { allyId }: JournalView): Markup {
  const allies = listOf(self.survivorRoles!.allies);
  // True when the chosen recipient has left the list. An extra selected option then keeps the
  // choice visible; without it the select would fall back to showing the automatic one.
  const gone = allyId && !allies.some(({ id }) => id === allyId);
  // The player's own entry is tested first, so it is marked as self even if it is also flagged as
  // a group member.
  const who = ({ id, groupMember }: SkillAlly): string => {
    if (id === self.id) return ' (ตัวเอง)';
    return groupMember ? ' (กลุ่ม)' : '';
  };
  return markup`
    <label class="field">ผู้รับสกิล<select data-up-field="allyId">
      <option value="">เลือกผู้บาดเจ็บใกล้ตัวอัตโนมัติ</option>
      ${gone && markup`<option value="${allyId}" selected>ผู้รับที่เลือกอยู่นอกระยะ</option>`}
      ${allies.map(
        (ally) =>
          markup`<option value="${ally.id}" data-i18n-name="${ally.name}"${flag('selected', ally.id === allyId)}>${ally.name}${who(ally)} · ${figure(ally.hp)}/${figure(ally.maxHp)} HP</option>`,
      )}</select></label>`;
}

/**
 * The field name serves twice: as the attribute that identifies the select and as the key of the
 * view's list of chosen ids. The limit is part of the label; a multiple select does not cap the
 * number of choices itself.
 */
const itemField = (
  label: string,
  field: 'salvageItemIds' | 'cacheItemIds',
  units: ItemUnit[],
  view: JournalView,
): Markup => markup`
  <label class="field">${label}<select multiple size="3" data-up-field="${field}">
    ${units.map(
      (unit) =>
        markup`<option value="${unit.id}"${flag('selected', view[field].includes(unit.id))}>${itemName(unit.type)} · ${gradeName(unit)} +${enhancementLevel(unit)}</option>`,
    )}</select></label>`;

function salvageFields(self: SelfState, skill: SkillSlotState, view: JournalView): Markup {
  // Locked units are left out before the eligibility check, so they cannot be picked from this
  // list.
  const gear = self.inventory.filter((unit) => !unit.locked && salvageEligible(self, unit));
  // The choice of material appears when the skill has allowedMaterials; its first option leaves
  // the result to chance, according to the original item.
  return markup`
    ${itemField(`อุปกรณ์ที่จะแยก · 1–${itemLimit(skill)} ชิ้น`, 'salvageItemIds', gear, view)}
    ${
      skill.allowedMaterials &&
      markup`<label class="field">วัสดุ Common ที่ต้องการ<select data-up-field="materialType">
        <option value="">สุ่มตามอุปกรณ์เดิม</option>
        ${materialsOf(skill).map(
          (type) =>
            markup`<option value="${type}"${flag('selected', type === view.materialType)}>${itemName(type)}</option>`,
        )}</select></label>`
    }
    ${note('ตรวจชื่อ เกรด และตีบวกก่อนแยก · หากไม่ได้เลือกของและอยู่ที่จุดงานวิทยุ จะใช้ค้นอะไหล่ใกล้ตัว')}`;
}

function cacheField(self: SelfState, skill: SkillSlotState, view: JournalView): Markup {
  // Types given by the skill replace the default list and do not extend it.
  const types = skill.itemTypes ?? CACHED;
  // A unit must be of an accepted type and also be one the player may hand over.
  const supplies = self.inventory.filter((unit) => types.includes(unit.type) && mayHandOver(self, unit));
  return itemField(`เสบียงที่จะฝาก · 1–${itemLimit(skill)} ชิ้น`, 'cacheItemIds', supplies, view);
}

// Current effects

/** Most effects are called like their skills. */
const EFFECTS: Readonly<Record<string, string>> = {
  ...Object.fromEntries(Object.values(ROLE_SKILLS).map(({ effect, name }) => [effect, name])),
  precision: 'เตรียมโจมตีแม่นยำ',
  feintCounter: 'จังหวะสวนหลังลวง',
  feint: 'ลวงการไล่',
  interruptCleaveWindow: 'จังหวะกวาดหลังขัดท่า',
  markedFinisherCharge: 'จังหวะปิดเป้าหมายที่ทำเครื่องหมาย',
  braceAllyGuard: 'แนวป้องกันจากเพื่อน',
  criticalHealHot: 'ฟื้นฟูหลังรักษาฉุกเฉิน',
  cleanseDotImmunity: 'ต้านสถานะต่อเนื่อง',
  fieldBuffNextDevice: 'ยืดอายุเครื่องมือถัดไป',
  dashAvoidRefund: 'จังหวะคืนแรงหลังพุ่งหลบ',
  dodgePrecisionHit: 'โจมตีแม่นยำหลังหลบจริง',
};

/**
 * Entries may come from either of two lists and may be identified by name or by type, so all
 * fields are optional.
 */
type ShownEffect = Partial<SkillEffect> & { type?: string };

export function roleLiveMarkup({ self, time }: StateSnapshot): Markup {
  const { effects, statusEffects, survey, pendingSupplies } = self.survivorRoles ?? {};
  // The older of two sources is not merged in: statusEffects is used when effects is absent, and
  // an empty effects list still wins.
  const running = listOf<ShownEffect>(effects ?? statusEffects);
  const found = listOf(survey);
  const waiting = pendingSupplies?.count ?? 0;
  // Each card is left out when it has nothing to show, so the result can be entirely blank.
  return markup`${
    running.length > 0 &&
    markup`<section class="card"><h4>สถานะสกิลที่กำลังทำงาน</h4>${running.map((effect) => effectLine(effect, time))}</section>`
  }${
    found.length > 0 &&
    markup`<section class="card"><h4>ผลสำรวจพื้นที่จริง · ${figure(found.length)} จุด</h4>${found.map((row) => findLine(row, self))}</section>`
  }${
    waiting > 0 &&
    markup`<section class="card"><h4>เสบียงรอรับคืน ${figure(waiting)} ชิ้น</h4>
      <p>ไอเท็มที่ฝากไว้ยังเป็นของเดิม · กลับเขตปลอดภัยเพื่อรับคืน</p>${recoverButton(waiting, 'รับของฝากคืน')}</section>`
  }`;
}

/**
 * The effect's own remaining amount is renamed because the imported remaining function is needed
 * for the time.
 */
function effectLine({ name, type, until, charges, remaining: left = 0 }: ShownEffect, now: number): Markup {
  // Charges are shown whenever they are a number, so 0 left is still reported, while a remaining
  // amount of 0 is omitted. Unused parts are false and are filtered out before joining.
  const more = [
    `เหลือ ${remaining(until, now)}s`,
    typeof charges === 'number' && `ใช้ได้อีก ${figure(charges)} ครั้ง`,
    left > 0 && `ปริมาณเหลือ ${figure(left)}`,
  ];
  // Looked up by name, or by type if there is no name. An effect unknown to the table gets a
  // general label and not its raw key.
  return markup`<p><strong>${own(EFFECTS, name ?? type) ?? 'สถานะจากสกิล'}</strong> <span>${more.filter(Boolean).join(' · ')}</span></p>`;
}

function findLine({ id, name, kind, hp, maxHp, count, x, y }: SurveyRow, { mapId, channel = 1 }: SelfState): Markup {
  // Enemies show HP and can be made the target; any other kind is presented as loot with an item
  // count.
  const enemy = kind === 'enemy';
  const what = enemy ? `HP ${figure(hp)} / ${figure(maxHp)}` : `สัมภาระ ${figure(count)} ชิ้น`;
  // The find supplies just its coordinates, so map and channel are those the player is in now,
  // with channel 1 as the default.
  return markup`
    <div class="su-find"><strong>${name}</strong> <span>${what} · ${figure(x)}, ${figure(y)}</span>
      ${enemy && button('targetSurvey', 'เลือกเป้าหมาย', { data: { target: id } })}
      ${button('navigate', 'ไปตำแหน่ง', { data: { map: mapId, channel, x, y } })}</div>`;
}

/** The current state of the selected skill in the active build. */
export function selectedSkillLiveMarkup(state: StateSnapshot, skillId: string, view: JournalView): Markup {
  const { self } = state;
  const skill = skillOf(self, skillId);
  // No live skill is found if the inspected one does not belong to the active career, for example
  // during a preview.
  if (!skill) return note('เลือกและบันทึกอาชีพนี้เพื่อใช้สกิล');
  const seconds = secondsLeft(state, skill);
  // A skill can be available without being equipped; then no slot matches and the status says so.
  const slot = SLOTS.map((index) => roleSkillState(state, index, view)).find(({ id }) => id === skillId);
  // A cooldown is reported first, even for a skill that is not equipped. After that comes the
  // slot's own reason, and without a reason it is ready.
  const status = seconds ? `พร้อมอีก ${seconds}s` : slot ? (slot.reason ?? 'พร้อมใช้งาน') : 'ยังไม่สวมสกิลนี้';
  const focus = self.survivorRoles!.focus?.value ?? 0;
  const cost = skill.cost?.focus ?? 0;
  const short = focus < cost ? ' · สมาธิไม่พอ' : '';
  return markup`
    ${note(markup`<span>บิลด์ที่บันทึก: </span><span>${status}</span> · <span>มีสมาธิ ${figure(focus)}</span> · <span>ต้องใช้ ${figure(cost)}${short}</span>`)}
    ${itemCosts(skill).map(({ type, count }) => heldChip(self, type, count))}`;
}

function heldChip(self: SelfState, type: string, count: number): Markup {
  // Counts inventory entries the player may spend, one for each, so protected items do not make a
  // cost look affordable. With 2 of 3 found, the chip reads 2/3 and adds the shortage text.
  const held = self.inventory.filter((unit) => unit.type === type && maySpend(self, unit)).length;
  return markup`<span class="su-chip"><span>${itemName(type)}</span> ${held}/${count}${held < count && ' · ขาดของ'}</span>`;
}

// Costs and modifiers

interface ItemCost {
  type: string;
  count: number;
}

/** Items that a skill uses up, given by name or as a table of types and counts. */
function itemCosts({ cost }: SkillRecord): ItemCost[] {
  // Costs come in three shapes, all reduced to a list of types and counts: an array of rows, a
  // single itemType with itemCount, or a table of types and numbers.
  if (!cost) return [];
  // The array must be tested before the other shapes. A row may use count or quantity, in that
  // order, and one with neither costs 1.
  if (Array.isArray(cost))
    return (cost as (Partial<ItemCost> & { type: string; quantity?: number })[]).map(({ type, count, quantity }) => ({
      type,
      count: count ?? quantity ?? 1,
    }));
  // The named item ends the search, so other keys of the same cost are not read as items.
  if (cost.itemType) return [{ type: cost.itemType, count: cost.itemCount ?? 1 }];
  // The table also holds focus and fatigue, so keys are kept only if they are item types. From {
  // focus: 20, fatigue: 5, bandage: 2 }, two bandages remain. Zero and negative counts are dropped
  // as well.
  return Object.entries(cost).flatMap(([type, count]) =>
    own(ITEMS, type) && typeof count === 'number' && count > 0 ? [{ type, count }] : [],
  );
}

/**
 * Uses the values of the skill it is given, so the career editor can show the costs of a drafted
 * rank.
 */
export const costMarkup = (skill: SkillRecord): Markup => markup`
  <span class="su-chip">สมาธิ ${figure(focusCost(skill))}</span>
  <span class="su-chip">เหนื่อย +${figure(skill.cost?.fatigue)}</span>
  ${itemCosts(skill).map(
    ({ type, count }) =>
      markup`<span class="su-chip">${nativeIcon(type)}<span>${itemName(type)}</span> ×${count}</span>`,
  )}`;

/**
 * Labels by modifier key; a key without a label is shown as it is, so a new modifier stays
 * visible.
 */
const MODIFIERS: Readonly<Record<string, string>> = {
  damagePercent: 'โจมตี',
  healPercent: 'การรักษา',
  cooldownPercent: 'คูลดาวน์',
  durationPercent: 'ระยะเวลาสกิล',
  resourceCostPercent: 'สมาธิ / ความเหนื่อยสกิล',
  speedPercent: 'ความเร็ว',
  critChance: 'โอกาสคริติคอล',
  controlPercent: 'ผลควบคุมฝูง',
  zoneRadiusPercent: 'รัศมีพื้นที่สกิล',
  incomingReduction: 'ลดดาเมจที่รับ',
  carryWeight: 'รับน้ำหนัก',
  aggroPercent: 'ความสนใจศัตรู',
  executeThresholdPercent: 'เกณฑ์ HP ท่าปิดการต่อสู้',
};

/**
 * Entries that are zero or not a number make no chip, which lets callers pass tables with other
 * data in them.
 */
export const modifiersMarkup = (modifiers: Readonly<Record<string, unknown>> = {}): Markup =>
  markup`${Object.entries(modifiers).map(
    ([key, value]) => typeof value === 'number' && value !== 0 && modifierChip(key, value),
  )}`;

function modifierChip(key: string, value: number): Markup {
  // The key decides the unit. Keys containing Percent, Chance or Reduction hold fractions, so 0.15
  // becomes 15%. Carry weight is divided by 1000, so 5000 becomes 5 kg. Other values are shown
  // unscaled.
  const amount = /Percent|Chance|Reduction/.test(key)
    ? `${figure(value * 100)}%`
    : key === 'carryWeight'
      ? `${figure(value / 1000)} กก.`
      : figure(value);
  // The plus sign is added for gains; a negative number brings its own minus.
  return markup`<span class="su-chip"><span>${own(MODIFIERS, key) ?? key}</span> <b>${value > 0 && '+'}${amount}</b></span>`;
}

// Confirmation before items are used up

export interface PendingItems {
  /**
   * Decides the wording as well: a salvage skill speaks of dismantling, any other of leaving items
   * for sharing.
   */
  skillId: string;
  /**
   * Ids as chosen earlier; the inventory may have changed since.
   */
  itemIds: readonly string[];
}

export function roleItemsConfirmationMarkup({ self }: StateSnapshot, { skillId, itemIds }: PendingItems): Markup {
  const salvage = isSalvage(skillId);
  // The units are looked up afresh, so the list shows what the player holds at this moment, in
  // inventory order.
  const units = self.inventory.filter(({ id }) => itemIds.includes(id));
  // If 3 ids were chosen and 2 units are found, 2 < 3 disables the confirmation, and the player
  // must choose again. A repeated id has the same effect, since each unit is found once.
  return markup`
    <header class="su-confirm-head">
      <h2>${salvage ? 'ยืนยันแยกอุปกรณ์' : 'ยืนยันฝากของในจุดแบ่งเสบียง'}</h2>${button('close', 'ยกเลิก')}</header>
    <div class="su-content" data-up-content>
      <h3>${skillOf(self, skillId)?.name ?? skillId}</h3>
      <p>${
        salvage
          ? 'อุปกรณ์ที่เลือกจะถูกใช้เพื่อแยกเป็นวัสดุ เมื่อสำเร็จของเดิมจะไม่อยู่ในกระเป๋า'
          : 'ไอเท็มเดิมที่เลือกจะย้ายไปยังจุดแบ่งของ ผู้เล่นที่มีสิทธิ์รับสามารถรับของเหล่านี้ได้'
      }</p>
      <ul class="su-confirm-items">${units.map(
        (unit) => markup`<li>${itemIcon(unit)}<strong>${itemName(unit.type)}</strong>
          <small>${gradeName(unit)} · +${enhancementLevel(unit)}</small></li>`,
      )}</ul>
      ${note('ตรวจชื่อ เกรด และระดับตีบวกให้ครบก่อนดำเนินการ')}
      <div class="su-actions">
        ${button('confirmRoleItems', salvage ? 'ยืนยันแยกของที่เลือก' : 'ยืนยันฝากของที่เลือก', {
          primary: true,
          disabled: units.length < itemIds.length,
        })}
        ${button('close', 'กลับไปเลือกใหม่')}</div>
    </div>`;
}

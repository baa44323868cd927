/*
 * Turns a state snapshot and the player's unsaved draft into the markup of the career page.
 * deepRolesMarkup gathers both, pageOf merges them into a single Page record, and careerMarkup
 * passes that record to the directory, the profile, the chosen section and the footer. Sections
 * read drafted choices from the Page, so an edit shows up in costs, ranks and the save button
 * before it is saved. Nothing here changes state: controls carry an action name and data
 * attributes. The growth card ranks locked items by how far the player is from them.
 */
import {
  resolveBuildSkill,
  ROLE_SKILLS,
  ROLE_SPECIALIZATIONS,
  ROLE_TALENTS,
  SURVIVOR_ROLE_RULES,
  type SkillBuild,
  sumModifiers,
  RANK_GATES,
  SURVIVOR_BUILD_RULES,
  TALENT_GATES,
  type TalentTier,
} from '../../../../shared/careers/survivor-builds.ts';
import { own } from '../../../../shared/kit/own.ts';
import type { StateSnapshot } from '../../../../shared/types/snapshot.ts';
import { flag, type Markup, markup, NOTHING } from '../../../kit/drawing/markup.ts';
import { careerTrainingMarkup, practicePicks } from '../career-training.ts';
import { figure } from '../../../language/numbers.ts';
import { button, empty, listOf, note } from '../journal/journal-markup.ts';
import type { ShownView } from '../journal/journal-view.ts';
import {
  hydrateRoleBuild,
  roleConfigDraft,
  roleDraftError,
  roleRankPlan,
  skillRankCost,
  type BuildDraft,
  type Career,
  type CareerBranch,
  type CareerBuild,
  type CareerSkill,
  type CareerTalent,
  type CareerTier,
  type RankPlan,
} from './role-build.ts';
import { skillOf, type SkillRecord } from './skill-slots.ts';
import { survivorArt } from './survivor-art.ts';
import { costMarkup, modifiersMarkup } from './survivor-role-ui.ts';
import { survivorShortcutMarkup } from '../journal/survivor-shortcut-ui.ts';

/** The careers: how far each has grown, and the editor of their builds. */

const SECTIONS = {
  skills: 'สกิล',
  branches: 'แนวทาง',
  talents: 'พรสวรรค์',
  training: 'EXP / ฝึก',
  presets: 'ชุดบิลด์',
  shortcuts: 'ปุ่มลัด',
} as const;

/**
 * Derived from the tabs, so adding a key to SECTIONS fails to type-check until PAGES has a
 * renderer for it.
 */
type Section = keyof typeof SECTIONS;

/**
 * The footer shows this when the build may not be changed now and the draft itself has no error.
 */
const AT_REST = 'กลับเขตปลอดภัยและจบงานก่อนแก้บิลด์';

/**
 * Keyed by a skill's targetKind. A kind that is absent here reads as the player's own character in
 * skillDetail.
 */
const TARGETS: Readonly<Record<string, string>> = {
  ground: 'เลือกจุดบนพื้น',
  ally: 'เพื่อนใกล้ตัว',
  enemy: 'ศัตรูเป้าหมาย',
  item: 'อุปกรณ์ของคุณ',
};

/** Skills with an instant effect; their `duration` is only that of the animation. */
const MOMENTARY = new Set(['interrupt', 'pulse', 'dash', 'salvage']);
/** Skills that higher ranks make cheaper and quicker, but no stronger. */
const EVEN = new Set(['dash', 'smoke', 'barricade', 'salvage', 'survey', 'resourcecache', 'distribution']);

/**
 * The cast does not check anything at run time: a tier outside the table gives undefined, and the
 * fallback of level 1 for both keeps the headings and the unlock sorting working with real
 * numbers.
 */
const gateOf = (tier: number): { minMastery: number; minCombat: number } =>
  TALENT_GATES[tier as TalentTier] ?? { minMastery: 1, minCombat: 1 };

/** Data shared by the sections of the page. */
interface Page {
  state: StateSnapshot;
  view: ShownView;
  build: CareerBuild;
  /**
   * The career on display together with the choices made for it; comparing its config with
   * role.config tells what is unsaved.
   */
  draft: BuildDraft;
  /**
   * The same object as draft.role, which may differ from the active career when another one is
   * being previewed.
   */
  role: Career;
  /** Whether the build may be changed now. */
  can: boolean;
  /** Whether the shown role is the active one. */
  active: boolean;
  /** Whether there are unsaved changes. */
  changed: boolean;
  /**
   * The inspected skill with live and drafted values merged in; undefined when the career has no
   * skills.
   */
  skill?: CareerSkill & SkillRecord;
  /**
   * Made for the inspected skill, but the profile also reads the remaining and earned points from
   * it.
   */
  plan: RankPlan;
  pointGuide: string;
}

/**
 * Both the build and the draft must be present before a Page can be made; until then the player
 * sees a waiting message.
 */
export function deepRolesMarkup(state: StateSnapshot, view: ShownView): Markup {
  const build = hydrateRoleBuild(state);
  const draft = roleConfigDraft(state, view);
  return build && draft ? careerMarkup(pageOf(state, view, build, draft)) : empty('กำลังรับข้อมูลอาชีพ');
}

function pageOf(state: StateSnapshot, view: ShownView, build: CareerBuild, draft: BuildDraft): Page {
  const { role, config } = draft;
  const active = role.id === build.selected;
  const find = (id?: string): CareerSkill | undefined => role.skills.find((skill) => skill.id === id);
  // Tries the skill the player picked, then the one in the first drafted slot, then the career's
  // first. A pick left over from another career is not found in this one's list, so switching
  // careers lands on the first slot.
  const inspected = find(view.selectedSkill) ?? find(config.slots[0]) ?? role.skills[0];
  // Live values are taken for the active career alone; a previewed one shows just its own data and
  // the draft.
  const live = active && inspected ? skillOf(state.self, inspected.id) : undefined;
  // Later spreads win, so drafted values replace live ones and the chips show what saving would
  // give. The range is the exception: it is put back from the live skill because its chip is
  // worded as the range in use now.
  const skill = inspected && {
    ...inspected,
    ...live,
    ...resolvedDraftSkill(draft, inspected.id),
    ...(live && { range: live.range }),
  };
  // Without a skill the id is blank, yet the plan is still needed for the point totals in the
  // profile.
  const plan = roleRankPlan(role, config, inspected?.id ?? '');
  // Previewing another career counts as a change even with no edits, which lets the save button
  // switch to it. The strict comparison with true treats an absent canConfigure as not allowed.
  return {
    state,
    view,
    build,
    draft,
    role,
    can: build.canConfigure === true,
    active,
    changed: !active || differs(draft),
    skill: skill as Page['skill'],
    plan,
    pointGuide: `ความชำนาญเพิ่ม 1 ระดับ ได้แต้มฝึกเพิ่ม 1 · อาชีพนี้มี ${figure(plan.earned, 2)} แต้มทั้งหมด · จัดแต้มใหม่ในเขตปลอดภัย`,
  };
}

/**
 * Sorting by key makes the text independent of insertion order: { b: 1, a: 2 } and { a: 2, b: 1 }
 * both become [["a",2],["b",1]]. An undefined table compares equal to an empty one, but the
 * default does not cover null.
 */
const sorted = (table: object = {}): string =>
  JSON.stringify(Object.entries(table).sort(([a], [b]) => (a < b ? -1 : 1)));

/**
 * Compares the career's stored config with the drafted one; the result decides whether there is
 * anything to save.
 */
function differs({ role, config }: BuildDraft): boolean {
  const { slots = [], specialization, talents, ranks } = role.config;
  // Slots compare as joined text, so order counts: "dash,smoke" and "smoke,dash" differ and
  // swapping two slots is a change. For the specialization, null and undefined both mean that none
  // is chosen.
  return (
    String(slots) !== String(config.slots) ||
    (specialization ?? undefined) !== (config.specialization ?? undefined) ||
    sorted(talents) !== sorted(config.talents) ||
    sorted(ranks) !== sorted(config.ranks)
  );
}

/** A skill with its values after saving the draft. */
export function resolvedDraftSkill({ role, config }: BuildDraft, skillId: string): Partial<CareerSkill> | undefined {
  // The drafted branch and the talents of all tiers feed one sum of modifiers, so the skill's
  // values react to an unsaved choice of either.
  const chosen = [
    own(ROLE_SPECIALIZATIONS, config.specialization),
    ...Object.values(config.talents).map((id) => own(ROLE_TALENTS, id)),
  ];
  // The stored config is the base and supplies what the draft does not hold. Slots and ranks come
  // from the draft, and the modifiers are summed afresh so that those of the replaced choices do
  // not linger.
  const saved: SkillBuild = {
    ...role.config,
    slots: config.slots,
    ranks: config.ranks,
    mastery: role.mastery,
    modifiers: sumModifiers(chosen),
  };
  // Uses the plain table entry when the resolver returns nothing. If that is absent too, the
  // result is undefined and spreading it in pageOf adds nothing.
  return resolveBuildSkill(skillId, saved) ?? own(ROLE_SKILLS, skillId);
}

/** The cooldown of a skill, which the role's equipment set shortens. */
export function effectiveSkillCooldown({ self }: StateSnapshot, roleId: string, ms: number): number {
  // The career's row carries the number of set pieces; without a row the count is zero and the
  // cooldown stays as given.
  const row = listOf(self.survivorRoles?.available).find(({ id }) => id === roleId);
  // The bonus is all or nothing: one piece below the threshold gives no reduction.
  const bonus = (row?.setPieces ?? 0) >= SURVIVOR_ROLE_RULES.setPieces;
  // Rounded to whole milliseconds. With a multiplier of 0.9, for instance, 10001 ms becomes 9000.9
  // and then 9001.
  return Math.round(ms * (bonus ? SURVIVOR_ROLE_RULES.setCooldownMultiplier : 1));
}

function careerMarkup(page: Page): Markup {
  const { view, role, active } = page;
  // The section in the view can be any string, so it is checked against the tabs before the cast.
  // Otherwise PAGES[section] could be undefined and the call below would throw.
  const section: Section = own(SECTIONS, view.careerSection) ? (view.careerSection as Section) : 'skills';
  // The growth card accompanies just the skills and training sections. Shortcuts come from the
  // view's bindings and not from the draft, so that section has no save footer. The live element
  // is rendered empty and needs its content from elsewhere.
  return markup`
    ${directory(page)}
    ${profile(page)}
    <nav class="tabs su-sections" aria-label="หน้าบิลด์">${Object.entries(SECTIONS).map(([id, label]) =>
      button('careerSection', label, { pressed: id === section, data: { section: id }, className: 'su-tab' }),
    )}</nav>
    ${(section === 'skills' || section === 'training') && careerGrowthMarkup(role, active)}
    <div class="su-live" data-role-live></div>
    <div class="su-career-page" data-career-page="${section}">${PAGES[section](page)}</div>
    ${section !== 'shortcuts' && footer(page)}`;
}

/**
 * The pressed button is the career on display, which need not be the active one.
 */
const directory = ({ build, role }: Page): Markup => markup`
  <div class="su-directory">${build.roles.map(({ id, name, mastery }) =>
    button(
      'previewRole',
      markup`${survivorArt('roles', id)}<strong>${name}</strong><small>Lv.${mastery?.level}</small>`,
      { pressed: id === role.id, data: { role: id }, className: 'su-career' },
    ),
  )}</div>`;

function profile({ role, active, plan }: Page): Markup {
  const { level = 1, xp = 0, nextXp = 0, max } = role.mastery ?? {};
  // At the highest level the bar is drawn as 1 of 1. Otherwise its maximum is at least 1, so a
  // nextXp of 0 does not make an invalid bar; 30 of 120 EXP gives value 30 and max 120.
  const most = max ? 1 : Math.max(1, nextXp);
  return markup`
    <header class="su-profile">
      <div><h3>${role.name} · Lv.${level}</h3>
        <p><span>${active ? 'กำลังใช้อาชีพนี้' : 'ดูอาชีพนี้ · บันทึกเพื่อเปลี่ยน'}</span> · <span>ต่อสู้ Lv.${role.config.combatLevel ?? 1}</span></p></div>
      <strong class="su-points">แต้มเหลือ ${plan.remaining} / ${plan.earned}</strong>
      <span>${max ? 'ความชำนาญระดับสูงสุด' : `${figure(xp, 2)} / ${figure(nextXp, 2)} EXP อาชีพ`}</span>
      <progress max="${most}" value="${max ? 1 : xp}" aria-label="ความชำนาญอาชีพ${max && ' · ระดับสูงสุด'}"></progress>
    </header>`;
}

function footer({ draft, can, changed }: Page): Markup {
  // Saving needs three things: permission, a change and a draft without error. The error text
  // takes precedence over the other messages, so the player learns what to correct first.
  const error = roleDraftError(draft);
  return markup`
    <footer class="su-save ${!changed && 'su-saved'}">
      ${button('applyBuild', changed ? 'บันทึกและใช้บิลด์' : 'บันทึกแล้ว', { primary: true, disabled: !can || !changed || !!error })}
      <p class="muted">${error ?? (can ? 'เลือกแล้วบันทึกพร้อมกัน · คูลดาวน์เดิมยังอยู่' : AT_REST)}</p>
    </footer>`;
}

const PAGES: Readonly<Record<Section, (page: Page) => Markup>> = {
  // The detail needs an inspected skill and is left out when the career has none.
  skills: (page) => markup`${slotFields(page)}${skillSelector(page)}${page.skill && skillDetail(page, page.skill)}`,
  branches: (page) =>
    markup`<div class="su-cards">${page.role.specializations.map((row) => branchCard(page, row))}</div>`,
  talents: (page) => markup`${page.role.talentTiers.map((tier) => talentTier(page, tier))}`,
  // The rank prices are those of the inspected skill, so the training text follows the choice made
  // in the skills section.
  training: ({ role, active, pointGuide, plan, skill }) =>
    careerTrainingMarkup(role, active, pointGuide, rankGuide(plan, skill)),
  // The indexes are literal types because presetCard builds the key presetName0 to presetName2
  // from them. The list is fixed at three, so empty places are drawn too.
  presets: (page) => markup`
    ${note('เก็บบิลด์ที่บันทึกแล้ว · โหลดในเขตปลอดภัย')}
    <div class="su-cards">${([0, 1, 2] as const).map((index) => presetCard(page, index))}</div>`,
  shortcuts: ({ view }) => survivorShortcutMarkup(view.bindings),
};

/**
 * The array counts from 0 and ranks from 1, hence i + 1. A maxRank of 3 gives three entries, for
 * ranks 1, 2 and 3, joined into one line.
 */
const rankGuide = ({ maxRank }: RankPlan, skill?: CareerSkill): string =>
  Array.from({ length: maxRank }, (_, i) => `ขั้น ${i + 1} ใช้ ${skillRankCost(skill, i + 1)}`).join(' · ');

// Skills

const slotFields = ({ role, draft, can }: Page): Markup => markup`
  <div class="su-fields">${[0, 1, 2].map(
    (slot) => markup`
    <label class="field">ช่อง ${slot + 1}<select data-role-field="slot" data-slot="${slot}"${flag('disabled', !can)}>
      ${role.skills.map(
        ({ id, name, unlocked }) =>
          markup`<option value="${id}"${flag('selected', id === draft.config.slots[slot])}${flag('disabled', !unlocked)}>${name}${!unlocked && ' · ล็อก'}</option>`,
      )}</select></label>`,
  )}</div>`;

/**
 * Locked skills are not disabled here, so a player can open one and read its requirements. Ranks
 * come from the draft, and a skill without an entry is at rank 1.
 */
const skillSelector = ({ role, draft, skill }: Page): Markup => markup`
  <div class="su-skills" role="group" aria-label="เลือกสกิล">${role.skills.map(({ id, name, unlocked, minMastery }) =>
    button(
      'inspectSkill',
      markup`${survivorArt('skills', id)}<strong>${name}</strong>
        <small>${unlocked ? `Rank ${draft.config.ranks[id] ?? 1}` : `ล็อก · Lv.${minMastery}`}</small>`,
      { pressed: id === skill?.id, data: { skill: id }, className: `su-skill${id === skill?.id ? ' selected' : ''}` },
    ),
  )}</div>`;

/**
 * The second argument stands in for an absent mastery requirement. Branches pass 2, the same
 * default that nextCareerUnlock uses; a missing combat requirement reads as 1.
 */
const levels = ({ minMastery, minCombat }: { minMastery?: number; minCombat?: number }, mastery?: number): string =>
  `ความชำนาญ ${minMastery ?? mastery} · ต่อสู้ Lv.${minCombat ?? 1}`;

function skillDetail(page: Page, skill: NonNullable<Page['skill']>): Markup {
  const { state, role, changed, pointGuide } = page;
  const {
    id,
    name,
    description,
    targetKind,
    unlocked,
    range,
    durationMs = 0,
    effect,
    powerMultiplier,
    tradeoff,
  } = skill;
  // The set bonus is applied on top of the cooldown resolved from the draft, then milliseconds
  // become seconds: 9000 is shown as 9.
  const cooldown = effectiveSkillCooldown(state, role.id, skill.cooldownMs) / 1000;
  // For the effects in EVEN the power chip is dropped, and the note below then speaks of cost and
  // cooldown alone.
  const grows = !EVEN.has(effect);
  const unsaved = changed ? ' (ยังไม่บันทึก)' : '';
  // Chips appear where they have meaning: range needs a finite number, and duration must be above
  // zero and belong to a lasting effect. The live element is empty but carries the skill's id, so
  // its filler can tell which skill it belongs to.
  return markup`
    <article class="su-skill-detail card" data-skill-detail="${id}">
      <header>${survivorArt('skills', id)}
        <div><small class="eyebrow">SKILL · ${own(TARGETS, targetKind) ?? 'ตัวเอง'}</small><h4>${name}</h4>
          <small>${levels(skill)}${!unlocked && ' · ยังไม่ปลดล็อก'}</small></div></header>
      <p>${description}</p>
      <div class="su-chips">${costMarkup(skill)}
        <span class="su-chip">คูลดาวน์ ${figure(cooldown, 2)}s</span>
        ${Number.isFinite(range) && markup`<span class="su-chip">ระยะที่ใช้ตอนนี้ ${figure(range, 2)} ช่อง</span>`}
        ${durationMs > 0 && !MOMENTARY.has(effect) && markup`<span class="su-chip">ช่วงผล ${figure(durationMs / 1000, 2)}s</span>`}
        ${grows && markup`<span class="su-chip">กำลัง ×${figure(powerMultiplier ?? 1, 2)}</span>`}</div>
      ${tradeoff && note(tradeoff)}
      ${rankControls(page, skill)}
      ${note(grows ? `ค่าใช้ คูลดาวน์ และกำลังด้านบนคำนวณจากขั้นและบิลด์ที่เลือก${unsaved}` : `ค่าใช้และคูลดาวน์ด้านบนคำนวณจากขั้นและบิลด์ที่เลือก${unsaved}`)}
      <div class="su-live" data-skill-live="${id}"></div>
      <details id="su-skill-requirements-${id}"><summary>เงื่อนไขใช้และแต้มฝึก</summary>
        <p>${pointGuide}</p>
        <p>ใช้สกิลที่สวมในพื้นที่ต่อสู้ ต้องมีสมาธิและของที่ระบุ ไม่ติดงานอื่นหรืออยู่บนรถ · แต่ละท่ามีคูลดาวน์ และเว้นระหว่างสกิล ${SURVIVOR_BUILD_RULES.recoveryMs / 1000} วินาที</p>
        ${button('careerSection', 'ดูแหล่ง XP', { data: { section: 'training' } })}</details>
    </article>`;
}

function rankControls({ role, can, plan }: Page, { id, unlocked }: CareerSkill): Markup {
  const { rank, maxRank, nextRank, upgradeCost, refundCost, reason } = plan;
  // The rank in the plan is the drafted one; this is the stored one, where no entry means rank 1.
  // The small text appears when the two differ.
  const saved = role.config.ranks?.[id] ?? 1;
  const top = rank >= maxRank;
  // The plan's reason blocks raising a rank but not lowering it, since a refund is possible
  // without spare points. Being at the top changes the label alone, so the button relies on the
  // plan giving a reason there. The note omits that reason, as the label already says it.
  return markup`
    <div class="su-rank">
      <p aria-live="polite"><span>ขั้นสกิลที่เลือก</span> <strong>${rank} / ${maxRank}</strong>
        ${rank !== saved && markup`<small>ที่ใช้จริง: ขั้น ${saved} · ยังไม่บันทึก</small>`}</p>
      <div class="su-actions">
        ${button('adjustSkillRank', top ? 'ขั้นสูงสุดแล้ว' : `อัปเป็นขั้น ${nextRank} · ${upgradeCost} แต้ม`, {
          disabled: !can || !unlocked || !!reason,
          data: { skill: id, delta: 1 },
        })}
        ${
          rank > 1 &&
          button('adjustSkillRank', `ลด 1 ขั้น · คืน ${refundCost} แต้ม`, {
            disabled: !can || !unlocked,
            data: { skill: id, delta: -1 },
          })
        }</div>
      ${note(`การกดปรับขั้นยังไม่ใช้แต้มจริง · กด “บันทึกและใช้บิลด์” เพื่อยืนยันทั้งบิลด์${reason && !top ? ` · ${reason}` : ''}`)}
    </div>`;
}

// Branches, talents and presets

function branchCard({ draft, can }: Page, row: CareerBranch): Markup {
  // Compared with the draft, so the mark moves at once when the player picks another branch,
  // before saving.
  const selected = row.id === draft.config.specialization;
  return markup`
    <article class="su-choice card${selected && ' selected'}">
      <h4>${row.name}</h4><p>${row.description}</p>
      <div class="su-chips">${modifiersMarkup(row.mods)}</div>
      ${row.mechanic?.description && markup`<p>${row.mechanic.description}</p>`}
      ${row.tradeoff && note(row.tradeoff)}${note(levels(row, 2))}
      ${button('draftSpec', selected ? 'เลือกไว้แล้ว' : 'เลือกแนวทางนี้', { disabled: !can || !row.unlocked, data: { spec: row.id } })}
    </article>`;
}

function talentTier(page: Page, { tier, unlocked, choices }: CareerTier): Markup {
  // The heading shows the limits of the tier from the shared table; a single talent may still be
  // locked by itself, which talentCard handles.
  const { minMastery, minCombat } = gateOf(tier);
  return markup`
    <section class="su-tier"><h4>ขั้น ${tier} · ความชำนาญ ${minMastery} / ต่อสู้ ${minCombat}${!unlocked && ' · ล็อก'}</h4>
      <div class="su-cards">${choices.map((row) => talentCard(page, tier, unlocked, row))}</div></section>`;
}

/**
 * Three conditions must hold to pick a talent: the build may be changed, the tier is open and the
 * talent itself is unlocked. The draft holds one id per tier, so a tier has at most one card
 * marked as selected.
 */
function talentCard({ draft, can }: Page, tier: number, open: boolean, row: CareerTalent): Markup {
  const selected = row.id === draft.config.talents[tier];
  return markup`
    <article class="su-choice card${selected && ' selected'}">
      <h4>${row.name}</h4><p>${row.description}</p>
      <div class="su-chips">${modifiersMarkup(row.mods)}</div>
      ${row.tradeoff && note(row.tradeoff)}
      ${button('draftTalent', selected ? 'เลือกไว้แล้ว' : 'เลือก', {
        disabled: !can || !open || !row.unlocked,
        data: { tier, talent: row.id },
      })}
    </article>`;
}

function presetCard({ build, view, can, changed, active }: Page, index: 0 | 1 | 2): Markup {
  const preset = listOf(build.presets)[index];
  // A name being typed takes precedence over the stored one. The ?? operator skips just null and
  // undefined, so a field the player has cleared stays cleared and does not jump back to the
  // stored name.
  const name = view[`presetName${index}`] ?? preset?.name ?? '';
  // Falls back to the stored id when the career is not in the list; it stays undefined for a free
  // place, which gives the text for an unsaved preset.
  const role = preset && (build.roles.find(({ id }) => id === preset.role)?.name ?? preset.role);
  // Storing requires the active career without unsaved changes, because a preset holds the saved
  // build and not the draft. Loading requires a filled place, and both need permission to change
  // the build.
  return markup`
    <article class="su-preset card">
      <label class="field">ชุด ${index + 1}
        <input type="text" maxlength="24" data-up-field="presetName${index}" value="${name}" placeholder="ตั้งชื่อชุด" /></label>
      <p>${role ?? 'ยังไม่บันทึก'}</p>
      <div class="su-actions">
        ${button('saveRolePreset', 'บันทึก', { disabled: !can || changed || !active, data: { index } })}
        ${button('loadRolePreset', 'โหลด', { disabled: !can || !preset, data: { index } })}</div>
    </article>`;
}

// Growth

export interface CareerUnlock {
  label: string;
  /**
   * The total level required, not the number of levels still missing; the same goes for combat.
   */
  mastery: number;
  combat: number;
}

/** The next thing to unlock: the one with the fewest missing mastery levels, then combat levels. */
export function nextCareerUnlock(role: Career): CareerUnlock | undefined {
  // The || operator also turns a level of 0 into 1, so both levels start from 1 in the comparisons
  // below.
  const mastery = role.mastery?.level || 1;
  const combat = role.config.combatLevel || 1;
  const gate = (label: string, needsMastery: number, needsCombat: number): CareerUnlock => ({
    label,
    mastery: needsMastery,
    combat: needsCombat,
  });
  const { skills, specializations, talentTiers } = role;
  // Branches are alternatives, so they count as one goal: it is listed while none is chosen and at
  // least one is locked, with the requirements of the first branch.
  const closedBranch =
    !role.config.specialization && specializations.some(({ unlocked }) => !unlocked) && specializations[0];
  // Collects skills, the branch, talent tiers and rank gates in that order, which later settles
  // ties. A rank gate needs both levels: with mastery 5 and combat 3, a gate of 4 is still closed
  // because the lower level counts.
  const locked = [
    ...skills
      .filter(({ unlocked }) => !unlocked)
      .map(({ name, minMastery, minCombat }) => gate(`สกิล ${name}`, minMastery, minCombat ?? 1)),
    ...(closedBranch ? [gate('แนวทางเฉพาะอาชีพ', closedBranch.minMastery ?? 2, closedBranch.minCombat ?? 1)] : []),
    ...talentTiers
      .filter(({ unlocked }) => !unlocked)
      .map(({ tier, choices: [first] }) => {
        // Limits on the tier's first talent override those of the tier. A tier without choices
        // keeps its own, since spreading undefined adds nothing.
        const { minMastery, minCombat } = { ...gateOf(tier), ...first };
        return gate(`พรสวรรค์ขั้น ${tier}`, minMastery, minCombat);
      }),
    ...Object.entries(RANK_GATES)
      .filter(([, level]) => Math.min(mastery, combat) < level)
      .map(([rank, level]) => gate(`อัปสกิลขั้น ${rank}`, level, level)),
  ];
  // Clamped at zero so that a surplus in one level does not make up for the other. A goal of
  // mastery 5 and combat 3 for a player at 3 and 4 lacks [2, 0].
  const lacks = (row: CareerUnlock): [number, number] => [
    Math.max(0, row.mastery - mastery),
    Math.max(0, row.combat - combat),
  ];
  // A goal lacking [1, 3] comes before one lacking [2, 0], as mastery is compared first. The sort
  // is stable, so equal goals keep the order in which they were collected, and an empty list gives
  // undefined.
  return locked.sort((a, b) => lacks(a)[0] - lacks(b)[0] || lacks(a)[1] - lacks(b)[1])[0];
}

export function careerGrowthMarkup(role: Career, active: boolean): Markup {
  const { level = 1, xp = 0, nextXp = 0, remaining, max } = role.mastery ?? {};
  // Prefers the amount given with the mastery; otherwise it is computed, so 30 of 120 EXP leaves
  // 90, and it does not fall below zero.
  const left = remaining ?? Math.max(0, nextXp - xp);
  const picks = practicePicks(role.id);
  const next = nextCareerUnlock(role);
  // The line of recommended practice disappears when there are no picks. Without a next unlock, a
  // message that everything is open takes its place.
  return markup`
    <section class="su-growth card" aria-label="การเติบโตของอาชีพ">
      <header><div><h4>EXP อาชีพ</h4>
        <strong>${max ? 'ความชำนาญสูงสุดแล้ว' : `อีก ${figure(left, 2)} EXP ถึง Lv.${level + 1}`}</strong></div>
        ${button('careerSection', 'ดูวิธีฝึก', { data: { section: 'training' } })}</header>
      <p>${active ? 'อาชีพนี้ได้รับ EXP จากผลงานจริงขณะใช้อยู่' : 'กำลังดูอาชีพนี้ · บันทึกและใช้บิลด์ก่อนออกไปฝึก'} · แยกจาก EXP ต่อสู้</p>
      ${picks.length > 0 && markup`<p><span>ฝึกเด่น: </span><span>${picks.map(({ label }) => label).join(' · ')}</span></p>`}
      ${
        next
          ? markup`<p><span>ปลดล็อกถัดไป</span> <strong>${next.label}</strong> <small>อาชีพ Lv.${next.mastery} + ต่อสู้ Lv.${next.combat}</small></p>`
          : markup`<p><strong>ปลดล็อกครบแล้ว</strong> <span>จัดขั้นสกิล แนวทาง และพรสวรรค์ให้เข้ากับหน้าที่ของคุณ</span></p>`
      }
      ${lastGain(role)}
    </section>`;
}

function lastGain({ progression }: Career): Markup {
  // Searches from the end, so the list is read as oldest first. Entries that gained nothing are
  // passed over, which keeps an earlier real gain on display.
  const gain = listOf(progression?.recent).findLast(({ gained }) => gained > 0);
  if (!gain) return NOTHING;
  // The bonus is worded as part of the gain and is not added to it: 50 gained with a bonus of 10
  // shows +50.
  const { gained, label, bonusGained = 0 } = gain;
  const bonus = bonusGained > 0 ? ` · รวมโบนัสฝึก ${figure(bonusGained, 2)}` : '';
  return markup`<p role="status">ล่าสุด +${figure(gained, 2)} EXP อาชีพ · ${label || 'ผลงานที่เกมนับเครดิต'}${bonus}</p>`;
}

/*
 * Lays out the player's state as sections of labelled rows and cards. Most values are only
 * formatted, with defaults for missing fields; walking speed, the running buffs and the items
 * behind the equipped ids are worked out here. The sections don't depend on one another, and just
 * the one about the body needs the server time, to tell which buffs still run. The core figures
 * are exported separately so that other views can show them with additions of their own.
 */
import { fatigueDebuff, fatigueSpeedMultiplier } from '../../../../shared/body/fatigue.ts';
import { HUNGER_SUMMARY } from '../../../../shared/body/hunger-guide.ts';
import { effectText } from '../../../../shared/crafting/crafting.ts';
import { SLOT_NAMES } from '../../../../shared/items/customization.ts';
import { formatWeight, inventorySlots } from '../../../../shared/items/inventory.ts';
import { enhancementLevel, itemDefinition } from '../../../../shared/items/item-progression.ts';
import { ITEMS, RULES } from '../../../../shared/items/rules.ts';
import { own } from '../../../../shared/kit/own.ts';
import { GROUP_PASSIVES } from '../../../../shared/people/group-progression.ts';
import type { GearBonuses } from '../../../../shared/types/figures.ts';
import type { SelfState } from '../../../../shared/types/self.ts';
import { buffText } from '../../../hud/buff-text.ts';
import { type Markup, markup, NOTHING } from '../../../kit/drawing/markup.ts';
import { figure as format, percent } from '../../../language/numbers.ts';
import { getLocale } from '../../../language/i18n.ts';
import { setBonuses, setTitle } from '../../common/items/set-summary.ts';
import { note, remaining } from './journal-markup.ts';

/** All stats of the player as calculated by the server. */

const figure = (value: unknown): string => format(value, 2);

const row = (label: string, value: string): Markup => markup`<div><dt>${label}</dt><dd>${value}</dd></div>`;
/**
 * Accepts false in place of a row, so callers can write a condition inside the list.
 */
const rows = (list: readonly (Markup | false)[]): Markup => markup`<dl class="su-rows">${list}</dl>`;
const warning = (text: string): Markup => markup`<p class="su-warning">${text}</p>`;

/**
 * The keys are read directly from the player, and their order is the order of the rows. A bonus
 * without an entry here isn't shown. The type check ties each key to GearBonuses while keeping the
 * exact names, which bonusStats uses to index the player.
 */
const BONUSES = {
  infectionResist: 'ลดโอกาสรับเชื้อ',
  healPercent: 'ผลไอเท็มรักษา',
  serumEffectPercent: 'ผลเซรุ่ม',
  criticalHealPercent: `รักษาเพิ่มเมื่อ HP ต่ำกว่า ${100 * RULES.lowHealth}%`,
  extraLootChance: 'โอกาสวัสดุเพิ่ม',
  fatigueDrainPercent: 'ความเหนื่อยจากเดิน',
  fatigueRecoveryPercent: 'ฟื้นความเหนื่อย',
  scavengingXpPercent: 'EXP สำรวจ',
  medicalXpPercent: 'EXP รักษา',
  craftRefundChance: 'โอกาสคืนวัสดุ',
  meleeDamagePercent: 'โจมตีประชิด',
  bossDamagePercent: 'โจมตีบอส',
  craftDurationPercent: 'ระยะเวลาคราฟ',
} as const satisfies Partial<Record<keyof GearBonuses, string>>;

/**
 * The symbol is hidden from screen readers, so the label alone has to say what the value is.
 */
export const coreCard = (symbol: string, label: string, value: string | Markup): Markup => markup`
  <div class="su-core"><span aria-hidden="true">${symbol}</span><small>${label}</small><strong>${value}</strong></div>`;

/** The four main combat stats; views can add more. */
export function coreStats(player: SelfState, more?: Markup): Markup {
  const { hp, maxHp, damage = 0, defense, speedMultiplier = 1, fatigue = 0 } = player;
  // The effect of fatigue is applied here on top of the player's multiplier: a base of 5 with
  // multipliers 1.2 and 0.5 gives 3 tiles per second.
  const speed = RULES.speed * speedMultiplier * fatigueSpeedMultiplier(fatigue);
  // Always one decimal, so 12 keeps its zero and the figure doesn't change width between whole and
  // fractional damage.
  const attack = damage.toLocaleString(getLocale(), { minimumFractionDigits: 1, maximumFractionDigits: 1 });
  return markup`
    <div class="stats-core">
      ${coreCard('✚', 'พลังชีวิต', `${figure(hp)} / ${figure(maxHp)}`)}
      ${coreCard('⚔', 'พลังโจมตี', attack)}
      ${coreCard('◇', 'ป้องกันอุปกรณ์', figure(defense))}
      ${coreCard('➜', 'ความเร็วเดิน', `${figure(speed)} ช่อง/วินาที`)}${more}
    </div>`;
}

/** The stats without skills, which are shown elsewhere. `time` is server time. */
export const statsMarkup = (player: SelfState, time: number): Markup => markup`
  <header class="su-identity"><small class="eyebrow" translate="no">SURVIVOR / LIVE STATUS</small>
    <h3 translate="no">${player.name}</h3><span class="badge">Lv. ${player.level ?? 1}</span></header>
  ${coreStats(player)}
  ${groupStats(player)}
  <div class="su-columns">${fightingStats(player)}${bodyStats(player, time)}</div>
  ${bonusStats(player)}
  ${wornStats(player)}
  ${setStats(player)}`;

function groupStats({ group, groupBuffs = {} }: SelfState): Markup {
  // Without a group the whole section is dropped, whereas the sections for bonuses, equipment and
  // sets stay and say that there is nothing.
  if (!group) return NOTHING;
  // Goes through the defined passives and not through the group's buffs, so each passive has a row
  // even if the group has no value for it.
  return markup`
    <section><h4>Passive กลุ่ม · <span translate="no">${String(group.name ?? '')}</span></h4>
      ${rows(Object.entries(GROUP_PASSIVES).map(([id, { name }]) => row(name, percent(own(groupBuffs, id)))))}
      ${note('HP รวมในค่าสูงสุดแล้ว · ดาเมจและลดดาเมจใช้กับซอมบี้และบอสสนาม · เสบียงลดเฉพาะความหิวจากกิจกรรม · มือพยาบาลใช้กับยาและนั่งพัก')}</section>`;
}

function fightingStats(player: SelfState): Markup {
  const { attackCooldown = 0, attackRange, inventory, capacity = 0, weight = 0, maxWeight = 0 } = player;
  // The cooldown is in milliseconds, so 850 reads as 0.85 seconds. The aggro multiplier is
  // relative to normal sight: 0.8 reads as 80%, and a missing one counts as 1.
  return markup`
    <section><h4>การต่อสู้และสัมภาระ</h4>
      ${rows([
        row('ลดดาเมจจากความถึก', percent(player.toughnessDamageReduction)),
        row('HP สูงสุดจากความถึก', `+${figure(player.toughnessHp)}`),
        row('ช่วงพักโจมตี', `${figure(attackCooldown / 1000)} วินาที`),
        row('ระยะโจมตี', `${figure(attackRange)} ช่อง`),
        row('ช่องสัมภาระ', `${inventorySlots(inventory)} / ${capacity}`),
        row('น้ำหนักรวมทอง', `${formatWeight(weight)} / ${formatWeight(maxWeight)}`),
        row('ระยะซอมบี้มองเห็น', `${figure(Number(player.aggroMultiplier ?? 1) * 100)}% ของปกติ`),
      ])}
      ${note('ค่าสุทธิจากเซิร์ฟเวอร์ รวมอุปกรณ์ ตีบวก เซ็ต และบัฟแล้ว · ความเร็วรวมผลเหนื่อย')}</section>`;
}

function bodyStats({ hunger = 0, fatigue = 0, infection = 0, starving, buffs = [] }: SelfState, time: number): Markup {
  const debuff = fatigueDebuff(fatigue);
  // A buff that ends exactly now is already over, and one without an end counts as ended. The time
  // must come from the same clock as the buffs' ends.
  const running = buffs.filter(({ until = 0 }) => until > time);
  // Hunger, fatigue and infection run to 100 while percent takes fractions, hence the divisions:
  // 35 becomes 0.35. The starvation multiplier is what remains of a stat, so 0.75 is shown as a
  // loss of 25%.
  return markup`
    <section><h4>สภาพร่างกาย</h4>
      ${rows([row('ความอิ่ม', percent(hunger / 100))])}
      ${note(`${HUNGER_SUMMARY} · อิ่มเต็ม 100 อยู่ได้นานกว่าอาหารหนึ่งชิ้น`)}
      ${rows([row('ความเหนื่อย', percent(fatigue / 100)), row('การติดเชื้อ', percent(infection / 100))])}
      ${starving && warning(`หิวโซ · HP สูงสุด / โจมตี / ความเร็ว −${100 * (1 - RULES.starvationMultiplier)}%`)}
      ${debuff && warning(`${debuff.name} · ${debuff.effect}`)}
      <h5>บัฟที่กำลังทำงาน</h5>
      ${
        running.length
          ? rows(running.map((buff) => row(buff.name ?? '', `${buffText(buff)} · ${remaining(buff.until, time)} วินาที`)))
          : note('ไม่มีบัฟชั่วคราว')
      }</section>`;
}

function bonusStats(player: SelfState): Markup {
  const shown = Object.entries(BONUSES).flatMap(([key, label]) => {
    // Object.entries widens the keys to plain strings; the cast restores the names that the table
    // guarantees.
    const value = player[key as keyof typeof BONUSES];
    // Zero and missing bonuses get no row. Only a plus sign is added here, as a negative number
    // already has its sign.
    return value ? [row(label, `${value > 0 ? '+' : ''}${percent(value)}`)] : [];
  });
  return markup`
    <section><h4>โบนัสความสามารถ</h4>${shown.length ? rows(shown) : note('ยังไม่มีโบนัสพิเศษ')}</section>`;
}

/**
 * The equipment holds ids by slot; the items themselves, with their enhancement, are looked up in
 * the inventory.
 */
function wornStats({ killFatigueRecovery, attackFatigue, equipment, inventory }: SelfState): Markup {
  const cards = Object.entries(equipment).flatMap(([slot, id]) => {
    const unit = inventory.find((held) => held.id === id);
    const definition = itemDefinition(unit, ITEMS);
    // Skips an empty slot, an id that isn't in the inventory and an item without a definition. The
    // list can therefore be empty although equipment has slots, which the final note covers.
    if (!unit || !definition) return [];
    const level = enhancementLevel(unit);
    const { name, attackCooldown } = definition;
    // An item without bonuses yields an empty text and gets a sentence instead. The base attack
    // rhythm is appended after it, so a plain weapon can show both.
    const effects = [effectText(definition) || 'ไม่มีโบนัสค่าสถานะ'];
    if (attackCooldown) effects.push(`จังหวะพื้นฐาน ${figure(attackCooldown / 1000)} วินาที`);
    return markup`
      <article class="card"><strong>${own(SLOT_NAMES, slot) ?? slot} · ${name}${level > 0 && ` +${level}`}</strong>
        <p>${effects.join(' · ')}</p></article>`;
  });
  // The double negation turns 0 or a missing value into false, which the list accepts as an
  // omitted row; a bare 0 would not fit its type.
  return markup`
    <section><h4>อุปกรณ์ที่สวมใส่</h4>
      ${rows([
        !!killFatigueRecovery && row('ลดเหนื่อยเมื่อได้สิทธิ์ดรอป', figure(killFatigueRecovery)),
        !!attackFatigue && row('ความเหนื่อยต่อการโจมตี', figure(attackFatigue)),
      ])}
      ${cards.length ? cards : note('ไม่ได้สวมอุปกรณ์')}</section>`;
}

/**
 * Missing sets are treated like an empty list, so both end in the same note.
 */
function setStats({ sets = [] }: SelfState): Markup {
  return markup`
    <section><h4>โบนัสเซ็ต</h4>${
      sets.length
        ? sets.map((set) => markup`<article class="card"><strong>${setTitle(set)}</strong>${setBonuses(set)}</article>`)
        : note('ยังไม่ได้สวมอุปกรณ์เซ็ต')
    }</section>`;
}

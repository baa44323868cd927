/*
 * Draws the collection tab as five foldable sections from the player's survivorProgress. Each
 * section function turns its part of that record into a Section, with texts, an optional count and
 * a body, and collectionSection gives them all the same frame. No state is kept here: the view
 * tells which sections are open, and the buttons carry an action name and data for a handler.
 * Parts of the record that haven't arrived are replaced by waiting texts or empty lists.
 */
import { GROUP_MISSIONS } from '../../../../shared/careers/survivor-progress.ts';
import { FISHING_KEEPER } from '../../../../shared/items/fishing.ts';
import { own } from '../../../../shared/kit/own.ts';
import type { FishOrderView, GroupMissionView, SurvivorProgressView } from '../../../../shared/types/careers.ts';
import type { SelfState } from '../../../../shared/types/self.ts';
import type { StateSnapshot } from '../../../../shared/types/snapshot.ts';
import { COUNTER_REACH, placeBeside } from '../../../../shared/world/beside.ts';
import { distance, sameMap } from '../../../../shared/world/world.ts';
import { itemIcon } from '../../../icons/item-icons.ts';
import { flag, type Markup, markup } from '../../../kit/drawing/markup.ts';
import {
  button,
  clock,
  empty,
  listOf,
  meter,
  nativeIcon,
  navButton,
  note,
  number,
  remaining,
  title,
} from './journal-markup.ts';
import type { JournalView } from './journal-view.ts';

/** The collection: fish, titles, places, pets and vehicles, and work for the group. */

/** SVG paths on a grid of 24, one per section. */
const ICONS = {
  fish: 'M3 12c4-6 11-6 15 0-4 6-11 6-15 0zM18 12l3-3v6zM8 11.5v.01',
  titles: 'M12 3a5 5 0 1 0 .01 0zM8.8 12.4 7 21l5-3 5 3-1.8-8.6',
  exploration: 'M3 6l6-2 6 2 6-2v14l-6 2-6-2-6 2zM9 4v14M15 6v14',
  companions: 'M12 12c-3 0-5 3-5 5s2 3 5 2c3 1 5 0 5-2s-2-5-5-5zM6 9v2M10 5v3M14 5v3M18 9v2',
  group: 'M9 5a3 3 0 1 0 .01 0zM3 19c0-4 3-6 6-6s6 2 6 6M16 6a2.5 2.5 0 1 1 0 5M17 13c3 0 4 2 4 5',
} as const;

type SectionId = keyof typeof ICONS;

/**
 * What collectionSection needs to frame a section. The id picks the icon, the id of the element
 * and the entry in the view that tells whether it is open.
 */
interface Section {
  id: SectionId;
  name: string;
  description: string;
  status: string;
  body: Markup;
  /**
   * A progress bar needs both numbers; companions and the group leave them out and have just a
   * status text.
   */
  current?: number;
  total?: number;
  /** There is a reward to claim. */
  ready?: boolean;
}

const icon = (id: SectionId): Markup =>
  markup`<svg viewBox="0 0 24 24" width="28" height="28" class="su-line-icon" aria-hidden="true"><path d="${ICONS[id]}" /></svg>`;

export function collectionSection({ collectionOpen }: JournalView, section: Section): Markup {
  const { id, name, description, status, body, current, total, ready } = section;
  // A bar needs two finite numbers and a total above 0, so absent data or an empty list gives
  // none. The value is then held between 0 and the total: 12 of 10 is drawn as 10, and -1 as 0.
  const counted = Number.isFinite(current) && Number.isFinite(total) && total! > 0;
  return markup`
    <details class="su-collection card" id="su-collection-${id}" data-collection-section="${id}"${flag('open', collectionOpen[id])}>
      <summary>${icon(id)}<span class="su-collection-name"><strong>${name}</strong><small>${description}</small></span>
        <span class="su-collection-status${ready && ' ready'}">${status}</span><i aria-hidden="true">⌄</i>
        ${counted && markup`<progress aria-label="${name}" max="${total}" value="${Math.min(total!, Math.max(0, current!))}"></progress>`}</summary>
      <div class="su-collection-body">${body}</div>
    </details>`;
}

export function collectionMarkup(state: StateSnapshot, view: JournalView): Markup {
  // The whole tab waits for this record; the checks inside the sections cover its parts.
  const progress = state.self.survivorProgress;
  if (!progress) return empty('กำลังรับสมุดผลงานจากเซิร์ฟเวอร์');
  const sections = [
    fishSection(state, progress),
    titlesSection(progress),
    explorationSection(progress),
    companionsSection(progress),
    groupSection(state, progress),
  ];
  return markup`
    ${title('ผลงานของคุณ', 'เลือกหมวดเพื่อดูรายละเอียด · พับเก็บได้ทุกหมวด')}
    ${note('สะสมจากสิ่งที่ทำในโลกจริงของเกม · ฉายาไม่มีโบนัสพลัง')}
    ${sections.map((section) => collectionSection(view, section))}`;
}

// Fish

const FISH_GROUPS: Readonly<Record<string, string>> = { easy: 'ปลาหาง่าย', medium: 'ปลาระดับกลาง', rare: 'ปลาหายาก' };

/**
 * The current order decides the status: if it can be delivered, the section is marked ready,
 * otherwise the text tells how many deliveries remain today. Without a fishBook the empty object
 * leaves these fields undefined, and no order is drawn.
 */
function fishSection({ self }: StateSnapshot, { fishBook }: SurvivorProgressView): Section {
  const { caught, total, rows, currentOrder, ordersRemaining } = fishBook ?? {};
  const ready = !!currentOrder?.deliverable;
  return {
    id: 'fish',
    name: 'สมุดปลา',
    description: `ค้นพบ ${number(caught)} / ${number(total)} ชนิด`,
    status: ready ? 'ปลาครบตามคำสั่งซื้อ' : `วันนี้ส่งได้อีก ${number(ordersRemaining)} รอบ`,
    current: caught,
    total,
    ready,
    body: markup`
      <div class="su-fish">${listOf(rows).map(
        ({ id, name, discovered, count }) =>
          markup`<div class="${discovered ? 'discovered' : 'unknown'}">${itemIcon(id)}<span>${name}</span>
            <small>${discovered ? `เคยจับ ${number(count)} ตัว` : 'ยังไม่พบ'}</small></div>`,
      )}</div>
      ${currentOrder && orderMarkup(self, currentOrder, ordersRemaining)}
      ${navButton({ ...FISHING_KEEPER, ...placeBeside(FISHING_KEEPER) }, 'ไปหาลุงชื่น · ส่งปลา')}
      ${note('สมุดบันทึกปลาไม่ลดลงเมื่อขาย · ส่งคำสั่งซื้อกับลุงชื่น ใช้ปลาที่ถืออยู่ตามกติกาของร้าน')}`,
  };
}

/**
 * The button needs three things at once: an order marked deliverable, no paymentHold on the
 * player, and a position near the keeper. The net reward is shown in any case, the amount before
 * tax only if there is a tax.
 */
function orderMarkup(self: SelfState, order: FishOrderView, ordersRemaining: number): Markup {
  const { name, requirements, rewardGold, grossGold, taxGold, deliverable } = order;
  // The map is compared first, since coordinates on two different maps say nothing about nearness.
  // A distance of exactly COUNTER_REACH still counts.
  const there = sameMap(self, FISHING_KEEPER) && distance(self, FISHING_KEEPER) <= COUNTER_REACH;
  return markup`
    <section class="su-order"><h4>${name}</h4>
      ${listOf(requirements).map(({ group, label, available, count }) =>
        meter(label || (own(FISH_GROUPS, group) ?? group), available, count),
      )}
      <p>รับสุทธิ ${number(rewardGold)} ทอง · วันนี้เหลือ ${number(ordersRemaining)} คำสั่งซื้อ</p>
      ${!!taxGold && note(`มูลค่าก่อนภาษี ${number(grossGold)} · ภาษี ${number(taxGold)} ทอง`)}
      ${button('fishOrder', 'ส่งปลาตามคำสั่งซื้อ', { primary: true, disabled: !deliverable || !!self.paymentHold || !there })}
    </section>`;
}

// Titles

function titlesSection({ titles, equippedTitle }: SurvivorProgressView): Section {
  const rows = listOf(titles);
  // Counted from the rows, so that the description and the bar agree with the cards below.
  const unlocked = rows.filter((row) => row.unlocked).length;
  const card = (row: (typeof rows)[number]): Markup => {
    // The worn title keeps its button, but disabled; a separate button under the cards takes it
    // off. Locked titles show their progress instead of a button.
    const worn = row.id === equippedTitle?.id;
    return markup`
      <article class="su-title${!row.unlocked && ' unknown'}">${nativeIcon(row.icon)}
        <div><strong>${row.name}</strong><p>${row.description}</p></div>
        ${
          row.unlocked
            ? button('equipTitle', worn ? 'กำลังใช้ฉายา' : 'ใช้ฉายานี้', { disabled: worn, data: { title: row.id } })
            : meter('ความคืบหน้า', row.progress, row.target)
        }</article>`;
  };
  return {
    id: 'titles',
    name: 'ฉายาและหมุดหมาย',
    description: `ปลดล็อก ${number(unlocked)} / ${number(rows.length)} ฉายา`,
    status: equippedTitle ? `ใช้ ${equippedTitle.name}` : 'ยังไม่ได้ใช้ฉายา',
    current: unlocked,
    total: rows.length,
    body: markup`${rows.map(card)}${equippedTitle && button('removeTitle', 'ถอดฉายา')}`,
  };
}

// Places

function explorationSection({ exploration }: SurvivorProgressView): Section {
  // Until exploration arrives, total stays undefined and collectionSection draws no bar. The
  // visited count is the record's own figure, not a count of the rows, while the total is the
  // number of rows.
  const rows = listOf(exploration?.rows);
  const visited = number(exploration?.visited);
  return {
    id: 'exploration',
    name: 'สมุดสำรวจย่าน',
    description: exploration ? `เคยเดินทาง ${visited} / ${number(rows.length)} พื้นที่` : 'กำลังรับข้อมูลการสำรวจ',
    status: exploration ? `${visited} พื้นที่` : 'รอข้อมูล',
    current: exploration?.visited,
    total: exploration && rows.length,
    body: exploration
      ? markup`${rows.map(
          (row) => markup`
          <div class="su-place${!row.visited && ' unknown'}"><span>${row.visited ? 'สำรวจแล้ว' : 'ยังไม่ไป'} · ${row.name}</span>
            ${navButton({ mapId: row.id }, 'ดูแผนที่')}</div>`,
        )}`
      : empty('กำลังรับสมุดสำรวจจากเซิร์ฟเวอร์'),
  };
}

// Pets and vehicles

function companionsSection({ companions }: SurvivorProgressView): Section {
  // The body tells a missing record from an empty selection: the first gives a waiting text, the
  // second the totals with a hint to choose a pet. The status reads the same for both.
  const pets = listOf(companions?.selected);
  const kills = number(companions?.assistedKills);
  return {
    id: 'companions',
    name: 'เพื่อนร่วมทาง',
    description: companions ? `ร่วมกำจัดศัตรู ${kills} ครั้ง` : 'กำลังรับข้อมูลเพื่อนร่วมทาง',
    status: pets.length ? `${number(pets.length)} ตัวที่เลือก` : 'ยังไม่ได้เลือก',
    body: companions
      ? markup`
        <p>สัตว์เลี้ยงร่วมกำจัดศัตรู ${kills} ครั้ง · ขับรถ ${number(companions.vehicleTiles)} ช่อง</p>
        ${pets.map(
          ({ name, level, role, roleLabel, capped, xp, nextXp }) => markup`
          <section><h4>${name} · Lv.${number(level)}</h4><p>${roleLabel || role}</p>
            ${capped ? note('ถึงระดับสูงสุดแล้ว') : meter('ความชำนาญ', xp, nextXp)}</section>`,
        )}
        ${!pets.length && note('เลือกสัตว์เลี้ยงจากสมุดสัตว์เลี้ยงเพื่อดูบทบาทของเพื่อนร่วมทาง')}`
      : empty('กำลังรับข้อมูลเพื่อนร่วมทางจากเซิร์ฟเวอร์'),
  };
}

// The group's mission

function groupStatus(mission: GroupMissionView | null | undefined): string {
  // The order of the checks matters where flags overlap: a mission that is active, ready and
  // claimed must read as claimed, so claimed is tested before ready.
  if (!mission) return 'ยังไม่มีกลุ่ม';
  if (!mission.active) return 'ยังไม่มีงาน';
  if (mission.claimed) return 'รับผลงานแล้ว';
  return mission.ready ? 'พร้อมรับผลงาน' : 'กำลังร่วมงาน';
}

/**
 * A claimed reward no longer marks the section, even if ready is still true. The mission's name is
 * shown only while it is active; otherwise a general text takes its place.
 */
function groupSection(state: StateSnapshot, { groupMission }: SurvivorProgressView): Section {
  return {
    id: 'group',
    name: 'งานร่วมของกลุ่ม',
    description: (groupMission?.active && groupMission.name) || 'เครดิตจากการล่า ตกปลา คราฟ และช่วยเพื่อนจริง',
    status: groupStatus(groupMission),
    ready: !!groupMission?.ready && !groupMission.claimed,
    body: groupMarkup(state, groupMission),
  };
}

/**
 * Without a mission record there is just a button to the group panel, and without an active
 * mission the choice of one. An active mission shows its goals, contributors and claim button;
 * once claimed, the choice of the next one is added below.
 */
export function groupMarkup(state: StateSnapshot, mission: GroupMissionView | null | undefined): Markup {
  if (!mission) return markup`<p>เข้าร่วมกลุ่มเพื่อแบ่งงานและสะสมผลงานด้วยกัน</p>${button('group', 'เปิดหน้ากลุ่ม')}`;
  const { active, groupName, claimed, ready, instanceId } = mission;
  if (!active)
    return markup`<p><strong translate="no">${groupName}</strong> · <span>เลือกงานสำหรับกลุ่ม</span></p>${startMarkup(state, mission)}`;
  return markup`
    <h4>${mission.name}</h4><p>${mission.description}</p>
    ${listOf(mission.objectives).map(({ label, progress, target }) => meter(label, progress, target))}
    ${listOf(mission.contributors).map(
      ({ name, score }) => markup`<p><strong translate="no">${name}</strong> · <b>${number(score)}</b></p>`,
    )}
    ${note(`ต้องมีผู้ร่วมงาน ${number(mission.participantsRequired)} คน · รางวัลกลุ่ม ${number(mission.rewardXp)} EXP`)}
    ${button('claimGroup', claimed ? 'รับผลงานแล้ว' : 'รับผลงานกลุ่ม', {
      primary: true,
      disabled: !ready || claimed,
      data: { instance: instanceId },
    })}
    ${claimed && startMarkup(state, mission)}`;
}

/**
 * A mission can be started by the leader, after the cooldown and while starts remain today. The
 * hint follows that order: a member who isn't the leader reads about the leader even while a
 * cooldown runs.
 */
function startMarkup({ time }: StateSnapshot, { leader, cooldownUntil, remainingToday }: GroupMissionView): Markup {
  // Measured against the snapshot's time, not the local clock.
  const wait = remaining(cooldownUntil, time);
  const hint = (): string => {
    if (!leader) return 'หัวหน้ากลุ่มเป็นผู้เลือกงานใหม่';
    return wait ? `รอบใหม่ใน ${clock(wait)}` : `วันนี้เริ่มได้อีก ${number(remainingToday)} รอบ`;
  };
  // The negated comparison also disables the buttons if remainingToday is undefined, where a test
  // for <= 0 would be false and leave them enabled.
  return markup`
    <div class="su-actions">${Object.values(GROUP_MISSIONS).map(({ id, name }) =>
      button('startGroup', name, { disabled: !leader || wait > 0 || !(remainingToday > 0), data: { mission: id } }),
    )}</div>${note(hint())}`;
}

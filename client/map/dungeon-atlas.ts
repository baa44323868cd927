/*
 * Presents the dungeon on the map: a card with its route and status, and a dialog with all the
 * details. Numbers and names come from the dungeon's rules, items and recipes, so the texts follow
 * a change there. `showDungeonChoice` fills a panel supplied by an atlas and passes its `walk`
 * function on to the dialog, so both buttons start the same journey. Nothing is kept between
 * calls; the entrance is looked up each time the card is drawn.
 */
import { ITEMS } from '../../shared/items/rules.ts';
import {
  SAKURA_LOOT_TEXT,
  SAKURA_ROOMS,
  SAKURA_SET,
  SAKURA_STORY,
  SAMURAI,
} from '../../shared/dungeon/samurai-dungeon.ts';
import { RECIPES } from '../../shared/items/customization.ts';
import { grouped } from '../../shared/kit/numbers.ts';
import type { Send } from '../../shared/types/commands.ts';
import type { WorldObject } from '../../shared/types/world.ts';
import { objectsOn } from '../../shared/world/world.ts';
import { closeBesides } from '../kit/dialog.ts';
import { type Markup, markup, type MarkupValue } from '../kit/drawing/markup.ts';
import { press } from '../kit/pressing/press.ts';

/** The dungeon's card: whether it is open, the route, and advice for parties. */

const MINUTE = 60_000;

/** Functions of the map for its cards. */
export interface MapActions {
  /**
   * Used here to send the `travel` command to the entrance.
   */
  send: Send;
  /** Closes the map. */
  close(): void;
}

/**
 * Gives an empty list if the map has no such object, so callers have to cope with a missing
 * entrance.
 */
export const dungeonEntries = (): WorldObject[] => objectsOn('khlongtoei').filter(({ id }) => id === 'sakura-entry');

/**
 * Changes only the wording: walking to the entrance stays possible before the release.
 */
export const dungeonStatus = (): string =>
  SAMURAI.releaseReady ? 'เปิดให้ลงดันเจี้ยน' : 'ดันเจี้ยนอยู่ระหว่างพัฒนา · เดินไปดูทางเข้าได้';

/** The price of a key. */
export function keyPrice(): string {
  const { materials, fee } = RECIPES[SAMURAI.key]!;
  // The amounts are told apart by their order alone. The recipe has to list key fragments, iron
  // and rope in this order, or the numbers appear beside the wrong materials.
  const [fragments, iron, rope] = Object.values(materials);
  return `เศษกุญแจ ${fragments} + เศษเหล็ก ${iron} + เชือก ${rope} + ${grouped(fee)} ทอง`;
}

/**
 * If only one cooldown is set, both are still named: 600,000 ms after success and 0 after failure
 * read as 10 and 0 minutes. Only when both are 0 does the text say that there is no wait.
 */
const waiting = ({ successCooldown, failureCooldown }: typeof SAMURAI): string =>
  successCooldown || failureCooldown
    ? `รอหลังสำเร็จ ${successCooldown / MINUTE} นาที / ล้มเหลว ${failureCooldown / MINUTE} นาที`
    : 'ไม่มีเวลารอหลังจบรอบ';

/**
 * Returns the dialog's sections in reading order. Each room adds a section of its own, numbered
 * from 1, so the list grows with `SAKURA_ROOMS`. The set's section joins the piece counts of all
 * bonuses, so 2, 4 and 7 would read "2/4/7", but quotes only the label of the last one. The set
 * therefore needs at least one bonus, with the most important at the end.
 */
function facts(): [heading: string, text: MarkupValue][] {
  const { minLevel, minPlayers, maxPlayers, maxMs, key } = SAMURAI;
  return [
    ['ตำนานสำนัก', SAKURA_STORY],
    [
      'เตรียมตัวเข้าดันเจี้ยน',
      `แนะนำ Lv.${minLevel}+ · ปาร์ตี้ ${minPlayers}–${maxPlayers} คน · เวลาสูงสุด ${maxMs / MINUTE} นาที`,
    ],
    ['รวมปาร์ตี้', 'สร้างและชวนปาร์ตี้ได้เมื่ออยู่ในห้องสำนักเดียวกัน ออกจากพื้นที่: หัวหน้ายกเลิกปาร์ตี้ สมาชิกออกจากปาร์ตี้'],
    ['กุญแจผนึก', `หัวหน้าใช้กุญแจ 1 ดอกสำหรับทั้งปาร์ตี้ · คราฟที่ช่างเอก Lv.${RECIPES[key]!.minLevel}: ${keyPrice()}`],
    ...Object.values(SAKURA_ROOMS).map(({ name, hint }, i): [string, Markup] => [
      `ห้องที่ ${i + 1}`,
      markup`<b>${name}</b>: <span>${hint}</span>`,
    ]),
    ['บอสและคูลดาวน์', `ผ่านห้องสุ่มทั้งสามแล้วพบขุนดาบอาคุมะ · ตายไม่ได้รางวัล · ${waiting(SAMURAI)}`],
    ['รางวัลต่อปาร์ตี้', SAKURA_LOOT_TEXT],
    [
      'ชุดเจ็ดสัตย์',
      `เซ็ต Lv.${ITEMS.sakuraKatana!.minLevel} ${SAKURA_SET.name} · โบนัส ${SAKURA_SET.bonuses.map(({ pieces }) => pieces).join('/')} ชิ้น · ${SAKURA_SET.bonuses.at(-1)!.label}`,
    ],
    ['สถานะดันเจี้ยน', dungeonStatus()],
  ];
}

/**
 * Shared by the card and the dialog.
 */
const building = markup`<img class="dungeon-building" src="/assets/sakura-dojo-pixel-v4/building.png"
  alt="ตึกสำนักดาบคุ้งซากุระ ทางเข้าดันเจี้ยนเงาซากุระ" />`;

/** The possible rooms before the boss. */
function flow(): Markup {
  const { minLevel, minPlayers, maxPlayers, maxMs } = SAMURAI;
  // The steps have fixed names because rooms and their order are drawn anew each round; the rooms
  // that may come up are listed separately below them.
  const steps = ['สำนัก', 'ห้องสุ่ม 1', 'ห้องสุ่ม 2', 'ห้องสุ่ม 3', 'อาคุมะ'];
  return markup`
    <section class="story-dungeon-flow"><h4>เส้นทางในดันเจี้ยน</h4>
      <p>Lv.${minLevel}+ · ${minPlayers}–${maxPlayers} คน · ${maxMs / MINUTE} นาที</p>
      <ol>${steps.map((step) => markup`<li>${step}</li>`)}</ol>
      <p class="muted">ชนิดห้องและลำดับสุ่มในแต่ละรอบ</p>
      <details><summary>ห้องที่อาจพบ</summary>
        ${Object.values(SAKURA_ROOMS).map(({ name, hint }) => markup`<p><b>${name}</b><br />${hint}</p>`)}</details>
    </section>`;
}

/**
 * Replaces the panel's whole content, so it can be called for a card that already shows something
 * else. The buttons are found by their data attributes after the markup is in place.
 */
export function showDungeonChoice(panel: HTMLElement, actions: MapActions): void {
  const [entrance] = dungeonEntries();

  function walk(): void {
    // Without an entrance the button does nothing and the map stays open.
    if (!entrance) return;
    const { mapId, x, y } = entrance;
    actions.close();
    // The target makes the player walk up to the entrance itself, not merely to its map.
    void actions.send('travel', { destination: mapId, target: { x, y } });
  }

  panel.classList.add('dungeon-choice');
  panel.innerHTML = markup`
    <header class="story-place-cover story-dungeon-cover">
      <small class="story-place-eyebrow">คลองเตย · สำนักดาบคุ้งซากุระ</small>${building}<h3>${SAMURAI.name}</h3></header>
    <div class="story-place-content">${flow()}
      <p>ทางเข้าสำนักดาบคุ้งซากุระ · คลองเตย</p><p class="dungeon-status">${dungeonStatus()}</p>
      <div class="story-place-actions">
        <button type="button" class="button" data-dungeon-walk>เดินไปทางเข้าทันที</button>
        <button type="button" class="button-quiet" data-dungeon-details>อ่านรายละเอียดดันเจี้ยน</button></div></div>`.text;
  press(panel, '[data-dungeon-walk]', walk);
  press(panel, '[data-dungeon-details]', () => showDetails(panel, walk));
}

/** Opens the details inside the card, so that they are removed with it. */
function showDetails(panel: HTMLElement, walk: () => void): void {
  const dialog = document.createElement('dialog');
  dialog.className = 'dialog dungeon-atlas-dialog';
  // Refers to the heading's id in the markup below. The id stays unique as long as closed dialogs
  // are removed.
  dialog.setAttribute('aria-labelledby', 'dungeon-details-title');
  dialog.innerHTML = markup`
    ${building}<h3 id="dungeon-details-title">${SAMURAI.name}</h3>
    <div class="dungeon-facts">${facts().map(
      ([heading, text]) => markup`<section class="card"><h4>${heading}</h4><p>${text}</p></section>`,
    )}</div>
    <footer><button type="button" class="button" data-way>เดินไปทางเข้า</button>
      <button type="button" class="button-quiet" data-back>กลับไปแผนที่</button></footer>`.text;
  closeBesides(dialog);
  // The event follows each way of closing, be it a button or the Escape key, so removal is needed
  // in this one place only.
  dialog.addEventListener('close', () => dialog.remove());
  press(dialog, '[data-way]', () => {
    // Closed first, because `walk` may close the map that contains the dialog.
    dialog.close();
    walk();
  });
  press(dialog, '[data-back]', () => dialog.close());
  // Has to come before `showModal`, which throws for a dialog outside the document.
  panel.append(dialog);
  dialog.showModal();
}

/*
 * Keeps two kinds of stored choices: medicine settings for each character, and enemy keys for each
 * character and map. `sync` sends what is stored, while the window sends what the form holds and
 * stores it only after the server accepts it. The window is two dialogs: the main form, and a
 * picker on top of it whose checkboxes hold the enemy choice until the form is saved. `opened`
 * remembers the character and map the form was filled for, and saving is refused once either has
 * changed.
 */
import { RULES } from '../../../shared/items/play-rules.ts';
import { makeDialog } from '../../kit/dialog.ts';
import { own } from '../../../shared/kit/own.ts';
import type { CommandResult } from '../../../shared/types/commands.ts';
import type { AutoTarget, StateSnapshot } from '../../../shared/types/snapshot.ts';
import { DUNGEON_RUN } from '../../../shared/world/tables.ts';
import type { Game } from '../../core/game.ts';
import { readPreference, writePreference } from '../../kit/local-preferences.ts';
import type { Widgets } from '../../core/widgets.ts';
import { flag, type Markup, markup, NOTHING } from '../../kit/drawing/markup.ts';
import { hold, press } from '../../kit/pressing/press.ts';
import { AUTO_TARGET_PORTRAITS } from './auto-target-portraits.ts';
import { write } from '../../kit/drawing/write.ts';

/**
 * The Auto settings: which enemies to fight and when to use medicine. Stored on this device for each character, checked
 * by the server.
 */

export interface AutoSettings {
  /**
   * Each switch is paired with the threshold below it. As the labels in `ROWS` tell the player,
   * `hp` applies at or below its percentage, `infection` and `fatigue` at or above theirs.
   */
  medicine: boolean;
  hp: number;
  serum: boolean;
  infection: number;
  energy: boolean;
  fatigue: number;
}

/**
 * Stands in for a threshold that is missing or not acceptable.
 */
const USUAL_PERCENT = 50;

/**
 * The first two entries of a row are both keys of `AutoSettings` and names of form inputs. A new
 * row therefore also needs its fields in the interface and in `normalizeAutoSettings`.
 */
const ROWS = [
  ['medicine', 'hp', 'ใช้ยาอัตโนมัติ', 'เลือดเหลือไม่เกิน (%)'],
  ['serum', 'infection', 'ใช้เซรุ่มอัตโนมัติ', 'ไวรัสตั้งแต่ (%)'],
  ['energy', 'fatigue', 'ใช้ชูกำลังอัตโนมัติ', 'ความเหนื่อยตั้งแต่ (%)'],
] as const;

const CHANGED = 'แผนที่เปลี่ยนแล้ว กรุณาปิดแล้วเปิดตั้งค่าใหม่';
const CHANGED_SKILLS = 'ตัวละครหรือแผนที่เปลี่ยนแล้ว กรุณาปิดแล้วเปิดตั้งค่าใหม่';

/** Makes a complete record of any stored value; thresholds are whole numbers from 1 to 99. */
export function normalizeAutoSettings(value: unknown): AutoSettings {
  const stored = (typeof value === 'object' && value ? value : {}) as Record<string, unknown>;
  // Unacceptable values are replaced, not clamped: 30 stays 30, but 0, 100, 45.5 and the string
  // "30" all become 50.
  const percent = (limit: unknown): number =>
    Number.isInteger(limit) && (limit as number) >= 1 && (limit as number) <= 99 ? (limit as number) : USUAL_PERCENT;
  // Only a real `true` switches something on, so damaged or missing data leaves medicine unused.
  return {
    medicine: stored.medicine === true,
    hp: percent(stored.hp),
    serum: stored.serum === true,
    infection: percent(stored.infection),
    energy: stored.energy === true,
    fatigue: percent(stored.fatigue),
  };
}

const settingsKey = (playerId: string): string => `auto-settings:${playerId}`;
/** Each run under the school has rooms of its own; what was chosen in one holds for the next. */
const targetsKey = (playerId: string, mapId: string): string =>
  `auto-targets:${playerId}:${mapId.startsWith(DUNGEON_RUN) ? DUNGEON_RUN : mapId}`;

/**
 * Null means that nothing was ever chosen here, which `targetCard` shows as everything ticked. An
 * empty array is a choice of its own: fight nothing.
 */
function storedTargets(playerId: string, mapId: string): string[] | null {
  const keys = readPreference(targetsKey(playerId, mapId));
  return Array.isArray(keys) ? keys : null;
}

const MAIN = markup`
  <form class="auto-settings-form">
    <header><h2>ตั้งค่าการต่อสู้</h2><button type="button" class="icon-button" data-close aria-label="ปิด">×</button></header>
    <details class="auto-skills" hidden><summary>สกิลอาชีพ · ผู้รับและของที่ใช้</summary>
      <div class="auto-skill-fields"></div><p class="muted">ตัวเลือกนี้ใช้กับสกิลครั้งถัดไป</p></details>
    <button type="button" class="button-quiet auto-pick" data-pick><span>เลือกซอมบี้ที่จะตี</span>
      <b data-target-count></b><span aria-hidden="true">›</span></button>
    ${ROWS.map(
      ([use, limit, label, condition]) => markup`
      <div class="auto-rule"><label><input type="checkbox" name="${use}" /><span>${label}</span></label>
        <label class="field"><span>${condition}</span>
          <input type="number" name="${limit}" required min="1" max="99" step="1" inputmode="numeric" /></label></div>`,
    )}
    <p class="muted">ทำงานขณะเปิด Auto เท่านั้น ใช้ยา เซรุ่ม และชูกำลัง (ใช้เวลา ${RULES.consumingMs / 1000} วินาที) ชนิดที่ตั้งค่าใช้ด่วนในกระเป๋า เมื่อของหมดจะข้ามการใช้</p>
    <p class="muted">บันทึกแยกตามตัวละครบนอุปกรณ์นี้</p>
    <p class="error-line" role="status" data-status></p>
    <button type="submit" class="button">บันทึก</button>
  </form>`;

/**
 * The two `data-check` buttons share one handler that turns the attribute into a boolean, so "1"
 * ticks every box and the empty string clears them.
 */
const PICKER = markup`
  <header><h2>เลือกซอมบี้ที่จะตี</h2>
    <button type="button" class="icon-button" data-cancel aria-label="ปิดหน้าต่างเลือกซอมบี้">×</button></header>
  <div class="auto-target-head"><strong data-map-label></strong><span>เลือกแล้ว</span> <b data-target-count></b>
    <button type="button" class="button-quiet" data-check="1">เลือกทั้งหมด</button>
    <button type="button" class="button-quiet" data-check="">เอาออกทั้งหมด</button></div>
  <div class="auto-targets"></div>
  <p class="muted">Auto จะตีเฉพาะชนิดที่ติ๊กไว้ หากเอาออกทั้งหมดจะรอโดยไม่โจมตี รายการรวมชนิดที่กำลังรอเกิดใหม่</p>
  <footer><button type="button" class="button-quiet" data-cancel>ยกเลิก</button>
    <button type="button" class="button" data-confirm>ยืนยันการเลือก</button></footer>`;

function targetCard(target: AutoTarget, chosen: string[] | null): Markup {
  const { key, name, skinId, boss, minLevel, maxLevel, alive } = target;
  const portrait = own(AUTO_TARGET_PORTRAITS, skinId);
  const badge = boss ? 'BOSS' : 'Z';
  // Equal levels are shown once: 3 and 3 give "Lv.3", 3 and 7 give "Lv.3–7".
  const levels = `Lv.${minLevel}${maxLevel === minLevel ? '' : `–${maxLevel}`}`;
  return markup`
    <label class="auto-target"><input type="checkbox" value="${key}"${flag('checked', !chosen || chosen.includes(key))} />
      <span class="auto-target-badge" data-badge="${badge}">${
        portrait
          ? markup`<img src="${portrait}" alt="" width="40" height="48" loading="lazy" decoding="async" />`
          : badge
      }</span>
      <span><strong>${name}</strong><small>${levels} · ${alive > 0 ? `อยู่ในแผนที่ ${alive} ตัว` : 'กำลังรอเกิดใหม่'}</small></span>
    </label>`;
}

/**
 * Key events are stopped at the dialog while bubbling, so fields inside still receive them but
 * bubbling listeners further out don't.
 */
function newDialog(className: string, label: string, content: Markup): HTMLDialogElement {
  const dialog = makeDialog(className, label, content);
  // The game must not walk on the letters typed here.
  for (const type of ['keydown', 'keyup']) dialog.addEventListener(type, (event) => event.stopPropagation());
  return dialog;
}

type Host = Pick<Game, 'state' | 'connected' | 'bring' | 'send'>;

export function mountAutoSettings(game: Host): Widgets['autoSettings'] {
  let open: (() => void) | undefined;
  // The dialogs are built at the first click and reused afterwards; every click then runs the
  // returned `open`, which fills them afresh.
  document.querySelector('#auto-settings-button')?.addEventListener('click', () => (open ??= settingsWindow(game))());

  return {
    /** Sends the stored settings to the server, or that there are none. */
    async sync(): Promise<CommandResult | undefined> {
      const self = game.state?.self;
      // Before the first snapshot nothing is sent. The caller that switches Auto on treats
      // undefined as no objection and goes on with its own command.
      if (!self) return undefined;
      const { id, mapId } = self;
      const targets = { mapId, keys: storedTargets(id, mapId) };
      // The record that `save` stores also contains targets, but normalizing drops them. The keys
      // stored for the current map are used instead, since the others may belong to another map.
      const settings = { ...normalizeAutoSettings(readPreference(settingsKey(id))), targets };
      return game.send('autoConsumableSettings', { settings });
    },
  };
}

/** Builds the settings and returns what opens them. */
function settingsWindow(game: Host): () => void {
  const dialog = newDialog('auto-settings-dialog', 'ตั้งค่าการต่อสู้', MAIN);
  const picker = newDialog('auto-target-dialog', 'เลือกซอมบี้ที่จะตี', PICKER);
  picker.id = 'auto-target-dialog';
  const form = dialog.querySelector('form')!;
  const skills = dialog.querySelector<HTMLDetailsElement>('.auto-skills')!;
  const status = dialog.querySelector('[data-status]')!;
  const list = picker.querySelector<HTMLElement>('.auto-targets')!;
  const field = (name: string): HTMLInputElement => form.elements.namedItem(name) as HTMLInputElement;
  // Queried anew each time, because `open` replaces the list's contents.
  const boxes = (): HTMLInputElement[] => [...list.querySelectorAll('input')];

  let opened: { playerId: string; mapId: string } | undefined;
  // Ticks as they were when the picker opened, in list order, so that cancelling can restore them.
  let before: boolean[] = [];

  // Shows ticked and total in both dialogs, such as "2/5". Changing `checked` from code fires no
  // change event, so code that does so must call this itself.
  function count(): void {
    const all = boxes();
    const text = `${all.filter(({ checked }) => checked).length}/${all.length}`;
    for (const place of [dialog, picker]) write(place.querySelector('[data-target-count]')!, text);
  }

  const stillThere = (state: StateSnapshot | undefined): boolean =>
    !!state && state.self.id === opened?.playerId && state.self.mapId === opened.mapId;

  // Refills everything from storage and the current snapshot, which discards edits left from an
  // earlier opening that weren't saved. Without a snapshot or connection the window stays shut.
  function open(): void {
    const { state, connected, bring } = game;
    if (!state || !connected) return;
    const { id: playerId, mapId } = state.self;
    opened = { playerId, mapId };
    const extra = bring('survivorSheet')?.getSkillSettingsMarkup?.() ?? NOTHING;
    // The section is hidden when the other widget is absent or has no fields to offer, and folded
    // so that it doesn't reappear expanded.
    skills.hidden = !extra.text.trim();
    if (skills.hidden) skills.open = false;
    skills.querySelector('.auto-skill-fields')!.innerHTML = extra.text;
    const settings = normalizeAutoSettings(readPreference(settingsKey(playerId)));
    for (const [use, limit] of ROWS) {
      field(use).checked = settings[use];
      field(limit).value = String(settings[limit]);
    }
    picker.querySelector('[data-map-label]')!.textContent = state.map?.label || mapId || 'แผนที่ปัจจุบัน';
    const chosen = storedTargets(playerId, mapId);
    const targets = state.autoAttack?.availableTargets ?? [];
    list.innerHTML = targets.length
      ? markup`${targets.map((target) => targetCard(target, chosen))}`.text
      : markup`<p>แผนที่นี้ไม่มีซอมบี้ให้เลือก</p>`.text;
    count();
    status.textContent = '';
    dialog.showModal();
  }

  async function save(): Promise<void> {
    const { state, connected } = game;
    // The inputs are required and limited to whole numbers from 1 to 99, so an empty field stops
    // here with the browser's own message instead of being saved as the usual percentage.
    if (!form.reportValidity() || !state || !connected) return;
    // The ticked keys were listed for the map in `opened`; after a change of map or character they
    // would be sent and stored for the wrong one.
    if (!stillThere(state)) {
      status.textContent = CHANGED;
      return;
    }
    const { playerId, mapId } = opened!;
    const typed = Object.fromEntries(
      ROWS.flatMap(([use, limit]) => [
        [use, field(use).checked],
        [limit, field(limit).valueAsNumber],
      ]),
    );
    // `flatMap` keeps the value of a ticked box and drops the empty array of an unticked one.
    const keys = boxes().flatMap(({ checked, value }) => (checked ? value : []));
    const settings = { ...normalizeAutoSettings(typed), targets: { mapId, keys } };
    const submit = form.querySelector<HTMLButtonElement>('[type="submit"]')!;
    // Held while the answer is pending so that the form isn't sent twice; `finally` releases it
    // even if sending throws.
    hold(submit, true);
    try {
      const reply = await game.send('autoConsumableSettings', { settings });
      // Stored only after acceptance, so that `sync` doesn't later send settings the server
      // refused. On refusal the dialog stays open with the input intact.
      if (reply?.ok) {
        writePreference(settingsKey(playerId), settings);
        writePreference(targetsKey(playerId, mapId), keys);
        dialog.close();
      } else status.textContent = reply?.error || 'บันทึกไม่สำเร็จ';
    } finally {
      hold(submit, false);
    }
  }

  // Also runs whenever the main dialog closes, usually with the picker already shut. The early
  // return then keeps a confirmed choice from being undone.
  function cancelPicking(): void {
    if (!picker.open) return;
    boxes().forEach((box, i) => (box.checked = before[i] ?? box.checked));
    count();
    picker.close();
  }

  form.addEventListener('submit', (event) => {
    event.preventDefault();
    void save();
  });
  press(dialog, '[data-close]', () => dialog.close());
  press(dialog, '[data-pick]', () => {
    before = boxes().map(({ checked }) => checked);
    picker.showModal();
  });
  dialog.addEventListener('close', cancelPicking);
  // Skill fields take effect as soon as they change, through the other widget, and aren't part of
  // what `save` sends.
  skills.addEventListener('change', (event) => {
    if (!game.connected || !stillThere(game.state)) status.textContent = CHANGED_SKILLS;
    else if ((event.target as Element).hasAttribute('data-up-field'))
      game.bring('survivorSheet')?.handleSkillSettingsChange?.(event);
  });

  press(picker, '[data-cancel]', cancelPicking);
  // Confirming only closes the picker; the ticks stay in its boxes until the main form is
  // submitted.
  press(picker, '[data-confirm]', () => picker.close());
  press(picker, '[data-check]', ({ dataset }) => {
    for (const box of boxes()) box.checked = !!dataset.check;
    count();
  });
  // Escape would close the picker with the new ticks kept. The default is stopped so that it
  // restores the old ones like the cancel buttons.
  picker.addEventListener('cancel', (event) => {
    event.preventDefault();
    cancelPicking();
  });
  list.addEventListener('change', count);
  // Error events of pictures don't bubble, so listen in the capture phase.
  list.addEventListener(
    'error',
    ({ target }) => {
      // Setting the text removes the broken picture and leaves the same letters that enemies
      // without a portrait get.
      const badge = (target as Element).closest<HTMLElement>('[data-badge]');
      if (badge) badge.textContent = badge.dataset.badge!;
    },
    true,
  );

  return open;
}

/*
 * Draws one list of keys for each action and ties the lists to the stored shortcuts. The action's
 * name travels in `data-game-shortcut`, from the markup to the handlers and to `render`. Both a
 * new choice and the reset run through `change`, which reports the outcome and then reads the
 * stored keys back into the lists.
 */
import { type Markup, markup } from '../kit/drawing/markup.ts';
import {
  readShortcuts,
  resetShortcuts,
  setShortcut,
  SHORTCUT_ACTIONS,
  SHORTCUT_KEYS,
  shortcutLabel,
  type ShortcutAction,
} from '../core/game-shortcuts.ts';

/** The keyboard section of the settings, with a list of keys for every action. */

const field = ([action, label]: [string, string]): Markup => markup`
  <label class="field"><span>${label}</span>
    <select data-game-shortcut="${action}" aria-label="ปุ่มลัด ${label}">
      ${SHORTCUT_KEYS.map((code) => markup`<option value="${code}">${shortcutLabel(code)}</option>`)}
    </select>
  </label>`;

export const shortcutFields = (): Markup => markup`
  <details>
    <summary>⌨ ปุ่มควบคุม</summary>
    <div class="shortcut-fields">${Object.entries(SHORTCUT_ACTIONS).map(field)}</div>
    <button type="button" class="button-quiet" data-shortcut-reset>คืนค่าปุ่มลัดทั้งหมด</button>
    <p class="service-note" role="status" data-shortcut-status>เลือกปุ่มได้ทุกคำสั่ง · ห้ามใช้ซ้ำ · บันทึกบนอุปกรณ์นี้</p>
  </details>`;

export function bindShortcutFields(dialog: HTMLElement): { signature(): unknown; render(): void } {
  const status = dialog.querySelector('[data-shortcut-status]')!;
  const fields = [...dialog.querySelectorAll<HTMLSelectElement>('[data-game-shortcut]')];

  function render(): void {
    const keys = readShortcuts();
    for (const select of fields) select.value = keys[select.dataset.gameShortcut as ShortcutAction];
  }

  /** Afterwards the lists show what is stored, whether the change worked or not. */
  function change(work: () => string): void {
    // Holds the failure text beforehand, so it is what the user reads if `work` throws. The error
    // itself still goes on to the caller.
    let told = 'บันทึกไม่สำเร็จ กรุณาลองอีกครั้ง';
    try {
      told = work();
    } finally {
      status.textContent = told;
      render();
    }
  }

  // A refused key makes `setShortcut` return false; the redraw in `change` then puts the list back
  // to the stored key.
  for (const select of fields)
    select.addEventListener('change', () =>
      change(() => (setShortcut(select.dataset.gameShortcut!, select.value) ? 'บันทึกปุ่มลัดแล้ว' : 'ปุ่มนี้ถูกใช้อยู่ เลือกปุ่มอื่น')),
    );
  dialog.querySelector('[data-shortcut-reset]')!.addEventListener('click', () =>
    change(() => {
      resetShortcuts();
      return 'คืนค่า Z / R / B แล้ว';
    }),
  );

  // The stored keys serve as the signature, so a changed key makes the dialog redraw.
  return { signature: readShortcuts, render };
}

/*
 * Builds the form in which a player picks keys for five actions, one select per action. It only
 * returns markup and attaches no listeners, so a choice is known to others by the data attributes
 * on the select. Without bindings the defaults are shown.
 */
import {
  DEFAULT_SHORTCUTS,
  SHORTCUT_ACTIONS,
  SHORTCUT_KEYS,
  type ShortcutAction,
  shortcutLabel,
  type Shortcuts,
} from '../../../core/game-shortcuts.ts';
import { flag, type Markup, markup } from '../../../kit/drawing/markup.ts';
import { note } from './journal-markup.ts';
import { survivorArt } from '../skills/survivor-art.ts';

/** Settings of the keys for skills, shown where skills are chosen. */

const EDITED: readonly ShortcutAction[] = ['stats', 'skill1', 'skill2', 'skill3', 'weaponSkill'];

export const survivorShortcutMarkup = (bindings: Shortcuts = DEFAULT_SHORTCUTS): Markup => markup`
  <header class="su-page-head">${survivorArt('systems', 'shortcuts')}
    <div><h3>ปุ่มที่คุณใช้จริง</h3>
      <p>เลือกปุ่มใหม่ บันทึกทันทีในอุปกรณ์นี้ · ปุ่มซ้ำจะไม่ถูกบันทึก</p></div></header>
  <div class="su-fields">${EDITED.map((action) => keyField(action, bindings))}</div>
  ${note('ปุ่มเดิน โจมตี และเมนูอื่นแก้ได้ในการตั้งค่าเกม · ปุ่มบนแถบสกิลจะเปลี่ยนตามที่คุณตั้ง')}`;

/**
 * The key bound to this action is preselected. Keys held by others stay selectable and only get a
 * suffix.
 */
function keyField(action: ShortcutAction, bindings: Shortcuts): Markup {
  const label = SHORTCUT_ACTIONS[action];
  // Looks at all bindings, not just the edited ones, so a key used for walking is marked too. The
  // action's own key is left out, or it would be marked as taken by itself.
  const taken = new Set(Object.entries(bindings).flatMap(([other, code]) => (other === action ? [] : code)));
  return markup`
    <label class="field">${label}<select aria-label="${label}" data-survivor-shortcut="${action}" data-up-field="shortcut-${action}">
      ${SHORTCUT_KEYS.map(
        (code) =>
          markup`<option value="${code}"${flag('selected', code === bindings[action])}>${shortcutLabel(code)}${taken.has(code) && ' · ถูกใช้อยู่'}</option>`,
      )}</select></label>`;
}

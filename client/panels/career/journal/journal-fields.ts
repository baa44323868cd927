/*
 * Takes the events of the journal's fields. Radio items, shortcuts and build slots wait for a
 * change event and then redraw; other fields name a property of the view in upField and are stored
 * at every event that arrives.
 */
import { readShortcuts, setShortcut, SHORTCUT_ACTIONS, type ShortcutAction } from '../../../core/game-shortcuts.ts';
import { changeDraft, type Journal } from './journal-actions.ts';
import { assign } from '../../../../shared/kit/assign.ts';

/** Stores the value of a field where its `data-` attributes say. */
export function changeField(journal: Journal, event: Event): void {
  const { view } = journal;
  const field = event.target as HTMLInputElement | HTMLSelectElement;
  const { upField = '', roleField, slot, radioItem, survivorShortcut } = field.dataset;
  const settled = event.type === 'change';
  if (radioItem || survivorShortcut || roleField) {
    if (!settled) return;
    if (radioItem) view.radioItemIds = { ...view.radioItemIds, [radioItem]: field.value };
    if (survivorShortcut) journal.say(bindKey(survivorShortcut, field.value));
    if (roleField === 'slot') changeDraft(journal, ({ slots }) => (slots[Number(slot)] = field.value));
    return journal.redraw();
  }
  // Only a property that the view itself already has is set; other names are ignored.
  if (!Object.hasOwn(view, upField)) return;
  const several = field instanceof HTMLSelectElement && field.multiple;
  const value = several ? Array.from(field.selectedOptions, (option) => option.value) : field.value;
  assign(view, { [upField]: value });
  // A settled choice in a list redraws at once, while typing goes through update, which waits
  // while the field is in use.
  if (settled && field instanceof HTMLSelectElement) journal.redraw();
  else journal.update();
}

function bindKey(action: string, code: string): string {
  // Finds another action with this key, to name it if setShortcut refuses. The action's own key
  // doesn't count as taken.
  const taken = Object.entries(readShortcuts()).find(([other, bound]) => other !== action && bound === code);
  if (setShortcut(action, code)) return 'บันทึกปุ่มลัดแล้ว';
  return `ปุ่มนี้ถูกใช้โดย ${taken ? SHORTCUT_ACTIONS[taken[0] as ShortcutAction] : 'คำสั่งอื่น'} · เลือกปุ่มอื่น`;
}

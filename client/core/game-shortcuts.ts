/** The player's keys: which physical key does what, and the hints that tell so. */

const ROWS = [
  ['auto', 'KeyZ', 'Auto', 'auto-attack-button'],
  ['vehicle', 'KeyR', 'ขึ้นรถ', 'vehicle-shortcut'],
  ['emote', 'KeyB', 'Emote', 'emote-button'],
  ['medicine', 'KeyE', 'ใช้ยาด่วน', 'quick-medicine-button'],
  ['serum', 'KeyH', 'ใช้เซรุ่ม', 'quick-serum-button'],
  ['energy', 'KeyG', 'ใช้ชูกำลัง', 'quick-energy-button'],
  ['attack', 'Space', 'โจมตี', 'attack-button'],
  ['interact', 'KeyF', 'โต้ตอบ', 'nearby-button'],
  ['stats', 'KeyC', 'สมุดบันทึกผู้รอดชีวิต', ''],
  ['bag', 'KeyI', 'สัมภาระ', 'bag-shortcut'],
  ['map', 'KeyM', 'แผนที่', ''],
  ['pets', 'KeyP', 'สัตว์เลี้ยง', ''],
  ['journal', 'KeyJ', 'ภารกิจ', ''],
  ['up', 'KeyW', 'เดินขึ้น', ''],
  ['left', 'KeyA', 'เดินซ้าย', ''],
  ['down', 'KeyS', 'เดินลง', ''],
  ['right', 'KeyD', 'เดินขวา', ''],
  ['skill1', 'Digit1', 'สกิลบิลด์ช่อง 1', 'survivor-skill-0'],
  ['skill2', 'Digit2', 'สกิลบิลด์ช่อง 2', 'survivor-skill-1'],
  ['skill3', 'Digit3', 'สกิลบิลด์ช่อง 3', 'survivor-skill-2'],
  ['weaponSkill', 'KeyV', 'วิชาอาวุธ', 'survivor-weapon-skill'],
] as const;

export type ShortcutAction = (typeof ROWS)[number][0];
export type Shortcuts = Record<ShortcutAction, string>;

const column = (index: 1 | 2): Readonly<Shortcuts> =>
  Object.freeze(Object.fromEntries(ROWS.map((row) => [row[0], row[index]])) as Shortcuts);

export const DEFAULT_SHORTCUTS = column(1);
export const SHORTCUT_ACTIONS = column(2);
export const SHORTCUT_BUTTONS: Readonly<Partial<Shortcuts>> = Object.freeze(
  Object.fromEntries(ROWS.filter((row) => row[3]).map((row) => [row[0], row[3]])) as Partial<Shortcuts>,
);

export const SHORTCUT_KEYS: readonly string[] = Object.freeze([
  'Space',
  ...Array.from('ABCDEFGHIJKLMNOPQRSTUVWXYZ', (letter) => `Key${letter}`),
  ...Array.from('0123456789', (digit) => `Digit${digit}`),
]);

const ACTIONS = Object.keys(DEFAULT_SHORTCUTS) as ShortcutAction[];
/** Added later: players may already have given these keys to other actions, and their choice wins. */
const LATER: ShortcutAction[] = ['serum', 'energy', 'skill1', 'skill2', 'skill3', 'weaponSkill'];
const STORAGE_KEY = 'vsp-game-shortcuts-v1';

const isKey = (code: unknown): code is string => SHORTCUT_KEYS.includes(code as string);
const firstFree = (used: ReadonlySet<unknown>, first: readonly string[] = []): string =>
  [...first, ...SHORTCUT_KEYS].find((code) => !used.has(code))!;

/** Makes a complete table of distinct keys from any stored value, keeping as much of it as possible. */
export function normalizeShortcuts(value: unknown): Shortcuts {
  const result: Shortcuts = { ...DEFAULT_SHORTCUTS };
  if (typeof value !== 'object' || value === null) return result;
  const stored = value as Record<string, unknown>;
  for (const action of LATER) {
    if (isKey(stored[action])) continue;
    const taken = Object.entries(stored).some(([name, code]) => name !== action && code === result[action]);
    if (taken) result[action] = firstFree(new Set([...Object.values(stored), ...Object.values(result)]));
  }
  const used = new Set(ACTIONS.filter((action) => !isKey(stored[action])).map((action) => result[action]));
  for (const action of ACTIONS) {
    const code = stored[action];
    if (!isKey(code)) continue;
    result[action] = used.has(code) ? firstFree(used, [DEFAULT_SHORTCUTS[action]]) : code;
    used.add(result[action]);
  }
  return result;
}

export function readShortcuts(): Shortcuts {
  try {
    return normalizeShortcuts(JSON.parse(localStorage.getItem(STORAGE_KEY) ?? 'null'));
  } catch {
    return { ...DEFAULT_SHORTCUTS };
  }
}

const announce = (): boolean => window.dispatchEvent(new Event('game-shortcuts-change'));

/** Returns false if the key is taken. Throws if the device can't store it. */
export function setShortcut(action: string, code: string): boolean {
  const bindings = readShortcuts();
  if (!Object.hasOwn(bindings, action) || !isKey(code)) return false;
  if (ACTIONS.some((other) => other !== action && bindings[other] === code)) return false;
  bindings[action as ShortcutAction] = code;
  localStorage.setItem(STORAGE_KEY, JSON.stringify(bindings));
  announce();
  return true;
}

export function resetShortcuts(): void {
  localStorage.removeItem(STORAGE_KEY);
  announce();
}

export const shortcutLabel = (code: string): string => code.replace(/^(Key|Digit)/, '');

const TIP: ShortcutAction[] = ['attack', 'medicine', 'stats', 'bag', 'map', 'pets', 'journal'];

/** Shows the bound keys on the HUD and keeps them up to date until the returned function is called. */
export function mountShortcutHints(root: ParentNode = document): () => void {
  const write = (): void => {
    const bindings = readShortcuts();
    for (const [action, id] of Object.entries(SHORTCUT_BUTTONS)) {
      const button = root.querySelector(`#${id}`);
      if (button) hintOf(button).textContent = shortcutLabel(bindings[action as ShortcutAction]);
    }
    const tip = root.querySelector('.control-tip');
    if (tip) tip.replaceChildren(...movementTip(bindings));
  };
  write();
  window.addEventListener('game-shortcuts-change', write);
  return () => window.removeEventListener('game-shortcuts-change', write);
}

function keyCap(text = '', className = ''): HTMLElement {
  const cap = document.createElement('kbd');
  cap.className = className;
  cap.textContent = text;
  return cap;
}

function hintOf(button: Element): Element {
  const known = button.querySelector('.shortcut-hint');
  if (known) return known;
  const hint = keyCap('', 'shortcut-hint');
  button.append(hint);
  return hint;
}

function movementTip(bindings: Shortcuts): Node[] {
  const cap = (action: ShortcutAction): HTMLElement => keyCap(shortcutLabel(bindings[action]));
  const group = document.createElement('span');
  group.append(cap('left'), cap('down'), cap('right'));
  const text = document.createElement('p');
  const small = document.createElement('small');
  small.textContent = TIP.map((action) => `${shortcutLabel(bindings[action])} ${SHORTCUT_ACTIONS[action]}`).join(' · ');
  text.append('เดิน หรือคลิกบนพื้น', document.createElement('br'), small);
  return [cap('up'), group, text];
}

/*
 * Mounts a modal journal and a skill bar, and keeps both in step with the latest snapshot. Presses
 * and field changes either alter the shared `view` or go through `dispatch`, and both ways end in
 * a new drawing. While a command runs or a ground point is picked, `lock` holds the controls that
 * would start another. Drawing is put off while the player presses, scrolls or uses a select, and
 * made up for afterwards. A question about items is a promise held in `pending`, which closing the
 * journal answers with no.
 */
import type { CommandResult, Send } from '../../../shared/types/commands.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import { own } from '../../../shared/kit/own.ts';
import type { Point } from '../../../shared/types/world.ts';
import {
  readShortcuts,
  setShortcut,
  SHORTCUT_ACTIONS,
  type ShortcutAction,
  shortcutLabel,
} from '../../hud/game-shortcuts.ts';
import { write } from '../../hud/write.ts';
import { type Markup, NOTHING } from '../../kit/markup.ts';
import { press } from '../../kit/press.ts';
import { redrawSteadily } from '../quests/focus.ts';
import type { AppearanceStudio } from './appearance-studio.ts';
import { type MountPortrait, mountCharacterPortrait, type CharacterPortrait } from './character-portrait.ts';
import { ACTIONS, changeDraft, type Destination, type Journal } from './journal-actions.ts';
import { JOURNAL_NAME, survivorUpgradeMarkup, TABS } from './journal-frame.ts';
import { createRegion } from './journal-region.ts';
import { createSurvivorViewContext, type JournalTab, type ShownView } from './journal-view.ts';
import { buildViewOf, roleTreeSignature } from './role-build.ts';
import { createSkillBar } from './skill-bar.ts';
import { hasSkillSlots } from './skill-slots.ts';
import { useSkillSlot, useWeaponTechnique, type SkillHost } from './skill-use.ts';
import { survivorAbilityCommand } from './survivor-ability.ts';
import {
  type PendingItems,
  roleItemsConfirmationMarkup,
  roleLiveMarkup,
  roleSkillSettingsMarkup,
  selectedSkillLiveMarkup,
} from './survivor-role-ui.ts';

/** The survivor's journal and the skill bar: one view of what the player has chosen, and one road for their commands. */

export interface JournalOptions {
  send: Send;
  getState(): StateSnapshot | undefined;
  root: HTMLElement;
  navigate(to: Destination): void;
  /** The player stands still from now on. */
  standStill(): void;
  requestGroundTarget(skill: { skillId: string; range?: number }): Promise<Point | undefined>;
  mountPortrait: MountPortrait;
  studio: AppearanceStudio;
}

export interface SurvivorJournal {
  update(state?: StateSnapshot): void;
  open(tab?: string): void;
  close(): void;
  isOpen(): boolean;
  /** The character is no longer played. */
  reset(): void;
  skillSettings(): Markup;
  changeSkillSetting(event: Event): void;
}

/** A click needs its button until it has been heard. */
const RELEASE_MS = 70;
/**
 * Counted from the last scroll or wheel event, not the first.
 */
const SCROLL_MS = 180;

const FAILED = 'ดำเนินการไม่สำเร็จ';
const UNREACHED = 'ติดต่อเซิร์ฟเวอร์ไม่ได้ กรุณาลองใหม่';

/** These only look about, and serve while a command is on its way. */
const ALWAYS_FREE = new Set(['close', 'tab', 'navigate', 'previewRole']);
/**
 * The fields of `view` that may be changed from outside the journal, through `changeSkillSetting`.
 */
const SKILL_SETTINGS = new Set(['allyId', 'salvageItemIds', 'cacheItemIds', 'materialType']);
const FOCUSABLE = 'button:enabled, input:enabled, select:enabled, summary';

type Field = HTMLInputElement | HTMLSelectElement;

export function mountSurvivorUpgrade(options: JournalOptions): SurvivorJournal {
  const { send, getState, root, navigate, standStill, requestGroundTarget, mountPortrait, studio } = options;
  const context = createSurvivorViewContext();
  // Taken out once and handed on to the skill host and the journal's actions, so changes must be
  // written into this object. A replacement would not be seen by them.
  const { view } = context;
  const layer = document.createElement('div');
  layer.className = 'survivor-layer survivor-upgrade-layer hidden';
  const dialog = document.createElement('section');
  dialog.className = 'survivor-panel panel';
  dialog.tabIndex = -1;
  for (const [name, value] of Object.entries({ role: 'dialog', 'aria-modal': 'true', 'aria-label': JOURNAL_NAME }))
    dialog.setAttribute(name, value);
  layer.append(dialog);

  let state = getState();
  let feedback = '';
  /** A command is on its way, or a point is being picked. */
  let busy = false;
  let aiming = false;
  // The open question about items. Settle it through `answer`, or the skill that waits for the
  // promise never goes on.
  let pending: (PendingItems & { answer(agreed: boolean): void }) | undefined;
  // Signature of the career page as last written. It is undefined for other pages, which makes the
  // career page count as changed on return.
  let shownTree: string | undefined;
  let opener: HTMLElement | null = null;
  let portrait: CharacterPortrait | undefined;
  let pressing = false;
  let scrolling = false;
  let releaseTimer: ReturnType<typeof setTimeout> | undefined;
  let scrollTimer: ReturnType<typeof setTimeout> | undefined;

  // `lock` is handed over for later use: it reads `bar`, which has no value until this call
  // returns, so calling it during creation would throw.
  const bar = createSkillBar(root, lock);
  const region = createRegion(dialog, lock);
  root.append(layer);

  const part = <T extends HTMLElement>(selector: string): T | null => dialog.querySelector<T>(selector);
  const isOpen = (): boolean => !layer.classList.contains('hidden');
  const shownView = (): ShownView => ({ ...view, bindings: readShortcuts() });
  const current = (): StateSnapshot | undefined => getState() ?? state;

  // Drawing

  /** What each control was before a command held it. */
  const held = new WeakMap<HTMLButtonElement, boolean>();

  function lock(): void {
    for (const region of [bar.element, dialog])
      for (const control of region.querySelectorAll<HTMLButtonElement>('[data-up-action]')) {
        if (ALWAYS_FREE.has(control.dataset.upAction!)) continue;
        if (busy || aiming) {
          // Only the first value is kept. A second pass finds the control already disabled by the
          // lock, and recording that would leave it disabled after the release.
          if (!held.has(control)) held.set(control, control.disabled);
          control.disabled = true;
        } else if (held.has(control)) {
          control.disabled = held.get(control)!;
          held.delete(control);
        }
      }
  }

  // Writes the page, then refreshes the live parts, portrait and studio even if the page itself
  // was left standing. `force` overrides every reason to wait, but not a closed journal or a
  // missing state.
  function draw(force = false): void {
    if (!isOpen() || !state) return;
    const choosing = dialog.contains(document.activeElement) && document.activeElement!.matches('select');
    const careers = !pending && view.tab === 'roles' && !!buildViewOf(state.self);
    const tree = careers ? roleTreeSignature(state, shownView()) : undefined;
    // Pages without a signature count as changed each time. The career page is rewritten when its
    // signature differs or the region holds nothing written.
    const changed = tree === undefined || tree !== shownTree || !region.written;
    if (force || (changed && !pressing && !scrolling && !choosing)) {
      region.write(pending ? roleItemsConfirmationMarkup(state, pending) : survivorUpgradeMarkup(state, shownView()));
      shownTree = tree;
    }
    dialog.classList.toggle('su-career-dialog', !pending && view.tab === 'roles');
    drawLive(state);
    if (pending) portrait?.suspend();
    else {
      portrait ??= mountCharacterPortrait({ getState: current, mountPortrait });
      void portrait.attach(dialog);
    }
    studio.show(pending ? null : part('[data-character-studio]'), state);
  }

  /** What ticks has places of its own, so that the career page around it may stand. */
  function drawLive(now: StateSnapshot): void {
    const status = part('[data-up-feedback]');
    if (status) write(status, feedback);
    const live = part('[data-role-live]');
    if (live) redrawSteadily(live, roleLiveMarkup(now));
    const skill = part('[data-skill-live]');
    if (skill) redrawSteadily(skill, selectedSkillLiveMarkup(now, skill.dataset.skillLive!, view));
  }

  // Without an argument it takes the newest snapshot from `getState`, or else the last one held. A
  // change of character is dealt with before `state` is replaced, so closing still works with the
  // old one.
  function update(next = current()): void {
    if (context.bind(next)) forgetCharacter();
    state = next;
    bar.draw(state, shownView(), pressing);
    bar.say(feedback);
    if (state) draw();
    else close();
  }

  // Closing comes first because it still needs the portrait and the opener, which are dropped
  // here. The next drawing then mounts a new portrait.
  function forgetCharacter(): void {
    close();
    portrait?.dispose();
    portrait = undefined;
    studio.release();
    feedback = '';
    shownTree = undefined;
    opener = null;
    region.forget();
    bar.forget();
  }

  // For changes the player has just made, which must show at once even while a select has the
  // focus or the page is scrolling.
  function redraw(): void {
    region.forget();
    draw(true);
  }

  const toTop = (): void => void part('[data-up-content]')?.scrollTo(0, 0);

  // Opening and closing

  function show(control: string): void {
    // Noted only when the journal was closed. A question shown inside an open journal would
    // otherwise make one of the dialog's own buttons the place to return to.
    if (!isOpen()) opener = document.activeElement as HTMLElement | null;
    // Must come before the drawing, which does nothing while the layer is hidden.
    layer.classList.remove('hidden');
    redraw();
    part(`[data-up-action="${control}"]`)?.focus({ preventScroll: true });
  }

  // An unknown or missing tab leaves the last one chosen in place.
  function open(tab?: string): void {
    if (!state) return;
    standStill();
    if (own(TABS, tab)) view.tab = tab as JournalTab;
    show('close');
    toTop();
  }

  function close(): void {
    // Runs even when the journal is hidden, so an open question is refused and its promise settled
    // in any case.
    answer(false);
    portrait?.suspend();
    studio.show(null, state);
    if (!isOpen()) return;
    layer.classList.add('hidden');
    if (opener?.isConnected) opener.focus({ preventScroll: true });
  }

  // `pending` is cleared before the callback, so a second answer finds nothing. That lets
  // `confirm` answer yes and then close, which answers no.
  function answer(agreed: boolean): void {
    const asked = pending;
    pending = undefined;
    asked?.answer(agreed);
  }

  // Commands

  function say(text: string): void {
    feedback = text;
  }

  // Sends one command at a time and turns each outcome into a result. A call during another
  // command returns a bare refusal and leaves the feedback alone.
  async function dispatch(type: string, body: object): Promise<CommandResult> {
    if (busy) return { ok: false };
    busy = true;
    say('กำลังดำเนินการ…');
    lock();
    update();
    let result: CommandResult;
    try {
      const reply = await send(type, { ...body });
      // A refusal without a text gets the general one, which the message below relies on. A reply
      // of undefined counts as success.
      result = reply?.ok === false ? { ...reply, error: reply.error || FAILED } : (reply ?? { ok: true });
    } catch (error) {
      result = { ok: false, error: (error as Error).message || UNREACHED };
    }
    say(result.ok === false ? result.error! : ((result.message as string | undefined) ?? 'ดำเนินการสำเร็จ'));
    busy = false;
    // The controls are released before the update because the page may not be rewritten yet, for
    // example during a press, and its old buttons would stay disabled.
    lock();
    update();
    return result;
  }

  const skills: SkillHost = {
    view,
    state: current,
    dispatch,
    prepare: standStill,
    refuse(reason) {
      say(reason);
      update();
      return { ok: false, error: reason };
    },
    confirmItems: (skillId, itemIds) =>
      new Promise((agree) => {
        standStill();
        // Set before `show`, since the drawing picks the confirmation page by it. The promise
        // gives true on `confirm` and false on closing.
        pending = { skillId, itemIds, answer: agree };
        show('confirmRoleItems');
      }),
    async pickGround(skillId, range) {
      // The modal journal gives way so that the ground can be clicked. Closing also refuses any
      // open question.
      close();
      standStill();
      aiming = true;
      say('เลือกจุดบนพื้น · Esc ยกเลิก');
      lock();
      update();
      try {
        return await requestGroundTarget({ skillId, range });
      } finally {
        // In `finally`, so that a cancelled or failed pick releases the controls too.
        aiming = false;
        lock();
        update();
      }
    },
  };

  const journal: Journal = {
    view,
    // A function, because `state` is replaced with each update and a copied value would go stale.
    state: () => state,
    dispatch,
    say,
    redraw,
    update,
    toTop,
    open,
    close,
    navigate,
    confirm() {
      answer(true);
      close();
    },
    useSlot: (index) => !busy && !aiming && !pending && useSkillSlot(skills, index),
    useWeaponSkill: () => !busy && !aiming && useWeaponTechnique(skills),
    // Tries three things in order: the first skill slot if the character has slots, then the
    // ability's command, and otherwise the careers page.
    useAbility() {
      if (hasSkillSlots(state?.self)) return journal.useSlot(0);
      const ability = survivorAbilityCommand(state, view);
      return ability ? dispatch(ability.type, ability.body) : open('roles');
    },
  };

  // Fields

  /** Stores what was typed or chosen in the field of the view that the control names. */
  function changeField(event: Event): void {
    const field = event.target as Field;
    const { upField = '', roleField, slot, radioItem, survivorShortcut } = field.dataset;
    // Both 'input' and 'change' arrive here. Plain fields are stored with every keystroke, while
    // steps that redraw or bind a key wait for the finished choice.
    const chosen = event.type === 'change';
    if (radioItem) {
      if (!chosen) return;
      view.radioItemIds = { ...view.radioItemIds, [radioItem]: field.value };
      redraw();
    } else if (survivorShortcut) {
      if (chosen) bindKey(survivorShortcut as ShortcutAction, field.value);
    } else if (roleField === 'slot') {
      // The block of the arrow function is an assignment into the draft's slots, at the index that
      // the control carries as text.
      if (chosen) changeDraft(journal, ({ slots }) => (slots[Number(slot)] = field.value));
    } else if (Object.hasOwn(view, upField)) {
      // Names that `view` does not already have are ignored, so a field needs an initial value
      // there. A name such as `salvageItemIds` ends in 'ItemIds' and stores an array of all
      // selected options; `allyId` stores a single string.
      const several = upField.endsWith('ItemIds');
      const value = several
        ? Array.from((field as HTMLSelectElement).selectedOptions, (option) => option.value)
        : field.value;
      Object.assign(view, { [upField]: value });
      update();
      // The update above leaves the page alone while a select in the dialog has the focus, so the
      // choice needs a forced drawing to show its effects.
      if (chosen && field instanceof HTMLSelectElement) redraw();
    }
  }

  function bindKey(action: ShortcutAction, code: string): void {
    // Looks for another action with the same key, to name it in a refusal. If A holds KeyQ and the
    // player gives KeyQ to B, A is named; a refusal without such a match gets the general wording.
    const taken = Object.entries(readShortcuts()).find(([other, bound]) => other !== action && bound === code);
    const owner = taken ? SHORTCUT_ACTIONS[taken[0] as ShortcutAction] : 'คำสั่งอื่น';
    say(setShortcut(action, code) ? 'บันทึกปุ่มลัดแล้ว' : `ปุ่มนี้ถูกใช้โดย ${owner} · เลือกปุ่มอื่น`);
    redraw();
    update();
  }

  for (const place of [bar.element, dialog]) {
    press(place, '[data-equipment-slot]', ({ dataset }) => {
      view.characterSlot = dataset.equipmentSlot!;
      // Forgetting makes the region count as unwritten. If the press still holds the drawing back,
      // the update after its release catches up.
      region.forget();
      draw();
    });
    // The handlers sit on the containers, so they outlive the buttons that each drawing replaces.
    // Unknown action names do nothing.
    press(place, '[data-up-action]', ({ dataset }) => own(ACTIONS, dataset.upAction)?.(journal, dataset, place));
    place.addEventListener('input', changeField);
    place.addEventListener('change', changeField);
  }

  // Remembers which sections are unfolded, so a new drawing can restore them. 'toggle' does not
  // bubble, hence the capturing listener.
  dialog.addEventListener(
    'toggle',
    ({ target }) => {
      const { dataset, open: unfolded } = target as HTMLDetailsElement;
      if (dataset.characterDetails === 'stats') view.characterStatsOpen = unfolded;
      else if (dataset.characterDetails === 'gear') view.characterGearOpen = unfolded;
      else if (dataset.collectionSection)
        view.collectionOpen = { ...view.collectionOpen, [dataset.collectionSection]: unfolded };
    },
    true,
  );

  // Whatever is drawn stays as long as the player is on it.

  document.addEventListener(
    'pointerdown',
    ({ target }) => {
      if (!dialog.contains(target as Node) && !bar.element.contains(target as Node)) return;
      pressing = true;
      // A second press within the release time must stop the first one's timer, which would
      // otherwise end the hold while the button is down.
      clearTimeout(releaseTimer);
    },
    true,
  );
  // Heard on the whole document, because a press that starts on a button may end outside it.
  for (const end of ['pointerup', 'pointercancel'])
    document.addEventListener(
      end,
      () => {
        if (!pressing) return;
        clearTimeout(releaseTimer);
        releaseTimer = setTimeout(() => {
          pressing = false;
          update();
        }, RELEASE_MS);
      },
      true,
    );

  // Each event starts the wait anew: after events at 0 and 100 ms, the page is drawn at about 280
  // ms.
  const rest = (): void => {
    scrolling = true;
    clearTimeout(scrollTimer);
    scrollTimer = setTimeout(() => {
      scrolling = false;
      draw();
    }, SCROLL_MS);
  };
  // Scroll events of inner elements do not bubble, so they are caught on the way down.
  dialog.addEventListener('scroll', rest, true);
  dialog.addEventListener('wheel', rest, { passive: true });

  // Only a click on the backdrop itself closes; clicks inside the dialog have another target.
  layer.addEventListener('click', ({ target }) => target === layer && close());
  document.addEventListener('keydown', (event) => {
    if (!isOpen()) return;
    if (event.key === 'Escape') {
      event.preventDefault();
      close();
    } else if (event.key === 'Tab') keepFocusInside(event);
  });

  // Steps in at the edges and leaves other moves to the browser. With controls A, B and C, Tab on
  // C goes to A, and Shift+Tab on A or on the dialog itself goes to C.
  function keepFocusInside(event: KeyboardEvent): void {
    // Controls hidden by styles cannot take the focus, so counting one as first or last would
    // break the loop.
    const controls = Array.from(dialog.querySelectorAll<HTMLElement>(FOCUSABLE)).filter((control) =>
      control.checkVisibility({ visibilityProperty: true }),
    );
    const [first, last] = [controls[0], controls.at(-1)];
    const focused = document.activeElement;
    const leaves = event.shiftKey ? focused === first || focused === dialog : focused === last;
    const next = event.shiftKey ? last : first;
    if (!leaves || !next) return;
    event.preventDefault();
    next.focus();
  }

  /** Every way into the journal tells the key that opens it. */
  function writeKeys(): void {
    const key = shortcutLabel(readShortcuts().stats);
    for (const entry of document.querySelectorAll('[data-panel="character"]')) {
      // The key cap is made once for each entry and found again by its attribute, so repeated
      // calls rewrite it instead of adding more.
      let cap = entry.querySelector('[data-notebook-shortcut]');
      if (!cap) {
        cap = document.createElement('kbd');
        cap.className = 'shortcut-hint';
        cap.setAttribute('data-notebook-shortcut', '');
        entry.append(cap);
      }
      write(cap, key);
    }
  }

  window.addEventListener('game-shortcuts-change', () => {
    writeKeys();
    // The page and the bar both show the bound keys, so each must forget what it has written
    // before the update.
    region.forget();
    bar.forget();
    update();
  });
  writeKeys();
  update();

  return {
    update,
    open,
    close,
    isOpen,
    reset: () => update(undefined),
    skillSettings: () => (state ? roleSkillSettingsMarkup(state, view) : NOTHING),
    changeSkillSetting(event) {
      if (state && SKILL_SETTINGS.has((event.target as Field).dataset.upField ?? '')) changeField(event);
    },
  };
}

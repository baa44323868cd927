/*
 * Mounts the journal dialog and the skill bar over one shared view state and one command at a
 * time. Each snapshot goes through accept, which draws the bar and, if the dialog is open, the
 * page and its live parts. Presses and field changes are caught on the two containers and passed
 * to the journal object, whose commands run through dispatch. While a command is unanswered or a
 * ground point is being picked, lock disables the action buttons in both areas. An item
 * confirmation takes over the whole page until it is answered, and closing the dialog answers it
 * with no.
 */
import { own } from '../../../../shared/kit/own.ts';
import type { CommandResult, Send, Wish, Wishes } from '../../../../shared/types/commands.ts';
import type { StateSnapshot } from '../../../../shared/types/snapshot.ts';
import type { Point } from '../../../../shared/types/world.ts';
import { readShortcuts, shortcutLabel } from '../../../core/game-shortcuts.ts';
import { forget, lastWritten, write } from '../../../kit/drawing/write.ts';
import { type Markup, NOTHING } from '../../../kit/drawing/markup.ts';
import { hold, isHeld, press } from '../../../kit/pressing/press.ts';
import { redrawSteadily } from '../../../kit/drawing/focus.ts';
import { awaitPause } from '../../../kit/pressing/held-keys.ts';
import { revise } from '../../../kit/drawing/redraw.ts';
import { hasSkillSlots } from '../../common/has-skill-slots.ts';
import type { AppearanceStudio } from '../looks/appearance-studio.ts';
import { type CharacterPortrait, type MountPortrait, mountCharacterPortrait } from '../looks/character-portrait.ts';
import { liveStatsMarkup } from './character-tab.ts';
import { ACTIONS, type Destination, type Journal } from './journal-actions.ts';
import { createJournalDialog, linkSheets } from './journal-dialog.ts';
import { changeField } from './journal-fields.ts';
import { survivorUpgradeMarkup, TABS } from './journal-frame.ts';
import { createPatience } from './journal-patience.ts';
import { createSurvivorViewContext, type JournalTab, type ShownView } from './journal-view.ts';
import { buildViewOf, roleTreeSignature } from '../skills/role-build.ts';
import { createSkillBar } from '../skills/skill-bar.ts';
import { type SkillHost, useSkillSlot, useWeaponTechnique } from '../skills/skill-use.ts';
import { survivorAbilityCommand } from '../skills/survivor-ability.ts';
import {
  type PendingItems,
  roleItemsConfirmationMarkup,
  roleLiveMarkup,
  roleSkillSettingsMarkup,
  selectedSkillLiveMarkup,
} from '../skills/survivor-role-ui.ts';

/** The survivor's journal and the skill bar, which share their view state and send commands one at a time. */

export interface JournalOptions {
  /**
   * An empty reply counts as success, and a rejected promise is turned into a failed result with a
   * text for the player.
   */
  send: Send;
  getState(): StateSnapshot | undefined;
  root: HTMLElement;
  navigate(to: Destination): void;
  /** Stops the character and cancels other aiming. */
  standStill(): void;
  /** Lets no thumb steer until `work` is done, or turns out to be in `vain`. */
  restDuring(work: Promise<unknown>, vain: Promise<boolean>): void;
  requestGroundTarget(skill: { skillId: string; range?: number }): Promise<Point | undefined>;
  mountPortrait: MountPortrait;
  studio: AppearanceStudio;
}

export interface SurvivorJournal {
  /** `undefined` means that no character is played. */
  update(state: StateSnapshot | undefined): void;
  /**
   * Does nothing while no character is played. An unknown or absent tab name keeps the tab that
   * was last shown.
   */
  open(tab?: string): void;
  /**
   * Also declines an item confirmation that is still open, so whoever waits for it gets an answer.
   */
  close(): void;
  isOpen(): boolean;
  getSkillSettingsMarkup(): Markup;
  handleSkillSettingsChange(event: Event): void;
}

/** Actions that work while a command is unanswered, since they only change the view. */
const ALWAYS_FREE = new Set(['close', 'tab', 'navigate', 'previewRole']);
/**
 * The fields that may be changed from the settings markup handed out to other places. A change
 * event from any other field is ignored there.
 */
const SKILL_SETTINGS = new Set(['allyId', 'salvageItemIds', 'cacheItemIds', 'materialType']);
/** How long the bar shows the result of a press. */
const SAID_MS = 6000;

export function mountSurvivorUpgrade(options: JournalOptions): SurvivorJournal {
  const { send, getState, root, navigate, standStill, restDuring, requestGroundTarget, mountPortrait, studio } =
    options;
  linkSheets();
  const context = createSurvivorViewContext();
  const { view } = context;
  let state: StateSnapshot | undefined;
  // The zero time makes the first text count as long expired, so the bar starts out silent.
  let feedback = { text: '', at: 0 };
  /** A command is unanswered, or the player is picking a point on the ground. */
  let busy = false;
  let aiming = false;
  // Set while the player is asked whether items may be used up. It replaces the tabs with the
  // confirmation page, and its answer settles the promise made in confirmItems.
  let pending: (PendingItems & { answer(agreed: boolean): void }) | undefined;
  // Signature of the career page as last drawn, or undefined if another page was drawn last.
  let shownTree: string | undefined;
  let portrait: CharacterPortrait | undefined;

  const bar = createSkillBar(root, lock);
  const dialog = createJournalDialog(root, close);
  const patience = createPatience([dialog.element, bar.element], dialog.element, refresh);

  const part = (selector: string): HTMLElement | null => dialog.element.querySelector(selector);
  const shownView = (): ShownView => ({ ...view, bindings: readShortcuts() });

  // Drawing

  function accept(next: StateSnapshot | undefined): void {
    state = next;
    // The view is bound to the new snapshot before anything is drawn, so that neither the bar nor
    // the page shows choices of the previous character.
    if (context.bind(next)) forgetCharacter();
    bar.draw(next, shownView(), patience.pressing);
    // A text said at 10 000 ms is still passed on at 15 999 and replaced by an empty one at 16
    // 000. No timer runs here, so the text goes away with the first snapshot or refresh after
    // that.
    bar.say(Date.now() - feedback.at < SAID_MS ? feedback.text : '');
    if (next) draw();
  }

  // Reads the latest snapshot instead of redrawing the stored one, which may have been overtaken
  // while a command was under way.
  function refresh(): void {
    accept(getState());
  }

  function forgetCharacter(): void {
    dialog.forgetOpener();
    // Closing comes first because it declines an open confirmation and suspends the portrait,
    // which is then disposed of for good. The next fill mounts a new one.
    close();
    portrait?.dispose();
    portrait = undefined;
    studio.release();
    say('');
    // Open folds of the previous character must not be restored.
    dialog.element.replaceChildren();
    forget(dialog.element);
    bar.forget();
  }

  // Rewrites the page if it is out of date and the player isn't in the middle of something, or in
  // any case if forced. The live parts are filled every time, even when the page itself is kept.
  function draw(force = false): void {
    if (!dialog.isOpen || !state) return;
    // Only the career page can be skipped by signature. For the other pages and the confirmation
    // the signature stays undefined, which counts as stale on each draw.
    const careers = !pending && view.tab === 'roles' && !!buildViewOf(state.self);
    const tree = careers ? roleTreeSignature(state, shownView()) : undefined;
    // The last condition catches a page whose record was dropped by forget: its signature may be
    // unchanged, yet it has to be written again.
    const stale = tree === undefined || tree !== shownTree || !lastWritten(dialog.element, 'markup');
    if (force || (stale && !patience.busy)) {
      const page = pending ? roleItemsConfirmationMarkup(state, pending) : survivorUpgradeMarkup(state, shownView());
      revise(dialog.element, page, { settle, instead: [], remembers: true });
      shownTree = tree;
    }
    dialog.element.classList.toggle('su-career-dialog', !pending && view.tab === 'roles');
    fill(state);
  }

  // Handed to revise, since freshly written markup has empty places for the live parts, and its
  // buttons know nothing of a lock in force.
  function settle(): void {
    if (state) fill(state);
    lock();
  }

  /** Fills the parts that are drawn separately. They must be there before the scroll position is restored. */
  function fill(now: StateSnapshot): void {
    drawLive(now);
    // The confirmation page needs no portrait, so painting stops meanwhile. Otherwise the portrait
    // is mounted once and then only moved to its place in the current page.
    if (pending) portrait?.suspend();
    else void (portrait ??= mountCharacterPortrait({ getState, mountPortrait })).attach(dialog.element);
    studio.show(part('[data-character-studio]'), now);
  }

  /** Draws what changes all the time into places of its own, so that the rest of the page needn't be drawn again. */
  function drawLive(now: StateSnapshot): void {
    const status = part('[data-up-feedback]');
    if (status) write(status, feedback.text);
    // Closed folds are skipped, so the figures inside are brought up to date by the first draw
    // after unfolding.
    const stats = part('details[open] > [data-stats-live]');
    if (stats) redrawSteadily(stats, liveStatsMarkup(now));
    const career = part('[data-role-live]');
    if (career) redrawSteadily(career, roleLiveMarkup(now));
    const skill = part('[data-skill-live]');
    if (skill) redrawSteadily(skill, selectedSkillLiveMarkup(now, skill.dataset.skillLive!, view));
  }

  // Draws at once even if the player is busy in the dialog. Use it when the page itself must
  // change, as after a switch of tabs; ordinary snapshots go through refresh and wait their turn.
  function redraw(): void {
    forget(dialog.element);
    draw(true);
  }

  /** Whether each button was disabled before a command disabled all of them. */
  const held = new WeakMap<HTMLButtonElement, boolean>();

  // Brings the buttons in line with busy and aiming, so it has to be called after either changes
  // and after new buttons are drawn. A button that was already disabled is recorded as such and
  // stays disabled when the lock ends, while one that was enabled comes back.
  function lock(): void {
    for (const area of [bar.element, dialog.element])
      for (const control of area.querySelectorAll<HTMLButtonElement>('[data-up-action]')) {
        if (ALWAYS_FREE.has(control.dataset.upAction!)) continue;
        if (busy || aiming) {
          // Recorded only once per lock. A second call during the same command would otherwise
          // store the lock's own disabling as the original state, and the button would never come
          // back.
          if (!held.has(control)) held.set(control, isHeld(control));
          hold(control, true);
        } else if (held.has(control)) {
          hold(control, held.get(control)!);
          // Without this the next command would restore a state remembered from an earlier one.
          held.delete(control);
        }
      }
  }

  // Opening and closing

  function show(firstControl: string): void {
    // The order matters: draw returns early while the dialog is closed, and the control to focus
    // exists only once the page has been written.
    standStill();
    dialog.show();
    redraw();
    part(`[data-up-action="${firstControl}"]`)?.focus({ preventScroll: true });
  }

  function open(tab?: string): void {
    if (!state) return;
    // Checked against the table's own keys, so a name from outside can't put the view on a tab
    // that doesn't exist.
    if (own(TABS, tab)) view.tab = tab as JournalTab;
    show('close');
    toTop();
  }

  function close(): void {
    answer(false);
    portrait?.suspend();
    studio.show(null, undefined);
    dialog.hide();
  }

  function toTop(): void {
    part('[data-up-content]')?.scrollTo(0, 0);
  }

  // Clears the question before answering it, so that a later call finds nothing to answer. This
  // lets close decline unconditionally, even right after confirm has agreed.
  function answer(agreed: boolean): void {
    const asked = pending;
    pending = undefined;
    asked?.answer(agreed);
  }

  // Commands

  function say(text: string): void {
    feedback = { text, at: Date.now() };
  }

  /** Sends a command and blocks the journal until it is answered. */
  async function dispatch<Type extends Wish>(type: Type, body: Wishes[Type]): Promise<CommandResult> {
    // A second command is dropped rather than queued. The result has no error text, and the
    // feedback of the running command stays in place.
    if (busy) return { ok: false };
    busy = true;
    say('กำลังดำเนินการ…');
    // Locking before the refresh records the buttons as they were when the command was sent.
    lock();
    refresh();
    const result = await post(type, body);
    say(result.error ?? result.message ?? 'ดำเนินการสำเร็จ');
    // Must be reset before lock is called, which reads it to decide between disabling and
    // restoring.
    busy = false;
    lock();
    refresh();
    return result;
  }

  // Catches a failed send, so that dispatch goes on to release the lock. Only an explicit false in
  // ok counts as failure; in all other replies the error is cleared, so dispatch shows the message
  // or its default text.
  async function post<Type extends Wish>(type: Type, body: Wishes[Type]): Promise<CommandResult> {
    try {
      const reply = (await send(type, body)) ?? { ok: true };
      return reply.ok === false
        ? { ...reply, error: reply.error || 'ดำเนินการไม่สำเร็จ' }
        : { ...reply, error: undefined };
    } catch (error) {
      return { ok: false, error: (error as Error).message || 'ติดต่อเซิร์ฟเวอร์ไม่ได้ กรุณาลองใหม่' };
    }
  }

  const skills: SkillHost = {
    view,
    state: getState,
    dispatch,
    prepare: standStill,
    restDuring,
    // For a skill that can't be used: tells the player why without sending anything, and returns
    // the reason as a failed result.
    refuse(reason) {
      say(reason);
      refresh();
      return { ok: false, error: reason };
    },
    confirmItems: (skillId, itemIds) =>
      new Promise((agree) => {
        // Must be set before show, which draws at once and would otherwise write the ordinary
        // page, without the button that is to get the focus.
        pending = { skillId, itemIds, answer: agree };
        if (!dialog.isOpen) awaitPause(dialog.element);
        show('confirmRoleItems');
      }),
    // Hides the journal so that the ground can be reached, and keeps buttons locked by aiming
    // rather than busy, because no command has been sent yet. The point is returned as received;
    // undefined means that none was chosen.
    async pickGround(skillId, range) {
      close();
      standStill();
      aiming = true;
      say('เลือกจุดบนพื้น · Esc ยกเลิก');
      lock();
      refresh();
      const point = await requestGroundTarget({ skillId, range });
      aiming = false;
      lock();
      refresh();
      return point;
    },
  };

  const journal: Journal = {
    view,
    state: () => state,
    dispatch,
    say,
    redraw,
    update: refresh,
    toTop,
    open,
    close,
    navigate,
    confirm() {
      // Agreeing has to come before close, which would answer the question with no.
      answer(true);
      close();
    },
    // Returns false without trying the skill while a command runs, a point is being picked or a
    // confirmation is open.
    useSlot: (index) => !busy && !aiming && !pending && useSkillSlot(skills, index),
    useWeaponSkill: () => !busy && !aiming && useWeaponTechnique(skills),
    // Characters with skill slots use the first slot. The others send the command for their
    // ability, and if there is none, the roles tab opens so that one can be chosen.
    useAbility() {
      if (hasSkillSlots(state?.self)) return journal.useSlot(0);
      const ability = survivorAbilityCommand(state, view);
      return ability ? dispatch(ability.type, ability.body) : open('roles');
    },
  };

  // Listeners sit on the two lasting containers rather than on the buttons, so they survive every
  // redraw of the content.
  for (const area of [bar.element, dialog.element]) {
    press(area, '[data-equipment-slot]', ({ dataset }) => {
      view.characterSlot = dataset.equipmentSlot!;
      refresh();
    });
    // An action name missing from the table is ignored, including names that every object
    // inherits.
    press(area, '[data-up-action]', ({ dataset }) => own(ACTIONS, dataset.upAction)?.(journal, dataset, area));
    for (const type of ['input', 'change']) area.addEventListener(type, (event) => changeField(journal, event));
  }
  // Listens in the capture phase because toggle events don't bubble up from a details element.
  dialog.element.addEventListener('toggle', ({ target }) => rememberFold(target as HTMLDetailsElement), true);

  // Stores folds in the view, from which the page is drawn, so that they outlast a rewrite of the
  // markup.
  function rememberFold({ dataset, open: unfolded }: HTMLDetailsElement): void {
    if (dataset.characterDetails === 'stats') view.characterStatsOpen = unfolded;
    if (dataset.characterDetails === 'gear') view.characterGearOpen = unfolded;
    if (dataset.collectionSection)
      view.collectionOpen = { ...view.collectionOpen, [dataset.collectionSection]: unfolded };
  }

  // Key labels are part of the written markup. Forgetting both records makes the refresh write
  // them again though the snapshot itself may be the same.
  window.addEventListener('game-shortcuts-change', () => {
    writeJournalKey();
    forget(dialog.element);
    bar.forget();
    refresh();
  });
  writeJournalKey();

  return {
    update: accept,
    open,
    close,
    isOpen: () => dialog.isOpen,
    getSkillSettingsMarkup: () => (state ? roleSkillSettingsMarkup(state, view) : NOTHING),
    handleSkillSettingsChange(event) {
      const { upField = '' } = (event.target as HTMLElement).dataset;
      if (state && SKILL_SETTINGS.has(upField)) changeField(journal, event);
    },
  };
}

/** Shows the journal's keyboard shortcut on the buttons that open it. */
function writeJournalKey(): void {
  const key = shortcutLabel(readShortcuts().stats);
  for (const entry of document.querySelectorAll('[data-panel="character"]')) {
    let cap = entry.querySelector('[data-notebook-shortcut]');
    if (!cap) {
      // The cap is created on the first call only; later calls find it by its attribute and just
      // replace the text.
      cap = document.createElement('kbd');
      cap.className = 'shortcut-hint';
      cap.setAttribute('data-notebook-shortcut', '');
      entry.append(cap);
    }
    write(cap, key);
  }
}

import { asWritten } from '../../shared/kit/as-written.ts';
import { own } from '../../shared/kit/own.ts';
import type { TradeSession } from '../../shared/types/trade.ts';
import { isRepeated, RELEASE_MS } from '../kit/pressing/aim.ts';
import { release } from '../kit/pressing/press.ts';
import { forget, writeAttribute } from '../kit/drawing/write.ts';
import { dropSteering } from './commands.ts';
import {
  captureDrawerInteraction,
  editingNumericInput,
  restoreDrawerInteraction,
} from '../kit/drawing/drawer-interaction.ts';
import { drawerPanelSignature } from './drawer-refresh.ts';
import { type Game, isUnderWay } from './game.ts';
import { enterWindow, isAtHand } from '../kit/drawing/focus.ts';
import { keyLifted } from '../kit/pressing/held-keys.ts';
import { readPreference, writePreference } from '../kit/local-preferences.ts';
import { type Opening, type Panel, panelOf, type PanelTable, type WindowTable } from './panels.ts';
import { guarded, informAll, tell, tellPresent } from './widgets.ts';

/** Pixels that a panel can scroll before its content reaches the close button. */
const TITLE_MARGIN = 8;

/**
 * Elements that handle presses themselves. A press anywhere else is on the city: it closes casual panels and makes the
 * player walk.
 */
const FRAME = `button, a[href], summary, label, input, select, textarea, [tabindex='0'], [role='button'], [role='dialog'],
  dialog, .drawer, #welcome`;

const COMPACT = '(max-width: 760px), (max-width: 1366px) and (pointer: coarse)';
/** Where a panel covers the chat: what a keyboard types on there would play the game. */
const HIDES_CHAT = '(max-width: 760px) and (orientation: portrait) and (pointer: fine)';

export const compactLayout = (): boolean => matchMedia(COMPACT).matches;

export interface Drawer {
  open(name: string, how?: Opening): void;
  render(): void;
  /** After each snapshot: opens the panel that the server asks for, and updates the open one. */
  follow(): void;
  /** Reopens the panel that was open when the page was left. */
  restore(): void;
  refresh(): void;
  connection(changed: boolean): void;
}

const endsWithTalk = (panel?: Panel): boolean => !!panel?.talk && !panel.talk.stays;

/** The side sheet that shows one panel at a time over the world. */
export function createDrawer(game: Game, panels: PanelTable, windows: WindowTable): Drawer {
  const sheet = document.querySelector<HTMLElement>('#drawer')!;
  const shell = sheet.parentElement!;
  const content = document.querySelector<HTMLElement>('#drawer-content')!;
  const closeButton = sheet.querySelector<HTMLElement>('.drawer-close')!;
  const menuButtons = (): NodeListOf<HTMLElement> => document.querySelectorAll<HTMLElement>('[data-panel]');

  let rendered: string | undefined;
  let drawings = 0;
  let signature = '';
  /** A new drawing waits until the player has typed the number or let go of the button. */
  let deferred = false;
  let pressing = false;
  let releasing: ReturnType<typeof setTimeout> | undefined;
  let playerId: string | undefined;
  let lastRevision: number | undefined;
  let lastTrade: string | undefined;
  /** The invitation that was announced instead of being shown. */
  let announced: string | undefined;
  /** Classes that the current panel has put on the sheet. */
  let worn: string[] = [];
  /**
   * How many "closeInteraction" commands are unanswered. Until they are answered, snapshots still contain the
   * conversation that was left.
   */
  let leaving = 0;

  hideMissingPanels();

  /** Hides menu buttons whose panel doesn't exist. */
  function hideMissingPanels(): void {
    for (const button of menuButtons()) {
      const name = button.dataset.panel!;
      button.hidden = !panels[name] && !windows[name];
    }
  }

  function open(name: string, { keepInteraction = false, tab = 'character', item }: Opening = {}): void {
    const { steering, state } = game;
    const interaction = state?.self.interaction;
    if (name !== 'world') tellPresent(game, 'groundTargeting', (targeting) => targeting.cancel());
    const moving = steering.keys.size > 0 || isUnderWay(steering);
    if (name !== 'service') tellPresent(game, 'autoCraft', (crafting) => crafting.stop());
    if (state?.self.introQuestLock && interaction?.kind === 'courage' && name !== 'courage')
      return game.toast('รับเควสจากลุงมั่นก่อน');
    tellPresent(game, 'touchStick', (stick) => stick.stop());
    const openWindow = windows[name];
    if (openWindow) return openWindow(game, tab);
    tell(game, 'audio', (audio) => audio.panel(name));
    if (name !== 'world' && !panels[name]) name = 'world';
    if (name !== game.panel) {
      deferred = false;
      delete content.dataset.groupTab;
      guarded(game.panel, () => panels[game.panel]?.leave?.(content));
    }
    dress(name === 'service' && interaction?.id === 'training' ? 'quest-drawer' : panels[name]?.sheet);
    tellPresent(game, 'chat', (chat) => chat.suppress(false));
    if (!keepInteraction && leavesInteraction(name)) void leaveInteraction();

    game.panel = name;
    if (name === 'world' || panels[name]!.remembered) writePreference('panel', name);
    if (state) informAll(game, state, ['autoAttack']);
    sheet.classList.toggle('hidden', name === 'world');
    shell.classList.toggle('panel-open', name !== 'world');
    if (name === 'world') rendered = undefined;
    for (const button of menuButtons()) button.classList.toggle('active', button.dataset.panel === name);
    document.querySelector('.quest-card')?.classList.toggle('quest-obscured', name !== 'world');
    if (name === 'journal') tell(game, 'questTracker', (tracker) => tracker.open());
    dropSteering(game);
    if (item) panels[name]?.turnTo?.(item);
    if (name !== 'world' && moving) void game.send('keys', { x: 0, y: 0 }, true);
    render();
    if (name !== 'world') enterWindow(sheet);
  }

  function dress(classes = ''): void {
    sheet.classList.remove(...worn);
    worn = classes.split(' ').filter(Boolean);
    sheet.classList.add(...worn);
  }

  function leavesInteraction(name: string): boolean {
    const interaction = game.state?.self.interaction;
    if (!interaction || name === game.panel || !panels[game.panel]?.talk) return false;
    const theirs = panelOf(panels, interaction);
    return theirs !== 'world' && theirs !== name;
  }

  /** Shows the panel's title above the content once the real title has been scrolled away. */
  function showTitle(): void {
    sheet.classList.toggle('scrolled', sheet.scrollTop > TITLE_MARGIN);
    const title = content.querySelector('h2');
    const gone = title && title.getBoundingClientRect().bottom < sheet.getBoundingClientRect().top + TITLE_MARGIN;
    writeAttribute(sheet, 'data-title', gone ? title.textContent!.trim() : '');
  }

  async function leaveInteraction(): Promise<void> {
    leaving++;
    await game.send('closeInteraction', {}, true).finally(() => leaving--);
  }

  function render(): void {
    const { panel, state, renderer } = game;
    if (state) guarded('renderer', () => renderer.preparePanel(panel, state));
    if (!state || panel === 'world') return;
    const kept = rendered === panel ? captureDrawerInteraction(content) : undefined;
    if (rendered !== panel) {
      release(content);
      forget(content);
      content.replaceChildren();
      sheet.scrollTop = 0;
      sheet.classList.remove('scrolled');
    }
    rendered = panel;
    const drawing = ++drawings;
    if (kept)
      queueMicrotask(() => {
        if (game.panel === panel && rendered === panel && drawing === drawings) restoreDrawerInteraction(content, kept);
      });
    guarded(panel, () => {
      signature = currentSignature();
      panels[panel]?.render(content, game);
    });
  }

  function follow(): void {
    const { self, trade } = game.state!;
    if (self.id !== playerId) {
      // Revisions are counted per character, so start again for another one.
      playerId = self.id;
      lastRevision = lastTrade = undefined;
    }
    const { interaction } = self;
    // The next conversation counts as new even if a restarted server reuses a revision.
    if (!interaction) lastRevision = undefined;
    const isNew =
      interaction && interaction.kind !== 'loot' && interaction.revision && interaction.revision !== lastRevision;
    if (isNew && !leaving) {
      lastRevision = interaction.revision;
      open(panelOf(panels, interaction), { keepInteraction: true });
    } else if (!interaction && endsWithTalk(panels[game.panel])) open('world');
    if (!trade || trade.id === lastTrade) return;
    if (trade.phase === 'invited' && trade.inviter !== self.id && isOccupied()) return announce(trade);
    lastTrade = trade.id;
    open('trade');
  }

  function announce({ id, inviter, participants, expiresAt }: TradeSession): void {
    if (id === announced) return;
    announced = id;
    const { name } = participants.find((one) => one.id === inviter)!;
    const seconds = Math.ceil((expiresAt - game.state!.time) / 1000);
    game.toast(`${asWritten(name)} ชวนเทรด · ปิดสิ่งที่เปิดอยู่เพื่อตอบภายใน ${seconds} วินาที`);
  }

  /** Whether a panel that opens by itself would take away what the player reads or writes. */
  const isOccupied = (): boolean =>
    !['world', 'trade'].includes(game.panel) || !!document.querySelector('dialog:modal') || isWriting();

  /** A player who has just chatted is still in the field, which is empty. */
  const isWriting = (): boolean =>
    !isAtHand(sheet) && (matchMedia(HIDES_CHAT).matches || (document.activeElement as HTMLInputElement).value !== '');

  const currentSignature = (): string => {
    const { panel, state } = game;
    return panels[panel]?.signature?.(state!) ?? drawerPanelSignature(panel, state!);
  };

  function refresh(): void {
    const panel = panels[game.panel];
    if (game.panel === 'world' || !panel) return;
    const now = currentSignature();
    if (now !== signature) {
      if (rendered === game.panel && (pressing || editingNumericInput(content))) deferred = true;
      else {
        deferred = false;
        signature = now;
        if (!panel.refresh?.(content, game)) render();
      }
    }
    if (panel.live) guarded(game.panel, () => panel.live!(content, game));
  }

  function redrawNow(): void {
    signature = '';
    refresh();
  }

  /** Draws after the current event, so that the click which ended the typing or the press still finds its button. */
  function catchUp(): void {
    setTimeout(() => {
      if (!deferred || pressing || game.panel === 'world' || editingNumericInput(content)) return;
      deferred = false;
      if (game.state) redrawNow();
    });
  }

  /** Waits for the click that follows the release, since it is meant for what is shown now. */
  function letGo(): void {
    if (!pressing) return;
    releasing ??= setTimeout(() => {
      holdOn(false);
      catchUp();
    }, RELEASE_MS);
  }

  function holdOn(on = true): void {
    clearTimeout(releasing);
    releasing = undefined;
    pressing = on;
  }

  content.addEventListener('focusout', catchUp);
  content.addEventListener('pointerdown', () => holdOn(), true);
  // An open `select` swallows the release: then the next movement without a pressed button counts as one.
  for (const end of ['pointerup', 'pointercancel', 'pointermove'] as const)
    window.addEventListener(end, ({ buttons }) => buttons || letGo(), true);
  // Like the mouse, the space bar presses a button only on release.
  content.addEventListener(
    'keydown',
    ({ code }) => {
      if (code !== 'Space') return;
      holdOn();
      void keyLifted().then(letGo);
    },
    true,
  );
  content.addEventListener('warehouse-settled', () => {
    if (game.panel === 'warehouse') redrawNow();
  });

  document.addEventListener('click', (event) => {
    const button = (event.target as Element).closest<HTMLElement>('[data-panel]');
    if (!button || sheet.contains(button)) return;
    const { panel: name = '', journalTab: tab } = button.dataset;
    if (name === 'login-rewards') {
      open('world');
      void game.send('travel', { destination: 'shelter', target: 'supply-delivery' });
    } else open(name === game.panel && !compactLayout() ? 'world' : name, { tab });
    // If the panel was opened by keyboard, the focus moves into it.
    if (event.isTrusted && !event.detail && !sheet.classList.contains('hidden')) closeButton.focus();
  });
  closeButton.addEventListener('click', () => open('world'));
  sheet.addEventListener('scroll', showTitle, { passive: true });

  // Dates, numbers and conversations are formatted for the language at the time of drawing.
  document.addEventListener('vsp-language-change', render);

  window.addEventListener(
    'pointerdown',
    (event) => {
      if (event.button !== 0 || !panels[game.panel]?.casual) return;
      if (game.widgets.survivorSheet?.isOpen() || game.widgets.playerEquipment?.isOpen()) return;
      if ((event.target as Element).closest(FRAME) || document.querySelector('dialog:modal')) return;
      // The second click of a double click was meant for the button that opened the panel, or for a dialog above it.
      if (isRepeated(event)) return;
      open('world');
    },
    true,
  );

  return {
    open,
    render,
    follow,
    restore() {
      const name = readPreference<string>('panel');
      if (name && own(panels, name)?.remembered) open(name);
    },
    refresh,
    connection(changed) {
      if (changed && panels[game.panel]?.followsConnection) redrawNow();
    },
  };
}

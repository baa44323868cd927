/*
 * Builds the menu of chat channels and runs it: opening from its button, placing it within the
 * window, moving through it by keyboard and reporting the choice. Where the popover API exists the
 * browser shows and hides the list, and its toggle event keeps the state here in step; elsewhere
 * the code does both itself. Choosing only calls back, so closing the list and marking the new
 * channel are up to the caller.
 */
import { writeAttribute } from '../../../kit/drawing/write.ts';
import { type Markup, markup } from '../../../kit/drawing/markup.ts';
import { CHANNEL_IDS, CHANNELS, type ChannelId, isChannel } from './chat-channels.ts';

/** The list of channels that opens over the composer. */

const EDGE = 10;
const GAP = 6;
const WIDTH = 224;
const LEAST_HEIGHT = 100;

export const CHANNEL_MENU = markup`
  <div class="chat-menu" popover role="menu" aria-label="เลือกช่องแชท">
    <p class="chat-menu-head"><b>เลือกช่องสนทนา</b> <small>คุยกับผู้รอดชีวิต</small></p>
    ${CHANNEL_IDS.map(item)}
  </div>`;

function item(id: ChannelId): Markup {
  const { icon, label, description } = CHANNELS[id];
  return markup`<button type="button" role="menuitemradio" data-channel="${id}"><i aria-hidden="true">${icon}</i>
    <span><b>${label}</b><small>${description}</small></span><span class="count" data-unread="${id}" hidden></span>
    <i class="chat-check" aria-hidden="true">✓</i></button>`;
}

interface MenuOptions {
  onOpen(): void;
  onChoose(channel: ChannelId): void;
}

export interface ChannelMenu {
  isOpen(): boolean;
  close(): void;
  /** Positions the list at its button. */
  place(): void;
  mark(channel: ChannelId): void;
}

export function channelMenu(menu: HTMLElement, trigger: HTMLElement, { onOpen, onChoose }: MenuOptions): ChannelMenu {
  const items = Array.from(menu.querySelectorAll<HTMLButtonElement>('[data-channel]'));
  // Older browsers lack the popover API: there the list is shown with `hidden`.
  const pops = typeof menu.showPopover === 'function';
  let opened = false;
  const isOpen = (): boolean => opened;

  // The one place where the state changes, so that aria-expanded can't drift from it.
  function tell(now: boolean): void {
    opened = now;
    trigger.setAttribute('aria-expanded', String(now));
  }

  function show(now: boolean): void {
    // No call to tell here: the beforetoggle event makes it, also when the browser closes the
    // popover by itself.
    if (pops) return now ? menu.showPopover() : menu.hidePopover();
    menu.hidden = !now;
    tell(now);
  }

  if (pops) menu.addEventListener('beforetoggle', (event) => tell((event as ToggleEvent).newState === 'open'));
  else {
    menu.hidden = true;
    document.addEventListener('pointerdown', ({ target }) => {
      if (opened && !menu.contains(target as Node) && !trigger.contains(target as Node)) show(false);
    });
  }

  // Needs the list to be shown, as a hidden one has no height to measure.
  function place(): void {
    if (!isOpen()) return;
    const { left, top, bottom } = trigger.getBoundingClientRect();
    const width = Math.min(WIDTH, innerWidth - 2 * EDGE);
    menu.style.width = `${width}px`;
    menu.style.maxHeight = `${Math.max(LEAST_HEIGHT, innerHeight - 2 * EDGE)}px`;
    // Measured after width and height limit are set, since both can change it.
    const height = menu.offsetHeight;
    const above = top - GAP - height;
    // Prefers the space above the button. With its top at 200 and a height of 250, above is 200 -
    // 6 - 250 = -56, less than 10, so the list goes 6 below the button, or higher if it would pass
    // the window's lower edge.
    const y = above >= EDGE ? above : Math.min(bottom + GAP, innerHeight - height - EDGE);
    menu.style.left = `${Math.max(EDGE, Math.min(left, innerWidth - width - EDGE))}px`;
    menu.style.top = `${Math.max(EDGE, y)}px`;
  }

  // The caller's callback runs before the list is measured, so what it changes there is counted in
  // the placing.
  function open(): void {
    onOpen();
    show(true);
    place();
    items.find(({ tabIndex }) => tabIndex === 0)?.focus();
  }

  let wasOpen = false;
  // A press on the button closes the popover first; the click must not open it again.
  trigger.addEventListener('pointerdown', () => (wasOpen = isOpen()));
  trigger.addEventListener('click', ({ detail }) => {
    // A click made by keyboard has a detail of 0 and no pointerdown before it, so wasOpen may be
    // out of date and is ignored.
    if (isOpen()) show(false);
    else if (!detail || !wasOpen) open();
  });
  trigger.addEventListener('keydown', (event) => {
    if (event.key !== 'ArrowDown' && event.key !== 'ArrowUp') return;
    event.preventDefault();
    open();
  });
  menu.addEventListener('click', ({ target }) => {
    const channel = (target as Element).closest<HTMLElement>('[data-channel]')?.dataset.channel;
    // Clicks on the heading find no channel and are dropped.
    if (isChannel(channel)) onChoose(channel);
  });
  menu.addEventListener('keydown', (event) => {
    // With the popover API the browser handles Escape itself.
    if (event.key === 'Escape' && !pops) {
      show(false);
      trigger.focus();
    }
    // Gives -1 when no item has the focus; then down goes to the first item and up to the last.
    const at = items.indexOf(document.activeElement as HTMLButtonElement);
    const last = items.length - 1;
    // Wraps at both ends: with five items, down from 4 gives 0 and up from 0 gives 4. Other keys
    // give undefined and keep their usual effect.
    const to = {
      ArrowRight: at === last ? 0 : at + 1,
      ArrowDown: at === last ? 0 : at + 1,
      ArrowLeft: at <= 0 ? last : at - 1,
      ArrowUp: at <= 0 ? last : at - 1,
      Home: 0,
      End: last,
    }[event.key];
    if (to === undefined) return;
    event.preventDefault();
    items[to]!.focus();
  });

  return {
    isOpen,
    close: () => isOpen() && show(false),
    place,
    mark(channel) {
      for (const button of items) {
        const chosen = button.dataset.channel === channel;
        writeAttribute(button, 'aria-checked', String(chosen));
        // Only the chosen item can be reached with Tab, and opening the list looks for this 0 to
        // place the focus.
        button.tabIndex = chosen ? 0 : -1;
      }
    },
  };
}

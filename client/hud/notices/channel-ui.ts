/*
 * Keeps a button beside the minimap title that shows the player's channel and the number of people
 * on the map, and a menu for changing the channel. Snapshots are stored in `view` and `here`, and
 * `render` writes them into markup that was built once. While the menu is open a timer renders
 * four times a second, so the cooldown counts down between snapshots. A move only sends the
 * request; the displayed channel changes with a later snapshot.
 */
import { CHANNEL_COOLDOWN_MS } from '../../../shared/world/channels.ts';
import type { ChannelView, StateSnapshot } from '../../../shared/types/snapshot.ts';
import type { Game } from '../../core/game.ts';
import type { Widget } from '../../core/widgets.ts';
import { markup } from '../../kit/drawing/markup.ts';
import { hold, press } from '../../kit/pressing/press.ts';
import { ServerClock } from '../../core/server-clock.ts';
import { write } from '../../kit/drawing/write.ts';

/** The outdoor world runs twice: shows which copy the player is in, and moves them to the other. */

const TICK = 250;

const MENU = markup`
  <header><h2>แชแนลรอบนอก</h2>
    <button type="button" class="icon-button" data-close aria-label="ปิดเมนูแชแนล">×</button></header>
  <p class="channel-shared" hidden>พื้นที่นี้รวมทุกแชแนล</p>
  ${[1, 2].map(
    (id) => markup`
    <div class="channel-row" data-channel-row="${id}"><div><strong>แชแนล ${id}</strong><small></small></div>
      <span class="channel-mine" hidden>คุณเลือกอยู่</span>
      <button type="button" class="button-quiet" data-channel="${id}"></button></div>`,
  )}
  <p class="channel-status" role="status" aria-live="polite"></p>`;

export function mountChannelPicker({ send }: Pick<Game, 'send'>): Widget {
  const trigger = document.createElement('button');
  trigger.type = 'button';
  trigger.className = 'channel-trigger';
  trigger.setAttribute('aria-expanded', 'false');
  document.querySelector('#minimap-title')?.after(trigger);
  const menu = document.createElement('section');
  menu.className = 'channel-menu';
  menu.hidden = true;
  menu.setAttribute('aria-label', 'เลือกแชแนลรอบนอก');
  menu.innerHTML = MENU.text;
  document.querySelector('#game-shell')!.append(menu);

  const clock = new ServerClock();
  let view: ChannelView | undefined;
  let here = 0;
  let busy = false;
  let timer: ReturnType<typeof setInterval> | undefined;

  function render(): void {
    // Until a snapshot has brought a channel there is nothing to write, even if the menu is
    // opened.
    if (!view) return;
    const { selected, shared = false, channels, cooldownUntil = 0 } = view;
    const wait = clock.secondsUntil(cooldownUntil);
    write(trigger, shared ? `พื้นที่รวม · ${here} คน` : `CH ${selected} · ${here} คน`);
    // The button stays up to date while the menu is closed. The rows can wait, because `open`
    // renders after showing the menu.
    if (menu.hidden) return;
    menu.querySelector<HTMLElement>('.channel-shared')!.hidden = !shared;
    for (const { id, count } of channels) {
      // The markup has rows for channels 1 and 2 only; any other id finds no row and is skipped.
      const row = menu.querySelector(`[data-channel-row="${Number(id)}"]`);
      if (!row) continue;
      write(row.querySelector('small')!, shared ? 'ใช้เมื่อออกสู่รอบนอก' : `${count} คนในแผนที่นี้`);
      row.querySelector<HTMLElement>('.channel-mine')!.hidden = id !== selected;
      const move = row.querySelector('button')!;
      move.hidden = id === selected;
      // Held during a request and during the cooldown, so a move can start only when both are
      // over.
      hold(move, busy || wait > 0);
      write(move, shared ? 'เลือก' : 'ย้าย');
    }
    write(menu.querySelector('.channel-status')!, statusOf(view, wait));
  }

  function open(shown: boolean): void {
    menu.hidden = !shown;
    trigger.setAttribute('aria-expanded', String(shown));
    // Cleared before a new one is set, so opening twice in a row still leaves a single timer.
    clearInterval(timer);
    if (shown) timer = setInterval(render, TICK);
    render();
  }

  async function move(channel: number): Promise<void> {
    // A second press while the first request is under way does nothing.
    if (busy) return;
    busy = true;
    render();
    try {
      await send('channel', { channel });
    } finally {
      // Runs after a failed request too, otherwise the buttons would stay held for good. The error
      // itself still reaches the caller.
      busy = false;
      render();
    }
  }

  trigger.addEventListener('click', () => open(!!menu.hidden));
  press(menu, '[data-close]', () => open(false));
  press(menu, '[data-channel]', ({ dataset }) => move(Number(dataset.channel)));
  // A press on the trigger is left to its own click handler; closing here first would make that
  // click open the menu again.
  document.addEventListener('pointerdown', ({ target }) => {
    if (!menu.hidden && !menu.contains(target as Node) && !trigger.contains(target as Node)) open(false);
  });
  document.addEventListener('keydown', (event) => {
    if (event.key !== 'Escape' || menu.hidden) return;
    event.preventDefault();
    open(false);
  });

  return {
    update({ channel, mapOnline = 0, time }: StateSnapshot) {
      // A snapshot without a channel changes nothing, so the last known state stays on display.
      if (!channel) return;
      view = channel;
      here = mapOnline;
      // Must come before `render`, which measures the cooldown with this clock.
      clock.sync(time);
      render();
    },
  };
}

/**
 * The remaining wait comes first, as it explains why the buttons are held. A wait of 0 falls
 * through to the general hints, where the shared area has its own text.
 */
function statusOf({ selected, shared }: ChannelView, wait: number): string {
  if (wait) return `เปลี่ยนอีกครั้งได้ใน ${wait} วินาที`;
  if (shared) return `ออกสู่รอบนอกใช้ CH ${selected} · เปลี่ยนได้ทุก ${CHANNEL_COOLDOWN_MS / 1000} วินาที`;
  return `ใช้กับรอบนอกทุกแผนที่ · คูลดาวน์ ${CHANNEL_COOLDOWN_MS / 1000} วินาที`;
}

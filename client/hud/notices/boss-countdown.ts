/*
 * Shows one board in the aim column, filled either with the boss times or with the running match.
 * `update` stores the latest snapshot's values and syncs the clock; `paint` draws from what is
 * stored. As `paint` also runs every second, the times count down between snapshots. A match takes
 * precedence over the bosses.
 */
import { minutesAndSeconds } from '../../../shared/kit/numbers.ts';
import type { Fight77, StateSnapshot } from '../../../shared/types/snapshot.ts';
import type { Game } from '../../core/game.ts';
import { bossTimersWanted, TIMERS_CHANGED } from '../../settings/boss-timers.ts';
import type { Widget } from '../../core/widgets.ts';
import { type Markup, markup } from '../../kit/drawing/markup.ts';
import { revise } from '../../kit/drawing/redraw.ts';
import { forget } from '../../kit/drawing/write.ts';
import { paintFight77 } from './fight77-board.ts';
import { ServerClock, wholeSeconds } from '../../core/server-clock.ts';

/** When the bosses of this map come back; during a match in the ring, the match. */

type Boss = NonNullable<StateSnapshot['bossTimers']>[number];

const LABEL = 'เวลาเกิดบอสประจำแผนที่';

/**
 * The order of the checks matters: a living boss needs no time, and one without a finite time
 * counts as unknown. When zero seconds are left but the boss is not yet reported alive, it is
 * shown as just appearing.
 */
export function bossTimeLabel({ alive, respawnAt }: Pick<Boss, 'alive' | 'respawnAt'>, now: number): string {
  if (alive) return 'เกิดแล้ว';
  if (!Number.isFinite(respawnAt)) return 'รอข้อมูล';
  const seconds = wholeSeconds(respawnAt! - now);
  return seconds ? `${minutesAndSeconds(seconds)} นาที` : 'กำลังเกิด';
}

const row = (boss: Boss, now: number): Markup => markup`
  <li class="${boss.alive ? 'present' : 'waiting'}"><span title="${boss.name}">${boss.name}</span>
    <b>${bossTimeLabel(boss, now)}</b></li>`;

export function mountBossCountdown({ send }: Pick<Game, 'send'>): Widget {
  const shell = document.querySelector<HTMLElement>('#game-shell')!;
  const board = document.createElement('section');
  board.className = 'boss-countdown';
  board.hidden = true;
  board.setAttribute('aria-label', LABEL);
  shell.querySelector('.aim-column')!.prepend(board);

  const clock = new ServerClock();
  let bosses: readonly Boss[] = [];
  let fight: Fight77 | undefined;
  let participant = false;

  function paint(): void {
    // The board's own class remembers which of the two it shows, so the classes change only when a
    // match begins or ends.
    if (board.classList.contains('fight77-hud') !== !!fight) {
      board.classList.toggle('fight77-hud', !!fight);
      shell.classList.toggle('in-ring', !!fight);
    }
    if (fight) {
      // The match is shown even if the player has turned the boss timers off.
      board.hidden = false;
      paintFight77(board, fight, participant, send, clock.now);
      forget(board);
      return;
    }
    // Removing `data-phase` makes this run once after a match, and not with every paint.
    if (board.dataset.phase) {
      delete board.dataset.phase;
      board.setAttribute('aria-label', LABEL);
    }
    board.hidden = !bosses.length || !bossTimersWanted();
    if (board.hidden) return;
    revise(board, markup`<h2>บอสแผนที่นี้</h2><ul>${bosses.map((boss) => row(boss, clock.now))}</ul>`);
  }

  // Passes the board's height to the styles whenever it changes during a match. Afterwards the
  // variable keeps its last value.
  new ResizeObserver(() => {
    if (fight) shell.style.setProperty('--fight77-hud-height', `${Math.ceil(board.offsetHeight)}px`);
  }).observe(board);
  setInterval(paint, 1000);
  window.addEventListener(TIMERS_CHANGED, paint);
  // Browsers slow down timers in hidden tabs, so the times are brought up to date as soon as the
  // page is seen again.
  document.addEventListener('visibilitychange', paint);

  return {
    update(state) {
      clock.sync(state.time);
      fight = state.fight77;
      participant = state.self.canal77?.participant === true;
      bosses = state.bossTimers ?? [];
      // Compared as text, as style properties are read back as strings. The number is set even
      // while the board is hidden.
      const rows = String(bosses.length);
      if (shell.style.getPropertyValue('--boss-countdown-rows') !== rows)
        shell.style.setProperty('--boss-countdown-rows', rows);
      paint();
    },
  };
}

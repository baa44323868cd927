/*
 * Fetches the rankings, keeps the latest reply in a closure and redraws the boards from it when
 * the player turns to another period, group or board, without asking the server again. Such
 * presses go through `turn`, while `load` replaces the reply and `setPrivacy` posts a change and
 * then loads. `refreshing` and `saving` keep a second load or save from starting, and `over`
 * silences whatever is still running after teardown. The panel at the end mounts once per root and
 * tears down on leaving, so reopening starts with a fresh load.
 */
import { figure } from '../../../language/numbers.ts';
import { RANKING_CATEGORIES } from '../../../../shared/progress/ranking-categories.ts';
import type { LeaderboardReply, LeaderboardRow, PublicProfile } from '../../../../shared/types/rankings.ts';
import { messageOf } from '../../../core/api.ts';
import type { Panel } from '../../../core/panels.ts';
import { write } from '../../../kit/drawing/write.ts';
import { openDialog } from '../../../kit/dialog.ts';
import { markup } from '../../../kit/drawing/markup.ts';
import { hold, press, release } from '../../../kit/pressing/press.ts';
import { keepRows } from '../../../kit/drawing/rows.ts';
import { safePicture } from '../../../kit/safe-address.ts';
import { getLocale } from '../../../language/i18n.ts';
import type { PlayerPainter } from '../../../renderer/painters.ts';
import { BOARD_GROUPS, groupOfBoard, leaderboardMarkup, type Period, rowsOf } from './leaderboard-view.ts';

/** The leaderboards. Loaded data is kept until the player requests more or reopens the panel. */

const FRAME = markup`
  <header class="ranking-head"><div><small class="eyebrow" translate="no">HALL OF SURVIVORS</small><h2>ทำเนียบผู้รอดชีวิต</h2>
      <p class="muted">เลือกทางที่ถนัด แล้วเก็บผลงานให้ขึ้นทำเนียบ</p></div>
    <button type="button" class="button-quiet" data-reload>รีเฟรช</button></header>
  <p class="ranking-status muted" role="status"></p>
  <div class="ranking-area" aria-busy="true"><p class="card">กำลังเตรียมทำเนียบผู้รอดชีวิต</p></div>`;

/**
 * Replaces the loading text in the status line once a profile has arrived or its request is
 * dropped.
 */
const CHOOSE = 'เลือกชื่อผู้เล่นเพื่อดูตัวละครและอุปกรณ์';

interface Options {
  fetcher?: typeof fetch;
  avatar?: PlayerPainter;
}

/**
 * Draws the frame at once and starts the first load without waiting for it. The returned function
 * must be called before the same root is mounted again; it ends requests and presses but leaves
 * the markup in place.
 */
export function mountLeaderboards(root: HTMLElement, { fetcher = fetch, avatar }: Options): () => void {
  root.innerHTML = FRAME.text;
  const status = root.querySelector<HTMLElement>('.ranking-status')!;
  const area = root.querySelector<HTMLElement>('.ranking-area')!;
  const reload = root.querySelector<HTMLButtonElement>('[data-reload]')!;

  // Undefined until the first load succeeds. A failed refresh leaves the previous reply and its
  // boards in place.
  let reply: LeaderboardReply | undefined;
  let selected = 'groups';
  let period: Period = 'all';
  let group: string = groupOfBoard(selected);
  let refreshing = false;
  let saving = false;
  /** Cancels the request for a profile when another one is chosen. */
  let profile: AbortController | undefined;
  // Aborted once, at teardown. Code that continues after an await checks it before touching the
  // page.
  const over = new AbortController();
  const scrolls = new Map<string, number>();
  /** The board last looked at in each group. */
  const lastIn = new Map([[group, selected]]);

  const say = (state: string, text: string): void => {
    status.dataset.state = state;
    write(status, text);
  };
  const fail = (error: unknown, fallback: string): void => {
    if (!over.signal.aborted) say('error', messageOf(error) || fallback);
  };

  // `options` is spread last, so a caller's own `signal` replaces the one of `over`. That is why
  // teardown also has to call `dropProfile`: a profile request listens only to its own controller.
  async function ask<T>(address: string, fallback: string, options: RequestInit = {}): Promise<T> {
    const answer = await fetcher(address, { cache: 'no-store', signal: over.signal, ...options });
    // The body is read before the status is checked, because a refusal carries its reason in
    // `error`. An answer that isn't JSON gets a readable message instead of a parser's.
    const body = await answer.json().catch(() => {
      throw new Error('อ่านข้อมูลอันดับไม่สำเร็จ กรุณากดรีเฟรชเพื่อลองอีกครั้ง');
    });
    if (!answer.ok) throw new Error(body?.error || fallback);
    return body;
  }

  // Runs after every drawing too, since the privacy buttons are then new elements that know
  // nothing of a running request.
  function markBusy(): void {
    const busy = refreshing || saving;
    hold(reload, busy);
    for (const toggle of area.querySelectorAll<HTMLButtonElement>('[data-privacy]')) hold(toggle, busy);
    area.setAttribute('aria-busy', String(refreshing));
  }

  async function load(): Promise<void> {
    if (refreshing || over.signal.aborted) return;
    refreshing = true;
    markBusy();
    say('loading', reply ? 'กำลังอัปเดตอันดับ…' : 'กำลังโหลดอันดับ…');
    try {
      const fresh = await ask<LeaderboardReply>('/api/leaderboards', 'โหลดอันดับไม่สำเร็จ');
      // Taken after the answer has come but before anything is redrawn, so it names the control
      // that has the focus now, not the one from when loading began.
      const focused = controlOf(document.activeElement);
      rememberScroll();
      dropProfile();
      reply = fresh;
      paint(focused);
      say('ready', `อัปเดต ${new Date(fresh.time ?? Date.now()).toLocaleTimeString(getLocale())} · รวมผู้เล่นออฟไลน์`);
    } catch (error) {
      if (over.signal.aborted) return;
      fail(error, 'เชื่อมต่อไม่สำเร็จ กดรีเฟรชเพื่อลองอีกครั้ง');
      // Only a failed first load fills the area with a notice; later failures show in the status
      // line above the old boards.
      if (!reply) area.innerHTML = markup`<p class="card">ยังโหลดทำเนียบไม่ได้ กดรีเฟรชเพื่อลองอีกครั้ง</p>`.text;
    } finally {
      refreshing = false;
      if (!over.signal.aborted) markBusy();
    }
  }

  // Each period has its own position for a board: "all groups" and "weekly groups" are separate
  // entries. The key uses the current `period`, so a position must be saved before the period
  // changes.
  const scrollKey = (board: string): string => `${period} ${board}`;
  const listOf = (board: string): HTMLElement | null =>
    area.querySelector(`[data-board-section="${board}"] .ranking-list`);

  function rememberScroll(): void {
    const list = listOf(selected);
    if (list) scrolls.set(scrollKey(selected), list.scrollTop);
  }

  /** Draws the boards and restores the focus to the equivalent control. */
  function paint(focus?: string): void {
    // `selected` is already the new board here, so the fold that is read and restored belongs to
    // the board about to be shown, not to the one being left.
    const rules = `[data-board-section="${selected}"] .ranking-rules`;
    const explained = area.querySelector<HTMLDetailsElement>(rules)?.open ?? false;
    // Must be called before the markup is replaced, and the function it returns afterwards.
    const putRowsBack = keepRows(area);
    area.innerHTML = leaderboardMarkup(reply, selected, period, group).text;
    putRowsBack();
    area.querySelector<HTMLDetailsElement>(rules)!.open = explained;
    listOf(selected)!.scrollTop = scrolls.get(scrollKey(selected)) ?? 0;
    markBusy();
    // Without `preventScroll` the browser could scroll to the focused control and undo the
    // position just restored.
    if (focus) area.querySelector<HTMLElement>(focus)?.focus({ preventScroll: true });
  }

  /** Closes the open profile and cancels its request. */
  function dropProfile(): void {
    // `profile` is set only while a request runs, so closing a finished profile leaves the status
    // text alone.
    if (profile) say('ready', CHOOSE);
    profile?.abort();
    profile = undefined;
    for (const dialog of document.querySelectorAll<HTMLDialogElement>('.ranking-dialog')) dialog.close();
  }

  // The order matters: the scroll position is filed under the old board and period, so it is saved
  // before `change` runs, and `lastIn` is updated after it.
  function turn(change: () => void, focus: string): void {
    rememberScroll();
    dropProfile();
    change();
    lastIn.set(group, selected);
    paint(focus);
  }

  async function showProfile(button: HTMLElement): Promise<void> {
    // While the privacy setting is being saved, rows may lead to hidden players.
    if (saving) return;
    const { profile: player = '', of: board = '' } = button.dataset;
    // The button may be older than the selection or the reply, so the row is looked up again, and
    // hidden players are refused here as well.
    if (board !== selected || !rowsOf(reply!, board, period).some((row) => row.profileId === player && !row.anonymous))
      return;
    dropProfile();
    const mine = (profile = new AbortController());
    say('loading', 'กำลังโหลดตัวละคร…');
    // False once another profile was chosen, the panel was left or the button was removed from the
    // page; a late answer or error is then dropped silently.
    const current = (): boolean => mine === profile && !over.signal.aborted && button.isConnected;
    try {
      const address = `/api/leaderboards/profile?${new URLSearchParams({ board, player, period })}`;
      const found = await ask<{ profile: PublicProfile }>(address, 'โหลดตัวละครไม่สำเร็จ', { signal: mine.signal });
      const { showLeaderboardProfile } = await import('./leaderboard-profile-ui.ts');
      if (!current()) return;
      // Cleared before the dialog opens, so that closing it later isn't taken for cancelling a
      // request.
      profile = undefined;
      say('ready', CHOOSE);
      void showLeaderboardProfile(found.profile, avatar);
    } catch (error) {
      if (!current()) return;
      profile = undefined;
      fail(error, 'โหลดตัวละครไม่สำเร็จ');
    }
  }

  // The button shows the present state and the request asks for the opposite: pressed "true" sends
  // `hidden: false`, anything else sends `hidden: true`.
  async function setPrivacy({ dataset, ariaPressed }: HTMLElement): Promise<void> {
    if (saving || refreshing) return;
    saving = true;
    markBusy();
    dropProfile();
    say('loading', 'กำลังบันทึกการแสดงชื่อ…');
    try {
      await ask('/api/leaderboards/privacy', 'บันทึกไม่สำเร็จ', {
        method: 'POST',
        headers: { 'Content-Type': 'application/json' },
        body: JSON.stringify({ board: dataset.privacy, hidden: ariaPressed !== 'true' }),
      });
      // `saving` stays true during this load, so the toggles are held until the new boards are
      // drawn. `load` reports its own errors; the catch below is for the refused post.
      await load();
    } catch (error) {
      fail(error, 'บันทึกไม่สำเร็จ');
    } finally {
      saving = false;
      if (!over.signal.aborted) markBusy();
    }
  }

  press(root, '[data-reload]', () => saving || load());
  press(area, '[data-period]', ({ dataset }) => {
    const wanted = dataset.period as Period;
    if (wanted !== period) turn(() => (period = wanted), `[data-period="${wanted}"]`);
  });
  press(area, '[data-board-group]', ({ dataset }) => {
    const wanted = dataset.boardGroup!;
    if (wanted === group || !Object.hasOwn(BOARD_GROUPS, wanted)) return;
    // Redrawing keeps the scroll position, but a new group of boards starts at the beginning.
    area.querySelector('.ranking-boards')!.scrollTo(0, 0);
    turn(() => {
      group = wanted;
      // A group not visited yet opens with its first board in `RANKING_CATEGORIES`, so each group
      // needs at least one board there.
      selected = lastIn.get(wanted) ?? RANKING_CATEGORIES.find((board) => board.group === wanted)!.key;
    }, `[data-board-group="${wanted}"]`);
  });
  press(area, '[data-board]', ({ dataset }) => {
    const wanted = dataset.board!;
    if (wanted !== selected) turn(() => (selected = wanted), `[data-board="${wanted}"]`);
  });
  press(area, '[data-profile]', showProfile);
  press(area, '[data-group-rank]', ({ dataset }) => {
    // The rank is compared as text because data attributes hold strings.
    const row = rowsOf(reply!, 'groups', period).find(({ rank }) => dataset.groupRank === String(rank));
    if (!row || row.detailsHidden || selected !== 'groups') return;
    dropProfile();
    showGroup(row, period);
  });
  press(area, '[data-privacy]', setPrivacy);
  void load();

  return () => {
    dropProfile();
    over.abort();
    release(area);
    release(root);
  };
}

/** A selector that finds the same control after drawing. */
function controlOf(element: Element | null): string | undefined {
  const { privacy, board, period } = (element as HTMLElement | null)?.dataset ?? {};
  if (privacy) return `[data-privacy="${privacy}"]`;
  if (board) return `[data-board="${board}"]`;
  return period && `[data-period="${period}"]`;
}

/**
 * Shows what the loaded row already contains, without a request. Missing numbers count as 0, and a
 * missing picture gives way to the emblem, then to a star.
 */
function showGroup({ name, banner, level, memberCount, value, members = [] }: LeaderboardRow, period: Period): void {
  const weekly = period === 'weekly';
  const amount = (number = 0): string => figure(number, 4);
  const picture = safePicture(banner?.image);
  const { element } = openDialog(
    'ranking-dialog ranking-group',
    'รายละเอียดกลุ่ม',
    markup`<button type="button" class="icon-button" data-close aria-label="ปิดรายละเอียดกลุ่ม">×</button>
      <small class="eyebrow">${weekly ? 'ผลงานกลุ่ม · สัปดาห์นี้' : 'ทำเนียบกลุ่ม'}</small>
      <h2 translate="no">${picture ? markup`<img src="${picture}" width="48" height="26" alt="" />` : banner?.emblem || '★'} ${name}</h2>
      <p class="muted"><span>กลุ่ม Lv.${level} · ${amount(memberCount)} สมาชิก</span> ·
        <span>${weekly ? `${amount(value)} คะแนนสัปดาห์นี้` : `${amount(value)} คะแนนความก้าวหน้ารวม`}</span></p>
      <ul class="person-rows">${members.map(
        (member) =>
          markup`<li><strong class="player-name">${member.name}</strong> <span>${member.leader ? `Lv. ${member.level} · หัวหน้ากลุ่ม` : `Lv. ${member.level}`}</span></li>`,
      )}</ul>`,
  );
  element.addEventListener('keydown', (event) => event.stopPropagation());
}

const mounted = new WeakMap<HTMLElement, () => void>();

export const RANKINGS: Panel = {
  remembered: true,
  sheet: 'ranking-drawer',
  // May run repeatedly for the same root; only the first call after opening mounts anything.
  render(root, { renderer }) {
    if (!mounted.has(root)) mounted.set(root, mountLeaderboards(root, { avatar: renderer.avatar }));
  },
  signature: () => 'rankings',
  leave(root) {
    mounted.get(root)?.();
    // Without this the next `render` would find the root still listed and leave the panel dead.
    mounted.delete(root);
  },
};

/*
 * Shows the accounts that match a search, page by page, inside a fold. Opening the fold, typing,
 * turning a page and refreshing all lead to load, which takes the answer from a cache or the
 * server and hands it to draw. The page number, the cache and the request counter are shared by
 * these handlers, and the counter keeps a slow answer from replacing a newer one.
 */
import { asWritten } from '../../shared/kit/as-written.ts';
import { messageOf } from '../../client/core/api.ts';
import { adminApi } from '../../client/admin/admin-ui.ts';
import { type Markup, markup } from '../../client/kit/drawing/markup.ts';
import { passwordResetControl } from './admin-password-reset.ts';
import { onClick, part, say, thaiTime } from './page.ts';

interface AccountRow {
  id: string;
  username: string;
  playerName: string;
  playerId: string;
  online: boolean;
  banned: boolean;
  createdAt: number;
  banReason: string;
}

interface AccountPage {
  accounts: AccountRow[];
  page: number;
  pages: number;
  total: number;
}

const TYPING_MS = 350;

/** The list of all accounts, ten per page. It is loaded when its fold is first opened. */
export function mountAccountDirectory(): void {
  const fold = part<HTMLDetailsElement>('account-directory');
  const search = part<HTMLInputElement>('account-search');
  const results = part('account-results');
  // Holds promises rather than results, so that asking again for a page still on its way sends no
  // second request.
  const cache = new Map<string, Promise<AccountPage>>();
  let page = 1;
  let typing: ReturnType<typeof setTimeout> | undefined;
  /** Number of the latest request; results of older ones are ignored. */
  let generation = 0;

  function ask(query: string, wanted: number): Promise<AccountPage> {
    // The page number comes first and has no space in it, so two different pairs can't give the
    // same key: page 1 of "2 a" is "1 2 a", page 12 of "a" is "12 a".
    const key = `${wanted} ${query}`;
    let answer = cache.get(key);
    if (!answer) {
      answer = adminApi<AccountPage>(`/api/admin/accounts?q=${encodeURIComponent(query)}&page=${wanted}`);
      cache.set(key, answer);
      // Forgets a failed request, so that the next try asks the server again. The caller still
      // gets the error from the promise returned below.
      answer.catch(() => cache.delete(key));
    }
    return answer;
  }

  async function load(): Promise<void> {
    if (!fold.open) return;
    const mine = ++generation;
    say('account-status', 'กำลังค้นหา…');
    try {
      const found = await ask(search.value.trim(), page);
      // Another load, or closing the fold, may have raised the counter during the wait; then this
      // answer is dropped, and so is an error.
      if (mine === generation) draw(found);
    } catch (error) {
      if (mine === generation) say('account-status', messageOf(error));
    }
  }

  function draw({ accounts, page: shown, pages, total }: AccountPage): void {
    // Takes over the page that the answer names, so that the next turn counts from what is on the
    // screen.
    page = shown;
    results.replaceChildren(...accounts.map(row));
    if (!accounts.length) results.textContent = 'ไม่พบบัญชี';
    say('account-page-label', `หน้า ${shown} / ${pages}`);
    part<HTMLButtonElement>('account-prev').disabled = shown <= 1;
    part<HTMLButtonElement>('account-next').disabled = shown >= pages;
    say('account-status', `พบ ${total.toLocaleString('th-TH')} บัญชี · แสดงหน้าละ 10`);
  }

  function row(account: AccountRow): HTMLElement {
    const element = document.createElement('article');
    element.innerHTML = rowOf(account).text;
    // Cached pages may still show the account as online, so they are all dropped. The row itself
    // is changed in place to offline, without loading the list again, which keeps the new password
    // beside it visible.
    const onReset = (): void => {
      cache.clear();
      element.querySelector('.admin-state')!.textContent = stateOf({ ...account, online: false });
    };
    element.append(passwordResetControl(account, adminApi, onReset));
    return element;
  }

  const turn = (step: number) => () => {
    // Stays at 1 when turning back from the first page. The upper end is kept by draw, which
    // disables the button on the last page.
    page = Math.max(1, page + step);
    return load();
  };

  // Raising the counter on closing makes a pending answer stale, so nothing is drawn into a closed
  // fold.
  fold.addEventListener('toggle', () => (fold.open ? void load() : (generation += 1)));
  // A new search begins at page 1, as the old page number may not exist in its results. Each key
  // press restarts the wait. While the fold is closed nothing is scheduled, since opening it loads
  // with the text typed by then.
  search.addEventListener('input', () => {
    page = 1;
    clearTimeout(typing);
    if (fold.open) typing = setTimeout(() => void load(), TYPING_MS);
  });
  onClick('account-prev', turn(-1));
  onClick('account-next', turn(1));
  onClick('account-refresh', () => {
    cache.clear();
    return load();
  });

  // Setting open fires the toggle event, whose listener above does the loading.
  const unfold = (): void => void (fold.open = true);
  part('admin-nav').querySelector(`[href="#${fold.id}"]`)!.addEventListener('click', unfold);
  if (location.hash === `#${fold.id}`) unfold();
}

function stateOf({ online, banned }: Pick<AccountRow, 'online' | 'banned'>): string {
  if (online) return banned ? '🟢 ออนไลน์ · ถูกแบน' : '🟢 ออนไลน์ · ใช้งานได้';
  return banned ? 'ออฟไลน์ · ถูกแบน' : 'ออฟไลน์ · ใช้งานได้';
}

function rowOf(account: AccountRow): Markup {
  const { id, username, playerName, playerId, createdAt, banReason } = account;
  return markup`
    <h3>${
      playerName
        ? markup`<span translate="no">${username} · ${playerName}</span>`
        : `${asWritten(username)} · ยังไม่มีตัวละคร`
    }</h3>
    <p class="admin-state">${stateOf(account)}</p>
    <small class="muted">ID บัญชี: ${id} · ID ตัวละคร: ${playerId || 'ไม่มี'}</small>
    <small class="muted"><span>สมัคร ${thaiTime(createdAt)}</span>${
      banReason && markup` · <span>เหตุผลแบน: ${asWritten(banReason)}</span>`
    }</small>`;
}

/*
 * Runs the dialog for searching groups, paging through the results, and sending or cancelling
 * applications. mountGroupDirectory is called on each draw of the panel and keeps the latest state
 * and send function in a shared record, which an open dialog reads when it needs them. Within the
 * dialog, show fetches a page and fill draws it; searching, turning pages and a successful
 * application all go through show. A newer request replaces the one before it, so late replies do
 * not overwrite its results.
 */
import { GROUP_RULES } from '../../../../shared/people/group-progression.ts';
import type { ActionOf, Send } from '../../../../shared/types/commands.ts';
import type { SelfState } from '../../../../shared/types/self.ts';
import type { GroupDirectoryPage, GroupDirectoryRow } from '../../../../shared/types/social.ts';
import { messageOf } from '../../../core/api.ts';
import { write } from '../../../kit/drawing/write.ts';
import { type OpenDialog, openDialog } from '../../../kit/dialog.ts';
import { flag, type Markup, markup } from '../../../kit/drawing/markup.ts';
import { hold, press } from '../../../kit/pressing/press.ts';
import { safePicture } from '../../../kit/safe-address.ts';
import { MENU_ICON } from './group-landing.ts';
import { assign } from '../../../../shared/kit/assign.ts';

/** The dialog for finding groups and applying to them. */

interface Directory {
  self: SelfState;
  send: Send;
  dialog?: OpenDialog;
}

/**
 * One record for each panel element, which also holds the open dialog, so a second press does not
 * open another.
 */
const directories = new WeakMap<HTMLElement, Directory>();

const FRAME = markup`
  <header><div><small class="eyebrow">เครือข่ายผู้รอดชีวิต</small><h2>ค้นหากลุ่ม</h2><p class="muted">หาทีมที่ใช่ แล้วรอดไปด้วยกัน</p></div>
    <button type="button" class="icon-button" data-close aria-label="ปิดหน้าต่างค้นหากลุ่ม">×</button></header>
  <form><label class="field">ชื่อกลุ่ม<input name="q" maxlength="24" autocomplete="off" placeholder="พิมพ์ชื่อกลุ่ม หรือดูทั้งหมด" /></label>
    <button class="button">ค้นหา</button></form>
  <p class="directory-status muted" role="status"></p>
  <div class="directory-results"></div>
  <footer><small class="muted">หัวหน้ากลุ่มเป็นผู้อนุมัติคำขอ</small>
    <nav aria-label="หน้ารายชื่อกลุ่ม"><button type="button" class="icon-button" data-page="-1" aria-label="หน้าก่อนหน้า">←</button>
      <span translate="no"></span><button type="button" class="icon-button" data-page="1" aria-label="หน้าถัดไป">→</button></nav></footer>`;

/** Binds the panel's button and keeps an open dialog up to date. */
export function mountGroupDirectory(root: HTMLElement, self: SelfState, send: Send): void {
  let directory = directories.get(root);
  if (!directory) directories.set(root, (directory = { self, send }));
  // Must be worked out before assign overwrites the old state. It is true at the moment the player
  // gains a group, for example when an application is approved, and the dialog then closes.
  const joined = !!self.group && !directory.self.group;
  assign(directory, { self, send });
  if (joined) directory.dialog?.close();
  press(root, '[data-group-directory]', () => directory.dialog ?? openDirectory(root, directory));
}

function openDirectory(root: HTMLElement, directory: Directory): void {
  // The text last searched for, kept apart from the field, so that turning pages does not pick up
  // a half-typed name.
  let query = '';
  let page = 1;
  /** Cancels the previous request. */
  let load: AbortController | undefined;

  const dialog = openDialog('group-directory', 'ค้นหากลุ่ม', FRAME, () => {
    // Closing stops the running request and the observer, and forgets the dialog, so that the next
    // press opens a new one.
    load?.abort();
    watch.disconnect();
    delete directory.dialog;
  });
  directory.dialog = dialog;
  const { element } = dialog;
  const part = <T extends HTMLElement>(selector: string): T => element.querySelector<T>(selector)!;
  const [status, results] = [part('.directory-status'), part('.directory-results')];
  const [back, forth] = element.querySelectorAll<HTMLButtonElement>('[data-page]');
  // Closes the dialog when its panel is replaced.
  const watch = new MutationObserver(() => {
    if (!root.isConnected || !root.querySelector('.group-panel')) dialog.close();
  });
  // Watches direct children only, which is enough to notice that the panel's content was swapped.
  watch.observe(root, { childList: true });

  async function show(wanted: number): Promise<void> {
    load?.abort();
    // Each call keeps its own controller; comparing it with load tells whether a newer call has
    // taken over.
    const mine = (load = new AbortController());
    write(status, 'กำลังค้นหากลุ่ม…');
    results.setAttribute('aria-busy', 'true');
    // Both page buttons are held while loading, and fill releases them according to the page.
    // After a failure they stay held, and a new search starts from page 1.
    for (const turn of [back!, forth!]) hold(turn, true);
    try {
      const address = `/api/group-directory?${new URLSearchParams({ q: query, page: String(wanted) })}`;
      const reply = await fetch(address, { cache: 'no-store', signal: mine.signal });
      const { ok, directory: found, error } = await reply.json();
      // Both the HTTP status and the ok field must agree; otherwise the server's own message, if
      // there is one, reaches the status line.
      if (!reply.ok || ok !== true) throw new Error(error || 'ค้นหาไม่สำเร็จ');
      if (mine === load) fill(found);
    } catch (error) {
      // An abort through a newer search or through closing the dialog is not a failure, so it
      // shows no message.
      if (mine !== load || mine.signal.aborted) return;
      write(status, messageOf(error) || 'เชื่อมต่อไม่สำเร็จ กดค้นหาเพื่อลองอีกครั้ง');
      results.replaceChildren();
    } finally {
      // An outdated call leaves the busy mark alone, since it now belongs to the newer request.
      if (mine === load) results.removeAttribute('aria-busy');
    }
  }

  function fill({ total, pages, groups, page: shown }: GroupDirectoryPage): void {
    // The page in the reply counts, not the one asked for, so the buttons and the next turn start
    // from what is really shown.
    page = shown;
    write(status, total ? `พบ ${total} กลุ่ม · แสดงหน้าละ ${GROUP_RULES.page} กลุ่ม` : 'ไม่พบกลุ่มที่ค้นหา ลองชื่ออื่นได้เลย');
    write(part('nav span'), `${page} / ${pages}`);
    hold(back!, page <= 1);
    hold(forth!, page >= pages);
    results.innerHTML = (
      groups.length ? markup`${groups.map((group) => card(group, !!directory.self.group))}` : NOBODY
    ).text;
  }

  // The buttons carry -1 and 1, so from page 3 they ask for page 2 or 4.
  press(element, '[data-page]', ({ dataset }) => show(page + Number(dataset.page)));
  press(element, '[data-apply]', async (pressed) => {
    const button = pressed as HTMLButtonElement;
    const action = button.dataset.apply as ActionOf<'group'>;
    const groupId = button.dataset.group;
    hold(button, true);
    // Reads send from the shared record, because later draws of the panel may have replaced it.
    const result = await directory.send('group', { action, groupId });
    if (!element.isConnected) return;
    // Loading the page again replaces the cards, so the pressed button needs no release; after a
    // failure it is released below.
    if (result?.ok) return show(page);
    write(status, result?.error || 'ส่งคำขอไม่สำเร็จ');
    hold(button, false);
  });
  const form = part<HTMLFormElement>('form');
  const field = form.elements.namedItem('q') as HTMLInputElement;
  form.addEventListener('submit', (event) => {
    event.preventDefault();
    query = field.value.trim();
    void show(1);
  });
  // Keeps keys typed in the dialog from bubbling up to the document, where listeners for game keys
  // would react to letters such as W.
  element.addEventListener('keydown', (event) => event.stopPropagation());
  field.focus();
  // The empty query lists groups before anything is typed.
  void show(1);
}

const NOBODY = markup`<div class="card directory-empty"><img src="/assets/shelter-v2.png" alt="" />
  <b>ยังไม่พบทีมในชื่อนี้</b><p class="muted">ลองค้นหาด้วยคำสั้น ๆ หรือเว้นชื่อว่างเพื่อดูทุกกลุ่ม</p></div>`;

function card(group: GroupDirectoryRow, hasGroup: boolean): Markup {
  const { id, name, description, banner, detailsHidden, level, members = 0, capacity = 0, pending } = group;
  // A group with hidden details is not treated as full: with missing numbers the defaults would
  // compare 0 >= 0 and wrongly mark it so. With visible details, 30 of 30 members is full.
  const full = !detailsHidden && members >= capacity;
  // A pending application comes first, so it can be cancelled even when the group has filled up
  // meanwhile.
  const [state, action, label]: [string, ActionOf<'group'>, string] = pending
    ? ['ส่งคำขอแล้ว · รอหัวหน้าพิจารณา', 'cancelApplication', 'ยกเลิกคำขอ']
    : full
      ? ['สมาชิกครบแล้ว', 'apply', 'กลุ่มเต็ม']
      : ['เปิดรับคำขอสมัคร', 'apply', 'สมัครเข้ากลุ่ม'];
  // The button is disabled for a full group or a player who already has one, but not while an
  // application is pending.
  return markup`
    <article class="card directory-row"><img src="${safePicture(banner?.image) || MENU_ICON}" alt="" />
      <div><b class="group-name">${name}</b>${description && markup`<p class="muted" translate="no">${description}</p>`}
        <small>${detailsHidden ? 'กลุ่มปิดรายละเอียด' : markup`<span>Lv.${level}</span> · <span>สมาชิก ${members}/${capacity} คน</span>`}</small>
        <small class="muted">${state}</small></div>
      <button type="button" class="${pending ? 'button-quiet' : 'button'}" data-apply="${action}" data-group="${id}"${flag('disabled', !pending && (full || hasGroup))}>${label}</button></article>`;
}

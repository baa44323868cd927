/*
 * Gives administrators a button that opens a dialog of commands. `mountGameAdmin` asks the server
 * for the profile before it adds the button, and `openAdmin` builds the dialog and loads its
 * lists. Forms and buttons go through `run`, which lets one command through at a time and reports
 * in the status line. From there `adminCommand` adds an id and `adminApi` sends the request, whose
 * errors come back up to `run` as text to show.
 */
import { CONJURED } from '../../shared/people/admin-rules.ts';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import { openDialog } from '../kit/dialog.ts';
import { linkStyles } from '../kit/loading/link-styles.ts';
import { rememberUnanswered } from '../kit/loading/unanswered.ts';
import { markup } from '../kit/drawing/markup.ts';
import { messageOf } from '../core/api.ts';
import { WORKSPACE } from '../kit/site.ts';
import { amount, type Choice, fillChoices, mountItemRows } from './item-rows.ts';

/** Tools for administrators in the game. The server checks who they are and every command. */

/** The server has refused something, in its own words. */
class Refused extends Error {}

/**
 * Without `data` this is a GET, with it a POST of JSON. It throws `Refused` only when the server
 * answered with a failed status and readable JSON. A broken connection or an unreadable body
 * throws another error, and `adminCommand` relies on that difference.
 */
export async function adminApi<T = any>(path: string, data?: unknown): Promise<T> {
  const reply = await fetch(path, {
    method: data === undefined ? 'GET' : 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: data === undefined ? undefined : JSON.stringify(data),
    cache: 'no-store',
  });
  const body = await reply.json();
  if (!reply.ok) throw new Refused(body?.error || 'เชื่อมต่อไม่สำเร็จ');
  return body;
}

/** What comes out of nowhere, and must not come twice because an answer got lost. All else may be meant anew. */
const CONJURING: ReadonlySet<string> = new Set(['items', 'currency', 'warehouse', 'zombie']);

const attempt = rememberUnanswered();

/** Carries out an administrator's command. */
export async function adminCommand(action: string, fields: object): Promise<{ godMode?: boolean }> {
  // Action and fields together form the key, so the same command with another amount counts as a
  // different attempt. The order of the fields matters too, as the key is plain JSON.
  const { id, lost } = attempt(JSON.stringify([action, fields]));
  try {
    // The fields are spread last and would replace `id` or `action`, so no field may bear those
    // names.
    return await adminApi('/api/admin/command', { id, action, ...fields });
  } catch (error) {
    // A `Refused` is an answer: the command is settled and may be given anew. After any other
    // error nobody knows whether the server carried it out, so the attempt is marked as lost.
    if (CONJURING.has(action) && !(error instanceof Refused)) lost();
    throw error;
  }
}

/** The server refused the player; the maintenance page tells more. */
export function showAccessDenied(): void {
  location.assign('/maintenance');
}

/**
 * One answer fills the whole dialog; the refresh button uses only its `players`.
 */
interface Dashboard {
  players: Choice[];
  items: Choice[];
  zombies: Choice[];
  godMode: boolean;
}

const CONTENT = markup`
  <button type="button" class="icon-button admin-close" data-close aria-label="ปิด">✕</button>
  <h2>เครื่องมือ Admin</h2>
  <a href="${WORKSPACE}" target="_blank" rel="noopener">เปิด Dashboard ↗</a>
  <section>
    <h3>วาร์ปไปหาผู้เล่น</h3>
    <form data-admin="warp">
      <label class="field">ผู้เล่นออนไลน์<select name="target" required></select></label>
      <button class="button">วาร์ปไปหา</button>
    </form>
    <button type="button" class="button-quiet" data-admin-refresh>รีเฟรชรายชื่อ</button>
  </section>
  <section>
    <h3>God Mode</h3>
    <button type="button" class="button-quiet" data-admin-god aria-pressed="false">God Mode · ปิด</button>
    <p class="service-note">กันดาเมจและการติดเชื้อ · เปิดแล้วฟื้น HP · ปิดอัตโนมัติเมื่อเซิร์ฟเวอร์รีสตาร์ต</p>
  </section>
  <section>
    <h3>เสกไอเทมหลายรายการ</h3>
    <form data-admin="items">
      <div class="admin-rows"></div>
      <button type="button" class="button-quiet" data-admin-add>＋ เพิ่มรายการ</button>
      <button class="button">เสกทั้งหมดเข้ากระเป๋า</button>
    </form>
    <p class="service-note">รวมสูงสุด ${CONJURED.units} ชิ้นต่อครั้ง · กระเป๋าหรือน้ำหนักไม่พอจะไม่เสกทั้งรายการ</p>
  </section>
  <section>
    <h3>เพิ่มเงิน / เพชรให้ตัวเอง</h3>
    <form data-admin="currency">
      <label class="field">สกุล<select name="type"><option value="coins">ทอง</option><option value="diamonds">เพชร</option></select></label>
      ${amount('quantity', 'จำนวน', 100_000_000, 1000)}
      <button class="button">เพิ่มให้ตัวเอง</button>
    </form>
    <p class="service-note">ทองยังนับน้ำหนักตามระบบเกม</p>
  </section>
  <section>
    <h3>เสกซอมบี้ทดสอบ</h3>
    <form data-admin="zombie">
      <label class="field">ชนิด<select name="type"></select></label>
      ${amount('level', 'เลเวล', 10, 1)}${amount('quantity', 'จำนวน', 10, 1)}
      <button class="button">เสกใกล้ตัว</button>
    </form>
    <p class="service-note">เฉพาะพื้นที่ต่อสู้ · อยู่ได้ ${CONJURED.zombieMs / 60_000} นาที</p>
    <button type="button" class="button-danger" data-admin-clear>ล้างซอมบี้ที่เสกทั้งหมด</button>
  </section>
  <p class="admin-status" role="status">กำลังโหลด…</p>`;

interface AdminOptions {
  /**
   * Asked at the moment a zombie form is sent, so the map is the one where the player stands then.
   */
  getState(): StateSnapshot | undefined;
  beforeOpen(): void;
}

/** Number of the latest call; older ones may still wait for the server. */
let mounts = 0;

/** Puts the Admin button into the top bar of an administrator; for everybody else nothing happens. */
export async function mountGameAdmin(options: AdminOptions): Promise<void> {
  document.querySelector('#admin-launch')?.remove();
  document.querySelector('#game-admin')?.remove();
  // Two calls in quick succession both remove the old button and then wait. Only the one whose
  // number is still the latest goes on, so no second button appears. A failed request counts as
  // not being an administrator.
  const mount = ++mounts;
  const profile = await adminApi<{ admin?: boolean }>('/api/admin/profile').catch(() => undefined);
  if (profile?.admin !== true || mount !== mounts) return;
  linkStyles('/admin-ui.css', 'vspAdmin');
  const button = document.createElement('button');
  button.type = 'button';
  button.id = 'admin-launch';
  button.className = 'admin-launch button-quiet';
  button.textContent = 'Admin';
  button.addEventListener('click', () => openAdmin(button, options));
  (document.querySelector('.topbar') ?? document.body).prepend(button);
}

function openAdmin(launcher: HTMLElement, { getState, beforeOpen }: AdminOptions): void {
  beforeOpen();
  const { element } = openDialog('game-admin', 'เครื่องมือ Admin', CONTENT);
  element.id = 'game-admin';
  // Keys typed into the fields would otherwise bubble up to listeners outside the dialog.
  element.addEventListener('keydown', (event) => event.stopPropagation());
  const part = <T extends HTMLElement>(selector: string): T => element.querySelector<T>(selector)!;
  const status = part('.admin-status');
  const god = part('[data-admin-god]');
  const items = mountItemRows(part('.admin-rows'));
  /** Also true until the lists are loaded. */
  let busy = true;

  const buttons = (within = ''): NodeListOf<HTMLButtonElement> => element.querySelectorAll(`${within} button`);
  const select = (form: string, name: string): HTMLSelectElement => part(`[data-admin="${form}"] [name="${name}"]`);

  // `aria-pressed` also serves as the stored state, which the click on this button reads to ask
  // for the opposite. It changes only when the server has told the new state.
  function showGod(on: boolean): void {
    god.setAttribute('aria-pressed', String(on));
    god.textContent = `God Mode · ${on ? 'เปิด' : 'ปิด'}`;
    launcher.textContent = on ? 'Admin · GOD' : 'Admin';
  }

  // Commands given while another runs, or before the lists are there, are dropped, not queued.
  // Disabling takes in every button of the dialog, also those in item rows, so they are looked up
  // afresh each time.
  async function run(action: string, fields: Record<string, unknown> = {}): Promise<void> {
    if (busy) return;
    busy = true;
    for (const button of buttons()) button.disabled = true;
    status.textContent = 'กำลังดำเนินการ…';
    try {
      const reply = await adminCommand(action, fields);
      if (typeof reply.godMode === 'boolean') showGod(reply.godMode);
      status.textContent = 'สำเร็จ';
    } catch (error) {
      status.textContent = messageOf(error);
    } finally {
      busy = false;
      for (const button of buttons()) button.disabled = false;
    }
  }

  // The keys match the `data-admin` names of the forms, which are also the action names sent to
  // the server. A new form needs an entry here, or its submit handler fails. Amounts become
  // numbers because `FormData` yields strings.
  const readForm: Record<string, (form: FormData) => Record<string, unknown>> = {
    warp: (form) => ({ target: form.get('target') }),
    items: () => ({ items: items.read() }),
    currency: (form) => ({ type: form.get('type'), quantity: Number(form.get('quantity')) }),
    zombie: (form) => ({
      type: form.get('type'),
      quantity: Number(form.get('quantity')),
      level: Number(form.get('level')),
      mapId: getState()?.self.mapId,
    }),
  };

  for (const form of element.querySelectorAll<HTMLFormElement>('form[data-admin]'))
    form.addEventListener('submit', (event) => {
      // Without this the browser would submit the form itself and leave the page.
      event.preventDefault();
      const action = form.dataset.admin!;
      void run(action, readForm[action]!(new FormData(form)));
    });
  part('[data-admin-add]').addEventListener('click', () => busy || items.add());
  part('[data-admin-clear]').addEventListener('click', () => void run('clearZombies'));
  god.addEventListener('click', () => void run('godMode', { enabled: god.getAttribute('aria-pressed') !== 'true' }));
  part('[data-admin-refresh]').addEventListener('click', async () => {
    try {
      fillPlayers(await adminApi<Dashboard>('/api/admin/dashboard'));
      status.textContent = 'รีเฟรชแล้ว';
    } catch (error) {
      status.textContent = messageOf(error);
    }
  });

  // Declared after the listener that calls it, which works because no click can arrive before
  // `openAdmin` has run to its end.
  const fillPlayers = ({ players }: Dashboard): void => fillChoices(select('warp', 'target'), players);

  // The choices must be filled before `items.add()`, so that the first row has something to
  // select. `busy` is released only after all lists are in place.
  adminApi<Dashboard>('/api/admin/dashboard').then(
    (dashboard) => {
      fillPlayers(dashboard);
      items.fill(dashboard.items);
      showGod(dashboard.godMode);
      items.add();
      fillChoices(select('zombie', 'type'), dashboard.zombies);
      busy = false;
      status.textContent = 'พร้อมใช้งาน';
    },
    (error) => {
      status.textContent = messageOf(error);
      // `busy` stays true, so no command can run in this dialog. The close button lies outside the
      // sections and keeps working; opening the dialog again makes a new attempt.
      for (const button of buttons('section')) button.disabled = true;
    },
  );
}

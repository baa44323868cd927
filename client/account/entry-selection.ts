import { CHANNEL_COOLDOWN_MS } from '../../shared/world/channels.ts';
import { asWritten } from '../../shared/kit/as-written.ts';
import { type Markup, markup } from '../kit/drawing/markup.ts';
import { press } from '../kit/pressing/press.ts';
import { type Api, messageOf } from '../core/api.ts';
import { entryOrder, takeFirst } from '../start/asked-first.ts';
import { readEntryMemory, rememberEntry } from '../start/entry-memory.ts';
import type { PreviewPainter } from './player-base-picker.ts';
import { putOut } from './put-out.ts';
import { type EntryCharacter, type EntryInfo, readEntry } from './who-plays.ts';

/** The list of characters, and the choice of the channel. */

const REFRESH = 10_000;
const CHANNELS = [1, 2] as const;

export interface EntryOptions {
  painter: PreviewPainter;
  api: Api;
  onReady(): Promise<void>;
  onCreate(): void;
  /** Enters at once if the player did so within the last day. */
  autoEnter?: boolean;
  /** The character that this page has played before, which enters at once. */
  resumePlayerId?: string;
  /** The reason for asking the player to sign in again. */
  reason?: string;
  /** Returns false if a newer sign-in has replaced this one. */
  isActive?(): boolean;
}

export async function showEntrySelection(root: HTMLElement, options: EntryOptions): Promise<void> {
  const { painter, api, onReady, onCreate, autoEnter = true, resumePlayerId, reason, isActive = () => true } = options;
  root.classList.add('auth-screen', 'entry-screen');
  root.innerHTML = markup`<p class="auth-pending" role="status">กำลังโหลดตัวละครและแชแนล…</p>`.text;

  let info: EntryInfo;
  try {
    info = await readEntry();
  } catch (error) {
    if (!isActive()) return;
    root.innerHTML = markup`<div class="auth-pending"><p role="alert">${messageOf(error)}</p>
      <button type="button" class="button" data-entry-reload>ลองโหลดอีกครั้ง</button></div>`.text;
    press(root, '[data-entry-reload]', () => void showEntrySelection(root, options));
    return;
  }
  if (!isActive()) return;

  let selected: string | undefined;
  let channel: number = info.channel.selected;
  let timer: ReturnType<typeof setTimeout> | undefined;
  let busy = false;
  let disposed = false;

  const enter = async (): Promise<void> => {
    if (!(await takeFirst(entryOrder(selected, channel)))) await api('/api/entry', { playerId: selected, channel });
  };

  function dispose(): void {
    disposed = true;
    clearTimeout(timer);
    if (isActive()) root.classList.remove('entry-screen');
  }

  const resumed = info.characters.find(({ id }) => id === resumePlayerId)?.id;
  selected = resumed ?? (autoEnter ? readEntryMemory(info)?.playerId : undefined);
  if (selected) {
    try {
      await enter();
      await onReady();
      return dispose();
    } catch {
      if (!isActive()) return;
      selected = undefined;
    }
  }

  if (info.characters.length === 1) selected = info.characters[0]!.id;
  root.innerHTML = screen(info, reason).text;
  root.scrollTop = 0;
  const part = <T extends HTMLElement>(selector: string): T => root.querySelector<T>(selector)!;
  const problem = part('.entry-error');
  const start = part<HTMLButtonElement>('.entry-start');

  const fail = (error: unknown): void => {
    problem.textContent = messageOf(error);
  };

  function counts(): void {
    for (const row of info.channel.channels) {
      const line = root.querySelector(`[data-channel="${Number(row.id)}"] small`);
      if (line) line.textContent = `${row.count} คนในพื้นที่รอบนอก`;
    }
  }

  function controls(): void {
    for (const card of root.querySelectorAll<HTMLElement>('.entry-character[data-character]')) {
      const chosen = card.dataset.character === selected;
      card.setAttribute('aria-pressed', String(chosen));
      card.querySelector('small')!.textContent = chosen ? 'เลือกแล้ว' : 'เลือกตัวละครนี้';
    }
    part('.entry-channels').hidden = !selected;
    for (const button of root.querySelectorAll<HTMLElement>('[data-channel]'))
      button.setAttribute('aria-pressed', String(Number(button.dataset.channel) === channel));
    const anybody = info.characters.length > 0;
    start.disabled = !selected || busy;
    start.textContent = busy ? 'กำลังเข้าเกม…' : anybody ? `เข้าเกม · แชแนล ${channel}` : 'สร้างตัวละครก่อนเข้าเกม';
    const wait = Math.max(0, Math.ceil(((info.channel.cooldownUntil ?? 0) - info.time) / 1000));
    part('.entry-status').textContent = !anybody
      ? 'กด + ที่ช่องผู้รอดชีวิตเพื่อสร้างตัวละคร แล้วเลือกแชแนลก่อนเข้าเกม'
      : wait
        ? `เปลี่ยนจากแชแนลเดิมได้ใน ${wait} วินาที · เข้าแชแนลเดิมได้เลย`
        : 'เมือง ตลาดริมคลอง และภายในอาคารเป็นพื้นที่รวม · ออกสู่รอบนอกใช้แชแนลที่เลือก';
  }

  async function refresh(): Promise<void> {
    try {
      const next = await readEntry();
      if (disposed || !isActive()) return;
      info = next;
      counts();
      controls();
      problem.textContent = '';
    } catch (error) {
      if (!disposed && isActive()) fail(error);
    }
    if (!disposed && isActive()) timer = setTimeout(() => void refresh(), REFRESH);
  }

  async function begin(): Promise<void> {
    if (!selected || busy) return;
    busy = true;
    controls();
    try {
      await enter();
      rememberEntry(info.username, selected, channel);
      await onReady();
      dispose();
    } catch (error) {
      if (!isActive()) return;
      fail(error);
      busy = false;
      controls();
    }
  }

  press(root, '.entry-character[data-character]', (card) => {
    if (busy) return;
    selected = card.dataset.character;
    controls();
  });
  press(root, '[data-channel]', (button) => {
    if (busy) return;
    channel = Number(button.dataset.channel);
    controls();
  });
  press(root, '[data-entry-create]', () => {
    if (busy) return;
    dispose();
    onCreate();
  });
  press(root, '.entry-start', () => void begin());
  press(root, '[data-entry-logout]', async () => {
    if (busy) return;
    try {
      await api('/api/auth/logout', {});
      dispose();
      location.reload();
    } catch (error) {
      fail(error);
    }
  });

  counts();
  controls();
  // Where the list comes by itself, a key may still be meant for the fight.
  if (!reason) start.focus({ preventScroll: true });
  for (const character of info.characters) {
    const canvas = root.querySelector<HTMLCanvasElement>(`[data-character="${CSS.escape(character.id)}"] canvas`)!;
    painter.preview(canvas, { ...character, walking: false, action: undefined }, 'south').catch(() => {
      if (!disposed) problem.textContent = 'โหลดภาพตัวละครไม่สำเร็จ ลองโหลดหน้าใหม่';
    });
  }
  timer = setTimeout(() => void refresh(), REFRESH);
}

const characterCard = ({ id, name, combatLevel, level }: EntryCharacter): Markup => markup`
  <button type="button" class="entry-character" data-character="${id}" aria-pressed="false">
    <span class="eyebrow" translate="no">SURVIVOR</span>
    <canvas width="300" height="330" aria-label="รูปลักษณ์ตัวละคร ${asWritten(name)}"></canvas>
    <strong data-player-name>${name}</strong><span>Lv. ${combatLevel ?? level ?? 1}</span>
    <small>เลือกตัวละครนี้</small>
  </button>`;

const CREATE_CARD = markup`
  <button type="button" class="entry-character" data-entry-create>
    <b class="entry-plus" role="img" aria-label="สร้างตัวละครใหม่">+</b><strong>สร้างผู้รอดชีวิต</strong><small>เรื่องราวของคุณเริ่มตรงนี้</small>
  </button>`;

const screen = ({ username, characters }: EntryInfo, reason: string | undefined): Markup => markup`
  <header class="entry-heading">
    <a class="wordmark" href="/" aria-label="Vesperun หน้าแรก">VESPERUN</a>
    <small>แสงไฟยังไม่ดับ</small>
    <button type="button" class="button-quiet" data-entry-logout>ออกจากบัญชี ↗</button>
  </header>
  ${reason && putOut(reason)}
  <div class="entry-greeting">
    <p class="entry-identity"><span>ยินดีต้อนรับกลับ ·</span> <strong>${username}</strong></p>
    <h1>เมืองยังอยู่ <em>เรื่องราวคุณยังไม่จบ</em></h1>
    <p class="muted">เลือกผู้รอดชีวิต แล้วกลับออกไปด้วยกัน</p>
  </div>
  <div class="entry-columns">
    <section class="card">
      <h2><span class="eyebrow">01 /</span> <span>ผู้รอดชีวิตของคุณ</span></h2>
      <div class="entry-characters">${characters.length ? characters.map(characterCard) : CREATE_CARD}</div>
    </section>
    <section class="card entry-side">
      <h2><span class="eyebrow">02 /</span> <span>เลือกแชแนล</span></h2>
      <div class="entry-channels" hidden>
        ${CHANNELS.map(
          (id) => markup`<button type="button" data-channel="${id}" aria-pressed="false">
            <b translate="no">CH${id}</b><span>แชแนล ${id}</span><small></small></button>`,
        )}
        <p class="service-note">พื้นที่รอบนอก Lv.1–10 · ใช้แชแนลเดียวกันทุกแผนที่ที่รองรับ</p>
      </div>
      <p class="entry-status service-note" role="status"></p>
      <p class="entry-error error-line" role="alert"></p>
      <button type="button" class="button entry-start" disabled>เข้าเกม</button>
      <small class="muted">เปลี่ยนแชแนลได้ทุก ${CHANNEL_COOLDOWN_MS / 1000} วินาที</small>
    </section>
  </div>
  <footer class="auth-footer"><span>เรื่องของคนที่ยังอยู่</span><span translate="no">YOUR NEXT CHAPTER AWAITS</span></footer>`;

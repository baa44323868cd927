/*
 * Shows who is online and what is being said, and sends messages from the administrator. The
 * function refresh, which mountObservation returns, runs when the caller, the button or a sent
 * message asks for it; there is no timer here. It fetches a report through the given request
 * function and hands it to draw.
 */
import { messageOf } from '../../client/core/api.ts';
import { adminApi } from '../../client/admin/admin-ui.ts';
import { type Markup, markup } from '../../client/kit/drawing/markup.ts';
import { busy } from '../../client/kit/pressing/press.ts';
import { redraw } from '../../client/kit/drawing/redraw.ts';
import { timeOf } from './figures.ts';
import { field, onClick, onSubmit, part, say } from './page.ts';

interface ObservationReport {
  time: number;
  players: { name: string; mapId?: string }[];
  chat: { at: number; name: string; text: string }[];
}

/** If the list is scrolled to within this many pixels of its end, it follows new messages. */
const NEAR_END = 40;

/** Players online and their messages. The returned function loads them again. */
export function mountObservation(
  isObserving: () => boolean,
  request: <T>(path: string) => Promise<T>,
): () => Promise<void> {
  let asking = false;

  async function refresh(): Promise<void> {
    // A call made during a running request is dropped, not queued.
    if (asking || !isObserving()) return;
    asking = true;
    try {
      const report = await request<ObservationReport>('/api/admin/observe');
      // Observing may have ended while the request was under way, so this is asked again and a
      // late report isn't drawn.
      if (isObserving()) draw(report);
    } catch (error) {
      if (isObserving()) say('observe-status', `อัปเดตไม่สำเร็จ · ${messageOf(error)}`);
    } finally {
      asking = false;
    }
  }

  onClick('observe-refresh', refresh);
  onSubmit('monitor-chat-form', (form) =>
    busy(form.querySelector('button')!, async () => {
      const input = field(form, 'text');
      const text = input.value;
      try {
        await adminApi('/api/admin/observe/chat', { id: crypto.randomUUID(), text });
        // Text that was changed while the message was being sent stays in the field.
        if (input.value === text) form.reset();
        await refresh();
        // Comes after the refresh, which writes to the same status element and would replace this
        // message.
        say('observe-status', 'ส่งข้อความแล้ว');
      } catch (error) {
        say('observe-status', messageOf(error));
      }
    }),
  );
  return refresh;
}

function draw({ time, players, chat }: ObservationReport): void {
  say('observe-count', `ผู้เล่นออนไลน์ ${players.length} คน`);
  redraw(part('observe-players'), players.length ? playerList(players) : emptyLine('ไม่มีผู้เล่นออนไลน์'));
  const log = part('observe-chat');
  const { scrollTop } = log;
  // Has to be measured before the redraw changes the height. With a height of 1000, of which 300
  // are visible, a position of 665 leaves 35 and follows, while 600 leaves 100 and stays put.
  const following = log.scrollHeight - log.clientHeight - scrollTop <= NEAR_END;
  redraw(log, chat.length ? chatLines(chat) : emptyLine('ยังไม่มีข้อความ'));
  // The browser limits a position beyond the end to the last possible one.
  log.scrollTop = following ? log.scrollHeight : scrollTop;
  say('observe-status', `ข้อมูลล่าสุด ${timeOf(time)}`);
}

const emptyLine = (text: string): Markup => markup`<li class="muted">${text}</li>`;

const playerList = (players: ObservationReport['players']): Markup =>
  markup`${players.map(({ name, mapId }) => markup`<li translate="no">${name} · ${mapId ?? '—'}</li>`)}`;

const chatLines = (chat: ObservationReport['chat']): Markup =>
  markup`${chat.map(({ at, name, text }) => markup`<li translate="no">${timeOf(at)} · ${name}: ${text}</li>`)}`;

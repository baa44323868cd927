/*
 * Takes what is typed from the field to the server and keeps the shared chat state in step. Edits
 * go into the shown channel's draft, and sending empties that draft at once. Only a failure may
 * put the text back. The passed callback redraws after each change of state.
 */
import type { CommandResult, Send } from '../../../../shared/types/commands.ts';
import type { ChatState } from './chat-state.ts';
import { deliver, edit } from '../deliver.ts';
import { assign } from '../../../../shared/kit/assign.ts';

const SENDING = 'กำลังส่งข้อความ…';

/** Stores each change of the text field. */
export function type(chat: ChatState, text: string): void {
  const { draft } = chat.channels[chat.channel];
  edit(draft, text);
  draft.version += 1;
  chat.error = '';
}

/**
 * A group or whisper channel counts only while there is a group or recipient, and a text of mere
 * spaces counts as empty.
 */
export function mayPost(chat: ChatState): boolean {
  const { channel, online, pending, group, recipient, channels } = chat;
  const heard = { server: true, group, whisper: recipient, sales: false, system: false }[channel];
  return !!heard && online && !pending && !!channels[channel].draft.text.trim();
}

/**
 * Sends the shown channel's text and returns whether it arrived. If not, the text goes back into the field, unless
 * something new has been typed.
 */
export async function post(chat: ChatState, send: Send, changed: () => void): Promise<boolean> {
  if (!mayPost(chat)) return false;
  const { channel, self, group, recipient } = chat;
  const { draft } = chat.channels[channel];
  // A draft restored after a failure still carries its request id, so the next try repeats the
  // same id.
  const { text, version, requestId: id = crypto.randomUUID() } = draft;
  const utter = (): Promise<CommandResult | undefined> =>
    channel === 'group'
      ? send('group', { id, text, action: 'chat', groupId: group!.id }, true)
      : send('chat', { id, text, channel, playerId: recipient?.id }, true);
  assign(draft, { text: '', requestId: undefined });
  assign(chat, { pending: true, notice: SENDING, error: '' });
  changed();

  const same = (): boolean => chat.self?.id === self!.id && (channel !== 'group' || chat.group?.id === group!.id);
  const say = (notice: string): void => {
    chat.notice = notice;
    changed();
  };
  let result: CommandResult | undefined;
  try {
    result = await deliver({
      send: utter,
      current: () => chat.online && same(),
      onWait: (ms) => say(`รอส่งอีก ${Math.ceil(ms / 1000)} วินาที…`),
      onResume: () => say(SENDING),
    });
  } catch {
    // Treat an exception like a missing answer.
  }
  assign(chat, { pending: false, notice: '' });
  if (same() && !result?.ok) {
    // Joining another group replaces the draft object, hence the comparison by identity. The
    // version also reveals typing that was deleted again: 3 when sent and 5 now leaves the field
    // alone, though both texts are empty.
    const untouched = chat.channels[channel].draft === draft && draft.version === version;
    if (untouched && !draft.text) assign(draft, { text, requestId: id });
    if (chat.channel === channel)
      chat.error =
        result?.error || (untouched ? 'ส่งไม่สำเร็จ ข้อความยังอยู่ กรุณาลองใหม่' : 'ข้อความก่อนหน้าส่งไม่สำเร็จ กรุณาตรวจการเชื่อมต่อ');
  }
  changed();
  return same() && !!result?.ok;
}

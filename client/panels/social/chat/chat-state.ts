import type { PlayerMessage, SelfState } from '../../../../shared/types/self.ts';
import type { ChatMessage, StateSnapshot } from '../../../../shared/types/snapshot.ts';
import { type Audience, CHANNEL_IDS, type ChannelId, SPOKEN } from './chat-channels.ts';
import type { Draft } from '../deliver.ts';

/** The chat's state: messages, unread counts and drafts. */

interface ChannelDraft extends Draft {
  /** Increased with every edit, so that a text that couldn't be sent doesn't overwrite a newer one. */
  version: number;
}

export interface ChannelState {
  history: readonly ChatMessage[];
  seen: ReadonlySet<string>;
  unread: number;
  draft: ChannelDraft;
}

export interface ChatState extends Audience {
  channel: ChannelId;
  online: boolean;
  self?: SelfState;
  mapId?: string;
  channels: Record<ChannelId, ChannelState>;
  /** The player's notices in the last snapshot. */
  messages?: readonly PlayerMessage[];
  pending: boolean;
  notice: string;
  error: string;
}

const SYSTEM_LINES = 200;
const SYSTEM = { id: 'system', name: '📄' };
const NOTHING: readonly ChatMessage[] = [];

const silent = (): ChannelState => ({
  history: NOTHING,
  seen: new Set(),
  unread: 0,
  draft: { text: '', version: 0 },
});

export const newChat = (channel: ChannelId): ChatState => ({
  channel,
  online: false,
  channels: Object.fromEntries(CHANNEL_IDS.map((id) => [id, silent()])) as ChatState['channels'],
  pending: false,
  notice: '',
  error: '',
});

/** New messages of others in a channel. */
export interface News {
  channel: ChannelId;
  fresh: readonly ChatMessage[];
}

/** Adds a snapshot's messages. Those that existed before the player joined the game or group aren't unread. */
export function follow(chat: ChatState, { self, chat: said = {} }: StateSnapshot): News[] {
  const newcomer = chat.self?.id !== self.id;
  const regrouped = newcomer || chat.group?.id !== self.group?.id;
  if (newcomer) {
    for (const id of CHANNEL_IDS) chat.channels[id] = silent();
    delete chat.recipient;
    delete chat.messages;
  }
  if (regrouped) {
    chat.channels.group = silent();
    chat.error = '';
  }
  chat.self = self;
  chat.mapId = self.mapId;
  chat.group = self.group ?? undefined;
  keepNotices(chat, self.messages);
  return SPOKEN.flatMap((channel) => {
    const list = (channel === 'group' ? self.group?.chat : said[channel]) ?? NOTHING;
    const fresh = listen(chat.channels[channel], list, self.id);
    const initial = channel === 'group' ? regrouped : newcomer;
    return fresh.length && !initial ? [{ channel, fresh }] : [];
  });
}

/** Updates a channel; unchanged lists keep their identity and are skipped. */
function listen(state: ChannelState, list: readonly ChatMessage[], selfId: string): readonly ChatMessage[] {
  if (list === state.history) return NOTHING;
  const fresh = list.filter(({ id, sender }) => !state.seen.has(id) && sender.id !== selfId);
  state.seen = new Set(list.map(({ id }) => id));
  state.history = list;
  return fresh;
}

/** Keeps notices longer than the server does. */
function keepNotices(chat: ChatState, messages: readonly PlayerMessage[] = []): void {
  if (messages === chat.messages) return;
  chat.messages = messages;
  const { system } = chat.channels;
  const lines = messages
    .filter(({ id }) => !system.seen.has(id))
    .map(({ id, at, text }): ChatMessage => ({ id, at, text, sender: SYSTEM }));
  if (lines.length) system.history = [...system.history, ...lines].slice(-SYSTEM_LINES);
  system.seen = new Set([...system.history, ...messages].map(({ id }) => id));
}

export const unreadIn = ({ channels }: ChatState): number => SPOKEN.reduce((sum, id) => sum + channels[id].unread, 0);

/*
 * Holds the fixed texts of the chat's channels and picks the lines that depend on who can be
 * reached. The table of channels is the source of the id list, its type guard and the set that
 * counts as unread. The functions take a channel with its audience and return text without
 * changing anything.
 */
import { CHAT_RULES } from '../../../../shared/people/chat.ts';
import { asWritten } from '../../../../shared/kit/as-written.ts';
import type { Person } from '../../../../shared/types/social.ts';
import { type Markup, markup } from '../../../kit/drawing/markup.ts';

/** The chat's channels and their texts. */

export type ChannelId = 'server' | 'group' | 'sales' | 'whisper' | 'system';

export interface Channel {
  label: string;
  icon: string;
  description: string;
  empty: string;
}

const GREET = 'ส่งเสียงทักทายผู้รอดชีวิตทั่วเซิร์ฟเวอร์';

/**
 * The order of the entries is the order of the ids derived from them. The type demands an entry
 * for each channel.
 */
export const CHANNELS: Readonly<Record<ChannelId, Channel>> = {
  server: { label: 'Server', icon: '◉', description: 'พูดคุยกับทุกคนในเซิร์ฟเวอร์', empty: GREET },
  group: { label: 'กลุ่ม', icon: '♟', description: 'เฉพาะสมาชิกกลุ่มของคุณ', empty: 'เริ่มคุยกับสมาชิกทุกคนในกลุ่ม' },
  sales: { label: 'ซื้อ/ขาย', icon: '♢', description: 'ประกาศสินค้าและรับซื้อ', empty: GREET },
  whisper: { label: 'กระซิบ', icon: '✉', description: 'ข้อความส่วนตัวถึงผู้เล่น', empty: GREET },
  system: { label: 'System', icon: '▤', description: 'ประวัติและข้อความจากระบบ', empty: 'ยังไม่มีข้อความระบบ' },
};

export const CHANNEL_IDS = Object.keys(CHANNELS) as ChannelId[];

/** Channels with messages of players; only these count as unread. */
export const SPOKEN = CHANNEL_IDS.filter((id) => id !== 'system');

/**
 * Accepts any value, undefined included, so data read from the DOM can be passed straight in.
 */
export const isChannel = (value: unknown): value is ChannelId => CHANNEL_IDS.includes(value as ChannelId);

/** The recipients of a channel, which depend on the group and the selected player. */
export interface Audience {
  group?: Person;
  recipient?: Person;
}

/**
 * Being in no group takes precedence over the group channel's usual invitation to talk.
 */
export const emptyLine = (id: ChannelId, { group }: Audience): string =>
  id === 'group' && !group ? 'คุณยังไม่มีกลุ่ม' : CHANNELS[id].empty;

export function scopeLine(id: ChannelId, { group }: Audience): Markup {
  if (id === 'group')
    return group
      ? markup`<span>กลุ่ม</span> <b class="group-name">${group.name}</b> <span>· เฉพาะสมาชิก · ย้อนหลัง ${CHAT_RULES.keptPrivately} ข้อความ</span>`
      : markup`คุณยังไม่มีกลุ่ม · สร้างหรือเข้าร่วมกลุ่มที่เมนูกลุ่ม`;
  // SCOPES has no group entry, as that case has returned above. It is declared further down, which
  // works because it is read only when the function is called.
  return markup`${SCOPES[id]}`;
}

const SCOPES = {
  server: `ทุกคนในเซิร์ฟเวอร์ · ย้อนหลัง ${CHAT_RULES.historyLimit} ข้อความ`,
  sales: 'ประกาศซื้อ / ขาย · กดชื่อไอเทมดูรายละเอียดและกระซิบ',
  whisper: 'ข้อความส่วนตัว · กดชื่อเพื่อเลือกผู้รับ',
  system: '📄 ประวัติระบบของคุณ · อ่านอย่างเดียว',
} as const;

/**
 * Server and system both reach the last line; the others return earlier.
 */
export function placeholder(id: ChannelId, { group, recipient }: Audience): string {
  if (id === 'group') return group ? 'พิมพ์ข้อความถึงสมาชิกกลุ่ม…' : 'เข้าร่วมกลุ่มก่อนส่งข้อความ';
  if (id === 'sales') return 'กดประกาศขายเพื่อเลือกของและราคา';
  if (id === 'whisper') return recipient ? `กระซิบถึง ${asWritten(recipient.name)}` : 'คลิกชื่อผู้เล่นเพื่อกระซิบ';
  return 'พิมพ์ข้อความถึงทั้ง Server…';
}

import { grouped } from '../kit/numbers.ts';
import { WEB_ADDRESS } from '../site.ts';

/** The campaign for players who publish clips of the game: its rules, its rewards, and valid links. */

export const CREATOR_CAMPAIGN = Object.freeze({
  id: 'survivor-voices-v1',
  title: 'เสียงจากผู้รอดชีวิต',
  /** The town's reporter, who runs it. */
  npcId: 'town-news',
  /** Id of both the banner and the aura. */
  reward: 'contentCreator',
  /** Shortest length of a clip. */
  seconds: 30,
});

export const CREATOR_BANNER = Object.freeze({
  pattern: 'contentCreator',
  color: '#e9bd66',
  emblem: '▶',
  label: 'ContentCreator',
});

export const CREATOR_TITLE = 'Content Creator';

export const CREATOR_RULES: readonly string[] = Object.freeze([
  `ทำคลิปเล่น Vesperun ด้วยตัวเอง ความยาวอย่างน้อย ${CREATOR_CAMPAIGN.seconds} วินาที ให้เห็นภาพเกมจริง`,
  `ใส่ชื่อเกม Vesperun และเว็บ ${WEB_ADDRESS} ในคลิปหรือคำอธิบาย พร้อม #Vesperun #ContentCreator`,
  'โพสต์สาธารณะบน TikTok, YouTube, Facebook หรือเว็บอื่น แล้วส่งลิงก์ผลงานหรือลิงก์แชร์',
  'ไม่คัดลอกผลงานผู้อื่น ไม่เผยแพร่ข้อมูลส่วนตัวหรือเนื้อหาคุกคาม',
  'ไม่บังคับยอดวิว แอดมินตรวจเอง รางวัลหนึ่งครั้งต่อตัวละคร ไม่มีกำหนดปิดกิจกรรม',
]);

export type NameStyle = 'creator' | 'diamond' | 'premium';

export interface CreatorMail {
  id: string;
  subject: string;
  body: string;
  sentAt: number;
  claimedAt?: number;
}

export interface CreatorNotice {
  id: string;
}

export interface CreatorSubmission {
  id: string;
  playerId: string;
  playerName: string;
  title: string;
  url: string;
  note?: string;
  status: 'pending' | 'approved' | 'rejected';
  submittedAt: number;
  reviewNote?: string;
  reviewerId?: string;
}

/** Fields of a player that decide on name style and titles. Premium choices are on unless switched off. */
export interface CreatorPlayer {
  id?: string;
  /** Set while the account's payments are being checked. */
  paymentHold?: unknown;
  premiumUntil?: number;
  supporterUntil?: number;
  creatorBannerOwned?: boolean;
  creatorBannerEquipped?: boolean;
  creatorAuraEquipped?: boolean;
  premiumTitleEquipped?: boolean;
  diamondTitleEquipped?: boolean;
  diamondAuraEquipped?: boolean;
  creatorMail?: CreatorMail[];
  creatorRewardNotice?: CreatorNotice | null;
}

/** The style of the player's name now; undefined for a plain one. */
export function activeNameStyle(player: CreatorPlayer, now: number): NameStyle | undefined {
  if (player.creatorBannerOwned && player.creatorBannerEquipped) return 'creator';
  if (player.paymentHold || !((player.premiumUntil ?? 0) > now)) return undefined;
  if ((player.supporterUntil ?? 0) > now && player.diamondTitleEquipped !== false) return 'diamond';
  return player.premiumTitleEquipped === false ? undefined : 'premium';
}

export interface CreatorView {
  submissions: Omit<CreatorSubmission, 'reviewerId'>[];
  mail: CreatorMail[];
  notice?: CreatorNotice | null;
  owned: boolean;
  equipped: boolean;
  premiumEquipped: boolean;
  auraEquipped: boolean;
  diamondEquipped: boolean;
  diamondAuraEquipped: boolean;
}

/** What the player sees of their submissions; the reviewers' names are left out. */
export function creatorView(
  game: { now: number; state: { creatorSubmissions?: readonly CreatorSubmission[] } },
  player: CreatorPlayer,
): CreatorView {
  const style = activeNameStyle(player, game.now);
  const owned = Boolean(player.creatorBannerOwned);
  return {
    submissions: (game.state.creatorSubmissions ?? [])
      .filter(({ playerId }) => playerId === player.id)
      .map(({ reviewerId, ...submission }) => submission),
    mail: player.creatorMail ?? [],
    notice: owned ? player.creatorRewardNotice : undefined,
    owned,
    equipped: style === 'creator',
    premiumEquipped: style === 'premium',
    auraEquipped: Boolean(player.creatorAuraEquipped),
    diamondEquipped: style === 'diamond',
    diamondAuraEquipped: player.diamondAuraEquipped !== false,
  };
}

/** The part of `URL` that browsers and Node.js share. */
interface WebAddress {
  protocol: string;
  username: string;
  password: string;
  host: string;
  pathname: string;
  searchParams: { get(name: string): string | null };
  href: string;
}

declare const URL: { new (text: string): WebAddress; canParse(text: string): boolean };

const LONGEST_LINK = 1000;

/** Brings a clip's link into one form, so that no clip is submitted twice; other links stay as they are. */
export function normalizeClipLink(value: unknown): string {
  if (typeof value !== 'string' || value.length > LONGEST_LINK)
    throw new Error(`ใส่ลิงก์คลิปไม่เกิน ${grouped(LONGEST_LINK)} ตัวอักษร`);
  const text = value.trim();
  if (!URL.canParse(text)) throw new Error('ลิงก์คลิปไม่ถูกต้อง');
  const url = new URL(text);
  if (!['http:', 'https:'].includes(url.protocol) || url.username || url.password)
    throw new Error('ใช้ลิงก์เว็บ HTTP หรือ HTTPS เท่านั้น');
  return knownClip(url.host.replace(/^www\./, ''), url.pathname.replace(/\/$/, ''), url.searchParams) ?? url.href;
}

function knownClip(host: string, path: string, query: WebAddress['searchParams']): string | undefined {
  const watched = path === '/watch' ? (query.get('v') ?? '') : '';
  switch (host) {
    case 'youtu.be':
      return youtubeClip(path.slice(1));
    case 'youtube.com':
    case 'm.youtube.com':
      return youtubeClip(watched || (/^\/(?:shorts|live)\/([\w-]+)$/.exec(path)?.[1] ?? ''));
    case 'tiktok.com':
    case 'm.tiktok.com':
      return /^\/@[\w.-]+\/video\/\d{10,30}$/.test(path) ? `https://www.tiktok.com${path}` : undefined;
    case 'facebook.com':
    case 'm.facebook.com':
    case 'web.facebook.com':
      if (/^\/(?:reel\/\d+|[\w.-]+\/videos\/\d+|share\/[vr]\/[A-Za-z\d]+)$/.test(path))
        return `https://www.facebook.com${path}`;
      return /^\d+$/.test(watched) ? `https://www.facebook.com/watch?v=${watched}` : undefined;
    default:
      return undefined;
  }
}

const youtubeClip = (id: string): string | undefined =>
  /^[\w-]{11}$/.test(id) ? `https://www.youtube.com/watch?v=${id}` : undefined;

import { ITEMS } from '../../../shared/items/rules.ts';
import { own } from '../../../shared/kit/own.ts';
import type { CommandResult } from '../../../shared/types/commands.ts';
import type { NewsItem } from '../../../shared/types/news.ts';
import { hasRoom, mintMany, receive, roomForGold } from '../goods/bag.ts';
import { BAG_FULL, newId, refuse, type Game, type Player } from '../game.ts';
import { nameOf, tellPickup } from '../tell.ts';
import { rankDeed } from './rankings.ts';

/** News posts, and the presents for readers. */

interface Post extends Omit<NewsItem, 'rewardName' | 'claimed' | 'image'> {
  /** Whether the post has been withdrawn and is no longer shown. */
  withdrawn?: boolean;
  /** The uploaded picture as a data address; readers fetch it from the post's own address. */
  picture?: string;
}

export interface News {
  /** Newest first. */
  posts: readonly Post[];
  /** Players who have taken a post's present, by post. */
  claims: Record<string, readonly string[]>;
}

const GOLD = 'cash';
const KEPT = 100;
const LONGEST = { title: 200, content: 10_000 };
const PICTURE = /^data:(image\/(?:png|jpeg|webp|gif));base64,([A-Za-z0-9+/]+={0,2})$/;
const MEGABYTE = 1024 * 1024;
const PICTURE_BYTES = MEGABYTE;
const MOST_GOLD = 1_000_000;
const MOST_ITEMS = 20;

/** Posts of a new city. */
const FIRST: readonly Pick<Post, 'title' | 'content' | 'reward_type' | 'reward_count'>[] = [
  {
    title: 'ประตูเมืองเปิดรับผู้รอดชีวิตแล้ว',
    content:
      'คืนก่อนมีคนเดินเข้าประตูเหนือมาคนเดียว ถือร่มหนึ่งคันกับแมวหนึ่งตัว แมวบอกว่าร่มเป็นของมัน\n\nใครเพิ่งมาถึง ลุงมั่นรออยู่ที่ลานข้างโรงช่าง ส่วนของในห่อนี้ผมแบ่งไว้ให้คนที่อ่านข่าวจบ',
    reward_type: 'food',
    reward_count: 2,
  },
  {
    title: 'ผ้าพันแผลล็อตใหม่จากหมอนิด',
    content: 'หมอนิดฝากบอกว่าแผลถลอกไม่ต้องมาต่อคิว พันเองได้ แล้วค่อยกลับไปวิ่งหนีต่อ หยิบไปก่อนสองม้วน',
    reward_type: 'bandage',
    reward_count: 2,
  },
];

const newsOf = (game: Game): News =>
  (game.city.news ??= {
    posts: FIRST.map((post) => ({ id: newId(game), created_at: game.clock(), ...post })),
    claims: {},
  });

function shown({ withdrawn: _, picture, ...post }: Post): NewsItem {
  const { id, reward_type: reward } = post;
  return {
    ...post,
    image: picture ? `/api/journalist/picture/${id}` : null,
    rewardName: reward === GOLD ? 'ทอง' : reward && nameOf(reward),
  };
}

export function newsView(game: Game, { id }: Player): NewsItem[] {
  const { posts, claims } = newsOf(game);
  return posts
    .filter(({ withdrawn }) => !withdrawn)
    .map((post) => ({ ...shown(post), claimed: !!claims[post.id]?.includes(id) }));
}

export function newsPicture(game: Game, postId: string): { type: string; data: Buffer } | undefined {
  const [, type = '', base64 = ''] =
    PICTURE.exec(newsOf(game).posts.find(({ id }) => id === postId)?.picture ?? '') ?? [];
  return type ? { type, data: Buffer.from(base64, 'base64') } : undefined;
}

/** All posts for the newsroom, withdrawn ones included. */
export const newsDesk = (game: Game): (NewsItem & { published: boolean })[] =>
  newsOf(game).posts.map((post) => ({ ...shown(post), published: !post.withdrawn }));

interface Draft {
  title?: unknown;
  content?: unknown;
  image?: unknown;
  rewardType?: unknown;
  rewardCount?: unknown;
}

export function publishNews(game: Game, draft: Draft): CommandResult | undefined {
  const news = newsOf(game);
  const [title, content] = [String(draft.title ?? '').trim(), String(draft.content ?? '').trim()];
  const [, , base64 = ''] = typeof draft.image === 'string' ? (PICTURE.exec(draft.image) ?? []) : [];
  const reward = draft.rewardType || '';
  const count = reward ? draft.rewardCount : 0;
  if (!title || !content) return refuse('ใส่หัวข้อและเนื้อข่าวก่อนเผยแพร่');
  if (title.length > LONGEST.title || content.length > LONGEST.content) return refuse('ข่าวยาวเกินไป');
  if (draft.image && !base64) return refuse('ใช้ภาพ PNG, JPG, WebP หรือ GIF');
  if (base64.length * 0.75 > PICTURE_BYTES + 2) return refuse(`ภาพต้องมีขนาดไม่เกิน ${PICTURE_BYTES / MEGABYTE} MB`);
  if (typeof reward !== 'string' || !(reward === '' || reward === GOLD || own(ITEMS, reward)))
    return refuse('ไม่มีรางวัลนี้');
  const most = reward === GOLD ? MOST_GOLD : MOST_ITEMS;
  if (reward && !(Number.isInteger(count) && Number(count) >= 1 && Number(count) <= most))
    return refuse('จำนวนรางวัลไม่ถูกต้อง');
  // The same post again means that the page got no answer and repeats its request.
  if (news.posts.some((post) => !post.withdrawn && post.title === title && post.content === content))
    return refuse('ข่าวนี้เผยแพร่อยู่แล้ว');
  const post: Post = {
    id: newId(game),
    title,
    content,
    created_at: game.clock(),
    reward_type: reward,
    reward_count: Number(count),
  };
  if (base64) post.picture = String(draft.image);
  const posts = [post, ...news.posts];
  for (const { id } of posts.splice(KEPT)) delete news.claims[id];
  news.posts = posts;
  return undefined;
}

export function withdrawNews(game: Game, postId: string): CommandResult | undefined {
  const news = newsOf(game);
  const post = news.posts.find(({ id }) => id === postId);
  if (!post) return refuse('ไม่พบข่าวนี้');
  news.posts = news.posts.map((one) => (one === post ? { ...post, withdrawn: true } : one));
  return undefined;
}

export function claimNews(game: Game, player: Player, postId: string): CommandResult | undefined {
  const { posts, claims } = newsOf(game);
  const post = posts.find(({ id }) => id === postId);
  const claimed = (post && claims[post.id]) ?? [];
  if (!post?.reward_type || post.withdrawn) return refuse('ข่าวนี้ไม่มีรางวัลแล้ว');
  if (claimed.includes(player.id)) return refuse('รับรางวัลนี้ไปแล้ว');
  const { reward_type: type, reward_count: count } = post;
  const refused = type === GOLD ? payOut(game, player, count) : handOver(game, player, type, count);
  if (refused) return refused;
  claims[post.id] = [...claimed, player.id];
  return undefined;
}

function payOut(game: Game, player: Player, coins: number): CommandResult | undefined {
  if (roomForGold(player.self) < coins) return refuse('แบกทองเพิ่มไม่ไหว');
  player.self.coins += coins;
  rankDeed(game, player, 'gold', coins);
  tellPickup(game, player, [], coins);
  return undefined;
}

function handOver(game: Game, player: Player, type: string, count: number): CommandResult | undefined {
  const units = mintMany(game, Array<string>(count).fill(type));
  if (!hasRoom(player.self, units)) return refuse(BAG_FULL);
  receive(player.self, units);
  tellPickup(game, player, units);
  return undefined;
}

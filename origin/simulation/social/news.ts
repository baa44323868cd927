import type { CommandResult } from '../../../shared/types/commands.ts';
import type { NewsItem } from '../../../shared/types/news.ts';
import { hasRoom, mintMany, receive, roomForGold } from '../bag.ts';
import { newId, refuse, type Game, type Player } from '../game.ts';
import { nameOf, tellPickup } from '../tell.ts';
import { rankDeed } from './rankings.ts';

/** What the reporter has to tell, and the presents for those who read it. */

type Post = Omit<NewsItem, 'rewardName' | 'claimed'>;

interface News {
  /** The newest first. */
  posts: readonly Post[];
  /** Who has had the present of a post. */
  claims: Record<string, readonly string[]>;
}

const GOLD = 'cash';

/** A new city has something to read on its first day. */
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
  }) as News;

export function newsView(game: Game, { id }: Player): NewsItem[] {
  const { posts, claims } = newsOf(game);
  return posts.map((post) => ({
    ...post,
    rewardName: post.reward_type === GOLD ? 'ทอง' : nameOf(post.reward_type),
    claimed: !!claims[post.id]?.includes(id),
  }));
}

export function claimNews(game: Game, player: Player, postId: string): CommandResult | undefined {
  const { posts, claims } = newsOf(game);
  const post = posts.find(({ id }) => id === postId);
  const claimed = (post && claims[post.id]) ?? [];
  if (!post?.reward_type) return refuse('ข่าวนี้ไม่มีรางวัลแล้ว');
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
  if (!hasRoom(player.self, units)) return refuse('สัมภาระเต็มหรือหนักเกินไป');
  receive(player.self, units);
  tellPickup(game, player, units);
  return undefined;
}

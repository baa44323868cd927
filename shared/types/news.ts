/** A post of the town's news, as players read it. */
export interface NewsItem {
  id: string;
  title: string;
  content: string;
  image?: string | null;
  created_at: number;
  /** "" for no present, "cash" for gold, or an item type. */
  reward_type: string;
  reward_count: number;
  rewardName: string;
  claimed?: boolean;
}

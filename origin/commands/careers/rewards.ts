/*
 * Gives out supplies for time played and for the date, and turns the pages of the driver's talk.
 * Both rewards run the same way: the player's career gives a view of what is due now, the page's
 * request is compared with it, the goods are handed over, and the claim is written down last. A
 * refusal on the way therefore leaves the career's claims as they were.
 */
import { dailyLoginReward, dailyLoginView } from '../../../shared/progress/daily-login.ts';
import { LOGIN_REWARDS, loginRewardView, type RewardItems } from '../../../shared/progress/login-rewards.ts';
import { SUPPLY_DELIVERY, SUPPLY_STORY } from '../../../shared/town/supply-delivery.ts';
import type { CommandResult } from '../../../shared/types/commands.ts';
import { hasRoom, mintMany, receive } from '../../simulation/goods/bag.ts';
import { careerOf } from '../../simulation/careers/career.ts';
import { BAG_FULL, HELD, refuse, type Game, type Handler, type Player } from '../../simulation/game.ts';
import { rankDeed } from '../../simulation/social/rankings.ts';
import { tellPickup } from '../../simulation/tell.ts';

const TOMORROW = 'เริ่มวันใหม่แล้ว กรุณาเลือกอีกครั้ง';
const TAKEN = 'รับของชุดนี้แล้ว';

/** Turns the page of the driver's talk before the boxes are opened. */
export const nextPage: Handler<'supplyDelivery'> = (_game, { self }, { page, revision }) => {
  const talk = self.interaction;
  const shown = talk?.page ?? 0;
  // A page that is behind, for instance after a double click, names an old number or revision and
  // is refused, so one press can't turn two pages.
  if (talk?.id !== SUPPLY_DELIVERY.id || talk.revision !== revision || shown !== page) return refuse('คุยกับพี่ภพก่อน');
  // Stops at the length of the story, so turning further changes nothing.
  self.interaction = { ...talk, page: Math.min(SUPPLY_STORY.length, shown + 1) };
};

/** Hands the supplies over; if the bag has no room for them it refuses, and nothing counts as claimed. */
function handOver(game: Game, player: Player, items: RewardItems, coins: number): CommandResult | undefined {
  const { self } = player;
  // Spreads each pair into single units: a type with count 3 becomes that type three times over.
  const units = mintMany(
    game,
    items.flatMap(([type, count]) => Array<string>(count).fill(type)),
  );
  if (!hasRoom(self, units)) return refuse(BAG_FULL);
  receive(self, units);
  self.coins += coins;
  rankDeed(game, player, 'gold', coins);
  tellPickup(game, player, units, coins);
  return undefined;
}

/** Supplies for the time played today. */
export const playTimeReward: Handler<'loginReward'> = (game, player, { minutes, day }) => {
  if (player.self.paymentHold) return refuse(HELD);
  const career = careerOf(player);
  const view = loginRewardView(career, game.clock());
  const tier = LOGIN_REWARDS.find((row) => row.minutes === minutes);
  // Checked before the tier, so that a page left open past the change of day is told to choose
  // again.
  if (day !== view.day) return refuse(TOMORROW);
  // The view counts milliseconds, so a tier of 30 minutes needs 1,800,000 of them.
  if (!tier || view.milliseconds < tier.minutes * 60_000) return refuse('เวลาเล่นยังไม่ครบ');
  if (view.claimed.includes(tier.minutes)) return refuse(TAKEN);
  const refused = handOver(game, player, tier.items, tier.coins);
  if (refused) return refused;
  // Written once the goods are in the bag. Taking the day and time from the view replaces whatever
  // was stored for an earlier day.
  career.loginRewards = {
    day: view.day,
    milliseconds: view.milliseconds,
    claimed: [...view.claimed, tier.minutes],
  };
};

/** The supplies of today's date. */
export const calendarReward: Handler<'dailyLoginReward'> = (game, player, { day, month, date }) => {
  if (player.self.paymentHold) return refuse(HELD);
  const career = careerOf(player);
  const view = dailyLoginView(career, game.clock());
  if (day !== view.day || month !== view.month || date !== view.date) return refuse(TOMORROW);
  if (view.claimedDates.includes(view.date)) return refuse(TAKEN);
  const { items, coins } = dailyLoginReward(view.date)!;
  const refused = handOver(game, player, items, coins);
  if (refused) return refused;
  // The dates are kept together with their month, as the same number comes round again in the next
  // one.
  career.dailyLoginRewards = { month: view.month, claimedDates: [...view.claimedDates, view.date] };
};

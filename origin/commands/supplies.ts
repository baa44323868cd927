import { dailyLoginReward, dailyLoginView } from '../../shared/progress/daily-login.ts';
import { LOGIN_REWARDS, loginRewardView, type RewardItems } from '../../shared/progress/login-rewards.ts';
import { SUPPLY_DELIVERY, SUPPLY_STORY } from '../../shared/town/supply-delivery.ts';
import type { CommandResult } from '../../shared/types/commands.ts';
import { hasRoom, mintMany, receive, roomForGold } from '../simulation/bag.ts';
import { refuse, type Game, type Handler, type Player } from '../simulation/game.ts';
import { showSupplies } from '../simulation/playtime.ts';
import { tellPickup } from '../simulation/tell.ts';

/** What the supply truck hands out, and the town's building site. */

const isThere = ({ self }: Player): boolean => self.interaction?.id === SUPPLY_DELIVERY.id;

const AWAY = 'เดินมาคุยกับพี่ภพข้างร้านสัตว์เลี้ยงพี่แก้ว';
const CLAIMED = 'รับเสบียงชุดนี้ไปแล้ว';
const NEW_DAY = 'เริ่มวันใหม่แล้ว กรุณาลองใหม่';

function handOut(game: Game, player: Player, items: RewardItems, coins: number): CommandResult | undefined {
  const { self } = player;
  const units = mintMany(game, items.flatMap(([type, count]) => Array<string>(count).fill(type)));
  if (!hasRoom(self, units) || roomForGold(self) < coins) return refuse('สัมภาระเต็มหรือหนักเกินไป');
  receive(self, units);
  self.coins += coins;
  tellPickup(game, player, units, coins);
  return undefined;
}

export const supplies: Record<string, Handler> = {
  supplyDelivery: (_game, player, { page, revision }) => {
    const { interaction } = player.self;
    if (!isThere(player) || interaction!.revision !== revision) return refuse(AWAY);
    if (page !== (interaction!.page ?? 0)) return;
    player.self.interaction = { ...interaction!, page: Math.min(SUPPLY_STORY.length, (interaction!.page ?? 0) + 1) };
  },

  dailyLoginReward: (game, player, { day, month, date }) => {
    const now = game.clock();
    const today = dailyLoginView(player.supplies, now);
    if (!isThere(player)) return refuse(AWAY);
    if (player.self.paymentHold) return refuse('บัญชีนี้อยู่ระหว่างตรวจสอบการชำระเงิน');
    if (day !== today.day || month !== today.month || date !== today.date) return refuse(NEW_DAY);
    if (today.claimedDates.includes(today.date)) return refuse(CLAIMED);
    const { items, coins } = dailyLoginReward(today.date)!;
    const refused = handOut(game, player, items, coins);
    if (refused) return refused;
    const claimedDates = [...today.claimedDates, today.date];
    player.supplies = { ...player.supplies, dailyLoginRewards: { month: today.month, claimedDates } };
    showSupplies(player, now);
  },

  loginReward: (game, player, { minutes, day }) => {
    const now = game.clock();
    const played = loginRewardView(player.supplies, now);
    const reward = LOGIN_REWARDS.find((tier) => tier.minutes === minutes);
    if (!isThere(player)) return refuse(AWAY);
    if (player.self.paymentHold) return refuse('บัญชีนี้อยู่ระหว่างตรวจสอบการชำระเงิน');
    if (!reward || day !== played.day) return refuse(NEW_DAY);
    if (played.claimed.includes(reward.minutes)) return refuse(CLAIMED);
    if (played.milliseconds < reward.minutes * 60_000) return refuse('ยังไม่ครบเวลา');
    const refused = handOut(game, player, reward.items, reward.coins);
    if (refused) return refused;
    const claimed = [...played.claimed, reward.minutes];
    player.supplies = { ...player.supplies, loginRewards: { day: played.day, milliseconds: played.milliseconds, claimed } };
    showSupplies(player, now);
  },

  cityConstruction: () => refuse('กิจกรรมอัปเมืองปิดแล้ว'),
};

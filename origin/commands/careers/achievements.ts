import { survivorDay, survivorTitleDefinition } from '../../../shared/careers/survivor-progress.ts';
import { FISHING_KEEPER } from '../../../shared/items/fishing.ts';
import type { CommandResult } from '../../../shared/types/commands.ts';
import { isBeside } from '../../simulation/moving/steps.ts';
import { remove } from '../../simulation/goods/bag.ts';
import { achieve, titleProgress } from '../../simulation/careers/achievements.ts';
import { careerOf } from '../../simulation/careers/career.ts';
import { deliveredToday, fishOrder } from '../../simulation/careers/fish-order.ts';
import { HELD, refuse, type Game, type Player } from '../../simulation/game.ts';
import { rankDeed } from '../../simulation/social/rankings.ts';
import { tellPickup } from '../../simulation/tell.ts';

/** Puts a title on, or takes it off when none is named. */
export function wearTitle(player: Player, id: unknown): Partial<CommandResult> | void {
  const title = survivorTitleDefinition(id);
  if (id && !title) return refuse('ไม่มีฉายานี้');
  if (title && titleProgress(careerOf(player), title) < title.target) return refuse('ยังไม่ปลดล็อกฉายานี้');
  player.self.survivorTitle = title ? { id: title.id, name: title.name } : null;
}

export function deliverFishOrder(game: Game, player: Player): Partial<CommandResult> | void {
  const { self } = player;
  if (self.paymentHold) return refuse(HELD);
  if (self.mapId !== FISHING_KEEPER.mapId || !isBeside(self, FISHING_KEEPER)) return refuse('เดินไปหาลุงชื่นก่อน');
  const { remaining, deliverable, fish, net, remainder } = fishOrder(game, player);
  if (!remaining) return refuse('วันนี้ส่งครบแล้ว พรุ่งนี้มาใหม่');
  if (!deliverable) return refuse('ปลายังไม่ครบตามคำสั่งซื้อ');
  remove(
    self,
    fish.map(({ id }) => id),
  );
  self.coins += net;
  rankDeed(game, player, 'gold', net);
  self.salesTaxRemainder = remainder;
  careerOf(player).fishOrders = { day: survivorDay(game.time), delivered: deliveredToday(game, player) + 1 };
  achieve(game, player, 'orders');
  tellPickup(game, player, [], net);
}

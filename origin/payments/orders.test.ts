/*
 * Follows one player's QR order past its end and on to the next order.
 */
import { expect, test } from 'vitest';
import { startTrial } from '../trial.ts';
import { ordersOf, placeOrder } from './orders.ts';

test('a code that has run out reads so, and makes room for a new one; to ask changes nothing', () => {
  const { game, player, pass } = startTrial();
  const order = (requestKey: string) =>
    placeOrder(game, player, { expectedPlayerId: player.id, requestKey, productId: 'premium30' }, 'qr');
  order('the-first-request-key');
  expect(() => order('the-second-request-key')).toThrow();
  pass(100);
  // Taken out first, as the new clock would otherwise call itself.
  const { clock } = game;
  // A code lasts 15 minutes.
  game.clock = () => clock() + 16 * 60_000;
  const before = JSON.stringify(game.city);
  expect(ordersOf(game, player)).toMatchObject([{ status: 'expired', qrUrl: undefined }]);
  // Expiry is only worked out for the reader; the stored order still says pending.
  expect(JSON.stringify(game.city)).toBe(before);
  order('the-second-request-key');
  expect(ordersOf(game, player).map(({ status }) => status)).toEqual(['pending', 'expired']);
});

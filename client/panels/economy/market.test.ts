/*
 * Tests the market's client logic without a page or a server: sending commands, browsing notices,
 * turning pages and quoting prices. The command tests share a fake session storage and a list of
 * what was sent, and both are emptied before each case.
 */
import { beforeEach, describe, expect, it } from 'vitest';
import type { CommandResult } from '../../../shared/types/commands.ts';
import type { MarketBuyOrder, MarketListing, OpenMarket } from '../../../shared/types/market.ts';
import { allNotices, browse, type MarketFilters, pageOf } from './market/market-browse.ts';
import { readBid, saleQuote } from './market/market-forms.ts';
import { pendingMarket, sendMarketCommand } from './market/market-transport.ts';

describe('a market command', () => {
  const stored = new Map<string, string>();
  // When true, writing fails as it does in a browser without room.
  let full = false;
  beforeEach(() => {
    stored.clear();
    full = false;
    globalThis.sessionStorage = {
      getItem: (key: string) => stored.get(key) ?? null,
      setItem(key: string, value: string) {
        if (full) throw new Error('No room');
        stored.set(key, value);
      },
      removeItem: (key: string) => stored.delete(key),
    } as unknown as Storage;
  });

  // Has to match the key that the transport builds for the player `nara`, as one test writes to it
  // directly.
  const KEY = 'vsp-market-pending-v1:nara';
  const buy = { action: 'buy', listingId: 'l1', price: 5 };
  const asked: Record<string, unknown>[] = [];
  // Sends for `nara`. Without an `answer` the connection throws, which `sendMarketCommand` turns
  // into `undefined` while the command stays stored.
  const ask = (data: object, answer?: CommandResult, mapId = 'shelter') =>
    sendMarketCommand('nara', mapId, data as Record<string, unknown>, async (command) => {
      asked.push(command);
      if (!answer) throw new Error('Connection lost');
      return answer;
    });

  it('is asked about under its first id and map until the server has answered', async () => {
    asked.length = 0;
    expect(await ask(buy)).toBeUndefined();
    expect(pendingMarket('nara')).toMatchObject(buy);
    expect(pendingMarket('somchai')).toBeUndefined();
    // Refused on the device, as the purchase is still stored; `collect` never reaches `asked`.
    expect(await ask({ action: 'collect' }, { ok: true })).toMatchObject({ ok: false, pending: true });
    // Even a refusal is an answer, since `ok` is a boolean, so the stored command is removed. The
    // new map is ignored: the purchase still goes out for `shelter`.
    expect(await ask({ action: 'resume' }, { ok: false, error: 'ขายไปแล้ว' }, 'street')).toMatchObject({
      error: 'ขายไปแล้ว',
    });
    expect(asked).toHaveLength(2);
    expect(asked[1]).toEqual(asked[0]);
    expect(asked[0]).toMatchObject({ ...buy, mapId: 'shelter' });
    expect(stored.size).toBe(0);
    expect((await ask({ action: 'resume' }, { ok: true }))!.error).toBe('ไม่มีรายการค้าง');
  });

  // These fail in turn because the text does not parse, holds no object, has an empty id, or names
  // an action that is never stored.
  it.each(['no JSON', 'null', '{"id":"","action":"buy"}', '{"id":"a","action":"resume"}'])(
    'is not sent while what is stored can not be read: %s',
    async (text) => {
      asked.length = 0;
      stored.set(KEY, text);
      for (const data of [buy, { action: 'resume' }]) expect((await ask(data, { ok: true }))!.ok).toBe(false);
      expect([asked, stored.get(KEY)]).toEqual([[], text]);
    },
  );

  it('is not sent when it can not be written down', async () => {
    asked.length = 0;
    full = true;
    expect((await ask(buy, { ok: true }))!.error).toContain('เก็บหลักฐานรายการไม่ได้');
    expect(asked).toEqual([]);
  });
});

describe('browsing', () => {
  const notice = (id: string, at: number, price: number, diamondPrice: number) =>
    ({ id, at, expiresAt: at, price, diamondPrice, currency: 'mixed' }) as const;
  // The seller's name doubles as the id, so listings made without a name belong to the player
  // `นารา`.
  const listing = (
    id: string,
    type: string,
    at: number,
    price: number,
    diamondPrice = 0,
    sellerName = 'นารา',
  ): MarketListing => ({
    ...notice(id, at, price, diamondPrice),
    item: { id: `unit-${id}`, type },
    sellerId: sellerName,
    sellerName,
  });
  // The types of `bat` and `scrap` are missing from `popular` and count as 0, so only their age
  // orders them there.
  const market = {
    listings: [
      listing('bat', 'nailedBat', 1, 500),
      listing('cap', 'cap', 2, 0, 5),
      listing('rope', 'rope', 3, 20, 1, 'สมชาย'),
      listing('scrap', 'scrap', 4, 20),
    ],
    buyOrders: [{ ...notice('wanted', 1, 9, 0), itemType: 'rope', buyerId: 'ก้อง', buyerName: 'ก้อง' } as MarketBuyOrder],
    popular: [
      { type: 'cap', count: 2 },
      { type: 'rope', count: 9 },
    ],
  } as unknown as OpenMarket;

  // Ties matter here: `scrap` and `rope` both cost 20 gold, so the rope's one diamond puts it
  // behind in the cheapest order.
  it.each<[what: string, filters: Partial<MarketFilters>, search: string, found: string]>([
    ['the newest first', {}, '', 'scrap rope cap bat'],
    ['the cheapest in gold, then in diamonds', { sort: 'price-asc' }, '', 'cap scrap rope bat'],
    ['the dearest in diamonds', { sort: 'diamond-desc' }, '', 'cap rope bat scrap'],
    ['what is traded most', { sort: 'popular' }, '', 'rope cap scrap bat'],
    ['what costs diamonds alone', { currency: 'diamonds' }, '', 'cap'],
    ['what costs both', { currency: 'mixed' }, '', 'rope'],
    ['one category', { category: 'weapon' }, '', 'bat'],
    ['my own', { mine: true }, '', 'scrap cap bat'],
    ['a seller, however it is typed', {}, ' สมชาย ', 'rope'],
    ['an item by its id', {}, 'NAILED', 'bat'],
    ['a buyer', { tab: 'buy' }, 'ก้อง', 'wanted'],
  ])('finds %s', (_, filters, search, found) => {
    const rows = browse(market, 'นารา', { ...allNotices(), ...filters }, search);
    expect(rows.map(({ id }) => id).join(' ')).toBe(found);
  });

  it('turns pages of ten, and never beyond the last', () => {
    // Eleven rows fill one page and start a second, so page 9 becomes page 2 with row 10 alone.
    const rows = Array.from({ length: 11 }, (_, i) => i);
    expect(pageOf(rows, 9)).toEqual({ number: 2, pages: 2, from: 10, rows: [10] });
    expect(pageOf([], 3)).toEqual({ number: 1, pages: 1, from: 0, rows: [] });
  });
});

// 1000 basis points are 10 %: 1,000 gold leave 900, and 5 diamonds leave 4.5, rounded down to 4.
// The price of 1,000,000,001 is a whole number, so only the upper limit can refuse it.
it.each([
  [[1000, 5, 2], 'รวม 2,000 ทอง + 10 เพชร · ประมาณรับสุทธิต่อชิ้น 900 ทอง + 4 เพชร'],
  [[0, 5, 1], 'ราคาต่อชิ้น 5 เพชร · 1 ชิ้น รวม 5 เพชร'],
  [[0, 0, 1], 'อย่างน้อยหนึ่งอย่าง'],
  [[1.5, 0, 1], 'อย่างน้อยหนึ่งอย่าง'],
  [[1_000_000_001, 0, 1], 'อย่างน้อยหนึ่งอย่าง'],
  [[5, 0, 0], 'อย่างน้อยหนึ่งอย่าง'],
] as const)('a price of %j is quoted with what is left after the tax', ([gold, diamonds, quantity], text) => {
  expect(saleQuote(readBid(gold, diamonds, quantity), 1000)).toContain(text);
});

/*
 * Turns offers and buy orders into rows of one form, then filters, searches, sorts and cuts them
 * into pages. `browse` takes the rows from `noticesOf`, tests them against the filters and sorts
 * what is left; `pageOf` cuts one page out of such a result. Rows are cached by their list and
 * search texts by their row, so a changed list has to arrive as a new array to be seen.
 */
import { itemName } from '../../../../shared/items/item-name.ts';
import { ITEMS } from '../../../../shared/items/rules.ts';
import { own } from '../../../../shared/kit/own.ts';
import type { MarketBuyOrder, MarketListing, MarketPrice, OpenMarket } from '../../../../shared/types/market.ts';
import { getLanguage, translate } from '../../../language/i18n.ts';
import { itemDescription, itemTitle } from '../../common/items/item-ui.ts';

/** Filters, sorts and pages the market's notices (offers and buy orders). */

export type MarketTab = 'sell' | 'buy';

export interface MarketFilters {
  tab: MarketTab;
  category: string;
  sort: string;
  currency: string;
  mine: boolean;
  /** The current page of each tab, counted from 1. */
  pages: Record<MarketTab, number>;
}

/**
 * Builds a new object on each call, so a caller can change its filters and pages without touching
 * another's.
 */
export const allNotices = (): MarketFilters => ({
  tab: 'sell',
  category: '',
  sort: 'recent',
  currency: '',
  mine: false,
  pages: { sell: 1, buy: 1 },
});

/** An offer or a buy order in a common form. */
export interface Notice extends MarketPrice {
  id: string;
  type: string;
  name: string;
  traderId: string;
  trader: string;
  at: number;
  expiresAt: number;
  listing?: MarketListing;
}

const fromListing = (listing: MarketListing): Notice => ({
  ...listing,
  type: listing.item.type,
  name: itemTitle(listing.item),
  traderId: listing.sellerId,
  trader: listing.sellerName,
  listing,
});

const fromOrder = ({ itemType, buyerId, buyerName, ...order }: MarketBuyOrder): Notice => ({
  ...order,
  type: itemType,
  name: itemName(itemType),
  traderId: buyerId,
  trader: buyerName,
});

const notices = new WeakMap<object, Notice[]>();

/** Converts the notices, once per unchanged list. */
export function noticesOf({ listings, buyOrders = [] }: OpenMarket, tab: MarketTab): Notice[] {
  const list = tab === 'sell' ? listings : buyOrders;
  let rows = notices.get(list);
  if (!rows) notices.set(list, (rows = tab === 'sell' ? listings.map(fromListing) : buyOrders.map(fromOrder)));
  return rows;
}

/**
 * Only `mixed` is decided by the amounts: 20 gold with 1 diamond stay `mixed`, 0 with 5 become
 * `diamonds`, and 20 with 0 become `coins`. A price without a currency counts as coins.
 */
export function paymentOf({ price, diamondPrice, currency = 'coins' }: MarketPrice): string {
  if (currency !== 'mixed') return currency;
  return price && diamondPrice ? 'mixed' : diamondPrice ? 'diamonds' : 'coins';
}

/**
 * Used on both the notices and the search, so full-width letters and capitals match their plain
 * forms.
 */
const searchable = (text: string): string => text.normalize('NFKC').toLowerCase();

const words = new WeakMap<Notice, { language: string; text: string }>();

/**
 * The text that is searched: Thai and the shown language. Cached, as each typed letter searches thousands of notices.
 */
function wordsOf(notice: Notice): string {
  // A change of language makes the cached text outdated, as it contains translations.
  const language = getLanguage();
  const known = words.get(notice);
  if (known?.language === language) return known.text;
  const { type, name, trader, listing } = notice;
  const texts = [name, own(ITEMS, type)?.name ?? '', type, trader, listing ? itemDescription(listing.item) : ''];
  const text = searchable(texts.flatMap((each) => [each, translate(each)]).join('\n'));
  words.set(notice, { language, text });
  return text;
}

type Order = (a: Notice, b: Notice) => number;

const newestFirst: Order = (a, b) => b.at - a.at;
/**
 * With the currency `diamonds` the amount is in `price`, not in `diamondPrice`.
 */
const diamondsIn = ({ price, diamondPrice = 0, currency }: Notice): number =>
  currency === 'diamonds' ? price : diamondPrice;

/**
 * Each entry receives the trade counts and returns a comparison, in which rows that are otherwise
 * equal are settled by their age.
 */
const SORTS: Readonly<Record<string, (counts: ReadonlyMap<string, number>) => Order>> = {
  recent: () => newestFirst,
  popular: (counts) => (a, b) => (counts.get(b.type) ?? 0) - (counts.get(a.type) ?? 0) || newestFirst(a, b),
  'price-asc': () => (a, b) => a.price - b.price || (a.diamondPrice ?? 0) - (b.diamondPrice ?? 0) || a.at - b.at,
  'price-desc': () => (a, b) => b.price - a.price || (b.diamondPrice ?? 0) - (a.diamondPrice ?? 0) || newestFirst(a, b),
  'diamond-desc': () => (a, b) => diamondsIn(b) - diamondsIn(a) || b.price - a.price || newestFirst(a, b),
};

export function browse(market: OpenMarket, playerId: string, filters: MarketFilters, search: string): Notice[] {
  const { tab, category, currency, mine, sort } = filters;
  // Without `popular` the map is empty and all types count 0, so that sort shows the newest first.
  const counts = new Map(market.popular?.map(({ type, count }) => [type, count]));
  const needle = searchable(search).trim();
  // `filter` makes a new array, so sorting in place leaves the cached rows in their order. An
  // unknown sort falls back to the newest first.
  return noticesOf(market, tab)
    .filter(
      (notice) =>
        (!category || own(ITEMS, notice.type)?.kind === category) &&
        (!currency || paymentOf(notice) === currency) &&
        (!mine || notice.traderId === playerId) &&
        (!needle || wordsOf(notice).includes(needle)),
    )
    .sort((own(SORTS, sort) ?? SORTS.recent!)(counts));
}

export const PAGE_SIZE = 10;

export interface Page<Row> {
  number: number;
  pages: number;
  rows: Row[];
  /** Index of the page's first row in the whole list, from 0. */
  from: number;
}

/**
 * Keeps the page between 1 and the last, and an empty list still has one page. With 25 rows, a
 * wish for page 7 gives page 3, from index 20, with 5 rows.
 */
export function pageOf<Row>(rows: readonly Row[], wanted: number): Page<Row> {
  const pages = Math.max(1, Math.ceil(rows.length / PAGE_SIZE));
  const number = Math.min(pages, Math.max(1, wanted));
  const from = (number - 1) * PAGE_SIZE;
  return { number, pages, from, rows: rows.slice(from, from + PAGE_SIZE) };
}

import { GARAGE_BATTERY_OFFERS } from '../../companions/vehicles.ts';
import { expansionServiceProfile } from '../../crafting/expansion-services.ts';
import { WORKSHOP_STONES, WORKSHOP_WARD } from '../../crafting/workshop-supplier.ts';
import { CASH_WARD } from '../../economy/cash-shop.ts';
import { SHOP_STOCK } from '../../items/customization.ts';
import { own } from '../../kit/own.ts';
import type { CounterKind, ServiceAction } from '../../types/commands.ts';
import { itemNamed } from './items.ts';

/** The terms on which a counter sells a thing. */
export interface Offer {
  price: number;
  currency?: 'diamonds';
  /** How many each player may buy a day. */
  dailyLimit?: number;
}

type Offers = readonly (readonly [type: string, offer: Offer])[];

/** Actions that sell one thing each. Tickets have more to tell: see `sources`. */
type Single<Kind extends CounterKind> = Extract<
  Exclude<ServiceAction<Kind>, 'buy' | `${string}Ticket`>,
  `buy${string}`
>;

interface Rationed {
  item: string;
  gold?: number;
  diamonds?: number;
  dailyLimit: number;
}

const SUPPLIES = { ...WORKSHOP_STONES, buyWard: WORKSHOP_WARD };

const RATIONED: {
  readonly [Kind in CounterKind as Single<Kind> extends never ? never : Kind]: Readonly<Record<Single<Kind>, Rationed>>;
} = {
  workshopSupply: SUPPLIES,
  'bangphlat-enhancement': SUPPLIES,
  cashShop: { buyWard: CASH_WARD },
};

const rationed = (service: string): Offers =>
  Object.values<Rationed>(own(RATIONED, service) ?? {}).map(({ item, gold, diamonds, dailyLimit }) => [
    item,
    diamonds ? { price: diamonds, currency: 'diamonds', dailyLimit } : { price: gold!, dailyLimit },
  ]);

/** What stands on a counter's shelves. Gear without a price is only shown there. */
const shelved = (service: string): Offers =>
  (expansionServiceProfile(service)?.stock ?? own(SHOP_STOCK, service) ?? []).flatMap((type) => {
    const { price } = itemNamed(type);
    return price ? [[type, { price }] as const] : [];
  });

/** All that is for sale at a counter. */
export const offersAt = (service: string): Offers => [
  ...shelved(service),
  ...rationed(service),
  ...(service === 'vehicleGarage' ? Object.entries(GARAGE_BATTERY_OFFERS) : []),
];

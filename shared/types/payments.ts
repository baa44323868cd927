/** Records of the diamond shop for its page. Real money is in whole satang. */

export type ProductKind = 'diamonds' | 'premium' | 'bundle' | 'appearance';

export interface ShopProduct {
  id: string;
  kind: ProductKind;
  name: string;
  /** The price; for diamonds that of a single one. */
  amount?: number;
  unitAmount?: number;
  minQuantity?: number;
  maxQuantity?: number;
  suggestedQuantities?: readonly number[];
  /** Length of a membership. */
  days?: number;
}

export interface ShopCatalogue {
  /** Only "live" takes real money. */
  mode: string;
  enabled: boolean;
  /** "manual" is a bank transfer with a slip; anything else a QR code. */
  method: string;
  automaticVerification?: boolean;
  products: readonly ShopProduct[];
}

export interface ShopPlayer {
  id: string;
  name: string;
  diamonds: number;
  paymentHold?: boolean;
  premiumUntil?: number;
  supporterUntil?: number;
  oniuPurchased?: boolean;
  appearance?: { gender?: string };
}

export interface ShopProfile {
  time: number;
  /** Missing if nobody is signed in. */
  account?: { username: string };
  /** Missing if the account has no character. */
  player?: ShopPlayer;
  paymentAdmin?: boolean;
}

/** Extras for a purchase of diamonds in this month's promotion. */
export interface TopupGifts {
  bonusDiamonds: number;
  potions: number;
  wards: number;
}

export interface PaymentOrder {
  id: string;
  status: string;
  /** Whether the payment is still being checked, whatever the status says. */
  awaitingVerification?: boolean;
  product: { id: string; kind: ProductKind; name: string; diamonds?: number };
  amount: number;
  createdAt: number;
  mode: string;
  method: string;
  /** A key that the page creates before it sends the order, so that a repeated request isn't a second order. */
  requestKey: string;
  promotion?: TopupGifts;
  qrUrl?: string;
  expiresAt?: number;
  automaticVerification?: boolean;
  payeeName?: string;
  payee?: { bank: string; account: string };
  reviewNote?: string;
  slipUrl?: string;
}

/** Most bytes of a slip's picture. */
export const SLIP_BYTES = 3 * 1024 * 1024;

export interface PremiumReceipt {
  purchasedAt: number;
  diamonds: number;
  premiumUntil: number;
}

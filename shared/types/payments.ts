/** Records of the diamond shop, as its page reads them. Real money is counted in whole satang. */

export type ProductKind = 'diamonds' | 'premium' | 'bundle' | 'appearance';

export interface ShopProduct {
  id: string;
  kind: ProductKind;
  name: string;
  /** The price, or that of one diamond. */
  amount?: number;
  unitAmount?: number;
  minQuantity?: number;
  maxQuantity?: number;
  suggestedQuantities?: readonly number[];
  /** How long a membership lasts. */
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
  /** Absent when nobody is signed in. */
  account?: { username: string };
  /** Absent while the account has no character. */
  player?: ShopPlayer;
  paymentAdmin?: boolean;
}

/** What a month's promotion adds to a purchase of diamonds. */
export interface TopupGifts {
  bonusDiamonds: number;
  potions: number;
  wards: number;
}

export interface PaymentOrder {
  id: string;
  status: string;
  /** A payment is still being looked at, whatever the status says. */
  awaitingVerification?: boolean;
  product: { id: string; kind: ProductKind; name: string; diamonds?: number };
  amount: number;
  createdAt: number;
  mode: string;
  method: string;
  /** The key that the page made before it asked: the same purchase is never ordered twice. */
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

export interface PremiumReceipt {
  purchasedAt: number;
  diamonds: number;
  premiumUntil: number;
}

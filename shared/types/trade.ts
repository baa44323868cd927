import type { ItemUnit } from './item.ts';

/** One side of a trade, with its offer. */
export interface TradeParticipant {
  id: string;
  name: string;
  items: readonly ItemUnit[];
  /** Gold from the warehouse. */
  coins: number;
  locked: boolean;
  confirmed: boolean;
  access?: string;
  /** Tax on the gold that this side receives. */
  taxBps: number;
  receiving: { net: number; fee: number };
}

export interface TradeSession {
  id: string;
  /** Rises with every change of an offer. */
  revision: number;
  phase: 'invited' | 'editing' | 'review';
  inviter: string;
  participants: readonly TradeParticipant[];
  expiresAt: number;
  /** From when on both may confirm. */
  reviewUntil?: number;
  /** Why the offers can't be locked, if so. */
  validationError?: string;
  messages?: readonly { name: string; text: string }[];
}

export interface TradeRecord {
  id: string;
  at: number;
  players: readonly {
    id: string;
    name: string;
    paid: number;
    received: number;
    tax: number;
    access?: string;
    gave: readonly ItemUnit[];
  }[];
}

export interface TradeRules {
  /** Largest distance between the two in tiles; no wall may be between them. */
  range: number;
  /** Time between locking and confirming. */
  reviewDelay: number;
  inviteTimeout: number;
  sessionTimeout: number;
  inviteCooldown: number;
  maxItems: number;
  maxCoins: number;
  taxBps: number;
  premiumTradesPerDay: number;
  premiumTaxBps?: number;
  supporterTaxBps?: number;
}

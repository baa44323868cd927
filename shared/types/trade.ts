import type { ItemUnit } from './item.ts';

/** One of the two in a trade, with what they offer. */
export interface TradeParticipant {
  id: string;
  name: string;
  items: readonly ItemUnit[];
  /** Gold from the warehouse. */
  coins: number;
  locked: boolean;
  confirmed: boolean;
  access?: string;
  /** Tax on the gold that this one gets. */
  taxBps: number;
  receiving: { net: number; fee: number };
}

export interface TradeSession {
  id: string;
  /** Raised by every change of an offer. */
  revision: number;
  phase: 'invited' | 'editing' | 'review';
  inviter: string;
  participants: readonly TradeParticipant[];
  expiresAt: number;
  /** When both may confirm. */
  reviewUntil?: number;
  /** Why the offers can't be locked as they are. */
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
  /** Most tiles between the two, with nothing in the way. */
  range: number;
  /** From locking an offer to confirming it. */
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

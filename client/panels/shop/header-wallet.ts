/*
 * Shows the player's gold and diamonds in the header. The elements are looked up once at mounting,
 * and each update compares the balances with those last shown.
 */
import { grouped } from '../../../shared/kit/numbers.ts';
import type { Widget } from '../../core/widgets.ts';

/** Gold and diamonds in the header, written only when they change. */

const LABELS = { coins: 'เหรียญทอง', diamonds: 'เพชร' } as const;

export function mountHeaderWallet(): Widget {
  const wallet = document.querySelector<HTMLElement>('#header-wallet')!;
  const rows = (['coins', 'diamonds'] as const).map((key) => ({
    key,
    amount: wallet.querySelector<HTMLElement>(`[data-wallet="${key}"]`)!,
    shown: undefined as number | undefined,
  }));
  return {
    update({ self }) {
      for (const row of rows) {
        const value = self[row.key];
        // A missing or fractional balance counts as 0. As shown starts undefined, even a first 0
        // gets written.
        const amount = Number.isSafeInteger(value) ? value! : 0;
        if (amount === row.shown) continue;
        row.shown = amount;
        const text = grouped(amount);
        row.amount.textContent = text;
        const { parentElement } = row.amount;
        // The parent carries the currency's name for tooltips and screen readers.
        parentElement!.title = parentElement!.ariaLabel = `${LABELS[row.key]} ${text}`;
      }
      if (wallet.hidden) wallet.hidden = false;
    },
  };
}

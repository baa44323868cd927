import { complain } from '../../../kit/complain.ts';
import { type Markup, markup } from '../../../kit/drawing/markup.ts';

/** A field for a quantity, beside the button that uses it. */
export const quantityField = (
  key: string,
  max: number,
  value: string | number = 1,
  label = 'จำนวน',
  spoken = label,
): Markup => markup`
  <label class="field quantity">${label}
    <input type="number" inputmode="numeric" min="1" max="${max}" step="1" value="${value}"
      data-quantity-key="${key}" aria-label="${spoken} · สูงสุด ${max}" />
    <small>สูงสุด ${max}</small></label>`;

/** Returns the quantity. If it is invalid, the field shows why. */
export function readQuantity(input: HTMLInputElement, max: number): number | undefined {
  const amount = Number(input.value);
  const valid = Number.isSafeInteger(amount) && amount >= 1 && amount <= max;
  complain(input, valid ? undefined : `ระบุจำนวนเต็ม 1–${max}`);
  return input.reportValidity() ? amount : undefined;
}

/** Typed quantities by the field's key, which the panel writes back when it is drawn again. */
export type QuantityDrafts = Map<string, string>;

export function bindQuantityDrafts(root: HTMLElement, drafts: QuantityDrafts): void {
  for (const input of root.querySelectorAll<HTMLInputElement>('[data-quantity-key]'))
    input.oninput = () => {
      complain(input);
      drafts.set(input.dataset.quantityKey!, input.value);
    };
}

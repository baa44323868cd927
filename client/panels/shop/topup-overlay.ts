import { closeBesides } from '../../kit/dialog.ts';
import { markup } from '../../kit/markup.ts';

/** The diamond shop within the game: its own page in a frame, which stays as it was left. */

export interface TopupOverlay {
  open(product?: 'diamonds' | 'premium'): void;
  close(): void;
}

/** Links to the shop itself; one that names a product opens a window of its own. */
const leadsToShop = ({ pathname, search }: HTMLAnchorElement): boolean =>
  pathname === '/topup' && !new URLSearchParams(search).has('product');

export function mountTopupOverlay({ beforeOpen }: { beforeOpen(): void }): TopupOverlay {
  const dialog = document.createElement('dialog');
  dialog.id = 'topup-overlay';
  dialog.className = 'dialog topup-overlay';
  dialog.setAttribute('aria-labelledby', 'topup-title');
  dialog.innerHTML = markup`
    <header><h2 id="topup-title">ร้านเพชร</h2>
      <button type="button" class="icon-button" data-topup-close aria-label="ปิด">×</button></header>`.text;
  document.querySelector('#game-shell')!.append(dialog);
  // A frame is a whole page, also an empty one: it comes with the first visit.
  const frame = document.createElement('iframe');
  frame.title = 'ร้านเพชร';

  const close = (): void => dialog.close();

  function open(product: 'diamonds' | 'premium' = 'diamonds'): void {
    beforeOpen();
    if (!frame.hasAttribute('src') || product === 'premium') frame.src = `/topup?embed=1&product=${product}`;
    if (!frame.isConnected) dialog.append(frame);
    if (!dialog.open) dialog.showModal();
  }

  closeBesides(dialog);
  dialog.querySelector('[data-topup-close]')!.addEventListener('click', close);
  document.addEventListener('click', (event) => {
    const link = (event.target as Element).closest<HTMLAnchorElement>('a[href]');
    if (!link || !leadsToShop(link)) return;
    event.preventDefault();
    open();
  });
  return { open, close };
}

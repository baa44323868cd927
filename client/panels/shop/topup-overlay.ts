import { closeBesides } from '../../kit/dialog.ts';
import { markup } from '../../kit/drawing/markup.ts';

/** The diamond shop within the game: its own page in a frame, which stays as it was left. */

export interface TopupOverlay {
  open(product?: 'diamonds' | 'premium'): void;
}

/** Links to the shop itself; one that names a product opens a window of its own. */
const leadsToShop = ({ pathname, search }: HTMLAnchorElement): boolean =>
  pathname === '/topup' && !new URLSearchParams(search).has('product');

export function mountTopupOverlay({ beforeOpen }: { beforeOpen(): void }): TopupOverlay {
  let shop: Shop | undefined;

  function open(product: 'diamonds' | 'premium' = 'diamonds'): void {
    beforeOpen();
    const { dialog, frame } = (shop ??= buildShop());
    if (!frame.hasAttribute('src') || product === 'premium') frame.src = `/topup?embed=1&product=${product}`;
    if (!dialog.isConnected) document.querySelector('#game-shell')!.append(dialog);
    if (!dialog.open) dialog.showModal();
  }

  document.addEventListener('click', (event) => {
    const link = (event.target as Element).closest<HTMLAnchorElement>('a[href]');
    if (!link || !leadsToShop(link)) return;
    event.preventDefault();
    open();
  });
  return { open };
}

interface Shop {
  dialog: HTMLDialogElement;
  frame: HTMLIFrameElement;
}

function buildShop(): Shop {
  const dialog = document.createElement('dialog');
  dialog.id = 'topup-overlay';
  dialog.className = 'dialog topup-overlay';
  dialog.setAttribute('aria-labelledby', 'topup-title');
  dialog.innerHTML = markup`
    <header><h2 id="topup-title">ร้านเพชร</h2>
      <button type="button" class="icon-button" data-topup-close aria-label="ปิด">×</button></header>`.text;
  const frame = document.createElement('iframe');
  frame.title = 'ร้านเพชร';
  dialog.append(frame);

  closeBesides(dialog);
  // The frame keeps the keys that are pressed in it. Its own dialogs close first.
  frame.addEventListener('load', () => {
    const page = frame.contentDocument;
    page?.addEventListener('keydown', ({ key, repeat }) => {
      if (key === 'Escape' && !repeat && !page.querySelector('dialog[open]')) dialog.close();
    });
  });
  dialog.querySelector('[data-topup-close]')!.addEventListener('click', () => dialog.close());
  return { dialog, frame };
}

import { closeBesides } from '../../client/kit/dialog.ts';
import { press } from '../../client/kit/pressing/press.ts';
import { part } from './page.ts';

/** Opens rarely used tools above the workspace. They keep their input when closed. */
export function installAdminPopups(): void {
  press(part('admin-nav'), '[data-popup]', ({ dataset }) => part<HTMLDialogElement>(dataset.popup!).showModal());
  for (const popup of document.querySelectorAll<HTMLDialogElement>('.admin-popup')) {
    closeBesides(popup);
    press(popup, '[data-close]', () => popup.close());
  }
}

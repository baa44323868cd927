/*
 * Shows a confirmation box in the panel and runs the given action when the player agrees. The box
 * closes on success or cancel; on failure it stays open with the reason, so that the player can
 * try again.
 */
import type { CommandResult } from '../../../../shared/types/commands.ts';
import { reasonOf } from '../../../core/toast.ts';
import { write } from '../../../kit/drawing/write.ts';
import { markup } from '../../../kit/drawing/markup.ts';
import { busy } from '../../../kit/pressing/press.ts';
import { identityOf } from '../../../kit/drawing/same.ts';

const BOX = markup`<h3></h3><p></p>
  <div class="dialog-actions"><button type="button" class="button">ยืนยัน</button>
    <button type="button" class="button-quiet" data-enter>ยกเลิก</button></div>
  <p class="error-line" role="alert"></p>`;

/** Asks for confirmation at the top of the panel, outside the parts that are drawn again. */
export function confirmAction(
  view: HTMLElement,
  title: string,
  detail: string,
  commit: () => Promise<CommandResult | undefined>,
): void {
  const place = view.querySelector<HTMLElement>('.group-confirm') ?? view;
  // At most one question is open in a place; a new one replaces the old without running its
  // action.
  place.querySelector('.confirm-box')?.remove();
  // Noted before the focus moves to the box. An identity is kept instead of the element, because a
  // redraw may replace that button.
  const asking = document.activeElement && identityOf(document.activeElement);
  const box = document.createElement('section');
  box.className = 'confirm-box card';
  box.setAttribute('role', 'dialog');
  box.setAttribute('aria-label', title);
  box.innerHTML = BOX.text;
  write(box.querySelector('h3')!, title);
  write(box.querySelector('p')!, detail);
  // Relies on the order in BOX: confirm first, cancel second.
  const [yes, no] = box.querySelectorAll('button');
  no!.addEventListener('click', close);
  yes!.addEventListener('click', () =>
    busy(yes!, async () => {
      // A rejected promise is treated like a missing answer, so it ends in the error line below.
      const result = await commit().catch(() => undefined);
      if (result?.ok) close();
      else write(box.querySelector('[role="alert"]')!, reasonOf(result) || 'ยังไม่สำเร็จ กรุณาตรวจสอบการเชื่อมต่อ');
    }),
  );
  /** Gives the focus back to the button that asked, which may have been drawn again, so that keys go on there. */
  function close(): void {
    box.remove();
    const buttons = [...view.querySelectorAll('button')];
    buttons.find((button) => identityOf(button) === asking)?.focus({ preventScroll: true });
  }

  place.prepend(box);
  // Focus starts on cancel, so pressing Enter at once does not confirm.
  no!.focus({ preventScroll: true });
  box.scrollIntoView({ block: 'nearest' });
}

/*
 * Shows a modal dialog for the notice in the player's creator data and sends back whether to wear
 * the title. Updates with the same notice id leave the open dialog alone, a new id replaces it,
 * and no notice removes it. Buttons, `cancel` and a forced close all go through answer(), which
 * removes the dialog once the command has succeeded.
 */
import { makeDialog } from '../../../kit/dialog.ts';
import type { CreatorView } from '../../../../shared/progress/content-creator.ts';
import type { Send } from '../../../../shared/types/commands.ts';
import { write } from '../../../kit/drawing/write.ts';
import { markup } from '../../../kit/drawing/markup.ts';
import { hold } from '../../../kit/pressing/press.ts';
import { bannerPreview } from './creator-banner.ts';

/** Announces a title that the player has won, until they decide whether to wear it. */

const CONTENT = markup`
  <small class="eyebrow" translate="no">REWARD UNLOCKED</small><h2>ได้รับฉายาแล้ว!</h2>${bannerPreview()}
  <p>ผลงานผ่านการอนุมัติแล้ว ฉายา Content Creator จะแสดงเหนือชื่อตัวละครเมื่อสวมใส่ พร้อมออร่าตกแต่ง</p>
  <p class="muted">สวมใส่ภายหลังได้ที่ ตัวละคร → ฉายา</p>
  <div class="dialog-actions"><button type="button" class="button-quiet" data-dismiss data-equip="false">ปิด</button>
    <button type="button" class="button" data-equip="true">สวมใส่</button></div>
  <p class="error-line" role="status"></p>`;

interface Reward {
  noticeId: string;
  dialog: HTMLDialogElement;
}

let shown: Reward | undefined;

export function updateCreatorReward({ notice }: Partial<CreatorView> = {}, send: Send): void {
  if (notice && shown?.noticeId === notice.id) return;
  shown?.dialog.remove();
  shown = notice ? open(notice.id, send) : undefined;
}

function open(noticeId: string, send: Send): Reward {
  const dialog = makeDialog('creator-reward', 'ได้รับฉายาแล้ว!', CONTENT);
  const reward = { noticeId, dialog };
  let busy = false;

  async function answer(equip: boolean): Promise<void> {
    // Holding the buttons doesn't stop Escape, so a second answer is refused here.
    if (busy) return;
    busy = true;
    const buttons = dialog.querySelectorAll('button');
    for (const button of buttons) hold(button, true);
    const result = await send('creator', { action: 'rewardNotice', noticeId, equip });
    busy = false;
    for (const button of buttons) hold(button, false);
    if (!result?.ok)
      return write(dialog.querySelector('[role="status"]')!, result?.error || 'ยังทำรายการไม่สำเร็จ กรุณาลองใหม่');
    dialog.remove();
    // Another notice may have taken over during the request; its entry must stay.
    if (shown === reward) shown = undefined;
  }

  dialog.addEventListener('click', ({ target }) => {
    // Clicks beside the buttons find no `data-equip` and do nothing.
    const { equip } = (target as HTMLElement).dataset;
    if (equip) void answer(equip === 'true');
  });
  // Keeps key presses from bubbling to handlers outside the dialog.
  dialog.addEventListener('keydown', (event) => event.stopPropagation());
  dialog.addEventListener('cancel', (event) => {
    // The dialog stays open until the answer has been accepted.
    event.preventDefault();
    void answer(false);
  });
  // A second Escape closes the dialog in spite of `cancel`; treat it like the first.
  dialog.addEventListener('close', () => {
    // showModal() throws on a dialog that is no longer in the document.
    if (!dialog.isConnected) return;
    dialog.showModal();
    void answer(false);
  });
  dialog.showModal();
  return reward;
}

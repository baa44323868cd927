import { closeWith, openDialog } from '../dialog.ts';
import { keyLifted } from './held-keys.ts';
import { markup } from '../drawing/markup.ts';

/** Asks by the browser's own dialog, which would take a key that is still held for an answer. */
export async function confirmed(question: string): Promise<boolean> {
  await keyLifted();
  const yes = confirm(question);
  // The dialog keeps to itself which keys were let go meanwhile, as another window does, but the page hears of no blur.
  window.dispatchEvent(new Event('blur'));
  return yes;
}

/** Asks for confirmation. If the element `place` disappears, the answer is no. */
export function agreed(place: Element, question: string, detail = ''): Promise<boolean> {
  return new Promise((answer) => {
    let yes = false;
    const dialog = openDialog(
      'question',
      '#question',
      markup`<h2 id="question">${question}</h2>${detail && markup`<p>${detail}</p>`}
        <footer class="dialog-actions"><button type="button" class="button-quiet" data-close>ยกเลิก</button>
          <button type="button" class="button" data-agree autofocus>ยืนยัน</button></footer>`,
      () => answer(yes),
    );
    dialog.element.querySelector('[data-agree]')!.addEventListener('click', () => {
      yes = true;
      dialog.close();
    });
    closeWith(place, dialog);
  });
}

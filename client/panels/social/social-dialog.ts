import type { CommandResult } from '../../../shared/types/commands.ts';
import { write } from '../../kit/write.ts';
import { openDialog } from '../../kit/dialog.ts';
import { type Markup, markup } from '../../kit/markup.ts';
import { busy } from '../../kit/press.ts';

export const NOT_SENT = 'ส่งไม่สำเร็จ';

export interface SocialDialog {
  element: HTMLDialogElement;
  /** How it goes, in the dialog's own line. */
  say(text: string): void;
  close(): void;
}

/** Stands in each dialog's content, where it tells what has come of it. */
export const STATUS = markup`<p class="dialog-status" role="status"></p>`;

/** A small dialog of the chat. Its keys never reach the game. */
export function socialDialog(
  label: string,
  content: Markup,
  heading: Markup = markup`<h3>${label}</h3>`,
): SocialDialog {
  const { element, close } = openDialog(
    'social-dialog',
    label,
    markup`<header>${heading}<button type="button" class="button-quiet" data-close>ปิด</button></header>
      ${content}`,
    undefined,
    { stays: true },
  );
  element.addEventListener('keydown', (event) => event.stopPropagation());
  const status = element.querySelector('.dialog-status')!;
  const say = (text: string): void => {
    write(status, text);
    status.scrollIntoView({ block: 'nearest' });
  };
  return { element, say, close };
}

export const CURRENCY_FIELD = markup`
  <label class="field">สกุลเงิน<select name="currency"><option value="coins">ทอง</option><option value="diamonds">เพชร</option></select></label>`;

export const HIGHEST_PRICE = 1_000_000_000;

/** Sends the dialog's form. What is accepted closes it; anything else is told in it. */
export function onSubmit(
  dialog: SocialDialog,
  send: (form: HTMLFormElement) => Promise<CommandResult | undefined>,
): void {
  const form = dialog.element.querySelector('form')!;
  form.addEventListener('submit', (event) => {
    event.preventDefault();
    void busy(form.querySelector<HTMLElement>('.button')!, async () => {
      const result = await send(form).catch((error: unknown) => ({ ok: false, error: (error as Error).message }));
      if (result?.ok) dialog.close();
      else dialog.say(result?.error || NOT_SENT);
    });
  });
}

import type { CommandResult } from '../../../shared/types/commands.ts';
import { write } from '../../kit/drawing/write.ts';
import { openDialog } from '../../kit/dialog.ts';
import { type Markup, markup } from '../../kit/drawing/markup.ts';
import { busy } from '../../kit/pressing/press.ts';

export const NOT_SENT = 'ส่งไม่สำเร็จ';

export interface SocialDialog {
  element: HTMLDialogElement;
  /** Shows a status text in the dialog. */
  say(text: string): void;
  close(): void;
}

/** The element for status texts, which every dialog's content must include. */
export const STATUS = markup`<p class="dialog-status" role="status"></p>`;

/** Opens a dialog of the chat, whose keys don't reach the game. */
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

/** Gives the same request the same id, so that it is posted only once. */
export function idByRequest(): (fields: object) => string {
  let last = { request: '', id: '' };
  return (fields) => {
    const request = JSON.stringify(fields);
    if (request !== last.request) last = { request, id: crypto.randomUUID() };
    return last.id;
  };
}

/** Sends the dialog's form. Success closes the dialog, errors are shown in it. */
export function onSubmit(
  dialog: SocialDialog,
  send: (form: HTMLFormElement) => Promise<CommandResult | undefined>,
): void {
  const form = dialog.element.querySelector('form')!;
  form.addEventListener('submit', (event) => {
    event.preventDefault();
    void busy(form.querySelector<HTMLElement>('.button')!, async () => {
      const failed = (error: unknown): CommandResult => ({ ok: false, error: (error as Error).message });
      const result = await send(form).catch(failed);
      if (result?.ok) dialog.close();
      else dialog.say((!result?.unanswered && result?.error) || NOT_SENT);
    });
  });
}

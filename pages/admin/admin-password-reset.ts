/*
 * Builds a button with an output beside it for one account. A click asks for confirmation,
 * requests the new password, shows it and then tells the caller, who can update what it displays.
 * The request function is handed in, so the control doesn't load the API itself.
 */
import { asWritten } from '../../shared/kit/as-written.ts';
import { messageOf } from '../../client/core/api.ts';
import type { adminApi } from '../../client/admin/admin-ui.ts';
import { busy } from '../../client/kit/pressing/press.ts';
import { confirmed } from '../../client/kit/pressing/question.ts';
import { translate } from '../../client/language/i18n.ts';

/** Sets a new password for an account, which is shown once to be passed on. */
export function passwordResetControl(
  { id, username }: { id: string; username: string },
  request: typeof adminApi,
  onReset: () => void,
): HTMLElement {
  const control = document.createElement('div');
  const button = document.createElement('button');
  const answer = document.createElement('output');
  control.className = 'admin-password';
  button.type = 'button';
  button.className = 'button-quiet';
  button.textContent = 'ตั้งรหัสผ่านใหม่';
  control.append(button, answer);

  async function reset(): Promise<void> {
    // Declining leaves everything as it was, including a password shown earlier.
    if (!(await confirmed(translate(`ตั้งรหัสผ่านใหม่ให้ ${asWritten(username)}? รหัสเดิมจะใช้ไม่ได้`)))) return;
    try {
      const { password } = await request<{ password: string }>('/api/admin/password', { target: id });
      // The password is set as text in an element of its own, apart from the Thai label.
      const word = document.createElement('code');
      word.textContent = password;
      answer.replaceChildren('รหัสผ่านใหม่ แสดงครั้งเดียว: ', word);
      // Called only after success, so a failed request leaves the caller's view alone and shows
      // its message in the output.
      onReset();
    } catch (error) {
      answer.textContent = messageOf(error);
    }
  }

  button.addEventListener('click', () => void busy(button, reset));
  return control;
}

/*
 * Runs the form that bans an account or lifts its ban. Submitting asks for confirmation, sends the
 * order and reloads the dashboard through the function passed in. The caller gives each new
 * dashboard to show, which refills the list of accounts to choose from.
 */
import { asWritten } from '../../shared/kit/as-written.ts';
import { adminApi } from '../../client/admin/admin-ui.ts';
import { fillChoices } from '../../client/admin/item-rows.ts';
import { confirmed } from '../../client/kit/pressing/question.ts';
import { translate } from '../../client/language/i18n.ts';
import { type AdminDashboard, field, onSubmit, part, reloadAfter, report, say } from './page.ts';

export function mountBans(reload: () => Promise<void>): { show(dashboard: AdminDashboard): void } {
  onSubmit('ban-form', async (form) => {
    // Collects the form's fields by their names, which thus become the names in the request.
    const order = Object.fromEntries(new FormData(form));
    if (!(await confirmed(translate(order.action === 'ban' ? 'แบนบัญชีที่เลือก?' : 'ปลดแบนบัญชีที่เลือก?')))) return;
    try {
      // Each confirmed order gets a new random id. The fields are spread after it, so a field
      // named id would replace it.
      await adminApi('/api/admin/ban', { id: crypto.randomUUID(), ...order });
      // Only the reason is cleared, and only once the order went through; after an error it stays
      // for another try.
      field(form, 'reason').value = '';
      say('owner-notice', await reloadAfter('บันทึกคำสั่งแล้ว', reload));
    } catch (error) {
      report(error);
    }
  });

  return {
    show: ({ banPlayers, username: own }) =>
      fillChoices(field(part<HTMLFormElement>('ban-form'), 'target'), choicesOf(banPlayers, own)),
  };
}

/** All accounts except the administrator's own. */
const choicesOf = (accounts: AdminDashboard['banPlayers'], own: string): { id: string; name: string }[] =>
  accounts
    .filter(({ username }) => username.toLowerCase() !== own.toLowerCase())
    .map(({ id, username, playerName, banned }) => {
      const name = asWritten(playerName ? `${username} · ${playerName}` : username);
      return { id, name: banned ? `${name} · แบนแล้ว` : name };
    });

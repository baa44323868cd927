/*
 * Connects the tool forms and buttons to server commands. They share one run function from
 * commander, so while a command is under way another one isn't sent. The caller passes each loaded
 * dashboard to show, which fills the choices and keeps it in latest for the commands that depend
 * on the current state.
 */
import { fillChoices, mountItemRows } from '../../client/admin/item-rows.ts';
import { commander } from './command.ts';
import { type AdminDashboard, field, onClick, onSubmit, part } from './page.ts';

/** Tools for the administrator's own character, for testing. */
export function mountOwnTools(reload: () => Promise<void>): { show(dashboard: AdminDashboard): void } {
  const run = commander('tools-notice', reload);
  const items = mountItemRows(part('item-rows'));
  const choice = (form: string, name: string): HTMLSelectElement => field(part<HTMLFormElement>(form), name);
  const amount = (form: HTMLFormElement, name: string): number => Number(field(form, name).value);
  let latest: AdminDashboard | undefined;

  items.add();
  onClick('add-item-row', items.add);
  onSubmit('warp-form', (form) => run('warp', { target: field(form, 'target').value }));
  onSubmit('items-form', () => run('items', { items: items.read() }));
  onSubmit('currency-form', (form) =>
    run('currency', { type: field(form, 'type').value, quantity: amount(form, 'quantity') }),
  );
  onSubmit('zombie-form', (form) => {
    // Before the first dashboard has arrived, the map is unknown, so nothing is sent.
    if (!latest) return undefined;
    const numbers = { level: amount(form, 'level'), quantity: amount(form, 'quantity') };
    return run('zombie', { type: field(form, 'type').value, ...numbers, mapId: latest.selfMapId });
  });
  onClick('clear-zombies', () => run('clearZombies'));
  // Asks for the opposite of the last loaded state, so a second click only switches back once show
  // has received the new dashboard.
  onClick('god-mode', () => latest && run('godMode', { enabled: !latest.godMode }));

  return {
    show(dashboard) {
      latest = dashboard;
      const { players, zombies, godMode } = dashboard;
      fillChoices(choice('warp-form', 'target'), players);
      fillChoices(choice('zombie-form', 'type'), zombies);
      items.fill(dashboard.items);
      const god = part('god-mode');
      god.textContent = `God Mode · ${godMode ? 'เปิด' : 'ปิด'}`;
      // The attribute needs the word true or false, not merely to be present.
      god.setAttribute('aria-pressed', String(godMode));
    },
  };
}

/*
 * Sends an announcement with its duration in minutes from a form, and takes it back with a button.
 */
import { announceChange, commander } from './command.ts';
import { field, onClick, onSubmit } from './page.ts';

/** Announcements to all players for a limited time. */
export function installAdminBroadcast(): void {
  const run = commander('broadcast-notice', announceChange);
  onSubmit('broadcast-form', async (form) => {
    const text = field(form, 'text').value;
    // The form is emptied only if the command succeeded, so that a failed announcement needn't be
    // typed again.
    if (await run('broadcast', { text, minutes: Number(field(form, 'minutes').value) })) form.reset();
  });
  onClick('broadcast-stop', () => run('silence'));
}

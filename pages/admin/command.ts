import { messageOf } from '../../client/core/api.ts';
import { adminApi } from '../../client/admin/admin-ui.ts';
import { reloadAfter, say } from './page.ts';

export type Command = (action: string, fields?: Record<string, unknown>) => Promise<boolean>;

/** One command at a time, with its result in a line of its own. Says whether it was carried out. */
export function commander(notice: string, reload: () => Promise<unknown>): Command {
  let busy = false;
  return async (action, fields = {}) => {
    if (busy) return false;
    busy = true;
    say(notice, 'กำลังดำเนินการ…');
    try {
      await adminApi('/api/admin/command', { id: crypto.randomUUID(), action, ...fields });
      say(notice, await reloadAfter('สำเร็จ', reload));
      return true;
    } catch (error) {
      say(notice, messageOf(error));
      return false;
    } finally {
      busy = false;
    }
  };
}

/** For tools that don't know the dashboard: whoever shows data looks at it again. */
export async function announceChange(): Promise<void> {
  document.dispatchEvent(new CustomEvent('admin-data-refreshed'));
}

import { messageOf } from '../../client/core/api.ts';
import { adminCommand } from '../../client/admin/admin-ui.ts';
import { reloadAfter, say } from './page.ts';

export type Command = (action: string, fields?: Record<string, unknown>) => Promise<boolean>;

/**
 * Creates a function that sends commands one at a time, shows the result in the element `notice`, and returns whether
 * it worked.
 */
export function commander(notice: string, reload: () => Promise<unknown>): Command {
  let busy = false;
  return async (action, fields = {}) => {
    if (busy) return false;
    busy = true;
    say(notice, 'กำลังดำเนินการ…');
    try {
      await adminCommand(action, fields);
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

/** Lets all parts that show data load it again after a change. */
export async function announceChange(): Promise<void> {
  document.dispatchEvent(new CustomEvent('admin-data-refreshed'));
}

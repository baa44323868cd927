import type { Choice } from '../../client/admin/item-rows.ts';
import { messageOf } from '../../client/core/api.ts';

/** Functions shared by the workspace's modules. */

export interface AdminDashboard {
  players: Choice[];
  items: Choice[];
  zombies: Choice[];
  godMode: boolean;
  onlinePlayers: { name: string; username: string; mapId: string }[];
  banPlayers: { id: string; username: string; playerName: string; playerId?: string; banned: boolean }[];
  username: string;
  audit: { at: number; action: string; detail: unknown }[];
  selfMapId: string;
}

export const part = <T extends HTMLElement = HTMLElement>(id: string): T => document.getElementById(id) as T;
export const field = <T extends HTMLElement = HTMLInputElement>(form: HTMLFormElement, name: string): T =>
  form.elements.namedItem(name) as T;

export const say = (id: string, text: string): void => void (part(id).textContent = text);

/** Shows errors that belong to no particular tool. */
export const report = (error: unknown): void => say('owner-notice', messageOf(error));

/** Handles a form's submission after the browser has validated its fields. */
export function onSubmit(id: string, answer: (form: HTMLFormElement, event: SubmitEvent) => unknown): void {
  const form = part<HTMLFormElement>(id);
  form.addEventListener('submit', (event) => {
    event.preventDefault();
    void answer(form, event);
  });
}

export const onClick = (id: string, answer: () => unknown): void =>
  part(id).addEventListener('click', () => void answer());

/**
 * Loads the data again after a successful action. If that fails, the message still says that the action has worked, so
 * that nobody repeats it.
 */
export async function reloadAfter(done: string, reload: () => Promise<unknown>): Promise<string> {
  try {
    await reload();
    return done;
  } catch (error) {
    return `${done} · โหลดรายการใหม่ไม่ได้: ${messageOf(error)}`;
  }
}

/** The workspace's date format, the same in all languages. */
export const thaiTime = (at: number): string => new Date(at).toLocaleString('th-TH', { timeZone: 'Asia/Bangkok' });

import type { Choice } from '../../client/admin/item-rows.ts';
import { messageOf } from '../../client/core/api.ts';

/** What the modules of the workspace share. */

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

/** Errors that belong to no tool of their own. */
export const report = (error: unknown): void => say('owner-notice', messageOf(error));

/** Answers a form in place of the browser; constraints of its fields have been checked. */
export function onSubmit(id: string, answer: (form: HTMLFormElement, event: SubmitEvent) => unknown): void {
  const form = part<HTMLFormElement>(id);
  form.addEventListener('submit', (event) => {
    event.preventDefault();
    void answer(form, event);
  });
}

export const onClick = (id: string, answer: () => unknown): void =>
  part(id).addEventListener('click', () => void answer());

/** What was done stays done when the page can't look again, and nobody should repeat it for that. */
export async function reloadAfter(done: string, reload: () => Promise<unknown>): Promise<string> {
  try {
    await reload();
    return done;
  } catch (error) {
    return `${done} · โหลดรายการใหม่ไม่ได้: ${messageOf(error)}`;
  }
}

/** As the workspace writes dates, whatever the language. */
export const thaiTime = (at: number): string => new Date(at).toLocaleString('th-TH', { timeZone: 'Asia/Bangkok' });

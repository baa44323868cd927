/*
 * Draws a talk with a townsperson: who they are, their reply and a button for each topic. The card
 * comes first, then the reply and the topics fill its empty containers, so each part is redrawn by
 * itself. Asking only sends a talk command; the reply shows once a render brings a conversation
 * that holds it.
 */
import type { Send } from '../../../shared/types/commands.ts';
import type { Interaction } from '../../../shared/types/self.ts';
import { markup } from '../../kit/drawing/markup.ts';
import { press } from '../../kit/pressing/press.ts';
import { redraw } from '../../kit/drawing/redraw.ts';
import { redrawSteadily } from '../../kit/drawing/focus.ts';

/** Small talk with people in town. */
export function renderCitizen(root: HTMLElement, conversation: Interaction, send: Send, close: () => void): void {
  // A conversation without topics gets an empty group, so only the leave button remains.
  const { id, name, role, age, text, topics = [], topic } = conversation;
  redraw(
    root,
    markup`<article class="citizen-card">
      <span class="eyebrow">ชาวเมืองประเวศ</span>
      <h2>${name}</h2>
      <p class="muted">${role} · ${age} ปี</p>
      <p class="citizen-line" aria-live="polite"></p>
      <div class="citizen-topics" role="group" aria-label="ถามเรื่อง"></div>
      <button type="button" class="service-primary" data-leave>ไว้คุยกันใหม่นะ</button>
    </article>`,
  );
  // Write only changes, so that screen readers read the reply and the question keeps the focus.
  redraw(root.querySelector<HTMLElement>('.citizen-line')!, markup`${text}`);
  // The topic whose id equals the conversation's current one is marked as pressed.
  redrawSteadily(
    root.querySelector<HTMLElement>('.citizen-topics')!,
    markup`${topics.map(
      (each) => markup`
        <button type="button" class="button-quiet" data-ask="${each.id}" aria-pressed="${String(each.id === topic)}">${each.label}</button>`,
    )}`,
  );
  press(root, '[data-ask]', (button) => send('talk', { target: id, topic: button.dataset.ask }));
  press(root, '[data-leave]', close);
}

import { SITTING_REST } from '../../../shared/body/sitting-rest.ts';
import type { Wish } from '../../../shared/types/commands.ts';
import type { Game } from '../../core/game.ts';
import type { Widget } from '../../core/widgets.ts';
import { hold } from '../../kit/pressing/press.ts';
import { write } from '../../kit/drawing/write.ts';

const SIT = `นั่งพัก · HP +${SITTING_REST.hpPerMinute}/นาที · เหนื่อย −${SITTING_REST.fatiguePerMinute}%/นาที`;
/** By their place on the keyboard, as letters depend on its layout. */
const WALKS_AWAY = new Set(['KeyW', 'KeyA', 'KeyS', 'KeyD', 'ArrowUp', 'ArrowLeft', 'ArrowDown', 'ArrowRight']);

/** The menu behind the Emote button: sitting down to rest, and standing up again. */
export function mountEmotes(game: Pick<Game, 'state' | 'send'>): Widget {
  const button = document.querySelector<HTMLElement>('#emote-button')!;
  const menu = document.createElement('div');
  menu.id = 'emote-menu';
  menu.className = 'emote-menu';
  menu.hidden = true;
  menu.setAttribute('role', 'group');
  menu.setAttribute('aria-label', 'เลือก Emote');
  const [sit, coding] = [menuButton(), menuButton()];
  menu.append(sit, coding);
  button.after(menu);
  button.setAttribute('aria-controls', menu.id);
  button.setAttribute('aria-expanded', 'false');
  let pending = false;

  function update(): void {
    const self = game.state?.self;
    const resting = self?.resting;
    const seated = resting?.phase === 'sitting';
    write(sit, seated ? 'ลุกขึ้น' : SIT);
    for (const button of [sit, coding]) hold(button, pending || !self || !!self.dead || (!!resting && !seated));
    coding.hidden = !self?.developer;
    write(coding, resting?.emote === 'devCoding' ? 'หยุด Coding' : 'Dev · นั่งพิมพ์ Coding');
  }

  function show(open: boolean): void {
    if (menu.hidden === !open) return;
    menu.hidden = !open;
    button.setAttribute('aria-expanded', String(open));
  }

  async function act(command: Wish): Promise<void> {
    if (pending) return;
    pending = true;
    update();
    try {
      await game.send(command);
      show(false);
      button.focus({ preventScroll: true });
    } finally {
      pending = false;
      update();
    }
  }

  button.addEventListener('click', () => {
    update();
    show(!!menu.hidden);
    if (!menu.hidden) sit.focus({ preventScroll: true });
  });
  sit.addEventListener('click', () => act(game.state?.self.resting?.phase === 'sitting' ? 'cancelRest' : 'sitRest'));
  coding.addEventListener('click', () => {
    const self = game.state?.self;
    if (self?.developer) void act(self.resting?.emote === 'devCoding' ? 'cancelRest' : 'devCoding');
  });
  document.addEventListener('pointerdown', ({ target }) => {
    if (!menu.contains(target as Node) && !button.contains(target as Node)) show(false);
  });
  document.addEventListener('keydown', (event) => {
    if (menu.hidden || (event.key !== 'Escape' && !WALKS_AWAY.has(event.code))) return;
    if (event.key === 'Escape') event.preventDefault();
    show(false);
  });

  return { update };
}

function menuButton(): HTMLButtonElement {
  const button = document.createElement('button');
  button.type = 'button';
  button.className = 'button-quiet';
  button.dataset.enter = '';
  return button;
}

import { SPRINT, sprintAllowed } from '../../../shared/body/sprint-rules.ts';
import type { Game } from '../../core/game.ts';
import type { Widget } from '../../core/widgets.ts';
import { hold } from '../../kit/pressing/press.ts';
import { writeAttribute } from '../../kit/drawing/write.ts';

const RUNNER = '<svg class="sign" aria-hidden="true"><use href="#sign-run" /></svg><span>วิ่ง</span>';
const HINT = `วิ่ง ${SPRINT.speed} ช่อง/วินาที · เหนื่อยต่อวินาทีเพิ่ม ${Math.round((SPRINT.fatiguePerSecondMultiplier - 1) * 100)}%`;

/** The button that switches running on and off. */
export function mountSprintControl(game: Pick<Game, 'state' | 'send'>): Widget {
  const button = document.createElement('button');
  button.type = 'button';
  button.id = 'sprint-button';
  button.className = 'dock-button';
  button.hidden = true;
  button.title = HINT;
  button.setAttribute('aria-label', 'เปิด/ปิดวิ่ง');
  button.innerHTML = RUNNER;
  document.querySelector('.action-dock')!.append(button);
  let busy = false;

  function refresh(): void {
    const self = game.state?.self;
    button.hidden = !self;
    writeAttribute(button, 'aria-pressed', String(!!self?.sprinting));
    hold(button, busy || !sprintAllowed(self) || !!self?.introPending);
  }

  button.addEventListener('click', async () => {
    if (busy) return;
    busy = true;
    hold(button, true);
    try {
      await game.send('sprint', { enabled: !game.state?.self.sprinting });
    } finally {
      busy = false;
      refresh();
    }
  });

  return { update: refresh };
}

/*
 * Each snapshot sets the clock and picks the action to show; `paint` then redraws the card by its
 * own timer until no time is left.
 */
import type { ActorAction } from '../../../shared/types/actors.ts';
import type { Widget } from '../../core/widgets.ts';
import { percent } from '../../core/vitals.ts';
import { markup } from '../../kit/drawing/markup.ts';
import { ServerClock } from '../../core/server-clock.ts';
import { write } from '../../kit/drawing/write.ts';

const REPAINT = 100;

/**
 * The sound is checked first, as it alone tells serum from other healing.
 */
const labelOf = ({ type, sound }: ActorAction): string =>
  sound === 'serum' ? 'ใช้เซรุ่ม' : type === 'eat' ? 'กำลังกิน' : 'กำลังฮีล';

/** Counts down while the player eats or heals. */
export function mountConsumableProgress(): Widget {
  const bar = document.createElement('section');
  bar.className = 'progress-card consumable-progress';
  bar.hidden = true;
  bar.setAttribute('role', 'status');
  bar.innerHTML = markup`<span></span><strong></strong><div class="bar"><span></span></div>`.text;
  document.querySelector('.progress-stack')!.append(bar);
  const [label, seconds, fill] = ['span', 'strong', '.bar > span'].map((part) => bar.querySelector<HTMLElement>(part)!);

  const clock = new ServerClock();
  let action: ActorAction | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function paint(): void {
    // Snapshots, the timer and visibility changes all call this, so the pending timer is cleared
    // to keep a single chain running.
    clearTimeout(timer);
    if (document.hidden) return;
    const left = action ? Math.max(0, (action.until ?? 0) - clock.now) : 0;
    bar.hidden = !left;
    if (!action || !left) return;
    write(label!, labelOf(action));
    write(seconds!, `${(left / 1000).toFixed(1)}s`);
    // With 2000 ms left of 5000, the text is "2.0s" and the bar stands at 3000 of 5000.
    const span = (action.until ?? 0) - action.at;
    fill!.style.width = percent(span - left, span);
    // The last wait is shortened to the time left, so the card disappears on time.
    timer = setTimeout(paint, Math.min(REPAINT, left));
  }

  document.addEventListener('visibilitychange', paint);
  return {
    update({ self, time }) {
      clock.sync(time);
      const { type, mealAtTable } = self.action ?? {};
      // Meals at a restaurant table are shown by another widget.
      action = (type === 'eat' && !mealAtTable) || type === 'heal' ? self.action! : undefined;
      paint();
    },
  };
}

/*
 * Keeps one small window in the progress stack that shows where the player rests and how long it
 * still takes. It is built once and hidden; each update shows or hides it and writes the current
 * texts into the same elements. Its one button asks the server to cancel, and the window then
 * follows the state that comes back.
 */
import { TOWN } from '../../../shared/body/town.ts';
import { twoDigits } from '../../../shared/kit/numbers.ts';
import { own } from '../../../shared/kit/own.ts';
import { getMap } from '../../../shared/world/world.ts';
import type { Game } from '../../core/game.ts';
import type { Widget } from '../../core/widgets.ts';
import { write, writeAttribute } from '../../kit/drawing/write.ts';
import { markup } from '../../kit/drawing/markup.ts';
import { busy, press } from '../../kit/pressing/press.ts';

/** The small window while the player rests in a bed or walks to one. */

const INN = 'บ้านพักแสงอรุณ · พื้นที่ปลอดภัย';
/** Names of the houses with beds, by map. */
const HOUSES: Readonly<Record<string, string>> = { 'bangphlat-haven': 'ศูนย์พักพิงบางพลัด · พื้นที่ปลอดภัย' };

/**
 * Looks up the parent of the map, not the map itself, so the rooms of a house share its name.
 * Parents without an entry get the inn's name.
 */
export const restHouse = (mapId: string): string => own(HOUSES, getMap(mapId).parent) ?? INN;

/**
 * The `data-` names are the places `mountRestWindow` looks up and fills.
 */
const WINDOW = markup`
  <span class="rest-moon" aria-hidden="true">☾</span>
  <small class="eyebrow" data-house></small>
  <h2>พักสักหน่อย แล้วค่อยออกเดินทาง</h2>
  <p data-phase></p>
  <strong class="rest-clock" role="timer" data-clock></strong>
  <div class="bar"><span data-progress></span></div>
  <p class="rest-benefits"><span class="badge">✚ HP เต็ม</span> <span class="badge">◇ หายเหนื่อย</span></p>
  <p class="muted">พักต่อได้แม้ปิดเกม · พักฟรี · ไม่ลดเชื้อ</p>
  <button type="button" class="button-quiet" data-rise>ยกเลิกการพัก</button>`;

/**
 * Expects whole seconds: 125 becomes 02:05.
 */
const clock = (seconds: number): string => [Math.floor(seconds / 60), seconds % 60].map(twoDigits).join(':');

export function mountRestWindow({ send }: Pick<Game, 'send'>): Widget {
  const window = document.createElement('section');
  window.className = 'progress-card rest-window';
  window.setAttribute('aria-label', 'การพักฟื้น');
  window.innerHTML = WINDOW.text;
  window.hidden = true;
  document.querySelector('.progress-stack')!.append(window);
  // Bound once, as updates change the texts and never replace the button.
  press(window, '[data-rise]', (button) => busy(button, () => send('cancelRest')));
  // The order of the names must match the variables on the left; `time` is the element marked
  // `data-clock`.
  const [house, phase, time, progress] = ['house', 'phase', 'clock', 'progress'].map((part) =>
    window.querySelector<HTMLElement>(`[data-${part}]`)!,
  );

  return {
    update({ self: { resting, mapId }, time: now }) {
      // Sitting is a kind of resting too, but it has no bed and no countdown here.
      window.hidden = !resting || resting.phase === 'sitting';
      if (!resting || window.hidden) return;
      // Without an end time, `until` falls back to the present and a sleeper's clock shows zero.
      const { until = now, startedAt, bed } = resting;
      const asleep = resting.phase === 'sleeping';
      // A sleeper's rest is measured by its own start and end; on the way to the bed the full
      // duration is shown, standing still.
      const whole = (asleep ? until - startedAt : TOWN.restDuration) / 1000;
      // Rounded up and kept from going below zero, in case an update comes after the end but
      // before the server has ended the rest.
      const left = asleep ? Math.max(0, Math.ceil((until - now) / 1000)) : Math.ceil(whole);
      const what = asleep ? 'กำลังพักฟื้น ให้ร่างกายได้ฟื้นแรง' : 'กำลังเดินไปยังเตียงพัก';
      write(house!, restHouse(mapId));
      write(phase!, `เตียง ${(bed?.index ?? 0) + 1} · ${what}`);
      write(time!, clock(left));
      // With 100 seconds in all and 25 left the bar is at 75%. The limits keep it between 0 and
      // 100 if the clocks differ a little.
      const done = asleep ? Math.min(100, Math.max(0, (1 - left / whole) * 100)) : 0;
      writeAttribute(progress!, 'style', `width: ${done}%`);
    },
  };
}

import type { Service } from '../../core/services.ts';
import { noticeBox } from './notice-box.ts';
import { ServerClock } from '../../core/server-clock.ts';
import { write } from '../../kit/drawing/write.ts';

const SHOWN_FROM_SECONDS = 15;
const TICK = 250;

/** Counts the last seconds before the server restarts. */
export function mountRestartNotice(): Service {
  const { element, line } = noticeBox('เซิร์ฟเวอร์กำลังจะรีสตาร์ต');
  const clock = new ServerClock();
  let restartAt: number | undefined;

  function render(): void {
    const seconds = restartAt === undefined ? Infinity : clock.secondsUntil(restartAt);
    element.hidden = seconds > SHOWN_FROM_SECONDS;
    if (element.hidden) return;
    write(line, seconds ? `อีก ${seconds} วินาที · ข้อมูลและของบนพื้นจะถูกบันทึก` : 'กำลังรีสตาร์ต · กรุณารอเชื่อมต่อใหม่');
  }

  setInterval(render, TICK);
  return {
    update({ time, restart }) {
      clock.sync(time);
      restartAt = restart?.restartAt;
      render();
    },
  };
}

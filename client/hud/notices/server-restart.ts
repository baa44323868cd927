/*
 * Keeps the latest announced restart and a synced server clock, which both the updates and a timer
 * draw from, so that the countdown goes on between snapshots.
 */
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import type { Widget } from '../../core/widgets.ts';
import { noticeBox } from './notice-box.ts';
import { ServerClock } from '../../core/server-clock.ts';
import { write } from '../../kit/drawing/write.ts';

const SHOWN_FROM_SECONDS = 15;
const TICK = 250;

/** Counts the last seconds before the server restarts, and tells when it has to wait. */
export function mountRestartNotice(): Widget {
  const { element, line } = noticeBox('เซิร์ฟเวอร์กำลังจะรีสตาร์ต');
  const clock = new ServerClock();
  let awaited: StateSnapshot['restart'];

  function render(): void {
    // Without an announced restart, Infinity is never near and the notice stays hidden. With 40
    // seconds left it shows only if postponed; from 15 on, the countdown takes precedence over the
    // postponed line.
    const seconds = awaited ? clock.secondsUntil(awaited.restartAt) : Infinity;
    const isNear = seconds <= SHOWN_FROM_SECONDS;
    element.hidden = !isNear && !awaited?.postponed;
    if (element.hidden) return;
    if (!isNear) return write(line, 'เลื่อนออกไปจนกว่าจะบันทึกเมืองได้ · เล่นต่อได้');
    write(line, seconds ? `อีก ${seconds} วินาที · ข้อมูลและของบนพื้นจะถูกบันทึก` : 'กำลังรีสตาร์ต · กรุณารอเชื่อมต่อใหม่');
  }

  setInterval(render, TICK);
  return {
    update({ time, restart }) {
      clock.sync(time);
      awaited = restart;
      render();
    },
  };
}

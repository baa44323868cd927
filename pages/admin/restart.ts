/*
 * Shows a countdown to the next server restart and lets an administrator schedule or cancel one.
 * load fetches the status and compares the clocks; draw, called by load and by a timer each
 * second, passes status and server time to restartView, which decides on text and buttons without
 * touching the page.
 */
import { adminApi } from '../../client/admin/admin-ui.ts';
import { onClick, part, report, say } from './page.ts';

interface RestartStatus {
  restart?: { restartAt: number; reason?: string; postponed?: boolean } | null;
  enabled: boolean;
  time: number;
}

/** Restarts that the server has scheduled itself, which can't be cancelled. */
const FIRM: readonly unknown[] = ['signal', 'daily'];

/** Text and available buttons for a restart at a given server time. */
export function restartView({ restart, enabled }: RestartStatus, now: number) {
  if (!restart) return { text: 'ไม่มีการรีสตาร์ตที่รออยู่', canSchedule: enabled, canCancel: false };
  // Rounded up, so 1001 ms show as 2 seconds and 0 appears only once the time has come.
  const seconds = Math.max(0, Math.ceil((restart.restartAt - now) / 1000));
  const due = seconds ? `จะรีสตาร์ตใน ${seconds} วินาที` : 'กำลังรีสตาร์ต';
  const text = restart.postponed ? `${due} · เลื่อนมาเพราะบันทึกเมืองไม่ได้ ตรวจพื้นที่ดิสก์ของเซิร์ฟเวอร์ด้วย` : due;
  return { text, canSchedule: false, canCancel: seconds > 0 && !FIRM.includes(restart.reason) };
}

export function mountRestart(): { load(): Promise<void> } {
  let status: RestartStatus | undefined;
  let offset = 0;

  function draw(): void {
    if (!status) return;
    const { text, canSchedule, canCancel } = restartView(status, Date.now() + offset);
    say('restart-status', text);
    part<HTMLButtonElement>('restart-schedule').disabled = !canSchedule;
    part<HTMLButtonElement>('restart-cancel').disabled = !canCancel;
  }

  async function load(): Promise<void> {
    status = await adminApi<RestartStatus>('/api/admin/restart');
    // The countdown follows the server's clock: if that reads 10,000 while the browser's reads
    // 9,400, 600 is added from then on.
    offset = status.time - Date.now();
    draw();
  }

  // Both a refused order and a failed reload end in report.
  const order = (action: 'schedule' | 'cancel') => () =>
    adminApi('/api/admin/restart', { action }).then(load).catch(report);

  onClick('restart-schedule', order('schedule'));
  onClick('restart-cancel', order('cancel'));
  onClick('restart-refresh', () => load().catch(report));
  setInterval(() => {
    draw();
    // The restart has happened, or had to be put off.
    if (status?.restart && Date.now() + offset >= status.restart.restartAt) load().catch(() => {});
  }, 1000);
  return { load };
}

import type { ChildProcess } from 'node:child_process';
import { showDialog } from '../../runtime/message.ts';

const SLOW_MS = 10_000;

const TEXT = `กำลังเปิด Vesperun แต่เบราว์เซอร์ของเครื่องนี้ใช้เวลานานกว่าปกติ
รออีกสักครู่ ไม่ต้องเปิดซ้ำ

Vesperun is opening, but this computer's browser takes longer than usual.
Wait a little; there is no need to open it again.`;

/** Tells the player after a while that the program is still opening. Call the result when it has opened or failed. */
export function tellIfSlow(scripts: string): () => void {
  let dialog: Promise<ChildProcess | undefined> | undefined;
  const patience = setTimeout(() => (dialog = showDialog(TEXT, scripts)), SLOW_MS);
  return () => {
    clearTimeout(patience);
    void dialog?.then((shown) => shown?.kill());
  };
}

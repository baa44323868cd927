/*
 * Turns a start-up error into the text shown to the player, first in Thai and then in English. The
 * kind of error picks the advice: no browser found, a browser that fails, or anything else.
 */
import { NoBrowser } from '../../runtime/chromium.ts';
import { BrowserFailed } from '../../runtime/pipe.ts';

/**
 * Only win32 has an entry. On other platforms the lookup gives undefined despite the cast, and the
 * second pair is used.
 */
const BROWSERS = { win32: ['Microsoft Edge', 'Google Chrome'] }[process.platform as 'win32'] ?? [
  'Chromium',
  'Google Chrome',
];

/** Explains in Thai and English why the program can't open, and what to do. */
export function cannotOpen(error: unknown): string {
  const [one, other] = BROWSERS;
  if (error instanceof NoBrowser) {
    return `เครื่องนี้ไม่มี ${one} หรือ ${other} ซึ่ง Vesperun ใช้แสดงเกม
ติดตั้งโปรแกรมใดโปรแกรมหนึ่ง แล้วเปิด Vesperun อีกครั้ง

This computer has neither ${one} nor ${other}, and Vesperun needs one of them to show the game.
Install either, then open Vesperun again.`;
  }
  if (error instanceof BrowserFailed) {
    return `Vesperun แสดงเกมด้วย ${one} หรือ ${other} ของเครื่องนี้ แต่เบราว์เซอร์ปิดตัวทันทีหรือไม่ตอบสนอง
อัปเดตเบราว์เซอร์ รีสตาร์ตเครื่อง แล้วเปิด Vesperun ตามปกติ โดยไม่ใช้สิทธิ์ผู้ดูแลระบบ
เครื่องของโรงเรียนหรือบริษัทอาจไม่อนุญาตให้เปิด ให้สอบถามผู้ดูแลเครื่อง

Vesperun shows the game in ${one} or ${other}, but the browser closed at once or doesn't respond.
Update the browser, restart the computer, then open Vesperun normally, not as administrator.
A school or company computer may not allow it: ask whoever looks after it.`;
  }
  // For an error of neither kind the advice is general, so the error's own message is added at the
  // end.
  return `เปิด Vesperun ไม่สำเร็จ
ตรวจว่าดิสก์ยังมีที่ว่าง แล้วลองอีกครั้ง ถ้ายังเปิดไม่ได้ ให้ติดตั้ง Vesperun ใหม่

Vesperun couldn't open.
Make sure there is space left on the disk, then try again. If that doesn't help, reinstall Vesperun.

${(error as Error).message}`;
}

/*
 * Asks for the visitor's profile at the start, on a timer and on a click. Visitors who are allowed
 * in are sent to the game; others see the text for the current mode and the time of the last
 * check.
 */
import { adminApi } from '../../client/admin/admin-ui.ts';
import { mountLanguageUI } from '../../client/language/language-ui.ts';

/** Checks regularly whether the game is available again. */

const EVERY = 15_000;

const TEXTS = {
  whitelist: {
    status: 'เปิดเฉพาะ Whitelist',
    badge: 'WHITELIST ACCESS',
    heading: ['เมืองเปิดให้ทดสอบ', 'สำหรับ Whitelist'],
    description: 'ขณะนี้เปิดให้บัญชีที่ได้รับสิทธิ์เข้าทดสอบ ระบบใช้บัญชีเดียวกับที่คุณล็อกอินเกม เมื่อได้รับสิทธิ์จะกลับเข้าเกมให้อัตโนมัติ',
  },
  maintenance: {
    status: 'ปิดปรับปรุงชั่วคราว',
    badge: 'SYSTEM MAINTENANCE',
    heading: ['พักสักครู่', 'เรากำลังดูแลเมือง'],
    description: 'ศูนย์บัญชาการกำลังปรับปรุงระบบให้พร้อมสำหรับการออกเดินทางครั้งต่อไป แล้วพบกันในกรุงเทพฯ',
  },
} as const;

interface Profile {
  allowed?: boolean;
  authenticated?: boolean;
  mode?: string;
}

const part = (id: string): HTMLElement => document.getElementById(id)!;
const button = part('check') as HTMLButtonElement;
/**
 * Keeps the timer and the button from running two checks at once.
 */
let checking = false;

async function check(): Promise<void> {
  if (checking) return;
  checking = button.disabled = true;
  try {
    const profile = await adminApi<Profile>('/api/admin/profile');
    // Replacing leaves no entry for this page in the history, so the back button doesn't return to
    // it.
    if (profile.allowed) return location.replace('/play');
    show(profile);
  } catch {
    // The heading and description keep their previous text; only the status lines report the
    // failure.
    part('status-value').textContent = 'กำลังรอการเชื่อมต่อ';
    part('status-note').textContent = 'ยังตรวจสถานะไม่ได้ ระบบจะลองอีกครั้ง';
  } finally {
    checking = button.disabled = false;
  }
}

function show({ authenticated, mode }: Profile): void {
  // Any mode but "whitelist", even a missing one, gets the maintenance text.
  const { status, badge, heading, description } = TEXTS[mode === 'whitelist' ? 'whitelist' : 'maintenance'];
  // The link stays visible unless the profile clearly says that the visitor is logged in.
  part('login-link').hidden = authenticated === true;
  part('status-value').textContent = status;
  part('badge').textContent = badge;
  const second = document.createElement('span');
  second.textContent = heading[1];
  part('heading').replaceChildren(heading[0], document.createElement('br'), second);
  part('description').textContent = description;
  part('status-note').textContent = `ตรวจล่าสุด ${new Date().toLocaleTimeString('th-TH')} · อัปเดตทุก 15 วินาที`;
}

mountLanguageUI();
button.addEventListener('click', () => void check());
void check();
setInterval(() => document.hidden || void check(), EVERY);

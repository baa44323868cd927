/*
 * Drives the page on which a player checks for an update, downloads it and can pause it. A check
 * runs at load and on each click, and goes straight on to the download if something is changed or
 * missing. Both steps reach the service worker through `patchAction` and write what they learn
 * into the elements whose ids start with `patch-`.
 */
import { clientPlatformFromUserAgent } from '../../shared/people/client-platform.ts';
import { patchAction } from './game-patch-client.ts';
import type { PatchProgress } from './patch-engine.ts';
import { startTrouble } from './start-trouble.ts';

const MEGABYTE = 1_048_576;

const element = <T extends HTMLElement = HTMLElement>(name: string): T => document.getElementById(`patch-${name}`) as T;

const check = element<HTMLButtonElement>('check');
const apply = element<HTMLButtonElement>('apply');
const pause = element<HTMLButtonElement>('pause');
const progress = element<HTMLProgressElement>('progress');
const play = element('play');

/**
 * Kept from the last check, so that `runApply` can show it as the active version once the download
 * is done.
 */
let latest = '—';

const say = (name: string, text: string): void => {
  element(name).textContent = text;
};

async function runCheck(): Promise<void> {
  check.disabled = true;
  say('status', 'กำลังตรวจเวอร์ชันและไฟล์เดิม…');
  // After a failure the handler leaves `wanted` undefined, so no download starts.
  const wanted = await look().catch((error: unknown) => {
    say('status', startTrouble(error) ?? 'ตรวจอัปเดตไม่ได้ กรุณาตรวจการเชื่อมต่อแล้วลองอีกครั้ง');
    apply.disabled = true;
  });
  // Enabled before the download, because `runApply` locks both buttons itself.
  check.disabled = false;
  if (wanted) await runApply();
}

/** Shows the result of the check; returns whether there is something to download. */
async function look(): Promise<boolean> {
  const found = await patchAction('check');
  // Files can be missing although the version is unchanged, and they need a download too.
  const wanted = found.changed || found.missing > 0;
  latest = found.latest ?? '—';
  say('active', found.active ?? 'ยังไม่ได้เตรียม');
  say('latest', latest);
  const size = `${(found.bytesNeeded / MEGABYTE).toFixed(1)} MB`;
  say('size', `ต้องโหลด ${found.missing} ไฟล์ · ${size} · ภาพเพิ่มเติมเก็บเมื่อใช้งาน`);
  element('notes').replaceChildren(...found.notes.map(paragraph));
  say('status', statusOf(found));
  apply.disabled = !wanted;
  play.hidden = wanted;
  return wanted;
}

function statusOf({ changed, missing }: { changed: boolean; missing: number }): string {
  // A new version takes precedence over missing files in the text.
  if (changed) return 'มี Patch พร้อมเตรียม';
  return missing ? 'มีไฟล์ที่ต้องดาวน์โหลดคืน' : 'ไฟล์พื้นฐานพร้อมใช้งานแล้ว';
}

async function runApply(): Promise<void> {
  apply.disabled = check.disabled = true;
  pause.hidden = progress.hidden = false;
  say('status', 'กำลังดาวน์โหลดและตรวจไฟล์ Patch…');
  try {
    await patchAction('apply', showProgress);
    say('status', 'เตรียมเกมเรียบร้อย พร้อมเข้าเมือง');
    say('active', latest);
    play.hidden = false;
  } catch (error) {
    say('status', startTrouble(error) ?? 'เตรียมเกมไม่สำเร็จ กรุณาลองอีกครั้ง');
    // After a failure the player can try again at once, without another check.
    apply.disabled = false;
  } finally {
    pause.hidden = true;
    check.disabled = false;
  }
}

function showProgress({ completed, total }: PatchProgress): void {
  // 30 of 120 gives 25.
  progress.value = (completed / total) * 100;
  say('status', `กำลังเตรียมเกม ${Math.round(progress.value)}%`);
}

function paragraph(text: string): HTMLElement {
  const note = document.createElement('p');
  note.textContent = text;
  return note;
}

say('mode', clientPlatformFromUserAgent(navigator.userAgent) === 'pc' ? 'PC CLIENT' : 'BROWSER / MOBILE WEB');
check.addEventListener('click', () => void runCheck());
apply.addEventListener('click', () => void runApply());
// If the pause fails, the status text stays as it was.
pause.addEventListener('click', () => void patchAction('pause').catch(() => {}));
void runCheck();

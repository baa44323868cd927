import { fetchAhead } from './fetch-ahead.ts';
import { beginFirstCheck } from './first-check.ts';
import { firstReload } from './first-reload.ts';
import { words } from './gate-words.ts';
import { startBox } from './start-box.ts';
import { goBackAhead } from './way-back.ts';
import { activated } from './worker-activation.ts';

/** Replaced by the build with the style sheet's digest. */
declare const FILE_DIGEST: string;

/**
 * For browsers that still start the game with files of an old release: it runs before any module and reloads the page
 * when the newest worker has taken over.
 */
if ('serviceWorker' in navigator && navigator.serviceWorker.controller) {
  const mayPlay = beginFirstCheck(navigator.serviceWorker.controller);
  fetchAhead();
  void goBackAhead(mayPlay);
  const { box, status, retry } = startBox('game-update-bootstrap', `/game-update-bootstrap.css?v=${FILE_DIGEST}`);
  box.dataset.gameUpdateBootstrap = '';
  document.documentElement.append(box);

  const gateRuns = (): boolean => document.documentElement.dataset.gamePatchGate === '1';

  const update = async (mayReload: (worker?: string) => boolean): Promise<void> => {
    if (gateRuns()) return box.remove();
    retry.hidden = true;
    status.textContent = words('กำลังเตรียมอัปเดต…');
    try {
      const registration = await navigator.serviceWorker.getRegistration();
      if (!registration) throw new Error('Missing update registration');
      await registration.update();
      const next = registration.installing ?? registration.waiting;
      if (next) await activated(next);
      if (gateRuns()) return box.remove();
      if (!mayReload(registration.active?.scriptURL)) throw new Error('The gate did not start');
      location.reload();
    } catch {
      status.textContent = words('ตรวจอัปเดตไม่สำเร็จ ตรวจการเชื่อมต่อแล้วลองอีกครั้ง');
      retry.hidden = false;
    }
  };

  retry.addEventListener('click', () => void update(() => true));
  if (document.readyState === 'complete') void update(firstReload);
  else addEventListener('load', () => void update(firstReload), { once: true });
}

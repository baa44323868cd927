import { showSceneStatus } from '../renderer/scene/status.ts';
import { readPreference, writePreference } from '../kit/local-preferences.ts';
import { loadingProgress } from '../start/loading-progress.ts';
import type { Game } from './game.ts';

const LOSSES = 'lost-pictures';
/** A page that loses its picture so soon after the city was seen has lost it at once. */
const SOON_MS = 20_000;
/** Browsers change the way in which they draw after some losses, so these many are worth another start. */
const STARTS = 5;

const pause = (ms: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, ms));

/**
 * Phones stop the browser's graphics process in the background, desks restart it with a driver's update or after sleep.
 * Then every canvas is empty, ground, figures and portraits alike, so the page is loaded anew.
 */
export function followLostPicture(game: Game): void {
  let seenAt = Infinity;
  void game.renderer.seen.then(() => (seenAt = performance.now()));
  game.renderer.canvas.addEventListener('contextrestored', () => {
    const atOnce = performance.now() - seenAt < SOON_MS;
    const losses = atOnce ? readPreference(LOSSES, 0)! + 1 : 0;
    writePreference(LOSSES, losses);
    void comeBack(game, losses <= STARTS);
  });
}

async function comeBack(game: Game, byItself: boolean): Promise<void> {
  const before = game.state;
  // After sleep the page takes a dead line for a sound one, and loading anew would end on the browser's error page.
  while (!game.connected || game.state === before) await pause(50);
  if (byItself) return location.reload();
  // Nobody is to be struck meanwhile.
  await game.feed?.leave().catch(() => {});
  loadingProgress.begin();
  loadingProgress.fail();
  showSceneStatus('เบราว์เซอร์หยุดแสดงภาพซ้ำ ๆ', 'ปิดแท็บและแอปอื่น แล้วลองอีกครั้ง', undefined, () => location.reload());
}

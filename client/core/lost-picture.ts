import { pause } from '../renderer/scene/retries.ts';
import { openDialog } from '../kit/dialog.ts';
import { markup } from '../kit/drawing/markup.ts';
import { readPreference, removePreference, writePreference } from '../kit/local-preferences.ts';
import type { Game } from './game.ts';

const LOSSES = 'lost-pictures';
/** A page that loses its picture so soon after the city was seen has lost it at once. */
const SOON_MS = 20_000;
/** After some losses browsers draw in another way, so it is worth starting again as often as this. */
const STARTS = 5;

/**
 * Phones stop the browser's graphics process in the background, desks restart it with a driver's update or after sleep.
 * Then every canvas is empty, ground, figures and portraits alike, so the page is loaded anew.
 */
export function followLostPicture(game: Game): void {
  let seenAt = Infinity;
  void game.renderer.seen.then(() => {
    seenAt = performance.now();
    // Losses with weeks between them aren't one trouble.
    setTimeout(() => removePreference(LOSSES), SOON_MS);
  });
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
  // The player isn't to be struck while they read the question.
  await game.feed?.leave().catch(() => {});
  const question = markup`<h2 id="lost-picture">ภาพในเกมหายไปซ้ำหลายครั้ง</h2><p>ปิดแท็บและแอปอื่น แล้วลองอีกครั้ง</p>
    <footer class="dialog-actions">
      <button type="button" class="button" data-close autofocus>โหลดเกมใหม่</button></footer>`;
  openDialog('question', '#lost-picture', question, () => location.reload(), { stays: true });
}

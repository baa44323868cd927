import { startGame } from './boot.ts';
import { FEATURES } from './features.ts';
import { ready } from './language/i18n.ts';
import { loadingProgress, watchDownloads } from './start/loading-progress.ts';

/** Begins the game, in the player's language from the first word on. */
export async function openGame(): Promise<void> {
  await ready;
  watchDownloads(loadingProgress);
  startGame(FEATURES);
}

import { startGame } from './boot.ts';
import { FEATURES } from './features.ts';
import { ready } from './language/i18n.ts';
import { loadingProgress, watchDownloads } from './start/loading-progress.ts';

/** Starts the game once the player's language is loaded. */
export async function openGame(): Promise<void> {
  await ready;
  watchDownloads(loadingProgress);
  startGame(FEATURES);
}

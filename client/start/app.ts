import { mountGamePatchNotice } from './game-patch-client.ts';

// The page may have been open for long before it came here: the code is checked once more.
await mountGamePatchNotice();
const { ready } = await import('../language/i18n.ts');
await ready;
const [{ startGame }, { FEATURES }, { loadingProgress, watchDownloads }] = await Promise.all([
  import('../core/boot.ts'),
  import('../features.ts'),
  import('./loading-progress.ts'),
]);
watchDownloads(loadingProgress);
startGame(FEATURES);

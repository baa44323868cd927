import { mountGamePatchNotice } from './start/game-patch-client.ts';

// The page may have been open for long before it came here: the code is checked once more.
await mountGamePatchNotice();
// The words of the player's language come beside the game, not after it.
const [{ openGame }] = await Promise.all([import('./game.ts'), import('./language/i18n.ts')]);
await openGame();

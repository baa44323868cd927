import { grouped } from '../shared/kit/numbers.ts';
import { mountGamePatchNotice } from './start/game-patch-client.ts';

// The page may have been open for long before it came here: the code is checked once more, while the modules load.
const checked = mountGamePatchNotice();
// The words of the player's language come beside the game, not after it.
const modules = Promise.all([import('./game.ts'), import('./language/i18n.ts')]);
// Where they fail is told when they are awaited: until then the page may well load anew.
modules.catch(() => {});
// A browser takes tens of milliseconds to write its first number: it does so while the modules are still on their way.
grouped(0);
await checked;
const [{ openGame }] = await modules;
await openGame();

import { beginFirstSheets } from './renderer/images/first-sheets.ts';
import { beginLastFigure } from './rig-rework-v1/last-figure.ts';
import { mountGamePatchNotice } from './start/game-patch-client.ts';

// What works beside the page begins before the page is busy with its modules.
beginLastFigure();
beginFirstSheets();
// The page may have been open for long before it came here: the code is checked once more, while the modules load.
const checked = mountGamePatchNotice();
// The words of the player's language come beside the game, not after it.
const modules = Promise.all([import('./game.ts'), import('./language/i18n.ts')]);
// A failure is reported where they are awaited; without this line it would count as unhandled.
modules.catch(() => {});
await checked;
const [{ openGame }] = await modules;
await openGame();

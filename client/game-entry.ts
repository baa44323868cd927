import { mountGamePatchNotice } from './start/game-start-gate.ts';
import { words } from './start/gate-words.ts';

// The only text on the page before translations are loaded.
const headline = document.querySelector('#loading .loading-headline');
if (headline) headline.textContent = words(headline.textContent!);

// Wait until the code is verified before running any of the game.
await mountGamePatchNotice();
await import('./app.ts');

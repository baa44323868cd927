import { mountGamePatchNotice } from './start/game-start-gate.ts';
import { words } from './start/gate-words.ts';

// The one line that stands on the page until the game can translate it.
const headline = document.querySelector('#loading .loading-headline');
if (headline) headline.textContent = words(headline.textContent!);

// Nothing of the game is evaluated before the page is known to run verified code.
await mountGamePatchNotice();
await import('./app.ts');

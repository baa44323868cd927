import { mountGamePatchNotice } from './game-start-gate.ts';

// Nothing of the game is evaluated before the page is known to run verified code.
await mountGamePatchNotice();
await import('./app.ts');

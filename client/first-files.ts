import { beginFirstFiles } from './start/first-files.ts';

// Evaluated before the game's other modules, which keep the page busy while these files arrive.
beginFirstFiles();

import { GAME_PATCH_CONFIG } from './game-patch-config.ts';
import { runPatchWorker, type WorkerScope } from './patch-worker.ts';

/** TypeScript's page library doesn't know the worker's global scope. */
declare const self: WorkerScope;

runPatchWorker(self, GAME_PATCH_CONFIG.publicKey);

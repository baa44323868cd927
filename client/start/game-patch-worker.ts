import { GAME_PATCH_CONFIG } from './game-patch-config.ts';
import { runPatchWorker, type WorkerScope } from './patch-worker.ts';

/** The compiler knows the global scope of pages only. */
declare const self: WorkerScope;

runPatchWorker(self, GAME_PATCH_CONFIG.publicKey);

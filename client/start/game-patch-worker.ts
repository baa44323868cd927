import { GAME_PATCH_CONFIG } from './game-patch-config.ts';
import { runPatchWorker, type WorkerScope } from './patch-worker.ts';

runPatchWorker(globalThis as unknown as WorkerScope, GAME_PATCH_CONFIG.publicKey);

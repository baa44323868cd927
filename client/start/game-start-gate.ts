export { mountGamePatchNotice } from './game-patch-client.ts';

/** The painter of players under the name that pages for reviewing art know. */
export { PlayerBasePainter as AvatarPainter } from './player-base-avatar.ts';

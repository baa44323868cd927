/** Where the game on this machine keeps its city. */
export const STATE = 'state/city.json';

/** The exit code of a server that can't start until the player has seen to something, such as a port that is taken. */
export const GIVEN_UP = 2;

/** Lets a program go on when its log can't be written, as on a full disk; otherwise the first line would end it. */
export function outliveLog(): void {
  for (const stream of [process.stdout, process.stderr]) stream.on('error', () => {});
}

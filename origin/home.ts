/** Where the game on this machine keeps its city. */
export const STATE = 'state/city.json';

/** The exit code of a server that can't start until the player has seen to something, such as a port that is taken. */
export const GIVEN_UP = 2;

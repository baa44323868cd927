/** Where players find the game, as they tell it to others. A release sets its own; this is the local game's. */
export const WEB_ADDRESS: string = '127.0.0.1:8140';

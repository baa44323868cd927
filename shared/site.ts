/** The game's address as players pass it on. This is the local game's; releases set their own. */
export const WEB_ADDRESS: string = '127.0.0.1:8140';

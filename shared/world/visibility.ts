/** Tiles that a player's surroundings are drawn for; the fog begins to close before them. */
export const PLAYER_RENDER_RADIUS = 20;
export const PLAYER_VISIBILITY_FADE_START = 16;

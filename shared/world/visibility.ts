/** Tiles around the player that are drawn; the fog begins a little earlier. */
export const PLAYER_RENDER_RADIUS = 20;
export const PLAYER_VISIBILITY_FADE_START = 16;

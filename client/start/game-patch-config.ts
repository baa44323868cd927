declare const PATCH_PUBLIC_KEY: string;

/** The key that the channel's signature is checked with; the build fills in its own. */
export const GAME_PATCH_CONFIG = { publicKey: PATCH_PUBLIC_KEY };

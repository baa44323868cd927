declare const PATCH_PUBLIC_KEY: string;

/** The public key for the update channel's signature, filled in by the build. */
export const GAME_PATCH_CONFIG = { publicKey: PATCH_PUBLIC_KEY };

export const CHAT_RULES = Object.freeze({
  maxLength: 240,
  /** Messages that one history keeps. */
  historyLimit: 30,
  /** Lines that friends, a group and two traders find again. */
  keptPrivately: 50,
  /** Between two messages of one player. */
  cooldownMs: 1000,
});

/** To everyone, to buyers and sellers, and from person to person. */
export const CHAT_CHANNELS = Object.freeze(['server', 'sales', 'whisper'] as const);

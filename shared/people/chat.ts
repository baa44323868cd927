export const CHAT_RULES = Object.freeze({
  maxLength: 240,
  /** Messages kept in each public channel. */
  historyLimit: 30,
  /** Messages kept between friends, in a group, and in a trade. */
  keptPrivately: 50,
  /** Shortest time between two messages of one player. */
  cooldownMs: 1000,
});

/** Public chat, sales chat, and whispers between two players. */
export const CHAT_CHANNELS = Object.freeze(['server', 'sales', 'whisper'] as const);

/** Highest price that a notice in the sales chat may name, in gold or in diamonds. */
export const HIGHEST_PRICE = 1_000_000_000;

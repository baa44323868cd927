/** Rules of a run, for the server, the scene and the guide. Tiles and milliseconds. */
export const SAKURA_RUN = Object.freeze({
  /** Shortest time for a room, however fast it is cleared. */
  roomMinMs: 65_000,
  /** Earliest end of a run, even if the boss has fallen before. */
  successAfterMs: 240_000,
  inviteMs: 30_000,
  /** How long somebody may be away while others go on, and for how much of it they keep the lead. */
  disconnectMs: 120_000,
  leadMs: 20_000,
  waves: {
    circle: { x: 9, y: 9 },
    radius: 2,
    holdMs: 8000,
    counts: [1, 2, 3, 4, 5],
    everyMs: 12_000,
  },
  fork: { waves: 3, everyMs: 20_000 },
  seals: {
    circles: [
      { x: 6, y: 7 },
      { x: 12, y: 7 },
      { x: 9, y: 12 },
    ],
    radius: 1.15,
    holdMs: 6000,
    counts: [2, 2, 2, 2],
    everyMs: 20_000,
  },
  /** Share of all damage for a part of the loot; otherwise a player must have held a seal. */
  fairShare: 0.1,
  boss: { attackRange: 2, firstSkillMs: 5000, skillEveryMs: 9000 },
  /** Loot of the whole party, shared out among those alive at the end. */
  loot: { pieces: 2, enhanceWard: 1, rareEnhanceStone: 1, enhanceStone: [1, 4], heartChance: 0.2 },
});

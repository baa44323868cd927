/** Bonuses of the membership: shares of a gain, and grams of warehouse capacity. The shop's page needs no other rules. */
export const PREMIUM = Object.freeze({
  skillXpPercent: 0.1,
  enemyGoldPercent: 0.1,
  storageWeight: 150_000,
  supporterStorageWeight: 250_000,
});

/** Tiles around the membership's pet in which it gathers things. */
export const PREMIUM_PET_REACH = 1.5;

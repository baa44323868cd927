/** What the economy multiplies its written prices and fees by. */
export const ECONOMY_BALANCE = Object.freeze({
  shop: 4,
  crafting: 2,
  enhancement: 0.2,
  services: 3,
  cosmetics: 5,
  /** Share of the catalogue price that an NPC pays for a thing without a quote of its own. */
  sellRatio: 0.1,
});

/** Factors on the tables' prices and fees. */
export const ECONOMY_BALANCE = Object.freeze({
  shop: 4,
  crafting: 2,
  enhancement: 0.2,
  services: 3,
  cosmetics: 5,
  /** Share of the catalogue price that an NPC pays for an item without its own sale price. */
  sellRatio: 0.1,
});

const PACKS = {
  month: '/topup?product=premium30',
  year: '/topup?product=premium365#premium-year',
};

/** The diamond shop in a window of its own, at a membership: the game goes on meanwhile. */
export const openShop = (pack: keyof typeof PACKS): void => void window.open(PACKS[pack], '_blank', 'noopener');

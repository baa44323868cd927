const PACKS = {
  month: '/topup?product=premium30',
  year: '/topup?product=premium365#premium-year',
};

/** Opens the diamond shop for a membership in a new window, so that the game goes on. */
export const openShop = (pack: keyof typeof PACKS): void => void window.open(PACKS[pack], '_blank', 'noopener');

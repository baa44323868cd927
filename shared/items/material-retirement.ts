import { own } from '../kit/own.ts';

/** Materials that no longer exist, and what units of them have become. */
export const RETIRED_MATERIALS: Readonly<Record<string, string>> = Object.freeze({
  enhanceShard: 'enhanceFragment',
  temperedAlloy: 'enhanceStone',
  mutationCrystal: 'rareEnhanceFragment',
  bossCore: 'rareEnhanceStone',
  bossHeart: 'rareEnhanceStone',
});

export const currentMaterialType = (type: string): string => own(RETIRED_MATERIALS, type) ?? type;

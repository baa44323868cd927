import { thisDevice } from '../render-settings.ts';
import type { Device } from '../render-settings.ts';

export type MemoryTier = 'small' | 'medium' | 'large';

/** Limits for cached resources that the current scene doesn't use. */
export interface ResourceBudget {
  tier: MemoryTier;
  imageBytes: number;
  imageEntries: number;
  buildBytes: number;
  buildEntries: number;
  inactiveKitBytes: number;
  inactiveKitEntries: number;
  maskBytes: number;
  maskEntries: number;
}

const MIB = 1024 * 1024;

const budget = (
  tier: MemoryTier,
  [imageBytes, imageEntries]: [number, number],
  [buildBytes, buildEntries]: [number, number],
  [kitBytes, kitEntries]: [number, number],
  [maskBytes, maskEntries]: [number, number],
): Readonly<ResourceBudget> =>
  Object.freeze({
    tier,
    imageBytes: imageBytes * MIB,
    imageEntries,
    buildBytes: buildBytes * MIB,
    buildEntries,
    inactiveKitBytes: kitBytes * MIB,
    inactiveKitEntries: kitEntries,
    maskBytes: maskBytes * MIB,
    maskEntries,
  });

/** In MiB, and in numbers of images, builds, character kits and masks. */
const BUDGETS: Record<MemoryTier, Readonly<ResourceBudget>> = {
  small: budget('small', [16, 64], [32, 16], [64, 24], [4, 32]),
  medium: budget('medium', [32, 128], [64, 32], [128, 48], [16, 96]),
  large: budget('large', [64, 256], [96, 48], [192, 72], [32, 192]),
};

/** The limits for a device, by its memory in gigabytes. */
export function resourceBudget({ deviceMemory }: Device = thisDevice()): Readonly<ResourceBudget> {
  const memory = Number.isFinite(deviceMemory) ? deviceMemory! : 0;
  if (memory >= 8) return BUDGETS.large;
  return memory > 0 && memory <= 2 ? BUDGETS.small : BUDGETS.medium;
}

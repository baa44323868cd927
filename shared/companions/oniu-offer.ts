import type { PetDefinition } from './pet-definition.ts';

const DIAMONDS = 500;

/** Sold once per account for real money; the amount is in satang. */
export const ONIU_PRODUCT = Object.freeze({
  id: 'oniu350',
  name: `แพ็กออนิว · ${DIAMONDS} เพชร + รถคู่หู`,
  kind: 'bundle',
  amount: 35_000,
  currency: 'THB',
  diamonds: DIAMONDS,
  petId: 'oniu',
  once: true,
});

export const ONIU_PET: PetDefinition = {
  name: 'ออนิว',
  role: 'carryBuff',
  gold: 0,
  traces: 0,
  kinds: [],
  speed: 3.2,
  range: 1.5,
  cooldown: 2000,
  paymentOnly: true,
  oneLevel: true,
  maxLevel: 1,
  carryWeight: 50_000,
  ownerSpeedPercent: 0.05,
  artId: 'companionPickup',
};

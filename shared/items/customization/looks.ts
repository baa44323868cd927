/*
 * Defines the colors and parts of a character's look and handles looks that arrive as unknown
 * data. One function only answers whether a look is acceptable as it stands; the other always
 * returns a complete look, replacing bad parts. Both use the same lists and the same color test,
 * so a part added to the look must be added to both.
 */
import { validRigHair } from '../../town/rig-appearance.ts';

export const COLORS = Object.freeze({
  charcoal: '#414853',
  olive: '#73835b',
  sand: '#c7ac7c',
  rust: '#b65a47',
  teal: '#448e92',
  blue: '#557fae',
  violet: '#8a69ad',
  cream: '#e3d8ba',
  black: '#272631',
});

export const SKINS: readonly string[] = Object.freeze(['#e5b18a', '#c78c62', '#ad704a', '#875337']);

export interface Look {
  rigHairId?: string;
  gender: 'male' | 'female';
  hair: 'short' | 'long' | 'natural';
  hairColor: string;
  skin: string;
  shirt: string;
  pants: string;
}

export const DEFAULT_LOOK = Object.freeze<Look>({
  gender: 'male',
  hair: 'short',
  hairColor: COLORS.charcoal,
  skin: '#c78c62',
  shirt: COLORS.cream,
  pants: COLORS.charcoal,
});

/**
 * Typed as unknown so that includes() accepts values that have not been checked yet.
 */
const GENDERS: readonly unknown[] = ['male', 'female'];
const HAIR: readonly unknown[] = ['short', 'long', 'natural'];
const LOOK_COLORS = ['hairColor', 'skin', 'shirt', 'pants'] as const;

export const isColor = (value: unknown): value is string => typeof value === 'string' && /^#[\da-f]{6}$/i.test(value);

type SubmittedLook = Partial<Record<keyof Look, unknown>>;

/** Whether a look that a page sent may be saved. */
export function validLook(value: unknown): boolean {
  if (typeof value !== 'object' || value === null) return false;
  const look = value as SubmittedLook;
  // Rig hair is optional, so null and undefined pass; any other value must suit the gender sent
  // with it.
  if (look.rigHairId != null && !validRigHair(look.gender, look.rigHairId)) return false;
  return GENDERS.includes(look.gender) && HAIR.includes(look.hair) && LOOK_COLORS.every((part) => isColor(look[part]));
}

/** Completes a look; invalid parts are replaced by the default. */
export function normalizeLook(value?: SubmittedLook | null): Look {
  const { rigHairId, gender, hair, ...colors } = value ?? {};
  const color = (part: (typeof LOOK_COLORS)[number]): string => {
    const sent = colors[part];
    return isColor(sent) ? sent : DEFAULT_LOOK[part];
  };
  // Rig hair has no default. If it doesn't suit the gender as sent, the key is left out altogether
  // instead of being set to undefined.
  return {
    ...(validRigHair(gender, rigHairId) && { rigHairId: rigHairId as string }),
    gender: GENDERS.includes(gender) ? (gender as Look['gender']) : DEFAULT_LOOK.gender,
    hair: HAIR.includes(hair) ? (hair as Look['hair']) : DEFAULT_LOOK.hair,
    hairColor: color('hairColor'),
    skin: color('skin'),
    shirt: color('shirt'),
    pants: color('pants'),
  };
}

export { RIG_HAIR_STYLES, validRigHair } from '../../../shared/town/rig-appearance.ts';

/** Hair colours that the tools offer. */
export const HAIR_COLOURS: readonly (readonly [label: string, colour: string])[] = [
  ['ดำ', '#24242a'],
  ['น้ำตาล', '#713a24'],
  ['ทอง', '#e4bd62'],
  ['เงิน', '#bfc4cd'],
  ['แดง', '#a53735'],
  ['ฟ้า', '#398ad6'],
  ['ม่วง', '#8556b5'],
  ['ชมพู', '#bf568d'],
];

/** The hair colour of those who haven't chosen one. */
export const NATURAL_HAIR = { male: '#713a24', female: '#24242a' } as const;

export const validHairColour = (value: unknown): value is string =>
  typeof value === 'string' && /^#[0-9a-f]{6}$/i.test(value);

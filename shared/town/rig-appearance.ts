import { own } from '../kit/own.ts';

type HairStyle = readonly [id: string, label: string];

/** Hairstyles that the character rig can draw; new characters have the first of each list. */
export const RIG_HAIR_STYLES: Readonly<Record<'male' | 'female', readonly HairStyle[]>> = {
  male: [
    ['crop', 'รองทรงสั้น'],
    ['part', 'แสกข้าง'],
    ['spike', 'ตั้งสั้น'],
    ['wave', 'หยักศก'],
    ['undercut', 'อันเดอร์คัต'],
  ],
  female: [
    ['bob', 'บ๊อบหน้าม้า'],
    ['long', 'ตรงประบ่า'],
    ['ponytail', 'หางม้า'],
    ['bun', 'มวยผม'],
    ['pixie', 'พิกซี'],
  ],
};

export const validRigHair = (gender: unknown, id: unknown): boolean =>
  own(RIG_HAIR_STYLES, gender)?.some(([style]) => style === id) ?? false;

/*
 * Builds the infected animals and the slimes by art id when the module loads. The dog and the rat
 * each spell out a whole look with no shared base, so a change to one leaves the other alone. Both
 * slimes come from one builder, and only boss-sewer passes a `core`, which adds the glow and the
 * pipes.
 */
import { glow } from '../kit/color.ts';
import { light, of } from '../kit/palette.ts';
import type { Beast } from './beast.ts';
import { fourLegs, patches } from './four-legs.ts';
import { ribs } from './gear.ts';
import { slime } from './slime.ts';

/**
 * Shared by zombie-dog and zombie-slime, so a new colour shows in both.
 */
const STARE = glow(0xf3f0a8);

/** Infected animals, and slime from the sewers. */
export const WILD_BEASTS: Record<string, Beast> = {
  'zombie-dog': fourLegs({
    coat: of.sand,
    pale: of.bruised,
    mark: of.brick,
    marks: patches,
    eyes: STARE,
    long: 25,
    high: 30,
    chest: 8,
    loin: 4.6,
    leg: 2.3,
    neck: 5,
    head: 6.8,
    muzzle: 6.4,
    ears: 'prick',
    tail: 'sabre',
    wears: [ribs],
  }),
  'zombie-rat': fourLegs({
    coat: of.iron,
    pale: of.feverish,
    mark: of.feverish,
    eyes: light.coral,
    long: 20,
    high: 18,
    chest: 6.8,
    loin: 9,
    leg: 1.7,
    neck: 0.6,
    head: 6.2,
    muzzle: 6,
    ears: 'round',
    tail: 'whip',
  }),
  'zombie-slime': slime({ coat: of.leaf, deep: of.moss, bubbles: light.jade, eyes: STARE, thick: 17, high: 88 }),
  'boss-sewer': slime({
    coat: of.teal,
    deep: of.moss,
    bubbles: light.violet,
    eyes: glow(0xff9a5c),
    thick: 20,
    high: 94,
    core: light.violet,
  }),
};

/*
 * Builds the beast for each pet's art id, once, when the module loads. Most entries spread a base
 * look, `dog` or `cat`, and then name the fields that differ; as later fields win, an override has
 * to stand after the spread. The look then goes to the four-legged builder, or to the sitting one
 * for two of the cats. The monitor, the raven and the robot dog have builders of their own and use
 * neither base.
 */
import { glow } from '../kit/color.ts';
import { light, of } from '../kit/palette.ts';
import type { Beast } from './beast.ts';
import { fourLegs, patches, saddle, tabby, type FourLegs } from './four-legs.ts';
import { armour, cap, coat, collar, cross, rucksack, saddlebags } from './gear.ts';
import { lizard } from './lizard.ts';
import { raven } from './raven.ts';
import { robotDog } from './robot-dog.ts';
import { beckons, nurses, sittingCat } from './sitting-cat.ts';

/**
 * Reaches the entries that spread `dog`, the rat among them, since none of those names its own
 * `eyes`. The cats take theirs from `light`.
 */
const EYE = glow(0x161824);

/**
 * An edit here reaches the entries that don't override the field: a new `leg` changes dog,
 * bangkaew and medicDog, but not rat, armoredDog or corgi, which set their own.
 */
const dog: FourLegs = {
  coat: of.ochre,
  pale: of.bone,
  mark: of.wood,
  eyes: EYE,
  long: 15,
  high: 19,
  chest: 5.4,
  loin: 3.9,
  leg: 1.7,
  neck: 6,
  head: 5.2,
  muzzle: 3.2,
  ears: 'prick',
  tail: 'sabre',
};

/**
 * Overrides each field that `dog` sets, so editing a value there leaves the cats as they are. A
 * field newly added to `dog` would still come through the spread, and from here pass on to
 * luckyCat, packCat and whiteMedic.
 */
const cat: FourLegs = {
  ...dog,
  coat: of.orange,
  pale: of.bone,
  mark: of.rust,
  eyes: light.jade,
  long: 12,
  high: 12.4,
  chest: 3.7,
  loin: 3.5,
  leg: 1.35,
  neck: 3.4,
  head: 4.7,
  muzzle: 0.5,
  ears: 'cat',
  tail: 'hook',
};

/** Pets by their art id. */
export const PETS: Record<string, Beast> = {
  dog: fourLegs({ ...dog, marks: saddle, tail: 'curl', wears: [coat(of.orange, light.paper), collar(of.coral)] }),
  cat: fourLegs({ ...cat, marks: tabby }),
  bangkaew: fourLegs({
    ...dog,
    coat: of.paper,
    pale: of.paper,
    mark: of.umber,
    marks: patches,
    chest: 7,
    loin: 5.6,
    neck: 5,
    head: 4.9,
    muzzle: 2.6,
    tail: 'plume',
  }),
  medicDog: fourLegs({
    ...dog,
    coat: of.amber,
    pale: of.sand,
    mark: of.wood,
    ears: 'flop',
    wears: [coat(of.paper, light.coral), cross, collar(of.coral)],
  }),
  monitor: lizard(of.moss, of.khaki, of.lemon),
  luckyCat: sittingCat(
    { ...cat, coat: of.paper, pale: of.paper, mark: of.amber, marks: patches, wears: [collar(of.coral)] },
    beckons,
  ),
  raven: raven(of.coal, of.navy),
  rat: fourLegs({
    ...dog,
    coat: of.khaki,
    pale: of.rose,
    mark: of.rose,
    long: 11,
    high: 9.6,
    chest: 3.8,
    loin: 5,
    leg: 0.9,
    neck: 0.8,
    head: 4,
    muzzle: 1.6,
    snout: of.khaki,
    ears: 'round',
    tail: 'whip',
    wears: [coat(of.denim, of.amber, 0.5, 0.84)],
  }),
  armoredDog: fourLegs({
    ...dog,
    coat: of.umber,
    pale: of.wood,
    mark: of.coal,
    chest: 6.4,
    loin: 4.8,
    leg: 2.1,
    head: 5.6,
    wears: [armour(of.steel, of.amber)],
  }),
  corgi: fourLegs({
    ...dog,
    coat: of.orange,
    pale: of.paper,
    mark: of.orange,
    long: 17,
    high: 11.6,
    chest: 5.2,
    loin: 4.7,
    leg: 1.9,
    neck: 4.6,
    head: 5,
    muzzle: 2.8,
    ears: 'bat',
    tail: 'stub',
    wears: [saddlebags(of.jade, of.teal)],
  }),
  packCat: fourLegs({
    ...cat,
    coat: of.slate,
    pale: of.silver,
    mark: of.coal,
    eyes: light.warm,
    wears: [rucksack(of.coral, of.brick)],
  }),
  robotDog,
  whiteMedic: sittingCat(
    {
      ...cat,
      coat: of.paper,
      pale: of.paper,
      mark: of.silver,
      eyes: light.cool,
      wears: [coat(of.jade, of.paper), cross, cap(of.jade, light.paper)],
    },
    nurses,
  ),
};

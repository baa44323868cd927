/*
 * Puts together the ground marks of eight districts as tables from a name to a maker. Each table
 * mixes single marks, numbered sets made by several, and wrecks picked by only. At the end withAll
 * lays each table over what the districts have in common, and EAST_SHEETS files the result under
 * the district's name. A name therefore has to be unique only within its own table.
 */
import { of } from '../kit/palette.ts';
import { aground, hyacinth } from './afloat.ts';
import { borderFence } from './border.ts';
import { bedding } from './left-behind.ts';
import { leaves, oil, patch, powder, puddle, rubbish, several, slab, soil, stain, tufts } from './litter.ts';
import { canopy, low, stencil, suitcase, tarp } from './lying.ts';
import { crossed, garland, lyingSign, trefoil } from './painted.ts';
import { arrow, droppedBaskets, fallenStall, roadblock, skid, tinSheets } from './landmarks.ts';
import type { Marks } from './mark.ts';
import { grown, patterned, pavers, shallows } from './paving.ts';
import { NEGLECT } from './west.ts';
import { WRECKS } from './wrecks.ts';

/** Ground marks of the districts around the town. */

const YELLOW = 0xd2ad52;
const WHITE = 0xc9cbc4;
const RED = 0xb5483f;

/**
 * The makers are taken as they are, so districts that name the same wreck share one function. A
 * name that WRECKS lacks would leave undefined in the table.
 */
const only = (...names: (keyof typeof WRECKS)[]): Marks =>
  Object.fromEntries(names.map((name) => [name, WRECKS[name]!]));

/**
 * The lettering reads "slow down" and "Prawet". The 'y' turns the second along the other axis;
 * without it stencil uses its default. Exits likewise need one arrow for each axis.
 */
const ROAD: Marks = {
  ...only('taxi', 'tuktuk', 'burnt'),
  ...several('slabs', 4, grown([0x4a4d4b, 0x565955, 0x62655f], [0x4a4f3e, 0x525a45, 0x5a654b], 0.05)),
  ...several('scorch', 3, stain(130, 0x15161b, 120)),
  ...several('glass', 3, rubbish([0x8fb8c4, 0xb8d6da, 0x6d97a8], 14, 70)),
  ...several('verge', 4, patch(150, [0x4b4d3a, 0x545640, 0x5d6047], 120)),
  slow: stencil('ช้าลง', 60, WHITE, 130),
  prawet: stencil('ประเวศ', 60, WHITE, 130, 'y'),
  ...several('roadblock', 2, roadblock),
  ...several('skid', 3, skid),
  'exit-x': arrow('x', YELLOW),
  'exit-y': arrow('y', YELLOW),
};

/**
 * The lettering reads "emergency" and "hospital". The first shares its red with the cross, so a
 * change of RED reaches both, and the quarantine zone as well.
 */
const HOSPITAL: Marks = {
  ...only('ambulance'),
  ...several('ward', 3, slab([0x56696e, 0x607479, 0x6c8085], 0x46585d, 2)),
  ...several('damp', 4, patch(160, [0x46595f, 0x4e6268, 0x586c72], 120)),
  ...several('bandage', 4, rubbish([0xcfd6d2, 0xb9c4c2, 0xd8dcd6, 0xa06a66], 13, 84)),
  ...several('trail', 3, stain(70, 0x5a2026, 120)),
  cross: crossed(104, RED, 0xc5cdca),
  emergency: stencil('ฉุกเฉิน', 62, RED, 170),
  hospital: stencil('โรงพยาบาล', 52, WHITE, 120),
};

/**
 * mat-blue is also a name in the old market, with other colours; the two never meet, since each
 * district keeps its own table.
 */
const FLOWERS: Marks = {
  ...only('cart', 'pickup'),
  ...several('marigold', 4, leaves([0xc98a2e, 0xd9a33a, 0xb87028], 60, 100)),
  ...several('rose', 4, leaves([0xa85a70, 0xc07d90, 0x8f4660], 44, 90)),
  ...several('stalks', 4, leaves([0x4d6b3c, 0x5f7e46, 0x3f5833], 34, 86)),
  ...several('garland', 4, garland([0xc9963a, 0xb98230], 0xbdb9a8)),
  ...several('mat-green', 2, tarp(of.moss, of.olive, [0xd9a33a, 0xc07d90, 0xd6d2c4])),
  ...several('mat-blue', 2, tarp(of.denim, of.teal, [0xd9a33a, 0xc98a2e])),
};

/**
 * The lettering reads "no entry" and "quarantine zone". borderFence adds its own names, border-1-x
 * to bags-y, and comes last, so a mark given one of those names higher up would be replaced. Of
 * the tables here, only this one has the fence.
 */
const QUARANTINE: Marks = {
  ...only('ambulance', 'burnt'),
  ...several('scorched', 4, soil([0x43302b, 0x4f3932, 0x5c443b], 255, [0x2a2022, 0x7a6658])),
  ...several('ash', 4, patch(150, [0x2c2527, 0x352c2d, 0x3f3535], 140)),
  ...several('lime', 4, powder(130, [0x958a7c, 0xa89d8e, 0x857a6e])),
  biohazard: trefoil(132, 0xcf9a35),
  ...several('warned', 2, trefoil.small(70, 0xcf9a35)),
  keepout: stencil('ห้ามเข้า', 62, YELLOW, 165),
  zone: stencil('เขตกักกัน', 62, RED, 190),
  ...borderFence(of.silver),
};

/**
 * aground fixes its direction when it is called, so each direction needs an entry of its own. The
 * size of 80 for hyacinth keeps well within the 40 rows of leaves it prepares.
 */
const CANAL: Marks = {
  ...only('tuktuk', 'pickup', 'cart'),
  ...several('mossy', 4, grown([0x3f4a3e, 0x4a5647, 0x566352], [0x34502f, 0x416139, 0x507445], 0.5)),
  ...several('shallow', 4, shallows([0x57523c, 0x345c63, 0x9dbdb4])),
  ...several('hyacinth', 4, hyacinth(80)),
  ...several('silt', 4, patch(140, [0x4a4a38, 0x545440, 0x414231], 130)),
  ...several('palm-leaf', 3, leaves([0x7d7a45, 0x8f8550, 0x5f6b3d], 22, 70)),
  'aground-x': aground(of.wood, 'x'),
  'aground-y': aground(of.teal, 'y'),
};

/**
 * The painted words are the place name On Nut and "old market"; the fallen signs read "gold shop",
 * "rice", "silk" and "traditional coffee". The text is part of the picture, so a new name for a
 * key doesn't change it.
 */
const OLD_MARKET: Marks = {
  ...only('cart', 'tuktuk', 'taxi'),
  ...several('cement', 4, patterned([0x50472f, 0x6f6342, 0x7d704b], 0x2f5f56)),
  ...several('trodden', 4, patch(150, [0x4a4030, 0x55493a, 0x403729], 130)),
  ...several('mat-red', 2, tarp(of.brick, of.ochre, [0x66793f, 0xa8683f])),
  ...several('mat-blue', 2, tarp(of.denim, of.bone, [0x8b4638, 0x9c7f3d])),
  ...several('parasol', 2, canopy(of.ochre, of.bone)),
  ...several('cabbage', 4, leaves([0x66793f, 0x7f9150, 0x8b4638, 0x9c7f3d], 24, 76)),
  ...several('stall-red', 2, fallenStall(of.coral, of.paper)),
  ...several('stall-green', 2, fallenStall(of.jade, of.lemon)),
  ...several('stall-blue', 2, fallenStall(of.denim, of.sky)),
  place: stencil('อ่อนนุช', 54, WHITE, 130),
  'old-market': stencil('ตลาดเก่า', 48, WHITE, 130, 'y'),
  'sign-gold': lyingSign('ห้างทอง', of.brick, of.lemon),
  'sign-rice': lyingSign('ข้าวสาร', of.jade, of.paper),
  'sign-cloth': lyingSign('ผ้าไหม', of.navy, of.paper),
  'sign-tea': lyingSign('กาแฟโบราณ', of.umber, of.bone),
};

/**
 * The nine bays come from one list, in which the digit is both the end of the name and the painted
 * text: '3' gives bay-3 with a 3 on it. A tenth bay needs only another entry.
 */
const TERMINUS: Marks = {
  ...only('bus', 'taxi', 'pickup'),
  ...several('apron', 4, slab([0x464f5b, 0x4f5966, 0x5a6472], 0x3a424d, 1)),
  ...several('tar', 4, patch(150, [0x2c323b, 0x343b45, 0x262b33], 130)),
  ...several('oil', 3, oil(90)),
  ...several('ticket', 4, rubbish([0xc9c4a8, 0xb7b8b0, 0xb98a6c, 0x8fa7b8], 13, 84)),
  'case-1': suitcase(of.brick, of.sky),
  'case-2': suitcase(of.denim, of.amber, true),
  busway: stencil('รถประจำทาง', 58, YELLOW, 150),
  'lane-x': arrow('x', YELLOW),
  'lane-y': arrow('y', YELLOW),
  ...Object.fromEntries(
    ['1', '2', '3', '4', '5', '6', '7', '8', '9'].map((bay) => [`bay-${bay}`, stencil(bay, 60, YELLOW, 150)]),
  ),
};

/**
 * The lettering reads "Khlong Toei" and "safe". Sacks and pallets call low inside a function of
 * the seed and run its result at once, because here the function must return the mark itself and
 * not another maker.
 */
const WAREHOUSES: Marks = {
  ...only('pickup', 'burnt', 'tuktuk'),
  ...several('brick', 4, pavers([0x4a302b, 0x583a33, 0x66463c], 0x33241f)),
  ...several('wet', 4, patch(150, [0x2b2426, 0x352c2d, 0x40363a], 130)),
  ...several('rice', 4, leaves([0xc9c0a4, 0xb5ab8c, 0xd6cfb8], 70, 84)),
  ...several('sack', 2, (seed) =>
    low(40, 30, 12, (site) => {
      // A seed that ends in 1 gives two sacks, and any other seed gives one.
      for (const [x, y] of seed.endsWith('1')
        ? ([
            [10, 10],
            [28, 18],
          ] as const)
        : ([[18, 14]] as const))
        site.ball([x, y, 3], 9, of.bone, 4);
    })(),
  ),
  ...several('pallet', 2, (seed) =>
    low(34, 28, 8, (site) => {
      // The boards lie at 1, 8, 15 and 22; unless the seed ends in 1, the third is missing. They
      // start at height 2, on top of the bearers below.
      for (let i = 0; i < 4; i++) if (seed.endsWith('1') || i !== 2) site.box(1, 1 + i * 7, 2, 32, 5, 1.5, of.wood);
      for (const x of [2, 15, 28]) site.box(x, 1, 0, 4, 26, 2, of.umber);
    })(),
  ),
  ...several('bedding', 3, bedding),
  ...several('tin', 3, tinSheets),
  ...several('baskets', 2, droppedBaskets),
  place: stencil('คลองเตย', 46, WHITE, 130),
  refuge: stencil('ปลอดภัย »', 40, 0x7fb48c, 165),
};

/**
 * Later entries win, so a district can replace a shared mark by using its name, as with a pool or
 * weeds of its own. Putting marks first would turn that round.
 */
const withAll = (marks: Marks): Marks => ({
  ...NEGLECT,
  ...several('pool', 3, puddle(84)),
  ...several('weeds', 4, tufts([0x4f6b45, 0x6f7a45, 0x5d7a4a], 9, 70)),
  ...marks,
});

/** The marks of each district, which has a sheet of its own. */
export const EAST_SHEETS: Readonly<Record<string, Marks>> = Object.fromEntries(
  Object.entries({
    street: ROAD,
    hospital: HOSPITAL,
    market: FLOWERS,
    quarantine: QUARANTINE,
    suanluang: CANAL,
    onnut: OLD_MARKET,
    phrakhanong: TERMINUS,
    khlongtoei: WAREHOUSES,
  }).map(([district, marks]) => [district, withAll(marks)]),
);

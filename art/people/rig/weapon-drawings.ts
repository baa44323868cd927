/*
 * Holds the weapons as rows of letters, together with the points by which a figure holds and aims
 * them. `DRAWINGS` has the side views, one for each shape, and `END_ON` the views along the
 * barrel, sorted by direction and then by family. `upright` works out the points of weapons that
 * stand on end, while side views of guns and bows state theirs in full. In `rig-weapons.ts` the
 * letters become colours through a `Thread`, and the points are doubled to fit the page's frame,
 * so both must refer to the same grid.
 */
import type { Direction } from '../../../client/renderer/directions.ts';
import { run } from '../../kit/stitches.ts';

/**
 * Weapons as text, larger than in reality: upright with the tip at the top, guns and bows pointing to the right. One
 * letter is one pixel of the grid on which people are drawn.
 *
 * `a` `b` `c` are the dark, middle and light tone of the main material, `x` `y` `z` of the second, `p` `q` `r` of what the
 * hand holds. `w` is a ground edge, `k` a gap or a hole.
 */
export interface Drawing {
  /**
   * One string for each row of pixels, from top to bottom. The letters get their colours from the
   * weapon's three materials, so one drawing serves several weapons. A dot is an empty pixel, and
   * shorter parts are filled up with dots to keep the columns in line: `upright` takes the width
   * from the first row alone. Adding or removing a row above the hand moves everything below it,
   * so `grip`, `support` and a `tip` further down have to move by the same number of rows.
   */
  rows: readonly string[];
  /** Position of the hand, from the upper left corner. Weapons in `MEASURED_WEAPONS` have it in that table. */
  grip: readonly [x: number, y: number];
  /** The end that hits. For guns and bows it is level with the grip, so that they are held level. */
  tip: readonly [x: number, y: number];
  /** Position of the second hand, and of the part that is pulled to the shoulder. */
  support?: readonly [x: number, y: number];
  /**
   * Given only for the `rifle` and the `crossbow`, whose rear end is at the left edge of the grid.
   * The `rifle` has `[0, 6]`, which `weaponArt` doubles to `[0, 12]`. There the key is left out if
   * the drawing has none; a point with a zero in it still counts, since the test is on the array
   * and not on its numbers.
   */
  stock?: readonly [x: number, y: number];
}

/**
 * For weapons that point straight up: only the rows of the hands are needed, as the tip is always
 * the middle of the top edge. The `sword` is 11 wide with its hand at row 23, so it gets the grip
 * `[5.5, 23]` and the tip `[5.5, 0]`. `weaponArt` measures from one to the other and arrives at 23
 * * 2 = 46. The long weapons also name a row for the second hand, 9 below the first: 38 and 47 for
 * the `lance`.
 */
const upright = (rows: readonly string[], gripRow: number, support?: number): Drawing => {
  // Points are measured from the corner of the grid and not counted in pixels, so a half is the
  // centre of a pixel. A `club` 5 wide has its middle at 2.5, in the centre of the third column; a
  // `pole` 6 wide has it at 3, on the line between two columns. It is half the width of the grid,
  // wherever the shaft is drawn, so empty columns added on one side shift the hand and the tip.
  // The list needs at least one row, or reading its length throws.
  const middle = rows[0]!.length / 2;
  // Both hands and the tip share one `x`, which keeps the weapon's axis vertical. Without a second
  // hand the key `support` is absent rather than `undefined`, and `weaponArt` leaves it out in the
  // same way. The test is on the number itself, so a second hand has to be at a row greater than
  // 0.
  return { rows, grip: [middle, gripRow], tip: [middle, 0], ...(support && { support: [middle, support] }) };
};

// prettier-ignore
export const DRAWINGS = {
  club: upright([
    'ccccb', 'cwbba', ...run(13, 'cbbba'), 'zzyyx', 'cbbba', 'zzyyx', ...run(3, 'zyyyx', 'xzyyy'), 'cbbba', 'baaaa',
  ], 22),
  bat: upright([
    '...cbb...', '..ccbba..', 'wzcbbbayx', '..cbbba..', '..cbbbazw', 'wzcbbba..', '..cbbba..', '..cbbbazw', 'wzcbbba..',
    '..ccbba..', '..ccbbazw', 'wzccba...', ...run(5, '...cba...'), ...run(4, '...rqp...', '...rrp...'), '...rqp...',
    '...rqp...', '...rqp...', '..rrqpp..', '..rqqpp..',
  ], 24),
  baton: upright([
    '..cbb..', '.cwbba.', '.cwbba.', ...run(5, '..cba..'), '..zyx..', ...run(4, '..cba..'), '.zzyyx.',
    ...run(5, '..rqp..'), '.rrqpp.', '..qpp..',
  ], 18),
  tapedBaton: upright([
    '..cbb..', '.cwbba.', '.cwbba.', '.cwbba.', '..cba..', '..cba..', ...run(2, '.zzyyx.', '.zyyyx.'), '.yyyxx.', '..cba..',
    '..zyx..', ...run(6, '..rqp..'), '.rrqpp.', '..qpp..',
  ], 18),
  crowbar: upright([
    '..cccbb....www', '..cbbbbbbbbbww', '..cbbbbbbbba..', '..cbbaaabbbbb.', '..cba....abbww', '..cba......www', ...run(7, '..cba.........'),
    ...run(10, '..ryp.........'), '..cba.........', '.ccbaa........', '.cbbba........', '.wwwww........',
  ], 20),
  wreckingBar: upright([
    '..ccccbb....www', '..cbbbbbbbbbbww', '..cbbbbbbbbbb..', '..cbbbaaabbbbb.', '..cbba....abbww', '..cbba......www', '..cbba.........',
    '.zzyyxx........', '.zyyyyx........', '.xxxxxx........', ...run(6, '..cbba.........'), '.zzyyxx........', '.zyyyyx........',
    ...run(7, '..rqqp.........'), '..cbba.........', '..cbba.........', '.ccbbaa........', '.cbbbba........', '.wwwwww........',
  ], 21),
  chefKnife: upright([
    '..............w', '.............cw', '............cbw', '...........cbbw', '..........cbbbw', '.........cbbbw.', '........cbbbw..',
    '.......cbbbw...', '......cbbbw....', '....pcbbbw.....', '...rpqbbw......', '..rqp..w.......', '.rqp...........', '.qp............',
  ], 12),
  scalpel: upright([
    '..........w', '.........cw', '........cbw', '.......cbw.', '......cbw..', '.....zyx...', '....zyx....', '...zyx.....', '..zyx......',
    '.rqp.......', 'rqp........', 'qp.........',
  ], 10),
  fieldKnife: upright([
    '......w..', '.....cw..', '....cbw..', '...ccbw..', ...run(5, '..ccbbw..'), '...cbbw..', '..ccbbw..', '..ccbbw..', '...cbbw..',
    '..ccbbw..', 'zzzyyyyxx', '.zyyyyyx.', ...run(2, '...rqp...', '...ryp...'), '..rqqpp..', '..rqppp..',
  ], 18),
  toolKnife: upright([
    '...cccw..', '..ccbbbw.', '..cbbbbw.', '..cbkkbw.', '..cbkkbw.', ...run(6, '..cbbbbw.'), '..aaaaaa.', '.zzyyyyx.', '.zyyyyyx.',
    '.zykkkyx.', ...run(3, '.zyyyyyx.'), '.zykkkyx.', ...run(2, '.zyyyyyx.'), '.zyk.kyx.', '..zyyyx..',
  ], 17),
  strapCutter: upright([
    '...ccccb...', '.cccbbbbbb.', '.ccbbbbbbbb', '.cbbbbbbbbb', '.cbbbbw.abb', '.cbbbw...bw', '.cbbbw...w.', ...run(4, '.cbbbw.....'),
    '.zzyyxx....', '.zyyyyx....', ...run(3, '..rqqp.....', '..ryyp.....'), '.zzyyxx....',
  ], 15),
  sword: upright([
    '.....w.....', '....cwb....', ...run(15, '....cwba...'), '....cwba...', 'zz..zyyx.xx', 'zzzzywwyxxx', '.zzyywwyxx.',
    '....rqp....', '....ryp....', '....rqp....', '....ryp....', '...zzyxx...',
  ], 23),
  katana: upright([
    '....w..', '...cw..', '...cw..', ...run(12, '...cw..'), ...run(7, '..cbw..'), 'zzzyyx.', 'xzyyxx.',
    ...run(4, '..rqp..', '..zqx..'), '..rqp..',
  ], 27),
  mace: upright([
    '.....w.....', '....cbb....', '.w.ccbba.w.', '.bccbbbbab.', '..ccbbbba..', 'wbcbbkbbbbw', '..cbbbbaa..', '.bccbbbaab.',
    '.w.cbbaa.w.', '...zyyxx...', '....cba....', ...run(9, '....cba....'), '...zyyx....', ...run(4, '....rqp....', '....ryp....'),
    '...zyyx....',
  ], 24),
  hammer: upright([
    'wccccczycccccb.', 'wcbbbbzybbbbbaa', 'wcbbbbzybbbbbaa', 'wcbbbbzybbbbbaa', 'wcbbbbzybbbbbaa', 'wcbbbbzybbbbbaa',
    'wcbbbbzybbbbbaa', '.baaaayxaaaaaa.', '......rqp......', ...run(15, '......rqp......'), ...run(4, '......zyx......', '......yyx......'),
    '.....zyyxx.....',
  ], 26),
  axe: upright([
    '.....zyx.....', '.....zyxbbb..', 'w....zyxbbbbw', 'wcbbbzyxbbbbw', 'wcbbbzyxbbbbw', 'w....zyxbbbbw', '.....zyxbbbbw',
    '.....zyxabb..', '.....zyx.....', ...run(13, '.....zyx.....'), ...run(8, '.....rqp.....'), '....rrqpp....',
  ], 26),
  railCutter: upright([
    '...ccbbw...', '...ccbbbw..', '..cccbbbw..', ...run(8, '..ccbbbbbw.', '..ccbkbbw..'), '..ccbbbbbw.', '..ccbbbbw..',
    '.zzzyyyyxx.', '.zyyyyyyxx.', ...run(4, '....rqp....', '....ryp....'), '....rqp....', '...zzyxx...',
  ], 27),
  hook: upright([
    '.....ccbbb....', '...ccbbbbbbb..', '..ccbba.abbbb.', '..cbba....abb.', '..cba......bbw', '..cba......bbw', '..cba......bw.',
    '..cba.....ww..', '..cba.........', '..cba.........', '..cba.........', '..cba.........', '.zzyyx........', '.zyyxx........',
    '..rqp.........', '..rqp.........', '..rqp.........', '.zyyxx........',
  ], 15),
  sickle: upright([
    '.....wccc.....', '...wcccbbbb...', '..wccb...abb..', '.wccb......ab.', '.wcb........ab', '.wcb.........b', '.wcb..........',
    '.wccb.........', '..wcb.........', '...ccb........', '....zyx.......', '....rqp.......', '....rqp.......', '....rqp.......',
    '....rqp.......', '....rqp.......', '....zyx.......',
  ], 14),
  lampSpear: upright([
    '.....w.....', '....cw.....', '....cba....', '...ccbaa...', '...ccbaa...', '....cba....', '.kkkkkkkkk.', '.zwwwyyyyx.', 'zwwwwyyyyyx',
    'zwwwyyyyyyx', 'zwwyyyyyyxx', '.zyyyyyyxx.', '.kkkkkkkkk.', '....rqp....', ...run(48, '....rqp....'), '....zyx....', '....zyx....',
  ], 38, 47),
  lance: upright([
    '.....w.....', '.....w.....', ...run(4, '....cw.....'), ...run(4, '....cwa....'), ...run(4, '...ccwba...'), ...run(3, '...ccwbaa..'),
    '..cccwbaa..', '..zzyyyxx..', ...run(9, '....rqp....'), '...zyyxx...', '..zzyyxxx..', '.zzzyyyxxx.', 'zzzyyyyyxxx',
    ...run(28, '....rqp....'), '....zyx....', '...zzyxx...',
  ], 38, 47),
  pike: upright([
    '.....w.....', '.....w.....', ...run(6, '.....c.....'), '....cba....', '....cbabb..', '....cbbbbb.', '....cba.abb', '....cba..bb',
    '....cba..bw', '....zyx..w.', '....zyx....', ...run(56, '....rqp....'), '....zyx....', '....zyx....',
  ], 44, 53),
  pole: upright([
    '.zyyx.', ...run(6, '.zyyx.'), ...run(24, '.cbba.'), ...run(10, '.zqqx.'), ...run(18, '.cbba.'), ...run(7, '.zyyx.'),
  ], 36, 45),
  glaive: upright([
    '........cw.', '.......cbw.', '......cbbw.', '.....ccbbw.', '.....cbbbw.', '....ccbbw..', '....cbbbw..', '....cbbbw..',
    '...ccbbbw..', '...cbbbw...', '...cbbbw...', '...cbbbw...', '...cbbw....', '...cbbw....', '...ccbw....', '..zzyyxx...',
    '..xzyyx....', ...run(46, '...rqp.....'), '...zyx.....', '...zyx.....',
  ], 38, 47),
  halberd: upright([
    '.......c.......', '......cwb......', '......cwb......', '......cwb......', '......cwb..bb..', '......zyx.bbbw.',
    '..c...zyxbbbbbw', '.cccbbzyxbbbbbw', 'cccbbbzyxbbbbbw', 'cccbbbzyxbbbbbw', '.cccbbzyxbbbbbw', '..c...zyxbbbbbw',
    '......zyx.bbbw.', '......zyx..bb..', '......zyx......', ...run(46, '......rqp......'), '......zyx......', '......zyx......',
  ], 38, 47),
  knuckle: upright([
    '.w...w...w.', '.c...c...c.', 'ccb.ccb.ccb', 'ccb.ccb.ccb', 'cbbcbbbcbba', 'cbbbbbbbbaa', 'aaaaaaaaaaa', 'ya.......ay',
    'ya.......ay', 'yy.......yy',
  ], 9),
  servicePistol: {
    rows: [
      '.c..............c..', 'cwwwwwwwwwwwwwwwwwc', 'cbkbkbbbbbbbbbbbbkk', 'abbbbbbbbbbbbbbbbkk', '.zaaaaaaaaaaaaaaaa.',
      '.zyyx.a..kzzwwx....', '.zyyxaa..kzzwwx....', '.zyyx..............', '.zyyx..............', 'zyyyx..............',
      'zyyyx..............', 'xxxxx..............',
    ],
    grip: [3, 5.5],
    tip: [19, 5.5],
  },
  flareGun: {
    rows: [
      '......ccccccccc.', '..r..cwwwwwwwwwb', '.rqqqcbbbbbbbbkk', '.qqqqbbbbbbbbbkk', '.rqqqabbbbbbbbkk', '.rqqpaaaaaaaaaa.', '.rqqp.a.........',
      '.rqqpaa.........', '.rqqp...........', 'rqqqp...........', 'rqqqp...........', 'ppppp...........',
    ],
    grip: [3, 6.5],
    tip: [16, 6.5],
  },
  machinePistol: {
    rows: [
      'c.........c.', 'cwwwwwwwwwwc', 'cbkbkbkbbbkk', 'abbbbbbbbbkk', '.zaaaaaaaaa.', '.zyyx.a.....', '.zyyx.a.....', '.zyyxaa.....',
      '.zyyx.......', '.zyyx.......', '.kkkk.......', ...run(4, '..cba.......'), '..aaa.......',
    ],
    grip: [3, 5.5],
    tip: [12, 5.5],
  },
  sidearm: {
    rows: [
      'c..........c..', 'cwwwwwzyywwwwc', 'cbkbkbzyybbbbb', 'cbkbkbzyybbbkk', 'abbbbbzyybbbaa', '.raaaaaaaaa...', '.rqqp.a.......',
      '.rqqpaa.......', '.wwww.........', 'rqqpp.........', 'wwwww.........',
    ],
    grip: [3, 5],
    tip: [14, 2],
  },
  rifle: {
    rows: [
      '..............zyyyyyx...................', '...............a...a....................',
      'cc...........cccccccccccc............c..', 'zzzzz......cwwwwwwwwwwwwwwwwwwwwwwwwwwwc',
      'zyyyyyzzzzcbbbbbbbbbbbbbbbyyyyyyybbbbbbk', 'zyyyyyyyyyybbbbbkkkbbbbbbzyyyyyyyxaaaaa.',
      'zyyyyyyyyyyabbbbbbbbbbbbaxyyyyyyx.......', 'zyyyyyx...zyyxa.acbba...................',
      'xyyyx.....zyyx.aacbba...................', '.xxx.....zyyx....cbba...................',
      '.........zyyx.....cbba..................', '.........xxx......cbba..................',
      '..................aaaa..................',
    ],
    grip: [12, 6],
    tip: [40, 6],
    support: [28, 7],
    stock: [0, 6],
  },
  crossbow: {
    rows: [
      '.....................ccbb.....', '....................w..bbb....', '...................w....bba...', '..................w....cbba...',
      '.................w.....cbba...', '................w......cbba...', 'zzzzz..........wzzzzzzzcbbazx.',
      'zyyyyzzzzzzzzzzwwwwwwwwwwwwwww', 'zyyyyyyyyyyyyyyyyyyyyyycbbayx.', 'xyyyyxxxxxxxxxxwxxxxxxxcbba...',
      'xyyx.....zyx....w......cbba...', '.xx......zyx.....w.....cbba...', '........zyx.......w....cbba...',
      '........xx.........w....bba...', '....................w..bbb....', '.....................ccbb.....',
    ],
    grip: [10, 8.5],
    tip: [30, 8.5],
    support: [18, 9.5],
    stock: [0, 8],
  },
} satisfies Record<string, Drawing>;

/**
 * The names of the side views as a union, which grows with each new entry in `DRAWINGS`. That
 * works because `satisfies` checks the entries against `Drawing` but keeps their own keys; an
 * annotation as `Record<string, Drawing>` would turn this type into plain `string`, and misspelt
 * shapes would pass. It also keeps the narrow type of each entry, which is why `weaponArt` widens
 * to `Drawing` before it reads the optional points. The names in `END_ON` are families and don't
 * belong to this union.
 */
export type Shape = keyof typeof DRAWINGS;

/** Guns and bows seen along the barrel: aimed at the viewer, with a hole above the fists, and aimed away. */
// prettier-ignore
export const END_ON: Readonly<Partial<Record<Direction, Readonly<Record<string, Drawing>>>>> = {
  south: {
    pistol: {
      rows: ['...w...', '.ccccb.', 'ccwwbba', 'cwkkkba', 'cwkkkba', 'cbkkkaa', '.bbaaa.', '.zyyyx.', '.zyyyx.'],
      grip: [3.5, 10],
      tip: [3.5, 6],
    },
    rifle: {
      rows: [
        '....w....', '....c....', '..ccccb..', '.ccwwbba.', '.cwkkkba.', '.cwkkkba.', '.cbkkkaa.', '..bbaaa..', '.zzyyyxx.', '.zyyyyyx.',
        '.zyyyyyx.',
      ],
      grip: [4.5, 12],
      tip: [4.5, 7],
    },
    crossbow: {
      rows: [
        '...........w...........', '..cccb....cwb....cccb..', '.cbbbccccbcwbcccccbbbb.', 'cb...bbbbbzwxbbbbbb..bb', 'b........zzkxx........b',
        'w........zykyx........w', '.www.....zyyyx.....www.', '....wwwwwzyyyxwwwww....', '.........zyyyx.........',
      ],
      grip: [11.5, 10],
      tip: [11.5, 1],
    },
  },
  north: {
    pistol: upright(['..w..', ...run(4, '.cba.'), '.cka.', '.cba.', '.cba.', 'ccbaa', 'c.k.a', '.zyx.', '.zyx.'], 10),
    rifle: upright([
      '...w...', '...c...', ...run(4, '...b...'), '..cba..', ...run(6, '..zyx..'), '..cba..', ...run(3, '..cka..'), '.ccbaa.', '.cbbba.',
      ...run(4, '.zzyxx.'), '..xxx..',
    ], 17),
    crossbow: upright([
      '........w........', '.....ccbwbcc.....', '..cccbbzwxbbccc..', '.cbb...zwx...bbc.', 'cb.....zwx.....bc', 'w......zwx......w',
      '.ww....zwx....ww.', '...wwwwzkxwwww...', '.......zyx.......', '.......zyx.......', '.......zyx.......', '.......zyx.......', '......zzyxx......',
      '......zzyxx......',
    ], 12),
  },
};

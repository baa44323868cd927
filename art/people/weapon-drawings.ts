/*
 * Holds the shapes of held weapons as small text pictures, each with the points at which hands,
 * shoulder and target meet it. Upright weapons go through `upright`, which derives their points
 * from the grid's width and a row number; the guns and the crossbow lie on their side and spell
 * theirs out. Pictures and points share one coordinate system, so a row added above a grip, or a
 * column to its left, moves the weapon in the hand unless the numbers move along. The table is
 * built once, when the module loads, and its keys give the type of valid shape names.
 */
import { run } from '../kit/stitches.ts';

/**
 * Weapons as they are held, larger than life: upright with the tip at the top, guns and bows pointing to the right. One
 * letter is one pixel of the grid on which people are drawn.
 *
 * `a` `b` `c` are the dark, middle and light tone of the main material, `x` `y` `z` of the second, `p` `q` `r` of what the
 * hand holds. `w` is a ground edge, `k` a gap or a hole.
 */
export interface Drawing {
  /**
   * Rows run from top to bottom, and a letter's place in its row is its x. The rows of a picture
   * have to be equally long, as `upright` measures only the first one; the dots, which stand for
   * none of the tones, pad them out. Points use the same unit but count from edges, not cells: 5.5
   * is the middle of row 5, and the rifle's tip at x 40 is the right edge of its 40 columns.
   */
  rows: readonly string[];
  /** Where the hand closes, from the upper left corner; weapons that the page measures itself have it in their table. */
  grip: readonly [x: number, y: number];
  /** What hits: for guns and bows level with the grip, so that they are held level. */
  tip: readonly [x: number, y: number];
  /** Where the second hand holds, and what is pulled to the shoulder. */
  support?: readonly [x: number, y: number];
  /**
   * Set for the rifle and the crossbow only; `upright` never fills it in, and the pistol and the
   * sidearm have none, so code that reads it has to cope with its absence. Both values have x 0,
   * the left edge, because these weapons point to the right and that is their rear end. On the
   * rifle this is 12 pixels behind the grip at x 12, while the second hand holds 16 pixels ahead
   * of it, at x 28.
   */
  stock?: readonly [x: number, y: number];
}

/**
 * Puts grip, tip and second hand on one vertical line, so that the way from grip to tip runs
 * straight up the picture and its length equals `gripRow`. Both row numbers count from the top,
 * starting at 0, and refer to the finished list, after `run` has added its repeated rows. For the
 * spear, 11 columns wide, the values 38 and 47 give a grip of [5.5, 38], a tip of [5.5, 0] and a
 * support of [5.5, 47], which is 9 pixels further down the shaft.
 */
const upright = (rows: readonly string[], gripRow: number, support?: number): Drawing => {
  // An odd width gives the middle of a column and an even one the border between two: the 7
  // columns of the club yield 3.5, the 6 of the pole yield 3. It is the middle of the grid,
  // wherever the handle is drawn, so empty columns on one side shift it. The list needs at least
  // one row, since reading the length of a missing one throws.
  const middle = rows[0]!.length / 2;
  // Spreading undefined adds nothing, so a weapon for one hand has no `support` key at all, rather
  // than one with the value undefined. A support row of 0 would be dropped in the same way,
  // because 0 counts as false; the rows used here, 45 and 47, lie below the grip.
  return { rows, grip: [middle, gripRow], tip: [middle, 0], ...(support && { support: [middle, support] }) };
};

// prettier-ignore
export const DRAWINGS = {
  club: upright([
    '..cbb..', '.ccbba.', 'ccbbbaa', ...run(6, 'ccbbbaa'), ...run(3, '.cbbba.'), ...run(5, '..cba..'), '.zyyyx.',
    ...run(3, '..ryp..', '..rqp..'), '.zyyyx.', '..xxx..',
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
  crowbar: upright([
    '.....ccbb..', '...ccbbbbb.', '..ccbaaabbb', '..cba...abb', '..cba....bw', '..cba....w.', ...run(8, '..cba......'),
    ...run(9, '..ryp......'), '..cba......', '..cba......', '.ccbaa.....', '.wwbaa.....',
  ], 20),
  wreckingBar: upright([
    '......cccb...', '....ccbbbbb..', '...ccbbbbbbb.', '..ccbba..abbb', '..cbba....abw', '..cbba....aw.', '..cbba.......',
    '..zyyx.......', '..zyyx.......', ...run(5, '..cbba.......'), '..zyyx.......', ...run(9, '..rqqp.......'), '..zyyx.......',
    '..cbba.......', '.ccbbaa......', '.wcbbaa......', '.ww..aa......',
  ], 21),
  chefKnife: upright([
    '.............cw', '...........ccbw', '.........ccbbbw', '........ccbbbw.', '.......ccbbbw..', '......ccbbbw...', '.....ccbbbw....',
    '....ccbbbw.....', '....zcbbw......', '...zyxbw.......', '..rqpx.........', '.rqp...........', 'rqp............', 'qp.............',
  ], 12),
  scalpel: upright([
    '.........cw', '........cbw', '.......ccbw', '......ccbw.', '.....ccbw..', '.....zyw...', '....zyx....', '...zyx.....', '..zyx......',
    '.rqp.......', 'rqp........', 'qp.........',
  ], 10),
  dagger: upright([
    '...w...', '...cw..', '..cbw..', '..cbaw.', '..cbaw.', ...run(8, '.ccbaw.'), '.ccbaw.', '..cbaw.',
    'zzzyyxx', 'xzyyyxx', '..rqp..', '..ryp..', '..rqp..', '..ryp..', '..yyx..',
  ], 19),
  cleaver: upright([
    '..ccbbbw..', '..ccbbbbw.', '..ckkbbbw.', '..ckkbbbw.', ...run(6, '..ccbbbbw.'), '..cbbbbbw.', '..cbbbbw..',
    '..zyyx....', '..rqp.....', '..ryp.....', '..rqp.....', '..ryp.....', '..rqp.....', '..qpp.....',
  ], 16),
  sword: upright([
    '....w....', '...cwb...', ...run(15, '...cwba..'), '...cwba..', 'zzzzyyyxx', '.zyyyyxx.',
    '...rqp...', '...ryp...', '...rqp...', '...ryp...', '...zyx...',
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
    '....ccbbb....', '..cccbbbbbb..', '..cbba..abbb.', '..cba....abb.', '..cba.....bbw', '..cba.....bbw', '..cba.....bbw',
    '..cba....bbw.', '..cba..wbbw..', '..cba...ww...', '..cba........', '..cba........', '.zzyyx.......', '.zyyxx.......',
    '..rqp........', '..rqp........', '..rqp........', '.zyyxx.......',
  ], 15),
  sickle: upright([
    '.....wccc.....', '...wcccbbbb...', '..wccb...abb..', '.wccb......ab.', '.wcb........ab', '.wcb.........b', '.wcb..........',
    '.wccb.........', '..wcb.........', '...ccb........', '....zyx.......', '....rqp.......', '....rqp.......', '....rqp.......',
    '....rqp.......', '....rqp.......', '....zyx.......',
  ], 14),
  spear: upright([
    '.....w.....', '....cw.....', '....cba....', '...ccba....', '...ccbaa...', '..cccbaaa..', '..cccbaaa..', '..wccbaaa..',
    '...wcbaa...', '....cba....', '..zzzyxxx..', '..zzyyyxx..', '..z.zyx.x..', '....rqp....', ...run(48, '....rqp....'),
    '....zyx....', '....zyx....',
  ], 38, 47),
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
  pistol: {
    rows: [
      'c............c..', 'cwwwwwwwwwwwwwwc', 'cbkbkbbbbbbbbbbb', 'cbkbkbbbbbbbbbkk', 'abbbbbbbbbbbbbaa', '.zaaaaaaaaaaaa..',
      '.zyyyxa..a......', '.zyyyx.aa.......', '.zyyyx..........', 'zyyyxx..........', 'zyyyx...........', 'xxxxx...........',
    ],
    grip: [3, 5.5],
    tip: [16, 5.5],
  },
  sidearm: {
    rows: [
      'c..........c..', 'cwwwwwwwwwwwwc', 'cbkbkbbbbbbbbb', 'cbkbkbbbbbbbkk', 'abbbbbbbbbbbaa', '.zaaaaaaaaa...', '.zyyxa..a.....',
      '.zyyx.aa......', '.zyyx.........', 'zyyxx.........', 'zyyyx.........',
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
      '.................cccb....', '................c.cbbb...', '................c..bbba..', '...............c....bba..',
      '...............c....cbba.', '..............c.....cbba.', '.............c......cbba.', '............c.......cbba.', 'zzz........c........cbba.',
      'zyyyzzzzzzzzzzzzzzzzcbbax', 'zyyyyyyyyywwwwwwwwwwwwwww', 'zyyyyyyyyyyyyyyyyyyycbbax', 'xyyyyxxxxxxcxxxxxxxxcbba.', 'xyyx....zyx.c.......cbba.',
      '.xx.....zyx..c......cbba.', '.......zyx....c.....cbba.', '.......zyx.....c....bba..', '........x......c...bbba..', '................c.cbbb...',
      '................c.cbb....', '.................cccb....',
    ],
    grip: [9, 10.5],
    tip: [25, 10.5],
    support: [15, 12],
    stock: [0, 10],
  },
} satisfies Record<string, Drawing>;

/**
 * `satisfies` checks each drawing without widening the table to string keys, so this is a union of
 * the exact names, and a misspelt shape fails to compile. A new entry extends the union by itself;
 * renaming one breaks code that uses the old name. The entries keep their own types as well: the
 * pistol's has no `support`, so code that takes any shape should treat the entry as a `Drawing`
 * before it reads the optional points.
 */
export type Shape = keyof typeof DRAWINGS;

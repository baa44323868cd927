/*
 * Tries both catalog validators on good catalogs and damaged ones. Each row of a table names a
 * case, changes a freshly built catalog in one way and gives the expected message, or undefined if
 * the catalog must pass. The builders fill in all that the validators ask for, so a refusal comes
 * from the change alone.
 */
import { expect, test } from 'vitest';
import { FACTORY_STORY_NPCS } from '../../shared/story/factory-story-npcs.ts';
import { clip, frame } from './art.fixture.ts';
import { type StoryCatalog, type StorySkin, validateFactoryCatalog, validateStoryCatalog } from './story-art.ts';

/**
 * Four frames with a count of 4 are just enough for the chapter two validator, which refuses
 * fewer.
 */
const skin = (provider: string, name: string): StorySkin => ({
  provider,
  sourceReviewed: true,
  motionReviewed: true,
  source: frame(name),
  gesture: { south: clip(name, 4) },
  gestureFrameCount: 4,
});

const GIVERS = [
  'courier',
  'seamstress',
  'orderly',
  'survivor',
  'scout',
  'quartermaster',
  'archivist',
  'apprentice',
  'lantern',
];

const dojo = (): StoryCatalog => ({
  reviewed: true,
  provider: 'Mixed',
  skins: Object.fromEntries(
    GIVERS.map((id) => [`dojo-${id}-v1`, skin(id === 'survivor' ? 'OpenAI ImageGen' : 'PixelLab', id)]),
  ),
});
const factory = (): StoryCatalog => ({
  reviewed: true,
  provider: 'PixelLab',
  skins: Object.fromEntries(FACTORY_STORY_NPCS.map(({ id, skinId }) => [skinId, skin('PixelLab', id)])),
});

/**
 * The rules for attack frames depend on this flag, so the cases need one person of either kind.
 */
const outdoor = FACTORY_STORY_NPCS.find((npc) => npc.outdoor)!;
const indoor = FACTORY_STORY_NPCS.find((npc) => !npc.outdoor)!;

type Change = (catalog: StoryCatalog) => unknown;

// In the empty frame, bounds of 4, 0, 4, 9 put the right edge on the left one, so the width is 0.
test.each<[string, Change, string | undefined]>([
  ['all nine', () => {}, undefined],
  ['another maker', (art) => (art.provider = 'PixelLab'), 'ภาพผู้ให้ภารกิจไม่ครบ'],
  ['one missing', ({ skins }) => delete skins['dojo-scout-v1'], 'ภาพผู้ให้ภารกิจไม่ครบ'],
  [
    'the leader by the wrong hand',
    ({ skins }) => (skins['dojo-survivor-v1']!.provider = 'PixelLab'),
    'ภาพผู้ให้ภารกิจยังไม่พร้อม: dojo-survivor-v1',
  ],
  [
    'an empty frame',
    ({ skins }) => (skins['dojo-scout-v1']!.gesture!.south![3]!.bounds = [4, 0, 4, 9]),
    'ข้อมูลเฟรมผู้ให้ภารกิจไม่ครบ: dojo-scout-v1',
  ],
])('givers of chapter one: %s', (_, change, refused) => check(validateStoryCatalog, dojo(), change, refused));

// Half a blow has 3 frames and a matching count of 3, so it fails on the minimum of 4. The count
// in words is a string, which is no integer even if it reads as 4.
test.each<[string, Change, string | undefined]>([
  ['everybody', () => {}, undefined],
  [
    'a guard who fights',
    ({ skins }) => Object.assign(skins[outdoor.skinId]!, { storyAttack: clip('hit', 6), storyAttackFrameCount: 6 }),
    undefined,
  ],
  [
    'a guard with half a blow',
    ({ skins }) => Object.assign(skins[outdoor.skinId]!, { storyAttack: clip('hit', 3), storyAttackFrameCount: 3 }),
    `ท่า NPC บทที่ 2 ไม่พร้อม: ${outdoor.id}`,
  ],
  [
    'a host who fights',
    ({ skins }) => (skins[indoor.skinId]!.storyAttack = clip('hit', 1)),
    `ท่า NPC บทที่ 2 ไม่พร้อม: ${indoor.id}`,
  ],
  [
    'a count in words',
    ({ skins }) => Object.assign(skins[indoor.skinId]!, { gestureFrameCount: '4' }),
    `ท่า NPC บทที่ 2 ไม่พร้อม: ${indoor.id}`,
  ],
  [
    'two with one face',
    ({ skins }) => (skins[indoor.skinId]!.source = skins[outdoor.skinId]!.source),
    'ภาพ NPC บทที่ 2 ซ้ำตัวตน',
  ],
])('people of chapter two: %s', (_, change, refused) => check(validateFactoryCatalog, factory(), change, refused));

function check(
  validate: (catalog: StoryCatalog) => StoryCatalog,
  catalog: StoryCatalog,
  change: Change,
  refused?: string,
) {
  change(catalog);
  // A good catalog must come back as the very object that was passed in, not as a copy.
  if (refused) expect(() => validate(catalog)).toThrow(refused);
  else expect(validate(catalog)).toBe(catalog);
}

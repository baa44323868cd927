/*
 * Checks what the quest journal, the card's pins and the marks above characters work out from a
 * player's state, without touching the page. Most cases build a small player, pass it through
 * questBook() and compare the ids or texts that come out. The rest cover how stored pins are read,
 * which fields count as a quest change, and how often a mark is computed. Two tests rely on object
 * identity, because the code under test caches by the inventory array and by the snapshot object.
 */
import { expect, test, vi } from 'vitest';
import { LEVEL_XP } from '../../../shared/body/town.ts';
import { ALL_STORY_QUESTS, DOJO_QUESTS } from '../../../shared/story/dojo-quests.ts';
import type { QuestEntry, QuestProgress } from '../../../shared/types/quests.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import { acceptFrom } from './chapter-menus.ts';
import { questWorkSignature, SnapshotQuestIndicators } from './quest-indicators.ts';
import { questBook } from './quest-lists.ts';
import { pinsFrom } from './quest-pins.ts';
import { storyQuestDescription } from './story-description.ts';
import { dojoNames } from './story-phases.ts';

/**
 * Only the fields a case needs are filled in, and the cast hides the rest. `more` is spread last,
 * so it can replace the empty bag, equipment or skills.
 */
const player = (quest: QuestProgress, more: Partial<SelfState> = {}): SelfState =>
  ({ id: 'nara', quest, inventory: [], equipment: {}, skills: {}, ...more }) as SelfState;

// Each row holds a title, the quest progress, then the active and the completed ids. The order of
// ids is compared too: errands come first, then story episodes, then district journeys.
test.each([
  ['nothing accepted yet', {}, ['redira-light'], []],
  ['the yard accepted', { courage: { accepted: true } }, ['courage-before-gate', 'redira-light'], []],
  [
    'the yard done, the doctor not met',
    { courage: { completed: true } },
    ['courage-meet-medic', 'redira-light'],
    ['courage-before-gate'],
  ],
  [
    'the doctor met, a letter accepted, a district reached',
    {
      courage: { completed: true, medicMetAt: 5 },
      dojoStory: { 'dojo-story-01': { accepted: true } },
      expansionJourney: {
        latkrabang: { visitedAt: 5, kills: 0, bosses: 0 },
        bangkhen: { visitedAt: 5, kills: 10, bosses: 1, completedAt: 9 },
      },
    },
    ['redira-light', 'dojo-story-01', 'expansion-journey-latkrabang'],
    ['courage-meet-medic', 'courage-before-gate', 'expansion-journey-bangkhen'],
  ],
])('the journal with %s', (_, quest, active, completed) => {
  const ids = (list: QuestEntry[]): string[] => list.map(({ id }) => id);
  const book = questBook(player(quest), dojoNames());
  expect([ids(book.active), ids(book.completed)]).toEqual([active, completed]);
  // Both chapters together hold every episode in each row, however little the player has done.
  expect(book.chapters.flat()).toHaveLength(ALL_STORY_QUESTS.length);
  expect(book.completed.every(({ name }) => name)).toBe(true);
});

/**
 * The letter is finished at 5. The rows below set the other quest's time to 9 or 3: with 9 the
 * errand stays on offer, since 5 > 9 is false, while with 3 the story is newer and goes on with
 * its second episode.
 */
const LETTER = { dojoStory: { 'dojo-story-01': { completed: true, completedAt: 5 } } };
test.each([
  ['a newcomer', {}, 'courage-before-gate'],
  ['the doctor helped after the first letter', { completed: true, completedAt: 9, ...LETTER }, 'medic-safe-road'],
  ['the first letter delivered after that', { completed: true, completedAt: 3, ...LETTER }, 'dojo-story-02'],
])('%s is offered what comes next', (_, quest, offered) => {
  // The newcomer's row must stay without this entry, or the yard would no longer be what comes
  // next.
  const courage = Object.keys(quest).length ? { courage: { completed: true, medicMetAt: 1 } } : {};
  expect(questBook(player({ ...courage, ...quest }), dojoNames()).offered?.id).toBe(offered);
});

test('an episode that waits names its giver, and before that the level it takes', () => {
  const courage = { completed: true, medicMetAt: 1 };
  // Seven finished episodes leave the eighth, at index 7, as the one that waits.
  const dojoStory = Object.fromEntries(DOJO_QUESTS.slice(0, 7).map(({ id }) => [id, { completed: true }]));
  const waiting = (combat: number): string =>
    acceptFrom(questBook(player({ courage, dojoStory }, { skills: { combat } }), dojoNames()).offered!);
  const { minLevel, chapter } = DOJO_QUESTS[7]!;
  expect([chapter, waiting(0)]).toEqual([8, `ต้องมีระดับต่อสู้ ${minLevel} ก่อน`]);
  // The combat skill holds experience, not a level, so the level is turned into points through
  // LEVEL_XP.
  expect(waiting(LEVEL_XP[minLevel]!)).toContain('พี่ธนา');
});

test.each([
  [{ pinned: ['a', 'a', 7, 'b', 'c', 'd'], collapsed: true }, ['a', 'b', 'c'], { wide: true, narrow: true }],
  [{ pinned: 'a', collapsedMobile: false }, [], { wide: false, narrow: false }],
  [null, [], { wide: false, narrow: false }],
])('pins stored as %j', (stored, pinned, folded) => {
  // `byHand` isn't compared. In the first row the repeated 'a' and the number 7 are dropped, then
  // 'd' falls to the limit of three.
  expect(pinsFrom(stored)).toMatchObject({ tracking: true, pinned, folded });
});

test('only what decides about quests makes the journal work', () => {
  const unit = { id: 'u1', type: 'cloth' };
  const before = player({}, { inventory: [unit], hp: 50 });
  const signature = questWorkSignature(before);
  expect(questWorkSignature({ ...before, hp: 20, x: 9 })).toBe(signature);
  // Each change brings its own inventory array or leaves the bag alone. Changing a unit inside the
  // old array would go unnoticed, since the bag's text is cached per array.
  for (const change of [
    { inventory: [{ ...unit, locked: true }] },
    { inventory: [{ ...unit, boundTo: 'somebody' }] },
    { equipment: { weapon: 'u1' } },
    { skills: { fitness: 1 } },
  ])
    expect(questWorkSignature({ ...before, ...change } as SelfState)).not.toBe(signature);
});

test('a mark is worked out once a snapshot, also when there is none', () => {
  const compute = vi.fn((id: string) => (id === 'medic' ? 'ready' : undefined));
  const marks = new SnapshotQuestIndicators(compute);
  const state = { self: player({}) } as StateSnapshot;
  // Six lookups lead to two computations, one for each id. The undefined result of 'sign' counts
  // as known.
  for (let frame = 0; frame < 3; frame += 1)
    expect([marks.get('medic', state), marks.get('sign', state)]).toEqual(['ready', undefined]);
  expect(compute).toHaveBeenCalledTimes(2);
  // A copy with the same content is a new snapshot, so the marks are cleared and computed again.
  marks.get('medic', { ...state });
  expect(compute).toHaveBeenCalledTimes(3);
});

test('chapter one says exactly what counts, and chapter two leaves it to its story', () => {
  const [dojo, factory] = questBook(player({}), dojoNames()).chapters;
  // The first line is the introduction, followed by one line for each objective.
  for (const [i, episode] of dojo.entries())
    expect(storyQuestDescription(episode)).toHaveLength(1 + DOJO_QUESTS[i]!.objectives.length);
  expect(storyQuestDescription(dojo[0]!)[1]).toMatch(/4 ตัวในถนนร้าง.* 10% /);
  expect(storyQuestDescription(dojo[7]!)[0]).not.toBe(dojo[7]!.description);
  expect(storyQuestDescription(factory[0]!)).toEqual([factory[0]!.description]);
  const unknown = {
    id: 'dojo-story-99',
    description: 'ดำน้ำ',
    objectives: [{ kind: 'skill', skill: 'diving', total: 3 }],
  };
  expect(storyQuestDescription(unknown as unknown as QuestEntry)).toEqual(['ดำน้ำ']);
});

/*
 * Checks the quest lists, marks and dialogue that are built from a player's saved record. Small
 * records go in, and the results are cut down to ids, statuses and counts before they are
 * compared. The doctor's quests are tested with a table of cases, and the story with records in
 * which the first episodes are completed. Nothing is shared that a test changes, so the cases can
 * run in any order.
 */
import { describe, expect, test } from 'vitest';
import type { ItemUnit } from '../types/item.ts';
import type { QuestLists, QuestProgress, StoryProgress } from '../types/quests.ts';
import { dojoDialogue } from './dojo-dialogue.ts';
import {
  ALL_STORY_QUESTS,
  dojoChapterEntries,
  DOJO_GIVERS,
  DOJO_QUESTS,
  dojoPlayerQuests,
  dojoQuestLists,
} from './dojo-quests.ts';
import { MEDIC_FOLLOWUPS, medicQuestIndicator, npcQuestIndicator, questLists } from './quests.ts';

/**
 * The id follows from the type, so two units of one type need their own `id` in `extra` to be told
 * apart.
 */
const unit = (type: string, extra: Partial<ItemUnit> = {}): ItemUnit =>
  ({ id: `${type}-1`, type, ...extra }) as ItemUnit;

/**
 * Active entries shrink to id, status and the count of their first objective. Later objectives are
 * not compared, and of the completed ones only the number is kept.
 */
const shown = ({ active, available, completed }: QuestLists) => ({
  active: active.map(({ id, status, objectives }) => `${id} ${status} ${objectives[0]!.current}`),
  available: available.map(({ id }) => id),
  completed: completed.length,
});

describe('the doctor', () => {
  // Every follow-up completed, for the case in which the doctor has nothing left to offer and no
  // mark.
  const followups = Object.fromEntries(MEDIC_FOLLOWUPS.map(({ id }) => [id, { completed: true }]));

  // Saved counts are cut to whole numbers and capped: 2.9 kills show as 2, 7 as 3, and 99 on the
  // follow-up as 5. A locked supplies unit does not keep the first quest from being ready. The
  // completed `medic-market-aid` is not counted while `medic-safe-road` before it is still open,
  // so that row expects 1 completed.
  test.each<[QuestProgress, ItemUnit[], ReturnType<typeof shown>, string | undefined]>([
    [{}, [], { active: ['redira-light active 0'], available: [], completed: 0 }, 'active'],
    [{ kills: 2.9 }, [], { active: ['redira-light active 2'], available: [], completed: 0 }, 'active'],
    [
      { kills: 7 },
      [unit('supplies', { locked: true })],
      { active: ['redira-light ready 3'], available: [], completed: 0 },
      'ready',
    ],
    [{ completed: true }, [], { active: [], available: ['medic-safe-road'], completed: 1 }, 'available'],
    [
      {
        completed: true,
        followups: { 'medic-safe-road': { accepted: true, kills: 99 }, 'medic-market-aid': { completed: true } },
      },
      [],
      { active: ['medic-safe-road ready 5'], available: [], completed: 1 },
      'ready',
    ],
    [
      { completed: true, followups },
      [],
      { active: [], available: [], completed: 1 + MEDIC_FOLLOWUPS.length },
      undefined,
    ],
  ])('%o', (quest, inventory, lists, mark) => {
    // Both calls get the same input, so the list and the mark above the doctor have to agree in
    // every row.
    expect(shown(questLists(quest, inventory))).toEqual(lists);
    expect(medicQuestIndicator(quest, inventory)).toBe(mark);
  });
});

describe('the story', () => {
  const [first, all] = [DOJO_QUESTS.length, ALL_STORY_QUESTS.length];
  // Completes the first `count` episodes over both chapters. `record` is spread last, so it can
  // add a later episode or replace one of these.
  const upTo = (count: number, record: Record<string, StoryProgress> = {}): QuestProgress => ({
    dojoStory: {
      ...Object.fromEntries(ALL_STORY_QUESTS.slice(0, count).map(({ id }) => [id, { completed: true }])),
      ...record,
    },
  });

  test('goes from one open episode to the next, over both chapters', () => {
    expect(shown(dojoQuestLists())).toEqual({ active: [], available: ['dojo-story-01'], completed: 0 });
    // Episode 5 is marked as completed behind the gap at 3 and 4. It neither counts nor moves the
    // story on: 3 is offered and the total stays at 2.
    const skipped = dojoQuestLists(upTo(2, { 'dojo-story-05': { completed: true } }));
    expect(shown(skipped)).toEqual({ active: [], available: ['dojo-story-03'], completed: 2 });
    // Only a real `true` completes an episode; a truthy 1 from a damaged save does not.
    const untrue = dojoQuestLists({ dojoStory: { 'dojo-story-01': { completed: 1 as unknown as boolean } } });
    expect(untrue.completed).toEqual([]);
    expect(shown(dojoQuestLists(upTo(first))).available).toEqual(['factory-story-01']);
    expect(shown(dojoQuestLists(upTo(all)))).toEqual({ active: [], available: [], completed: all });
  });

  test('counts only what a player may hand over', () => {
    const inventory = [
      unit('cloth', { id: 'free' }),
      unit('cloth', { id: 'mine', boundTo: 'me' }),
      unit('cloth', { id: 'theirs', boundTo: 'them' }),
      unit('cloth', { id: 'kept', locked: true }),
      unit('cloth', { id: 'worn' }),
    ];
    // Of five pieces of cloth two count: the free one and the one bound to this player. The others
    // are bound to somebody else, locked, or worn as armor.
    const player = { id: 'me', quest: upTo(1), inventory, equipment: { armor: 'worn' } };
    expect(dojoPlayerQuests(player).available[0]!.objectives[0]).toMatchObject({ current: 2, done: true });
  });

  test('waits for the level, and counts training from acceptance', () => {
    const episode = 'dojo-story-08';
    // Training is measured from 10.1, the fitness on acceptance. At 14.1 the gain is 4 and
    // objective 0 is still open; at 15.1 it is 5 and only the report is left. At level 2 the
    // episode stays active even then, and turns ready at level 3.
    const quest = upTo(7, { [episode]: { accepted: true, skillStart: { fitness: 10.1 } } });
    const status = (fitness: number, level: number) => {
      const { status, next } = dojoQuestLists(quest, [], { fitness }, level).active[0]!;
      return `${status} ${next!.id}`;
    };
    expect(status(14.1, 3)).toBe('active 0');
    expect(status(15.1, 2)).toBe('active report');
    expect(status(15.1, 3)).toBe('ready report');
    // Without acceptance there is no starting value, so even a fitness of 99 counts as 0.
    expect(dojoQuestLists(upTo(7), [], { fitness: 99 }).available[0]!.objectives[0]!.current).toBe(0);
  });

  test('shows the episodes to come as they will be', () => {
    // The second argument gives item types their display names, which is why the label below reads
    // ผ้าเก่า instead of `cloth`.
    const entries = dojoChapterEntries({ id: 'me', quest: upTo(1) }, { cloth: 'ผ้าเก่า' });
    expect(entries.map(({ status }) => status).slice(0, 3)).toEqual(['completed', 'available', 'locked']);
    expect(entries).toHaveLength(first);
    expect(entries[4]!.objectives[0]).toMatchObject({ label: 'ส่ง ผ้าเก่า 2 ชิ้น · ใช้วัสดุเมื่อส่งเควส', current: 0 });
    expect(dojoChapterEntries({ id: 'me' }, {}, 2)).toHaveLength(all - first);
  });

  test('marks the one who holds it', () => {
    // With no record at all the doctor's own quest is already active. The finished first episode
    // in the next case has to win over that mark.
    expect(npcQuestIndicator('medic')).toBe('active');
    expect(
      npcQuestIndicator('medic', { ...upTo(0, { 'dojo-story-01': { accepted: true, progress: { 0: 4 } } }) }),
    ).toBe('ready');
    expect(npcQuestIndicator('dojo-courier', upTo(1))).toBe('available');
    expect(npcQuestIndicator('courage-uncle')).toBe('available');
    expect(npcQuestIndicator('courage-uncle', { courage: { completed: true } })).toBeUndefined();
    // Plain objects inherit a `constructor`, so a lookup that is not limited to own keys would
    // take this id for a giver.
    expect(npcQuestIndicator('constructor')).toBeUndefined();
  });

  test('has a giver, a place and five lines for every episode', () => {
    for (const { id, giver, objectives } of ALL_STORY_QUESTS) {
      for (const phase of ['before', 'accepted', 'progress', 'ready', 'completed']) {
        // The second argument of `expect` names the episode and phase when a line is missing. The
        // check for "undefined" catches a name or place that was not filled in.
        expect(dojoDialogue(id, phase), `${id} ${phase}`).toMatch(/\S/);
        expect(dojoDialogue(id, phase)).not.toContain('undefined');
      }
      const people = [giver, ...objectives.flatMap((work) => (work.kind === 'visit' ? [work.target] : []))];
      // Comparing the filtered list with an empty one makes a failure print the people without an
      // entry.
      expect(people.filter((person) => !DOJO_GIVERS[person])).toEqual([]);
    }
    expect(dojoDialogue('factory-story-01', 'accepted')).toBe(
      'ตกลง เราจะเริ่มงาน วิทยุที่ไม่ยอมเงียบ ด้วยกัน ไปคุยกับหมอนิดแล้วกลับมารายงาน ฉันจะรอที่จุดนี้ อย่าลืมเตรียมทางกลับ',
    );
    expect(dojoDialogue('factory-story-02', 'completed')).toContain('ขั้นต่อไปคือ รักษาทางกลับ ไปพบ ครูเคน เพื่อรับหน้าที่ต่อ');
    // An unknown phase and an inherited name both give an empty string instead of an error.
    expect([dojoDialogue('dojo-story-07', 'handoff'), dojoDialogue('toString', 'before')]).toEqual(['', '']);
  });
});

/*
 * Checks how saved progress of the yard's two quests reads as a status, a count and a next step,
 * including counts that are damaged or too high.
 */
import { expect, test } from 'vitest';
import type { CourageProgress, QuestProgress } from '../types/quests.ts';
import { courageMedicQuestView, courageQuestView } from './courage-yard.ts';

// Hits are cut to whole numbers and kept between 0 and 10: 3.9 reads as 3, -4 and text as 0, 15 as
// 10. Ten hits without acceptance stay 'available', and a completed quest shows 10 even with no
// hits saved.
test.each<[CourageProgress | undefined, string, number, string | undefined]>([
  [undefined, 'available', 0, 'punch'],
  [{ hits: 10 }, 'available', 10, 'uncle'],
  [{ accepted: true, hits: 3.9 }, 'active', 3, 'punch'],
  [{ accepted: true, hits: -4 }, 'active', 0, 'punch'],
  [{ accepted: true, hits: 'many' as unknown as number }, 'active', 0, 'punch'],
  [{ accepted: true, hits: 15 }, 'ready', 10, 'uncle'],
  [{ completed: true }, 'completed', 10, undefined],
])('%o reads as %s with %i hits', (courage, status, hits, next) => {
  const view = courageQuestView({ courage });
  expect([view.status, view.hits, view.next?.id]).toEqual([status, hits, next]);
});

test('the uncle sends on to the doctor whoever has not met her', () => {
  const status = (quest: QuestProgress) => {
    const view = courageMedicQuestView(quest);
    return view && [view.status, view.completedAt, view.stepsDone];
  };
  const courage = { completed: true };
  expect(status({ courage: { accepted: true, hits: 10 } })).toBeUndefined();
  expect(status({ courage })).toEqual(['active', undefined, 0]);
  expect(status({ courage: { ...courage, medicMetAt: 5 } })).toEqual(['completed', 5, 1]);
  // Having finished the doctor's own quest counts as having met her, and its time stands in for
  // the missing one.
  expect(status({ courage, completed: true, completedAt: 9 })).toEqual(['completed', 9, 1]);
});

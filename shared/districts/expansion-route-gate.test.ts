/*
 * Walks one quest record through the stages of the road gate, with events that come too early or
 * too late in between. It also checks that an event without effect returns the very same object,
 * which callers can use to detect a change.
 */
import { expect, test } from 'vitest';
import type { QuestProgress } from '../types/quests.ts';
import { advanceRouteGate, canEnterExpansion, routeGateState } from './expansion-route-gate.ts';

test('the road opens step by step, and stays open', () => {
  let quest: QuestProgress = { kills: 1 };
  // Carries the record on from call to call, so the order of the steps below matters.
  const step = (event: string, level = 10) => {
    const next = advanceRouteGate(quest, level, event);
    const changed = next !== quest;
    quest = next;
    return [changed, routeGateState(quest, level)];
  };
  expect(routeGateState(null, null)).toBe('level-locked');
  expect(step('inspect', 9)).toEqual([false, 'level-locked']);
  expect(step('port-zombie-defeated')).toEqual([false, 'blocked']);
  expect(step('constructor')).toEqual([false, 'blocked']);
  expect(step('talk-guard')).toEqual([true, 'clear-threats']);
  // Four kills leave the count one short of the five required, so inspecting or repairing must
  // still change nothing.
  for (let i = 0; i < 4; i++) step('port-zombie-defeated');
  expect(step('inspect')).toEqual([false, 'clear-threats']);
  expect(step('repair-crane')).toEqual([false, 'clear-threats']);
  expect(step('port-zombie-defeated')).toEqual([true, 'repair-crane']);
  expect(step('port-zombie-defeated')).toEqual([false, 'repair-crane']);
  expect(step('repair-crane')).toEqual([true, 'open']);
  expect(quest.kills).toBe(1);
  // An opened road stays open at level 3, but entering it still takes level 10.
  expect([routeGateState(quest, 3), canEnterExpansion(quest, 3), canEnterExpansion(quest, 10)]).toEqual([
    'open',
    false,
    true,
  ]);
});

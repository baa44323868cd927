/*
 * Tests what quest characters say and how they say it: the timing of typed words, the voice blips,
 * and the lines for each state of a quest or story. The speech tests run on fake timers and a
 * hand-made audio context. The story tests build players with traveller, which gives just the
 * fields that the talk needs. The globals and the clock are put back after each test, so no test
 * leaks into the next.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { dojoDialogue } from '../../../shared/story/dojo-dialogue.ts';
import { ALL_STORY_QUESTS } from '../../../shared/story/dojo-quests.ts';
import { dojoStoryNpc } from '../../../shared/story/dojo-story-npcs.ts';
import { MEDIC_FOLLOWUPS } from '../../../shared/story/quests.ts';
import type { QuestProgress, StoryProgress } from '../../../shared/types/quests.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import { courageLines } from './courage-quest.ts';
import { linesForTheUnclesPupil, medicLines } from '../common/talk/medic-lines.ts';
import { whatIsNext } from './medic-quest.ts';
import { medicVoice, type VoiceMixer } from '../../audio/medic-voice.ts';
import { speak } from '../common/talk/speech.ts';
import { storyTalk } from './story-phases.ts';

// The fake clock also drives Date.now, so the times measured below are exact.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test('words come letter by letter, with a breath at spaces and stops, and every third letter sounds', () => {
  const shown: [at: number, words: string][] = [];
  const sounds: number[] = [];
  const start = Date.now();
  const end = vi.fn();
  speak({
    words: 'นี่! abc d',
    pace: { first: 120, stop: 240, space: 85, letter: 42 },
    // Nobody interrupts here, so the words run to their end and end gets true.
    heard: () => true,
    show: (words) => shown.push([Date.now() - start, words]),
    sound: (letter) => sounds.push(letter),
    end,
  });
  vi.runAllTimers();
  // Each pause depends on the letter just shown: 120 before the first, 42 after it (162), 240
  // after the stop (402) and 85 after the space (487). The first Thai syllable counts as one
  // letter, marks included.
  expect(shown.slice(0, 4)).toEqual([
    [120, 'นี่'],
    [162, 'นี่!'],
    [402, 'นี่! '],
    [487, 'นี่! a'],
  ]);
  // The seventh letter is a space: nobody speaks that.
  expect(sounds).toEqual([0, 3]);
  expect(shown.at(-1)![1]).toBe('นี่! abc d');
  expect(end).toHaveBeenCalledExactlyOnceWith(true);
});

test('a line that nobody sees any more ends in the middle', () => {
  let heard = true;
  // The listener is gone as soon as the first letter shows, so b must not appear and end must get
  // false.
  const show = vi.fn(() => (heard = false));
  const end = vi.fn();
  const pace = { first: 0, stop: 0, space: 0, letter: 0 };
  speak({ words: 'abc', pace, heard: () => heard, show, sound: () => {}, end });
  vi.runAllTimers();
  expect(show).toHaveBeenCalledExactlyOnceWith('a');
  expect(end).toHaveBeenCalledExactlyOnceWith(false);
});

test('blips never overlap: one that comes too soon is dropped, and silence costs nothing', () => {
  const tones: { stop: ReturnType<typeof vi.fn> }[] = [];
  const node = () => {
    const made: Record<string, unknown> = { stop: vi.fn(), start: vi.fn(), disconnect: vi.fn() };
    for (const part of ['frequency', 'gain', 'Q'])
      made[part] = { setValueAtTime() {}, exponentialRampToValueAtTime() {}, linearRampToValueAtTime() {} };
    // As in Web Audio, connect returns its destination, so that calls can be chained.
    made.connect = (next: unknown) => next;
    return made;
  };
  const ctx = {
    currentTime: 1,
    // push returns the new length, so the index less one is the oscillator just made. The length
    // of tones is therefore the number of blips that sounded.
    createOscillator: () => tones[tones.push(node() as never) - 1],
    createBiquadFilter: node,
    createGain: node,
  };
  const settings = { sfx: 1, master: 1 };
  const mixer = { ready: true, settings, ctx, buses: { sfx: node() } } as unknown as VoiceMixer;
  vi.stubGlobal('document', { hidden: false });
  medicVoice(mixer, 1);
  // A blip 0.1 seconds after the first is dropped; the one at 1.2, 0.2 seconds after it, sounds.
  ctx.currentTime = 1.1;
  medicVoice(mixer, 4);
  expect(tones).toHaveLength(1);
  ctx.currentTime = 1.2;
  medicVoice(mixer, 7);
  expect(tones).toHaveLength(2);
  // With the master volume at zero not even an oscillator is made, though the last blip is long
  // over.
  settings.master = 0;
  ctx.currentTime = 2;
  medicVoice(mixer, 10);
  expect(tones).toHaveLength(2);
  // A missing mixer must not throw.
  medicVoice(undefined, 1);
});

test('the uncle and the doctor have something to say to every state of their quests', () => {
  const counts = (['available', 'active', 'ready', 'completed'] as const).map(
    (status) => courageLines({ status, hits: 4 }).length,
  );
  expect(counts).toEqual([6, 3, 4, 3]);
  expect(courageLines({ status: 'active', hits: 4 })[0]).toContain('4 จาก 10');

  const main = { id: 'redira-light', status: 'active', objectives: [{ id: 'supplies', location: 'ลังหลังตึก' }] };
  expect(medicLines(main)[2]).toContain('ลังหลังตึก');
  // For someone who finished the courage quest, one line goes ahead of the doctor's usual ones.
  // Once her main quest is completed there is no such greeting.
  const pupil = { quest: { courage: { completed: true } } } as SelfState;
  const known = linesForTheUnclesPupil(pupil, main)!;
  expect(known.slice(1)).toEqual(medicLines(main));
  expect(linesForTheUnclesPupil(pupil, { ...main, completed: true })).toBeUndefined();
});

/** A player who has finished so many episodes and, if they accepted, works on the next. */
function traveller(finished: number, accepted = false, revision = 1): SelfState {
  const record = (i: number): [string, StoryProgress] => [
    ALL_STORY_QUESTS[i]!.id,
    { accepted: true, completed: i < finished, rewardVersion: 2 },
  ];
  // Episodes before the finished count are completed, and accepting adds one more that is not. So
  // traveller(2, true) holds three records, the third still open.
  const dojoStory = Object.fromEntries(Array.from({ length: finished + Number(accepted) }, (_, i) => record(i)));
  const quest: QuestProgress = { dojoStory };
  return { id: 'nara', quest, inventory: [], equipment: {}, skills: {}, interaction: { revision } } as never;
}

// The order of these calls matters: each player is a new object, so the talk itself must remember
// the visit by its revision. Revision 1 stays accepted when asked again, and revision 2 moves on
// to progress.
test('whoever has just accepted is spoken to as such until they come back another time', () => {
  const phases = [
    traveller(0),
    traveller(0, true),
    traveller(0, true),
    traveller(0, true, 2),
    traveller(0, true, 2),
  ].map((player) => storyTalk(player, 'medic').phase);
  expect(phases).toEqual(['before', 'accepted', 'accepted', 'progress', 'progress']);
});

test('whoever is asked or visited for the episode in hand speaks of that first', () => {
  // With i episodes finished, the one at index i is next, so its giver must offer it. The first
  // has no episode before it and so no thanks.
  for (const [i, { id, giver, objectives }] of ALL_STORY_QUESTS.entries()) {
    const { lines } = storyTalk(traveller(i), giver);
    // Only the thanks for the episode just before lead here; older ones send the player elsewhere.
    const thanks =
      i && ALL_STORY_QUESTS[i - 1]!.giver === giver ? [dojoDialogue(ALL_STORY_QUESTS[i - 1]!.id, 'completed')] : [];
    expect(lines, id).toEqual([...thanks, dojoDialogue(id, 'before')]);
    for (const work of objectives)
      if (work.kind === 'visit') expect(storyTalk(traveller(i, true), work.target).lines[0], id).toBe(work.answer);
  }
});

test('a giver who has nothing to do with the episode in hand says who has', () => {
  // The courier gives the second and the fifth episode, the seamstress the third.
  const justDone = storyTalk(traveller(2), 'dojo-courier');
  expect(justDone.phase).toBe('completed');
  expect(justDone.lines[1]).toMatch(/ป้าสาย/);
  // After none or three episodes the courier neither gives the next one nor gave the last, so he
  // says his own line and then names the doctor.
  for (const finished of [0, 3]) {
    const talk = storyTalk(traveller(finished), 'dojo-courier');
    expect(talk.phase).toBe('handoff');
    expect(talk.lines).toEqual([dojoStoryNpc('dojo-courier')!.line, expect.stringContaining('หมอนิด')]);
  }
});

test('the doctor tells of her next quest, and of the story once she has none', () => {
  const done = Object.fromEntries(MEDIC_FOLLOWUPS.map(({ id }) => [id, { completed: true }]));
  const next = (more: QuestProgress) => {
    // One finished episode leaves the story open, so there is something to tell once all her
    // follow-ups are done.
    const player = traveller(1);
    return whatIsNext({ ...player, quest: { ...player.quest, completed: true, ...more } })?.description;
  };
  expect(next({})).toBe(MEDIC_FOLLOWUPS[0]!.description);
  expect(next({ followups: done })).toMatch(/พี่ตั้ม/);
});

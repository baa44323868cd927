import { ITEMS } from '../../../shared/items/rules.ts';
import { own } from '../../../shared/kit/own.ts';
import { dojoDialogue } from '../../../shared/story/dojo-dialogue.ts';
import { DOJO_GIVERS, DOJO_STORY_NAME, dojoPlayerQuests, type Names } from '../../../shared/story/dojo-quests.ts';
import { dojoStoryNpc } from '../../../shared/story/dojo-story-npcs.ts';
import type { QuestEntry } from '../../../shared/types/quests.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import { MAPS } from '../../../shared/world/world.ts';
import { mapName } from './story-description.ts';

/** The state of the story between a player and a giver, and the lines for it. */

export type Phase = 'before' | 'accepted' | 'progress' | 'ready' | 'completed' | 'handoff';

export const PHASE_NAMES: Readonly<Record<Phase, string>> = {
  before: 'ก่อนเริ่มเดินทาง',
  accepted: 'รับหน้าที่แล้ว',
  progress: 'กลับมาคุยระหว่างทาง',
  ready: 'พร้อมรายงานผล',
  completed: 'คำขอบคุณหลังส่งสำเร็จ',
  handoff: 'เบาะแสของการเดินทาง',
};

let names: Names | undefined;

/** Names of items and maps for the story's texts. */
export const dojoNames = (): Names =>
  (names ??= Object.fromEntries([
    ...Object.entries(ITEMS).map(([type, { name }]) => [type, name]),
    ...Object.values(MAPS).map(({ id, label }) => [id, label]),
  ]));

interface Remembered {
  episode: string;
  revision: number | undefined;
  phase: Phase;
}

const REMEMBERED = 128;
const memory = new Map<string, Remembered>();

/**
 * The phase of an episode. Right after accepting it, the giver's lines stay those for accepting until the conversation
 * ends.
 */
export function phaseOf({ id, interaction }: SelfState, giver: string, episode: QuestEntry): Phase {
  const key = JSON.stringify([id, giver]);
  const revision = interaction?.revision;
  const phase = phaseAfter(memory.get(key), revision, episode);
  memory.delete(key);
  memory.set(key, { episode: episode.id, revision, phase });
  if (memory.size > REMEMBERED) memory.delete(memory.keys().next().value!);
  return phase;
}

function phaseAfter(prior: Remembered | undefined, revision: number | undefined, { id, status }: QuestEntry): Phase {
  if (status === 'available') return 'before';
  if (status === 'ready') return 'ready';
  const sameTalk = prior?.episode === id && prior.revision === revision;
  return sameTalk && (prior.phase === 'before' || prior.phase === 'accepted') ? 'accepted' : 'progress';
}

interface Story {
  /** The episode in hand, whoever gives it. */
  current?: QuestEntry;
  /** The last episode that was completed for this giver. */
  completed?: QuestEntry;
  /** Whether the story has gone on since, so that the thanks for it name a way that was walked long ago. */
  past: boolean;
}

export function storyWith(player: SelfState, giver: string): Story {
  const { active, available, completed } = dojoPlayerQuests(player, dojoNames());
  const last = completed.findLast(({ giverId }) => giverId === giver);
  return { current: active[0] ?? available[0], completed: last, past: last !== completed.at(-1) };
}

export const goesOnWith = ({ giver, giverId }: QuestEntry): string =>
  `เรื่องราวดำเนินต่อที่ ${giver} · ${mapName(own(DOJO_GIVERS, giverId)?.mapId ?? '')}`;

export interface StoryTalk {
  phase: Phase;
  /** Identifies the conversation. */
  episode: Pick<QuestEntry, 'id' | 'name'> & { chapter?: unknown; storyChapter?: unknown; episodeCount?: unknown };
  lines: string[];
}

/** What somebody says whom the player was sent to see for the episode in hand; undefined for all others. */
export function answerOf(player: SelfState, visited: string): string | undefined {
  const { current } = storyWith(player, visited);
  const isAccepted = current && current.status !== 'available';
  return isAccepted ? current.objectives.find(({ target }) => target === visited)?.answer : undefined;
}

const ENDING = { id: 'dojo-story-ending', name: DOJO_STORY_NAME, chapter: 30 };

export function storyTalk(player: SelfState, giver: string): StoryTalk {
  const { current, completed, past } = storyWith(player, giver);
  const thanks = completed && !past && dojoDialogue(completed.id, 'completed');
  if (current?.giverId === giver) {
    const phase = phaseOf(player, giver, current);
    const line = dojoDialogue(current.id, phase);
    return { phase, episode: current, lines: phase === 'before' && thanks ? [thanks, line] : [line] };
  }
  const onward = current ? goesOnWith(current) : farewell(completed);
  const answer = answerOf(player, giver);
  if (thanks && !answer) return { phase: 'completed', episode: completed, lines: [thanks, onward] };
  const first = answer ?? dojoStoryNpc(giver)?.line ?? 'นั่งพักก่อนเถอะ หายเหนื่อยแล้วค่อยคุยเรื่องการเดินทางกัน';
  return { phase: 'handoff', episode: current ?? completed ?? ENDING, lines: [first, onward] };
}

const farewell = (last?: QuestEntry): string =>
  last?.storyChapter === 2
    ? 'ทีมช่วยเหลือโรงงานกับทางอพยพพร้อมแล้ว เหลือแต่ประตูหัวใจเหล็กที่ยังปิดอยู่ พักเอาแรงไว้ก่อนนะ'
    : 'สำนักจะเปิดทางกลับบ้านไว้ให้ผู้รอดชีวิตเสมอ ขอบใจที่พาจดหมายฉบับนั้นไปจนสุดทาง';

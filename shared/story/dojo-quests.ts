/*
 * Turns the story's episodes and a player's saved progress into the quest entries that players
 * see. Control runs from the player through the units that may be handed over to the walk over the
 * open episodes, and each episode reached is judged against inventory, skills and level. The
 * chapter view adds locked previews for the episodes beyond. Reports made under earlier reward
 * rules keep showing the reward of their time. Nothing here saves anything; the entries are
 * computed afresh on each call.
 */
import { playerProgression } from '../body/town.ts';
import { EXPANSION_RUNTIME_ENABLED } from '../districts/expansion-release.ts';
import { grouped } from '../kit/numbers.ts';
import { own } from '../kit/own.ts';
import type { ItemUnit } from '../types/item.ts';
import type { QuestEntry, QuestLists, QuestObjective, QuestProgress, StoryProgress } from '../types/quests.ts';
import type { SelfState, SkillName } from '../types/self.ts';
import { DOJO_QUESTS } from './dojo-episodes.ts';
import { DOJO_STORY_NPCS } from './dojo-story-npcs.ts';
import { dojoRewardBefore } from './dojo-story-rewards.ts';
import { factoryStoryReward as factoryRewardBefore } from './factory-story-rewards-v3.ts';
import { FACTORY_GIVERS, FACTORY_QUESTS } from './factory-story.ts';
import type { EpisodeObjective, ItemCount, StoryEpisode, StoryGiver, StoryReward } from './story-episode.ts';

export { DOJO_QUESTS, DOJO_STORY_NAME } from './dojo-episodes.ts';

/**
 * Where an id occurs more than once, the later entry wins, so the NPC list has the last word.
 */
export const DOJO_GIVERS: Readonly<Record<string, StoryGiver>> = {
  ...FACTORY_GIVERS,
  medic: { name: 'หมอนิด', mapId: 'shelter' },
  'sakura-keeper': { name: 'ครูเคน', mapId: 'sakura-dojo' },
  ...Object.fromEntries(DOJO_STORY_NPCS.map(({ id, name, mapId }) => [id, { name, mapId }])),
};

/**
 * The order is the order of play: the dojo's episodes come before the factory's, and a player has
 * to finish one to reach the next.
 */
export const ALL_STORY_QUESTS: readonly StoryEpisode[] = [...DOJO_QUESTS, ...FACTORY_QUESTS];

/**
 * While the expansion is off, the factory's episodes can't be reached, yet they stay in the full
 * list, so their ids are still recognised and their chapter can be previewed.
 */
const OPEN_EPISODES = EXPANSION_RUNTIME_ENABLED ? ALL_STORY_QUESTS : DOJO_QUESTS;

/** Rewards of episodes reported before the reward was saved with them. */
const previousRewards: Readonly<Record<string, StoryReward>> = Object.fromEntries([
  ...DOJO_QUESTS.map((episode) => [episode.id, dojoRewardBefore(episode)]),
  ...FACTORY_QUESTS.map(({ id, chapter, minLevel, objectives }) => [
    id,
    factoryRewardBefore(chapter, minLevel, objectives[0]!),
  ]),
]);

/**
 * Takes a value of any type; anything but the id of a known episode gives false. Episodes that
 * aren't open yet count as known.
 */
export const dojoQuestId = (id: unknown): boolean => ALL_STORY_QUESTS.some((episode) => episode.id === id);

/** Names of item types and maps; a missing one is shown by its id. */
export type Names = Readonly<Record<string, string>>;

/** The fields of a player that the story depends on. */
interface Standing {
  inventory: readonly ItemUnit[];
  skills: Readonly<Record<string, number>>;
  level: number;
  names: Names;
}

/**
 * Stands in for the player in previews, so a locked episode shows no progress even if the real
 * player already carries the items.
 */
const NEWCOMER: Omit<Standing, 'names'> = { inventory: [], skills: {}, level: 1 };

/** Lists the episodes up to the first that isn't completed: only one can be worked on at a time. */
export function dojoQuestLists(
  quest?: QuestProgress | null,
  inventory?: readonly ItemUnit[] | null,
  skills?: Readonly<Record<string, number>> | null,
  level?: number | null,
  names?: Names | null,
): QuestLists {
  const standing = { inventory: inventory ?? [], skills: skills ?? {}, level: level ?? 1, names: names ?? {} };
  const lists: QuestLists = { active: [], completed: [], available: [] };
  // Stops at the first unfinished episode, so active and available together hold one entry at
  // most, and none once all open episodes are completed.
  for (const episode of OPEN_EPISODES) {
    const entry = entryOf(episode, quest?.dojoStory?.[episode.id] ?? {}, standing);
    if (entry.completed) {
      lists.completed.push(entry);
      continue;
    }
    lists[entry.status === 'available' ? 'available' : 'active'].push(entry);
    break;
  }
  return lists;
}

export type StoryPlayer = Pick<SelfState, 'id'> &
  Partial<Pick<SelfState, 'quest' | 'inventory' | 'equipment' | 'skills' | 'combatXpOffset'>>;

/** Units that the player may hand over: not locked, worn or bound to somebody else. */
export function handoverUnits({ id, inventory, equipment }: StoryPlayer): ItemUnit[] {
  // Equipment holds unit ids, so a worn unit is recognised by its id and not by its type: a second
  // one of the same type may still be handed over.
  const worn = new Set(Object.values(equipment ?? {}));
  return (inventory ?? []).filter(
    (unit) => !unit.locked && (!unit.boundTo || unit.boundTo === id) && !worn.has(unit.id),
  );
}

/**
 * Passes on the filtered units instead of the whole inventory, so an item that is worn or bound to
 * somebody else doesn't count towards a collecting task.
 */
export const dojoPlayerQuests = (player: StoryPlayer, names?: Names | null): QuestLists =>
  dojoQuestLists(player.quest, handoverUnits(player), player.skills, playerProgression(player).level, names);

/** All episodes of a chapter; later ones are shown as locked. */
export function dojoChapterEntries(
  player: StoryPlayer,
  names?: Names | null,
  storyChapter?: number | null,
): QuestEntry[] {
  const { active, completed, available } = dojoPlayerQuests(player, names);
  // Keyed by id so that the chapter's list below keeps story order, whichever of the three lists
  // an entry comes from.
  const reached = new Map([...completed, ...active, ...available].map((entry) => [entry.id, entry]));
  return ALL_STORY_QUESTS.filter((episode) => episode.storyChapter === (storyChapter ?? 1)).map(
    (episode) => reached.get(episode.id) ?? preview(episode, names ?? {}),
  );
}

function preview(episode: StoryEpisode, names: Names): QuestEntry {
  // Compares by identity, which works because both lists hold the same episode objects; a copied
  // episode would be taken for a closed one.
  if (!OPEN_EPISODES.includes(episode)) return closedEntry(episode, names);
  return { ...entryOf(episode, {}, { ...NEWCOMER, names }), status: 'locked' };
}

function entryOf(definition: StoryEpisode, record: StoryProgress, standing: Standing): QuestEntry {
  const { names, level } = standing;
  const completed = record.completed === true;
  // The reward saved with the report comes first. Without one, version 2 falls back to the earlier
  // table; other records have nothing saved and use today's definition.
  const saved = record.awardedReward ?? (record.rewardVersion === 2 ? previousRewards[definition.id] : undefined);
  // Lays the old reward over the definition for completed episodes alone. Open ones show what
  // would be paid now.
  const episode: StoryEpisode = completed && saved ? { ...definition, ...saved } : definition;
  const giver = DOJO_GIVERS[episode.giver]!;
  const work = episode.objectives.map((objective, i) => {
    // Completed work is shown as full without counting again, since items and saved counts may
    // have changed after the report.
    const count = completed ? objective.total : countOf(objective, i, record, standing);
    return {
      ...objective,
      id: String(i),
      label: labelOf(episode, objective, names),
      current: Math.min(objective.total, count),
      done: count >= objective.total,
      location: placeOf(objective, names),
    };
  });
  const report: QuestObjective = {
    id: 'report',
    label: `รายงาน ${giver.name}`,
    current: Number(completed),
    total: 1,
    done: completed,
    location: nameOf(giver.mapId, names),
  };
  // Looks at the work alone. The report is left out because it is done only by completion, and
  // with it in the list no episode could become ready.
  const met = work.every(({ done }) => done);
  // A player below the required level stays active even with all work done; tooEarly on the entry
  // tells the reason.
  const accepted = met && level >= episode.minLevel ? 'ready' : 'active';
  // The episode's own fields go first, because objectives and giver have to be replaced: the
  // giver's id moves to giverId and the name takes its place.
  return {
    ...episode,
    completed,
    completedAt: record.completedAt,
    objectives: [...work, report],
    status: completed ? 'completed' : record.accepted ? accepted : 'available',
    tooEarly: level < episode.minLevel,
    stepsDone: work.filter(({ done }) => done).length + Number(completed),
    next: work.find(({ done }) => !done) ?? report,
    giverId: episode.giver,
    giver: giver.name,
    rewards: rewardLines(episode, !completed || record.rewardVersion === 2, names),
  };
}

function countOf(objective: EpisodeObjective, index: number, record: StoryProgress, standing: Standing): number {
  switch (objective.kind) {
    case 'collect':
      // Counts units, not a saved number, so the count falls again when items leave the inventory.
      // The lock is checked here as well because the quest lists can be called with an unfiltered
      // inventory.
      return standing.inventory.filter(({ type, locked }) => type === objective.type && !locked).length;
    case 'skill': {
      // Skills trained before acceptance don't count, and without acceptance there is no starting
      // value to compare with.
      if (!record.accepted) return 0;
      // What was won since acceptance. From 0.1 to 0.3 the bare difference is 0.19999999999999998,
      // which would miss a goal of 0.2; rounded to six places it is 0.2. A skill now below its
      // start gives 0.
      const won = (standing.skills[objective.skill] ?? 0) - (record.skillStart?.[objective.skill] ?? 0);
      // XP is counted in tenths; rounding removes floating-point errors from the difference.
      return Math.max(0, Number(won.toFixed(6)));
    }
    default:
      // Saved counts are matched to objectives by position, so reordering an episode's objectives
      // would mix up progress. 7.9 reads as 7; missing or unreadable values become NaN and then 0.
      return Math.max(0, Math.trunc(Number(record.progress?.[index])) || 0);
  }
}

const nameOf = (id: string, names: Names): string => own(names, id) ?? id;
const giverName = (id: string): string => own(DOJO_GIVERS, id)?.name ?? id;

const SKILLS: Readonly<Record<string, string>> = {
  combat: 'ต่อสู้',
  medical: 'การแพทย์',
  fitness: 'ออกกำลัง',
  crafting: 'คราฟ',
};

/** Chapter one describes exactly what counts; chapter two leaves that to its story. */
function labelOf({ storyChapter }: StoryEpisode, objective: EpisodeObjective, names: Names): string {
  const { total } = objective;
  const full = storyChapter === 1;
  switch (objective.kind) {
    case 'kills':
      return full ? `กำจัดผู้ติดเชื้อทั่วไป ${total} ตัว · ${nameOf(objective.mapId, names)} · หลังรับเควส` : 'กำจัดผู้ติดเชื้อ';
    case 'collect': {
      const item = nameOf(objective.type, names);
      return full ? `ส่ง ${item} ${total} ชิ้น · ใช้วัสดุเมื่อส่งเควส` : `ส่ง ${item}`;
    }
    case 'visit': {
      const giver = giverName(objective.target);
      return full ? `คุยกับ ${giver} 1 ครั้ง · หลังรับเควส` : `คุยกับ ${giver}`;
    }
    case 'skill':
      // Combat has no text of its own in the function below, so even chapter one uses the general
      // line for it.
      return (full && trainingLabel(objective.skill, total)) || `เพิ่มความชำนาญ ${SKILLS[objective.skill]} หลังรับเควส`;
    case 'dungeon':
      return full ? 'อยู่รอดจนดันเงาซากุระจบสำเร็จ 1 ครั้ง · เริ่มรอบหลังรับเควส' : 'อยู่รอดจนดันเงาซากุระจบสำเร็จ';
  }
}

function trainingLabel(skill: SkillName, total: number): string | undefined {
  if (skill === 'medical') return `ฮีลด้วยไอเท็มให้ได้ ${total} XP การรักษา · หลังรับเควส`;
  if (skill === 'fitness') return `ออกกำลังกายให้จบรอบจนได้ ${total} XP · หลังรับเควส`;
  if (skill === 'crafting') return `คราฟสำเร็จให้ได้ ${total} XP · หลังรับเควส`;
  return undefined;
}

const ANYWHERE = 'เริ่มนับหลังรับภารกิจ';

/**
 * Kills happen on the objective's map and visits where the person stands. The other kinds aren't
 * tied to a map, so they show when counting starts instead of a place.
 */
function placeOf(objective: EpisodeObjective, names: Names): string {
  if (objective.kind === 'kills') return nameOf(objective.mapId, names);
  return objective.kind === 'visit' ? nameOf(DOJO_GIVERS[objective.target]!.mapId, names) : ANYWHERE;
}

/**
 * Three exact names, or any type beginning with gear- or weapon-. These get a rarity and +0 in the
 * reward line; a type such as food gets neither.
 */
const GEAR = /^(backpack|jacket|reinforcedCrowbar)$|^(gear|weapon)-/;

/**
 * Balanced means the current kind of reward: unfinished episodes and version 2 reports. Older
 * reports list the original items, show gear as Common and leave out gold and combat experience,
 * so players don't read of things they weren't given.
 */
function rewardLines(episode: StoryEpisode, balanced: boolean, names: Names): string[] {
  const { xp, rewardGold, rewardCombatXp, rewardLevel, rewardRarities } = episode;
  const line = ([type, count]: ItemCount): string => {
    const rarity = balanced ? rewardRarities[type] : 'Common';
    return `${nameOf(type, names)} ×${count}${GEAR.test(type) ? ` · ${rarity} +0` : ''}`;
  };
  return [
    ...(balanced ? episode.items : episode.originalItems).map(line),
    ...(xp ? [`ความชำนาญ ${SKILLS[xp[0]]} +${xp[1]} XP`] : []),
    ...(balanced && rewardGold > 0 ? [`ทอง +${grouped(rewardGold)}`] : []),
    ...(balanced ? [`ความชำนาญต่อสู้ +${grouped(rewardCombatXp)} XP · รางวัลช่วง Lv.${rewardLevel}`] : []),
  ];
}

/** An episode of a chapter that isn't released, without progress. */
function closedEntry(episode: StoryEpisode, names: Names): QuestEntry {
  const giver = DOJO_GIVERS[episode.giver]!;
  // Counts are set to 0 without looking at any player, as a closed episode can't have been
  // started.
  const objectives = episode.objectives.map((objective, i) => ({
    ...objective,
    id: String(i),
    label: objective.kind === 'skill' ? `เพิ่มความชำนาญ ${objective.skill}` : labelOf(episode, objective, names),
    location: placeOf(objective, names),
    current: 0,
    done: false,
  }));
  const report = {
    id: 'report',
    label: `รายงาน ${giver.name}`,
    location: nameOf(giver.mapId, names),
    current: 0,
    total: 1,
    done: false,
  };
  return {
    ...episode,
    giverId: episode.giver,
    giver: giver.name,
    status: 'locked',
    completed: false,
    objectives: [...objectives, report],
    stepsDone: 0,
    rewards: [
      ...episode.items.map(([type, count]) => {
        // Gives the rarity for gear and weapons and false for other types, so the suffix below is
        // left out for those and for gear without a rarity entry.
        const rarity = /^(gear|weapon)-/.test(type) && episode.rewardRarities[type];
        return `${nameOf(type, names)} ×${count}${rarity ? ` · ${rarity} +0` : ''}`;
      }),
      `ทอง +${episode.rewardGold}`,
      `ความชำนาญต่อสู้ +${episode.rewardCombatXp} XP`,
    ],
  };
}

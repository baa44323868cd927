import { medicalPracticeOutput } from '../../../shared/careers/survivor-builds.ts';
import {
  SURVIVOR_TITLES,
  type GroupDeed,
  type SurvivorTitle,
  type TitleMetric,
} from '../../../shared/careers/survivor-progress.ts';
import { own } from '../../../shared/kit/own.ts';
import type { MapRecord } from '../../../shared/types/world.ts';
import { getMap, MAPS } from '../../../shared/world/world.ts';
import type { Foe, Game, Player } from '../game.ts';
import { tell } from '../tell.ts';
import { careerOf, practiceOf, roleOf } from './career.ts';
import { helpGroup } from './group-mission.ts';
import { countPractice, practise } from './practice.ts';
import type { Career } from './record.ts';

export function titleProgress({ deeds, fish, visited }: Career, { metric, target }: SurvivorTitle): number {
  const lists: Partial<Record<TitleMetric, number>> = {
    fishSpecies: Object.keys(fish).length,
    visitedMaps: visited.length,
  };
  return Math.min(target, Math.floor(lists[metric] ?? deeds[metric] ?? 0));
}

/** Runs a change that may unlock titles, and tells the player of those it does. */
function counting(game: Game, player: Player, happen: (career: Career) => void): void {
  const career = careerOf(player);
  const before = SURVIVOR_TITLES.filter((title) => titleProgress(career, title) < title.target);
  happen(career);
  career.feats += 1;
  for (const title of before)
    if (titleProgress(career, title) >= title.target) tell(game, player, `ปลดล็อกฉายา · ${title.name}`, 'good');
}

/** Deeds that also count for the missions of the player's group. */
const FOR_THE_GROUP: Readonly<Partial<Record<TitleMetric, GroupDeed>>> = {
  kills: 'kill',
  crafts: 'craft',
  assist: 'assist',
};

export function achieve(game: Game, player: Player, metric: TitleMetric, amount = 1): void {
  counting(game, player, ({ deeds }) => {
    deeds[metric] = (deeds[metric] ?? 0) + amount;
  });
  const deed = FOR_THE_GROUP[metric];
  if (deed) helpGroup(game, player.id, deed, amount);
}

/** Fighting grounds under the open sky: everything but the town, its rooms and the dungeons. */
export const isDistrict = ({ indoor, legacy, zone }: MapRecord): boolean => !indoor && !legacy && zone !== 'safe';

/** Records that a player has entered a map. Its first visit counts once for them, and once for each of their roles. */
export function explore(game: Game, player: Player, mapId: string): void {
  const map = own(MAPS, mapId);
  if (!map || !isDistrict(map)) return;
  if (!careerOf(player).visited.includes(mapId)) counting(game, player, ({ visited }) => visited.push(mapId));
  const practice = practiceOf(careerOf(player), roleOf(player));
  if (practice.visited?.includes(mapId)) return;
  practice.visited = [...(practice.visited ?? []), mapId];
  practise(game, player, { kind: 'visit' });
}

/** Counts a fish that was landed and kept. */
export function landFish(game: Game, player: Player, type: string): void {
  counting(game, player, ({ fish }) => {
    fish[type] = (own(fish, type) ?? 0) + 1;
  });
  helpGroup(game, player.id, 'fish');
  practise(game, player, { kind: 'fish' });
}

export function creditCraft(game: Game, player: Player, output: string): void {
  achieve(game, player, 'crafts');
  if (medicalPracticeOutput(output)) countPractice(player, 'medicalCrafts');
  practise(game, player, { kind: 'craft' });
}

/** Counts a kill for a player with a fair share in it. */
export function creditKill(game: Game, player: Player, { mapId, bossId, dungeonBoss }: Foe): void {
  achieve(game, player, 'kills');
  if (getMap(mapId).dungeon) {
    countPractice(player, 'dungeonKills');
    if (bossId || dungeonBoss) countPractice(player, 'dungeonBossKills');
  }
  practise(game, player, { kind: 'kill' });
}

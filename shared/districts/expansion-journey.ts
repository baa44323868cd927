/*
 * Keeps a journal page for each story district the player visits and fills it with kills. A visit
 * creates the record inside the player's quest data, credited kills raise its counters, and
 * reaching the target stamps it as completed. The views for the client are worked out from that
 * record on each call, so nothing else has to be kept in step. Both the visit and the credit
 * change the player object in place and announce progress through `tell`.
 */
import type { MessageKind } from '../types/self.ts';
import { own } from '../kit/own.ts';
import { CRANE_NARRATIVE } from './expansion-community.ts';
import type { DistrictStory } from './expansion-community.ts';
import { EXPANSION_RUNTIME_ENABLED } from './expansion-release.ts';
import type { JourneyRecord, QuestProgress } from '../types/quests.ts';

export const JOURNEY_KILLS = 10;

export interface Traveller {
  mapId?: string;
  quest?: QuestProgress | null;
}

/** What the journey needs from the server. */
export interface JourneyGame<P> {
  now(): number;
  tell(player: P, text: string, kind: MessageKind): void;
}

/**
 * An enemy with an admin or test mark set gives no credit, whoever killed it.
 */
export interface JourneyEnemy {
  mapId?: string;
  maxHp?: number;
  bossId?: unknown;
  adminOwner?: unknown;
  adminSpawn?: unknown;
  testSpawn?: unknown;
}

/**
 * The order of this list is also the order of the pages. A map that is missing here has no
 * journal: visits and kills there do nothing.
 */
const JOURNAL: readonly DistrictStory[] = CRANE_NARRATIVE.districts.filter(({ mapId }) => mapId !== 'bangphlat-haven');

/** The riverside community has no boss, so it asks for more kills. */
export const journeyTarget = (mapId: string): { kills: number; bosses: number } =>
  mapId === 'bangkoknoi' ? { kills: 20, bosses: 0 } : { kills: JOURNEY_KILLS, bosses: 1 };

const recordOf = (player: Traveller, mapId: string | undefined): JourneyRecord | undefined =>
  own(player.quest?.expansionJourney ?? {}, mapId);

/**
 * Districts not yet visited appear with zeros, because spreading an undefined record adds nothing.
 * The record has to come last so that its counts replace the zeros.
 */
export const expansionJourneyViews = (player: Traveller): (DistrictStory & Partial<JourneyRecord>)[] =>
  JOURNAL.map((district) => ({ ...district, kills: 0, bosses: 0, ...recordOf(player, district.mapId) }));

export function visitExpansionJourney<P extends Traveller>(
  game: JourneyGame<P>,
  player: P,
  mapId: string,
  enabled = EXPANSION_RUNTIME_ENABLED,
): void {
  const district = JOURNAL.find((entry) => entry.mapId === mapId);
  // The check of `visitedAt` makes repeated visits harmless; without it, each return to the map
  // would wipe the kills and repeat the story.
  if (!enabled || !district || recordOf(player, mapId)?.visitedAt) return;

  const quest = (player.quest ??= {});
  const journey = (quest.expansionJourney ??= {});
  journey[mapId] = { visitedAt: game.now(), kills: 0, bosses: 0 };
  const { kills, bosses } = journeyTarget(mapId);
  const boss = bosses ? ' และร่วมปราบบอสพื้นที่ 1 ตัว' : '';
  game.tell(player, `${district.name}: ${district.before}`, 'quest');
  game.tell(player, `บันทึกสำรวจ: ช่วยกำจัดผู้ติดเชื้อ ${kills} ตัว${boss} เพื่อกู้เส้นทางและข้อมูล`, 'quest');
}

/** Credits a kill to players who dealt at least `share` of the enemy's health. */
export function creditExpansionJourney<P extends Traveller>(
  game: JourneyGame<P>,
  player: P,
  enemy: JourneyEnemy,
  damage: number,
  share: number,
  enabled = EXPANSION_RUNTIME_ENABLED,
): void {
  const staged = enemy.adminOwner || enemy.adminSpawn || enemy.testSpawn;
  // Damage equal to the threshold counts: with 100 health and a share of 0.1, 10 is enough and 9
  // is not. An enemy without `maxHp` has a threshold of 0.
  if (!enabled || staged || player.mapId !== enemy.mapId || damage < (enemy.maxHp ?? 0) * share) return;
  const district = JOURNAL.find(({ mapId }) => mapId === enemy.mapId);
  const record = recordOf(player, enemy.mapId);
  // A kill before the first visit is lost, since only the visit creates a record. A completed
  // record stays frozen, so the closing message comes once.
  if (!district || !record || record.completedAt) return;

  const target = journeyTarget(district.mapId);
  // A boss also counts as an ordinary kill. The cap keeps the counter at the target while the boss
  // is still missing, so a twelfth kill leaves it at 10 of 10.
  record.kills = Math.min(target.kills, record.kills + 1);
  if (enemy.bossId) record.bosses = 1;
  // Kills and boss may come in either order; the page completes with whichever is credited last.
  if (record.kills < target.kills || record.bosses < target.bosses) return;
  record.completedAt = game.now();
  game.tell(player, `${district.name}: ${district.after}`, 'quest');
}

export interface JourneyObjective {
  label: string;
  location: string;
  current: number;
  total: number;
  done: boolean;
}

export interface JourneyQuest {
  id: string;
  title: string;
  giver: string;
  description: string;
  status: 'active' | 'completed';
  completed: boolean;
  accepted: true;
  objectives: JourneyObjective[];
  stepsDone: number;
  rewards: string[];
}

/**
 * Returns pages of visited districts only, completed ones included. Switching the expansion off
 * hides the pages but leaves the records alone.
 */
export function expansionJourneyQuests(player: Traveller, enabled = EXPANSION_RUNTIME_ENABLED): JourneyQuest[] {
  if (!enabled) return [];
  return JOURNAL.flatMap((district) => {
    const record = recordOf(player, district.mapId);
    return record?.visitedAt ? [journalPage(district, record)] : [];
  });
}

function journalPage({ mapId, name, before, after }: DistrictStory, record: JourneyRecord): JourneyQuest {
  const target = journeyTarget(mapId);
  const completed = Boolean(record.completedAt);
  const objectives: JourneyObjective[] = [
    {
      label: 'กำจัดผู้ติดเชื้อและกู้ข้อมูลพื้นที่',
      location: name,
      current: record.kills,
      total: target.kills,
      done: record.kills >= target.kills,
    },
  ];
  // Without a boss target the page has a single objective, so `stepsDone` ends at 1 there and at 2
  // elsewhere.
  if (target.bosses)
    objectives.push({
      label: 'ร่วมปราบบอสประจำพื้นที่',
      location: name,
      current: record.bosses,
      total: target.bosses,
      done: record.bosses > 0,
    });
  return {
    id: `expansion-journey-${mapId}`,
    title: `กู้เส้นทาง · ${name}`,
    giver: 'เครือข่ายวิทยุผู้รอดชีวิต',
    description: completed ? after : before,
    status: completed ? 'completed' : 'active',
    completed,
    accepted: true,
    objectives,
    stepsDone: objectives.filter(({ done }) => done).length,
    rewards: ['ข้อมูลเส้นทางและเรื่องราวพื้นที่ถัดไป'],
  };
}

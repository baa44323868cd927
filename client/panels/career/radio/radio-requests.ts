/*
 * Decides which radio rescue requests are possible now and builds their bodies, but sends nothing.
 * Each request function returns undefined when its conditions aren't met, so a caller can use the
 * same result to disable a button and to send the command. Mission requests work on the server's
 * record completed from shared tables, while work and handoff read the run directly from the
 * snapshot. The player's choices of tier and items come from the journal view.
 */
import { HAND_OVER_RANGE, hydrateRadioView } from '../../../../shared/careers/radio-rescue.ts';
import { mayHandOver } from '../../../../shared/items/parting.ts';
import { RULES } from '../../../../shared/items/rules.ts';
import { own } from '../../../../shared/kit/own.ts';
import type { ItemUnit } from '../../../../shared/types/item.ts';
import type {
  RadioAvailability,
  RadioMember,
  RadioMissionRow,
  RadioRescueView,
  RadioReward,
  RadioRun,
  RadioTask,
  RadioTierRow,
} from '../../../../shared/types/radio.ts';
import type { StateSnapshot } from '../../../../shared/types/snapshot.ts';
import type { Position } from '../../../../shared/types/world.ts';
import { distance, sameMap } from '../../../../shared/world/world.ts';
import { listOf } from '../journal/journal-markup.ts';
import type { JournalView } from '../journal/journal-view.ts';

/** Requests to the server in a radio rescue, and whether they are possible now. */

export interface Tier extends RadioTierRow {
  name: string;
  minLevel: number;
  reward?: RadioReward;
}

export interface Mission extends RadioMissionRow {
  name: string;
  mapId: string;
  minLevel: number;
  patterns: readonly string[];
  relevantRoles?: readonly string[];
  roleHints?: readonly string[];
  tiers?: readonly string[];
  boardId?: string;
  board?: Position;
}

/**
 * Keyed by the record object, so a new record is completed afresh and the entry of an old one can
 * be collected along with it.
 */
const completed = new WeakMap<RadioRescueView, RadioRescueView>();

/** The server's record completed from the shared tables, done once per record. */
export function radioViewOf({ self }: StateSnapshot): RadioRescueView | undefined {
  const told = self.radioRescue;
  if (!told) return undefined;
  let view = completed.get(told);
  if (!view) completed.set(told, (view = hydrateRadioView(told)));
  return view;
}

export const missionsOf = (view?: RadioRescueView): readonly Mission[] => listOf(view?.missions) as readonly Mission[];

export interface ChosenTier {
  tiers: readonly Tier[];
  /**
   * Missing only if no tier is offered for the mission.
   */
  tier?: Tier;
  /** What the server says about the mission at that tier. */
  row?: RadioAvailability;
  available: boolean;
}

/**
 * Falls back to the first offered tier if the wanted one isn't among them. With tiers a and b on
 * offer and c wanted, a is chosen.
 */
export function tierOf(view: RadioRescueView, mission: Mission, wanted: string): ChosenTier {
  // A mission without a tier list of its own offers every tier.
  const tiers = (listOf(view.tiers) as readonly Tier[]).filter(({ id }) => mission.tiers?.includes(id) ?? true);
  const tier = tiers.find(({ id }) => id === wanted) ?? tiers[0];
  const row = listOf(mission.tierAvailability).find(({ id }) => id === tier?.id);
  // The tier's own answer wins, even if it is false; the mission's general one counts only if the
  // tier has none.
  return { tiers, tier, row, available: !!(row?.available ?? mission.available) };
}

export interface StartBody {
  action: 'start';
  missionId: string;
  tier: string;
}

export function radioStartRequest(state: StateSnapshot, { radioTier }: JournalView, id: string): StartBody | undefined {
  const view = radioViewOf(state);
  const mission = missionsOf(view).find((row) => row.id === id);
  if (!mission) return undefined;
  const { tier, available } = tierOf(view!, mission, radioTier);
  // Sends the tier that was actually resolved, which may differ from the one stored in the view.
  return tier && available ? { action: 'start', missionId: id, tier: tier.id } : undefined;
}

/** The units in the bag that a task could use up. */
export function radioTaskItems({ self }: StateSnapshot, { requiredItem }: RadioTask): ItemUnit[] {
  // A task without a required item matches no typed unit. Units that the character may not hand
  // over are left out as well.
  return self.inventory.filter((unit) => unit.type === requiredItem?.type && mayHandOver(self, unit));
}

/** The item chosen for a task, or the next suitable one if that has been used up. */
export function radioTaskItem(
  state: StateSnapshot,
  { radioItemIds }: JournalView,
  task: RadioTask,
): ItemUnit | undefined {
  const chosen = own(radioItemIds, task.id);
  const units = radioTaskItems(state, task);
  // Without a choice nothing is proposed, even if suitable units exist, so no item is used up
  // unasked. If unit 7 was chosen and is gone, the first remaining unit takes its place.
  return chosen ? (units.find(({ id }) => id === chosen) ?? units[0]) : undefined;
}

export interface WorkBody {
  action: 'work';
  objective: string;
  itemId?: string;
}

/**
 * Needs an active, unfinished task within interaction range, a living character and no other work
 * in progress.
 */
export function radioWorkRequest(state: StateSnapshot, view: JournalView, id: string): WorkBody | undefined {
  const { self } = state;
  const run = self.radioRescue?.run;
  const task = listOf(run?.tasks).find((row) => row.id === id);
  // Only an explicit false makes a task unusable; a missing flag doesn't. The run surely exists
  // once a task has been found in it.
  if (!task?.active || task.completed || task.usable === false || run!.work || self.dead) return undefined;
  const place = task as Position;
  // Written as a negated comparison so that a distance that isn't a number is refused too.
  if (!sameMap(place, self) || !(distance(place, self) <= RULES.interactionRange)) return undefined;
  const work: WorkBody = { action: 'work', objective: id };
  if (!task.requiredItem) return work;
  const unit = radioTaskItem(state, view, task);
  // Without a suitable unit the whole request is undefined, rather than a body that lacks its
  // item.
  return unit && { ...work, itemId: unit.id };
}

export interface HandoffBody {
  action: 'handoff';
  target: string;
}

/**
 * Missing flags count as present, so only an explicit false excludes a member.
 */
export const isThere = ({ active, online }: RadioMember): boolean => active !== false && online !== false;

/**
 * Only the owner of the cargo can hand it over, and only to another member who is present, alive
 * and near on the same map.
 */
export function radioHandoffRequest({ self, players }: StateSnapshot, target: string): HandoffBody | undefined {
  const run: RadioRun | null | undefined = self.radioRescue?.run;
  if (!target || target === self.id || run?.cargo?.owner !== self.id || run.work || self.dead) return undefined;
  const member = listOf(run.members).find(({ id }) => id === target);
  // The allies' list is asked first, then the players in the snapshot. A member found in neither
  // has no known position and is refused.
  const person =
    listOf(self.survivorRoles?.allies).find(({ id }) => id === target) ?? players.find(({ id }) => id === target);
  // Unknown health counts as zero, so the cargo isn't offered to someone whose state isn't known.
  if (!member || !isThere(member) || !person || !((person.hp ?? 0) > 0)) return undefined;
  return sameMap(person, self) && distance(person, self) <= HAND_OVER_RANGE ? { action: 'handoff', target } : undefined;
}

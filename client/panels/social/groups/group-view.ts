import { groupProgression, type GroupProgress } from '../../../../shared/people/group-progression.ts';
import type { CommandResult, Send } from '../../../../shared/types/commands.ts';
import type { SelfState } from '../../../../shared/types/self.ts';
import type { GroupRecord } from '../../../../shared/types/social.ts';

/** The player's group with what follows from its experience. */
export interface GroupView extends GroupRecord, Omit<GroupProgress, 'xp'> {
  /** Gained since the level began. */
  progressXp: number;
}

export function groupViewOf(group: GroupRecord): GroupView {
  const { xp: progressXp, ...progress } = groupProgression(group.xp);
  return { ...group, ...progress, xp: progress.total, progressXp };
}

/** What costs much or can't be taken back is asked once more; the box shows what the server says to it. */
export type Confirm = (title: string, detail: string, commit: () => Promise<CommandResult | undefined>) => void;

/** One look at the group's panel by one of its members. */
export interface GroupVisit {
  root: HTMLElement;
  self: SelfState;
  send: Send;
  group: GroupView;
  leads: boolean;
  confirm: Confirm;
}

export interface GroupTab {
  label: string;
  render(body: HTMLElement, visit: GroupVisit): void;
}

import { groupProgression, type GroupProgress } from '../../../../shared/people/group-progression.ts';
import type { CommandResult, Send } from '../../../../shared/types/commands.ts';
import type { SelfState } from '../../../../shared/types/self.ts';
import type { GroupRecord } from '../../../../shared/types/social.ts';

/** The player's group with values calculated from its experience. */
export interface GroupView extends GroupRecord, Omit<GroupProgress, 'xp'> {
  /** Experience since the level began. */
  progressXp: number;
}

export function groupViewOf(group: GroupRecord): GroupView {
  const { xp: progressXp, ...progress } = groupProgression(group.xp);
  return { ...group, ...progress, xp: progress.total, progressXp };
}

/** Asks for confirmation of expensive or final actions, and shows the server's answer. */
export type Confirm = (title: string, detail: string, commit: () => Promise<CommandResult | undefined>) => void;

/** Data for drawing the group's panel. */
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

import type { CommandResult, Wish, Wishes } from '../../../../shared/types/commands.ts';
import type { StateSnapshot } from '../../../../shared/types/snapshot.ts';
import type { Point } from '../../../../shared/types/world.ts';
import { weaponSkillState } from '../../../hud/actions/weapon-skill-ui.ts';
import type { JournalView } from '../journal/journal-view.ts';
import { roleSkillState } from './skill-slots.ts';

/** Sends one command at a time, and tells what came of it. */
export type Dispatch = <Type extends Wish>(type: Type, body: Wishes[Type]) => Promise<CommandResult>;

/** From the press on a skill to its command: things that go are confirmed, places on the ground are picked. */
export interface SkillHost {
  readonly view: JournalView;
  state(): StateSnapshot | undefined;
  dispatch: Dispatch;
  /** Says why nothing was sent. */
  refuse(reason: string): CommandResult;
  /** Whether the player agrees to give these things away. */
  confirmItems(skillId: string, itemIds: readonly string[]): Promise<boolean>;
  /** Asks for a point, with the journal out of the way. */
  pickGround(skillId: string, range?: number): Promise<Point | undefined>;
  /** The character has to stand still. */
  prepare(): void;
}

export async function useSkillSlot(host: SkillHost, index: number): Promise<CommandResult | undefined> {
  const state = host.state();
  if (!state) return undefined;
  const { usable, reason, body, needsGroundTarget, channelMs, range } = roleSkillState(state, index, host.view);
  if (!usable || !body) return host.refuse(reason!);
  const { skillId, itemIds } = body;
  if (itemIds && !(await host.confirmItems(skillId, itemIds))) return { ok: false };
  if (needsGroundTarget) {
    const point = await host.pickGround(skillId, range);
    return point ? host.dispatch('survivorRole', { ...body, ...point }) : host.refuse('ยกเลิกเลือกตำแหน่ง');
  }
  if (channelMs) host.prepare();
  return host.dispatch('survivorRole', body);
}

export async function useWeaponTechnique(host: SkillHost): Promise<CommandResult | undefined> {
  const state = host.state();
  if (!state) return undefined;
  const skill = weaponSkillState(state);
  if (!skill?.usable) return host.refuse(skill?.reason ?? 'ไม่มีวิชาอาวุธที่ใช้ได้');
  host.prepare();
  return host.dispatch('weaponSkill', skill.body);
}

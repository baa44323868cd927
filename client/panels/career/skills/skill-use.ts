import type { CommandResult, Wish, Wishes } from '../../../../shared/types/commands.ts';
import type { StateSnapshot } from '../../../../shared/types/snapshot.ts';
import type { Point } from '../../../../shared/types/world.ts';
import { weaponSkillState } from './weapon-skill-ui.ts';
import { pause } from '../../../renderer/scene/retries.ts';
import type { JournalView } from '../journal/journal-view.ts';
import { roleSkillState } from './skill-slots.ts';

/** Sends a command if no other is unanswered, and shows the result. */
export type Dispatch = <Type extends Wish>(type: Type, body: Wishes[Type]) => Promise<CommandResult>;

/** What using a skill needs from the page: confirming the use of items and picking a point on the ground. */
export interface SkillHost {
  readonly view: JournalView;
  state(): StateSnapshot | undefined;
  dispatch: Dispatch;
  /** Shows why the skill can't be used. */
  refuse(reason: string): CommandResult;
  /** Asks whether these items may be used up. */
  confirmItems(skillId: string, itemIds: readonly string[]): Promise<boolean>;
  /** Lets the player pick a point, with the journal closed meanwhile. */
  pickGround(skillId: string, range?: number): Promise<Point | undefined>;
  /** Stops the character. */
  prepare(): void;
  /** Lets no thumb steer until `work` is done, or turns out to be in `vain`. */
  restDuring(work: Promise<unknown>, vain: Promise<boolean>): void;
}

/** The server lets a blow fall at its next step after the wind-up. */
const STEP_MS = 100;
/** The wind-up begins when the server has heard of it. If no answer comes, the thumb may steer all the same. */
const HEARD_MS = 700;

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
  const reply = host.dispatch('weaponSkill', skill.body);
  const refused = reply.then(({ ok, unanswered }) => !ok && !unanswered);
  // A player who moves before the blow falls misses.
  const heard = Promise.race([reply, pause(HEARD_MS)]);
  host.restDuring(
    heard.then(() => pause(skill.windupMs + STEP_MS)),
    refused,
  );
  return reply;
}

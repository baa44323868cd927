/*
 * Lets a group take on a shared mission and later collect what it earned. Both commands look up
 * the asker's group, turn each obstacle into a refusal text, and leave the mission's own state to
 * the simulation. Starting is for the leader, while claiming is open to whichever member asks.
 */
import { GROUP_MISSIONS } from '../../../shared/careers/survivor-progress.ts';
import { own } from '../../../shared/kit/own.ts';
import type { CommandResult } from '../../../shared/types/commands.ts';
import { achieve } from '../../simulation/careers/achievements.ts';
import { beginGroupMission, closeGroupMission } from '../../simulation/careers/group-mission.ts';
import { refuse, type Game, type Player } from '../../simulation/game.ts';
import { earn, groupOf } from '../../simulation/social/groups.ts';

const ALONE = 'เข้าร่วมกลุ่มก่อน';

type Answer = Partial<CommandResult> | void;

export function startGroupMission(game: Game, player: Player, missionId: unknown): Answer {
  const group = groupOf(game, player.id);
  const mission = own(GROUP_MISSIONS, missionId);
  if (!group) return refuse(ALONE);
  if (group.leader !== player.id) return refuse('หัวหน้ากลุ่มเป็นผู้เลือกงานใหม่');
  if (!mission) return refuse('ไม่มีงานนี้');
  // What comes back is a reason for refusing, so no text means that the mission has begun.
  const reason = beginGroupMission(game, group, mission.id);
  return reason ? refuse(reason) : { message: `เริ่มงานกลุ่ม · ${mission.name}` };
}

/** Claims the mission for the whole group, whichever member asks: all who helped are credited. */
export function claimGroupMission(game: Game, player: Player, instanceId: unknown): Answer {
  const group = groupOf(game, player.id);
  if (!group) return refuse(ALONE);
  // Closing comes before paying, as both the XP and the list of helpers are taken from what it
  // returns.
  const finished = closeGroupMission(game, group, instanceId);
  if (!finished) return refuse('งานกลุ่มยังไม่พร้อมรับผลงาน');
  earn(game, group, player.id, finished.xp);
  for (const id of finished.helpers) {
    // A helper who can't be found by id is skipped, and the others still get their credit.
    const helper = game.everybody[id];
    if (helper) achieve(game, helper, 'groupMissions');
  }
  return { message: `กลุ่มได้รับ ${finished.xp} EXP` };
}

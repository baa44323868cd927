import { CANAL_QUESTS } from '../../shared/districts/canal77.ts';
import { awardSkillXp } from '../../shared/economy/skill-xp.ts';
import { own } from '../../shared/kit/own.ts';
import { noteCanal, recordOf, showCanal } from '../simulation/town/canal.ts';
import { refuse, type Handlers, type Player } from '../simulation/game.ts';
import { join, RING_HOST, surrender } from '../simulation/fighting/ring.ts';
import { tell } from '../simulation/tell.ts';

const talksTo = ({ self }: Player, id: string): boolean => self.interaction?.id === id;

/** Favours for the people of the canal, and the fights in their warehouse. */
export const canal = {
  canal77: (game, player, { action, questId }) => {
    const { self } = player;
    const quest = own(CANAL_QUESTS, questId);
    if (!quest) return refuse('ไม่มีภารกิจนี้');
    const { accepted, ready, completed } = recordOf(self, quest.id);
    if (completed) return refuse('ทำภารกิจนี้ไปแล้ว');
    if (action === 'accept') {
      if (!talksTo(player, quest.giver)) return refuse('คุยกับผู้มอบภารกิจก่อน');
      if (quest.prerequisite && !recordOf(self, quest.prerequisite).completed) return refuse('ภารกิจนี้ยังไม่ปลดล็อก');
      if (!accepted) noteCanal(self, quest.id, { accepted: true });
    } else {
      if (!talksTo(player, quest.turnIn)) return refuse('ส่งภารกิจกับผู้รับภารกิจ');
      if (!ready) return refuse('ภารกิจยังไม่ครบ');
      noteCanal(self, quest.id, { completed: true, completedAt: game.time });
      awardSkillXp(self, 'combat', quest.rewardXp, game.clock());
      tell(game, player, `จบภารกิจ · ${quest.name} · ความชำนาญต่อสู้ +${quest.rewardXp} XP`, 'good');
    }
    showCanal(game, player);
  },

  fight77: (game, player, { action }) => {
    const done =
      action === 'surrender'
        ? surrender(game, player)
        : talksTo(player, RING_HOST)
          ? join(game, player)
          : refuse('ลงชื่อกับพี่สิงห์ก่อน');
    showCanal(game, player);
    return done;
  },
} satisfies Partial<Handlers>;

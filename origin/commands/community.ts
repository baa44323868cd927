import { craneGifts, MOST_AT_ONCE } from '../../shared/districts/crane-gifts.ts';
import { CRANE_CAMPAIGN } from '../../shared/districts/expansion-community.ts';
import { EXPANSION_ENTRY } from '../../shared/districts/expansion-route-gate.ts';
import { own } from '../../shared/kit/own.ts';
import { remove } from '../simulation/goods/bag.ts';
import { beginShift, campaignOf, donate } from '../simulation/town/campaign.ts';
import { refuse, type Handlers } from '../simulation/game.ts';

/** What players do for everybody: repairing the port's crane, and giving material for the town's buildings. */
export const community = {
  cityConstruction: () => refuse('กิจกรรมอัปเมืองปิดแล้ว'),

  expansionCommunity: (game, player, { action, revision, itemType = '', amount = 0 }) => {
    const { self } = player;
    const campaign = campaignOf(game);
    if (!campaign) return refuse('ตอนนี้ไม่มีภารกิจส่วนรวมที่ท่าเรือ');
    if (self.interaction?.id !== EXPANSION_ENTRY.engineerId) return refuse('คุยกับช่างพราวที่ท่าเรือก่อน');
    if (action === 'work') {
      if (campaign.phase !== 'repair') return refuse('ตอนนี้ยังไม่ถึงเวลาซ่อมเครน');
      if (own(campaign.workers, player.id)) return refuse('คุณกำลังซ่อมเครนอยู่');
      if (Object.keys(campaign.workers).length >= CRANE_CAMPAIGN.maxWorkers) return refuse('จุดซ่อมเต็ม รอสักครู่');
      return beginShift(game, campaign, player) ? undefined : refuse('เดินเข้าไปใกล้ช่างพราวก่อน');
    }
    const goal = own(CRANE_CAMPAIGN.materials, itemType);
    if (action !== 'donate' || !goal || campaign.phase !== 'supplies') return refuse('ตอนนี้ยังไม่รับวัสดุนี้');
    const missing = goal - (campaign.donated[itemType] ?? 0);
    const gifts = craneGifts(self, itemType);
    if (!Number.isInteger(amount) || amount < 1 || amount > MOST_AT_ONCE) return refuse('จำนวนไม่ถูกต้อง');
    // Others may have given some meanwhile: nobody gives more than is needed.
    if (missing < amount || gifts.length < amount)
      return refuse(revision === campaign.revision ? 'วัสดุไม่พอ' : 'ยอดวัสดุเปลี่ยนไป กรุณาลองใหม่');
    remove(
      self,
      gifts.slice(0, amount).map(({ id }) => id),
    );
    donate(campaign, itemType, amount);
  },
} satisfies Partial<Handlers>;

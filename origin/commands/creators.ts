import { AURA_PRICE, AURAS } from '../../shared/items/customization.ts';
import { assign } from '../../shared/kit/assign.ts';
import { grouped } from '../../shared/kit/numbers.ts';
import { own } from '../../shared/kit/own.ts';
import { CREATOR_CAMPAIGN, type CreatorSubmission, normalizeClipLink } from '../../shared/progress/content-creator.ts';
import type { ActionOf, CommandResult, Fields } from '../../shared/types/commands.ts';
import { talkTo } from '../simulation/moving/errands.ts';
import { NO_DIAMONDS, newId, refuse, type Game, type Handlers, type Player } from '../simulation/game.ts';
import { clipsOf, NOTE_LENGTH } from '../simulation/social/clips.ts';
import { type Titles, titlesOf } from '../simulation/social/titles.ts';
import { payDiamonds } from './shops.ts';

const LOCKED = 'ยังไม่ปลดล็อก';
const TITLE_LENGTH = [3, 100] as const;

type Deed = (game: Game, player: Player, fields: Fields<'creator'>) => CommandResult | undefined | void;

/** The creators' programme, and the titles and auras that players show. */
export const creators = {
  creator: (game, player, fields) => {
    const deed = own(DEEDS, fields.action);
    return deed ? deed(game, player, fields) : refuse('ไม่มีรายการแบบนี้');
  },

  aura: (_game, player, { aura, purchase }) => {
    const { self } = player;
    const id = String(aura);
    if (!own(AURAS, id)) return refuse('ไม่มีออร่านี้');
    const owned = self.ownedAuras ?? [];
    if (id !== 'none' && !owned.includes(id)) {
      if (purchase !== true) return refuse(LOCKED);
      if (!payDiamonds(self, AURA_PRICE)) return refuse(NO_DIAMONDS);
      self.ownedAuras = [...owned, id];
    }
    self.aura = id;
    // Only one aura shows at a time: choosing this one takes the others off.
    wear(player, { creatorAuraEquipped: false, diamondAuraEquipped: false });
  },
} satisfies Partial<Handlers>;

const wear = (player: Player, choice: Titles): void => void assign(titlesOf(player), choice);

/** Wraps a choice that only players who own the title or aura may make. */
const worn =
  (allowed: (player: Player) => unknown, choice: (enabled: boolean) => Titles): Deed =>
  (_game, player, { enabled }) =>
    allowed(player) ? wear(player, choice(enabled === true)) : refuse(LOCKED);

const isCreator = ({ titles }: Player): unknown => titles?.creatorBannerOwned;
const isPremium = ({ self }: Player): unknown => self.premium;
const isSupporter = ({ self }: Player): unknown => self.supporter;

const DEEDS: Readonly<Record<ActionOf<'creator'>, Deed>> = {
  open: (_game, player) => {
    if (player.self.introQuestLock) return refuse('คุยกับลุงมั่นให้จบก่อน');
    talkTo(player, { id: CREATOR_CAMPAIGN.npcId, kind: 'creator' });
  },

  submit: (game, player, { title, url, note }) => {
    const { titles, self } = player;
    const submissions = clipsOf(game);
    const name = String(title ?? '').trim();
    const words = String(note ?? '').trim();
    const link = linkIn(url);
    if (titles?.creatorBannerOwned || titles?.creatorMail?.length) return refuse('คุณได้รับรางวัลนี้แล้ว');
    if (submissions.some(({ playerId, status }) => playerId === player.id && status === 'pending'))
      return refuse('มีผลงานรอตรวจอยู่แล้ว');
    if (name.length < TITLE_LENGTH[0] || name.length > TITLE_LENGTH[1])
      return refuse(`ชื่อผลงานต้องยาว ${TITLE_LENGTH.join('–')} ตัวอักษร`);
    if (words.length > NOTE_LENGTH) return refuse(`เล่าเกี่ยวกับคลิปได้ไม่เกิน ${grouped(NOTE_LENGTH)} ตัวอักษร`);
    if (typeof link !== 'string') return link;
    if (submissions.some((other) => other.url === link && other.status !== 'rejected')) return refuse('คลิปนี้ส่งเข้ามาแล้ว');
    const submission: CreatorSubmission = {
      id: newId(game),
      playerId: player.id,
      playerName: self.name,
      title: name,
      url: link,
      note: words,
      status: 'pending',
      submittedAt: game.clock(),
    };
    game.city.clips = [...submissions, submission];
  },

  claim: (game, player, { mailId }) => {
    const titles = titlesOf(player);
    const mail = titles.creatorMail?.find(({ id }) => id === mailId);
    if (!mail) return refuse('ไม่พบจดหมายนี้');
    if (mail.claimedAt) return refuse('รับรางวัลแล้ว');
    const claimed = { ...mail, claimedAt: game.clock() };
    wear(player, {
      creatorMail: titles.creatorMail!.map((one) => (one === mail ? claimed : one)),
      creatorBannerOwned: true,
      creatorRewardNotice: { id: newId(game) },
    });
  },

  rewardNotice: (_game, player, { noticeId, equip }) => {
    if (player.titles?.creatorRewardNotice?.id !== noticeId) return undefined;
    wear(player, {
      creatorRewardNotice: null,
      ...(equip === true && { creatorBannerEquipped: true, creatorAuraEquipped: true }),
    });
  },

  equip: worn(isCreator, (on) => ({ creatorBannerEquipped: on })),
  auraEquip: worn(isCreator, (on) => ({ creatorAuraEquipped: on })),
  diamondAura: worn(isSupporter, (on) => ({ diamondAuraEquipped: on, ...(on && { creatorAuraEquipped: false }) })),
  // Taking off a golden or diamond name leaves a plain one, not the next best that the player owns.
  diamondTitle: worn(isSupporter, (on) =>
    on
      ? { diamondTitleEquipped: true, creatorBannerEquipped: false }
      : { diamondTitleEquipped: false, premiumTitleEquipped: false },
  ),
  premiumTitle: worn(isPremium, (on) =>
    on
      ? { premiumTitleEquipped: true, diamondTitleEquipped: false, creatorBannerEquipped: false }
      : { premiumTitleEquipped: false },
  ),
};

function linkIn(url: unknown): string | CommandResult {
  try {
    return normalizeClipLink(url);
  } catch (error) {
    return refuse((error as Error).message);
  }
}

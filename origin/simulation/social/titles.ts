/*
 * Works out the name style, aura and banner that others see from a player's titles and paid
 * periods. `followTitles` derives them afresh from the game's time at each call, so something that
 * has run out disappears at the next one.
 */
import { premiumActive } from '../../../shared/economy/trade.ts';
import { assign } from '../../../shared/kit/assign.ts';
import { own } from '../../../shared/kit/own.ts';
import {
  activeNameStyle,
  CREATOR_BANNER,
  CREATOR_TITLE,
  type CreatorPlayer,
  type NameStyle,
} from '../../../shared/progress/content-creator.ts';
import type { Game, Player } from '../game.ts';
import { groupOf } from './groups.ts';

/** How a player's name and aura look to everybody, by what they own and choose to show. */

export type Titles = Omit<CreatorPlayer, 'id' | 'paymentHold' | 'premiumUntil' | 'supporterUntil'>;

/**
 * Creates the record on first use, so that callers can write to what they get.
 */
export const titlesOf = (player: Player): Titles => (player.titles ??= {});

/**
 * The paid periods are kept on `self`; set after the spread, they win over anything in `titles`.
 */
export const entitled = ({ id, self, titles }: Player): CreatorPlayer => ({
  ...titles,
  id,
  paymentHold: self.paymentHold,
  premiumUntil: self.premiumUntil,
  supporterUntil: self.supporterUntil,
});

/** Titles by name style, as name plates know them. */
const TITLES: Partial<Record<NameStyle, string>> = { creator: CREATOR_TITLE, diamond: 'Diamond Supporter' };

export function followTitles(game: Game): void {
  for (const player of game.players.values()) {
    const { self, titles = {} } = player;
    const premium = premiumActive(self, game.time);
    const supporter = premium && (self.supporterUntil ?? 0) > game.time;
    const style = activeNameStyle(entitled(player), game.time);
    // The creator aura needs the banner too, and displaces the supporter aura, which is on unless
    // switched off explicitly.
    const creatorAura = !!titles.creatorBannerOwned && !!titles.creatorAuraEquipped;
    assign(self, {
      premium,
      supporter,
      creatorTitle: style && own(TITLES, style),
      premiumName: style === 'premium',
      supporterName: style === 'diamond',
      creatorAura,
      supporterAura: supporter && titles.diamondAuraEquipped !== false && !creatorAura,
      banner: style === 'creator' ? CREATOR_BANNER : (groupOf(game, player.id)?.banner ?? null),
    });
  }
}

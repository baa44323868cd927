/*
 * Changes who a player is and how they look: the look itself, the fashion worn over the gear, and
 * the name. The three handlers work alone, sharing no more than the player's own state. They
 * refuse before they take or change anything, so a refused command costs no credit, ticket or
 * diamonds.
 */
import { isDeepStrictEqual } from 'node:util';
import { FASHIONS, isColor, normalizeLook, validLook } from '../../shared/items/customization.ts';
import { ticketsOf } from '../../shared/items/tickets.ts';
import { own } from '../../shared/kit/own.ts';
import { NAME_CHANGE, normalizedPlayerName, playerNameHelp } from '../../shared/people/name-change.ts';
import type { Appearance } from '../../shared/types/appearance.ts';
import type { EquipmentKind } from '../../shared/types/item.ts';
import { isSafePosition } from '../../shared/world/world.ts';
import { remove, showClothes } from '../simulation/goods/bag.ts';
import { HELD, NO_DIAMONDS, refuse, type Handlers } from '../simulation/game.ts';
import { isNameTaken } from '../simulation/social/people.ts';

/** Who a player is, and how they look. */
export const person = {
  appearance: (_game, { self }, { appearance }) => {
    const credits = self.appearanceCredits ?? 0;
    if (self.paymentHold || credits < 1) return refuse('ไม่มีสิทธิ์เปลี่ยนรูปลักษณ์');
    if (!isSafePosition(self)) return refuse('เปลี่ยนรูปลักษณ์ได้ในพื้นที่ปลอดภัย');
    if (!validLook(appearance)) return refuse('รูปลักษณ์ไม่ถูกต้อง');
    // Both looks are normalized before they are compared, so a request that differs just in form
    // counts as the same look and uses up no credit.
    const look = normalizeLook(appearance as Appearance);
    if (isDeepStrictEqual(look, normalizeLook(self.appearance))) return refuse('รูปลักษณ์นี้เหมือนเดิม ไม่ใช้สิทธิ์');
    self.appearance = look;
    self.appearanceCredits = credits - 1;
  },

  /** Sets the fashion piece worn over the gear in a slot; without one the gear shows. */
  avatar: (_game, { self }, { slot, item, color }) => {
    // Takes the slot's present piece out of the copy. Without an item, the remaining pieces are
    // stored as they are, which bares that slot.
    const { [slot as EquipmentKind]: _, ...others } = self.avatar ?? {};
    const piece = own(FASHIONS, item);
    // A piece has to belong to the slot that was named and be in the player's wardrobe; an unknown
    // item has no slot to match.
    if (item && (piece?.slot !== slot || !self.wardrobe?.includes(item))) return refuse('ยังไม่มีชุดนี้');
    self.avatar = item ? { ...others, [piece!.slot]: { type: item, ...(isColor(color) && { color }) } } : others;
    showClothes(self);
  },

  changeName: (game, player, { name: wanted, currency }) => {
    const { self } = player;
    const name = normalizedPlayerName(wanted);
    if (!name) return refuse(playerNameHelp(wanted));
    if (name === self.name) return refuse('นี่คือชื่อเดิม');
    if (isNameTaken(game.everybody, name, player)) return refuse('ชื่อนี้มีผู้ใช้แล้ว');
    if (self.paymentHold) return refuse(HELD);
    // A currency other than 'diamonds' uses up the first ticket. A player who pays with diamonds
    // keeps their tickets.
    const ticket = ticketsOf(self, NAME_CHANGE.item)[0];
    if (currency === 'diamonds') {
      if (self.diamonds < NAME_CHANGE.diamonds) return refuse(NO_DIAMONDS);
      self.diamonds -= NAME_CHANGE.diamonds;
    } else if (ticket) remove(self, [ticket.id]);
    else return refuse('ไม่มีใบเปลี่ยนชื่อ');
    self.name = name;
  },
} satisfies Partial<Handlers>;

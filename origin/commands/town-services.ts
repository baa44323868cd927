import { DAY_MS } from '../../shared/economy/thai-day.ts';
import { TOWN } from '../../shared/body/town.ts';
import { isColor } from '../../shared/items/customization.ts';
import { barberPrice } from '../../shared/town/barber.ts';
import { FORTUNE_CARDS, FORTUNE_RULES, fortuneDay, fortuneView } from '../../shared/town/fortune.ts';
import { validRigHair } from '../../shared/town/rig-appearance.ts';
import { goToBed, goToMat, goToTable, savePoint } from '../simulation/town/activities.ts';
import { carry, hasRoom, mint, pay } from '../simulation/goods/bag.ts';
import { BAG_FULL, NO_GOLD, refuse } from '../simulation/game.ts';
import { callLift } from '../simulation/moving/lift.ts';
import { objectHere } from '../simulation/places.ts';
import { tell, tellPickup } from '../simulation/tell.ts';
import type { Service } from './service.ts';

const rest: Service = (game, player, { target }) => goToBed(game, player, objectHere(player, target)?.bedIndex);

export const bed = { rest };

const meal: Service = (game, player, { menu }) =>
  menu === 'free' ? refuse('ไม่มีเมนูนี้') : goToTable(game, player, String(menu));

const freeMeal: Service = (game, player) => goToTable(game, player, 'free');

/** Packed rice for the road, paid in scrap. */
const takeaway: Service = (game, player) => {
  const { self } = player;
  const scrap = self.inventory.filter(({ type, locked }) => type === 'scrap' && !locked).slice(0, TOWN.takeawayScrap);
  if (scrap.length < TOWN.takeawayScrap) return refuse('เศษวัสดุไม่พอ');
  const rice = [mint(game, 'food')];
  const left = self.inventory.filter((unit) => !scrap.includes(unit));
  if (!hasRoom({ ...self, inventory: left }, rice)) return refuse(BAG_FULL);
  carry(self, [...left, ...rice]);
  tellPickup(game, player, rice);
};

export const kitchen = { meal, freeMeal, takeaway };

const save: Service = (game, player) => {
  savePoint(player.self);
  tell(game, player, 'ตั้งจุดเซฟที่นี่แล้ว', 'good');
};

export const savePoints = { save };

const train: Service = (game, player, { continuous }) => goToMat(game, player, continuous === true);

export const coach = { train, save };

/** Changes the hairstyle: the first time is free, and keeping the same hair costs nothing. */
const style: Service = (_game, { self }, { rigHairId, hairColor }) => {
  if (!validRigHair(self.appearance?.gender, rigHairId) || !isColor(hairColor)) return refuse('ทรงผมหรือสีไม่ถูกต้อง');
  const { rigHairId: style, hairColor: color } = self.appearance ?? {};
  if (rigHairId === style && hairColor.toLowerCase() === color?.toLowerCase()) return refuse('ผมของคุณเป็นทรงและสีนี้อยู่แล้ว');
  if (!pay(self, barberPrice(self))) return refuse(NO_GOLD);
  self.barberFreeUsed = true;
  self.appearance = { ...self.appearance, rigHairId, hairColor };
};

export const barber = { style };

const read: Service = (game, player) => {
  const now = game.clock();
  if (!fortuneView(player, now).available) return refuse('วันนี้ดูดวงแล้ว กลับมาใหม่พรุ่งนี้');
  if (!pay(player.self, FORTUNE_RULES.priceGold)) return refuse(NO_GOLD);
  const type = game.random() < FORTUNE_RULES.buffProbability ? 'buff' : 'warning';
  const cards = FORTUNE_CARDS.filter((card) => card.type === type);
  const { id: cardId } = cards[Math.floor(game.random() * cards.length)]!;
  player.fortune = { cardId, day: fortuneDay(now), until: now + DAY_MS };
  player.self.fortune = { ...fortuneView(player, now) };
};

export const fortuneTeller = { read };

const floor: Service = (game, player, { floor: wanted }) => callLift(game, player, wanted);

export const lift = { floor };

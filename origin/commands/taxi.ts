import { RULES } from '../../shared/items/rules.ts';
import { availableTaxiDestinations, MOTORBIKE_TAXIS, taxiFare } from '../../shared/town/motorbike-taxi.ts';
import { distance, getMap, MAPS } from '../../shared/world/world.ts';
import { pay } from '../simulation/bag.ts';
import { mayPassBlockade } from '../simulation/campaign.ts';
import { refuse, type Handler } from '../simulation/game.ts';
import { showVehicles } from '../simulation/garage/garage.ts';
import { board } from '../simulation/taxi.ts';

export const taxi: Record<string, Handler> = {
  motorbikeTaxi: (game, player, { destination: wanted }) => {
    const { self, garage, taxi: ride } = player;
    const driver = MOTORBIKE_TAXIS.find(({ id, mapId }) => id === self.interaction?.id && mapId === self.mapId);
    const destination = driver && availableTaxiDestinations(driver, MAPS).find(({ id }) => id === wanted);
    if (!driver || distance(driver, self) > RULES.interactionRange + 1) return refuse('เดินมาคุยกับคนขับวินก่อน');
    if (!destination) return refuse('วินคันนี้ไม่ไปที่นั่น');
    if (self.dead || garage?.ride || ride) return refuse('ตอนนี้นั่งวินไม่ได้');
    const isBeyond = getMap(destination.mapId).expansion && !driver.expansion;
    if (isBeyond && !mayPassBlockade(game, player)) return refuse('ถนนจากท่าเรือยังถูกตู้คอนเทนเนอร์ขวางอยู่');
    if (!pay(self, taxiFare(driver, destination))) return refuse('เงินไม่พอจ่ายค่าโดยสาร');
    board(game, player, driver, destination);
    showVehicles(game, player);
  },
};

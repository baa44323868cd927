import { availableTaxiDestinations, MOTORBIKE_TAXIS, taxiFare } from '../../shared/town/motorbike-taxi.ts';
import { MAPS } from '../../shared/world/world.ts';
import { pay } from '../simulation/goods/bag.ts';
import { refuse, type Handlers } from '../simulation/game.ts';
import { showVehicles } from '../simulation/garage/garage.ts';
import { isBeyondBlockade, mayPassBlockade } from '../simulation/moving/road.ts';
import { board } from '../simulation/moving/taxi.ts';
import { isBeside } from '../simulation/moving/steps.ts';

export const taxi = {
  motorbikeTaxi: (game, player, { destination: wanted }) => {
    const { self, garage, taxi: ride } = player;
    const driver = MOTORBIKE_TAXIS.find(({ id, mapId }) => id === self.interaction?.id && mapId === self.mapId);
    const destination = driver && availableTaxiDestinations(driver, MAPS).find(({ id }) => id === wanted);
    if (!driver || !isBeside(self, driver)) return refuse('เดินมาคุยกับคนขับวินก่อน');
    if (!destination) return refuse('วินคันนี้ไม่ไปที่นั่น');
    if (self.dead || garage?.ride || ride) return refuse('ตอนนี้นั่งวินไม่ได้');
    if (isBeyondBlockade(destination.mapId) && !isBeyondBlockade(driver.mapId) && !mayPassBlockade(game, player))
      return refuse('ถนนจากท่าเรือยังถูกตู้คอนเทนเนอร์ขวางอยู่');
    if (!pay(self, taxiFare(driver, destination))) return refuse('เงินไม่พอจ่ายค่าโดยสาร');
    board(game, player, driver, destination);
    showVehicles(game, player);
  },
} satisfies Partial<Handlers>;

/*
 * Sends a player's request at a counter to the function that carries it out. The object named by
 * the command must offer a service and the living player must be beside it; its kind and the
 * requested action then pick an entry from DEEDS, whose functions come from the shop, workshop,
 * pet and town modules. The chosen function gets the Counter as well, so that one function can
 * serve counters with different goods.
 */
import type { CounterProfile } from '../../shared/crafting/counter-profile.ts';
import { expansionServiceProfile } from '../../shared/crafting/expansion-services.ts';
import { own } from '../../shared/kit/own.ts';
import type { CounterKind, Fields, ServiceAction } from '../../shared/types/commands.ts';
import { refuse, type Game, type Handler, type Handlers, type Player } from '../simulation/game.ts';
import { objectHere } from '../simulation/places.ts';
import { petShop } from './pets.ts';
import { boutique, diamondShop, supplies, trade } from './shops.ts';
import { barber, bed, coach, fortuneTeller, kitchen, lift, savePoints } from './town-services.ts';
import { workshop } from './workshop.ts';
import { isBeside } from '../simulation/moving/steps.ts';

/** The counter that a player stands at: its kind, and the list of goods or recipes that it is bound to. */
export interface Counter {
  service: string;
  profile?: CounterProfile;
}

/** One action of a counter. */
export type Service = (game: Game, player: Player, fields: Fields<'service'>, counter: Counter) => ReturnType<Handler>;

const { craft, enhance, repair, salvage } = workshop;

/** The actions of each kind of counter. Those of the hub share the town's, and some have more. */
const DEEDS: { readonly [Kind in CounterKind]: Readonly<Record<ServiceAction<Kind>, Service>> } = {
  shop: { ...trade, ...boutique },
  pharmacy: trade,
  pharmacyCraft: { craft },
  workshop: { craft, ...trade },
  enhancer: { enhance, repair },
  salvage: { salvage },
  workshopSupply: supplies,
  cashShop: diamondShop,
  inn: bed,
  restaurant: kitchen,
  training: coach,
  petShop,
  barber,
  fortune: fortuneTeller,
  'bangphlat-enhancement': supplies,
  'bangphlat-foodShop': { meal: kitchen.meal },
  'bangphlat-reception': savePoints,
  'bangphlat-elevator': lift,
};

const deedOf = (kind: string, action: ServiceAction | undefined): Service | undefined => {
  // An unknown kind or action ends in undefined, which the handler turns into a refusal.
  const deeds: Partial<Record<ServiceAction, Service>> | undefined = own(DEEDS, kind);
  return deeds && own(deeds, action);
};

export const service = {
  service: (game, player, fields) => {
    const { self } = player;
    const object = objectHere(player, fields.target);
    if (!object?.service || self.dead || !isBeside(self, object)) return refuse('เดินเข้าไปคุยที่เคาน์เตอร์ก่อน');
    const profile = expansionServiceProfile(object.service);
    // A counter with a profile passes on the profile's service, not its own kind.
    const counter = { service: profile?.service ?? object.service, profile };
    // The object's own kind goes first, then the service it is bound to: bangphlat-foodShop has
    // only meal of its own, so any other action is looked up under its profile's service.
    const deed = deedOf(object.service, fields.action) ?? deedOf(counter.service, fields.action);
    return deed ? deed(game, player, fields, counter) : refuse('เคาน์เตอร์นี้ไม่มีบริการนี้');
  },
} satisfies Partial<Handlers>;

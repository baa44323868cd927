import type { ItemUnit } from './item.ts';
import type { MovementState } from './self.ts';
import type { StateSnapshot } from './snapshot.ts';
import type { Point } from './world.ts';

/** What a command's field may hold. */
export interface FieldKinds {
  text: string;
  number: number;
  flag: boolean;
  texts: readonly string[];
  record: object;
  /** Nothing is a choice as well: no pet, no picture. */
  choice: string | null;
  /** None at all means everything, which an empty list doesn't. */
  selection: readonly string[] | null;
}

export type FieldKind = keyof FieldKinds | readonly string[];

/** What one may ask of those who serve across a counter, by their trade. The server has an answer to each. */
export const COUNTERS = {
  shop: ['buy', 'sell', 'fashion'],
  pharmacy: ['buy', 'sell'],
  pharmacyCraft: ['craft'],
  workshop: ['craft', 'buy', 'sell'],
  enhancer: ['enhance', 'repair'],
  salvage: ['salvage'],
  workshopSupply: ['buyEnhanceStone', 'buyRareEnhanceStone', 'buyWard'],
  cashShop: ['exchangeGold', 'buyWard', 'buyNameTicket', 'buyGroupAppearanceTicket'],
  inn: ['rest'],
  restaurant: ['meal', 'freeMeal', 'takeaway'],
  training: ['train', 'save'],
  petShop: ['adopt'],
  barber: ['style'],
  fortune: ['read'],
  // The hub's counters share the work of the town's, and some do more.
  'bangphlat-enhancement': ['buyEnhanceStone', 'buyRareEnhanceStone', 'buyWard'],
  'bangphlat-foodShop': ['meal'],
  'bangphlat-reception': ['save'],
  'bangphlat-elevator': ['floor'],
} as const;

export type CounterKind = keyof typeof COUNTERS;
export type ServiceAction<Kind extends CounterKind = CounterKind> = (typeof COUNTERS)[Kind][number];

const SERVICES = Object.values(COUNTERS).flat() as readonly ServiceAction[];

/**
 * Every command with the fields that it knows. Pages can send no others; the server refuses a value of another kind at
 * the door. A list names all that the field may say. Any field may be missing.
 */
export const COMMANDS = {
  keys: { x: 'number', y: 'number' },
  move: { x: 'number', y: 'number' },
  interact: { target: 'text' },
  lootOpen: { target: 'text' },
  target: { target: 'text' },
  autoAttack: { enabled: 'flag' },
  attack: {},
  autoConsumableSettings: { settings: 'record' },
  sprint: { enabled: 'flag' },

  arrived: {},
  channel: { channel: 'number' },
  sitRest: {},
  devCoding: {},
  cancelRest: {},
  stopTraining: {},
  cancelRestaurantMeal: {},

  talk: { target: 'text', topic: 'text' },
  closeInteraction: {},
  introComplete: {},
  introRecover: {},
  questAccept: { questId: 'text' },
  questTurnIn: { questId: 'text' },

  appearance: { appearance: 'record' },
  avatar: { slot: 'text', item: 'text', color: 'text' },
  changeName: { name: 'text', currency: 'text' },

  equip: { itemId: 'text' },
  use: { itemId: 'text' },
  quickMedicine: { itemId: 'text' },
  itemLock: { itemId: 'text', locked: 'flag' },
  dye: { itemId: 'text', color: 'text' },
  drop: { itemId: 'text', all: 'flag', itemIds: 'texts', destroyBound: 'flag' },
  inventoryConsolidate: {},
  lootTake: { target: 'text', itemId: 'text', mode: 'text' },

  warehouse: {
    action: [
      'deposit',
      'depositAll',
      'withdraw',
      'depositGold',
      'withdrawGold',
      'depositDiamonds',
      'withdrawDiamonds',
      'upgrade',
    ],
    revision: 'number',
    itemIds: 'texts',
    amount: 'number',
    currency: 'text',
  },
  market: {
    action: ['list', 'cancel', 'buy', 'collect', 'claim', 'postBuyOrder', 'cancelBuyOrder', 'fillBuyOrder'],
    listingId: 'text',
    orderId: 'text',
    itemId: 'text',
    itemIds: 'texts',
    itemType: 'text',
    quantity: 'number',
    price: 'number',
    diamondPrice: 'number',
    currency: 'text',
    amount: 'number',
  },
  tradeInvite: { target: 'text' },
  tradeAccept: { tradeId: 'text' },
  tradeCancel: { tradeId: 'text' },
  tradeOffer: { tradeId: 'text', itemIds: 'texts', coins: 'number' },
  tradeLock: { tradeId: 'text', revision: 'number' },
  tradeUnlock: { tradeId: 'text' },
  tradeConfirm: { tradeId: 'text', revision: 'number' },
  tradeChat: { tradeId: 'text', text: 'text' },

  service: {
    target: 'text',
    action: SERVICES,
    // Buying and selling.
    item: 'text',
    quantity: 'number',
    itemId: 'text',
    itemIds: 'texts',
    all: 'flag',
    source: 'text',
    warehouseRevision: 'number',
    currency: 'text',
    // At the workbench.
    recipe: 'text',
    expectedLevel: 'number',
    protectionId: 'choice',
    materialId: 'text',
    // What else a town offers.
    menu: 'text',
    continuous: 'flag',
    rigHairId: 'text',
    hairColor: 'text',
    floor: 'text',
    pet: 'text',
    payment: 'text',
  },

  survivorRole: {
    action: ['use', 'select', 'configure', 'savePreset', 'loadPreset', 'useSkill', 'useObject', 'recoverSupplies'],
    role: 'text',
    slots: 'texts',
    specialization: 'choice',
    talents: 'record',
    ranks: 'record',
    index: 'number',
    name: 'text',
    objectId: 'text',
    // A skill, and what it was aimed at.
    skillId: 'text',
    target: 'text',
    x: 'number',
    y: 'number',
    itemIds: 'texts',
    materialType: 'text',
    objective: 'text',
    itemId: 'text',
  },
  survivorProgress: {
    action: ['deliverFishOrder', 'equipTitle', 'startGroupMission', 'claimGroupMission'],
    titleId: 'choice',
    missionId: 'text',
    instanceId: 'text',
  },
  radioRescue: {
    action: ['start', 'join', 'leave', 'work', 'handoff', 'claim'],
    missionId: 'text',
    tier: 'text',
    objective: 'text',
    itemId: 'text',
    target: 'text',
  },
  weaponSkill: { skillId: 'text', targetId: 'text' },
  supplyDelivery: { action: ['next'], page: 'number', revision: 'number' },
  loginReward: { minutes: 'number', day: 'number' },
  dailyLoginReward: { day: 'number', month: 'text', date: 'number' },

  canal77: { action: ['accept', 'submit'], questId: 'text' },
  fight77: { action: ['join', 'surrender'] },
  dungeon: {
    action: ['create', 'invite', 'accept', 'decline', 'start', 'leave', 'route', 'claim', 'exchange'],
    target: 'text',
    route: 'text',
    offer: 'text',
    itemIds: 'texts',
  },
  cityConstruction: { action: ['donate', 'claim'], revision: 'number', amount: 'number', level: 'number' },
  expansionCommunity: { action: ['donate', 'work'], revision: 'number', itemType: 'text', amount: 'number' },

  vehicle: {
    action: [
      'mount',
      'dismount',
      'setPreferred',
      'install',
      'removeBattery',
      'storeCargo',
      'takeCargo',
      'assembleMini',
      'chargeMini',
      'insertPart',
      'removePart',
      'assemble',
      'buyDiamond',
      'buyBattery',
      'buySlotGold',
      'buySlotDiamond',
      'charge',
      'collect',
    ],
    vehicleId: 'text',
    batteryId: 'text',
    itemId: 'text',
    slot: 'number',
    item: 'text',
  },
  motorbikeTaxi: { destination: 'text' },
  pet: {
    action: ['filter', 'select'],
    pet: 'choice',
    slot: 'text',
    category: 'text',
    grade: 'text',
    collectGold: 'flag',
    itemTypes: 'selection',
    itemFilterEnabled: 'flag',
    itemFilterMode: 'text',
  },
  fishing: {
    action: ['buy', 'sell', 'use', 'cast', 'cancel'],
    itemType: 'text',
    quantity: 'number',
    useBait: 'flag',
    auto: 'flag',
    itemId: 'text',
  },

  chat: {
    channel: 'text',
    text: 'text',
    playerId: 'text',
    intent: 'text',
    itemId: 'text',
    itemType: 'text',
    price: 'number',
    currency: 'text',
    quantity: 'number',
    rarity: 'text',
    enhancement: 'number',
  },
  chatDetail: { messageId: 'text' },
  friend: { action: ['add', 'accept', 'decline', 'cancel', 'remove'], name: 'text', playerId: 'text' },
  friendChat: { action: ['send', 'read'], playerId: 'text', text: 'text', throughId: 'text' },

  group: {
    action: [
      'create',
      'accept',
      'decline',
      'apply',
      'cancelApplication',
      'chat',
      'donate',
      'leave',
      'invite',
      'transfer',
      'kick',
      'approveApplication',
      'rejectApplication',
      'upgrade',
      'privacy',
      'profile',
      'profileImage',
    ],
    name: 'text',
    groupId: 'text',
    playerId: 'text',
    requestId: 'text',
    text: 'text',
    amount: 'number',
    passive: 'text',
    expectedRank: 'number',
    hidden: 'flag',
    description: 'text',
    image: 'choice',
  },
  banner: { pattern: 'text', emblem: 'text', color: 'text' },
  groupStorage: {
    action: ['deposit', 'withdraw', 'upgradeEarned', 'upgradePaid'],
    groupId: 'text',
    revision: 'number',
    itemIds: 'texts',
  },

  creator: {
    action: [
      'open',
      'submit',
      'claim',
      'rewardNotice',
      'equip',
      'auraEquip',
      'diamondAura',
      'diamondTitle',
      'premiumTitle',
    ],
    source: 'text',
    title: 'text',
    url: 'text',
    note: 'text',
    mailId: 'text',
    noticeId: 'text',
    equip: 'flag',
    enabled: 'flag',
  },
  aura: { aura: 'text', purchase: 'flag' },
} as const satisfies Readonly<Record<string, Readonly<Record<string, FieldKind>>>>;

export type CommandType = keyof typeof COMMANDS;

type FieldsIn<Row> = {
  -readonly [Field in keyof Row]?: Row[Field] extends keyof FieldKinds
    ? FieldKinds[Row[Field]]
    : Row[Field] extends readonly (infer Word)[]
      ? Word
      : never;
};

/** What the commands of these types carry. */
export type Fields<Type extends CommandType> = Type extends CommandType ? FieldsIn<(typeof COMMANDS)[Type]> : never;

/** What a command may ask for. */
export type ActionOf<Type extends CommandType> = NonNullable<
  Fields<Type> extends { action?: infer Word extends string } ? Word : never
>;

/** What stands around every command. */
export interface Envelope {
  id: string;
  mapId: string;
  outdoorChannel: number;
  inputSession?: string;
  inputSeq?: number;
  returnState: boolean;
}

export type Command<Type extends CommandType> = Envelope & { type: Type } & Fields<Type>;

/** A command as it comes from outside: its fields may hold anything. */
export type CommandRequest = Envelope & { type: string; [field: string]: unknown };

/** What the server says of a predicted movement. */
export interface Motion {
  time: number;
  era?: string;
  self: {
    id: string;
    mapId: string;
    x: number;
    y: number;
    lastWarp?: number;
    dead?: boolean;
    resting?: unknown;
    movement: MovementState;
  };
}

export interface CommandResult {
  ok: boolean;
  error?: string;
  code?: string;
  message?: string;
  state?: StateSnapshot;
  motion?: Motion;
  serverTime?: number;
  retryAfterMs?: number;
  duplicate?: boolean;
  /** Said by the page itself while the introduction holds the player. */
  introLocked?: boolean;
  pending?: boolean;

  /** What a notice in the sales chat offers or looks for, if that was the question. */
  item?: ItemUnit;
  price?: number;
  currency?: string;
  quantity?: number;
  available?: boolean;
}

/**
 * What a panel may ask for: the server's commands, and a journey, which the page makes of them. Whoever names a command
 * may send it again, and it happens once.
 */
export type Wishes = { [Type in Exclude<CommandType, 'market'>]: Fields<Type> & { id?: string } } & {
  /** The page itself asks once more for what it had no answer to. */
  market: Omit<Fields<'market'>, 'action'> & { action?: ActionOf<'market'> | 'resume'; id?: string };
  travel: { destination: string; target?: string | Partial<Point> };
};

export type Wish = keyof Wishes;

/** The one road on which a panel asks the server for anything. */
export type Send = <Type extends Wish>(
  type: Type,
  data?: Wishes[Type],
  quiet?: boolean,
  travelStep?: boolean,
) => Promise<CommandResult | undefined>;

export type Toast = (message: string, kind?: string) => void;

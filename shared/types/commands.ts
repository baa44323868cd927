import type { ItemUnit } from './item.ts';
import type { MessageKind, MovementState } from './self.ts';
import type { StateSnapshot } from './snapshot.ts';
import type { Point } from './world.ts';

/** Kinds of values that a command's field may have. */
export interface FieldKinds {
  text: string;
  number: number;
  flag: boolean;
  texts: readonly string[];
  record: object;
  /** `null` is a valid choice, too: no pet, no picture. */
  choice: string | null;
  /** `null` means everything, while an empty list means nothing. */
  selection: readonly string[] | null;
}

export type FieldKind = keyof FieldKinds | readonly string[];

/** Actions of each kind of counter. The server must have a handler for each. */
export const COUNTER_ACTIONS = {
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
  // The hub's counters share the actions of the town's, and some have more.
  'bangphlat-enhancement': ['buyEnhanceStone', 'buyRareEnhanceStone', 'buyWard'],
  'bangphlat-foodShop': ['meal'],
  'bangphlat-reception': ['save'],
  'bangphlat-elevator': ['floor'],
} as const;

export type CounterKind = keyof typeof COUNTER_ACTIONS;
export type ServiceAction<Kind extends CounterKind = CounterKind> = (typeof COUNTER_ACTIONS)[Kind][number];
/** The kinds of counters that sell from a list of goods. */
export type SellingCounter = {
  [Kind in CounterKind]: 'buy' extends ServiceAction<Kind> ? Kind : never;
}[CounterKind];

const SERVICES = Object.values(COUNTER_ACTIONS).flat() as readonly ServiceAction[];

/**
 * All commands with their fields; pages can't send others. The server refuses values of another kind. A list contains
 * all values that the field may have. Every field is optional.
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
    // For crafting and enhancing.
    recipe: 'text',
    expectedLevel: 'number',
    protectionId: 'choice',
    materialId: 'text',
    // For other services of a town.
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
    // For skills: the skill and its target.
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

/** The fields of these commands. */
export type Fields<Type extends CommandType> = Type extends CommandType ? FieldsIn<(typeof COMMANDS)[Type]> : never;

/** The possible `action` values of a command. */
export type ActionOf<Type extends CommandType> = NonNullable<
  Fields<Type> extends { action?: infer Word extends string } ? Word : never
>;

/** Fields that every command has. */
export interface Envelope {
  id: string;
  mapId: string;
  outdoorChannel: number;
  inputSession?: string;
  inputSeq?: number;
  returnState: boolean;
}

export type Command<Type extends CommandType> = Envelope & { type: Type } & Fields<Type>;

/** A command from outside, whose fields aren't checked yet. */
export type CommandRequest = Envelope & { type: string; [field: string]: unknown };

/** The server's answer to a predicted movement. */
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
  /** Set by the page if it heard nothing from the server, which may have acted all the same. */
  unanswered?: boolean;
  /** Set by the page if it refused the command itself because of the introduction. */
  introLocked?: boolean;
  pending?: boolean;

  /** The item of an advertisement, as an answer to a question about one. */
  item?: ItemUnit;
  price?: number;
  currency?: string;
  quantity?: number;
  available?: boolean;
}

/**
 * What a panel may ask for: the server's commands, and a journey, which the page turns into commands. With an `id` a
 * command can be repeated and still happens only once.
 */
export type Wishes = { [Type in Exclude<CommandType, 'market'>]: Fields<Type> & { id?: string } } & {
  /** With `resume` the page repeats a command that got no answer. */
  market: Omit<Fields<'market'>, 'action'> & { action?: ActionOf<'market'> | 'resume'; id?: string };
  /** The channel matters only where the map has two. */
  travel: { destination: string; target?: string | Partial<Point>; channel?: number };
};

export type Wish = keyof Wishes;

/** The only way in which panels send something to the server. */
export type Send = <Type extends Wish>(
  type: Type,
  data?: Wishes[Type],
  quiet?: boolean,
  travelStep?: boolean,
) => Promise<CommandResult | undefined>;

export type Toast = (message: string, kind?: MessageKind) => void;

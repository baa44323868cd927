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

/**
 * Every command with the fields that it knows. Pages can send no others; the server refuses a value of another kind at
 * the door. Any field may be missing.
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

  warehouse: { action: 'text', revision: 'number', itemIds: 'texts', amount: 'number', currency: 'text' },
  market: {
    action: 'text',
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
    action: 'text',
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
    action: 'text',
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
  survivorProgress: { action: 'text', titleId: 'choice', missionId: 'text', instanceId: 'text' },
  radioRescue: {
    action: 'text',
    missionId: 'text',
    tier: 'text',
    objective: 'text',
    itemId: 'text',
    target: 'text',
  },
  weaponSkill: { skillId: 'text', targetId: 'text' },
  supplyDelivery: { action: 'text', page: 'number', revision: 'number' },
  loginReward: { minutes: 'number', day: 'number' },
  dailyLoginReward: { day: 'number', month: 'text', date: 'number' },

  canal77: { action: 'text', questId: 'text' },
  fight77: { action: 'text' },
  dungeon: { action: 'text', target: 'text', route: 'text', offer: 'text', itemIds: 'texts' },
  cityConstruction: { action: 'text', revision: 'number', amount: 'number', level: 'number' },
  expansionCommunity: { action: 'text', revision: 'number', itemType: 'text', amount: 'number' },

  vehicle: {
    action: 'text',
    vehicleId: 'text',
    batteryId: 'text',
    itemId: 'text',
    slot: 'number',
    item: 'text',
  },
  motorbikeTaxi: { destination: 'text' },
  pet: {
    action: 'text',
    pet: 'choice',
    slot: 'text',
    category: 'text',
    grade: 'text',
    collectGold: 'flag',
    itemTypes: 'selection',
    itemFilterEnabled: 'flag',
    itemFilterMode: 'text',
  },
  fishing: { action: 'text', itemType: 'text', quantity: 'number', useBait: 'flag', auto: 'flag', itemId: 'text' },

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
  friend: { action: 'text', name: 'text', playerId: 'text' },
  friendChat: { action: 'text', playerId: 'text', text: 'text', throughId: 'text' },

  group: {
    action: 'text',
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
  groupStorage: { action: 'text', groupId: 'text', revision: 'number', itemIds: 'texts' },

  creator: {
    action: 'text',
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
} as const satisfies Readonly<Record<string, Readonly<Record<string, keyof FieldKinds>>>>;

export type CommandType = keyof typeof COMMANDS;

type FieldsIn<Row> = {
  -readonly [Field in keyof Row]?: Row[Field] extends keyof FieldKinds ? FieldKinds[Row[Field]] : never;
};

/** What the commands of these types carry. */
export type Fields<Type extends CommandType> = Type extends CommandType ? FieldsIn<(typeof COMMANDS)[Type]> : never;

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
export type Wishes = { [Type in CommandType]: Fields<Type> & { id?: string } } & {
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

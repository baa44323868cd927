/*
 * Handles the two commands of a quest: taking it on and reporting it done. Both look the quest up
 * afresh in the player's own lists and go on only when the player, alive, is beside its giver.
 * Reporting works in two halves: first the goods handed over and the payment are worked out as a
 * Settlement, which differs for errands and story episodes, and then, once the bag is known to
 * hold the outcome, the player is changed. A refusal before that point therefore leaves bag, coins
 * and skills as they were.
 */
import { quickConsumableSlot } from '../../shared/body/quick-consumables.ts';
import { awardSkillXp } from '../../shared/economy/skill-xp.ts';
import { isGradedEquipment } from '../../shared/items/equipment-kinds.ts';
import { ITEMS } from '../../shared/items/rules.ts';
import { assign } from '../../shared/kit/assign.ts';
import { COURAGE_QUEST_ID } from '../../shared/story/courage-yard.ts';
import { ALL_STORY_QUESTS, dojoPlayerQuests, handoverUnits } from '../../shared/story/dojo-quests.ts';
import { errandEntries, errandOf } from '../../shared/story/errands.ts';
import type { ItemCount, StoryEpisode, StoryReward } from '../../shared/story/story-episode.ts';
import type { ItemUnit } from '../../shared/types/item.ts';
import type { QuestEntry, QuestNote } from '../../shared/types/quests.ts';
import { carry, hasRoom, mint } from '../simulation/goods/bag.ts';
import {
  BAG_FULL,
  refuse,
  type Game,
  type Handler,
  type Handlers,
  type Player,
  type Self,
} from '../simulation/game.ts';
import { objectHere } from '../simulation/places.ts';
import { note } from '../simulation/town/quest-progress.ts';
import { rankDeed } from '../simulation/social/rankings.ts';
import { listUnits, tell, tellPickup } from '../simulation/tell.ts';
import { isBeside } from '../simulation/moving/steps.ts';
import type { SkillName } from '../../shared/types/self.ts';

type Talk = (game: Game, player: Player, quest: QuestEntry) => ReturnType<Handler>;

/** Wraps a command about a quest: the player has to stand before whoever gives it. */
const faceToFace =
  (talk: Talk): Handler<'questAccept' | 'questTurnIn'> =>
  (game, player, { questId }) => {
    const quest = questOf(player.self, questId);
    if (!quest) return refuse('ไม่มีภารกิจนี้');
    return isWithGiver(player, quest) ? talk(game, player, quest) : refuse(`เดินไปคุยกับ${quest.giver}ก่อน`);
  };

export const quests = {
  questAccept: faceToFace((game, { self }, { id, status }) => {
    // The lock is lifted before the status is looked at, so talking to the giver again opens it
    // even when this quest was already taken.
    if (id === COURAGE_QUEST_ID) self.introQuestLock = false;
    // Repeating the command for a quest already taken is no error: nothing is refused, and its
    // first acceptedAt stays.
    if (status !== 'available') return;
    const episode = episodeOf(id);
    if (episode && self.level < episode.minLevel) return refuse(`ต้องมีระดับต่อสู้ ${episode.minLevel} ก่อน`);
    // skillStart is a copy, so later changes to the fields of self.skills leave the starting
    // values as they were.
    note(self, id, { accepted: true, acceptedAt: game.time, ...(episode && { skillStart: { ...self.skills } }) });
  }),

  questTurnIn: faceToFace((game, player, { id, name, status, rewards }) => {
    const { self } = player;
    if (status !== 'ready') return refuse('ภารกิจยังไม่ครบ');
    const { brought = [], paid, gold = 0, xp = [], record } = settle(game, player, id);
    // Units are matched by identity, so brought has to hold the very objects of the inventory;
    // copies would stay in the bag.
    const bag = self.inventory.filter((unit) => !brought.includes(unit));
    // The check runs on a made-up player without the handed-over goods and with the gold added, so
    // a full bag can still trade three units for one.
    if (!hasRoom({ ...self, inventory: bag, coins: self.coins + gold }, paid)) return refuse(BAG_FULL);
    carry(self, [...bag, ...paid]);
    // The later spread wins, so a serum that the player has already put on the button stays there.
    const serum = paid.find(({ type }) => quickConsumableSlot(type) === 'serum');
    // The first one lies on its button, like the bandage that everybody begins with.
    if (serum) self.quickMedicineTypes = { serum: serum.type, ...self.quickMedicineTypes };
    self.coins += gold;
    rankDeed(game, player, 'gold', gold);
    for (const [skill, amount] of xp) awardSkillXp(self, skill, amount, game.time);
    note(self, id, { completed: true, completedAt: game.time, ...record });
    tellPickup(game, player, paid, gold);
    // On a phone the talk covers what rises over the player's head.
    const received = errandOf(id) ? rewards : listUnits(paid, gold);
    tell(game, player, `จบภารกิจ · ${name} · ${received.join(' · ')}`, 'good');
  }),
} satisfies Partial<Handlers>;

function questOf(self: Self, id: unknown): QuestEntry | undefined {
  const { active, available, completed } = dojoPlayerQuests(self);
  // The first match wins, and errands go before the story lists.
  return [...errandEntries(self), ...active, ...available, ...completed].find((quest) => quest.id === id);
}

const episodeOf = (id: string): StoryEpisode | undefined => ALL_STORY_QUESTS.find((episode) => episode.id === id);

function isWithGiver(player: Player, { id, giverId }: QuestEntry): boolean {
  const giver = objectHere(player, giverId ?? errandOf(id)?.giverId);
  return !!giver && !player.self.dead && isBeside(player.self, giver);
}

/** What a quest takes and pays when it is reported. */
interface Settlement {
  brought?: readonly ItemUnit[];
  paid: readonly ItemUnit[];
  gold?: number;
  xp?: readonly (readonly [skill: SkillName, amount: number])[];
  /** Further fields for the quest's record, beside that it is done. */
  record?: QuestNote;
}

function settle(game: Game, player: Player, id: string): Settlement {
  const { self } = player;
  const errand = errandOf(id);
  // The assertion relies on every id that questOf finds being an errand or an episode.
  if (!errand) return settleEpisode(game, self, episodeOf(id)!);
  const { brings, items, keepsake, xp } = errand;
  const paid = mintAll(game, items);
  // An errand takes every unit of the asked type, with no count: someone with five hands over
  // five. A keepsake is bound to this player and can't be traded.
  return {
    brought: self.inventory.filter(({ type }) => type === brings),
    paid: keepsake ? paid.map((unit) => assign(unit, { rarity: 'Common', boundTo: player.id, tradable: false })) : paid,
    xp: xp ? [['combat', xp]] : [],
  };
}

function settleEpisode(game: Game, self: Self, episode: StoryEpisode): Settlement {
  const { items, rewardGold, rewardCombatXp, rewardRarities, rewardLevel, rewardModelVersion, xp, objectives } =
    episode;
  const free = handoverUnits(self);
  // Items without a promised rarity are dropped here, so the record holds no undefined entries.
  const rarities = Object.fromEntries(
    items.map(([type]) => [type, rewardRarities[type]]).filter(([, rarity]) => rarity),
  );
  const awardedReward = {
    items,
    rewardGold,
    rewardCombatXp,
    rewardRarities: rarities,
    rewardLevel,
    rewardModelVersion,
  };
  // A collect objective takes up to its total: with five free units and a total of 3, the first
  // three go. Other kinds of objective take nothing.
  return {
    brought: objectives.flatMap((work) =>
      work.kind === 'collect' ? free.filter(({ type }) => type === work.type).slice(0, work.total) : [],
    ),
    paid: mintAll(game, items, rewardRarities),
    gold: rewardGold,
    xp: [['combat', rewardCombatXp], ...(xp ? [xp] : [])],
    record: { rewardVersion: 2, awardedReward: awardedReward satisfies StoryReward },
  };
}

/** Makes the reward's units; equipment gets the promised rarity. */
const mintAll = (game: Game, items: readonly ItemCount[], rarities: StoryReward['rewardRarities'] = {}): ItemUnit[] =>
  items.flatMap(([type, count]) => {
    const rarity = isGradedEquipment(ITEMS[type]) ? rarities[type] : undefined;
    return Array.from({ length: count }, () => mint(game, type, rarity ? { rarity } : {}));
  });

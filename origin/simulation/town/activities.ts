/*
 * Runs sleeping, eating and training, each in two steps. A function such as `goToBed` checks the
 * conditions, notes the activity on `self` and sends the player off with an errand; on arrival
 * `settle` turns it into a running activity with an end time. In each tick `liveActivities` looks
 * for those whose time is up and hands out what they bring. `standUp` clears everything on the way
 * or under way, without any gain.
 */
import {
  addBeneficialBuff,
  foodBuff,
  FOOD_MENU,
  FREE_MEAL,
  freeMealBuff,
  MEAL_MS,
} from '../../../shared/body/food-menu.ts';
import { fitnessFatigueCost, fitnessProgression } from '../../../shared/body/fitness.ts';
import { TOWN } from '../../../shared/body/town.ts';
import { awardSkillXp } from '../../../shared/economy/skill-xp.ts';
import { RULES } from '../../../shared/items/rules.ts';
import { assign } from '../../../shared/kit/assign.ts';
import { own } from '../../../shared/kit/own.ts';
import { PICNIC_TABLES } from '../../../shared/town/picnic.ts';
import {
  chooseTrainingExercise,
  TRAINING_BUFF_MAX_DURATION,
  TRAINING_FACING,
  TRAINING_SLOTS,
  trainingReward,
} from '../../../shared/town/training.ts';
import type { Resting } from '../../../shared/types/actors.ts';
import type { CommandResult } from '../../../shared/types/commands.ts';
import type { Point, RestBed } from '../../../shared/types/world.ts';
import { getMap, nearestOpen, pathfind } from '../../../shared/world/world.ts';
import { pay } from '../goods/bag.ts';
import { heal } from '../bodies.ts';
import { refigure } from '../figures.ts';
import { NO_GOLD, awake, refuse, type Errand, type Game, type Player, type Self } from '../game.ts';
import { abreast, isFree } from '../moving/abreast.ts';
import { placeOf } from '../places.ts';
import { sound, tell } from '../tell.ts';

/** Sleeping, eating and training: the player walks there, stays for a while, and gains only by staying to the end. */

const STAND_MS = 600;
const BUSY = 'กำลังทำอย่างอื่นอยู่';

/**
 * The walk to a bed, table or mat counts as well, because the activity is noted before the player
 * sets out.
 */
export const isBusy = ({ taxi, self: { resting, training, restaurantMeal } }: Player): boolean =>
  !!(taxi || resting || training || restaurantMeal);

function setOut(player: Player, to: Point, errand: Errand): void {
  const { self } = player;
  // Held keys or a target being approached would compete with the new path, so both are dropped
  // first.
  assign(self.movement, { keys: null, approachTarget: null });
  // Heads for the nearest open spot, since the wanted one may be blocked; if none is found, the
  // wanted point itself is tried.
  self.path = pathfind(self, nearestOpen({ mapId: self.mapId, x: to.x, y: to.y }) ?? to, { smooth: true });
  player.errand = errand;
}

/** The beds of a map, in the order of their numbers. */
function bedsOn(mapId: string): readonly RestBed[] {
  // Where a map lists no beds, they come from its buildings with the bed sprite. The player stands
  // 0.45 beyond the right edge, level with the middle, while `cx` and `cy` are the centre of the
  // bed. A bed at x 10, y 4, 2 wide and 1 high gives x 12.45, y 4.5, `cx` 11 and `cy` 4.5.
  const { restBeds, buildings } = getMap(mapId);
  return (
    restBeds ??
    buildings
      .filter(({ sprite }) => sprite === 'bed')
      .map(({ x, y, w, h }, index) => ({ index, x: x + w + 0.45, y: y + h / 2, cx: x + w / 2, cy: y + h / 2 }))
  );
}

/** Sends the player to the wanted bed, or to a free one if somebody sleeps in it. */
export function goToBed(game: Game, player: Player, wanted?: number): CommandResult | undefined {
  const { self } = player;
  if (isBusy(player)) return refuse(BUSY);
  // A bed is taken as soon as somebody sets out for it, since `resting` names it during the walk
  // already.
  const taken = placeOf(game, self).players.map((other) => other.self.resting?.bed?.index);
  const free = bedsOn(self.mapId).filter(({ index }) => !taken.includes(index));
  const bed = free.find(({ index }) => index === wanted) ?? free[0];
  if (!bed) return refuse('เตียงเต็มทุกเตียง รอสักครู่');
  const { index, cx, cy } = bed;
  self.resting = { phase: 'walking', bed: { index, cx, cy }, startedAt: game.time };
  setOut(player, bed, { to: 'rest' });
  return undefined;
}

const TABLES: Readonly<Record<string, readonly Point[]>> = { shelter: PICNIC_TABLES };
const TABLE_WIDTH = 1.5;
const NEAR_TABLES = 4;

/** A free table among the first ones; otherwise the player eats where they stand. */
function tableFor(game: Game, player: Player): Point {
  const { mapId, x, y } = player.self;
  const tables = (TABLES[mapId] ?? []).map((table) => ({ mapId, ...table }));
  const free = tables.filter((table) => isFree(game, player, table, TABLE_WIDTH)).slice(0, NEAR_TABLES);
  // Draws one of at most four free tables. If none is free the index is 0 and finds nothing, so
  // `abreast` looks for a place by the first table, or by the player's own position on maps
  // without tables.
  return free[Math.floor(game.random() * free.length)] ?? abreast(game, player, tables[0] ?? { mapId, x, y });
}

export function goToTable(game: Game, player: Player, menu: string): CommandResult | undefined {
  const { self } = player;
  const meal = own(FOOD_MENU, menu);
  if (!meal && menu !== 'free') return refuse('ไม่มีเมนูนี้');
  // Dishes from the menu and the free meal have separate cooldowns, so neither blocks the other.
  // The remaining time is rounded up: 2500 ms are told as 3 seconds.
  const readyAt = Number((meal ? self.mealReadyAt : self.freeMealReadyAt) ?? 0);
  if (readyAt > game.time) return refuse(`รออีก ${Math.ceil((readyAt - game.time) / 1000)} วินาทีก่อนกินอีกจาน`);
  // Only a check; the price is taken in `finishMeal`, so whoever gets up early pays nothing.
  if (meal && self.coins < meal.price) return refuse(NO_GOLD);
  if (isBusy(player)) return refuse(BUSY);
  self.restaurantMeal = { phase: 'walking', menu };
  setOut(player, tableFor(game, player), { to: 'eat' });
  return undefined;
}

export function goToMat(game: Game, player: Player, continuous: boolean): CommandResult | undefined {
  const { self } = player;
  if (isBusy(player)) return refuse(BUSY);
  if (self.fatigue >= 100 || self.hunger <= 0) return refuse('ร่างกายไม่ไหว พักและกินก่อนฝึก');
  const taken = placeOf(game, self).players.map((other) => other.self.training?.slot);
  const slot = TRAINING_SLOTS.findIndex((_, i) => !taken.includes(i));
  if (slot < 0) return refuse('ช่องฝึกเต็ม รอสักครู่');
  // Reserves the slot during the walk, as others look for it in `training`. `active` stays false
  // until the first round begins.
  self.training = { phase: 'moving', active: false, slot, continuous, cycles: 0 };
  setOut(player, TRAINING_SLOTS[slot]!, { to: 'train' });
  return undefined;
}

/** The player has arrived, and the activity begins. */
export function settle(game: Game, player: Player, errand: Errand['to']): void {
  const { self } = player;
  const at = game.time;
  // Each branch needs its activity to be there still, so arriving after it was given up starts
  // nothing.
  if (errand === 'rest' && self.resting) {
    self.resting = { ...self.resting, phase: 'sleeping', startedAt: at, until: at + TOWN.restDuration };
    sound(game, player, 'rest');
  } else if (errand === 'eat' && self.restaurantMeal) {
    self.restaurantMeal = { ...self.restaurantMeal, phase: 'eating', until: at + MEAL_MS };
    self.action = { type: 'eat', label: 'กำลังกิน', at, until: at + MEAL_MS, mealAtTable: true };
  } else if (errand === 'train' && self.training) {
    beginExercise(game, self);
  }
}

/** Chooses another exercise for each round. */
function beginExercise({ time: at, random }: Game, self: Self): void {
  const until = at + RULES.trainingDuration;
  const exercise = chooseTrainingExercise(random);
  self.facing = TRAINING_FACING;
  // Serves the first round and each further one; spreading the old state keeps the slot,
  // `continuous` and the count of cycles.
  self.training = {
    ...self.training!,
    phase: 'exercising',
    active: true,
    exercise,
    startedAt: at,
    arrivedAt: at,
    until,
  };
  self.action = { type: 'train', at, until };
}

/** A player who sends no command for this long counts as away, unless Auto fights for them. */
const AWAY_MS = 180_000;

export function liveActivities(game: Game): void {
  for (const player of awake(game)) {
    player.self.afk = !player.auto.enabled && game.time - player.actedAt! >= AWAY_MS;
    const { resting, restaurantMeal, training } = player.self;
    if (resting?.phase === 'sleeping' && isOver(game, resting)) wakeUp(game, player);
    if (restaurantMeal?.phase === 'eating' && isOver(game, restaurantMeal)) finishMeal(game, player);
    if (training?.phase !== 'exercising') continue;
    player.exertedAt = game.time;
    if (isOver(game, training)) finishExercise(game, player);
  }
}

/**
 * An activity is over at exactly `until`, and one without an end counts as over at once.
 */
const isOver = ({ time }: Game, { until = 0 }: { until?: number }): boolean => until <= time;

/** Wakes a rested player, with the health that less fatigue allows. */
function wakeUp(game: Game, player: Player): void {
  const { self } = player;
  self.fatigue = 0;
  self.resting = null;
  // The order matters: `refigure` has to see the cleared fatigue, and only then can `hp` be filled
  // up to the new `maxHp`.
  refigure(player, game.time);
  self.hp = self.maxHp;
  tell(game, player, 'พักเต็มอิ่ม HP เต็มและหายเหนื่อยแล้ว', 'good');
}

export function savePoint(self: Self): void {
  // Copies the position, so the spawn point doesn't move along with the player. The channel isn't
  // kept.
  const { mapId, x, y } = self;
  self.spawn = { mapId, x, y };
}

function finishMeal(game: Game, player: Player): void {
  const { self } = player;
  const menu = self.restaurantMeal!.menu as string;
  self.restaurantMeal = self.action = null;
  const meal = own(FOOD_MENU, menu);
  // The coins may have been spent since the player set out, so paying can still fail. The meal
  // then ends without food, healing, buff or cooldown.
  if (meal && !pay(self, meal.price)) return tell(game, player, NO_GOLD, 'danger');
  const { hunger } = meal ?? FREE_MEAL;
  // High values mean well fed: meals add to `hunger` up to 100, and exercise takes from it down to
  // 0.
  self.hunger = Math.min(100, self.hunger + hunger);
  if (meal) heal(player, meal.heal);
  addBeneficialBuff(self, meal ? foodBuff(meal, game.time) : freeMealBuff(game.time), game.time);
  // The cooldown starts with the end of the meal, so a meal that was broken off doesn't cause one.
  if (meal) self.mealReadyAt = game.time + TOWN.mealCooldown;
  else self.freeMealReadyAt = game.time + FREE_MEAL.cooldown;
  tell(game, player, `อิ่มแล้ว · ${meal?.name ?? FREE_MEAL.name}`, 'good');
}

const TRAINING = 'training';

function finishExercise(game: Game, player: Player): void {
  const { self } = player;
  const { continuous, cycles = 0 } = self.training!;
  const now = game.time;
  // Comes before the costs and the reward, which are worked out from the fitness skill and so take
  // this round into account.
  awardSkillXp(self, 'fitness', 1, now);
  self.hunger = Math.max(0, self.hunger - RULES.trainingHungerCost);
  self.fatigue = Math.min(100, self.fatigue + fitnessFatigueCost(RULES.trainingFatigueCost, self.skills.fitness));
  const { amount, duration } = trainingReward(fitnessProgression(self.skills.fitness).level);
  const running = self.buffs.find(({ source }) => source === TRAINING);
  // Adds the new duration to what is left of the running buff, but never ends later than the
  // maximum from now. With 4 minutes left and a duration of 10, it ends in 14 minutes, or at the
  // maximum if that is sooner. A buff that has run out adds nothing.
  const until = Math.min(now + TRAINING_BUFF_MAX_DURATION, Math.max(now, running?.until ?? 0) + duration);
  // The old buff goes, because the time it had left is already part of the new one.
  self.buffs = self.buffs.filter((buff) => buff !== running);
  addBeneficialBuff(
    self,
    { source: TRAINING, name: 'ร่างกายพร้อมสู้', stat: 'hp', amount, duration: until - now, until },
    now,
  );
  // Continuous training repeats on the same mat until the body gives out, with the same limits
  // that `goToMat` sets for starting.
  if (continuous && self.fatigue < 100 && self.hunger > 0) {
    self.training = { ...self.training!, cycles: cycles + 1 };
    beginExercise(game, self);
  } else {
    self.training = self.action = null;
    tell(game, player, 'ฝึกครบแล้ว รับบัฟ HP', 'good');
  }
}

/** Ends whatever the player does or walks to; only finished activities count. */
export function standUp(game: Game, player: Player): void {
  const { self } = player;
  const { resting } = self;
  // Only somebody who sits gets a movement for standing up. This must happen before the activities
  // are cleared below, as it needs the time at which they sat down.
  if (resting?.phase === 'sitting') self.action = standingUp(game.clock(), resting);
  else if (self.restaurantMeal || self.training) self.action = null;
  self.resting = self.restaurantMeal = self.training = null;
  // Errands to use or loot something aren't part of an activity, so they go on with their path;
  // any other ends here and the player stops.
  if (player.errand && player.errand.to !== 'use' && player.errand.to !== 'loot') {
    player.errand = null;
    self.path = [];
  }
}

const standingUp = (at: number, { startedAt }: Resting): Self['action'] => ({
  type: 'standRest',
  at,
  until: at + STAND_MS,
  sitStartedAt: startedAt,
});

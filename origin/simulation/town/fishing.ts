/*
 * Runs fishing from the first cast to packing up. `sitDownToFish` finds a place on the bank and
 * calls `cast`; `liveFishing` then takes the session from `waiting` through `reeling` to `done`,
 * after which the next cast follows on its own. `player.line` holds what drives this, such as the
 * next time and whether the fish slips, while `self.fishing` holds the visible session. `cast`
 * sets both, and without a line the session stands still.
 */
import { fitnessProgression } from '../../../shared/body/fitness.ts';
import { awardSkillXp } from '../../../shared/economy/skill-xp.ts';
import { premiumActive } from '../../../shared/economy/trade.ts';
import {
  FISH_CATALOG,
  FISH_EASY_MAX_WEIGHT_TYPE,
  FISH_MAX_WEIGHT_TYPE,
  FISHING_RULES,
  fishingSpeed,
  POND,
  rollFishType,
} from '../../../shared/items/fishing.ts';
import type { FishingSession } from '../../../shared/types/actors.ts';
import type { CommandResult } from '../../../shared/types/commands.ts';
import type { Point, Position } from '../../../shared/types/world.ts';
import { distance } from '../../../shared/world/world.ts';
import { standUp } from './activities.ts';
import { hasRoom, mint, receive, remove } from '../goods/bag.ts';
import { landFish } from '../careers/achievements.ts';
import { refuse, type Game, type Player } from '../game.ts';
import { abreast } from '../moving/abreast.ts';
import { headingTo } from '../moving/steps.ts';
import { happen } from '../tell.ts';
import { assign } from '../../../shared/kit/assign.ts';

/** The server's own data of a fishing line. */
export interface Line {
  /**
   * Where the player stood at the cast; the distance from here tells whether they have moved away.
   */
  spot: Point;
  useBait: boolean;
  /** When the fish bites, the next pull happens, or the next cast follows. */
  nextAt: number;
  /** Progress at which the fish gets away; undefined if it doesn't. */
  slipProgress?: number;
}

/** Time until a bite for a beginner: at least `least`, plus up to `more` by luck. */
const BITE_MS = { least: 5000, more: 5000 };
/** One pull at the fish, as pages animate it. */
const PULL = { ms: 650, progress: 7 };
const SLIP_CHANCE = 0.08;
/** Pause in which the caught fish is shown. */
const ADMIRE_MS = 2200;
/** A player who moves further than this has stopped fishing. */
const STEP_ASIDE = 0.4;

const NO_ROD = 'ซื้อเบ็ดจากลุงชื่นก่อน';
const NO_BAIT = 'เหยื่อหมด';
const FULL = 'กระเป๋าเต็ม';

const middleOfPond = { x: POND.x + POND.w / 2, y: POND.y + POND.h / 2 };

/** Starts fishing at `spot`, where the player then stands. */
export function cast(game: Game, player: Player, useBait: boolean, spot: Point): CommandResult | undefined {
  const { self } = player;
  // Room is checked for the heaviest fish the cast may bring, and before anything is spent, so a
  // refusal costs no bait, hunger or fatigue.
  const heaviest = mint(game, useBait ? FISH_MAX_WEIGHT_TYPE : FISH_EASY_MAX_WEIGHT_TYPE);
  const bait = self.inventory.find(({ type }) => type === 'fishingBait');
  if (!self.inventory.some(({ type }) => type === 'fishingRod')) return refuse(NO_ROD);
  if (useBait && !bait) return refuse(NO_BAIT);
  if (!hasRoom(self, [heaviest])) return refuse(FULL);
  if (useBait) remove(self, [bait!.id]);
  self.hunger = Math.max(0, self.hunger - FISHING_RULES.hungerPerCast);
  // Fitness takes its share off the effort: a reduction of 0.2 leaves 80% of the usual fatigue.
  const effort = FISHING_RULES.fatiguePerCast * (1 - fitnessProgression(self.skills.fitness).fatigueReduction);
  self.fatigue = Math.min(100, self.fatigue + effort);
  // Counts as a warp only if the player really changes place, so repeated casts from the same spot
  // don't renew `lastWarp`.
  if (distance(self, spot)) assign(self, { x: spot.x, y: spot.y, lastWarp: game.time });
  self.facing = headingTo(self, middleOfPond);

  const now = game.clock();
  const speed = fishingSpeed(self.skills.fishing, premiumActive(self, now));
  // At speed 1 a draw of 0.5 gives 7.5 seconds, at speed 2 only 3.75.
  const wait = (BITE_MS.least + game.random() * BITE_MS.more) / speed;
  // Whether the fish gets away, and at which progress, is settled here at the cast; `pull` only
  // compares with it.
  const slips = game.random() < SLIP_CHANCE;
  player.line = {
    spot: { x: spot.x, y: spot.y },
    useBait,
    nextAt: now + wait,
    ...(slips && { slipProgress: FISHING_RULES.target * game.random() }),
  };
  self.fishing = { auto: true, phase: 'waiting', countdownSeconds: Math.ceil(wait / 1000), progress: 0, speed };
  return undefined;
}

/** The row of places along the bank, for several anglers: its direction, and where it has water in front. */
function bankAt({ x }: Point): Parameters<typeof abreast>[3] {
  // Beside the pond, to its left or right, anglers line up along y, otherwise along x. `reaches`
  // accepts only places with the pond straight in front, between its two ends.
  const along = x < POND.x || x > POND.x + POND.w ? 'y' : 'x';
  const [from, length] = along === 'y' ? [POND.y, POND.h] : [POND.x, POND.w];
  return { along, reaches: (at) => at[along] >= from && at[along] <= from + length };
}

export function sitDownToFish(
  game: Game,
  player: Player,
  useBait: boolean,
  { mapId, x, y }: Position,
): CommandResult | undefined {
  const { self } = player;
  if (self.dead || self.vehicle?.active || self.vehicle?.taxi) return refuse('ตอนนี้ตกปลาไม่ได้');
  // Asks for the line and not the session, so a player can start again while the result of the
  // last time still shows.
  if (player.line) return refuse('กำลังตกปลาอยู่');
  // Other activities have to end before the cast, or `liveFishing` would find the player busy and
  // pack up in the next tick.
  standUp(game, player);
  player.auto.enabled = false;
  self.path = [];
  return cast(game, player, useBait, abreast(game, player, { mapId, x, y }, bankAt({ x, y })));
}

export function packUp(player: Player): void {
  // Leaves no result behind, unlike `stop`, which keeps a text for the player to see.
  player.line = undefined;
  player.self.fishing = null;
}

export function liveFishing(game: Game): void {
  for (const player of game.players.values()) {
    const { line, self } = player;
    if (!line) continue;
    const busy = self.dead || self.resting || self.training || self.restaurantMeal || self.vehicle?.active;
    if (busy || self.vehicle?.taxi || self.mapId !== 'shelter' || distance(line.spot, self) > STEP_ASIDE)
      packUp(player);
    else {
      // Counts waiting for a bite as exertion too, not just the pulling.
      player.exertedAt = game.time;
      follow(game, player, line, self.fishing!);
    }
  }
}

function follow(game: Game, player: Player, line: Line, session: FishingSession): void {
  const { time } = game;
  if (session.phase === 'waiting') {
    // Rounded up, so the countdown shows 1 until the bite is due and the reeling begins.
    const left = Math.ceil((line.nextAt - time) / 1000);
    if (left > 0) session.countdownSeconds = left;
    else {
      assign(session, { phase: 'reeling', countdownSeconds: 0, lastPull: time, updatedAt: time });
      line.nextAt = time + PULL.ms / session.speed!;
    }
  } else if (time < line.nextAt) return;
  else if (session.phase === 'reeling') pull(game, player, line, session);
  else castAgain(game, player, line);
}

function pull(game: Game, player: Player, line: Line, session: FishingSession): void {
  const { time } = game;
  // Progress stops at the target: if that were 100, the fifteenth pull would add only 2 after 98.
  const progress = Math.min(FISHING_RULES.target, session.progress! + PULL.progress);
  assign(session, { progress, lastPull: time, updatedAt: time });
  line.nextAt = time + PULL.ms / session.speed!;
  // Checked before the catch, so a fish meant to slip is lost even if the same pull reaches the
  // target.
  if (progress >= (line.slipProgress ?? Infinity))
    finish(game, line, session, game.random() < 0.5 ? 'ปลาหลุดเบ็ดไปแล้ว' : 'สายเบ็ดขาด');
  else if (progress >= FISHING_RULES.target) land(game, player, line, session);
}

function land(game: Game, player: Player, line: Line, session: FishingSession): void {
  const { self } = player;
  const { time } = game;
  const premium = premiumActive(self, time);
  const type = rollFishType(game.random(), { useBait: line.useBait, fishingXp: self.skills.fishing, premium });
  const fish = mint(game, type);
  // The bag may have filled up since the cast, so the real fish is checked again before it is
  // handed over. Without room the fishing ends and the fish is lost.
  if (!hasRoom(self, [fish])) return stop(player, FULL);
  receive(self, [fish]);
  awardSkillXp(self, 'fishing', 1, time);
  landFish(game, player, fish.type);
  happen(game, 'fishCatch', self, { actor: player.id, fishType: fish.type });
  session.catchType = fish.type;
  finish(game, line, session, `ตกได้ ${FISH_CATALOG[fish.type]!.name}`);
}

function finish({ time }: Game, line: Line, session: FishingSession, result: string): void {
  // `done` is only a pause here, as the line still exists: after 2.2 seconds `follow` casts again.
  assign(session, { phase: 'done', result, finishedAt: time });
  line.nextAt = time + ADMIRE_MS;
}

/** Casts again on its own as long as nothing is missing. */
function castAgain(game: Game, player: Player, { useBait, spot }: Line): void {
  // Each further cast costs bait, hunger and fatigue again; the first refusal ends the series, and
  // its text becomes the result.
  const refused = cast(game, player, useBait, spot);
  if (refused) stop(player, refused.error!);
}

function stop(player: Player, result: string): void {
  // Without the line `liveFishing` passes this player over, so the result isn't cleared by it and
  // stays visible.
  player.line = undefined;
  player.self.fishing = { auto: false, phase: 'done', result };
}

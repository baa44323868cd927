/*
 * Maps weapons, actions, changes between snapshots and command results to sound ids. The functions
 * keep no state and play nothing: some return a bare id, others `Cue` pairs whose options the
 * caller hands to the mixer. Priorities and cooldowns are set here, while distance and timing are
 * left to the caller.
 */
import { isAttackCooldown } from '../../shared/combat/attack-feedback.ts';
import type { ActorAction } from '../../shared/types/actors.ts';
import type { CommandResult } from '../../shared/types/commands.ts';
import type { SelfState } from '../../shared/types/self.ts';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import type { MapRecord, Point } from '../../shared/types/world.ts';
import { own } from '../../shared/kit/own.ts';
import { MAP_AUDIO } from './catalog.ts';
import { enemyVoiceCue } from './enemy-voices.ts';
import type { Speaker } from './expansion-audio.ts';
import type { PlayOptions } from './mixer.ts';
import { WEAPON_AUDIO } from './weapon-attack-audio.ts';

/** Chooses sounds for events, without playing them. */

export type Cue = readonly [id: string, options?: PlayOptions];

/** The kind of ground at a position; roads count as paved. */
export function stepSurface(map: MapRecord | undefined, { x, y }: Point): string {
  const surface = own(MAP_AUDIO, map?.id)?.[1] ?? 'concrete';
  // Edges count as road: one with `x` 10 and `w` 3 covers 10 to 13 inclusive. Indoors roads are
  // ignored, and without a map the ground is concrete.
  const paved = !map?.indoor && map?.roads.some((r) => x >= r.x && x <= r.x + r.w && y >= r.y && y <= r.y + r.h);
  return paved ? 'concrete' : surface;
}

export interface HeldWeapon {
  type?: string;
  name?: string;
  sprite?: string;
  ammoType?: string;
}

/**
 * The first match wins, so order matters. The Thai words for rifle and machine gun contain the one
 * for gun, so `rifle` must stand before `pistol`. The last pattern takes anything that has text at
 * all.
 */
const BY_WORDS: readonly (readonly [cue: string, words: RegExp])[] = [
  ['sakuraKatanaHit', /sakurakatana/],
  ['khomFaekHit', /khomfaek|คมแฝก/],
  ['shotgun', /shotgun|ลูกซอง/],
  ['rifle', /rifle|smg|assault|ปืนยาว|ปืนกล/],
  ['bow', /bow|ธนู|หน้าไม้/],
  ['pistol', /pistol|ปืน/],
  ['heavy', /axe|hammer|ขวาน|ค้อน/],
  ['blade', /knife|sword|machete|spear|มีด|ดาบ|หอก/],
  ['blunt', /\S/],
];

/** The sound of a weapon's blow: its own, or that of its kind. */
export function weaponCue({ type, name, sprite, ammoType }: HeldWeapon): string {
  // Looked up by type alone; the words are tried only for weapons without a recording.
  const recorded = own(WEAPON_AUDIO, type)?.hit;
  if (recorded) return recorded;
  // Weapons with ammunition are pistols unless they are something larger.
  const text = [type, name, sprite, ammoType && 'pistol'].join(' ').toLowerCase();
  // An `smg` with ammunition gives a text with both `smg` and `pistol`, and matches `rifle` first.
  // With no fields at all the text is just spaces, which even the last pattern rejects, leaving
  // the fist.
  return BY_WORDS.find(([, words]) => words.test(text))?.[0] ?? 'fist';
}

/**
 * The token is handed on to the voice choice; enemies with neither `kind` nor `bossId` share one
 * sound.
 */
export const enemyCue = (enemy: Speaker, token = ''): string =>
  enemy.kind || enemy.bossId ? enemyVoiceCue(enemy, 'attack', token) : 'zombieAttack';

/**
 * Used when an action brings no `sound` of its own. Types not listed are silent.
 */
const ACTIONS: Readonly<Record<string, string>> = {
  heal: 'heal',
  eat: 'eat',
  equip: 'equip',
  craft: 'craft',
  rest: 'rest',
  interact: 'dialogue',
};

/** The sound of a character's action, apart from the weapon's swing. */
export const actionCue = ({ sound, type }: ActorAction): string | undefined => sound ?? own(ACTIONS, type);

/** Sounds for death, revival and entering another map. */
export function fateCues(before: SelfState, now: SelfState, maps: Readonly<Record<string, MapRecord>>): Cue[] {
  const cues: Cue[] = [];
  // One indoor side is enough, so both entering and leaving a building sound like a door.
  const indoor = [before, now].some(({ mapId }) => own(maps, mapId)?.indoor);
  // Reviving in another map plays the revival alone, without a warp on top.
  if (before.dead && !now.dead) cues.push(['respawn', { priority: 3 }]);
  else if (before.mapId !== now.mapId) cues.push([indoor ? 'door' : 'warp', { priority: 2 }]);
  if (now.dead && !before.dead) cues.push([now.deathPosition?.transformed ? 'transform' : 'death', { priority: 3 }]);
  return cues;
}

const holdsSupplies = ({ inventory = [] }: SelfState): boolean => inventory.some(({ type }) => type === 'supplies');

/** Sounds for progress and losses since the last snapshot. */
export function progressCues(before: StateSnapshot, now: StateSnapshot): Cue[] {
  const [was, is] = [before.self, now.self];
  // A missing value counts as 0, so a number that first appears above 0 has risen.
  const rose = (value: (self: SelfState) => number | undefined): boolean => (value(is) ?? 0) > (value(was) ?? 0);
  const cues: Cue[] = [];
  if (!is.dead) {
    if (rose(({ infection }) => infection)) cues.push(['infected', { cooldown: 2500, priority: 2 }]);
    if (rose(({ level }) => level)) cues.push(['level', { priority: 3 }]);
    // Completing a quest replaces the progress sound, even if the last kill arrived in the same
    // snapshot.
    if (is.quest?.completed && !was.quest?.completed) cues.push(['questComplete', { priority: 3 }]);
    else if (rose(({ quest }) => quest?.kills) || (holdsSupplies(is) && !holdsSupplies(was)))
      cues.push(['quest', { priority: 2 }]);
    if (rose(({ skills }) => skills?.fitness)) cues.push(['buff', { priority: 2 }]);
    // Rest that ends without more health or less fatigue makes no sound.
    const better = rose(({ hp }) => hp) || (is.fatigue ?? 0) < (was.fatigue ?? 0);
    if (was.resting && !is.resting && better) cues.push(['rested']);
  }
  // Trades are outside the check for death and sound for the dead too. A trade that disappears is
  // silent.
  const trade = now.trade?.id;
  if (trade && trade !== before.trade?.id) cues.push(['tradeInvite', { priority: 2 }]);
  // Compares just the first entry, so a deal is noticed when it is put at the front of the
  // history.
  const deal = now.tradeHistory?.[0]?.id;
  if (deal && deal !== before.tradeHistory?.[0]?.id) cues.push(['tradeComplete', { priority: 2 }]);
  return cues;
}

const DONE: Readonly<Record<string, string>> = {
  warehouse: 'storage',
  tradeLock: 'tradeLock',
  tradeConfirm: 'tradeLock',
  tradeBuyTicket: 'coin',
};

/** The sound for a command's result, if it has one. */
export function resultCue(
  type: string,
  data: Readonly<Record<string, unknown>>,
  result: CommandResult | undefined,
  quiet: boolean,
): Cue | undefined {
  // A repeated answer or an attack refused by its cooldown is no news to the player.
  if (!result || result.duplicate || isAttackCooldown(type, result)) return undefined;
  if (!result.ok) {
    if (quiet) return undefined;
    // The Thai phrase means that the ammunition has run out. Errors are told apart by this text,
    // so rewording it changes the sound.
    return [result.error?.includes('กระสุนหมด') ? 'empty' : 'error', { cooldown: 700, priority: 2 }];
  }
  if (type === 'service' && data.action === 'enhance') {
    // `ok` says that the command was carried out, not that the enhancement worked; that stands in
    // the returned state. Without a finite time there is no outcome to report.
    const last = result.state?.self.lastEnhancement;
    if (!Number.isFinite(last?.at)) return undefined;
    return [last!.success ? 'enhance' : 'enhanceFail', { cooldown: 0, priority: 3 }];
  }
  const done = type === 'service' && data.action === 'save' ? 'save' : own(DONE, type);
  return done ? [done, { priority: 2 }] : undefined;
}

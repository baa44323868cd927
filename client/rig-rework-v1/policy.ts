import { EXPANSION_WEAPON_ACTIONS } from '../../shared/combat/expansion-weapon-actions.ts';
import { enhancementLevel } from '../../shared/items/item-progression.ts';
import { assign } from '../../shared/kit/assign.ts';
import { entriesOf } from '../../shared/kit/entries.ts';
import { own } from '../../shared/kit/own.ts';
import type { EquipmentVisuals } from '../../shared/types/appearance.ts';
import type { ActorAction } from '../../shared/types/actors.ts';
import type { WorldEvent } from '../../shared/types/events.ts';
import type { EquipmentKind } from '../../shared/types/item.ts';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import { dyeOf } from '../characters/dyes.ts';
import { fishingFrame, REELING, WAITING } from '../characters/fishing-line.ts';
import { MEAL, restaurantEatingFrame } from '../characters/seated/restaurant-catalog.ts';
import { trimOldest } from '../kit/loading/oldest.ts';
import { type Direction, screenDirection } from '../renderer/directions.ts';
import type { CharacterView } from '../renderer/surface.ts';
import { clamp } from '../pixels/curve.ts';
import type { Choices, RigItem } from './equipment-art.ts';
import { ATTACK_MS, KATANA_ATTACK_MS, ROUND_MS } from './timing.ts';

export { RIG_DIRECTIONS } from '../renderer/facing.ts';

/** Decides whether the rig can draw a character, in which pose, and when a hit becomes visible. */

export type SkinId = 'male-02' | 'female-01';

/** The colours of dyed items, by slot. */
export type Dyes = Choices;

export type RigSelection =
  | { supported: false; reason: 'unsupported-equipment' | 'appearance-parts-compatibility'; key?: undefined }
  | { supported: true; choices: Choices; skinId: SkinId; dyes?: Dyes };

export type RigPlan =
  Extract<RigSelection, { supported: false }> | (Extract<RigSelection, { supported: true }> & { key: string });

export type Registry = ReadonlyMap<string, Pick<RigItem, 'slot'>>;

/** What somebody wears, by slot. */
export const slotsOf = ({ equipmentVisuals, look }: CharacterView): EquipmentVisuals =>
  equipmentVisuals ?? (look as EquipmentVisuals | undefined) ?? {};

export function rigSelection(character: CharacterView, registry: Registry): RigSelection {
  const choices: Partial<Record<EquipmentKind, string>> = {};
  const dyes: Partial<Record<EquipmentKind, string>> = {};
  for (const [slot, worn] of entriesOf(slotsOf(character))) {
    if (!worn) continue;
    const { type = '', cosmetic, artId } = worn;
    const fashion = `fashion:${type}`;
    const id = registry.has(type) ? type : cosmetic && registry.has(fashion) ? fashion : artId;
    if (!id || registry.get(id)?.slot !== slot) return { supported: false, reason: 'unsupported-equipment' };
    choices[slot] = id;
    const dye = dyeOf(worn);
    if (dye) dyes[slot] = dye;
  }
  const { parts, gender } = character.appearance ?? {};
  if (parts && Object.keys(parts).length) return { supported: false, reason: 'appearance-parts-compatibility' };
  const skinId = gender === 'female' ? 'female-01' : 'male-02';
  return { supported: true, choices, skinId, ...(Object.keys(dyes).length && { dyes }) };
}

/** Whether a character's activity has its own sprites and isn't drawn by the rig. */
export const rigCompatibilityMode = (character: CharacterView): boolean =>
  Boolean(isInCostume(character) || character.training?.active || character.action?.type === 'train');

/** Whether sprites hide all clothes. Training doesn't count, as clothes are visible before and after the exercise. */
export const isInCostume = ({ resting }: CharacterView): boolean => resting?.emote === 'devCoding';

export const directionForFacing = (facing = 0): Direction => screenDirection(facing);

export interface RigPoseState {
  hidden?: boolean;
  pose: 'idle' | 'walk' | 'run' | 'sit';
  /** From 0 (standing) to 1 (seated). */
  sit: number;
  /** Time in the animation of legs and busy hands, or progress of an activity on the spot (`ROUND_MS` is a round). */
  motionMs: number;
  attackMs?: number;
  special?: 'heal' | 'eat' | 'reload' | 'dine' | 'fish' | 'reel' | CharacterView['riding'];
  walkBlend?: number;
  /** Length of a stride, from 0 to 1. */
  speed?: number;
  /** Marks the joints, for fitting parts in the editor. */
  joints?: boolean;
  /** Time that also runs while a character stands, for glowing items. */
  clock?: number;
}

const SIT_DOWN_MS = 600;
/** Actions that are possible on foot, even while walking. */
const HANDIWORK: readonly unknown[] = ['heal', 'eat', 'reload'];

export const isAfoot = ({ sit, special }: RigPoseState): boolean => !sit && (!special || HANDIWORK.includes(special));

export function rigState(character: CharacterView, now: number, motionMs = 0, reduced = false): RigPoseState {
  const { dead, action, resting, walking, sprinting } = character;
  if (dead) return { hidden: true, pose: 'idle', sit: 0, motionMs: 0 };
  const running = action && action.at <= now && now < (action.until ?? 0) ? action : undefined;
  const share = running ? (now - running.at) / Math.max(1, running.until! - running.at) : 0;

  let sit = 0;
  if (resting?.phase === 'sitting') sit = reduced ? 1 : clamp((now - resting.startedAt) / SIT_DOWN_MS);
  else if (running?.type === 'standRest' && !reduced) {
    const entered = clamp((running.at - (running.sitStartedAt ?? running.at - SIT_DOWN_MS)) / SIT_DOWN_MS);
    // Whoever walks off is on their feet after the first steps.
    sit = entered * (1 - Math.min(1, walking ? share * 3 : share));
  }

  const state: RigPoseState = {
    pose: sit > 0 ? 'sit' : walking ? (sprinting ? 'run' : 'walk') : 'idle',
    sit,
    motionMs: Math.max(0, motionMs || 0),
  };
  if (running?.type === 'attack' && !sit) {
    const weapon = character.equipmentVisuals?.weapon?.type;
    const length = weapon === 'sakuraKatana' ? KATANA_ATTACK_MS : ATTACK_MS;
    state.attackMs = (reduced ? 0.5 : swungShare(running, now, share, hitContactFraction(weapon))) * length;
  }
  if (running && HANDIWORK.includes(running.type)) state.special = running.type as RigPoseState['special'];
  if (character.riding) assign(state, { special: character.riding, motionMs: (character.rising ?? 0) * ROUND_MS });
  return assign(state, dining(character, now) ?? fishing(character, reduced ? 0 : motionMs, now) ?? {});
}

type Busy = Pick<RigPoseState, 'special' | 'motionMs'>;

const SPOONS = 5;

function dining({ atTable, action }: CharacterView, now: number): Busy | undefined {
  const frame = atTable ? restaurantEatingFrame(action, now) : -1;
  return frame < 0 ? undefined : { special: 'dine', motionMs: ((frame * SPOONS) / MEAL.frames) * ROUND_MS };
}

function fishing(character: CharacterView, time: number, now: number): Busy | undefined {
  const frame = character.rigPortrait ? -1 : fishingFrame(character, time, now);
  if (frame < 0) return undefined;
  return frame < WAITING
    ? { special: 'fish', motionMs: (frame / WAITING) * ROUND_MS }
    : { special: 'reel', motionMs: ((frame - WAITING) / REELING) * ROUND_MS };
}

/** Progress of an attack's animation, from 0 to 1. Techniques wind up until the server's time of the strike. */
function swungShare({ at, strikeAt, until = at }: ActorAction, now: number, share: number, contact: number): number {
  if (strikeAt === undefined || strikeAt <= at || strikeAt >= until) return share;
  return now < strikeAt
    ? (contact * (now - at)) / (strikeAt - at)
    : contact + ((1 - contact) * (now - strikeAt)) / (until - strikeAt);
}

export const hitContactFraction = (weaponType: string | undefined): number =>
  own(EXPANSION_WEAPON_ACTIONS, weaponType)?.contact ?? (weaponType === 'restoredPistol' ? 0.22 : 0.5);

export const weaponEnhancement = (character: CharacterView | undefined): number =>
  enhancementLevel(character?.wornEquipment?.weapon);

export type ConfirmedHit = WorldEvent & {
  id: string;
  target: string;
  at: number;
  enhancement: number;
  /** Direction of the blow on screen, in radians. */
  impactDirection: number;
  /** When the weapon visibly hits. */
  visualAt: number;
};

const FRESH_MS = 450;
const SAME_ATTACK_MS = 200;
const MOST_HITS = 24;
export const MOST_IDS = 512;

/** All players in a snapshot, the page's own first. */
export const playersOf = ({ self, players = [] }: StateSnapshot): CharacterView[] => [self, ...players].filter(Boolean);

/** Players' hits that the server has confirmed, kept while their effects are shown. */
export class ConfirmedHitQueue {
  active: ConfirmedHit[] = [];
  map: string | undefined;
  clock = -Infinity;
  private readonly seen = new Set<string>();

  /** `drawn` is the time of the picture, which is behind the snapshots. Hits must last until they are drawn. */
  ingest(snapshot: StateSnapshot, drawn = snapshot.time): ConfirmedHit[] {
    const { time, self, events = [] } = snapshot;
    if (self.mapId !== this.map || time < this.clock) this.clear();
    this.map = self.mapId;
    this.clock = time;
    for (const event of events) {
      const { id, type, source, damage = 0, mapId, at } = event;
      const age = time - (at ?? NaN);
      if (!id || type !== 'hit' || source !== 'player' || !(Number(damage) > 0) || mapId !== this.map) continue;
      if (!(age >= 0 && drawn - at! <= FRESH_MS) || this.seen.has(id)) continue;
      this.seen.add(id);
      this.active.push(confirmed(event, snapshot));
    }
    this.active = this.active.filter(({ visualAt }) => drawn - visualAt < FRESH_MS).slice(-MOST_HITS);
    trimOldest(this.seen, MOST_IDS);
    return this.active;
  }

  /** When a hit becomes visible. Only those by players wait for the attack's animation. */
  landsAt({ id, at }: WorldEvent): number {
    return this.active.find((hit) => hit.id === id)?.visualAt ?? at;
  }

  clear(): void {
    this.active = [];
  }
}

function confirmed(event: WorldEvent, snapshot: StateSnapshot): ConfirmedHit {
  const attacker = playersOf(snapshot).find(({ id }) => id === event.actor);
  const [dx, dy] = attacker ? [Number(event.x) - attacker.x, Number(event.y) - attacker.y] : [NaN, NaN];
  const known = Number.isFinite(dx) && Number.isFinite(dy);
  return {
    ...event,
    enhancement: weaponEnhancement(attacker),
    impactDirection: known ? Math.atan2(dx + dy, dx - dy) : 0,
    visualAt: landingOf(event, attacker),
  } as ConfirmedHit;
}

/** The server reports a normal attack when the swing begins, but a technique when it lands. */
function landingOf({ at, skill, weaponType }: WorldEvent, attacker: CharacterView | undefined): number {
  const action = attacker?.action;
  if (skill || action?.type !== 'attack' || Math.abs(action.at - at) >= SAME_ATTACK_MS) return at;
  return at + Math.max(0, (action.until ?? at) - at) * hitContactFraction(weaponType as string | undefined);
}

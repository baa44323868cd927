/*
 * Compares each state snapshot with the one before and turns the differences into positioned
 * sounds, music and ambience on the mixer. `update` stores the new snapshot first, then goes
 * through changes of fate, events, enemy strikes, growls, progress and walking actors, and sets
 * the scene last. Snapshots overlap, so handled events and strikes are remembered by id to sound
 * once. After a long gap, a change of map or character, or while muted, a snapshot serves as a
 * baseline: its events are marked as handled without being played. Between updates, the renderer
 * reports footsteps through `rigStep`, which relies on what the last update found moving.
 */
import { EXPANSION_RUNTIME_ENABLED } from '../../shared/districts/expansion-release.ts';
import { own } from '../../shared/kit/own.ts';
import type { Actor, ActorAction, EnemyActor, PlayerActor } from '../../shared/types/actors.ts';
import type { CommandResult } from '../../shared/types/commands.ts';
import type { WorldEvent } from '../../shared/types/events.ts';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import type { MapRecord, Point } from '../../shared/types/world.ts';
import { type Direction, DIRECTIONS } from '../renderer/directions.ts';
import { MAP_AUDIO, SFX } from './catalog.ts';
import { enemyVoiceCue } from './enemy-voices.ts';
import { BossSpecialAudio } from './expansion-boss-special-audio.ts';
import { expansionVoiceCue } from './expansion-audio.ts';
import { EARSHOT, forgetOldest, spatial } from './hearing.ts';
import type { AudioMixer, PlayOptions } from './mixer.ts';
import { WEAPON_AUDIO, weaponAudioDelay } from './weapon-attack-audio.ts';
import {
  actionCue,
  type Cue,
  enemyCue,
  fateCues,
  type HeldWeapon,
  progressCues,
  resultCue,
  stepSurface,
  weaponCue,
} from './world-cues.ts';

/** The part of the renderer that world sounds need. */
export interface SoundStage {
  /**
   * Assigned by the `WorldAudio` constructor. Side `l` picks step variant 1, any other side
   * variant 2.
   */
  onRigFootContact?: (actor: PlayerActor, side: string) => void;
  avatar?: {
    key?(actor: PlayerActor, direction: Direction): { key: string; supported?: boolean } | null | undefined;
    /** Players whose animated figure is ready; their steps are reported by the animation. */
    kits?: { has(key: string): boolean };
  };
}

export interface WorldAudioOptions {
  maps?: Readonly<Record<string, MapRecord>>;
  items?: Readonly<Record<string, HeldWeapon>>;
  renderer?: SoundStage;
}

/** Options of a positioned sound; `volume` is that near the listener. */
interface Placing extends PlayOptions {
  /**
   * Multiplied by the gain from the distance: 0.3 at a gain of 0.5 plays at 0.15.
   */
  volume?: number;
  /**
   * Reach used for gain and pan, `EARSHOT` if absent.
   */
  radius?: number;
}

/** A character whose steps can be heard. */
type Walker = Actor & Pick<PlayerActor, 'look' | 'equipmentVisuals' | 'vehicle' | 'fishing' | 'resting'>;

/** Events older than this many milliseconds are silent. */
const FRESH = 950;
/** After a longer gap between snapshots, missed events are skipped. */
const GAP = 2_500;
const REMEMBERED = 512;
/**
 * Positioned sounds whose gain at `EARSHOT` is no higher than this never reach the mixer.
 */
const INAUDIBLE = 0.015;

/**
 * An enemy growls within this many tiles, and `every` is both the least pause between growls and
 * the length of the time slot in the voice token.
 */
const NEARBY = { tiles: 4, every: 8_000 };
/**
 * `least` and `most` bound the distance between two snapshots that counts as walking, so tiny
 * shifts and long jumps make no steps. `start` is distance credited in advance: with a stride of
 * 0.82 the first step falls after 0.47 tiles.
 */
const STEPS = { earshot: 11, least: 0.004, most: 1.8, start: 0.35 };

/**
 * Hits that come with a weapon's own recording. `hearHit` adds no general hit or hurt sound to
 * them.
 */
const RECORDED_HITS = new Set(Object.values(WEAPON_AUDIO).map(({ hit }) => hit));
/** What enemies do with a blow; the second is the swordmaster's. */
const STRIKES = new Set<string>(['attack', 'sakuraSkill']);
/** Damage without a blow, such as bleeding. */
const WITHOUT_SWING = new Set<string | undefined>(['bleed', 'poison']);

const byId = <T extends { id: string }>(list: readonly T[] | undefined, id: string | undefined): T | undefined =>
  list?.find((one) => one.id === id);

/**
 * Both ends count: at time 10000 an event from 9050 is recent, while one from 9049 or 10001 is
 * not.
 */
const isRecent = (time: number, at: number): boolean => time >= at && time - at <= FRESH;

/** Plays sounds for the differences between snapshots. */
export class WorldAudio {
  private readonly mixer: AudioMixer;
  private readonly maps: Readonly<Record<string, MapRecord>>;
  private readonly items: Readonly<Record<string, HeldWeapon>>;
  private readonly renderer: SoundStage | undefined;
  private readonly specials: BossSpecialAudio;

  /**
   * Already the current snapshot while `update` plays its sounds, because `cue` takes the listener
   * from here.
   */
  private previous: StateSnapshot | undefined;
  /**
   * Outcome of the last update, kept for `rigStep`, which runs between updates.
   */
  private audible = false;
  /** Ids of handled events. Snapshots repeat events, and one strike can appear in three of them. */
  private readonly seen = new Set<string>();
  /**
   * Keys of strikes already played or deliberately passed over: an event's `attackId` or id, or
   * the enemy's id with the start of its action.
   */
  private readonly swings = new Set<string>();
  /**
   * Distance walked since the last footfall and the number of footfalls, for actors whose steps
   * are worked out from their positions.
   */
  private readonly steps = new Map<string, { distance: number; count: number }>();
  /**
   * Ids of actors that walked in the last update. It is rebuilt each time, so an actor that
   * stopped makes no more animated steps.
   */
  private readonly moving = new Set<string>();
  /**
   * Time of the last growl or strike. Minus infinity lets the first growl come at once.
   */
  private nearbyAt = -Infinity;

  constructor(mixer: AudioMixer, { maps = {}, items = {}, renderer }: WorldAudioOptions = {}) {
    this.mixer = mixer;
    this.maps = maps;
    this.items = items;
    this.renderer = renderer;
    this.specials = new BossSpecialAudio(mixer);
    if (renderer) renderer.onRigFootContact = (actor, side) => this.rigStep(actor, side);
  }

  update(state: StateSnapshot, audible = true): void {
    const before = this.previous;
    const { self, time } = state;
    const moved = !!before && before.self.mapId !== self.mapId;
    // Without a previous snapshot, or with another character, this is -1 and the snapshot is not
    // fresh; a clock that ran backwards gives a negative number with the same effect. From 1000 to
    // 3499 is fresh, to 3500 no longer.
    const passed = before?.self.id === self.id ? time - before.time : -1;
    const fresh = passed >= 0 && passed < GAP;
    this.audible = audible && this.mixer.ready;
    // Emptied before `followActors` fills it again. If this snapshot can't be compared it stays
    // empty, which also silences the animated steps.
    this.moving.clear();
    if (moved) {
      this.forgetPlace();
      this.mixer.clearVoices();
    }
    // Must come before any sound below: `cue` and `step` read the listener and the map from here,
    // and would otherwise place sounds from the old position.
    this.previous = state;
    this.specials.update(state, this.audible, { baseline: !fresh || moved });

    // Uses `fresh` rather than `heard`, since a change of map clears `heard` but still needs its
    // door or warp sound.
    if (fresh && this.audible) this.say(fateCues(before!.self, self, this.maps));
    /** The previous snapshot, if it can be compared. */
    const heard = fresh && this.audible && !moved ? before : undefined;
    for (const event of state.events ?? []) {
      if (this.seen.has(event.id)) continue;
      // Marked even when the event isn't played, so one that arrived while muted doesn't sound
      // later when a snapshot repeats it.
      this.seen.add(event.id);
      const mine = !event.audience || event.audience === self.id;
      if (heard && mine && event.mapId === self.mapId && isRecent(time, event.at)) this.hear(event, state, heard);
    }
    // Comes after the events, so a strike that an event has already played under the same key
    // stays silent, and before `growl`, because a strike puts off the next growl.
    this.followStrikes(state, !!heard);
    if (heard) {
      this.growl(state);
      this.say(progressCues(heard, state));
      this.followActors(state, heard);
    } else this.steps.clear();
    // Runs for every snapshot, even a baseline or a muted one, so the mixer knows the right scene.
    this.setScene(state, moved);
    forgetOldest(this.seen, REMEMBERED);
    forgetOldest(this.swings, REMEMBERED);
  }

  /**
   * Sounds for answers to the player's commands. They don't wait for a snapshot and have no
   * position, so they play at full gain in the centre.
   */
  result(type: string, data: Record<string, unknown>, result: CommandResult | undefined, quiet = false): void {
    const cue = resultCue(type, data, result, quiet);
    if (cue) this.say([cue]);
  }

  /** Forgets the last snapshot, but not which events were handled. */
  reset(): void {
    // With `previous` gone, the next update is a baseline: strikes then under way are noted as
    // passed over, and only later ones sound.
    this.specials.reset();
    this.previous = undefined;
    this.audible = false;
    this.moving.clear();
    this.forgetPlace();
    this.mixer.clearVoices();
    this.mixer.stopScene();
  }

  /** Called by the animation when a foot touches the ground. */
  rigStep(actor: PlayerActor, side: string): void {
    // Plays only for actors that the last update saw walking. The actor handed over is checked
    // again, since the animation calls at its own time and may still be moving the legs of someone
    // who died, boarded a vehicle or changed map.
    const { previous, mixer } = this;
    if (!previous || !this.audible || !mixer.ready || !this.moving.has(actor.id)) return;
    if (actor.dead || actor.vehicle?.active || !actor.walking || actor.mapId !== previous.self.mapId) return;
    this.step(actor, side === 'l' ? 1 : 2);
  }

  private forgetPlace(): void {
    this.steps.clear();
    this.swings.clear();
    this.nearbyAt = -Infinity;
  }

  private say(cues: readonly Cue[]): void {
    for (const [id, options] of cues) this.cue(id, undefined, options);
  }

  /**
   * Every sound this class plays itself goes through here. Without a point, or before any
   * snapshot, gain is 1 and pan 0. With a point, audibility is judged at `EARSHOT`, then gain and
   * pan are worked out for the sound's own radius. The remaining options are spread last, so a
   * `gain` or `pan` among them would win.
   */
  private cue(id: string, point?: Partial<Point>, { volume = 1, radius = EARSHOT, ...options }: Placing = {}): void {
    const listener = this.previous?.self;
    const at = (reach: number): { gain: number; pan: number } =>
      listener && point ? spatial(listener, point, reach) : { gain: 1, pan: 0 };
    // Ids can come straight from events, so unknown ones are dropped here; `hasOwn` also rejects
    // inherited names such as `toString`.
    if (!Object.hasOwn(SFX, id) || at(EARSHOT).gain <= INAUDIBLE) return;
    const { gain, pan } = at(radius);
    void this.mixer.play(id, { gain: volume * gain, pan, ...options });
  }

  private hear(event: WorldEvent, state: StateSnapshot, before: StateSnapshot): void {
    const { self } = state;
    const priority = event.actor === self.id ? 2 : 1;
    switch (event.type) {
      case 'attack':
        // Only enemies' swings are taken from attack events. Those of players follow from their
        // actions in `hearAction`.
        if (event.source === 'enemy') this.hearStrike(event, state, before);
        break;
      case 'hit':
        this.hearHit(event, state, before);
        break;
      case 'death':
        // The player's own death is left to `fateCues`; playing it here too would double it. The
        // victim is looked up in the earlier snapshot, as the current one may no longer list it.
        if (event.target !== self.id)
          this.cue(deathCue(event, before), event, { priority: 2, delayMs: untilKilled(event, state) });
        break;
      case 'fishCatch':
        this.cue('fishCatch', event, { volume: 0.45, priority, cooldown: 400 });
        break;
      case 'sound':
        this.cue(event.cue ?? '', event, { priority });
        break;
    }
  }

  /**
   * The attacker is sought in this snapshot, then in the last one; failing both, the event itself
   * stands in for it and gives the position. An attack and a hit that share an `attackId` sound
   * once.
   */
  private hearStrike(event: WorldEvent, state: StateSnapshot, before: StateSnapshot): void {
    const actor = actorOf(event, state);
    const enemy = actor ?? byId(before.enemies, event.actor) ?? event;
    this.strike(enemy as EnemyActor, event.attackId ?? event.id, state.time, actor ?? event, event.skill);
  }

  private hearHit(event: WorldEvent, state: StateSnapshot, before: StateSnapshot): void {
    const { self } = state;
    const actor = actorOf(event, state);
    // Skills don't name the weapon that strikes.
    const weapon = event.weaponType ?? weaponOf(event.skill && event.actor === self.id ? self : actor);
    const enemy = byId(before.enemies, event.actor);
    const byPet = event.source === 'pet' || event.actor?.startsWith('pet-');
    const byEnemy = event.source === 'enemy' || actor?.kind || enemy;
    // Pets are tested first, then enemies, and whatever remains is judged by its weapon. The
    // item's record is spread over the bare type, so its name, sprite and ammunition help to
    // choose, and an unknown item leaves just the type.
    const cue = byPet
      ? 'pet'
      : byEnemy
        ? enemyCue((actor ?? enemy ?? event) as EnemyActor)
        : weaponCue({ type: weapon, ...own(this.items, weapon) });
    const priority = event.actor === self.id || event.target === self.id ? 3 : 1;

    // Blows by pets and enemies sound at once; the rest wait until the weapon lands.
    const delayMs = byPet || byEnemy ? 0 : untilLanding(event, state);
    // A blow with an `attackId` goes through `strike`, which drops it if the swing was already
    // heard. Other blows play their cue directly, and bleeding or poison has no swing at all.
    if (event.source === 'enemy' && event.attackId) this.hearStrike(event, state, before);
    else if (!WITHOUT_SWING.has(event.skill))
      this.cue(cue, actor ?? event, { volume: 0.2, priority, cooldown: 0, delayMs });
    if (RECORDED_HITS.has(cue)) return;
    this.cue(event.target === self.id ? 'hurt' : 'hit', event, { volume: 0.16, priority, cooldown: 0, delayMs });
  }

  /** Plays strikes that miss, which appear only in the enemies' actions. */
  private followStrikes({ enemies, self, time }: StateSnapshot, heard: boolean): void {
    for (const enemy of enemies ?? []) {
      const { action } = enemy;
      if (!action || !STRIKES.has(action.type) || !Number.isFinite(action.strikeAt)) continue;
      // The start of the action is part of the key, so the same enemy's next swing counts as a new
      // one.
      const id = `${enemy.id}:${action.at}`;
      // Noted without sound, so a strike already under way at a baseline stays silent. When the
      // snapshot is heard, a strike still to come is not noted: with `strikeAt` 5000, time 4990
      // does nothing and a snapshot at 5040 plays it.
      if (!heard) this.swings.add(id);
      else if (!self.dead && enemy.hp !== 0 && isRecent(time, action.strikeAt!)) this.strike(enemy, id, time, enemy);
    }
  }

  private strike(enemy: EnemyActor, id: string, time: number, point: Partial<Point>, skill?: string): void {
    // Special attacks of bosses have their own sounds.
    if (enemy.action?.special || skill?.startsWith('boss-') || WITHOUT_SWING.has(skill)) return;
    // Whichever source reports a strike first plays it; later reports with the same key end here.
    if (this.swings.has(id)) return;
    this.swings.add(id);
    // Fighting holds off growls for the next eight seconds.
    this.nearbyAt = time;
    const blade = enemy.action?.type === 'sakuraSkill' || skill === 'arc' || skill === 'dash';
    const cue = blade ? 'sakuraKatanaSwing' : enemyCue(enemy, id);
    this.cue(cue, point, { volume: 0.3, priority: 3, cooldown: 0 });
  }

  /** Lets enemies growl when they come near. */
  private growl({ self, enemies, time }: StateSnapshot): void {
    // The absolute difference matters if the clock jumps far back: a plain subtraction would keep
    // enemies quiet until time had caught up again.
    if (self.dead || own(this.maps, self.mapId)?.zone === 'safe' || Math.abs(time - this.nearbyAt) < NEARBY.every)
      return;
    let nearest: EnemyActor | undefined;
    let least = Infinity;
    for (const enemy of enemies ?? []) {
      // An attacking enemy is heard through its strike instead.
      if (enemy.dead || enemy.hp === 0 || enemy.action?.type === 'attack') continue;
      const distance = Math.hypot(enemy.x - self.x, enemy.y - self.y);
      if (distance <= NEARBY.tiles && distance < least) [nearest, least] = [enemy, distance];
    }
    if (!nearest) return;
    this.nearbyAt = time;
    // The token changes once per eight-second slot: at time 20000 the slot is 2, at 24000 it is 3.
    const cue = enemyVoiceCue(nearest, 'nearby', `${nearest.id}:${Math.floor(time / NEARBY.every)}`);
    this.cue(cue, nearest, { volume: 0.24, radius: 5, rate: 0.88, priority: 1, cooldown: NEARBY.every });
  }

  /**
   * Actors are matched with the last snapshot by id. One that has just appeared has no earlier
   * position or action to compare with, so it makes no sound until the next update.
   */
  private followActors(state: StateSnapshot, before: StateSnapshot): void {
    const { self, time } = state;
    const known = new Map(everybody(before).map((actor) => [actor.id, actor]));
    const present = everybody(state);
    const ids = new Set(present.map(({ id }) => id));
    // Forgets the strides of actors that left, or the map would keep growing.
    for (const id of this.steps.keys()) if (!ids.has(id)) this.steps.delete(id);
    for (const actor of present) {
      const last = known.get(actor.id);
      if (!last || actor.dead || Math.hypot(actor.x - self.x, actor.y - self.y) > STEPS.earshot) continue;
      const { action } = actor;
      // An action is recognised by its start time. It must also be still running below, so one
      // without `until` makes no sound.
      const isNew = action && action.at !== last.action?.at && time - action.at < FRESH;
      if (isNew && (action.until ?? 0) > time) this.hearAction(actor, action, state);
      this.walk(actor, Math.hypot(actor.x - last.x, actor.y - last.y));
    }
  }

  /**
   * Plays the swing of a weapon that has its own recordings, timed to the action, and then any
   * sound of the action itself; one action can give both.
   */
  private hearAction(actor: Walker, action: ActorAction, { self, time }: StateSnapshot): void {
    const priority = actor.id === self.id ? 2 : 0;
    const weapon = weaponOf(actor);
    const sounds = action.type === 'attack' && own(WEAPON_AUDIO, weapon);
    if (sounds) {
      const delayMs = weaponAudioDelay(weapon, action, time);
      this.cue(sounds.swing, actor, { volume: 0.24, priority, cooldown: 0, delayMs });
    }
    const cue = actionCue(action);
    if (cue) this.cue(cue, actor, { priority, cooldown: 150 });
  }

  /**
   * Adds up distance and plays a step for a completed stride. Starting at 0.35, two moves of 0.3
   * give 0.95, which passes 0.82: a step sounds and 0.13 is carried over.
   */
  private walk(actor: Walker, distance: number): void {
    const { steps } = this;
    const walks = actor.walking && !actor.vehicle?.active && distance >= STEPS.least && distance <= STEPS.most;
    if (walks) this.moving.add(actor.id);
    // The actor is already in `moving` by now, which `rigStep` needs. Counting here as well would
    // double the steps of an animated figure.
    if (!walks || this.reportsSteps(actor)) {
      steps.delete(actor.id);
      return;
    }
    const walked = steps.get(actor.id) ?? { distance: STEPS.start, count: 0 };
    steps.set(actor.id, walked);
    // Actors with a `kind` take shorter strides, and their steps are played lower.
    const stride = actor.kind ? 0.48 : 0.82;
    walked.distance += distance;
    if (walked.distance < stride) return;
    walked.distance %= stride;
    walked.count++;
    // Variants run 2, 3, 1 and so on, as the count is raised first.
    this.step(actor, (walked.count % 3) + 1, actor.kind ? 0.78 : 1);
  }

  private reportsSteps(actor: Walker): boolean {
    // These are counted by distance even when an animated figure is ready.
    if (actor.kind || actor.fishing?.auto || actor.resting) return false;
    const avatar = this.renderer?.avatar;
    // A figure walks from the side that is built until the others are.
    return DIRECTIONS.some((side) => {
      const plan = avatar?.kits && avatar.key?.(actor, side);
      return !!plan?.supported && avatar!.kits!.has(plan.key);
    });
  }

  /**
   * Needs `previous`, which `update` sets before walking and `rigStep` checks. The ground is that
   * of the listener's map at the walker's position.
   */
  private step(actor: Walker, variant: number, rate = 1): void {
    const { self } = this.previous!;
    const surface = stepSurface(own(this.maps, self.mapId), actor);
    const volume = actor.id === self.id ? 0.45 : 0.17;
    const options = { volume, radius: STEPS.earshot, priority: 0, cooldown: 45, rate };
    this.cue(`step-${surface}-${variant}`, actor, options);
  }

  /** Chooses music and ambience by place; fights don't change them. */
  private setScene({ self, fight77 }: StateSnapshot, cut: boolean): void {
    // Death outranks the fight, and the fight outranks the map's own music.
    const music = self.dead ? 'fallen' : fight77?.status === 'active' ? 'fight77Battle' : self.mapId;
    this.mixer.scene(music, own(MAP_AUDIO, self.mapId)?.[0] ?? 'city', { cut });
  }
}

/**
 * Missing lists count as empty. Pets are not included, so `followActors` gives them no steps or
 * action sounds.
 */
const everybody = ({ self, players, citizens, enemies }: StateSnapshot): Walker[] => [
  self,
  ...(players ?? []),
  ...(citizens ?? []),
  ...(enemies ?? []),
];

/**
 * Doesn't look at `self`, which is why `untilLanding` checks for the player first.
 */
const actorOf = ({ actor }: WorldEvent, { players, enemies, pets }: StateSnapshot): Walker | undefined =>
  byId<Walker>(players, actor) ?? byId(enemies, actor) ?? byId(pets, actor);

/** Milliseconds until a blow hits, as its event comes when the swing begins. */
function untilLanding(blow: WorldEvent, state: StateSnapshot): number {
  const attacker = blow.actor === state.self.id ? state.self : actorOf(blow, state);
  const weapon = (blow.weaponType as string | undefined) ?? weaponOf(attacker);
  return weaponAudioDelay(weapon, attacker?.action as ActorAction | undefined, state.time, blow.at);
}

/** Milliseconds until the deadly blow hits, for the victim's cry. */
function untilKilled({ target }: WorldEvent, state: StateSnapshot): number {
  // Takes the last hit on the victim in the list. Without one, or if it wasn't a player's, the cry
  // comes at once.
  const blow = state.events?.findLast((event) => event.type === 'hit' && event.target === target);
  return blow?.source === 'player' ? untilLanding(blow, state) : 0;
}

/** The visible weapon of a player. */
export function weaponOf(actor: Pick<Walker, 'look' | 'equipmentVisuals'> | undefined): string | undefined {
  // The weapon in `look` goes before the one in `equipmentVisuals`.
  const seen = actor?.look?.weapon as { type?: string } | undefined;
  return seen?.type ?? actor?.equipmentVisuals?.weapon?.type;
}

/**
 * A player's death comes first, then the enemy's own voice if the expansion offers one, and last
 * the general boss or zombie sound.
 */
function deathCue({ target, targetKind, boss }: WorldEvent, { enemies }: StateSnapshot): string {
  if (targetKind === 'player') return 'death';
  const fallen = byId(enemies, target);
  const voice = EXPANSION_RUNTIME_ENABLED && fallen && expansionVoiceCue(fallen, 'death');
  if (voice) return voice;
  return boss || fallen?.kind === 'boss' || fallen?.bossId ? 'bossDeath' : 'zombieDeath';
}

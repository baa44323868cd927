/*
 * Simulates a busy town square and delivers it as state snapshots for the renderer. The figures
 * are created once with repeatable random places, and each snapshot moves the walkers one step and
 * derives the fighters' attacks from the time. Steps depend on the number of calls, not on the
 * time passed, so the same sequence of calls is needed to get the same crowd. Hits are built last,
 * from the players' actions in that snapshot.
 */
import { resolveEquipmentVisuals } from '../../../shared/combat/equipment-visuals.ts';
import { ZOMBIES } from '../../../shared/enemies/zombies.ts';
import { ITEMS } from '../../../shared/items/rules.ts';
import { RIG_HAIR_STYLES } from '../../../shared/town/rig-appearance.ts';
import { GAME_NPC_SKINS } from '../../../shared/town/npc-cast.ts';
import type { Actor, CitizenActor, EnemyActor, PlayerActor } from '../../../shared/types/actors.ts';
import type { WorldEvent } from '../../../shared/types/events.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import { blocked } from '../../../shared/world/world.ts';
import { gearOf } from './gear.ts';

/** A crowd in which all players look different and a third of them fight. */

const PLAYERS = 40;
const ENEMIES = 40;
const TOWNSPEOPLE = 12;
const SQUARE = { x: 20, y: 18, reach: 9 };
const NOON = 10 * 60_000;
const MAP = 'shelter';
const SHIRTS = ['#b8433c', '#3c6fb8', '#3cb87a', '#e3d8ba', '#b8973c'];
const BLOW_MS = 640;
const ROUND_MS = 1200;

export class Crowd {
  /**
   * Must stay above the lists of figures: fields are initialised in order, and somewhere() already
   * draws random numbers for them.
   */
  private seed = 5;
  private readonly players = Array.from({ length: PLAYERS }, (_, i): PlayerActor => {
    const gender = i % 2 ? 'female' : 'male';
    const styles = RIG_HAIR_STYLES[gender];
    const appearance = { gender, shirt: SHIRTS[i % SHIRTS.length], rigHairId: styles[i % styles.length]![0] } as const;
    const equipmentVisuals = resolveEquipmentVisuals(gearOf(i), ITEMS);
    const figures = { level: i, hp: 80, maxHp: 100 };
    return { ...this.somewhere(), id: `p${i}`, name: `Survivor ${i}`, ...figures, appearance, equipmentVisuals };
  });
  private readonly enemies = Array.from({ length: ENEMIES }, (_, i): EnemyActor => {
    // The zombies repeat the first fourteen kinds, so ZOMBIES needs at least that many entries.
    const [kind, { skinId }] = Object.entries(ZOMBIES)[i % 14]!;
    return { ...this.somewhere(), id: `z${i}`, kind, skinId, level: 3, hp: 60, maxHp: 100 };
  });
  private readonly citizens = Array.from({ length: TOWNSPEOPLE }, (_, i): CitizenActor => {
    const skinId = GAME_NPC_SKINS[i % GAME_NPC_SKINS.length];
    return {
      ...this.somewhere(),
      id: `c${i}`,
      kind: 'citizen',
      label: `Citizen ${i}`,
      skinId,
      roaming: true,
    };
  });

  /** The state at a moment; without `full` there are only a few players. */
  at(elapsed: number, full = true): StateSnapshot {
    const time = NOON + elapsed;
    const figures = { hp: 100, maxHp: 100, level: 1, inventory: [], equipment: {}, movement: {} };
    const self = { id: 'me', name: 'Me', mapId: MAP, channel: 1, x: SQUARE.x, y: SQUARE.y, ...figures };
    // Only the figures that are shown move on. Each gets a fresh copy, so snapshots handed out
    // earlier keep their places when the originals walk on.
    const seen = <Who extends Actor>(people: Who[], few: number): Who[] =>
      people.slice(0, full ? undefined : few).map((who, i) => ({ ...who, ...this.moment(who, i, time) }));
    const players = seen(this.players, 6);
    return {
      time,
      self,
      players,
      enemies: seen(this.enemies, ENEMIES),
      citizens: seen(this.citizens, TOWNSPEOPLE),
      pets: [],
      drops: [],
      events: players.flatMap((player, i) => this.blowOf(player, i, time)),
    };
  }

  /** Fighting players stand still, all others walk about. */
  private moment(who: Actor, i: number, time: number): Partial<Actor> {
    // Every third player and enemy fights, starting with the first; citizens never do.
    if (i % 3 || who.kind === 'citizen') return this.step(who);
    // Finds the start of the current round, shifted by 100 ms per index. For index 3 at time
    // 600100, the remainder is 600400 % 1200 = 400, so the blow began at 599700 and lasts until
    // 600340. The next one begins at 600900.
    const at = time - ((time + i * 100) % ROUND_MS);
    return { walking: false, action: { type: 'attack', at, until: at + BLOW_MS } };
  }

  private blowOf({ id, action, equipmentVisuals }: PlayerActor, i: number, time: number): WorldEvent[] {
    // Players strike the enemy with their own index. It is a fighter too and stands still, so the
    // stored place matches the one in the snapshot.
    const target = this.enemies[i];
    if (!action || !target || time - action.at >= 2 * BLOW_MS) return [];
    const { x, y } = target;
    const weaponType = equipmentVisuals?.weapon?.type;
    const blow = {
      type: 'hit',
      source: 'player',
      damage: 7,
      mapId: MAP,
      actor: id,
      target: target.id,
      x,
      y,
      weaponType,
    };
    // The id contains the start of the blow, so it stays the same in all snapshots of a round and
    // changes with the next.
    return [{ ...blow, id: `${id}/${action.at}`, at: action.at } as WorldEvent];
  }

  private random(): number {
    // The product stays far below 2^53 and is therefore exact. The modulus is prime, so the seed
    // never becomes 0, and results lie strictly between 0 and 1.
    this.seed = (this.seed * 48271) % 2147483647;
    return this.seed / 2147483647;
  }

  private somewhere(): { x: number; y: number; facing: number; speed: number } {
    // Draws again until the place is free, so the square must have some unblocked ground.
    for (;;) {
      const x = SQUARE.x + (this.random() * 2 - 1) * SQUARE.reach;
      const y = SQUARE.y + (this.random() * 2 - 1) * SQUARE.reach;
      if (!blocked(x, y)) return { x, y, facing: this.random() * Math.PI * 2, speed: 2 };
    }
  }

  /**
   * Changes the stored figure itself, since the next step continues from its place and direction.
   */
  private step(who: Actor): Partial<Actor> {
    const facing = who.facing! + this.random() - 0.5;
    const x = who.x + Math.cos(facing) * 0.2;
    const y = who.y + Math.sin(facing) * 0.2;
    const strays = Math.hypot(x - SQUARE.x, y - SQUARE.y) > SQUARE.reach;
    who.walking = !strays && !blocked(x, y);
    // A figure that would leave the circle or hit something stays where it is and turns by about 2
    // radians, to try another way in the next snapshot.
    who.facing = who.walking ? facing : facing + 2;
    if (who.walking) Object.assign(who, { x, y });
    return who;
  }
}

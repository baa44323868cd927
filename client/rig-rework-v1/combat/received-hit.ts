/*
 * Turns hit events from snapshots into short-lived records, from which a tint strength and a body
 * offset are worked out for any moment asked for. `update` must run first, as it alone adds and
 * drops records; the other methods only read them.
 */
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import { trimOldest } from '../../kit/loading/oldest.ts';
import { MOST_IDS, playersOf } from '../policy.ts';

interface ReceivedHit {
  id: string;
  target: string;
  at: number;
  /** The direction on screen in which the player is pushed. */
  angle: number;
}

const FRESH_MS = 350;
const SHOVE_MS = 360;
const FLASH_MS = 300;
const BLINK_MS = 60;
const MOST_HITS = 32;

const STEADY = { x: 0, y: 0, angle: 0 } as const;

/** Makes players blink red and pushes them back when an enemy hits them. */
export class ReceivedHitReaction {
  active: ReceivedHit[] = [];
  /**
   * Outlives the clearing of `active`, so an event that later snapshots repeat doesn't start a
   * second reaction.
   */
  private readonly seen = new Set<string>();
  private map: string | undefined;
  private clock = 0;

  /** `drawn` is the time that the picture shows. */
  update(snapshot: StateSnapshot, drawn = snapshot.time): void {
    const { time, self, enemies = [], events = [] } = snapshot;
    if (self.mapId !== this.map || time < this.clock) this.active = [];
    this.map = self.mapId;
    this.clock = time;
    for (const { id, type, source, damage = 0, mapId, at, actor, target } of events) {
      const age = time - at;
      if (!id || type !== 'hit' || source !== 'enemy' || !(Number(damage) > 0) || mapId !== this.map) continue;
      // A hit still ahead of the snapshot's time isn't marked as seen, so a later snapshot can
      // bring it in.
      if (!(age >= 0 && drawn - at <= FRESH_MS) || this.seen.has(id)) continue;
      const victim = playersOf(snapshot).find((player) => player.id === target);
      if (!victim) continue;
      this.seen.add(id);
      const enemy = enemies.find((one) => one.id === actor);
      const [dx, dy] = enemy ? [victim.x - enemy.x, victim.y - enemy.y] : [1, 0];
      // Map axes become screen axes here: a push of [1, 0] points right and down, at about 27
      // degrees.
      this.active.push({ id, target: victim.id, at, angle: Math.atan2((dx + dy) * 0.5, dx - dy) });
    }
    this.active = this.active.filter((hit) => drawn - hit.at < SHOVE_MS).slice(-MOST_HITS);
    trimOldest(this.seen, MOST_IDS);
  }

  private latest(player: string, now: number, within: number): ReceivedHit | undefined {
    // The picture may lag behind the snapshot, so a stored hit waits until `now` reaches it.
    return this.active.findLast(({ target, at }) => target === player && now >= at && now - at < within);
  }

  flashAlpha(player: string, now: number, reduced = false): number {
    const hit = this.latest(player, now, FLASH_MS);
    if (!hit) return 0;
    const age = now - hit.at;
    if (reduced) return 0.25 * (1 - age / FLASH_MS);
    // Lit and dark spans of 60 ms alternate: at 130 ms the tint is about 0.46, at 70 ms it is 0.
    return Math.floor(age / BLINK_MS) % 2 ? 0 : 0.65 * (1 - age / 450);
  }

  pose(player: string, now: number, zoom: number, reduced = false): { x: number; y: number; angle: number } {
    const hit = reduced ? undefined : this.latest(player, now, SHOVE_MS);
    if (!hit) return STEADY;
    const t = (now - hit.at) / SHOVE_MS;
    // Zero at both ends, so the body leaves its place and returns without a jump. Halfway, `push`
    // is 0.5, which gives up to 4 pixels sideways at zoom 1.
    const push = Math.sin(Math.PI * t) * (1 - t);
    const bounce = Math.sin(Math.PI * t) * Math.exp(-3 * t);
    const across = Math.cos(hit.angle);
    return {
      x: across * 8 * zoom * push,
      y: Math.sin(hit.angle) * 5 * zoom * push - 7 * zoom * bounce,
      angle: across * 0.11 * push,
    };
  }
}

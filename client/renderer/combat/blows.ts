import type { WorldEvent } from '../../../shared/types/events.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import type { PlayerPainter } from '../painters.ts';
import type { Brush, Camera, CharacterView } from '../surface.ts';

const SHOWN_MS = 950;
const MS_PER_PIXEL = 25;
/** Pixels that a number takes. */
const [WIDE, TALL] = [48, 17];
/** Milliseconds for which hits are remembered; longer than the server repeats their events. */
const KEPT_MS = 3000;

/**
 * Draws the damage of a blow, rising from where it hit. The picture is a little behind the server, so it appears when
 * the hit is seen.
 */
export function writeBlow(
  stage: Brush & Pick<Camera, 'project'>,
  { type, x = 0, y = 0, damage, critical, target }: WorldEvent,
  age: number,
  selfId: string,
  lift = 0,
): void {
  if ((type !== 'hit' && type !== 'dodge') || !(age >= 0 && age < SHOWN_MS)) return;
  const p = stage.project(x, y);
  const top = p.y - 55 - age / MS_PER_PIXEL - lift;
  if (type === 'dodge') return stage.text('หลบ!', p.x, top, '#a3e6d1', 15);
  const points = Math.round((Number(damage) || 0) * 10) / 10;
  const colour = critical ? '#f6c56c' : target === selfId ? '#e69976' : '#eddaa0';
  stage.text(`${critical ? 'คริ! ' : ''}−${points}`, p.x + 10, top, colour, 15);
}

type Told = Pick<StateSnapshot, 'time' | 'events'>;
/** A blow, the moment at which it is seen to hit, and how many pixels higher than others its number begins. */
type Blow = { event: WorldEvent; at: number; lift?: number };
type Living = Pick<CharacterView, 'id' | 'hp' | 'maxHp' | 'struckDown'>;

/** Keeps the results of blows until they are seen to hit, which may be after the server has dropped the event. */
export class Blows {
  private readonly known = new Map<string, Blow>();

  clear(): void {
    this.known.clear();
  }

  /** Adds events and removes old ones here, since hidden pages get snapshots but draw nothing. */
  follow({ time, events = [] }: Told, avatar: Pick<PlayerPainter, 'landsAt'> | undefined): void {
    for (const [id, { at }] of this.known) if (time - at >= KEPT_MS) this.known.delete(id);
    for (const event of events)
      if (!this.known.has(event.id)) this.known.set(event.id, { event, at: avatar?.landsAt?.(event) ?? event.at });
  }

  /** The visible health of a character, which drops when a blow is seen to hit, later than on the server. */
  healthOf({ id, hp = 0, maxHp = hp, struckDown }: Living, now: number): number {
    let health = hp;
    // The record of somebody killed is older than the last blow.
    if (!struckDown)
      for (const { event, at } of this.known.values())
        if (event.target === id && event.type === 'hit' && now < at) health += Number(event.damage) || 0;
    return Math.min(maxHp, health);
  }

  /** Writes what others' blows do. */
  write(stage: Brush & Pick<Camera, 'project'>, now: number, selfId: string): void {
    for (const { event, at } of this.known.values())
      if (!isOwn(event, selfId)) writeBlow(stage, event, now - at, selfId);
  }

  /** Writes what the player's blows do, and what hits the player. */
  writeOwn(stage: Brush & Pick<Camera, 'project'>, now: number, selfId: string): void {
    const own = [...this.known.values()].filter(
      ({ event, at }) => isOwn(event, selfId) && now >= at && now < at + SHOWN_MS,
    );
    for (const blow of own) {
      blow.lift ??= liftOf(blow, own, stage.project);
      writeBlow(stage, blow.event, now - blow.at, selfId, blow.lift);
    }
  }
}

const isOwn = ({ type, actor, target }: WorldEvent, selfId: string): boolean =>
  (type === 'hit' || type === 'dodge') && (actor === selfId || target === selfId);

/** Puts a number above all that it would cover. As they rise alike, it stays there. */
function liftOf({ event, at }: Blow, others: readonly Blow[], project: Camera['project']): number {
  const { x, y } = project(event.x ?? 0, event.y ?? 0);
  const near = others.flatMap((other) => {
    const p = project(other.event.x ?? 0, other.event.y ?? 0);
    return other.lift === undefined || Math.abs(p.x - x) >= WIDE
      ? []
      : y - p.y + (at - other.at) / MS_PER_PIXEL + other.lift;
  });
  let lift = 0;
  for (const taken of near.sort((a, b) => a - b)) if (Math.abs(taken - lift) < TALL) lift = taken + TALL;
  return lift;
}

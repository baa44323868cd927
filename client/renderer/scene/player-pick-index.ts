/*
 * Splits player ids into two sets by whether their vehicle has `taxi` set. Each update refills the
 * same sets, so references to them stay valid.
 */
import type { PlayerActor } from '../../../shared/types/actors.ts';

/** Players who can be clicked; taxi passengers can't. */
export class PlayerPickIndex {
  players: readonly PlayerActor[] | undefined;
  readonly taxi = new Set<string>();
  readonly onFoot = new Set<string>();

  update(players: readonly PlayerActor[]): this {
    this.players = players;
    this.taxi.clear();
    this.onFoot.clear();
    for (const { id, vehicle } of players) (vehicle?.taxi ? this.taxi : this.onFoot).add(id);
    return this;
  }
}

import type { ServerResponse } from 'node:http';
import type { CommandRequest, CommandResult } from '../shared/types/commands.ts';
import type { StatePacket } from '../shared/types/packets.ts';
import { carryOut } from './commands/index.ts';
import { steadily } from './pace.ts';
import { Presence } from './presence.ts';
import { createGame, type Game, type Lasting, type Player } from './simulation/game.ts';
import { interrupt, isHunted } from './simulation/moving/arrival.ts';
import { enter } from './simulation/town/newcomer.ts';
import { tick } from './simulation/tick.ts';
import { Views, plainState } from './simulation/view.ts';
import { Feeds } from './stream/feeds.ts';

const TICK_MS = 100;

/** The living city: who is in it, what happens ten times a second, and who is told. */
export class City {
  readonly game: Game;
  private readonly views: Views;
  private readonly feeds = new Feeds();
  private readonly presence = new Presence();
  private rest = (): void => {};

  constructor(lasting: Lasting, clock: () => number = Date.now) {
    this.game = createGame(lasting, clock);
    this.views = new Views(this.game);
  }

  start(): void {
    this.rest = steadily(() => this.beat(), TICK_MS);
  }

  stop(): void {
    this.rest();
    this.feeds.closeAll();
  }

  listen(pageId: string, player: Player, reply: ServerResponse): void {
    this.enter(pageId, player);
    this.feeds.open(pageId, player.id, reply, this.views.of(player));
  }

  poll(pageId: string, player: Player, cursor: string | undefined): StatePacket {
    this.enter(pageId, player);
    return this.feeds.poll(pageId, cursor, this.views.of(player));
  }

  /** Keeps a page's player in the city; says whether the page had been given up. */
  renew(pageId: string, player: Player): { expired: boolean } {
    return this.presence.renew(pageId, player.id, this.game.clock());
  }

  /** Whoever is hunted stays behind: a fight can be taken up again, and not be left by closing the page. */
  leave(pageId: string): void {
    const player = this.game.players.get(this.presence.leave(pageId) ?? '');
    this.feeds.close(pageId);
    const now = this.game.clock();
    if (!player || !isHunted(player, now)) return;
    interrupt(player, 'leaving', now);
    this.presence.hold(player.id, Math.max(now, player.protectedUntil));
  }

  /** Ends the streams of players whose account signed in anew, so that their pages ask and learn why. */
  disconnect(playerIds: readonly string[]): void {
    this.feeds.closeOf(playerIds);
  }

  /** Puts players out of the city at once. */
  expel(playerIds: readonly string[]): void {
    this.presence.expel(playerIds);
    this.disconnect(playerIds);
  }

  command(player: Player, command: CommandRequest): CommandResult {
    if (!this.game.players.has(player.id)) return { ok: false, error: 'กำลังเชื่อมต่อเซิร์ฟเวอร์ใหม่' };
    const result: CommandResult = { ...carryOut(this.game, player, command), serverTime: this.game.clock() };
    if (command.returnState !== true) return result;
    this.views.refresh();
    return { ...result, state: plainState(this.views.of(player)) };
  }

  private enter(pageId: string, player: Player): void {
    const { game, feeds, views } = this;
    const shown = feeds.tells(player.id);
    const { expired: opens } = this.renew(pageId, player);
    if (game.players.get(player.id) !== player) enter(game, player);
    else if (opens && !shown) interrupt(player, 'entering', game.clock());
    else return;
    views.refresh();
  }

  private beat(): void {
    const { game, presence, views, feeds } = this;
    const now = game.clock();
    const present = presence.present(now);
    for (const id of game.players.keys()) if (!present.has(id)) game.players.delete(id);
    tick(game, now);
    views.refresh();
    const told = feeds.publish((id) => {
      const player = game.players.get(id);
      return player && views.of(player);
    }, now);
    for (const { pageId, playerId } of told) presence.renew(pageId, playerId, now);
  }
}

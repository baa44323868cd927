import type { ServerResponse } from 'node:http';
import type { CommandRequest, CommandResult } from '../shared/types/commands.ts';
import type { StatePacket } from '../shared/types/packets.ts';
import { carryOut } from './commands/index.ts';
import { Refusal } from './http/refusal.ts';
import { steadily } from './pace.ts';
import { Presence } from './presence.ts';
import { recallFall } from './simulation/fighting/death.ts';
import { createGame, type Game, type Lasting, type Player } from './simulation/game.ts';
import { awaitPage } from './simulation/moving/arrival.ts';
import { jump, reopen } from './simulation/standstill.ts';
import { enter } from './simulation/town/newcomer.ts';
import { catchUp } from './simulation/tell.ts';
import { tick } from './simulation/tick.ts';
import { Views, plainState } from './simulation/view.ts';
import { Feeds } from './stream/feeds.ts';

const TICK_MS = 100;
/** Each page that follows the city costs time in every tick. */
const MOST_PAGES = 10;

/** The living city: who is in it, what happens ten times a second, and who is told. */
export class City {
  readonly game: Game;
  private views: Views;
  private readonly correct: () => number;
  private readonly feeds = new Feeds();
  private readonly presence = new Presence();
  /** Players who have sent a command since the last tick. */
  private readonly acted = new Set<Player>();
  private rest = (): void => {};

  /** `correct` returns by how much the clock has just jumped, 0 if it hasn't. */
  constructor(lasting: Lasting, clock: () => number = Date.now, correct = (): number => 0) {
    this.game = createGame(lasting, clock);
    this.views = new Views(this.game);
    this.correct = correct;
    reopen(this.game, lasting.time);
  }

  start(): void {
    this.rest = steadily(() => this.beat(), TICK_MS);
  }

  stop(): void {
    this.rest();
    this.feeds.closeAll();
  }

  listen(pageId: string, player: Player, reply: ServerResponse): void {
    const { feeds, presence, game } = this;
    this.enter(pageId, player);
    feeds.open(pageId, player.id, reply, this.views.of(player));
    reply.on('close', () => feeds.tells(player.id) || presence.lose(pageId, game.clock()));
  }

  poll(pageId: string, player: Player, cursor: string | undefined): StatePacket {
    this.enter(pageId, player);
    return this.feeds.poll(pageId, cursor, this.views.of(player));
  }

  /** Records a page's sign of life, which keeps its player in the city; says whether the page had been given up. */
  renew(pageId: string, player: Player, every?: number): { expired: boolean } {
    const { game, presence } = this;
    const now = game.clock();
    if (!presence.present(now).get(player.id)) {
      recallFall(game, player);
      catchUp(player, now);
    }
    player.heardAt = now;
    return presence.renew(pageId, player.id, now, every);
  }

  leave(pageId: string): void {
    this.presence.leave(pageId, this.game.clock());
    this.feeds.close(pageId);
  }

  /** Ends the streams of players whose session has ended, so that their pages ask and learn why. */
  disconnect(playerIds: readonly string[]): void {
    this.feeds.closeOf(playerIds);
  }

  /** Removes players from the city at once. */
  expel(playerIds: readonly string[]): void {
    this.presence.expel(playerIds);
    this.disconnect(playerIds);
  }

  command(player: Player, command: CommandRequest): CommandResult {
    // On NO_PAGE a page that is open after all connects again and repeats the command.
    if (!this.game.players.has(player.id) || !this.presence.hear(player.id, this.game.clock()))
      return { ok: false, code: 'NO_PAGE', error: 'กำลังเชื่อมต่อเซิร์ฟเวอร์ใหม่' };
    this.acted.add(player);
    const result: CommandResult = { ...carryOut(this.game, player, command), serverTime: this.game.clock() };
    if (command.returnState !== true) return result;
    this.views.refresh();
    return { ...result, state: plainState(this.views.of(player)) };
  }

  private enter(pageId: string, player: Player): void {
    const { game, presence, views, feeds } = this;
    this.refuseCrowd(pageId, player);
    // A page that was loaded anew may have gone without a goodbye; only an open stream tells that it still shows the city.
    const shown = presence.has(pageId) ? presence.present(game.clock()).get(player.id) : feeds.tells(player.id);
    const isNew = game.players.get(player.id) !== player;
    presence.welcome(pageId);
    this.renew(pageId, player);
    if (isNew) enter(game, player);
    else if (!shown) this.miss(player);
    else return;
    views.refresh();
  }

  /** Refuses a page if its player has too many. Those that were closed or lost their line don't count. */
  private refuseCrowd(pageId: string, { id }: Player): void {
    const now = this.game.clock();
    const others = [...this.feeds.pagesOf(id)].filter((other) => other !== pageId && this.presence.speaks(other, now));
    if (others.length < MOST_PAGES) return;
    throw new Refusal(403, `เปิดเกมไว้ ${MOST_PAGES} หน้าแล้ว · ปิดสักหน้าแล้วลองใหม่`, 'TOO_MANY_PAGES');
  }

  /** The clock has been set. Pages get the full state again, as times from before can't be compared with new ones. */
  private jump(ms: number): void {
    const { game, presence, feeds } = this;
    jump(game, ms);
    presence.jump(ms);
    feeds.startAnew();
    this.views = new Views(game);
  }

  /** Protects a player whose page is gone, unless they have just acted: nobody may strike and be out of reach. */
  private miss(player: Player): void {
    if (!this.acted.has(player)) awaitPage(player, this.game.time);
  }

  private beat(): void {
    const jumped = this.correct();
    if (jumped) this.jump(jumped);
    const { game, presence, views, feeds } = this;
    const now = game.clock();
    const present = presence.present(now);
    for (const [id, player] of game.players) {
      if (!present.get(id)) this.miss(player);
      if (!present.has(id)) game.players.delete(id);
    }
    this.acted.clear();
    tick(game, now);
    views.refresh();
    feeds.publish((id, pageId) => {
      const player = presence.has(pageId) && game.players.get(id);
      return player ? views.of(player) : undefined;
    }, now);
  }
}

import { ITEMS } from '../shared/items/rules.ts';
import type { CommandResult } from '../shared/types/commands.ts';
import type { City } from './city.ts';
import { type Exchange, readFields } from './http/exchange.ts';
import { Refusal } from './http/refusal.ts';
import type { Route } from './routes.ts';
import type { Player } from './simulation/game.ts';
import { clipsOf, reviewClip } from './simulation/social/clips.ts';
import { newsDesk, publishNews, withdrawNews } from './simulation/social/news.ts';

/** A picture of 1 MB, written out as text, with the story around it. */
const POST_BODY = 1.5 * 1024 * 1024;

/** The newsroom: what the reporter tells, and which clips earn a title. Only administrators come in. */
export function editorRoutes(
  { game }: City,
  administrator: (exchange: Exchange) => Player,
): Readonly<Record<string, Route>> {
  return {
    'GET /api/admin/journalist': (exchange) => {
      administrator(exchange);
      return { items: Object.entries(ITEMS).map(([id, { name }]) => ({ id, name })), news: newsDesk(game) };
    },
    'POST /api/admin/journalist': async (exchange) => {
      administrator(exchange);
      return done(publishNews(game, await readFields(exchange, POST_BODY)));
    },
    'DELETE /api/admin/journalist/*': (exchange) => {
      administrator(exchange);
      return done(withdrawNews(game, exchange.parts[0]!));
    },
    'GET /api/admin/creators': (exchange) => {
      administrator(exchange);
      return { submissions: clipsOf(game).toReversed() };
    },
    'POST /api/admin/creators/review': async (exchange) => {
      const { id } = administrator(exchange);
      return done(reviewClip(game, id, await readFields(exchange)));
    },
  };
}

function done(refused: CommandResult | undefined): { ok: true } {
  if (refused) throw new Refusal(400, refused.error!);
  return { ok: true };
}

import { ITEMS } from '../shared/items/rules.ts';
import type { CommandResult } from '../shared/types/commands.ts';
import { audit } from './administration/audit.ts';
import type { City } from './city.ts';
import { type Exchange, readFields } from './http/exchange.ts';
import { Refusal } from './http/refusal.ts';
import type { Route } from './routes.ts';
import type { Player } from './simulation/game.ts';
import { clipsOf, reviewClip } from './simulation/social/clips.ts';
import { newsDesk, publishNews, withdrawNews } from './simulation/social/news.ts';

/** Room for a picture of 1 MB encoded as text, and the story with it. */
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
      const editor = administrator(exchange);
      const draft = await readFields(exchange, POST_BODY);
      const published = done(publishNews(game, draft));
      audit(game, editor, 'publishNews', { title: draft.title });
      return published;
    },
    'DELETE /api/admin/journalist/*': (exchange) => {
      const editor = administrator(exchange);
      const [id] = exchange.parts;
      const withdrawn = done(withdrawNews(game, id!));
      audit(game, editor, 'withdrawNews', { id });
      return withdrawn;
    },
    'GET /api/admin/creators': (exchange) => {
      administrator(exchange);
      return { submissions: clipsOf(game).toReversed() };
    },
    'POST /api/admin/creators/review': async (exchange) => {
      const editor = administrator(exchange);
      const review = await readFields(exchange);
      const reviewed = done(reviewClip(game, editor.id, review));
      audit(game, editor, 'reviewClip', { id: review.id, decision: review.decision });
      return reviewed;
    },
  };
}

function done(refused: CommandResult | undefined): { ok: true } {
  if (refused) throw new Refusal(400, refused.error!);
  return { ok: true };
}

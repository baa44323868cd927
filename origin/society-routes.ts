import type { ServerResponse } from 'node:http';
import { GROUP_RULES, groupProgression } from '../shared/people/group-progression.ts';
import type { GroupDirectoryPage } from '../shared/types/social.ts';
import type { City } from './city.ts';
import { type Exchange, readFields } from './http/exchange.ts';
import { Refusal } from './http/refusal.ts';
import type { Route } from './routes.ts';
import type { Game, Player } from './simulation/game.ts';
import { pictureOf } from './simulation/social/group-pictures.ts';
import { storeView } from './simulation/social/group-store.ts';
import { groupOf, groupsOf } from './simulation/social/groups.ts';
import { claimNews, newsPicture, newsView } from './simulation/social/news.ts';
import { hideName, leaderboards, publicProfile } from './simulation/social/rankings.ts';

/** Requests of the community panels that are not part of the state. */
export function societyRoutes(
  { game }: City,
  playing: (exchange: Exchange) => Player,
): Readonly<Record<string, Route>> {
  return {
    'GET /api/group-directory': (exchange) => {
      const { searchParams } = exchange.url;
      const page = Number(searchParams.get('page')) || 1;
      return { ok: true, directory: directory(game, playing(exchange), searchParams.get('q') ?? '', page) };
    },
    'GET /api/group-storage': (exchange) => {
      const player = playing(exchange);
      const group = groupOf(game, player.id);
      if (!group) throw new Refusal(403, 'คุณยังไม่มีกลุ่ม');
      return { ok: true, storage: storeView(group, player) };
    },
    'GET /api/group-image/*/*': ({ reply, parts: [groupId = '', file = ''] }) => {
      const png = pictureOf(game, groupId, file.replace(/\.png$/, ''));
      sendPicture(reply, png && { type: 'image/png', data: png });
    },

    'GET /api/leaderboards': (exchange) => leaderboards(game, playing(exchange)),
    'GET /api/leaderboards/profile': (exchange) => {
      const { searchParams } = exchange.url;
      const [board, player] = [searchParams.get('board') ?? '', searchParams.get('player') ?? ''];
      const period = searchParams.get('period') === 'weekly' ? 'weekly' : 'all';
      const profile = publicProfile(game, playing(exchange), board, player, period);
      if (!profile) throw new Refusal(404, 'ผู้เล่นนี้ไม่ได้อยู่ในอันดับแล้ว');
      return { profile };
    },
    'POST /api/leaderboards/privacy': async (exchange) => {
      const player = playing(exchange);
      const { board, hidden } = await readFields(exchange);
      if (!hideName(player, board, hidden === true)) throw new Refusal(400, 'ไม่มีหมวดนี้');
      return { ok: true };
    },

    'GET /api/journalist/news': (exchange) => ({ news: newsView(game, playing(exchange)) }),
    'POST /api/journalist/news/*/claim': (exchange) => {
      const refused = claimNews(game, playing(exchange), exchange.parts[0]!);
      if (refused) throw new Refusal(409, refused.error!);
      return { ok: true };
    },
    'GET /api/journalist/picture/*': ({ reply, parts: [id = ''] }) => sendPicture(reply, newsPicture(game, id)),
  };
}

/** A changed picture has a new address, so pages may keep each for good. */
function sendPicture(reply: ServerResponse, picture: { type: string; data: Buffer } | undefined): void {
  if (!picture) throw new Refusal(404, 'ไม่พบรูปนี้');
  reply.writeHead(200, {
    'Content-Type': picture.type,
    'Content-Length': picture.data.length,
    'Cache-Control': 'private, max-age=31536000, immutable',
    'X-Content-Type-Options': 'nosniff',
  });
  reply.end(picture.data);
}

/** Groups by name, most experience first; a group that hides its details shows only its name and flag. */
function directory(game: Game, player: Player, query: string, wanted: number): GroupDirectoryPage {
  const { all, applications } = groupsOf(game);
  const needle = query.normalize('NFKC').trim().toLowerCase();
  const found = Object.values(all)
    .filter(({ name }) => name.normalize('NFKC').toLowerCase().includes(needle))
    .sort((a, b) => b.xp - a.xp);
  const pages = Math.max(1, Math.ceil(found.length / GROUP_RULES.page));
  const page = Math.min(pages, Math.max(1, Math.trunc(wanted)));
  const mine = new Set(applications.filter(({ playerId }) => playerId === player.id).map(({ groupId }) => groupId));
  const groups = found.slice((page - 1) * GROUP_RULES.page, page * GROUP_RULES.page).map((group) => {
    const { id, name, description, banner, detailsHidden = false, members, xp } = group;
    const { level, capacity } = groupProgression(xp);
    const details = !detailsHidden && { level, members: members.length, capacity };
    return { id, name, description, banner, detailsHidden, ...details, pending: mine.has(id) };
  });
  return { page, pages, total: found.length, groups };
}

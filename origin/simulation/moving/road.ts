import { playerProgression } from '../../../shared/body/town.ts';
import { CRANE_CAMPAIGN } from '../../../shared/districts/expansion-community.ts';
import {
  advanceRouteGate,
  canEnterExpansion,
  EXPANSION_ENTRY,
  isRoadOpen,
  routeGateState,
} from '../../../shared/districts/expansion-route-gate.ts';
import { getMap } from '../../../shared/world/world.ts';
import { campaignOf, startCampaign } from '../town/campaign.ts';
import type { Enemy, Game, Player } from '../game.ts';
import { tell } from '../tell.ts';

/** The closed road out of the port. Either all players open it together, or each alone. */

const { from, guardId, engineerId, questId, requiredThreats, story } = EXPANSION_ENTRY;

export function mayPassBlockade(game: Game, player: Player): boolean {
  return campaignOf(game)
    ? isOpen(game, player) && player.self.level >= CRANE_CAMPAIGN.minimumEntryLevel
    : canEnterExpansion(player.self.quest, player.self.level);
}

export const isBeyondBlockade = (mapId: string): boolean => !!getMap(mapId).expansion && mapId !== from;

const isOpen = (game: Game, { self }: Player): boolean => isRoadOpen({ self, expansionCommunity: campaignOf(game) });

/** The player looks at the containers that block the road, or at a road that is too dangerous for them. */
export function inspectBlockade(game: Game, player: Player): void {
  if (isOpen(game, player)) {
    const level = campaignOf(game) ? CRANE_CAMPAIGN.minimumEntryLevel : EXPANSION_ENTRY.minimumLevel;
    return tell(game, player, `ถนนเปิดแล้ว แต่ข้างหน้าอันตรายเกินไป กลับมาเมื่อต่อสู้ถึง Lv.${level}`, 'danger');
  }
  if (campaignOf(game)) return tell(game, player, 'ตู้คอนเทนเนอร์ขวางถนนอยู่ คุยกับยามเดชหน้าด่านก่อน', 'danger');
  if (advance(player, 'inspect')) tell(game, player, story.inspect, 'danger');
  tell(game, player, nextStep(player), 'danger');
}

/** Talks at the port: the guard starts the work for all. Alone, whoever is met first does, and the mechanic ends it. */
export function talkAtPort(game: Game, player: Player, id: string): void {
  if (campaignOf(game)) {
    if (id === guardId) startCampaign(game);
  } else if (id === engineerId && advance(player, 'repair-crane'))
    tell(game, player, 'ช่างพราวยกตู้เปิดช่องไว้ให้คุณแล้ว ลอดผ่านไปลานคลองสานได้', 'good');
  else if ((id === guardId || id === engineerId) && advance(player, 'talk-guard')) tell(game, player, nextStep(player));
}

/** Counts a kill at the port for the guard's quest. */
export function creditPort(game: Game, player: Player, { body }: Enemy): void {
  if (!campaignOf(game) && body.mapId === from && advance(player, 'port-zombie-defeated'))
    tell(game, player, nextStep(player));
}

/** What a player who opens the road alone has to do before it is open. */
function nextStep({ self }: Player): string {
  const { threatsCleared = 0 } = self.quest?.[questId] ?? {};
  switch (routeGateState(self.quest, playerProgression(self).level)) {
    case 'level-locked':
      return `ตู้คอนเทนเนอร์ขวางถนนอยู่ กลับมาเมื่อต่อสู้ถึง Lv.${EXPANSION_ENTRY.minimumLevel}`;
    case 'repair-crane':
      return 'รอบเครนปลอดภัยแล้ว ไปหาช่างพราวได้เลย';
    default:
      return threatsCleared
        ? `เคลียร์ซอมบี้ท่าเรือ ${threatsCleared} / ${requiredThreats} ตัว`
        : `กำจัดซอมบี้ท่าเรือ ${requiredThreats} ตัว แล้วไปหาช่างพราว`;
  }
}

/** Moves the player's quest on; says whether it did. */
function advance({ self }: Player, event: string): boolean {
  const before = self.quest ?? {};
  self.quest = advanceRouteGate(before, playerProgression(self).level, event);
  return self.quest !== before;
}

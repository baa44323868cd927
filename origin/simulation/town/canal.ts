/*
 * Keeps each player's favours for the people at the canal as records under `quest.canal77`.
 * `lookInto` marks an accepted favour as ready through `noteCanal`, and `liveCanal` runs the ring
 * in each tick before it renews what the players see, so the view follows the latest fight.
 */
import { ARENA_MAP, CANAL_MAP, CANAL_NPCS, CANAL_QUESTS, canalQuestView } from '../../../shared/districts/canal77.ts';
import type { CanalQuestRecord } from '../../../shared/types/quests.ts';
import type { Game, Player, Self } from '../game.ts';
import { isFighter, liveRing } from '../fighting/ring.ts';
import { tell } from '../tell.ts';

/** The three favours for people at the canal. */

export const recordOf = ({ quest }: Self, id: string): CanalQuestRecord => quest?.canal77?.[id] ?? {};

export function noteCanal(self: Self, id: string, change: CanalQuestRecord): void {
  // Builds new objects and keeps the fields that `change` doesn't name: noting `ready` leaves
  // `accepted` as it was. It also works for a player without any quests yet.
  const canal77 = { ...self.quest?.canal77, [id]: { ...recordOf(self, id), ...change } };
  self.quest = { ...self.quest, canal77 };
}

/** Checks whether a talk or a look into a crate completes a favour. */
export function lookInto(game: Game, player: Player, id: string): void {
  const { self } = player;
  const quest = Object.values(CANAL_QUESTS).find(({ leadsTo }) => leadsTo === id);
  const { accepted, ready, completed } = quest ? recordOf(self, quest.id) : {};
  // Without a matching favour the record is empty and this fails. A favour becomes ready only
  // once, so looking again doesn't repeat the message.
  if (quest && accepted && !ready && !completed) {
    noteCanal(self, quest.id, { ready: true });
    const to = CANAL_NPCS.find((npc) => npc.id === quest.turnIn)!.name;
    tell(game, player, `ทำครบแล้ว · ${quest.name} · กลับไปหา${to}`, 'good');
  } else if (id.endsWith('crate')) tell(game, player, 'ตอนนี้ยังไม่มีอะไรต้องหยิบจากที่นี่');
}

/** Tells only players in the quarter about its favours. */
export function showCanal(game: Game, player: Player): void {
  const { self } = player;
  const there = self.mapId === CANAL_MAP || self.mapId === ARENA_MAP;
  // Clears the view elsewhere, so nothing of it stays behind when a player leaves.
  self.canal77 = there ? { quests: canalQuestView(self), participant: isFighter(game, player) } : undefined;
}

export function liveCanal(game: Game, ms: number): void {
  liveRing(game, ms);
  for (const player of game.players.values()) showCanal(game, player);
}

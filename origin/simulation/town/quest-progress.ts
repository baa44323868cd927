import { own } from '../../../shared/kit/own.ts';
import { COURAGE_QUEST_ID } from '../../../shared/story/courage-yard.ts';
import { dojoPlayerQuests } from '../../../shared/story/dojo-quests.ts';
import { errandEntries, errandOf } from '../../../shared/story/errands.ts';
import { MEDIC_ID } from '../../../shared/story/quests.ts';
import type { ErrandStep } from '../../../shared/story/quest-steps.ts';
import type { QuestEntry, QuestNote, QuestObjective } from '../../../shared/types/quests.ts';
import { sameMap } from '../../../shared/world/world.ts';
import { hasRoom, mint, receive } from '../goods/bag.ts';
import { BAG_FULL, type Enemy, type Game, type Player, type Self } from '../game.ts';
import { tell, tellPickup } from '../tell.ts';

/** Something that a quest may count. */
export type Deed =
  | { did: 'kill'; enemy: Enemy }
  | { did: 'talk'; to: string }
  /** A bare-handed blow at the man on the post. */
  | { did: 'punch' }
  /** A won dungeon run that the player survived. */
  | { did: 'dungeon' };

/**
 * What counts towards a step of an errand, and the field of its record. The others are done by what the player carries
 * or reports.
 */
const COUNTED: Readonly<Record<ErrandStep, readonly [did: 'kill' | 'punch', field: 'kills' | 'hits'] | undefined>> = {
  kills: ['kill', 'kills'],
  punch: ['punch', 'hits'],
  supplies: undefined,
  medic: undefined,
  uncle: undefined,
};

/** Counts a deed for accepted quests, and tells the player which of them can be reported. */
export function creditQuests(game: Game, player: Player, deed: Deed): void {
  const { self } = player;
  if (deed.did === 'kill' && !isOrdinaryKill(self, deed.enemy)) return;
  if (deed.did === 'talk' && deed.to === MEDIC_ID) meetMedic(self, game.time);
  for (const { id, status, objectives } of everyOpen(self)) {
    const step = status === 'active' && objectives.find((objective) => !objective.done && asksFor(objective, deed));
    if (!step) continue;
    note(self, id, countOf(self, id, step));
    const ready = everyOpen(self).find((quest) => quest.id === id && quest.status === 'ready');
    if (ready) tell(game, player, `ทำครบแล้ว · ${ready.name} · กลับไปหา${ready.giver}`, 'good');
  }
}

const everyOpen = (self: Self): QuestEntry[] => [...errandEntries(self), ...dojoPlayerQuests(self).active];

/** Whether a kill counts for quests: no bosses, no former players, and the player must be alive. */
const isOrdinaryKill = (self: Self, { body, turned }: Enemy): boolean =>
  !self.dead && sameMap(self, body) && !turned && !body.bossId && body.kind !== 'boss';

function asksFor({ id, kind, mapId, target }: QuestObjective, deed: Deed): boolean {
  const [counted] = own(COUNTED, id) ?? [];
  switch (deed.did) {
    case 'kill':
      return (counted === 'kill' || kind === 'kills') && (!mapId || mapId === deed.enemy.body.mapId);
    case 'talk':
      return kind === 'visit' && target === deed.to;
    case 'punch':
      return counted === 'punch';
    case 'dungeon':
      return kind === 'dungeon';
  }
}

function countOf({ quest }: Self, id: string, step: QuestObjective): QuestNote {
  const count = step.current + 1;
  const [, field] = own(COUNTED, step.id) ?? [];
  if (field && errandOf(id)) return { [field]: count };
  return { progress: { ...quest?.dojoStory?.[id]?.progress, [step.id]: count } };
}

/** Adds fields to the record of one quest. */
export function note(self: Self, id: string, entry: QuestNote): void {
  const quest = self.quest ?? {};
  const { dojoStory } = quest;
  self.quest = errandOf(id)?.write(quest, entry) ?? {
    ...quest,
    dojoStory: { ...dojoStory, [id]: { ...dojoStory?.[id], ...entry } },
  };
}

/** Opens the doctor's first quest, as the uncle sends everybody on to her. */
function meetMedic(self: Self, now: number): void {
  const { courage } = self.quest ?? {};
  if (courage?.completed && !courage.medicMetAt) note(self, COURAGE_QUEST_ID, { medicMetAt: now });
}

/** The crate at the hospital gives the medicine for the doctor again if the player has lost it. */
export function searchSupplies(game: Game, player: Player): void {
  const { self } = player;
  if (self.quest?.completed || self.inventory.some(({ type }) => type === 'supplies'))
    return tell(game, player, 'ตอนนี้ยังไม่มีอะไรต้องหยิบจากที่นี่');
  const supplies = mint(game, 'supplies', { questOwner: player.id });
  if (!hasRoom(self, [supplies])) return tell(game, player, BAG_FULL, 'danger');
  receive(self, [supplies]);
  tellPickup(game, player, [supplies]);
}

import {
  gainPetXp,
  initPets,
  PET_CATALOG,
  PET_CREDIT,
  petOwned,
  selectedPets,
} from '../../../shared/companions/pets.ts';
import { own } from '../../../shared/kit/own.ts';
import { distance, sameMap } from '../../../shared/world/world.ts';
import { achieve } from '../careers/achievements.ts';
import type { Enemy, Game, Player } from '../game.ts';
import { tell } from '../tell.ts';

const { near: NEAR, xpShare, traceChance: ordinaryChance, bossTraces } = PET_CREDIT;

/** Credits a kill to the player's pets, and to the search for new ones. */
export function creditPets(game: Game, player: Player, enemy: Enemy, damage: number): void {
  const { self, companions = [] } = player;
  const { body } = enemy;
  if (!sameMap(self, body) || distance(self, body) > NEAR) return;
  initPets(self);
  const { bossId } = body;
  if (bossId) self.petBossKills![bossId] = (own(self.petBossKills!, bossId) ?? 0) + 1;
  followTraces(game, player, enemy);

  const near = companions.filter((pet) => distance(pet.body, body) <= NEAR).map((pet) => pet.body.type);
  gainPetXp(self, damage * xpShare, near, game.time);
  const helped = selectedPets(self, game.time).some(
    (id) => near.includes(id) && (PET_CATALOG[id]!.damage || PET_CATALOG[id]!.attackBonus),
  );
  if (helped) achieve(game, player, 'petKills');
}

function followTraces(game: Game, player: Player, { body }: Enemy): void {
  const { self } = player;
  for (const [id, { name, kinds, traces, traceChance }] of Object.entries(PET_CATALOG)) {
    const held = own(self.petTraces!, id) ?? 0;
    if (!kinds.includes(body.kind) || held >= traces || petOwned(self, id, game.time)) continue;
    const boss = body.bossId && !traceChance;
    if (!boss && game.random() >= (traceChance ?? ordinaryChance)) continue;
    const found = boss ? bossTraces.least + Math.floor(game.random() * (bossTraces.most - bossTraces.least + 1)) : 1;
    const now = Math.min(traces, held + found);
    self.petTraces![id] = now;
    tell(game, player, `พบร่องรอย ${name} ${now}/${traces}`, 'good');
  }
}

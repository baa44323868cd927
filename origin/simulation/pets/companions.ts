import { activePetBuff, PET_CATALOG, petLevel, petValue, selectedPets } from '../../../shared/companions/pets.ts';
import { whiteMedicCooldown } from '../../../shared/companions/white-medic-pet.ts';
import type { PetDefinition } from '../../../shared/companions/pet-definition.ts';
import type { Point } from '../../../shared/types/world.ts';
import { distance, isSafePosition, nearestOpen, sameMap } from '../../../shared/world/world.ts';
import { heal } from '../bodies.ts';
import { enemyHere } from '../fighting/fight.ts';
import { newId, type Game, type Player } from '../game.ts';
import { placeOf } from '../places.ts';
import { follow, headingTo, turn } from '../moving/steps.ts';
import { wound } from '../fighting/wounds.ts';
import type { Companion } from './companion.ts';
import { findLoot, pickUp } from './gather.ts';
import { ownerOf } from './help.ts';

/** Called pets follow their owner and use their skills. */

const AT_HEEL = 1.1;
/** Distance at which the second pet follows the first. */
const APART = 0.8;
/** A pet further away than this is put beside its owner. */
const LOST = 7;
/** Speed factor while the owner rides. */
const RUN = 1.9;
const IN_REACH = 0.5;
const SHOWN_MS = 700;

export function livePets(game: Game, ms: number): void {
  for (const player of game.players.values()) {
    const { self, taxi } = player;
    const called = self.dead || taxi ? [] : selectedPets(self, game.time);
    if (!called.length && !player.companions?.length) continue;
    const heel = (place: number): number => AT_HEEL + place * APART;
    player.companions = called.map((id, i) => sideOf(game, player, id, heel(i)));
    player.companions.forEach((companion, i) => live(game, player, companion, heel(i), ms));
  }
}

/** The pet's record; one that was just called or has been left behind appears beside its owner. */
function sideOf(game: Game, player: Player, type: string, heel: number): Companion {
  const { self, companions = [] } = player;
  const { mapId, channel, facing } = self;
  const known = companions.find(({ body }) => body.type === type);
  if (known && sameMap(known.body, self) && distance(known.body, self) <= LOST) return known;
  // Beside them as the player sees it, at their back if they look aside: whoever stands behind a body is hidden by it.
  const right = (Math.cos(facing) < Math.sin(facing) ? 1 : -1) * heel * Math.SQRT1_2;
  const { x, y } = nearestOpen({ mapId, x: self.x + right, y: self.y - right }) ?? self;
  const { name } = PET_CATALOG[type]!;
  const id = known?.body.id ?? `pet-${newId(game)}`;
  const body = { id, owner: player.id, type, name, mapId, channel, x, y, facing, walking: false };
  return { body, readyAt: known?.readyAt ?? game.time + PET_CATALOG[type]!.cooldown };
}

function live(game: Game, player: Player, companion: Companion, heel: number, ms: number): void {
  const { body } = companion;
  const pet = PET_CATALOG[body.type]!;
  const from = { x: body.x, y: body.y };
  const goal = player.self.opening ? undefined : work(game, player, companion, pet);
  const [to, near] = goal ? [goal, IN_REACH] : [player.self, heel];
  const away = distance(body, to) - near;
  if (away > 0) {
    const pace = pet.speed * (distance(body, player.self) > 3 ? RUN : 1);
    follow(body, [to], Math.min(away, (pace * ms) / 1000));
  }
  turn(body, from);
  if (!body.walking && goal) body.facing = headingTo(body, goal);
}

/** Uses the pet's skill if it can from here; otherwise returns where it must go first. */
function work(game: Game, player: Player, companion: Companion, pet: PetDefinition): Point | undefined {
  if (pet.damage) return fight(game, player, companion, pet);
  if (pet.collectMs) return gather(game, player, companion, pet);
  if (companion.readyAt > game.time) return undefined;
  const owner = ownerOf(player);
  const { type } = companion.body;
  if (!activePetBuff(owner, type)) return undefined;
  const level = petLevel(owner, type);
  const { self } = player;
  if (pet.heal && self.hp < self.maxHp) {
    heal(player, self.maxHp * petValue(pet.heal, level));
    act(game, companion, 'heal', pet.cooldown);
  } else if (pet.infectionReduction && self.infection > 0) {
    self.infection = Math.max(0, self.infection - pet.infectionReduction);
    act(game, companion, 'heal', whiteMedicCooldown(level));
  }
  return undefined;
}

function act({ time }: Game, companion: Companion, type: string, restMs: number): void {
  companion.body.action = { type, at: time, until: time + SHOWN_MS };
  companion.readyAt = time + restMs;
}

/** Attacks only enemies that its owner has hurt. */
function fight(game: Game, player: Player, companion: Companion, pet: PetDefinition): Point | undefined {
  const { self } = player;
  if (isSafePosition(self)) return undefined;
  const place = placeOf(game, self);
  const enemy = enemyHere(place, self.target);
  if (!enemy?.wounds.has(player.id) || distance(enemy.body, self) > LOST) return undefined;
  const { body } = companion;
  if (distance(body, enemy.body) > (pet.range ?? IN_REACH)) return enemy.body;
  if (companion.readyAt <= game.time) {
    act(game, companion, 'attack', pet.cooldown);
    const damage = Math.round(petValue(pet.damage, petLevel(ownerOf(player), body.type)));
    wound(game, place, enemy, damage, player, { source: 'pet', actor: body.id });
  }
  body.facing = headingTo(body, enemy.body);
  return undefined;
}

function gather(game: Game, player: Player, companion: Companion, pet: PetDefinition): Point | undefined {
  if (companion.readyAt > game.time) return undefined;
  const find = findLoot(game, player, companion);
  if (!find) return undefined;
  if (distance(companion.body, find.pile) > IN_REACH + 0.1) return find.pile;
  if (pickUp(game, player, find)) act(game, companion, 'collect', pet.collectMs![0]);
  return undefined;
}

import { randomUUID } from 'node:crypto';
import { PROGRESSION_VERSION } from '../../../shared/body/town.ts';
import { WAREHOUSE } from '../../../shared/economy/warehouse.ts';
import { ECONOMY, type Look } from '../../../shared/items/customization.ts';
import { RULES } from '../../../shared/items/rules.ts';
import { SAFE_SPAWN } from '../../../shared/world/world.ts';
import { carry, showClothes } from '../goods/bag.ts';
import { refigure } from '../figures.ts';
import type { Game, Player } from '../game.ts';
import { keep } from '../goods/storage.ts';
import { awaitPage } from '../moving/arrival.ts';

const FIRST_BAG = ['food', 'bandage'];

/** A new character, with some food, and a bandage that one press uses. */
export function newcomer(accountId: string, name: string, look: Look, now: number): Player {
  const id = randomUUID();
  const { mapId, x, y } = SAFE_SPAWN;
  return {
    id,
    accountId,
    warehouse: { items: [], coins: 0, diamonds: 0, capacity: WAREHOUSE.initialWeight, revision: 0, history: [] },
    cityWarehouses: {},
    walkedAt: now,
    interactions: 0,
    channelChangedAt: 0,
    heldHealth: 0,
    protectedUntil: 0,
    exertedAt: 0,
    shots: 0,
    auto: {
      enabled: false,
      status: 'off',
      medicine: false,
      hp: 50,
      serum: false,
      infection: 50,
      energy: false,
      fatigue: 50,
      targets: {},
    },
    patience: {},
    answers: [],
    self: {
      id,
      name,
      mapId,
      x,
      y,
      channel: 1,
      facing: Math.PI / 4,
      walking: false,
      online: true,
      appearance: { ...look },
      appearanceCredits: 1,
      movement: { session: null, seq: 0, keys: null, speed: RULES.speed },
      path: [],
      lastWarp: 0,
      spawn: { mapId, x, y },
      introPending: true,
      hp: 100,
      maxHp: 100,
      level: 1,
      skills: {},
      progressionVersion: PROGRESSION_VERSION,
      quest: {},
      hunger: 100,
      fatigue: 0,
      infection: 0,
      buffs: [],
      inventory: FIRST_BAG.map((type) => ({ id: randomUUID(), type })),
      quickMedicineTypes: { medicine: 'bandage' },
      equipment: {},
      wardrobe: [],
      avatar: {},
      capacity: ECONOMY.baseCapacity,
      maxWeight: ECONOMY.baseWeight,
      damage: 0,
      defense: 0,
      attackCooldown: RULES.attackCooldown,
      attackRange: RULES.attackRange,
      speedMultiplier: 1,
      coins: ECONOMY.initialCoins,
      diamonds: 0,
      messages: [],
    },
  };
}

/** Brings a player into the city, new or returning. */
export function enter(game: Game, player: Player): void {
  const { self, warehouse, cityWarehouses } = player;
  carry(self, self.inventory);
  for (const stored of [warehouse, ...Object.values(cityWarehouses)]) keep(stored, stored.items);
  showClothes(self);
  refigure(player, game.clock());
  player.immortal = false;
  player.walkedAt = player.actedAt = game.clock();
  awaitPage(player, game.clock());
  game.players.set(player.id, player);
}

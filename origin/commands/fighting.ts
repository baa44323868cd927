import { sprintAllowed } from '../../shared/body/sprint-rules.ts';
import { BOSSES } from '../../shared/enemies/bosses.ts';
import { ZOMBIES } from '../../shared/enemies/zombies.ts';
import { own } from '../../shared/kit/own.ts';
import { MAPS } from '../../shared/world/world.ts';
import { attack } from '../simulation/fighting/attack.ts';
import { refuse, type AutoSettings, type Handlers } from '../simulation/game.ts';

export const fighting = {
  attack,

  autoConsumableSettings: (_game, { self, auto }, { settings }) => {
    const sent = settings as Record<string, unknown> | null | undefined;
    if (typeof sent !== 'object' || !sent) return refuse('การตั้งค่าไม่ถูกต้อง');
    for (const use of ['medicine', 'serum', 'energy'] as const) auto[use] = sent[use] === true;
    for (const limit of ['hp', 'infection', 'fatigue'] as const) auto[limit] = percentOr50(sent[limit]);
    const { mapId, keys } = (sent.targets ?? {}) as { mapId?: unknown; keys?: unknown };
    if (own(MAPS, mapId) || mapId === self.mapId)
      auto.targets = { ...lasting(auto.targets), [mapId as string]: readKeys(keys) };
  },

  sprint: (_game, { self }, { enabled }) => {
    if (enabled === true && !sprintAllowed(self)) return refuse('ตอนนี้วิ่งไม่ได้');
    self.sprinting = enabled === true;
  },
} satisfies Partial<Handlers>;

const percentOr50 = (value: unknown): number =>
  Number.isInteger(value) && (value as number) >= 1 && (value as number) <= 99 ? (value as number) : 50;

/** Drops choices made in earlier dungeon runs: their rooms no longer exist. */
const lasting = (targets: AutoSettings['targets']): AutoSettings['targets'] =>
  Object.fromEntries(Object.entries(targets).filter(([mapId]) => own(MAPS, mapId)));

/** Players who have turned are of the kind "boss". */
const isKind = (key: unknown): key is string => key === 'boss' || !!own(ZOMBIES, key) || !!own(BOSSES, key);

const readKeys = (keys: unknown): AutoSettings['targets'][string] =>
  Array.isArray(keys) ? [...new Set(keys)].filter(isKind) : null;

import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { RECIPES } from '../../../../shared/items/customization.ts';
import type { CommandResult, Fields } from '../../../../shared/types/commands.ts';
import type { SelfState } from '../../../../shared/types/self.ts';
import { type AutoCraft, createAutoCraft } from './auto-craft.ts';
import type { Game } from '../../../core/game.ts';
import { CONNECTION_LOST } from '../../../core/toast.ts';

const RECIPE = 'scavengerGloves';
const WORK_MS = 500;

let game: Game;
let crafting: AutoCraft;
let crafted: string[];
let told: string[];
let answer: CommandResult;

/** A counter whose worker takes half a second a piece, and a bag with material for so many. */
function atCounter(pieces: number): void {
  const inventory = Object.entries(RECIPES[RECIPE]!.materials).flatMap(([type, count]) =>
    Array.from({ length: count * pieces }, (_, i) => ({ id: `${type}-${i}`, type })),
  );
  const self = {
    mapId: 'workshop-inside',
    interaction: { id: 'workshop', kind: 'service', revision: 1 },
    inventory,
    equipment: {},
    coins: 100_000,
    skills: { combat: 25_000_000 },
    capacity: 500,
    maxWeight: 9_000_000,
  } as unknown as SelfState;
  const state = {
    self,
    get time() {
      return Date.now();
    },
  };
  game = { state, connected: true, panel: 'service' } as unknown as Game;
  game.toast = (message) => void told.push(message);
  game.send = async (_type, data) => {
    crafted.push(String((data as Fields<'service'>).recipe));
    if (!answer.ok) return answer;
    for (const [type, count] of Object.entries(RECIPES[RECIPE]!.materials))
      for (let i = 0; i < count; i++)
        self.inventory.splice(
          self.inventory.findIndex((unit) => unit.type === type),
          1,
        );
    self.craftReadyAt = Date.now() + WORK_MS;
    return answer;
  };
  crafting = createAutoCraft(game);
}

beforeEach(() => {
  vi.useFakeTimers({ now: 0 });
  vi.stubGlobal('document', { querySelector: () => null });
  crafted = [];
  told = [];
  answer = { ok: true };
});
afterEach(() => {
  crafting.stop();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it('crafts as long as there is material, each piece when the worker is free', async () => {
  atCounter(3);
  crafting.toggle(RECIPE);
  await vi.advanceTimersByTimeAsync(WORK_MS);
  crafting.resume();
  expect(crafted).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(10 * WORK_MS);
  expect(crafted).toHaveLength(3);
  expect(told).toEqual([expect.stringMatching(/^คราฟต่อเนื่องหยุด: วัสดุ.*ไม่ครบ/)]);
});

it.each<[string, () => void, string[]]>([
  ['the player, who presses again', () => crafting.toggle(RECIPE), ['หยุดคราฟต่อเนื่องแล้ว']],
  ['a lost connection', () => (game.connected = false), []],
  ['leaving the counter', () => (game.state!.self.interaction = null), []],
  ['a refusal', () => (answer = { ok: false, error: 'ช่างไม่อยู่' }), ['คราฟต่อเนื่องหยุด: ช่างไม่อยู่']],
  [
    'silence',
    () => (answer = { ok: false, error: CONNECTION_LOST, unanswered: true }),
    ['คราฟต่อเนื่องหยุด: การเชื่อมต่อขัดข้อง'],
  ],
])('is ended by %s', async (_what, end, words) => {
  atCounter(9);
  crafting.toggle(RECIPE);
  await vi.advanceTimersByTimeAsync(0);
  end();
  await vi.advanceTimersByTimeAsync(2 * WORK_MS);
  const { length } = crafted;
  answer = { ok: true };
  crafting.resume();
  await vi.advanceTimersByTimeAsync(2 * WORK_MS);
  expect(crafted).toHaveLength(length);
  expect(told).toEqual(words);
});

import { expect, test } from 'vitest';
import type { CharacterView } from '../../renderer/surface.ts';
import { AURAS_AROUND } from './auras.ts';
import { horsePillAuraFrame } from './horse-pill-aura.ts';
import { drawMapBossAura, hasMapBossAura } from './map-boss-aura.ts';

/** Takes every call and counts the shapes that were painted, by what they were painted with. */
function easel(): { ctx: CanvasRenderingContext2D; colours: Set<string>; filled: () => number } {
  const colours = new Set<string>();
  const gradient = { addColorStop: (_at: number, colour: string) => colours.add(colour.slice(0, 7)) };
  let filled = 0;
  const ctx = new Proxy({} as Record<string, unknown>, {
    get: (own, name) => {
      if (name === 'fill') return () => void filled++;
      if (String(name).endsWith('Gradient')) return () => gradient;
      return own[name as string] ?? (() => undefined);
    },
  }) as unknown as CanvasRenderingContext2D;
  return { ctx, colours, filled: () => filled };
}

const glow = (wearer: Partial<CharacterView>, reduced = false) => {
  const { ctx, colours, filled } = easel();
  AURAS_AROUND.aura!({ ctx, zoom: 1, reduced }, wearer as CharacterView, { x: 0, y: 0 }, 1000);
  return { colours: [...colours], filled: filled() };
};

test('one aura at a time: the creator’s before the supporter’s before the chosen one', () => {
  expect([{}, { aura: 'none' }, { aura: 'constructor' }].map((wearer) => glow(wearer).filled)).toEqual([0, 0, 0]);
  expect(glow({ aura: 'amber' }).colours).toEqual(['#ffd681', '#ad7138']);
  expect(glow({ aura: 'amber', supporterAura: true }).colours).toEqual(['#66e5ac', '#378bd3']);
  expect(glow({ aura: 'amber', supporterAura: true, creatorAura: true }).colours).toContain('#52bfc4');
  expect(glow({ aura: 'amber' }).filled - glow({ aura: 'amber' }, true).filled).toBe(16 - 7);
});

test('the smoke of a boss is drawn behind or before the body, never twice, and ends with the boss', () => {
  const boss = { bossId: 'b', hp: 5 };
  const puffs = (front: boolean, reduced: boolean): number => {
    const { ctx, filled } = easel();
    drawMapBossAura(ctx, boss, { x: 0, y: 0, height: 90, time: 4321, front, reduced });
    return filled();
  };
  expect([puffs(false, false) + puffs(true, false), puffs(false, true) + puffs(true, true)]).toEqual([16, 6]);
  const others = [{ ...boss, hp: 0 }, { ...boss, dead: true }, { ...boss, dungeonBoss: true }, { hp: 5 }];
  expect(others.map((other) => hasMapBossAura(other as never))).toEqual([false, false, false, false]);
  expect([0, 159, 160, 959, 960].map((time) => horsePillAuraFrame(time))).toEqual([0, 0, 1, 5, 0]);
});

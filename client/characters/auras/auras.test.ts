/*
 * Checks on a fake canvas which aura a character gets and how much is drawn for it. An easel notes
 * gradient colours, counts fills and pictures, and records costly shadow use; `glow` runs the
 * painter's `aura` part on one, and `puffs` does the same for boss smoke. The stubs for `document`
 * and `Image` are set before the tests run, because pictures are loaded and painted on demand.
 */
import { expect, test, vi } from 'vitest';
import type { CharacterView } from '../../renderer/surface.ts';
import { AURAS_AROUND, preloadAura } from './auras.ts';
import { horsePillAuraFrame } from './horse-pill-aura.ts';
import { drawMapBossAura, hasMapBossAura } from './map-boss-aura.ts';

vi.stubGlobal('document', { createElement: () => ({ getContext: () => easel().ctx }) });
vi.stubGlobal(
  'Image',
  class {
    width = 32;
    set src(_: string) {
      // The callback waits for a microtask, so a loader may set `onload` after `src` and still be
      // called.
      queueMicrotask(() => this.onload());
    }
    onload(): void {}
  },
);

interface Easel {
  ctx: CanvasRenderingContext2D;
  colours: Set<string>;
  filled: () => number;
  /** Drawing calls whose shadows make the browser blur far more than the shape. */
  dear: Set<string>;
}

/** A canvas that counts painted shapes and notes their colours. */
function easel(): Easel {
  const colours = new Set<string>();
  const dear = new Set<string>();
  // The alpha digits are cut off: '#52bfc400' is noted as '#52bfc4'.
  const gradient = { addColorStop: (_at: number, colour: string) => colours.add(colour.slice(0, 7)) };
  let filled = 0;
  const ctx = new Proxy({} as Record<string, unknown>, {
    get: (own, name) => {
      // There is no set trap, so assigned properties land on `own`, and `restore` does not undo
      // them here.
      const blends = (own.globalCompositeOperation ?? 'source-over') !== 'source-over';
      if (own.shadowBlur && (name === 'drawImage' || (blends && /^(fill|stroke)$/.test(String(name)))))
        dear.add(String(name));
      if (name === 'fill' || name === 'drawImage') return () => void filled++;
      if (String(name).endsWith('Gradient')) return () => gradient;
      return own[name as string] ?? (() => undefined);
    },
  }) as unknown as CanvasRenderingContext2D;
  // A function, since a plain number would stay at the 0 of this moment.
  return { ctx, colours, filled: () => filled, dear };
}

const glow = (wearer: Partial<CharacterView>, reduced = false) => {
  const { ctx, colours, filled, dear } = easel();
  AURAS_AROUND.aura!({ ctx, zoom: 1, reduced }, wearer as CharacterView, { x: 0, y: 0 }, 1000);
  return { colours: [...colours], filled: filled(), dear };
};

test('one aura at a time: the creator’s before the supporter’s before the chosen one', () => {
  // Plain objects inherit a property called 'constructor', so this id must not pass for a known
  // aura.
  expect([{}, { aura: 'none' }, { aura: 'constructor' }].map((wearer) => glow(wearer).filled)).toEqual([0, 0, 0]);
  expect(glow({ aura: 'amber' }).colours).toEqual(['#ffd681', '#ad7138']);
  expect(glow({ aura: 'amber', supporterAura: true }).colours).toEqual(['#66e5ac', '#378bd3']);
  expect(glow({ aura: 'amber', supporterAura: true, creatorAura: true }).colours).toContain('#52bfc4');
  expect(glow({ aura: 'amber' }).filled - glow({ aura: 'amber' }, true).filled).toBe(16 - 7);
});

test('no aura lets the browser blur a picture, or blend a shadow, in every frame', async () => {
  for (const wearer of [{ aura: 'amber' }, { aura: 'violet' }, { supporterAura: true }, { creatorAura: true }]) {
    await preloadAura(wearer);
    // The first frame may paint pictures that are kept afterwards; the second one is judged.
    glow(wearer);
    expect([...glow(wearer).dear], JSON.stringify(wearer)).toEqual([]);
  }
});

test('the smoke of a boss is drawn behind or before the body, never twice, and ends with the boss', () => {
  const boss = { bossId: 'b', hp: 5 };
  const puffs = (front: boolean, reduced: boolean): number => {
    const { ctx, filled } = easel();
    drawMapBossAura(ctx, boss, { x: 0, y: 0, height: 90, time: 4321, front, reduced });
    return filled();
  };
  // Both halves must add up to the 16 puffs of full motion, or the 6 of reduced motion.
  expect([puffs(false, false) + puffs(true, false), puffs(false, true) + puffs(true, true)]).toEqual([16, 6]);
  const others = [{ ...boss, hp: 0 }, { ...boss, dead: true }, { ...boss, dungeonBoss: true }, { hp: 5 }];
  expect(others.map((other) => hasMapBossAura(other as never))).toEqual([false, false, false, false]);
  // 959 / 160 = 5.99 is still the last frame, and 960 starts over.
  expect([0, 159, 160, 959, 960].map((time) => horsePillAuraFrame(time))).toEqual([0, 0, 1, 5, 0]);
});

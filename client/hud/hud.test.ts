import { describe, expect, it } from 'vitest';
import { DEFAULT_SHORTCUTS, normalizeShortcuts, SHORTCUT_KEYS } from './game-shortcuts.ts';
import { wheelZoomFactor } from './pinch-zoom.ts';
import { stickDirection } from './touch-controls.ts';

describe('shortcuts', () => {
  it('keep what the player chose, and give every action a key of its own', () => {
    const old = { ...DEFAULT_SHORTCUTS, bag: 'KeyH' } as Record<string, string>;
    delete old.serum;
    const bindings = normalizeShortcuts(old);
    expect(bindings.bag).toBe('KeyH');
    expect(bindings.serum).not.toBe('KeyH');
    for (const value of [old, { up: 'KeyS' }, { attack: 'Enter', left: 'KeyW' }, 'nonsense', null]) {
      const codes = Object.values(normalizeShortcuts(value));
      expect(new Set(codes).size).toBe(21);
      expect(codes.every((code) => SHORTCUT_KEYS.includes(code))).toBe(true);
    }
  });
});

it.each([
  [11, 0, 0, 0],
  [12, 0, 1, 0],
  [30, 30, 1, 1],
  [-30, 0, -1, 0],
  [0, -20, 0, -1],
])('a finger at %i, %i walks %i, %i', (x, y, right, down) => {
  expect(stickDirection(x, y)).toEqual({ x: right, y: down });
});

it('a wheel zooms alike whatever it counts in', () => {
  expect(wheelZoomFactor({ deltaY: 100, deltaMode: 0 })).toBeCloseTo(0.8607, 4);
  expect(wheelZoomFactor({ deltaY: 10, deltaMode: 1 })).toBeCloseTo(0.7866, 4);
  expect(wheelZoomFactor({ deltaY: 1, deltaMode: 2 })).toBeCloseTo(0.4724, 4);
});

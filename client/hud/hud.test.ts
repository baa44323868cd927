import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { addBeneficialBuff, freeMealBuff } from '../../shared/body/food-menu.ts';
import type { Buff } from '../../shared/types/self.ts';
import { FORTUNE_CARDS, type FortuneReading } from '../../shared/town/fortune.ts';
import { normalizeAutoSettings } from './actions/auto-settings.ts';
import { bossTimeLabel } from './notices/boss-countdown.ts';
import { pagesOf } from './menu/desktop-menu.ts';
import { activeEffects } from './notices/effect-rail.ts';
import { DEFAULT_SHORTCUTS, normalizeShortcuts, SHORTCUT_KEYS } from '../core/game-shortcuts.ts';
import { paintedRows } from './player-card/hud-portrait.ts';
import { PickupFeedback } from './actions/pickup-feedback.ts';
import { wheelZoomFactor } from '../core/pinch-zoom.ts';
import { availableQuick, quickMedicineType, setQuickMedicineType } from './actions/quick-medicine.ts';
import { stickDirection } from '../core/touch-controls.ts';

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

describe('effects', () => {
  const now = 1_000_000;
  const player = { mapId: 'street', starving: true, fatigue: 100 };
  const buff = (more: object): Buff => ({ until: now + 60_000, stat: 'attack', amount: 0.1, ...more });
  const boss = { source: 'expansionBossSpecial', kind: 'slow', name: 'โคลน', amount: 0.25, mapId: 'street' };

  it.each([
    [{ stat: 'regen', amount: 0.5 }, 'buff', 'ฟื้น HP +30 HP/นาที'],
    [{ amount: -0.1 }, 'debuff', 'โจมตี −10%'],
    [{ stat: 'constructor' }, 'buff', 'ผลบัฟ +10%'],
    [{ stat: 'fatigue', source: 'energy', amount: 0.25 }, 'buff', 'เหนื่อยจากเดินช้าลง 25%'],
    [{ stat: 'masteryXp', onlineRemainingMs: 5 }, 'buff', 'EXP ความชำนาญ +10% · นับเวลาเฉพาะตอนอยู่ในเกม'],
    [boss, 'debuff', 'ความเร็วเดิน −25%'],
  ])('%o is a %s: %s', (more, kind, detail) => {
    expect(activeEffects({ mapId: 'street', buffs: [buff(more)] }, now)).toMatchObject([{ kind, detail }]);
  });

  it('a meal tells that its time stands still while one is away', () => {
    const eater = { mapId: 'street', buffs: [] };
    addBeneficialBuff(eater, freeMealBuff(now), now);
    expect(activeEffects(eater, now)[0]!.detail).toContain('นับเวลาเฉพาะตอนอยู่ในเกม');
  });

  it('help comes first, then warnings, then what hurts; what is over or elsewhere is left out', () => {
    const buffs = [
      buff({ amount: -0.2 }),
      buff({ name: 'อิ่มพร้อมลุย' }),
      buff({ until: now }),
      buff({ ...boss, mapId: 'port' }),
    ];
    const warning = FORTUNE_CARDS.find(({ type }) => type === 'warning')!.id;
    const fortune = {
      activeCard: warning,
      reading: { until: now + 1 } as FortuneReading,
      available: false,
      nextResetAt: 0,
    };
    const effects = activeEffects({ ...player, buffs, fortune }, now, { name: 'เหนื่อย', effect: 'ช้า' });
    expect(effects.map(({ kind }) => kind)).toEqual(['buff', 'warning', 'debuff', 'debuff', 'debuff']);
    expect(effects.slice(2).map(({ key }) => key.split('-')[0])).toEqual(['starving', 'fatigue', 'buff']);
  });
});

it.each([
  [{ alive: true }, 'เกิดแล้ว'],
  [{ alive: false }, 'รอข้อมูล'],
  [{ alive: false, respawnAt: 65_000 }, '1:05 นาที'],
  [{ alive: false, respawnAt: 64_001 }, '1:05 นาที'],
  [{ alive: false, respawnAt: -1 }, 'กำลังเกิด'],
])('a boss %o reads %s', (boss, text) => expect(bossTimeLabel(boss, 0)).toBe(text));

it('a menu is turned in pages that fit, and a tab wider than its page stands alone', () => {
  expect(pagesOf([50, 50, 50], 2, 154)).toEqual([0, 0, 0]);
  expect(pagesOf([50, 50, 50, 200, 10], 2, 110)).toEqual([0, 0, 1, 2, 3]);
});

it('stored Auto settings become a whole record, whatever was stored', () => {
  const usual = { medicine: false, hp: 50, serum: false, infection: 50, energy: false, fatigue: 50 };
  for (const value of [undefined, null, 'x', { hp: 0, infection: 100, fatigue: 50.5, medicine: 'true', more: 1 }])
    expect(normalizeAutoSettings(value)).toEqual(usual);
  expect(normalizeAutoSettings({ serum: true, infection: 99 })).toEqual({ ...usual, serum: true, infection: 99 });
});

describe('quick use', () => {
  const stored = new Map<string, string>();
  const player = (more: object = {}): any => ({ id: 'p', inventory: [], ...more });
  beforeEach(() => {
    stored.clear();
    vi.stubGlobal('localStorage', {
      getItem: (key: string) => stored.get(key) ?? null,
      setItem: (key: string, value: string) => stored.set(key, value),
    });
  });
  afterEach(() => vi.unstubAllGlobals());

  it('stands for what the server knows, else for what this device remembers, and only for its own kind', () => {
    stored.set('vesperun:ui:quick-medicine:p', '"serum2"');
    expect(quickMedicineType('p')).toBeUndefined();
    expect(quickMedicineType('p', 'serum')).toBe('serum2');
    setQuickMedicineType('p', 'energyLarge');
    setQuickMedicineType('p', 'food');
    const wrong = player({ quickMedicineTypes: { energy: 'bandage', medicine: 'medkit' } });
    expect(quickMedicineType(wrong, 'energy')).toBe('energyLarge');
    expect(quickMedicineType(wrong)).toBe('medkit');
    expect(stored.size).toBe(2);
  });

  it('takes the first that is really there, and once the chosen ones are used up the next of their kind', () => {
    const inventory = [
      { id: 'a', type: 'food' },
      { id: 'b', type: 'bandage', quantity: 0 },
      { id: 'c', type: 'bandage' },
    ];
    expect(availableQuick(player({ inventory, quickMedicineTypes: { medicine: 'bandage' } }), 'medicine')?.id).toBe(
      'c',
    );
    expect(availableQuick(player({ inventory }), 'medicine')).toBeUndefined();
    const pendingConsumable = { itemId: 'c', until: 0 };
    const takes = (...more: typeof inventory) =>
      player({ inventory: [...inventory, ...more], pendingConsumable, quickMedicineTypes: { medicine: 'bandage' } });
    const named = [takes(), takes({ id: 'd', type: 'medkit' })].map((one) => availableQuick(one, 'medicine')?.id);
    expect(named).toEqual(['c', 'd']);

    const others = ['serum1', 'enduranceLarge', 'medkit'].map((type) => ({ id: type, type }));
    const quickMedicineTypes = { medicine: 'bandage', serum: 'serum2', energy: 'energyLarge' };
    const later = player({ inventory: others, quickMedicineTypes });
    const next = (['medicine', 'serum', 'energy'] as const).map((slot) => availableQuick(later, slot)?.id);
    expect(next).toEqual(['medkit', 'serum1', undefined]);
  });
});

it('picked-up things rise one after the other; old news and those of another map are silent', () => {
  const feedback = new PickupFeedback();
  const state = (mapId: string, ...messages: object[]): any => ({ time: 20_000, self: { id: 'p', mapId, messages } });
  const found = { id: 'new', at: 19_000, pickups: ['ผ้า', 'เชือก', 'เศษเหล็ก'] };
  feedback.update(state('street', { id: 'before', at: 19_000, pickups: ['มีด'] }), 0);
  expect(feedback.queue).toEqual([]);
  feedback.update(state('street', found, { id: 'old', at: 1_000, pickups: ['ยา'] }), 100);
  feedback.update(state('street', found), 110);
  expect(feedback.queue.map(({ start }) => start)).toEqual([100, 340, 580]);
  feedback.update(state('port', found), 120);
  expect(feedback.queue).toEqual([]);
});

it('finds the rows of a picture that hold anything', () => {
  const pixels = new Uint8ClampedArray(4 * 2 * 5);
  expect(paintedRows(pixels, 2)).toBeUndefined();
  pixels[(1 * 2 + 1) * 4 + 3] = pixels[(3 * 2 + 0) * 4 + 3] = 1;
  expect(paintedRows(pixels, 2)).toEqual({ top: 1, bottom: 4 });
});

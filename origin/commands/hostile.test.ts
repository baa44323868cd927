import { expect, test } from 'vitest';
import { COMMANDS, type CommandType, type FieldKind, type FieldKinds } from '../../shared/types/commands.ts';
import { Views } from '../simulation/view.ts';
import { dice, startTrial } from '../trial.ts';

const COMMAND_TYPES = Object.keys(COMMANDS) as CommandType[];

const NAMES = ['z1', 'shop', 'doctor', 'warehouse', 'buy', 'craft', 'scrap', 'full', '', '__proto__', 'constructor'];

/** Values that pass the check of types: handlers must cope with all of them. */
const SOUND: { readonly [Kind in keyof FieldKinds]: readonly unknown[] } = {
  text: [...NAMES, 'x'.repeat(5000)],
  choice: [...NAMES, null],
  number: [1, 20, 0, -1, 0.5, -1e308, 1e308],
  flag: [true, false],
  texts: [[], NAMES, ['z1', 'z1']],
  selection: [[], NAMES, null],
  record: [{}, { x: NaN, y: {}, id: '__proto__' }, { mapId: 'constructor', keys: [null] }],
};

/** Finds a number that would break the page or the next tick. */
const spoilt = (value: unknown, path = 'state'): string | undefined => {
  if (typeof value === 'number') return Number.isFinite(value) ? undefined : path;
  if (!value || typeof value !== 'object') return undefined;
  for (const [key, part] of Object.entries(value)) {
    const found = spoilt(part, `${path}.${key}`);
    if (found) return found;
  }
  return undefined;
};

test('whatever a page sends as fields, a command answers and the city goes on', () => {
  const luck = dice(5);
  const { game, player, ask, pass } = startTrial(dice(6));
  const views = new Views(game);
  const pick = <T>(list: readonly T[]): T => list[Math.floor(luck() * list.length)]!;
  const garbage = [null, NaN, Infinity, [null, [], 'toString'], { x: NaN }, 'z1', -1];
  const valueOf = (kind: FieldKind): unknown => {
    if (luck() < 0.03) return pick(garbage);
    if (typeof kind !== 'string') return pick(kind);
    return kind === 'text' && luck() < 0.2 ? player.self.inventory[0]?.id : pick(SOUND[kind]);
  };

  for (let i = 0; i < 10_000; i += 1) {
    const type = pick(COMMAND_TYPES);
    const known = Object.entries(COMMANDS[type]).filter(() => luck() < 0.9);
    const fields = Object.fromEntries(known.map(([name, kind]) => [name, valueOf(kind)]));
    const { error } = ask(type, fields);
    expect(error, `${type} ${JSON.stringify(fields)}`).not.toBe('ทำรายการไม่สำเร็จ กรุณาลองอีกครั้ง');
    if (i % 20) continue;
    pass(100);
    views.refresh();
    expect(spoilt(views.of(player)), `${type} ${JSON.stringify(fields)}`).toBeUndefined();
  }
}, 60_000);

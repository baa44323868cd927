import { expect, test } from 'vitest';
import { Views } from '../simulation/view.ts';
import { dice, startTrial } from '../trial.ts';
import { COMMAND_TYPES } from './index.ts';

const FIELDS = [
  ...['x', 'y', 'target', 'itemId', 'itemIds', 'action', 'amount', 'revision', 'currency', 'to', 'kind', 'mode', 'all'],
  ...[
    'enabled',
    'channel',
    'name',
    'appearance',
    'color',
    'avatar',
    'role',
    'level',
    'item',
    'quantity',
    'recipe',
    'menu',
  ],
  ...['minutes', 'floor', 'day', 'month', 'index', 'titleId', 'questId', 'topic', 'items', 'spawns', 'inputSeq'],
];
const PLAIN = ['z1', 'shop', 'doctor', 'warehouse', 'buy', 'craft', 'scrap', 'full', 1, -1, 0.5, 20, true];

/** A number that the page could not draw or the next tick could not reckon with. */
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
  const garbage = (): unknown =>
    pick([
      undefined,
      null,
      '',
      '__proto__',
      'constructor',
      'x'.repeat(5000),
      NaN,
      Infinity,
      -1e308,
      [],
      {},
      [null, [], 'toString'],
      { x: NaN, y: {}, id: '__proto__' },
    ]);

  for (let i = 0; i < 10_000; i += 1) {
    const type = pick(COMMAND_TYPES);
    const fields = Object.fromEntries(
      FIELDS.map((name) => [
        name,
        luck() < 0.6 ? pick([...PLAIN, player.self.inventory[0]?.id, player.self.x]) : garbage(),
      ]),
    );
    const { error } = ask(type, fields);
    expect(error, `${type} ${JSON.stringify(fields)}`).not.toBe('ทำรายการไม่สำเร็จ กรุณาลองอีกครั้ง');
    if (i % 20) continue;
    pass(100);
    views.refresh();
    expect(spoilt(views.of(player)), `${type} ${JSON.stringify(fields)}`).toBeUndefined();
  }
}, 60_000);

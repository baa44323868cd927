/*
 * Runs the real queue from `warehouseQueue` against a fake game whose `send` records the request
 * and stays open until the test settles it. `store` puts the effect of the last request into the
 * state and `answer` resolves it, so each test decides whether the change or the reply comes
 * first.
 */
import { expect, it } from 'vitest';
import type { CommandResult, Fields } from '../../../shared/types/commands.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import type { Game } from '../../core/game.ts';
import { rowsOf } from './warehouse/warehouse-goods.ts';
import { warehouseQueue } from './warehouse/warehouse-queue.ts';

/** A warehouse that answers when it is told to, and then holds what it was asked to keep. */
function visit(...bag: string[]) {
  const asked: Fields<'warehouse'>[] = [];
  let reply: (answer: CommandResult) => void;
  // The type is the id without its last character, so 'bandage1' and 'bandage2' are both 'bandage'
  // and share a row.
  const stateWith = (types: string[], revision: number): StateSnapshot =>
    ({
      self: { id: 'nara', inventory: types.map((id) => ({ id, type: id.slice(0, -1) })), equipment: {} },
      warehouse: { available: true, items: [], coins: 0, capacity: 10_000, revision },
    }) as unknown as StateSnapshot;
  const game = {
    state: stateWith(bag, 1),
    send: (_: string, fields: Fields<'warehouse'>) =>
      new Promise<CommandResult>((resolve) => {
        asked.push(fields);
        reply = resolve;
      }),
  };
  const queue = warehouseQueue(game as Pick<Game, 'state' | 'send'>, () => {});
  const { self, warehouse } = game.state;
  // The rows are taken once, so their member ids still name items that have left the bag by then.
  const [first, second] = rowsOf('bag', self, warehouse!);
  return {
    queue,
    first: first!,
    second: second!,
    asked: () => asked.map(({ itemIds }) => itemIds),
    store() {
      const { revision, itemIds } = asked.at(-1)!;
      const left = game.state.self.inventory.map(({ id }) => id).filter((id) => !(itemIds as string[]).includes(id));
      // A new state object brings a new `warehouse` object, and that identity is what the waiting
      // queue compares.
      game.state = stateWith(left, Number(revision) + 1);
    },
    async answer(result: Partial<CommandResult>) {
      reply({ ok: true, ...result });
      // The timer lets the queue's promise continuations run before the test looks at the result.
      await new Promise((later) => setTimeout(later));
    },
  };
}

it('what is asked for piece by piece during a request follows it at once, and ends with its row', async () => {
  const { queue, first, second, asked, store, answer } = visit('bandage1', 'bandage2', 'rope1', 'rope2');
  // The first press sends bandage1 and the other three wait. After `store` they find bandage2,
  // rope1 and nothing, as the bandage row is empty by then.
  for (const row of [first, first, second, first]) queue.askForOne('bag', row);
  queue.ask('depositAll');
  expect(asked()).toEqual([['bandage1']]);
  store();
  await answer({ state: {} as StateSnapshot });
  expect(asked()).toEqual([['bandage1'], ['bandage2', 'rope1']]);
  queue.askForOne('bag', second);
  await answer({ ok: false });
  // A refused request also drops the rope that was waiting, so there is no third request.
  expect([queue.isBusy(), asked().length]).toEqual([false, 2]);
});

it('an answer without a state leaves the warehouse busy until a snapshot has the change', async () => {
  const { queue, first, asked, store, answer } = visit('rope1', 'rope2');
  queue.askForOne('bag', first);
  await answer({});
  queue.askForOne('bag', first);
  expect([queue.isBusy(), asked()]).toEqual([true, [['rope1']]]);
  store();
  // Polled, because the queue looks for the new snapshot only every 50 ms.
  await expect.poll(asked).toEqual([['rope1'], ['rope2']]);
});

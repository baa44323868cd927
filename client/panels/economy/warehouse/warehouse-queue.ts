import { WAREHOUSE } from '../../../../shared/economy/warehouse.ts';
import type { ActionOf, Fields } from '../../../../shared/types/commands.ts';
import type { InventoryStack, ItemUnit } from '../../../../shared/types/item.ts';
import type { Game } from '../../../core/game.ts';
import { fits, MOVES, type Side, unitsOf } from './warehouse-goods.ts';

/** What is asked of the warehouse: one request at a time, and single items one after another. */
export interface WarehouseQueue {
  isBusy(): boolean;
  /** Sends a request, unless there is one already. */
  ask(action: ActionOf<'warehouse'>, fields?: Fields<'warehouse'>): void;
  /** Moves one item of a row. During a request it waits, and then goes together with all others that wait. */
  askForOne(side: Side, row: InventoryStack): void;
}

/** One item out of each row. For a row that is used up there is none, and nothing in its place. */
function oneOfEach(rows: readonly InventoryStack[], units: readonly ItemUnit[]): ItemUnit[] {
  const left = new Map(units.map((unit) => [unit.id, unit]));
  return rows.flatMap(({ memberIds }) => {
    const next = left.get(memberIds.find((id) => left.has(id))!);
    return next && left.delete(next.id) ? next : [];
  });
}

/** `answered` is called after each request. */
export function warehouseQueue(game: Pick<Game, 'state' | 'send'>, answered: () => void): WarehouseQueue {
  let busy = false;
  let singles: readonly { side: Side; row: InventoryStack }[] = [];

  async function send(action: ActionOf<'warehouse'>, fields?: Fields<'warehouse'>): Promise<void> {
    const warehouse = game.state!.warehouse!;
    busy = true;
    const reply = await game.send('warehouse', { revision: warehouse.revision, action, ...fields });
    // An answer with a state is final, even if nothing was moved. Without one, a later snapshot brings the change.
    while (reply?.ok && !reply.state && game.state!.warehouse === warehouse)
      await new Promise((again) => setTimeout(again, 50));
    busy = false;
    if (!reply?.ok) singles = [];
    moveSingles();
    answered();
  }

  function moveSingles(): void {
    while (singles.length && !busy) {
      const { self, warehouse } = game.state!;
      if (!warehouse?.available) return void (singles = []);
      const { side } = singles[0]!;
      const asked = singles.filter((single) => single.side === side).slice(0, WAREHOUSE.maxBatch);
      singles = singles.filter((single) => !asked.includes(single));
      const rows = asked.map(({ row }) => row);
      let units = oneOfEach(rows, unitsOf(side, self, warehouse));
      while (units.length > 1 && !fits(side, units, self, warehouse)) units = units.slice(0, -1);
      if (units.length) void send(MOVES[side], { itemIds: units.map(({ id }) => id) });
    }
  }

  return {
    isBusy: () => busy,
    ask(action, fields) {
      if (!busy) void send(action, fields);
    },
    askForOne(side, row) {
      singles = [...singles, { side, row }];
      moveSingles();
    },
  };
}

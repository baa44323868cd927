import { fillChoices, type ItemRows, mountItemRows } from '../../client/admin/item-rows.ts';
import { announceChange, commander } from './command.ts';
import { type AdminDashboard, field, onClick, onSubmit, part } from './page.ts';

/** Things for a player's warehouse, which also take who is away. */

let rows: ItemRows | undefined;

function mount(): ItemRows {
  const items = mountItemRows(part('warehouse-rows'));
  const run = commander('warehouse-notice', announceChange);
  items.add();
  onClick('add-warehouse-row', items.add);
  onSubmit('warehouse-form', (form) => run('warehouse', { target: field(form, 'target').value, items: items.read() }));
  return items;
}

/** Offers the players and items of the newest dashboard. */
export function installWarehouseGrant({ banPlayers, items }: AdminDashboard): void {
  rows ??= mount();
  rows.fill(items);
  const owners = banPlayers.flatMap(({ username, playerName, playerId }) =>
    playerId ? { id: playerId, name: `${playerName} · ${username}` } : [],
  );
  fillChoices(field(part<HTMLFormElement>('warehouse-form'), 'target'), owners);
}

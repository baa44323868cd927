import { fillChoices, type ItemRows, mountItemRows } from '../../client/admin/item-rows.ts';
import { announceChange, commander } from './command.ts';
import { type AdminDashboard, field, onClick, onSubmit, part } from './page.ts';

/** Puts items into a player's warehouse, even if the player is offline. */

let rows: ItemRows | undefined;

function mount(): ItemRows {
  const items = mountItemRows(part('warehouse-rows'));
  const run = commander('warehouse-notice', announceChange);
  items.add();
  onClick('add-warehouse-row', items.add);
  onSubmit('warehouse-form', (form) => run('warehouse', { target: field(form, 'target').value, items: items.read() }));
  return items;
}

/** Updates the lists of players and items from the dashboard. */
export function installWarehouseGrant({ banPlayers, items }: AdminDashboard): void {
  rows ??= mount();
  rows.fill(items);
  const owners = banPlayers.flatMap(({ username, playerName, playerId }) =>
    playerId ? { id: playerId, name: `${playerName} · ${username}` } : [],
  );
  fillChoices(field(part<HTMLFormElement>('warehouse-form'), 'target'), owners);
}

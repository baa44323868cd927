/*
 * Appends the catalogue's items to the base equipment list. When the switch is off, the given
 * object comes back as it is and the catalogue isn't read. Otherwise an unfinished catalogue is
 * refused unless drafts are allowed, and the result is a new object whose slots and outfits are
 * those of the base list.
 */
import { EXPANSION_RUNTIME_ENABLED } from '../../shared/districts/expansion-release.ts';
import type { ActiveEquipment, ExpansionCatalog } from './equipment-art.ts';

export { expansionItem } from './expansion-items.ts';

export const ACTIVE_EQUIPMENT = 'active-equipment.json';
export const EXPANSION_CATALOG = '/assets/expansion-equipment-rework-v2/catalog.json';

export const isPreviewed = (): boolean =>
  (globalThis as { RIG_EXPANSION_EQUIPMENT_PREVIEW?: unknown }).RIG_EXPANSION_EQUIPMENT_PREVIEW === true;

/** All items that the rig can draw: the base list and the equipment of the outer districts. */
export async function expansionRegistry(
  active: ActiveEquipment,
  assets: { json<T>(path: string): Promise<T> },
  { enabled = EXPANSION_RUNTIME_ENABLED || isPreviewed(), allowDraft = false } = {},
): Promise<ActiveEquipment> {
  if (!enabled) return active;
  const catalog = await assets.json<ExpansionCatalog>(EXPANSION_CATALOG);
  if (catalog.complete !== true && !allowDraft) throw new Error('Expansion wearable art incomplete');
  const known = new Set(active.items.map(({ id }) => id));
  // An id that the base list already has keeps its base entry. A missing or zero cooldown becomes
  // 1000.
  const added = catalog.items
    .filter(({ id }) => !known.has(id))
    .map((item) => ({ ...item, attackCooldown: item.attackCooldown || 1000 }));
  return { ...active, items: [...active.items, ...added] };
}

import { signatureOf } from '../kit/json.ts';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';

/** One text of exactly the fields that a drawer panel shows: the panel is drawn anew only when it changes. */

type Fields = Record<string, any>;

const BANGKOK = 25_200_000;
const DAY = 86_400_000;

const withoutLocations = new WeakMap<object, Fields[]>();

/** People as a panel lists them; where they are is refreshed in place. */
function stayingPut(people: unknown): Fields[] | undefined {
  if (!Array.isArray(people)) return undefined;
  let rows = withoutLocations.get(people);
  if (!rows) withoutLocations.set(people, (rows = people.map(({ location: _location, ...rest }: Fields) => rest)));
  return rows;
}

const groupAtHome = (group: Fields | null | undefined): unknown =>
  group && [{ ...group, members: null }, stayingPut(group.members)];

const pick = (record: Fields, names: string): unknown[] => names.split(' ').map((name) => record[name]);

export function inventorySignature({ self }: StateSnapshot): string {
  return signatureOf(
    pick(
      self,
      'id level inventory equipment coins activityGold paymentHold capacity weight maxWeight goldWeightReduction sets appearance look avatar equipmentVisuals',
    ),
  );
}

export function groupPanelSignature({ self }: StateSnapshot): string {
  return signatureOf([
    self.id,
    groupAtHome(self.group),
    ...pick(self, 'invites groupDirectory groupApplications coins paymentHold friendMessages inventory'),
  ]);
}

export function characterPanelSignature({ self }: StateSnapshot): string {
  return signatureOf([
    ...pick(
      self,
      'id name appearance appearanceCredits appearanceFreeAvailable appearanceNextFreeAt inventory equipment look equipmentVisuals avatar wardrobe creator banner aura ownedAuras diamonds paymentHold',
    ),
    self.skills?.combat,
    ...pick(self, 'combatXpOffset pets pet petSupport petRecords petFilters'),
  ]);
}

export function drawerPanelSignature(panel: string, state: StateSnapshot): string {
  if (panel === 'bag') return inventorySignature(state);
  const self: Fields = state.self;
  const { market, warehouse, trade, cityConstruction, time } = state as Fields;
  const only = (name: string, value: () => unknown): unknown => (panel === name ? value() : undefined);
  return signatureOf([
    self.mapId,
    only('service', () => state.expansionCommunity?.revision),
    ...pick(market ?? {}, 'revision available taxBps balance'),
    ...pick(warehouse ?? {}, 'revision available merchantAvailable'),
    panel === 'trade' ? trade && { ...trade, messages: undefined } : pick(trade ?? {}, 'id phase revision'),
    state.tradeHistory,
    only('trade', () => [state.tradeRules, warehouse?.coins]),
    self.paymentHold,
    only('login-rewards', () => Math.floor((self.loginRewards?.milliseconds ?? 0) / 60_000)),
    self.loginRewards?.day,
    self.loginRewards?.claimed,
    self.dailyLoginRewards,
    self.activityGold,
    panel === 'city-construction' ? cityConstruction : pick(cityConstruction ?? {}, 'revision level'),
    self.energyDaily,
    only('service', () => Math.floor((time + BANGKOK) / DAY)),
    ...pick(self, 'diamonds cashShopAllowance nameChangeAllowance groupAppearanceAllowance name premiumUntil'),
    (self.premiumUntil ?? 0) > time,
    ...pick(self, 'inventory equipment quest skills maxHp damage interaction resting'),
    only('service', () =>
      pick(
        self,
        'liftTravel workshopSupplierAllowance workshopSupplierDaily pharmacyAllowance pharmacyDaily cashShopDaily',
      ),
    ),
    ...pick(self, 'mealReadyAt freeMealReadyAt coins'),
    groupAtHome(self.group),
    self.invites,
    stayingPut(self.friends),
    ...pick(self, 'friendRequests friendSent friendMessages ownedAuras'),
    ...pick(self, 'appearanceCredits appearanceFreeAvailable appearanceNextFreeAt appearance avatar'),
    only('fishing', () => self.fishing),
    only('fishing', () => self.fishingAllowance),
    ...pick(self, 'creator banner aura pet petSupport petPremium pets wardrobe petRecords petFilters'),
  ]);
}

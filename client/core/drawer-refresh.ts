/*
 * Turns a state snapshot into one text per panel, for the caller to compare with the text from
 * before. `pick` and `groupAtHome` gather the fields and `signatureOf` makes the text of them.
 * Lists of people pass through `stayingPut`, whose cache is shared by the panels. A field that a
 * panel shows but its list lacks would leave that panel stale.
 */
import { thaiDay } from '../../shared/economy/thai-day.ts';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import type { GroupRecord } from '../../shared/types/social.ts';
import { signatureOf } from '../kit/drawing/json.ts';

/**
 * Signatures of drawer panels: each is a text of all fields that a panel shows, and the panel is drawn again only when
 * that text changes.
 */

interface Placed {
  location?: unknown;
}

/**
 * Keyed by the list itself, so an entry can go once nothing else holds that list.
 */
const withoutLocations = new WeakMap<object, readonly object[]>();

/** People without their locations, which are updated in place and need no new drawing. */
function stayingPut(people: readonly Placed[] | undefined): readonly object[] | undefined {
  if (!people) return undefined;
  let rows = withoutLocations.get(people);
  // The copies are made once per list. A changed name or level is therefore noticed only if it
  // arrives in a new array, not if it is written into the old one.
  if (!rows) withoutLocations.set(people, (rows = people.map(({ location: _location, ...rest }) => rest)));
  return rows;
}

/**
 * Members are blanked in the group's own copy, as their locations would otherwise get into the
 * text, and follow separately without them.
 */
const groupAtHome = (group: GroupRecord | null | undefined): unknown =>
  group && [{ ...group, members: null }, stayingPut(group.members)];

/**
 * Values keep the order of the names. A missing record still gives one undefined per name, so
 * later values don't shift.
 */
const pick = <Whole extends object>(record: Whole | null | undefined, ...names: readonly (keyof Whole)[]): unknown[] =>
  names.map((name) => record?.[name]);

export function inventorySignature({ self }: StateSnapshot): string {
  return signatureOf(
    pick(
      self,
      'id',
      'level',
      'inventory',
      'equipment',
      'coins',
      'activityGold',
      'paymentHold',
      'capacity',
      'weight',
      'maxWeight',
      'goldWeightReduction',
      'sets',
      'appearance',
      'look',
      'avatar',
      'equipmentVisuals',
    ),
  );
}

export function groupPanelSignature({ self }: StateSnapshot): string {
  return signatureOf([
    self.id,
    groupAtHome(self.group),
    ...pick(
      self,
      'invites',
      'groupDirectory',
      'groupApplications',
      'coins',
      'paymentHold',
      'friendMessages',
      'inventory',
    ),
  ]);
}

export function characterPanelSignature({ self }: StateSnapshot): string {
  // Of the skills only `combat` counts here, so progress in another one doesn't redraw this panel.
  return signatureOf([
    ...pick(
      self,
      'id',
      'name',
      'appearance',
      'appearanceCredits',
      'inventory',
      'equipment',
      'look',
      'equipmentVisuals',
      'avatar',
      'wardrobe',
      'creator',
      'banner',
      'aura',
      'ownedAuras',
      'diamonds',
      'paymentHold',
    ),
    self.skills?.combat,
    ...pick(self, 'combatXpOffset', 'pets', 'pet', 'petSupport', 'petRecords', 'petFilters'),
  ]);
}

/**
 * For panels without a signature of their own. `journeys/stale-panels` fails if one of them shows a field that is
 * missing here.
 */
export function drawerPanelSignature(panel: string, state: StateSnapshot): string {
  const { self, market, warehouse, trade, cityConstruction, time } = state;
  // Other panels get undefined in the same place, and `value` isn't even called for them. This
  // keeps a field that changes often from redrawing panels that don't show it.
  const only = (name: string, value: () => unknown): unknown => (panel === name ? value() : undefined);
  // Time enters only in coarse steps. Login time counts in whole minutes: 119,999 ms gives 1 and
  // 120,000 ms gives 2. Premium is also compared with `time`, since it runs out without any field
  // changing. An open trade leaves out its messages, so a new one alone doesn't redraw the panel.
  return signatureOf([
    self.mapId,
    only('service', () => state.expansionCommunity?.revision),
    market?.available && pick(market, 'revision', 'taxBps', 'balance'),
    ...pick(warehouse, 'revision', 'available', 'merchantAvailable'),
    panel === 'trade' ? trade && { ...trade, messages: undefined } : pick(trade, 'id', 'phase', 'revision'),
    state.tradeHistory,
    only('trade', () => [state.tradeRules, warehouse?.coins]),
    self.paymentHold,
    only('login-rewards', () => Math.floor((self.loginRewards?.milliseconds ?? 0) / 60_000)),
    self.loginRewards?.day,
    self.loginRewards?.claimed,
    self.dailyLoginRewards,
    self.activityGold,
    panel === 'city-construction' ? cityConstruction : pick(cityConstruction, 'revision', 'level'),
    self.energyDaily,
    only('service', () => thaiDay(time)),
    ...pick(
      self,
      'diamonds',
      'cashShopAllowance',
      'nameChangeAllowance',
      'groupAppearanceAllowance',
      'name',
      'premiumUntil',
    ),
    (self.premiumUntil ?? 0) > time,
    ...pick(self, 'inventory', 'equipment', 'quest', 'skills', 'maxHp', 'damage', 'interaction', 'resting'),
    only('service', () =>
      pick(
        self,
        'liftTravel',
        'workshopSupplierAllowance',
        'workshopSupplierDaily',
        'pharmacyAllowance',
        'pharmacyDaily',
        'cashShopDaily',
      ),
    ),
    ...pick(self, 'mealReadyAt', 'freeMealReadyAt', 'coins'),
    groupAtHome(self.group),
    self.invites,
    stayingPut(self.friends),
    ...pick(self, 'friendRequests', 'friendSent', 'friendMessages', 'ownedAuras'),
    ...pick(self, 'appearanceCredits', 'appearance', 'avatar'),
    only('fishing', () => self.fishing),
    ...pick(self, 'creator', 'banner', 'aura', 'pet', 'petSupport', 'pets', 'wardrobe', 'petRecords', 'petFilters'),
  ]);
}

/*
 * Describes the motorbike taxi drivers, where each one goes and what a ride costs. Destinations
 * are shared records that several drivers list, so a change to one shows up at each of those
 * stops. `taxiFare` and `availableTaxiDestinations` answer questions about a ride, and
 * `taxiWorldObject` makes the figure that stands on the map.
 */
import { BANGPHLAT_CITY } from '../districts/expansion-bangphlat-layout.ts';
import type { MapRecord, Point, WorldObject } from '../types/world.ts';

export interface TaxiDestination extends Point {
  id: string;
  label: string;
  image: string;
  mapId: string;
  /** Description of the place where the ride ends. */
  arrival: string;
  /** Fare for this destination instead of the driver's usual one. */
  fare?: number;
}

export interface TaxiDriver extends Point {
  id: string;
  mapId: string;
  name?: string;
  label?: string;
  art?: string;
  expansion?: boolean;
  fare: number;
  destinations: readonly Readonly<TaxiDestination>[];
}

/**
 * This arrival point lies just inside the camp's west fence, level with the gate.
 */
const KHLONGTOEI_MARKET = Object.freeze<TaxiDestination>({
  id: 'khlongtoei-market',
  label: 'ตลาดคลองเตย',
  image: '/assets/motorbike-taxi-v1/khlongtoei-market.png',
  mapId: 'khlongtoei',
  x: 45,
  y: 25,
  arrival: 'จุดลงในค่ายชุมชน',
});

const PRAWET_SHELTER = Object.freeze<TaxiDestination>({
  id: 'prawet-shelter',
  label: 'เมืองประเวศ',
  image: '/assets/motorbike-taxi-v1/prawet-shelter.png',
  mapId: 'shelter',
  x: 27,
  y: 12,
  arrival: 'จุดลงในเมืองประเวศ',
});

/**
 * Its own fare replaces the driver's: the two drivers who come here charge 100 elsewhere but 200
 * for this ride.
 */
const HUB_CITY = Object.freeze<TaxiDestination>({
  id: 'bangphlat-city',
  label: BANGPHLAT_CITY.name,
  image: '/assets/taxi-city-native-v1/city/destination/0.png',
  mapId: BANGPHLAT_CITY.exterior.mapId,
  x: 44.5,
  y: 43,
  arrival: 'จุดลงหน้าตึกเมืองใหม่ · Lv.11–20',
  fare: 200,
});

/**
 * Copies the list before freezing it, so the caller's array stays as it was. The destinations are
 * shared, not copied, and are frozen where they are defined.
 */
const driver = (record: TaxiDriver): Readonly<TaxiDriver> =>
  Object.freeze({ ...record, destinations: Object.freeze([...record.destinations]) });

export const MOTORBIKE_TAXI = driver({
  id: 'motorbike-taxi',
  mapId: 'shelter',
  x: 27,
  y: 10,
  fare: 100,
  destinations: [KHLONGTOEI_MARKET, HUB_CITY],
});

export const KHLONGTOEI_TAXI = driver({
  id: 'motorbike-taxi-khlongtoei',
  mapId: 'khlongtoei',
  x: 49,
  y: 25,
  name: 'พี่เดช',
  label: 'พี่เดช · วินมอเตอร์ไซค์',
  fare: 100,
  destinations: [PRAWET_SHELTER, HUB_CITY],
});

/**
 * Waits 1.5 tiles from the spot where rides to this city end. Neither of his destinations has its
 * own fare, so both cost 400.
 */
export const CITY_TAXI = driver({
  id: 'motorbike-taxi-bangphlat',
  mapId: HUB_CITY.mapId,
  x: 44.5,
  y: 41.5,
  name: 'พี่มนัส',
  label: 'พี่มนัส · วินหน้าตึก',
  art: 'city',
  expansion: true,
  fare: 400,
  destinations: [PRAWET_SHELTER, KHLONGTOEI_MARKET],
});

export const MOTORBIKE_TAXIS = Object.freeze<readonly Readonly<TaxiDriver>[]>([
  MOTORBIKE_TAXI,
  KHLONGTOEI_TAXI,
  CITY_TAXI,
]);

/**
 * `??` keeps a fare of 0 as a free ride; only a missing fare or destination falls back to the
 * driver's.
 */
export const taxiFare = (taxi: Pick<TaxiDriver, 'fare'>, destination?: Pick<TaxiDestination, 'fare'> | null): number =>
  destination?.fare ?? taxi.fare;

/** Destinations on maps that exist in this world. */
export const availableTaxiDestinations = (
  taxi: Pick<TaxiDriver, 'destinations'>,
  maps: Readonly<Record<string, MapRecord>>,
): TaxiDestination[] => taxi.destinations.filter(({ mapId }) => Object.hasOwn(maps, mapId));

/**
 * Fares and destinations aren't carried over, so the `id` is what links the figure to its driver.
 * A driver without a label or art gets the defaults, as `MOTORBIKE_TAXI` does.
 */
export const taxiWorldObject = ({ id, mapId, x, y, label, art }: TaxiDriver): WorldObject => ({
  id,
  mapId,
  x,
  y,
  label: label ?? 'ลุงวิน · วินมอเตอร์ไซค์',
  action: 'คุยเรื่องเดินทาง',
  kind: 'motorbike-taxi',
  npcDefender: true,
  guardAttackLabel: 'ตบซอมบี้',
  taxiArt: art ?? 'original',
});

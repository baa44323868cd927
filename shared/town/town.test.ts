/*
 * Checks the town's installers and its small rules for training, taxis and hair. The installers
 * change the lists and maps that they are given, so the tests build small worlds with `object` and
 * `town` and then look at what is left in them. Several cases pass `constructor` as an id, because
 * a plain property lookup would find it on every ordinary object.
 */
import { expect, test } from 'vitest';
import type { MapRecord, WorldObject } from '../types/world.ts';
import { barberPrice } from './barber.ts';
import { installCitizens, TOWN_CITIZENS } from './citizens.ts';
import { availableTaxiDestinations, CITY_TAXI, KHLONGTOEI_TAXI, MOTORBIKE_TAXI, taxiFare } from './motorbike-taxi.ts';
import { assignGameNpcCast } from './npc-cast.ts';
import { validRigHair } from './rig-appearance.ts';
import { installTownReporter } from './town-news.ts';
import { chooseTrainingExercise, installTraining, trainingExercise, trainingReward } from './training.ts';

const object = (id: string, more: Partial<WorldObject> = {}): WorldObject => ({
  id,
  mapId: 'shelter',
  x: 0,
  y: 0,
  label: '',
  action: '',
  kind: 'service',
  ...more,
});

/**
 * Holds only the fields that these installers need. Each call makes a new map, so the van that one
 * run adds can't get in the way of the next.
 */
const town = (buildings: MapRecord['buildings'] = []) => ({ shelter: { id: 'shelter', buildings } as MapRecord });

test('whoever tells somebody to save sends them to the exercise yard', () => {
  const replies = TOWN_CITIZENS.flatMap(({ topics }) => topics.map(({ reply }) => reply));
  const advice = replies.filter((reply) => /จุดเซฟ|จุดเกิด/.test(reply));
  // Exactly one reply may mention saving; a second one fails here, even if it names the right
  // place.
  expect(advice).toEqual([expect.stringContaining('ลานออกกำลังกาย')]);
});

test('a citizen keeps its identity and its face', () => {
  const objects = [object('citizen-43', { skinId: 'npc-43', kind: 'citizen' })];
  installCitizens(objects);
  // The second run must add nobody: `citizen-43` is kept and starts to roam, and `citizen-13`
  // joins once.
  installCitizens(objects);
  expect(objects.map(({ id, roaming }) => [id, roaming])).toEqual([
    ['citizen-43', true],
    ['citizen-13', true],
  ]);
  // The same id with another skin is refused rather than overwritten.
  expect(() => installCitizens([object('citizen-43', { skinId: 'npc-1' })])).toThrow(
    'Existing NPC identity changed: citizen-43',
  );
});

test('a service without its NPC stops the world from loading', () => {
  const cast = ['medic', 'inn', 'restaurant', 'shop', 'pharmacy', 'workshop', 'training'].map((id) => object(id));
  expect(() => assignGameNpcCast(cast)).toThrow('Missing NPC role: warehouse');
  // The coach is left out of the cast, so his object must come through without a skin.
  const coach = cast.at(-1)!;
  assignGameNpcCast([...cast, object('warehouse')]);
  expect(coach.skinId).toBeUndefined();
});

test('the reporter steps aside for a wall or a door, and takes the barber’s double off the street', () => {
  const wall = { x: 8, y: 6, w: 1, h: 1, style: 'shop', label: '' };
  const coach = object('training', { x: 13.5, y: 8.5 });
  const double = object('citizen-25', { kind: 'citizen', skinId: 'npc-25' });
  const spot = (maps: Record<string, MapRecord>, ...more: WorldObject[]) => {
    const objects = [coach, double, ...more];
    installTownReporter(maps, objects);
    // The installer has to remove the double from this very array, not from a copy.
    expect(objects).not.toContain(double);
    // The reporter is added last, so the final object is the one to measure.
    return [objects.at(-1)!.x, objects.at(-1)!.y];
  };
  expect(spot(town())).toEqual([8.6, 6.15]);
  // With its margin of 0.2 the wall covers x 7.8–9.2 and y 5.8–7.2, which includes the usual spot.
  // The next try is 1.8 left of the coach: 13.5 − 1.8 = 11.7.
  expect(spot(town([wall]))).toEqual([11.7, 6.15]);
  // The door is 1.15 from that second spot, closer than the 1.6 required, so the reporter moves to
  // 13.5 + 1.8 = 15.3.
  expect(spot(town([wall]), object('door', { kind: 'portal', x: 11.7, y: 5 }))).toEqual([15.3, 6.15]);
  expect(() => installTownReporter(town(), [])).toThrow('News reporter requires original trainer');
});

test('the training yard has one coach, however often it is laid out', () => {
  const objects = [object('training'), object('savepoint'), object('training')];
  installTraining(town(), objects);
  // The map is new but the objects are the same, so this run meets the coach left by the first.
  installTraining(town(), objects);
  expect(objects.map(({ id, trainingRole }) => [id, trainingRole])).toEqual([['training', 'coach']]);
});

test('training pays by fitness and knows its exercises', () => {
  // The reward rises in steps and stops at 0.20. An even rise from 0 to 15 would give 0.19 at 14,
  // not 0.18.
  expect([0, 3, 14, 15, 100].map((fitness) => trainingReward(fitness).amount.toFixed(2))).toEqual([
    '0.10',
    '0.12',
    '0.18',
    '0.20',
    '0.20',
  ]);
  // Rolls outside the range of `Math.random`, such as -1 and 1, must still land on the first or
  // last exercise.
  expect([-1, 0, 0.999, 1].map((roll) => chooseTrainingExercise(() => roll))).toEqual([
    'pushup',
    'pushup',
    'leg-raises',
    'leg-raises',
  ]);
  expect(trainingExercise('constructor').id).toBe('pushup');
});

test('fares and stops of the motorbike taxis', () => {
  const stops = (driver: typeof MOTORBIKE_TAXI) =>
    driver.destinations.map((destination) => [destination.id, taxiFare(driver, destination)]);
  expect(stops(MOTORBIKE_TAXI)).toEqual([
    ['khlongtoei-market', 100],
    ['bangphlat-city', 200],
  ]);
  expect(stops(KHLONGTOEI_TAXI)).toEqual([
    ['prawet-shelter', 100],
    ['bangphlat-city', 200],
  ]);
  expect(stops(CITY_TAXI)).toEqual([
    ['prawet-shelter', 400],
    ['khlongtoei-market', 400],
  ]);
  expect(taxiFare(MOTORBIKE_TAXI)).toBe(100);
  // A fare of 0 is a real price and mustn't fall back to the driver's 100.
  expect(taxiFare(MOTORBIKE_TAXI, { fare: 0 })).toBe(0);
  // An empty record will do, since only the map's key is looked up.
  const maps = { khlongtoei: {} } as unknown as Record<string, MapRecord>;
  expect(availableTaxiDestinations(MOTORBIKE_TAXI, maps).map(({ id }) => id)).toEqual(['khlongtoei-market']);
});

test('the barber', () => {
  // Only `true` marks the free haircut as used; a 1 still counts as unused.
  expect([{}, { barberFreeUsed: 1 }, { barberFreeUsed: true }].map(barberPrice)).toEqual([0, 0, 100]);
  expect(validRigHair('male', 'undercut')).toBe(true);
  // A style of the other gender is refused, as are an inherited property name and a missing
  // gender.
  expect(
    [
      ['female', 'crop'],
      ['constructor', 'crop'],
      [undefined, 'crop'],
    ].map(([who, id]) => validRigHair(who, id)),
  ).toEqual([false, false, false]);
});

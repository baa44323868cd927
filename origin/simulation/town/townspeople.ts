import { DEFAULT_LOOK, SKINS, visibleEquipment } from '../../../shared/items/customization.ts';
import { publicEquipment } from '../../../shared/items/player-equipment.ts';
import { resolveEquipmentVisuals } from '../../../shared/combat/equipment-visuals.ts';
import { ITEMS } from '../../../shared/items/rules.ts';
import { TOWN_CITIZENS } from '../../../shared/town/citizens.ts';
import type { CitizenActor, PlayerActor } from '../../../shared/types/actors.ts';
import type { Point } from '../../../shared/types/world.ts';
import { pathfind } from '../../../shared/world/world.ts';
import { livelyPlaces, type Game, type Place, type Stroller } from '../game.ts';
import { follow, headingTo, turn } from '../moving/steps.ts';

export const citizensOf = (mapId: string): Stroller<CitizenActor>[] =>
  TOWN_CITIZENS.filter((citizen) => citizen.mapId === mapId).map(({ id, skinId, label, age, role, speed, route }) => ({
    body: { id, skinId, label, age, role, speed, mapId, kind: 'citizen', npc: true, roaming: true, ...route[0]! },
    speed,
    stops: route,
    next: 1,
    route: [],
    pauseUntil: 0,
  }));

const HOME = 'shelter';
const STROLL = 1.6;

/** Places in town that people visit. */
const STOPS: readonly Point[] = [
  [13.5, 7],
  [18.5, 7],
  [25.5, 7],
  [24.5, 15.8],
  [27.5, 11.5],
  [16.5, 18.6],
  [9.5, 12.5],
  [21.5, 10.5],
  [29.5, 7.2],
  [8.5, 18.5],
  [12.5, 20.5],
  [20.5, 18.5],
].map(([x, y]) => ({ x: x!, y: y! }));

type Row = [name: string, level: number, gender: 'male' | 'female', hair: string, shirt: string, gear: string[]];

/** Survivors who rest in town between two trips. */
// prettier-ignore
const SURVIVORS: readonly Row[] = [
  ['ก้านตอง',    3, 'female', '#272631', '#b65a47', ['crowbar', 'backpack']],
  ['โอ๊ตหนองบอน', 6, 'male',   '#414853', '#557fae', ['nailedBat', 'jacket', 'boots']],
  ['MintyRain',  9, 'female', '#8a69ad', '#448e92', ['kitchenKnife', 'vest', 'cap', 'boots']],
  ['ลุงเปี๊ยก',    5, 'male',   '#c7ac7c', '#73835b', ['khomFaek', 'vest', 'backpack']],
  ['น้ำค้าง_7',    2, 'female', '#414853', '#e3d8ba', ['backpack']],
  ['Ton.K',     11, 'male',   '#272631', '#414853', ['reinforcedCrowbar', 'jacket', 'boots', 'cap']],
];

export const survivorsOf = (mapId: string): Stroller<PlayerActor>[] => (mapId === HOME ? SURVIVORS.map(survivor) : []);

function survivor([name, level, gender, hairColor, shirt, types]: Row, i: number): Stroller<PlayerActor> {
  const inventory = types.map((type) => ({ id: type, type }));
  const equipment = Object.fromEntries(types.map((type) => [ITEMS[type]!.kind, type]));
  const dressed = { inventory, equipment };
  const start = STOPS[(i * 2) % STOPS.length]!;
  const appearance = { ...DEFAULT_LOOK, gender, hairColor, shirt, skin: SKINS[i % SKINS.length]! };
  const body: Stroller<PlayerActor>['body'] = {
    id: `survivor-${i + 1}`,
    name,
    level,
    mapId: HOME,
    ...start,
    facing: 0,
    walking: false,
    hp: 100,
    maxHp: 100,
    online: true,
    appearance,
    look: visibleEquipment(dressed, ITEMS),
    equipmentVisuals: resolveEquipmentVisuals(dressed, ITEMS),
    wornEquipment: publicEquipment(dressed, ITEMS),
  };
  return { body, speed: STROLL, stops: STOPS, next: i, route: [], pauseUntil: 0 };
}

export function liveTownspeople(game: Game, ms: number): void {
  for (const place of livelyPlaces(game)) {
    for (const citizen of place.citizens) if (!listens(place, citizen)) stroll(game, citizen, ms, 1);
    for (const person of place.survivors) stroll(game, person, ms, 20);
  }
}

/** Whether somebody talks to this person, who then stops and turns to them. */
function listens({ players }: Place, { body }: Stroller): boolean {
  const speaker = players.find(({ self }) => self.interaction?.id === body.id);
  if (!speaker) return false;
  body.walking = false;
  body.facing = headingTo(body, speaker.self);
  return true;
}

/** Walks to the next stop, then rests for up to so many seconds. */
function stroll(game: Game, person: Stroller, ms: number, rest: number): void {
  const { body, stops } = person;
  if (game.time < person.pauseUntil) return;
  if (!person.route.length) {
    const goal = stops[person.next % stops.length]!;
    person.next = rest > 1 ? Math.floor(game.random() * stops.length) : person.next + 1;
    person.route = pathfind({ ...body, kind: undefined }, goal, { smooth: true });
  }
  const from = { x: body.x, y: body.y };
  person.route = follow(body, person.route, (person.speed * ms) / 1000);
  turn(body, from);
  if (person.route.length) return;
  body.walking = false;
  person.pauseUntil = game.time + 1000 * (1 + rest * game.random());
}

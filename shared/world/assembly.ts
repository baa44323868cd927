/*
 * Puts the game world together over a few shared tables: maps by id, objects, spawn slots, links
 * and the grid. Installers get these same tables and change them in place, so later steps see what
 * earlier ones added, and the tables themselves are returned. Town and interiors come first, then
 * the expansion and the canal, then collision, which lets the story installers test the ground.
 * The port's slots move last, after which its doors are measured again.
 */
import { installCanal77 } from '../districts/canal77.ts';
import { installExpansionWorld } from '../districts/expansion-world.ts';
import { redistributePortSpawns } from '../districts/port-spawns.ts';
import { installSakura } from '../dungeon/samurai-dungeon.ts';
import { FISHING_KEEPER, FISHING_SPOTS } from '../items/fishing.ts';
import { assign } from '../kit/assign.ts';
import { distance } from '../kit/distance.ts';
import { COURAGE_DUMMY, COURAGE_UNCLE } from '../story/courage-yard.ts';
import { installDojoStoryWorld } from '../story/dojo-story-npcs.ts';
import { installFactoryStoryWorld } from '../story/factory-story-npcs.ts';
import { installCitizens } from '../town/citizens.ts';
import { FORTUNE_NPC } from '../town/fortune.ts';
import { installHeadquarters } from '../town/headquarters.ts';
import { installInn } from '../town/inn-layout.ts';
import { installKhlongtoei } from '../town/khlongtoei-camp.ts';
import { MOTORBIKE_TAXIS, taxiWorldObject } from '../town/motorbike-taxi.ts';
import { assignGameNpcCast } from '../town/npc-cast.ts';
import { renovateShops } from '../town/pet-shop.ts';
import { installTownReporter } from '../town/town-news.ts';
import { installTraining } from '../town/training.ts';
import type { SpawnSlot, WorldLink, WorldObject } from '../types/world.ts';
import { type Collision, collisionIn } from './collision.ts';
import { interiorMap, refitPharmacy, refitWorkshop, townInteriors } from './interiors.ts';
import { authoredGrid, authoredLinks, canalGrid, canalLinks, outdoorGates } from './links.ts';
import { building, outdoorMaps } from './maps.ts';
import * as people from './objects.ts';
import { authoredSpawns } from './spawns.ts';
import type { WorldTables } from './tables.ts';

/**
 * Builds the whole world. The order of the steps matters: a portal copies the current name of its target, and stories
 * look for doors among everything already there.
 */
export function assembleWorld(): WorldTables & { collision: Collision } {
  const maps = outdoorMaps();
  const interiors = townInteriors();
  for (const [id, interior] of Object.entries(interiors)) {
    const inside = interiorMap(id, interior);
    // Stored under the id of the finished map, not under the interior's own key; the refits below
    // look their rooms up by such ids.
    maps[inside.id] = inside;
  }
  installInn(maps);
  renovateShops(maps);
  refitWorkshop(maps['workshop-inside']!);
  refitPharmacy(maps['pharmacy-inside']!);

  const gated = authoredLinks();
  // A copy, so that links added later stay out of the authored list, from which the gates below
  // are made.
  const links: WorldLink[] = [...gated];
  const grid = authoredGrid();
  const objects: WorldObject[] = [
    people.medic(),
    ...MOTORBIKE_TAXIS.filter(({ expansion }) => !expansion).map(taxiWorldObject),
    people.hospitalSupplies(),
    ...gated.flatMap((link) => outdoorGates(maps, link)),
    ...Object.entries(interiors).flatMap(([id, interior]) => people.interiorObjects(id, interior, maps)),
  ];
  // Searches at each call, so it also finds objects pushed meanwhile. The role must already be
  // there, as the assertion hides an undefined result.
  const person = (role: string): WorldObject => objects.find(({ id }) => id === role)!;

  installHeadquarters(maps, objects, interiors);
  installTraining(maps, objects);
  assignGameNpcCast(objects);
  // Comes after the cast is assigned, so that these values have the last word.
  assign(person('pharmacy'), { x: 4.45, y: 4.7, skinId: 'pharmacy-may-v1', facing: Math.PI / 4 });
  objects.push(people.pharmacyCrafter());
  installKhlongtoei(maps, objects);
  installSakura(maps, objects);
  installTownReporter(maps, objects);
  assign(person('shop'), { x: 4, y: 4.7, facing: 0 });
  installCitizens(objects);
  // Shallow copies keep later changes to an object's own fields out of the imported constants.
  objects.push(
    ...[FISHING_KEEPER, ...FISHING_SPOTS, COURAGE_UNCLE, COURAGE_DUMMY].map((object) => ({ ...object })),
    ...people.townKeepers(),
  );
  const town = maps.shelter!;
  town.buildings.push(building([24, 13, 3, 2, 'market-stall', 'ตลาดผู้รอดชีวิต', { sprite: 'market.stall' }]));

  const spawns = authoredSpawns();
  installExpansionWorld({ maps, objects, spawns, links, grid });
  installCanal77(maps, objects, spawns);
  // Slots for new enemies are added here, behind all others, whose indices are saved.
  assign(grid, canalGrid());
  links.push(...canalLinks());
  objects.push({ ...FORTUNE_NPC });
  town.buildings.push(building([30.6, 1.8, 2.0, 1.8, 'fortune-collision', 'ซุ้มไพ่ป้าจันทร์', { id: 'fortune-stall' }]));

  // Collision keeps its survey of a map until the number of objects changes. A building pushed
  // after a map's first query could go unnoticed, so the town's stalls are added before this.
  const collision = collisionIn({ maps, objects });
  const ground = { blocked: collision.blocked, spawns };
  installDojoStoryWorld(maps, objects, ground);
  installFactoryStoryWorld(maps, objects, ground);
  redistributePortSpawns(spawns);
  measurePortDoors(objects, spawns);
  return { maps, interiors, objects, spawns, links, grid, collision };
}

/** Updates the doors' distance to enemies, as the port's slots were moved after its doors were placed. */
function measurePortDoors(objects: readonly WorldObject[], spawns: readonly SpawnSlot[]): void {
  const slots = spawns.filter(({ mapId }) => mapId === 'port');
  // With slots 9, 6.5 and 12 tiles away, a door gets 6.5. If the port had no slots, the minimum of
  // nothing would be Infinity.
  for (const door of objects)
    if (door.mapId === 'port' && door.dojoStoryEntrance)
      door.spawnClearance = Math.min(...slots.map((slot) => distance(slot, door)));
}

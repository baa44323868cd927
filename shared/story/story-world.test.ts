/*
 * Tests how the people of both story chapters are placed in the world: their doors, rooms, exits
 * and outdoor posts. The maps are bare stand-alone fields with only the properties that placement
 * needs, and the install functions write into the maps and the object list they are given. Each
 * case therefore builds fresh ones, except where a second installation is the point. The last test
 * ties the people to the furniture of their rooms.
 */
import { describe, expect, test } from 'vitest';
import type { MapBuilding, MapRecord, SpawnSlot, WorldObject } from '../types/world.ts';
import { DOJO_STORY_NPCS, dojoStoryNpc, installDojoStoryWorld } from './dojo-story-npcs.ts';
import { FACTORY_STORY_NPCS, installFactoryStoryWorld } from './factory-story-npcs.ts';
import { factoryDoorPosition } from './factory-story-placement.ts';
import { questRoomDesign, questRoomFurniture } from './quest-room-design.ts';

/**
 * A map of 30 by 20 tiles; the cast hides the fields that are left out.
 */
const field = (id: string, buildings: MapBuilding[] = []): MapRecord =>
  ({ id, label: id, width: 30, height: 20, buildings }) as unknown as MapRecord;

const slotAt = (mapId: string, x: number, y: number, more: Partial<SpawnSlot> = {}): SpawnSlot => ({
  mapId,
  x,
  y,
  kind: 'walker',
  level: 1,
  ...more,
});

/**
 * Ground without obstacles or infected. Tests spread it and replace just the part they are about.
 */
const open = { blocked: () => false, spawns: [] as SpawnSlot[] };

describe('chapter one', () => {
  // People who share a parent map also share one field, since equal keys fall together.
  const fields = () => Object.fromEntries(DOJO_STORY_NPCS.map(({ parentMap }) => [parentMap, field(parentMap)]));
  const doorOf = (npc: string, objects: WorldObject[]) => objects.find(({ id }) => id === `${npc}-entry`)!;

  test('opens one room each, and only once', () => {
    const maps = fields();
    const objects: WorldObject[] = [];
    installDojoStoryWorld(maps, objects, open);
    // Counted before the second installation into the same maps and objects, so anything added
    // twice would show. The fixed numbers below change when somebody joins the chapter.
    const built = [Object.keys(maps).length, objects.length];
    installDojoStoryWorld(maps, objects, open);
    expect([Object.keys(maps).length, objects.length]).toEqual(built);
    expect(built).toEqual([18, 27]);
  });

  test('puts a door where the story wants it, away from the infected and three tiles from anybody', () => {
    // Returns the courier's door as x, y and its distance from the nearest spawn.
    const place = (spawns: SpawnSlot[], ...objects: WorldObject[]) => {
      installDojoStoryWorld(fields(), objects, { ...open, spawns });
      const { x, y, spawnClearance } = doorOf('dojo-courier', objects);
      return [x, y, spawnClearance];
    };
    const neighbour = (x: number) => ({ id: 'n', mapId: 'street', x, y: 7.5 }) as WorldObject;
    // With no spawns the distance is the cap of 99, not infinity.
    expect(place([])).toEqual([13.5, 7.5, 99]);
    // A neighbour at 10.5 is exactly three tiles from 13.5 and is allowed. At 10.51 the gap is
    // 2.99, so the door moves on to 14.5.
    expect(place([], neighbour(10.5))[0]).toBe(13.5);
    expect(place([], neighbour(10.51))[0]).toBe(14.5);
    // The infected stands on the preferred place itself, so the door has to go at least 12 tiles
    // away.
    expect(place([slotAt('street', 13.5, 7.5)])[2]).toBeGreaterThanOrEqual(12);
  });

  test('leads back out beside the door where the door is narrow', () => {
    const objects: WorldObject[] = [];
    installDojoStoryWorld(fields(), objects, open);
    const out = (npc: string) => objects.find(({ id }) => id === `${npc}-exit`)!.destination;
    // The courier's door is at 13.5, so the player comes out two tiles beside it and not on the
    // portal.
    expect(out('dojo-courier')).toMatchObject({ x: 15.5, y: 7.5 });
    expect(out('dojo-survivor')).toMatchObject({ x: 18.5, y: 1 });
    expect(out('dojo-orderly')).toMatchObject({ x: 6.8, y: 9.2 });
  });

  test('does without no door', () => {
    // Blocks every point of one map and leaves the others open, so the error has to name the
    // person whose door is there.
    const shut = (mapId: string) => ({ ...open, blocked: (_x: number, _y: number, map: string) => map === mapId });
    expect(() => installDojoStoryWorld(fields(), [], shut('hospital'))).toThrow(
      'No reachable story entrance: dojo-orderly',
    );
    expect(() => installDojoStoryWorld(fields(), [], shut('street'))).toThrow(
      'No reachable story entrance: dojo-courier',
    );
  });
});

describe('chapter two', () => {
  const cargoOffice = (x: number, y: number): MapBuilding => ({
    x,
    y,
    w: 7,
    h: 6,
    style: 'ruin',
    label: 'สำนักงานลานตู้',
    sprite: 'building.latkrabang-cargo-office',
  });

  test('a door lies where it is painted', () => {
    const { x, y } = factoryDoorPosition('factory-ruji', cargoOffice(17, 3));
    // Measured from the corner at 17, 3 the door lies 1.802 tiles across and 2.874 down, inside
    // the 7 by 6 building. Rounding to three decimals keeps floating-point noise out.
    expect([x.toFixed(3), y.toFixed(3)]).toEqual(['18.802', '5.874']);
    // The same building with another picture must fail, because the position of the door belongs
    // to the painted one.
    const canteen = { ...cargoOffice(17, 3), sprite: 'building.bangkhen-canteen' };
    expect(() => factoryDoorPosition('factory-ruji', canteen)).toThrow('Factory doorway artwork changed: factory-ruji');
  });

  test('a guard stands in front of the landmark, off the infected', () => {
    const depot = { x: 10, y: 4, w: 6, h: 4, style: 'ruin', label: 'คลังขนส่งเก่า' };
    const guardAt = (spawns: SpawnSlot[]) => {
      const objects: WorldObject[] = [];
      const maps = { latkrabang: field('latkrabang', [depot, cargoOffice(20, 4)]) };
      // Only the first district exists, so the installation stops at the second. The guard has
      // been added by then, and the test reads that first object.
      expect(() => installFactoryStoryWorld(maps, objects, { ...open, spawns }, true)).toThrow(
        'Missing factory story district: bangkhen',
      );
      return objects.map(({ x, y }) => [x, y])[0];
    };
    // The depot is centred on x 13 and ends at y 8, so the guard stands one tile in front at y 9.
    expect(guardAt([])).toEqual([13, 9]);
    // A disabled spawn still counts: the guard moves three tiles further, to y 12.
    expect(guardAt([slotAt('latkrabang', 13, 9, { disabled: true })])).toEqual([13, 12]);
  });

  test('is not there before its districts are', () => {
    const objects: WorldObject[] = [];
    // With the last argument false, missing maps are accepted and nothing is added. With true, a
    // district without its landmark is an error.
    installFactoryStoryWorld({}, objects, open, false);
    expect(objects).toEqual([]);
    expect(() => installFactoryStoryWorld({ latkrabang: field('latkrabang') }, objects, open, true)).toThrow(
      'Missing factory story landmark: คลังขนส่ง',
    );
  });
});

test('everyone is found by id, and everyone with a room has it furnished', () => {
  expect(dojoStoryNpc('factory-rasa')).toMatchObject({ storyChapter: 2, mapId: 'factory-rasa-room' });
  expect(dojoStoryNpc('dojo-lantern')).toMatchObject({ mapId: 'dojo-lantern-room', skinId: 'dojo-lantern-v1' });
  expect(dojoStoryNpc('constructor')).toBeUndefined();
  for (const npc of [...DOJO_STORY_NPCS, ...FACTORY_STORY_NPCS]) {
    // The design is looked up by map id, so somebody outdoors, whose map is a district, must have
    // neither a design nor a room name.
    expect(questRoomDesign(npc.mapId) !== undefined, npc.id).toBe(npc.room !== undefined);
    if (!npc.room) continue;
    // Pieces are scaled by 9/14: the first runs from 1.29 to 3.34 and ends before 3.5, and the
    // second starts at 6.11, beyond 5.5.
    const furniture = questRoomFurniture(npc.mapId);
    expect(furniture.map(({ id }) => id)).toEqual([0, 1, 2, 3].map((i) => `${npc.mapId}-furniture-${i}`));
    // The lane from the door to the NPC stays free.
    for (const { x, w } of furniture) expect(x > 5.5 || x + w < 3.5).toBe(true);
  }
});

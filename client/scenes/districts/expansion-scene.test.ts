/*
 * Checks how the scenes of the districts with the `expansion` flag are loaded and drawn, without a
 * browser or picture files. `stageOn` builds a small stage around a real map and notes the
 * pictures, texts and hit areas that the painters ask for. The drawing tests await
 * `loadExpansionScene` first, since painting throws while a picture is missing, then call the
 * painters and compare the notes. Other tests look at the map data itself, such as floor keys and
 * props that overlap houses.
 */
import { expect, test, vi } from 'vitest';
import type { MapBuilding, WorldObject } from '../../../shared/types/world.ts';
import { buildingBounds, MAPS, objectsOn } from '../../../shared/world/world.ts';
import { notingCanvas, picture } from '../../characters/art.fixture.ts';
import type { HitArea, Stage } from '../../renderer/surface.ts';
import { BLOCKADE_ART } from './expansion-blockade.ts';
import { expansionPropBounds } from './expansion-sizes.ts';
import {
  drawExpansionBlockade,
  drawExpansionBuilding,
  drawExpansionNpc,
  drawExpansionProp,
  drawExpansionStairs,
  expansionBuildingDimensions,
  expansionTerrainKey,
  loadExpansionScene,
} from './expansion-scene.ts';

vi.mock('../../renderer/sprite-loader.ts', () => ({
  loadSprite: vi.fn(async (art: { path: string }) => picture(art.path)),
}));

// Stairs are toned down on a canvas of their own.
vi.stubGlobal('document', { createElement: () => ({ getContext: () => notingCanvas().ctx }) });

/** A stage that notes which pictures and texts it is asked for. */
function stageOn(mapId: string, more: Partial<Stage> = {}) {
  // The stage's functions write into these same arrays, which are returned next to the stage, so a
  // test reads them after drawing.
  const sprites: [key: string, alpha: number][] = [];
  const texts: string[] = [];
  const hitAreas: HitArea[] = [];
  const stage = {
    world: MAPS[mapId]!,
    zoom: 1,
    ctx: notingCanvas().ctx,
    images: {},
    manifest: { images: {} },
    hitAreas,
    placeLabels: { push: (draw: () => void) => draw() },
    // Labels are drawn at once instead of being queued, so `texts` is filled as soon as a painter
    // returns.
    queuePlaceLabel: (_: unknown, draw: () => void) => draw(),
    // One tile along x goes 36 right and 18 down, one along y goes 36 left and 18 down: (3, 1)
    // lands on (72, 72).
    project: (x: number, y: number) => ({ x: (x - y) * 36, y: (x + y) * 18 }),
    sprite: (key: string, _x: number, _y: number, _width: number, alpha: number) => void sprites.push([key, alpha]),
    text: (text: string) => void texts.push(text),
    ...more,
  } as unknown as Stage;
  return { stage, sprites, texts, hitAreas };
}

// An indoor floor wins over a road, as in B1. In Rangsit the tile 57, 11 lies on a bridge: `road`
// is false, yet it gets the road texture, while 57, 0 and 57, 17 in the same column are water.
test.each([
  ['shelter', 3, 3, false, undefined],
  ['bangphlat-B1-inside', 3, 3, true, 'expansion.floor-b1'],
  ['rangsit', 57, 0, false, 'expansion.terrain.water-river'],
  ['rangsit', 57, 11, false, 'expansion.terrain.rangsit-road'],
  ['rangsit', 57, 17, false, 'expansion.terrain.water-river'],
  ['rangsit', 56, 17, false, 'expansion.terrain.rangsit-ground'],
  ['port', 3, 30, true, 'expansion.terrain.port-road'],
])('the ground of %s at %i, %i', (mapId, x, y, road, expected) => {
  expect(expansionTerrainKey(MAPS[mapId]!, x, y, road)).toBe(expected);
});

// Going down has two pictures: `stairs-down-floor` when the destination is a Bang Phlat floor
// other than B1, `stairs-down` for B1 or another district. The last case leaves Bang Phlat, so the
// label comes from the object itself.
test.each([
  ['stairs-2-G', 'bangphlat-2-inside', 'expansion.stairs-down-floor', 'ลงชั้น G'],
  ['stairs-2-3', 'bangphlat-2-inside', 'expansion.stairs-up', 'ขึ้นชั้น 3'],
  ['stairs-G-B1', 'bangphlat-G-inside', 'expansion.stairs-down', 'ลงชั้น B1'],
  ['stairs-4-roof', 'bangphlat-4-inside', 'expansion.stairs-up', 'ขึ้นดาดฟ้าตึกจุดเซฟ'],
  ['bangphlat-roof-bangkoknoi', 'bangphlat-roof-inside', 'expansion.stairs-down', 'ลงบันไดหนีไฟสู่ชุมชนบางพลัด'],
])('the stairs %s', async (id, mapId, picture, label) => {
  const { stage, sprites, texts, hitAreas } = stageOn(mapId);
  await loadExpansionScene(stage, stage.world);
  const stairs = objectsOn(mapId).find((object) => object.id === id)!;
  expect(drawExpansionStairs(stage, stairs)).toBe(true);
  expect([sprites[0]![0], texts[0], hitAreas[0]!.id]).toEqual([picture, label, id]);
});

test.each(Object.values(MAPS).filter(({ expansion }) => expansion))('$id draws all that stands on it', async (map) => {
  const { stage, sprites } = stageOn(map.id);
  await loadExpansionScene(stage, map);
  for (const building of map.buildings) expect(drawExpansionBuilding(stage, building)).toBe(true);
  for (const prop of map.props) expect(drawExpansionProp(stage, prop)).toBe(true);
  // Walls are accepted without a picture, and everything else is drawn with exactly one.
  expect(sprites).toHaveLength(map.buildings.filter(({ style }) => style !== 'wall').length + map.props.length);
});

test('what stands about stands beside the houses, not in them', () => {
  const wrong = Object.values(MAPS).flatMap(({ id, expansion, props, buildings }) =>
    (expansion ? props : []).flatMap((prop) => {
      // The comparisons below are strict, so a prop may touch a house's edge. Every prop needs a
      // `ground` in its art, or reading its bounds fails here.
      const ground = expansionPropBounds(prop)!;
      const inside = buildings
        .map(buildingBounds)
        .some(
          ({ left, right, top, bottom }) =>
            left < ground.right && right > ground.left && top < ground.bottom && bottom > ground.top,
        );
      return inside ? [`${id}: ${prop.artKey} at ${prop.x}, ${prop.y}`] : [];
    }),
  );
  expect(wrong).toEqual([]);
});

test('a house lets the player behind it be seen, furniture stands firm', async () => {
  const house = MAPS.latkrabang!.buildings.find(({ sprite }) => expansionBuildingDimensions({ sprite }))!;
  // One tile back from the middle on both axes, which this stage projects 36 pixels above the
  // middle and so behind the house.
  const at = { x: house.x + house.w / 2 - 1, y: house.y + house.h / 2 - 1 };
  const { stage, sprites } = stageOn('latkrabang', {
    state: { self: at } as unknown as Stage['state'],
    entityPosition: () => at as ReturnType<Stage['entityPosition']>,
  });
  await loadExpansionScene(stage, stage.world);
  // The same house is drawn twice at the same place; the style alone decides whether it turns
  // faint.
  for (const style of [house.style, 'furniture']) drawExpansionBuilding(stage, { ...house, style } as MapBuilding);
  expect(sprites.map(([, alpha]) => alpha)).toEqual([0.25, 1]);
});

test.each([
  ['among the containers', -1.4, -1, 0.25],
  ['before them', -1.4, 0.3, 1],
  ['behind them, with their shoulders above', -1.4, -3.2, 1],
])('whoever stands %s is seen', async (_where, dx, dy, alpha) => {
  // The offsets count in tiles from the prop's own position. The third case is far enough back to
  // stick out above the lowered height that `drawExpansionProp` tests with, so the pile stays
  // solid.
  const pile = MAPS.port!.props[0]!;
  const at = { x: pile.x + dx, y: pile.y + dy };
  const { stage, sprites } = stageOn('port', {
    state: { self: at } as unknown as Stage['state'],
    entityPosition: () => at as ReturnType<Stage['entityPosition']>,
  });
  await loadExpansionScene(stage, stage.world);
  drawExpansionProp(stage, pile);
  expect(sprites[0]![1]).toBe(alpha);
});

test('a counter is drawn on the ground that it closes', async () => {
  const feet: [x: number, y: number][] = [];
  const sprite: Stage['sprite'] = (_key, x, y) => void feet.push([x, y]);
  const { stage } = stageOn('bangphlat-G-inside', { sprite });
  await loadExpansionScene(stage, stage.world);
  const counter = stage.world.buildings.find(({ style }) => style === 'furniture')!;
  drawExpansionBuilding(stage, counter);
  const { x, y, w, h } = counter;
  // The left and right corners of the ground diamond. The picture's foot belongs midway between
  // them, at the height of the near corner (x + w, y + h).
  const [left, right] = [stage.project(x, y + h).x, stage.project(x + w, y).x];
  expect(feet[0]![0]).toBeCloseTo((left + right) / 2);
  expect(feet[0]![1]).toBeCloseTo(stage.project(x + w, y + h).y);
});

test.each([
  ['no campaign', undefined, false, BLOCKADE_ART[0]],
  ['no crane art, while it lifts', { phase: 'lifting' }, false, BLOCKADE_ART[0]],
  ['no crane art, and the road open', { phase: 'open' }, false, BLOCKADE_ART[1]],
  [
    'the crane half way up',
    { phase: 'lifting', liftStartedAt: 0, serverTime: 150_000 },
    true,
    'expansion.crane-native-2',
  ],
])('the blockade with %s', async (_, expansionCommunity, crane, expected) => {
  const { stage, sprites } = stageOn('port', { state: { time: 0, expansionCommunity } as unknown as Stage['state'] });
  await loadExpansionScene(stage, stage.world);
  // `loadExpansionScene` fetches the blockade's pictures but not the crane's, so the crane is put
  // in by hand after loading.
  if (crane) {
    const frames = Array.from({ length: 4 }, () => picture('crane')) as HTMLImageElement[];
    stage.craneNative = { meta: { frames: [] }, frames };
    stage.images[expected] = picture('crane');
    stage.manifest.images[expected] = { path: 'crane', crop: [0, 0, 9, 9] };
  }
  drawExpansionBlockade(stage);
  expect(sprites.map(([key]) => key)).toEqual([expected]);
});

test('somebody whose picture did not come is left to plainer painters; a place without its art is refused', async () => {
  const { stage } = stageOn('bangphlat-2-inside');
  // The scene loader does not fetch NPC stills, so this picture is missing and the painter returns
  // false instead of throwing.
  const fon = objectsOn('bangphlat-2-inside').find(({ npc }) => npc) as WorldObject;
  expect(drawExpansionNpc(stage, fon)).toBe(false);
  // A prop's key is requested even if no art exists for it, so loading rejects with that key in
  // the message.
  const map = { ...MAPS.port!, props: [{ x: 1, y: 1, artKey: 'port-lighthouse' }] };
  await expect(loadExpansionScene(stage, map)).rejects.toThrow('building.port-lighthouse');
});

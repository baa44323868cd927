/*
 * Runs the painting of a map's ground against a fake renderer and a stubbed document, so that only
 * sizes, origins and calls matter. `arrival` builds the renderer and an `enter` that prepares the
 * port's ground, switches the world and lays it; `completeGround` then paints the panes around
 * that first part. The tests share `self` with the renderer's latest state, so changing its
 * `mapId` sends the player travelling in the middle of the work.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { getMap } from '../../../shared/world/world.ts';
import type { Renderer } from '../renderer.ts';
import { layBareGround } from './bare-ground.ts';
import { buildTerrain, completeGround, prepareGround } from './ground.ts';
import { groundArea } from './terrain.ts';

const port = getMap('port');
const market = getMap('market');

/** Somebody with a phone arrives at the port. */
function arrival() {
  const self = { mapId: port.id, x: 20, y: 20 };
  const renderer: Renderer = {
    width: 390,
    height: 800,
    zoom: 0.86,
    latestState: { self },
    world: market,
    images: {},
    manifest: { images: {} },
    terrainSurface: { prepare: vi.fn(async () => false) },
    terrainPanes: [],
    // Assigns a new pane array, so a reference to `terrainPanes` has to be taken after `enter`.
    dropTerrain: () => void Object.assign(renderer, { terrain: undefined, terrainInPart: undefined, terrainPanes: [] }),
  } as unknown as Renderer;
  // The ground is prepared while the world is still the market. `buildTerrain` then takes
  // `nextGround`, as its `mapId` matches the new world; otherwise it would paint the whole map in
  // one go.
  const enter = async (): Promise<void> => {
    await prepareGround(renderer, renderer.latestState!);
    renderer.world = port;
    buildTerrain(renderer);
  };
  return { renderer, self, enter };
}

const sizeOf = ({ terrain }: Renderer) => terrain && [terrain.width, terrain.height];

beforeEach(() => {
  // Any property read gives a function that returns the brush again, so chained calls work, and
  // `set` has to return true, as a refused assignment throws in modules.
  const brush = new Proxy({}, { get: () => () => brush, set: () => true });
  vi.stubGlobal('document', { createElement: () => ({ getContext: () => brush }) });
});

test('a map opens on what its player sees, and all of its ground follows', async () => {
  const { renderer, enter } = arrival();
  const { w, h } = groundArea(port);
  await enter();
  const [width, height] = sizeOf(renderer)!;
  expect([width! < w / 2, height! < h, renderer.terrainInPart]).toEqual([true, true, expect.anything()]);
  expect([await completeGround(renderer), renderer.terrainInPart]).toEqual([true, undefined]);
  const { terrain, terrainOrigin, terrainPanes } = renderer;
  const painted = [{ canvas: terrain!, origin: terrainOrigin }, ...terrainPanes];
  const isPainted = (x: number, y: number): boolean =>
    painted.some(({ canvas, origin }) => {
      // The origin is the negated corner of the painted area, so adding it turns isometric pixels
      // into canvas pixels.
      const [left, top] = [(x - y) * 36 + origin.x, (x + y) * 18 + origin.y];
      return left >= 0 && top >= 0 && left <= canvas.width && top <= canvas.height;
    });
  const bare: string[] = [];
  for (let y = 0; y <= port.height; y += 0.5)
    for (let x = 0; x <= port.width; x += 0.5) if (!isPainted(x, y)) bare.push(`${x},${y}`);
  expect(bare).toEqual([]);
});

test('a ground is completed once: asked for again, broken off by a trip, or after a pane has failed', async () => {
  const { renderer, self, enter } = arrival();
  const panes = (): string[] => renderer.terrainPanes.map(({ origin }) => `${origin.x},${origin.y}`);
  await enter();
  await completeGround(renderer);
  const all = panes();

  // Without this the port would count as painted, `prepareGround` would return early and
  // `buildTerrain` would paint all of it, leaving nothing to complete.
  renderer.dropTerrain();
  await enter();
  const { terrainPanes } = renderer;
  // The player leaves during the first push, so the loop ends with one pane laid. The others stay
  // in `waiting`, from which the next completion goes on.
  vi.spyOn(terrainPanes, 'push').mockImplementationOnce((pane) => {
    self.mapId = market.id;
    return terrainPanes.unshift(pane);
  });
  expect([await completeGround(renderer), panes().length]).toEqual([false, 1]);
  self.mapId = port.id;
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  vi.mocked(renderer.terrainSurface.prepare).mockClear();
  vi.spyOn(document, 'createElement').mockImplementationOnce(() => {
    throw new Error('No memory');
  });
  // Both calls await the same `completion`, hence the single `prepare` below.
  expect(await Promise.all([completeGround(renderer), completeGround(renderer)])).toEqual([true, true]);
  expect(panes()).toEqual(all);
  expect(renderer.terrainSurface.prepare).toHaveBeenCalledOnce();
});

test('whoever rides off before all of it is painted finds ground there, and where it is painted none is laid again', async () => {
  const { renderer, enter } = arrival();
  await enter();
  const laid = { drawImage: vi.fn(), save() {}, scale() {}, restore() {} };
  const layAt = (x: number, y: number): number => {
    laid.drawImage.mockClear();
    // Ignores its arguments and gives the screen position of tile (0, 0) with the player in the
    // middle of the screen: for (20, 20) that is (195, -219.2).
    const project = () => ({ x: 195 - (x - y) * 36 * 0.86, y: 400 - (x + y) * 18 * 0.86 });
    const iso = (dx: number, dy: number) => ({ x: (dx - dy) * 36, y: (dx + dy) * 18 });
    layBareGround(Object.assign(renderer, { ctx: laid, project, iso }) as unknown as Renderer);
    return laid.drawImage.mock.calls.length;
  };
  // The first part reaches 390 / 0.86 / 2 + 100, about 327 pixels, to either side. At (32, 8) the
  // view is 864 pixels further right and starts at about 637, wholly outside it.
  expect(layAt(20, 20)).toBe(0);
  // About as many tiles as a phone shows.
  expect(layAt(32, 8)).toBeGreaterThan(300);
});

test('a taxi that rides on while the ground is painted stays on it', async () => {
  const { renderer, enter } = arrival();
  const rideAt = (x: number) =>
    Object.assign(renderer, { latestState: { self: { mapId: port.id, x, y: 20, path: [{ x: 45, y: 20 }] } } });
  rideAt(4);
  // Not awaited yet, so that the taxi moves while the art loads. The area must come from the
  // latest state: from x = 4 the 30 tiles ahead end at x = 34, too early for the view at x = 40.
  const opened = enter();
  rideAt(16);
  await opened;
  const { terrain, terrainOrigin } = renderer;
  const seen = [16, 26, 40].map((x) => (x - 20) * 36 + terrainOrigin.x);
  expect(renderer.terrainInPart).toBeDefined();
  for (const middle of seen) {
    expect(middle - 390 / 0.86 / 2).toBeGreaterThan(0);
    expect(middle + 390 / 0.86 / 2).toBeLessThan(terrain!.width);
  }
});

test('whoever has travelled on gets nothing of the ground behind them', async () => {
  const { renderer, self, enter } = arrival();
  await enter();
  const seen = sizeOf(renderer);
  const rest = completeGround(renderer);
  self.mapId = market.id;
  expect([await rest, sizeOf(renderer)]).toEqual([false, seen]);
  // The port is already laid and the latest state names the market, so this returns before
  // painting.
  await prepareGround(renderer, { self: { ...self, mapId: port.id } } as Renderer['latestState'] & object);
  expect(renderer.nextGround).toBeUndefined();
});

/*
 * Checks the map modules without a page or a server: trips run on a fake state that the tests move
 * forward by hand, drawing and loading on bare objects. journey builds such a trip and records
 * what it sends; see changes the player, sets the time and lets the reply arrive, so a test reads
 * as a sequence of states. The atlas tests mix small invented networks with the real MAPS and
 * links, so a change of map data can fail them too.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import type { Fields } from '../../shared/types/commands.ts';
import { getMap, MAPS, WORLD_LINKS } from '../../shared/world/world.ts';
import { nextGate } from './atlas.ts';
import { areaAround, atlasAreaKind, buildAtlasNetwork } from './atlas-network.ts';
import { atlasLineHitsBox, atlasZoneCells, placeCityAtlasLabels } from './atlas-presentation.ts';
import { BANGKOK_REGIONS } from './bangkok-atlas-data.ts';
import { geometry, onMap, placesOf, placeSymbol } from './atlas-drawing.ts';
import { zoomAt } from './map-camera.ts';
import { mapPainting } from './map-paintings.ts';
import { createMapTravel, travelWith } from './map-travel.ts';

// Runs after a failed test as well, so fake timers and the stubbed Image do not leak into the next
// one.
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

describe('a trip', () => {
  // Maps are single letters in a row: the portal of a leads to b, that of b to c.
  const beyond = (mapId: string): string => String.fromCharCode(mapId.charCodeAt(0) + 1);

  // Replies are looked up by the target of the request. null means that nobody answers, and a
  // target without an entry is accepted.
  function journey(replies: Record<string, { ok: boolean } | null> = {}) {
    const sent: unknown[] = [];
    const state: any = { time: 10_000, self: { mapId: 'a' } };
    const page = { ready: true };
    const trip = createMapTravel({
      getState: () => state,
      ready: () => page.ready,
      route: (from, to) =>
        to === 'nowhere' ? [] : [{ id: `${from}-gate`, destination: { mapId: beyond(from) } } as never],
      send(type, data) {
        // Flattens the data, so a walk to 4, 5 is recorded as move, 4, 5.
        sent.push([type, ...Object.values(data!)]);
        const reply = replies[String((data as Fields<'interact'>).target)];
        return Promise.resolve(reply === null ? undefined : (reply ?? { ok: true }));
      },
    });
    // Time moves on by 100 ms unless given. The await lets a request made by this update handle
    // its reply before the caller continues.
    const see = async (more: object, time = state.time + 100): Promise<void> => {
      Object.assign(state.self, more);
      state.time = time;
      trip.update();
      await Promise.resolve();
    };
    return { sent, page, state, trip, see };
  }

  it('asks for one leg a map, rests after each warp, and acts once on arrival', async () => {
    const { sent, trip, see } = journey();
    const target = { x: 4, y: 5 };
    trip.start('c', target);
    // The trip holds its own copy of the point, so the last step still goes to x = 4.
    target.x = 99;
    await see({});
    // 1,400 ms after the warp is too early. At exactly 1,500 ms the next request goes out.
    await see({ mapId: 'b', lastWarp: 20_000 }, 21_400);
    expect(sent).toEqual([['interact', 'a-gate']]);
    await see({}, 21_500);
    await see({ mapId: 'c', lastWarp: 30_000 }, 31_500);
    // The accepted move has ended the trip, so one more state on the same map sends nothing.
    await see({});
    expect(sent).toEqual([
      ['interact', 'a-gate'],
      ['interact', 'b-gate'],
      ['move', 4, 5],
    ]);
  });

  // Each row wants to go to 9, 17, so ringside already stands on the target. With a path the
  // player is only passing, and may be sent back.
  const ringside = { mapId: 'fight77', x: 9, y: 17 };
  // The first row gets past hindrance, as its destination is another map; its message comes from
  // the empty route. The other messages come from hindrance, before a trip exists.
  it.each<[string, object, string, string | undefined]>([
    ['into a dungeon run', { mapId: 'shelter' }, 'sakura-run-7', 'ไม่มีทางเดินไปที่นั่น'],
    ['over the fence of the ring', { mapId: 'fight77', x: 7, y: 9.5 }, 'fight77', 'ไม่มีทางเดินไปที่นั่น'],
    ['to where they stand', ringside, 'fight77', 'คุณอยู่ใกล้ที่สุดเท่าที่เดินไปได้แล้ว'],
    ['back to where they pass', { ...ringside, path: [{ x: 4, y: 17 }] }, 'fight77', undefined],
    ['from a seat', { ...ringside, x: 16, resting: { phase: 'sitting' } }, 'fight77', 'ลุกขึ้นก่อนออกเดินทาง'],
    ['along the hall', { ...ringside, x: 16 }, 'fight77', undefined],
  ])('leads a player %s, or says why not', (_way, self, destination, why) => {
    const said: string[] = [];
    const state = { time: 10_000, self };
    const toast = (text: string) => said.push(text);
    const send = vi.fn(async () => ({ ok: true }));
    const page = { state, connected: true, renderer: { sceneReady: true }, toast, send };
    travelWith(page as never).start(destination, { x: 9, y: 17 });
    expect([said, send.mock.calls.length]).toEqual(why ? [[why], 0] : [[], 1]);
  });

  it('waits for the page, and ends with death, a refusal or no way', async () => {
    const waiting = journey();
    waiting.page.ready = false;
    waiting.trip.start('b', 'shop');
    expect(waiting.sent).toEqual([]);
    waiting.page.ready = true;
    // Death ends the trip for good: being alive again in the next state does not resume it.
    await waiting.see({ dead: true });
    await waiting.see({ dead: false });
    expect(waiting.sent).toEqual([]);

    const refused = journey({ 'a-gate': { ok: false } });
    // The player still stands on a when the refusal arrives, which ends the trip. Reaching b later
    // sends nothing.
    refused.trip.start('c');
    await refused.see({});
    await refused.see({ mapId: 'b' });
    // An empty route ends the trip within start, so the change to map d finds nothing to continue.
    refused.trip.start('nowhere');
    await refused.see({ mapId: 'd' });
    expect(refused.sent).toEqual([['interact', 'a-gate']]);
  });

  // The states are 100 ms apart, far below the 1,000 ms after which silence can count as a loss,
  // so a-gate is not repeated. Map b is where the gate leads; shelter is neither that nor the map
  // of the request, which ends the trip.
  it.each([
    ['goes on, without asking twice, once the player is beyond the gate', 'b', ['a-gate', 'b-gate']],
    ['ends where they fell and woke up elsewhere', 'shelter', ['a-gate']],
  ])('a leg that nobody answered %s', async (_, mapId, gates) => {
    const { sent, trip, see } = journey({ 'a-gate': null });
    trip.start('d');
    await see({});
    await see({});
    await see({ mapId });
    await see({});
    expect(sent).toEqual(gates.map((gate) => ['interact', gate]));
  });

  it('a request that got lost is repeated once the player is seen standing still, also for the last steps', async () => {
    const lost = { 'a-gate': null, shop: null };
    const { sent, trip, see } = journey(lost);
    trip.start('b', 'shop');
    await see({});
    await see({});
    // 1,400 ms have passed since the silence noted at 10,100, but the path shows that the request
    // was heard.
    await see({ path: [{ x: 1, y: 1 }] }, 11_500);
    expect(sent).toHaveLength(1);
    // The path is gone and the silence is still old enough, so the gate is requested again.
    await see({ path: [] }, 11_600);
    await see({ mapId: 'b' }, 11_700);
    // journey reads this same object, so shop answers from now on. At 13,000 the silence noted at
    // 11,700 is 1,300 ms old, the request is repeated and accepted, and the trip is over before
    // 15,000.
    Object.assign(lost, { shop: undefined });
    await see({}, 13_000);
    await see({}, 15_000);
    expect(sent).toEqual(['a-gate', 'a-gate', 'shop', 'shop'].map((target) => ['interact', target]));

    // Whoever takes over meanwhile goes nowhere.
    const left = journey({ 'a-gate': null });
    left.trip.start('c');
    await left.see({});
    left.trip.cancel();
    // The silence is old enough for a repeat by now; only the cancelled trip prevents it.
    await left.see({}, 20_000);
    expect(left.sent).toHaveLength(1);
  });

  it('a late refusal of an older trip leaves the newer one alone', async () => {
    const { sent, trip, see } = journey({ 'a-gate': { ok: false } });
    trip.start('c');
    // The player is already on map a, so this trip skips the portals and asks for the shop at
    // once.
    trip.start('a', 'shop');
    expect(sent).toEqual([
      ['interact', 'a-gate'],
      ['interact', 'shop'],
    ]);
    // The point is looked at only on the last map: a-gate is still requested, and on arrival in b
    // the NaN ends the trip without a move.
    trip.start('b', { x: NaN, y: 1 });
    await see({ mapId: 'b' });
    expect(sent).toHaveLength(3);
  });
});

it('zooming keeps the point under the anchor, and stops at its limits', () => {
  const canvas: any = { width: 720, height: 440 };
  const map = getMap('street');
  const anchor = { x: 200, y: 130 };
  const before = onMap(geometry(canvas, map), anchor);
  // Starts from the camera that cameraOf gives a canvas without atlasView, so both readings differ
  // only by the zoom.
  canvas.atlasView = zoomAt({ zoom: 1, x: 0, y: 0 }, 1.9, anchor.x, anchor.y);
  const after = onMap(geometry(canvas, map), anchor);
  expect(after.x).toBeCloseTo(before.x);
  expect(after.y).toBeCloseTo(before.y);
  const closest = { zoom: 3, x: 7, y: 8 };
  // The wanted 4 is clamped to 3, the ratio becomes 1, and x comes out as 50 - (50 - 7) = 7 again.
  expect(zoomAt(closest, 4, 50, 60)).toEqual(closest);
});

it('marks places by what they offer, and knows the first gate of a way', () => {
  const signs = new Map(placesOf('shelter').map((place) => [place.id, placeSymbol(place)]));
  expect([signs.get('inn-entry'), signs.get('medic')]).toEqual(['☾', '✚']);
  // Plain objects inherit a key named constructor, so an unguarded lookup by id would find a
  // function instead of a sign.
  expect(placeSymbol({ id: 'constructor', kind: 'x' })).toBe('◆');
  expect(nextGate('shelter', 'hospital')?.mapId).toBe('shelter');
  expect(nextGate('shelter', 'shelter')).toBeUndefined();
});

describe('the atlas', () => {
  it('joins areas by their links, whatever stands between them', () => {
    const { nodes, edges } = buildAtlasNetwork(BANGKOK_REGIONS, MAPS, WORLD_LINKS);
    const linked = new Set(edges.flatMap(({ a, b }) => [a, b]));
    // Lists the areas that are closed or have no edge, so a failure shows which ones they are.
    expect(nodes.filter(({ id, open }) => !open || !linked.has(id))).toEqual([]);
    // The way to Bangkok Noi leads over the roof of the shelter, which has no map of its own.
    expect(edges).toContainEqual(expect.objectContaining({ a: 'nonthaburi', b: 'bangkoknoi' }));

    const region = { x: 0.5, y: 0.5, title: '', subtitle: '', icon: '' };
    // The hut lies in a, so its link to b counts as one between a and b and joins route 1, while
    // the link from a to the hut stays within one area and gives no edge. loop is its own parent:
    // the search for its area has to end, and finds none.
    const maps: any = { a: {}, b: {}, hut: { indoor: true, parent: 'a' }, loop: { indoor: true, parent: 'loop' } };
    const links = ['a b 1', 'hut b 2', 'a hut 3', 'loop b 4'].map((row) => {
      const [a, b, id] = row.split(' ');
      return { a, b, ids: [id, ''] } as never;
    });
    expect(buildAtlasNetwork({ a: region, b: region, planned: region }, maps, links).edges).toEqual([
      { id: '1', a: 'a', b: 'b', routeIds: ['1', '2'] },
    ]);
  });

  // The set holds the regions that have a map. A region is its own area, and a room belongs to the
  // region it is reached from, as inn-inside does to shelter.
  it.each([
    ['street', 'street'],
    ['inn-inside', 'shelter'],
    ['bangphlat-4-inside', 'nonthaburi'],
    ['sakura-dojo', 'khlongtoei'],
    ['sakura-run-1', 'khlongtoei'],
    ['dojo-courier-room', 'street'],
    ['factory-rasa-room', 'pathumthani'],
  ])('finds somebody in %s in the area %s', (mapId, area) =>
    expect(areaAround(mapId, new Set(Object.keys(BANGKOK_REGIONS).filter((id) => MAPS[id])))).toBe(area),
  );

  // The safe zone wins over a low level. Of the dangerous ones, a range up to 2 is for beginners,
  // while one up to 3, or none, is not.
  it.each([
    [undefined, 'planned'],
    [{ zone: 'safe', levelRange: [1, 5] }, 'safe'],
    [{ zone: 'pve', levelRange: [1, 2] }, 'beginner'],
    [{ zone: 'pve', levelRange: [2, 3] }, 'pve'],
    [{ zone: 'pve' }, 'pve'],
  ])('calls %j %s', (map, kind) => expect(atlasAreaKind(map as never)).toBe(kind));

  it('cuts the city into the districts nearest to each area', () => {
    const nodes = [
      { id: 'west', x: 0.25, y: 0.5 },
      { id: 'east', x: 0.75, y: 0.5 },
    ];
    // On a board of 100 by 50 the nodes lie at x = 25 and 75, so the border runs halfway between
    // them at 50.
    const corners = atlasZoneCells(nodes, 100, 50).map(({ points }) => points.join(' '));
    expect(corners).toEqual(['0,0 50,0 50,50 0,50', '50,0 100,0 100,50 50,50']);
  });

  it('knows when a road runs through a name', () => {
    const box = { x: 10, y: 10, w: 20, h: 10 };
    const across = (y: number, padding: number): boolean => atlasLineHitsBox({ x: 0, y }, { x: 50, y }, box, padding);
    // The box reaches from y = 10 to 20. A padding of 9 moves its upper edge to 1, so a line at 2
    // hits and one at 0 misses.
    expect([across(2, 9), across(0, 9), across(15, 0)]).toEqual([true, false, true]);
    // Ends exactly on the left edge, and touching counts as a hit.
    expect(atlasLineHitsBox({ x: 0, y: 15 }, { x: 10, y: 15 }, box)).toBe(true);
  });

  it('writes names under their pins, clear of pictures, roads and the edge of what is seen', () => {
    const item = { id: 'town', x: 500, y: 500, width: 60, height: 26 };
    const bounds = { width: 1000, height: 1000 };
    const place = (roads: Parameters<typeof placeCityAtlasLabels>[2], viewport?: any) =>
      placeCityAtlasLabels([item], [item], roads, { ...bounds, viewport })[0]!;
    expect(place([])).toMatchObject({ dx: 0, dy: 40, collision: 0 });
    // The road passes at 545, close to the usual place of the name at 500 + 40, so the name moves
    // further down.
    const moved = place([{ a: { x: 0, y: 545 }, b: { x: 1000, y: 545 } }]);
    expect([moved.collision, moved.dy > 40]).toEqual([0, true]);
    // The view begins only 10 to the left of the pin, too little for half of a name 60 wide, so it
    // moves right.
    expect(place([], { x: 490, y: 400, w: 300, h: 300 }).dx).toBeGreaterThan(0);
    // A view 40 wide has no room for the name at all: it keeps its usual place, and the collision
    // is Infinity.
    expect(place([], { x: 480, y: 480, w: 40, h: 40 })).toMatchObject({ dx: 0, dy: 40, collision: Infinity });
  });
});

it('is painted in the end, though the line dropped while its painting was loaded', async () => {
  vi.useFakeTimers();
  const decode = vi.fn(async () => {});
  // Only the first call fails; later ones fall back to the decode that succeeds.
  decode.mockRejectedValueOnce(new Error('offline'));
  vi.stubGlobal(
    'Image',
    class {
      /**
       * The images share one mock, so its calls are counted across both attempts.
       */
      decode = decode;
    },
  );
  // The bare canvas has no isConnected, so its redraw is not called when the painting is ready.
  // The second mapPainting call looks for the result instead.
  const draw = async (): Promise<unknown> => {
    mapPainting('street', {} as HTMLCanvasElement, () => {});
    await vi.advanceTimersByTimeAsync(100);
    return mapPainting('street', {} as HTMLCanvasElement, () => {});
  };
  expect(await draw()).toBeUndefined();
  await vi.advanceTimersByTimeAsync(5000);
  expect(await draw()).toBeDefined();
  // One failed and one successful load; asking again for a loaded painting decodes nothing.
  expect(decode).toHaveBeenCalledTimes(2);
});

import { describe, expect, it } from 'vitest';
import { getMap } from '../../shared/world/world.ts';
import { nextGate } from './atlas.ts';
import { geometry, onMap, placesOf, placeSymbol } from './atlas-drawing.ts';
import { zoomAt } from './map-camera.ts';
import { createMapTravel } from './map-travel.ts';

describe('a trip', () => {
  function journey(replies: Record<string, { ok: boolean }> = {}) {
    const sent: unknown[] = [];
    const state: any = { time: 10_000, self: { mapId: 'a' } };
    const page = { ready: true };
    const trip = createMapTravel({
      getState: () => state,
      ready: () => page.ready,
      route: (from, to) => (to === 'nowhere' ? [] : [{ id: `${from}-gate` } as never]),
      send(type, data) {
        sent.push([type, ...Object.values(data)]);
        return Promise.resolve(replies[String(data.target)] ?? { ok: true });
      },
    });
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
    target.x = 99;
    await see({});
    await see({ mapId: 'b', lastWarp: 20_000 }, 21_400);
    expect(sent).toEqual([['interact', 'a-gate']]);
    await see({}, 21_500);
    await see({ mapId: 'c', lastWarp: 30_000 }, 31_500);
    await see({});
    expect(sent).toEqual([
      ['interact', 'a-gate'],
      ['interact', 'b-gate'],
      ['move', 4, 5],
    ]);
  });

  it('waits for the page, and ends with death, a refusal or no way', async () => {
    const waiting = journey();
    waiting.page.ready = false;
    waiting.trip.start('b', 'shop');
    expect(waiting.sent).toEqual([]);
    waiting.page.ready = true;
    await waiting.see({ dead: true });
    await waiting.see({ dead: false });
    expect(waiting.sent).toEqual([]);

    const refused = journey({ 'a-gate': { ok: false } });
    refused.trip.start('c');
    await refused.see({});
    await refused.see({ mapId: 'b' });
    refused.trip.start('nowhere');
    await refused.see({ mapId: 'd' });
    expect(refused.sent).toEqual([['interact', 'a-gate']]);
  });

  it('a late refusal of an older trip leaves the newer one alone', async () => {
    const { sent, trip, see } = journey({ 'a-gate': { ok: false } });
    trip.start('c');
    trip.start('a', 'shop');
    expect(sent).toEqual([
      ['interact', 'a-gate'],
      ['interact', 'shop'],
    ]);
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
  canvas.atlasView = zoomAt({ zoom: 1, x: 0, y: 0 }, 1.9, anchor.x, anchor.y);
  const after = onMap(geometry(canvas, map), anchor);
  expect(after.x).toBeCloseTo(before.x);
  expect(after.y).toBeCloseTo(before.y);
  const closest = { zoom: 3, x: 7, y: 8 };
  expect(zoomAt(closest, 4, 50, 60)).toEqual(closest);
});

it('marks places by what they offer, and knows the first gate of a way', () => {
  const signs = new Map(placesOf('shelter').map((place) => [place.id, placeSymbol(place)]));
  expect([signs.get('inn-entry'), signs.get('medic')]).toEqual(['☾', '✚']);
  expect(placeSymbol({ id: 'constructor', kind: 'x' })).toBe('◆');
  expect(nextGate('shelter', 'hospital')?.mapId).toBe('shelter');
  expect(nextGate('shelter', 'shelter')).toBeUndefined();
});

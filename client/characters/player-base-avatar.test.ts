/*
 * Tests the base painter with invented art whose pictures carry their paths, so that a list of
 * drawn names shows which frame was chosen and in what order. The cases cover the refusal of
 * incomplete catalogs, the choice of frame by time, direction and action, the standing figure
 * shown during loading, and the place of the pouch.
 */
import { expect, test, vi } from 'vitest';
import { loadSprite } from '../renderer/sprite-loader.ts';
import { clip, everyWay, frame, notingCanvas, person, picture } from './art.fixture.ts';
import { GoldPouchPainter } from './gold-pouch-avatar.ts';
import { type BaseCatalog, checkBaseCatalog, PlayerBasePainter } from './player-base-avatar.ts';

vi.mock('../renderer/sprite-loader.ts', () => ({
  loadSprite: vi.fn(async (art: { path: string }) => picture(art.path)),
}));

/**
 * Both bodies share the same paths, so the painter's map, which is keyed by path, holds each frame
 * once for the two of them.
 */
const skin = () => ({
  height: 100,
  idle: everyWay((way) => frame(`idle ${way}`)),
  walk: everyWay((way) => clip(`walk ${way}`, 8)),
  attack: everyWay((way) => clip(`punch ${way}`, 8)),
  duration: everyWay(() => 800),
});
const catalog = (): BaseCatalog => ({
  provider: 'PixelLab',
  visualReview: true,
  scope: 'base-idle-walk-unarmed-attack',
  skins: { male: skin(), female: skin() },
});

test.each<[string, (art: BaseCatalog) => void, string | undefined]>([
  ['whole', () => {}, undefined],
  ['not looked at', (art) => (art.visualReview = false), 'ตัวละครพื้นฐานยังไม่พร้อม'],
  ['seven steps', ({ skins }) => skins.female.walk.west.pop(), 'ท่าเดินตัวละครไม่ครบ'],
  ['a blow without digest', ({ skins }) => delete skins.male.attack!.north[0]!.sha256, 'ท่าต่อสู้มือเปล่าไม่ครบ'],
  ['a body without height', ({ skins }) => (skins.male.height = 0), 'ท่าเดินตัวละครไม่ครบ'],
])('base art: %s', (_, change, refused) => {
  const art = catalog();
  change(art);
  if (refused) expect(() => checkBaseCatalog(art)).toThrow(refused);
  else checkBaseCatalog(art);
});

const punch = { type: 'attack', at: 1000, until: 1800 };

// With 800 ms for eight steps, 1150 ms is step 11.5, which is rounded down and wraps to 3. The
// blow lasts from 1000 to 1800, so 900 is held at its first frame and 1799.99 gives the last one,
// 7.
test.each([
  ['stands', {}, 'west', 1000, 'idle west'],
  ['walks', { walking: true }, 'west', 1150, 'walk west 3'],
  ['looks nowhere', {}, 'up', 1000, 'idle south'],
  ['lifts the fist before the blow began', { action: punch }, 'east', 900, 'punch east 0'],
  ['ends the blow', { action: punch }, 'east', 1799.99, 'punch east 7'],
  ['swings a weapon', { action: punch, equipmentVisuals: { weapon: { type: 'bat' } } }, 'east', 1400, 'idle east'],
])('a player who %s', (_, who, direction, now, expected) => {
  const { frame: shown } = new PlayerBasePainter(catalog()).frameRecord(
    person(who),
    direction,
    'walking' in who,
    now,
    now,
  );
  expect(shown.path).toBe(expected);
});

test('whoever appears is seen as they stand, until the rest of them has come', async () => {
  const reply = async () => ({ ok: true, json: async () => catalog() }) as Response;
  vi.stubGlobal('fetch', vi.fn(reply));
  vi.spyOn(GoldPouchPainter, 'load').mockResolvedValue(undefined as never);
  const painter = await PlayerBasePainter.load({ lazy: true });
  vi.unstubAllGlobals();
  // Only the standing frames have come: one for each of eight directions.
  await vi.waitFor(() => expect(painter.images.size).toBe(8));
  const { ctx, drawn } = notingCanvas();
  const seen = (): void => painter.paint(ctx, person({ walking: true }), 0, 0, 94, 'west', 0, 0);
  seen();
  // The first paint asked for the rest: one standing, eight walking and eight attack frames for
  // each direction make 17.
  await vi.waitFor(() => expect(painter.images.size).toBe(8 * 17));
  seen();
  expect(drawn).toEqual(['idle west', 'walk west 0']);
});

test('a lost pouch keeps nobody out of the picture; a worn one lies behind or before its wearer', async () => {
  const bag = { equipmentVisuals: { bag: { type: 'pouch' } } };
  const rotations = everyWay((way) => ({ ...frame(`pouch ${way}`), size: [40, 100] as [number, number] }));
  const painter = new PlayerBasePainter(
    catalog(),
    new Map(),
    new GoldPouchPainter({ items: { pouch: { rotations } } }),
  );
  // The body must load regardless, so the rejection has to hit the pouch, which `prepare` requests
  // first.
  vi.mocked(loadSprite).mockRejectedValueOnce(new Error('lost'));
  await painter.prepare(person(bag));
  expect(painter.images.size).toBe(8 * 17);

  await painter.prepare(person(bag));
  const { ctx, drawn } = notingCanvas();
  painter.paint(ctx, person(bag), 0, 0, 94, 'south');
  painter.paint(ctx, person(bag), 0, 0, 94, 'east');
  // Facing south, the pouch is drawn before the body, and facing east after it, each time with the
  // art of the opposite direction.
  expect(drawn).toEqual(['pouch north', 'idle south', 'idle east', 'pouch west']);
});

/*
 * Checks which enemies survive the loading of the catalogues and which picture is painted at a
 * given moment. Skins are built with clips whose paths spell out movement, direction and frame,
 * and the sprite loader is replaced by one that returns a picture named after the path. The
 * recording canvas can then be compared with plain text such as 'walk south 1'.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { answering, clip, everyWay, frame, notingCanvas, person, picture } from './art.fixture.ts';
import { type EnemySkin, ZombiePainter } from './zombie-avatar.ts';

vi.mock('../renderer/sprite-loader.ts', () => ({
  loadSprite: vi.fn(async (art: { path: string }) => picture(art.path)),
}));

const MAIN = '/assets/zombies-v5/catalog.json';
const EXPANSION = '/assets/expansion-enemy-clips-v1/catalog.json';
const SIGNATURES = '/assets/expansion-boss-specials-v1/native-catalog.json';

/**
 * A skin that passes as reviewed, with the given number of walking frames and no attack.
 */
const skin = (steps: number, more: Partial<EnemySkin> = {}): EnemySkin => ({
  provider: 'PixelLab',
  visualReview: true,
  height: 100,
  idle: everyWay((way) => frame(`idle ${way}`)),
  walk: everyWay((way) => clip(`walk ${way}`, steps)),
  ...more,
});
/**
 * Adds what an expansion enemy must have: the design revision, eight attack frames and a frame of
 * impact for each direction.
 */
const fighter = (steps = 8): EnemySkin =>
  skin(steps, {
    attackDesignRevision: 'zombie-r2',
    attack: everyWay((way) => clip(`strike ${way}`, 8)),
    attackImpactFrames: everyWay(() => 3),
  });
/**
 * The five steps of 'zombie-blurry' are neither 4 nor 8, so it is expected to be dropped without
 * an error.
 */
const whole = {
  [MAIN]: { skins: { 'zombie-slow': skin(4), 'zombie-blurry': skin(5) } },
  [EXPANSION]: { skins: { 'boss-crane': fighter() } },
  [SIGNATURES]: { complete: true, reviewedClips: 60, specials: {} },
};

afterEach(() => void vi.unstubAllGlobals());

test.each([
  ['everything is there', {}, ['zombie-slow', 'boss-crane']],
  ['the server has no list: every enemy is left to older pictures', { [MAIN]: 503 }, []],
  ['no list of the western enemies', { [EXPANSION]: 404 }, 'Expansion enemy catalog unavailable'],
  [
    'a boss with gaps',
    { [EXPANSION]: { skins: { 'boss-crane': fighter(4) } } },
    'Incomplete reviewed enemy boss-crane',
  ],
  [
    'a signature is missing',
    { [SIGNATURES]: { complete: true, reviewedClips: 59 } },
    'Native boss signature animations incomplete',
  ],
])('%s', async (_, change, expected) => {
  vi.stubGlobal('fetch', answering({ ...whole, ...change }));
  // Success becomes a list of names and failure its message, so one comparison serves both kinds
  // of row.
  const found = await ZombiePainter.load({ lazy: true }).then(
    ({ catalog }) => Object.keys(catalog.skins),
    (error: Error) => error.message,
  );
  expect(found).toEqual(expected);
});

test('a list that did not come is asked for again when the next scene is prepared', async () => {
  const painter = await ZombiePainter.load({ defer: true });
  // Deferred loading leaves this flag alone, so the test sets it itself.
  painter.deferredCatalog = true;
  vi.stubGlobal('fetch', answering({ ...whole, [MAIN]: 503 }));
  await expect(painter.prepareEntities([{ skinId: 'zombie-slow' }])).rejects.toThrow();
  vi.stubGlobal('fetch', answering(whole));
  await painter.prepareEntities([{ skinId: 'zombie-slow' }], { full: true });
  // Eight standing frames and four steps in each of eight directions make 40; this skin has no
  // attack or signature to add.
  expect(painter.images.size).toBe(8 + 8 * 4);
});

/**
 * The wind-up lasts from 1000 to 1300 and the recovery from 1300 to 1800.
 */
const blow = { type: 'attack', at: 1000, strikeAt: 1300, until: 1800 };
const special = { ...blow, special: 'slam' };
const charge = { ...blow, skill: 'charge', charge: { startsAt: 1100 } };
const SPECIALS = {
  'boss-crane': { frames: { south: clip('slam', 10) }, impactFrames: { south: 5 }, heights: { south: 100 } },
};

// Times sit at the edges of frames. With four steps in 1240 ms, 311 is just past the first quarter
// and gives step 1. In the charge, 1200 / 1240 of eight steps is 7.7, hence step 7. A moment
// before the strike still shows frame 2, and the strike itself frame 3.
test.each([
  ['stands', { kind: 'slow' }, 0, 'idle south'],
  ['takes four steps in a cycle', { kind: 'slow', walking: true }, 311, 'walk south 1'],
  ['winds up standing where there is no attack clip', { kind: 'slow', action: blow }, 1100, 'idle south'],
  ['strikes with one round of steps', { kind: 'slow', action: blow }, 1675, 'walk south 3'],
  ['winds up', { skinId: 'boss-crane', action: blow }, 1299, 'strike south 2'],
  ['hits when the server says so', { skinId: 'boss-crane', action: blow }, 1300, 'strike south 3'],
  ['recovers', { skinId: 'boss-crane', action: blow }, 1799, 'strike south 7'],
  ['is done', { skinId: 'boss-crane', action: blow }, 1800, 'idle south'],
  ['runs in a charge', { skinId: 'boss-crane', action: charge }, 1200, 'walk south 7'],
  ['strikes out of a charge', { skinId: 'boss-crane', action: charge }, 1300, 'strike south 3'],
  ['shows its signature', { skinId: 'boss-crane', action: special }, 1300, 'slam 5'],
  ['has none of its own and rests', { kind: 'boss', action: special }, 1300, 'idle south'],
  ['whose art is not there yet looks like another', { kind: 'ghost' }, 0, 'idle south'],
])('an enemy %s', (_, enemy, now, expected) => {
  const skins = { 'zombie-slow': skin(4), 'zombie-brute': skin(8), 'boss-crane': fighter() };
  const images = new Map();
  const frames = [Object.values(skins), Object.values(SPECIALS)].flat();
  // Uses the replacer only to visit every nested path and register a picture for it. It returns
  // the value unchanged, so the walk goes on into deeper records.
  JSON.stringify(frames, (key, value) => (key === 'path' && images.set(value, picture(value)), value));
  const painter = new ZombiePainter({ skins, specials: SPECIALS }, images);
  const { ctx, drawn } = notingCanvas();
  const painted = painter.paintReady(ctx, person(enemy), 0, 0, 94, 'south', now, now);
  expect([painted, drawn[0]]).toEqual([true, expected]);
});

test.each([
  ['turns', { kind: 'slow' }],
  ['strikes', { skinId: 'boss-crane', action: blow }],
  ['was a player a moment ago', { kind: 'boss' }],
])('an enemy who %s before that side has come shows one that is there', (_, enemy) => {
  // No brute is listed, so the last case has no skin of its own and must borrow a frame from
  // another enemy.
  const skins = { 'zombie-slow': skin(4), 'boss-crane': fighter() };
  // Only one standing picture is loaded, so each case has to fall back from north-west to south.
  const painter = new ZombiePainter({ skins }, new Map([['idle south', picture('idle south')]]));
  const { ctx, drawn } = notingCanvas();
  expect(painter.paintReady(ctx, person(enemy), 0, 0, 94, 'north-west', 1200, 1200)).toBe(true);
  expect(drawn).toEqual(['idle south']);
});

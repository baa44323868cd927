/*
 * Covers which frame `NpcPainter` chooses, how it reads catalogues of their own, what it draws
 * while pictures are absent and which casts `load` accepts. Paths serve as names: a clip's frames
 * are called by its name and index, so an expected `work 2` tells both the rule that won and the
 * frame it reached. Sprites come from a stub, and tests that read catalogues replace `fetch` with
 * answers by URL.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { CharacterView } from '../renderer/surface.ts';
import { answering, clip, frame, notingCanvas, person, picture } from './art.fixture.ts';
import { NpcPainter, type NpcSkin } from './npc-avatar.ts';

vi.mock('../renderer/sprite-loader.ts', () => ({
  loadSprite: vi.fn(async (art: { path: string }) => picture(art.path)),
}));

/**
 * The defaults satisfy the checks in `load` and `isReviewed`. `more` replaces whole fields, so `{
 * walk: {} }` takes all steps away.
 */
const skin = (more: Partial<NpcSkin> = {}): NpcSkin => ({
  provider: 'PixelLab',
  sourceReviewed: true,
  motionReviewed: true,
  height: 100,
  source: frame('source'),
  idle: { south: frame('idle') },
  walk: { south: clip('step', 8) },
  ...more,
});
const MEDIC = '/assets/medic-nid-v1/catalog.json';
const COOK = '/assets/mali-cooking-v1/catalog.json';
/**
 * `frames` has to be filled for the catalogue to be accepted, but only `skin` is used; its source
 * `nid` shows whose skin is in place.
 */
const medic = { reviewed: true, provider: 'PixelLab', frames: clip('care', 8), skin: skin({ source: frame('nid') }) };

afterEach(() => void vi.unstubAllGlobals());

/**
 * The hit falls in the middle, 400 ms after the start and 400 ms before the end.
 */
const blow = { type: 'attack', at: 1000, strikeAt: 1400, until: 1800 };
/**
 * The clips differ in name and length, so that a wrong choice of gesture shows in the path.
 */
const gesture = { south: clip('wave', 5), 'south-east': clip('turn', 4), work: clip('work', 8) };

// Columns: name, entity, changes to the skin, time and expected path. At 1399 the blow is still
// before contact, min(3, floor(399 / 400 × 4)) = 3, and at 1400 it is at frame 4. The merchant's
// five frames make a cycle of eight steps, so step 7 is frame 8 - 7 = 1. Walking at speed 2 for 80
// ms gives 80 × 2 / 640 × 8 = 2.
test.each<[string, object, Partial<NpcSkin>, number, string | undefined]>([
  [
    'stands still on the map, whatever they do',
    { mapNpcStill: true, action: blow },
    { storyAttack: clip('hit', 6) },
    1400,
    'idle',
  ],
  ['compounds medicine', { id: 'pharmacy-crafter' }, { gesture }, 250, 'work 2'],
  ['nurses at her own pace', { id: 'medic' }, { gesture, workFrameMs: 50 }, 250, 'work 5'],
  [
    'defends in a story, before the blow',
    { npcDefender: true, action: blow },
    { storyAttack: clip('hit', 6) },
    1399,
    'hit 3',
  ],
  [
    'defends in a story, at the blow',
    { npcDefender: true, action: blow },
    { storyAttack: clip('hit', 6) },
    1400,
    'hit 4',
  ],
  ['gives a quest', { kind: 'dojo-story-npc' }, { gesture }, 700, 'wave 2'],
  [
    'guards with a baton',
    { kind: 'camp-guard', action: blow },
    { batonAttack: { south: clip('baton', 8) } },
    1799,
    'baton 7',
  ],
  ['waits beside the truck', { skinId: 'supply-delivery-v1' }, { gesture }, 0, 'source'],
  ['unloads the truck', { skinId: 'supply-delivery-v1' }, { gesture }, 120, 'turn 1'],
  ['shows wares', { skinId: 'merchant-market-v1' }, { gesture }, 350 * 4, 'wave 4'],
  ['shows them back again', { skinId: 'merchant-market-v1' }, { gesture }, 350 * 7, 'wave 1'],
  ['builds the city', { skinId: 'city-builder-v1' }, { gesture }, 220, 'work 1'],
  ['walks as fast as they travel', { walking: true, roaming: true, speed: 2 }, {}, 80, 'step 2'],
  ['has no steps that way', { walking: true }, { walk: {} }, 0, undefined],
  ['has no stance that way', {}, { idle: {} }, 0, 'source'],
])('somebody who %s', (_, who, more, time, expected) => {
  const entity = person({ skinId: 'npc-1', ...who });
  // Some rows bring a `skinId` of their own, so the catalogue is keyed by the finished entity.
  const painter = new NpcPainter({ skins: { [entity.skinId!]: skin(more) } });
  expect(painter.frame(entity, 'south', time)?.path).toBe(expected);
});

test('the cook cooks once her frames are there', async () => {
  vi.stubGlobal('fetch', answering({ [COOK]: { reviewed: true, frames: clip('cook', 40) } }));
  const cook = person({ id: 'restaurant', skinId: 'npc-9' });
  const painter = new NpcPainter({ skins: { 'npc-9': skin() } });
  // Until `prepare` has read the cooking frames, the cook's rule doesn't apply and she stands
  // idle. Afterwards 250 ms at 125 ms a frame gives frame 2.
  expect(painter.frame(cook, 'south', 250)?.path).toBe('idle');
  await painter.prepare([cook]);
  expect(painter.frame(cook, 'south', 250)?.path).toBe('cook 2');
});

test('art of their own is asked for again after a failure, costs nobody else, and outlasts a map package', async () => {
  const painter = new NpcPainter({ skins: { 'npc-1': skin(), 'npc-28': skin() } });
  const nid = { id: 'medic', skinId: 'npc-28' };
  // Empty `frames` make the catalogue unacceptable. That rejects the call that includes the medic,
  // while the next one, without her, succeeds.
  vi.stubGlobal('fetch', answering({ [MEDIC]: { ...medic, frames: [] } }));
  await expect(painter.prepare([nid])).rejects.toThrow('Medic art needs review');
  await painter.prepare([{ skinId: 'npc-1' }]);

  // The failed reading wasn't kept, so this `prepare` fetches again.
  vi.stubGlobal('fetch', answering({ [MEDIC]: medic }));
  await painter.prepare([nid]);
  // Stands for a map package that overwrites the skin. The next `prepare` puts the medic's own
  // back, even though she isn't in its list.
  painter.catalog.skins['npc-28'] = skin();
  await painter.prepare([{ skinId: 'npc-1' }]);
  expect(painter.catalog.skins['npc-28']?.source?.path).toBe('nid');
});

test('while a picture is on its way the nearest one that is there is drawn', () => {
  const images = new Map([['source', picture('source')]]);
  const painter = new NpcPainter({ skins: { 'npc-1': skin({ age: 12 }) } }, images);
  const { ctx, drawn, places } = notingCanvas();
  const show = (who: Partial<CharacterView>, time = 0): void =>
    painter.paint(ctx, person({ skinId: 'npc-1', ...who }), 0, 0, 100, 'south', time);
  // In turn: idle isn't there, so the source is drawn; step 0 is there; step 1 isn't, so the last
  // picture stays; a still NPC passes over that last picture and gets the source.
  show({});
  images.set('step 0', picture('step 0'));
  show({ walking: true });
  show({ walking: true }, 80);
  show({ mapNpcStill: true });
  expect(drawn).toEqual(['source', 'step 0', 'step 0', 'source']);
  // Age 12 makes the height 72, so the scale is 0.72: a width of 40 becomes 28.8, centred on x,
  // with the feet at y = 0.
  expect(places[0]!.slice(4)).toEqual([-20 * 0.72, -72, 40 * 0.72, 72]);
  expect(() => painter.height(person({ id: 'stranger', skinId: 'npc-2' }), 94)).toThrow('Unassigned NPC: stranger');
});

// Only the skins asked for are checked, so the empty `npc-3` does no harm in the first row.
// Without a list, the three skins fall short of fifty.
test.each([
  ['exactly those who are asked for', ['npc-1', 'npc-2'], ['npc-1', 'npc-2', 'npc-3']],
  ['not with one missing', ['npc-1', 'npc-9'], 'ชุด NPC ต้องมีภาพต้นฉบับที่ตรวจแล้วครบ 50 ตัว'],
  ['the whole cast is fifty', undefined, 'ชุด NPC ต้องมีภาพต้นฉบับที่ตรวจแล้วครบ 50 ตัว'],
])('a cast: %s', async (_, skinIds, expected) => {
  const url = '/assets/full-skins-v4/npc-catalog.json';
  vi.stubGlobal('fetch', answering({ [url]: { skins: { 'npc-1': skin(), 'npc-2': skin(), 'npc-3': {} } } }));
  // Both outcomes become plain values, so one comparison serves accepted and refused casts.
  const found = await NpcPainter.load({ lazy: true, skinIds }).then(
    ({ catalog }) => Object.keys(catalog.skins),
    (error: Error) => error.message,
  );
  expect(found).toEqual(expected);
});

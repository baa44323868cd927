/*
 * Checks that special art for keepers gets into the stage's skins when it meets the demands of its
 * scene, and that a refusal leaves the skins empty. Each case feeds a made-up catalogue through a
 * stubbed fetch to one of the real loaders, with a stage that offers just the avatar part. The
 * shop keeper is tested separately, as that loader extends a skin which must already exist.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { answering, clip, picture } from '../characters/art.fixture.ts';
import type { Stage } from '../renderer/surface.ts';
import { loadPharmacyMay } from './rooms/pharmacy-may.ts';
import { loadShopKeeper } from './town/shop-keeper.ts';
import { loadSupplyDelivery } from './town/supply-delivery-scene.ts';

// Vitest moves this call above the imports, so the loaders get the stub as well. The imported
// picture is needed only once a sprite is loaded.
vi.mock('../renderer/sprite-loader.ts', () => ({
  loadSprite: vi.fn(async (art: { path: string }) => picture(art.path)),
}));

afterEach(() => void vi.unstubAllGlobals());

/**
 * The id is the driver's even in the pharmacist's cases, which still expect pharmacy-may-v1 as the
 * key, so that loader has to name the key itself.
 */
const skin = (gestures: number, more = {}) => ({
  id: 'supply-delivery-v1',
  provider: 'PixelLab',
  sourceReviewed: true,
  gesture: { 'south-east': clip('work', gestures) },
  ...more,
});
const stageOf = (skins: Record<string, unknown>): Stage =>
  ({ npcAvatar: { catalog: { skins }, images: new Map(), prepare: async () => {} } }) as unknown as Stage;

const approved = { productionApproved: true };
const truck = { path: 'truck', bounds: [0, 0, 9, 9], pivot: [4, 9] };

test.each([
  ['the driver', loadSupplyDelivery, 'supply-delivery-v1', { ...approved, driver: skin(40), truck }, undefined],
  [
    'a driver who stops short',
    loadSupplyDelivery,
    'supply-delivery-v1',
    { ...approved, driver: skin(39), truck },
    'ภาพส่งเสบียงยังไม่ผ่านตรวจ',
  ],
  [
    'a driver nobody looked at',
    loadSupplyDelivery,
    'supply-delivery-v1',
    { driver: skin(40), truck },
    'ภาพส่งเสบียงยังไม่ผ่านตรวจ',
  ],
  ['no driver at all', loadSupplyDelivery, 'supply-delivery-v1', 500, 'โหลดหน่วยส่งเสบียงไม่สำเร็จ'],
  [
    'the pharmacist',
    loadPharmacyMay,
    'pharmacy-may-v1',
    { ...approved, merchant: skin(8, { height: 170 }) },
    undefined,
  ],
  [
    'a pharmacist without height',
    loadPharmacyMay,
    'pharmacy-may-v1',
    { ...approved, merchant: skin(8) },
    'ภาพเภสัชเมย์ยังไม่ผ่านตรวจ',
  ],
])('%s', async (_, load: (stage: Stage) => Promise<unknown>, skinId, catalog, refused) => {
  vi.stubGlobal('fetch', answering({ [`/assets/${skinId}/catalog.json`]: catalog }));
  const skins: Record<string, unknown> = {};
  if (refused) await expect(load(stageOf(skins))).rejects.toThrow(refused);
  else await load(stageOf(skins));
  // The skin may be stored only after all checks; otherwise its key would turn up here despite the
  // refusal.
  expect(Object.keys(skins)).toEqual(refused ? [] : [skinId]);
});

test('the shop keeper only gets a new gesture', async () => {
  const art = { ...approved, skinId: 'npc-31', frames: clip('sell', 8) };
  vi.stubGlobal('fetch', answering({ '/assets/shop-keeper-v1/catalog.json': art }));
  const gesture: Record<string, unknown> = { south: 'wave' };
  const skins = { 'npc-31': { gesture } };
  await loadShopKeeper(stageOf(skins));
  // The wave has to survive: replacing the gesture object as a whole would lose it.
  expect(skins['npc-31'].gesture).toEqual({ south: 'wave', 'south-east': art.frames });
  await expect(loadShopKeeper(stageOf({}))).rejects.toThrow('npc-31');
});

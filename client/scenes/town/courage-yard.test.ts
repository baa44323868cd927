/*
 * Checks the loader's refusals and the choice of animation frame for the practice dummy. A stubbed
 * fetch serves the catalogue and a mocked sprite loader supplies pictures, so a drawn frame can be
 * recognised by identity.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { COURAGE_DUMMY } from '../../../shared/story/courage-yard.ts';
import { answering, clip, picture } from '../../characters/art.fixture.ts';
import type { Stage } from '../../renderer/surface.ts';
import { drawCourageDummy, loadCourageYard } from './courage-yard.ts';

// Vitest hoists this call above the imports, so the yard module already receives the fake loader
// when it is evaluated.
vi.mock('../../renderer/sprite-loader.ts', () => ({
  loadSprite: vi.fn(async (art: { path: string }) => picture(art.path)),
}));

afterEach(() => void vi.unstubAllGlobals());

/**
 * The two counts vary separately, because the loader demands 40 stills of the dummy and 40 gesture
 * frames of the uncle.
 */
const catalog = (frames: number, gestures: number) => ({
  reviewed: true,
  height: 106,
  frames: clip('dummy', frames).map((frame) => ({ ...frame, footX: 40, footY: 100, width: 80, height: 120 })),
  skin: { id: 'courage-uncle-v1', gesture: { 'south-east': clip('uncle', gestures) } },
});

const stageWith = (more = {}): Stage =>
  ({
    zoom: 1,
    npcAvatar: { catalog: { skins: {} }, prepare: async () => {} },
    project: () => ({ x: 100, y: 100 }),
    ctx: { drawImage: vi.fn() },
    hitAreas: [],
    ring: vi.fn(),
    queuePlaceLabel: vi.fn(),
    state: { self: { target: null } },
    ...more,
  }) as unknown as Stage;

// Each row breaks one condition and satisfies the others, so a dropped check makes exactly its own
// row fail.
test.each([
  ['a still that is missing', catalog(39, 40)],
  ['an uncle who stops short', catalog(40, 39)],
  ['a yard that nobody looked at', { ...catalog(40, 40), reviewed: false }],
])('%s is refused', async (_, content) => {
  vi.stubGlobal('fetch', answering({ '/assets/courage-yard-v1/catalog.json': content }));
  await expect(loadCourageYard(stageWith())).rejects.toThrow('ลานฝึกใจยังไม่ผ่านตรวจ 40 เฟรม');
});

test('the man at the post sways eight times a second, stands still when asked, and can be pressed', async () => {
  vi.stubGlobal('fetch', answering({ '/assets/courage-yard-v1/catalog.json': catalog(40, 40) }));
  const courageYard = await loadCourageYard(stageWith());
  const drawnAt = (time: number, more = {}): unknown => {
    const stage = stageWith({ courageYard, ...more });
    expect(drawCourageDummy(stage, COURAGE_DUMMY, time)).toBe(true);
    expect(stage.hitAreas).toMatchObject([{ type: 'object', id: 'courage-dummy' }]);
    return vi.mocked(stage.ctx.drawImage).mock.calls[0]![0];
  };
  const frame = (index: number): unknown => courageYard.images[index];
  // At 125 ms a frame, 126 ms falls into frame 1, and 5000 ms is frame 40, which wraps round to 0.
  expect(drawnAt(126)).toBe(frame(1));
  expect(drawnAt(5_000)).toBe(frame(0));
  expect(drawnAt(126, { reduced: true })).toBe(frame(0));
  expect(drawCourageDummy(stageWith(), COURAGE_DUMMY, 0)).toBe(false);
});

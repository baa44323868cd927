/*
 * Checks the loading and drawing of training exercises without real pictures or a network. Stubbed
 * catalogues pass through the real loader, and a canvas that notes its calls shows which frame was
 * drawn and where. The stubs are global, so they are removed after each test.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { answering, notingCanvas, person, picture } from '../../characters/art.fixture.ts';
import type { Figure } from '../../renderer/painters.ts';
import type { CharacterView, Stage } from '../../renderer/surface.ts';
import {
  drawTrainingCharacter,
  loadTrainingExercises,
  trainingCharacterHeight,
  type TrainingArt,
} from './training-yard.ts';

afterEach(() => void vi.unstubAllGlobals());

/**
 * Two frames with a visible part of 47 by 60 pixels; the expected sizes below follow from these
 * numbers.
 */
const clip = (name: string, more: object = {}) => ({
  frames: [`${name} 0`, `${name} 1`],
  bounds: [0, 0, 47, 60],
  ...more,
});
const both = (name: string, more?: object) => ({ male: clip(`${name} he`, more), female: clip(`${name} she`, more) });
const catalogs = (expanded: unknown) => ({
  '/assets/training-workout-v1/catalog.json': { animations: both('pushup') },
  '/assets/training-variety-v1/catalog.json': { exercises: { squat: both('squat', { scale: 1.5 }) } },
  '/assets/training-expanded-v1/catalog.json': expanded,
});

/**
 * A picture is named after its path, so the name noted by the canvas tells which frame was chosen.
 */
class PlainImage {
  src = '';
  get name(): string {
    return this.src;
  }
  decode = async (): Promise<void> => {};
}

const art = (): TrainingArt => ({ yard: picture('yard'), animations: {} });

test('exercises come all together or not at all', async () => {
  vi.stubGlobal('Image', PlainImage);
  // The 500 in place of the third catalogue makes that request fail while the other two succeed;
  // the animations must still be empty afterwards.
  vi.stubGlobal('fetch', answering(catalogs(500)));
  const broken = art();
  await expect(loadTrainingExercises(broken)).rejects.toThrow('โหลดท่าออกกำลังกายเพิ่มเติมไม่สำเร็จ');
  expect(broken.animations).toEqual({});
  vi.stubGlobal('fetch', answering(catalogs({ exercises: { plank: both('plank') } })));
  const { animations } = await loadTrainingExercises(art());
  expect(Object.keys(animations).join(' ')).toBe(
    'pushup-male pushup-female squat-male squat-female plank-male plank-female',
  );
});

test('everybody sees the same moment of an exercise', async () => {
  vi.stubGlobal('Image', PlainImage);
  vi.stubGlobal('fetch', answering(catalogs({ exercises: {} })));
  const trainingArt = await loadTrainingExercises(art());
  const at = (exercise: string, startedAt = 1000): CharacterView =>
    person({ training: { phase: 'exercising', exercise, startedAt }, appearance: { gender: 'female' } });
  const draw = (entity: CharacterView, more: Partial<Stage> = {}) => {
    const { ctx, drawn, places } = notingCanvas();
    // The state's time alone would put an exercise started at 1000 at 100 ms, still in frame 0.
    // The 70 ms since the state's arrival make it 170, which is past the 160 ms of a frame.
    const stage = { ctx, zoom: 1, state: { time: 1100 }, receivedAt: 50, frameTime: 120, trainingArt, ...more };
    drawTrainingCharacter(stage as unknown as Stage, { entity, point: { x: 0, y: 0 } } as Figure);
    // Skips the source rectangle and keeps the place on the canvas: x, y, width and height.
    return [drawn[0], ...places[0]!.slice(4)];
  };
  // The clip's own scale of 1.5 makes 47 by 60 pixels 70.5 by 90, centred on the point and
  // standing on it.
  expect(draw(at('squat'))).toEqual(['squat she 1', -35.25, -90, 70.5, 90]);
  expect(draw(at('squat'), { reduced: true })[0]).toBe('squat she 0');
  // An exercise that nobody knows looks like the first one.
  expect(draw(at('moonwalk', 1100))).toEqual(['pushup she 0', -47, -120, 94, 120]);
  // Exercises that are known but have no clip give no height rather than that of the first
  // exercise; neither does a person who isn't training.
  expect(
    [at('squat'), at('jumpingJack'), at('plank'), person({})].map((one) => trainingCharacterHeight(one, trainingArt)),
  ).toEqual([90, undefined, undefined, undefined]);
});

import { expect, test, vi } from 'vitest';
import { type RigFrame, RigFrames } from './rig-frames.ts';

test('new poses are spread over the frames of the page, and nobody vanishes meanwhile', () => {
  const clock = vi.spyOn(performance, 'now').mockReturnValue(0);
  const frames = new RigFrames();
  const draws = (footX: number) => (): RigFrame => {
    clock.mockReturnValue(performance.now() + 4);
    return { footX } as RigFrame;
  };
  const shown = (name: number, now: number, who: string): number => frames.take(`${name}`, now, who, draws(name)).footX;
  // After some drawing, the page counts as fast.
  for (let warm = 20; warm < 30; warm++) shown(warm, 0, '');
  // Characters that have to wait keep their previous pose, whatever others do.
  expect([shown(1, 100, 'a'), shown(2, 100, 'b'), shown(3, 100, 'c')]).toEqual([1, 2, 3]);
  expect([shown(4, 116, 'a'), shown(5, 116, 'b'), shown(6, 116, 'c')]).toEqual([4, 5, 3]);
  expect([shown(6, 132, 'c'), shown(7, 0, 'a')]).toEqual([6, 7]);

  expect([shown(8, 148, 'a'), shown(9, 148, 'b'), shown(10, 148, 'c')]).toEqual([8, 9, 6]);
  clock.mockReturnValue(performance.now() + 1000);
  expect(shown(10, 148, 'c')).toBe(10);
});

test('where drawing a pose would hold up a frame, it is drawn between two, and people come as they stand', async () => {
  const clock = vi.spyOn(performance, 'now').mockReturnValue(0);
  const frames = new RigFrames();
  const draws = (footX: number) => (): RigFrame => {
    clock.mockReturnValue(performance.now() + 20);
    return { footX } as RigFrame;
  };
  const shown = (name: number, now: number): number => frames.take(`${name}`, now, 'a', draws(name)).footX;
  frames.keep('standing', { footX: 0 } as RigFrame, 'a');
  expect([shown(1, 100), shown(2, 116)]).toEqual([0, 0]);
  // Only the newest pose is drawn, as the one before it was never shown.
  await vi.waitFor(() => expect(frames.has('2')).toBe(true));
  expect([frames.has('1'), shown(3, 132)]).toEqual([false, 2]);
  // After a cached pose, a character doesn't jump back to an older one that was still waiting.
  expect([shown(4, 148), shown(2, 164)]).toEqual([2, 2]);
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect([frames.has('4'), shown(5, 180)]).toEqual([false, 2]);
  // A character that turns is shown from the new side at once.
  frames.keep('other side:standing', { footX: 7 } as RigFrame, 'a');
  expect(frames.take('other side:walking', 196, 'a', draws(8), 'other side:standing').footX).toBe(7);
  // After little drawing for a while, the page tries whether it is still slow.
  for (let frame = 0; frame < 700; frame++) shown(2, 200 + frame);
  expect([frames.isSlow, shown(9, 1000), frames.isSlow]).toEqual([false, 9, true]);
});

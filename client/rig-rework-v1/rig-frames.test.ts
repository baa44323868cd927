import { expect, test, vi } from 'vitest';
import { type RigFrame, RigFrames } from './rig-frames.ts';

test('new poses are spread over the frames of the page, and nobody vanishes meanwhile', () => {
  const clock = vi.spyOn(performance, 'now').mockReturnValue(0);
  const frames = new RigFrames();
  const draws = (footX: number) => (): RigFrame => {
    clock.mockReturnValue(performance.now() + 4);
    return { footX } as RigFrame;
  };
  const shown = (name: number, now: number, before: number): number =>
    frames.take(`${name}`, now, `${before}`, draws(name)).footX;
  expect([1, 2, 3].map((name) => shown(name, 100, 0))).toEqual([1, 2, 3]);
  expect([4, 5, 6].map((name) => shown(name, 116, name - 3))).toEqual([4, 5, 3]);
  expect([shown(6, 132, 3), shown(7, 0, 1)]).toEqual([6, 7]);

  expect([8, 9, 10].map((name) => shown(name, 148, 1))).toEqual([8, 9, 1]);
  clock.mockReturnValue(performance.now() + 1000);
  expect(shown(10, 148, 1)).toBe(10);
});

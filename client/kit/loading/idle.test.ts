import { expect, test, vi } from 'vitest';
import { whenIdle } from './idle.ts';

vi.mock('../pressing/aim.ts', () => ({ isPressing: () => true }));

test('what moves things lets a press end first, but comes at last though a button is held down', async () => {
  const comes = vi.fn();
  const done = whenIdle(
    (function* () {
      comes();
      yield;
    })(),
    100,
  );
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(comes).not.toHaveBeenCalled();
  await done;
  expect(comes).toHaveBeenCalledOnce();
});

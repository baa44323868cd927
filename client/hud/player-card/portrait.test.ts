/*
 * Checks which character and direction mountPortrait hands to the painter, using a game stub with
 * just the parts that it reads.
 */
import { expect, test, vi } from 'vitest';
import type { SelfState } from '../../../shared/types/self.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import type { Game } from '../../core/game.ts';
import { mountPortrait } from './portrait.ts';

test('whoever trains when the page opens has their face prepared from the front, as it is painted', () => {
  const preparePortrait = vi.fn(async () => true);
  const game = { renderer: { avatar: { preparePortrait } }, hud: { element: () => undefined } } as unknown as Game;
  const self = { appearance: {}, training: { phase: 'exercising', active: true } } as SelfState;
  mountPortrait(game, () => true).update!({ self } as StateSnapshot);
  // Can be checked right away, as update calls the painter before it returns; only the painting
  // waits for the promise.
  expect(preparePortrait).toHaveBeenCalledWith(expect.objectContaining({ training: undefined }), 'south');
});

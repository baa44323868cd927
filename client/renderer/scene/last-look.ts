import type { SelfState } from '../../../shared/types/self.ts';
import { readPreference, writePreference } from '../../kit/local-preferences.ts';
import { screenDirection } from '../directions.ts';
import { sparingly } from '../pacing/sparingly.ts';
import type { Renderer } from '../renderer.ts';
import type { CharacterView } from '../surface.ts';

/**
 * Prepares the figure with which this device last played, before the server tells who it is, since it is usually the
 * same.
 */

const LAST_LOOK = 'last-look';
const seldom = sparingly(5000);
let remembered = '';

export function rememberLook({ id, appearance, equipmentVisuals, look, facing }: SelfState): void {
  seldom(() => {
    const worn = { id, appearance, equipmentVisuals, look, facing };
    const text = JSON.stringify(worn);
    if (text !== remembered) writePreference(LAST_LOOK, worn);
    remembered = text;
  });
}

export async function prepareLastLook({ avatar }: Renderer): Promise<void> {
  const worn = readPreference<CharacterView>(LAST_LOOK);
  if (worn && avatar?.poses?.(worn)) await avatar.preparePortrait?.(worn, screenDirection(worn.facing));
}

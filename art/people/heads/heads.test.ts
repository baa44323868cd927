/*
 * Checks the head tables for each gender, its hair styles and each view, and collects the faults
 * so that one run reports them together.
 */
import { expect, test } from 'vitest';
import { RIG_HAIR_STYLES } from '../../../shared/town/rig-appearance.ts';
import { headRows, SKIN_TONES } from './heads.ts';
import type { HairStyle } from '../look.ts';
import { GENDERS } from '../rig/rig-body.ts';
import { VIEWS } from '../tables.ts';

const KNOWN = new Set([...Object.keys(SKIN_TONES), ...'lhsab.-']);

test('every head is whole from all sides, and no hair hides its eyes', () => {
  const faults: string[] = [];
  for (const gender of GENDERS)
    for (const [style] of RIG_HAIR_STYLES[gender])
      for (const view of VIEWS) {
        const rows = headRows(gender, style as HairStyle, view);
        const letters = rows.join('');
        const eyes = letters.split('k').length - 1;
        const ragged = rows.some((row) => row.length !== rows[0]!.length) || [...letters].some((l) => !KNOWN.has(l));
        // Each `k` in the rows is a pixel of an eye: none may show from behind, at least 2 from
        // the side and 4 from the other views.
        const hidden = view.startsWith('north') ? eyes > 0 : eyes < (view === 'east' ? 2 : 4);
        if (ragged || hidden) faults.push(`${style} ${view}`);
      }
  expect(faults).toEqual([]);
});

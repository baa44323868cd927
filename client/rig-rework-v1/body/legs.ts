import type { Direction } from '../../renderer/directions.ts';
import { FACINGS } from '../../renderer/facing.ts';
import { armLayout } from '../native/arm-view.ts';
import { clearBox, copyOf, FRAME, lay, type Layer, rowsOf } from '../../pixels/layer.ts';
import { shaded } from '../../pixels/rows.ts';
import { type LegKey, ofLegs, type RegisteredBody, type Segments } from './anatomy.ts';

/** Cuts a leg at its joints. */
export function legSegmentsOf(leg: Layer, rigAnkleX: number | undefined): Segments {
  const segments: Segments = [rowsOf(leg, 115, 153), rowsOf(leg, 145, 178), rowsOf(leg, 173, 192)];
  segments[2].rigAnkleX = rigAnkleX;
  return segments;
}

export type Rows = readonly [top: number, end: number];

/** Redraws some rows of a body's legs. The new part of the far leg is darker, as it is in the body's shadow. */
export function withLegs(
  base: RegisteredBody,
  direction: Direction,
  [top, end]: Rows,
  drawn: (key: LegKey) => Layer,
): Pick<RegisteredBody, 'legParts' | 'legSegments'> {
  const { profile, diagonal } = FACINGS[direction];
  const shadowed = profile || diagonal ? `${armLayout(direction).far}l` : undefined;
  const legParts = ofLegs((key) => {
    const leg = clearBox(copyOf(base.legParts[key]), [0, top, FRAME, end - top]);
    return lay(leg, key === shadowed ? shaded(drawn(key)) : drawn(key));
  });
  return { legParts, legSegments: ofLegs((key) => legSegmentsOf(legParts[key], base.legBindings[key].H[0])) };
}

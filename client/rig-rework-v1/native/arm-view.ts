import type { Direction } from '../../renderer/directions.ts';
import type { ArmKey } from '../body/anatomy.ts';
import type { Side } from '../../renderer/facing.ts';

/** Which arm is nearer to the viewer, and where in the picture each is. `l` is the left one in a front view. */
export interface ArmView {
  near: Side;
  far: Side;
  /** Missing in profile, where both arms are in the middle. */
  l?: ArmKey;
  r?: ArmKey;
  profile: boolean;
}

const view = (near: Side, l?: ArmKey): ArmView => ({
  near,
  far: near === 'l' ? 'r' : 'l',
  ...(l && { l, r: l === 'la' ? 'ra' : 'la' }),
  profile: !l,
});

const VIEWS: Record<Direction, ArmView> = {
  south: view('l', 'la'),
  'south-east': view('l', 'la'),
  east: view('l'),
  'north-east': view('l', 'ra'),
  north: view('l', 'ra'),
  'north-west': view('r', 'ra'),
  west: view('r'),
  'south-west': view('r', 'la'),
};

export const armLayout = (direction: Direction): ArmView => VIEWS[direction] ?? VIEWS.south;

/** The part that shows an arm. In profile, each arm is a part of its own. */
export const armPartOf = (armView: ArmView, side: Side): ArmKey => armView[side] ?? `${side}a`;

export function nearArmPart(direction: Direction): ArmKey {
  const armView = armLayout(direction);
  return armPartOf(armView, armView.near);
}

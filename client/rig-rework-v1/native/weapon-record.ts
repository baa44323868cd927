import type { Vec2 } from '../../pixels/curve.ts';
import type { Side } from '../../renderer/facing.ts';
import type { Piece } from './piece.ts';

/** How a view maps a held thing: x' = a·x + c·y, y' = b·x + d·y, about the grip. */
export interface Projection {
  a: number;
  b: number;
  c?: number;
  d?: number;
  grip?: Vec2;
}

/** What somebody holds at one moment, and where their hands go for it. */
export interface NativeWeaponPose {
  /** Missing if nothing is held. */
  type?: string;
  arms: Readonly<Record<Side, { H: Vec2; E?: Vec2 }>>;
  /** The hand that holds the grip. */
  gripSide: Side;
  twoHand: boolean;
  angle: number;
  projection?: Projection;
  /** Fights with bare hands. */
  unarmed?: boolean;
  /** Both hands work in front of the body, not beside it. */
  worksInFront?: boolean;
  /** The picture of what busy hands hold, such as a bowl. */
  inHands?: Piece;
  /** The pose is made for the generated body, not for that of the sprites. */
  generatedPose?: boolean;
  expansion?: boolean;
  ranged?: boolean;
  /** False for ranged weapons without gunpowder. */
  firearm?: boolean;
  /** The fraction of an attack at which the blow lands. */
  contact?: number;
  /** The phase of its movement, in Thai. */
  stage?: string;
  /** The free hand guards during an attack. */
  guardArm?: boolean;
  image?: Piece;
  pivot?: Vec2;
  tip?: Vec2;
  /** Scale of the striking fist, and how far the body follows the blow. */
  fistScale?: number;
  drive?: number;
}

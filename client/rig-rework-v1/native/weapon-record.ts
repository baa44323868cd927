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
  /** Without one, nothing is held. */
  type?: string;
  arms: Readonly<Record<Side, { H: Vec2; E?: Vec2 }>>;
  /** The hand that holds the grip. */
  gripSide: Side;
  twoHand: boolean;
  angle: number;
  projection?: Projection;
  /** The hands themselves strike. */
  unarmed?: boolean;
  /** Both hands are busy before the body, not beside it. */
  worksInFront?: boolean;
  /** What busy hands hold, where it is seen. */
  inHands?: Piece;
  /** Posed for this body, instead of for the sprites'. */
  generatedPose?: boolean;
  expansion?: boolean;
  ranged?: boolean;
  /** False for what shoots without fire. */
  firearm?: boolean;
  /** The fraction of an attack at which it lands. */
  contact?: number;
  /** What it does, in words. */
  stage?: string;
  /** The free hand guards during an attack. */
  guardArm?: boolean;
  image?: Piece;
  pivot?: Vec2;
  tip?: Vec2;
  /** How much larger or smaller the striking fist is seen, and how far the body follows it. */
  fistScale?: number;
  drive?: number;
}

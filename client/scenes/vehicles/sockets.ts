import type { Direction } from '../../renderer/directions.ts';

/** Points of a vehicle where the rider is attached, in pixels of its frame. */

export type Spot = readonly [x: number, y: number];

export interface RiderSockets {
  /** Direction of the rider's figure. */
  direction?: Direction;
  /** The side of the screen to which the vehicle points. */
  side?: -1 | 0 | 1;
  standing?: boolean;
  seat?: Spot;
  footboard?: Spot;
  grips?: readonly [far: Spot, near: Spot];
  /** From this column to its front the vehicle is drawn over the rider, and so are the foreground rectangles. */
  frontCut?: number;
  foreground?: readonly (readonly [x: number, y: number, width: number, height: number])[];
}

/** For scooter frames without points of their own. */
// prettier-ignore
export const SCOOTER_SOCKETS: Readonly<Record<Direction, RiderSockets>> = {
  south: { seat: [106, 96], direction: 'south-east', grips: [[130, 83], [174, 93]], footboard: [128, 166], side: 1, frontCut: 125 },
  'south-east': { seat: [113, 103], direction: 'east', grips: [[151, 85], [174, 87]], footboard: [145, 168], side: 1, frontCut: 133 },
  east: { seat: [115, 107], direction: 'north-east', grips: [[147, 53], [172, 76]], footboard: [145, 173], side: 1, frontCut: 132 },
  'north-east': { seat: [108, 109], direction: 'north', grips: [[111, 67], [153, 71]], side: 0 },
  north: { seat: [126, 115], direction: 'north-west', grips: [[92, 73], [130, 67]], side: 0 },
  'north-west': { seat: [140, 106], direction: 'west', grips: [[113, 65], [84, 81]], footboard: [124, 163], side: -1, frontCut: 120 },
  west: { seat: [143, 100], direction: 'west', grips: [[97, 84], [75, 93]], footboard: [116, 170], side: -1, frontCut: 124 },
  'south-west': { seat: [143, 94], direction: 'south-west', grips: [[91, 90], [141, 91]], footboard: [133, 145], side: 0, frontCut: 124 },
};

/** Windows of the burger car through which the driver is seen from the side or behind, with the head's centre. */
// prettier-ignore
export const SIDE_WINDOWS: Partial<Record<Direction, { pane: readonly Spot[]; head: Spot }>> = {
  west: { pane: [[86, 98], [108, 87], [156, 94], [163, 120], [145, 128], [88, 125]], head: [121, 106] },
  'north-east': { pane: [[130, 101], [153, 87], [185, 101], [185, 124], [165, 128], [131, 119]], head: [141, 107] },
  'north-west': { pane: [[70, 103], [94, 88], [123, 100], [124, 124], [105, 130], [70, 119]], head: [109, 105] },
  north: { pane: [[184, 99], [201, 84], [216, 98], [214, 125], [196, 130], [184, 117]], head: [188, 108] },
};

/** Columns of the head behind windscreens; by default the middle of the glass. */
export const HEAD_COLUMNS: Partial<Record<Direction, number>> = {
  east: 139,
  south: 120,
  'south-west': 120,
  'south-east': 128,
};

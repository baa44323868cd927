import type { FrameRecord } from '../../renderer/art-formats.ts';
import { drawWhole } from '../../characters/draw-frame.ts';
import type { Direction } from '../../renderer/directions.ts';
import type { PlayerPainter } from '../../renderer/painters.ts';
import type { CharacterView, Picture, Point } from '../../renderer/surface.ts';
import { BELOW_SADDLE, riderOf } from './posed-rider.ts';

/** Draws taxi passengers as animated figures with their own equipment. */

/** Pictures of driver and bike with a free seat, from one side. Points are pixels of the frames. */
export interface TaxiRide {
  frames: FrameRecord[];
  /** The part of the driver in front of a passenger. */
  driver?: FrameRecord;
  saddle: [x: number, y: number];
  /** Where passengers get on and off. */
  kerb: [x: number, y: number];
}

export interface TaxiSeat {
  ride: TaxiRide;
  pivot: readonly [x: number, y: number];
  /** Scale of the frames, in which people are 206 pixels tall. */
  scale: number;
  direction: Direction;
  /** Index of the frame, and the progress of getting on. */
  frame: number;
  seated: number;
}

const PERSON = 206;
/** From this progress on the passenger sits. */
const UP = 0.5;

/** Returns false while a picture is missing. */
export function drawOwnPassenger(
  ctx: CanvasRenderingContext2D,
  avatar: PlayerPainter,
  person: CharacterView,
  { x, y }: Point,
  { ride, pivot, scale, direction, frame, seated }: TaxiSeat,
  images: ReadonlyMap<string, Picture>,
  now: number,
): boolean {
  const sits = seated >= UP;
  const rider = riderOf(person, sits ? 'pillion' : undefined);
  const bike = images.get(ride.frames[frame]!.path);
  const driver = ride.driver && images.get(ride.driver.path);
  if (!bike || (ride.driver && !driver)) return false;

  const height = PERSON * scale;
  const [footX, footY] = sits ? ride.saddle : ride.kerb;
  const feet = { x: x + (footX - pivot[0]) * scale, y: y + (footY - pivot[1]) * scale };
  if (sits) feet.y += BELOW_SADDLE * height;
  const passenger = (): void => avatar.paint(ctx, rider, feet.x, feet.y, height, direction, 0, now);
  const behind = !sits && ride.kerb[1] < pivot[1];
  if (behind) passenger();
  drawWhole(ctx, bike, pivot, x, y, scale);
  if (!behind) passenger();
  if (sits && driver) drawWhole(ctx, driver, pivot, x, y, scale);
  return true;
}

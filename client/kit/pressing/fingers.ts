import type { Point } from '../../../shared/types/world.ts';

/** How far a finger may slide, in pixels, for browsers to call it a tap. */
export const TAP_SLIP = 8;

/** A finger on the screen. Browsers send no click for one of several. */
interface Finger {
  alone: boolean;
  /** One of several fingers, of which one has moved farther than a tap: they spread or swipe, and don't press. */
  swept: boolean;
  at: Point;
  /** Where it was when the latest finger came: one that has moved before may rest now. */
  from: Point;
}

const fingers = new Map<number, Finger>();

export function fingerDown({ pointerType, pointerId, isPrimary, clientX, clientY }: PointerEvent): void {
  if (pointerType !== 'touch') return;
  // The first finger is alone, even if the page never heard of an earlier one's end.
  if (isPrimary) fingers.clear();
  const at = { x: clientX, y: clientY };
  fingers.set(pointerId, { alone: true, swept: false, at, from: at });
  if (fingers.size === 1) return;
  for (const finger of fingers.values()) Object.assign(finger, { alone: false, from: finger.at });
}

export function fingerMoved({ pointerId, clientX, clientY }: PointerEvent): void {
  const finger = fingers.get(pointerId);
  if (!finger) return;
  finger.at = { x: clientX, y: clientY };
  if (finger.alone || Math.hypot(clientX - finger.from.x, clientY - finger.from.y) <= TAP_SLIP) return;
  for (const each of fingers.values()) each.swept = true;
}

/** Returns what became of the finger while it was on the screen. */
export function fingerUp(event: PointerEvent): Readonly<Finger> | undefined {
  if (event.type === 'pointerup') fingerMoved(event);
  const finger = fingers.get(event.pointerId);
  fingers.delete(event.pointerId);
  return finger;
}

/** Fingers on the screen, and whether each was alone there: browsers send no click for one of several. */
const fingers = new Map<number, { alone: boolean }>();

export function fingerDown({ pointerType, pointerId, isPrimary }: PointerEvent): void {
  if (pointerType !== 'touch') return;
  // The first finger is alone, even if the page never heard of an earlier one's end.
  if (isPrimary) fingers.clear();
  fingers.set(pointerId, { alone: true });
  if (fingers.size > 1) for (const finger of fingers.values()) finger.alone = false;
}

/** Returns whether other fingers were on the screen while this one was. */
export function fingerUp({ pointerId }: PointerEvent): boolean {
  const finger = fingers.get(pointerId);
  fingers.delete(pointerId);
  return !!finger && !finger.alone;
}

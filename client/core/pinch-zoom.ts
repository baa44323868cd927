import type { Point } from '../../shared/types/world.ts';
import type { TouchControls } from './touch-controls.ts';

/** Where two fingers are: their middle, relative to the element, and how far apart. */
export interface PinchMeasure extends Point {
  distance: number;
}

/** Touches on these controls don't count for zooming. */
const CONTROLS = `.drawer, input, textarea, select, [contenteditable]:not([contenteditable="false"]), dialog, button, a,
  [role="button"], .action-dock, .touch-tools`;

const LEAST_DISTANCE = 2;
/** How far a finger moves in a mere tap. */
const TAP_SLIP = 12;

export interface Pinch {
  readonly active: boolean;
  /** Removes the listeners, for elements that are removed before the page. */
  dispose(): void;
}

/**
 * Turns two fingers on the element into a stream of zoom steps, each relative to the one before. Where one of them may
 * be on the stick, the other one may tap meanwhile.
 */
export function bindPinchZoom(
  element: HTMLElement,
  change: (factor: number, next: PinchMeasure, previous: PinchMeasure) => void,
  begin: () => void = () => {},
  stick?: Pick<TouchControls, 'held' | 'begins' | 'steers'>,
): Pinch {
  const fingers = new Map<number, Point>();
  /** Where fingers went down on the stick, or beside it or the element. Until they move, they may rest or tap. */
  const beside = new Map<number, Point>();
  let engaged = false;
  let swallowClick = false;
  let previous: PinchMeasure | undefined;

  element.style.touchAction = 'none';

  function swallow(event: Event): void {
    event.preventDefault();
    event.stopImmediatePropagation();
  }

  function measure(): PinchMeasure {
    const [a, b] = [...fingers.values()] as [Point, Point];
    const { left, top } = element.getBoundingClientRect();
    return { x: (a.x + b.x) / 2 - left, y: (a.y + b.y) / 2 - top, distance: Math.hypot(a.x - b.x, a.y - b.y) };
  }

  function reset(): void {
    fingers.clear();
    beside.clear();
    engaged = false;
    previous = undefined;
  }

  function concerns(target: Element): boolean {
    if (element.contains(target)) return true;
    if (!fingers.size && !beside.size) return false;
    return !!element.closest('.game-shell')?.contains(target) && !target.closest(CONTROLS);
  }

  function down(event: PointerEvent): void {
    if (!concerns(event.target as Element)) return;
    if (!fingers.size && !engaged) swallowClick = false;
    if (event.pointerType !== 'touch') return;
    // A finger that remains after a pinch starts neither a walk nor a new pinch.
    if (engaged && !fingers.size) return swallow(event);
    const onStick = !engaged && !!stick?.begins(event);
    if (onStick) {
      for (const [id, finger] of fingers) beside.set(id, finger);
      fingers.clear();
    }
    const inside = engaged || (element.contains(event.target as Element) && !onStick && !stick?.held);
    if (inside) track(event);
    else beside.set(event.pointerId, { x: event.clientX, y: event.clientY });
  }

  function track(event: PointerEvent): void {
    fingers.set(event.pointerId, { x: event.clientX, y: event.clientY });
    if (fingers.size < 2) return;
    engaged = swallowClick = true;
    previous = measure();
    begin();
    swallow(event);
  }

  function move(event: PointerEvent): void {
    const finger = fingers.get(event.pointerId);
    if (finger) {
      finger.x = event.clientX;
      finger.y = event.clientY;
    }
    const start = beside.get(event.pointerId);
    if (start && Math.hypot(event.clientX - start.x, event.clientY - start.y) > TAP_SLIP) {
      beside.delete(event.pointerId);
      return stick?.steers(event) ? undefined : track(event);
    }
    if (!engaged) return;
    swallow(event);
    if (!finger || fingers.size < 2) return;
    const next = measure();
    const factor = previous ? next.distance / previous.distance : NaN;
    const far = previous && previous.distance > LEAST_DISTANCE && next.distance > LEAST_DISTANCE;
    if (far && Number.isFinite(factor) && factor > 0) change(factor, next, previous!);
    previous = next;
  }

  /** The stick keeps the end of its finger's press to itself. */
  function forget({ pointerId }: PointerEvent): void {
    beside.delete(pointerId);
    if (!engaged) fingers.delete(pointerId);
  }

  function up(event: PointerEvent): void {
    const known = fingers.delete(event.pointerId);
    if (engaged) swallow(event);
    if (!known) return;
    previous = undefined;
    if (element.hasPointerCapture(event.pointerId)) element.releasePointerCapture(event.pointerId);
    if (!fingers.size) engaged = false;
  }

  /** Some platforms end a touch without lifting its pointer. */
  function touchEnd({ touches }: TouchEvent): void {
    if (touches.length > 1) return;
    previous = undefined;
    if (!touches.length) reset();
    else if (engaged) fingers.clear();
  }

  const page = element.ownerDocument;
  const bound = new AbortController();
  const { signal } = bound;
  const before = { capture: true, signal };
  page.addEventListener('pointerdown', down, before);
  page.addEventListener('pointermove', move, before);
  for (const end of ['pointerup', 'pointercancel'] as const) {
    window.addEventListener(end, forget, before);
    page.addEventListener(end, up, before);
  }
  page.addEventListener('touchend', touchEnd, before);
  page.addEventListener('touchcancel', touchEnd, before);
  page.addEventListener('visibilitychange', () => page.hidden && reset(), { signal });
  window.addEventListener('blur', reset, { signal });
  element.addEventListener('click', (event) => swallowClick && swallow(event), true);

  return {
    get active() {
      return engaged && fingers.size > 0;
    },
    dispose: () => bound.abort(),
  };
}

const PIXELS = { 0: 1, 1: 16, 2: 800 } as Record<number, number>;

/** One notch of a wheel as a factor, whatever the wheel counts in. */
export function wheelZoomFactor({ deltaY, deltaMode }: Pick<WheelEvent, 'deltaY' | 'deltaMode'>): number {
  const pixels = Math.max(-500, Math.min(500, deltaY * (PIXELS[deltaMode] ?? 1)));
  return Math.exp(-0.0015 * pixels);
}

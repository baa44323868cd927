/** Limits of the chat window's size. Its lower left corner is fixed. */

export interface Size {
  width: number;
  height: number;
}

/** The page around the window, in pixels. */
export interface Room {
  pageWidth: number;
  windowHeight: number;
  /** The height that a phone's keyboard leaves free. */
  visibleHeight: number;
  left: number;
  /** Distance between the lower edges of window and page. */
  below: number;
  /** Whether the device is held upright. */
  portrait: boolean;
  /** Whether the window is so narrow that a high chat would cover the figure. */
  narrow: boolean;
}

const EDGE = 12;
const HUD = 82;
const MOST = { width: 640, height: 560 };
const LEAST = { width: 280, height: 230 };
const LOWEST = 160;
const NARROW_SHARE = 0.42;

export const isSize = (value: unknown): value is Size => {
  const { width, height } = (value ?? {}) as Partial<Size>;
  return Number.isFinite(width) && Number.isFinite(height);
};

export function fitSize({ width, height }: Size, room: Room): Size {
  const widest = Math.min(MOST.width, room.pageWidth - room.left - EDGE);
  const free = room.windowHeight - room.below - HUD;
  const highest = room.portrait
    ? Math.max(1, room.visibleHeight - EDGE)
    : Math.max(LOWEST, Math.min(room.narrow ? room.windowHeight * NARROW_SHARE : MOST.height, free));
  const within = (value: number, least: number, most: number): number =>
    Math.round(Math.max(Math.min(least, most), Math.min(value, most)));
  return { width: within(width, LEAST.width, widest), height: within(height, LEAST.height, highest) };
}

const PORTRAIT = '(orientation: portrait) and (pointer: coarse), (orientation: portrait) and (max-width: 760px)';
export const NARROW = '(max-width: 760px)';
/** On a phone held sideways the chat stands beside the figure, and needs the little height that there is. */
const BELOW_FIGURE = `${NARROW} and (min-height: 501px)`;

export function roomAround(element: HTMLElement): Room {
  const { left, bottom } = element.getBoundingClientRect();
  return {
    pageWidth: document.documentElement.clientWidth,
    windowHeight: innerHeight,
    visibleHeight: visualViewport?.height ?? innerHeight,
    left,
    below: innerHeight - bottom,
    portrait: matchMedia(PORTRAIT).matches,
    narrow: matchMedia(BELOW_FIGURE).matches,
  };
}

const STEP = 20;
const KEYS: Readonly<Record<string, readonly [width: number, height: number]>> = {
  ArrowRight: [1, 0],
  ArrowLeft: [-1, 0],
  ArrowUp: [0, 1],
  ArrowDown: [0, -1],
};

/** Binds the handle at the upper right corner, which can be dragged or moved by arrow keys. */
export function bindResize(handle: HTMLElement, sizeNow: () => Size, resize: (size: Size) => void): void {
  handle.addEventListener('pointerdown', (start) => {
    if (start.button !== 0) return;
    start.preventDefault();
    const { width, height } = sizeNow();
    handle.setPointerCapture(start.pointerId);
    const drag = ({ clientX, clientY }: PointerEvent): void =>
      resize({ width: width + clientX - start.clientX, height: height + start.clientY - clientY });
    handle.addEventListener('pointermove', drag);
    handle.addEventListener('lostpointercapture', () => handle.removeEventListener('pointermove', drag), {
      once: true,
    });
  });
  handle.addEventListener('keydown', (event) => {
    const way = KEYS[event.key];
    if (!way) return;
    event.preventDefault();
    event.stopPropagation();
    const step = event.shiftKey ? 2 * STEP : STEP;
    const { width, height } = sizeNow();
    resize({ width: width + way[0] * step, height: height + way[1] * step });
  });
}

import type { Point, Rect } from '../../shared/types/world.ts';
import { bindPinchZoom, wheelZoomFactor } from '../core/pinch-zoom.ts';

/** A painted map in a scrollable element, zoomed by wheel, fingers and buttons, and dragged. */

export interface AtlasBoard {
  /** Zooms around the centre of the visible part. */
  zoomBy(factor: number): void;
  fit(): void;
  /** Centres a point of the map, at least at that zoom. */
  focus(point: Point, zoom: number): void;
  dispose(): void;
}

export interface BoardOptions {
  /** The scrollable element. It contains the scrolled area, which contains the map. */
  viewport: HTMLElement;
  size: Readonly<{ width: number; height: number }>;
  /** Called when another part is visible; `view` is in screen pixels from the map's corner. */
  onMove(zoom: number, view: Rect, smallest: number): void;
}

export const LARGEST = 2;
const SLOP = 6;
const SCROLL_REST = 80;

export function mountBoard({ viewport, size, onMove }: BoardOptions): AtlasBoard {
  const extent = viewport.firstElementChild as HTMLElement;
  const board = extent.firstElementChild as HTMLElement;
  let zoom = 1;
  let fitted = true;
  /** Centres a map that is smaller than the window. */
  let margin: Point = { x: 0, y: 0 };
  let middle: Point = { x: 0, y: 0 };
  let resting: ReturnType<typeof setTimeout> | undefined;

  const smallest = (): number => Math.min(1, viewport.clientWidth / size.width, viewport.clientHeight / size.height);

  /** Moves the point of the map below `from` to `to`; both are positions in the window. */
  function look(wanted: number, from: Point, to: Point = from): void {
    const { clientWidth, clientHeight } = viewport;
    const x = (viewport.scrollLeft + from.x - margin.x) / zoom;
    const y = (viewport.scrollTop + from.y - margin.y) / zoom;
    zoom = Math.max(smallest(), Math.min(LARGEST, wanted));
    const [width, height] = [size.width * zoom, size.height * zoom];
    margin = { x: Math.max(0, (clientWidth - width) / 2), y: Math.max(0, (clientHeight - height) / 2) };
    middle = { x: clientWidth / 2, y: clientHeight / 2 };
    extent.style.width = `${Math.max(clientWidth, width)}px`;
    extent.style.height = `${Math.max(clientHeight, height)}px`;
    board.style.translate = `${margin.x}px ${margin.y}px`;
    board.style.setProperty('--story-zoom', String(zoom));
    viewport.scrollTo(x * zoom + margin.x - to.x, y * zoom + margin.y - to.y);
    tell();
  }

  function tell(): void {
    const { scrollLeft, scrollTop, clientWidth: w, clientHeight: h } = viewport;
    onMove(zoom, { x: scrollLeft - margin.x, y: scrollTop - margin.y, w, h }, smallest());
  }

  function zoomTo(wanted: number, from: Point = middle, to?: Point): void {
    fitted = false;
    look(wanted, from, to);
  }

  function fit(): void {
    fitted = true;
    look(0, middle);
  }

  // Dragging

  let drag: { id: number; x: number; y: number; left: number; top: number } | undefined;
  let dragged = false;

  const pinch = bindPinchZoom(
    viewport,
    (factor, next, previous) => zoomTo(zoom * factor, previous, next),
    () => (drag = undefined),
  );
  viewport.addEventListener('pointerdown', ({ button, pointerId, clientX, clientY }) => {
    if (button !== 0 || pinch.active) return;
    dragged = false;
    drag = { id: pointerId, x: clientX, y: clientY, left: viewport.scrollLeft, top: viewport.scrollTop };
  });
  viewport.addEventListener('pointermove', ({ pointerId, clientX, clientY }) => {
    if (drag?.id !== pointerId) return;
    const [x, y] = [clientX - drag.x, clientY - drag.y];
    if (!dragged && Math.hypot(x, y) <= SLOP) return;
    if (!dragged) viewport.setPointerCapture(pointerId);
    dragged = true;
    viewport.scrollTo(drag.left - x, drag.top - y);
  });
  for (const end of ['pointerup', 'pointercancel'] as const)
    viewport.addEventListener(end, ({ pointerId }) => {
      if (drag?.id !== pointerId) return;
      drag = undefined;
      // Reset after the click event that follows dragging.
      setTimeout(() => (dragged = false));
    });
  viewport.addEventListener('click', (event) => dragged && event.stopPropagation(), true);

  viewport.addEventListener(
    'wheel',
    (event) => {
      event.preventDefault();
      const { left, top } = viewport.getBoundingClientRect();
      zoomTo(zoom * wheelZoomFactor(event), { x: event.clientX - left, y: event.clientY - top });
    },
    { passive: false },
  );
  viewport.addEventListener('scroll', () => {
    clearTimeout(resting);
    resting = setTimeout(tell, SCROLL_REST);
  });

  const resized = new ResizeObserver(() => {
    if (!viewport.clientWidth || !viewport.clientHeight) return;
    if (fitted) fit();
    else look(zoom, middle, { x: viewport.clientWidth / 2, y: viewport.clientHeight / 2 });
  });
  resized.observe(viewport);
  fit();
  // Measure names again when their font is loaded.
  void document.fonts.ready.then(() => viewport.isConnected && tell());

  return {
    zoomBy: (factor) => zoomTo(zoom * factor),
    fit,
    focus(point, least) {
      zoomTo(Math.max(zoom, least));
      viewport.scrollTo(point.x * zoom + margin.x - middle.x, point.y * zoom + margin.y - middle.y);
      tell();
    },
    dispose() {
      clearTimeout(resting);
      resized.disconnect();
      pinch.dispose();
    },
  };
}

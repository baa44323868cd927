/*
 * Keeps a zoom and an offset on the canvas element itself, where cameraOf reads them, and turns
 * pointer, wheel and pinch input into new values. Input that moves the map ends in look, which
 * stores a fresh camera and then calls redraw. Positions are converted from CSS to canvas pixels
 * first, so a canvas shown smaller than its bitmap still follows the pointer. A press that stays
 * within the slop ends as a click, one that leaves it pans.
 */
import type { Point } from '../../shared/types/world.ts';
import { bindPinchZoom, wheelZoomFactor } from '../core/pinch-zoom.ts';

/** Zooming and moving a map on a canvas by dragging, wheel and pinching, and recognising clicks. */

/** At zoom 1 the map fits the canvas. Offsets are canvas pixels. */
export interface MapCamera extends Point {
  zoom: number;
}

export interface MapCanvas extends HTMLCanvasElement {
  atlasView?: MapCamera;
}

const FITTED: Readonly<MapCamera> = { zoom: 1, x: 0, y: 0 };
const CLICK_SLOP = 6;

export const cameraOf = (canvas: MapCanvas): Readonly<MapCamera> => canvas.atlasView ?? FITTED;

export const clampZoom = (zoom: number): number => Math.max(0.5, Math.min(3, zoom));

/** Zooms so that the point below the anchor stays there. */
export function zoomAt(camera: Readonly<MapCamera>, wanted: number, x: number, y: number): MapCamera {
  const zoom = clampZoom(wanted);
  // Taken from the clamped zoom, so at a limit the ratio is 1 and the offsets stay put. From zoom
  // 1 and offset 0 to zoom 2 around x = 200, the new offset is 200 - 200 * 2 = -200.
  const ratio = zoom / camera.zoom;
  return { zoom, x: x - (x - camera.x) * ratio, y: y - (y - camera.y) * ratio };
}

/** Canvas pixels per CSS pixel. */
function density({ width, height, clientWidth, clientHeight }: HTMLCanvasElement): Point {
  // An element without layout has a client size of 0; the bitmap's own size then makes the ratio
  // 1.
  return { x: width / (clientWidth || width), y: height / (clientHeight || height) };
}

export function canvasPoint(canvas: HTMLCanvasElement, { clientX, clientY }: MouseEvent): Point {
  const { left, top } = canvas.getBoundingClientRect();
  const scale = density(canvas);
  return { x: (clientX - left) * scale.x, y: (clientY - top) * scale.y };
}

export interface MapCameraHandle {
  /** Zooms around the centre of the canvas. */
  zoom(factor: number): void;
  reset(): void;
  /** Removes listeners when the canvas is removed. */
  dispose(): void;
}

export function bindMapCamera(canvas: MapCanvas, redraw: () => void, click: (point: Point) => void): MapCameraHandle {
  let press: { id: number; start: Point; last: Point; dragged: boolean } | undefined;

  function look(camera: MapCamera): void {
    canvas.atlasView = camera;
    redraw();
  }

  const zoomBy = (factor: number, { x, y }: Point): void => {
    const camera = cameraOf(canvas);
    look(zoomAt(camera, camera.zoom * factor, x, y));
  };

  function pan(dx: number, dy: number): void {
    const { zoom, x, y } = cameraOf(canvas);
    look({ zoom, x: x + dx, y: y + dy });
  }

  canvas.onpointerdown = (event) => {
    // A second pointer is ignored while one is held, so press belongs to one pointer until it is
    // released or cancelled.
    if (event.button !== 0 || press) return;
    const point = canvasPoint(canvas, event);
    press = { id: event.pointerId, start: point, last: point, dragged: false };
    // The release still arrives here when the pointer has left the canvas; otherwise press would
    // stay set and block the next one.
    canvas.setPointerCapture(event.pointerId);
  };
  canvas.onpointermove = (event) => {
    if (event.pointerId !== press?.id) return;
    const point = canvasPoint(canvas, event);
    const { start, last } = press;
    // Stays true once set, so coming back to the start does not turn a drag into a click.
    press.dragged ||= Math.hypot(point.x - start.x, point.y - start.y) > CLICK_SLOP;
    // Updated within the slop as well, so the map does not jump by that distance when the drag
    // begins.
    press.last = point;
    if (press.dragged) pan(point.x - last.x, point.y - last.y);
  };
  canvas.onpointerup = (event) => {
    if (event.pointerId !== press?.id) return;
    const { dragged } = press;
    press = undefined;
    if (!dragged) click(canvasPoint(canvas, event));
  };
  canvas.onpointercancel = (event) => {
    if (event.pointerId === press?.id) press = undefined;
  };
  canvas.onwheel = (event) => {
    event.preventDefault();
    zoomBy(wheelZoomFactor(event), canvasPoint(canvas, event));
  };

  const pinch = bindPinchZoom(
    canvas,
    (factor, next, previous) => {
      const camera = cameraOf(canvas);
      const scale = density(canvas);
      const { zoom, x, y } = zoomAt(camera, camera.zoom * factor, previous.x * scale.x, previous.y * scale.y);
      // The previous point anchors the zoom, and its way to the next one is added as a pan.
      look({ zoom, x: x + (next.x - previous.x) * scale.x, y: y + (next.y - previous.y) * scale.y });
    },
    // Pinching must not end with a click.
    () => (press = undefined),
  );

  return {
    zoom: (factor) => zoomBy(factor, { x: canvas.width / 2, y: canvas.height / 2 }),
    reset: () => look({ ...FITTED }),
    dispose: pinch.dispose,
  };
}

/*
 * Turns a map record and an optional snapshot into a picture on a canvas. `geometry` joins canvas
 * size, map size and camera into a projection, which takes tiles to pixels and, through `onMap`,
 * pixels back to tiles. `drawAtlas` stacks ground, route, enemies, drops, signs, players and the
 * north mark in that order, so later ones cover earlier ones. Ground and signs are kept as
 * separate pictures for each canvas and reused until their key changes; the rest is drawn on each
 * call.
 */
import { MECHANIC } from '../../shared/companions/vehicles.ts';
import { POND } from '../../shared/items/fishing.ts';
import { own } from '../../shared/kit/own.ts';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import type { MapRecord, Point, Rect, WorldObject } from '../../shared/types/world.ts';
import { getMap, objectsOn } from '../../shared/world/world.ts';
import { uiFont } from '../kit/readable-type.ts';
import { getLanguage, translate } from '../language/i18n.ts';
import type { SlicedWork } from '../renderer/pacing/slices.ts';
import { cameraOf, type MapCanvas } from './map-camera.ts';
import { mapPainting } from './map-paintings.ts';

/** Draws a map from above: the ground once, and moving people with each snapshot. */

const WIDE_CANVAS = 400;
const GRID = 24;
/**
 * In pixels of the art file, not of the canvas or in tiles.
 */
const PAINTING_MARGIN = 12;

/** Sizes of markers on the large map and the minimap. */
const LARGE = {
  place: 9,
  portal: 11,
  corner: 4,
  outline: 2,
  glyph: 16,
  enemy: 4,
  player: 5,
  self: 8,
  drop: 17,
  route: 3,
  north: 14,
};
/**
 * Typed after `LARGE`, so a size added there must be given here too. Both are in canvas pixels and
 * stay the same at any zoom.
 */
const SMALL: typeof LARGE = {
  place: 4,
  portal: 6,
  corner: 2,
  outline: 1,
  glyph: 10,
  enemy: 2,
  player: 2.5,
  self: 5,
  drop: 11,
  route: 1.5,
  north: 11,
};

const COLOURS = {
  place: { fill: '#b0935c', outline: '#efdc9b', glyph: '#151f19' },
  portal: { fill: '#3c797c', outline: '#96e0d5', glyph: '#edffec' },
  label: { fill: '#142b23', outline: '#d7bd7a', text: '#f5e5b8' },
};

/**
 * Keyed by an object's service or, if it has none, by its id without `-entry`.
 */
const GLYPHS: Readonly<Record<string, string>> = {
  inn: '☾',
  restaurant: '◕',
  shop: '▣',
  pharmacy: '✚',
  workshop: '⚒',
  training: 'ϟ',
  medic: '✚',
  savepoint: '⌖',
  supply: '✚',
};

const OTHER_SIGNS = { portal: '↗', place: '◆' };

/** Position of the map's corner on the canvas, and pixels per tile. */
export interface Projection extends Point {
  /**
   * Includes the zoom, so it changes with the camera as well as with the canvas.
   */
  scale: number;
}

/**
 * Fits the whole map inside the margins and centres it, then applies the camera. A map of 40 × 40
 * tiles on a canvas of 440 × 440 has a margin of 38, so `fit` is 364 / 40 = 9.1 and the corner
 * lies at 38. At zoom 2 the scale is 18.2 and the corner 76, plus the camera's offset.
 */
export function geometry(canvas: MapCanvas, { width, height }: Pick<MapRecord, 'width' | 'height'>): Projection {
  const margin = canvas.width > WIDE_CANVAS ? 38 : 14;
  const fit = Math.min((canvas.width - 2 * margin) / width, (canvas.height - 2 * margin) / height);
  const { zoom, x, y } = cameraOf(canvas);
  return {
    scale: fit * zoom,
    x: ((canvas.width - width * fit) / 2) * zoom + x,
    y: ((canvas.height - height * fit) / 2) * zoom + y,
  };
}

/**
 * With scale 10 and the corner at 38, tile 5 lands on pixel 88; `onMap` takes 88 back to 5. Change
 * the two together.
 */
const onCanvas = ({ scale, x, y }: Projection, point: Point): Point => ({
  x: x + point.x * scale,
  y: y + point.y * scale,
});

export const onMap = ({ scale, x, y }: Projection, point: Point): Point => ({
  x: (point.x - x) / scale,
  y: (point.y - y) / scale,
});

/**
 * Citizens get no sign on the map; every other kind of object does.
 */
export const placesOf = (mapId: string): WorldObject[] => objectsOn(mapId).filter(({ kind }) => kind !== 'citizen');

/** Whether a portal leads to another map; doors of buildings count as places. */
export const isGate = ({ kind, interior }: WorldObject): boolean => kind === 'portal' && !interior;

/**
 * An object `inn-entry` without a service gets the sign of `inn`. The id isn't tried when a
 * service is set but has no sign: such an object goes straight to the general portal or place
 * sign.
 */
export const placeSymbol = ({ id, service, kind }: Pick<WorldObject, 'id' | 'service' | 'kind'>): string =>
  own(GLYPHS, service ?? id.replace('-entry', '')) ?? (kind === 'portal' ? OTHER_SIGNS.portal : OTHER_SIGNS.place);

/** Has the browser find a font for each sign, one a step: together they take it longer than the rest of the map. */
export function* findSigns(): SlicedWork<void> {
  const ctx = document.createElement('canvas').getContext('2d')!;
  // The same weight as the signs in `place`, at the size used on the minimap.
  ctx.font = uiFont(SMALL.glyph, 600);
  for (const sign of [...Object.values(GLYPHS), ...Object.values(OTHER_SIGNS)]) {
    // The result isn't needed; measuring is what makes the browser look up a font.
    ctx.measureText(sign);
    yield;
  }
}

interface Layer {
  /**
   * What the picture was painted from, compared entry by entry with `===`; an object counts as
   * changed only when it is another object.
   */
  key: readonly unknown[];
  picture: HTMLCanvasElement;
}

/** What stands still on each canvas: the ground, and the signs of places above whoever walks there. */
const grounds = new WeakMap<HTMLCanvasElement, Layer>();
/**
 * Weak keys let the pictures go together with the canvas they belong to.
 */
const signs = new WeakMap<HTMLCanvasElement, Layer>();

/** A layer of a canvas, painted anew only when its content changes. */
function layerOf(
  layers: WeakMap<HTMLCanvasElement, Layer>,
  canvas: HTMLCanvasElement,
  content: readonly unknown[],
  paint: (ctx: CanvasRenderingContext2D) => void,
): HTMLCanvasElement {
  const { width, height } = canvas;
  // The size belongs to the key because the picture is as large as the canvas and is copied
  // without scaling.
  const key = [width, height, ...content];
  const known = layers.get(canvas);
  // Only the entries of the old key are compared, so each caller must pass the same number of
  // entries every time.
  if (known?.key.every((value, i) => value === key[i])) return known.picture;
  const picture = document.createElement('canvas');
  picture.width = width;
  picture.height = height;
  paint(picture.getContext('2d')!);
  layers.set(canvas, { key, picture });
  return picture;
}

function paintGround(
  ctx: CanvasRenderingContext2D,
  map: MapRecord,
  projection: Projection,
  painting: HTMLImageElement | undefined,
): void {
  const { scale, x, y } = projection;
  // Covers the entire canvas, so what shows beyond the map's border is this grid.
  paintGrid(ctx);
  if (painting) paintArt(ctx, map, projection, painting);
  else paintSchematic(ctx, map, projection);
  ctx.strokeStyle = '#82927a';
  ctx.lineWidth = 1;
  ctx.strokeRect(x, y, map.width * scale, map.height * scale);
}

function paintSigns(pen: Pen, mapId: string, large: boolean): void {
  for (const place of placesOf(mapId)) {
    pen.place(place);
    // Left out on the minimap, where a label of this fixed size would hide much of the map.
    if (large && place.id === MECHANIC) pen.signpost(place);
  }
}

function paintGrid(ctx: CanvasRenderingContext2D): void {
  const { width, height } = ctx.canvas;
  ctx.fillStyle = '#101e20';
  ctx.fillRect(0, 0, width, height);
  ctx.fillStyle = '#243638';
  // Filled strips one pixel wide stay sharp, while a stroke on whole coordinates would spread over
  // two pixels.
  for (let x = 0; x < width; x += GRID) ctx.fillRect(x, 0, 1, height);
  for (let y = 0; y < height; y += GRID) ctx.fillRect(0, y, width, 1);
}

/** The art has a margin around the map itself. */
function paintArt(
  ctx: CanvasRenderingContext2D,
  { width, height }: MapRecord,
  { scale, x, y }: Projection,
  art: HTMLImageElement,
): void {
  // Converts the margin of the art into tiles. For a map 40 tiles wide and art of 824 pixels, that
  // is 12 × 40 / 800 = 0.6 tiles on each side, so the map's own corner still falls on the
  // projection's corner.
  const insetX = (PAINTING_MARGIN * width) / (art.naturalWidth - 2 * PAINTING_MARGIN);
  const insetY = (PAINTING_MARGIN * height) / (art.naturalHeight - 2 * PAINTING_MARGIN);
  ctx.imageSmoothingEnabled = false;
  ctx.drawImage(
    art,
    x - insetX * scale,
    y - insetY * scale,
    (width + 2 * insetX) * scale,
    (height + 2 * insetY) * scale,
  );
}

/**
 * A negative `by` shrinks the rectangle instead: -0.2 takes 0.4 off both width and height.
 */
const grown = ({ x, y, w, h }: Rect, by: number): Rect => ({ x: x - by, y: y - by, w: w + 2 * by, h: h + 2 * by });

/**
 * Stands in for the art with plain shapes. Order matters: ground, water, roads, safe areas and
 * buildings each cover what was painted before.
 */
function paintSchematic(ctx: CanvasRenderingContext2D, map: MapRecord, { scale, x, y }: Projection): void {
  const fill = (rect: Rect, colour: string): void => {
    ctx.fillStyle = colour;
    ctx.fillRect(x + rect.x * scale, y + rect.y * scale, rect.w * scale, rect.h * scale);
  };
  fill({ x: 0, y: 0, w: map.width, h: map.height }, map.indoor ? '#4c4739' : '#293d35');
  if (map.id === 'shelter') fill(POND, '#397b80');
  for (const road of map.roads) {
    fill(road, '#677062');
    // The lighter fill stays visible as a kerb 0.09 tiles wide.
    fill(grown(road, -0.09), '#414e48');
  }
  for (const area of map.safeAreas ?? []) {
    fill(area, '#477c4d');
    ctx.strokeStyle = '#b5edb1';
    ctx.strokeRect(x + area.x * scale, y + area.y * scale, area.w * scale, area.h * scale);
  }
  for (const building of map.buildings) {
    const { style, service, x: left, y: top, w, h } = building;
    if (style === 'camp-fence') {
      // The minimum of 0.15 tiles keeps a fence visible when its record has next to no width or
      // height. It gets neither shadow nor roof.
      fill({ x: left, y: top, w: Math.max(0.15, w), h: Math.max(0.15, h) }, '#b5bba7');
      continue;
    }
    // A shadow, shifted right and down; painted first, so the building hides all but its edge.
    fill({ x: left + 0.2, y: top + 0.3, w, h }, '#142627');
    fill(building, service ? '#8a8465' : '#5d6c5e');
    fill(grown(building, -0.2), service ? '#686849' : '#344b43');
  }
}

/** Draws a map, with moving people only if the player is on it. */
export function drawAtlas(
  canvas: MapCanvas,
  state: StateSnapshot | undefined,
  mapId = state?.self.mapId ?? 'shelter',
  large = false,
): void {
  const map = getMap(mapId);
  const projection = geometry(canvas, map);
  // Maps with a `layoutRevision` are drawn as a schematic and never ask for art. For the others,
  // the callback repeats this call with the same arguments, and the art then enters the key of the
  // ground as a new entry.
  const painting = map.layoutRevision
    ? undefined
    : mapPainting(map.id, canvas, () => drawAtlas(canvas, state, mapId, large));
  const { scale, x, y } = projection;
  // Panning or zooming changes these values and repaints both layers; a snapshot that only moves
  // people reuses them.
  const view = [map.id, scale, x, y];
  const ground = layerOf(grounds, canvas, [painting, ...view], (layer) =>
    paintGround(layer, map, projection, painting),
  );
  const ctx = canvas.getContext('2d')!;
  if (painting) ctx.imageSmoothingEnabled = false;
  ctx.clearRect(0, 0, canvas.width, canvas.height);
  ctx.drawImage(ground, 0, 0);

  const sizes = large ? LARGE : SMALL;
  const pen = new Pen(ctx, projection, sizes);
  // Undefined when the map shown isn't the one the player is on, which leaves out the route,
  // enemies, drops and players.
  const here = state?.self.mapId === mapId ? state : undefined;
  if (here) {
    // Starts at the player, so without a path there is just one point and `route` draws nothing.
    pen.route([here.self, ...(here.self.path ?? [])]);
    const targets = here.self.radioRescue?.run?.targets ?? [];
    for (const enemy of here.enemies)
      if (targets.includes(enemy.id)) pen.dot(enemy, 2 * pen.sizes.enemy, '#ffe14d');
      else pen.dot(enemy, pen.sizes.enemy, '#e0876d');
    for (const drop of here.drops) if (drop.yours) pen.glyph(drop, '◆', pen.sizes.drop, '#f8c977', 400);
  }
  // The language is part of the key because the garage sign holds translated text.
  const content = [...view, large, getLanguage()];
  ctx.drawImage(
    layerOf(signs, canvas, content, (layer) => paintSigns(new Pen(layer, projection, sizes), mapId, large)),
    0,
    0,
  );
  if (here) {
    // Players come after the signs, so one standing at a door isn't hidden by it. The player's own
    // marker is drawn last of all.
    for (const player of here.players)
      if (player.id !== here.self.id && !player.dead) pen.dot(player, pen.sizes.player, '#9daff4');
    pen.self(here.self, large);
  }
  ctx.font = uiFont(pen.sizes.north);
  // Set again here because the pen leaves its centred alignment on the context.
  ctx.textAlign = 'right';
  ctx.textBaseline = 'top';
  ctx.fillStyle = '#b5c6b8';
  ctx.fillText('N ↑', canvas.width - 9, 9);
}

/** Draws markers at positions in tiles. */
class Pen {
  readonly ctx: CanvasRenderingContext2D;
  readonly projection: Projection;
  readonly sizes: typeof LARGE;

  constructor(ctx: CanvasRenderingContext2D, projection: Projection, sizes: typeof LARGE) {
    this.ctx = ctx;
    this.projection = projection;
    this.sizes = sizes;
  }

  route(points: readonly Point[]): void {
    if (points.length < 2) return;
    const { ctx } = this;
    ctx.beginPath();
    for (const point of points) {
      const { x, y } = onCanvas(this.projection, point);
      // The first `lineTo` of an empty path only sets the starting point, so no `moveTo` is
      // needed.
      ctx.lineTo(x, y);
    }
    ctx.setLineDash([4, 4]);
    ctx.strokeStyle = '#76d5cf';
    ctx.lineWidth = this.sizes.route;
    ctx.stroke();
    // Dashes stay on the context; without the reset the rings around the player would be dashed
    // too.
    ctx.setLineDash([]);
  }

  /**
   * The circle remains the current path afterwards, and `self` relies on that to outline it.
   */
  dot(at: Point, radius: number, colour: string): void {
    const { ctx } = this;
    const { x, y } = onCanvas(this.projection, at);
    ctx.beginPath();
    ctx.arc(x, y, radius, 0, 2 * Math.PI);
    ctx.fillStyle = colour;
    ctx.fill();
  }

  glyph(at: Point, glyph: string, size: number, colour: string, weight: number): void {
    const { x, y } = onCanvas(this.projection, at);
    this.text(glyph, x, y, size, colour, weight);
  }

  private text(text: string, x: number, y: number, size: number, colour: string, weight: number): void {
    const { ctx } = this;
    ctx.font = uiFont(size, weight);
    ctx.textAlign = 'center';
    ctx.textBaseline = 'middle';
    ctx.fillStyle = colour;
    ctx.fillText(text, x, y);
  }

  place(place: WorldObject): void {
    const { ctx, sizes } = this;
    const { x, y } = onCanvas(this.projection, place);
    const colours = isGate(place) ? COLOURS.portal : COLOURS.place;
    // Half the side of the square: 11 gives a portal sign 22 pixels wide, centred on its position.
    const half = isGate(place) ? sizes.portal : sizes.place;
    ctx.beginPath();
    ctx.roundRect(x - half, y - half, 2 * half, 2 * half, sizes.corner);
    ctx.fillStyle = colours.fill;
    ctx.fill();
    ctx.strokeStyle = colours.outline;
    ctx.lineWidth = sizes.outline;
    ctx.stroke();
    this.text(placeSymbol(place), x, y, sizes.glyph, colours.glyph, 600);
  }

  /** The garage gets a sign, as players with an empty battery look for it. */
  signpost(at: Point): void {
    const { ctx } = this;
    const { x, y } = onCanvas(this.projection, at);
    const label = translate('ช่างบอย · อู่รถ / ชาร์จแบต');
    ctx.font = uiFont(13, 600);
    // Measured after translating and with the font already set, as both change the width. The 14
    // extra pixels leave 7 on each side.
    const width = ctx.measureText(label).width + 14;
    ctx.fillStyle = COLOURS.label.fill;
    ctx.strokeStyle = COLOURS.label.outline;
    ctx.lineWidth = 2;
    ctx.fillRect(x - width / 2, y + 13, width, 23);
    ctx.strokeRect(x - width / 2, y + 13, width, 23);
    // The box reaches from 13 to 36 pixels below the position, so 25 is about its middle.
    this.text(label, x, y + 25, 13, COLOURS.label.text, 600);
  }

  self(at: Point, labelled: boolean): void {
    const { ctx } = this;
    const radius = this.sizes.self;
    this.dot(at, radius, '#67e3d7');
    ctx.lineWidth = 2;
    ctx.strokeStyle = '#effff0';
    // Strokes the circle that `dot` has just left as the path; a `beginPath` in between would lose
    // the outline.
    ctx.stroke();
    const { x, y } = onCanvas(this.projection, at);
    ctx.beginPath();
    ctx.arc(x, y, radius + 5, 0, 2 * Math.PI);
    // The last two digits are the opacity, about a third, which makes the outer ring a faint halo.
    ctx.strokeStyle = '#67e3d755';
    ctx.stroke();
    // On the large map the halo reaches 8 + 5 = 13 pixels up, so a text centred 19 above sits just
    // over it.
    if (labelled) this.text(translate('คุณ'), x, y - 19, 14, '#e5fff3', 600);
  }
}

/*
 * Draws a map's buildings and estimates which of them can be seen in town. `drawBuilding` offers
 * each building to the registered painters first, then treats it as a stall, furniture or a house.
 * A house gets its picture from `spriteKey` and its size from its footprint, fades when it hides
 * the player, and then receives extras and either a hit area or a label. `townBuildingVisible`
 * repeats the size calculation without zoom, so both must change together.
 */
import type { MapBuilding, MapRecord, Point } from '../../../shared/types/world.ts';
import { buildingBounds } from '../../../shared/world/world.ts';
import type { FrameRecord } from '../art-formats.ts';
import { rowsOf } from '../painters.ts';
import type { Stage } from '../surface.ts';
import { scenePointVisible } from './culling.ts';
import { faintKey } from './faint.ts';
import { hidesPlayer } from './hiding.ts';
import { drawPlainBuilding } from './plain-building.ts';

/** Styles of buildings that only block the way and aren't drawn. */
export const UNDRAWN: ReadonlySet<string> = new Set(['fortune-collision', 'fight77-collision', 'warehouse-fixture']);
const KAPRAO = 'building.kaprao-stall';
const WORKSHOPS = new Set(['building.repair-shop-renovated', 'building.town-workshop']);

/** The town's workshop is mirrored, as its door is on the east side. */
export const isMirrored = ({ id }: MapRecord, { service }: MapBuilding, key: string): boolean =>
  id === 'shelter' && service === 'workshop-entry' && WORKSHOPS.has(key);

export const middleOf = ({ x, y, w, h }: MapBuilding): Point => ({ x: x + w / 2, y: y + h / 2 });

/** The height of a picture that is drawn `size` wide. */
const drawnHeight = (record: FrameRecord | undefined, size: number, otherwise: number): number => {
  // A crop takes precedence over the full picture: a crop of 200 by 100 drawn 72 wide is 36 high.
  // If a side is zero or unknown, `otherwise` is used, which also avoids dividing by zero.
  const [, , width, height] = record?.crop ?? [0, 0, record?.width ?? 0, record?.height ?? 0];
  return width && height ? (size * height) / width : otherwise;
};

/**
 * The first registered rule that returns a key wins, then the style decides. A ruin is the last
 * choice only if its image is present; otherwise the shelter stands in.
 */
function spriteKey({ world, images }: Stage, building: MapBuilding): string {
  for (const choose of rowsOf('buildingSprite')) {
    const key = choose(world, building, images);
    if (key) return key;
  }
  if (building.style === 'hospital' || building.style === 'clinic') return 'hospital';
  if (building.style === 'shelter' || building.style === 'shop') return 'shelter';
  return images['ruin'] ? 'ruin' : 'shelter';
}

export function drawBuilding(stage: Stage, building: MapBuilding, time: number): void {
  const { style } = building;
  if (UNDRAWN.has(style)) return;
  // A painter that returns true has drawn the whole building, so nothing below runs, including the
  // hit area and label of a house.
  for (const paint of rowsOf('building')) if (paint(stage, building, time)) return;
  if (style === 'market-stall') return drawStall(stage, building);
  // Indoors, whatever hasn't been handled by now is drawn as furniture, whatever its style.
  if (style === 'furniture' || stage.world.indoor) return drawFurniture(stage, building);
  drawHouse(stage, building, time);
}

function drawStall(stage: Stage, building: MapBuilding): void {
  const { zoom, world, images } = stage;
  const middle = middleOf(building);
  const p = stage.project(middle.x, middle.y);
  const across = building.w + building.h;
  const town = world.id === 'shelter' && images['building.town-market'];
  // A footprint of 2 by 3 has `across` 5: at zoom 1 the stall is 180 pixels wide and its foot is
  // 40 pixels below the projected middle.
  stage.sprite(town ? 'building.town-market' : 'market.stall', p.x, p.y + across * 8 * zoom, across * 36 * zoom);
}

function drawFurniture(stage: Stage, building: MapBuilding): void {
  const { zoom, width, height, manifest } = stage;
  const middle = middleOf(building);
  const p = stage.project(middle.x, middle.y);
  const size = (building.w + building.h) * 36 * zoom;
  if (p.x < -size || p.x > width + size || p.y < -size || p.y > height + size) return;
  const { sprite } = building;
  if (sprite && manifest.images[sprite]) stage.sprite(sprite, p.x, p.y + 22 * zoom, 125 * zoom);
  else drawPlainBuilding(stage, building, 22, 1);
}

function drawHouse(stage: Stage, building: MapBuilding, time: number): void {
  const { ctx, zoom, width, height: viewHeight, manifest, hitAreas } = stage;
  const middle = middleOf(building);
  const p = stage.project(middle.x, middle.y);
  const key = spriteKey(stage, building);
  const across = building.w + building.h;
  const kaprao = key === KAPRAO;
  const size = across * 36 * zoom * (kaprao ? 0.46 : 1);
  const x = p.x - (kaprao ? 16 * zoom : 0);
  // A house outside the view returns here, so it adds no hit area or label either.
  if (x < -size || x > width + size || p.y < -size || p.y > viewHeight + size) return;

  const record = manifest.images[key];
  const foot = p.y + across * 8 * zoom;
  const height = drawnHeight(record, size, size);
  const mirrored = isMirrored(stage.world, building, key);
  const outline = record?.skyline;
  // `toReversed` makes a copy; reversing in place would alter the shared record in every frame.
  const skyline = mirrored ? outline?.toReversed() : outline;
  const hidden = hidesPlayer(stage, buildingBounds(building), { x, foot, width: size, height, skyline });
  // A restaurant that hides the player stays more solid than other houses.
  const opacity = !hidden ? 1 : building.service === 'restaurant' ? 0.72 : 0.25;
  const shown = hidden ? faintKey(stage, key) : key;
  if (!record) drawPlainBuilding(stage, building, 80, opacity);
  else if (mirrored) {
    // Flips around the vertical line through `x`: with `x` at 300, a point at 310 lands at 290 and
    // the foot stays put. Without the restore, everything drawn later would be flipped too.
    ctx.save();
    ctx.translate(2 * x, 0);
    ctx.scale(-1, 1);
    stage.sprite(shown, x, foot, size, opacity);
    ctx.restore();
  } else stage.sprite(shown, x, foot, size, opacity);

  const crop = record?.crop ?? [0, 0, 0, 0];
  // Extras receive the original key even when the faint picture was drawn, and four zeros if there
  // is no crop.
  for (const draw of rowsOf('onBuilding')) draw(stage, building, { key, x, foot, size, height, crop, time });
  const { service, label } = building;
  if (service)
    hitAreas.push({
      type: 'object',
      id: service,
      shape: 'body',
      x,
      top: foot - height,
      bottom: foot,
      halfWidth: 0.35 * size,
    });
  else if (label) stage.queuePlaceLabel(building, () => stage.text(label, p.x, foot + 20, undefined, 13));
}

/** Whether a building in town may be visible. */
export function townBuildingVisible(stage: Stage, building: MapBuilding): boolean {
  // Sizes are in world pixels, since `scenePointVisible` applies the zoom. For `across` 5 and a
  // picture 240 high, the margins are 218 to each side, 360 above and 168 below. An unknown
  // picture is assumed to be twice as high as wide.
  const across = building.w + building.h;
  const size = across * 36;
  const foot = across * 8;
  const height = drawnHeight(stage.manifest.images[spriteKey(stage, building)], size, 2 * size);
  const side = size / 2 + 128;
  return scenePointVisible(stage, middleOf(building), {
    left: side,
    right: side,
    above: Math.max(size, height) - foot + 160,
    below: foot + 128,
  });
}

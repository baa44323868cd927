/*
 * Paints players who fish from one sheet that holds both bodies. `fishingFrame` picks the frame
 * from the entity's state and the clock; the cell is cut out once, rid of its painted line and
 * kept together with the rod's end. At each paint the cell gets the player's hair, colours and
 * gear, is mirrored towards the float if needed, and `FishingLine` then draws the line from the
 * rod's end. Until the gear painter has loaded, the figure is drawn without it.
 */
import { ART_PROVIDER, type FrameRecord } from '../renderer/art-formats.ts';
import type { Direction } from '../renderer/directions.ts';
import { makeDrawing } from '../renderer/images/canvas.ts';
import { loadSprite } from '../renderer/sprite-loader.ts';
import type { CharacterView, Picture, Point } from '../renderer/surface.ts';
import { AppearanceColors } from './appearance-colors.ts';
import { fishingFrame, FishingLine, REELING, WAITING } from './fishing-line.ts';
import { type HairSheets, HairPatches } from './hair-patches.ts';
import type { LateArt } from './late-art.ts';
import { wornCell } from './worn-cells.ts';
import type { WornGear } from './worn-gear.ts';

/** Draws players who fish: waiting with the rod, reeling in, and holding up the catch. */

interface FishingCatalog {
  provider: string;
  visualReview: boolean;
  sheet: FrameRecord & { columns: number; rows: number; frameSize: [width: number, height: number] };
  skins: Partial<Record<'male' | 'female', { frames: unknown[]; hair?: HairSheets }>>;
  pivot: [x: number, y: number];
}

interface Cell {
  image: HTMLCanvasElement;
  /** The end of the rod, where the line begins. */
  tip: Point;
}

const FRAMES = WAITING + REELING;
/**
 * Eight columns by ten rows make 80 cells, forty for each body.
 */
const [COLUMNS, ROWS] = [8, 10];
/** The figure's height in a cell. */
const HEIGHT = 171;
/** The area of a cell in which the rod's end is searched for. */
const ROD = { left: 140, top: 20, bottom: 110 };

/**
 * Accepts visible browns, in which red leads green and green clearly leads blue; a greyish line
 * fails because its red doesn't exceed green by a tenth.
 */
const isRod = (red: number, green: number, blue: number, alpha: number): boolean =>
  alpha > 0 && red > 70 && green > 45 && red > 1.1 * green && green > 1.4 * blue;

/** Finds the rod's end and erases the painted line, as `FishingLine` draws one that reaches the float. */
export function cleanCell({ data, width, height }: Pick<ImageData, 'data' | 'width' | 'height'>): Point | undefined {
  // Columns are scanned from left to right and rows downwards, so `tip` ends as the topmost rod
  // pixel of the rightmost column that has one.
  let tip: Point | undefined;
  for (let x = ROD.left; x < width; x++) {
    let first: number | undefined;
    for (let y = ROD.top; y < ROD.bottom; y++) {
      const at = (y * width + x) * 4;
      if (data[at + 3]) first ??= y;
      if (tip?.x !== x && isRod(data[at]!, data[at + 1]!, data[at + 2]!, data[at + 3]!)) tip = { x, y };
    }
    // Four rows from the column's first visible pixel are kept for the rod; everything below them
    // is made transparent. If that pixel is in row 60, rows 60 to 63 stay. Columns with nothing in
    // the searched rows remain untouched.
    if (first !== undefined) for (let y = first + 4; y < height; y++) data[(y * width + x) * 4 + 3] = 0;
  }
  return tip;
}

export class PlayerFishingPainter {
  private readonly catalog: FishingCatalog;
  private readonly sheet: Picture;
  private readonly gear: LateArt<WornGear>;
  private readonly colors = new AppearanceColors();
  /**
   * Keyed by the cell's index in the whole sheet, so both bodies share the map without clashing.
   */
  private readonly cells = new Map<number, Cell>();
  private readonly hair: Record<'male' | 'female', HairPatches>;
  private readonly line = new FishingLine();

  constructor(catalog: FishingCatalog, sheet: Picture, gear: LateArt<WornGear>) {
    this.catalog = catalog;
    this.sheet = sheet;
    this.gear = gear;
    const { male, female } = catalog.skins;
    this.hair = { male: new HairPatches(male?.hair), female: new HairPatches(female?.hair) };
  }

  static async load(gear: LateArt<WornGear>): Promise<PlayerFishingPainter> {
    const reply = await fetch('/assets/player-fishing-v1/catalog.json');
    if (!reply.ok) throw new Error('โหลดท่าตกปลา Auto ไม่สำเร็จ');
    const catalog = (await reply.json()) as FishingCatalog;
    const { provider, visualReview, sheet, skins } = catalog;
    const whole = (['male', 'female'] as const).every((gender) => skins?.[gender]?.frames?.length === FRAMES);
    const drawn = sheet?.columns === COLUMNS && sheet.rows === ROWS;
    if (provider !== ART_PROVIDER || visualReview !== true || !drawn || !whole) throw new Error('ท่าตกปลา 40 เฟรมไม่ครบ');
    return new PlayerFishingPainter(catalog, await loadSprite(sheet), gear);
  }

  /** One cell of the sheet: men in its upper half, women in its lower one. */
  private cell(index: number): Cell {
    const known = this.cells.get(index);
    if (known) return known;
    const [width, height] = this.catalog.sheet.frameSize;
    const { canvas: image, ctx } = makeDrawing(width, height);
    // The whole sheet is shifted so that only the wanted cell falls on the small canvas: index 45
    // is column 5, row 5.
    ctx.drawImage(this.sheet, -(index % COLUMNS) * width, -Math.floor(index / COLUMNS) * height);
    const pixels = ctx.getImageData(0, 0, width, height);
    const tip = cleanCell(pixels);
    if (!tip) throw new Error(`Fishing rod tip missing: ${index}`);
    ctx.putImageData(pixels, 0, 0);
    const cell = { image, tip };
    this.cells.set(index, cell);
    return cell;
  }

  /** The art looks to the right, whichever way the player faces. It is mirrored if the float is on the left. */
  paint(
    ctx: CanvasRenderingContext2D,
    entity: CharacterView,
    x: number,
    y: number,
    height: number,
    _direction: Direction,
    time: number,
    now: number,
  ): boolean {
    const index = fishingFrame(entity, time, now);
    if (index < 0) return false;
    const gender = entity.appearance?.gender === 'female' ? 'female' : 'male';
    const { image, tip } = this.cell(gender === 'female' ? FRAMES + index : index);
    const [footX, footY] = this.catalog.pivot;
    const scale = height / HEIGHT;
    const { fishingLineTarget: float } = entity;
    const side = float && float.x < x ? -1 : 1;
    // Turns a point of the cell into one of the canvas, mirrored about the foot like the picture
    // below. With the foot at 100, the tip at 180 and a scale of 0.5, it lies 40 to the right or
    // left of `x`.
    const at = (px: number, py: number): Point => ({ x: x + side * (px - footX) * scale, y: y + (py - footY) * scale });

    ctx.save();
    ctx.imageSmoothingEnabled = false;
    const body = this.colors.image(this.hair[gender].image(image, index, entity), entity.appearance);
    void this.gear.ask();
    const shown = this.gear.value?.dress(body, entity, wornCell('fish', 0, index), false) ?? body;
    // The mirroring must end before the line is drawn, since `at` has already mirrored the rod's
    // end.
    ctx.save();
    ctx.translate(x, y);
    ctx.scale(side, 1);
    ctx.drawImage(shown, -footX * scale, -footY * scale, image.width * scale, image.height * scale);
    ctx.restore();
    this.line.draw(ctx, entity, at(tip.x, tip.y), scale, now);
    ctx.restore();
    return true;
  }
}

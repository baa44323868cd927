import { FISH_TYPES } from '../../shared/items/fishing.ts';
import { ART_PROVIDER, type FrameRecord } from '../renderer/art-formats.ts';
import type { Direction } from '../renderer/directions.ts';
import { makeDrawing } from '../renderer/images/canvas.ts';
import { loadSprite } from '../renderer/sprite-loader.ts';
import type { CharacterView, Picture, Point } from '../renderer/surface.ts';
import { AppearanceColors } from './appearance-colors.ts';
import { type HairSheets, HairPatches } from './hair-patches.ts';
import type { LateArt } from './late-art.ts';
import { wornCell } from './worn-cells.ts';
import type { WornGear } from './worn-gear.ts';

/** Whoever fishes stands at the water with the rod out, reels, and holds up what was caught. */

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

const FRAMES = 40;
const [COLUMNS, ROWS] = [8, 10];
/** Waiting goes round in the first thirty frames; the rest follow the reel. */
const WAITING = 30;
const WAIT_MS = 125;
const REELING = FRAMES - WAITING;
/** A pull takes the fish this much further, and so long. */
const PULL = { progress: 7, ms: 650 };
/** The figure's height in a cell. */
const HEIGHT = 171;
/** Where in a cell the rod's end is looked for, and where the catch hangs. */
const ROD = { left: 140, top: 20, bottom: 110 };
const CATCH = { x: 176, y: 148, line: 78, size: 36 };

/** The frame of somebody who fishes; -1 for everybody else. */
export function fishingFrame({ fishing, dead }: Partial<CharacterView>, time: number, now = Date.now()): number {
  if (!fishing?.auto || dead) return -1;
  const { phase, progress = 0, speed = 1, updatedAt = now, lastPull = updatedAt } = fishing;
  if (phase === 'waiting') return Math.floor(Math.max(0, time) / WAIT_MS) % WAITING;
  if (phase !== 'reeling') return FRAMES - 1;
  const pulled = Math.min(1, Math.max(0, now - lastPull) / (PULL.ms / speed));
  const shown = progress + PULL.progress * pulled;
  return WAITING + Math.min(REELING - 1, Math.floor((shown / 100) * REELING));
}

const isRod = (red: number, green: number, blue: number, alpha: number): boolean =>
  alpha > 0 && red > 70 && green > 45 && red > 1.1 * green && green > 1.4 * blue;

/** Finds the rod's end and takes the painted line away: the real one runs to the float. */
export function cleanCell({ data, width, height }: Pick<ImageData, 'data' | 'width' | 'height'>): Point | undefined {
  let tip: Point | undefined;
  for (let x = ROD.left; x < width; x++) {
    let first: number | undefined;
    for (let y = ROD.top; y < ROD.bottom; y++) {
      const at = (y * width + x) * 4;
      if (data[at + 3]) first ??= y;
      if (tip?.x !== x && isRod(data[at]!, data[at + 1]!, data[at + 2]!, data[at + 3]!)) tip = { x, y };
    }
    if (first !== undefined) for (let y = first + 4; y < height; y++) data[(y * width + x) * 4 + 3] = 0;
  }
  return tip;
}

export class PlayerFishingPainter {
  private readonly catalog: FishingCatalog;
  private readonly sheet: Picture;
  private readonly gear: LateArt<WornGear>;
  private readonly colors = new AppearanceColors();
  private readonly cells = new Map<number, Cell>();
  private readonly hair: Record<'male' | 'female', HairPatches>;
  private readonly catches = new Map<string, Picture>();
  private readonly loads = new Map<string, Promise<Picture | undefined>>();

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
    ctx.drawImage(this.sheet, -(index % COLUMNS) * width, -Math.floor(index / COLUMNS) * height);
    const pixels = ctx.getImageData(0, 0, width, height);
    const tip = cleanCell(pixels);
    if (!tip) throw new Error(`Fishing rod tip missing: ${index}`);
    ctx.putImageData(pixels, 0, 0);
    const cell = { image, tip };
    this.cells.set(index, cell);
    return cell;
  }

  prepareCatch(type: string): Promise<Picture | undefined> {
    if (!FISH_TYPES.includes(type)) return Promise.resolve(undefined);
    const running = this.loads.get(type);
    if (running) return running;
    const task = loadSprite(`/assets/fishing-fish-v3/${type}.png`)
      .then((image) => {
        this.catches.set(type, image);
        return image;
      })
      .finally(() => this.loads.delete(type));
    this.loads.set(type, task);
    return task;
  }

  /** The pose looks out over the water, whichever way somebody faces: to the right, or mirrored to a float on the left. */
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
    const at = (px: number, py: number): Point => ({ x: x + side * (px - footX) * scale, y: y + (py - footY) * scale });

    ctx.save();
    ctx.imageSmoothingEnabled = false;
    const body = this.colors.image(this.hair[gender].image(image, index, entity), entity.appearance);
    void this.gear.ask();
    const shown = this.gear.value?.dress(body, entity, wornCell('fish', 0, index), false) ?? body;
    ctx.save();
    ctx.translate(x, y);
    ctx.scale(side, 1);
    ctx.drawImage(shown, -footX * scale, -footY * scale, image.width * scale, image.height * scale);
    ctx.restore();
    const { phase, catchType } = entity.fishing!;
    if (phase === 'done') this.paintCatch(ctx, entity, at, scale, now);
    else if (float) drawLine(ctx, at(tip.x, tip.y), float, '#cbd0ad', Math.max(0.5, 0.7 * scale));
    ctx.restore();
    if (phase === 'done' && catchType && !this.catches.has(catchType)) this.prepareCatch(catchType).catch(() => {});
    return true;
  }

  private paintCatch(
    ctx: CanvasRenderingContext2D,
    { fishing }: CharacterView,
    at: (x: number, y: number) => Point,
    scale: number,
    now: number,
  ): void {
    const { catchType = '', finishedAt = now } = fishing!;
    const fish = this.catches.get(catchType);
    if (!fish) return;
    const bob = 2 * Math.sin(Math.max(0, now - finishedAt) / 110);
    const place = at(CATCH.x, CATCH.y + bob);
    const size = CATCH.size * scale;
    drawLine(ctx, at(CATCH.x, CATCH.line), place, '#d3dab7', Math.max(0.5, 0.5 * scale));
    ctx.drawImage(fish, place.x - size / 2, place.y - size / 2, size, size);
  }
}

function drawLine(ctx: CanvasRenderingContext2D, from: Point, to: Point, colour: string, width: number): void {
  ctx.strokeStyle = colour;
  ctx.lineWidth = width;
  ctx.beginPath();
  ctx.moveTo(from.x, from.y);
  ctx.lineTo(to.x, to.y);
  ctx.stroke();
}

/*
 * Puts gear on the body pictures of players by copying one cell per worn item from its sheet,
 * lowest layer first. The catalogue, loaded once by the static loader, turns a character's
 * equipment into an outfit, and the outfit decides which sheets are needed. Preparing a character
 * waits for those sheets, while dressing one is synchronous: it starts loads for what is absent
 * and gives nothing until all are in. Outfits are remembered by equipment object and finished
 * pictures by body, cell and items.
 */
import { own } from '../../shared/kit/own.ts';
import type { EquipmentVisuals } from '../../shared/types/appearance.ts';
import { Failures } from '../kit/loading/failures.ts';
import { joinRunning } from '../kit/loading/shared-tasks.ts';
import { makeDrawing } from '../renderer/images/canvas.ts';
import { PixelCache } from '../renderer/images/pixel-cache.ts';
import { loadSprite } from '../renderer/sprite-loader.ts';
import type { CharacterView, Picture } from '../renderer/surface.ts';
import type { Layer } from '../pixels/layer.ts';
import { inDye } from '../pixels/tones.ts';
import { dyeOf } from './dyes.ts';
import { canvasOf, layerOf } from './picture-layers.ts';
import { WORN_COLUMNS, WORN_SCALE, type WornCatalog, type WornItem, type WornSheet } from './worn-cells.ts';

/** Draws worn items over the sprites of players, from sheets with a cell for every frame. */

const CATALOG = '/assets/worn-gear-v1/catalog.json';
const MOST_FRAMES = 256;

type Gender = 'male' | 'female';

interface Outfit {
  /** Item ids from the lowest layer to the highest. */
  ids: string[];
  /** The same without the weapon. */
  unarmed: string[];
  /** Colours of dyed items, by item id. */
  dyes: ReadonlyMap<string, string>;
}

const NOTHING: Outfit = { ids: [], unarmed: [], dyes: new Map() };

const genderOf = ({ appearance }: CharacterView): Gender => (appearance?.gender === 'female' ? 'female' : 'male');

type Rect = [x: number, y: number, width: number, height: number];

/**
 * Copies one cell into a layer of its own. Drawing the sheet at a negative offset brings the cell
 * to the origin, and the edges of the small canvas drop the rest.
 */
function cut(sheet: Picture, [x, y, width, height]: Rect): Layer {
  const { canvas, ctx } = makeDrawing(width, height);
  ctx.drawImage(sheet, -x, -y);
  return layerOf(canvas, width, height);
}

/**
 * Weak keys let a body that is no longer in use go, together with its number.
 */
const numbers = new WeakMap<Picture, number>();
let bodies = 0;

/** A number for each picture of a body, used in cache keys. */
function numberOf(body: Picture): number {
  const number = numbers.get(body) ?? ++bodies;
  numbers.set(body, number);
  return number;
}

export class WornGear {
  private readonly catalog: WornCatalog;
  private readonly sheets = new Map<string, Picture>();
  private readonly loads = new Map<string, Promise<void>>();
  private readonly failures = new Failures();
  private readonly outfits = new WeakMap<object, Outfit>();
  private readonly frames = new PixelCache<HTMLCanvasElement>({ maxEntries: MOST_FRAMES });

  constructor(catalog: WornCatalog) {
    this.catalog = catalog;
  }

  static async load(): Promise<WornGear> {
    const reply = await fetch(CATALOG, { cache: 'no-cache' });
    if (!reply.ok) throw new Error('โหลดข้อมูลชุดตัวละครไม่สำเร็จ');
    return new WornGear(await reply.json());
  }

  /** The worn items that have art. Items in a slot that isn't theirs are left out. */
  private outfitOf({ equipmentVisuals, look }: CharacterView): Outfit {
    // The outfit is kept per equipment object, so a change made inside the same object isn't
    // noticed; new equipment has to come as a new object.
    const gear = equipmentVisuals ?? (look as EquipmentVisuals | undefined);
    if (!gear) return NOTHING;
    let outfit = this.outfits.get(gear);
    if (!outfit) {
      const { order, items } = this.catalog;
      const dyes = new Map<string, string>();
      const worn = order.flatMap((slot) => {
        const thing = own(gear, slot) ?? {};
        const { type = '', cosmetic, artId } = thing;
        // A cosmetic item looks for its fashion entry first and falls back to its plain type;
        // other items try the type, then the art id.
        const names = cosmetic ? [`fashion:${type}`, type] : [type, artId];
        const id = names.find((name) => own(items, name)?.slot === slot);
        const dye = dyeOf(thing);
        if (id && dye) dyes.set(id, dye);
        // An empty array adds nothing in flatMap, so a slot without matching art leaves no gap in
        // the order.
        return id ?? [];
      });
      outfit = { ids: worn, unarmed: worn.filter((id) => items[id]!.slot !== 'weapon'), dyes };
      this.outfits.set(gear, outfit);
    }
    return outfit;
  }

  private sheetOf(id: string, gender: Gender): WornSheet {
    return (this.catalog.items[id] as WornItem).sheets[gender];
  }

  wears(entity: CharacterView, armed = true): boolean {
    return this.outfitOf(entity)[armed ? 'ids' : 'unarmed'].length > 0;
  }

  /** Whether the player's weapon has art. */
  showsWeapon(entity: CharacterView): boolean {
    const { ids, unarmed } = this.outfitOf(entity);
    return ids.length > unarmed.length;
  }

  /**
   * Waits for the sheets of the whole outfit, weapon included, and rejects if one of them fails.
   */
  async prepare(entity: CharacterView): Promise<void> {
    await Promise.all(this.outfitOf(entity).ids.map((id) => this.fetch(this.sheetOf(id, genderOf(entity)))));
  }

  private fetch(sheet: WornSheet): Promise<void> {
    const { path } = sheet;
    if (this.sheets.has(path)) return Promise.resolve();
    return joinRunning(this.loads, path, async () => void this.sheets.set(path, await loadSprite(sheet)));
  }

  /** The body with its gear on; undefined without gear, or while any of it is loading, so nobody is half dressed. */
  dress(body: Picture, entity: CharacterView, cell: number, armed = true): HTMLCanvasElement | undefined {
    const outfit = this.outfitOf(entity);
    const { dyes } = outfit;
    const ids = outfit[armed ? 'ids' : 'unarmed'];
    if (!ids.length) return undefined;
    const gender = genderOf(entity);
    // Names everything that changes the picture. Dyes follow their item id, so the same hat in two
    // colours has two entries.
    const key = `${gender} ${cell} ${numberOf(body)} ${ids.map((id) => id + (dyes.get(id) ?? '')).join()}`;
    const known = this.frames.get(key);
    if (known) return known;
    const sheets = ids.map((id) => this.sheetOf(id, gender));
    const missing = sheets.filter(({ path }) => !this.sheets.has(path));
    for (const sheet of missing) this.failures.attempt(sheet.path, () => this.fetch(sheet));
    // Nothing is cached here, so a later call checks the sheets again.
    if (missing.length) return undefined;

    const { canvas, ctx } = makeDrawing(body.width, body.height);
    ctx.drawImage(body, 0, 0);
    sheets.forEach(({ path, box }, i) => {
      const [left, top, width, height] = box;
      // With 16 columns, cell 17 is column 1 of row 1: a box of [10, 4, 20, 24] is read from [20,
      // 24, 20, 24] and drawn at [20, 8, 40, 48].
      const from: Rect = [(cell % WORN_COLUMNS) * width, Math.floor(cell / WORN_COLUMNS) * height, width, height];
      const to = [left, top, width, height].map((pixels) => pixels * WORN_SCALE) as Rect;
      const dye = dyes.get(ids[i]!);
      const sheet = this.sheets.get(path)!;
      // A dyed item is cut out first, so that only its own cell is recoloured, at the sheet's
      // size, before it is enlarged.
      if (dye) ctx.drawImage(canvasOf(inDye(cut(sheet, from), dye)), ...to);
      else ctx.drawImage(sheet, ...from, ...to);
    });
    this.frames.set(key, canvas);
    return canvas;
  }
}

/*
 * Loads a sheet of bandaging figures and paints the one that fits the player's healing action. The
 * clock picks the column, while body and facing pick the row through the catalog. The cut cell
 * goes to the wardrobe together with callbacks for the bare and the dressed figure, and
 * `drawGesture` puts the result on the canvas. `bandageFrame` and `bandageDirection` also serve
 * the base painter, which places the pouch by them.
 */
import { ART_PROVIDER } from '../renderer/art-formats.ts';
import type { Direction } from '../renderer/directions.ts';
import { loadSprite } from '../renderer/sprite-loader.ts';
import type { CharacterView, Picture } from '../renderer/surface.ts';
import { AppearanceColors } from './appearance-colors.ts';
import { drawGesture, GestureCells, gestureFrame, type GestureRecord } from './gesture-sheet.ts';
import type { Wardrobe } from './wardrobe.ts';
import { GestureOutfits } from './wearables/gesture-outfits.ts';
import { wornCell } from './worn-cells.ts';

/** Draws players who bandage an arm. The animation plays once while they heal. */

const FRAMES = 9;
/**
 * Two bodies in three facings give six rows, and each row holds nine frames.
 */
const ROWS = 6;
const FACINGS = ['south', 'south-east', 'south-west'] as const;

type Facing = (typeof FACINGS)[number];

interface BandageCatalog {
  provider: string;
  visualReview: boolean;
  sheet: GestureRecord;
  pivot: [x: number, y: number];
  skins: Partial<Record<'male' | 'female', Partial<Record<Facing, { row: number; frames: unknown[] }>>>>;
}

export const bandageFrame = (action: CharacterView['action'], now: number, frames = FRAMES): number =>
  gestureFrame(action, 'heal', now, frames);

/** The art shows the gesture from the front only, straight or turned to one side. */
export function bandageDirection(direction: string): Facing {
  // Northern directions fall to the front view of the same side: `north-west` gives `south-west`,
  // and plain `north` gives `south`.
  if (direction.includes('west')) return 'south-west';
  return direction.includes('east') ? 'south-east' : 'south';
}

export class BandagePainter {
  private readonly catalog: BandageCatalog;
  private readonly cells: GestureCells;
  private readonly colors = new AppearanceColors();
  private readonly outfits = new GestureOutfits();
  private readonly wardrobe: Wardrobe;

  constructor(catalog: BandageCatalog, sheet: Picture, wardrobe: Wardrobe) {
    this.catalog = catalog;
    this.cells = new GestureCells(catalog.sheet, sheet);
    this.wardrobe = wardrobe;
  }

  static async load(wardrobe: Wardrobe): Promise<BandagePainter> {
    const reply = await fetch('/assets/player-bandage-v2/catalog.json');
    if (!reply.ok) throw new Error('โหลดท่าพันแผลไม่สำเร็จ');
    const catalog = (await reply.json()) as BandageCatalog;
    const { provider, visualReview, sheet, skins } = catalog;
    // Checked here in full because `paint` looks up the skin and facing without a test; optional
    // chaining turns missing parts into the error below instead of a type error.
    const whole = (['male', 'female'] as const).every((gender) =>
      FACINGS.every((facing) => skins?.[gender]?.[facing]?.frames?.length === FRAMES),
    );
    const drawn = sheet?.columns === FRAMES && sheet.rows === ROWS;
    if (provider !== `${ART_PROVIDER} + Aseprite` || visualReview !== true || !drawn || !whole)
      throw new Error('ท่าพันแผล PixelLab/Aseprite ไม่ครบ');
    return new BandagePainter(catalog, await loadSprite(sheet), wardrobe);
  }

  /** Returns false while the player's clothes are loading for this gesture, so that they stand dressed until then. */
  paint(
    ctx: CanvasRenderingContext2D,
    entity: CharacterView,
    x: number,
    y: number,
    height: number,
    direction: Direction,
    _time: number,
    now: number,
  ): boolean {
    const frame = bandageFrame(entity.action, now);
    // A negative frame means that the player isn't bandaging now, so the caller goes on to its
    // next way of drawing them.
    if (frame < 0) return false;
    const { appearance } = entity;
    const facing = bandageDirection(direction);
    const { row } = this.catalog.skins[appearance?.gender === 'female' ? 'female' : 'male']![facing]!;
    const body = this.cells.at(frame, row);
    // The position in `FACINGS` stands for the side, so reordering that list would change the cell
    // that is asked for.
    const cell = wornCell('bandage', FACINGS.indexOf(facing), frame);
    const shown = this.wardrobe.dressed(entity, {
      bare: () => this.colors.image(body, appearance),
      cell,
      whole: (wearables) => this.outfits.dress(entity, { body, cell, facing }, wearables),
    });
    if (shown) drawGesture(ctx, shown, this.catalog.pivot, x, y, height);
    return !!shown;
  }
}

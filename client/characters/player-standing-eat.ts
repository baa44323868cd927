/*
 * Loads a sheet of eating poses, has outfits fitted onto them, and paints the one frame that suits
 * a player's action and the clock. Loading checks the catalogue before it requests the picture,
 * then passes on a function that cuts cells from the sheet. Painting offers the wardrobe a bare
 * frame, a worn cell and, if there is a selection, a whole outfit, and draws what it returns. A
 * player without a current frame has their fitted frames released by that same paint call.
 */
import { ART_PROVIDER } from '../renderer/art-formats.ts';
import type { Direction } from '../renderer/directions.ts';
import { loadSprite } from '../renderer/sprite-loader.ts';
import type { CharacterView } from '../renderer/surface.ts';
import { drawGesture, GestureCells, gestureFrame, type GestureRecord } from './gesture-sheet.ts';
import { EATING_FRAMES, eatingOutfitSelection, StandingEatOutfits } from './standing-eat-outfits.ts';
import type { Wardrobe } from './wardrobe.ts';
import { isWhollyDrawn } from './wearables/visual-entity.ts';
import { wornCell } from './worn-cells.ts';

/** Draws players who eat standing, with a spoon from a bowl. */

const [COLUMNS, ROWS] = [8, 4];

interface EatingCatalog {
  provider: string;
  visualReview: boolean;
  sheet: GestureRecord;
  pivot: [x: number, y: number];
  skins: Partial<Record<'male' | 'female', { frames: unknown[] }>>;
}

/**
 * Returns a negative number when there is nothing to draw. Meals at a table are excluded even
 * while the action itself still runs.
 */
export const standingEatFrame = (action: CharacterView['action'], now: number): number =>
  action?.mealAtTable ? -1 : gestureFrame(action, 'eat', now, EATING_FRAMES);

export class PlayerStandingEatPainter {
  private readonly catalog: EatingCatalog;
  private readonly fitted: StandingEatOutfits;
  private readonly wardrobe: Wardrobe;

  constructor(catalog: EatingCatalog, fitted: StandingEatOutfits, wardrobe: Wardrobe) {
    this.catalog = catalog;
    this.fitted = fitted;
    this.wardrobe = wardrobe;
  }

  static async load(wardrobe: Wardrobe): Promise<PlayerStandingEatPainter> {
    const reply = await fetch('/assets/player-standing-eat-v1/catalog.json');
    if (!reply.ok) throw new Error('โหลดท่ายืนกินอาหารไม่สำเร็จ');
    const catalog = (await reply.json()) as EatingCatalog;
    const { provider, visualReview, sheet, skins } = catalog;
    // The JSON is only cast to its type, so optional chaining turns missing parts into a failed
    // check with the message below instead of a TypeError.
    const whole = skins?.male?.frames?.length === EATING_FRAMES && skins.female?.frames?.length === EATING_FRAMES;
    const drawn = sheet?.columns === COLUMNS && sheet.rows === ROWS;
    if (provider !== ART_PROVIDER || visualReview !== true || !drawn || !whole)
      throw new Error('ท่ายืนกินอาหาร PixelLab ไม่ครบ');
    const cells = new GestureCells(sheet, await loadSprite(sheet));
    // Men fill the upper half of the sheet and women the lower, row by row: frame 9 of a woman is
    // column 1, row 1 + 2 = 3.
    const fitted = await StandingEatOutfits.load((gender, frame) =>
      cells.at(frame % COLUMNS, Math.floor(frame / COLUMNS) + (gender === 'female' ? ROWS / 2 : 0)),
    );
    return new PlayerStandingEatPainter(catalog, fitted, wardrobe);
  }

  async prepare(entity: CharacterView): Promise<true> {
    // Without a selection an empty list is prepared, which is also what paint asks for as the bare
    // frames.
    const choices = isWhollyDrawn(entity) ? eatingOutfitSelection(entity) : undefined;
    return this.fitted.prepare(entity, choices ?? []);
  }

  /** The art shows only the front, whichever way the player faces. */
  paint(
    ctx: CanvasRenderingContext2D,
    entity: CharacterView,
    x: number,
    y: number,
    height: number,
    _direction: Direction,
    _time: number,
    now: number,
  ): boolean {
    const frame = standingEatFrame(entity.action, now);
    if (frame < 0) {
      this.fitted.release(entity);
      return false;
    }
    const choices = eatingOutfitSelection(entity);
    const shown = this.wardrobe.dressed(entity, {
      // Both ways of getting a frame may yield undefined. Nothing is drawn then, and paint returns
      // false.
      bare: () => this.fitted.framesFor(entity, [])?.[frame],
      cell: wornCell('eat', 0, frame),
      whole: choices && (() => this.fitted.framesFor(entity, choices)?.[frame]),
    });
    if (shown) drawGesture(ctx, shown, this.catalog.pivot, x, y, height);
    return !!shown;
  }
}

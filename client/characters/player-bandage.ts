import { ART_PROVIDER } from '../renderer/art-formats.ts';
import type { Direction } from '../renderer/directions.ts';
import { loadSprite } from '../renderer/sprite-loader.ts';
import type { CharacterView, Picture } from '../renderer/surface.ts';
import { AppearanceColors } from './appearance-colors.ts';
import { drawGesture, GestureCells, gestureFrame, type GestureRecord } from './gesture-sheet.ts';
import type { LateArt } from './late-art.ts';
import { wornCell } from './worn-cells.ts';
import { dressedForGesture, type WornGear } from './worn-gear.ts';

/** Players who look after a wound: one hand winds a bandage around the other arm, once through the healing. */

const FRAMES = 9;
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

/** The gesture is seen from the front, turned a little to the side that somebody faces. */
export function bandageDirection(direction: string): Facing {
  if (direction.includes('west')) return 'south-west';
  return direction.includes('east') ? 'south-east' : 'south';
}

export class BandagePainter {
  private readonly catalog: BandageCatalog;
  private readonly cells: GestureCells;
  private readonly colors = new AppearanceColors();
  private readonly gear: LateArt<WornGear>;

  constructor(catalog: BandageCatalog, sheet: Picture, gear: LateArt<WornGear>) {
    this.catalog = catalog;
    this.cells = new GestureCells(catalog.sheet, sheet);
    this.gear = gear;
  }

  static async load(gear: LateArt<WornGear>): Promise<BandagePainter> {
    const reply = await fetch('/assets/player-bandage-v2/catalog.json');
    if (!reply.ok) throw new Error('โหลดท่าพันแผลไม่สำเร็จ');
    const catalog = (await reply.json()) as BandageCatalog;
    const { provider, visualReview, sheet, skins } = catalog;
    const whole = (['male', 'female'] as const).every((gender) =>
      FACINGS.every((facing) => skins?.[gender]?.[facing]?.frames?.length === FRAMES),
    );
    const drawn = sheet?.columns === FRAMES && sheet.rows === ROWS;
    if (provider !== `${ART_PROVIDER} + Aseprite` || visualReview !== true || !drawn || !whole)
      throw new Error('ท่าพันแผล PixelLab/Aseprite ไม่ครบ');
    return new BandagePainter(catalog, await loadSprite(sheet), gear);
  }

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
    if (frame < 0) return false;
    const gender = entity.appearance?.gender === 'female' ? 'female' : 'male';
    const facing = bandageDirection(direction);
    const body = this.colors.image(this.cells.at(frame, this.catalog.skins[gender]![facing]!.row), entity.appearance);
    const shown = dressedForGesture(this.gear, body, entity, wornCell('bandage', FACINGS.indexOf(facing), frame));
    if (shown) drawGesture(ctx, shown, this.catalog.pivot, x, y, height);
    return !!shown;
  }
}

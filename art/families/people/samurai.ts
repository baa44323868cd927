/*
 * Draws the samurai set on each skin, in each direction and at each moment of its actions, and
 * writes the catalogues that describe the frames. `drawFacing` handles one skin and direction: it
 * stores the whole frame, the bare body and an atlas of pieces, measures the geometry, and keeps
 * the trousers as rasters. `bind` merges these results, packs the trousers into one common atlas,
 * and repeats the idle frames in a smaller catalogue. Two further parts, `plates` and `katana`,
 * write single pictures and return nothing to merge. Catalogue entries are tied together by the
 * key from `nativeKey`.
 */
import {
  type ArmBones,
  CHEST_ATLAS,
  CLOTH_ROWS,
  GEOMETRY,
  GEOMETRY_SCOPE,
  KATANA_SOURCE,
  NATIVE_CATALOG,
  nativeKey,
  OWNERS,
  PLATES,
  SAMURAI_ACTIONS,
  SAMURAI_STANDING,
  UNDRESS_CATALOG,
  UNDRESS_SCOPE,
  type UndressCatalog,
  type UndressFrame,
  type Run,
  type SakuraNativeFrame,
  type SakuraPartLayer,
  type SamuraiAction,
  type SamuraiGeometry,
  type SamuraiStanding,
} from '../../../client/characters/sakura/native-catalog.ts';
import type { SpriteSheetPage } from '../../../client/renderer/art-formats.ts';
import { SAKURA_ITEMS } from '../../tables.ts';
import { Atlas } from '../../kit/atlas.ts';
import { family, type Output } from '../../kit/output.ts';
import { alphaAt, bounds, crop, enlarge, type Box, type Raster } from '../../kit/raster.ts';
import { SOURCE } from '../../kit/record.ts';
import { packSheets, type SheetFrame } from '../../kit/sprite-sheets.ts';
import { BODIES, PIVOT } from '../../people/player.ts';
import { battlePlates, chestAtlas } from '../../people/worn/plates.ts';
import { samurai, withUprightKatana, type SamuraiFrame, type SamuraiPiece } from '../../people/worn/samurai.ts';
import { DIRECTIONS, TRUNK, type Direction } from '../../people/skeleton.ts';
import type { Wear } from '../../people/rig/rig-pieces.ts';
import { gearLayer, handIn, type Mannequin, placeOf } from '../../people/worn/worn-gear.ts';

/** The samurai set: every frame as a whole and in pieces, with the positions for fitting ordinary clothes. */

const ROOT = 'sakura-native-layers-v3';
const SIDE = 192;
const BODY_HEIGHT = 175;
const HEAD_WIDTH = 38;
/**
 * Spreads each action into its frames: one with a count of 4 gives the indexes 0 to 3.
 */
const MOMENTS = Object.entries(SAMURAI_ACTIONS).flatMap(([action, count]) =>
  Array.from({ length: count }, (_, index) => ({ action: action as SamuraiAction, index })),
);

/**
 * Gear that covers nothing but the arms and hands, used to find the pixels they take up in a
 * frame.
 */
const ARMS: Wear = { arm: [[0, 1, 'steel']], hand: 'steel', bulk: 0.1 };

/** Adds a piece to the atlas, cropped to its visible pixels; `x` and `y` are its position in the frame. */
function layerOf({ image, mask }: SamuraiPiece, z: number, atlas: Atlas): SakuraPartLayer {
  // Image and mask are cropped to one box around both, so a single `x` and `y` places either of
  // them and they stay aligned pixel for pixel.
  const [shown, covered] = [bounds(image), bounds(mask)];
  const box = {
    left: Math.min(shown.left, covered.left),
    top: Math.min(shown.top, covered.top),
    right: Math.max(shown.right, covered.right),
    bottom: Math.max(shown.bottom, covered.bottom),
  };
  return {
    z,
    x: box.left,
    y: box.top,
    atlasImage: atlas.add(crop(image, box)),
    atlasMask: atlas.add(crop(mask, box)),
  };
}

/**
 * Lists the visible pixels as horizontal runs of row, first column and width. Visible pixels at x
 * 3, 4, 5 and 8 of row 5 give [5, 3, 3] and [5, 8, 1].
 */
function runsOf(picture: Raster): Run[] {
  const runs: [number, number, number][] = [];
  for (let y = 0; y < picture.height; y++)
    for (let x = 0; x < picture.width; x++)
      if (alphaAt(picture, x, y)) {
        // A visible left neighbour means that the last run is still open. At x = 0 this relies on
        // `alphaAt` giving 0 outside the picture; otherwise a run would carry on from the row
        // before.
        if (alphaAt(picture, x - 1, y)) runs.at(-1)![2]++;
        else runs.push([y, x, 1]);
      }
  return runs;
}

/** Vector from the hand to the farthest point of the blade; up if the blade isn't visible. */
function forwardOf(blade: Raster, [gx, gy]: readonly [number, number]): [number, number] {
  // The start value points up because y grows downwards. It survives if there are no runs, or none
  // that leads away from the hand.
  let [forward, far]: [[number, number], number] = [[0, -1], 0];
  for (const [y, x, width] of runsOf(blade))
    for (const end of [x, x + width - 1]) {
      // Only the two ends of a run are measured, since no pixel between them can be farther away.
      // From a grip at [10, 10], the run [10, 12, 5] has ends at 12 and 16, and the second gives
      // [6, 0].
      const away = Math.hypot(end - gx, y - gy);
      if (away > far) [forward, far] = [[end - gx, y - gy], away];
    }
  return forward;
}

/**
 * The order is shoulder, elbow, wrist, each converted from the figure's own coordinates to a
 * position in the frame.
 */
function bonesOf(figure: Mannequin, side: 0 | 1): ArmBones {
  const { shoulder, elbow, wrist } = figure.bones.arms[side];
  return [placeOf(figure, shoulder), placeOf(figure, elbow), placeOf(figure, wrist)];
}

/**
 * Measures where head, torso, hand, blade and arms lie. The head box has a fixed width centred on
 * the spine and reaches from the body's highest visible pixel to the chin: with the head at x 96,
 * top 20 and chin 60 it is [77, 20, 38, 40]. The arm layer is doubled in size to match the frame.
 */
function geometryOf({ body, blade, figure }: SamuraiFrame): SamuraiGeometry {
  const { bones, s } = figure;
  const [headX] = placeOf(figure, bones.spine((TRUNK + 12) * s));
  const [, chin] = placeOf(figure, bones.spine((TRUNK + 4) * s));
  const { top } = bounds(body);
  const grip = handIn(figure);
  return {
    cut: runsOf(blade),
    headBox: [headX - HEAD_WIDTH / 2, top, HEAD_WIDTH, chin - top],
    torsoCenter: placeOf(figure, bones.spine(15 * s))[0],
    grip,
    forward: forwardOf(blade, grip),
    arms: runsOf(enlarge(gearLayer(ARMS, figure), 2)),
    bones: [bonesOf(figure, 0), bonesOf(figure, 1)],
  };
}

interface Drawn {
  frames?: Record<string, SakuraNativeFrame>;
  geometry?: Record<string, SamuraiGeometry>;
  trousers?: Trousers[];
  sheets?: SpriteSheetPage[];
}

function drawFacing(skin: string, direction: Direction, out: Output): Drawn {
  const frames: NonNullable<Drawn['frames']> = {};
  const geometry: NonNullable<Drawn['geometry']> = {};
  const trousers: Trousers[] = [];
  const filed: SheetFrame[] = [];
  // Stores a picture and also remembers it for the sprite sheets, so a frame written without
  // `file` would be absent from them.
  const file = (path: string, picture: Raster): SheetFrame['frame'] => {
    const frame = out.picture(`${ROOT}/${path}.png`, picture);
    filed.push({ frame, picture });
    return frame;
  };
  for (const { action, index } of MOMENTS) {
    const key = nativeKey(skin, action, direction, index);
    const made = samurai(skin, action, direction, index);
    const source = file(`${key}-source`, made.source);
    const body = file(`${key}-body`, made.body);
    // Each frame has an atlas of its own. The body and the layers have to be added before
    // `atlas.draw()` is called below, or they would be absent from the picture.
    const atlas = new Atlas(2 * SIDE);
    const bodyBox = atlas.add(made.body);
    // A piece's place in the list becomes its `z`, so the order in which `samurai` returns the
    // pieces is the stacking order.
    const parts = made.pieces.map((piece, z) => [
      piece.id,
      { slot: SAKURA_ITEMS[piece.id]!.kind, sourceFrameSha256: source.sha256, layers: [layerOf(piece, z, atlas)] },
    ]);
    frames[key] = {
      source: source.path,
      sourceFrameSha256: source.sha256,
      body: body.path,
      bodySha256: body.sha256,
      atlas: { ...file(`${key}-pieces`, atlas.draw()), body: bodyBox },
      parts: Object.fromEntries(parts),
      bodyHeight: BODY_HEIGHT,
      pivot: [...PIVOT],
    };
    geometry[key] = geometryOf(made);
    // Kept as a raster and not written here, since `bind` puts the trousers of all skins and
    // directions into one picture.
    trousers.push(wholeTrousers(key, made));
  }
  // Packing comes last, when `filed` holds the pictures of all moments.
  return { frames, geometry, trousers, sheets: packSheets(`${ROOT}/${skin}/${direction}`, filed, out) };
}

/** Complete trousers without the armour above them, and which pieces cover them. */
interface Trousers {
  key: string;
  cloth: Raster;
  frame: Omit<UndressFrame, 'rect'>;
}

/**
 * The cloth is cut to at most `CLOTH_ROWS` rows from its top edge. `offset` keeps its place in the
 * frame, which the crop would otherwise lose.
 */
function wholeTrousers(key: string, { pieces, blade }: SamuraiFrame): Trousers {
  const { image } = pieces.find(({ id }) => id === 'sakuraPants')!;
  const { left, top, right, bottom } = bounds(image);
  const box = { left, top, right, bottom: Math.min(bottom, top + CLOTH_ROWS) };
  return { key, cloth: crop(image, box), frame: { offset: [left, top], ownership: ownersIn(pieces, blade, box) } };
}

/** Pieces that don't count as covering: the trousers themselves, and the armour, which is off in these frames. */
const ASIDE = ['sakuraPants', 'sakuraArmor'];

function ownersIn(
  pieces: readonly SamuraiPiece[],
  blade: Raster,
  { left, top, right, bottom }: Box,
): UndressFrame['ownership'] {
  // Runs of row, first column, width and owner, in frame coordinates. Owners 0, 0, none, 2, 2 from
  // x 80 in row 100 give [100, 80, 2, 0] and [100, 83, 2, 2].
  const runs: UndressFrame['ownership'] = [];
  const ownerAt = (x: number, y: number): number | undefined => {
    // The blade is tested first, so it wins over any piece at the same pixel, and it always has
    // the number 0.
    if (alphaAt(blade, x, y)) return 0;
    // Later pieces lie on top, hence the search from the end. Just the topmost piece decides: if
    // it is one of `ASIDE`, the pixel has no owner.
    const owner = pieces.findLast(({ image }) => alphaAt(image, x, y))?.id;
    return owner && !ASIDE.includes(owner) ? OWNERS.indexOf(owner) : undefined;
  };
  for (let y = top; y < bottom; y++) {
    // Starts afresh in each row, so that a run can't continue from the end of the row above.
    let last: number | undefined;
    for (let x = left; x < right; x++) {
      const owner = ownerAt(x, y);
      if (owner !== undefined && owner === last) runs.at(-1)![2]++;
      else if (owner !== undefined) runs.push([y, x, 1, owner]);
      // Also stores undefined, so a gap ends the run and the same owner behind it starts a new
      // one.
      last = owner;
    }
  }
  return runs;
}

/**
 * Single pictures that don't belong to a skin and direction. They return an empty object, which
 * adds nothing in `bind`.
 */
const PARTS: Record<string, (out: Output) => Drawn> = {
  plates(out) {
    out.picture(PLATES.slice('/assets/'.length), battlePlates());
    out.picture(CHEST_ATLAS.slice('/assets/'.length), chestAtlas());
    return {};
  },
  katana(out) {
    const { source } = samurai('male-02', 'idle', 'east', 0);
    out.picture(KATANA_SOURCE.slice('/assets/'.length), withUprightKatana(source));
    return {};
  },
};

export default family<Drawn>({
  parts: [...Object.keys(PARTS), ...Object.keys(BODIES).flatMap((skin) => DIRECTIONS.map((way) => `${skin} ${way}`))],
  draw(part, out) {
    // Frame parts are named by skin and direction with a space between them. A name without a
    // space has no direction and is looked up in `PARTS`, so names there mustn't contain one.
    const [skin, direction] = part.split(' ') as [string, Direction?];
    return direction ? drawFacing(skin, direction, out) : PARTS[skin]!(out);
  },
  bind(parts, out) {
    const drawn = Object.values(parts);
    // `Object.assign` skips the undefined frames of `plates` and `katana`. Keys have to differ
    // between parts, as a later one would overwrite an equal one.
    const frames = Object.assign({}, ...drawn.map((made) => made.frames)) as SamuraiStanding['frames'];
    const geometry = Object.assign({}, ...drawn.map((made) => made.geometry)) as SamuraiStanding['geometry'];
    out.json(NATIVE_CATALOG.slice('/assets/'.length), {
      scope: 'sakura-native-frame-parts',
      source: SOURCE,
      complete: true,
      productionApproved: true,
      frames,
      fileHashes: {},
      sheets: drawn.flatMap(({ sheets }) => sheets ?? []),
    });
    const atlas = new Atlas(1024);
    // Adding the cloth to the atlas is what yields its `rect`, so this step has to be finished
    // before the atlas is drawn for the catalogue below.
    const trousers = drawn
      .flatMap((made) => made.trousers ?? [])
      .map(({ key, cloth, frame }) => [key, { rect: atlas.add(cloth), ...frame }] as const);
    out.json(UNDRESS_CATALOG.slice('/assets/'.length), {
      scope: UNDRESS_SCOPE,
      provider: 'Aseprite',
      source: SOURCE,
      originalVisiblePixels: true,
      image: out.picture('sakura-complete-pants-v1/trousers.png', atlas.draw()).path,
      frames: Object.fromEntries(trousers),
    } satisfies UndressCatalog & { source: string });
    out.json(GEOMETRY.slice('/assets/'.length), {
      scope: GEOMETRY_SCOPE,
      frames: geometry,
    });
    // Picks frames by the action in their key, and so depends on `nativeKey` putting it between
    // slashes.
    const standing = <T>(all: Record<string, T>): Record<string, T> =>
      Object.fromEntries(Object.entries(all).filter(([key]) => key.includes('/idle/')));
    out.json(SAMURAI_STANDING.slice('/assets/'.length), {
      frames: standing(frames),
      geometry: standing(geometry),
    } satisfies SamuraiStanding);
  },
});

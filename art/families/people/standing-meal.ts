/*
 * Draws the bodies eating while they stand, facing south, together with the worn layers that go
 * over the same frames. For one skin, draw makes the clip, cuts masks out of it, and lets drawWorn
 * dress mannequins posed by the same eat(i), so frame i means the same moment in every sheet.
 * Masks and layers are cropped to the box they share across their frames, and that box's corner is
 * recorded as the offset. Once the skins are drawn, bind stacks the uncropped clips into one
 * picture and writes two catalogues keyed by gender.
 */
import { REGIONS } from '../../../client/characters/body-regions.ts';
import { EATING_FRAMES, type EatingOutfits, type EatingPart } from '../../../client/characters/standing-eat-outfits.ts';
import { PANTS_ART_IDS } from '../../../client/characters/wearables/pants-visuals.ts';
import { CARGO_PANTS, RELEASED_SLOTS } from '../../../client/characters/wearables/released-slots.ts';
import { ART_PROVIDER } from '../../../client/renderer/art-formats.ts';
import { glow } from '../../kit/color.ts';
import { family, type Output } from '../../kit/output.ts';
import { of } from '../../kit/palette.ts';
import {
  alphaAt,
  blit,
  colorAt,
  commonBounds,
  crop,
  enlarge,
  put,
  raster,
  type Box,
  type Raster,
} from '../../kit/raster.ts';
import { SOURCE, filed } from '../../kit/record.ts';
import type { Look } from '../../people/look.ts';
import { eat } from '../../people/doings/pastimes.ts';
import { BODIES, PIVOT, playerFrame } from '../../people/player.ts';
import type { Wear } from '../../people/rig/rig-pieces.ts';
import { SLOTS, WARDROBE } from '../../people/rig/rig-wardrobe.ts';
import { regionMask } from '../../people/doings/seated.ts';
import { CARGO, DYED, baseColorOf, clothMask } from '../../people/worn/worn-cuts.ts';
import { gearLayer, mannequin } from '../../people/worn/worn-gear.ts';

/** Players eating while they stand, and everything that can be worn meanwhile. */

const SKINS = Object.keys(BODIES);
/**
 * Cells in a row. The number of cells has to be a multiple of it, because sheet divides by it to
 * get its rows, and bind reserves two rows for a skin, which fits sixteen frames.
 */
const COLUMNS = 8;
const CELL = 192;
const ROOT = 'player-standing-eat-outfits-v2';
const MOMENTS = Array.from({ length: EATING_FRAMES }, (_, i) => i);
/**
 * Weapons are left out, as the bowl and the spoon take both hands.
 */
const WORN = [CARGO_PANTS, ...Object.keys(RELEASED_SLOTS).filter((id) => RELEASED_SLOTS[id] !== 'weapon')];

const BOWL = of.jade;
const SPOON = of.silver;
/**
 * Used here only to recognise food by colour in draw.
 */
const RICE = glow(0xf2e6c4);

/**
 * Replaces whatever the look holds in either hand, since the spread comes first.
 */
const withMeal = (look: Look): Look => ({
  ...look,
  left: { kind: 'bowl', ramp: BOWL },
  right: { kind: 'spoon', ramp: SPOON },
});

/** Two rows of eight cells, cropped to the given box. */
function sheet(cells: readonly Raster[], { left, top, right, bottom }: Box): Raster {
  const [width, height] = [right - left, bottom - top];
  // Sixteen cells give 16 / 8 = 2 rows.
  const whole = raster(width * COLUMNS, height * (cells.length / COLUMNS));
  // Cell 11 lands in column 3 of row 1.
  cells.forEach((cell, i) =>
    blit(whole, crop(cell, { left, top, right, bottom }), (i % COLUMNS) * width, Math.floor(i / COLUMNS) * height),
  );
  return whole;
}

/**
 * Stands for a sheet without a single pixel; no picture is written for it.
 */
const EMPTY = { path: '', empty: true };

/**
 * One box serves all frames, so a single offset puts each of them back in place. A box from (40,
 * 20) to (100, 90) gives a frameSize of 60 by 70 and an offset of 40, 20.
 */
function fileCells(out: Output, name: string, cells: readonly Raster[]): EatingPart['sheet'] {
  const box = commonBounds(cells);
  if (!box) return EMPTY;
  return {
    ...out.picture(`${ROOT}/${name}.png`, sheet(cells, box)),
    frameSize: [box.right - box.left, box.bottom - box.top],
    offset: [box.left, box.top],
  };
}

/** A white mask of the pixels that pass. */
function only(from: Raster, passes: (color: number, x: number, y: number) => boolean): Raster {
  // Transparent pixels are skipped before the test, so passes need not deal with them.
  const to = raster(from.width, from.height);
  for (let y = 0; y < from.height; y++)
    for (let x = 0; x < from.width; x++)
      if (alphaAt(from, x, y) && passes(colorAt(from, x, y), x, y)) put(to, x, y, 0xffffff);
  return to;
}

/** Sleeves and gloves are a layer above everything else, as they move with the arms. */
const onArms = ({ arm, hand, bulk }: Wear): Wear | undefined => (arm || hand ? { arm, hand, bulk } : undefined);
/**
 * Keeps bulk, so the body part and the sleeves of one garment are drawn with the same bulk.
 */
const offArms = ({ arm, hand, ...rest }: Wear): Wear => rest;

/**
 * What draw hands to bind. The clip stays as rasters because its picture covers several skins and
 * can only be put together in bind.
 */
interface Drawn {
  masks: EatingOutfits['skins']['male']['masks'];
  parts: Record<string, EatingPart>;
  clip: Raster[];
}

function drawWorn(skin: string, out: Output): Record<string, EatingPart> {
  // Has to stay in step with withMeal, as these layers go over frames drawn with the same two
  // things in hand.
  const held = { left: { kind: 'bowl', ramp: BOWL }, right: { kind: 'spoon', ramp: SPOON } } as const;
  // Posed once for a skin and shared by everything worn.
  const bodies = MOMENTS.map((i) => mannequin(skin, eat(i), 'south', held));
  const parts = WORN.map((id): [string, EatingPart] => {
    // Every id other than the cargo trousers needs an entry in WARDROBE; without one, onArms would
    // fail on undefined.
    const wear = id === CARGO_PANTS ? CARGO : WARDROBE[id]!;
    // Ids among the pants art count as trousers whatever RELEASED_SLOTS says. The slot's place in
    // SLOTS becomes z, and a slot missing there would give -1.
    const slot = id === CARGO_PANTS || PANTS_ART_IDS.has(id) ? 'pants' : RELEASED_SLOTS[id]!;
    const tone = DYED[id];
    // Cells are doubled before they are cropped, so frameSize and offset count doubled pixels.
    const file = (name: string, cells: Raster[]): EatingPart['sheet'] =>
      fileCells(
        out,
        `${skin}/${id}-${name}`,
        cells.map((cell) => enlarge(cell, 2)),
      );
    const layers = (cut: Wear): Raster[] => bodies.map((body) => gearLayer(cut, body));
    const sleeves = onArms(wear);
    // Kept at the original size, because the dye mask is cut from these same cells. That mask is
    // then cropped to its own box, so its offset can differ from that of the worn sheet.
    const worn = layers(offArms(wear));
    return [
      id,
      {
        sheet: file('worn', worn),
        motion: sleeves ? file('arms', layers(sleeves)) : EMPTY,
        dyeMask: tone
          ? file(
              'dye',
              worn.map((cell) => clothMask(cell, tone)),
            )
          : EMPTY,
        z: SLOTS.indexOf(slot),
        baseColor: baseColorOf(id),
      },
    ];
  });
  return Object.fromEntries(parts);
}

export default family<Drawn>({
  parts: SKINS,
  draw(skin, out) {
    const look = withMeal(BODIES[skin]!.look);
    const clip = MOMENTS.map((i) => playerFrame(look, eat(i), 'south'));
    const file = (name: string, cells: readonly Raster[]): EatingPart['sheet'] =>
      fileCells(out, `${skin}/${name}`, cells);
    const regions = REGIONS.map(
      (region) =>
        [
          region,
          file(
            region,
            MOMENTS.map((i) => regionMask(look, region, eat(i), 'south')),
          ),
        ] as const,
    );
    // The food mask goes by colour alone, so clothes in one of these tones would pass too; inHands
    // therefore limits it to rows 41 to 129.
    const meal = new Set([...BOWL, ...SPOON, ...RICE]);
    const inHands = (y: number): boolean => y > 40 && y < 130;
    // Leaves out the first tone of the skin, so pixels in that tone are missing from the
    // foreground mask. The mask is also limited to columns 57 to 135 and rows 85 to 129.
    const bare = new Set<number>(look.skin.slice(1));
    return {
      clip,
      masks: {
        ...(Object.fromEntries(regions) as Pick<Drawn['masks'], (typeof REGIONS)[number]>),
        foreground: file(
          'foreground',
          clip.map((frame) => only(frame, (color, x, y) => bare.has(color) && y > 84 && y < 130 && x > 56 && x < 136)),
        ),
        food: file(
          'food',
          clip.map((frame) => only(frame, (color, _x, y) => meal.has(color) && inHands(y))),
        ),
      },
      parts: drawWorn(skin, out),
    };
  },
  bind(parts, out) {
    const whole = raster(CELL * COLUMNS, CELL * 2 * SKINS.length);
    // The full cell, so frames keep their place and need no offset, unlike the sheets from
    // fileCells.
    const frame: Box = { left: 0, top: 0, right: CELL, bottom: CELL };
    // The second skin starts at 1 * 192 * 2 = 384, below the two rows of the first. Two skins make
    // the four rows that the catalogue states.
    SKINS.forEach((skin, i) => blit(whole, sheet(parts[skin]!.clip, frame), 0, i * CELL * 2));
    // Turns records by skin into records by gender. Two skins of one gender would share a key, and
    // the later one would win.
    const bySkin = <Value>(make: (drawn: Drawn) => Value): Record<'male' | 'female', Value> =>
      Object.fromEntries(SKINS.map((skin) => [BODIES[skin]!.gender, make(parts[skin]!)])) as Record<
        'male' | 'female',
        Value
      >;
    out.json('player-standing-eat-v1/catalog.json', {
      provider: ART_PROVIDER,
      source: SOURCE,
      visualReview: true,
      sheet: {
        ...filed(out, 'player-standing-eat-v1/sheet.png', whole),
        columns: COLUMNS,
        rows: 4,
        frameSize: [CELL, CELL],
      },
      pivot: PIVOT,
      skins: bySkin(() => ({ frames: MOMENTS })),
    });
    out.json(`${ROOT}/catalog.json`, {
      provider: `${ART_PROVIDER}+Aseprite`,
      source: SOURCE,
      reviewed: true,
      scope: 'standing-eat-exact-frame-outfits',
      frameCount: EATING_FRAMES,
      skins: bySkin(({ masks, parts: worn }) => ({ frames: MOMENTS, masks, parts: worn })),
    } satisfies EatingOutfits & { source: string });
  },
});

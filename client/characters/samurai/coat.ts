import { alphaOf, blank, bounds, lay, type Layer, rowsOf } from '../../rig-rework-v1/pixels/layer.ts';
import { columnsOf, eachPlace, empty, groupsOf, isCloth, isNoLine } from '../sakura/samurai-pixels.ts';
import { nearest, nearestRow } from '../wearables/pixels.ts';
import { CHIN_ROW, type FrameAnatomy } from './frame-anatomy.ts';
import { fitLegMaterial } from './leg-material.ts';

/** Puts an ordinary coat on a samurai: chest and hood are moved as they are, the sleeves go along the arms. */

/** How far from the middle the trunk reaches. A standing arm hangs beside it, and in front of it when seen in profile. */
const TRUNK = 20;
const PROFILES = ['east', 'west'];
const HANGS: Record<'profile' | 'front', (aside: number) => boolean> = {
  profile: (aside) => aside <= 6,
  front: (aside) => aside > 14,
};
const SLEEVELESS = ['vest', 'restoredArmor'];
const HANDS = 96;
/** What is drawn around a hand. */
const LINE = 3;
const SLEEVE_END = 116;
/** Scraps that small, that far from the middle and below the shoulders, belong to nothing. */
const SCRAP = { size: 96, aside: 14, down: 8 };

/** An item as it is worn by an ordinary person who stands. */
export interface StandingItem {
  id: string;
  input: Layer;
  /** The body that it was drawn for. */
  person: Layer;
}

/** `bare` is the samurai who puts it on. */
export function coat(
  { id, input, person }: StandingItem,
  bare: Layer,
  anatomy: FrameAnatomy,
  direction: string,
): Layer {
  const { torsoCenter, headBox, shoulder } = anatomy;
  const [left, , width] = bounds(rowsOf(person, 0, CHIN_ROW)) ?? [input.width / 2, 0, 1];
  const middle = left + (width - 1) / 2;
  const hangs = HANGS[PROFILES.includes(direction) ? 'profile' : 'front'];
  const [hood, chest, sleeves] = [blank(), blank(), blank()];
  input.pixels.forEach((color, i) => {
    if (!alphaOf(color)) return;
    const [x, y] = [i % input.width, Math.floor(i / input.width)];
    const aside = Math.abs(x - middle);
    const beside = y >= CHIN_ROW && y < SLEEVE_END;
    if (beside && hangs(aside)) sleeves.pixels[i] = color;
    if (!beside || aside <= TRUNK) (y < CHIN_ROW ? hood : chest).pixels[i] = color;
  });

  closeOverHands(chest);

  const down = shoulder - CHIN_ROW;
  const worn = lay(blank(), chest, nearest(torsoCenter - middle), down);
  if (!SLEEVELESS.includes(id)) {
    lay(worn, fitLegMaterial(sleeves, armsIn(bare, anatomy)));
    coverShirt(worn, bare, anatomy);
  }
  lay(worn, hood, nearest(headBox[0] + headBox[2] / 2 - middle), down);
  const isBeside = (i: number): boolean =>
    Math.abs((i % worn.width) - torsoCenter) > SCRAP.aside && i >= (shoulder + SCRAP.down) * worn.width;
  for (const group of groupsOf(worn, { corners: false }))
    if (group.length < SCRAP.size && group.every(isBeside)) empty(worn, group);
  return worn;
}

/** A hand that hung before a long coat has left a hole in it: the samurai's hands are elsewhere. */
function closeOverHands({ width, height, pixels }: Layer): void {
  for (let x = 0; x < width; x++) {
    let hole: number[] = [];
    for (let y = HANDS; y < height; y++) {
      const i = y * width + x;
      if (!alphaOf(pixels[i]!)) hole.push(i);
      else {
        if (alphaOf(pixels[(hole[0] ?? i) - width]!))
          for (const gap of hole) pixels[gap] = pixels[i + LINE * width] || pixels[i]!;
        hole = [];
      }
    }
  }
}

/** A samurai seen from the side is broader than who the coat was made for. */
function coverShirt(worn: Layer, bare: Layer, { torsoCenter, shoulder, waist }: FrameAnatomy): void {
  for (let y = shoulder; y < waist; y++) {
    const row = y * worn.width;
    const cloth = columnsOf(worn, y, isNoLine);
    if (!cloth.length) continue;
    for (const x of columnsOf(bare, y, isCloth))
      if (Math.abs(x - torsoCenter) < TRUNK && !worn.pixels[row + x])
        worn.pixels[row + x] = worn.pixels[row + nearestRow(cloth, x)]!;
  }
}

/** The arms without the lines around them. */
function armsIn(bare: Layer, { arms }: FrameAnatomy): Layer {
  const covered = blank();
  eachPlace(arms, (i) => {
    if (isNoLine(bare.pixels[i]!)) covered.pixels[i] = bare.pixels[i]!;
  });
  return covered;
}

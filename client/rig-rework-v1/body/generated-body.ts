/*
 * Cuts body parts from picture sheets, fits them to fixed places in the frame and keeps finished
 * bodies for reuse. `generatedBody` chooses between a hairless body and one with hair. For a new
 * body, `hairlessBody` derives a `Stand` from gender and direction, loads the parts, and builds
 * trunk, head, arms and legs with these. The trunk comes first, since the head is aligned with its
 * neck and drawn onto it. The joints are returned along with the pictures they belong to. Hair is
 * drawn on a copy, so one hairless body serves many hairstyles.
 */
import { validRigHair } from '../../../shared/town/rig-appearance.ts';
import type { Appearance } from '../../../shared/types/appearance.ts';
import { trimOldest } from '../../kit/loading/oldest.ts';
import type { Direction } from '../../renderer/directions.ts';
import { clamp, smooth, type Vec2 } from '../../pixels/curve.ts';
import { FACINGS, type Side } from '../../renderer/facing.ts';
import { armLayout, nearArmPart } from '../native/arm-view.ts';
import { prepareNativeLeg } from '../native/leg-model.ts';
import { AtRest } from '../kit/at-rest.ts';
import { alphaOf, type Box, copyOf, FRAME, lay, type Layer, rowsOf, stretch } from '../../pixels/layer.ts';
import { meanColumn, narrowed, redrawRows, shaded, stacked } from '../../pixels/rows.ts';
import { isBareNeck, sumOf } from '../../pixels/tones.ts';
import { type ArmKey, type Gender, type GeneratedAnatomy, genderOf, ofArms, ofLegs, type Segments } from './anatomy.ts';
import { type Fit, fitPart, isolate, type Part } from './fit-part.ts';
import { applyRigHair, type HairAssets } from './hair-head.ts';
import { registerRestArm } from './register-rest-arm.ts';
import { relaxedHandView } from './relaxed-hand-view.ts';

/**
 * Builds the bare body from parts of several atlases. It stands at rest in the frame, with every joint where the poses
 * expect it. Bodies that look west are built like those that look east, and mirrored.
 */

const ROOT = '/assets/rig-body-generated-v2/';
/**
 * The order counts: the index of a view is its column in the `torso-clean` sheet. `source-atlas`
 * holds the side view.
 */
const FRONT_VIEWS = ['south', 'south-east', 'source-atlas', 'north-east', 'north'] as const;

/** Columns of the atlas of a view. */
const HEAD = 0;
const THIGH = 5;
const CALF = 6;
const FOOT = 7;

/**
 * Sizes and rows are pixels of the frame, but `hipTaper` is the fraction of their width that the
 * hips lose down to row 108. `hand` is a height below `wristY`, so a male arm ends at row 108 + 16
 * = 124.
 */
interface Measures {
  /** Widths as seen from the front and from the side. */
  torso: readonly [front: number, side: number];
  waist: readonly [front: number, side: number];
  hipTaper: number;
  head: Partial<Record<Direction, number>>;
  arm: number;
  elbowY: number;
  wristY: number;
  hand: number;
  calf: number;
  footHeight: readonly [turned: number, front: number];
  footWidth: readonly [profile: number, diagonal: number, front: number];
}

const MEASURES: Record<Gender, Measures> = {
  female: {
    torso: [40, 29],
    waist: [36, 27],
    hipTaper: 0.12,
    head: {},
    arm: 12,
    elbowY: 85,
    wristY: 106,
    hand: 15,
    calf: 11,
    footHeight: [14, 11],
    footWidth: [22, 17, 14],
  },
  male: {
    torso: [44, 31],
    waist: [40, 29],
    hipTaper: 0.18,
    head: { south: 30, 'south-east': 31, 'south-west': 31, east: 33, west: 33 },
    arm: 13,
    elbowY: 86,
    wristY: 108,
    hand: 16,
    calf: 12,
    footHeight: [15, 12],
    footWidth: [24, 18, 15],
  },
};
const HEAD_WIDTH = 32;
const SHOULDER_Y = 58;
const SOLE_Y = 185;

/** The properties of a body in one direction, as all functions below need them. */
interface Stand {
  gender: Gender;
  direction: Direction;
  measures: Measures;
  profile: boolean;
  diagonal: boolean;
  /** Seen straight from the front or from behind. */
  straight: boolean;
  west: boolean;
  torsoWidth: number;
  waistWidth: number;
  /** Seen half from behind, where trunk and head are one piece. */
  connected: boolean;
}

function standOf(gender: Gender, direction: Direction): Stand {
  const { profile, diagonal, rear } = FACINGS[direction];
  const measures = MEASURES[gender];
  // Diagonal widths are the quadratic mean of front and side: a male trunk of 44 and 31 gets
  // sqrt((1936 + 961) / 2), about 38.
  const seen = ([front, side]: readonly [number, number]): number =>
    profile ? side : diagonal ? Math.sqrt((front ** 2 + side ** 2) / 2) : front;
  return {
    gender,
    direction,
    measures,
    profile,
    diagonal,
    straight: !profile && !diagonal,
    west: direction.includes('west'),
    torsoWidth: seen(measures.torso),
    waistWidth: seen(measures.waist),
    connected: diagonal && rear,
  };
}

export interface BodyAssets extends HairAssets {
  sheet(path: string): Promise<Layer>;
}

/** All parts of which a body is put together. */
interface Parts {
  head: Part;
  torso: Part;
  connected?: Part;
  thigh: Part;
  calf: Part;
  foot: Part;
  arms: Record<ArmKey, Part>;
}

async function loadParts({ gender, direction, connected }: Stand, assets: BodyAssets): Promise<Parts> {
  const east = direction.replace('west', 'east');
  const view = east === 'east' ? 'source-atlas' : (east as (typeof FRONT_VIEWS)[number]);
  // Results are taken by position, so the order of the names must stay. The fifth sheet is loaded
  // for connected views only; otherwise `rears` is undefined and no `connected` part is added.
  const [own, south, torsos, arms, rears] = await Promise.all(
    [view, 'south', 'torso-clean', 'rest-arms-edge-v5', ...(connected ? ['rear-connected-v6'] : [])].map((name) =>
      assets.sheet(`${ROOT}${name}.png`),
    ),
  );
  const row = gender === 'male' ? 0 : 1;
  const armOn = (side: Side): Part => isolate(arms!, relaxedHandView(direction, side).armColumn, row, 4);
  return {
    head: isolate(own!, HEAD, row),
    torso: isolate(torsos!, FRONT_VIEWS.indexOf(view), row, 5),
    ...(rears && { connected: aboveBelt(isolate(rears, direction === 'north-east' ? 0 : 1, row, 2)) }),
    thigh: belowHip(isolate(own!, THIGH, row), isolate(south!, THIGH, row)),
    calf: isolate(south!, CALF, row),
    foot: isolate(own!, FOOT, row),
    arms: { la: armOn('l'), ra: armOn('r') },
  };
}

/** All views use the knee of the front view. The thigh's top is cut off, as its skin would show below moving hips. */
function belowHip(thigh: Part, south: Part): Part {
  const lower = ([x, y, w, h]: Box): Box => [x, y + 0.7 * h, w, 0.3 * h];
  // The lowest 30% of the front view's thigh is stretched over the same part of this one. Working
  // on a copy leaves the picture passed in unchanged.
  const image = stretch(copyOf(thigh.image), south.image, lower(south.box), lower(thigh.box));
  const [x, y, w, h] = thigh.box;
  // Only the box shrinks, not the picture: with a height of 200 it starts 17 rows lower and is 183
  // high.
  return { image, box: [x, y + Math.round(0.085 * h), w, Math.round(0.915 * h)] };
}

/** Cuts the connected trunk at its belt, a mostly dark row. The hips come from the other trunk. */
function aboveBelt({ image, box }: Part): Part {
  const [x, y, w, h] = box;
  for (let row = Math.round(y + 0.55 * h); row < y + 0.9 * h; row++) {
    const colors = image.pixels
      .subarray(row * image.width + x, row * image.width + x + w)
      .filter((c) => alphaOf(c) > 128);
    const dark = colors.filter((c) => sumOf(c) < 240);
    // Narrow rows don't count as a belt: in a box 100 wide, at least 46 pixels must be mostly
    // opaque, and more than half of these dark. The belt's row itself stays in the box.
    if (colors.length > 0.45 * w && dark.length > colors.length / 2) return { image, box: [x, y, w, row - y + 1] };
  }
  // Without a belt between 55% and 90% of the height, the whole trunk is used.
  return { image, box };
}

/** Trunk and hips. The hips don't move with the legs, so they end above the tops of these. */
function trunkOf(stand: Stand, { torso, connected }: Parts): Layer {
  const { torsoWidth: w, waistWidth: r, measures, west, direction } = stand;
  // A connected piece includes the head, so it starts at row 18 and ends at 96, where the hips
  // take over. North-west has its own column in that sheet and is flipped before the mirroring for
  // west.
  const fitted = connected
    ? fitPart(connected, [96 - w / 2, 18, w, 78], { flip: direction === 'north-west', west })
    : fitPart(torso, [96 - w / 2, 49, w, 76], { west });
  const hips = fitPart(torso, [96 - r / 2, 49, r, 76], { west });
  // The width falls from that of the torso at row 75 towards that of the waist at row 96, to meet
  // the hips. For a male seen from the front the factor goes from 1 to 40 / 44.
  const trunk = redrawRows(fitted, 0, 96, (y) => narrowed(96, connected ? 1 : 1 - (1 - r / w) * smooth((y - 75) / 21)));
  // Hips are drawn into the trunk from row 96 on. Male ones narrow from 40 to about 33 pixels by
  // row 108.
  return redrawRows(hips, 96, 123, (y) => narrowed(96, 1 - measures.hipTaper * smooth((y - 96) / 12)), trunk);
}

/** Aligns the head with the neck, as faces and hair aren't equally wide on both sides. */
function putHead(trunk: Layer, { profile, diagonal, direction, measures, west }: Stand, { head }: Parts): void {
  const width = measures.head[direction] ?? HEAD_WIDTH;
  const centre = profile ? 100 : diagonal ? 98 : 96;
  const fitted = fitPart(head, [centre - width / 2, 18, width, 44], { west });
  // Both necks are measured by their bare skin. If either shows none, the head stays where its box
  // put it.
  const neck = meanColumn(trunk, 49, 54, isBareNeck);
  const own = meanColumn(fitted, 53, 56, isBareNeck);
  const shift = neck === undefined || own === undefined ? 0 : Math.round(neck - own);
  // The fitted head reaches down to row 62, but only the rows above 56 are drawn, so the trunk
  // keeps its own lower neck.
  lay(trunk, rowsOf(fitted, 0, 56), shift);
}

/** In profile, the far limbs are slightly behind the near ones. */
const shiftOf = ({ profile, direction }: Stand, side: Side): number =>
  profile && side !== (direction === 'east' ? 'l' : 'r') ? -4 : 0;

/**
 * Converts a column of the body that looks east to its place in the frame. West mirrors it around
 * 96, so 86 becomes 106.
 */
const onScreen = ({ west }: Stand, x: number): number => (west ? 192 - x : x);

function legOf(stand: Stand, { thigh, calf, foot }: Parts, side: Side): Segments {
  const { measures, profile, diagonal, straight, west } = stand;
  const shift = shiftOf(stand, side);
  // In profile both legs share one axis and only `shiftOf` separates them: looking east, the far
  // ankle is at 92, looking west at 100.
  const axis = profile ? 96 : side === 'l' ? 86 : 106;
  const fit: Fit = { shift, west };
  const height = measures.footHeight[straight ? 1 : 0];
  const width = measures.footWidth[profile ? 0 : diagonal ? 1 : 2];
  const ankle = onScreen(stand, axis + shift);

  const upper = fitPart(thigh, [axis - 8, 115, 16, 37], fit);
  // Thigh, calf and foot overlap, here in rows 145 to 151 with the thigh, so that no gap shows
  // between them.
  const lower = fitPart(calf, [axis - measures.calf / 2, 145, measures.calf, 34], fit);
  const fitted = fitPart(foot, [axis - width / 2, SOLE_Y - height, width, height], fit);
  // Only the top four rows of the foot are measured, since the toes would pull the mean away from
  // the ankle.
  const instep = meanColumn(fitted, SOLE_Y - height, 189 - height);
  const end = instep === undefined ? fitted : redrawRows(fitted, 0, FRAME, () => [Math.round(ankle - instep), 1]);

  /** Hips seen diagonally are narrow, so the thighs lean inwards, while knees and ankles keep their distance. */
  const inwards = (side === 'l' ? 3 : -3) * (west ? -1 : 1);
  // These layers are already mirrored, which is why `inwards` changes its sign for west. In
  // straight views the calf narrows to 64% by row 174, while the foot starts at 65% and widens to
  // full width at the sole, so they join smoothly.
  const segments: Segments = [
    diagonal ? redrawRows(upper, 115, 152, (y) => [Math.round(inwards * (1 - smooth((y - 118) / 27))), 1]) : upper,
    straight ? redrawRows(lower, 0, FRAME, (y) => narrowed(ankle, 1 - 0.36 * smooth((y - 162) / 12))) : lower,
    straight
      ? redrawRows(end, 0, FRAME, (y) => narrowed(ankle, 0.65 + 0.35 * smooth((y - (SOLE_Y - height)) / (height - 1))))
      : end,
  ];
  // The column is kept with the foot because `colourGeneratedLook` needs it to split a recoloured
  // leg again.
  segments[2].rigAnkleX = ankle;
  return segments;
}

interface Arm {
  parts: Segments;
  relaxed: Layer;
  joints: { S: Vec2; E: Vec2; H: Vec2 };
}

function armOf(stand: Stand, { arms }: Parts, side: Side): Arm {
  const { gender, measures, profile, diagonal, west, torsoWidth, direction } = stand;
  const { elbowY, wristY } = measures;
  const apart = (side === 'l' ? -1 : 1) * torsoWidth * (diagonal ? 0.4 : 0.44);
  // `fitPart` mirrors for west, so the column is mirrored here beforehand and both cancel out: the
  // left arm stays left of 96 on screen in every view that isn't a profile.
  const column = onScreen(stand, profile ? (direction === 'east' ? 94 : 98) : 96 + apart);
  const shift = shiftOf(stand, side);
  const out = profile ? 3 : diagonal ? 2 : side === 'l' ? -3 : 3;
  const [x, wristX] = [onScreen(stand, column + shift), onScreen(stand, column + out + shift)];
  const bottom = wristY + measures.hand;
  const width = measures.arm;
  const whole = fitPart(arms[`${side}a`], [column - width / 2, SHOULDER_Y, width, bottom - SHOULDER_Y], {
    shift,
    west,
  });
  const { layers, handTop } = registerRestArm(whole, { x, wristX, shoulderY: SHOULDER_Y, elbowY, wristY, bottom });

  // Female arms only: they narrow from 90% at the shoulder to 78% seven rows below. The centre
  // follows the slant of the forearm, as it would otherwise be pushed off the line from elbow to
  // wrist.
  const slim = (layer: Layer): Layer =>
    redrawRows(layer, 0, FRAME, (y) => {
      const bone = onScreen(stand, column + shift + out * clamp((y - elbowY) / (wristY - elbowY)));
      return narrowed(bone, 0.9 - 0.12 * clamp((y - SHOULDER_Y) / 7));
    });
  const [upper, fore, hand] = layers;
  return {
    parts: gender === 'female' ? [slim(upper), slim(fore), hand] : layers,
    relaxed: alignWrist(hand, wristX, handTop),
    joints: { S: [x, SHOULDER_Y], E: [x, elbowY], H: [wristX, wristY] },
  };
}

/** Moves a hand so that its wrist is at the column `target`. */
export function alignWrist(hand: Layer, target: number, top: number): Layer {
  // Three rows from the top of the hand give the wrist. If they are empty, the same layer is
  // returned, not a copy.
  const wrist = meanColumn(hand, top, top + 3);
  return wrist === undefined ? hand : redrawRows(hand, 0, FRAME, () => [Math.round(target - wrist), 1]);
}

const darkened = ([upper, lower, end]: Segments): Segments => [shaded(upper), shaded(lower), shaded(end)];

async function hairlessBody(gender: Gender, direction: Direction, assets: BodyAssets): Promise<GeneratedAnatomy> {
  const stand = standOf(gender, direction);
  const parts = await loadParts(stand, assets);
  const { straight, connected } = stand;
  const view = armLayout(direction);

  const body = trunkOf(stand, parts);
  // `putHead` draws into `body`. Connected trunks already have their head.
  if (!connected) putHead(body, stand, parts);

  const farArm: ArmKey = nearArmPart(direction) === 'la' ? 'ra' : 'la';
  const arms = ofArms((key): Arm => {
    const made = armOf(stand, parts, key === 'la' ? 'l' : 'r');
    // Only the far arm of turned views is darkened. Its joints stay the same.
    if (straight || key !== farArm) return made;
    return { ...made, parts: darkened(made.parts), relaxed: shaded(made.relaxed) };
  });

  /** Legs are named by their side in the front view. */
  const crossed = direction === 'south-west' || direction === 'north' || direction === 'north-east';
  // In `south`, `ll` is built on axis 86, in `north` on 106. `south-west` is crossed too, but
  // mirroring brings its `ll` from 106 back to 86, as in `south`.
  const legSegments = ofLegs((key) => {
    const side: Side = (key === 'll') === crossed ? 'r' : 'l';
    const made = legOf(stand, parts, side);
    return straight || key !== `${view.far}l` ? made : darkened(made);
  });
  const legParts = ofLegs((key) => stacked(...legSegments[key]));
  return {
    generated: true,
    body,
    arms: ofArms((key) => stacked(...arms[key].parts)),
    armParts: ofArms((key) => arms[key].parts),
    relaxedHands: ofArms((key) => arms[key].relaxed),
    wristAnchors: ofArms((key) => arms[key].joints.H),
    armBindings: ofArms((key) => arms[key].joints),
    legParts,
    legSegments,
    legBindings: ofLegs((key) => {
      const { S, E, H } = prepareNativeLeg(legParts[key], false, legSegments[key]);
      return { S, E, H };
    }),
    upperBodyArt: connected ? 'rear-connected-v6' : 'separate-v2',
  };
}

const MOST_BODIES = 32;
type Bodies = Map<string, Promise<AtRest<GeneratedAnatomy>>>;
const hairless: Bodies = new Map();
const bodies: Bodies = new Map();

/** Bodies are shared by all who look alike; clothes are put on copies. A failed build is repeated when needed. */
async function remembered(
  known: Bodies,
  key: string,
  build: () => Promise<GeneratedAnatomy>,
): Promise<GeneratedAnatomy> {
  let body = known.get(key);
  if (!body) {
    // The promise is stored before it settles, so simultaneous requests for one body share a
    // single build.
    known.set(key, (body = build().then((made) => new AtRest(made))));
    body.catch(() => known.delete(key));
    trimOldest(known, MOST_BODIES);
  }
  return (await body).whole;
}

export function generatedBody(
  assets: BodyAssets,
  skinId: string,
  direction: Direction,
  appearance: Appearance = {},
): Promise<GeneratedAnatomy> {
  const gender = genderOf(skinId);
  const { rigHairId = '', hairColor = '' } = appearance;
  const bare = (): Promise<GeneratedAnatomy> =>
    remembered(hairless, `${gender}/${direction}`, () => hairlessBody(gender, direction, assets));
  // The shared hairless body itself is returned here, so callers must copy a layer before they
  // draw on it.
  if (!validRigHair(gender, rigHairId)) return bare();
  // Shirt and trouser colours aren't part of the key, as they are applied later to copies.
  return remembered(bodies, JSON.stringify([gender, direction, rigHairId, hairColor]), async () => {
    const anatomy = await bare();
    // Only the trunk layer is copied. Arms and legs remain those of the hairless body.
    const body = copyOf(anatomy.body);
    const hairSelection = await applyRigHair(body, assets, gender, direction, appearance);
    return { ...anatomy, body, hairSelection };
  });
}

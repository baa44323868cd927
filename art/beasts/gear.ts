/*
 * Makes the things an animal wears, as functions that are called once its body stands. They read
 * the finished shoulder, hip and crown from the torso, so gear follows a lunge, a step or a turned
 * head without knowing the pose. `along` and `girth` give the place and radius of the trunk at a
 * share of its length, and most pieces are a slightly thicker tube or a pair of shapes set there.
 */
import type { Ramp } from '../kit/color.ts';
import { light, of } from '../kit/palette.ts';
import { past, type Spot } from '../people/clay.ts';

import type { Gear, Torso } from './four-legs.ts';

/** What pets wear and carry. */

const PART = 20;

/** The point at a share of the way from hip to shoulder. */
const along = ({ hip, shoulder }: Torso, share: number): Spot => [
  0,
  hip[1] + (shoulder[1] - hip[1]) * share,
  hip[2] + (shoulder[2] - hip[2]) * share,
];

/**
 * Runs evenly from loin to chest: with 6 and 10 it is 8 in the middle. It has to match the taper
 * of the trunk, or gear would sink in or float.
 */
const girth = ({ look }: Torso, share: number): number => look.loin + (look.chest - look.loin) * share;

/**
 * `from` and `to` are shares of the way from hip to shoulder. The extra 0.7 pixels of radius lift
 * the cloth off the fur.
 */
export const coat =
  (cloth: Ramp, trim: Ramp = cloth, from = 0.2, to = 0.92): Gear =>
  (torso) =>
    torso.clay.tube(
      [
        [along(torso, from), girth(torso, from) + 0.7],
        [along(torso, to), girth(torso, to) + 0.7],
      ],
      cloth,
      PART,
      (share, _, __, up) => {
        // No colour means no cloth: the belly stays open and the rounded ends of the tube are cut
        // off. `share` runs along the coat here, not along the body.
        if (up < -0.5 || share < -0.06 || share > 1.06) return undefined;
        // Trim edges the first and last 6 percent and the lower hem, which lies between -0.5 and
        // -0.3.
        return share < 0.06 || share > 0.94 || up < -0.3 ? trim : cloth;
      },
    );

export const collar =
  (band: Ramp, tag: Ramp = light.warm): Gear =>
  ({ clay, look, shoulder, crown }) => {
    // About halfway between shoulder and crown, so the collar sinks with the head in a bite.
    const throat: Spot = [
      0,
      shoulder[1] + (crown[1] - shoulder[1]) * 0.56,
      shoulder[2] + (crown[2] - shoulder[2]) * 0.5,
    ];
    const wide = look.head * 0.5 + look.chest * 0.4;
    // A flat disc, wide enough to show around the neck.
    clay.ball(throat, [wide, wide, look.head * 0.24], band, PART + 1);
    clay.ball(past(throat, [0, wide, -look.head * 0.3]), [1.3, 0.9, 1.4], tag, PART + 2);
  };

/** A flank eaten open, with the ribs across it. */
export const ribs: Gear = (torso) => {
  for (const side of [-1, 1])
    for (let i = 0; i < 5; i++) {
      // Five strips, at 0.36 to 0.8 of the body. Flesh comes first and last, with bone in between.
      const at = past(along(torso, 0.36 + i * 0.11), [side * girth(torso, 0.5) * 0.96, 0, 0.4]);
      torso.clay.dab(at, i % 2 ? of.bone : of.brick, 2.6, 8, 6);
    }
};

/** A red cross on both flanks. */
export const cross: Gear = (torso) => {
  const middle = along(torso, 0.55);
  for (const side of [-1, 1]) {
    const spot = past(middle, [side * girth(torso, 0.55), 0, 1]);
    // Two crossed bars, one long forwards and one long upwards.
    torso.clay.dab(spot, light.coral, 5, 1.6, 5);
    torso.clay.dab(spot, light.coral, 1.6, 5, 5);
  }
};

/** A belt around the body, from one share of its length to another. */
const girdle = (torso: Torso, cloth: Ramp, from: number, to: number): void =>
  torso.clay.tube(
    [
      [along(torso, from), girth(torso, from) + 0.6],
      [along(torso, to), girth(torso, to) + 0.6],
    ],
    cloth,
    PART,
    (share) => (share < 0 || share > 1 ? undefined : cloth),
  );

/** Two bags that hang at the flanks, with their flaps and buckles. */
export const saddlebags =
  (cloth: Ramp, flap: Ramp): Gear =>
  (torso) => {
    const middle = along(torso, 0.5);
    const wide = girth(torso, 0.5);
    // The strap that holds the bags; its edge shows the colour of the flaps.
    girdle(torso, flap, 0.42, 0.6);
    for (const side of [-1, 1]) {
      const bag = past(middle, [side * (wide + 1.4), 0, -0.6]);
      torso.clay.box(bag, [1.8, wide * 0.9, wide * 0.68], cloth, PART + 3);
      // Half a pixel further out than the bag, so that it lies over the bag's upper part.
      torso.clay.box(past(bag, [side * 0.5, 0, wide * 0.44]), [1.8, wide, wide * 0.36], flap, PART + 4);
      torso.clay.dab(past(bag, [side * 2.4, 0, 0]), light.warm, 1.6, 1.6, 3);
    }
  };

/** A school bag, as large as the animal that carries it. */
export const rucksack =
  (cloth: Ramp, pocket: Ramp): Gear =>
  (torso) => {
    // The girth lifts it from the middle of the trunk to the back, and 4.4 more puts the bag on
    // top.
    const middle = past(along(torso, 0.4), [0, 0, girth(torso, 0.4) + 4.4]);
    // One strap behind the bag and one in front of it, as the bag sits at 0.4.
    girdle(torso, pocket, 0.12, 0.24);
    girdle(torso, pocket, 0.68, 0.8);
    torso.clay.box(middle, [4.4, 5.4, 4.6], cloth, PART + 3);
    torso.clay.box(past(middle, [0, 0, 4.4]), [4.8, 5.8, 1.4], pocket, PART + 4);
    for (const side of [-1, 1]) {
      torso.clay.box(past(middle, [side * 4.8, 0, -1.6]), [1.2, 3.4, 2.2], pocket, PART + 5);
      torso.clay.dab(past(middle, [side * 6.2, 0, -1]), light.warm, 1.4, 1.4, 3);
    }
  };

export const cap =
  (cloth: Ramp, badge: Ramp): Gear =>
  ({ gaze, look: { head } }) => {
    // Built on `gaze`, so the cap turns with the head. Its size follows the head, while the arms
    // of the badge keep theirs in pixels.
    gaze.ball([0, 0, head * 0.86], [head * 0.56, head * 0.5, head * 0.4], cloth, PART + 5);
    gaze.dab([0, head * 0.5, head * 0.98], badge, 2.4, 0.9, head);
    gaze.dab([0, head * 0.5, head * 0.98], badge, 0.9, 2.4, head);
  };

/** Bands of steel over the back, shoulder plates and a brow guard, all edged with brass. */
export const armour =
  (steel: Ramp, trim: Ramp): Gear =>
  (torso) => {
    const { gaze, look, clay, shoulder } = torso;
    clay.tube(
      [
        [along(torso, 0), girth(torso, 0) + 0.9],
        [along(torso, 1), girth(torso, 1) + 0.9],
      ],
      steel,
      PART,
      (share, _, __, up) => {
        if (up < -0.3 || share < -0.1) return undefined;
        // Brass marks the lower edge and the start of each quarter: 0 to 0.05, 0.25 to 0.3 and so
        // on. Adding 9 keeps the remainder positive for the shares just below 0 that are let
        // through.
        return up < -0.1 || (share * 4 + 9) % 1 < 0.2 ? trim : steel;
      },
    );
    for (const side of [-1, 1])
      clay.ball(
        past(shoulder, [side * look.chest * 0.7, 0, -0.6]),
        [3, look.chest * 0.86, look.chest * 0.94],
        steel,
        PART + 3,
        (_, front, up) => (Math.hypot(front, up) > 0.74 ? trim : steel),
      );
    const { head } = look;
    // Covers the upper head, with an edge that dips slightly to the front: 0.12 in the middle and
    // 0.02 at the brow. A strip of brass runs along the centre.
    gaze.ball([0, 0, head * 0.2], [head * 1.1, head * 1.08, head * 0.94], steel, PART + 5, (side, front, up) =>
      up < 0.12 - front * 0.1 ? undefined : Math.abs(side) < 0.16 ? trim : steel,
    );
  };

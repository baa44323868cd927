/*
 * Draws the enemies, both infected people and animals, as sprite sheets with a still picture for
 * each, and sorts their records into several catalogs. The cast tables give a gait and a dress for
 * people, while `WILD_BEASTS` gives the shape of animals and slime. `draw` files the still, then
 * makes the skin by one of two ways, and adds a special attack for bosses with a signature. `bind`
 * runs on the collected results and decides by id which catalog a skin belongs to.
 */
import { AUTO_TARGET_PORTRAITS } from '../../../client/hud/actions/auto-target-portraits.ts';
import { ART_PROVIDER, type Facings, type FrameRecord, type SkinRecord } from '../../../client/renderer/art-formats.ts';
import { glow } from '../../kit/color.ts';
import { family, type Output } from '../../kit/output.ts';
import { SOURCE } from '../../kit/record.ts';
import { beast, type Beast, type Motion } from '../../beasts/beast.ts';
import { WILD_BEASTS } from '../../beasts/wild.ts';
import { BOSSES, BOSSES_WEST, BOSS_SIGNATURES, INFECTED, INFECTED_WEST } from '../../people/cast/cast-infected.ts';
import { decay } from '../../people/cast/decay.ts';
import { dressed } from '../../people/worn/dress.ts';
import { FRAME, HEIGHT } from '../../people/figure.ts';
import { eight, everyWay, fitted, infectedSkin, shooter } from '../../people/cast/infected.ts';
import type { Look } from '../../people/look.ts';
import { SIGNATURES } from '../../people/cast/signatures.ts';
import { Reel, type Shot } from '../../people/doings/reel.ts';
import type { Direction } from '../../people/skeleton.ts';
import { blit, bounds, crop, enlarge, raster, type Raster } from '../../kit/raster.ts';
import { figure } from '../../people/figure.ts';
import { GAITS } from '../../people/pose.ts';

/** A sprite sheet of every enemy, and still pictures for lists. */

const EAST = { ...INFECTED, ...BOSSES };
const WEST = { ...INFECTED_WEST, ...BOSSES_WEST };
/**
 * In an entry, item 0 is the name of a gait in `GAITS` and item 1 the dress. An id in both halves
 * would take its entry from `WEST`.
 */
const CAST = { ...EAST, ...WEST };
const STARE = glow(0xf3f0a8);
const BOSS_STARE = glow(0xff9a5c);

const isBoss = (id: string): boolean => id.startsWith('boss-');
const sizeOf = (id: string): number => (isBoss(id) ? 1.4 : 1);
const lookOf = (id: string): Look => dressed(CAST[id]![1], isBoss(id) ? BOSS_STARE : STARE, decay(id));

/** Progress of a bite in each of eight frames; the teeth close in the fourth. */
const BITE = [0.04, 0.1, 0.22, 0.5, 0.56, 0.66, 0.8, 0.94];

/** The height of animals and slime is measured in the picture, as the game needs it. */
function wildSkin(out: Output, id: string, look: Beast): SkinRecord {
  const size = sizeOf(id);
  // Shots gather in the reel while the skin below is built, and the sheet is filed after the last
  // of them.
  const reel = new Reel();
  const shoot = (motion: Motion, way: Direction): Shot =>
    reel.add(beast(look, motion, way, size).develop(), FRAME.footX * size, FRAME.footY * size);
  const skin = {
    id,
    provider: ART_PROVIDER,
    visualReview: true,
    height: 0,
    source: shoot({}, 'south'),
    idle: everyWay((way) => shoot({}, way)),
    walk: everyWay((way) => eight((i) => shoot({ step: i / 8 }, way))),
    attack: everyWay((way) => eight((i) => shoot({ bite: BITE[i]! }, way))),
    attackImpactFrame: 3,
  };
  reel.file(out, `zombies-v5/${id}.png`);
  // Bounds run left, top, right, bottom. The height of the figure standing to the south replaces
  // the 0 set above.
  const [, top, , bottom] = skin.source.bounds;
  return { ...skin, height: bottom - top };
}

const MOMENTS = 10;
/**
 * Counted from 0, so the blow lands in the sixth of the ten frames.
 */
const IMPACT = 5;

interface Special {
  frames: Record<Direction, Shot[]>;
  impactFrames: Record<Direction, number>;
  heights: Record<Direction, number>;
}

function special(out: Output, id: string): Special {
  const reel = new Reel();
  const shoot = shooter(reel, lookOf(id), sizeOf(id));
  // Two lookups: the boss gives the name of a signature, and the name gives the function from
  // frame number to pose. `draw` calls `special` only for ids that have such a name.
  const pose = SIGNATURES[BOSS_SIGNATURES[id]!];
  // Worked out from size and stature instead of being measured, so raised arms or a crouch do not
  // alter it.
  const height = Math.round(HEIGHT * sizeOf(id) * GAITS[CAST[id]![0]].stature);
  const frames = everyWay((way) => Array.from({ length: MOMENTS }, (_, i) => shoot(pose(i), way)));
  reel.file(out, `expansion-boss-specials-v1/${id}.png`);
  return { frames, impactFrames: everyWay(() => IMPACT), heights: everyWay(() => height) };
}

/** Path of an enemy's still picture, which is also its portrait in the game. */
const stillPath = (id: string): string => AUTO_TARGET_PORTRAITS[id]!.replace('/assets/', '');

/** A still at twice the size of 40 × 48 at which it is shown: animals and bosses whole, others to the waist. */
function still(id: string): Raster {
  const card = raster(80, 96);
  // Centres the picture across the card; one wider than 80 gets a negative offset and loses both
  // edges.
  const place = (shown: Raster, top: number): void => blit(card, shown, Math.round((80 - shown.width) / 2), top);
  if (WILD_BEASTS[id]) {
    const whole = beast(WILD_BEASTS[id], {}, 'south-west', isBoss(id) ? 0.76 : 1.6).develop();
    const shown = crop(whole, bounds(whole));
    // Feet rest on row 95, with one empty row below. A picture taller than 94 is held at row 1
    // instead, so it loses its lower end and not its head.
    place(shown, Math.max(1, 95 - shown.height));
  } else if (isBoss(id)) {
    const shown = fitted(lookOf(id), GAITS[CAST[id]![0]].rest, 'south', 80, 96);
    place(shown, 95 - shown.height);
  } else {
    const whole = figure(lookOf(id), GAITS[CAST[id]![0]].rest, 'south').develop();
    // Keeps the top 47 rows of the figure. Doubled they are 94 high, and starting at row 2 they
    // end exactly at the card's lower edge of 96.
    place(enlarge(crop(whole, { ...bounds(whole), bottom: bounds(whole).top + 47 }), 2), 2);
  }
  return card;
}

/** Address of a frame on its sheet, with its area and foot point in the fragment. */
const cutOut = ({ path, bounds, pivot }: FrameRecord): string => {
  // Right and bottom are exclusive, so a difference gives the size: bounds of 10, 20, 40, 90
  // become `xywh=10,20,30,70`.
  const [left, top, right, bottom] = bounds!;
  return `${path}#xywh=${left},${top},${right - left},${bottom - top}&foot=${pivot!.join()}`;
};

const everyFacing = <T, U>(facings: Facings<T>, change: (value: T) => U): Facings<U> =>
  Object.fromEntries(Object.entries(facings).map(([way, value]) => [way, change(value!)]));

/** What the review board shows of an enemy. */
const queued = ({ source, idle, walk }: SkinRecord) => ({
  source: cutOut(source!),
  idle: everyFacing(idle!, cutOut),
  walk: everyFacing(walk!, (frames) => frames.map(cutOut)),
});

interface Made {
  skin: SkinRecord;
  special?: Special;
}

export default family<Made>({
  parts: [...Object.keys(CAST), ...Object.keys(WILD_BEASTS)],
  draw(id, out) {
    out.picture(stillPath(id), still(id));
    // Animals have to leave here, as the lines below read `CAST`, which need not have an entry for
    // them.
    if (WILD_BEASTS[id]) return { skin: wildSkin(out, id, WILD_BEASTS[id]) };
    const skin = infectedSkin(out, `zombies-v5/${id}.png`, id, lookOf(id), CAST[id]![0], sizeOf(id));
    return BOSS_SIGNATURES[id] ? { skin, special: special(out, id) } : { skin };
  },
  bind(made, out) {
    const skins = (ids: (id: string) => boolean): Record<string, SkinRecord> =>
      Object.fromEntries(
        Object.entries(made)
          .filter(([id]) => ids(id))
          .map(([id, { skin }]) => [id, skin]),
      );
    const flags = { reviewed: true, provider: ART_PROVIDER, source: SOURCE };
    // The main catalog takes what is neither in `WEST` nor `zombie-gigi`; those are written to
    // catalogs of their own further down. The review list still has a row for each enemy made, and
    // `ready` tells whether it is in this group.
    const first = skins((id) => !WEST[id] && id !== 'zombie-gigi');
    out.json('zombies-v5/catalog.json', { ...flags, skins: first });
    out.json('zombies-v5/review.json', {
      rows: Object.entries(made).map(([id, { skin }]) => ({ id, ...queued(skin), ready: id in first })),
    });
    // Counts only skins whose still lies in this folder, as portraits may have paths elsewhere.
    // Each counts for eight walking directions.
    const fresh = Object.keys(first).filter((id) => stillPath(id).startsWith('zombies-v5/')).length;
    out.json('zombies-v5/status.json', { sources: fresh, walkDirections: 8 * fresh });
    out.json('zombie-gigi-v1/catalog.json', { ...flags, skins: skins((id) => id === 'zombie-gigi') });
    const west = Object.entries(skins((id) => id in WEST)).map(([id, skin]) => [
      id,
      { ...skin, attackDesignRevision: 'zombie-r2' },
    ]);
    out.json('expansion-enemy-clips-v1/catalog.json', { ...flags, skins: Object.fromEntries(west) });
    // Each id in `BOSS_SIGNATURES` must also be among the parts, since reading `special` from an
    // absent entry throws.
    out.json('expansion-boss-specials-v1/native-catalog.json', {
      ...flags,
      complete: true,
      /** The loader demands this number. */
      reviewedClips: 60,
      specials: Object.fromEntries(Object.keys(BOSS_SIGNATURES).map((id) => [id, made[id]!.special])),
    });
    out.json('wiki/monster-art.json', {
      skins: Object.fromEntries(Object.keys(made).map((id) => [id, { source: `/assets/${stillPath(id)}` }])),
    });
  },
});

/*
 * Makes the art of the town's open places and of the training exercises, and the catalogs that
 * describe it. `draw` writes the pictures of one part and returns its record, and `bind` sorts
 * those records into JSON files and one generated module. Five part names have their own branch;
 * any other part is taken as an exercise id. Both stages work out an exercise's folder from its
 * position in `EXERCISES`, so they agree only while they count over the same key order.
 */
import { ART_PROVIDER, type FrameRecord } from '../../../client/renderer/art-formats.ts';
import { POND } from '../../../shared/items/fishing.ts';
import { TRAINING_SLOTS, TRAINING_YARD } from '../../../shared/town/training.ts';
import { family, type Output } from '../../kit/output.ts';
import { blit, bounds, crop, enlarge, raster, type Box, type Raster } from '../../kit/raster.ts';
import { SOURCE, filed } from '../../kit/record.ts';
import { TOWNSPEOPLE } from '../../people/cast/cast-town.ts';
import { dressed } from '../../people/worn/dress.ts';
import { EXERCISES } from '../../people/doings/exercises.ts';
import { FRAME, figure } from '../../people/figure.ts';
import type { Look } from '../../people/look.ts';
import { STAND, chat, work, type Pose } from '../../people/pose.ts';
import type { Site } from '../../places/site.ts';
import { barberChair, barberSign, fortuneBooth, fortuneTable } from '../../places/stalls.ts';
import { POND_TILE, pond, trainingYard } from '../../places/yard.ts';

/** The town's open places: yard, pond, barber and fortune teller. */

interface Clip {
  frames: string[];
  bounds: [number, number, number, number];
  frameMs: number;
  scale: number;
}

const STEPS = 8;

/** Writes an animation, cropped to the area that its frames use. */
function clip(out: Output, folder: string, look: Look, pose: (phase: number) => Pose, frameMs = 130): Clip {
  // All shots are drawn before any is written, because the crop needs the area of the whole
  // animation. Phases run from 0 to 7 / 8, so the first pose is not repeated at the end.
  const shots = Array.from({ length: STEPS }, (_, i) => figure(look, pose(i / STEPS), 'south-east').develop());
  // One box around all shots: lefts of 40 and 36 give 36, rights of 90 and 94 give 94. A box for
  // each frame would make the figure jump.
  const box = shots.map(bounds).reduce((a: Box, b: Box) => ({
    left: Math.min(a.left, b.left),
    top: Math.min(a.top, b.top),
    right: Math.max(a.right, b.right),
    bottom: Math.max(a.bottom, b.bottom),
  }));
  /** Keeps the figure in the horizontal middle of its frame. */
  const half = Math.max(FRAME.footX - box.left, box.right - FRAME.footX);
  // With the foot at 64 and a box from 40 to 80, `half` is the larger of 24 and 16, and the cut
  // runs from 40 to 88.
  const cut = { ...box, left: FRAME.footX - half, right: FRAME.footX + half };
  return {
    frames: shots.map((shot, i) => out.picture(`${folder}/${i}.png`, crop(shot, cut)).path),
    bounds: [0, 0, cut.right - cut.left, cut.bottom - cut.top],
    frameMs,
    scale: 1,
  };
}

const TRAINEES: Record<string, Look> = {
  male: dressed({ build: 'plain', top: 'paper', sleeves: 0, bottom: 'navy', trousers: 0.45, shoes: 'coral' }),
  female: dressed({
    build: 'woman',
    skin: 'fair',
    hair: ['ponytail', 'black'],
    top: 'coral',
    sleeves: 0,
    bottom: 'coal',
    trousers: 0.6,
    shoes: 'paper',
  }),
};

/** Push-ups, the first four exercises and the others lie in catalogues of their own. */
const folderOf = (id: string, i: number): string =>
  id === 'pushup' ? 'training-workout-v1' : i < 5 ? 'training-variety-v1' : 'training-expanded-v1';

/**
 * Returns the picture's record with its geometry. The polygon and the glints are in picture
 * pixels, found through the same `at` that belongs to the finished picture.
 */
function pondPicture(out: Output): object {
  const site = pond(POND.w, POND.h);
  const { picture, at } = site.finish();
  // Where the ground's corner lies in the picture. With the corner at (120, 30) the transform ends
  // in -120, -30, which brings that corner to zero.
  const [x, y] = at([0, 0, 0]);
  const [w, d] = [POND.w * POND_TILE, POND.h * POND_TILE];
  const record = filed(out, 'fishing-pond-v2/pond.png', picture, { width: picture.width, height: picture.height });
  // The water outline goes round the pond 16 units inside its edge. Glints are fractions of width
  // and depth, so they move along when the pond changes size.
  return {
    reviewed: true,
    provider: ART_PROVIDER,
    source: record,
    transform: [1, 0, 0, 1, -x, -y],
    waterPolygon: [at([16, 16, 0]), at([w - 16, 16, 0]), at([w - 16, d - 16, 0]), at([16, d - 16, 0])],
    glints: [
      [0.3, 0.25],
      [0.55, 0.3],
      [0.75, 0.4],
      [0.4, 0.5],
      [0.62, 0.55],
      [0.25, 0.62],
      [0.8, 0.62],
      [0.5, 0.7],
    ].map(([a, b]) => at([a! * w, b! * d, 0])),
  };
}

/** The booth with the fortune teller behind her table; the game expects her feet at (`footX`, `footY`). */
function fortune(): Raster {
  const [width, height] = [176, 190];
  const [footX, footY] = [44.3, 147.1];
  const canvas = raster(width, height);
  const booth = fortuneBooth().finish();
  // Pixel of a chosen point on the booth. Subtracting it from the target puts that point 30 right
  // of and 8 above her feet: at (50, 120) it gives the blit corner (24, 19). The table uses the
  // same method.
  const [bx, by] = booth.at([38, 40, 0]);
  blit(canvas, booth.picture, Math.round(footX + 30 - bx), Math.round(footY - 8 - by));
  const teller = dressed({
    build: 'matron',
    skin: 'tan',
    hair: ['curls', 'grey'],
    hat: ['bandana', 'plum'],
    face: ['lips'],
    top: 'plum',
    sleeves: 0.8,
    hem: [0.9, 1, 'violet'],
    trousers: 0,
  });
  // The scale 0.86 is repeated in the offsets of the next line; both must change together, or her
  // feet leave the expected point.
  const person = figure(teller, work(0.2), 'south', 0.86).develop();
  blit(canvas, person, Math.round(footX - FRAME.footX * 0.86), Math.round(footY - FRAME.footY * 0.86));
  // Pasted after her, so the table covers her where they overlap.
  const table = fortuneTable().finish();
  const [tx, ty] = table.at([22, 13, 0]);
  blit(canvas, table.picture, Math.round(footX + 22 - tx), Math.round(footY + 12 - ty));
  return canvas;
}

/** The barber between his chair and his sign. The picture is as high as he is tall. */
function barber(): Raster {
  const shown = figure(dressed(TOWNSPEOPLE['npc-25']!), STAND, 'south', 1.05).develop();
  // Trims the empty margin, so the canvas height below is the height of the man himself.
  const person = crop(shown, bounds(shown));
  const canvas = raster(person.width + 2 * BARBER_SIDE, person.height);
  // `x` is the middle of the object and `up` its distance from the lower edge of the canvas.
  const beside = (site: Site, x: number, up: number): void => {
    const { picture } = site.finish();
    blit(canvas, picture, Math.round(x - picture.width / 2), canvas.height - up - picture.height);
  };
  beside(barberSign(), canvas.width - 22, 8);
  beside(barberChair(), 26, 0);
  // Pasted last, in front of chair and sign.
  blit(canvas, person, BARBER_SIDE, 0);
  return enlarge(canvas, 2);
}
/**
 * In pixels before doubling. It may stand below `barber` because the function reads it only when
 * called, after the module has loaded.
 */
const BARBER_SIDE = 44;

type Made = Clip | FrameRecord | object;

export default family<Made>({
  parts: ['yard', 'coach', 'pond', 'fortune', 'barber', ...Object.keys(EXERCISES)],
  draw(part, out) {
    // Slots are made relative to the yard's corner: x = 12 in a yard that starts at 10 becomes 2.
    if (part === 'yard')
      return filed(
        out,
        'training-yard/yard.png',
        trainingYard(
          TRAINING_YARD.w,
          TRAINING_YARD.h,
          TRAINING_SLOTS.map(({ x, y }) => ({ x: x - TRAINING_YARD.x, y: y - TRAINING_YARD.y })),
        ),
      );
    if (part === 'coach') return clip(out, 'training-yard/coach', dressed(TOWNSPEOPLE['npc-39']!), chat, 160);
    if (part === 'pond') return pondPicture(out);
    if (part === 'fortune') return filed(out, 'fortune-v2/stall-southwest.png', fortune(), { skipAtlas: true });
    if (part === 'barber') return filed(out, 'barber-v1/barber.png', barber(), { skipAtlas: true });
    // The index counts all exercises, push-ups included. An id at position 4 goes to the variety
    // folder and one at 5 to the expanded folder, so reordering `EXERCISES` moves files.
    const folder = folderOf(part, Object.keys(EXERCISES).indexOf(part));
    return Object.fromEntries(
      Object.entries(TRAINEES).map(([gender, look]) => [
        gender,
        clip(out, `${folder}/${part}-${gender}`, look, EXERCISES[part]!),
      ]),
    );
  },
  bind(made, out) {
    const source = SOURCE;
    out.json('training-yard/catalog.json', {
      source,
      yard: (made['yard'] as FrameRecord).path,
      animations: { coach: made['coach'] },
    });
    // Push-ups are alone in their catalog, so their clips by gender lie directly under
    // `animations`, without an id.
    out.json('training-workout-v1/catalog.json', { source, animations: made['pushup'] });
    // The filter runs on the full key list, before anything is dropped, so `i` is the same index
    // that `draw` used.
    for (const folder of ['training-variety-v1', 'training-expanded-v1'])
      out.json(`${folder}/catalog.json`, {
        source,
        exercises: Object.fromEntries(
          Object.keys(EXERCISES)
            .filter((id, i) => folderOf(id, i) === folder)
            .map((id) => [id, made[id]]),
        ),
      });
    out.json('fishing-pond-v2/catalog.json', made['pond']);
    out.module('client/scenes/town/pinned-art.gen.ts', 'PINNED_ART', {
      barber: made['barber'],
      fortune: made['fortune'],
    });
  },
});

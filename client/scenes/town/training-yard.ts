/*
 * Loads and draws the training yard, its coach and the people exercising. The floor and the
 * coach's clips are loaded for maps that have an object with a training role, the exercises only
 * when somebody exercises; both end up in the same `animations` object. While drawing, a
 * character's state selects a clip and the server's time selects the frame. Until an exercise's
 * clip is there, the person is drawn standing through the ordinary avatar.
 */
import { TRAINING_SLOTS, trainingExercise } from '../../../shared/town/training.ts';
import { objectsOn } from '../../../shared/world/world.ts';
import { CHARACTER_HEIGHT } from '../../renderer/character-size.ts';
import type { Figure, Painter } from '../../renderer/painters.ts';
import { readSceneResource } from '../../renderer/scene-catalog.ts';
import { serverTime } from '../../renderer/server-time.ts';
import type { CharacterView, Picture, Stage } from '../../renderer/surface.ts';
import { drawSheared } from '../sheared.ts';

/** Draws the exercise yard: floor, coach and people exercising. */

interface Clip {
  frames: string[];
  /** The visible part of each frame in source pixels. */
  bounds: [left: number, top: number, right: number, bottom: number];
  frameMs?: number;
  /** World pixels per source pixel. */
  scale?: number;
}

type Clips = Record<string, Clip & { images: Picture[] }>;

export interface TrainingArt {
  yard: Picture;
  /** Animations of the coach, and of each exercise for each gender. */
  animations: Clips;
}

declare module '../../renderer/surface.ts' {
  interface ArtSlots {
    trainingArt?: TrainingArt;
  }
}

const FRAME_MS = 160;
const COACH = 'coach';

/** Loads a picture without a digest. */
async function decode(path: string): Promise<Picture> {
  const image = new Image();
  image.src = path;
  await image.decode();
  return image;
}

const withImages = async (clip: Clip): Promise<Clips[string]> => ({
  ...clip,
  images: await Promise.all(clip.frames.map(decode)),
});

async function loadClips(clips: Record<string, Clip>): Promise<Clips> {
  // Pairs of name and clip are awaited together, so one picture that fails rejects the whole set.
  const loaded = Object.entries(clips).map(async ([name, clip]) => [name, await withImages(clip)] as const);
  return Object.fromEntries(await Promise.all(loaded));
}

export async function loadTrainingYard({ lazy = false }: { lazy?: boolean } = {}): Promise<TrainingArt> {
  const path = '/assets/training-yard/catalog.json';
  const catalog = await readSceneResource<{ yard: string; animations: Record<string, Clip> }>(
    path,
    'โหลดภาพลานฝึกไม่สำเร็จ',
  );
  const [yard, animations] = await Promise.all([decode(catalog.yard), loadClips(catalog.animations)]);
  const art = { yard, animations };
  // A lazy call returns without the exercises; the caller must then load them with
  // `loadTrainingExercises`.
  return lazy ? art : loadTrainingExercises(art);
}

type Exercises = Record<string, Record<string, Clip>>;

/** Loads the exercises and adds them when all are complete. */
export async function loadTrainingExercises(art: TrainingArt): Promise<TrainingArt> {
  const [workout, variety, expanded] = await Promise.all([
    readSceneResource<{ animations: Exercises[string] }>(
      '/assets/training-workout-v1/catalog.json',
      'โหลดชุดออกกำลังกายไม่สำเร็จ',
    ),
    readSceneResource<{ exercises: Exercises }>('/assets/training-variety-v1/catalog.json', 'โหลดท่าออกกำลังกายไม่สำเร็จ'),
    readSceneResource<{ exercises: Exercises }>(
      '/assets/training-expanded-v1/catalog.json',
      'โหลดท่าออกกำลังกายเพิ่มเติมไม่สำเร็จ',
    ),
  ]);
  // The workout catalogue holds a single exercise without a level for its name, so it gets the
  // name here. For equal names the later catalogue wins.
  const exercises = { pushup: workout.animations, ...variety.exercises, ...expanded.exercises };
  // Flattens to keys such as 'squat-female', the form in which `clipOf` looks them up.
  const clips = Object.entries(exercises).flatMap(([exercise, byGender]) =>
    Object.entries(byGender).map(([gender, clip]) => [`${exercise}-${gender}`, clip] as const),
  );
  Object.assign(art.animations, await loadClips(Object.fromEntries(clips)));
  return art;
}

/** The floor's diamond shape in the picture: upper corner, width and height. */
const FLOOR = { x: 256, y: 64, width: 480, height: 376 } as const;
const TAKEN = '#d6b87375';
const FREE = '#b9c4a53c';

export function drawTrainingYard(stage: Stage): void {
  const { ctx, zoom, world, trainingArt, shownPlayers } = stage;
  const yard = world.trainingYard;
  if (!yard || !trainingArt) return;
  const north = stage.project(yard.x, yard.y);
  const east = stage.project(yard.x + yard.w, yard.y);
  const west = stage.project(yard.x, yard.y + yard.h);
  // The step on screen for one picture pixel to the right: the floor's eastern and western corners
  // are at the same height in the picture, 480 pixels apart.
  const ax = (east.x - west.x) / FLOOR.width;
  const ay = (east.y - west.y) / FLOOR.width;
  // The step for one picture pixel down. The southern corner is east + west - north, so the way to
  // it from the northern one is east + west - 2 * north, spread over 376 pixels.
  const bx = (east.x + west.x - 2 * north.x) / FLOOR.height;
  const by = (east.y + west.y - 2 * north.y) / FLOOR.height;
  // Shifts the picture so that its pixel (256, 64) lands on the yard's northern corner.
  const corner = [north.x - FLOOR.x * ax - FLOOR.y * bx, north.y - FLOOR.x * ay - FLOOR.y * by] as const;
  drawSheared(ctx, trainingArt.yard, [ax, ay, bx, by, ...corner]);
  TRAINING_SLOTS.forEach(({ x, y }, slot) => {
    const p = stage.project(x, y);
    // A slot's number is its index in `TRAINING_SLOTS`, so reordering that list would mark other
    // places as taken.
    const taken = shownPlayers.some(({ training }) => training?.slot === slot);
    stage.ring(p.x, p.y, 26 * zoom, taken ? TAKEN : FREE);
  });
}

export const isTrainingExercise = ({ training }: CharacterView): boolean => training?.phase === 'exercising';

const exerciseOf = ({ training }: CharacterView): string => trainingExercise(training?.exercise).id;

/**
 * Anyone who isn't exercising gets the coach's clip, so callers must first make sure that the
 * character belongs to the training. A gender other than 'female' counts as male.
 */
const clipOf = (art: TrainingArt | undefined, entity: CharacterView): Clips[string] | undefined => {
  const gender = entity.appearance?.gender === 'female' ? 'female' : 'male';
  return art?.animations[isTrainingExercise(entity) ? `${exerciseOf(entity)}-${gender}` : COACH];
};

/**
 * Without a scale of its own, a clip is sized so that its visible width equals a standing person's
 * height.
 */
const scaleOf = ({ scale, bounds: [left, , right] }: Clip): number => scale ?? CHARACTER_HEIGHT / (right - left);

/** Height of a person during an exercise in world pixels; that of a standing one while its pictures are missing. */
export function trainingCharacterHeight(entity: CharacterView, art: TrainingArt | undefined): number | undefined {
  if (!isTrainingExercise(entity)) return undefined;
  const clip = clipOf(art, entity);
  return clip && (clip.bounds[3] - clip.bounds[1]) * scaleOf(clip);
}

/**
 * Keeps one copy per character, so that repeated frames pass the same object to the avatar; the
 * entry can go when the character does.
 */
const waiting = new WeakMap<CharacterView, CharacterView>();

/** The person standing in their own clothes, drawn while the exercise's pictures are missing. */
function standing(entity: CharacterView): CharacterView {
  let person = waiting.get(entity);
  if (!person) waiting.set(entity, (person = { ...entity, training: undefined, action: undefined, walking: false }));
  return person;
}

/** Draws a person exercising. The frame depends only on server time, so that all players see the same. */
export function drawTrainingCharacter(stage: Stage, { entity, point, direction, time }: Figure): void {
  const { ctx, zoom, reduced, state, trainingArt, avatar } = stage;
  const clip = clipOf(trainingArt, entity);
  if (!clip) {
    const height = CHARACTER_HEIGHT * zoom;
    avatar?.paint(ctx, standing(entity), point.x, point.y, height, direction, time, state?.time ?? Date.now());
    return;
  }
  // A start that is still ahead of the estimated server time counts as 0, since a negative index
  // would find no picture. The coach has no start, so the clip runs on server time itself.
  const elapsed = Math.max(0, serverTime(stage) - (entity.training?.startedAt ?? 0));
  // After 500 ms at 160 ms a frame, step 3 of a clip with two pictures is picture 1. The minimum
  // of 1 prevents a division by zero.
  const index = reduced ? 0 : Math.floor(elapsed / Math.max(1, clip.frameMs ?? FRAME_MS)) % clip.images.length;
  const [left, top, right, bottom] = clip.bounds;
  const [w, h] = [right - left, bottom - top];
  // The coach is fitted by visible height. Exercises use their clip's scale instead, as a low pose
  // would otherwise be blown up to standing height.
  const factor = zoom * (isTrainingExercise(entity) ? scaleOf(clip) : CHARACTER_HEIGHT / h);
  const [width, height] = [w * factor, h * factor];
  ctx.drawImage(clip.images[index]!, left, top, w, h, point.x - width / 2, point.y - height, width, height);
}

export const TRAINING: Painter = {
  art: [
    {
      slot: 'trainingArt',
      when: ({ id }) => objectsOn(id).some(({ trainingRole }) => trainingRole),
      // The exercises are left to the activity below, so visiting the yard doesn't fetch them all.
      load: () => loadTrainingYard({ lazy: true }),
      optional: true,
      lasting: true,
    },
  ],
  activities: [
    {
      key: 'training',
      counter: 'training',
      wants: isTrainingExercise,
      // Somebody may exercise where the yard's art isn't loaded, so that is fetched first if
      // needed. The clips are added to the object already on the stage, and the next drawing finds
      // them there.
      load: async (stage) => loadTrainingExercises((stage.trainingArt ??= await loadTrainingYard({ lazy: true }))),
    },
  ],
  ground: drawTrainingYard,
  body(stage, figure) {
    // Returning false leaves other characters to the usual drawing; without this check they would
    // all look like the coach.
    if (!figure.entity.trainingRole && !isTrainingExercise(figure.entity)) return false;
    drawTrainingCharacter(stage, figure);
    return true;
  },
  bodyHeight: ({ trainingArt }, { entity }) => trainingCharacterHeight(entity, trainingArt),
};

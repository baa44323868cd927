/*
 * Defines a training yard as shared constants and adds it to a world that the caller has already
 * built. The exercise helpers look up or draw from one frozen list, and the reward is computed
 * from fitness alone, so none of them keeps state. Only the installer has side effects: it changes
 * the map record and the object array passed to it and returns nothing.
 */
import type { MapRecord, Point, Rect, WorldObject } from '../types/world.ts';

/**
 * Covers x 12 to 20 and y 6 to 12.5, which takes in all six slots and the coach.
 */
export const TRAINING_YARD = Object.freeze<Rect & { mapId: string }>({
  mapId: 'shelter',
  x: 12,
  y: 6,
  w: 8,
  h: 6.5,
});

/** Where players exercise, by number. */
export const TRAINING_SLOTS: readonly Readonly<Point>[] = Object.freeze(
  [10, 11.8].flatMap((y) => [14, 16, 18].map((x) => Object.freeze({ x, y }))),
);

export const TRAINING_FACING = -Math.PI / 4;

const MINUTE_MS = 60_000;

/** Longest remaining time of the training bonus. */
export const TRAINING_BUFF_MAX_DURATION = 60 * MINUTE_MS;

export interface TrainingExercise {
  /** Also the name of the exercise's animation. */
  id: string;
  label: string;
}

/**
 * Freezing the array doesn't freeze its rows, so each row is frozen too. The first row doubles as
 * the fallback for unknown ids.
 */
export const TRAINING_EXERCISES: readonly Readonly<TrainingExercise>[] = Object.freeze(
  (
    [
      ['pushup', 'วิดพื้น'],
      ['situp', 'ลุกนั่ง'],
      ['jumpingJack', 'กระโดดตบ'],
      ['squat', 'สควอต'],
      ['forward-lunge', 'ก้าวย่อไปข้างหน้า'],
      ['reverse-lunge', 'ก้าวย่อถอยหลัง'],
      ['side-lunge', 'ย่อขาด้านข้าง'],
      ['calf-raise', 'เขย่งน่อง'],
      ['high-knees', 'วิ่งยกเข่าสูง'],
      ['butt-kicks', 'วิ่งอยู่กับที่'],
      ['front-kicks', 'เตะขาไปข้างหน้า'],
      ['side-kicks', 'เตะขาด้านข้าง'],
      ['arm-circles', 'กางแขนหมุนตัว'],
      ['shoulder-rolls', 'หมุนหัวไหล่'],
      ['side-bends', 'เอียงลำตัว'],
      ['torso-twists', 'บิดเอว'],
      ['knee-to-elbow', 'ยกเข่าแตะศอก'],
      ['plank', 'แพลงก์'],
      ['mountain-climbers', 'ไต่เขา'],
      ['glute-bridge', 'ยกสะโพก'],
      ['bird-dog', 'เหยียดแขนขาสลับ'],
      ['dead-bug', 'เดดบั๊ก'],
      ['leg-raises', 'ยกขานอนหงาย'],
    ] as const
  ).map(([id, label]) => Object.freeze({ id, label })),
);

/**
 * A missing or unknown id gives the first exercise, so a result doesn't prove that the id was
 * valid.
 */
export const trainingExercise = (id?: unknown): TrainingExercise =>
  TRAINING_EXERCISES.find((exercise) => exercise.id === id) ?? TRAINING_EXERCISES[0]!;

export function chooseTrainingExercise(random: () => number = Math.random): string {
  const last = TRAINING_EXERCISES.length - 1;
  const index = Math.floor(random() * TRAINING_EXERCISES.length);
  // `Math.random` stays below 1, but a supplied source that returns 1 would give index 23 of 23
  // rows; the clamp makes it 22.
  return TRAINING_EXERCISES[Math.min(last, Math.max(0, index))]!.id;
}

/** What one exercise adds to the training bonus, by fitness level. */
export function trainingReward(fitness: number): { amount: number; duration: number } {
  // Every 3 points of fitness add a level, up to 5 at 15 points: fitness 7 gives level 2 and an
  // amount of 0.14.
  const level = Math.min(5, Math.floor(fitness / 3));
  return { amount: 0.1 + 0.02 * level, duration: 10 * MINUTE_MS };
}

const REPLACED = ['savepoint', 'training', 'training-demo'];

/** Adds the yard and its coach, and removes the earlier trainer and save point. */
export function installTraining(maps: Record<string, MapRecord>, objects: WorldObject[]): void {
  // Runs backwards because `splice` shifts later elements. The coach's own id is in the list, so
  // installing again replaces the coach instead of duplicating it.
  for (let i = objects.length - 1; i >= 0; i--) if (REPLACED.includes(objects[i]!.id)) objects.splice(i, 1);
  maps.shelter!.trainingYard = TRAINING_YARD;
  objects.push({
    id: 'training',
    mapId: TRAINING_YARD.mapId,
    x: 13.5,
    y: 8.5,
    label: 'ครูฝึกวิทย์',
    action: 'คุยก่อนออกกำลังกาย',
    kind: 'training',
    service: 'training',
    trainingRole: 'coach',
    npc: true,
  });
}

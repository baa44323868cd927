import type { Appearance } from '../../shared/types/appearance.ts';
import type { FrameRecord } from '../renderer/art-formats.ts';
import { loadSprite } from '../renderer/sprite-loader.ts';
import type { Picture } from '../renderer/surface.ts';

/** What those who lie and those who sit have in common: eight frames each for men and women. */

export const RESTING_FRAMES = 8;

type ByGender<T> = Record<'male' | 'female', T>;

/** Loads both clips; one that is not whole is refused. */
export async function loadRestingFrames(
  { male, female }: ByGender<{ frames: FrameRecord[] }>,
  incomplete: string,
): Promise<ByGender<readonly Picture[]>> {
  const isReady = ({ reviewed, sha256, path }: FrameRecord): unknown => reviewed === true && sha256 && path;
  const clips = [male.frames, female.frames];
  if (!clips.every((frames) => frames.length === RESTING_FRAMES && frames.every(isReady))) throw new Error(incomplete);
  const [men, women] = await Promise.all(clips.map((frames) => Promise.all(frames.map((frame) => loadSprite(frame)))));
  return { male: men!, female: women! };
}

const looks = new WeakMap<Appearance, Appearance>();

/** A look of which only the hair is known: the clothes are those of the art. */
export function hairOnly(look: Appearance | undefined): Appearance | undefined {
  if (!look) return undefined;
  const { gender, hairColor } = look;
  let hair = looks.get(look);
  if (hair?.gender !== gender || hair?.hairColor !== hairColor) looks.set(look, (hair = { gender, hairColor }));
  return hair;
}

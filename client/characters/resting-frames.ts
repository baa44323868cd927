import type { Appearance } from '../../shared/types/appearance.ts';
import type { FrameRecord } from '../renderer/art-formats.ts';
import { loadSprite } from '../renderer/sprite-loader.ts';
import type { Picture } from '../renderer/surface.ts';

/** Shared by players who rest in a bed and on the ground: clips of eight frames for men and women. */

export const RESTING_FRAMES = 8;

type ByGender<T> = Record<'male' | 'female', T>;

/** Loads both clips, or throws if one is incomplete. */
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

/** Only the gender and hair colour of a look, for art that has clothes of its own. */
export function hairOnly(look: Appearance | undefined): Appearance | undefined {
  if (!look) return undefined;
  const { gender, hairColor } = look;
  let hair = looks.get(look);
  if (hair?.gender !== gender || hair?.hairColor !== hairColor) looks.set(look, (hair = { gender, hairColor }));
  return hair;
}

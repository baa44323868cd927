/*
 * Draws one boss character from a catalog of idle pictures and skill clips, choosing the frame by
 * the time of his action. The catalog and the idle pictures are loaded before an avatar exists,
 * while skill clips are requested by painting itself, for the direction he faces at that moment. A
 * paint turns the action's times into a frame index and falls back to the idle picture while the
 * clip is loading, has failed or is outside its time span. Frame records and loaded pictures are
 * parallel lists, so one index serves both.
 */
import type { ActorAction } from '../../shared/types/actors.ts';
import { ART_PROVIDER, type Facings, type FrameRecord } from '../renderer/art-formats.ts';
import { type Direction, screenDirection } from '../renderer/directions.ts';
import { readSceneResource } from '../renderer/scene-catalog.ts';
import { loadSprite } from '../renderer/sprite-loader.ts';
import type { CharacterView, Picture, Point, Surface } from '../renderer/surface.ts';
import { drawFrame } from './draw-frame.ts';

/** Draws the swordmaster below the school, standing or using one of his two skills. */

interface SkillClip {
  /** The frame in which the blade hits. */
  impactFrame: number;
  frames: FrameRecord[];
}

interface SkillCatalog {
  provider: string;
  reviewed: boolean;
  complete: boolean;
  /** In source pixels. */
  bodyHeight: number;
  idles: Facings<FrameRecord>;
  clips: Record<string, Facings<SkillClip>>;
}

const CATALOG = '/assets/akuma-skills-v1/catalog.json';
const SKILLS = ['arc', 'dash'];

export { screenDirection as akumaDirection };

/** Frames before the impact are spread over the wind-up, the others over the recovery. */
export function akumaFrame(
  { at, strikeAt = at, impactAt = strikeAt, until = impactAt }: ActorAction,
  now: number,
  { frames, impactFrame }: SkillClip,
  reduced: boolean,
): number | undefined {
  // The end is exclusive. An action with only `at` has an empty span, as the other times default
  // to it, and shows no clip.
  if (now < at || now >= until) return undefined;
  const struck = now >= impactAt;
  if (reduced) return struck ? impactFrame : 0;
  // With the impact at frame 4, `at` 1000 and `impactAt` 1400, time 1300 gives frame 3. The
  // divisor is positive here, as `now` lies between the two.
  if (!struck) return Math.floor((impactFrame * (now - at)) / (impactAt - at));
  const after = frames.length - impactFrame;
  // With 10 frames, impact frame 4 and a recovery from 1400 to 2000, time 1700 gives 4 + 3 = 7.
  // The minimum keeps the index within the list.
  return impactFrame + Math.min(after - 1, Math.floor((after * (now - impactAt)) / (until - impactAt)));
}

export class AkumaSkillAvatar {
  private readonly catalog: SkillCatalog;
  private readonly idles: ReadonlyMap<string, Picture>;
  private readonly load: typeof loadSprite;
  private readonly clips = new Map<string, readonly Picture[]>();
  private readonly loads = new Map<string, Promise<readonly Picture[] | undefined>>();
  /**
   * Keeps `paint` from requesting a broken clip again in every frame. A direct call of `warm`
   * still retries it.
   */
  private readonly failed = new Set<string>();

  constructor(catalog: SkillCatalog, idles: ReadonlyMap<string, Picture>, load = loadSprite) {
    this.catalog = catalog;
    this.idles = idles;
    this.load = load;
  }

  /** Loads the frames of one skill in one direction; undefined if that fails. */
  warm(kind: string, direction: Direction): Promise<readonly Picture[] | undefined> {
    const key = `${kind}/${direction}`;
    const known = this.clips.get(key);
    const clip = this.catalog.clips[kind]?.[direction];
    if (known || !clip) return Promise.resolve(known);
    let task = this.loads.get(key);
    if (!task) {
      // A clip counts only when its frames have all loaded; one rejection makes the result
      // undefined. The key enters `clips` or `failed` before it leaves `loads`, so `paint` doesn't
      // start a second load in between.
      task = Promise.all(clip.frames.map((frame) => this.load(frame)))
        .then((frames) => {
          this.clips.set(key, frames);
          return frames;
        })
        .catch(() => void this.failed.add(key))
        .finally(() => this.loads.delete(key));
      this.loads.set(key, task);
    }
    return task;
  }

  /** Draws him with his feet two pixels below the point. Returns false if there was no picture. */
  paint(
    { ctx, reduced }: Pick<Surface, 'ctx' | 'reduced'>,
    { facing, action }: Pick<CharacterView, 'facing' | 'action'>,
    { x, y }: Point,
    height: number,
    now: number,
  ): boolean {
    const skill = action?.type === 'sakuraSkill' ? action : undefined;
    const direction = screenDirection(skill?.facing ?? facing);
    for (const kind of SKILLS) {
      const key = `${kind}/${direction}`;
      // Both skills are requested while he may still be idle, so that their frames can be ready
      // when he strikes.
      if (!this.clips.has(key) && !this.loads.has(key) && !this.failed.has(key)) void this.warm(kind, direction);
    }
    const kind = skill?.kind ?? '';
    const clip = this.catalog.clips[kind]?.[direction];
    const pictures = this.clips.get(`${kind}/${direction}`);
    // An index implies that both clip and pictures exist, which the `!` below rely on.
    const index = skill && clip && pictures ? akumaFrame(skill, now, clip, reduced) : undefined;
    const image = index === undefined ? this.idles.get(direction) : pictures![index];
    const frame = index === undefined ? this.catalog.idles[direction] : clip!.frames[index];
    if (!image || !frame) return false;
    drawFrame(ctx, frame, image, x, y + 2, height / this.catalog.bodyHeight);
    return true;
  }
}

export async function loadAkumaSkills(): Promise<AkumaSkillAvatar> {
  const catalog = await readSceneResource<SkillCatalog>(CATALOG, 'Boss animation unavailable');
  const { provider, reviewed, complete, idles } = catalog;
  // The file's content is unchecked JSON, so the flags must be exactly true.
  if (provider !== ART_PROVIDER || reviewed !== true || complete !== true)
    throw new Error('Boss animation needs review');
  const images = Object.entries(idles).map(async ([way, frame]) => [way, await loadSprite(frame!)] as const);
  return new AkumaSkillAvatar(catalog, new Map(await Promise.all(images)));
}

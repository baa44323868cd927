/*
 * Follows who sleeps in which bed and draws them there. Each update compares the new snapshot with
 * the remembered sleepers and moves those who woke up on the same map from one map of entries to
 * the other, keeping their bed and adding the time. Painting reads a sleep straight from the
 * player, but a rise only from those entries, so getting up is visible only after an update has
 * noticed it. The painter at the end ties both to the stage.
 */
import type { Resting } from '../../shared/types/actors.ts';
import type { StateSnapshot } from '../../shared/types/snapshot.ts';
import { ART_PROVIDER, type FrameRecord } from '../renderer/art-formats.ts';
import type { Painter } from '../renderer/painters.ts';
import { readSceneResource } from '../renderer/scene-catalog.ts';
import type { CharacterView, Picture, Stage } from '../renderer/surface.ts';
import { AppearanceColors } from './appearance-colors.ts';
import { HairPatches, type HairSheets } from './hair-patches.ts';
import { baseGender } from './player-base-avatar.ts';
import { hairOnly, loadRestingFrames, RESTING_FRAMES } from './resting-frames.ts';

/** Draws players who sleep in a bed: lying down, asleep, and getting up with the same frames in reverse. */

interface Sleeper {
  frames: FrameRecord[];
  hair?: HairSheets;
  scale: number;
  /** The point of a frame that lies on the middle of the bed. */
  anchor: [x: number, y: number];
  offsetY: number;
}

interface RestCatalog {
  provider: string;
  visualReview: boolean;
  scope: string;
  skins: Record<'male' | 'female', Sleeper>;
}

/**
 * The shared type lets the centre be absent; sleepOf fills in 0, so the rest of the code can count
 * on numbers.
 */
type Bed = Required<Pick<NonNullable<Resting['bed']>, 'cx' | 'cy'>>;

interface Sleep {
  mapId: string | undefined;
  bed: Bed;
  startedAt: number;
}

declare module '../renderer/surface.ts' {
  interface ArtSlots {
    restPajamas?: RestPajamas;
  }
}

const CATALOG = '/assets/rest-pajamas-v1/catalog.json';
const LAST = RESTING_FRAMES - 1;
const SIDE = 192;

/**
 * Eight frames of 320 ms make lying down or getting up last 2560 ms.
 */
export const REST_FRAME_MS = 320;

/**
 * A start that lies after `now` counts as 0 frames, so the index can't leave its range at that
 * end. After 700 ms the result is 2.
 */
const framesSince = (start: number, now: number): number => Math.max(0, Math.floor((now - start) / REST_FRAME_MS));

/** The frame of somebody who lies down. */
export const restEntryIndex = (startedAt: number, now: number, reduced: boolean): number =>
  reduced ? LAST : Math.min(LAST, framesSince(startedAt, now));

/** The frame of somebody who gets up; below 0 they stand again. */
export const restRiseIndex = (endedAt: number, now: number, reduced: boolean): number =>
  reduced ? -1 : LAST - framesSince(endedAt, now);

const sleepOf = ({ resting, mapId }: CharacterView): Sleep | undefined =>
  resting?.phase === 'sleeping' && resting.bed
    ? { mapId, startedAt: resting.startedAt, bed: { cx: resting.bed.cx ?? 0, cy: resting.bed.cy ?? 0 } }
    : undefined;

export class RestPajamas {
  /**
   * After an update no id is in both maps: waking moves it here, and falling asleep again removes
   * it.
   */
  readonly rising = new Map<string, Sleep & { endedAt: number }>();
  private readonly active = new Map<string, Sleep>();
  private readonly colors = new AppearanceColors();
  private readonly skins: RestCatalog['skins'];
  private readonly images: Record<'male' | 'female', readonly Picture[]>;
  private readonly hair: Record<'male' | 'female', HairPatches>;

  constructor(skins: RestCatalog['skins'], images: Record<'male' | 'female', readonly Picture[]>) {
    this.skins = skins;
    this.images = images;
    this.hair = { male: new HairPatches(skins.male.hair), female: new HairPatches(skins.female.hair) };
  }

  static async load(path = CATALOG): Promise<RestPajamas> {
    const { provider, visualReview, scope, skins } = await readSceneResource<RestCatalog>(path, 'โหลดท่าพักไม่สำเร็จ');
    if (provider !== ART_PROVIDER || visualReview !== true || scope !== 'rest-only-body-frames')
      throw new Error('ท่าพักยังไม่ผ่านการตรวจ');
    return new RestPajamas(skins, await loadRestingFrames(skins, 'ท่าพักไม่ครบ'));
  }

  /** Remembers who sleeps where, so that getting up begins from the right bed. */
  update({ self, players = [] }: Pick<StateSnapshot, 'self' | 'players'>, now: number): void {
    // The player's own entry comes last, so it replaces one with the same id in the list.
    const people = new Map<string, CharacterView>([...players, self].map((person) => [person.id, person]));
    for (const [id, sleep] of this.active) {
      const person = people.get(id);
      // A rise is tied to the bed's map. Whoever changes maps loses the old entry without getting
      // up from it.
      const stays = person?.mapId === sleep.mapId;
      if (stays && sleepOf(person!)) continue;
      this.active.delete(id);
      if (stays) this.rising.set(id, { ...sleep, endedAt: now });
    }
    for (const person of people.values()) {
      const sleep = sleepOf(person);
      if (!sleep) continue;
      // Written anew with each snapshot, so a changed bed or starting time takes effect at once.
      this.active.set(person.id, sleep);
      this.rising.delete(person.id);
    }
    // A rise ends early when the player changes maps, walks or acts. The check passes false for
    // reduced motion, so the entry lasts the full 2560 ms even where paint, given true, gets -1
    // and draws nothing.
    for (const [id, { mapId, endedAt }] of this.rising) {
      const person = people.get(id);
      const busy = person?.walking || person?.action;
      if (person?.mapId !== mapId || busy || restRiseIndex(endedAt, now, false) < 0) this.rising.delete(id);
    }
  }

  /** Draws the player on their bed, whatever position the server sent. Returns false if they aren't lying. */
  paint(stage: Pick<Stage, 'ctx' | 'zoom' | 'reduced' | 'project'>, entity: CharacterView, now: number): boolean {
    const { ctx, zoom, reduced } = stage;
    const sleep = sleepOf(entity);
    // A current sleep wins over a remembered rise, so old entries can't hide somebody who lies
    // down again.
    const rise = sleep ? undefined : this.rising.get(entity.id);
    const bed = sleep?.bed ?? rise?.bed;
    const index = sleep
      ? restEntryIndex(sleep.startedAt, now, reduced)
      : rise
        ? restRiseIndex(rise.endedAt, now, reduced)
        : -1;
    if (!bed || index < 0) return false;
    const gender = baseGender(entity);
    const { scale, anchor, offsetY } = this.skins[gender];
    // Hair is put on before colouring, so it is part of the picture that gets the player's
    // colours. The same index picks the body frame and its hair.
    const drawn = this.hair[gender].image(this.images[gender][index]!, index, entity);
    const image = this.colors.image(drawn, hairOnly(entity.appearance));
    const p = stage.project(bed.cx, bed.cy);
    const size = scale * zoom;
    // The anchor is measured in frame pixels and scales with both factors, whereas offsetY follows
    // the zoom alone. With scale 0.5 and zoom 2 the frame is drawn 192 wide, and an offsetY of -26
    // lifts it by 52.
    ctx.drawImage(image, p.x - anchor[0] * size, p.y + offsetY * zoom - anchor[1] * size, SIDE * size, SIDE * size);
    return true;
  }
}

export const BED_REST: Painter = {
  art: [
    {
      slot: 'restPajamas',
      when: (map) => map.innRenovation || map.restBeds,
      load: () => RestPajamas.load(),
      optional: true,
    },
  ],
  // The end of a sleep is stamped with the snapshot's time, while paint gets its own `now`; both
  // must count from the same origin for the frames to fit.
  follow: ({ restPajamas }, state) => restPajamas?.update(state, state.time),
  // Until the optional art has loaded this returns false, as it does for players who aren't lying.
  bed: (stage, { entity, now }) => stage.restPajamas?.paint(stage, entity, now) ?? false,
  risingFrom: ({ restPajamas }, id) => restPajamas?.rising.get(id)?.bed,
};

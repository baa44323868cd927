/*
 * Paints whoever rides a motorbike taxi, either from ready-made clips or as their own figure on a
 * ride. The activity at the end loads the painter and then the frames for a driver, and the pose
 * asks it for a picture at each drawing. Gender, phase and facing choose the clip, and the
 * server's phase times choose the frame. Loads put pictures into one shared map as they arrive,
 * and painting takes what is there. City rides have a catalogue of their own, which is missing
 * until a first load for that driver has succeeded.
 */
import { CITY_TAXI, MOTORBIKE_TAXIS } from '../../../shared/town/motorbike-taxi.ts';
import type { VehicleState } from '../../../shared/types/actors.ts';
import { baseGender } from '../../characters/player-base-avatar.ts';
import { doneOnce } from '../../kit/loading/shared-tasks.ts';
import { ART_PROVIDER, type FrameRecord, type SpriteSheetPage } from '../../renderer/art-formats.ts';
import type { Painter } from '../../renderer/painters.ts';
import { spriteAtlas } from '../../renderer/sprite-atlas.ts';
import { loadSprite } from '../../renderer/sprite-loader.ts';
import type { CharacterView, Picture, Stage } from '../../renderer/surface.ts';
import { drawWaitingDriver } from './motorbike-taxi-scene.ts';
import { riderOf } from './posed-rider.ts';
import { drawOwnPassenger, type TaxiRide } from './taxi-own-passenger.ts';

/** Draws taxi passengers with separate animations for getting on, riding and getting off. */

interface TaxiClip {
  artReviewed: boolean;
  /** Duration of one cycle of the riding animation. */
  durationMs: number;
  frames: FrameRecord[];
  pivot?: [x: number, y: number];
  /** The passenger's height in the frame. */
  sourceHeight?: number;
}

type Clips = Partial<Record<string, TaxiClip>>;

interface PassengerCatalog {
  provider: string;
  direction?: string;
  driverId?: string;
  /** Animations by gender and phase, or by gender, phase and direction. */
  clips?: Clips;
  /**
   * Keys have three parts, such as male/riding/north-west, so they can be merged with the two-part
   * keys of clips without hiding any.
   */
  directionalPhaseClips?: Clips;
  pivot?: [x: number, y: number];
  /** Rides by direction, for passengers drawn as animated figures. */
  rides?: Partial<Record<string, TaxiRide>>;
  sheets?: SpriteSheetPage[];
}

declare module '../../renderer/surface.ts' {
  interface ArtSlots {
    taxiPassengerPainter?: TaxiPassengerPainter;
  }
}

const CATALOG = '/assets/taxi-diagonal-native-v2/catalog.json';
const CITY_CATALOG = '/assets/taxi-city-native-v1/passenger-catalog.json';
const GENDERS = ['male', 'female'];
const PHASES = ['boarding', 'riding', 'alighting'];
const VIEWS = ['south-east', 'south-west', 'north-east', 'north-west'] as const;
const FRAME = 256;
const PIVOT = [128, 234] as const;
const HEIGHT = 220;

const KEYS = GENDERS.flatMap((gender) => PHASES.map((phase) => `${gender}/${phase}`));
/**
 * KEYS holds 2 × 3 = 6 names and this list 6 × 4 = 24. Loading demands a clip for each, so a new
 * phase or view needs art in the catalogues first.
 */
const VIEW_KEYS = KEYS.flatMap((key) => VIEWS.map((view) => `${key}/${view}`));

/** Matches only paths of this site, without "..". */
const ASSET = /^(\/[\w-][\w.-]*)+\.png$/i;
const DIGEST = /^[0-9a-f]{64}$/i;

/**
 * One bad frame rejects the whole clip. The duration has to be above zero because taxiFrameIndex
 * divides by it.
 */
const isClip = (clip: TaxiClip | undefined): boolean =>
  clip?.artReviewed === true &&
  Number.isFinite(clip.durationMs) &&
  clip.durationMs > 0 &&
  clip.frames?.length > 0 &&
  clip.frames.every(({ path, sha256 }) => ASSET.test(path) && DIGEST.test(sha256 ?? ''));

export const hasTaxiClips = (clips: Clips | undefined, keys: readonly string[]): boolean =>
  keys.every((key) => isClip(clips?.[key]));

/** Tolerance, so that straight routes always get the same direction. */
const EVEN = -1e-9;

/**
 * Rounds an angle in radians to one of four diagonals by the signs of two sums. At π/2, dx is
 * about 0 and dy is 1, so dx + dy = 1 gives south and dx - dy = -1 gives west. At π/4 the
 * difference is zero but for rounding, and EVEN turns that into east.
 */
export function taxiDirection(facing = 0): (typeof VIEWS)[number] {
  const [dx, dy] = [Math.cos(facing), Math.sin(facing)];
  return `${dx + dy >= EVEN ? 'south' : 'north'}-${dx - dy >= EVEN ? 'east' : 'west'}`;
}

/** The frame of an animation: riding repeats, getting on and off fills the time given by the server. */
export function taxiFrameIndex(
  { frames, durationMs }: Pick<TaxiClip, 'frames' | 'durationMs'>,
  { phase, phaseStartedAt = 0, phaseEndsAt = 0 }: VehicleState,
  now: number,
  reduced = false,
): number {
  const last = frames.length - 1;
  const riding = phase === 'riding';
  if (last < 0) return -1;
  // With reduced motion nothing moves: riders keep the first frame, and people getting on or off
  // are shown at the end of that movement.
  if (reduced) return riding ? 0 : last;
  const elapsed = Math.max(0, now - phaseStartedAt);
  // With 8 frames and boarding from 0 to 3000, time 1500 gives a share of 0.5 and frame 4. At 3000
  // the share is 1 and would give frame 8, so the result is capped at 7. The divisor of at least 1
  // avoids dividing by zero when the times are missing or equal.
  const share = riding
    ? (elapsed % durationMs) / durationMs
    : Math.min(1, elapsed / Math.max(1, phaseEndsAt - phaseStartedAt));
  return Math.min(last, Math.floor(share * frames.length));
}

async function readClips(url: string, missing: string): Promise<PassengerCatalog> {
  const reply = await fetch(url);
  if (!reply.ok) throw new Error(missing);
  const catalog = (await reply.json()) as PassengerCatalog;
  spriteAtlas.install(catalog.sheets ?? []);
  return catalog;
}

const ofCity = ({ vehicle }: CharacterView): boolean => vehicle?.driverId === CITY_TAXI.id;

export class TaxiPassengerPainter {
  private readonly catalog: PassengerCatalog;
  private readonly images = new Map<string, Picture>();
  private readonly loads = new Map<string, Promise<void>>();
  /**
   * Set once the city catalogue has passed its checks; until then clipOf finds no clip for city
   * passengers.
   */
  private cityCatalog: PassengerCatalog | undefined;

  constructor(catalog: PassengerCatalog) {
    this.catalog = catalog;
  }

  static async load(): Promise<TaxiPassengerPainter> {
    const catalog = await readClips(CATALOG, 'โหลดภาพวินไม่สำเร็จ');
    const { provider, direction, clips, directionalPhaseClips } = catalog;
    if (provider !== ART_PROVIDER || direction !== 'south-east') throw new Error('ภาพวินไม่พร้อม');
    if (!hasTaxiClips(clips, KEYS)) throw new Error('ชุดภาพวินไม่ครบ');
    if (!hasTaxiClips(directionalPhaseClips, VIEW_KEYS)) throw new Error('ชุดมุมภาพวินไม่ครบ');
    const painter = new TaxiPassengerPainter(catalog);
    const all = [...Object.values(clips!), ...Object.values(directionalPhaseClips!)];
    // The first and last frame of each clip come before the painter is handed out. imageOf goes
    // back to earlier frames, so the first one gives it something to show while prepare loads the
    // rest.
    await painter.loadFrames(all.flatMap((clip) => [clip!.frames[0]!, clip!.frames.at(-1)!]));
    return painter;
  }

  private async loadFrames(frames: readonly FrameRecord[]): Promise<void> {
    // Each picture is stored as soon as it arrives, so painting can use some before the whole
    // batch is done. One failure rejects the batch but doesn't remove the others.
    await Promise.all(frames.map(async (frame) => this.images.set(frame.path, await loadSprite(frame))));
  }

  /** Loads the animations for a passenger's ride. */
  prepare(person: CharacterView): Promise<void> {
    const gender = baseGender(person);
    const city = ofCity(person);
    // City rides get keys of their own, because the same gender has other frames in the city
    // catalogue.
    return doneOnce(this.loads, city ? `city/${gender}` : gender, async () => {
      const { clips = {}, directionalPhaseClips = {} } = city ? await this.readCity() : this.catalog;
      const all = Object.entries({ ...clips, ...directionalPhaseClips });
      await this.loadFrames(all.flatMap(([key, clip]) => (key.startsWith(`${gender}/`) ? clip!.frames : [])));
    });
  }

  /** The same for passengers drawn as animated figures. */
  prepareOwn(person: CharacterView): Promise<void> {
    const city = ofCity(person);
    return doneOnce(this.loads, `own/${city}`, async () => {
      const { rides = {} } = city ? await this.readCity() : this.catalog;
      const frames = Object.values(rides).flatMap((ride) => [...ride!.frames, ride!.driver]);
      await this.loadFrames(frames.filter((frame) => frame !== undefined));
    });
  }

  private async readCity(): Promise<PassengerCatalog> {
    if (this.cityCatalog) return this.cityCatalog;
    const catalog = await readClips(CITY_CATALOG, 'โหลดภาพพี่มนัสไม่สำเร็จ');
    if (catalog.provider !== ART_PROVIDER || catalog.driverId !== CITY_TAXI.id) throw new Error('ภาพพี่มนัสไม่พร้อม');
    if (!hasTaxiClips(catalog.directionalPhaseClips, VIEW_KEYS)) throw new Error('ภาพนั่งวินพี่มนัสไม่ครบ');
    return (this.cityCatalog = catalog);
  }

  private clipOf(person: CharacterView): TaxiClip | undefined {
    const key = `${baseGender(person)}/${person.vehicle!.phase}`;
    const view = `${key}/${taxiDirection(person.facing)}`;
    // City passengers get no clip from the general catalogue as a substitute; they stay without
    // one until their own has come.
    if (ofCity(person)) return this.cityCatalog?.directionalPhaseClips?.[view];
    return this.catalog.directionalPhaseClips?.[view] ?? this.catalog.clips?.[key];
  }

  /** A frame or, if it isn't loaded, the nearest earlier one. */
  private imageOf({ frames }: TaxiClip, index: number): Picture | undefined {
    // If frame 5 is still missing, 4, 3 and so on down to 0 are tried. An index of -1 skips the
    // loop.
    for (let i = index; i >= 0; i--) {
      const image = this.images.get(frames[i]!.path);
      if (image) return image;
    }
    return undefined;
  }

  /** Draws the passenger's own figure behind the driver. */
  paintOwn(
    { ctx, avatar, reduced }: Pick<Stage, 'ctx' | 'avatar' | 'reduced'>,
    person: CharacterView,
    x: number,
    y: number,
    height: number,
    now: number,
  ): boolean {
    const clip = this.clipOf(person);
    const direction = taxiDirection(person.facing);
    const ride = (ofCity(person) ? this.cityCatalog : this.catalog)?.rides?.[direction];
    if (!clip || !ride || !avatar) return false;
    const { phase } = person.vehicle!;
    const frame = taxiFrameIndex({ ...clip, frames: ride.frames }, person.vehicle!, now, reduced);
    // The first frame gives 0 and the last 1, so frame 3 of 8 gives 3 / 7 ≈ 0.43. That is how far
    // somebody has sat down while boarding; for alighting it is taken from 1, which leaves 0.57.
    const share = frame / (ride.frames.length - 1);
    const seat = {
      ride,
      pivot: clip.pivot ?? PIVOT,
      scale: height / (clip.sourceHeight ?? HEIGHT),
      direction,
      frame: phase === 'riding' ? frame : 0,
      seated: phase === 'riding' ? 1 : phase === 'boarding' ? share : 1 - share,
    };
    return drawOwnPassenger(ctx, avatar, person, { x, y }, seat, this.images, now);
  }

  /** Draws a passenger. Returns false for other people and while the animation is missing. */
  paint(
    ctx: CanvasRenderingContext2D,
    person: CharacterView,
    x: number,
    y: number,
    height: number,
    now: number,
    reduced = false,
  ): boolean {
    const { vehicle, dead } = person;
    if (!vehicle?.taxi || dead) return false;
    const clip = this.clipOf(person);
    const index = clip ? taxiFrameIndex(clip, vehicle, now, reduced) : -1;
    const image = clip && this.imageOf(clip, index);
    // Runs at each drawing until the exact frame is there, even if an earlier one stands in for
    // it. Errors are swallowed, since nobody waits for this promise.
    if (!image || !this.images.has(clip.frames[index]!.path)) this.prepare(person).catch(() => {});
    if (!image) return false;
    const [footX, footY] = clip.pivot ?? this.catalog.pivot ?? PIVOT;
    // At a height of 110 and the default of 220 the scale is 0.5: the frame becomes 128 wide, and
    // with the default pivot it starts 64 left of x and 117 above y.
    const scale = height / (clip.sourceHeight ?? HEIGHT);
    const smooth = ctx.imageSmoothingEnabled;
    ctx.imageSmoothingEnabled = false;
    ctx.drawImage(image, 0, 0, FRAME, FRAME, x - footX * scale, y - footY * scale, FRAME * scale, FRAME * scale);
    ctx.imageSmoothingEnabled = smooth;
    return true;
  }
}

/** The driver with whom somebody rides or talks, so that the art is loaded before the ride starts. */
const driverOf = ({ vehicle, interaction }: CharacterView): string | undefined =>
  vehicle?.taxi ? (vehicle.driverId ?? 'original') : MOTORBIKE_TAXIS.find(({ id }) => id === interaction?.id)?.id;

const painters = new Map<string, Promise<TaxiPassengerPainter>>();

/** Distance between driver and waiting passenger, relative to their height. */
const BESIDE = 0.45;

export const TAXI_PASSENGERS: Painter = {
  activities: [
    {
      key: (person) => `taxi-passenger-${driverOf(person)}-${baseGender(person)}`,
      wants: driverOf,
      async load(stage, person) {
        stage.taxiPassengerPainter = await doneOnce(painters, CATALOG, () => TaxiPassengerPainter.load());
        // While somebody merely talks to a driver, no ride names one yet. Putting the driver into
        // a copy lets the prepare methods choose the right catalogue.
        const passenger = { ...person, vehicle: { driverId: driverOf(person) } };
        const own = stage.avatar?.poses?.(person);
        await stage.taxiPassengerPainter[own ? 'prepareOwn' : 'prepare'](passenger);
      },
    },
  ],
  pose(stage, { entity, point, foot, height, direction, now }) {
    const { vehicle, dead } = entity;
    if (!vehicle?.taxi || dead) return false;
    const { ctx, avatar, reduced, taxiPassengerPainter: painter } = stage;
    const drawn = avatar?.poses?.(entity)
      ? painter?.paintOwn(stage, entity, point.x, foot, height, now)
      : painter?.paint(ctx, entity, point.x, foot, height, now, reduced);
    // While the ride's pictures are missing, the passenger is drawn walking in its direction.
    if (drawn || vehicle.phase !== 'boarding') return Boolean(drawn);
    // The driver is drawn first, so the passenger, who at a height of 90 stands 40.5 to the left,
    // may overlap them.
    drawWaitingDriver(stage, ofCity(entity) ? 'city' : 'original', point.x, foot);
    avatar?.paint(ctx, riderOf(entity, undefined), point.x - BESIDE * height, foot, height, direction, 0, now);
    return true;
  },
};

/*
 * Shows people getting on, riding and leaving their own vehicles. The server's times become a
 * moment with phase and progress; from it follow the vehicle's frame, the place of somebody still
 * on foot and how visible the seated rider is. Painting puts these in layers: a person on the far
 * side, the vehicle, the seated rider, then a person on the near side. Catalogues and pictures are
 * loaded before the painter exists, so drawing waits for nothing. The limits in seatedShare and
 * STEPS belong together and must be changed together.
 */
import { MINI_SCOOTER, PREMIUM_CAR, vehicleDefinition } from '../../../shared/companions/vehicles.ts';
import type { VehicleState } from '../../../shared/types/actors.ts';
import { smooth } from '../../pixels/curve.ts';
import { ART_PROVIDER, type FrameRecord, type SpriteSheetPage } from '../../renderer/art-formats.ts';
import type { Direction } from '../../renderer/directions.ts';
import { FACINGS } from '../../renderer/facing.ts';
import type { Painter, PlayerPainter } from '../../renderer/painters.ts';
import { spriteAtlas } from '../../renderer/sprite-atlas.ts';
import { loadSprite } from '../../renderer/sprite-loader.ts';
import type { CharacterView, Picture } from '../../renderer/surface.ts';
import { CarCabin } from './car-cabin.ts';
import { RiderFigures } from './figures.ts';
import { drawPosedRider, type Rising } from './posed-rider.ts';
import { type Chassis, type ChassisFrame, drawScooterRider, drawTaxiRide } from './scooter-rider.ts';
import { drawVehicleFrame, vehicleFrameLayout } from './vehicle-geometry.ts';

/** Draws players mounting, riding and dismounting vehicles with their own equipment. */

interface VehicleCatalog<Frames> {
  reviewed: boolean;
  provider: string;
  frames: Record<Direction, Frames>;
  frameMs?: number;
  scale?: number;
  /** Sheets with the frames of all vehicles, which load faster than single files. */
  sheets?: SpriteSheetPage[];
}

type Still = VehicleCatalog<ChassisFrame>;
type Moving = VehicleCatalog<ChassisFrame[]>;

interface VehicleArt {
  catalog: Still;
  motion: Moving;
  idle: Moving;
  premium: Still;
  premiumMotion: Moving;
  premiumIdle: Moving;
  mini: Still & { motion?: Moving };
}

declare module '../../renderer/surface.ts' {
  interface ArtSlots {
    vehiclePainter?: VehiclePainter;
  }
}

const CATALOGS: Readonly<Record<keyof VehicleArt, string>> = {
  catalog: 'vehicle-90cc-v1/rotation',
  motion: 'vehicle-90cc-v1/motion',
  idle: 'vehicle-90cc-v1/idle',
  premium: 'vehicle-premium-burger-v1/rotation',
  premiumMotion: 'vehicle-premium-burger-v1/motion',
  premiumIdle: 'vehicle-premium-burger-v1/idle',
  mini: 'vehicle-standing-electric-v2',
};

const FRAME_MS = 360;
/** Scale of vehicles relative to their frames. */
const SIZE = 0.8;
/** Room above a figure for hats and hair. */
const HAT = 12;

const isReviewed = ({ reviewed, provider }: Still | Moving): boolean => reviewed === true && provider === ART_PROVIDER;

/**
 * One catalogue that isn't reviewed makes loading fail for all vehicles. The mini is taken out
 * first because its nested motion needs a check of its own.
 */
function checkArt({ mini, ...others }: VehicleArt): void {
  if (!isReviewed(mini)) throw new Error('ภาพสกูตเตอร์จิ๋วยังไม่ผ่านการตรวจ');
  if (mini.motion && !isReviewed(mini.motion)) throw new Error('เฟรมขับสกูตเตอร์จิ๋วยังไม่ผ่านการตรวจ');
  if (!Object.values(others).every(isReviewed)) throw new Error('ภาพรถยังไม่ผ่านการตรวจ');
}

type Kind = 'scooter' | 'car' | 'mini';

/** The progress of mounting and dismounting. */
export interface RideMoment {
  kind: Kind;
  mounting: boolean;
  dismounting: boolean;
  /** Progress of getting on or off, from 0 to 1. */
  progress: number;
  /**
   * Progress of getting off, from 0 to 1, and 0 in other phases. Meanwhile progress runs back from
   * 1 to 0.
   */
  exit: number;
  /** Visibility of the seated rider. */
  seated: number;
}

const unit = (value: number): number => Math.min(1, Math.max(0, value));

const kindOf = (id: string | null | undefined): Kind =>
  id === PREMIUM_CAR.id ? 'car' : id === MINI_SCOOTER.id ? 'mini' : 'scooter';

/** Returns nothing for people on foot. Depends only on the server's times. */
export function rideMoment(vehicle: VehicleState | undefined, now: number): RideMoment | undefined {
  const {
    active,
    activeId,
    mountEndsAt = 0,
    dismountStartedAt = now,
    dismountEndsAt = 0,
    dismountFromId,
  } = vehicle ?? {};
  // An active ride wins over leftover times of dismounting, and the end itself no longer counts:
  // with an end of 5, nobody is dismounting at 5.
  const dismounting = !active && now < dismountEndsAt;
  if (!active && !dismounting) return undefined;
  const id = dismounting ? dismountFromId : activeId;
  const { mountMs, dismountMs } = vehicleDefinition(id);
  const mounting = !dismounting && now < mountEndsAt;
  const exit = dismounting ? unit((now - dismountStartedAt) / dismountMs) : 0;
  // With a mountMs of 3000 and an end at 4000, time 3400 gives 1 - 600 / 3000 = 0.8.
  const progress = dismounting ? 1 - exit : mounting ? unit(1 - (mountEndsAt - now) / mountMs) : 1;
  const moment = { kind: kindOf(id), mounting, dismounting, progress, exit };
  return { ...moment, seated: seatedShare(moment) };
}

function seatedShare({ kind, mounting, dismounting, progress, exit }: Omit<RideMoment, 'seated'>): number {
  if (kind === 'mini') {
    // The mini's rider fades in between 0.6 and 0.9 of mounting, so progress 0.75 gives 0.5, and
    // fades out in the first quarter of dismounting.
    if (mounting) return unit((progress - 0.6) / 0.3);
    return dismounting ? Math.max(0, 1 - exit / 0.25) : 1;
  }
  // Cars and scooters switch between standing and seated at once. The limits follow STEPS: a
  // person is inside the car at 0.54 and has finished mounting the scooter at 0.78, and on the way
  // out both begin to move at about 0.18.
  if (mounting) return Number(progress >= (kind === 'car' ? 0.55 : 0.78));
  return dismounting ? Number(exit < 0.18) : 1;
}

export class VehiclePainter {
  private readonly art: VehicleArt;
  private readonly images: ReadonlyMap<string, Picture>;
  private readonly reduced: boolean;
  private readonly figures = new RiderFigures();
  private readonly cabin = new CarCabin();

  constructor(art: VehicleArt, images: ReadonlyMap<string, Picture>) {
    this.art = art;
    this.images = images;
    this.reduced = matchMedia('(prefers-reduced-motion: reduce)').matches;
  }

  static async load(): Promise<VehiclePainter> {
    const replies = await Promise.all(
      Object.entries(CATALOGS).map(
        async ([name, folder]) => [name, await fetch(`/assets/${folder}/catalog.json`)] as const,
      ),
    );
    if (replies.some(([, reply]) => !reply.ok)) throw new Error('โหลดภาพรถไม่สำเร็จ');
    const catalogs = await Promise.all(replies.map(async ([name, reply]) => [name, await reply.json()] as const));
    const art = Object.fromEntries(catalogs) as VehicleArt;
    checkArt(art);
    spriteAtlas.install(art.catalog.sheets ?? []);
    // Motion of the mini is nested, so Object.values alone would miss its frames.
    const catalogues: (Still | Moving | undefined)[] = [...Object.values(art), art.mini.motion];
    const frames = catalogues.flatMap((catalog) => Object.values<ChassisFrame | ChassisFrame[]>(catalog?.frames ?? {}));
    const images = new Map<string, Picture>();
    await Promise.all(
      frames.flat().map(async (frame) => images.set(frame.path, await loadSprite(frame as FrameRecord))),
    );
    return new VehiclePainter(art, images);
  }

  private frameOf(
    { kind, mounting, dismounting }: RideMoment,
    direction: Direction,
    walking: boolean,
    time: number,
  ): ChassisFrame | undefined {
    const { catalog, motion, idle, premium, premiumMotion, premiumIdle, mini } = this.art;
    const resting = mounting || dismounting;
    const moving = !resting && walking;
    const still = { scooter: catalog, car: premium, mini }[kind];
    const animation = {
      scooter: moving ? motion : idle,
      car: moving ? premiumMotion : premiumIdle,
      mini: moving ? mini.motion : undefined,
    }[kind];
    const frames = resting ? undefined : animation?.frames[direction];
    if (!frames?.length) return still.frames[direction];
    // At 360 ms a frame and 4 frames, time 1800 gives 5 % 4 = frame 1. Reduced motion keeps the
    // first.
    return frames[this.reduced ? 0 : Math.floor(time / (animation!.frameMs ?? FRAME_MS)) % frames.length];
  }

  /** Draws a player on a vehicle; returns false for others. */
  paint(
    ctx: CanvasRenderingContext2D,
    avatar: PlayerPainter,
    entity: CharacterView,
    x: number,
    y: number,
    height: number,
    direction: Direction,
    time: number,
    now: number,
    zoom: number,
  ): boolean {
    const moment = rideMoment(entity.vehicle, now);
    const frame = moment && this.frameOf(moment, direction, !!entity.walking, time);
    const image = frame && this.images.get(frame.path);
    if (!moment || !image) return false;
    const { kind, mounting, exit, seated } = moment;
    // Shakes the vehicle by at most one zoomed pixel up and down, about every 440 ms.
    const wobble = entity.walking && !mounting ? Math.sin(time / 70) * zoom : 0;
    const size = zoom * SIZE * (kind === 'mini' ? (this.art.mini.scale ?? 1) : 1);
    const layout = vehicleFrameLayout(frame, x, y, size, wobble);
    const chassis: Chassis = { ctx, frame, image, direction, zoom, avatar, now, ...layout };

    ctx.save();
    ctx.imageSmoothingEnabled = false;
    const alpha = ctx.globalAlpha;
    // Fully seated riders need no second figure. At shares between 0 and 1, as the mini has them,
    // both are drawn and fade into each other.
    const step = seated < 1 ? STEPS[kind](moment, chassis, x, y, height) : undefined;
    if (step?.behind) drawOnFoot(chassis, entity, step, time);
    // Fades the empty vehicle over the last fifth of dismounting: at exit 0.9 half of its opacity
    // is left. A person behind it was drawn before this and doesn't fade along.
    ctx.globalAlpha = alpha * (1 - Math.max(0, (exit - 0.8) / 0.2));
    drawVehicleFrame(ctx, image, frame, layout.left, layout.top, layout.scale);
    if (seated > 0) {
      ctx.globalAlpha = alpha * seated;
      if (kind === 'car') this.cabin.draw(chassis, this.figures, entity);
      else if (entity.vehicle?.taxi) drawTaxiRide(chassis, this.figures, entity);
      else if (!drawPosedRider(chassis, entity)) drawScooterRider(chassis, this.figures, entity);
    }
    if (step && !step.behind) {
      ctx.globalAlpha = alpha * (1 - seated);
      // A rising of 1 means fully upright, so the plain figure will do. Below 1 the posed rider is
      // tried first, with the plain figure as the fallback.
      if (step.rising === 1 || !drawPosedRider(chassis, entity, step)) drawOnFoot(chassis, entity, step, time);
    }
    ctx.restore();
    return true;
  }
}

/** A person mounting or dismounting. */
interface Step extends Rising {
  walking: boolean;
  /** The visible area of a person on the far side of the vehicle. */
  behind?: readonly [x: number, y: number, width: number, height: number];
}

function drawOnFoot({ ctx, avatar, direction, now }: Chassis, entity: CharacterView, step: Step, time: number): void {
  const { x, y, height, walking, behind } = step;
  // Saved and restored here as well, so that the clipping ends with this figure and doesn't cut
  // the vehicle drawn next.
  ctx.save();
  if (behind) {
    ctx.beginPath();
    ctx.rect(...behind);
    ctx.clip();
  }
  avatar.paint(ctx, { ...entity, walking }, x, y, height, direction, time, now);
  ctx.restore();
}

type Stepping = (moment: RideMoment, chassis: Chassis, x: number, y: number, height: number) => Step;

const STEPS: Readonly<Record<Kind, Stepping>> = {
  mini({ mounting, progress, exit }, { frame, left, scale, zoom }, x, y, height) {
    // The way to the deck takes the first 0.6 of mounting and the step up the rest: at progress
    // 0.8 approach is 1 and up is 0.5. Getting off overlaps: the step down ends at exit 0.4, while
    // the walk away has begun at 0.25.
    const approach = mounting ? Math.min(1, progress / 0.6) : Math.max(0, 1 - (exit - 0.25) / 0.75);
    const up = mounting ? Math.max(0, (progress - 0.6) / 0.4) : Math.max(0, 1 - exit / 0.4);
    const { standing, footboard } = frame.rider ?? {};
    const deck = standing && footboard ? footboard : undefined;
    // The frame is drawn from the edge of its bounds, so that edge is taken off before the
    // footboard is scaled to the screen.
    const deckX = deck ? left + (deck[0] - frame.bounds[0]) * scale : x;
    const rise = deck ? Math.max(0, (frame.pivot[1] - deck[1]) * scale) : 14 * zoom;
    return {
      x: deckX - 34 * (1 - approach) * zoom,
      y: y - rise * up,
      height: deck ? height * (1 - 0.22 * up) : height,
      walking: true,
      rising: 1,
    };
  },

  /** People enter the car by the far door and disappear behind the roof. */
  car({ mounting, progress, exit }, { top, zoom }, x, y, height) {
    // Going in runs from 0.2 to 0.54 of mounting, coming out from 0.19 to 0.54 of dismounting.
    const inside = smooth(mounting ? unit((progress - 0.2) / 0.34) : unit((0.54 - exit) / 0.35));
    // How far the figure sinks until the room for its hat is level with the car's top. Height 90,
    // zoom 1, y 300 and top 230 give 90 + 12 - 70 = 32, so the head ends at 332 - 90 = 242, which
    // is 12 below the top.
    const bend = height + HAT * zoom - (y - top);
    /** Cuts off weapons at the sides, and legs below. */
    const reach = inside ? 0.16 * height : height;
    const behind = [x - reach, y - 2 * height, 2 * reach, 2 * height + (4 - 18 * inside) * zoom] as const;
    return { x, y: y + bend * inside, height, walking: false, rising: 1, behind };
  },

  /** People walk to the near side of the scooter and then mount it. */
  scooter({ mounting, progress, exit }, { direction, zoom }, x, y, height) {
    // People are fully at the side after 0.3 of mounting; when getting off they go back from exit
    // 0.57 to 0.92.
    const aside = mounting ? unit(progress / 0.3) : unit((0.92 - exit) / 0.35);
    const { forward, depth } = FACINGS[direction];
    const near = forward < 0 ? 1 : -1;
    // The shift in y takes the absolute value, so it goes down the screen in each direction.
    // Rising falls from 1 to 0 between 0.42 and 0.78 of mounting, where seatedShare takes over,
    // and grows again from exit 0.18 to 0.54.
    return {
      x: x + 17 * near * depth * smooth(aside) * zoom,
      y: y + 9 * Math.abs(forward) * smooth(aside) * zoom,
      height,
      walking: aside > 0 && aside < 1,
      rising: smooth(mounting ? unit((0.78 - progress) / 0.36) : unit((exit - 0.18) / 0.36)),
    };
  },
};

export const VEHICLES_ON_THE_ROAD: Painter = {
  order: 1,
  activities: [
    {
      key: 'vehicle',
      // The player's own vehicles are loaded as soon as there is one, before the first ride; those
      // of others once they are riding, getting on or off.
      wants({ id, vehicle }, { self, time }) {
        if (!vehicle) return false;
        const owns = id === self.id && (vehicle.owned || vehicle.miniOwned || vehicle.premiumAvailable);
        return owns || (!vehicle.taxi && rideMoment(vehicle, time));
      },
      load: async (stage) => (stage.vehiclePainter ??= await VehiclePainter.load()),
    },
  ],
  pose(stage, { entity, point, foot, height, direction, time, now }) {
    const { ctx, avatar, vehiclePainter, zoom } = stage;
    /** Taxi passengers have no vehicle of their own to draw. */
    if (entity.vehicle?.taxi) return false;
    return !!avatar && !!vehiclePainter?.paint(ctx, avatar, entity, point.x, foot, height, direction, time, now, zoom);
  },
};

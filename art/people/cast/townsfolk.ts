import { ART_PROVIDER, type SkinRecord } from '../../../client/renderer/art-formats.ts';
import type { Filed, Output } from '../../kit/output.ts';
import { blit, enlarge, raster, type Raster } from '../../kit/raster.ts';
import { dressed, type Dress } from '../worn/dress.ts';
import { FRAME, HEIGHT, figure } from '../figure.ts';
import { eight, everyWay, shooter } from './infected.ts';
import type { Look } from '../look.ts';
import { STAND, chat, walk, type Pose } from '../pose.ts';
import type { Direction } from '../skeleton.ts';
import { Reel, type Shot } from '../doings/reel.ts';

export interface Extras {
  age?: number;
  /** Further clips of the sheet by name: how many frames, and the pose at a phase from 0 to 1. */
  gesture?: Record<string, readonly [count: number, pose: (phase: number) => Pose]>;
}

const spoken = (name: string): 'south' | 'south-east' => (name === 'south-east' ? 'south-east' : 'south');

/** A friendly person on their own sheet. */
export function personSkin(out: Output, path: string, id: string, dress: Dress, extras: Extras = {}): SkinRecord {
  const look = dressed(dress);
  const reel = new Reel();
  const shoot = shooter(reel, look, 1);
  const gesture: Record<string, Shot[]> = {};
  for (const [name, [count, pose]] of Object.entries(extras.gesture ?? {})) {
    /** A long clip repeats each moment: forty frames hold ten drawings. */
    const drawn = Array.from({ length: Math.min(count, 10) }, (_, i) =>
      shoot(pose(i / Math.min(count, 10)), spoken(name)),
    );
    gesture[name] = Array.from({ length: count }, (_, i) => drawn[Math.floor((i / count) * drawn.length)]!);
  }
  const skin = {
    id,
    provider: ART_PROVIDER,
    source: shoot(STAND, 'south'),
    sourceReviewed: true,
    motionReviewed: true,
    ...(extras.age ? { age: extras.age } : {}),
    height: HEIGHT,
    idle: everyWay((way) => shoot(STAND, way)),
    walk: everyWay((way) => eight((i) => shoot(walk(i / 8), way))),
    ...(extras.gesture ? { gesture } : {}),
  };
  reel.file(out, path);
  return skin;
}

/** A person alone at double size, feet at (96, 184) of 192 × 192: what panels show. */
export function portrait(look: Look, pose: Pose = STAND, direction: Direction = 'south'): Raster {
  const card = raster(96, 96);
  const picture = figure(look, pose, direction, CARD).develop();
  blit(card, picture, 48 - Math.round(FRAME.footX * CARD), 92 - Math.round(FRAME.footY * CARD));
  return enlarge(card, 2);
}

/** The height at which a person fills their card. */
const CARD = 0.93;

/** One file per frame, as conversations ask for them; a long clip shows ten moments. */
export function talking(
  out: Output,
  folder: string,
  look: Look,
  count: number,
  pose: (phase: number) => Pose = chat,
): Filed[] {
  const moments = Math.min(count, 10);
  const drawn = Array.from({ length: moments }, (_, i) => portrait(look, pose(i / moments)));
  return Array.from({ length: count }, (_, i) =>
    out.picture(`${folder}/${i}.png`, drawn[Math.floor((i / count) * moments)]!),
  );
}

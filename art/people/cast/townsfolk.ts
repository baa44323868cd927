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
  /** Further animations by name: the number of frames, and the pose at a phase from 0 to 1. */
  gesture?: Record<string, readonly [count: number, pose: (phase: number) => Pose]>;
}

const spoken = (name: string): 'south' | 'south-east' => (name === 'south-east' ? 'south-east' : 'south');

/** Draws the sheet of a friendly person. */
export function personSkin(out: Output, path: string, id: string, dress: Dress, extras: Extras = {}): SkinRecord {
  const look = dressed(dress);
  const reel = new Reel();
  const shoot = shooter(reel, look, 1);
  const gesture: Record<string, Shot[]> = {};
  for (const [name, [count, pose]] of Object.entries(extras.gesture ?? {})) {
    /** Long animations consist of ten drawings, each repeated. */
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

/** A person by themselves at double size, with the feet at (96, 184) of 192 × 192, as shown in panels. */
export function portrait(look: Look, pose: Pose = STAND, direction: Direction = 'south'): Raster {
  const card = raster(96, 96);
  const picture = figure(look, pose, direction, CARD).develop();
  blit(card, picture, 48 - Math.round(FRAME.footX * CARD), 92 - Math.round(FRAME.footY * CARD));
  return enlarge(card, 2);
}

/** The size at which a person fills such a picture. */
const CARD = 0.93;

/** Draws one file per frame, as conversations need them. Long animations consist of ten drawings. */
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

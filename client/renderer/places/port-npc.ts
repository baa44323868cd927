import type { ActorAction, GuardRow } from '../../../shared/types/actors.ts';
import type { Point, WorldObject } from '../../../shared/types/world.ts';
import { ART_PROVIDER } from '../art-formats.ts';
import type { FrameRecord } from '../art-formats.ts';
import { CHARACTER_HEIGHT } from '../character-size.ts';
import { screenDirection } from '../directions.ts';
import { readSceneResource } from '../scene-catalog.ts';
import { serverTime } from '../server-time.ts';
import { loadSprite } from '../sprite-loader.ts';
import type { Picture, Stage } from '../surface.ts';

type PortFrame = FrameRecord & Required<Pick<FrameRecord, 'width' | 'height' | 'footX' | 'footY' | 'bodyHeight'>>;

export interface PortNpc {
  source: PortFrame;
  talk: PortFrame[];
  idle?: Record<string, PortFrame | PortFrame[]>;
  attack: Record<string, PortFrame[]>;
  /** The frame in which the attack hits, by direction. */
  impact?: Record<string, number>;
}

export interface PortNpcPack {
  catalog: { reviewed?: boolean; provider?: string; npcs: Record<string, PortNpc> };
  images: Map<string, Picture>;
}

declare module '../surface.ts' {
  interface ArtSlots {
    portNpcNative?: PortNpcPack;
  }
}

const ATTACK_FRAMES = 8;
const USUAL_IMPACT = 4;
const TALK_MS = 180;

export async function loadPortNpcNative(stage: Stage): Promise<void> {
  const path = '/assets/port-npc-native-v1/catalog.json';
  const catalog = await readSceneResource<PortNpcPack['catalog']>(path, 'โหลดท่า NPC ท่าเรือไม่สำเร็จ');
  if (!catalog.reviewed || catalog.provider !== ART_PROVIDER) throw new Error('ท่า NPC ท่าเรือยังไม่ผ่านตรวจ');
  const frames = new Map<string, PortFrame>();
  for (const { source, talk, idle = {}, attack } of Object.values(catalog.npcs))
    for (const frame of [source, ...talk, ...Object.values(idle).flat(), ...Object.values(attack).flat()])
      frames.set(frame.path, frame);
  const images = new Map<string, Picture>();
  await Promise.all([...frames].map(async ([path, frame]) => void images.set(path, await loadSprite(frame))));
  stage.portNpcNative = { catalog, images };
}

/** The frame of a guard: attacking if the server says so, otherwise talking. */
export function portNpcFrame(npc: PortNpc, guard: GuardRow | undefined, time: number, reduced = false): PortFrame {
  const { action } = guard ?? {};
  if (action?.type === 'attack' && time >= action.at && time < (action.until ?? -Infinity)) {
    const direction = screenDirection(action.facing ?? guard!.facing);
    const index = strikeFrame(action, time, npc.impact?.[direction] ?? USUAL_IMPACT);
    const frame = npc.attack[direction]?.[index];
    if (frame) return frame;
  }
  return reduced ? npc.source : (npc.talk[Math.floor(time / TALK_MS) % npc.talk.length] ?? npc.source);
}

/** The frame of an attack, timed so that the hit is shown at `strikeAt`. */
function strikeFrame({ at, strikeAt = at, until = strikeAt }: ActorAction, time: number, impact: number): number {
  if (time < strikeAt) return Math.min(impact - 1, Math.floor(((time - at) / Math.max(1, strikeAt - at)) * impact));
  const after = (time - strikeAt) / Math.max(1, until - strikeAt);
  return Math.min(ATTACK_FRAMES - 1, impact + Math.floor(after * (ATTACK_FRAMES - impact)));
}

export function drawPortNpcNative(
  stage: Stage,
  object: WorldObject,
): { p: Point; width: number; height: number } | undefined {
  const { ctx, zoom, state, reduced, portNpcNative: pack } = stage;
  const npc = pack && Object.hasOwn(pack.catalog.npcs, object.id) ? pack.catalog.npcs[object.id] : undefined;
  if (!pack || !npc) return undefined;
  const time = serverTime(stage, performance.now());
  const guard = state?.guards?.find(({ id }) => id === object.id);
  const frame = portNpcFrame(npc, guard, time, reduced);
  const scale = (CHARACTER_HEIGHT / frame.bodyHeight) * zoom;
  const p = stage.project(object.x, object.y);
  const image = pack.images.get(frame.path);
  const [width, height] = [frame.width * scale, frame.height * scale];
  if (image) ctx.drawImage(image, p.x - frame.footX * scale, p.y - frame.footY * scale, width, height);
  return { p, width, height: CHARACTER_HEIGHT * zoom };
}

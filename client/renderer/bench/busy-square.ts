import { ZOMBIES } from '../../../shared/enemies/zombies.ts';
import type { Actor, EnemyActor, PlayerActor } from '../../../shared/types/actors.ts';
import type { SelfState } from '../../../shared/types/self.ts';
import type { StateSnapshot } from '../../../shared/types/snapshot.ts';
import { blocked } from '../../../shared/world/world.ts';
import { Renderer } from '../renderer.ts';

/** Script time of a frame in proportion to its own pictures drawn bare, and of the slow frames to the usual one. */
export interface FrameCost {
  frame: number;
  tail: number;
}

const FRAMES = 400;
const PLAYERS = 40;
const ENEMIES = 40;
const SQUARE = { x: 20, y: 18, reach: 9 };
const NOON = 10 * 60_000;
const SHIRTS = ['#b8433c', '#3c6fb8', '#3cb87a', '#e3d8ba', '#b8973c'];

/** Forty players and forty zombies who walk about among the people of the town. */
export async function measureBusySquare(): Promise<FrameCost> {
  const canvas = document.createElement('canvas');
  canvas.style.cssText = 'display:block;width:1920px;height:1080px';
  document.body.append(canvas);
  const renderer = new Renderer(canvas, document.createElement('canvas'));
  await renderer.load();
  renderer.stopFrames?.();
  const crowd = new Crowd();
  let now = 0;
  const walk = (): void => renderer.setState(crowd.at((now += 100)));
  walk();
  while (!renderer.sceneReady) await nextFrame();
  const draw = (): void => {
    renderer.nextFrame = undefined;
    renderer.animate();
  };

  const frames: number[] = [];
  const bare: number[] = [];
  for (let i = -100; i < FRAMES; i++) {
    if (i % 6 === 0) walk();
    await nextFrame();
    const time = timeOf(draw);
    if (i < 0) continue;
    frames.push(time);
    const pictures = picturesOf(renderer.ctx, draw);
    await nextFrame();
    bare.push(timeOf(() => pictures.forEach((picture) => renderer.ctx.drawImage(...picture))));
  }
  return { frame: share(frames, 0.5) / share(bare, 0.5), tail: share(frames, 0.95) / share(frames, 0.5) };
}

const nextFrame = (): Promise<number> => new Promise((resolve) => requestAnimationFrame(resolve));

function timeOf(work: () => void): number {
  const began = performance.now();
  work();
  return performance.now() - began;
}

const share = (times: readonly number[], part: number): number =>
  times.toSorted((a, b) => a - b)[Math.floor(times.length * part)]!;

type DrawImage = Parameters<CanvasRenderingContext2D['drawImage']>;

function picturesOf(ctx: CanvasRenderingContext2D, draw: () => void): DrawImage[] {
  const pictures: DrawImage[] = [];
  const drawImage = ctx.drawImage.bind(ctx) as (...picture: DrawImage) => void;
  ctx.drawImage = (...picture: unknown[]) => {
    pictures.push(picture as DrawImage);
    drawImage(...(picture as DrawImage));
  };
  try {
    draw();
  } finally {
    Reflect.deleteProperty(ctx, 'drawImage');
  }
  return pictures;
}

class Crowd {
  private seed = 5;
  private readonly players = Array.from({ length: PLAYERS }, (_, i): PlayerActor => {
    const appearance = { gender: i % 2 ? 'female' : 'male', shirt: SHIRTS[i % SHIRTS.length] } as const;
    return { ...this.somewhere(), id: `p${i}`, name: `Survivor ${i}`, level: i, hp: 80, maxHp: 100, appearance };
  });
  private readonly enemies = Array.from({ length: ENEMIES }, (_, i): EnemyActor => {
    const [kind, { skinId }] = Object.entries(ZOMBIES)[i % 14]!;
    return { ...this.somewhere(), id: `z${i}`, kind, skinId, level: 3, hp: 60, maxHp: 100 };
  });

  at(elapsed: number): StateSnapshot {
    const self = { id: 'me', name: 'Me', mapId: 'shelter', channel: 1, x: SQUARE.x, y: SQUARE.y, movement: {} };
    const list = <Who extends Actor>(people: Who[]): Who[] => people.map((who) => ({ ...who, ...this.step(who) }));
    return {
      time: NOON + elapsed,
      self: self as unknown as SelfState,
      players: list(this.players),
      enemies: list(this.enemies),
      citizens: [],
      pets: [],
      drops: [],
    };
  }

  private random(): number {
    this.seed = (this.seed * 48271) % 2147483647;
    return this.seed / 2147483647;
  }

  private somewhere(): { x: number; y: number; facing: number; speed: number } {
    for (;;) {
      const x = SQUARE.x + (this.random() * 2 - 1) * SQUARE.reach;
      const y = SQUARE.y + (this.random() * 2 - 1) * SQUARE.reach;
      if (!blocked(x, y)) return { x, y, facing: this.random() * Math.PI * 2, speed: 2 };
    }
  }

  private step(who: Actor): Partial<Actor> {
    const facing = who.facing! + this.random() - 0.5;
    const x = who.x + Math.cos(facing) * 0.2;
    const y = who.y + Math.sin(facing) * 0.2;
    const strays = Math.hypot(x - SQUARE.x, y - SQUARE.y) > SQUARE.reach;
    who.walking = !strays && !blocked(x, y);
    who.facing = who.walking ? facing : facing + 2;
    if (who.walking) Object.assign(who, { x, y });
    return who;
  }
}

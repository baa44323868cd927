import type { PetActor } from '../../../shared/types/actors.ts';
import type { Looks } from '../../../shared/types/appearance.ts';
import { messageOf } from '../../core/api.ts';
import { preloadAura } from '../../characters/auras/auras.ts';
import { write } from '../../kit/drawing/write.ts';
import { preparePortrait } from '../../hud/player-card/portrait-preparation.ts';
import { type Preview, startPreviewFrames } from '../../renderer/pacing/preview-frames.ts';
import { characterLoaders, type PlayerPainter } from '../../renderer/painters.ts';
import type { CharacterView } from '../../renderer/surface.ts';
import { drawPetSprite, loadPetSprites, type PetArt } from '../../scenes/rooms/pet-scene.ts';
import { drawAura, prefersStillness } from './figure-preview.ts';

/** An animated portrait from the front, with aura and pets. */

export type Portrayed = Looks & { pets?: readonly Pick<PetActor, 'type'>[] };

export const PORTRAIT_SIZE = { width: 480, height: 430 };
const FEET = { x: 240, y: 385 };
const HEIGHT = 330;
const AURA = 2.7;
const PET_ZOOM = 2.2;
/** Horizontal places of the pets: left, then right. */
const PETS_AT = [75, 405];

/**
 * The painter for portraits without one of their own. It is loaded once; after a failure the next portrait tries again.
 */
let shared: Promise<PlayerPainter> | undefined;
function sharedPainter(): Promise<PlayerPainter | undefined> {
  shared ??= characterLoaders.player?.({ lazy: true });
  shared?.catch(() => (shared = undefined));
  return Promise.resolve(shared);
}

const petArt: { petArt?: PetArt } = {};

/**
 * Draws on the stage's first canvas and reports problems in its first status line. The portrait ends when its canvas is
 * removed, by the returned function, or by the event "portrait-stop" on the stage or the dialog around it.
 */
export async function mountProfilePortrait(
  stage: HTMLElement,
  profile: Portrayed,
  avatar?: PlayerPainter,
): Promise<() => void> {
  const canvas = stage.querySelector('canvas')!;
  const status = stage.querySelector('[role="status"]')!;
  const ctx = canvas.getContext('2d')!;
  const reduced = prefersStillness();
  const pets = profile.pets ?? [];
  const over = new AbortController();
  let frames: Preview | undefined;
  let figure: CharacterView | undefined;
  const stop = (): void => {
    over.abort();
    frames?.stop();
  };
  for (const target of [stage, stage.closest('dialog')])
    target?.addEventListener('portrait-stop', stop, { signal: over.signal });

  const surface = { ctx, zoom: AURA, reduced };
  const view = profile as CharacterView;

  function draw(time: number): void {
    ctx.clearRect(0, 0, canvas.width, canvas.height);
    ctx.imageSmoothingEnabled = false;
    ctx.fillStyle = '#08130fcc';
    ctx.beginPath();
    ctx.ellipse(FEET.x, 387, 83, 16, 0, 0, 2 * Math.PI);
    ctx.fill();
    drawAura(surface, view, FEET, time);
    const clock = reduced ? 0 : time;
    if (figure) painter!.paint(ctx, figure, FEET.x, FEET.y, HEIGHT, 'south', clock, clock);
    pets.forEach(({ type }, i) =>
      drawPetSprite(
        { ctx, zoom: PET_ZOOM, reduced, ...petArt },
        { type },
        { x: PETS_AT[i % PETS_AT.length]!, y: FEET.y },
        'south',
        clock,
      ),
    );
  }

  let painter = avatar;
  try {
    painter ??= await sharedPainter();
    if (over.signal.aborted) return stop;
    figure = painter && (await preparePortrait(painter, view));
    if (!over.signal.aborted) write(status, '');
  } catch (error) {
    if (!over.signal.aborted) write(status, messageOf(error) || 'โหลดภาพตัวละครไม่สำเร็จ');
  }
  if (over.signal.aborted) return stop;
  frames = startPreviewFrames(canvas, draw, { animated: !reduced });
  void preloadAura(view).then(frames.invalidate);
  if (figure)
    void loadPetSprites(petArt, pets).then(
      () => over.signal.aborted || frames!.invalidate(),
      // A pet without pictures is left out.
      () => undefined,
    );
  return stop;
}

/*
 * Keeps one canvas with the character's portrait and moves it between the places that the journal
 * draws for it. Calling attach sets the place and then runs update, which starts a preparation
 * only if the looks differ from what is running or coming. Each stop raises a revision number, and
 * a preparation that ends under an older number is shut down at once. Suspending stops the
 * painting but allows another attach, while disposing is final.
 */
import { asWritten } from '../../../../shared/kit/as-written.ts';
import type { StateSnapshot } from '../../../../shared/types/snapshot.ts';
import { write, writeAttribute } from '../../../kit/drawing/write.ts';
import { markup } from '../../../kit/drawing/markup.ts';
import { type CharacterProfile, characterPortraitKey, characterProfile } from '../journal/character-tab.ts';

/** Paints a profile on the stage's canvas until it is told to stop. */
export type MountPortrait = (stage: HTMLElement, profile: CharacterProfile) => Promise<() => void>;

export interface CharacterPortrait {
  /** Moves the portrait into its current place in the journal. */
  attach(container: HTMLElement): Promise<void>;
  /**
   * Does nothing unless attached. The promise settles when the preparation ends, whether it
   * succeeded or not.
   */
  update(state?: StateSnapshot): Promise<void>;
  suspend(): void;
  dispose(): void;
}

interface Options {
  getState(): StateSnapshot | undefined;
  mountPortrait: MountPortrait;
}

const PREPARING = 'กำลังเตรียมภาพตัวละคร…';
const FAILED = 'โหลดภาพตัวละครไม่สำเร็จ';

const STAGE = markup`
  <canvas width="480" height="430" role="img" aria-label="ตัวละครพร้อมของสวมใส่"></canvas>
  <p role="status">${PREPARING}</p>`;

/**
 * The place marked as body wins over other portrait places in the same container.
 */
const placeIn = (container: HTMLElement): HTMLElement | null =>
  container.querySelector<HTMLElement>('[data-character-portrait="body"]') ??
  container.querySelector<HTMLElement>('[data-character-portrait]');

/**
 * A portrait whose canvas is kept when the journal is drawn again. It is prepared anew only when the character's looks
 * change; a preparation that is out of date by its end is discarded.
 */
export function mountCharacterPortrait({ getState, mountPortrait }: Options): CharacterPortrait {
  const stage = document.createElement('section');
  stage.className = 'portrait-stage';
  stage.innerHTML = STAGE.text;
  const canvas = stage.querySelector('canvas')!;
  const status = stage.querySelector('[role="status"]')!;
  let place: HTMLElement | null = null;
  let attached = false;
  let disposed = false;
  // Number of the current attempt. If one starts as 1 and the looks change, stop raises this to 2,
  // and the first attempt finds 1 out of date when it ends.
  let revision = 0;
  let running: { key: string; stop: () => void } | undefined;
  let coming: { key: string; done: Promise<void> } | undefined;

  // Ends what is running and disowns what is still coming, which can't be interrupted and cleans
  // up after itself in prepare.
  function stop(): void {
    revision += 1;
    stage.dispatchEvent(new Event('portrait-stop'));
    running?.stop();
    running = coming = undefined;
  }

  function suspend(): void {
    attached = false;
    stop();
    place?.removeAttribute('data-portrait-active');
  }

  async function prepare(profile: CharacterProfile, key: string, ticket: number): Promise<void> {
    // Lets update store the coming entry first. It also means that an attempt replaced within the
    // same turn never mounts anything.
    await undefined;
    if (ticket !== revision) return;
    try {
      const end = await mountPortrait(stage, profile);
      if (ticket === revision) running = { key, stop: end };
      else end();
    } catch (error) {
      if (ticket === revision) write(status, (error as Error).message || FAILED);
    } finally {
      // After a failure neither entry is left, so the next update tries again.
      if (ticket === revision) coming = undefined;
    }
  }

  function update(state = getState()): Promise<void> {
    if (disposed || !attached) return Promise.resolve();
    const profile = characterProfile(state);
    if (!profile) {
      suspend();
      return Promise.resolve();
    }
    writeAttribute(canvas, 'aria-label', `ตัวละคร ${asWritten(profile.name)} พร้อมของสวมใส่`);
    const key = characterPortraitKey(profile);
    // Repeated snapshots with the same looks share one preparation instead of restarting it.
    if (coming?.key === key) return coming.done;
    if (running?.key === key) return Promise.resolve();
    // Raises the revision before it is passed to prepare as the ticket, so the new attempt is the
    // valid one.
    stop();
    write(status, PREPARING);
    const done = prepare(profile, key, revision);
    coming = { key, done };
    return done;
  }

  return {
    update,
    suspend,
    async attach(container) {
      if (disposed) return;
      const next = placeIn(container);
      // A page without a portrait place suspends the painting; the canvas is kept for later.
      if (!next) return suspend();
      if (next !== place) place?.removeAttribute('data-portrait-active');
      place = next;
      attached = true;
      if (place.dataset.portraitActive !== 'true') place.dataset.portraitActive = 'true';
      if (stage.parentElement !== place) place.append(stage);
      await update();
    },
    dispose() {
      if (disposed) return;
      suspend();
      disposed = true;
      stage.remove();
      place = null;
    },
  };
}

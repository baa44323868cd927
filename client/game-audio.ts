/*
 * Ties one mixer to the page: sound is unlocked by a real user gesture, a title scene is set
 * before the first snapshot, and later snapshots drive the world, vehicle, crane and arena sounds.
 * The flags `arrived` and `connected` are shared by the snapshot, connection and visibility
 * handlers, which use `settle` to decide whether the mixer is paused. Click and panel sounds go
 * straight to the mixer and need no snapshot.
 */
import type { CommandResult } from '../shared/types/commands.ts';
import type { StateSnapshot } from '../shared/types/snapshot.ts';
import { type AudioControls, mountAudioControls } from './settings/controls.ts';
import { CraneAudio } from './audio/crane-audio.ts';
import { Fight77Audio } from './audio/fight77-audio.ts';
import { AudioMixer } from './audio/mixer.ts';
import type { PictureSettings } from './settings/picture-settings.ts';
import { VehicleAudio } from './audio/vehicle-audio.ts';
import { keepWeapon, warmUp } from './audio/warm-up.ts';
import { type SoundStage, WorldAudio, type WorldAudioOptions } from './audio/world-audio.ts';

/** Without `renderer` there are only clicks and the sound settings. */
export interface GameAudioOptions extends WorldAudioOptions {
  renderer?: SoundStage & PictureSettings;
  onReturnToCharacters?: () => Promise<void>;
}

declare module './core/widgets.ts' {
  interface Widgets {
    /** Sound and game settings. */
    audio: GameAudio;
  }
}

export interface GameAudio {
  mixer: AudioMixer;
  world: WorldAudio;
  controls: AudioControls;
  update(state: StateSnapshot): void;
  result(type: string, data: Record<string, unknown>, result: CommandResult | undefined, quiet?: boolean): void;
  connection(ok: boolean): void;
  /** Called when a panel opens; "world" means that it closes. */
  panel(name: string): void;
  dispose(): void;
}

/** Events after which browsers allow sound; for touches that is the click. */
const GESTURES = ['pointerdown', 'keydown', 'click'] as const;

/** Starts sound for the whole life of the page. */
export function mountGameAudio(options: GameAudioOptions = {}): GameAudio {
  const mixer = new AudioMixer();
  const world = new WorldAudio(mixer, options);
  const controls = mountAudioControls(mixer, options);
  const vehicle = new VehicleAudio(mixer);
  const arena = new Fight77Audio(mixer);
  const crane = new CraneAudio(mixer);
  let connected: boolean | undefined;
  let arrived = false;
  let lastPanel = 'world';
  let warmed = false;
  let player: StateSnapshot['self'] | undefined;

  const titleScene = (): void => mixer.scene('title', 'city');
  // A lost connection pauses sound only once a snapshot has arrived, so the title scene keeps
  // playing while the game is still connecting. `connected` is undefined until the first report,
  // which doesn't count as lost.
  const settle = (): void => void mixer.pause(document.hidden || (arrived && connected === false));
  const hush = (): void => {
    for (const player of [world, vehicle, crane]) player.reset();
  };

  async function gesture(event: Event): Promise<void> {
    if (!event.isTrusted || document.hidden) return;
    if (event instanceof KeyboardEvent && (event.repeat || event.ctrlKey || event.metaKey || event.altKey)) return;
    // A failed unlock leaves `warmed` false, so the next gesture tries again. The flag is set
    // before the next await, so two quick gestures can't both start the warm-up.
    if (!(await mixer.unlock()) || warmed) return;
    warmed = true;
    // If the first action is an attack, its sound is needed first.
    if (player) keepWeapon(mixer, player);
    await warmUp(mixer);
  }

  function click({ target }: Event): void {
    const button = (target as Element).closest?.('button');
    if (button && !button.disabled && !button.closest('.audio-dialog, .audio-launcher'))
      void mixer.play('click', { gain: 0.32, cooldown: 80 });
  }

  function visibility(): void {
    hush();
    if (!arrived) titleScene();
    settle();
  }

  function dispose(): void {
    vehicle.reset();
    crane.reset();
    mixer.dispose();
    controls.dispose();
    for (const type of GESTURES) document.removeEventListener(type, gesture);
    document.removeEventListener('click', click, true);
    document.removeEventListener('visibilitychange', visibility);
  }

  titleScene();
  for (const type of GESTURES) document.addEventListener(type, gesture, { passive: true });
  // In the capture phase, as the button's own listener may disable it.
  document.addEventListener('click', click, true);
  document.addEventListener('visibilitychange', visibility);
  // A persisted page goes into the browser's back/forward cache and may return with this same
  // state, so it is only silenced and paused. `pageshow` then resumes it through `visibility`.
  window.addEventListener('pagehide', ({ persisted }) => {
    if (!persisted) return dispose();
    hush();
    void mixer.pause(true);
  });
  window.addEventListener('pageshow', ({ persisted }) => persisted && visibility());

  return {
    mixer,
    world,
    controls,
    update(state) {
      arrived = true;
      player = state.self;
      // Before the first connection report `connected` is undefined, which counts as audible.
      const audible = !document.hidden && connected !== false;
      crane.update(state, audible);
      arena.update(state);
      vehicle.update(state, audible);
      world.update(state, audible);
      keepWeapon(mixer, player);
      controls.render();
    },
    result: (type, data, result, quiet) => world.result(type, data, result, quiet),
    connection(ok) {
      if (connected === ok) return;
      connected = ok;
      if (!ok && arrived) hush();
      settle();
    },
    panel(name) {
      // `lastPanel` starts as "world", so a close reported before any panel was opened makes no
      // sound, and neither does the same name twice in a row.
      if (name === lastPanel) return;
      lastPanel = name;
      void mixer.play(name === 'world' ? 'close' : 'open', { gain: 0.55 });
    },
    dispose,
  };
}

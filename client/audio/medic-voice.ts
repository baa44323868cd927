/*
 * Gives typed conversations a short synthesised blip for a letter, played through the mixer's
 * effects bus. voiceOf reduces a cue to what medicVoice understands: a spoken line becomes
 * undefined and so silences the tone. A shared map tracks one tone per mixer, which lets a new
 * letter or a silence stop the previous one.
 */
import type { AudioMixer } from './mixer.ts';
import type { Game } from '../core/game.ts';

/** The short tone that accompanies all typed conversations. */

/** The part of the mixer that the tone needs. */
export interface VoiceMixer extends Pick<AudioMixer, 'ready' | 'ctx' | 'unlock'> {
  settings: Pick<AudioMixer['settings'], 'master' | 'sfx'>;
  buses: { sfx: GainNode } | undefined;
}

/**
 * Commands for a conversation's voice: "unlock" enables sound, a number plays a letter, a line is read aloud, and
 * nothing means silence.
 */
export type VoiceCue = 'unlock' | number | { line: number; text: string };
export type Voice = (cue?: VoiceCue) => unknown;

/** The voice of the conversations on this page. */
export const voiceOf =
  ({ widgets }: Pick<Game, 'widgets'>): Voice =>
  (cue) =>
    medicVoice(widgets.audio?.mixer, typeof cue === 'object' ? undefined : cue);

const GAP = 0.125;
const LENGTH = 0.065;
const PITCH = 205;
/**
 * Hertz added to the pitch: indexes 0 to 4 start at 205, 217, 198, 213 and 202, and 5 begins again
 * at 205.
 */
const MELODY = [0, 12, -7, 8, -3];

const sounding = new WeakMap<VoiceMixer, { tone: OscillatorNode; since: number }>();

export function medicVoice(mixer: VoiceMixer | undefined, index?: 'unlock' | number): Promise<boolean> | undefined {
  if (!mixer) return undefined;
  if (index === 'unlock') return mixer.unlock();
  if (index === undefined) hush(mixer);
  else blip(mixer, index);
  return undefined;
}

function hush(mixer: VoiceMixer): void {
  sounding.get(mixer)?.tone.stop();
  sounding.delete(mixer);
}

function blip(mixer: VoiceMixer, index: number): void {
  const { ready, settings, ctx, buses } = mixer;
  if (!ready || !settings.sfx || !settings.master || !ctx || !buses || document.hidden) return;
  const now = ctx.currentTime;
  const last = sounding.get(mixer);
  if (last && now - last.since < GAP) return;
  hush(mixer);

  const tone = ctx.createOscillator();
  tone.type = 'triangle';
  tone.frequency.setValueAtTime(PITCH + MELODY[index % MELODY.length]!, now);
  tone.frequency.exponentialRampToValueAtTime(185, now + 0.055);
  const filter = ctx.createBiquadFilter();
  filter.type = 'lowpass';
  filter.frequency.value = 1100;
  filter.Q.value = 0.6;
  const gain = ctx.createGain();
  gain.gain.setValueAtTime(0, now);
  gain.gain.linearRampToValueAtTime(0.055, now + 0.012);
  // An exponential ramp can't reach zero, so it ends near silence shortly before the tone stops.
  gain.gain.exponentialRampToValueAtTime(0.001, now + 0.058);

  tone.connect(filter).connect(gain).connect(buses.sfx);
  tone.onended = () => {
    for (const node of [tone, filter, gain]) node.disconnect();
    // A hushed tone may end after its successor is stored; without this check it would remove the
    // successor's entry and hush could no longer stop it.
    if (sounding.get(mixer)?.tone === tone) sounding.delete(mixer);
  };
  sounding.set(mixer, { tone, since: now });
  tone.start(now);
  tone.stop(now + LENGTH);
}

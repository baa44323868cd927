/*
 * Turns cues into speech or tones: a text opens a line, and the numbers that follow are passed on
 * as tones only while no voice is heard for it. Each mixer has at most one line, kept in readings
 * while speech is pending or running, or else in blipping. A new text, or a call without a cue,
 * stops the old line first. Settings and page visibility are followed during a reading, so muting
 * or hiding the page ends it.
 */
import { medicVoice, type VoiceCue } from './medic-voice.ts';
import type { AudioMixer } from './mixer.ts';

/**
 * The coach's lines are read by the device's Thai voice if there is one, otherwise accompanied by tones like all
 * others.
 */

export interface SpeechPlatform {
  speech?: SpeechSynthesis;
  Utterance?: typeof SpeechSynthesisUtterance;
  doc?: Pick<Document, 'hidden' | 'addEventListener' | 'removeEventListener'>;
}

interface Reading {
  started: boolean;
  end(): void;
}

const readings = new WeakMap<AudioMixer, Reading>();
/** Mixers that currently play tones instead of the voice. */
const blipping = new WeakSet<AudioMixer>();

export function trainingVoice(
  mixer: AudioMixer | undefined,
  cue?: VoiceCue,
  {
    speech = globalThis.speechSynthesis,
    Utterance = globalThis.SpeechSynthesisUtterance,
    doc = document,
  }: SpeechPlatform = {},
): Promise<boolean> | undefined {
  if (!mixer) return undefined;
  if (cue === 'unlock') {
    speech?.resume();
    return mixer.unlock();
  }
  if (typeof cue === 'number') {
    // Compared with false, since without a reading the value is undefined, and the number must
    // then stay silent.
    if (blipping.has(mixer) || readings.get(mixer)?.started === false) medicVoice(mixer, cue);
    return undefined;
  }
  stop(mixer);
  if (!cue?.text || !loudness(mixer, doc.hidden)) return undefined;
  // Browsers may list no voices until these have loaded; a line begun before that gets tones.
  const voice = speech && Utterance && thaiVoice(speech.getVoices());
  if (voice) read(mixer, Object.assign(new Utterance(cue.text), { voice }), speech, doc);
  else blipping.add(mixer);
  return undefined;
}

function stop(mixer: AudioMixer): void {
  medicVoice(mixer);
  blipping.delete(mixer);
  readings.get(mixer)?.end();
}

function read(
  mixer: AudioMixer,
  utterance: SpeechSynthesisUtterance,
  speech: SpeechSynthesis,
  doc: NonNullable<SpeechPlatform['doc']>,
): void {
  const follow = (): void => {
    const volume = loudness(mixer, doc.hidden);
    if (volume) utterance.volume = volume;
    else stop(mixer);
  };
  const forget = (): void => {
    readings.delete(mixer);
    mixer.listeners.delete(follow);
    doc.removeEventListener('visibilitychange', follow);
    utterance.onstart = utterance.onend = utterance.onerror = null;
  };
  const goOnInBlips = (): void => {
    forget();
    blipping.add(mixer);
  };
  const reading: Reading = {
    started: false,
    end() {
      // The handlers are removed before cancel, whose end or error event would otherwise start
      // tones for a line that was stopped.
      forget();
      speech.cancel();
    },
  };
  Object.assign(utterance, { lang: 'th-TH', rate: 1, pitch: 0.88, volume: loudness(mixer, doc.hidden) });
  utterance.onstart = () => {
    reading.started = true;
    medicVoice(mixer);
  };
  utterance.onend = utterance.onerror = goOnInBlips;
  readings.set(mixer, reading);
  mixer.listeners.add(follow);
  doc.addEventListener('visibilitychange', follow);
  try {
    speech.speak(utterance);
  } catch {
    goOnInBlips();
  }
}

/** The volume for speech; 0 while nothing should be heard. */
function loudness({ ready, settings }: AudioMixer, hidden: boolean): number {
  // An utterance takes volumes from 0 to 1, hence the cap; master 0.8 and sfx 0.5 give 0.4.
  return ready && !hidden ? Math.min(1, settings.master * settings.sfx) : 0;
}

function thaiVoice(voices: readonly SpeechSynthesisVoice[]): SpeechSynthesisVoice | undefined {
  const thai = voices.filter(({ lang }) => /^th[-_]/i.test(lang));
  // The default exception matches only an empty text, and the joined name and URI hold at least a
  // space, so it excludes nothing.
  const called = (words: RegExp, except = /$^/): SpeechSynthesisVoice | undefined =>
    thai.find(({ name, voiceURI }) => words.test(`${name} ${voiceURI}`) && !except.test(`${name} ${voiceURI}`));
  return called(/pattara/i) ?? called(/\bmale\b/i, /\bfemale\b/i) ?? thai[0];
}

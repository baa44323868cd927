/*
 * Builds the sound controls and ties them to the mixer, which holds the settings. Handlers change
 * the mixer and don't touch the page themselves; the new values appear when the dialog calls
 * `render`, after its comparison of signatures. The level names link it all: they are keys of the
 * settings, part of the slider ids and the value of `data-audio-level`.
 */
import { own } from '../../shared/kit/own.ts';
import { type Markup, markup } from '../kit/drawing/markup.ts';
import { type AudioSettings, DEFAULT_AUDIO, SCORES } from '../audio/catalog.ts';
import type { AudioMixer } from '../audio/mixer.ts';

/** A section of the settings dialog. */
export interface SettingsPart {
  signature(): unknown;
  render(): void;
}

/**
 * `muted` is left out because it has a button of its own instead of a slider.
 */
const LEVELS: Record<Exclude<keyof AudioSettings, 'muted'>, string> = {
  master: 'ระดับเสียงรวม',
  music: 'เพลงประกอบ',
  ambience: 'เสียงบรรยากาศ',
  sfx: 'เอฟเฟกต์',
};
type Level = keyof typeof LEVELS;

const slider = ([level, label]: [string, string]): Markup => markup`
  <label class="audio-level" for="audio-${level}"><span>${label}</span><output></output></label>
  <input type="range" id="audio-${level}" data-audio-level="${level}" min="0" max="100" step="1" />`;

export const soundControls = (preview: boolean): Markup => markup`
  <div class="audio-controls">
    <p data-audio-now></p>
    <p class="service-note" role="status" data-audio-status></p>
    <button type="button" class="button-quiet" data-audio-mute></button>
    ${Object.entries(LEVELS).map(slider)}
    <div class="audio-actions">
      <button type="button" class="button-quiet" data-audio-test>ลองเสียง</button>
      <button type="button" class="button-quiet" data-audio-reset>คืนค่าเริ่มต้น</button>
    </div>
    <p class="service-note">${preview ? 'ระดับเสียงสำหรับห้องฟังนี้ · หยุดเสียงเมื่อซ่อนแท็บ' : 'บันทึกระดับเสียงบนอุปกรณ์นี้ · หยุดเสียงเมื่อซ่อนแท็บ'}</p>
  </div>`;

/**
 * Names the music that is wanted, which need not be audible, for instance while muted. Null and a
 * name that isn't in `SCORES` get different texts.
 */
function nowPlaying({ wanted: { music } }: AudioMixer): string {
  if (music === null) return 'เพลง: ไม่มีเพลงประกอบในพื้นที่นี้';
  return `เพลง: ${own(SCORES, music)?.title ?? 'ไม่มีเพลงประกอบ'}`;
}

export function bindSoundSettings(dialog: HTMLElement, mixer: AudioMixer): SettingsPart {
  const part = (selector: string): HTMLElement => dialog.querySelector<HTMLElement>(selector)!;
  const mute = part('[data-audio-mute]');
  const sliders = [...dialog.querySelectorAll<HTMLInputElement>('[data-audio-level]')];

  // `input` fires while the slider is being dragged, so the level follows at once. The mixer takes
  // fractions: 35 on the slider becomes 0.35.
  for (const range of sliders)
    range.addEventListener('input', () =>
      mixer.setSettings({ [range.dataset.audioLevel as Level]: Number(range.value) / 100 }),
    );
  mute.addEventListener('click', () => {
    mixer.setSettings({ muted: !mixer.settings.muted });
    void mixer.unlock();
  });
  part('[data-audio-reset]').addEventListener('click', () => {
    mixer.setSettings(DEFAULT_AUDIO);
    void mixer.unlock();
  });
  part('[data-audio-test]').addEventListener('click', async () => {
    // The sample waits for the unlocking and is left out if that doesn't succeed.
    if (await mixer.unlock()) void mixer.play('coin', { cooldown: 0 });
  });

  return {
    signature: () => [mixer.settings, mixer.status, mixer.wanted.music],
    render() {
      const { settings, status } = mixer;
      part('[data-audio-now]').textContent = nowPlaying(mixer);
      part('[data-audio-status]').textContent = status;
      mute.textContent = settings.muted ? 'เปิดเสียงทั้งหมด' : 'ปิดเสียงทั้งหมด';
      mute.setAttribute('aria-pressed', String(settings.muted));
      for (const range of sliders) {
        // Rounding removes the error of binary fractions: 0.29 * 100 gives 28.999999999999996,
        // which has to show as 29%.
        const percent = Math.round(settings[range.dataset.audioLevel as Level] * 100);
        range.value = String(percent);
        range.setAttribute('aria-valuetext', `${percent}%`);
        // The label is found through its `for` attribute, so it has to match the slider's id and
        // contain the `output`.
        range.labels![0]!.querySelector('output')!.textContent = `${percent}%`;
      }
    },
  };
}

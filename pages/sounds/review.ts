/*
 * Lists the enabled music and ambiences and all effects in three tabs, and plays the one that is
 * clicked through a single mixer. The open tab and the chosen sound are the page's state, and the
 * list is redrawn from them whenever either changes. Playing sets up or stops the mixer's scene
 * first, then resumes the audio, and then marks the card. The chosen sound also decides whether
 * audio may resume when the page becomes visible again.
 */
import { twoDigits } from '../../shared/kit/numbers.ts';
import { own } from '../../shared/kit/own.ts';
import {
  AMBIENCES,
  ambienceEnabled,
  assetUrl,
  MAP_AUDIO,
  musicEnabled,
  SCORES,
  SFX,
  type SoundKind,
} from '../../client/audio/catalog.ts';
import { mountAudioControls } from '../../client/settings/controls.ts';
import { AudioMixer } from '../../client/audio/mixer.ts';
import { type Markup, markup } from '../../client/kit/drawing/markup.ts';
import { redraw } from '../../client/kit/drawing/redraw.ts';
import { mountLanguageUI } from '../../client/language/language-ui.ts';

/** A page for playing every sound of the game. Its volumes aren't stored. */

const LISTS: Readonly<Record<SoundKind, readonly string[]>> = {
  music: Object.keys(SCORES).filter(musicEnabled),
  ambience: Object.keys(AMBIENCES).filter(ambienceEnabled),
  sfx: Object.keys(SFX),
};

const HEARD: Readonly<Record<SoundKind, string>> = {
  music: 'เพลงและเสียงบรรยากาศของพื้นที่',
  ambience: 'ฟังเฉพาะเสียงบรรยากาศ',
  sfx: 'ฟังเฉพาะเอฟเฟกต์',
};
/** Volume of music after an ambience was played; louder than in the game. */
const MUSIC_AGAIN = 0.38;

/**
 * This storage finds nothing and drops what is written, so volumes start from the defaults and end
 * with the page.
 */
const mixer = new AudioMixer({ storage: { getItem: () => null, setItem: () => {} } });
const controls = mountAudioControls(mixer, { preview: true });
const part = (id: string): HTMLElement => document.getElementById(id)!;
const tracks = part('tracks');
const tabs = document.querySelectorAll<HTMLElement>('[data-tab]');
let tab: SoundKind = 'music';
/**
 * The sound marked as active. It stays set after a short effect has ended and is cleared by the
 * stop button.
 */
let chosen: { kind: SoundKind; id: string } | undefined;

/**
 * Effects map straight to their title, while music and ambiences hold it in a record.
 */
const titleOf = (kind: SoundKind, id: string): string =>
  kind === 'sfx' ? SFX[id]! : (kind === 'music' ? SCORES : AMBIENCES)[id]!.title;

function describe(kind: SoundKind, id: string): string {
  if (kind === 'sfx') return 'เอฟเฟกต์กิจกรรมในเกม';
  if (kind === 'ambience') return 'บรรยากาศต่อเนื่อง · 18 วินาที';
  return `${SCORES[id]!.bpm} BPM · ${SCORES[id]!.bars} ห้อง · วนต่อเนื่อง`;
}

const card = (id: string, i: number): Markup => markup`
  <article class="card track ${chosen?.kind === tab && chosen.id === id && 'active'}">
    <small class="eyebrow" translate="no">${twoDigits(i + 1)} / ${tab.toUpperCase()}</small>
    <h2>${titleOf(tab, id)}</h2>
    <p class="muted">${describe(tab, id)}</p>
    <footer>
      <button type="button" class="button-quiet" id="listen-${tab}-${id}" data-listen="${id}">▶ ฟัง</button>
      <a href="${assetUrl(tab, id)}" download translate="no">WAV ↓</a>
    </footer>
  </article>`;

function draw(): void {
  for (const button of tabs) {
    const kind = button.dataset.tab as SoundKind;
    button.querySelector('b')!.textContent = String(LISTS[kind].length);
    button.setAttribute('aria-pressed', String(kind === tab));
  }
  redraw(tracks, markup`${LISTS[tab].map(card)}`);
}

function say(title: string, detail = ''): void {
  part('now-playing').textContent = title;
  part('now-detail').textContent = detail;
}

/**
 * The pause is lifted before the audio is unlocked, and both are awaited so that playing starts
 * afterwards.
 */
async function resume(): Promise<void> {
  await mixer.pause(false);
  await mixer.unlock();
}

async function listen(kind: SoundKind, id: string): Promise<void> {
  if (kind === 'sfx') mixer.stopScene();
  else if (kind === 'music') {
    // Plays the music with the ambience listed first for the map of the same id, or with the
    // city's if there is none.
    mixer.scene(id, own(MAP_AUDIO, id)?.[0] ?? 'city');
    // Listening to an ambience sets the music volume to 0, which would leave this track silent. A
    // volume above 0 is kept.
    if (!mixer.settings.music) mixer.setSettings({ music: MUSIC_AGAIN });
  } else {
    mixer.scene('title', id);
    // Mutes the music of the title scene, so that the ambience is heard alone.
    mixer.setSettings({ music: 0 });
  }
  await resume();
  chosen = { kind, id };
  say(titleOf(kind, id), HEARD[kind]);
  draw();
  // Load it first, as late effects are skipped.
  if (kind === 'sfx' && (await mixer.buffer(kind, id))) void mixer.play(id, { cooldown: 0 });
}

// One listener on the container serves all cards, so those drawn later need none of their own.
// Clicks outside a listen button find no id.
tracks.addEventListener('click', ({ target }) => {
  const id = (target as Element).closest<HTMLElement>('[data-listen]')?.dataset.listen;
  if (id) void listen(tab, id);
});
for (const button of tabs)
  button.addEventListener('click', () => {
    tab = button.dataset.tab as SoundKind;
    draw();
  });
part('mix').addEventListener('click', () => {
  // Lifts the pause, as volume changes couldn't be heard while the mixer is silent.
  void mixer.pause(false);
  controls.open();
});
part('stop').addEventListener('click', () => {
  mixer.stopScene();
  mixer.clearVoices();
  void mixer.pause(true);
  // Cleared before drawing so that no card stays marked, and so that returning to the page doesn't
  // lift the pause.
  chosen = undefined;
  say('หยุดเสียงแล้ว');
  draw();
});
// Pauses in a hidden page. On return the sound resumes if something is still chosen.
document.addEventListener('visibilitychange', () => void mixer.pause(document.hidden || !chosen));
addEventListener('pagehide', () => mixer.dispose());

mountLanguageUI();
draw();

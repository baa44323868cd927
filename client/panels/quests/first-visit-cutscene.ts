/*
 * Plays the introduction for new players: lines typed letter by letter with voice blips, and a
 * button that leads from one to the next. Show must come first, as it opens the scene, and speak
 * then starts the first line. After the last line the button runs complete, and the scene closes
 * only if that succeeds. One timer, the current line and a cursor into its letters are shared by
 * all steps, so typing can stop and go on at the same place.
 */
import type { CommandResult } from '../../../shared/types/commands.ts';
import type { Widgets } from '../../core/widgets.ts';
import { translate } from '../../language/i18n.ts';
import { graphemes } from '../../renderer/overlays/graphemes.ts';
import { medicVoice, type VoiceMixer } from '../../audio/medic-voice.ts';

/** The introduction for new players. */

const LINES = [
  'เฮ้! คนที่เพิ่งเข้ามา ได้ยินลุงไหม?',
  'อย่าเพิ่งเดินออกนอกกำแพง มาหาลุงที่ลานข้างร้านช่างก่อน',
  'ลุงชื่อมั่น มาฝึกสิบหมัดกับลุงก่อน แล้วลุงจะมอบคมแฝกคู่ใจให้เธอ',
];

/**
 * The pause before the next letter, in milliseconds: 220 after a stop, 80 after a space, otherwise
 * 42.
 */
const pauseAfter = (letter: string): number => (/[.…!?]/.test(letter) ? 220 : /\s/.test(letter) ? 80 : 42);
const isSpoken = (letter: string): boolean => /[\p{L}\p{N}]/u.test(letter);

export interface CutsceneOptions {
  mixer?: VoiceMixer;
  complete(): Promise<CommandResult | undefined>;
}

export function mountFirstVisitCutscene({ mixer, complete }: CutsceneOptions): Widgets['cutscene'] {
  const scene = document.querySelector<HTMLElement>('#first-visit-cutscene')!;
  const text = scene.querySelector<HTMLElement>('[data-intro-text]')!;
  const whole = scene.querySelector<HTMLElement>('[data-intro-accessible]')!;
  const next = scene.querySelector<HTMLButtonElement>('[data-intro-next]')!;
  const page = scene.querySelector<HTMLElement>('[data-intro-page]')!;
  const reduced = (): boolean => matchMedia('(prefers-reduced-motion: reduce)').matches;

  let active = false;
  let line = 0;
  // The number of letters already shown, and so the index of the next one.
  let cursor = 0;
  let letters: string[] = [];
  let timer: ReturnType<typeof setTimeout> | undefined;

  // Lets scripts focus the scene while its button is disabled, without making it a tab stop.
  scene.tabIndex = -1;

  // Must run before another line or a restart, or two timers would type at once.
  function still(): void {
    clearTimeout(timer);
    medicVoice(mixer);
  }

  function label(enabled: boolean, words: string): void {
    // A disabled button loses the focus, and keys would then reach the game.
    if (!enabled && document.activeElement === next) scene.focus({ preventScroll: true });
    next.disabled = !enabled;
    next.textContent = words;
    // Hands the focus back only if the scene was holding it, so it is not taken from elsewhere.
    if (enabled && document.activeElement === scene) next.focus({ preventScroll: true });
  }

  const spoken = (): void => label(true, line === LINES.length - 1 ? 'เดินไปหาลุงมั่น · ภารกิจคมแฝก →' : 'พูดต่อ ▾');

  function say(index: number): void {
    still();
    line = index;
    cursor = 0;
    // Translate the whole line before typing it, as parts of it can't be translated.
    letters = graphemes(translate(LINES[line]!));
    text.textContent = '';
    // The accessible copy gets the whole line at once instead of growing by letters.
    whole.textContent = LINES[line]!;
    label(false, 'กำลังพูด…');
    page.textContent = `${line + 1} / ${LINES.length}`;
    if (reduced()) {
      cursor = letters.length;
      text.textContent = letters.join('');
      spoken();
    } else timer = setTimeout(type, 180);
  }

  function type(): void {
    // Stops without a new timer; the visibility listener starts one when the page is seen again.
    if (!active || document.hidden) return;
    const letter = letters[cursor++]!;
    text.textContent = letters.slice(0, cursor).join('');
    // The cursor has already moved on, so letters 1, 4, 7 and so on sound, unless they are spaces
    // or signs.
    if (cursor % 3 === 1 && isSpoken(letter)) medicVoice(mixer, cursor);
    if (cursor < letters.length) timer = setTimeout(type, pauseAfter(letter));
    else {
      medicVoice(mixer);
      spoken();
    }
  }

  async function finish(): Promise<void> {
    still();
    label(false, 'กำลังพาไปหาลุงมั่น…');
    // A rejected promise counts as a failure, so the button comes back and the player can try
    // again.
    const result = await complete().catch(() => undefined);
    // The scene may have been disposed while waiting.
    if (!active) return;
    if (!result?.ok) return label(true, 'ลองเดินไปหาลุงมั่นอีกครั้ง →');
    active = false;
    scene.classList.add('exiting');
    setTimeout(
      () => {
        scene.classList.remove('exiting');
        // If show ran again during the fade, the scene is active and must stay visible.
        if (!active) scene.classList.add('hidden');
      },
      reduced() ? 0 : 450,
    );
  }

  next.addEventListener('click', () => {
    if (!active || next.disabled) return;
    if (line < LINES.length - 1) say(line + 1);
    else void finish();
  });
  // Keeps Tab inside the scene, whose only control is the button.
  scene.addEventListener('keydown', (event) => {
    if (event.key !== 'Tab') return;
    event.preventDefault();
    (next.disabled ? scene : next).focus();
  });
  document.addEventListener('visibilitychange', () => {
    if (!active) return;
    still();
    // Before speak there are no letters, and after a full line none are left, so neither case
    // starts typing.
    if (!document.hidden && cursor < letters.length) timer = setTimeout(type, 120);
  });

  return {
    get active() {
      return active;
    },
    show() {
      if (active) return;
      active = true;
      scene.classList.remove('hidden', 'exiting');
      // Another character may have heard him before.
      letters = [];
      text.textContent = '';
      page.textContent = `1 / ${LINES.length}`;
      label(false, 'กำลังพูด…');
    },
    speak() {
      if (!active) return;
      void medicVoice(mixer, 'unlock');
      // With reduced motion the line is complete at once, and its button gets the focus.
      scene.focus({ preventScroll: true });
      say(0);
    },
    dispose() {
      still();
      active = false;
      scene.classList.add('hidden');
    },
  };
}

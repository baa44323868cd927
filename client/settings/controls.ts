/*
 * Puts a settings button on the page and builds the dialog behind it when it is first opened. With
 * a renderer this is the game dialog with language, picture, shortcut and sound sections; without
 * one it holds sound controls alone. The mixer's listener calls `render`, and an open window then
 * compares the signatures of its parts and redraws them if something differs. The footer buttons
 * wait until the picture settings are saved before they close the dialog.
 */
import { messageOf } from '../core/api.ts';
import { bindShortcutFields, shortcutFields } from './shortcut-settings.ts';
import { closeBesides, makeDialog } from '../kit/dialog.ts';
import { linkStyles } from '../kit/loading/link-styles.ts';
import { type Markup, markup } from '../kit/drawing/markup.ts';
import type { AudioMixer } from '../audio/mixer.ts';
import { bindPictureSettings, type PicturePart, type PictureSettings, pictureSection } from './picture-settings.ts';
import { bindSoundSettings, type SettingsPart, soundControls } from './sound-settings.ts';

/** The settings dialog: of the whole game, or on other pages of sound only. */

export interface AudioControlsOptions {
  /** For the page that plays single sounds; nothing is stored there. */
  preview?: boolean;
  /**
   * Its presence decides the kind of dialog, the icon and the button's name. With it, `preview`
   * has no effect, because the game dialog builds its sound controls with `false`.
   */
  renderer?: PictureSettings;
  onReturnToCharacters?: () => Promise<void>;
}

export interface AudioControls {
  open(): void;
  render(force?: boolean): void;
  dispose(): void;
}

/**
 * Put back into the status line at each opening, so that the outcome of an earlier click doesn't
 * linger.
 */
const AT_FIRST = 'ปรับภาพทันที · บันทึกอัตโนมัติ · ยืนยันเพื่อปิดหน้าต่าง';

const head = (title: string): Markup => markup`
  <form method="dialog" class="settings-head">
    <div><small class="eyebrow" translate="no">VESPERUN / SETTINGS</small><h2 id="audio-title">${title}</h2></div>
    <button class="icon-button" aria-label="ปิดตั้งค่า">×</button>
  </form>`;

const soundDialog = (preview: boolean): Markup => markup`${head('เสียงของเมือง')}${soundControls(preview)}`;

const gameDialog = (picture: PictureSettings, returns: boolean): Markup => markup`
  ${head('ตั้งค่าเกม')}
  <section class="language-settings" aria-label="Language / ภาษา">
    <div><h3 translate="no">ภาษา / Language</h3><p class="service-note" translate="no">ไทย · English</p></div>
    <div data-game-language-settings></div>
  </section>
  ${pictureSection(picture)}
  ${shortcutFields()}
  <details><summary>ตั้งค่าเสียง</summary>${soundControls(false)}</details>
  <footer class="settings-foot">
    <button type="button" class="button" data-settings-confirm>ยืนยันการตั้งค่า</button>
    ${returns && markup`<button type="button" class="button-quiet" data-return-characters>กลับไปหน้าเลือกตัวละคร</button>`}
    <p class="service-note" role="status" data-settings-confirm-status>${AT_FIRST}</p>
  </footer>`;

const icon = (path: string, waves = ''): string => `
  <svg viewBox="0 0 24 24" width="20" height="20" aria-hidden="true" fill="none" stroke="currentColor" stroke-width="2"
    stroke-linecap="round" stroke-linejoin="round"><path d="${path}"/>${waves}</svg>`;
const GEAR = icon(
  'M12 8.5a3.5 3.5 0 1 0 0 7 3.5 3.5 0 0 0 0-7zM12 2v3m0 14v3M2 12h3m14 0h3M5 5l2 2m10 10 2 2M19 5l-2 2M7 17l-2 2',
);
const SPEAKER = icon(
  'M4 9.5v5h3.5L12 18.5v-13L7.5 9.5z',
  '<path class="audio-waves" d="M15.5 9a4.2 4.2 0 0 1 0 6M18 6.5a7.8 7.8 0 0 1 0 11"/>',
);

export function mountAudioControls(mixer: AudioMixer, options: AudioControlsOptions = {}): AudioControls {
  linkStyles('/audio/audio.css', 'vspAudio');
  const launcher = document.createElement('button');
  launcher.type = 'button';
  launcher.className = 'audio-launcher icon-button';
  launcher.setAttribute('aria-haspopup', 'dialog');
  launcher.innerHTML = options.renderer ? GEAR : SPEAKER;
  placeLauncher(launcher);
  let label = '';
  /** Built when it is first opened: it is one of the largest windows, and seldom needed. */
  let settings: SettingsWindow | undefined;

  function name(): void {
    const { muted } = mixer.settings;
    const now = options.renderer ? 'ตั้งค่าเกม' : muted ? 'ตั้งค่าเสียง · ปิดเสียงอยู่' : 'ตั้งค่าเสียง · เปิดเสียง';
    // `label` starts empty, so the first call does write. Muting changes the name on pages without
    // a renderer, which is why the class can be set behind this check.
    if (now === label) return;
    label = now;
    launcher.setAttribute('aria-label', now);
    launcher.classList.toggle('audio-muted', !options.renderer && muted);
  }

  function render(force = false): void {
    name();
    settings?.render(force);
  }

  function open(): void {
    settings ??= settingsWindow(mixer, options, launcher);
    settings.open();
    // Browsers hold sound back until the user acts, and the click that opens the settings is such
    // a moment.
    void mixer.unlock();
  }

  // Passes no argument, so nothing handed to a listener can be taken for `force`. It stays one
  // function object, which `dispose` needs to remove it again.
  const follow = (): void => render();
  mixer.listeners.add(follow);
  launcher.addEventListener('click', open);
  name();

  return {
    open,
    render,
    dispose() {
      mixer.listeners.delete(follow);
      launcher.remove();
      settings?.dialog.remove();
    },
  };
}

interface SettingsWindow {
  dialog: HTMLDialogElement;
  open(): void;
  /** Shows what is set now, if the window is open; with `force` in any case. */
  render(force: boolean): void;
}

function settingsWindow(
  mixer: AudioMixer,
  { preview = false, renderer, onReturnToCharacters }: AudioControlsOptions,
  launcher: HTMLElement,
): SettingsWindow {
  const content = renderer ? gameDialog(renderer, !!onReturnToCharacters) : soundDialog(preview);
  const dialog = makeDialog('audio-dialog', '#audio-title', content);
  // The callback runs after a setting changes, not during binding, so it may lead to `parts` and
  // `signature`, which don't exist yet at this point.
  const picture = renderer && bindPictureSettings(dialog, renderer, () => render(false));
  const parts: SettingsPart[] = [
    bindSoundSettings(dialog, mixer),
    ...(picture ? [picture, bindShortcutFields(dialog)] : []),
  ];
  const footer = picture && bindFooter(dialog, picture, onReturnToCharacters);
  let opener: HTMLElement | null = null;
  let signature = '';

  // Skips a closed window, since `open` draws it anew. In an open one, an event that leaves the
  // signatures equal writes nothing to the page.
  function render(force: boolean): void {
    if (!force && !dialog.open) return;
    const now = JSON.stringify(parts.map((part) => part.signature()));
    if (!force && now === signature) return;
    signature = now;
    for (const part of parts) part.render();
  }

  // Keys pressed in the dialog don't bubble on to listeners of the page, so changing a slider with
  // the arrow keys can't also act there.
  dialog.addEventListener('keydown', (event) => event.stopPropagation());
  closeBesides(dialog);
  dialog.addEventListener('close', () => (opener?.isConnected ? opener : launcher).focus({ preventScroll: true }));

  return {
    dialog,
    render,
    open() {
      // A repeated call while the dialog is open would find an element inside it here and lose the
      // real opener.
      if (!dialog.open) opener = document.activeElement as HTMLElement | null;
      footer?.begin();
      // Forced, because on a first opening the dialog is still closed and `render` would return at
      // once.
      render(true);
      if (!dialog.open) dialog.showModal();
    },
  };
}

/** The dialog's buttons. Leaving the game waits until the picture settings are saved. */
function bindFooter(
  dialog: HTMLDialogElement,
  picture: PicturePart,
  onReturnToCharacters?: () => Promise<void>,
): { begin(): void } {
  const status = dialog.querySelector('[data-settings-confirm-status]')!;
  const buttons = [...dialog.querySelectorAll<HTMLButtonElement>('.settings-foot button')];
  const tell = (text: string): void => void (status.textContent = text);

  // The footer buttons stay disabled while the save and `done` run, so neither can be started
  // twice. An error text from `saved` skips `done` and leaves the dialog open. A selector without
  // a match is passed over, as the return button exists only when its callback was given.
  const leave = (selector: string, begun: string, done: () => Promise<void>, failed: string): void =>
    dialog.querySelector(selector)?.addEventListener('click', async () => {
      for (const button of buttons) button.disabled = true;
      tell(begun);
      try {
        const problem = await picture.saved();
        if (problem) tell(problem);
        else await done();
      } catch (error) {
        // `done` may have closed the dialog before it failed, as the return to the characters
        // does; the message would then go unseen.
        if (!dialog.open) dialog.showModal();
        tell(messageOf(error) || failed);
      } finally {
        for (const button of buttons) button.disabled = false;
      }
    });

  leave(
    '[data-settings-confirm]',
    'กำลังบันทึกการตั้งค่า…',
    async () => {
      tell('บันทึกการตั้งค่าแล้ว');
      dialog.close();
    },
    'บันทึกไม่สำเร็จ กรุณาลองอีกครั้ง',
  );
  leave(
    '[data-return-characters]',
    'กำลังกลับไปหน้าเลือกตัวละคร…',
    async () => {
      dialog.close();
      await onReturnToCharacters!();
    },
    'กลับไปหน้าเลือกตัวละครไม่สำเร็จ',
  );
  return { begin: () => tell(AT_FIRST) };
}

/**
 * Places the settings button: beside the help button in the game, among the controls of the front page, otherwise in a
 * corner.
 */
function placeLauncher(launcher: HTMLElement): void {
  const help = document.querySelector('#help-button');
  const slides = document.querySelector('.slide-controls');
  if (help) {
    // A wrapper that is already there is reused. A new one has to go before the help button first,
    // which marks the place, and can then take the button in.
    if (!help.closest('.audio-header-tools')) {
      const tools = document.createElement('div');
      tools.className = 'audio-header-tools';
      help.before(tools);
      tools.append(help);
    }
    help.before(launcher);
  } else if (slides) slides.prepend(launcher);
  else {
    launcher.classList.add('audio-floating');
    document.body.append(launcher);
  }
}

/*
 * Puts a settings button on the page and builds the dialog behind it. Picture settings go to the
 * renderer object, which applies and saves them; shortcuts go to their own module. Controls apply
 * at once, and `render` copies the stored state back into them. The confirm and return buttons
 * first wait in `saved` until pending writes are done, so the dialog closes through them only when
 * nothing failed.
 */
import { messageOf } from '../account/api.ts';
import { bindBossCountdownSetting } from '../hud/boss-countdown.ts';
import {
  readShortcuts,
  resetShortcuts,
  setShortcut,
  SHORTCUT_ACTIONS,
  SHORTCUT_KEYS,
  shortcutLabel,
  type ShortcutAction,
} from '../hud/game-shortcuts.ts';
import { closeBesides } from '../kit/dialog.ts';
import { type Markup, markup } from '../kit/markup.ts';
import {
  effectiveRenderQuality,
  isMobileRenderDevice,
  renderQualityChoices,
  type RenderSettings,
} from '../renderer/render-settings.ts';

/** The settings of the game: picture, keys and language. What is set lives with whom it concerns, not here. */

/** What the settings ask of the renderer. */
export interface PictureSettings {
  /**
   * `render` and the quality buttons read this afresh each time, so the renderer may replace the
   * object.
   */
  renderSettings: RenderSettings;
  /**
   * Shown to the player as it stands. A failure is recognised by its opening words, which must
   * equal `FAILED`.
   */
  settingsSaveState: string;
  /**
   * The latest write still under way. The renderer has to put a new promise here for each new
   * write, because `saved` compares promises to notice one.
   */
  settingsWrites: Promise<unknown>;
  combatPowerEnabled: boolean;
  powerScope: string;
  mobilePresentation?: boolean;
  setRenderSettings(changes: Partial<RenderSettings>): RenderSettings;
  /**
   * Answers whether the choice could be stored on the device; `setPowerScope` does the same. A
   * false leads to the text that it holds for this session only.
   */
  setCombatPower(on: boolean): boolean;
  setPowerScope(scope: string): boolean;
}

/**
 * Needs a text for each quality that `effectiveRenderQuality` can answer.
 */
const QUALITY_TEXT = {
  ultra: '2K · 1440p',
  fullhd: '1080p · FHD',
  high: '900p · HD+',
  medium: '720p · HD',
  low: '480p',
} as const;

const FAILED = 'บันทึกไม่สำเร็จ';
const AT_FIRST = 'ปรับภาพทันที · บันทึกอัตโนมัติ · ยืนยันเพื่อปิดหน้าต่าง';
const NOT_STORED = 'ปรับแล้วสำหรับครั้งนี้ แต่บันทึกบนอุปกรณ์ไม่สำเร็จ';

/**
 * The number of levels and their sizes are written out by hand. They must be changed along with
 * `renderQualityChoices` and `QUALITY_TEXT`.
 */
const guide = (mobile: boolean): Markup => markup`
  <p>${mobile ? 'เลือกความละเอียดภาพได้ 4 ระดับ' : 'เลือกความละเอียดภาพได้ 5 ระดับ'}</p>
  <ul>
    <li>480p: 854×480 · ลดเอฟเฟกต์ตกแต่ง</li>
    <li>720p (HD): 1280×720</li>
    <li>900p (HD+): 1600×900 · Default มือถือ / iPad</li>
    <li>${mobile ? '1080p (FHD): 1920×1080 · สูงสุดบนมือถือ' : '1080p (FHD): 1920×1080 · Default PC'}</li>
    ${!mobile && markup`<li>2K (QHD / 1440p): 2560×1440 · สูงสุด</li>`}
  </ul>`;

/**
 * No option is marked as selected here; `render` sets the stored key when the dialog opens.
 */
const shortcutField = ([action, label]: [string, string]): Markup => markup`
  <label class="field"><span>${label}</span>
    <select data-game-shortcut="${action}" aria-label="ปุ่มลัด ${label}">
      ${SHORTCUT_KEYS.map((code) => markup`<option value="${code}">${shortcutLabel(code)}</option>`)}
    </select>
  </label>`;

/**
 * Built once, when the settings are mounted, so the texts that depend on the device don't change
 * later. The head is a form with `method="dialog"`, whose button closes the dialog without a
 * listener. The confirm button lies outside it, so that its handler can decide whether to close.
 */
const content = (picture: PictureSettings, returns: boolean): Markup => markup`
  <form method="dialog" class="settings-head">
    <div><small class="eyebrow" translate="no">VESPERUN / SETTINGS</small><h2 id="audio-title">ตั้งค่าเกม</h2></div>
    <button class="icon-button" aria-label="ปิดตั้งค่า">×</button>
  </form>
  <section class="language-settings" aria-label="Language / ภาษา">
    <div><h3 translate="no">ภาษา / Language</h3><p class="service-note" translate="no">ไทย · English</p></div>
    <div data-game-language-settings></div>
  </section>
  <section class="render-settings" aria-label="ตั้งค่าภาพ">
    <label class="settings-row"><span>แสดงเวลาเกิดบอสกลางบนจอ</span><input type="checkbox" data-boss-countdown-setting aria-label="แสดงเวลาเกิดบอส" /></label>
    <label class="settings-row"><span>ประหยัดพลังงาน</span><input type="checkbox" data-combat-power aria-label="ประหยัดพลังงาน" /></label>
    <label class="settings-row"><span>ช่วงประหยัดพลังงาน</span>
      <select data-power-scope>
        <option value="always">ตลอดการเล่น · ประหยัดแบตเต็มที่</option>
        <option value="combat">เฉพาะตอนสู้</option>
      </select>
    </label>
    <p class="service-note" data-power-note>สูงสุด 30 FPS · ด้านยาวสูงสุด 720 พิกเซล · ลดเอฟเฟกต์ตกแต่ง · ภาพนุ่มลง · มือถือเปิดเริ่มต้น · ปิดเพื่อใช้คุณภาพที่เลือก · บันทึกบนอุปกรณ์นี้</p>
    <div class="settings-row"><span>ความละเอียดภาพ</span>
      <span class="settings-stepper">
        <button type="button" class="icon-button" data-render="quality" data-direction="-1" aria-label="ลดความละเอียดภาพ">‹</button>
        <output data-render-value></output>
        <button type="button" class="icon-button" data-render="quality" data-direction="1" aria-label="เพิ่มความละเอียดภาพ">›</button>
      </span>
    </div>
    <label class="settings-row"><span translate="no">FPS</span>
      <select data-render-fps aria-label="FPS">
        <option value="60">60 FPS · ปรับตามภาระเครื่อง</option>
        <option value="30">30 FPS · ประหยัดพลังงาน</option>
      </select>
    </label>
    <div class="service-note">
      ${guide(isMobileRenderDevice())}
      <p>ขนาดที่วาดจริงขึ้นกับจอและขนาดหน้าต่าง · แนวตั้งสลับด้านกว้าง/สูง · UI ขนาดเดิม</p>
      <p>ความละเอียดสูงใช้ทรัพยากรเพิ่ม · ค่าเริ่มต้น (Default): มือถือ / iPad 900p / 30 FPS · PC 1080p / 60 FPS</p>
      <p>โหมด 60 FPS: ฉากนิ่งลดเป็น 15 FPS · ลดเป็น 30 เมื่อวาดหนักต่อเนื่อง และกลับขึ้นเมื่อภาระลดลง</p>
      ${picture.mobilePresentation && markup`<p>โหมด 30 FPS: ฉากนิ่งลดเป็น 15 FPS · กลับ 30 เมื่อเคลื่อนไหวหรือต่อสู้</p>`}
    </div>
    <p class="service-note" role="status" data-render-save></p>
    <details>
      <summary>⌨ ปุ่มควบคุม</summary>
      <div class="shortcut-fields">${Object.entries(SHORTCUT_ACTIONS).map(shortcutField)}</div>
      <button type="button" class="button-quiet" data-shortcut-reset>คืนค่าปุ่มลัดทั้งหมด</button>
      <p class="service-note" role="status" data-shortcut-status>เลือกปุ่มได้ทุกคำสั่ง · ห้ามใช้ซ้ำ · บันทึกบนอุปกรณ์นี้</p>
    </details>
  </section>
  <footer class="settings-foot">
    <button type="button" class="button" data-settings-confirm>ยืนยันการตั้งค่า</button>
    ${returns && markup`<button type="button" class="button-quiet" data-return-characters>กลับไปหน้าเลือกตัวละคร</button>`}
    <p class="service-note" role="status" data-settings-confirm-status>${AT_FIRST}</p>
  </footer>`;

const GEAR = `<svg viewBox="0 0 24 24" width="20" height="20" aria-hidden="true"><path fill="none" stroke="currentColor" stroke-width="2"
  d="M12 8.5a3.5 3.5 0 1 0 0 7 3.5 3.5 0 0 0 0-7zM12 2v3m0 14v3M2 12h3m14 0h3M5 5l2 2m10 10 2 2M19 5l-2 2M7 17l-2 2"/></svg>`;

export interface GameSettings {
  open(): void;
  render(force?: boolean): void;
  dispose(): void;
}

export interface GameSettingsOptions {
  renderer: PictureSettings;
  onReturnToCharacters?: () => Promise<void>;
}

/**
 * Adds the launcher and the closed dialog to the page straight away. The caller must use `dispose`
 * to take both away again, or a second call would leave two of each.
 */
export function mountAudioControls({ renderer: picture, onReturnToCharacters }: GameSettingsOptions): GameSettings {
  const launcher = document.createElement('button');
  launcher.type = 'button';
  launcher.className = 'audio-launcher icon-button';
  launcher.setAttribute('aria-haspopup', 'dialog');
  launcher.setAttribute('aria-label', 'ตั้งค่าเกม');
  launcher.innerHTML = GEAR;
  placeLauncher(launcher);

  const dialog = document.createElement('dialog');
  dialog.className = 'audio-dialog dialog';
  dialog.setAttribute('aria-labelledby', 'audio-title');
  dialog.innerHTML = content(picture, !!onReturnToCharacters).text;
  document.body.append(dialog);

  const part = <T extends HTMLElement>(selector: string): T => dialog.querySelector<T>(selector)!;
  const power = part<HTMLInputElement>('[data-combat-power]');
  const scope = part<HTMLSelectElement>('[data-power-scope]');
  const confirm = part<HTMLButtonElement>('[data-settings-confirm]');
  // May be null: the button exists only if `onReturnToCharacters` was given.
  const back = dialog.querySelector<HTMLButtonElement>('[data-return-characters]');
  const footer = part('[data-settings-confirm-status]');
  let opener: HTMLElement | null = null;
  let signature = '';

  const say = (selector: string, text: string): void => {
    part(selector).textContent = text;
  };

  function render(force = false): void {
    // A closed dialog needs no upkeep, since `open` forces a full pass before showing it.
    if (!force && !dialog.open) return;
    const keys = readShortcuts();
    const { renderSettings, powerScope, combatPowerEnabled, settingsSaveState } = picture;
    // All that the controls show is joined into one string. If it equals the last one, the
    // controls are left alone, so frequent calls cost little. A new setting shown here must be
    // added to this list, or its changes won't appear.
    const now = JSON.stringify([keys, powerScope, combatPowerEnabled, renderSettings, settingsSaveState]);
    if (!force && now === signature) return;
    signature = now;
    for (const select of dialog.querySelectorAll<HTMLSelectElement>('[data-game-shortcut]'))
      select.value = keys[select.dataset.gameShortcut as ShortcutAction];
    power.checked = combatPowerEnabled;
    scope.value = powerScope || 'always';
    scope.disabled = !combatPowerEnabled;
    part<HTMLSelectElement>('[data-render-fps]').value = String(renderSettings.fps);
    const quality = effectiveRenderQuality(renderSettings);
    say('[data-render-value]', QUALITY_TEXT[quality]);
    say('[data-render-save]', settingsSaveState || 'บันทึกตั้งค่าภาพกับ ID อัตโนมัติ');
    // A step button is disabled at the end of the list it points to.
    for (const step of dialog.querySelectorAll<HTMLButtonElement>('[data-render="quality"]'))
      step.disabled = !neighbour(quality, Number(step.dataset.direction));
  }

  type Quality = RenderSettings['quality'];
  // The quality one step away, or undefined past either end. With three choices and the first one
  // selected, direction 1 gives index 1, while -1 gives index -1, where an array holds nothing.
  function neighbour(quality: Quality, direction: number): Quality | undefined {
    const choices = renderQualityChoices();
    return choices[choices.indexOf(quality) + direction];
  }

  // Draws twice: at once for the new value, and after the write for the changed save state. The
  // second pass does nothing if the dialog has been closed meanwhile.
  function change(changes: Partial<RenderSettings>): void {
    picture.setRenderSettings(changes);
    render();
    void picture.settingsWrites.finally(() => render());
  }

  /** A change made while waiting is waited for too, and one that failed earlier is tried again. Answers what went wrong. */
  async function saved(): Promise<string> {
    await picture.settingsWrites;
    // Empty changes alter no setting and serve only to start the write again.
    if (picture.settingsSaveState.startsWith(FAILED)) picture.setRenderSettings({});
    let writes: Promise<unknown>;
    // If a change replaces the promise during the wait, the two differ and the loop waits for the
    // new one. It ends when the promise just awaited is still the latest.
    do await (writes = picture.settingsWrites);
    while (writes !== picture.settingsWrites);
    return picture.settingsSaveState.startsWith(FAILED) ? picture.settingsSaveState : '';
  }

  // Confirm and return share one lock, so neither can start while the other is saving. `finally`
  // opens it again after a failure too, and the player can retry.
  async function holding(work: () => Promise<void>): Promise<void> {
    if (confirm.disabled || back?.disabled) return;
    confirm.disabled = true;
    if (back) back.disabled = true;
    try {
      await work();
    } finally {
      confirm.disabled = false;
      if (back) back.disabled = false;
    }
  }

  bindBossCountdownSetting(part<HTMLInputElement>('[data-boss-countdown-setting]'));
  launcher.addEventListener('click', open);
  for (const step of dialog.querySelectorAll<HTMLElement>('[data-render="quality"]'))
    step.addEventListener('click', () => {
      // Starts from the quality in effect, the same one that the dialog shows, and not from the
      // stored setting.
      const quality = neighbour(effectiveRenderQuality(picture.renderSettings), Number(step.dataset.direction));
      if (quality) change({ quality });
    });
  part('[data-render-fps]').addEventListener('change', ({ target }) =>
    change({ fps: (target as HTMLSelectElement).value === '30' ? 30 : 60 }),
  );
  power.addEventListener('change', () => {
    const stored = picture.setCombatPower(power.checked);
    // Set here directly, as this handler doesn't call `render`.
    scope.disabled = !power.checked;
    const done = power.checked
      ? 'บันทึกบนอุปกรณ์นี้แล้ว · ตามช่วงที่เลือก: สูงสุด 30 FPS / ด้านยาว 720 พิกเซล · ลดเอฟเฟกต์ตกแต่ง'
      : 'ปิดประหยัดพลังงานแล้ว · ใช้ความละเอียดและ FPS ที่เลือก · บันทึกบนอุปกรณ์นี้';
    say('[data-power-note]', stored ? done : NOT_STORED);
  });
  scope.addEventListener('change', () => {
    const done = 'บันทึกบนอุปกรณ์นี้แล้ว · ภาพสูงสุด 30 FPS / ด้านยาว 720 พิกเซล · ท่าโจมตีและสัญญาณอันตรายครบ';
    say('[data-power-note]', picture.setPowerScope(scope.value) ? done : NOT_STORED);
  });
  /** The lists show the keys as stored, whatever came of the change. */
  function changeShortcuts(work: () => string): void {
    let told = 'บันทึกไม่สำเร็จ กรุณาลองอีกครั้ง';
    try {
      // If `work` throws, the text for failure set beforehand is shown and the error still travels
      // on.
      told = work();
    } finally {
      say('[data-shortcut-status]', told);
      // Has to be forced. When a key is refused, the stored keys are the same as before and the
      // signature matches, yet the list still shows the refused key.
      render(true);
    }
  }
  for (const select of dialog.querySelectorAll<HTMLSelectElement>('[data-game-shortcut]'))
    select.addEventListener('change', () =>
      changeShortcuts(() =>
        setShortcut(select.dataset.gameShortcut!, select.value) ? 'บันทึกปุ่มลัดแล้ว' : 'ปุ่มนี้ถูกใช้อยู่ เลือกปุ่มอื่น',
      ),
    );
  part('[data-shortcut-reset]').addEventListener('click', () =>
    changeShortcuts(() => {
      resetShortcuts();
      return 'คืนค่า Z / R / B แล้ว';
    }),
  );
  confirm.addEventListener('click', () =>
    holding(async () => {
      footer.textContent = 'กำลังบันทึกการตั้งค่า…';
      try {
        const problem = await saved();
        footer.textContent = problem || 'บันทึกการตั้งค่าแล้ว';
        // With a problem the dialog stays open, so that the player can read it and try again.
        if (!problem) dialog.close();
      } catch (error) {
        footer.textContent = messageOf(error) || 'บันทึกไม่สำเร็จ กรุณาลองอีกครั้ง';
      }
    }),
  );
  back?.addEventListener('click', () =>
    holding(async () => {
      footer.textContent = 'กำลังกลับไปหน้าเลือกตัวละคร…';
      try {
        const problem = await saved();
        if (problem) {
          footer.textContent = problem;
          return;
        }
        // The dialog closes before the game is left. Should leaving fail, the handler below opens
        // it again, as the message would otherwise be hidden in a closed dialog.
        dialog.close();
        await onReturnToCharacters!();
      } catch (error) {
        if (!dialog.open) dialog.showModal();
        footer.textContent = messageOf(error) || 'กลับไปหน้าเลือกตัวละครไม่สำเร็จ';
      }
    }),
  );
  // Keeps keys pressed in the dialog from reaching listeners further up the page.
  dialog.addEventListener('keydown', (event) => event.stopPropagation());
  closeBesides(dialog);
  // Focus goes back to where it was before opening. If that element has left the page meanwhile,
  // the launcher takes it.
  dialog.addEventListener('close', () => (opener?.isConnected ? opener : launcher).focus({ preventScroll: true }));

  function open(): void {
    // Must be noted before `showModal`, which moves the focus into the dialog.
    opener = document.activeElement as HTMLElement | null;
    footer.textContent = AT_FIRST;
    render(true);
    // `showModal` can throw on a dialog that is already open, and `open` may be called from
    // outside at any time.
    if (!dialog.open) dialog.showModal();
  }

  return {
    open,
    render,
    dispose() {
      launcher.remove();
      dialog.remove();
    },
  };
}

/**
 * Stands before the help button if that lies in the header's tools. On a page without them it goes
 * to the end of the body, with a class of its own for that place.
 */
function placeLauncher(launcher: HTMLElement): void {
  const help = document.querySelector('#help-button');
  const tools = help?.closest('.audio-header-tools');
  if (tools) help!.before(launcher);
  else {
    launcher.classList.add('audio-floating');
    document.body.append(launcher);
  }
}

/*
 * Draws the picture section and ties its controls to the renderer, which holds the values. Changes
 * of quality and FPS go through `change`, which lets the dialog redraw now and once more when the
 * write settles. The power controls report at once instead, from the boolean that their setters
 * return. `signature` and `render` read the renderer afresh, and `saved` lets the dialog's footer
 * wait for outstanding writes.
 */
import { bindBossCountdownSetting } from './boss-timers.ts';
import { type Markup, markup } from '../kit/drawing/markup.ts';
import {
  effectiveRenderQuality,
  isMobileRenderDevice,
  renderQualityChoices,
  type RenderSettings,
} from '../renderer/render-settings.ts';
import type { SettingsPart } from './sound-settings.ts';

/** The graphics section of the settings. It stores nothing itself. */

/** The part of the renderer that the settings need. */
export interface PictureSettings {
  renderSettings: RenderSettings;
  /**
   * Text for the status line; after a failed save it is also the error that `saved` returns.
   */
  settingsSaveState: string;
  settingsSaveFailed: boolean;
  settingsWrites: Promise<unknown>;
  combatPowerEnabled: boolean;
  powerScope: string;
  mobilePresentation?: boolean;
  setRenderSettings(changes: Partial<RenderSettings>): RenderSettings;
  /**
   * The result tells whether the choice was stored on the device; for false the section shows
   * `NOT_STORED`.
   */
  setCombatPower(on: boolean): boolean;
  setPowerScope(scope: string): boolean;
}

type Quality = RenderSettings['quality'];

const QUALITY_TEXT: Record<Quality, string> = {
  ultra: '2K · 1440p',
  fullhd: '1080p · FHD',
  high: '900p · HD+',
  medium: '720p · HD',
  low: '480p',
};

const NOT_STORED = 'ปรับแล้วสำหรับครั้งนี้ แต่บันทึกบนอุปกรณ์ไม่สำเร็จ';

const guide = (mobile: boolean): Markup => markup`
  <p>${mobile ? 'เลือกความละเอียดภาพได้ 4 ระดับ' : 'เลือกความละเอียดภาพได้ 5 ระดับ'}</p>
  <ul>
    <li>480p: 854×480 · ลดเอฟเฟกต์ตกแต่ง</li>
    <li>720p (HD): 1280×720</li>
    <li>900p (HD+): 1600×900 · Default มือถือ / iPad</li>
    <li>${mobile ? '1080p (FHD): 1920×1080 · สูงสุดบนมือถือ' : '1080p (FHD): 1920×1080 · Default PC'}</li>
    ${!mobile && markup`<li>2K (QHD / 1440p): 2560×1440 · สูงสุด</li>`}
  </ul>`;

export const pictureSection = ({ mobilePresentation }: PictureSettings): Markup => markup`
  <section class="render-settings" aria-label="ตั้งค่าภาพ">
    <label class="settings-row"><span>แสดงเวลาเกิดบอสกลางบนจอ</span><input type="checkbox" data-boss-countdown-setting /></label>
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
      ${mobilePresentation && markup`<p>โหมด 30 FPS: ฉากนิ่งลดเป็น 15 FPS · กลับ 30 เมื่อเคลื่อนไหวหรือต่อสู้</p>`}
    </div>
    <p class="service-note" role="status" data-render-save></p>
  </section>`;

/**
 * Gives undefined past either end: at index 0, direction -1 reads `choices[-1]`. The click handler
 * relies on this to ignore a step, and `render` to disable the button.
 */
function neighbour(quality: Quality, direction: number): Quality | undefined {
  const choices = renderQualityChoices();
  return choices[choices.indexOf(quality) + direction];
}

export interface PicturePart extends SettingsPart {
  /** Waits until the settings are saved to the account, and returns an error text if that fails. */
  saved(): Promise<string>;
}

export function bindPictureSettings(dialog: HTMLElement, picture: PictureSettings, changed: () => void): PicturePart {
  const part = <T extends HTMLElement>(selector: string): T => dialog.querySelector<T>(selector)!;
  const say = (selector: string, text: string): void => void (part(selector).textContent = text);
  const power = part<HTMLInputElement>('[data-combat-power]');
  const scope = part<HTMLSelectElement>('[data-power-scope]');
  const fps = part<HTMLSelectElement>('[data-render-fps]');
  const steps = [...dialog.querySelectorAll<HTMLButtonElement>('[data-render="quality"]')];

  // The first `changed` shows the new value at once, the second the save state after the write has
  // settled, whether it worked or not. `settingsWrites` is read after `setRenderSettings`, so that
  // a promise put there by this change is the one waited for.
  function change(changes: Partial<RenderSettings>): void {
    picture.setRenderSettings(changes);
    changed();
    void picture.settingsWrites.finally(changed);
  }

  bindBossCountdownSetting(part<HTMLInputElement>('[data-boss-countdown-setting]'));
  for (const step of steps)
    step.addEventListener('click', () => {
      // Steps from the quality in effect, which is the one displayed, and reads it at the click,
      // so quick clicks move on from each other.
      const quality = neighbour(effectiveRenderQuality(picture.renderSettings), Number(step.dataset.direction));
      if (quality) change({ quality });
    });
  fps.addEventListener('change', () => change({ fps: fps.value === '30' ? 30 : 60 }));
  power.addEventListener('change', () => {
    const stored = picture.setCombatPower(power.checked);
    scope.disabled = !power.checked;
    const done = power.checked
      ? 'บันทึกบนอุปกรณ์นี้แล้ว · ตามช่วงที่เลือก: สูงสุด 30 FPS / ด้านยาว 720 พิกเซล · ลดเอฟเฟกต์ตกแต่ง'
      : 'ปิดประหยัดพลังงานแล้ว · ใช้ความละเอียดและ FPS ที่เลือก · บันทึกบนอุปกรณ์นี้';
    // `render` leaves this note alone, so the message stays until a power control is changed
    // again.
    say('[data-power-note]', stored ? done : NOT_STORED);
  });
  scope.addEventListener('change', () => {
    const done = 'บันทึกบนอุปกรณ์นี้แล้ว · ภาพสูงสุด 30 FPS / ด้านยาว 720 พิกเซล · ท่าโจมตีและสัญญาณอันตรายครบ';
    say('[data-power-note]', picture.setPowerScope(scope.value) ? done : NOT_STORED);
  });

  return {
    // Holds what `render` shows. The save state has to be in it, or the status line would stay old
    // when a write ends without changing a setting. The boss checkbox is absent, since its own
    // binding sets it.
    signature() {
      const { renderSettings, powerScope, combatPowerEnabled, settingsSaveState } = picture;
      return [powerScope, combatPowerEnabled, renderSettings, settingsSaveState];
    },
    render() {
      const { renderSettings, powerScope, combatPowerEnabled, settingsSaveState } = picture;
      power.checked = combatPowerEnabled;
      scope.value = powerScope || 'always';
      scope.disabled = !combatPowerEnabled;
      fps.value = String(renderSettings.fps);
      const quality = effectiveRenderQuality(renderSettings);
      say('[data-render-value]', QUALITY_TEXT[quality]);
      say('[data-render-save]', settingsSaveState || 'บันทึกตั้งค่าภาพกับ ID อัตโนมัติ');
      for (const step of steps) step.disabled = !neighbour(quality, Number(step.dataset.direction));
    },
    /** Waits for later changes too, and repeats failed ones. */
    async saved() {
      // Waits first, so that `settingsSaveFailed` tells of finished writes and not of one still
      // under way.
      await picture.settingsWrites;
      // The empty change carries no new value; it is there to start another write.
      if (picture.settingsSaveFailed) picture.setRenderSettings({});
      let writes: Promise<unknown>;
      // The quality buttons stay usable during the wait, so a click can replace the promise. Say A
      // is awaited and a click puts B in its place: the comparison finds B instead of A, the loop
      // awaits B, and it ends if B is still there afterwards.
      do await (writes = picture.settingsWrites);
      while (writes !== picture.settingsWrites);
      // An empty string means success, and the footer goes on to its last step only then.
      return picture.settingsSaveFailed ? picture.settingsSaveState : '';
    },
  };
}
